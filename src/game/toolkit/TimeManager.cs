using System.Globalization;
using Glintmoor.Engine;
using Glintmoor.Engine.Ui;

namespace Glintmoor.Game.Toolkit;

/// <summary>
/// Countdowns by name, on trusted time unless asked otherwise. Those of unlimited boosters go on after a restart.
/// Times are kept in UTC, so that another time zone doesn't change them. An end that isn't marked as UTC counts as local time.
/// </summary>
public sealed class TimeManager : Singleton<TimeManager>
{
    const string LastPauseKey = "RecentLocalTime", StoredInUtcKey = "BoosterTimersInUtc";
    static readonly string[] boosters = ["ready_linebreaker", "ready_bombbreaker", "ready_rainbow"];
    readonly Dictionary<string, Timer> runtimeTimers = [];

    public sealed class Timer(DateTime start, DateTime end, Func<DateTime> clock)
    {
        internal readonly CancellationTokenSource cancellationTokenSource = new();
        public DateTime startTime { get; } = start;
        public DateTime endTime { get; } = end;
        public TimeSpan Left => endTime - clock();
    }

    /// <summary>Raised with a countdown's name when it begins or is prolonged.</summary>
    public event Action<string>? Started;

    static Dictionary<string, Timer> timers => Instance.runtimeTimers;
    static DateTime trustedNow => ServerTime.Instance.GetServerTime();
    static DateTime clientNow => ServerTime.Instance.GetClientTime();
    static DateTime deviceNow => World.Current.Clock.Now.UtcDateTime;

    static DateTime ToUtc(DateTime time)
    {
        if (time.Kind == DateTimeKind.Utc) return time;
        var offset = World.Current.Clock.Zone.GetUtcOffset(DateTime.SpecifyKind(time, DateTimeKind.Unspecified));
        return DateTime.SpecifyKind(time - offset, DateTimeKind.Utc);
    }

    public static string InfiniteKey(string boosterId) => "Infinite" + boosterId;
    public static DateTime TodayEndTime => Midnight.Today.AddDays(1);

    /// <summary>Does nothing if the name is taken, even if that timer has ended.</summary>
    public static void StartTimer(string name, DateTime end, Label? text = null, bool useLocalTimer = false, Action? ended = null) =>
        Start(name, end, text, useLocalTimer ? static () => deviceNow : static () => trustedNow, ended);

    public static void StartTimerClient(string name, DateTime end, Label? text = null, bool useLocalTimer = false, Action? ended = null) =>
        Start(name, end, text, static () => clientNow, ended);

    static void Start(string name, DateTime end, Label? text, Func<DateTime> clock, Action? ended)
    {
        if (timers.ContainsKey(name)) return;
        var timer = timers[name] = new Timer(clock(), ToUtc(end), clock);
        Preferences.SetInt(name, (int)(timer.endTime - DateTime.UnixEpoch).TotalSeconds);
        Flow.Run(() => Count(name, timer, text, ended));
        Instance.Started?.Invoke(name);
    }

    static async Task Count(string name, Timer timer, Label? text, Action? ended)
    {
        var token = timer.cancellationTokenSource.Token;
        try
        {
            for (var remaining = timer.Left; remaining >= TimeSpan.FromSeconds(1); remaining = timer.Left)
            {
                if (text.Exists())
                    text.Text = remaining.Days > 0 ? $"{remaining.Days}d {remaining.Hours}h" : $"{remaining.Hours}h {remaining.Minutes}m";
                await Wait.RealSeconds(1, token);
            }
        }
        catch (OperationCanceledException) { return; }
        if (text.Exists()) text.Text = "00:00:00";
        ended?.Invoke();
        Preferences.DeleteKey(name);
    }

    public static bool CheckTimer(string name) => timers.ContainsKey(name);

    /// <summary>The timer while it runs, otherwise null.</summary>
    public static Timer? GetTimer(string name) =>
        timers.TryGetValue(name, out var timer) && trustedNow is var now && timer.startTime <= now && now <= timer.endTime ? timer : null;

    /// <summary>The timer, even if it has ended; null if there is none.</summary>
    public static Timer? FindTimer(string name) => timers.GetValueOrDefault(name);

    public static void AddTimer(string name, int minutes)
    {
        var end = timers[name].endTime.AddMinutes(minutes);
        StopTimer(name);
        StartTimer(name, end);
    }

    /// <summary>Lets a timer run longer, or starts it now if it doesn't run.</summary>
    public static void Prolong(string name, int minutes)
    {
        if (GetTimer(name) != null)
        {
            AddTimer(name, minutes);
            return;
        }
        StopTimer(name);
        StartTimer(name, trustedNow.AddMinutes(minutes));
    }

