/*
 * Plays the whole game by its button names, keys and raw pointer events, and checks what the lower
 * window does while another lies over it and once that one has gone. The tests begin with Rested,
 * a game that has been opened and has come to rest in the lobby. They then stack windows, wait
 * with UntilAt or Until for the expected state, and close windows again. Fixed numbers of ticks
 * stand where the moment itself matters, such as a second key press shortly after the first. The
 * state is read from statics such as LevelPage.coreFlowPage and MasterOverlay.Instance, which
 * belong to the running game.
 */
using Glintmoor.Engine;
using Glintmoor.Game.Data;
using Glintmoor.Game.Events.Daily.Calendar;
using Glintmoor.Game.Frame;
using Glintmoor.Game.Lobby;
using Glintmoor.Game.Monetization.Store;
using Glintmoor.Game.Session.Popups;
using static Glintmoor.Whole.WholeGame;

namespace Glintmoor.Game.Tests.Navigation;

/// <summary>Two windows lie over one another, and the one behind comes back.</summary>
public sealed class CoveredPopupTests
{
    /// <summary>
    /// The caller owns the game and has to dispose of it, hence `using` in the tests.
    /// </summary>
    static WholeGame Rested()
    {
        var game = new WholeGame { Cleared = 14 }.Open();
        game.Rest();
        return game;
    }

    /// <summary>The list of levels has a button to the shop, even while it lies over the shop itself.</summary>
    [Fact]
    public void What_can_be_had_once_isnt_sold_again_by_the_shop_behind_the_shop()
    {
        using var game = Rested();
        game.Press("Shop");
        game.Press("Package");
        game.Press("Plus");
        // The shop is now there twice, as a page of the lobby and as this popup. The bundle is
        // bought in the upper one, and the lower one has to notice.
        game.UntilAt(nameof(StoreRePopup));
        game.Press("starterbundle");
        game.Press("Buy");
        game.Until(static () => PackSaleHelper.IsStarterBundleBought);
        game.Tick(120);
        // How many windows are still open after the purchase isn't assumed. NoPopup is asked
        // before each press, so that no Escape reaches the bare lobby.
        while (!NoPopup())
        {
            game.Press(Key.Escape);
            game.Tick(30);
        }
        Assert.Equal(CoreFlowPageType.Store, LevelPage.coreFlowPage!.Current);
        // The coins show that the page has its goods. Without this check an empty shop would pass
        // the next line as well.
        Assert.NotNull(game.Find("70coins"));
        Assert.Null(game.Find("starterbundle"));
    }

    /// <summary>
    /// Two quick presses of Escape close the shop and must not close the ContinuePopup behind it
    /// too. A later, separate press still does.
    /// </summary>
    [Fact]
    public void Whoever_hurries_out_of_the_shop_doesnt_give_up_his_level()
    {
        using var game = Rested();
        DataManager.Config.Set("OneTimeFreeContinue", false);
        game.Enter(14);
        game.Lose();
        game.UntilAt(nameof(ContinuePopup));
        game.Press("Plus");
        game.UntilAt(nameof(StoreRePopup));
        // The ticks stand in the loop's step, so 15 of them follow either press, and the second
        // press comes soon after the first.
        for (var press = 0; press < 2; press++, game.Tick(15)) game.Press(Key.Escape);
        game.Tick(60);
        Assert.True(IsAt(nameof(ContinuePopup)));
        game.Press(Key.Escape);
        game.Until(static () => !IsAt(nameof(ContinuePopup)));
    }

