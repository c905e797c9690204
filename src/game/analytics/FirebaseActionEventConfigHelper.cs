/*
 * Loads the event configurations once Firebase is ready and tells listeners when the attempt is
 * over. Init leads through InitWithFirebaseRemoteConfig to FetchDataAsync, and FetchComplete then
 * takes either the fetched text or the one saved in the preferences. Until then Configs is empty.
 */
using System.Text.Json;
using Glintmoor.Device;
using Glintmoor.Engine;

namespace Glintmoor.Game.Analytics;

/// <summary>Takes the events' configurations from the remote values. If these can't be loaded, the last ones still count.</summary>
[SendInterface(typeof(ActionEventConfigHelper))]
public sealed class FirebaseActionEventConfigHelper : ActionEventConfigHelper
{
    const string ValueKey = "ActionEventConfigDataSet";
    ActionEventConfig[] configs = [];

    public override ActionEventConfig[] Configs => configs;
    public override event Action<ActionEventConfigHelper>? OnFetchComplete;

    public override void Init()
    {
        Debugger.Info("FirebaseActionEventConfigHelper Init!");
        FirebaseInitializer.InvokeWithInitSafety(InitWithFirebaseRemoteConfig);
    }

    void InitWithFirebaseRemoteConfig()
    {
        // Must precede the fetch. "[]" is valid JSON for no configurations, so a missing remote
        // value can still be parsed.
        OutsideServices.Current.RemoteValues.SetDefault(ValueKey, "[]");
        Flow.Run(FetchDataAsync);
    }

    async Task FetchDataAsync()
    {
        Debugger.Verbose("Fetching data...");
        var fetched = false;
        try
        {
            fetched = await OutsideServices.Current.RemoteValues.Fetch();
            Debugger.Verbose(fetched ? "Fetch completed successfully!" : "Fetch encountered an error.");
        }
        catch (Exception e) { Debugger.Verbose($"Fetch encountered an error. {e.Message}"); }
        // Reached after an exception too, as fetched is still false then, so listeners aren't left
        // waiting.
        FetchComplete(fetched);
    }

    void FetchComplete(bool fetched)
    {
        if (fetched)
        {
            var text = OutsideServices.Current.RemoteValues.Get(ValueKey);
            Debugger.Info($"Remote data loaded : {text}");
            configs = SafeDeserialize(text);
            // Saves the text as received for a later start whose fetch fails.
            Preferences.SetString(ValueKey, text);
        }
        else if (Preferences.HasKey(ValueKey))
        {
            var text = Preferences.GetString(ValueKey);
            Debugger.Info($"playerPrefs data loaded : {text}");
            configs = SafeDeserialize(text);
        }
        // Comes after configs is set, so a listener reads the new ones. If there was neither a
        // fetched nor a saved text, they are unchanged.
        OnFetchComplete?.Invoke(this);
    }

    static ActionEventConfig[] SafeDeserialize(string text)
    {
        // The JSON text "null" gives null here and becomes an empty array, so Configs is never
        // null.
        try { return SimpleJsonConverter.Deserialize<ActionEventConfig[]>(text) ?? []; }
        catch (JsonException e)
        {
            Debugger.Error($"fail deserialize config : {e.Message}");
            return [];
        }
    }
}
