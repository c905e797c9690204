using System.Collections.Concurrent;
using System.Runtime.CompilerServices;
using Glintmoor.Engine;
using Glintmoor.Engine.Ui;
using Glintmoor.Game.Boards.Engine;
using Glintmoor.Game.Data;
using Glintmoor.Game.Devtools;
using Glintmoor.Game.Frame;
using Glintmoor.Game.Lobby;
using Glintmoor.Game.Monetization;
using Glintmoor.Game.Monetization.Store;
using Glintmoor.Game.Navigation;
using Glintmoor.Game.Session.Play;
using Glintmoor.Game.Session.Tutorials;
using Glintmoor.Game.Shell;
using Glintmoor.Services;

namespace Glintmoor.Whole;

/// A player with his machine and the whole game on it, over as many starts as he likes. While the game is open, a test stands inside it:
/// whatever it reads or changes is this game's. Where two players' games are open at once, Run says whose turn it is.
public sealed class WholeGame : IDisposable
{
    const int LongestWait = 6000, MostGuests = 100, LinesToTell = 20;

    readonly string home = Path.Combine(Path.GetTempPath(), $"glintmoor-whole-{Guid.NewGuid():N}");
    readonly ConcurrentQueue<string> log = [];
    GlintmoorServices? own;
    World? world;
    Save? copied;
    World.Scope inside;
    (TimeSpan Shift, TimeZoneInfo? Zone) clock;
    Func<string, bool> isLost = static _ => false;
    Action? look;

    public WholeGame() => Folder = Path.Combine(home, "player");

    // ---- The machine ----

    /// Where his save lies.
    public string Folder { get; init; }

    /// What stands behind the program's name when he starts it.
    public string Arguments { get; set; } = "";

    /// What has to be there when the game starts, each time.
    public Action? BeforeStart { get; set; }

    /// Whether there are services. They go by this game's clock unless others are given, and no kill touches them.
    public bool IsOnline { get; set; }
    public GlintmoorServices Services { get => field ?? (own ??= Serve()); set; }

    /// The services run on his own machine, as in the game that players get: they start, end and die with it.
    public bool HasServicesAtHome { get; init; }

    /// What the game is told about other services, and a way to them in place of the usual one.
    public Dictionary<string, string> Settings { get; } = [];
    public HttpMessageHandler? Net { get; set; }

    /// None: the clock goes on with the ticks, and from one start to the next.
    public ITimeSource? Time { get; set; }

    /// How many levels he has cleared before his first start, with a star each. None: he's new, and begins in the first one.
    public int Cleared { get; init; }

    /// When the game was made: a machine whose clock lies before it doesn't know the time.
    public DateTime Built { get; set; }

    /// Without screens a game has all it remembers and sells, and is there at once.
    public bool HasScreens { get; set; } = true;

    /// Else he's asked for it at the start.
    public bool HasAgreedToTerms { get; init; } = true;

    /// All that the game has reported as an error, over all its starts.
    public ConcurrentQueue<string> Errors { get; } = [];

    public World World => world ?? throw new InvalidOperationException("The game hasn't been opened yet.");
    public DateTimeOffset Now => World.Clock.Now;

    // ---- From start to start ----

    public WholeGame Open()
    {
        if (world == null && Cleared > 0)
            using (var past = new WholeGame { Folder = Folder, HasScreens = false }.Open()) past.Clear(Cleared);
        if (world != null) clock = OwnClock;
        copied?.Put(Folder);
        copied = null;
        world = new World(new WorldOptions
        {
            DataFolder = Folder,
            Arguments = ["Glintmoor", .. Arguments.Split(' ', StringSplitOptions.RemoveEmptyEntries)],
            Net = Net ?? (IsOnline ? new Way(this) : null),
            Services = new Dictionary<string, string>([.. IsOnline ? Services.Settings : WorldOptions.Nobody, .. Settings]),
            Time = Time,
            Built = Built,
        });
        inside = world.Enter();
        Log.Written += Note;
        (Time as Laptop)?.Run(world.Clock);
        (world.Clock.Shift, world.Clock.ZoneOverride) = clock;
        Startup.Prepare(with: Toolbox.Bring);
        BeforeStart?.Invoke();
        if (HasScreens) Startup.Begin(asksForTerms: !HasAgreedToTerms);
        else
        {
            new HarrowbyInstance().Initialize();
            Flow.Run(Harrowby.InitHarrowby);
        }
        Tick(3);
        return this;
    }

    /// He closes the window.
    public void Close()
    {
        Run(static () => ApplicationEvents.Current.Quit());
        End();
    }

