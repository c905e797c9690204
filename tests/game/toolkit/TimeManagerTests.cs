/*
 * Checks timers, daily records and the signal at midnight against a clock that the tests move by
 * hand. Machine gives each world its time, running seconds and zone. It and the folder outlive a
 * single Play, so a second Play in the same test acts like a restart of the game with its
 * preferences kept. Where the code looks at the time once per frame, a world.Tick has to follow
 * each move of the clock.
 */
using System.Globalization;
using Glintmoor.Engine;
using Glintmoor.Engine.Ui;

namespace Glintmoor.Game.Tests.Toolkit;

public sealed class TimeManagerTests : IDisposable
{
    /// <summary>
    /// Both zones have a fixed offset and no summer time, so the results don't depend on the zone
    /// data of the computer.
    /// </summary>
    static readonly TimeZoneInfo tokyo = TimeZoneInfo.CreateCustomTimeZone("Tokyo", TimeSpan.FromHours(9), null, null);
    static readonly TimeZoneInfo newYork = TimeZoneInfo.CreateCustomTimeZone("New York", TimeSpan.FromHours(-5), null, null);
    const string Booster = "ready_rainbow";

    /// <summary>
    /// xUnit makes a new instance for each test case, so the folder and the clock are never shared
    /// between cases.
    /// </summary>
    readonly string folder = Directory.CreateTempSubdirectory("glintmoor-time").FullName;
    readonly Machine machine = new();

    // A computer that sleeps: its clock goes on, its running time doesn't.
    sealed class Machine : ITimeSource
    {
        public double RealSeconds { get; set; }
        /// <summary>
        /// Two hours before midnight in Tokyo, 13:00 UTC. Changing Zone leaves this value as it is:
        /// it's still the same instant.
        /// </summary>
        public DateTimeOffset Now { get; set; } = new(2026, 3, 1, 22, 0, 0, TimeSpan.FromHours(9));
        public TimeZoneInfo Zone { get; set; } = tokyo;

        /// <summary>
        /// Moves both clocks as on a computer that is awake. A sleep is played by moving Now alone.
        /// </summary>
        public void Pass(double seconds) => (RealSeconds, Now) = (RealSeconds + seconds, Now.AddSeconds(seconds));
    }

    public void Dispose() => Directory.Delete(folder, true);

    void Play(Action<World> game)
    {
        using var world = new World(new WorldOptions { DataFolder = folder, Time = machine });
        world.Run(() => game(world));
    }

    static double MinutesLeft => TimeManager.GetTimer(TimeManager.InfiniteKey(Booster))?.Left.TotalMinutes ?? 0;

    [Fact]
    public void A_flight_neither_ends_nor_prolongs_unlimited_boosters()
    {
        Play(_ =>
        {
            TimeManager.Init();
            TimeManager.Prolong(TimeManager.InfiniteKey(Booster), 60);
            machine.Pass(600);
            Assert.Equal(50, MinutesLeft, 3);
        });
        // The player lands in a zone 14 hours behind, yet no time has passed, so the 50 minutes
        // must still be there after the restart.
        machine.Zone = newYork;
        Play(_ =>
        {
            TimeManager.Init();
            Assert.Equal(50, MinutesLeft, 3);
            // Older versions stored the end of the free time as the player's local time.
            Preferences.DeleteKey("BoosterTimersInUtc");
            // It is 13:10 UTC, or 8:10 in New York, so 8:30 is stored. Taken for UTC that would
            // have ended 4 hours and 40 minutes ago; with the marker key gone, Init has to read it
            // as local time and find 20 minutes.
            Preferences.SetInt(
                TimeManager.InfiniteKey(Booster),
                (int)(machine.Now.ToOffset(newYork.BaseUtcOffset).DateTime.AddMinutes(20) - DateTime.UnixEpoch).TotalSeconds);
        });
        Play(_ =>
        {
            TimeManager.Init();
            Assert.Equal(20, MinutesLeft, 1);
        });
    }

