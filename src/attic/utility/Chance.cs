/*
 * Draws normally distributed numbers, copies a `Random` with its inner state, and maps a device to
 * a group number. The three classes don't depend on each other.
 */
using System.Buffers.Binary;
using System.Reflection;
using System.Security.Cryptography;
using System.Text;
using Glintmoor.Engine;

namespace Glintmoor.Game.Attic.Utility;

/// <summary>Random numbers with a normal distribution.</summary>
public static class GaussianRandom
{
    const int RandomTryCount = 500;

    public static double NextNormal()
    {
        double u1 = World.Current.Effects.Value, u2 = World.Current.Effects.Value;
        // The Box-Muller transform. `1 - u1` keeps a draw of 0 away from `Log(0)`. For example, .5
        // and .25 give 1.177 * -1 = -1.177, which `Next(10, 2)` turns into about 7.65.
        return Math.Sqrt(-2 * Math.Log(1 - u1)) * Math.Sin(2 * Math.PI * (1 - u2));
    }

    public static double Next(double mean, double stdDeviation) => NextNormal() * stdDeviation + mean;

    /// <summary>A number between `min` and `max`. Returns `mean` if `RandomTryCount` tries give none.</summary>
    public static double NextClamped(double mean, double stdDeviation, double min, double max)
    {
        // Draws again instead of cutting off, so results don't pile up at the limits. Both limits
        // are exclusive, and the fallback `mean` may itself lie outside them.
        for (var i = 0; i < RandomTryCount; i++)
            if (Next(mean, stdDeviation) is var value && value > min && value < max) return value;
        return mean;
    }
}

public static class RandomExtension
{
    const BindingFlags All = BindingFlags.Instance | BindingFlags.Public | BindingFlags.NonPublic | BindingFlags.DeclaredOnly;
    static readonly MethodInfo clone = typeof(object).GetMethod(nameof(MemberwiseClone), BindingFlags.Instance | BindingFlags.NonPublic)!;

    /// <summary>A second generator that goes on with the same numbers.</summary>
    public static Random DeepClone(this Random generator) => (Random)Copy(generator, new(ReferenceEqualityComparer.Instance));

    /// <summary>
    /// Copies an object and what its fields refer to. `known` is filled before the fields are
    /// followed, so cycles end and shared objects stay shared. Arrays keep their elements as they
    /// are.
    /// </summary>
    static object Copy(object from, Dictionary<object, object> known)
    {
        if (known.TryGetValue(from, out var before)) return before;
        var copy = known[from] = clone.Invoke(from, null)!;
        if (from is Array) return copy;
        // Goes up the base types one by one, because `GetFields` on a derived type leaves out
        // private fields declared in its bases.
        for (var type = from.GetType(); type != null; type = type.BaseType)
            foreach (var field in type.GetFields(All))
                if (!field.FieldType.IsPrimitive && field.GetValue(from) is { } inner) field.SetValue(copy, Copy(inner, known));
        return copy;
    }
}

/// <summary>Puts each device into one of several groups, always the same.</summary>
public static class UserUniqueIndex
{
    /// <summary>
    /// Widens to long before `Abs`, which would overflow on the least int. A hash value of -7 with
    /// `max` 3 gives 7 % 3 = 1; a `max` of 0 throws. Another `max` can move a device to another
    /// group.
    /// </summary>
    public static int GetUniqueIndex(int max) =>
        (int)(Math.Abs((long)BinaryPrimitives.ReadInt32LittleEndian(MD5.HashData(Encoding.ASCII.GetBytes(Profile.VID)))) % max);
}