    public void Restart()
    {
        Close();
        Open();
    }

    /// Nothing is told to end: the next start finds what lies on the disk at this moment.
    public void Kill()
    {
        var save = Save.On(Folder);
        End();
        save.Put(Folder);
    }

    /// Another machine, not started yet, on whose disk lies what a kill would leave here at this moment.
    public WholeGame Copy() => Copy(Save.On(Folder));

    WholeGame Copy(Save save) => new()
    {
        Arguments = Arguments,
        BeforeStart = BeforeStart,
        IsOnline = HasServicesAtHome,
        HasServicesAtHome = HasServicesAtHome,
        HasScreens = HasScreens,
        HasAgreedToTerms = HasAgreedToTerms,
        clock = OwnClock,
        copied = save,
    };

    /// Without a clock of the machine, time goes on from one start to the next.
    (TimeSpan, TimeZoneInfo?) OwnClock =>
        (World.Clock.Shift + TimeSpan.FromSeconds(Time == null ? World.Clock.Time : 0), World.Clock.ZoneOverride);

    void End()
    {
        if (world == null || world.IsEnding) return;
        // A test that has ended has left it already.
        if (Engine.World.CurrentOrNone == world) inside.Dispose();
        world.Dispose();
        if (HasServicesAtHome) EndServices();
    }

    GlintmoorServices Serve() =>
        new(new ServicesOptions { Folder = HasServicesAtHome ? Folder : null, Now = () => Now, Key = "0123456789abcdef" });

    void EndServices()
    {
        own?.Dispose();
        own = null;
    }

    public void Dispose()
    {
        End();
        EndServices();
        if (Directory.Exists(home)) Directory.Delete(home, true);
    }

    /// Nothing finds room on his disk any more until this is deleted.
    public DirectoryInfo FillDisk()
    {
        // A write that is still under way has a file there.
        Await(Preferences.Saved);
        return Directory.CreateDirectory(Path.Combine(Folder, "preferences.json.next"));
    }

    // ---- Time ----

    public void Tick(int count = 1) => World.Tick(count);

    /// Returns how many ticks it took.
    public int Until(Func<bool> condition, [CallerArgumentExpression(nameof(condition))] string name = "")
    {
        for (var ticks = 0; ticks < LongestWait; ticks++)
        {
            if (Run(condition)) return ticks;
            Tick();
            // Files are read, and services answer, on other threads.
            if (ticks % 4 == 0) Thread.Sleep(1);
        }
        throw new TimeoutException($"It never came: {name}\n{Sight}");
    }

    /// Until this page is there, or this popup in front, and nothing moves any more.
    public void UntilAt(string screen) => Until(() => IsAt(screen), screen);

    public void UntilPlayersTurn() => Until(static () => IsAt(nameof(PlayPage)) && GorvUtils.GM.IsPlayersTurn);

    /// Asks for something and waits for the answer.
    public T Await<T>(Func<Task<T>> ask)
    {
        var answer = Run(ask);
        Until(() => answer.IsCompleted, "an answer");
        return answer.GetAwaiter().GetResult();
    }

    public void Await(Func<Task> ask) => Await(async () =>
    {
        await ask();
        return true;
    });

    /// So much later; the trusted clock notices and asks anew.
    public void Later(TimeSpan time)
    {
        World.Clock.Shift += time;
        Tick(30);
    }

    /// What the clock on the player's wall shows.
    public void SetClock(DateTime time) => Later(new DateTimeOffset(time, World.Clock.Zone.GetUtcOffset(time)) - Now);

    // ---- What he does ----

    /// A button or a switch, with the mouse, as soon as it can be reached.
    public void Press(string name)
    {
        Until(() => !PopupManager.IsChanging && Target(name) is { } found && IsInReach(found), $"a way to press {name}");
        var place = Run(() => Target(name)!.Bounds.Center);
        foreach (var kind in (InputKind[])[InputKind.PointerMove, InputKind.PointerDown, InputKind.PointerUp])
            Run(() => Input.Current.Report(new InputEvent(kind, place, Button: 1)));
        Tick();
    }

    public void Press(Key key)
    {
        foreach (var kind in (InputKind[])[InputKind.KeyDown, InputKind.KeyUp])
            Run(() => Input.Current.Report(new InputEvent(kind, Key: key)));
        Tick();
    }

