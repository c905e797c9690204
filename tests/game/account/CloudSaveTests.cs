using Glintmoor.Engine;
using Glintmoor.Game.Account;
using Glintmoor.Game.Account.Fennick;
using Glintmoor.Game.Data;
using Glintmoor.Game.Events.Season;
using Glintmoor.Game.Session.Popups;
using Glintmoor.Services;
using static Glintmoor.Whole.WholeGame;

namespace Glintmoor.Game.Tests.Account;

public sealed class CloudSaveTests : IDisposable
{
    readonly GlintmoorServices services = new();

    public void Dispose() => services.Dispose();

    // One of several players on the same services.
    WholeGame Make(string arguments = "") => new() { IsOnline = true, Services = services, Arguments = arguments };

    // Gives the player this many cleared levels, with three stars each, and this many coins.
    static void Progress(WholeGame game, int levels, int coins)
    {
        game.Until(static () => FennickHelper.IsSyncInitialized);
        DataManager.FixMissingClearedLevels(levels);
        Trade.Give([new(coins - Coins) { Where = "test" }]);
        game.Tick(10);
    }

    static (int Levels, int Stars, int Coins) Owned => (Root.Data!.TotalClearedLevelCount, Root.Data.TotalStarCount, Coins);

    /// <summary>Closes the game, deletes its save or, with `isNoise`, overwrites it with nonsense, and opens the game again.</summary>
    internal static void LoseSave(WholeGame game, bool isNoise = false)
    {
        game.Close();
        foreach (var file in Directory.GetFiles(game.Folder, "preferences.json*"))
            if (isNoise) File.WriteAllBytes(file, [.. Enumerable.Range(0, 5000).Select(static i => (byte)(i * 37))]);
            else File.Delete(file);
        game.Open();
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void A_player_who_has_lost_his_progress_gets_it_back_from_his_account(bool isNoise)
    {
        using var game = Make().Open();
        Progress(game, 12, 345);
        LoseSave(game, isNoise);
        // The message about the damaged save comes first.
        if (isNoise) game.Press("OK");
        // Closing the question changes nothing, and the next start asks again.
        game.UntilAt(nameof(DataSyncChoicePopup));
        Assert.True(LevelPage.IsCurrent);
        game.Press("Close");
        game.UntilAt("PlayPage");
        Assert.Equal(0, Owned.Levels);

        game.Restart();
        game.Press("SyncServer");
        game.Until(static () => FennickHelper.IsSyncInitialized);
        Assert.Equal((12, 36, 345), Owned);
        Assert.Equal("Level 13", World.Current.Root.GetInChildren<MainSceneCurrentLevButton>()!.button.Text);
        Assert.Equal("345", MasterOverlay.Coin!.coinText.Text);

        // From now on it's this device's own save, so the game doesn't ask about it.
        game.Restart();
        game.Until(static () => FennickHelper.IsSyncInitialized);
        Assert.Equal((12, 36, 345), Owned);
        Assert.False(PopupHelper.IsPopupOpen(nameof(DataSyncChoicePopup)));
    }

    /// <summary>One more level is only a write or two, as few as a closing game may miss the answers to. The older copy must be noticed all the same.</summary>
    [Fact]
    public void Whoever_puts_back_an_older_copy_of_his_save_is_asked_before_it_replaces_the_newer_one()
    {
        using var game = Make().Open();
        Progress(game, 12, 100);
        game.Close();
        var older = Directory.GetFiles(game.Folder, "preferences.json*").ToDictionary(static f => f, File.ReadAllBytes);
        game.Open();
        Progress(game, 13, 400);
        game.Close();
        foreach (var (file, content) in older) File.WriteAllBytes(file, content);
        game.Open();
        game.Press("SyncServer");
        game.Until(static () => FennickHelper.IsSyncInitialized);
        Assert.Equal((13, 39, 400), Owned);
    }

    /// <summary>The service was slow, and the player has opened a level's popup meanwhile.</summary>
    [Fact]
    public void A_level_that_stands_open_goes_with_the_save_that_it_belongs_to()
    {
        using var game = Make().Open();
        Progress(game, 20, 100);
        LoseSave(game);
        game.UntilAt(nameof(DataSyncChoicePopup));
        MainSceneCurrentLevButton.OpenNextLevel();
        game.UntilAt(nameof(ReadyPopup));
        game.Run(static () => PopupManager.CloseByName(nameof(DataSyncChoicePopup), false, true));
        game.Until(static () => FennickHelper.IsSyncInitialized);
        game.Tick(60);
        Assert.Equal(20, Owned.Levels);
        Assert.False(PopupHelper.IsPopupOpen(nameof(ReadyPopup)));
    }

    /// <summary>After the last win the player has taken a gift of the pass and bought its ticket.</summary>
    [Fact]
    public void Goods_come_back_with_the_marks_that_say_what_was_taken()
    {
        using var game = Make().Open();
        Progress(game, 12, 345);
        PremiumPassManager.Instance.Open();
        PremiumPassManager.Instance.ClaimFree(0);
        PremiumPassManager.Instance.BuyPremium();
        game.Tick(30);
        Assert.Equal((1, false, true), Pass());
        LoseSave(game);
        game.Press("SyncServer");
        game.Until(static () => FennickHelper.IsSyncInitialized);
        Assert.Equal((1, false, true), Pass());

        static (int, bool, bool) Pass() => (
            Wallet.GetItemCount("ready_rainbow"),
            PremiumPassManager.CanReceiveFreeStepReward(0),
            PremiumPassManager.Instance.IsPremium);
    }

    /// <summary>Signs in and types `name` when asked for one.</summary>
    internal static void SignIn(WholeGame game, string name)
    {
        game.Until(static () => FennickHelper.IsSyncInitialized && IsAt(nameof(LevelPage)));
        Flow.Run(static () => DataSyncManager.ProcessSocialLogin(LoginBridge.TYPE.FACEBOOK));
        game.Type(name);
        game.Press("SignInOK");
    }

    /// <summary>Each answer to the question between two saves, with what this device and the account then hold, also after the next start.</summary>
    [Theory]
    [InlineData("SyncServer", 12, 100, 12, 100)]
    [InlineData("SyncLocal", 5, 70, 5, 70)]
    [InlineData("Close", 5, 70, 12, 100)]
    public void Who_signs_in_as_somebody_known_chooses_between_two_saves(
        string answer, int levels, int coins, int levelsThere, int coinsThere)
    {
        using (var ada = Make("--sign-in").Open())
        {
            Progress(ada, 12, 100);
            ada.Until(static () => PageManager.CurrentPage != null && !PageManager.IsChanging);
            PageManager.Change(nameof(LevelPage));
            SignIn(ada, "Wren");
            ada.Press("OK");
        }
        using (var bo = Make("--sign-in").Open())
        {
            Progress(bo, 5, 70);
            PageManager.Change(nameof(LevelPage));
            SignIn(bo, " wren");
            bo.Press(answer);
            // The second click of a double click must not discard the account's progress.
            if (answer == "SyncLocal")
            {
                bo.Press(answer);
                bo.Tick(60);
                Assert.True(IsAt(nameof(DataSyncChoicePopup)));
                bo.Press(answer);
            }
            bo.Press("OK");
            Assert.Equal((levels, coins), (Owned.Levels, Owned.Coins));
            Assert.Equal(answer != "Close", TorvaneHelper.IsSocialLoggedIn);
            bo.Tick(60);
            bo.Restart();
            bo.Until(static () => FennickHelper.IsSyncInitialized);
            Assert.Equal((levels, coins), (Owned.Levels, Owned.Coins));
        }
        // A third device that signs in with this name finds the save that was chosen.
        using var third = Make("--sign-in").Open();
        Progress(third, 1, 50);
        PageManager.Change(nameof(LevelPage));
        SignIn(third, "WREN");
        third.Press("SyncServer");
        third.Press("OK");
        Assert.Equal((levelsThere, coinsThere), (Owned.Levels, Owned.Coins));
    }

    /// <summary>Both players sign in as "Wren". The identity belongs to the account whose player was the last to keep their own save.</summary>
    [Fact]
    public void A_login_that_finds_the_identity_at_another_account_asks_which_save_to_keep()
    {
        using WholeGame ada = Make("--sign-in"), bo = Make("--sign-in");
        foreach (var (game, levels) in new[] { (ada, 12), (bo, 5) })
        {
            game.Open();
            Progress(game, levels, 100);
            game.Until(static () => PageManager.CurrentPage != null && !PageManager.IsChanging);
            PageManager.Change(nameof(LevelPage));
            SignIn(game, "Wren");
            for (var clicks = 0; game == bo && clicks < 2; clicks++)
            {
                game.Press("SyncLocal");
                game.Tick(60);
            }
            game.Press("OK");
        }
        // Ada takes the identity back, and Bo then goes over to her account.
        var own = ada.Run(static () => TorvaneHelper.UserId);
        foreach (var (game, answer) in new[] { (ada, "SyncLocal"), (bo, "SyncServer") })
        {
            game.Run(static () => { _ = Flow.Run(TorvaneHelper.InitAsync); });
            game.Press(answer);
            game.Until(static () => TorvaneHelper.IsReady);
            Assert.Equal((own, true, 12), game.Run(static () => (TorvaneHelper.UserId, TorvaneHelper.IsSocialLoggedIn, Owned.Levels)));
        }
    }

    [Fact]
    public void Records_travel_as_a_web_form()
    {
        var records =
            new Dictionary<string, string> { ["usergamedata"] = "{\"Name\":\"Ä +@\"}", ["userleveldata@3"] = "", ["gone"] = null! };
        const string form =
            "deviceId=X&lastUpdatedAt=NONE&clientData[usergamedata]=%7b%22Name%22%3a%22%c3%84+%2b%40%22%7d&clientData[userleveldata@3]=";
        var param = new ReplaceDataIfNotEqualParam("X", "NONE", records);
        Assert.Equal(form, Glintmoor.Game.Account.Fennick.ObjectExt.ToUriString(param));
    }
}
