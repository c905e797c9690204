using Glintmoor.Engine;

namespace Glintmoor.Game.Events.Daily;

/// <summary>Shows how an event has ended in which the player took part, such as a race, as soon as they rest in the lobby.</summary>
public static class Endings
{
    /// <summary>Calls `show` when the player rests in the lobby. Further calls with the same `ending` change nothing.</summary>
    public static void Tell(string ending, Func<Task> show)
    {
        if (World.Current.Get<State>().Known.TryAdd(ending, show)) Flow.Run(() => Show(ending, show));
    }

    /// <summary>Called when the player has seen the result elsewhere. `Show` then leaves it out.</summary>
    public static void Seen(string ending) => World.Current.Get<State>().Seen.Add(ending);
    public static bool IsSeen(string ending) => World.Current.Get<State>().Seen.Contains(ending);

    static async Task Show(string ending, Func<Task> show)
    {
        var seen = World.Current.Get<State>().Seen;
        if (await DailyGreeting.TakeAtRest(() => !seen.Contains(ending))) await show();
    }

    /// <summary>Shows a result on the way to the next level, for players who go on without a rest in the lobby.</summary>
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
