using Glintmoor.Engine;

namespace Glintmoor.Game.Platform;

public interface IApplicationEventListener
{
    /// <summary>Listeners with a smaller number are called first.</summary>
    int callbackOrder { get; }
    void OnFocus(bool focused);
    void OnPause(bool paused);
    void OnQuit();
}

/// <summary>Shows something over the game. Called at the end of each tick.</summary>
public interface IImmediateGuiListener
{
    void OnImmediateGui();
}

/// <summary>Tells its listeners when the game gets or loses the focus, pauses, and ends.</summary>
public static class ApplicationEventHelper
{
    static State state => World.Current.Get<State>();

    public static void AddListener(IApplicationEventListener listener)
    {
        if (!state.Listeners.Contains(listener)) state.Listeners.Add(listener);
    }

    public static void RemoveListener(IApplicationEventListener listener) => state.Listeners.Remove(listener);

    public static void AddGuiListener(IImmediateGuiListener listener)
    {
        if (!state.GuiListeners.Contains(listener)) state.GuiListeners.Add(listener);
    }

    public static void RemoveGuiListener(IImmediateGuiListener listener) => state.GuiListeners.Remove(listener);

    public static void Initialize()
    {
        Debugger.Verbose("-------- ApplicationEventHelper :: Initialize :: create ApplicationEventComponent");
        var teller = new SceneObject { Name = "ZaraDavazuzoBaseApplicationEventHelper", Survives = true };
        World.Current.Add(teller.With(new ApplicationEventComponent()));
    }

    /// <summary>
    /// Calls all listeners, in a copy of the list, since they may add or remove some. If one throws,
    /// the others are still called: one of them may save the player's wallet.
    /// </summary>
    internal static void Tell<T>(string name, Action<IApplicationEventListener, T> call, T value)
    {
        Debugger.Verbose($"-------- ApplicationEventComponent :: {name} :: Start");
        foreach (var listener in state.Listeners.OrderBy(l => l.callbackOrder).ToArray())
        {
            Debugger.Verbose($"-------- ApplicationEventComponent :: {name} :: in Loop :: event : {listener.GetType().FullName}");
            try { call(listener, value); }
            catch (Exception e) { Log.Exception(e); }
        }
        Debugger.Verbose($"-------- ApplicationEventComponent :: {name} :: End");
    }

    internal static void TellGui()
    {
        var listeners = state.GuiListeners;
        for (var i = listeners.Count - 1; i >= 0; i--) listeners[i].OnImmediateGui();
    }

    sealed class State
    {
        public readonly List<IApplicationEventListener> Listeners = [];
        public readonly List<IImmediateGuiListener> GuiListeners = [];
    }
}

public sealed class ApplicationEventComponent : Component
{
    protected override void OnWake()
    {
        Debugger.Verbose($"-------- ApplicationEventComponent :: OnWake !! :: InstanceId : {Object.Id}");
        var events = ApplicationEvents.Current;
        events.Focused += Focus;
        events.Paused += Pause;
        events.Quitting += Quit;
    }

    protected override void OnDestroy()
    {
        var events = ApplicationEvents.Current;
        events.Focused -= Focus;
        events.Paused -= Pause;
        events.Quitting -= Quit;
    }

    protected override void OnLateUpdate() => ApplicationEventHelper.TellGui();

    static void Focus(bool focused) => ApplicationEventHelper.Tell("OnFocus", static (l, v) => l.OnFocus(v), focused);
    static void Pause(bool paused) => ApplicationEventHelper.Tell("OnPause", static (l, v) => l.OnPause(v), paused);
    static void Quit() => ApplicationEventHelper.Tell("OnQuit", static (l, _) => l.OnQuit(), false);
}
