/*
 * Checks that logged events survive refusals, quits and restarts. Start opens a world on the
 * test's temporary data folder and points the event log at a loopback server, so a second world on
 * the same folder finds what the first one left there. TickUntil drives a world while the server
 * answers in real time, and Arrived reads what the server has heard so far.
 */
using System.Web;
using Glintmoor.Engine;
using Glintmoor.Game.Analytics;
using Glintmoor.Game.Shell;
using Glintmoor.Game.Tests.Platform;
using Agreement = Glintmoor.Game.Platform.Platform;

namespace Glintmoor.Game.Tests.Analytics;

public sealed class EventLogTests : IDisposable
{
    readonly string folder = Directory.CreateTempSubdirectory("glintmoor-events").FullName;
    /// <summary>
    /// Requests that are still to be answered with 503. The server's handler counts it down with
    /// Interlocked while the test reads it.
    /// </summary>
    int refusals;

    public void Dispose() => Directory.Delete(folder, true);

    World Start(string url)
    {
        var world =
            new World(new WorldOptions { DataFolder = folder, Time = new MachineTime(), Arguments = ["Glintmoor", "--country=KR"] });
        world.Run(() =>
        {
            Resources.Replace("services", $$"""{ "event_log_url": "{{url}}" }""");
            Startup.Prepare();
            AnalyticsHelper.SetLogInterval(10);
            _ = Agreement.InitAsync(null);
        });
        return world;
    }

    static void TickUntil(World world, Func<bool> done)
    {
        // With 4 ms of sleep for each tick, the wait gives up after at least 6 seconds.
        for (var i = 0; i < 1500 && !done(); i++)
        {
            world.Tick();
            Thread.Sleep(4);
        }
        Assert.True(done(), "It never came.");
    }

    // Value and id of each call for an event of this name.
    static string[] Arrived(Loopback server, string name)
    {
        lock (server.Heard)
        {
            // In "GET /path?a=b HTTP/1.1" the target follows the first space and the query follows
            // the question mark. Select is lazy, so the array below has to be built while the lock
            // is held.
            var queries = server.Heard.Select(static r => HttpUtility.ParseQueryString(r.Split(' ')[1].Split('?')[1]));
            return [.. queries.Where(q => q["event"] == name).Select(static q => $"{q["v1"]} {q["log_guid"]}")];
        }
    }

    /// <summary>The server hasn't answered yet when the player quits.</summary>
    [Fact]
    public void An_event_under_way_at_the_end_is_sent_again_at_the_next_start()
    {
        var ended = new TaskCompletionSource();
        // Until `ended` is set, the handler returns its pending task: the request is heard but
        // gets no reply.
        using var server = new Loopback((_, stream) => ended.Task.IsCompleted ? Loopback.Reply(stream, 200, []) : ended.Task);
        using (var first = Start(server.Url))
        {
            first.Run(() => AnalyticsHelper.LogEvent("kept", 1));
            TickUntil(first, () => Arrived(server, "kept").Length > 0);
            first.Run(() => ApplicationEvents.Current.Quit());
        }
        ended.SetResult();
        var before = Arrived(server, "kept");
        using var next = Start(server.Url);
        next.Run(() => AnalyticsHelper.LogEvent("fresh", 1));
        TickUntil(next, () => Arrived(server, "kept").Length > before.Length);
        Assert.Single(Arrived(server, "kept").Distinct());
    }

    [Fact]
    public void Every_event_arrives_once_over_failures_and_restarts()
    {
        // With `refusals` at 2 the countdown gives 1 and 0, two refusals, and then -1, the first
        // 200.
        using var server = new Loopback((_, stream) => Loopback.Reply(stream, Interlocked.Decrement(ref refusals) >= 0 ? 503 : 200, []));
        string[] Arrived(string name) => EventLogTests.Arrived(server, name);

        // Without a server the event waits on the disk.
        using (var offline = Start(""))
        {
            offline.Run(() => AnalyticsHelper.LogEvent("kept", "über & unter"));
            offline.Run(() => ApplicationEvents.Current.Quit());
        }
        refusals = 2;
        using var world = Start(server.Url);
        world.Run(() => AnalyticsHelper.LogEvent("fresh", 1));
        TickUntil(world, () => refusals < 0 && Arrived("kept").Length > 0 && Arrived("fresh").Length > 0);
        // Gives an event that was already taken the time to arrive wrongly a second time.
        for (var i = 0; i < 60; i++)
        {
            world.Tick();
            Thread.Sleep(4);
        }
        Assert.StartsWith("über & unter ", Arrived("kept")[0]);
        // Refused events are sent again with the same id. Events that were taken aren't.
        var all = Arrived("kept").Concat(Arrived("fresh")).ToArray();
        Assert.Equal(2, all.Distinct().Count());
        // Two events take at least two requests, and two refusals add at most two more.
        Assert.InRange(all.Length, 2, 4);
    }
}
