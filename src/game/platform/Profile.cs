using System.Globalization;
using System.Net;
using Glintmoor.Engine;

namespace Glintmoor.Game.Platform;

/// <summary>What the game knows about this installation and its player, apart from their progress.</summary>
public static partial class Profile
{
    const string InstallTimeForm = "yyyy-MM-dd HH:mm:ss 'GMT'", DayForm = "yyyy-MM-dd";
    const string INSTALL_PREFIX_KEY = "InstallPrefix";
    const int FpsSamples = 120;

    static State state => World.Current.Get<State>();
    static float FrameTime => (float)World.Current.Clock.Time;
    static string Today => World.Current.Clock.Now.UtcDateTime.ToString(DayForm, CultureInfo.InvariantCulture);

    public static Task Init(IProgress<float>? progress)
    {
        SetUserLv(Preferences.GetInt("Profile.userLv", UserLv));
        CheckCurrentVersion();
        UpdateSessionStartTime();
        UpdateExtraDailySessionTime();
        progress?.Report(1);
        return Task.CompletedTask;
    }

    // ---- Identity ----

    /// <summary>An id that is created at the first start and kept in the preferences.</summary>
    public static string UUID => state.UUID ??= Stored("UUID", static () => $"{Guid.NewGuid()}_GUID");

    public static string VID
    {
        get
        {
            if (state.VID != null) return state.VID;
            state.VID = NativeInterface.VendorIdentifier() ?? "";
            if (state.VID.Length == 0) Debugger.Warning("Profile.VID not found");
            return state.VID;
        }
    }

    // ---- Versions ----

    public static string CurrentVersion => NativeInterface.GetBundleVersion();

    public static string InstallVersion
    {
        get => state.InstallVersion ??= Stored("InstallVersion", static () => CurrentVersion);
        set => Keep("InstallVersion", state.InstallVersion = value);
    }

    public static string OldVersion => state.OldVersion;
    public static bool IsVersionChanged => OldVersion != CurrentVersion;

    public static void CheckCurrentVersion()
    {
        if (IsVersionChanged)
        {
            Debugger.Info($"Profile.OnAppVersionChanged {OldVersion} => {CurrentVersion}");
            Platform.BroadcastMessage("OnAppVersionChanged", new[] { OldVersion, CurrentVersion });
        }
        Preferences.SetString("CurrentVersion", CurrentVersion);
    }

    public static event Action OnSetPrefix { add => state.PrefixChanged += value; remove => state.PrefixChanged -= value; }
    public static string Prefix => state.Prefix;
    public static string GetPrefix() => Prefix;

    public static void SetPrefix(string prefix)
    {
        state.Prefix = prefix;
        state.PrefixChanged?.Invoke();
    }

    /// <summary>The `Prefix`, which names a set of levels, that the player had in the version that was installed first.</summary>
    public static string InstallPrefix
    {
        get
        {
            if (CurrentVersion != InstallVersion) return Preferences.GetString(INSTALL_PREFIX_KEY, Prefix);
            Keep(INSTALL_PREFIX_KEY, Prefix);
            return Prefix;
        }
    }

    // ---- Install time ----

    public static DateTime InstallTime
    {
        get
        {
            if (state.InstallTime != DateTime.MinValue) return state.InstallTime;
            var text = WebUtility.UrlDecode(Preferences.GetString("InstallTime"));
            if (DateTime.TryParseExact(text, InstallTimeForm, CultureInfo.InvariantCulture, DateTimeStyles.AssumeUniversal, out var date))
                return state.InstallTime = date;
            if (text.Length > 0) Debugger.Error("Profile.InstallTime parse Error : " + text);
            return InstallTime = World.Current.Clock.Now.LocalDateTime;
        }
        set
        {
            state.InstallTime = value;
            Debugger.Info($"Profile.InstallTime is set to {value.ToString(CultureInfo.InvariantCulture)}");
            Keep("InstallTime", InstallTimeStr);
        }
    }

    /// <summary>`InstallTime` as a text, escaped as older builds did it, with small hexadecimal digits.</summary>
    public static string InstallTimeStr =>
        InstallTime.ToUniversalTime().ToString(InstallTimeForm, CultureInfo.InvariantCulture).Replace(' ', '+').Replace(":", "%3a");

    public static short DaysAfterInstall => (short)(World.Current.Clock.Now.UtcDateTime - InstallTime.ToUniversalTime().Date).Days;

    // ---- Sessions ----