    [Fact]
    public void Countdowns_compare_like_with_like_on_every_clock() => Play(_ =>
    {
        foreach (var end in (DateTime[])[machine.Now.DateTime.AddHours(1.01), machine.Now.UtcDateTime.AddHours(1.01)])
            foreach (var isDevice in (bool[])[true, false])
            {
                var text = new Label("", TextStyle.Body);
                // The first end has no kind and the second is UTC, and either may come with either
                // clock. The key differs for each pair, so the four timers don't meet. 1.01 hours
                // are 1:00:36, and the spare seconds keep the text from dropping to 59 minutes.
                TimeManager.StartTimer($"{end.Kind}{isDevice}", end, text, isDevice);
                Assert.Equal("1h 0m", text.Text);
            }
    });

    /// <summary>
    /// Whole days count against the limit of 3: 4 days are beyond it and lose their hours, 3 are
    /// not. Without a limit the clock is always written out, and time that has run out gives the
    /// caller's text.
    /// </summary>
    [Theory]
    [InlineData("4.02:00:00", "4 days left", "D4 02:00:00")]
    [InlineData("3.02:00:00", "3D 02:00:00", "D3 02:00:00")]
    [InlineData("0.02:05:09", "02:05:09", "02:05:09")]
    [InlineData("-0.00:00:01", "over", "over")]
    public void The_time_left_is_told_in_days_or_to_the_second(string left, string upToThreeDays, string always)
    {
        var time = TimeSpan.Parse(left, CultureInfo.InvariantCulture);
        Assert.Equal(
            (upToThreeDays, always),
            (TimeManager.GenerateRemainTimeText(time, 3, "over"), TimeManager.GenerateRemainTimeText(time, "over")));
    }

    [Fact]
    public void What_was_done_and_counted_today_begins_anew_at_midnight() => Play(world =>
    {
        DatePrefsUtils.SetDidNow("done", true);
        DatePrefsUtils.AddCountToday("count", 2);
        DatePrefsUtils.SetDateTime("ahead", machine.Now.DateTime.AddDays(3));
        Assert.Equal((true, true, 2), Today());
        // From 22:00 this leads to one second past midnight.
        machine.Pass(2 * 3600 + 1);
        world.Tick();
        Assert.Equal((false, false, 7), Today());
        // A date in the future comes from a clock that was turned.
        Assert.Equal((true, false), (DatePrefsUtils.GetDidToday("ahead", true), DatePrefsUtils.GetDidToday("ahead", false)));

        // The 7 is the fallback, chosen to differ from the 2 that was counted, so it shows that
        // the old count no longer applies.
        static (bool, bool, int) Today() =>
            (DatePrefsUtils.IsItToday("done"), DatePrefsUtils.GetDidToday("done", true), DatePrefsUtils.GetCountToday("count", 7));
    });

    [Fact]
    public void A_night_asleep_brings_the_right_time_and_one_new_day() => Play(world =>
    {
        var days = new List<DateTime>();
        // The handler that throws is registered first: it must not keep the next one from hearing
        // of the new day.
        Midnight.Passed += () => throw new InvalidOperationException("on purpose");
        Midnight.Passed += () => days.Add(Midnight.Today);
        Tick(2);
        // Only the clock jumps, from 22:00 to 7:00, while the running seconds stand still. Time
        // reckoned from the running seconds alone would be nine hours behind.
        machine.Now = machine.Now.AddHours(9);
        Tick(2);
        Assert.Equal(machine.Now.UtcDateTime, ServerTime.Instance.GetServerTime(), TimeSpan.FromSeconds(1));
        Assert.Equal([new(2026, 3, 2)], days);
        // Nobody closes the game: the next day comes as well.
        for (var hour = 0; hour < 24; hour++) Tick(3600);
        Assert.Equal([new(2026, 3, 2), new(2026, 3, 3)], days);

        void Tick(double seconds)
        {
            machine.Pass(seconds);
            world.Tick();
        }
    });
}
