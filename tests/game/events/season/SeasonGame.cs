/*
 * Gives season tests a real game on a temporary folder, with helpers that wait, press buttons with
 * the mouse and win levels. InLobby opens the player's folder and goes to the lobby, and Press and
 * Win act on that world. Watch records the saved files at each tick of some steps, then opens each
 * distinct state as a smaller game and compares what the player owns. Worlds must be touched
 * through World.Run, and Dispose removes the folder with all copies.
 */
using Glintmoor.Engine;
using Glintmoor.Engine.Ui;
using Glintmoor.Game.Boards.Engine;
using Glintmoor.Game.Data;
using Glintmoor.Game.Events.Season;
using Glintmoor.Game.Monetization.Store;
using Glintmoor.Game.Session.Play;
using Glintmoor.Game.Session.Tutorials;
using Glintmoor.Game.Shell;

namespace Glintmoor.Game.Tests.Events.Season;

/// A whole game with its folder, played with the mouse.
public abstract class SeasonGame : IDisposable
{
    readonly string home = Directory.CreateTempSubdirectory("glintmoor-season").FullName;
    /// <summary>
    /// Filled by the log handler that Open adds, so it also gathers errors from the copies that
    /// Watch opens.
    /// </summary>
    protected readonly List<string> errors = [];
    /// <summary>
    /// Counts across calls of Watch, so that a second one in the same test gets fresh folders.
    /// </summary>
    int copies;

    public void Dispose() => Directory.Delete(home, true);

