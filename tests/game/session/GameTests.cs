using System.Numerics;
using Glintmoor.Engine;
using Glintmoor.Engine.Ui;
using Glintmoor.Game.Boards.Elements;
using Glintmoor.Game.Boards.Engine;
using Glintmoor.Game.Data;
using Glintmoor.Game.Lobby;
using Glintmoor.Game.Monetization;
using Glintmoor.Game.Monetization.Rewards;
using Glintmoor.Game.Navigation;
using Glintmoor.Game.Platform;
using Glintmoor.Game.Session.Play;
using Glintmoor.Game.Session.Popups;
using Glintmoor.Game.Session.Tutorials;
using Glintmoor.Game.Shell;
using Glintmoor.Game.Toolkit;

namespace Glintmoor.Game.Tests.Session;

/// The whole game as a player has it, on one disk over several starts.
public sealed class GameTests : IDisposable
{
    string folder = Directory.CreateTempSubdirectory("glintmoor-game").FullName;
    readonly List<string> errors = [];
    World world;

    public GameTests() => world = Start();

    public void Dispose()
    {
        world.Dispose();
        Directory.Delete(folder, true);
    }

    World Start()
    {
        var made = new World(new WorldOptions { DataFolder = folder });
        made.Run(() =>
        {
            Log.Written += line => { if (line.Kind >= LogKind.Error) lock (errors) errors.Add($"{line.Text} {line.Stack}"); };
            Startup.Prepare();
            Startup.Begin();
        });
        return made;
    }

    void Restart()
    {
        world.Run(() => ApplicationEvents.Current.Quit());
        world.Dispose();
        world = Start();
    }

    /// Nothing is told to end: only what lies on the disk at this moment goes on.
    void Kill()
    {
        var dead = (world, folder);
        folder = Directory.CreateTempSubdirectory("glintmoor-game").FullName;
        foreach (var file in Directory.GetFiles(dead.folder)) File.Copy(file, Path.Combine(folder, Path.GetFileName(file)));
        dead.world.Dispose();
        Directory.Delete(dead.folder, true);
        world = Start();
    }

    /// Returns the ticks that it took.
    int Until(Func<bool> condition)
    {
        var i = 0;
        for (; i < 6000 && !world.Run(condition); i++)
        {
            world.Tick();
            if (i % 4 == 0) Thread.Sleep(1);
        }
        Assert.True(world.Run(condition), $"It never came. {string.Join("\n", errors)}");
        return i;
    }

    void Press(string button) => world.Run(() => world.Root.GetAllInChildren<Button>().Last(b => b.IsActive && b.Name == button).Click());

    static bool IsOn(string page) => !PageManager.IsChanging && PageManager.CurrentPage?.GetName() == page;
    static bool IsOpen(string popup) => !PopupManager.IsChanging && PopupManager.CurrentPopup?.GetName() == popup;
    void UntilPlayable() => Until(static () => IsOn("PlayPage") && GorvUtils.GM is { State: GORV_GAMESTATE.PLAY, IsStable: true });
    void End(bool isWin, int stars) =>
        world.Run(() => GorvUtils.GM.EndGame(isWin ? GAMEOVER_REASON.NONE : GAMEOVER_REASON.MOVE, isWin, stars));

    [Fact]
    public void What_was_won_is_kept_even_if_the_game_ends_the_moment_after()
    {
        UntilPlayable();
        world.Run(() => Assert.True(TutorialOverlay.IsActive()));
        End(true, 2);
        Restart();
        Until(static () => IsOn("LevelPage"));
        world.Run(() =>
        {
            Assert.Equal((true, 2, 1),
                (DataManager.BaseTheme.levels[0].record.Cleared, DataManager.BaseTheme.levels[0].record.Grade, DataManager.PlayedMaxLevel));
            Assert.Equal(40, Wallet.GetItemCount("coin"));
        });
        Assert.Empty(errors);
    }

    [Fact]
    public void A_level_whose_goals_are_met_is_won_also_by_who_leaves_before_its_last_cascade_ends()
    {
        UntilPlayable();
        world.Run(static () => GorvUtils.GM.Definition.numToGet!.CopyTo(GorvUtils.GM.JewelMatchCounts, 0));
        Restart();
        Until(static () => IsOn("LevelPage"));
        world.Run(static () => Assert.Equal((true, 1),
            (DataManager.BaseTheme.levels[0].record.Cleared, DataManager.BaseTheme.levels[0].record.Grade)));
        // Nor do the statistics take it for one that was given up.
        Assert.False(world.Run(ClearInfoDataSerializer.HasSavedLog));
        Assert.Empty(errors);
    }

