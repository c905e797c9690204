/*
 * Turns an impression or a click into one GET request. Both public senders go through `Send`,
 * which completes and checks the caller's dictionary, builds the request from it and starts
 * `SendEventLog`. That method asks for a connection and for consent before it calls the service.
 * The sender gets no result back: whatever stops an event, it is dropped and not kept for later.
 */
using System.Text;
using Glintmoor.Engine;
using Glintmoor.Game.Analytics;

namespace Glintmoor.Game.Attic;

/// <summary>Tells the attribution service that another game of the maker was shown or clicked here. `ServiceSettings` has its addresses.</summary>
public static class AppsFlyerCustomSender
{
    const string pubid = "pellorin", cost_model = "CPI", cost_currency = "USD";
    const float Patience = 15;
    /// <summary>
    /// `Send` fills in pid, af_cost_model and af_cost_currency itself, so its callers must bring
    /// the other five.
    /// </summary>
    static readonly string[] keys = ["appid", "af_siteid", "af_ad", "pid", "af_cost_model", "af_cost_currency", "af_cost_value", "c"];

    public static void SendCPImpressionEvent(Dictionary<string, string> parameters) =>
        Send("attribution_impression_url", nameof(SendCPImpressionEvent), parameters, withDevice: true);
    public static void SendCPClickEvent(Dictionary<string, string> parameters) =>
        Send("attribution_click_url", nameof(SendCPClickEvent), parameters, withDevice: false);

    static void Send(string service, string operation, Dictionary<string, string> parameters, bool withDevice)
    {
        // These entries go into the caller's own dictionary and replace what stood there. They
        // must come before the check, which requires them.
        parameters["pid"] = pubid;
        parameters["af_cost_model"] = cost_model;
        parameters["af_cost_currency"] = cost_currency;
        if (!ValidateParameters(parameters))
        {
            Log.Warning($"AppsFlyerCustomSender.{operation}::parameters are invalid!!!");
            return;
        }
        if (ServiceSettings.Get(service) is not { } url) return;
        var app = parameters["appid"];
        var isNumber = app.Any(char.IsAsciiDigit);
        // The app id is part of the path, so an appid of 123456 begins the request with
        // "id123456?". Everything after it starts with its own "&", the first one too.
        var text = new StringBuilder((isNumber ? "id" : "") + Uri.EscapeDataString(app) + "?");
        if (withDevice) text.Append(isNumber ? "&advertising_id=" : "&idfa=").Append(Uri.EscapeDataString(Profile.VID));
        // Entries beyond the required keys are sent as well. Only values are escaped, so keys must
        // already suit a URL.
        foreach (var (key, value) in parameters)
            if (key != "appid") text.Append('&').Append(key).Append('=').Append(Uri.EscapeDataString(value));
        Debugger.Verbose($"AppsFlyerCustomSender.{operation}::send to appsflyer. {string.Join(", ", parameters)}");
        Flow.Run(() => SendEventLog(url, text.ToString()));
    }

    /// <summary>
    /// Asks only whether the keys are present: an empty value passes. The warning names the first
    /// missing key in the order of `keys`.
    /// </summary>
    public static bool ValidateParameters(IReadOnlyDictionary<string, string> parameters)
    {
        if (Array.Find(keys, key => !parameters.ContainsKey(key)) is not { } missing) return true;
        Log.Warning($"AppsFlyerCustomSender.ValidateParameters::paramters are invalid!!! ({missing})");
        return false;
    }

    /// <summary>
    /// Connection and consent are checked here, so that a direct call has to pass them too.
    /// </summary>
    public static async Task SendEventLog(string url, string request)
    {
        if (!Reachability.Current.IsReachable) return;
        if (!AnalyticsManager.IsConsentGiven)
        {
            Debugger.Verbose("AppsFlyerCustomSender.SendEventLog:: GDPR not agreed");
            return;
        }
        var (error, _) = await WebRequestHelper.Get(url + request, Patience);
        Debugger.Verbose("AppsFlyerCustomSender.SendLog result : " + error.text);
    }
}

/// <summary>Logs what the attribution service reports. The service calls these methods by name.</summary>
public sealed class CustomAppsFlyerObjectScript : Component
{
    void didReceiveConversionData(string data) => Log.Info("didReceiveConversionData " + data);
    void didReceiveConversionDataWithError(string error) => Log.Info("didReceiveConversionDataWithError " + error);
    void onAppOpenAttribution(string data) => Log.Info("onAppOpenAttribution " + data);
    void onAppOpenAttributionFailure(string error) => Log.Info("onAppOpenAttributionFailure " + error);
}
