using System.Collections.Concurrent;
using System.Numerics;
using Glintmoor.Engine;
using Glintmoor.Engine.Ui;
using Glintmoor.Game.Boards.Elements;
using Glintmoor.Game.Boards.Engine;
using Glintmoor.Game.Data;
using Glintmoor.Game.Session.Play;
using Glintmoor.Game.Session.Tutorials;
using Glintmoor.Game.Shell;

namespace Glintmoor.Levels;

/// Plays the whole game with mouse and keys and never waits for anything: swipes, boosters, pauses and answers come at any tick.
public sealed class ImpatientPlayer : IDisposable
{
    const int Minute = 60 * Clock.TicksPerSecond, LongestTurn = 5 * Minute, LongestStandstill = 2 * Minute / 3;
    const int LongestAbsence = 10 * Minute, Together = 20;

    /// Buttons that lead on into the next level.
    static readonly string[] onward = ["PlayLevel", "Play", "Next", "Continue", "Replay"];

    readonly World world;
    readonly Random hand;
    readonly RandomLevels boards;
    readonly List<string> troubles = [];
    readonly Queue<InputEvent> gesture = new();
    string lastSight = "", paidBefore = "", paidFor = "";
    int still, dead, age, away;
    bool wasMyTurn, hasClosed;

    /// Pages and popups that he has seen, and how many levels he has begun.
    public HashSet<string> Screens { get; } = [];
    public int Levels { get; private set; }

    static GameManager GM => GorvUtils.GM;
    static bool IsPlaying => PageManager.CurrentPage is PlayPage;

    public ImpatientPlayer(int seed) : this(seed, new World(new WorldOptions { Seed = (ulong)seed }), asksForTerms: false) { }

    /// The world is his, and ends with him.
    public ImpatientPlayer(int seed, World world, bool asksForTerms)
    {
        (this.world, hand, boards) = (world, new Random(seed), new RandomLevels((ulong)seed));
        world.Run(() =>
        {
            Log.Written += line =>
            {
                if (line.Kind >= LogKind.Error) lock (troubles) troubles.Add($"{line.Text}\n{line.Stack}");
            };
            Startup.Prepare();
            Startup.Begin(asksForTerms);
        });
    }

    public void Dispose() => world.Dispose();

    /// Plays so many games, on the game's levels and on random boards, and returns what went wrong.
    public static string[] Play(int games)
    {
        var found = new ConcurrentQueue<string>();
        // Players who wait for a file would draw ever more of them to the table.
        var seats = new ParallelOptions { MaxDegreeOfParallelism = System.Environment.ProcessorCount };
        Parallel.For(0, (games + Together - 1) / Together, seats, batch =>
        {
            using var player = new ImpatientPlayer(batch + 1);
            foreach (var trouble in player.PlaySome(Math.Min(Together, games - batch * Together)))
                found.Enqueue($"Player {batch + 1}, {trouble}");
        });
        return [.. found.Order(StringComparer.Ordinal)];
    }

    /// The first trouble ends it: what follows would only be its consequence.
    public IReadOnlyList<string> PlaySome(int games)
    {
        if (!Reach(static () => PageManager.CurrentPage is PlayPage or LevelPage && !PageManager.IsChanging))
            return ["start: The game never opens."];
        world.Run(Equip);
        for (var game = 0; game < games; game++)
        {
            var name = world.Run(Choose);
            PlayOne();
            lock (troubles)
                if (troubles.Count > 0) return [$"game {game + 1} ({name}): {troubles[0]}"];
        }
        return [];
    }

    /// Lives in the game for so many ticks, or until he closes it: wherever his mouse leads, and always back into a level.
    /// Returns how many ticks it were, and the first trouble.
    public (int Ticks, string? Trouble) Live(int atMost)
    {
        world.Run(() =>
        {
            ApplicationEvents.Current.CloseWindow = () => hasClosed = true;
            Listen();
        });
        var ticks = 0;
        for (; ticks < atMost && !hasClosed; ticks++)
        {
            // Files are read on other threads.
            if (world.Run(static () => PageManager.CurrentPage == null)) Thread.Sleep(1);
            Step(Wander);
            lock (troubles)
                if (troubles.Count > 0) return (ticks, troubles[0]);
        }
        world.Run(static () => ApplicationEvents.Current.Quit());
        lock (troubles) return (ticks, troubles.FirstOrDefault());
    }

    bool Reach(Func<bool> condition)
    {
        const int patience = 60_000;
        for (var begun = System.Environment.TickCount64; System.Environment.TickCount64 - begun < patience; Thread.Sleep(1))
        {
            if (world.Run(condition)) return true;
            // Files are read on other threads.
            world.Tick(4);
        }
        return false;
    }

