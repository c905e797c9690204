/*
 * Registers listeners by event interface and hands them back to a publisher, which calls them
 * itself. The plural methods find a listener's interfaces by reflection, the specific ones use
 * only the type argument, and both work on the same sets.
 */
namespace Glintmoor.Game.Platform;

/// <summary>Marks an interface whose methods are called when something happens.</summary>
public interface ISubjectEvent;

public interface ISubjectManager
{
    IEnumerable<T> GetSubject<T>() where T : class, ISubjectEvent;
    void SubscribeSubjectSpecific<T>(T eventHandler) where T : class, ISubjectEvent;
    void SubscribeSubjects(ISubjectEvent eventHandler);
    void UnsubscribeSubjectSpecific<T>(T eventHandler) where T : class, ISubjectEvent;
    void UnsubscribeSubjects(ISubjectEvent eventHandler);
}

/// <summary>Keeps a publisher's listeners, grouped by the `ISubjectEvent` interfaces that they implement.</summary>
public sealed class SubjectManager : ISubjectManager
{
    readonly Dictionary<Type, HashSet<ISubjectEvent>> subjects = [];

    /// <summary>
    /// This is a live view of the set, not a copy: adding a listener to it during the loop makes
    /// the enumeration throw.
    /// </summary>
    public IEnumerable<T> GetSubject<T>() where T : class, ISubjectEvent =>
        subjects.TryGetValue(typeof(T), out var handlers) ? handlers.Cast<T>() : [];

    /// <summary>
    /// The key is the static type `T`. If it's inferred from a variable of a class type, the
    /// listener is filed under the class, so name the interface explicitly.
    /// </summary>
    public void SubscribeSubjectSpecific<T>(T eventHandler) where T : class, ISubjectEvent => Subscribe(typeof(T), eventHandler);

    public void SubscribeSubjects(ISubjectEvent eventHandler)
    {
        foreach (var subject in SubjectsOf(eventHandler)) Subscribe(subject, eventHandler);
    }

    public void UnsubscribeSubjectSpecific<T>(T eventHandler) where T : class, ISubjectEvent =>
        subjects.GetValueOrDefault(typeof(T))?.Remove(eventHandler);

    public void UnsubscribeSubjects(ISubjectEvent eventHandler)
    {
        foreach (var subject in SubjectsOf(eventHandler)) subjects.GetValueOrDefault(subject)?.Remove(eventHandler);
    }

    void Subscribe(Type subject, ISubjectEvent handler)
    {
        if (subject == typeof(ISubjectEvent)) return;
        // Listeners are told apart by reference: subscribing one twice keeps it once, while two
        // equal objects both stay.
        if (!subjects.TryGetValue(subject, out var handlers)) subjects[subject] = handlers = new(ReferenceEqualityComparer.Instance);
        handlers.Add(handler);
    }

    /// <summary>
    /// Inherited interfaces count too: a listener of an event interface that extends another is
    /// filed under both.
    /// </summary>
    static IEnumerable<Type> SubjectsOf(ISubjectEvent handler) =>
        handler.GetType().GetInterfaces().Where(i => i != typeof(ISubjectEvent) && i.IsAssignableTo(typeof(ISubjectEvent)));
}
