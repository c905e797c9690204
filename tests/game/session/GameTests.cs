/*
 * Plays the whole game through its pages, popups, board and wallet, and checks what the player
 * keeps, pays and sees. A test opens a WholeGame, mostly with Begin, brings the board to a state
 * by playing or by setting its values, then ticks until a page, popup or condition is reached.
 * Restart, or Kill followed by Open, starts the game again on the same disk, which shows what had
 * been saved. The board under test is reached through the static GorvUtils.GM, the wallet and the
 * records through Wallet and DataManager, so a test reads them afresh after each start. Many tests
 * end by checking that Errors is empty.
 */
using System.Numerics;
using Glintmoor.Device;
using Glintmoor.Engine;
using Glintmoor.Engine.Ui;
using Glintmoor.Game.Analytics;
using Glintmoor.Game.Boards.Elements;
using Glintmoor.Game.Boards.Engine;
using Glintmoor.Game.Data;
using Glintmoor.Game.Monetization.Rewards;
using Glintmoor.Game.Monetization.Store;
using Glintmoor.Game.Session.Play;
using Glintmoor.Game.Session.Popups;
using Glintmoor.Game.Session.Tutorials;
using Glintmoor.Game.Tests.Analytics;
using static Glintmoor.Whole.WholeGame;

namespace Glintmoor.Game.Tests.Session;

/// <summary>The whole game as a player has it, on one disk over several starts.</summary>
public sealed class GameTests : IDisposable
{
    /// <summary>
    /// The test framework makes a new instance of the class for each test, so no test sees the disk
    /// of another. Tests that need a player with cleared levels open a WholeGame of their own
    /// instead.
    /// </summary>
    readonly WholeGame game = new();

    public void Dispose() => game.Dispose();

    // Opens the game with a new player, in the first level with its lesson.
    void Begin()
    {
        game.Open();
        game.UntilPlayersTurn();
    }

    [Fact]
    public void What_was_won_is_kept_even_if_the_game_ends_the_moment_after()
    {
        Begin();
        Assert.True(TutorialOverlay.IsActive());
        game.Win(2);
        // Restarts without waiting for the result popup, so the grade, the coins and the highest
        // level must have been saved at the moment of the win.
        game.Restart();
        game.UntilAt(nameof(LevelPage));
        Assert.Equal(
            (true, 2, 1),
            (DataManager.BaseTheme.levels[0].record.Cleared, DataManager.BaseTheme.levels[0].record.Grade, DataManager.PlayedMaxLevel));
        Assert.Equal(40, Coins);
        Assert.Empty(game.Errors);
    }

    [Fact]
    public void A_level_whose_goals_are_met_is_won_also_by_who_leaves_before_its_last_cascade_ends()
    {
        Begin();
        // Sets the counts of matched jewels to the numbers that the level asks for. That meets the
        // goals without a move and without the board having announced a win.
        GorvUtils.GM.Definition.numToGet!.CopyTo(GorvUtils.GM.JewelMatchCounts, 0);
        game.Restart();
        game.UntilAt(nameof(LevelPage));
        Assert.Equal((true, 1), (DataManager.BaseTheme.levels[0].record.Cleared, DataManager.BaseTheme.levels[0].record.Grade));
        // The statistics don't count the level as given up.
        Assert.False(ClearInfoDataSerializer.HasSavedLog());
        Assert.Empty(game.Errors);
    }

    [Fact]
    public void A_level_whose_goals_are_met_is_won_also_by_who_quits()
    {
        Begin();
        TutorialOverlay.Deactivate();
        var best = ((SolverIdle)GorvUtils.GM.solver).FindBest()!.Value;
        // The swipe starts a cascade, and the goals are met while it still runs. Quitting now must
        // lead to ClearPopup and not to a loss.
        GorvUtils.GM.Swipe(best.From.PT, best.To.PT);
        GorvUtils.GM.Definition.numToGet!.CopyTo(GorvUtils.GM.JewelMatchCounts, 0);
        Quit();
        game.UntilAt(nameof(ClearPopup));
        // The score includes the bonus for all moves that were left.
        Assert.True(DataManager.BaseTheme.levels[0].record is { Cleared: true, Score: > 10_000 });
        Assert.Empty(game.Errors);
    }

    /// <summary>The pause popup has already told the player that the level is won.</summary>
    [Fact]
    public void A_level_whose_goals_are_met_is_won_also_if_the_power_fails_in_the_pause()
    {
        Begin();
        TutorialOverlay.Deactivate();
        Swipe();
        GorvUtils.GM.Definition.numToGet!.CopyTo(GorvUtils.GM.JewelMatchCounts, 0);
        ((PlayPage)PageManager.CurrentPage!).ShowPausePopup();
        game.UntilAt(nameof(PausePopup));
        // The power fails as soon as the pause popup is there, without a normal end of the game.
        // So the win must be on the disk by then.
        game.Kill();
        game.Open();
        game.UntilAt(nameof(LevelPage));
        Assert.True(DataManager.BaseTheme.levels[0].record.Cleared);
        Assert.Empty(game.Errors);
    }

    [Fact]
    public void A_level_whose_goals_are_met_is_won_also_if_the_power_fails_during_its_bonus()
    {
        Begin();
        GorvUtils.GM.ExecuteBonusTime();
        // Waits until the bonus has begun to use up the moves, so that the game is killed in the
        // middle of it.
        game.Until(static () => GorvUtils.GM is { State: GORV_GAMESTATE.BONUS, RemainMoves: < 15 });
        // The second round finds the win already booked. The one straight win and the 40 coins
        // must stay as they are, and not be given again at each start.
        for (var start = 0; start < 2; start++)
        {
            game.Kill();
            game.Open();
            game.UntilAt(nameof(LevelPage));
            Assert.True(DataManager.BaseTheme.levels[0].record is { Cleared: true, Grade: > 0, Score: > 0 });
            Assert.Equal((1, 40), (Root.Data!.StraightWinCount, Coins));
        }
        Assert.Empty(game.Errors);
    }

    /// <summary>
    /// Leaves the level by way of the pause popup, closing it with the result of its quit choice.
    /// The current page must be a PlayPage, and what comes after isn't waited for.
    /// </summary>
    void Quit()
    {
        ((PlayPage)PageManager.CurrentPage!).ShowPausePopup();
        game.UntilAt(nameof(PausePopup));
        PopupManager.Close(PAUSE_EXIT_TYPE.QUIT, true);
    }

