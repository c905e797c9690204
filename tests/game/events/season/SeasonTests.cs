using Glintmoor.Engine;
using Glintmoor.Engine.Ui;
using Glintmoor.Game.Boards.Engine;
using Glintmoor.Game.Data;
using Glintmoor.Game.Events;
using Glintmoor.Game.Events.Season;
using Glintmoor.Game.Frame;
using Glintmoor.Game.Lobby;
using Glintmoor.Game.Monetization;
using Glintmoor.Game.Monetization.Ads;
using Glintmoor.Game.Monetization.Store;
using Glintmoor.Game.Navigation;
using Glintmoor.Game.Platform;
using Glintmoor.Game.Session.Play;
using Glintmoor.Game.Session.Tutorials;
using Glintmoor.Game.Shell;

namespace Glintmoor.Game.Tests.Events.Season;

public sealed class SeasonTests : IDisposable
{
    readonly string home = Directory.CreateTempSubdirectory("glintmoor-season").FullName;
    readonly List<string> errors = [];

    public void Dispose() => Directory.Delete(home, true);

    World Open(string folder, bool isWhole, DateTime built = default)
    {
        var world = new World(new WorldOptions { DataFolder = Path.Combine(home, folder), Built = built });
        world.Run(() =>
        {
            Log.Written += line => { if (line.Kind >= LogKind.Error) errors.Add($"{line.Kind} {line.Text} {line.Stack}"); };
            Startup.Prepare();
            if (isWhole) Startup.Begin();
            else
            {
                new HarrowbyInstance().Initialize();
                Features.Listen();
                Flow.Run(Harrowby.InitHarrowby);
            }
        });
        world.Tick(3);
        if (!isWhole) world.Run(static () => PremiumPassManager.Instance.Init());
        return world;
    }

    static PremiumPassManager pass => PremiumPassManager.Instance;

    static int Until(World world, Func<bool> condition, Action? each = null)
    {
        var ticks = 0;
        for (; ticks < 3000 && !world.Run(condition); ticks++)
        {
            world.Tick();
            each?.Invoke();
            if (ticks % 4 == 0) Thread.Sleep(1);
        }
        Assert.True(world.Run(condition), string.Join(" ", world.Run(static () => PopupManager.GetOpenedPopups.Select(static p => p.GetName()).ToArray())));
        return ticks;
    }

    static Button? Find(World world, string name) => world.Run(() => world.Root.GetAllInChildren<Button>().LastOrDefault(b => b.IsActive && b.Name == name));

    /// With the mouse, where the player sees it.
    static void Press(World world, string name)
    {
        // The store's question stands above everything.
        Until(world, () => !PopupManager.IsChanging && (name == "Buy" || !ScreenMultiLock.IsLock) && Find(world, name) != null);
        world.Tick(2);
        var at = world.Run(() => Find(world, name)!.Bounds.Center);
        foreach (var kind in new[] { InputKind.PointerMove, InputKind.PointerDown, InputKind.PointerUp }) world.Run(() => Input.Current.Report(new InputEvent(kind, at, Button: 1)));
        world.Tick();
    }

    static void Resting(World world) => Until(world, static () => LevelPage.IsCurrent && PopupManager.CurrentPopup == null && !PopupManager.IsChanging, () => world.Run(static () =>
    {
        if (!PopupManager.IsChanging) (PopupManager.CurrentPopup as GamePopup)?.OnClickClose();
    }));

    /// In the lobby, with so many levels cleared.
    World InLobby(int levels)
    {
        var world = Open("player", true);
        Until(world, static () => !PageManager.IsChanging && PageManager.CurrentPage?.GetName() == "PlayPage" && GorvUtils.GM.State == GORV_GAMESTATE.PLAY);
        world.Run(() =>
        {
            foreach (var level in DataManager.BaseTheme.levels.Take(levels))
            {
                (level.record.Cleared, level.record.Grade) = (true, 1);
                level.SaveContext();
            }
            TutorialOverlay.Deactivate();
        });
        foreach (var button in new[] { "Pause", "Quit", "Exit" }) Press(world, button);
        Resting(world);
        world.Tick(120);
        Resting(world);
        return world;
    }

