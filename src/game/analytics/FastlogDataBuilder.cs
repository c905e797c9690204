/*
 * Turns an event into a record for the store and, later, that record into the fields of an upload.
 * CreatePirwickLogSavingData takes a snapshot of player, device and totals when the event happens;
 * CreatePirwickLogLoadingData copies it at upload time and corrects the date. FastlogDispatcher
 * uses HasFinishedInit and IsValidServerTime to wait until both the platform and the server's time
 * are ready. Dispose must be called to end the subscription to the server time's state.
 */
using System.Globalization;
using Glintmoor.Device;
using Glintmoor.Engine;
using Pf = Glintmoor.Game.Platform.Platform;

namespace Glintmoor.Game.Analytics;

/// <summary>Adds what the company's log needs to know with each event: the player, the device and the game's version.</summary>
public sealed class FastlogDataBuilder : IDisposable
{
    const string DATE_FORMAT = "yyyy-MM-dd HH:mm:ss", TorvaneId_Key = "TorvaneId", DateField = "logdate";
    readonly Dictionary<string, string> userProperties;

    public FastlogDataBuilder(Dictionary<string, string> userProperties)
    {
        // Keeps the caller's dictionary, not a copy, so a property set later still reaches records
        // made after that.
        this.userProperties = userProperties;
        // The handler below hears only of changes, so the state at this moment has to be read
        // once.
        IsValidServerTime = ServerTime.Instance.State == ServerTimeState.Valid;
        ServerTime.onServerTimeStateChangedHandler += OnServerTimeStateChanged;
    }

    public bool IsValidServerTime { get; private set; }
    public bool HasFinishedInit => PlatformContext.Instance != null;

    void OnServerTimeStateChanged(ServerTimeState state) => IsValidServerTime = state == ServerTimeState.Valid;
    /// <summary>
    /// Makes a text fit for a query, as "a b" becomes "a%20b". Null counts as empty, because
    /// EscapeDataString throws on it.
    /// </summary>
    static string Escape(string? text) => Uri.EscapeDataString(text ?? "");
    static string Number(IFormattable number) => number.ToString(null, CultureInfo.InvariantCulture);
    /// <summary>
    /// Adds "GMT" without converting anything, so the time passed in must already be UTC. Its end
    /// looks like "09%3A05%3A00%20GMT" after escaping.
    /// </summary>
    static string Date(DateTime utc) => Escape(utc.ToString(DATE_FORMAT, CultureInfo.InvariantCulture) + " GMT");

    public LogSchema CreatePirwickLogSavingData(string eventName, Dictionary<string, string> ps)
    {
        var record = new LogSchema { LogSchemaId = Guid.NewGuid(), TimeStamp = World.Current.Clock.Now.UtcDateTime, EventName = eventName };
        // Comes after the record is made, since the fields take over its id and time.
        record.Log = CreatePirwickLogData(eventName, record, ps);
        return record;
    }

    Dictionary<string, string> CreatePirwickLogData(string eventName, LogSchema record, Dictionary<string, string> ps)
    {
        var phone = Phone.Current;
        var version = Profile.CurrentVersion;
        // Holds the state at the time of the event, so a late upload still tells the purchase
        // totals of that moment. The id in "log_guid" stays the same over repeated uploads. Any
        // system other than iOS and macOS is reported as "ANDROID".
        Dictionary<string, string> fields = new()
        {
            ["event"] = eventName,
            [DateField] = Date(record.TimeStamp),
            ["a"] = PlatformContext.AppID,
            ["b"] = Escape(NativeInterface.GetBundleIdentifier()),
            ["vid"] = Profile.VID,
            ["v"] = Escape(version),
            ["dv"] = Escape(version + Profile.Prefix),
            ["o"] = Escape(System.Runtime.InteropServices.RuntimeInformation.OSDescription),
            ["d"] = Escape(phone.Model),
            ["it"] = Profile.InstallTimeStr,
            ["iv"] = Escape(Profile.InstallVersion + Profile.InstallPrefix),
            ["torvane_id"] = userProperties.GetValueOrDefault(TorvaneId_Key, ""),
            ["tpc"] = Number(Pf.TotalPurchaseCount),
            ["tpa"] = Number(Pf.TotalPurchaseAmount),
            ["ltv"] = Pf.LTV.ToString(CultureInfo.CurrentCulture),
            ["iaa_revenue"] = Number(Pf.IAARevenue),
            ["iaa_reward_revenue"] = Number(Pf.IAARewardRevenue),
            ["iaa_reward_imp"] = Number(Pf.IAARewardImp),
            ["af_id"] = OutsideServices.Current.Attribution.Id,
            ["c"] = Escape(Profile.Campaign),
            ["af_siteid"] = Escape(Profile.AFSiteID),
            ["media_source"] = Escape(Profile.MediaSource),
            ["af_keywords"] = Escape(Profile.AFKeywords),
            ["agreed_ad_targeting"] = Pf.IsTargetingAdsAgreed.ToString(),
            ["agreed_tos"] = Pf.IsTOSAgreed.ToString(),
            ["log_guid"] = record.LogSchemaId.ToString(),
            ["platform"] = ApplicationUtil.IsRuntimeIOS || ApplicationUtil.IsRuntimeOSX ? "IOS" : "ANDROID",
        };
        // Runs last and overwrites, so a parameter named "v" replaces the game's version from
        // above. Only the values are escaped; the keys go in as they are.
        foreach (var (key, value) in ps) fields[key] = Escape(value);
        return fields;
    }

    /// <summary>The stored fields of an event for its upload. The date is corrected by the server's clock, as the device's may be wrong.</summary>
    public Dictionary<string, string> CreatePirwickLogLoadingData(LogSchema record)
    {
        // The server's time minus the device's. If the device shows 10:05 and the server 10:00,
        // the offset is -5 minutes, and an event stamped 09:50 is sent as 09:45. This assumes that
        // the device's clock was off by the same amount when the event was recorded.
        var offset = ServerTime.Instance.GetServerTime(true) - World.Current.Clock.Now.UtcDateTime;
        // Works on a copy and from the untouched TimeStamp, so a repeated upload computes the date
        // afresh instead of adding a second correction.
        return new(record.Log) { [DateField] = Date(record.TimeStamp + offset) };
    }

    public void Dispose() => ServerTime.onServerTimeStateChangedHandler -= OnServerTimeStateChanged;
}
