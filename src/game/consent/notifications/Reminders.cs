using Glintmoor.Device;
using Glintmoor.Engine;

namespace Glintmoor.Game.Consent.Notifications;

/// <summary>
/// The notifications that remind the player of the game. They're registered anew at each start, and when the player comes back
/// on another day. So those who play daily never read that they're missed.
/// </summary>
public static class Reminders
{
    /// <summary>Whether the system can show notifications. If not, the settings don't mention them.</summary>
    public static bool IsAvailable => AlarmClock.Current.Centre.IsAvailable;

    public static bool IsOn
    {
        get => PushHelper.GetEnabled();
        set
        {
            PushHelper.SetEnabled(value);
            if (value) PushHelper.RegisterOnLoadPush();
            OutsideServices.Current.Analytics.SetUserProperty("push_off", value ? "0" : "1");
        }
    }

    /// <summary>Called at the start. Cancels all notifications that an earlier run has registered.</summary>
    public static void Begin()
    {
        PushHelper.Initialize(new PushManager(new WexlPushInitializer()));
        _ = Preferences.Together(Alarm.AllUnregister);
        var events = ApplicationEvents.Current;
        events.Focused += static isHere => { if (isHere) RenewOnAnotherDay(); };
        events.Paused += static isAway => { if (!isAway) RenewOnAnotherDay(); };
    }

    /// <summary>Registers the notifications anew. Must not be called before all sources are ready.</summary>
    public static void Renew()
    {
        World.Current.Get<State>().Day = Midnight.Today;
        PushHelper.RegisterOnLoadPush();
    }

    static void RenewOnAnotherDay()
    {
        if (World.Current.Get<State>().Day is { } day && day != Midnight.Today) Renew();
    }

    sealed class State { public DateTime? Day; }
}
