/*
 * Checks the game's timers and its idea of the current time. Timers run against an in-memory
 * store, and time passes only as a test ticks its world, 60 ticks to a second. The server time is
 * asked of the device, of two kinds of web service answered by a Near, and of a raw time server
 * packet. Most web tests follow one path: choose a service, tick until its answer is in, then
 * compare State and time.
 */
using Glintmoor.Engine;

namespace Glintmoor.Game.Tests.Platform;

public class TimeTests
{
    sealed class Store : ITimerDataSource
    {
        readonly Dictionary<int, (DateTime Start, DateTime End)> timers = [];

        public bool GetTimer(int key, out DateTime startTime, out DateTime endTime)
        {
            // For an unknown key TryGetValue leaves the default tuple, so both times come out as
            // default together with false.
            var found = timers.TryGetValue(key, out var timer);
            (startTime, endTime) = timer;
            return found;
        }

        public void SaveTimer(int key, DateTime startTime, DateTime endTime) => timers[key] = (startTime, endTime);
        public void ClearTimer(int key) => timers.Remove(key);
    }

    static readonly TimerType hearts = new(1, "Hearts");

    [Fact]
    public void A_timer_tells_that_it_runs_and_once_that_it_has_ended_whatever_fails_beside_it()
    {
        using var world = new World();
        world.Run(() =>
        {
            var (running, ended) = (0, 0);
            var timers = TimerManager.Instance;
            timers.Initialize(new Store());
            // The listener that throws is registered before the one that counts. The count can
            // therefore only rise if the manager goes on after a failed listener.
            timers.AddListener(hearts, TimerEventType.TimerRunning, (_, _) => throw new InvalidOperationException("on purpose"));
            timers.AddListener(hearts, TimerEventType.TimerRunning, (_, _) => running++);
            // The third registration gets 3 although it is the first for TimerEnd, so the numbers
            // run on across the event types.
            Assert.Equal(3, timers.AddListener(hearts, TimerEventType.TimerEnd, (_, _) => ended++));
            timers.AddTimerSecond(hearts, 3);
            var end = timers.GetEndTime(hearts);
            // Adding to a running timer moves its end: 3 and 2 seconds make 5. After 4 seconds it
            // must still run, and after 8 it must have ended once.
            timers.AddTimerSecond(hearts, 2);
            Assert.Equal(end.AddSeconds(2), timers.GetEndTime(hearts));
            world.Tick(60 * 4);
            Assert.True(running > 5 && ended == 0 && timers.IsRunning(hearts));
            world.Tick(60 * 4);
            Assert.Equal(1, ended);
            // The ended timer starts afresh from now, so one more second is over within the next
            // two and brings the second end.
            timers.AddTimerSecond(hearts, 1);
            world.Tick(60 * 2);
            Assert.Equal(2, ended);
            Assert.False(timers.IsRunning(hearts));
            Assert.Equal(default, timers.GetEndTime(hearts));
        });
    }

    [Fact]
    public void Without_a_time_service_the_device_answers_and_developers_may_jump()
    {
        using var world = new World(new WorldOptions { Arguments = ["Glintmoor", "--developer"] });
        world.Run(() =>
        {
            var time = ServerTime.Instance;
            Assert.True(time.TryGetServerTime(out var start));
            Assert.Equal(world.Clock.Now.UtcDateTime, start);
            world.Tick(600);
            // 600 ticks are 10 seconds, compared to three decimals.
            Assert.Equal(10, (time.GetServerTime() - start).TotalSeconds, 3);
            // A jump of 86400 seconds is one day. It moves the client and the server time alike,
            // so they differ by 0 days, while the time without the jump lies 1 day behind.
            ClientTime.JumpSec = 86400;
            Assert.Equal(
                (0, 1),
                ((time.GetClientTime() - time.GetServerTime()).Days, (time.GetServerTime() - time.GetServerTime(withoutJump: true)).Days));
            time.IsCheater = false;
            Assert.Equal(time.GetServerTime(), time.GetClientTime());
        });
    }