    /// Turns the wheel over the middle of the stage, down where it's less than 0, as soon as a list is there.
    public void Scroll(float steps)
    {
        Until(static () => Pointer.Current.HitTest(Camera.Stage / 2)?.GetInParents<IWheel>() != null, "a list");
        foreach (var what in (InputEvent[])[new(InputKind.PointerMove, Camera.Stage / 2), new(InputKind.Wheel, new(0, steps))])
            Run(() => Input.Current.Report(what));
        Tick(20);
    }

    /// Into the field that asks him for something.
    public void Type(string text)
    {
        TextField? Field() => World.Root.GetAllInChildren<TextField>().Find(static f => f.IsActive);
        Until(() => Field() != null, "a field to type into");
        Run(() => Field()!.Text = text);
    }

    /// By its name, or by that of what it lies in, too: "item_hammer/Button".
    public Button? Find(string button) => Target(button) as Button;

    Element? Target(string name) => Run(() => World.Root.GetAllInChildren<Element>()
        .LastOrDefault(e => e is Button or Toggle && e.IsActive && (e.Name == name || $"{e.Parent?.Name}/{e.Name}" == name)));

    static bool IsInReach(Element target) =>
        Pointer.Current.HitTest(target.Bounds.Center)?.GetInParents<IPointerClick>() == target && !Pointer.Current.IsImpatient(target.Bounds.Center);

    /// Goes home, or stays on this page, and sends away whoever speaks to him, until he has been alone for some seconds.
    public void Rest(string page = nameof(LevelPage))
    {
        if (page == nameof(LevelPage)) GiveUp();
        for (var (quiet, guests) = (0, 0); quiet < 4; Tick(60))
        {
            Until(() => IsAt(page) || PopupManager.CurrentPopup != null && !PopupManager.IsChanging, page);
            quiet = Run(static () => PopupManager.CurrentPopup) == null ? quiet + 1 : 0;
            if (quiet > 0) continue;
            if (++guests > MostGuests) throw new TimeoutException($"They never leave him alone.\n{Sight}");
            SendAway();
        }
    }

    /// Whoever speaks to him just now.
    public void SendAway() => Run(static () =>
    {
        if (!PopupManager.IsChanging) (PopupManager.CurrentPopup as GamePopup)?.OnClickClose();
    });

    /// As if he had won so many levels, with a star each, and learnt what they teach.
    public void Clear(int levels) => Run(() =>
    {
        foreach (var level in DataManager.BaseTheme.levels.Take(levels))
        {
            (level.record.Cleared, level.record.Played, level.record.Grade) = (true, true, 1);
            level.SaveContext();
        }
        var game = Root.Data!.gameData;
        game.record.HammerUnlocked |= levels >= TutorialScripts.LevelOf(GAME_ITEM.HAMMER);
        game.record.CrossHammerUnlocked |= levels >= TutorialScripts.LevelOf(GAME_ITEM.CROSS_HAMMER);
        game.record.RainbowUnlocked |= levels >= TutorialScripts.LevelOf(GAME_ITEM.RAINBOW);
        game.SaveContext();
    });

    /// Goes straight into a level; nobody teaches him anything there.
    public void Enter(int level, params bool[] boosters)
    {
        var next = new PlayPage.Parameter(DataManager.BaseTheme.levels[level - 1], OnBoosters: boosters);
        Run(() => PageManager.Change(nameof(PlayPage), next));
        Until(() => IsAt(nameof(PlayPage)) && GorvUtils.GM is { IsPlayersTurn: true } game && game.CurrentLevel!.GlobalIndex == level);
        Run(TutorialOverlay.Deactivate);
    }

    public void Win(int stars = 3) => Run(() => GorvUtils.GM.EndGame(GAMEOVER_REASON.NONE, true, stars));

    /// No move is left.
    public void Lose() => Run(static () => GorvUtils.GM.EndGame(GAMEOVER_REASON.MOVE, false, 0));

    /// Leaves a level in its middle, or takes no help after a lost one, and goes back to the lobby. Whoever greets him there still can.
    public void GiveUp()
    {
        static bool IsPlaying() => NoPopup() && IsAt(nameof(PlayPage)) && GorvUtils.GM is { State: GORV_GAMESTATE.PLAY };
        for (var ticks = 0; ticks < LongestWait; ticks++)
        {
            Until(static () => LevelPage.IsCurrent || IsPlaying() || PopupManager.CurrentPopup != null, nameof(LevelPage));
            if (Run(static () => LevelPage.IsCurrent)) return;
            if (!Run(IsPlaying)) SendAway();
            else
            {
                Run(TutorialOverlay.Deactivate);
                foreach (var button in new[] { "Pause", "Quit", "Exit" }) Press(button);
            }
            Tick();
        }
        throw new TimeoutException($"There was no way home.\n{Sight}");
    }