    [Fact]
    public void A_level_whose_goals_are_met_is_won_also_by_who_quits()
    {
        UntilPlayable();
        world.Run(static () =>
        {
            TutorialOverlay.Deactivate();
            var best = ((SolverIdle)GorvUtils.GM.solver).FindBest()!.Value;
            GorvUtils.GM.Swipe(best.From.PT, best.To.PT);
            GorvUtils.GM.Definition.numToGet!.CopyTo(GorvUtils.GM.JewelMatchCounts, 0);
        });
        Quit();
        Until(static () => IsOpen("ClearPopup"));
        // The bonus of all moves that were left is in it.
        world.Run(static () => Assert.True(DataManager.BaseTheme.levels[0].record is { Cleared: true, Score: > 10_000 }));
        Assert.Empty(errors);
    }

    void Quit()
    {
        world.Run(static () => ((PlayPage)PageManager.CurrentPage!).ShowPausePopup());
        Until(static () => IsOpen("PausePopup"));
        world.Run(static () => PausePopup.ClosePausePopup(true));
    }

    void Enter(int level, params bool[] boosters)
    {
        Until(static () => IsOn("LevelPage"));
        world.Run(() => PageManager.Change("PlayPage",
            new PlayPage.Parameter(DataManager.BaseTheme.levels[level - 1], OnBoosters: boosters)));
        Until(() => IsOn("PlayPage") && GorvUtils.GM is { IsPlayersTurn: true } gm && gm.CurrentLevel!.GlobalIndex == level);
        world.Run(TutorialOverlay.Deactivate);
    }

    void Move()
    {
        world.Run(static () =>
        {
            var best = ((SolverIdle)GorvUtils.GM.solver).FindBest()!.Value;
            GorvUtils.GM.Swipe(best.From.PT, best.To.PT);
        });
        Until(static () => GorvUtils.GM is { Moves: 1, IsPlayersTurn: true });
    }

    /// The level and its boosters would be gone. Whoever closes it once more under the question means it.
    [Fact]
    public void A_window_that_is_closed_in_the_middle_of_a_level_asks_first()
    {
        var isClosed = false;
        bool Asks() => world.Run(static () => ApplicationEvents.Current.AsksBeforeClosing!());
        UntilPlayable();
        world.Run(() =>
        {
            TutorialOverlay.Deactivate();
            ApplicationEvents.Current.CloseWindow = () => isClosed = true;
        });
        Assert.False(Asks());
        Move();
        Assert.True(Asks());
        Assert.False(Asks());
        Until(static () => IsOpen(nameof(IngameExitPopup)));
        Press("PlayOn");
        Until(static () => PopupManager.CurrentPopup == null && GorvUtils.GM.IsPlayersTurn);
        Assert.True(Asks());
        Until(static () => IsOpen(nameof(IngameExitPopup)));
        Assert.False(isClosed);
        Press("Exit");
        Until(() => isClosed);
        Assert.Empty(errors);
    }

    [Fact]
    public void Two_clicks_do_what_a_swipe_does()
    {
        Point? Marked() => world.Run(() => world.Root.GetAllInChildren<ChoiceMark>() is [var mark] ? mark.PT : default(Point?));
        UntilPlayable();
        world.Run(static () =>
        {
            TutorialOverlay.Deactivate();
            Wallet.Gain("hammer", 1);
        });
        var best = world.Run(static () => ((SolverIdle)GorvUtils.GM.solver).FindBest()!.Value);
        var (from, to) = (best.From.PT, best.To.PT);
        var far = new Point(from.X < 4 ? from.X + 2 : from.X - 2, 4);
        Action[] endings =
        [
            () => Click(from), () => Report(InputKind.PointerDown, new(320, 1000)), static () => GorvUtils.GM.Pause(),
            static () => PlayOverlay.Instance!.Equipment = GAME_ITEM.HAMMER,
        ];
        foreach (var end in endings)
        {
            Click(far);
            Assert.Equal(far, Marked());
            Click(from);
            Assert.Equal(from, Marked());
            world.Run(end);
            world.Tick(3);
            Assert.Null(Marked());
            world.Run(static () =>
            {
                GorvUtils.GM.Resume();
                PlayOverlay.Instance!.Equipment = GAME_ITEM.NONE;
            });
        }
        Click(from);
        Click(to);
        Until(static () => GorvUtils.GM.Moves == 1);
        Assert.Null(Marked());
        Assert.Empty(errors);
    }

