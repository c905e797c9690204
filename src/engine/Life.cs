using System.Diagnostics.CodeAnalysis;

namespace Glintmoor.Engine;

/// <summary>What can end before the last reference to it is gone.</summary>
public interface ILife
{
    bool IsDestroyed { get; }
}

public static class LifeExtensions
{
    /// <summary>The one test for "is there still something": false for null and for whatever was destroyed, also when it's held as an interface.</summary>
    public static bool Exists([NotNullWhen(true)] this object? thing) => thing is not null and not ILife { IsDestroyed: true };

    /// <summary>The thing itself, or null once it's destroyed, for use with ?. and ??.</summary>
    public static T? OrNone<T>(this T? thing) where T : class => thing.Exists() ? thing : null;
}