    void Equip()
    {
        // How long the game took to load shall not decide what happens in it.
        world.Rules.Seed(world.Options.Seed);
        world.Effects.Seed(world.Options.Seed);
        var own = Root.Data!.gameData.record;
        own.HammerUnlocked = own.CrossHammerUnlocked = own.RainbowUnlocked = true;
        foreach (var booster in Booster.All) Wallet.Gain(booster.Id, 100_000);
        foreach (var id in Goods.Ready) Wallet.Gain(id, 100_000);
        Wallet.Gain(Goods.Coin, 100_000);
        Listen();
    }

    void Listen()
    {
        GorvRelay.OnGameReady += () => age = 0;
        GorvRelay.OnGameStart += () => Levels++;
        GorvRelay.OnPlayerMove += () => age = 0;
        Wallet.itemChangedCallback += (item, change) =>
        {
            if (change >= 0 || Array.TrueForAll(Booster.All, b => b.Id != item.id)) return;
            (paidFor, paidBefore) = (item.id, Describe());
        };
    }

    /// Two of three games are the game's own.
    string Choose()
    {
        var theme = DataManager.BaseTheme;
        var level = hand.Next(3) > 0
            ? theme.levels[hand.Next(theme.levels.Length)]
            : new Level(boards.Next(), hand.Next(1, theme.levels.Length));
        bool[] boosters = [.. Enumerable.Range(0, 3).Select(_ => hand.Next(4) == 0)];
        PageManager.Change("PlayPage", new PlayPage.Parameter(level, GameMode.Default, boosters));
        return level.theme == null ? "random board" : $"level {level.GlobalIndex}";
    }

    void PlayOne()
    {
        (still, dead, away, paidFor) = (0, 0, 0, "");
        var hasBegun = false;
        while (true)
        {
            Step(Decide);
            var isOver = world.Run(() =>
            {
                hasBegun |= IsPlaying;
                return hasBegun && !IsPlaying && !PageManager.IsChanging && PopupManager.CurrentPopup == null;
            });
            lock (troubles)
                if (isOver || troubles.Count > 0) return;
        }
    }

    void Step(Action decide)
    {
        world.Run(() =>
        {
            if (gesture.Count == 0) decide();
            // A quick hand presses and releases within a tick.
            for (var quick = hand.Next(1, 4); quick > 0 && gesture.TryDequeue(out var next); quick--) Input.Current.Report(next);
        });
        world.Tick();
        world.Run(Watch);
    }

    // ---- What he does ----

    void Decide()
    {
        if (hand.Next(5) > 0) return;
        if (PopupManager.CurrentPopup != null || TutorialOverlay.IsActive() && hand.Next(3) == 0) Press();
        else if (IsPlaying) Play();
    }

    /// Between two levels he looks around, with half of his clicks on the way back.
    void Wander()
    {
        if (IsPlaying && PopupManager.CurrentPopup == null)
        {
            Decide();
            return;
        }
        if (hand.Next(20) > 0) return;
        switch (hand.Next(12))
        {
            case 0: Hit(Key.Escape); break;
            case 1: Drag(Anywhere(), Anywhere()); break;
            case 2: gesture.Enqueue(new(InputKind.Wheel, new(0, hand.Next(-5, 6)))); break;
            case 3: gesture.Enqueue(new(InputKind.Text, Text: "Wren")); break;
            case < 8: Press(static e => onward.Contains(e.Name)); break;
            default: Press(); break;
        }
    }

    Vector2 Anywhere() => new(hand.Next((int)Camera.Stage.X), hand.Next((int)Camera.Stage.Y));

    void Play()
    {
        var (x, y) = (hand.Next(9), hand.Next(9));
        if (PlayOverlay.Instance is { Equipment: not GAME_ITEM.NONE } && hand.Next(3) == 0) Swipe(new(x, y), new(x, y));
        else if (PlayOverlay.Instance is { tapToSkip.IsActive: true } overlay && hand.Next(60) == 0)
            Drag(overlay.tapToSkip.Bounds.Center, null);
        else switch (hand.Next(1000))
        {
            case 0: Hit(Key.Escape); break;
            case < 5: Press(); break;
            case < 40: Drag(PlayOverlay.Instance!.itemToggleButtons[hand.Next(3)].button.Bounds.Center, null); break;
            case < 150: Swipe(new(x, y), new(x, y)); break;
            case < 400: Swipe(new(x, y), hand.Next(2) == 0 ? new(x + 1, y) : new(x, y + 1)); break;
            default:
                if (GM.IsPlayersTurn && ((SolverIdle)GM.solver).FindBest() is { } best) Swipe(best.From.PT, best.To.PT);
                break;
        }
    }

