/*
 * Opens game worlds in folders below one temporary home and drives them tick by tick, so that
 * subclasses can press buttons, shift time and compare saved states. Open starts either a few
 * listeners or the full game, and gathers logged errors in Errors. The static helpers work on a
 * world that is already open and mostly enter it through Run. IsWhole collects the different
 * contents of the preferences file during an action and passes a copy of each back to Open.
 */
using System.Globalization;
using Glintmoor.Engine;
using Glintmoor.Engine.Ui;
using Glintmoor.Game.Data;
using Glintmoor.Game.Monetization.Store;
using Glintmoor.Game.Shell;

namespace Glintmoor.Game.Tests.Events.Daily;

/// A player's game in a folder of its own, without its screens or with them, and a look at what a crash would leave.
public abstract class DailyGame : IDisposable
{
    protected readonly string Home = Directory.CreateTempSubdirectory("glintmoor-daily").FullName;
    protected readonly List<string> Errors = [];
    int copies;

    public virtual void Dispose() => Directory.Delete(Home, true);

    protected World Open(
        string folder = "player", bool isWhole = false, HttpMessageHandler? net = null,
        IReadOnlyDictionary<string, string>? services = null, ITimeSource? time = null)
    {
        // Path.Combine returns its second path alone if that is absolute, which is how IsWhole
        // opens its copies.
        var world = new World(new WorldOptions
        {
            DataFolder = Path.Combine(Home, folder),
            Net = net,
            Services = services ?? WorldOptions.Nobody,
            Time = time,
        });
        world.Run(() =>
        {
            // Subscribed before Startup.Prepare, so that errors during the start are gathered too.
            Log.Written += line => { if (line.Kind >= LogKind.Error) Errors.Add($"{line.Kind} {line.Text} {line.Stack}"); };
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
        return world;
    }

    protected static void Clear(int levels)
    {
        foreach (var level in DataManager.BaseTheme.levels.Take(levels))
        {
            (level.record.Cleared, level.record.Played, level.record.Grade) = (true, true, 1);
            level.SaveContext();
        }
    }

    /// <summary>
    /// The condition is asked before the first tick, so no tick passes if it already holds. The
    /// short sleeps give other threads time to work, and a failure names the open popups.
    /// </summary>
    protected static void Until(World world, Func<bool> condition)
    {
        for (var ticks = 0; ticks < 4000 && !world.Run(condition); ticks++)
        {
            world.Tick();
            if (ticks % 4 == 0) Thread.Sleep(1);
        }
        Assert.True(
            world.Run(condition),
            string.Join(" ", world.Run(static () => PopupManager.GetOpenedPopups.Select(static p => p.GetName()).ToArray())));
    }

    /// So much later; the trusted clock notices and asks anew.
    protected static void Later(World world, TimeSpan time)
    {
        world.Run(() => world.Clock.Shift += time);
        world.Tick(30);
    }

    protected static void Press(World world, string name)
    {
        Button? Find() => world.Root.GetAllInChildren<Button>().LastOrDefault(b => b.IsActive && b.Name == name);
        Until(world, () => !PopupManager.IsChanging && !ScreenMultiLock.IsLock && Find() != null);
        world.Tick(2);
        // The button is looked up again, since it may have moved during the two ticks.
        var at = world.Run(() => Find()!.Bounds.Center);
        foreach (var kind in new[] { InputKind.PointerMove, InputKind.PointerDown, InputKind.PointerUp })
            world.Run(() => Input.Current.Report(new InputEvent(kind, at, Button: 1)));
        world.Tick();
    }

    protected static bool IsOn(string page) =>
        !PageManager.IsChanging && !PopupManager.IsChanging && PageManager.CurrentPage?.GetName() == page;

    /// Sends away whoever speaks to the player there.
    protected static void Rest(World world, string page = "LevelPage")
    {
        Until(world, () => IsOn(page));
        // Four looks in a row, 60 ticks apart, must find no popup, and one that shows up sets the
        // count back to zero. A quiet page thus takes 240 ticks.
        for (var quiet = 0; quiet < 4; world.Tick(60))
            quiet = world.Run(static () =>
            {
                if (!PopupManager.IsChanging) (PopupManager.CurrentPopup as GamePopup)?.OnClickClose();
                return PopupManager.CurrentPopup == null && !PopupManager.IsChanging;
            }) ? quiet + 1 : 0;
    }

    protected static string Things => string.Join(' ', Goods.All.Select(static g => Wallet.GetItemCount(g.Id)));

    /// Starts the game from what lay on the disk at each tick: only the state before is found, and the one after.
    protected void IsWhole(World world, Func<string> state, Action act)
    {
        // This is Open's default folder, so the world must have been opened there.
        var file = Path.Combine(Home, "player", "preferences.json");
        string Read() => File.Exists(file) ? File.ReadAllText(file) : "";
        world.Tick(70);
        HashSet<string> disks = [Read()];
        var before = world.Run(state);
        var watcher = new SceneObject().With(new EachTick(() => disks.Add(Read())));
        world.Run(() => world.Add(watcher));
        act();
        world.Tick(70);
        world.Run(watcher.Destroy);
        var after = world.Run(state);
        // An action that changes nothing would prove nothing.
        Assert.NotEqual(before, after);
        HashSet<string> found = [];
        foreach (var disk in disks)
        {
            var copy = Directory.CreateDirectory(Path.Combine(Home, $"copy{copies++}")).FullName;
            File.WriteAllText(Path.Combine(copy, "preferences.json"), disk);
            using var later = Open(copy);
            // The copy starts without the shift. It gets the same one, and ticks to notice it, or
            // it could be on another day.
            later.Run(() => later.Clock.Shift = world.Clock.Shift);
            later.Tick(30);
            found.Add(later.Run(state));
        }
        Assert.Equal([before, after], found);
    }

    /// A computer that sleeps at night: its clock goes on, its running time doesn't.
    protected sealed class Laptop(string zone, string start) : ITimeSource
    {
        public Clock? Ticks { get; set; }
        /// <summary>
        /// The text is read as UTC whatever the zone is: with Europe/Berlin, 2026-06-01T12:00 shows
        /// as 14:00.
        /// </summary>
        public DateTimeOffset Start { get; set; } = new(DateTime.Parse(start, CultureInfo.InvariantCulture), TimeSpan.Zero);
        /// <summary>
        /// Idle moves both this and Now, while sleeping moves Now alone.
        /// </summary>
        public double RealSeconds => (Ticks?.Time ?? 0) + Idle;

        /// So long nobody has looked.
        public double Idle { get; set; }
        public DateTimeOffset Now => TimeZoneInfo.ConvertTime(Start.AddSeconds(RealSeconds), Zone);
        public TimeZoneInfo Zone { get; } = TimeZoneInfo.FindSystemTimeZoneById(zone);

        public void SleepUntil(int hour)
        {
            // The hour is on the next date even if today's is still ahead: from 02:00,
            // SleepUntil(8) usually takes 30 hours. The offset is that morning's, so a clock
            // change during the night is respected.
            var morning = Now.Date.AddDays(1).AddHours(hour);
            SleepUntil(new DateTimeOffset(morning, Zone.GetUtcOffset(morning)));
        }

        /// <summary>
        /// Moving Start by the difference makes Now equal to the moment and leaves RealSeconds as
        /// it was.
        /// </summary>
        public void SleepUntil(DateTimeOffset moment) => Start += moment - Now;
    }

    sealed class EachTick(Action look) : Component
    {
        protected override void OnUpdate() => look();
    }
}
