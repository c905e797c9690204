using Glintmoor.Engine;

namespace Glintmoor.Game.Navigation;

/// <summary>Tells the game that a page enters or leaves. A listener that needs the page reads PageManager.CurrentPage.</summary>
public static class GameSceneEvent
{
    static State state => World.Current.Get<State>();

    public static event Action OnWillEnter { add => state.Hub.Add(0, value); remove => state.Hub.Remove(0, value); }
    public static event Action OnDidEnter { add => state.Hub.Add(1, value); remove => state.Hub.Remove(1, value); }
    public static event Action OnWillLeave { add => state.Hub.Add(2, value); remove => state.Hub.Remove(2, value); }
    public static event Action OnDidLeave { add => state.Hub.Add(3, value); remove => state.Hub.Remove(3, value); }

    public static void PublishOnWillEnter() => state.Hub.Publish(0, "GameSceneEvent.PublishOnWillEnter START");
    public static void PublishOnDidEnter() => state.Hub.Publish(1, "GameSceneEvent.PublishOnDidEnter START");
    public static void PublishOnWillLeave() => state.Hub.Publish(2, "GameSceneEvent.PublishOnWillLeave START");
    public static void PublishOnDidLeave() => state.Hub.Publish(3, "GameSceneEvent.PublishOnDidLeave START");

    internal static EventHub Change(EventHub hub) => (state.Hub, state.Hub = hub).Item1;

    sealed class State { public EventHub Hub = new(); }
}

/// <summary>Tells the game that a popup enters or leaves.</summary>
public static class PopupEvent
{
    static State state => World.Current.Get<State>();

    public static event Action OnWillEnter { add => state.Hub.Add(0, value); remove => state.Hub.Remove(0, value); }
    public static event Action OnDidEnter { add => state.Hub.Add(1, value); remove => state.Hub.Remove(1, value); }
    public static event Action OnWillLeave { add => state.Hub.Add(2, value); remove => state.Hub.Remove(2, value); }
    public static event Action OnDidLeave { add => state.Hub.Add(3, value); remove => state.Hub.Remove(3, value); }

    public static void PublishOnWillEnter() => state.Hub.Publish(0, "PopupEvent.PublishOnWillEnter START");
    public static void PublishOnDidEnter() => state.Hub.Publish(1, "PopupEvent.PublishOnDidEnter START");
    public static void PublishOnWillLeave() => state.Hub.Publish(2, "PopupEvent.PublishOnWillLeave START");
    public static void PublishOnDidLeave() => state.Hub.Publish(3, "PopupEvent.PublishOnDidLeave START");

    internal static EventHub Change(EventHub hub) => (state.Hub, state.Hub = hub).Item1;

    sealed class State { public EventHub Hub = new(); }
}

/// <summary>
/// For a scene that isn't part of the game, such as the developers' gallery. Until this is disposed, `GameSceneEvent` and
/// `PopupEvent` only call listeners that were added meanwhile.
/// </summary>
public sealed class EventsApart : IDisposable
{
    readonly EventHub pages = GameSceneEvent.Change(new()), popups = PopupEvent.Change(new());

    public void Dispose()
    {
        GameSceneEvent.Change(pages);
        PopupEvent.Change(popups);
    }
}

/// <summary>The listeners for four moments: 0 will enter, 1 did enter, 2 will leave, 3 did leave. They're called in the order of subscription.</summary>
sealed class EventHub
{
    readonly Action?[] listeners = new Action?[4];

    public void Add(int moment, Action listener)
    {
        Action? before, seen = listeners[moment];
        do before = seen;
        while ((seen = Interlocked.CompareExchange(ref listeners[moment], before + listener, before)) != before);
    }

    public void Remove(int moment, Action listener)
    {
        Action? before, seen = listeners[moment];
        do before = seen;
        while ((seen = Interlocked.CompareExchange(ref listeners[moment], before - listener, before)) != before);
    }

    public void Publish(int moment, string line)
    {
        Debugger.LogVerbose(line);
        if (listeners[moment] is not { } all) return;
        foreach (var listener in all.GetInvocationList().Cast<Action>())
            try { listener(); }
            catch (Exception e) { Log.Exception(e); }
    }
}