    /// He would pay for moves that he makes beneath it, and couldn't see how many are left.
    [Fact]
    public void An_explanation_is_over_once_the_player_plays_where_it_points()
    {
        UntilPlayable();
        world.Run(static () => PageManager.Change("PlayPage", new PlayPage.Parameter(DataManager.BaseTheme.levels[12])));
        Until(static () => TutorialOverlay.Task != null && GorvUtils.GM.IsPlayersTurn);
        Swipe(new(2, 3), new(2, 4));
        Until(static () => TutorialOverlay.Task == null);
    }

    /// The lesson's first jewels still fall when the player swipes elsewhere.
    [Fact]
    public void A_quick_hand_skips_no_step_of_a_lesson()
    {
        LearnOfRainbows();
        Swipe(new(4, 7), new(4, 8));
        Until(static () => GorvUtils.GM.Moves == 1);
        world.Tick(30);
        Swipe(new(2, 2), new(2, 1));
        Until(static () => TutorialOverlay.Task != null);
        world.Tick(120);
        world.Run(static () => Assert.Equal((1, true), (GorvUtils.GM.Moves, TutorialOverlay.Task?.text.Contains("rainbow"))));
        Assert.Empty(errors);
    }

    /// A cascade has taken it away from where it was made.
    [Fact]
    public void The_lessons_light_follows_the_rainbow()
    {
        LearnOfRainbows();
        Swipe(new(4, 7), new(4, 8));
        Until(static () => GorvUtils.GM[4, 8]!.PD is SpecialFive);
        world.Run(static () =>
        {
            GorvUtils.GM[4, 8]!.ResetPiece(GorvUtils.GM.Normal, 4);
            GorvUtils.GM[4, 4]!.ResetPiece(GorvUtils.GM.GetPieceType<SpecialFive>(), 0);
        });
        Until(static () => TutorialOverlay.Task != null);
        world.Tick(60);
        Swipe(new(4, 4), new(4, 5));
        Until(static () => GorvUtils.GM.Moves == 2);
        Assert.Empty(errors);
    }

    /// Level 3, where one is made first.
    void LearnOfRainbows()
    {
        UntilPlayable();
        End(true, 3);
        Restart();
        Until(static () => IsOn("LevelPage"));
        world.Run(static () => PageManager.Change("PlayPage", new PlayPage.Parameter(DataManager.BaseTheme.levels[2])));
        Until(static () => TutorialOverlay.Task != null && GorvUtils.GM.IsPlayersTurn);
        world.Run(static () =>
        {
            foreach (var (x, y, color) in new[] { (0, 1, 4), (1, 1, 4), (2, 1, 5), (2, 2, 4) }) GorvUtils.GM[x, y]!
                .ResetPiece(GorvUtils.GM.Normal, color);
        });
        world.Tick(60);
    }

    void Click(Point cell) => Swipe(cell, cell);

    void Swipe(Point from, Point to)
    {
        foreach (var (kind, cell) in new[]
        {
            (InputKind.PointerMove, from),
            (InputKind.PointerDown, from),
            (InputKind.PointerMove, to),
            (InputKind.PointerUp, to),
        }) Report(kind, world.Run(() => Cameras.Main.ToScreen(GorvUtils.GM[cell]!.Position)));
    }

    void Report(InputKind kind, Vector2 place)
    {
        world.Run(() => Input.Current.Report(new(kind, place, 1)));
        world.Tick();
    }

