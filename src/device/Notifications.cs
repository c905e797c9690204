using Glintmoor.Engine;
using Tmds.DBus.Protocol;

namespace Glintmoor.Device;

/// <summary>Shows notifications of the system, outside of the game's window.</summary>
public interface INotificationCentre
{
    /// <summary>False at first, until the system has answered.</summary>
    bool IsAvailable { get; }

    /// <summary>The click may come on any thread.</summary>
    void Show(string title, string message, Action clicked);
}

/// <summary>For systems whose notifications the game can't use, and for worlds that run without a machine.</summary>
sealed class NoNotifications : INotificationCentre
{
    public bool IsAvailable => false;
    public void Show(string title, string message, Action clicked) { }
}

/// <summary>The notifications of a Linux desktop. D-Bus is only called on other threads, as it may be slow.</summary>
sealed class LinuxNotifications : INotificationCentre, IDisposable
{
    const string Service = "org.freedesktop.Notifications", Path = "/org/freedesktop/Notifications";
    readonly Dictionary<uint, Action> shown = [];
    readonly DBusConnection? bus;

    public LinuxNotifications()
    {
        if (DBusAddress.Session is not { Length: > 0 } address) return;
        bus = new DBusConnection(address);
        _ = Task.Run(Connect);
    }

    public bool IsAvailable { get; private set; }

    async Task Connect()
    {
        try
        {
            await bus!.ConnectAsync();
            var known = (await bus.ListServicesAsync()).Concat(await bus.ListActivatableServicesAsync());
            if (!known.Contains(Service)) return;
            await bus.AddMatchAsync(
                new MatchRule { Type = MessageType.Signal, Interface = Service, Path = Path, Member = "ActionInvoked" },
                static (message, _) => message.GetBodyReader().ReadUInt32(),
                note => { if (note.HasValue) Click(note.Value); },
                false, ObserverFlags.None, null);
            IsAvailable = true;
        }
        catch (Exception e) when (e is DBusExceptionBase or IOException or System.Net.Sockets.SocketException)
        {
            Log.Warning($"No notifications: {e.Message}");
        }
    }

    void Click(uint id)
    {
        Action? clicked;
        lock (shown) shown.Remove(id, out clicked);
        clicked?.Invoke();
    }

    public void Show(string title, string message, Action clicked) => _ = Task.Run(async () =>
    {
        try
        {
            var id = await bus!.CallMethodAsync(Note(title, message), static (reply, _) => reply.GetBodyReader().ReadUInt32(), null);
            lock (shown) shown[id] = clicked;
        }
        catch (Exception e) when (e is DBusExceptionBase or IOException) { Log.Warning($"A notification couldn't be shown: {e.Message}"); }
    });

    MessageBuffer Note(string title, string message)
    {
        using var writer = bus!.GetMessageWriter();
        writer.WriteMethodCallHeader(Service, Path, Service, "Notify", "susssasa{sv}i");
        writer.WriteString("Glintmoor");
        writer.WriteUInt32(0);
        writer.WriteString("glintmoor");
        writer.WriteString(title);
        writer.WriteString(message);
        writer.WriteArray(new[] { "default", "Play" });
        writer.WriteDictionary(Array.Empty<KeyValuePair<string, VariantValue>>());
        writer.WriteInt32(-1);
        return writer.CreateMessage();
    }

    public void Dispose() => bus?.Dispose();
}

/// <summary>
/// Shows notifications at their time, but only while the game runs and the player looks at another window. Those that fall due
/// otherwise, or while the machine sleeps, are dropped. The time is the machine's, since a minimised game doesn't tick.
/// </summary>
public sealed class AlarmClock : IDisposable
{
    static readonly TimeSpan period = TimeSpan.FromSeconds(10), asleep = TimeSpan.FromSeconds(45);

    sealed record Alarm(string Title, string Message, DateTime Date);

    readonly Dictionary<int, Alarm> set = [];
    readonly ApplicationEvents events = ApplicationEvents.Current;
    readonly bool hasMachine = World.Current.HasMachine;
    readonly Timer? timer;
    Lazy<INotificationCentre> centre;
    volatile bool isAway;
    DateTime lastLook = DateTime.MaxValue;

    public static AlarmClock Current => World.Current.Get<AlarmClock>();

    public AlarmClock()
    {
        events.Paused += paused => isAway = paused;
        events.Focused += focused => isAway = !focused;
        var isLinux = hasMachine && OperatingSystem.IsLinux();
        centre = new(() => isLinux ? new LinuxNotifications() : new NoNotifications());
        if (hasMachine) timer = new Timer(_ => Look(DateTime.Now), null, TimeSpan.Zero, period);
    }

    /// <summary>The system's notifications. Tests set their own.</summary>
    public INotificationCentre Centre
    {
        get => centre.Value;
        set => centre = new(value);
    }

    /// <summary>`date` is in the player's local time.</summary>
    public bool Set(int id, string title, string message, DateTime date)
    {
        lock (set) set[id] = new(title, message, date);
        return true;
    }

    public bool Cancel(int id)
    {
        lock (set) return set.Remove(id);
    }

    /// <summary>Shows or drops the notifications that are due.</summary>
    public void Look(DateTime now)
    {
        // Asked each time, as the first answer takes a while and should be there before a notification is due.
        var canShow = Centre.IsAvailable;
        var slept = now - lastLook > asleep;
        lastLook = now;
        lock (set)
            foreach (var (id, alarm) in set.Where(s => s.Value.Date <= now).ToArray())
            {
                set.Remove(id);
                if (isAway && !slept && canShow) Centre.Show(alarm.Title, alarm.Message, () => events.BringToFront?.Invoke());
            }
    }

    public void Dispose()
    {
        timer?.Dispose();
        if (centre.IsValueCreated) (centre.Value as IDisposable)?.Dispose();
    }
}