    /// <summary>
    /// Waits for the lobby first, so it can follow Quit directly. Levels count from 1 here, while
    /// the list of levels starts at 0: level 12 is levels[11].
    /// </summary>
    void Enter(int level, params bool[] boosters)
    {
        game.UntilAt(nameof(LevelPage));
        game.Enter(level, boosters);
    }

    /// <summary>
    /// Plays the best move that the solver finds, directly on the board and not through the mouse.
    /// It doesn't wait for the cascade, and throws if there is no move.
    /// </summary>
    static void Swipe()
    {
        var best = ((SolverIdle)GorvUtils.GM.solver).FindBest()!.Value;
        GorvUtils.GM.Swipe(best.From.PT, best.To.PT);
    }

    /// <summary>
    /// Waits for a move count of exactly 1, so it serves only for the first move of a level.
    /// </summary>
    void Move()
    {
        Swipe();
        game.Until(static () => GorvUtils.GM is { Moves: 1, IsPlayersTurn: true });
    }

    [Fact]
    public void A_lesson_begins_once_goals_and_boosters_have_landed()
    {
        Begin();
        PageManager.Change(nameof(PlayPage), new PlayPage.Parameter(DataManager.BaseTheme.levels[12], OnBoosters: [true, true, true]));
        // The landing has to be seen first. Otherwise the last check could pass because it had not
        // even begun.
        game.Until(static () => PlayPage.AreBoostersLanding);
        game.Until(static () => TutorialOverlay.Task != null);
        Assert.Equal((false, false), (Parcel.IsOnItsWay, PlayPage.AreBoostersLanding));
    }

    /// <summary>A rainbow among the boosters would prevent the move that the lesson asks for.</summary>
    [Fact]
    public void Boosters_that_come_along_leave_a_lesson_its_jewels()
    {
        Begin();
        // Twelve tries, since a single one might leave these cells alone by chance. Passing the
        // ids as free means that the wallet need not hold the boosters.
        for (var tries = 0; tries < 12; tries++)
        {
            game.Enter(101);
            _ = PlayPage.SetReadyBoosters([true, true, true, true, true, true], free: ReadyPopup.readyIds);
            // The four cells that must keep normal jewels: three side by side in row 4, and the
            // one at (4,3) next to the middle one.
            foreach (var place in (Point[])[new(3, 4), new(4, 4), new(5, 4), new(4, 3)])
                Assert.IsType<NormalPiece>(GorvUtils.GM[place]!.PD);
        }
    }

    /// <summary>
    /// Stars, coins and the way to the chest come one after the other. The
    /// click that brings them all at once must not press a button that appears.
    /// </summary>
    [Theory, InlineData(0, 500), InlineData(0, -220), InlineData(null, null)]
    public void A_click_or_a_key_brings_a_result_to_its_end(int? x, int? y)
    {
        Begin();
        game.Enter(12);
        game.Win();
        game.UntilAt(nameof(ClearPopup));
        game.Tick(20);
        // The button isn't there yet, so the result is still being shown when the click or the key
        // comes.
        Assert.Null(game.Find("Next"));
        if (y == null) game.Press(Key.Escape);
        else
        {
            // The places are given from the middle of the stage. Without one the test presses
            // Escape instead.
            var place = Camera.Stage / 2 + new Vector2(x!.Value, y.Value);
            game.Run(() => Input.Current.Report(new(InputKind.PointerDown, place)));
            // Button down and button up lie 3 ticks apart, so "Next" may appear between them. It
            // must not take the release as a click.
            game.Tick(3);
            game.Run(() => Input.Current.Report(new(InputKind.PointerUp, place)));
        }
        game.Tick(3);
        Assert.NotNull(game.Find("Next"));
        game.Tick(60);
        // Still on the result a second later, so "Next" was shown but not pressed. All 30 coins
        // are in the piggy bank, although their way there was cut short.
        Assert.True(IsAt(nameof(ClearPopup)));
        Assert.Equal(30, PiggyBankInfo.GetSumCoin);
    }

    /// <summary>The level and its boosters would be lost. Closing the window once more while the question is open closes the game.</summary>
    [Fact]
    public void A_window_that_is_closed_in_the_middle_of_a_level_asks_first()
    {
        var isClosed = false;
        // True means that the game wants to ask and the window stays open, false that it may
        // close.
        bool Asks() => ApplicationEvents.Current.AsksBeforeClosing!();
        Begin();
        TutorialOverlay.Deactivate();
        // Takes the place of closing the window, so that the test can see when the game itself
        // asks for it.
        ApplicationEvents.Current.CloseWindow = () => isClosed = true;
        // No move has been made yet, so there is nothing to lose and no question.
        Assert.False(Asks());
        Move();
        // The question is visible, even if an alert was in front.
        Phone.Current.ShowAlert("Purchase", "", "Buy", "Cancel", static _ => { });
        game.Tick(30);
        Assert.True(Asks());
        // The question is still open from the call before, so this second try is allowed to close.
        Assert.False(Asks());
        game.UntilAt(nameof(IngameExitPopup));
        game.Press("PlayOn");
        game.Until(static () => NoPopup() && GorvUtils.GM.IsPlayersTurn);
        // After "PlayOn" the permission is gone, and the next try asks again.
        Assert.True(Asks());
        game.UntilAt(nameof(IngameExitPopup));
        Assert.Contains("Leaving?", Texts);
        Assert.False(isClosed);
        game.Press("Exit");
        game.Until(() => isClosed);
        Assert.Empty(game.Errors);
    }

    /// <summary>The player can still get more moves.</summary>
    [Fact]
    public void A_window_that_is_closed_out_of_moves_asks_once()
    {
        Begin();
        TutorialOverlay.Deactivate();
        game.Lose();
        game.UntilAt(nameof(ContinuePopup));
        Assert.True(ApplicationEvents.Current.AsksBeforeClosing!());
        game.UntilAt(nameof(IngameExitPopup));
        game.Press("PlayOn");
        game.UntilAt(nameof(ContinuePopup));
        // The player has already answered the question once in this state, so the second try
        // closes without asking.
        Assert.False(ApplicationEvents.Current.AsksBeforeClosing());
        Assert.Empty(game.Errors);
    }