    /// <summary>The player clicks three times beside the popup, where a tab of the lobby lies.</summary>
    [Fact]
    public void Whoever_clicks_fast_beside_a_window_only_closes_it()
    {
        using var game = Rested();
        // The place is taken while the lobby is uncovered. The clicks below are reported as raw
        // input at this point, so whatever lies on top there gets them.
        var tab = game.Find("Ranks")!.Bounds.Center;
        game.Press("Settings");
        game.UntilAt(nameof(SettingPopup));
        for (var click = 0; click < 3; click++)
            foreach (var kind in new[] { InputKind.PointerDown, InputKind.PointerUp })
            {
                Input.Current.Report(new(kind, tab, Button: 1));
                // Seven ticks after each event make 14 for a click and 42 for all three, so the
                // later clicks can meet a window that is already closing.
                game.Tick(7);
            }
        game.Tick(60);
        Assert.Equal((true, CoreFlowPageType.Main), (NoPopup(), LevelPage.coreFlowPage!.Current));
    }

    /// <summary>
    /// The popup wants the coins without their plus button. Entering LevelPage again behind it must
    /// not switch the bar to the lobby's own mode before the popup has closed.
    /// </summary>
    [Fact]
    public void A_lobby_that_begins_anew_behind_a_popup_leaves_the_top_bar_to_it()
    {
        using var game = Rested();
        PopupManager.Show(nameof(DailyRewardPopup));
        game.UntilAt(nameof(DailyRewardPopup));
        PageManager.Change(nameof(LevelPage));
        game.Tick(60);
        Assert.Equal(MasterOverlay.OverlayMode.VisibleCoinWithoutPlus, MasterOverlay.Instance!.Mode);
        PopupManager.CloseByName(nameof(DailyRewardPopup));
        game.Until(NoPopup);
        Assert.Equal(MasterOverlay.OverlayMode.VisibleAll, MasterOverlay.Instance.Mode);
    }

    /// <summary>The bar with the button for more coins is back once the shop closes, and stays when a popup behind it closes.</summary>
    [Fact]
    public void The_top_bar_comes_back_with_its_window()
    {
        using var game = Rested();
        PopupManager.Show(nameof(SettingPopup));
        game.UntilAt(nameof(SettingPopup));
        PopupManager.Show(nameof(PackagePopup));
        game.UntilAt(nameof(PackagePopup));
        MsgPopup.Show("A message", "that leaves the bar as it is", "OK");
        game.UntilAt(nameof(MsgPopup));
        game.Press("Plus");
        game.UntilAt(nameof(StoreRePopup));
        game.Press(Key.Escape);
        game.UntilAt(nameof(MsgPopup));
        Assert.NotNull(game.Find("Plus"));
        // This closes the lowest window while two others still lie above it. The bar belongs to
        // the upper ones, so the button must survive.
        PopupManager.CloseByName(nameof(SettingPopup));
        game.Tick(30);
        Assert.NotNull(game.Find("Plus"));
    }

    /// <summary>
    /// A step of the lobby's flow that holds up the steps after it until the task from `ask` ends.
    /// </summary>
    sealed class Greeting(Func<Task> ask) : IPopupFlow
    {
        public async Task<FlowResult> OnLevelPageEnter()
        {
            await ask();
            return FlowResult.GoToNext;
        }
    }

    /// <summary>One greeting waits for a service. Meanwhile the player opens the next level.</summary>
    [Fact]
    public void Nobody_greets_over_a_window_that_the_player_has_opened()
    {
        using var game = Rested();
        var (answer, greeted) = (new TaskCompletionSource(), false);
        var lobby = World.Current.Root.GetInChildren<LevelPage>()!;
        lobby.AddPopupFlow(new Greeting(() => answer.Task));
        lobby.AddPopupFlow(new Greeting(() =>
        {
            greeted = true;
            return Task.CompletedTask;
        }));
        // Flows run when the page is entered, so the page is entered anew once both have been
        // added. The first then hangs on `answer`, which nobody has set yet.
        PageManager.Change(nameof(LevelPage));
        game.Rest();
        game.Press("PlayLevel");
        game.UntilAt(nameof(ReadyPopup));
        answer.SetResult();
        game.Tick(120);
        // The first greeting has ended by now, but ReadyPopup is open, so the second has to wait.
        // It runs after the rest below, which shows that it was put off and not dropped.
        Assert.False(greeted);
        game.Rest();
        Assert.True(greeted);
    }
}
