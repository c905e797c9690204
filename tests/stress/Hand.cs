using System.Numerics;
using Glintmoor.Engine;
using Glintmoor.Engine.Ui;
using Glintmoor.Game.Account;
using Glintmoor.Game.Boards.Engine;
using Glintmoor.Game.Devtools;
using Glintmoor.Game.Frame;
using Glintmoor.Game.Lobby;
using Glintmoor.Game.Monetization;
using Glintmoor.Game.Navigation;
using Glintmoor.Game.Session.Play;
using Glintmoor.Game.Session.Tutorials;
using Glintmoor.Game.Shell;
using Glintmoor.Game.Toolkit;
using Glintmoor.Levels;

namespace Glintmoor.Stress;

/// <summary>
/// A player who uses the mouse like a person: needs time to move it, holds the button for a while, lets a swipe go late, clicks twice, and
/// clicks where something was a moment ago. Prefers what has the most `Shine`, and doesn't wait until everything stands still.
/// </summary>
sealed class Hand : IDisposable
{
    const int Second = Clock.TicksPerSecond, Minute = 60 * Second, StepsTold = 25;

    // After `LongestStroll` ticks without a move on a board the player looks for a level, and must get into one within `LongestWayBack`.
    const int LongestStroll = 4 * Minute, LongestWayBack = 2 * Minute;

    // Ticks after which a clicked button must have answered, and ticks without input after which the screen must be at rest.
    const int Answer = 50, Calm = 170;

    // Buttons that lead on, and buttons that lead back to where the player can go on.
    static readonly string[] onward = ["PlayLevel", "Play", "Next", "Continue", "Replay", "Home", "Claim", "OK"];
    static readonly string[] back = ["Cancel", "Skip", "Done", "OK", "Claim", "Thanks"];

    sealed record Thing(Element? What, string Name, Vector2 Place, float Shine);
    sealed record Click(Button Button, string Name, int Age) { public bool IsHeard { get; set; } }
    (Button? Button, int Age) last;

    readonly World world;
    readonly Random will;
    readonly int patience;
    readonly Queue<(InputEvent Event, int Wait, Thing? On)> gesture = new();
    readonly Queue<string> steps = new();
    Witness witness = null!;
    List<Thing> seen = [], before = [];
    Vector2 at = Camera.Stage / 2;
    Click? pressed, clicked;
    string lastPlace = "";
    int age, wait, lastPress, calm, locked, deaf, away, wayBack;
    bool hasClosed;

    static GameManager GM => GorvUtils.GM;
    static bool IsAtBoard => PageManager.CurrentPage is PlayPage && PopupManager.CurrentPopup == null && !TutorialOverlay.IsActive();

    /// <summary>Plays in `world`, and ends it in `Dispose`. The services may take `slowness` seconds for an answer.</summary>
    public Hand(int seed, World world, int slowness)
    {
        (this.world, will, patience) = (world, new Random(seed), (15 + 3 * slowness) * Second);
        world.Run(() =>
        {
            witness = new() { LongestStandstill = LongestStroll + LongestWayBack };
            Startup.Prepare(with: Toolbox.Bring);
            Startup.Begin(asksForTerms: true);
        });
    }

    public void Dispose() => world.Dispose();

    public IEnumerable<string> Screens => witness.Screens;
    public int Levels => witness.Levels;

    /// <summary>Plays for at most this many ticks, or until the player closes the game. Returns the number of ticks and the first problem.</summary>
    public (int Ticks, string? Trouble) Live(int atMost)
    {
        // Files are read on other threads, and how long that takes must not change what the player does.
        for (var left = Minute; left > 0 && world.Run(() => PageManager.CurrentPage == null && Look().Count == 0); left--)
        {
            world.Tick();
            Thread.Sleep(1);
        }
        world.Run(() =>
        {
            world.Rules.Seed(world.Options.Seed);
            world.Effects.Seed(world.Options.Seed);
            ApplicationEvents.Current.CloseWindow = () => hasClosed = true;
            witness.Listen();
            Listen();
        });
        for (; age < atMost && !hasClosed && witness.Trouble == null; age++)
        {
            world.Run(Move);
            world.Tick();
            if (age % 16 == 0) Thread.Sleep(0);
            world.Run(Watch);
        }
        world.Run(static () => ApplicationEvents.Current.Quit());
        return (age, witness.Trouble);
    }