    /// <summary>A video for more moves plays, or the shop lies over the offer.</summary>
    [Theory]
    [InlineData("Watch", nameof(ContinuePopup)), InlineData("Plus", nameof(StoreRePopup))]
    public void It_asks_whatever_he_is_doing_there(string button, string screen)
    {
        // Hides the field of the same name. This player has cleared 25 levels and plays the next.
        using var game = new WholeGame { Cleared = 25 }.Open();
        game.Rest();
        game.Enter(26);
        // Switches off the free continue, so that the popup offers its other ways to more moves.
        DataManager.Config.Set("OneTimeFreeContinue", false);
        game.Lose();
        game.UntilAt(nameof(ContinuePopup));
        game.Press(button);
        game.UntilAt(screen);
        // A second for the video to start or the shop to settle. "Watch" leaves ContinuePopup as
        // the screen, "Plus" puts StoreRePopup over it.
        game.Tick(60);
        Assert.True(ApplicationEvents.Current.AsksBeforeClosing!());
        game.UntilAt(nameof(IngameExitPopup));
        game.Press("PlayOn");
        game.UntilAt(screen);
    }

    /// <summary>The pause popup is still closing when the question comes.</summary>
    [Fact]
    public void A_question_before_the_window_closes_keeps_nobody_in_the_pause()
    {
        Begin();
        TutorialOverlay.Deactivate();
        // Counts a move without playing one, because a level without any move would close without
        // a question.
        GorvUtils.GM.Moves++;
        game.Press(Key.Escape);
        // The question follows in the same moment, while the pause popup closes. The board must be
        // playable after "PlayOn" and not remain paused.
        game.Press("Resume");
        Assert.True(ApplicationEvents.Current.AsksBeforeClosing!());
        game.Press("PlayOn");
        game.UntilPlayersTurn();
    }

    /// <summary>The jewel that the player pressed first was gone when they released the button.</summary>
    [Fact]
    public void A_press_alone_makes_no_move()
    {
        Begin();
        TutorialOverlay.Deactivate();
        var best = ((SolverIdle)GorvUtils.GM.solver).FindBest()!.Value;
        Report(InputKind.PointerDown, PlaceOf(best.From.PT));
        // Puts a new piece of the same kind and colour under the pressed mouse, so the piece that
        // was pressed is no longer there at the release.
        best.From.ResetPiece(best.From.PD!, best.From.ColorIndex);
        Report(InputKind.PointerUp, PlaceOf(best.From.PT));
        // A press on the neighbour must not complete a swap with the cell that was pressed before.
        Report(InputKind.PointerDown, PlaceOf(best.To.PT));
        game.Tick(30);
        Assert.Equal(0, GorvUtils.GM.Moves);
    }

    /// <summary>A swipe is one move, however far the mouse goes on, and however late the button is released.</summary>
    [Fact]
    public void Clicks_make_no_move_and_a_swipe_makes_one()
    {
        Begin();
        TutorialOverlay.Deactivate();
        // Gives the screen places of the best move, or nothing if the board has none. It is asked
        // anew each time, since the jewels change.
        static Vector2[] Best() =>
            ((SolverIdle)GorvUtils.GM.solver).FindBest() is { } best ? [PlaceOf(best.From.PT), PlaceOf(best.To.PT)] : [];
        // Two separate clicks on neighbours that would make a valid move, so the count stays 0
        // because clicks don't swap and not because the move is impossible.
        foreach (var place in Best())
        {
            Report(InputKind.PointerDown, place);
            Report(InputKind.PointerUp, place);
        }
        game.Tick(30);
        Assert.Equal(0, GorvUtils.GM.Moves);
        var (from, to) = (Best()[0], Best()[1]);
        Report(InputKind.PointerDown, from);
        Report(InputKind.PointerMove, to);
        game.Until(static () => GorvUtils.GM is { Moves: 1, IsPlayersTurn: true });
        // The button is still held from the first swipe. The mouse now crosses another possible
        // move, which must not be played.
        foreach (var place in Best()) Report(InputKind.PointerMove, place);
        Report(InputKind.PointerUp, to);
        game.Tick(30);
        Assert.Equal(1, GorvUtils.GM.Moves);
        Assert.Empty(game.Errors);
    }

    /// <summary>Otherwise the player would pay for moves that they make beneath the explanation, and couldn't see how many are left.</summary>
    [Fact]
    public void An_explanation_is_over_once_the_player_plays_where_it_points()
    {
        Begin();
        PageManager.Change(nameof(PlayPage), new PlayPage.Parameter(DataManager.BaseTheme.levels[12]));
        game.Until(static () => TutorialOverlay.Task != null && GorvUtils.GM.IsPlayersTurn);
        Swipe(new(2, 3), new(2, 4));
        // The explanation goes away by the move alone. Its own button isn't pressed.
        game.Until(static () => TutorialOverlay.Task == null);
    }

    /// <summary>The lesson's first jewels still fall when the player swipes elsewhere.</summary>
    [Fact]
    public void A_quick_hand_skips_no_step_of_a_lesson()
    {
        LearnOfRainbows();
        Swipe(new(4, 7), new(4, 8));
        game.Until(static () => GorvUtils.GM.Moves == 1);
        game.Tick(30);
        // This swipe would match three: it brings colour 4 from (2,2) beside (0,1) and (1,1). The
        // lesson isn't over, so it must not count, and Moves stays 1.
        Swipe(new(2, 2), new(2, 1));
        game.Until(static () => TutorialOverlay.Task != null);
        game.Tick(120);
        Assert.Equal((1, true), (GorvUtils.GM.Moves, TutorialOverlay.Task?.text.Contains("rainbow")));
        Assert.Empty(game.Errors);
    }

