/*
 * Wraps an int and a name in an object that compares, sorts and hashes by the int alone, so that a
 * member can be tested directly against a plain number. Derived classes create the named members
 * through the protected constructor, and a cast from int makes a nameless one. Neither the name
 * nor the runtime class plays a part in equality.
 */
namespace Glintmoor.Game.Platform;

/// <summary>An enumeration whose members are objects, so that the game can add members to one of a library. Members with the same `val` are equal.</summary>
public class EnumAlt<T> : IComparable, IEquatable<int>, IEquatable<EnumAlt<T>>
{
    protected EnumAlt(int val, string name)
    {
        this.val = val;
        this.name = name;
    }

    public int val { get; }
    public string name { get; }

    public override bool Equals(object? obj) => obj switch
    {
        EnumAlt<T> other => val == other.val,
        int number => val == number,
        _ => throw new ArgumentException(null, nameof(obj)),
    };

    /// <summary>
    /// The same hash as that of the plain int, which Equals accepts as an equal.
    /// </summary>
    public override int GetHashCode() => val;
    public override string ToString() => name;
    public bool Equals(EnumAlt<T>? other) => val == other!.val;
    public bool Equals(int other) => val == other;

    public int CompareTo(object? obj) => obj switch
    {
        EnumAlt<T> other => val.CompareTo(other.val),
        int number => val.CompareTo(number),
        _ => throw new ArgumentException(null, nameof(obj)),
    };

    public static bool operator ==(EnumAlt<T> a, EnumAlt<T> b) => a.val == b.val;
    public static bool operator !=(EnumAlt<T> a, EnumAlt<T> b) => a.val != b.val;
    public static bool operator ==(EnumAlt<T> a, int b) => a.val == b;
    public static bool operator !=(EnumAlt<T> a, int b) => a.val != b;
    public static explicit operator int(EnumAlt<T> member) => member.val;
    /// <summary>
    /// Creates a new object rather than looking up a member: it equals the one with this number,
    /// but its ToString gives an empty text.
    /// </summary>
    public static explicit operator EnumAlt<T>(int val) => new(val, "");
}
