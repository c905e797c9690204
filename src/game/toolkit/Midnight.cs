using Glintmoor.Engine;

namespace Glintmoor.Game.Toolkit;

/// The player's day: trusted time, his own zone. Whatever comes once a day asks here.
public static class Midnight
{
    public static DateTime Today => DatePrefsUtils.GetStandardTime().Date;

    /// Until the next one.
    public static TimeSpan Left => Until(Today.AddDays(1));

    /// Until the player's clock shows that time, also when the clocks are changed meanwhile.
    public static TimeSpan Until(DateTime time) => time - World.Current.Clock.Zone.GetUtcOffset(time) - ServerTime.Instance.GetServerTime();

    /// A new day has begun. It comes also in a game that was never closed, and after a night asleep.
    public static event Action Passed
    {
        add => World.Current.Get<State>().Passed += value;
        remove => World.Current.Get<State>().Passed -= value;
    }

    sealed class State
    {
        public Action? Passed;

        public State() => Flow.Run(Watch);

        async Task Watch()
        {
            for (var day = Today; ; )
            {
                await Wait.Until(() => Today != day);
                // Weekends go by the device's own clock, which may be a moment behind.
                await Wait.Within(ServerTime.MaxDrift, static () => World.Current.Clock.Now.Date >= Today);
                // A clock that was ahead and is put right brings no new day.
                var isNew = Today > day;
                day = Today;
                foreach (var listener in isNew ? Passed?.GetInvocationList().Cast<Action>() ?? [] : [])
                    try { listener(); }
                    catch (Exception e) { Log.Exception(e); }
            }
        }
    }
}
