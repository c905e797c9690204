using Glintmoor.Engine;

namespace Glintmoor.Game.Consent.Notifications;

/// While the game runs, or only while it rests.
public enum PushTiming { OnPause, OnLoad }

/// A note for later. What is to come only once isn't set again after its date.
public sealed record PushInfo(string key, string? title, string message, DateTime date, bool onlyOnce = false);

/// Somebody who has something to tell the player later. He's asked anew each time.
public abstract class PushBase
{
    public virtual PushTiming PushTiming => PushTiming.OnPause;
    public abstract IEnumerable<PushInfo> GetPushInfos();

    /// Set since the last time that all were taken back.
    internal List<PushInfo> RegisteredPushes { get; } = [];
}

public interface IPushInitializer
{
    string? PushTitle { get; }

    /// Nothing comes from this hour on, nor before the other.
    int DoNotDisturbStartHour => 22;
    int DoNotDisturbEndHour => 9;
    IRecorder? RecordHandler { get; }
    DateTime Now => World.Current.Clock.Now.DateTime;
}

/// Hears what becomes of the notes.
public interface IPushEvent
{
    void OnRegister(PushInfo pushInfo);
    void OnUnregister(PushInfo pushInfo);
    void OnEnabled(bool enabled);
}

/// The player's switch, and what has come already.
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

/// Sets the notes of all sources, and takes them back.
public sealed class PushManager(IPushInitializer initializer, params IPushEvent[] events) : IApplicationEventListener
{
    readonly RecordHandler record = new(initializer.RecordHandler ?? new PrefsRecorder());

    internal List<PushBase> PushesRegisterOnLoad { get; } = [];
    internal List<PushBase> PushesRegisterOnPause { get; } = [];
    IEnumerable<PushBase> AllPushes => PushesRegisterOnLoad.Union(PushesRegisterOnPause);

    public bool GetEnabled() => record.GetEnabled();

    /// Switched on, it waits for the next registration.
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

    /// Twenty notes are one write to the disk.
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

/// The way to the manager. Sources that come before it wait here.
public static class PushHelper
{
    static State state => World.Current.Get<State>();

    public static bool IsInitialized() => state.Manager != null;

    public static void Initialize(PushManager manager)
    {
        state.Manager = manager;
        ApplicationEventHelper.AddListener(manager);
        foreach (var push in state.Waiting) HandOver(push, manager);
        state.Waiting.Clear();
    }

    static void HandOver(PushBase push, PushManager manager)
    {
        var pushes = push.PushTiming == PushTiming.OnLoad ? manager.PushesRegisterOnLoad : manager.PushesRegisterOnPause;
        pushes.Add(push);
    }

    [ReceiveInterfaceMethod(ReceiveInterfaceLoadType.AfterSceneLoad)]
    public static void AddPush(PushBase push)
    {
        if (state.Manager is { } manager) HandOver(push, manager);
        else state.Waiting.Add(push);
    }

    public static bool GetEnabled() => state.Manager?.GetEnabled() == true;
    public static void SetEnabled(bool enabled) => state.Manager?.SetEnabled(enabled);

    /// The list is made anew from what is true now.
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