    void Hit(Key key)
    {
        gesture.Enqueue(new(InputKind.KeyDown, Key: key));
        gesture.Enqueue(new(InputKind.KeyUp, Key: key));
    }

    /// Anything that answers a click and isn't covered.
    void Press(Predicate<Element>? wanted = null)
    {
        bool IsWanted(Element e) => e.IsActive && Answers(e) && wanted?.Invoke(e) != false && FindAt(e.Bounds.Center) == e;
        var found = world.Root.GetAllInChildren<Element>().FindAll(IsWanted);
        if (found.Count > 0) Drag(found[hand.Next(found.Count)].Bounds.Center, null);
    }

    static bool Answers(SceneObject thing) => thing.Get<IPointerClick>() != null || thing.Get<IPointerDown>() != null;

    static SceneObject? FindAt(Vector2 place)
    {
        SceneObject? found = Pointer.Current.HitTest(place);
        while (found != null && !Answers(found)) found = found.Parent;
        return found;
    }

    void Swipe(Point from, Point to)
    {
        if (GM[from] is { } a && GM[to] is { } b) Drag(Cameras.Main.ToScreen(a.Position), Cameras.Main.ToScreen(b.Position));
    }

    void Drag(Vector2 from, Vector2? to)
    {
        gesture.Enqueue(new(InputKind.PointerMove, from));
        gesture.Enqueue(new(InputKind.PointerDown, from, 1));
        if (to is { } end) gesture.Enqueue(new(InputKind.PointerMove, end, 1));
        gesture.Enqueue(new(InputKind.PointerUp, to ?? from, 1));
    }

    // ---- What he sees ----

    void Watch()
    {
        away = IsPlaying && GM.IsPlayersTurn ? 0 : away + 1;
        if (away > LongestAbsence)
            lock (troubles) troubles.Add(
                $"He finds no way into a level: {PageManager.CurrentPage?.GetName()} {PopupManager.CurrentPopup?.GetName()}");
        if (PageManager.CurrentPage is not { } page) return;
        Screens.Add(PopupManager.CurrentPopup?.GetName() ?? page.GetName());
        var sight =
            $"{page.GetName()} {PopupManager.CurrentPopup?.GetName()} {GM.State} {GM.CurrentLevel?.GlobalIndex} {GM.Moves} {GM.Score}";
        var isFree = GM.IsPlayersTurn || LevelPage.IsCurrent && PopupManager.CurrentPopup == null;
        still = sight == lastSight && !isFree ? still + 1 : 0;
        lastSight = sight;
        if (still > LongestStandstill) Report("Nothing goes on");
        if (++age > LongestTurn && GM.State == GORV_GAMESTATE.BONUS) Report("Bonus time never ends");
        if (!IsPlaying) return;
        var isMyTurn = GM.IsPlayersTurn;
        if (isMyTurn && !wasMyTurn && RestingBoard.Find(GM) is { Length: > 0 } trouble) Report(trouble);
        wasMyTurn = isMyTurn;
        var isStill = GM is { State: GORV_GAMESTATE.PLAY, IsStable: true, IsFinishDropAndMatch: true, AwaitsBlow: false };
        dead = isStill && (GM.Moves >= GM.AllowedMoves || !GM.IsSuggestablePieces()) ? dead + 1 : 0;
        if (dead > Clock.TicksPerSecond) Report("No move is left, and nobody says so");
        if (paidFor.Length == 0 || !isMyTurn && GM.State != GORV_GAMESTATE.OVER) return;
        if (GM.State != GORV_GAMESTATE.OVER && Describe() == paidBefore) Report($"Paid for nothing: {paidFor}");
        paidFor = "";
    }

    void Report(string trouble)
    {
        var busy = GM.Boards.Where(static b => !b.IsStable)
            .Select(static b => $"{b.PT} {b.State} {b.UnstableCount} {b.PND?.ClassName} {b.PD?.ClassName}");
        lock (troubles) troubles.Add($"{trouble}. {lastSight} {GM.Pump.State} {string.Join("; ", busy)}");
    }

    static string Describe() => $"{GM.Score} {string.Concat(GM.Boards.Select(Describe))}";

    static string Describe(Board b) =>
        $"{b.Piece?.PieceInstanceId} {b.PD?.ClassName} {b.PND?.ClassName} "
        + $"{b.Panel.Durability} {b.Panel.lampOn} {b.ShadedDurability} "
        + $"{b.Panel.GO?.Get<JamJar>()?.Durability} {b.Panel.GO?.Get<BurstCakePlate>()?.LitCount} "
        + $"{b.Panel.GO?.Get<LavaCake>()?.Durability};";
}
