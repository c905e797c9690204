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

/// <summary>
/// A player's machine with the whole game on it, over any number of starts. While the game is open the test stands inside it: whatever the
/// test reads or changes is this game's. If several games are open, `Run` chooses one.
/// </summary>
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

    /// <summary>Where the player's save lies.</summary>
    public string Folder { get; init; }

    /// <summary>The arguments with which the game is started.</summary>
    public string Arguments { get; set; } = "";

    /// <summary>Called at each start, before the game begins.</summary>
    public Action? BeforeStart { get; set; }

    /// <summary>Whether there are services. They use this game's clock unless `Services` is set, and go on when the game is killed.</summary>
    public bool IsOnline { get; set; }
    public GlintmoorServices Services { get => field ?? (own ??= Serve()); set; }

    /// <summary>Whether the services run on the player's own machine, as in the released game. Then they start, end and are killed with it.</summary>
    public bool HasServicesAtHome { get; init; }

    /// <summary>Settings in addition to those of the services. `Net` replaces the usual way to them.</summary>
    public Dictionary<string, string> Settings { get; } = [];
    public HttpMessageHandler? Net { get; set; }

    /// <summary>The machine's clock. If it's null, time goes on with the ticks, and from one start to the next.</summary>
    public ITimeSource? Time { get; set; }

    /// <summary>How many levels the player has cleared before the first start, with a star each. 0 is a new player, who begins in the first level.</summary>
    public int Cleared { get; init; }

    /// <summary>When the game was made: a machine whose clock lies before it doesn't know the time.</summary>
    public DateTime Built { get; set; }

    /// <summary>Whether the game has screens. Without them it has all that it stores and sells, and is ready at once.</summary>
    public bool HasScreens { get; set; } = true;

    /// <summary>If this is false, the player is asked to agree at the start.</summary>
    public bool HasAgreedToTerms { get; init; } = true;

    /// <summary>All that the game has reported as an error, over all its starts.</summary>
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

    /// <summary>Closes the game as with its window.</summary>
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

    /// <summary>Ends the game without telling it. The next start finds what lies on the disk at this moment.</summary>
    public void Kill()
    {
        var save = Save.On(Folder);
        End();
        save.Put(Folder);
    }

    /// <summary>Another machine, not started yet, on whose disk lies what a kill would leave here at this moment.</summary>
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

    // Shift and zone of the clock for the next start. Without a clock of the machine, the time that has passed goes on.
    (TimeSpan, TimeZoneInfo?) OwnClock =>
        (World.Clock.Shift + TimeSpan.FromSeconds(Time == null ? World.Clock.Time : 0), World.Clock.ZoneOverride);

    void End()
    {
        if (world == null || world.IsEnding) return;
        // If the test has ended, it has left the world already.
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

    /// <summary>Makes every save fail, as on a full disk, until the returned folder is deleted.</summary>
    public DirectoryInfo FillDisk()
    {
        // A write that is still under way has a file of this name.
        Await(Preferences.Saved);
        return Directory.CreateDirectory(Path.Combine(Folder, "preferences.json.next"));
    }

    // ---- Time ----

    public void Tick(int count = 1) => World.Tick(count);

    /// <summary>Waits until the condition holds. Returns how many ticks it took.</summary>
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

    /// <summary>Waits until this page is there, or this popup in front, and nothing moves any more.</summary>
    public void UntilAt(string screen) => Until(() => IsAt(screen), screen);

    public void UntilPlayersTurn() => Until(static () => IsAt(nameof(PlayPage)) && GorvUtils.GM.IsPlayersTurn);

    /// <summary>Asks for something and waits for the answer.</summary>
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

    /// <summary>Moves the clock forward. The trusted time notices, and is asked for anew.</summary>
    public void Later(TimeSpan time)
    {
        World.Clock.Shift += time;
        Tick(30);
    }

    /// <summary>Sets the clock to a time in the player's zone.</summary>
    public void SetClock(DateTime time) => Later(new DateTimeOffset(time, World.Clock.Zone.GetUtcOffset(time)) - Now);

    // ---- What the player does ----

    /// <summary>Clicks a button or a switch with the mouse, as soon as it can be reached.</summary>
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

    /// <summary>Turns the wheel over the middle of the stage, down where it's less than 0, as soon as a list is there.</summary>
    public void Scroll(float steps)
    {
        Until(static () => Pointer.Current.HitTest(Camera.Stage / 2)?.GetInParents<IWheel>() != null, "a list");
        foreach (var what in (InputEvent[])[new(InputKind.PointerMove, Camera.Stage / 2), new(InputKind.Wheel, new(0, steps))])
            Run(() => Input.Current.Report(what));
        Tick(20);
    }

    /// <summary>Writes into the text field on the screen.</summary>
    public void Type(string text)
    {
        TextField? Field() => World.Root.GetAllInChildren<TextField>().Find(static f => f.IsActive);
        Until(() => Field() != null, "a field to type into");
        Run(() => Field()!.Text = text);
    }

    /// <summary>Finds a button by its name, or with the name of what it lies in: "item_hammer/Button". Null if there's none.</summary>
    public Button? Find(string button) => Target(button) as Button;

    Element? Target(string name) => Run(() => World.Root.GetAllInChildren<Element>()
        .LastOrDefault(e => e is Button or Toggle && e.IsActive && (e.Name == name || $"{e.Parent?.Name}/{e.Name}" == name)));

    static bool IsInReach(Element target) =>
        Pointer.Current.HitTest(target.Bounds.Center)?.GetInParents<IPointerClick>() == target && !Pointer.Current.IsImpatient(target.Bounds.Center);

    /// <summary>Goes to the lobby, or stays on this page, and closes popups until none has come for some seconds.</summary>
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

    /// <summary>Closes the popup in front.</summary>
    public void SendAway() => Run(static () =>
    {
        if (!PopupManager.IsChanging) (PopupManager.CurrentPopup as GamePopup)?.OnClickClose();
    });

    /// <summary>Clears this many levels, with a star each, as if the player had won them and learnt what they teach.</summary>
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

    /// <summary>Goes straight into a level, and skips its lesson.</summary>
    public void Enter(int level, params bool[] boosters)
    {
        var next = new PlayPage.Parameter(DataManager.BaseTheme.levels[level - 1], OnBoosters: boosters);
        Run(() => PageManager.Change(nameof(PlayPage), next));
        Until(() => IsAt(nameof(PlayPage)) && GorvUtils.GM is { IsPlayersTurn: true } game && game.CurrentLevel!.GlobalIndex == level);
        Run(TutorialOverlay.Deactivate);
    }

    public void Win(int stars = 3) => Run(() => GorvUtils.GM.EndGame(GAMEOVER_REASON.NONE, true, stars));

    /// <summary>Ends the level as if no move were left.</summary>
    public void Lose() => Run(static () => GorvUtils.GM.EndGame(GAMEOVER_REASON.MOVE, false, 0));

    /// <summary>
    /// Leaves a level in its middle, or takes no help after a lost one, and
    /// goes back to the lobby. Popups that greet the player there stay open.
    /// </summary>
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

    // ---- What the player sees and has ----

    /// <summary>Whether this page is there, or this popup in front, and nothing moves any more.</summary>
    public static bool IsAt(string screen) => !PageManager.IsChanging
        && !PopupManager.IsChanging
        && (PageManager.CurrentPage?.GetName() == screen || PopupManager.CurrentPopup?.GetName() == screen);

    public static bool NoPopup() => PopupManager.CurrentPopup == null && !PopupManager.IsChanging;

    /// <summary>Everything that can be read on the screen.</summary>
    public static string[] Texts =>
        [.. Engine.World.Current.Root.GetAllInChildren<Label>().Where(static l => l.IsActive).Select(static l => l.Text)];

    public static int Coins => Wallet.GetItemCount(Goods.Coin);

    /// <summary>How much the player has of everything that can be owned.</summary>
    public static string Things => string.Join(' ', Goods.All.Select(static g => Wallet.GetItemCount(g.Id)));

    /// <summary>Runs code inside this game, also while another one is open beside it.</summary>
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

    /// <summary>
    /// Returns machines that aren't started yet, with what a kill would leave
    /// on the disk at each tick of `act`, and around each call to the services.
    /// </summary>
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

    /// <summary>
    /// Kills the game at each tick of `act`, and around each call to the services.
    /// Returns the different results of `find` in the next starts, which have no screens.
    /// </summary>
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

    /// <summary>
    /// Checks that the next start finds all of what `act` changes or nothing, whenever the game is killed during it. `first` is called in
    /// each of these starts, for what a start without screens leaves out.
    /// </summary>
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

    /// <summary>From now on the services do what they're asked, but the answers to calls of the paths that `of` accepts get lost.</summary>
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