    void Listen()
    {
        var sounds = World.Current.Get<ButtonSounds>();
        var play = sounds.Play;
        sounds.Play = button =>
        {
            if (clicked?.Button == button) clicked.IsHeard = true;
            play?.Invoke(button);
        };
        Wallet.itemChangedCallback += (item, change) =>
        {
            Note($"{item.id}{change:+0;-0}");
            if (change < 0 && age - lastPress > 10 * Second) Report($"{item.id} is spent without him");
        };
    }

    // ---- What the player does ----

    void Move()
    {
        if (wait > 0) wait--;
        while (wait == 0 && gesture.TryDequeue(out var next))
        {
            if (next.Event.Kind == InputKind.PointerDown) Press(next.Event.Position, next.On);
            if (next.Event.Kind == InputKind.PointerUp) LetGo(next.Event.Position);
            Input.Current.Report(next.Event);
            wait = next.Wait;
        }
        if (wait == 0) Decide();
    }

    void Press(Vector2 place, Thing? on)
    {
        lastPress = age;
        Note($"{on?.Name} at {Where()}");
        pressed = on?.What is Button { Enabled: true, AnswersTouch: true } button && ImpatientPlayer.FindAt(place) == button
            ? new(button, $"{on.Name} at {Where()}", age)
            : null;
    }

    // A button that could be reached all the time has to answer, unless the click belongs to a row of quick ones.
    void LetGo(Vector2 place)
    {
        // This may also be a button that the player hits where something else was a moment ago.
        if (ImpatientPlayer.FindAt(place) is not Button button) return;
        var isSecond = button.TakesDoubleAsOne && last.Button == button && age - last.Age < Second / 2;
        last = (button, age);
        if (pressed is not { Button: { World: not null, Enabled: true, AnswersTouch: true } meant } press || meant != button) return;
        if (!isSecond && !Pointer.Current.HasStopped && !Pointer.Current.IsImpatient(place)) clicked ??= press with { Age = age };
    }

    // Waits between a few ticks and some seconds, and then chooses what to do next.
    void Decide()
    {
        Then(new(InputKind.PointerMove, at), will.Next(10) switch { < 3 => will.Next(1, 6), < 8 => will.Next(6, 50), _ => will.Next(50, 200) });
        before = seen;
        if (wayBack > 0) ClickShining(Look());
        else if (IsAtBoard && will.Next(40) > 0) Play();
        else Wander();
    }

    void Wander()
    {
        seen = Look();
        switch (will.Next(200))
        {
            case < 4: Hit(Key.Escape); break;
            case < 6: Hit(will.Next(2) == 0 ? Key.Space : Key.Enter); break;
            case < 9: Drag(new(null, "drag", Anywhere(), 1), Anywhere()); break;
            case < 12: Then(new(InputKind.Wheel, new(0, will.Next(-5, 6)))); break;
            case < 13: Then(new(InputKind.Text, Text: "Wren")); break;
            case < 14: Leave(will.Next(4) > 0 ? TimeSpan.FromMinutes(will.Next(1, 60)) : TimeSpan.FromHours(will.Next(5, 30))); break;
            case < 16: Screen.Current.Size = will.Next(3) switch { 0 => Camera.Stage, 1 => new(2000, 1136), _ => new(640, 1300) }; break;
            case < 18: Then(new(InputKind.PointerMove, at), will.Next(200, 500)); break;
            case < 22: ClickOn(new(null, "nothing", Anywhere(), 1)); break;
            case < 30 when before.Count > 0: ClickOn(before[will.Next(before.Count)]); break;
            case < 60 when seen.Count > 0: ClickOn(seen[will.Next(seen.Count)]); break;
            default: ClickShining(seen.Count > 0 ? seen : before); break;
        }
    }