    protected World Open(string folder, bool isWhole, DateTime built = default)
    {
        // Watch passes a full path as the folder. Path.Combine then drops home and returns that
        // path unchanged.
        var world = new World(new WorldOptions { DataFolder = Path.Combine(home, folder), Built = built });
        world.Run(() =>
        {
            // Added before Startup.Prepare, so that errors during startup are caught as well.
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
        if (!isWhole) world.Run(static () =>
        {
            PremiumPassManager.Instance.Init();
            _ = NewSeasonEventManager.Instance.InitAsync();
        });
        return world;
    }

    /// <summary>
    /// Returns the number of ticks, 0 if the condition already holds, and fails after 3000. The
    /// short sleep at every fourth tick gives work on other threads real time. The condition is
    /// asked once more at the end, so it must not change anything.
    /// </summary>
    protected static int Until(World world, Func<bool> condition, Action? each = null)
    {
        var ticks = 0;
        for (; ticks < 3000 && !world.Run(condition); ticks++)
        {
            world.Tick();
            each?.Invoke();
            if (ticks % 4 == 0) Thread.Sleep(1);
        }
        Assert.True(
            world.Run(condition),
            string.Join(" ", world.Run(static () => PopupManager.GetOpenedPopups.Select(static p => p.GetName()).ToArray())));
        return ticks;
    }

    /// <summary>
    /// If several active buttons share the name, the last one in the tree is taken; null if there
    /// is none.
    /// </summary>
    protected static Button? Find(World world, string name) =>
        world.Run(() => world.Root.GetAllInChildren<Button>().LastOrDefault(b => b.IsActive && b.Name == name));

    /// With the mouse, where the player sees it.
    protected static void Press(World world, string name)
    {
        // The store's question stands above everything.
        Until(world, () => !PopupManager.IsChanging && (name == "Buy" || !ScreenMultiLock.IsLock) && Find(world, name) != null);
        world.Tick(2);
        // The button is looked up again after the two ticks, so the click goes to where it is
        // then.
        var at = world.Run(() => Find(world, name)!.Bounds.Center);
        foreach (var kind in new[] { InputKind.PointerMove, InputKind.PointerDown, InputKind.PointerUp })
            world.Run(() => Input.Current.Report(new InputEvent(kind, at, Button: 1)));
        world.Tick();
    }

    protected static void Resting(World world) =>
        Until(world, static () => LevelPage.IsCurrent && PopupManager.CurrentPopup == null && !PopupManager.IsChanging, () =>
            world.Run(static () =>
            {
                // Closes at most one popup per tick and none during a change. A popup that isn't a
                // GamePopup is left alone, so Until fails if it stays.
                if (!PopupManager.IsChanging) (PopupManager.CurrentPopup as GamePopup)?.OnClickClose();
            }));

    /// In the lobby, with so many levels cleared.
    protected World InLobby(int levels)
    {
        var world = Open("player", true);
        Until(world, static () => !PageManager.IsChanging
            && PageManager.CurrentPage?.GetName() == "PlayPage"
            && GorvUtils.GM.State == GORV_GAMESTATE.PLAY);
        world.Run(() =>
        {
            foreach (var level in DataManager.BaseTheme.levels.Take(levels))
            {
                (level.record.Cleared, level.record.Grade) = (true, 1);
                level.SaveContext();
            }
            TutorialOverlay.Deactivate();
        });
        // The game starts on a level, so the way to the lobby leads out through its pause menu.
        foreach (var button in new[] { "Pause", "Quit", "Exit" }) Press(world, button);
        Resting(world);
        // Popups may still come after the first rest, so the lobby gets 120 ticks and is cleared
        // again.
        world.Tick(120);
        Resting(world);
        return world;
    }

    protected static void Win(World world, int level)
    {
        // Levels count from 1 and the list from 0, so level 18 is entry 17.
        world.Run(() => PageManager.Change("PlayPage", new PlayPage.Parameter(DataManager.BaseTheme.levels[level - 1])));
        Until(world, static () => !PageManager.IsChanging && GorvUtils.GM is { IsPlayersTurn: true, State: GORV_GAMESTATE.PLAY });
        world.Run(static () => GorvUtils.GM.EndGame(GAMEOVER_REASON.NONE, true, 3));
    }

    /// Looks at what each tick would leave behind: the old state or the new
    /// one, never a part. What takes several steps comes to one end at least.
    protected void Watch(
        World world, Func<World, string> owned, (Func<World, string> Settle, Func<string> End)? last, params Action[] steps)
    {
        // A set keeps each pair of files once, so ticks that saved nothing cost no extra game. The
        // state before the first step is included.
        HashSet<(string, string)> states = [(Read("preferences.json"), Read("purchases.json"))];
        var before = owned(world);
        void Look() => states.Add((Read("preferences.json"), Read("purchases.json")));
        world.Run(() => World.Current.Root.Add(new SceneObject().With(new EachTick(Look))));
        foreach (var step in steps) step();
        world.Run(static () => World.Current.Root.GetInChildren<EachTick>()!.Object.Destroy());
        world.Tick(70);
        Look();
        var after = owned(world);
        // If the steps changed nothing, the comparison below would prove nothing.
        Assert.NotEqual(before, after);
        HashSet<string> found = [];
        foreach (var (preferences, purchases) in states)
        {
            var copy = Directory.CreateDirectory(Path.Combine(home, $"copy{copies++}")).FullName;
            File.WriteAllText(Path.Combine(copy, "preferences.json"), preferences);
            // An empty text means that the file didn't exist, and the copy must lack it too.
            if (purchases.Length > 0) File.WriteAllText(Path.Combine(copy, "purchases.json"), purchases);
            using var later = Open(copy, false);
            found.Add((last?.Settle ?? owned)(later));
        }
        // Without an end, exactly the states before and after must be found, both of them and in
        // any order. With one, all copies must settle to the single value that End reads from the
        // played world.
        Assert.Equal(last is { End: var end } ? [world.Run(end)] : [before, after], found);
    }

    string Read(string file) => Path.Combine(home, "player", file) is var path && File.Exists(path) ? File.ReadAllText(path) : "";

    sealed class EachTick(Action look) : Component
    {
        protected override void OnUpdate() => look();
    }
}