    public static void UpdateSessionStartTime() => state.SessionStartTime = FrameTime;
    public static void UpdateExtraDailySessionTime() => state.ExtraDailySessionTime = FrameTime;
    public static float ElapseTime => FrameTime - state.SessionStartTime;

    /// <summary>Seconds that the player has played today. Reading it also saves the sum.</summary>
    public static float DailySessionTime
    {
        get
        {
            var value = ElapseTime;
            if (Preferences.GetString("DailySessionDate") != Today) Preferences.SetString("DailySessionDate", Today);
            else if (Preferences.HasKey("DailySessionTime"))
                value = Preferences.GetFloat("DailySessionTime") + FrameTime - state.ExtraDailySessionTime;
            Preferences.SetFloat("DailySessionTime", value);
            Preferences.Flush();
            UpdateExtraDailySessionTime();
            return value;
        }
    }

    public static int DailySessionCount
    {
        get
        {
            if (Preferences.GetString("DailySessionCountDate") == Today) return Preferences.GetInt("DailySessionCount");
            Preferences.SetString("DailySessionCountDate", Today);
            DailySessionCount = 0;
            return 0;
        }
        set
        {
            Preferences.SetInt("DailySessionCount", value);
            Preferences.Flush();
        }
    }

    public static float AccumSessionTime
    {
        get => Preferences.GetFloat("AccumSessionTime") + ElapseTime;
        set
        {
            Preferences.SetFloat("AccumSessionTime", value);
            Preferences.Flush();
        }
    }

    public static int AccumSessionCount
    {
        get => Preferences.GetInt("AccumSessionCount");
        set
        {
            Preferences.SetInt("AccumSessionCount", value);
            Preferences.Flush();
        }
    }

    /// <summary>Whether the next report for the statistics is due. Also true if the saved time can't be read.</summary>
    public static bool IsServerReportDate
    {
        get
        {
            const string key = "UserStaticsReportTime";
            if (!Preferences.HasKey(key)) return true;
            var text = Preferences.GetString(key);
            if (DateTime.TryParse(text, CultureInfo.InvariantCulture, out var time)) return World.Current.Clock.Now.DateTime > time;
            Debugger.Error($"Profile.IsServerReportDate DateTime Parse error{text}, error message : it's no date");
            return true;
        }
    }

    // ---- Measurements and notes ----

    public static void UpdateFPSHistory(float fps)
    {
        state.FpsHistory.Enqueue(fps);
        if (state.FpsHistory.Count > FpsSamples) state.FpsHistory.Dequeue();
    }

    public static float FPS => state.FpsHistory.Count == 0 ? 0 : state.FpsHistory.Average();
    public static float UsedMemory => NativeInterface.GetUsedMemoryByMegabytes();

    public static string LastStageName
    {
        get => Preferences.GetString("DAZOV.LastStage", "initial");
        set => Keep("DAZOV.LastStage", value);
    }
    public static string Campaign { get => Preferences.GetString("Campaign"); set => Keep("Campaign", value); }
    public static string AFSiteID { get => Preferences.GetString("AFSiteID"); set => Keep("AFSiteID", value); }
    public static string MediaSource { get => Preferences.GetString("MediaSource"); set => Keep("MediaSource", value); }
    public static string AFKeywords { get => Preferences.GetString("AFKeywords"); set => Keep("AFKeywords", value); }

    static string Stored(string key, Func<string> make)
    {
        if (Preferences.HasKey(key)) return Preferences.GetString(key);
        var made = make();
        Keep(key, made);
        return made;
    }

    static void Keep(string key, string value)
    {
        Preferences.SetString(key, value);
        Preferences.Flush();
    }

    sealed class State
    {
        public int UserLv = DEFAULT_USER_LV;
        public string? UUID, VID, InstallVersion;
        public string Prefix = "";
        public DateTime InstallTime;
        public float SessionStartTime, ExtraDailySessionTime;
        public readonly Queue<float> FpsHistory = new();
        public readonly bool IsDeveloper = LaunchArguments.Has("developer")
            || LaunchArguments.Has("gallery")
            || LaunchArguments.Value("gallery") != null;
        public Action? PrefixChanged;
        public OnCompleteSetUserLvEvent? UserLvSet;

        /// <summary>The version that ran before this start. At the first start, it's the current one.</summary>
        public readonly string OldVersion = Preferences.GetString("CurrentVersion", Stored("InstallVersion", static () => CurrentVersion));
    }
}