    [Fact]
    public void The_time_comes_from_the_makers_service_until_the_game_names_its_own()
    {
        var asked = "";
        var net = new Near(request =>
        {
            asked = request.RequestUri!.AbsoluteUri;
            // Both services answer compressed. The one whose address ends in .php sends bare
            // digits for date and time, the other sends JSON in milliseconds.
            return GZipCompressor.Compress(asked.EndsWith(".php") ? "20240131235959" : """{ "now": 1706745600000, "diff": 86400000 }""");
        });
        var hosts = new Dictionary<string, string> { ["time_api_host"] = "time.test", ["cloud_functions_host"] = "cloud.test" };
        using var world = new World(new WorldOptions { Net = net, Services = hosts, Arguments = ["Glintmoor", "--developer"] });
        world.Run(() =>
        {
            var time = ServerTime.Instance;
            Assert.Equal((ServerTimeState.Valid, "2024-01-31T23:59:59"), Now());
            time.SwitchToFirebaseAPI("https://db.test", "");
            // 1706745600000 ms since 1970 is 2024-02-01T00:00:00, and the diff of 86400000 ms adds
            // a day.
            Assert.Equal((ServerTimeState.Valid, "2024-02-02T00:00:00"), Now());
            Assert.Equal("https://cloud.test/getTime?dbUrl=https://db.test&bundleId=game&dbName=", asked);
            time.NetworkStateChanged(false);
            Assert.Equal((ServerTimeState.Invalid, "2024-02-01T00:00:00"), Now());

            (ServerTimeState, string) Now()
            {
                // Five ticks let the request be sent and answered. The format "s" drops the
                // fraction of a second that has passed meanwhile.
                world.Tick(5);
                return (time.State, time.GetServerTime().ToString("s"));
            }
        });
    }

    /// <summary>
    /// E93C7F00 is 3913056000 seconds since 1900. Less the 2208988800 seconds up to 1970 that is
    /// 1704067200, the start of 2024, and 80000000 is half of the 32-bit fraction. A timestamp of
    /// zero is reported as no time.
    /// </summary>
    [Theory]
    [InlineData("E93C7F00 80000000", true, "2024-01-01T00:00:00.5000000Z")]
    [InlineData("00000000 00000000", false, "2026-01-05T09:00:00.0000000Z")]
    public void A_time_server_counts_seconds_since_1900_and_their_fractions(string sent, bool isTime, string expected)
    {
        using var world = new World();
        // The timestamp to be read starts at byte 40 of the reply, so 40 zero bytes stand before
        // it.
        byte[] reply = [.. new byte[40], .. Convert.FromHexString(sent.Replace(" ", ""))];
        var (ok, time, _) = world.Run(() => GoogleNTPTimeGetter.ParseNetworkTime(reply));
        Assert.Equal((isTime, expected), (ok, time.ToString("O")));
    }

    /// <summary>
    /// A `now` of 0 is a proper time, but a missing one must not pass for 0. Text, a number beyond
    /// what a date can hold, a list and plain words are refused as well.
    /// </summary>
    [Theory]
    [InlineData("""{ "now": 0 }""", ServerTimeState.Valid)]
    [InlineData("""{ "diff": 5000 }""", ServerTimeState.Invalid)]
    [InlineData("""{ "now": "noon" }""", ServerTimeState.Invalid)]
    [InlineData("""{ "now": 9000000000000000000 }""", ServerTimeState.Invalid)]
    [InlineData("[1]", ServerTimeState.Invalid)]
    [InlineData("no JSON", ServerTimeState.Invalid)]
    public void A_time_service_is_believed_only_when_it_makes_sense(string reply, ServerTimeState expected)
    {
        using var world = new World(new WorldOptions { Net = new Near(_ => GZipCompressor.Compress(reply)) });
        world.Run(() =>
        {
            ServerTime.Instance.SwitchToCustomAPI("http://time.test/");
            // Long enough for four tries, a second apart.
            world.Tick(60 * 5);
            Assert.Equal(expected, ServerTime.Instance.State);
            // 0 ms gives the year 1970, which shows that the time comes from the answer and not
            // from the device.
            if (expected == ServerTimeState.Valid) Assert.Equal(1970, ServerTime.Instance.GetServerTime().Year);
        });
    }
}