    /// <summary>A cascade has moved the rainbow away from where it was made.</summary>
    [Fact]
    public void The_lessons_light_follows_the_rainbow()
    {
        LearnOfRainbows();
        Swipe(new(4, 7), new(4, 8));
        game.Until(static () => GorvUtils.GM[4, 8]!.PD is SpecialFive);
        // Imitates the cascade by hand: (4,8) becomes a normal jewel and the rainbow stands at
        // (4,4).
        GorvUtils.GM[4, 8]!.ResetPiece(GorvUtils.GM.Normal, 4);
        GorvUtils.GM[4, 4]!.ResetPiece(GorvUtils.GM.GetPieceType<SpecialFive>(), 0);
        game.Until(static () => TutorialOverlay.Task != null);
        game.Tick(60);
        Swipe(new(4, 4), new(4, 5));
        // A second move is counted, so the lesson lets the rainbow be swiped at its new place, not
        // only where it was made.
        game.Until(static () => GorvUtils.GM.Moves == 2);
        Assert.Empty(game.Errors);
    }

    // Opens level 3, whose lesson has the player make a rainbow first.
    void LearnOfRainbows()
    {
        Begin();
        game.Win();
        game.Restart();
        game.UntilAt(nameof(LevelPage));
        PageManager.Change(nameof(PlayPage), new PlayPage.Parameter(DataManager.BaseTheme.levels[2]));
        game.Until(static () => TutorialOverlay.Task != null && GorvUtils.GM.IsPlayersTurn);
        // Prepares a second possible move apart from the lesson's. After a swap of (2,1) and (2,2)
        // the cells (0,1), (1,1) and (2,1) all have colour 4.
        foreach (var (x, y, color) in new[] { (0, 1, 4), (1, 1, 4), (2, 1, 5), (2, 2, 4) })
            GorvUtils.GM[x, y]!.ResetPiece(GorvUtils.GM.Normal, color);
        game.Tick(60);
    }

    /// <summary>
    /// Swipes as a mouse would: over the cell, down, across, up. Unlike the swipe without arguments
    /// it goes through the input, so lessons and popups can hold it back.
    /// </summary>
    void Swipe(Point from, Point to)
    {
        foreach (var (kind, cell) in new[]
        {
            (InputKind.PointerMove, from),
            (InputKind.PointerDown, from),
            (InputKind.PointerMove, to),
            (InputKind.PointerUp, to),
        }) Report(kind, PlaceOf(cell));
    }

    /// <summary>
    /// Input comes in screen places, so the position of the cell goes through the main camera. The
    /// cell must exist.
    /// </summary>
    static Vector2 PlaceOf(Point cell) => Cameras.Main.ToScreen(GorvUtils.GM[cell]!.Position);

    /// <summary>
    /// Ticks once after each event, so that the game handles a press and the release after it in
    /// different ticks.
    /// </summary>
    void Report(InputKind kind, Vector2 place)
    {
        Input.Current.Report(new(kind, place, 1));
        game.Tick();
    }

    [Fact]
    public void Boosters_are_paid_with_the_next_move_or_blow()
    {
        Begin();
        TutorialOverlay.Deactivate();
        Wallet.Gain(Goods.Ready[0], 1);
        Wallet.Gain("hammer", 1);
        Quit();
        Enter(10, true, false, false);
        // The line piece is on the board, so the booster has been placed although it isn't paid
        // yet.
        game.Until(static () => GorvUtils.GM.GetPieces<LinePiece>().Any());
        // The level was left before the first move. Its line booster is paid with the first one in another level.
        Quit();
        Enter(11);
        Move();
        Assert.Equal(0, Wallet.GetItemCount(Goods.Ready[0]));
        Wallet.Gain(Goods.Ready[0], 1);

        // While the hammer swings, the player can't swipe. If they leave before it lands, they still have it.
        static void Swing()
        {
            // Right after the click the turn is taken away, but the hammer is still in the wallet.
            // It is paid only when the blow lands.
            PlayOverlay.Instance!.Equipment = GAME_ITEM.HAMMER;
            GorvRelay.FireOnClickPanel(GorvUtils.GM.Boards.First(static b => b.FeelsBlow).PT);
            Assert.Equal((false, 1), (GorvUtils.GM.IsPlayersTurn, Wallet.GetItemCount("hammer")));
        }
        Swing();
        Quit();
        Enter(12, true, false, false);
        // Enters with the line booster and the hammer both unpaid, and waits until the booster has
        // landed before the next blow.
        game.Until(static () => GorvUtils.GM is { IsPlayersTurn: true } gm && gm.GetPieces<LinePiece>().Any() && !PlayPage.AreBoostersLanding);
        Assert.Equal(1, Wallet.GetItemCount("hammer"));
        Swing();
        game.Until(static () => Wallet.GetItemCount("hammer") == 0);
        // The hammer's blow counts as the first move, since it may win the level. So now the line booster is used.
        Assert.Equal(0, Wallet.GetItemCount(Goods.Ready[0]));
        game.Until(static () => GorvUtils.GM.IsPlayersTurn);
        Assert.Empty(game.Errors);
    }

    /// <summary>Only a player who has no booster at all is offered one for a video. The next one has to be bought.</summary>
    [Fact]
    public void A_booster_for_a_video_strikes_once()
    {
        using var player = new WholeGame { Cleared = 30 }.Open();
        player.Rest();
        player.Enter(31);
        player.Press("item_hammer/Button");
        player.UntilAt(nameof(PlayRewardItemPopup));
        player.Press("Watch");
        player.UntilPlayersTurn();
        player.Press("item_hammer/Button");
        var struck = 0;
        // Counts destroyed pieces, so the test sees that the booster from the video really strikes
        // and doesn't merely vanish.
        GorvRelay.OnPieceDestroy += (_, _) => struck++;
        GorvRelay.FireOnClickPanel(GorvUtils.GM.Boards.First(static b => b.FeelsBlow).PT);
        player.UntilPlayersTurn();
        player.Tick(60);
        Assert.NotEqual(0, struck);
        // The gift is used up, so the same button now leads to the shop and no longer to a video.
        player.Press("item_hammer/Button");
        player.UntilAt(nameof(BoosterBundleStorePopup));
        Assert.Empty(player.Errors);
    }

