using Glintmoor.Engine;

namespace Glintmoor.Game.Events.Daily;

/// Something is over in which the player took part. How it ended he sees as soon as he rests in the lobby, also in one that he never left.
public static class Endings
{
    /// Once for each ending, however often it's told.
    public static void Tell(string ending, Func<Task> show)
    {
        if (World.Current.Get<State>().Known.TryAdd(ending, show)) Flow.Run(() => Show(ending, show));
    }

    /// He has found out by himself.
    public static void Seen(string ending) => World.Current.Get<State>().Seen.Add(ending);
    public static bool IsSeen(string ending) => World.Current.Get<State>().Seen.Contains(ending);

    static async Task Show(string ending, Func<Task> show)
    {
        var seen = World.Current.Get<State>().Seen;
        if (await DailyGreeting.TakeAtRest(() => !seen.Contains(ending))) await show();
    }

    /// Whoever plays on and on never rests there: he sees it on his way to the next level, and is in the next race.
    public sealed class Step : IPopupFlow
    {
        public Task<FlowResult> OnLevelPageEnter() => Task.FromResult(FlowResult.WorkNothing);

        public async Task<FlowResult> OnLevelPageContinue(LevelPage.Parameter parameter)
        {
            var (ending, show) = World.Current.Get<State>().Known.FirstOrDefault(static e => !IsSeen(e.Key));
            if (ending == null || !DailyGreeting.Take()) return FlowResult.WorkNothing;
            Seen(ending);
            await show();
            return FlowResult.GoToNext;
        }
    }

    sealed class State
    {
        public Dictionary<string, Func<Task>> Known = [];
        public HashSet<string> Seen = [];
    }
}
