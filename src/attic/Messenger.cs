/*
 * Lets senders and listeners meet by event name alone, through a table that holds one combined
 * delegate for each name. The Messenger classes only fix the signature and pass on to
 * MessengerInternal, which joins, removes and looks up the listeners. They share a single table in
 * the current world, so a name used with one signature can't take another until its last listener
 * is removed. Mismatched signatures throw: ListenerException when adding or removing,
 * BroadcastException when broadcasting.
 */
using Glintmoor.Engine;

namespace Glintmoor.Game.Attic;

public enum MessengerMode { DONT_REQUIRE_LISTENER, REQUIRE_LISTENER }

public delegate void Callback();
public delegate void Callback<T>(T arg1);
public delegate void Callback<T, U>(T arg1, U arg2);
public delegate void Callback<T, U, V>(T arg1, U arg2, V arg3);

/// <summary>The events of all `Messenger` classes by name. All listeners of one event must have the same signature.</summary>
public static class MessengerInternal
{
    public const MessengerMode DEFAULT_MODE = MessengerMode.REQUIRE_LISTENER;
    static Dictionary<string, Delegate?> eventTable => World.Current.Get<State>().Table;

    public sealed class ListenerException(string message) : Exception(message);
    public sealed class BroadcastException(string message) : Exception(message);

    internal static void Add(string eventType, Delegate handler)
    {
        var current = eventTable.GetValueOrDefault(eventType);
        // Delegate.Combine would itself throw on mixed types; comparing first gives an error that
        // names the event and both types.
        if (current != null)
            Compare(current, handler, $"Attempting to add listener with inconsistent signature for event type {eventType}.", "added");
        eventTable[eventType] = Delegate.Combine(current, handler);
    }

    internal static void Remove(string eventType, Delegate handler)
    {
        if (!eventTable.TryGetValue(eventType, out var current))
            throw new ListenerException(
                $"Attempting to remove listener for type {eventType} but Messenger doesn't know about this event type.");
        if (current == null)
            throw new ListenerException($"Attempting to remove listener with for event type {eventType} but current listener is null.");
        Compare(current, handler, $"Attempting to remove listener with inconsistent signature for event type {eventType}.", "removed");
        // Takes out the last matching entry: removing A from A, B, A leaves A, B, and a handler
        // that isn't listed changes nothing. When none is left the name goes too, so the next Add
        // may bring another signature and a broadcast finds no listener.
        if (Delegate.Remove(current, handler) is { } left) eventTable[eventType] = left;
        else eventTable.Remove(eventType);
    }

    static void Compare(Delegate current, Delegate handler, string trouble, string what)
    {
        if (current.GetType() != handler.GetType())
            throw new ListenerException(
                $"{trouble} Current listeners have type {current.GetType().Name} "
                + $"and listener being {what} has type {handler.GetType().Name}");
    }

    /// <summary>The listeners to call. Without any, returns null or throws, depending on `mode`.</summary>
    internal static T? Listeners<T>(string eventType, MessengerMode mode) where T : Delegate
    {
        // The mode only matters when the name is missing. If the listeners take an int, a
        // Broadcast without arguments asks for a plain Callback, the cast gives null, and this
        // throws even under DONT_REQUIRE_LISTENER.
        if (eventTable.TryGetValue(eventType, out var current)) return current as T ?? throw CreateBroadcastSignatureException(eventType);
        return mode == MessengerMode.DONT_REQUIRE_LISTENER
            ? null
            : throw new BroadcastException($"Broadcasting message {eventType} but no listener found.");
    }

    public static BroadcastException CreateBroadcastSignatureException(string eventType) =>
        new($"Broadcasting message {eventType} but listeners have a different signature than the broadcaster.");

    sealed class State { public readonly Dictionary<string, Delegate?> Table = []; }
}

/// <summary>Broadcasts events by name to their listeners. The classes below do the same with one to three arguments.</summary>
public static class Messenger
{
    public static void AddListener(string eventType, Callback handler) => MessengerInternal.Add(eventType, handler);
    public static void RemoveListener(string eventType, Callback handler) => MessengerInternal.Remove(eventType, handler);
    /// <summary>
    /// The delegate fetched here can't change, so a listener that adds or removes others affects
    /// only later broadcasts. One that throws stops those after it, and the exception reaches the
    /// caller.
    /// </summary>
    public static void Broadcast(string eventType, MessengerMode mode = MessengerInternal.DEFAULT_MODE) =>
        MessengerInternal.Listeners<Callback>(eventType, mode)?.Invoke();
}

public static class Messenger<T>
{
    public static void AddListener(string eventType, Callback<T> handler) => MessengerInternal.Add(eventType, handler);
    public static void RemoveListener(string eventType, Callback<T> handler) => MessengerInternal.Remove(eventType, handler);
    /// <summary>
    /// The type argument counts, not the type of the value: a string sent as an object doesn't
    /// reach listeners for string, but throws.
    /// </summary>
    public static void Broadcast(string eventType, T arg1, MessengerMode mode = MessengerInternal.DEFAULT_MODE) =>
        MessengerInternal.Listeners<Callback<T>>(eventType, mode)?.Invoke(arg1);
}

public static class Messenger<T, U>
{
    public static void AddListener(string eventType, Callback<T, U> handler) => MessengerInternal.Add(eventType, handler);
    public static void RemoveListener(string eventType, Callback<T, U> handler) => MessengerInternal.Remove(eventType, handler);
    public static void Broadcast(string eventType, T arg1, U arg2, MessengerMode mode = MessengerInternal.DEFAULT_MODE) =>
        MessengerInternal.Listeners<Callback<T, U>>(eventType, mode)?.Invoke(arg1, arg2);
}

public static class Messenger<T, U, V>
{
    public static void AddListener(string eventType, Callback<T, U, V> handler) => MessengerInternal.Add(eventType, handler);
    public static void RemoveListener(string eventType, Callback<T, U, V> handler) => MessengerInternal.Remove(eventType, handler);
    /// <summary>
    /// The order of the type arguments counts too: listeners for int, string, bool don't match a
    /// broadcast for string, int, bool.
    /// </summary>
    public static void Broadcast(string eventType, T arg1, U arg2, V arg3, MessengerMode mode = MessengerInternal.DEFAULT_MODE) =>
        MessengerInternal.Listeners<Callback<T, U, V>>(eventType, mode)?.Invoke(arg1, arg2, arg3);
}