    [Fact]
    public void A_booster_for_a_video_after_a_loss_comes_along_and_is_used_up()
    {
        Begin();
        TutorialOverlay.Deactivate();
        Quit();
        Enter(12);
        game.Lose();
        // The two offers that come before the loss is final, declined in their order.
        foreach (var popup in (string[])[nameof(ContinuePopup), nameof(DontGiveUpPopup)])
        {
            game.UntilAt(popup);
            game.Press("Close");
        }
        game.UntilAt(nameof(FailPopup));
        // Notes what the player has before the video. The gift changes it, and the first move of
        // the next attempt must bring it back to this value.
        var before = Things;
        game.Press("Watch");
        game.Until(() => Things != before);
        game.Press("Replay");
        game.Until(static () => GorvUtils.GM.Boards.Any(PieceDefinition.IsSpecialPiece) && !PlayPage.AreBoostersLanding);
        game.UntilPlayersTurn();
        Move();
        Assert.Equal(before, Things);
        Assert.Empty(game.Errors);
    }

    [Fact]
    public void An_attempt_that_ends_with_the_power_is_reported_when_the_next_one_begins()
    {
        Begin();
        TutorialOverlay.Deactivate();
        Move();
        // Away and back again, as when the player leaves the window for a moment. The game then
        // waits in the pause popup, where it is killed.
        foreach (var isAway in new[] { true, false }) ApplicationEvents.Current.Pause(isAway);
        game.UntilAt(nameof(PausePopup));
        // The expected numbers are read before the game is killed, since the board is gone
        // afterwards.
        var moves = $"{GorvUtils.GM.AllowedMoves}_0_1_{GorvUtils.GM.RemainMoves}";
        game.Kill();
        var ear = new Ear();
        game.Open();
        AnalyticsHelper.RemoveSender(ear);
        AnalyticsHelper.AddSender(ear);
        game.UntilPlayersTurn();
        // Exactly one report, with the numbers of the attempt that the power ended.
        Assert.Contains($"={moves},", Assert.Single(ear.Heard, static e => e.StartsWith("Clearinfo(")));
        Assert.Empty(game.Errors);
    }

    /// <summary>A click between two jewels hits one of them, and the jewel that moves under the mouse doesn't give way to its neighbour.</summary>
    [Theory]
    [InlineData(0), InlineData(3), InlineData(6), InlineData(9)]
    public void A_booster_strikes_also_on_the_line_between_two_cells(int held)
    {
        Begin();
        TutorialOverlay.Deactivate();
        Wallet.Gain("hammer", 1);
        game.Until(static () => GorvUtils.GM.IsPlayersTurn);
        PlayOverlay.Instance!.Equipment = GAME_ITEM.HAMMER;
        // Half way between the middles of (3,3) and (4,3), which is the border of the two cells.
        var line = (PlaceOf(new(3, 3)) + PlaceOf(new(4, 3))) / 2;
        Report(InputKind.PointerMove, line);
        Report(InputKind.PointerDown, line);
        // The time between press and release, from none to 9 ticks. The blow must land however
        // long the button is held.
        game.Tick(held);
        Report(InputKind.PointerUp, line);
        game.Until(static () => Wallet.GetItemCount("hammer") == 0);
    }

    [Fact]
    public void A_booster_thats_clicked_while_jewels_still_fall_stays_where_it_is()
    {
        Begin();
        Quit();
        Wallet.Gain("hammer", 1);
        Enter(10);
        Swipe();
        game.Until(static () => !GorvUtils.GM.IsAllBoardStable);
        // Pressed while jewels fall, so it must do nothing, neither now nor once the board has
        // come to rest.
        game.Press("item_hammer/Button");
        // While jewels fall, the game doesn't offer to buy a booster that the player has run out of.
        game.Press("item_rainbow/Button");
        game.UntilPlayersTurn();
        game.Tick(60);
        Assert.Equal(GAME_ITEM.NONE, PlayOverlay.Instance!.Equipment);
        Assert.True(NoPopup());
        // The same click on a board at rest takes the hammer, so the one before was refused
        // because of the moment.
        game.Press("item_hammer/Button");
        Assert.Equal(GAME_ITEM.HAMMER, PlayOverlay.Instance!.Equipment);
    }

    [Fact]
    public void The_back_key_pauses_the_game_and_a_booster_stays_in_hand()
    {
        Begin();
        TutorialOverlay.Deactivate();
        // The booster is put in hand directly, without paying or clicking. Escape must open the
        // pause and not put the booster back.
        PlayOverlay.Instance!.Equipment = GAME_ITEM.HAMMER;
        game.Press(Key.Escape);
        game.UntilAt(nameof(PausePopup));
        game.Press("Resume");
        game.UntilPlayersTurn();
        Assert.Equal(GAME_ITEM.HAMMER, PlayOverlay.Instance.Equipment);
    }

    [Fact]
    public void Only_who_switches_the_effects_on_hears_a_click()
    {
        Begin();
        TutorialOverlay.Deactivate();
        game.Press(Key.Escape);
        game.UntilAt(nameof(PausePopup));
        // The first click switches the effects off and must be silent, the second switches them on
        // and is heard itself.
        foreach (var isOn in new[] { false, true })
        {
            // A second between the clicks, so that an earlier click sound has ended and isn't
            // mistaken for this one.
            game.Tick(60);
            game.Press("SFX");
            Assert.Equal((isOn, isOn), (VoskSoundHelper.EnableSFX, VoskSoundHelper.IsPlaying("button_click")));
        }
    }

    [Fact]
    public void One_booster_at_a_time_is_chosen_and_only_while_the_board_rests()
    {
        using var player = new WholeGame { Cleared = 20 }.Open();
        foreach (var booster in Booster.All) Wallet.Gain(booster.Id, 1);
        player.Rest();
        player.Enter(21);
        (string Button, GAME_ITEM Chosen, GORV_GAMESTATE State)[] clicks =
        [
            ("item_hammer/Button", GAME_ITEM.HAMMER, GORV_GAMESTATE.PLAY),
            ("item_rainbow/Button", GAME_ITEM.HAMMER, GORV_GAMESTATE.PLAY),
            ("Pause", GAME_ITEM.HAMMER, GORV_GAMESTATE.PLAY),
            ("item_hammer/Button", GAME_ITEM.NONE, GORV_GAMESTATE.PLAY),
            ("item_rainbow/Button", GAME_ITEM.RAINBOW, GORV_GAMESTATE.PLAY),
            ("item_rainbow/Button", GAME_ITEM.NONE, GORV_GAMESTATE.PLAY),
            ("Pause", GAME_ITEM.NONE, GORV_GAMESTATE.PAUSE),
        ];
        // Each row tells what is pressed and what must hold afterwards. With the hammer in hand
        // neither the rainbow nor "Pause" reacts, and a second click on a booster puts it back.
        // The rows build on each other, so their order matters.
        foreach (var click in clicks)
        {
            player.Press(click.Button);
            Assert.Equal(click, (click.Button, PlayOverlay.Instance!.Equipment, GorvUtils.GM.State));
        }
        player.Press("Resume");
        player.UntilPlayersTurn();
        Swipe();
        // The cascade of the swipe still runs, so this click must not choose the hammer even
        // though the player has one.
        player.Press("item_hammer/Button");
        player.UntilPlayersTurn();
        Assert.Equal(GAME_ITEM.NONE, PlayOverlay.Instance!.Equipment);
        Assert.Empty(player.Errors);
    }