    // Makes mostly good moves. Some levels are ended early, since what comes between levels matters more here.
    void Play()
    {
        var overlay = PlayOverlay.Instance!;
        var isMyTurn = GM.IsPlayersTurn;
        switch (will.Next(100))
        {
            case < 2: Hit(Key.Escape); break;
            case < 4: Wander(); break;
            case < 7: ClickOn(See(overlay.itemToggleButtons[will.Next(3)].button)); break;
            case < 10 when isMyTurn:
                var isWon = will.Next(4) > 0;
                GM.EndGame(isWon ? GAMEOVER_REASON.NONE : GAMEOVER_REASON.MOVE, isWon, isWon ? will.Next(1, 4) : 0);
                break;
            case < 25 when GM[will.Next(9), will.Next(9)] is { } cell:
                ClickOn(new(null, $"jewel {cell.PT}", Cameras.Main.ToScreen(cell.Position), 1));
                break;
            case < 50 when overlay.tapToSkip.IsActive: ClickOn(See(overlay.tapToSkip)); break;
            default:
                if (isMyTurn && ((SolverIdle)GM.solver).FindBest() is { } best)
                {
                    var (from, to) = (Cameras.Main.ToScreen(best.From.Position), Cameras.Main.ToScreen(best.To.Position));
                    Drag(new(null, $"swipe {best.From.PT}-{best.To.PT}", from, 1), to + (to - from) * (.7f * will.NextSingle()));
                }
                break;
        }
    }

    void Then(InputEvent what, int wait = 1, Thing? on = null) => gesture.Enqueue((what, wait, on));

    Vector2 Anywhere() => new(will.Next((int)Camera.Stage.X), will.Next((int)Camera.Stage.Y));

    void Reach(Vector2 to, int ticks)
    {
        for (var i = 1; i <= ticks; i++) Then(new(InputKind.PointerMove, Vector2.Lerp(at, to, i / (float)ticks)));
        at = to;
    }

    void ClickShining(List<Thing> things)
    {
        var left = will.NextSingle() * things.Sum(static t => t.Shine);
        if (things.Find(t => (left -= t.Shine) <= 0) is { } chosen) ClickOn(chosen);
    }

    void ClickOn(Thing thing)
    {
        Reach(thing.Place + new Vector2(will.Next(-8, 9), will.Next(-8, 9)), will.Next(3, 15));
        for (var times = will.Next(8) == 0 ? 2 : 1; times > 0; times--)
        {
            Then(new(InputKind.PointerDown, at, 1), will.Next(4, 13), thing);
            Then(new(InputKind.PointerUp, at, 1), will.Next(4, 9));
        }
    }

    void Drag(Thing thing, Vector2 to)
    {
        Reach(thing.Place, will.Next(3, 12));
        Then(new(InputKind.PointerDown, at, 1), will.Next(1, 4), thing);
        Reach(to, will.Next(3, 9));
        Then(new(InputKind.PointerMove, at), will.Next(1, 61));
        Then(new(InputKind.PointerUp, at, 1));
    }

    void Hit(Key key)
    {
        Note($"{key} at {Where()}");
        Then(new(InputKind.KeyDown, Key: key), will.Next(3, 10));
        Then(new(InputKind.KeyUp, Key: key));
    }

    // The window is minimised while `time` passes.
    void Leave(TimeSpan time)
    {
        Note($"away for {time}");
        ApplicationEvents.Current.Pause(true);
        world.Clock.Shift += time;
        ApplicationEvents.Current.Pause(false);
    }

    // ---- What the player sees ----

    List<Thing> Look() => [.. world.Root.GetAllInChildren<Element>()
        .Where(static e => e.IsActive && ImpatientPlayer.Answers(e) && ImpatientPlayer.FindAt(e.Bounds.Center) == e).Select(See)];

