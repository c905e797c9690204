/*
 * Checks three small pieces of the race screens: the progress banner, the countdown and the cache
 * that fetches shared values. A World stands in for the whole game, and the pieces are changed
 * inside world.Run. Ticks, or a shift of the clock, then let time pass before the results are
 * compared.
 */
using Glintmoor.Engine;
using Glintmoor.Game.Competition.Races.Boat;
using Glintmoor.Game.Competition.Races.Ranking;

namespace Glintmoor.Game.Tests.Competition;

public sealed class RaceWidgetTests : IDisposable
{
    readonly World world = new();

    public void Dispose() => world.Dispose();

    static LeaderboardData Board(params int[] scores) => new()
    {
        itemDatas = [.. scores.Select(static (score, i) => KeldorRaceItemData.Create($"P{i}", new($"id{i}", score, null), i + 1))],
    };

    /// <summary>`steps` are the markers' places, counted in the distance between two markers of a race in which nobody has arrived.</summary>
    [Theory]
    [InlineData(new[] { 9, 3, 0 }, 0, new float[] { 0, 1, 2 })]
    [InlineData(new[] { 17, 15, 9, 3 }, 2, new float[] { 0, 1, 2, 3 })]
    public void Whoever_has_arrived_stands_behind_the_goal_line(int[] scores, int arrived, float[] steps) => world.Run(() =>
    {
        var view = new KeldorRacePopupBannerProgress();
        view.SetData(Board(5, 4, 3, 2, 1));
        var first = view.Markers.First();
        // With nobody arrived, the first board gives the yardsticks: the leader's place, the
        // distance between two markers and the goal line.
        var gap = view.Markers.First() - view.Markers.ElementAt(1);
        var line = view.GoalLine;
        view.SetData(Board(scores));
        // Two arrivals pull the line back by two gaps. The second of them then stands line - first
        // beyond it and the leader one gap further, while the third, with step 2, stays at first -
        // gap * 2.
        Assert.Equal(line - gap * arrived, view.GoalLine, .01);
        Assert.Equal(steps.Select((s, i) => i < arrived ? line - gap * (i + 1) + line - first : first - gap * s), view.Markers);
    });

    [Fact]
    public void The_countdown_tells_days_then_seconds_and_its_end_once()
    {
        var (ends, timer) = (0, world.Run(() =>
        {
            var made = new KeldorRaceTimer();
            World.Current.Add(made);
            return made;
        }));
        world.Tick(5);
        world.Run(() =>
        {
            timer.OnTimerFinished += () => ends++;
            timer.SetRemainTime(new TimeSpan(2, 3, 0, 0));
            Assert.Equal("2 Days", timer.Text);
            timer.SetRemainTime(new TimeSpan(1, 3, 0, 0));
            Assert.Equal("1 Day", timer.Text);
            // The odd 200 milliseconds must not lift the text to 23:05:10.
            timer.SetRemainTime(new TimeSpan(0, 23, 5, 9) + TimeSpan.FromMilliseconds(200));
            Assert.Equal("23:05:09", timer.Text);
            timer.SetRemainTime(TimeSpan.FromSeconds(2.5));
        });
        // Ticks on well past the 2.5 seconds, so that a second call of the event would show in the
        // count.
        world.Tick(60 * 5);
        Assert.Equal(("Finished", 1), (timer.Text, ends));
    }

    /// <summary>Several callers ask at once, some before the value may be fetched again, and the service doesn't always answer.</summary>
    [Fact]
    public void A_value_is_fetched_once_for_all_who_want_it()
    {
        var (asked, answer) = (0, (string?)"one");
        var cache = new TimerCache<string>(TimeSpan.FromSeconds(30), async () =>
        {
            asked++;
            await Wait.Seconds(.1);
            return answer;
        });
        string? Read()
        {
            // Both calls fall into one Run, so the second comes while the first fetch is still
            // waiting.
            var (first, second) = world.Run(() => (cache.GetDataAsync(), cache.GetDataAsync()));
            // Has to outlast the .1 second of the fetch, because Result blocks on an unfinished
            // task.
            world.Tick(20);
            Assert.Same(first.Result, second.Result);
            return first.Result;
        }
        Assert.Equal(("one", 1), (Read(), asked));
        answer = "two";
        Assert.Equal(("one", 1), (Read(), asked));
        cache.ReserveUpdate();
        Assert.Equal(("two", 2), (Read(), asked));
        world.Run(() => cache.ForceUpdate("three"));
        Assert.Equal(("three", 2), (Read(), asked));
        answer = null;
        // 31 seconds exceed the limit of 30, so the service is asked again. Its null doesn't
        // displace "three" and doesn't start a new 30 seconds either, which is why the next read
        // asks a fourth time.
        world.Run(() => world.Clock.Shift += TimeSpan.FromSeconds(31));
        Assert.Equal(("three", 3), (Read(), asked));
        Assert.Equal(("three", 4), (Read(), asked));
    }
}