    [Fact]
    public void A_lesson_comes_each_time_and_waits_for_its_end()
    {
        using var player = new WholeGame { Cleared = 12 }.Open();
        player.Rest();
        // Plays the level twice, since a lesson that was seen must come again the next time.
        for (var time = 0; time < 2; time++)
        {
            PageManager.Change(nameof(PlayPage), new PlayPage.Parameter(DataManager.BaseTheme.levels[12]));
            player.Until(static () => TutorialOverlay.Task != null);
            // A click beside the explanation. It must still be there a second later and end only
            // with "Done".
            foreach (var kind in new[] { InputKind.PointerDown, InputKind.PointerUp }) Input.Current.Report(new(kind, new(320, 1000), 1));
            player.Tick(60);
            Assert.NotNull(TutorialOverlay.Task);
            player.Press("Done");
            player.Until(static () => !TutorialOverlay.IsActive());
            player.GiveUp();
        }
    }

    /// <summary>The game had selected the booster while it was free. From now on it would cost the player one that they didn't choose.</summary>
    [Fact]
    public void A_booster_whose_free_time_ends_is_the_players_to_choose()
    {
        Begin();
        TutorialOverlay.Deactivate();
        Wallet.Gain(Goods.Ready[0], 1);
        // 4.5 seconds leave time to open the popup and see the booster selected before its free
        // time runs out.
        TimeManager.StartTimer(TimeManager.InfiniteKey(Goods.Ready[0]), ServerTime.Instance.GetServerTime().AddSeconds(4.5));
        PopupManager.Show(
            nameof(ReadyPopup),
            new LevelChoice(DataManager.BaseTheme, DataManager.BaseTheme.levels[9], GameMode.Default));
        static bool IsSelected() => World.Current.Root.GetAllInChildren<ReadyBoosterButtonHandler>()[0].IsSelected;
        game.Until(static () => PopupHelper.IsPopupOpen(nameof(ReadyPopup)) && IsSelected());
        game.Until(static () => !ReadyBoosterButtonHandler.CheckToUseInfiniteBooster(Goods.Ready[0]));
        // One tick for the button to notice the end. The player owns one booster, so it would stay
        // selected if owning were enough.
        game.Tick();
        Assert.False(IsSelected());
        Assert.Empty(game.Errors);
    }

    [Fact]
    public void Nothing_hangs_in_the_air_where_a_page_closes_before_what_was_bought_for_it_has_landed()
    {
        Begin();
        TutorialOverlay.Deactivate();
        Wallet.Gain(Goods.Coin, 100);
        PopupManager.Show(
            nameof(ReadyPopup),
            new LevelChoice(DataManager.BaseTheme, DataManager.BaseTheme.levels[9], GameMode.Default));
        // An offer of a free booster comes before the popup that the test wants, and is declined
        // so that the booster has to be bought.
        game.UntilAt(nameof(FreeBoosterPopup));
        game.Press("Close");
        game.Press(Goods.Ready[0]);
        game.Press("Buy");
        // Waits until the goods are flying and no popup is opening or closing, so that the page is
        // left in the middle of the flight.
        game.Until(static () => Parcel.IsOnItsWay && !PopupManager.IsChanging);
        game.SendAway();
        game.Tick(90);
        // The popup is closed, nothing flies any more, and the 3 boosters bought are in the wallet
        // although they didn't reach their button.
        Assert.Equal((false, false, 3), (PopupHelper.IsPopupOpen(nameof(ReadyPopup)), Parcel.IsOnItsWay, Wallet.GetItemCount(Goods.Ready[0])));
    }

    [Fact]
    public void Free_time_won_beside_the_boosters_counts_for_the_level_at_hand()
    {
        Begin();
        TutorialOverlay.Deactivate();
        PopupManager.Show(
            nameof(ReadyPopup),
            new LevelChoice(DataManager.BaseTheme, DataManager.BaseTheme.levels[9], GameMode.Default));
        game.UntilAt(nameof(ReadyPopup));
        static bool[] Selected() =>
            [.. World.Current.Root.GetAllInChildren<ReadyBoosterButtonHandler>().Select(static b => b.IsSelected)];
        Assert.Equal([false, false, false], Selected());
        Trade.Give([new Amount("ready_rainbow_timer", 15)], "race");
        // Checked without a tick in between: the third button is selected as soon as the free time
        // is given.
        Assert.Equal([false, false, true], Selected());
        Assert.Empty(game.Errors);
    }

    /// <summary>The booster's free time ends between the click on "Play" and the first move.</summary>
    [Fact]
    public void A_booster_that_was_unlimited_when_chosen_costs_nothing()
    {
        Begin();
        TutorialOverlay.Deactivate();
        Wallet.Gain(Goods.Ready[0], 1);
        // One second, long enough to enter the level as unlimited and too short to last until the
        // first move.
        TimeManager.StartTimer(TimeManager.InfiniteKey(Goods.Ready[0]), ServerTime.Instance.GetServerTime().AddSeconds(1));
        PageManager.Change(nameof(PlayPage), new PlayPage.Parameter(DataManager.BaseTheme.levels[9], OnBoosters: [true, false, false]));
        game.Until(static () => GorvUtils.GM is { CurrentLevel.GlobalIndex: 10, IsPlayersTurn: true });
        game.Until(static () => GorvUtils.GM.Boards.Any(static b => b.PD is HorizontalPiece or VerticalPiece));
        var best = ((SolverIdle)GorvUtils.GM.solver).FindBest()!.Value;
        Swipe(best.From.PT, best.To.PT);
        game.Until(static () => GorvUtils.GM.Moves == 1);
        // Makes sure that the free time is over by now. Otherwise the booster that is still in the
        // wallet would prove nothing.
        Assert.False(ReadyBoosterButtonHandler.CheckToUseInfiniteBooster(Goods.Ready[0]));
        Assert.Equal(1, Wallet.GetItemCount(Goods.Ready[0]));
    }