    [Fact]
    public void Boosters_cost_something_only_when_they_do_something()
    {
        UntilPlayable();
        world.Run(static () =>
        {
            TutorialOverlay.Deactivate();
            Wallet.Gain(Goods.Ready[0], 1);
            Wallet.Gain("hammer", 1);
        });
        Quit();
        Enter(10, true, false, false);
        Until(static () => GorvUtils.GM.GetPieces<LinePiece>().Any());
        // Left before the first move, the line wasn't used.
        Quit();
        Enter(11);
        Move();
        Assert.Equal(1, world.Run(static () => Wallet.GetItemCount(Goods.Ready[0])));

        // The hammer swings, and nobody may swipe in between. Whoever leaves before it lands has it still.
        void Swing() => world.Run(static () =>
        {
            PlayOverlay.Instance!.Equipment = GAME_ITEM.HAMMER;
            GorvRelay.FireOnClickPanel(GorvUtils.GM.Boards.First(static b => b.FeelsBlow).PT);
            Assert.Equal((false, 1), (GorvUtils.GM.IsPlayersTurn, Wallet.GetItemCount("hammer")));
        });
        Swing();
        Quit();
        Enter(12);
        Assert.Equal(1, world.Run(static () => Wallet.GetItemCount("hammer")));
        Swing();
        Until(static () => Wallet.GetItemCount("hammer") == 0);
        Until(static () => GorvUtils.GM.IsPlayersTurn);
        Assert.Empty(errors);
    }

    [Fact]
    public void The_back_key_puts_a_booster_back_before_it_pauses_the_game()
    {
        UntilPlayable();
        world.Run(static () =>
        {
            TutorialOverlay.Deactivate();
            PlayOverlay.Instance!.Equipment = GAME_ITEM.HAMMER;
            var page = (PlayPage)PageManager.CurrentPage!;
            page.OnEscape();
            Assert.Equal((GAME_ITEM.NONE, GORV_GAMESTATE.PLAY), (PlayOverlay.Instance.Equipment, GorvUtils.GM.State));
            page.OnEscape();
            Assert.Equal(GORV_GAMESTATE.PAUSE, GorvUtils.GM.State);
        });
    }

    /// He could neither take it back nor did he choose it, and it would cost him one.
    [Fact]
    public void A_booster_whose_free_time_ends_is_the_players_to_choose()
    {
        UntilPlayable();
        world.Run(static () =>
        {
            TutorialOverlay.Deactivate();
            Wallet.Gain(Goods.Ready[0], 1);
            TimeManager.StartTimer(TimeManager.InfiniteKey(Goods.Ready[0]), ServerTime.Instance.GetServerTime().AddSeconds(4));
            PopupManager.Show(
                nameof(ReadyPopup),
                new LevelChoice(DataManager.BaseTheme, DataManager.BaseTheme.levels[9], GameMode.Default));
        });
        static bool IsSelected() => World.Current.Root.GetAllInChildren<ReadyBoosterButtonHandler>()[0].IsSelected;
        Until(static () => PopupHelper.IsPopupOpen(nameof(ReadyPopup)) && IsSelected());
        Until(static () => !IsSelected());
        Assert.Empty(errors);
    }

    [Fact]
    public void Free_time_won_beside_the_boosters_counts_for_the_level_at_hand()
    {
        UntilPlayable();
        world.Run(static () =>
        {
            TutorialOverlay.Deactivate();
            PopupManager.Show(
                nameof(ReadyPopup),
                new LevelChoice(DataManager.BaseTheme, DataManager.BaseTheme.levels[9], GameMode.Default));
        });
        Until(static () => IsOpen(nameof(ReadyPopup)));
        static bool[] Selected() =>
            [.. World.Current.Root.GetAllInChildren<ReadyBoosterButtonHandler>().Select(static b => b.IsSelected)];
        Assert.Equal([false, false, false], world.Run(Selected));
        world.Run(static () => Trade.Give([new Amount("ready_rainbow_timer", 15)], "race"));
        Assert.Equal([false, false, true], world.Run(Selected));
        Assert.Empty(errors);
    }

