using System.Collections.Concurrent;
using System.Numerics;
using Glintmoor.Engine;
using Glintmoor.Engine.Ui;
using Glintmoor.Game.Boards.Elements;
using Glintmoor.Game.Boards.Engine;
using Glintmoor.Game.Data;
using Glintmoor.Game.Devtools;
using Glintmoor.Game.Session.Play;
using Glintmoor.Game.Session.Tutorials;
using Glintmoor.Game.Shell;

namespace Glintmoor.Levels;

/// <summary>Plays the whole game with mouse and keys and never waits for anything: swipes, boosters, pauses and answers come at any tick.</summary>
public sealed class ImpatientPlayer : IDisposable
{
    const int Together = 20;

    readonly World world;
    readonly Random hand;
    readonly RandomLevels boards;
    readonly Queue<InputEvent> gesture = new();
    Witness witness = null!;

    static GameManager GM => GorvUtils.GM;
    static bool IsPlaying => PageManager.CurrentPage is PlayPage;

    public ImpatientPlayer(int seed)
    {
        (world, hand, boards) = (new World(new WorldOptions { Seed = (ulong)seed }), new Random(seed), new RandomLevels((ulong)seed));
        world.Run(() =>
        {
            witness = new();
            Startup.Prepare(with: Toolbox.Bring);
            Startup.Begin();
        });
    }

    public void Dispose() => world.Dispose();

    /// <summary>Plays so many games, on the game's levels and on random boards, and returns what went wrong.</summary>
    public static string[] Play(int games)
    {
        var found = new ConcurrentQueue<string>();
        // Without this limit ever more players would begin, since those who wait for files leave the processor free.
        var seats = new ParallelOptions { MaxDegreeOfParallelism = System.Environment.ProcessorCount };
        Parallel.For(0, (games + Together - 1) / Together, seats, batch =>
        {
            using var player = new ImpatientPlayer(batch + 1);
            foreach (var trouble in player.PlaySome(Math.Min(Together, games - batch * Together)))
                found.Enqueue($"Player {batch + 1}, {trouble}");
        });
        return [.. found.Order(StringComparer.Ordinal)];
    }

    /// <summary>Stops at the first trouble: what follows would only be its consequence.</summary>
    public IReadOnlyList<string> PlaySome(int games)
    {
        if (!Reach(static () => PageManager.CurrentPage is PlayPage or LevelPage && !PageManager.IsChanging))
            return ["start: The game never opens."];
        world.Run(Equip);
        for (var game = 0; game < games; game++)
        {
            var name = world.Run(Choose);
            PlayOne();
            if (witness.Trouble is { } trouble) return [$"game {game + 1} ({name}): {trouble}"];
        }
        return [];
    }

    bool Reach(Func<bool> condition)
    {
        const int patience = 60_000;
        for (var begun = System.Environment.TickCount64; System.Environment.TickCount64 - begun < patience; Thread.Sleep(1))
        {
            if (world.Run(condition)) return true;
            // Ticks slowly, as the game waits for files that other threads read.
            world.Tick(4);
        }
        return false;
    }

    void Equip()
    {
        // Seeds the random numbers anew, as the time that loading took must not decide what happens.
        world.Rules.Seed(world.Options.Seed);
        world.Effects.Seed(world.Options.Seed);
        var own = Root.Data!.gameData.record;
        own.HammerUnlocked = own.CrossHammerUnlocked = own.RainbowUnlocked = true;
        foreach (var booster in Booster.All) Wallet.Gain(booster.Id, 100_000);
        foreach (var id in Goods.Ready) Wallet.Gain(id, 100_000);
        Wallet.Gain(Goods.Coin, 100_000);
        witness.Listen();
    }

    // Begins one of the game's levels, or in one of three games a random board.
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
        witness.BeginAnew();
        var hasBegun = false;
        while (true)
        {
            Step();
            var isOver = world.Run(() =>
            {
                hasBegun |= IsPlaying;
                return hasBegun && !IsPlaying && !PageManager.IsChanging && PopupManager.CurrentPopup == null;
            });
            if (isOver || witness.Trouble != null) return;
        }
    }

    void Step()
    {
        world.Run(() =>
        {
            if (gesture.Count == 0) Decide();
            // Up to three inputs in a tick, like a quick hand that presses and releases at once.
            for (var quick = hand.Next(1, 4); quick > 0 && gesture.TryDequeue(out var next); quick--) Input.Current.Report(next);
        });
        world.Tick();
        world.Run(witness.Watch);
    }

    // ---- What the player does ----

    void Decide()
    {
        if (hand.Next(5) > 0) return;
        if (PopupManager.CurrentPopup != null || TutorialOverlay.IsActive() && hand.Next(3) == 0) Press();
        else if (IsPlaying) Play();
    }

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

    // Clicks anything that answers a click and isn't covered.
    void Press()
    {
        bool IsWanted(Element e) => e.IsActive && Answers(e) && FindAt(e.Bounds.Center) == e;
        var found = world.Root.GetAllInChildren<Element>().FindAll(IsWanted);
        if (found.Count > 0) Drag(found[hand.Next(found.Count)].Bounds.Center, null);
    }

    public static bool Answers(SceneObject thing) => thing.Get<IPointerClick>() != null || thing.Get<IPointerDown>() != null;

    /// <summary>The object that would answer a click at `place`, or null.</summary>
    public static SceneObject? FindAt(Vector2 place)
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
}