    [Fact]
    public void The_first_four_levels_are_played_without_boosters_and_behind_them_none_is_given_twice()
    {
        using var old = new WholeGame { Cleared = 12 }.Open();
        old.Rest();
        // The first and the third booster are unlimited for an hour, so they would be selected by
        // themselves wherever that is allowed.
        foreach (var id in (string[])[Goods.Ready[0], Goods.Ready[2]])
            TimeManager.StartTimer(TimeManager.InfiniteKey(id), ServerTime.Instance.GetServerTime().AddHours(1));
        var (row, levels) = (new ReadyBoosterRow(), DataManager.BaseTheme.levels);
        World.Current.Add(new Canvas { Children = [row] });
        // Level 4, since the list starts at 0. The free time of two boosters selects none here.
        row.Show(levels[3], GameMode.Default);
        old.Tick(10);
        Assert.Equal([false, false, false], row.Selected);
        // A booster that was given for a video can be used even in the first four levels, and its button shows that.
        row.SelectForFree(1);
        Assert.Equal(
            [(false, true), (true, false), (false, true)],
            row.GetAllInChildren<ReadyBoosterButtonHandler>().Select(static b => (b.IsSelected, b.lockImage.Active)));
        row.Show(levels[4], GameMode.Default);
        // Level 5 takes the two unlimited boosters. Only the middle one, index 1, is then left as
        // a possible gift, so no booster comes twice.
        old.Until(() => row.Selected is [true, false, true]);
        Assert.Equal([1], row.WithoutGift);
    }

    [Fact]
    public void Behind_a_level_that_is_played_again_comes_the_next_one()
    {
        Begin();
        // With five levels cleared, a jump to the first open level would lead to level 6. The test
        // asks for level 2, the one behind the level just played.
        Array.ForEach(DataManager.BaseTheme.levels[..5], static level => level.record.Cleared = true);
        game.Win();
        game.Press("Next");
        game.UntilAt(nameof(ReadyPopup));
        Assert.Equal(2, GorvUtils.GM.CurrentLevel!.GlobalIndex);
    }

    [Fact]
    public void A_level_begins_soon_after_the_click()
    {
        Begin();
        game.Win();
        game.Restart();
        game.UntilAt(nameof(LevelPage));
        game.Press("PlayLevel");
        game.UntilAt(nameof(ReadyPopup));
        game.Press("Play");
        var ticks = game.Until(static () => IsAt(nameof(PlayPage))
            && GorvUtils.GM is { State: GORV_GAMESTATE.PLAY, CanMove: true, IsAllBoardStable: true });
        // At 60 ticks a second that is at most 78 ticks from the click to a board that can be
        // played.
        Assert.InRange(ticks, 1, 1.3 * Clock.TicksPerSecond);
        Assert.Empty(game.Errors);
    }

    [Fact]
    public void A_continue_is_paid_once_and_the_play_goes_on()
    {
        Begin();
        TutorialOverlay.Deactivate();
        for (var round = 0; round < 2; round++)
        {
            game.Lose();
            game.UntilAt(nameof(ContinuePopup));
            // The first continue is free.
            if (round == 1)
            {
                Wallet.Gain("coin", 100);
                var popup = (ContinuePopup)PopupManager.CurrentPopup!;
                // The popup opened before the coins came, so it is entered once more with them in
                // the wallet.
                popup.OnWillEnter(new ContinuePopup.Parameter(GAMEOVER_REASON.MOVE, GorvUtils.GM.CurrentLevel!));
            }
            var button = World.Current.Root.GetAllInChildren<Button>().Last(static b => b.IsActive && b.Name == "Continue");
            // Two clicks at once, as from a nervous hand. Only the first may count.
            button.Click();
            button.Click();
            game.UntilPlayersTurn();
        }
        // Two continues have brought 10 moves together. Of 100 coins 80 are left, so the first was
        // free and the double click paid 20 only once.
        Assert.Equal((10, 80), (GorvUtils.GM.ExtraMoves, Coins));
        Assert.Empty(game.Errors);
    }

    /// <summary>The pictures beside the moves show which boosters come, and "x2" behind them that each comes twice.</summary>
    [Theory, InlineData(1), InlineData(4), InlineData(6)]
    public void A_continue_brings_all_boosters_that_it_shows(int before)
    {
        Begin();
        game.Enter(12);
        Wallet.Gain("coin", 1000);
        DataManager.Config.Set("OneTimeFreeContinue", false);
        GorvUtils.GM.ContinueCount = before;
        game.Lose();
        game.UntilAt(nameof(ContinuePopup));
        // Counts the visible pictures of boosters inside the popup. The check of the parent leaves
        // out the same pictures elsewhere on the screen.
        var pictures = World.Current.Root.GetAllInChildren<Image>()
            .Count(static i => i.IsActive && ReadyPopup.readyIds.Contains(i.Sprite?.Name) && i.GetInParents<ContinuePopup>() != null);
        var shown = pictures * (Texts.Contains("x2") ? 2 : 1);
        game.Press("Continue");
        // Waits for at least as many special pieces as were promised, counting each picture twice
        // when "x2" is shown.
        game.Until(() => GorvUtils.GM.Boards.Count(PieceDefinition.IsSpecialPiece) >= shown);
        // The earlier continues decide the number of pictures, up to 3: after 1 there is one,
        // after 4 and after 6 there are three.
        Assert.Equal(Math.Min(before, 3), pictures);
    }

