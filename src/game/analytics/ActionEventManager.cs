/*
 * Keeps the counted events under their keys and passes new values to them. Events and
 * configuration helpers must be registered first; `Begin` then sets up the daily resets and starts
 * the events. During play, `AddValue` and `SetValue` find an event by its key, and the event
 * itself decides what to log.
 */
using Glintmoor.Engine;

namespace Glintmoor.Game.Analytics;

/// <summary>All counted events by name.</summary>
public static class ActionEventManager
{
    static State state => World.Current.Get<State>();

    /// <summary>The item whose value the coin events add up.</summary>
    public static string CoinInventoryId => state.CoinInventoryId;
    public static void SetCoinInventoryId(string id) => state.CoinInventoryId = id;

    [ReceiveInterfaceMethod(ReceiveInterfaceLoadType.AfterAssembliesLoaded)]
    public static void SetActionEvent(ActionEventBase actionEvent)
    {
        // Throws if the key is already taken, so each event needs a key of its own.
        state.Events.Add(actionEvent.Key, actionEvent);
        Debugger.Verbose($"ActionEventManager.SetActionEvent {actionEvent.Key} : {World.Current.Clock.RealTime}");
    }

    [ReceiveInterfaceMethod(ReceiveInterfaceLoadType.AfterAssembliesLoaded)]
    public static void SetActionEventConfigHelper(ActionEventConfigHelper helper)
    {
        helper.Init();
        helper.OnFetchComplete += OnReadyActionEventConfig;
    }

    public static void AddValue(string key, int amount)
    {
        // `SetValue` ignores anything not above the present count. From 5, an amount of 3 gives 8,
        // while -2 changes nothing.
        if (GetActionEvent(key) is { } found) found.SetValue(found.Value + amount);
    }

    public static void SetValue(string key, int value) => GetActionEvent(key)?.SetValue(value);

    public static ActionEventBase? GetActionEvent(string key)
    {
        if (state.Events.TryGetValue(key, out var found)) return found;
        Debugger.Error($"not contains ActionEvent Key : {key}");
        return null;
    }

    /// <summary>After all events and senders are registered, before the first scene.</summary>
    public static void Begin()
    {
        // The resets are added before the events start and before the timer runs.
        foreach (var daily in state.Events.Values.Where(e => e.Type == ActionEventType.DAILY))
            PeriodicTimer.Add(TimeSpan.FromDays(1), daily.Reset);
        Start();
        PeriodicTimer.Start();
    }

    public static void Start()
    {
        foreach (var actionEvent in state.Events.Values) actionEvent.Start();
    }

    public static void OnReadyActionEventConfig(ActionEventConfigHelper helper)
    {
        foreach (var config in helper.Configs)
        {
            Debugger.Verbose($"{config.key} : cv30BoundaryValue : {config.cv30BoundaryValue}");
            // A configuration for an unknown key is logged as an error and skipped; the others
            // still apply.
            if (GetActionEvent(config.key) is { } found) found.Config = config;
        }
    }

    sealed class State
    {
        public readonly OrderedDictionary<string, ActionEventBase> Events = [];
        public string CoinInventoryId = "coin";
    }
}