    Thing See(Element what)
    {
        var name = what.Name is { Length: > 0 } own ? own : what.GetType().Name;
        var shine = what is not Button { Enabled: true } ? .5f : onward.Contains(name) ? 6 : 2;
        if (wayBack > 0)
            shine = name is "PlayLevel" or "Play" || name == "Home" && LevelPage.coreFlowPage!.IsElsewhere ? 60
                : name.StartsWith("Close", StringComparison.Ordinal) || back.Contains(name) ? 10
                : .2f;
        return new(what, name, what.Bounds.Center, shine);
    }

    static string Where() => $"{PageManager.CurrentPage?.GetName()}"
        + $"{(LevelPage.IsCurrent ? $" {LevelPage.coreFlowPage?.Current}" : "")}"
        + string.Concat(PopupManager.GetOpenedPopups.Select(static p => $" > {p.GetName()}"));

    void Note(string what)
    {
        steps.Enqueue($"{age}: {what}");
        if (steps.Count > StepsTold) steps.Dequeue();
    }

    void Report(string trouble) => witness.Note($"{trouble}. He's at {Where()}. Before:\n  {string.Join("\n  ", steps)}");

    void Watch()
    {
        witness.Watch();
        if (clicked is { } click && age - click.Age > Answer)
        {
            if (!click.IsHeard) Report($"{click.Name} doesn't answer");
            clicked = null;
        }
        // Dialogs lie in front of the lock: the terms, or a question that the player is slow to answer.
        var isLocked = (ScreenLock.IsLock || ScreenMultiLock.IsLock) && PageManager.CurrentPage != null;
        locked = isLocked && world.Root.GetInChildren<Dialog>() == null ? locked + 1 : 0;
        if (locked > patience) Report("Nothing answers him");
        var isDeaf = LevelPage.coreFlowPage is { } tabs && LevelPage.IsCurrent && !((Element)tabs.Object).IsInteractable;
        deaf = isDeaf && PopupManager.CurrentPopup == null ? deaf + 1 : 0;
        if (deaf > 3 * Second) Report("The lobby lies open, and doesn't answer him");
        FindBack();
        var place = Where();
        calm = place == lastPlace && !isLocked && age > lastPress + 1 ? calm + 1 : 0;
        lastPlace = place;
        if (calm == Calm && WhatIsOdd() is { } odd) Report(odd);
    }

    void FindBack()
    {
        away = IsAtBoard && GM.IsPlayersTurn ? 0 : away + 1;
        if (away == 0) wayBack = 0;
        else if (wayBack > 0 && --wayBack == 0) Report("He finds no way into a level");
        else if (away == LongestStroll) wayBack = LongestWayBack + patience;
    }

    // Called after some seconds without input, when everything must have arrived. Returns what is odd, or null.
    static string? WhatIsOdd()
    {
        // While a question about the account is open, popups are hidden.
        if (World.Current.Root.GetInChildren<AccountDialog>() != null) return null;
        if (PopupManager.CurrentPopup is GamePopup popup)
            return popup.Object.Find("Root") is Visual root && (!root.IsShown || root.Opacity < 1 || Math.Abs(root.Scale.X - 1) > .1f)
                ? $"{popup.GetName()} is only half there"
                : null;
        if (PopupManager.IsChanging || PageManager.IsChanging || MasterOverlay.Instance is not { } bar) return null;
        if (!LevelPage.IsCurrent)
            return PageManager.CurrentPage is PlayPage && bar.content.Active ? "The lobby's bar lies over the board" : null;
        Element[] parts = [bar.content, bar.packageButton, bar.settingsButton];
        if (Array.Exists(parts, static p => !p.IsActive || p.Opacity < 1)) return "A part of the bar is missing";
        if (EscapeButtonHandler.Instance is not { LockCount: 0, Listeners.Count: 1 }) return "The back key goes astray";
        if (bar.coinDisplayer.coinText.Text.Where(char.IsDigit).Aggregate(0, static (n, c) => 10 * n + c - '0') != Wallet.GetItemCount(Goods.Coin))
            return "The bar shows other coins than he has";
        return Parcel.IsOnItsWay || Pool.GetUsingItems("MoveItemUi").Count > 0 ? "Something still flies" : null;
    }
}