    /// Its time ends between the click on "Play" and the first move.
    [Fact]
    public void A_booster_that_was_unlimited_when_chosen_costs_nothing()
    {
        UntilPlayable();
        world.Run(static () =>
        {
            TutorialOverlay.Deactivate();
            Wallet.Gain(Goods.Ready[0], 1);
            TimeManager.StartTimer(TimeManager.InfiniteKey(Goods.Ready[0]), ServerTime.Instance.GetServerTime().AddSeconds(1));
            PageManager.Change("PlayPage", new PlayPage.Parameter(DataManager.BaseTheme.levels[9], OnBoosters: [true, false, false]));
        });
        Until(static () => GorvUtils.GM is { CurrentLevel.GlobalIndex: 10, IsPlayersTurn: true });
        Until(static () => GorvUtils.GM.Boards.Any(static b => b.PD is HorizontalPiece or VerticalPiece));
        var best = world.Run(static () => ((SolverIdle)GorvUtils.GM.solver).FindBest()!.Value);
        Swipe(best.From.PT, best.To.PT);
        Until(static () => GorvUtils.GM.Moves == 1);
        world.Run(static () =>
        {
            Assert.False(ReadyBoosterButtonHandler.CheckToUseInfiniteBooster(Goods.Ready[0]));
            Assert.Equal(1, Wallet.GetItemCount(Goods.Ready[0]));
        });
    }

    [Fact]
    public void Behind_a_level_that_is_played_again_comes_the_next_one()
    {
        UntilPlayable();
        world.Run(static () => Array.ForEach(DataManager.BaseTheme.levels[..5], static level => level.record.Cleared = true));
        End(true, 3);
        Until(static () => IsOpen("ClearPopup")
            && World.Current.Root.GetAllInChildren<Button>().Exists(static b => b is { IsActive: true, Name: "Next" }));
        Press("Next");
        Until(static () => IsOpen("ReadyPopup"));
        Assert.Equal(2, world.Run(static () => GorvUtils.GM.CurrentLevel!.GlobalIndex));
    }

    [Fact]
    public void A_level_begins_soon_after_the_click()
    {
        UntilPlayable();
        End(true, 3);
        Restart();
        Until(static () => IsOn("LevelPage"));
        Press("PlayLevel");
        Until(static () => IsOpen("ReadyPopup"));
        Press("Play");
        Assert.InRange(
            Until(static () => IsOn("PlayPage") && GorvUtils.GM is { State: GORV_GAMESTATE.PLAY, CanMove: true, IsAllBoardStable: true }),
            1, 1.3 * Clock.TicksPerSecond);
        Assert.Empty(errors);
    }

    [Fact]
    public void A_continue_is_paid_once_and_the_play_goes_on()
    {
        UntilPlayable();
        world.Run(TutorialOverlay.Deactivate);
        for (var round = 0; round < 2; round++)
        {
            End(false, 0);
            Until(static () => IsOpen("ContinuePopup"));
            world.Run(() =>
            {
                // The first one is a gift.
                if (round == 1) Wallet.Gain("coin", 100);
                if (round == 1)
                    ((ContinuePopup)PopupManager.CurrentPopup!)
                        .OnWillEnter(new ContinuePopup.Parameter(GAMEOVER_REASON.MOVE, GorvUtils.GM.CurrentLevel!));
                var button = world.Root.GetAllInChildren<Button>().Last(static b => b.IsActive && b.Name == "Continue");
                button.Click();
                button.Click();
            });
            UntilPlayable();
        }
        world.Run(() => Assert.Equal((10, 80), (GorvUtils.GM.ExtraMoves, Wallet.GetItemCount("coin"))));
        Assert.Empty(errors);
    }

    [Fact]
    public void A_newcomer_who_gives_up_is_sold_no_boosters_that_are_still_locked()
    {
        UntilPlayable();
        world.Run(TutorialOverlay.Deactivate);
        End(false, 0);
        Until(static () => IsOpen(nameof(ContinuePopup)));
        world.Run(static () => ((ContinuePopup)PopupManager.CurrentPopup!).OnClickClose());
        Until(static () => IsOpen(nameof(FailPopup)));
    }

    [Fact]
    public void A_level_without_a_board_leads_back_to_the_lobby()
    {
        UntilPlayable();
        world.Run(static () =>
        {
            var level = DataManager.BaseTheme.levels[4];
            level.key = "gone";
            level.theme = new Theme { id = "nowhere" };
            PageManager.Change("PlayPage", new PlayPage.Parameter(level));
        });
        Until(static () => IsOn("LevelPage"));
        Assert.NotNull(world.Root.Find("Alert"));
    }