    public static void StopTimer(string name)
    {
        if (timers.Remove(name, out var timer)) timer.cancellationTokenSource.Cancel();
    }

    public static void StopAllTimer()
    {
        foreach (var name in timers.Keys.ToArray()) StopTimer(name);
    }

    /// <summary>Restores the timers of unlimited boosters. Call it once at the start.</summary>
    public static void Init()
    {
        // Older versions stored the end in local time.
        var kind = Preferences.HasKey(StoredInUtcKey) ? DateTimeKind.Utc : DateTimeKind.Unspecified;
        foreach (var name in boosters.Select(InfiniteKey).Where(Preferences.HasKey))
            StartTimer(name, DateTime.SpecifyKind(DateTime.UnixEpoch.AddSeconds(Preferences.GetInt(name)), kind));
        Preferences.SetInt(StoredInUtcKey, 1);
        ApplicationEvents.Current.Paused += static paused =>
        {
            if (paused) PrefsUtil.SetDateTime(LastPauseKey, trustedNow);
        };
    }

    /// <summary>False if the game is offline and the time lies before its last pause: then the clock was turned back.</summary>
    public static bool IsClockBelievable =>
        Reachability.Current.IsReachable || PrefsUtil.GetDateTime(LastPauseKey, DateTime.MinValue) <= trustedNow;

    public static string GenerateRemainTimeText(TimeSpan remaining, int dayThreshold, string endText) =>
        remaining <= TimeSpan.Zero ? endText : remaining.Days > dayThreshold ? $"{remaining.Days} days left"
        : remaining.Days < 1 ? Clock(remaining) : $"{remaining.Days}D {Clock(remaining)}";

    public static string GenerateRemainTimeText(TimeSpan remaining, string endText) =>
        remaining <= TimeSpan.Zero ? endText : remaining.Days < 1 ? Clock(remaining) : $"D{remaining.Days} {Clock(remaining)}";

    static string Clock(TimeSpan time) => time.ToString(@"hh\:mm\:ss", CultureInfo.InvariantCulture);
}

/// <summary>Stores dates in the preferences, and tells what was already done today.</summary>
public static class DatePrefsUtils
{
    public const string SavedDateFormat = "yyyy/MM/dd HH:mm:ss";

    /// <summary>Trusted time in the player's time zone.</summary>
    public static DateTime GetStandardTime() =>
        TimeZoneInfo.ConvertTimeFromUtc(
            DateTime.SpecifyKind(ServerTime.Instance.GetClientTime(), DateTimeKind.Utc), World.Current.Clock.Zone);

    public static DateTime GetSavedDateTime(string key, DateTime otherwise) =>
        DateTime.TryParseExact(Preferences.GetString(key), SavedDateFormat, CultureInfo.InvariantCulture, DateTimeStyles.None, out var date)
            ? date
            : otherwise;

    public static void SetDateTime(string key, DateTime date) =>
        Preferences.SetString(key, date.ToString(SavedDateFormat, CultureInfo.InvariantCulture));
    public static void SetTodayDateTime(string key) => SetDateTime(key, GetStandardTime());
    public static bool IsItToday(string key) => GetSavedDateTime(key, DateTime.MinValue).Date == GetStandardTime().Date;

    /// <summary>A stored date in the future means that the clock was turned. With `willBlameToAbuse` it counts as today.</summary>
    public static bool GetDidToday(string key, bool willBlameToAbuse) =>
        GetSavedDateTime(key, DateTime.MinValue).Date.CompareTo(GetStandardTime().Date) is var order
            && (willBlameToAbuse ? order >= 0 : order == 0);

    public static void SetDidToday(string key, bool value) => SetDateTime(key, value ? GetStandardTime().Date : DateTime.MinValue);
    public static void SetDidNow(string key, bool value) => SetDateTime(key, value ? GetStandardTime() : DateTime.MinValue);

    /// <summary>A counter that starts each day with `otherwise`.</summary>
    public static int GetCountToday(string key, int otherwise)
    {
        var dateKey = key + "_LAST_DATE_CHECK_KEY";
        if (GetSavedDateTime(dateKey, DateTime.MinValue).Date < GetStandardTime().Date)
        {
            SetDidToday(dateKey, true);
            SetCountToday(key, otherwise);
        }
        return Preferences.GetInt(key, otherwise);
    }

    public static void SetCountToday(string key, int value) => Preferences.SetInt(key, value);
    public static void AddCountToday(string key, int n) => SetCountToday(key, n + GetCountToday(key, 0));
}