    static void Win(World world, int level)
    {
        world.Run(() => PageManager.Change("PlayPage", new PlayPage.Parameter(DataManager.BaseTheme.levels[level - 1])));
        Until(world, static () => !PageManager.IsChanging && GorvUtils.GM is { IsPlayersTurn: true, State: GORV_GAMESTATE.PLAY });
        world.Run(static () => GorvUtils.GM.EndGame(GAMEOVER_REASON.NONE, true, 3));
    }

    // ---- Seasons ----

    /// A clock face in the player's own zone, and what the pass makes of it.
    [Theory]
    [InlineData("Asia/Tokyo", "de-DE")]
    [InlineData("America/New_York", "th-TH")]
    public void Seasons_turn_on_time_and_nobody_loses_one_to_his_clock(string zone, string language)
    {
        var before = System.Globalization.CultureInfo.CurrentCulture;
        System.Globalization.CultureInfo.CurrentCulture = new(language);
        try
        {
            using var world = Open("player", false);
            world.Run(() => world.Clock.ZoneOverride = TimeZoneInfo.FindSystemTimeZoneById(zone));
            foreach (var (time, season) in new[]
            {
                ("2026-01-12 07:59:50", 113), ("2026-01-12 08:00:00", 114), ("2026-03-09 07:59:50", 117), ("2026-03-09 08:00:00", 118),
                // A flight west, some hours after the turn, and back home.
                ("2026-03-08 20:00:00", 118), ("2026-03-09 09:00:00", 118), ("2027-01-01 00:00:00", 139),
                // A clock that was far ahead is put right.
                ("2026-03-10 09:00:00", 118),
            })
            {
                world.Run(() =>
                {
                    var face = DateTime.Parse(time, System.Globalization.CultureInfo.InvariantCulture);
                    world.Clock.Shift += new DateTimeOffset(face, world.Clock.Zone.GetUtcOffset(face)) - world.Clock.Now;
                });
                // The trusted clock notices and asks anew.
                world.Tick(30);
                world.Run(static () => pass.Init());
                Assert.Equal((time, season), (time, world.Run(static () => PremiumPassManager.CurrentSeason)));
                Assert.InRange(world.Run(static () => pass.Left).TotalDays, 0, 14.6);
            }
        }
        finally { System.Globalization.CultureInfo.CurrentCulture = before; }
    }

    [Fact]
    public void A_machine_that_lives_before_its_game_was_made_turns_nothing()
    {
        using (var right = Open("player", false)) right.Run(static () => pass.Open());
        using var world = Open("player", false, built: new(2030, 1, 1));
        world.Run(static () =>
        {
            World.Current.Clock.Shift = TimeSpan.FromDays(100);
            pass.Init();
        });
        world.Tick(400);
        world.Run(static () => pass.Init());
        Assert.Equal((113, true), world.Run(static () => (PremiumPassManager.CurrentSeason, pass.IsOpen())));
    }

    [Fact]
    public void What_a_season_leaves_is_kept_with_the_tickets_gifts_and_the_last_one()
    {
        using var world = Open("player", false);
        world.Run(static () =>
        {
            pass.Open();
            pass.BuyPremium();
            pass.AddProgress(300);
            Assert.True(pass.UpdateNewStep());
            Assert.False(pass.UpdateNewStep());
            foreach (var step in Enumerable.Range(0, 30))
            {
                Assert.NotNull(pass.ClaimFree(step));
                Assert.Null(pass.ClaimFree(step));
                if (step != 4) pass.ClaimPremium(step);
            }
            // 10 and more coins of the free boxes, and those of the ticket's.
            Assert.Equal(10 + 10 + 10 + 20 + 60 + 60 + 70 + 80 + 90 + 120, Wallet.GetItemCount("coin"));
            World.Current.Clock.Shift += TimeSpan.FromDays(14);
        });
        world.Tick(30);
        world.Run(static () =>
        {
            pass.Init();
            Assert.Equal((114, false, PremiumPassState.NONE), (PremiumPassManager.CurrentSeason, pass.IsPremium, pass.GetState()));
            Assert.Equal(["coin 200", "ready_bombbreaker 1030", "ready_linebreaker 1030", "hammer 2", "ready_rainbow 1"], pass.LeftRewards.Select(static r => $"{r.id} {r.count}"));
            // Nobody has opened this one: its first gift is his all the same, on top of what still waits.
            World.Current.Clock.Shift += TimeSpan.FromDays(14);
        });
        world.Tick(30);
        world.Run(static () =>
        {
            pass.Init();
            Assert.Equal(2, pass.PreviousRewards["ready_rainbow"]);
            var coins = Wallet.GetItemCount("coin");
            pass.TakePreviousRewards();
            pass.TakePreviousRewards();
            Assert.Equal((coins + 200, 0), (Wallet.GetItemCount("coin"), pass.PreviousRewards.Count));
        });
        Assert.Empty(errors);
    }