    [Fact]
    public void A_newcomer_who_gives_up_is_offered_help_once()
    {
        Begin();
        TutorialOverlay.Deactivate();
        game.Lose();
        game.UntilAt(nameof(ContinuePopup));
        game.Press("Close");
        game.UntilAt(nameof(DontGiveUpPopup));
        game.Press("Close");
        game.UntilAt(nameof(FailPopup));
        // As long as the free continue is unused, the offer of help isn't repeated.
        game.Later(TimeSpan.FromHours(1));
        game.Press("Replay");
        game.UntilPlayersTurn();
        game.Lose();
        game.UntilAt(nameof(ContinuePopup));
        game.Press("Close");
        // This time closing the offer leads straight to the loss, without DontGiveUpPopup in
        // between, even an hour later.
        game.UntilAt(nameof(FailPopup));
    }

    [Fact]
    public void A_level_without_a_board_leads_back_to_the_lobby()
    {
        Begin();
        var level = DataManager.BaseTheme.levels[4];
        // Key and theme now point to nothing, so the page finds no board for this level. The
        // player must get back to the lobby with an alert.
        level.key = "gone";
        level.theme = new Theme { id = "nowhere" };
        PageManager.Change(nameof(PlayPage), new PlayPage.Parameter(level));
        game.UntilAt(nameof(LevelPage));
        Assert.NotNull(World.Current.Root.Find("Alert"));
    }

    [Fact]
    public void A_disk_that_refuses_stops_nobody_and_is_told_once()
    {
        Begin();
        // Makes saving fail until the returned obstacle is deleted.
        var obstacle = game.FillDisk();
        game.Win(2);
        game.UntilAt(nameof(ClearPopup));
        game.Until(() => World.Current.Root.Find("Alert") != null);
        World.Current.Root.Find("Alert")!.GetAllInChildren<Button>().Single().Click();
        // A second reason to save while the disk still refuses. The first alert was closed, so
        // another one would be seen here.
        Trade.Give([new(10)]);
        game.Tick(60);
        Assert.Null(World.Current.Root.Find("Alert"));
        obstacle.Delete();
        game.Restart();
        game.UntilAt(nameof(LevelPage));
        // What could not be saved at once was kept and written later: grade 2, and 40 coins of the
        // win plus the 10 given.
        Assert.Equal((2, 50), (DataManager.BaseTheme.levels[0].record.Grade, Coins));
    }

    /// <summary>The marks may also be so close that their stars stand side by side.</summary>
    [Fact]
    public void A_star_lights_when_the_score_bar_reaches_it()
    {
        Begin();
        int[] marks = [1000, 3900, 4000];
        GorvUtils.GM.Definition.scoreToReach = marks;
        // The bar has taken the level's own marks before, so it is set up again with the new ones.
        PlayOverlay.Instance!.score.OnGameReady();
        foreach (var score in new[] { 1, 999, 1000, 3899, 3900, 3999, 4000, 9000 })
        {
            // IncreaseScore adds, so the difference to the present score is passed. The scores lie
            // just below, on and above each mark.
            GorvUtils.GM.IncreaseScore(score - (int)GorvUtils.GM.Score, default, 0);
            game.Tick(30);
            var bar = PlayOverlay.Instance!.score;
            // The small addition absorbs rounding, so that a bar that ends exactly at a star
            // counts as having reached it.
            var tip = bar.slider.TipAt(bar.slider.Value) + .01f;
            foreach (var (star, mark) in bar.stars.Zip(marks))
                Assert.Equal((score >= mark, score >= mark), (star.Sprite!.Name == "star-on", tip >= star.AnchoredPosition.X));
        }
    }

    /// <summary>Moves that a continue has added count, those that were left in the level before don't.</summary>
    [Theory, InlineData(0), InlineData(5)]
    public void A_win_pays_for_the_moves_that_are_left(int added)
    {
        Begin();
        // Leaves a count behind, as if the level before had ended with 14 moves to spare. None of
        // it may be paid or counted in the next level.
        GorvUtils.GM.BeforeBonusTimeMoveCount = 14;
        game.Enter(12);
        // Uses up all moves of the level, so that only the added ones are left for the bonus.
        GorvUtils.GM.Moves = GorvUtils.GM.AllowedMoves;
        GorvUtils.GM.AddExtraMoves(added);
        GorvUtils.GM.ExecuteBonusTime();
        game.UntilAt(nameof(ClearPopup));
        // 10 coins for each star and one for every two moves left. The division drops the half, so
        // 5 added moves bring 2 coins.
        Assert.Equal(10 * DataManager.BaseTheme.levels[11].record.Grade + added / 2, PiggyBankInfo.GetSumCoin);
        // The statistics only count moves that the player has saved by playing well.
        Assert.Equal(0, GorvUtils.GM.BeforeBonusTimeMoveCount);
    }

    /// <summary>Killed in the tick of the win, long before the chest opens.</summary>
    [Fact]
    public void A_win_holds_its_chest_and_what_was_used()
    {
        Begin();
        // The first level is stored as cleared, so that the next start leads to the lobby and not
        // into that level again.
        DataManager.BaseTheme.levels[0].record.Cleared = true;
        DataManager.BaseTheme.levels[0].SaveContext();
        Wallet.Gain("hammer", 3);
        Wallet.Save();
        Wallet.Use("hammer", 1);
        game.Enter(8);
        game.Win(2);
        game.Kill();
        game.Open();
        game.UntilAt(nameof(LevelPage));
        Assert.Equal((70, 3), (Coins, Wallet.GetItemCount("hammer")));
        Assert.True(DataManager.BaseTheme.levels[7].record is { Cleared: true, GainedReward: true });
        // -1 says that level 8 has no chest left to give, so it can't be opened a second time.
        Assert.Equal(-1, RewardData.Instance.GetEpisodeRewardLevelIndex(8));
    }

    [Fact]
    public void An_episode_chest_that_had_not_opened_when_the_game_ended_opens_at_home()
    {
        using var game = new WholeGame { Cleared = 7 }.Open();
        game.Rest();
        // Level 8 closes an episode, and the restart comes before its chest has been shown.
        game.Enter(8);
        game.Win();
        // Taken after the win, so the contents of the chest are already counted. The popup after
        // the restart only shows them, and "Claim" must not add them again.
        var things = Things;
        game.Restart();
        game.UntilAt(nameof(RewardGetPopup));
        game.Press("Claim");
        game.Rest();
        // Another start shows that the chest is remembered as seen: the game comes to rest without
        // the popup and with the same possessions.
        game.Restart();
        game.Rest();
        Assert.Equal((things, true), (Things, RewardGetPopup.Unseen == null));
    }
}