    [Fact]
    public void A_disk_that_refuses_stops_nobody_and_is_told_once()
    {
        UntilPlayable();
        var obstacle = Path.Combine(folder, "preferences.json.next");
        Directory.CreateDirectory(obstacle);
        End(true, 2);
        Until(static () => IsOpen("ClearPopup"));
        Until(() => world.Root.Find("Alert") != null);
        world.Run(() => world.Root.Find("Alert")!.GetAllInChildren<Button>().Single().Click());
        world.Run(() => Trade.Give([new(10)]));
        world.Tick(60);
        Assert.Null(world.Root.Find("Alert"));
        Directory.Delete(obstacle);
        Restart();
        Until(static () => IsOn("LevelPage"));
        world.Run(() => Assert.Equal((2, 50), (DataManager.BaseTheme.levels[0].record.Grade, Wallet.GetItemCount("coin"))));
    }

    /// Also where the marks lie so close that their stars stand side by side.
    [Fact]
    public void A_star_lights_when_the_score_bar_reaches_it()
    {
        UntilPlayable();
        int[] marks = [1000, 3900, 4000];
        world.Run(() =>
        {
            GorvUtils.GM.Definition.scoreToReach = marks;
            PlayOverlay.Instance!.score.OnGameReady();
        });
        foreach (var score in new[] { 1, 999, 1000, 3899, 3900, 3999, 4000, 9000 })
        {
            world.Run(() => GorvUtils.GM.IncreaseScore(score - (int)GorvUtils.GM.Score, default, 0));
            world.Tick(30);
            world.Run(() =>
            {
                var bar = PlayOverlay.Instance!.score;
                var tip = bar.slider.TipAt(bar.slider.Value) + .01f;
                foreach (var (star, mark) in bar.stars.Zip(marks))
                    Assert.Equal((score >= mark, score >= mark), (star.Sprite!.Name == "star-on", tip >= star.AnchoredPosition.X));
            });
        }
    }

    /// Those of a continue count, those of the level before don't.
    [Theory, InlineData(0), InlineData(5)]
    public void A_win_pays_for_the_moves_that_are_left(int added)
    {
        UntilPlayable();
        world.Run(static () =>
        {
            GorvUtils.GM.BeforeBonusTimeMoveCount = 14;
            PageManager.Change("PlayPage", new PlayPage.Parameter(DataManager.BaseTheme.levels[11]));
        });
        Until(static () => IsOn("PlayPage")
            && GorvUtils.GM is { State: GORV_GAMESTATE.PLAY, IsStable: true, CurrentLevel.GlobalIndex: 12 });
        world.Run(() =>
        {
            GorvUtils.GM.Moves = GorvUtils.GM.AllowedMoves;
            GorvUtils.GM.AddExtraMoves(added);
            GorvUtils.GM.ExecuteBonusTime();
        });
        Until(static () => IsOpen("ClearPopup"));
        world.Run(() =>
        {
            Assert.Equal(10 * DataManager.BaseTheme.levels[11].record.Grade + added / 2, PiggyBankInfo.GetSumCoin);
            // Reports tell only those that he has saved by playing well.
            Assert.Equal(0, GorvUtils.GM.BeforeBonusTimeMoveCount);
        });
    }

    /// Killed in the tick of the win, long before the chest opens.
    [Fact]
    public void A_win_holds_its_chest_and_what_was_used()
    {
        UntilPlayable();
        world.Run(static () =>
        {
            DataManager.BaseTheme.levels[0].record.Cleared = true;
            DataManager.BaseTheme.levels[0].SaveContext();
            Wallet.Gain("hammer", 3);
            Wallet.Save();
            Wallet.Use("hammer", 1);
            PageManager.Change("PlayPage", new PlayPage.Parameter(DataManager.BaseTheme.levels[7]));
        });
        Until(static () => IsOn("PlayPage") && GorvUtils.GM is { State: GORV_GAMESTATE.PLAY, IsStable: true, CurrentLevel.GlobalIndex: 8 });
        End(true, 2);
        Kill();
        Until(static () => IsOn("LevelPage"));
        world.Run(static () =>
        {
            Assert.Equal((70, 3), (Wallet.GetItemCount("coin"), Wallet.GetItemCount("hammer")));
            Assert.True(DataManager.BaseTheme.levels[7].record is { Cleared: true, GainedReward: true });
            Assert.Equal(-1, RewardData.Instance.GetEpisodeRewardLevelIndex(8));
        });
    }
}
