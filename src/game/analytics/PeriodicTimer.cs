/*
 * Add groups callbacks by period into a PeriodicCondition, and the loop that Start runs checks
 * each of these every ten seconds. The date from which a period counts is saved in the
 * preferences, but the callbacks aren't, so they must be added again whenever the game starts.
 */
using Glintmoor.Engine;

namespace Glintmoor.Game.Analytics;

/// <summary>Calls back once in each period, counted from midnight, also over restarts.</summary>
public static class PeriodicTimer
{
    const double CheckSeconds = 10;
    static Dictionary<string, PeriodicCondition> conditions => World.Current.Get<State>().Conditions;

    /// <summary>Calls `callback` once in each period. Callbacks with equal periods are called together.</summary>
    public static void Add(TimeSpan period, Action callback)
    {
        // Also names the saved date, so a different format would lose the running period. One day
        // gives PC_1_0_0.
        var key = $"PC_{period.Days}_{period.Hours}_{period.Minutes}";
        if (!conditions.TryGetValue(key, out var condition)) conditions[key] = condition = new PeriodicCondition(key, period);
        condition.OnTimeCallback += callback;
    }

    public static void Start() => Flow.Run(Update);

    static async Task Update()
    {
        while (true)
        {
            Check();
            await Wait.Seconds(CheckSeconds);
        }
    }

    internal static void Check()
    {
        // Goes over a copy, so a callback may itself call Add with a new period.
        foreach (var condition in conditions.Values.ToArray()) condition.Check();
    }

    sealed class State { public readonly Dictionary<string, PeriodicCondition> Conditions = []; }
}

public sealed class PeriodicCondition(string key, TimeSpan period)
{
    static DateTime now => World.Current.Clock.Now.DateTime;

    public event Action? OnTimeCallback;
    public TimeSpan Period { get; } = period;

    public DateTime From
    {
        get => PrefsUtil.GetDateTime(key + "_From", Profile.InstallTime.Date);
        set => PrefsUtil.SetDateTime(key + "_From", value);
    }

    public bool IsOnTime => now - From > Period;

    public void Check()
    {
        if (!IsOnTime) return;
        // Runs before Reset, so a callback that throws leaves the period due.
        OnTimeCallback?.Invoke();
        Reset();
    }

    public void Reset()
    {
        // Drops the time of day: after a reset at 15:00, a period of one day ends at the next
        // midnight, not at 15:00.
        From = now.Date;
        Preferences.Flush();
    }
}
