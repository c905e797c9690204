using Glintmoor.Device;
using Glintmoor.Engine;

namespace Glintmoor.Game.Consent.Notifications;

/// The list of what the player is reminded of. It's made anew at each start, and when he comes back on another day:
/// whoever plays daily never hears that he is missed.
public static class Reminders
{
    /// Where the system shows none, nothing speaks of them.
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

    /// What an earlier run had set is gone with it.
    public static void Begin()
    {
        PushHelper.Initialize(new PushManager(new WexlPushInitializer()));
        _ = Preferences.Together(Alarm.AllUnregister);
        var events = ApplicationEvents.Current;
        events.Focused += static isHere => { if (isHere) RenewOnAnotherDay(); };
        events.Paused += static isAway => { if (!isAway) RenewOnAnotherDay(); };
    }

    /// Once everybody is ready who has something to say.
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
