using System.Globalization;
using Glintmoor.Engine;

namespace Glintmoor.Game.Attic.Older;

/// <summary>Switches something new on, for some devices a few days later than for others.</summary>
public static class IncrementalUpdate
{
    static DateTime now => World.Current.Clock.Now.DateTime;

    /// <summary>Whether feature `id` is on: at once if the game was installed today, otherwise within `days` days.</summary>
    public static bool IsActive(string id, int days)
    {
        if (!Preferences.HasKey(id))
        {
            var isOld = Preferences.HasKey("installed")
                && PrefsUtil.GetDateTime("installed", now).Date != World.Current.Clock.Now.UtcDateTime.Date;
            PrefsUtil.SetDateTime(id, isOld ? now.AddDays(GetSeedIdx(days)) : now);
        }
        return (PrefsUtil.GetDateTime(id, now).Date - World.Current.Clock.Now.UtcDateTime.Date).Days < 1;
    }

    public static int GetSeedIdx(int index) => VoskTool.GetUniqueIndex(index);
}

/// <summary>Rewards for a row of days. Each day's reward can be taken once.</summary>
public static class DailyReward
{
    const string DateKey = "PellorinDailyRewardDateTime", DayKey = "PellorinDailyReward", Form = "yyyy/MM/dd HH:mm:ss";

    /// <summary>Whether the next reward comes 24 hours after the last one, or on the next date.</summary>
    public enum TIME_TYPE { HOUR_24, DAY_1 }

    static Settings settings => World.Current.Get<Settings>();
    static DateTime now => World.Current.Clock.Now.DateTime;

    /// <summary>Whether the first day follows the last one.</summary>
    public static bool isRepeatDailyReward { get => settings.Repeats; set => settings.Repeats = value; }

    /// <summary>Whether the next reward is always the first one not taken yet, so that missed days aren't lost.</summary>
    public static bool isProgressive { get => settings.IsProgressive; set => settings.IsProgressive = value; }
    public static TIME_TYPE timeType { get => settings.TimeType; set => settings.TimeType = value; }
    public static int limit { get => settings.Limit; set => settings.Limit = value; }

    static DateTime? LastTaken =>
        DateTime.TryParseExact(Preferences.GetString(DateKey), Form, CultureInfo.InvariantCulture, DateTimeStyles.None, out var date)
            ? date
            : null;

    public static bool IsRewardDay =>
        LastTaken is not { } last || (timeType == TIME_TYPE.HOUR_24 ? last.AddDays(1) < now : last.Date != now.Date);

    /// <summary>The day whose reward comes next, from 1 on; -1 if none is left.</summary>
    public static int GetRewardDay()
    {
        Debugger.Assert(IsRewardDay, "DailyReward.GetRewardDay : IsRewardDay false");
        var taken = Enumerable.Range(1, limit).LastOrDefault(HasRecivedReward, 0);
        var day = isProgressive ? Enumerable.Range(1, limit).FirstOrDefault(static d => !HasRecivedReward(d), limit + 1)
            : taken > 0 && LastTaken is { } last
                ? taken + Math.Max(1, (timeType == TIME_TYPE.HOUR_24 ? now - last : now.Date - last.Date).Days)
                : 1;
        if (day <= limit) return day;
        if (!isRepeatDailyReward) return -1;
        ResetRewardDays();
        return 1;
    }

    public static bool HasRecivedReward(int day) => Preferences.GetInt(DayKey + day) > 0;

    public static void MarkTodayReward()
    {
        var day = GetRewardDay();
        if (day < 1) return;
        Preferences.SetInt(DayKey + day, 1);
        Preferences.SetString(DateKey, now.ToString(Form, CultureInfo.InvariantCulture));
        Preferences.Flush();
    }

    public static void ResetRewardDays()
    {
        for (var day = 1; day <= limit; day++) Preferences.SetInt(DayKey + day, 0);
        Preferences.Flush();
    }

    sealed class Settings
    {
        public bool Repeats, IsProgressive;
        public TIME_TYPE TimeType;
        public int Limit = 7;
    }
}
