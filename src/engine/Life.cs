using System.Diagnostics.CodeAnalysis;

namespace Glintmoor.Engine;

/// What can end before the last reference to it is gone.
public interface ILife
{
    bool IsDestroyed { get; }
}

public static class LifeExtensions
{
    /// The one test for "is there still something": false for null and for whatever was destroyed,
    /// also when it's held as an interface.
    public static bool Exists([NotNullWhen(true)] this object? thing) => thing is not null and not ILife { IsDestroyed: true };

    /// The thing itself, or null once it's destroyed, for use with ?. and ??.
    public static T? OrNone<T>(this T? thing) where T : class => thing.Exists() ? thing : null;
}
