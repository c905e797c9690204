using Glintmoor.Engine;

namespace Glintmoor.Game.Toolkit;

/// <summary>The player's day, by trusted time in their own time zone. Everything that comes once a day uses it.</summary>
public static class Midnight
{
    public static DateTime Today => DatePrefsUtils.GetStandardTime().Date;

    /// <summary>Time until the next midnight.</summary>
    public static TimeSpan Left => Until(Today.AddDays(1));

    /// <summary>Time until the player's clock shows `time`. It's right even if summer time begins or ends before that.</summary>
    public static TimeSpan Until(DateTime time) => time - World.Current.Clock.Zone.GetUtcOffset(time) - ServerTime.Instance.GetServerTime();

    /// <summary>Raised when a new day has begun while the game runs, or while the computer slept.</summary>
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
