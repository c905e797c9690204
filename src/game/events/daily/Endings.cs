using Glintmoor.Engine;

namespace Glintmoor.Game.Events.Daily;

/// Something is over in which the player took part. How it ended he sees as soon as he rests in the lobby, also in one that he never left.
public static class Endings
{
    /// Once for each ending, however often it's told.
    public static void Tell(string ending, Func<Task> show)
    {
        if (World.Current.Get<State>().Known.Add(ending)) Flow.Run(() => Show(ending, show));
    }

    /// He has found out by himself.
    public static void Seen(string ending) => World.Current.Get<State>().Seen.Add(ending);
    public static bool IsSeen(string ending) => World.Current.Get<State>().Seen.Contains(ending);

    static async Task Show(string ending, Func<Task> show)
    {
        var seen = World.Current.Get<State>().Seen;
        if (await DailyGreeting.TakeAtRest(() => !seen.Contains(ending))) await show();
    }

    sealed class State { public HashSet<string> Known = [], Seen = []; }
}
