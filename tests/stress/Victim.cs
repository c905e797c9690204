/*
 * Runs the real game in a child process and reports over standard output, one line for each event,
 * until the process is killed. Play, Choose and Claim are its entry points; all open the game
 * through Start, and end in a loop without an exit. In Play the main thread acts and ticks, while
 * WatchDisk saves and reads the folder from a second thread. Kills matches the "state", "landed"
 * and "disk" lines, so their order matters.
 */
using Glintmoor.Engine;
using Glintmoor.Engine.Ui;
using Glintmoor.Game.Account;
using Glintmoor.Game.Boards.Engine;
using Glintmoor.Game.Monetization;
using Glintmoor.Game.Navigation;
using Glintmoor.Whole;

namespace Glintmoor.Stress;

/// <summary>
/// The game that gets killed. Its player has many coins, wins, loses, and presses
/// whatever the mouse can reach. It prints every state that may reach the disk.
/// </summary>
static class Victim
{
    public static int Play(string folder, int seed)
    {
        using var own = new PlayerFolder(folder);
        // Kills reports this early return as a game that ended by itself, with exit code 2.
        if (own.IsTaken) return 2;
        using var game = Start(folder, seed);
        var random = new Random(seed);
        while (PageManager.CurrentPage == null || PageManager.IsChanging) game.Tick();
        PopupEvent.OnDidEnter += static () =>
        {
            if (PopupHelper.IsPopupOpen(nameof(DataSyncChoicePopup))) Tell("error he's asked about his own save");
        };

        var keys = Progress.LevelKeys;
        Tell("levels " + string.Join(' ', keys));
        var (told, last) = (0, "");
        // A state must be printed before it can be on the disk, since Kills takes a "disk" line
        // with an unknown state for a partial save. `told` counts the printed lines, so it's also
        // the position of the latest state in the list of Kills.
        Preferences.Collecting += () =>
        {
            if (Progress.Now(keys).Text is var state && state == last) return;
            Tell("state " + (last = state));
            told++;
        };
        Preferences.Together(static () => { if (Wallet.GetItemCount("coin") < 1000) Wallet.Gain("coin", 5000); }).Wait();
        Tell($"landed {told}");
        // Begins only after the first landing. Until then the disk may hold a state of the last
        // start, which this game hasn't told.
        _ = Task.Run(() => WatchDisk(folder, keys));
        while (true)
        {
            Act(game.World, random);
            game.Tick(random.Next(1, 40));
            if (random.Next(50) > 0) continue;
            var landing = Preferences.Together(static () => { });
            // Taken now and not in the continuation, because more states may be told before the
            // save lands. If 7 are told here and 9 by then, only 7 are promised.
            var until = told;
            landing.ContinueWith(_ => Tell($"landed {until}"), TaskScheduler.Default);
        }
    }

    /// <summary>The player's progress is gone, and they take the save of their account as soon as they are asked.</summary>
    public static int Choose(string folder)
    {
        using var own = new PlayerFolder(folder);
        using var game = Start(folder, 1);
        while (!PopupHelper.IsPopupOpen(nameof(DataSyncChoicePopup)) || PopupManager.IsChanging) game.Tick();
        Tell("chosen");
        game.World.Root.GetAllInChildren<Button>().First(static b => b.Name == "SyncServer").Click();
        while (true) game.Tick();
    }

    /// <summary>Claims all four prizes of the races and the chest as soon as the game knows of them.</summary>
    public static int Claim(string folder)
    {
        using var own = new PlayerFolder(folder);
        using var game = Start(folder, 1);
        for (var open = 0; open < 4;)
        {
            // The answer can need ticks to arrive, so the loop drives the game instead of blocking
            // on the task.
            var asked = Claims.Look();
            while (!asked.IsCompleted) game.Tick();
            open = asked.Result;
        }
        Tell("claiming");
        _ = Claims.ClaimAll();
        while (true) game.Tick();
    }

    static WholeGame Start(string folder, int seed) => new WholeGame
    {
        Folder = folder,
        IsOnline = true,
        HasServicesAtHome = true,
        Time = new MachineTime(),
        BeforeStart = () =>
        {
            World.Current.Rules.Seed((ulong)seed);
            Log.Written += static line => { if (line.Kind >= LogKind.Error) Tell($"error {line.Text}"); };
            // Act may press something that closes the window, and a game that ends by itself
            // counts as a problem.
            ApplicationEvents.Current.CloseWindow = static () => { };
        },
    }.Open();

    // Saves at any moment from another thread, too, and prints what has reached the disk.
    static void WatchDisk(string folder, string[] keys)
    {
        var last = "";
        for (var i = 0; ; i++)
        {
            // Gives each flush a changed value to save. Progress doesn't read this key, so the
            // noise alone never makes a new state.
            Preferences.SetInt("Stress.Noise", i);
            Preferences.Flush();
            if (Progress.On(folder, keys).Text is var found && found != last) Tell("disk " + (last = found));
            Thread.Sleep(1);
        }
    }

    static void Act(World world, Random random)
    {
        if (PopupManager.IsChanging || PageManager.IsChanging) return;
        if (PopupManager.CurrentPopup == null && GorvUtils.GM is { State: GORV_GAMESTATE.PLAY, IsStable: true } game && random.Next(3) == 0)
        {
            game.EndGame(random.Next(4) == 0 ? GAMEOVER_REASON.MOVE : GAMEOVER_REASON.NONE, random.Next(4) > 0, random.Next(1, 4));
            return;
        }
        var buttons = world.Root.GetAllInChildren<Button>().Where(static b => b is { IsActive: true, Enabled: true }).ToArray();
        var input = Input.Current;
        if (random.Next(12) == 0)
            foreach (var kind in (InputKind[])[InputKind.KeyDown, InputKind.KeyUp]) input.Report(new(kind, default, Key: Key.Escape));
        else if (buttons.Length > 0)
        {
            var wanted = buttons.Where(static b => b.Name is "PlayLevel" or "Play" or "Next" or "Claim" or "Continue").ToArray();
            // Half of the time a button that leads onwards is preferred, if there is one, so that
            // the player gets to new levels. The press goes in as mouse input at the button's
            // centre, not through Click as in Choose, so it takes the way of a real press.
            var place = (wanted.Length > 0 && random.Next(2) == 0 ? wanted[^1] : buttons[random.Next(buttons.Length)]).Bounds.Center;
            foreach (var kind in (InputKind[])[InputKind.PointerMove, InputKind.PointerDown, InputKind.PointerUp])
                input.Report(new(kind, place, Button: 1));
        }
    }

    /// <summary>Ends each line that is printed, since a kill may cut the last one.</summary>
    public const char End = ';';

    /// <summary>
    /// Several threads print, so the lock keeps lines whole. Line breaks within a text become
    /// spaces, because Kills drops a line that doesn't finish with the end sign.
    /// </summary>
    static void Tell(string line)
    {
        lock (typeof(Victim)) Console.WriteLine(line.ReplaceLineEndings(" ") + End);
    }
}