    [Fact]
    public void The_pass_is_over_with_its_very_last_gift()
    {
        using var world = Open("player", false);
        world.Run(static () =>
        {
            pass.Open();
            pass.AddProgress(300);
            pass.BuyPremium();
            foreach (var step in Enumerable.Range(0, 30)) Assert.True(pass.ClaimFree(step) != null && pass.ClaimPremium(step) != null);
            Assert.Equal((1, PremiumPassState.OPEN), (pass.Waiting, pass.GetState()));
            Assert.NotNull(pass.ClaimPremium(PremiumPassManager.LastRewardStep));
            Assert.Equal((0, PremiumPassState.DONE), (pass.Waiting, pass.GetState()));
        });
    }

    // ---- Whenever the game ends ----

    /// Everything that the pass gives or takes, and the level's own stars.
    static string Owned(World world) => world.Run(static () => string.Join(' ', Goods.All.Select(static g => Wallet.GetItemCount(g.Id)))
        + $" {Goods.Ready.Count(static id => Preferences.HasKey("Infinite" + id))} {PremiumPassManager.CurrentSeason} {pass.GetState()} {pass.TotalProgress} {pass.IsPremium} {pass.Waiting} {string.Join(',', pass.PreviousRewards)}"
        + $" {DataManager.BaseTheme.levels.Sum(static l => l.record.Grade)}");

    [Fact]
    public void Stars_gifts_and_the_ticket_are_there_once_or_not_at_all_whenever_the_game_ends()
    {
        using var world = InLobby(12);
        var copies = 0;
        Func<World, string>? settle = null;
        Assert.True(world.Run(static () => pass.IsOpen()));
        Watch(() => Win(world, 12), () => Resting(world));
        world.Run(static () => Preferences.Together(static () => pass.AddProgress(14)));
        Press(world, "PassStatus");
        Until(world, static () => !ScreenMultiLock.IsLock && PopupManager.CurrentPopup is PremiumPassProgressPopup);
        world.Tick(400);
        world.Run(static () => World.Current.Root.GetAllInChildren<ScrollView>().Last(static s => s.Name == "Track").Offset = default);
        Watch(() => Press(world, "ClaimFree1"), () => world.Tick(150));
        Watch(() => Press(world, "ClaimFree5"), () => Press(world, "Claim"), () => world.Tick(150));
        Press(world, "BuyTicket");
        Press(world, "BuyPass");
        Watch(() => Press(world, "Buy"), () => world.Tick(700));
        Watch(() => Press(world, "ClaimPremium1"), () => world.Tick(150));
        Resting(world);
        // The season turns before his eyes, and he takes what it left.
        static string Things() => string.Join(' ', Goods.All.Select(static g => Wallet.GetItemCount(g.Id)));
        settle = static later =>
        {
            later.Run(static () => World.Current.Clock.Shift = TimeSpan.FromDays(14));
            later.Tick(30);
            return later.Run(static () =>
            {
                pass.Init();
                pass.TakePreviousRewards();
                return Things();
            });
        };
        Watch(() => world.Run(static () => World.Current.Clock.Shift += TimeSpan.FromDays(14)), () => Press(world, "Collect"), () => world.Tick(200));
        Assert.Empty(errors);

        // Looks at what each tick would leave behind.
        void Watch(params Action[] steps)
        {
            HashSet<(string, string)> states = [(Read("preferences.json"), Read("purchases.json"))];
            var before = Owned(world);
            void Look() => states.Add((Read("preferences.json"), Read("purchases.json")));
            world.Run(() => World.Current.Root.Add(new SceneObject().With(new EachTick(Look))));
            foreach (var step in steps) step();
            world.Run(static () => World.Current.Root.GetInChildren<EachTick>()!.Object.Destroy());
            world.Tick(70);
            Look();
            var after = Owned(world);
            Assert.NotEqual(before, after);
            HashSet<string> found = [];
            foreach (var (preferences, purchases) in states)
            {
                var copy = Directory.CreateDirectory(Path.Combine(home, $"copy{copies++}")).FullName;
                File.WriteAllText(Path.Combine(copy, "preferences.json"), preferences);
                if (purchases.Length > 0) File.WriteAllText(Path.Combine(copy, "purchases.json"), purchases);
                using var later = Open(copy, false);
                found.Add((settle ?? Owned)(later));
            }
            // Of a season that turns there are more states, but what they come to is one.
            Assert.Equal(settle == null ? [before, after] : [world.Run(Things)], found);
        }

        string Read(string file) => Path.Combine(home, "player", file) is var path && File.Exists(path) ? File.ReadAllText(path) : "";
    }

