using Glintmoor.Engine;

namespace Glintmoor.Game.Consent.Notifications;

/// <summary>`OnPause`: registered whenever the game is paused, and cancelled on its return. `OnLoad`: registered at the start.</summary>
public enum PushTiming { OnPause, OnLoad }

/// <summary>A notification for later. With `onlyOnce` it isn't registered again after its date.</summary>
public sealed record PushInfo(string key, string? title, string message, DateTime date, bool onlyOnce = false);

/// <summary>A source of notifications. It's asked anew at each registration.</summary>
public abstract class PushBase
{
    public virtual PushTiming PushTiming => PushTiming.OnPause;
    public abstract IEnumerable<PushInfo> GetPushInfos();

    /// <summary>The notifications that are registered now.</summary>
    internal List<PushInfo> RegisteredPushes { get; } = [];
}

public interface IPushInitializer
{
    string? PushTitle { get; }

    /// <summary>No notification comes from this hour on, nor before `DoNotDisturbEndHour`.</summary>
    int DoNotDisturbStartHour => 22;
    int DoNotDisturbEndHour => 9;
    IRecorder? RecordHandler { get; }
    DateTime Now => DatePrefsUtils.GetStandardTime();
}

/// <summary>Is told when notifications are registered, cancelled, or switched on or off.</summary>
public interface IPushEvent
{
    void OnRegister(PushInfo pushInfo);
    void OnUnregister(PushInfo pushInfo);
    void OnEnabled(bool enabled);
}

/// <summary>Stores whether the player wants notifications, and which of those with `onlyOnce` have come already.</summary>
sealed class RecordHandler(IRecorder recorder)
{
    const string EnabledKey = "PushCenterEnabled", SentKey = "PushCenterSent_";

    public bool GetEnabled() => recorder.Get(EnabledKey, true) || !recorder.HasKey(EnabledKey);
    public void SetEnabled(bool enabled) => recorder.Set(EnabledKey, enabled);
    public bool GetSent(string key, DateTime now) =>
        recorder.HasKey(SentKey + key) && now >= recorder.Get(SentKey + key, DateTime.MaxValue);
    public void RegisterSend(string key, DateTime date) => recorder.Set(SentKey + key, date);
    public void UnregisterSend(string key) => recorder.DeleteKey(SentKey + key);
}

/// <summary>Registers the notifications of all sources, and cancels them.</summary>
public sealed class PushManager(IPushInitializer initializer, params IPushEvent[] events) : IApplicationEventListener
{
    readonly RecordHandler record = new(initializer.RecordHandler ?? new PrefsRecorder());

    internal List<PushBase> PushesRegisterOnLoad { get; } = [];
    internal List<PushBase> PushesRegisterOnPause { get; } = [];
    IEnumerable<PushBase> AllPushes => PushesRegisterOnLoad.Union(PushesRegisterOnPause);

    public bool GetEnabled() => record.GetEnabled();

    /// <summary>Switching off cancels all notifications. After switching on, they only come with the next registration.</summary>
    public void SetEnabled(bool enabled)
    {
        record.SetEnabled(enabled);
        if (!enabled) UnregisterAll();
        foreach (var listener in events) listener.OnEnabled(enabled);
    }

    public void RegisterPushesOnLoad() => IfEnabled(PushesRegisterOnLoad, Register);
    public void UnRegisterPushesOnLoad() => IfEnabled(PushesRegisterOnLoad, UnRegister);
    public void RegisterPushesOnPause() => IfEnabled(PushesRegisterOnPause, Register);
    public void UnRegisterPushesOnPause() => IfEnabled(PushesRegisterOnPause, UnRegister);
    public void RegisterAll() => IfEnabled(AllPushes, Register);
    public void UnregisterAll() => Each(AllPushes, UnRegister);

    void IfEnabled(IEnumerable<PushBase> pushes, Action<PushBase> what)
    {
        if (GetEnabled()) Each(pushes, what);
    }

    // Saves all changes in one write, as there may be dozens of notifications.
    static void Each(IEnumerable<PushBase> pushes, Action<PushBase> what)
    {
        var all = pushes.ToArray();
        if (all.Length > 0) _ = Preferences.Together(() => Array.ForEach(all, what));
    }

    void Register(PushBase push)
    {
        foreach (var next in push.GetPushInfos())
        {
            if (initializer.Now > next.date || next.onlyOnce && record.GetSent(next.key, initializer.Now)) continue;
            if (next.date.Hour < initializer.DoNotDisturbEndHour || next.date.Hour >= initializer.DoNotDisturbStartHour) continue;
            var info = next.title == null ? next with { title = initializer.PushTitle ?? PlatformContext.appDisplayName } : next;
            Alarm.Register(info.key, info.title!, info.message, info.date);
            push.RegisteredPushes.Add(info);
            foreach (var listener in events) listener.OnRegister(info);
            if (info.onlyOnce) record.RegisterSend(info.key, info.date);
        }
    }

    void UnRegister(PushBase push)
    {
        foreach (var info in push.RegisteredPushes)
        {
            Alarm.Unregister(info.key);
            foreach (var listener in events) listener.OnUnregister(info);
            if (info.onlyOnce && !record.GetSent(info.key, initializer.Now)) record.UnregisterSend(info.key);
        }
        push.RegisteredPushes.Clear();
    }

    public int callbackOrder => 0;
    public void OnFocus(bool focused) { }
    public void OnQuit() { }

    public void OnPause(bool paused)
    {
        if (paused) RegisterPushesOnPause();
        else UnRegisterPushesOnPause();
    }
}

/// <summary>Gives access to the `PushManager`, and keeps the sources for it until it exists.</summary>
public static class PushHelper
{
    static State state => World.Current.Get<State>();

    public static bool IsInitialized() => state.Manager != null;

    public static void Initialize(PushManager manager)
    {
        state.Manager = manager;
        ApplicationEventHelper.AddListener(manager);
        foreach (var push in state.Waiting)
            (push.PushTiming == PushTiming.OnLoad ? manager.PushesRegisterOnLoad : manager.PushesRegisterOnPause).Add(push);
        state.Waiting.Clear();
    }

    /// <summary>Adds a source for the next `Initialize`. The present manager doesn't get it.</summary>
    [ReceiveInterfaceMethod(ReceiveInterfaceLoadType.AfterSceneLoad)]
    public static void AddPush(PushBase push) => state.Waiting.Add(push);

    public static bool GetEnabled() => state.Manager?.GetEnabled() == true;
    public static void SetEnabled(bool enabled) => state.Manager?.SetEnabled(enabled);

    /// <summary>Cancels the notifications of all `OnLoad` sources, and registers them anew.</summary>
    public static void RegisterOnLoadPush()
    {
        state.Manager?.UnRegisterPushesOnLoad();
        state.Manager?.RegisterPushesOnLoad();
    }

    public static void RegisterPushesForCheat() => state.Manager?.RegisterAll();
    public static void UnRegisterPushesForCheat() => state.Manager?.UnregisterAll();

    sealed class State
    {
        public readonly List<PushBase> Waiting = [];
        public PushManager? Manager;
    }
}