    // ---- What he sees and has ----

    /// Whether this page is there, or this popup in front, and nothing moves any more.
    public static bool IsAt(string screen) => !PageManager.IsChanging
        && !PopupManager.IsChanging
        && (PageManager.CurrentPage?.GetName() == screen || PopupManager.CurrentPopup?.GetName() == screen);

    public static bool NoPopup() => PopupManager.CurrentPopup == null && !PopupManager.IsChanging;

    /// Everything that can be read on the screen.
    public static string[] Texts =>
        [.. Engine.World.Current.Root.GetAllInChildren<Label>().Where(static l => l.IsActive).Select(static l => l.Text)];

    public static int Coins => Wallet.GetItemCount(Goods.Coin);

    /// How much he has of everything that can be owned.
    public static string Things => string.Join(' ', Goods.All.Select(static g => Wallet.GetItemCount(g.Id)));

    /// What this game says, also while another one is open beside it.
    public T Run<T>(Func<T> ask) => World.Run(ask);
    public void Run(Action act) => World.Run(act);

    string Sight => Run(() => $"""
        He's at {PageManager.CurrentPage?.GetName() ?? "no page"}.
        Popups: {Names(PopupManager.GetOpenedPopups.Select(static p => p.GetName()))}
        Buttons: {Names(World.Root.GetAllInChildren<Button>().Where(static b => b.IsActive).Select(static b => b.Name))}
        Texts: {Names(Texts)}
        The game's last words:
        {string.Join('\n', log)}
        """);

    static string Names(IEnumerable<string> all) => string.Join(", ", all.Distinct());

    void Note(LogLine line)
    {
        log.Enqueue($"{line.Kind}: {line.Text}");
        while (log.Count > LinesToTell) log.TryDequeue(out _);
        if (line.Kind >= LogKind.Error) Errors.Enqueue($"{line.Kind} {line.Text} {line.Stack}");
    }

    // ---- When power and services fail ----

    /// What a kill at each tick of this, or around a call to the services, would leave: machines that haven't been started yet.
    public List<WholeGame> CopiesDuring(Action act)
    {
        List<Save> saves = [];
        Save? last = null;
        look = () =>
        {
            lock (saves)
            {
                last = Save.On(Folder, last);
                if (!saves.Contains(last)) saves.Add(last);
            }
        };
        var watch = new SceneObject().With(new EachTick(look));
        look();
        Run(() => World.Add(watch));
        act();
        Tick(70);
        Run(watch.Destroy);
        look();
        look = null;
        return [.. saves.Select(Copy)];
    }

    /// Kills the game at each tick of this, or around a call to the services, and returns what its next starts find. They have no screens.
    public string[] KillDuring(Action act, Func<WholeGame, string> find) => [.. CopiesDuring(act).Select(copy =>
    {
        using var next = copy;
        next.HasScreens = false;
        next.Open();
        next.Tick(30);
        var state = find(next);
        foreach (var error in next.Errors) Errors.Enqueue(error);
        return state;
    }).Distinct()];

    /// Whenever the game is killed during this, its next start finds all of it or nothing, never a part.
    /// What a start without screens has to be told comes first.
    public void IsWhole(Func<string> state, Action act, Action? first = null)
    {
        Tick(70);
        var before = Run(state);
        var found = KillDuring(act, next =>
        {
            first?.Invoke();
            next.Tick(5);
            return state();
        });
        var after = Run(state);
        if (before == after) throw new InvalidOperationException($"Nothing has changed: {before}");
        if (!found.ToHashSet().SetEquals([before, after]))
            throw new InvalidOperationException($"Before: {before}\nAfter:  {after}\nFound:  {string.Join("\n        ", found)}");
    }

    /// From now on the services do what they're asked, but the game never hears the answers to calls of such paths.
    public void LoseAnswers(Func<string, bool> of) => isLost = of;

    sealed class EachTick(Action look) : Component
    {
        protected override void OnUpdate() => look();
    }

    sealed class Way(WholeGame game) : DelegatingHandler(game.Services.Net)
    {
        protected override async Task<HttpResponseMessage> SendAsync(HttpRequestMessage request, CancellationToken cancellation)
        {
            game.look?.Invoke();
            var answer = await base.SendAsync(request, cancellation).ConfigureAwait(false);
            game.look?.Invoke();
            return game.isLost(request.RequestUri!.AbsolutePath) ? throw new HttpRequestException("Nobody answers") : answer;
        }
    }
}