    sealed class EachTick(Action look) : Component
    {
        protected override void OnUpdate() => look();
    }

    // ---- What the player sees ----

    [Fact]
    public void Three_stars_fly_in_and_the_next_level_waits_within_two_seconds()
    {
        using var world = InLobby(14);
        // Far from the next step.
        world.Run(static () => pass.AddProgress(pass.GetCurrentData() is var p ? 110 - pass.TotalProgress : 0));
        world.Run(static () => pass.Unseen = 0);
        world.Run(static () => _ = pass.UpdateNewStep());
        Win(world, 14);
        Until(world, () => Find(world, "Next") != null);
        var stars = world.Run(static () => pass.TotalProgress);
        Press(world, "Next");
        Assert.InRange(Until(world, static () => PopupManager.CurrentPopup?.GetName() == "ReadyPopup" && !PopupManager.IsChanging), 1, 2 * Clock.TicksPerSecond);
        Assert.Equal((stars, 0), world.Run(static () => (pass.TotalProgress, pass.Unseen)));
        Assert.Empty(errors);
    }

    [Fact]
    public void Fifty_openings_of_the_track_leave_as_much_as_the_first()
    {
        using var world = InLobby(12);
        int Visit()
        {
            Press(world, "PassStatus");
            Until(world, static () => PopupManager.CurrentPopup is PremiumPassProgressPopup && !ScreenMultiLock.IsLock && !PopupManager.IsChanging);
            world.Run(static () => World.Current.Root.GetAllInChildren<ScrollView>().Last(static s => s.Name == "Track").ScrollTo(new(0, 9000)));
            world.Tick(25);
            Press(world, "Close");
            Until(world, static () => PopupManager.CurrentPopup == null && !PopupManager.IsChanging);
            return world.Run(() => world.Root.GetAllInChildren<SceneObject>(inactiveToo: true).Count);
        }
        Visit();
        var first = Visit();
        for (var i = 0; i < 48; i++) Visit();
        Assert.Equal(first, Visit());
    }

    /// The tab's dot is there before anybody has opened it, and a closed banner answers.
    [Fact]
    public void The_events_tab_calls_the_player_and_tells_when_a_banner_opens()
    {
        using var world = InLobby(5);
        Assert.True(world.Run(static () => World.Current.Root.GetAllInChildren<NoticeDot>().Exists(static d => d.IsActive && d.Parent?.Parent?.Name == "Events")));
        Press(world, "Events");
        world.Tick(40);
        Press(world, nameof(PremiumPassBanner));
        Assert.Contains("Open at level 11", world.Run(static () => World.Current.Root.GetAllInChildren<Label>().Where(static l => l.IsActive).Select(static l => l.Text)));
        for (var i = 0; i < 3; i++) world.Run(RewardVideoAds.AddDailyFreeCoinCount);
        Press(world, nameof(DailyGiftBanner));
        Assert.Contains("Please try again tomorrow", world.Run(static () => World.Current.Root.GetAllInChildren<Label>().Where(static l => l.IsActive).Select(static l => l.Text)));
    }
}
