namespace Glintmoor.Game.Toolkit.Utility;

public static class CollectionExtension
{
    /// <summary>A random generator without a fixed seed.</summary>
    public static Random RandomCache => Engine.World.Current.Get<State>().Random;

    public static bool IsEmpty<T>(this IEnumerable<T> source) => !source.Any();

    /// <summary>The result has another order each time it's enumerated.</summary>
    public static IEnumerable<T> Shuffle<T>(this IEnumerable<T> source, Random? generator) =>
        source.OrderBy(_ => (generator ?? RandomCache).Next());

    sealed class State { public readonly Random Random = new(); }
}

/// <summary>Short methods for sequences that the framework lacks.</summary>
public static class EnumerableExtension
{
    public static bool ContainsRange<T>(this IEnumerable<T> target, IEnumerable<T> other) => other.All(target.Contains);
    public static bool IsSubsetOf<T>(this IEnumerable<T> target, IEnumerable<T> other) => other.ContainsRange(target);

    public static void ForEach<T>(this IEnumerable<T> source, Action<T> action)
    {
        foreach (var item in source) action(item);
    }

    public static string Join<T>(this IEnumerable<T> source, string separator) => string.Join(separator, source);

    public static T PickRandom<T>(this IEnumerable<T>? source)
    {
        var all = source?.ToArray() ?? [];
        return all.Length > 0
            ? Engine.World.Current.Effects.Pick(all)
            : throw new InvalidOperationException("The list is null or has no elements.");
    }

    // ---- Again and again; the source needs at least one item ----

    public static IEnumerable<T> RepeatInfinitely<T>(this IEnumerable<T> target) => target.RepeatWhile(static () => true);
    public static IEnumerable<T> RepeatUntil<T>(this IEnumerable<T> target, Func<bool> continueValidator) =>
        target.RepeatWhile(() => !continueValidator());

    /// <summary>Repeats the items. Calls `continueValidator` before each of them, and ends when it returns false.</summary>
    public static IEnumerable<T> RepeatWhile<T>(this IEnumerable<T> target, Func<bool> continueValidator)
    {
        while (true)
            foreach (var item in target)
            {
                if (!continueValidator()) yield break;
                yield return item;
            }
    }

    public static T? PickRandomOrDefault<T>(this IEnumerable<T>? source) => source?.Any() == true ? source.PickRandom() : default;
}

public static class ComparableExtension
{
    public static T Clamp<T>(this T val, T min, T max) where T : IComparable<T> => val.CompareTo(min) < 0 ? min : val.ClampMax(max);
    public static T ClampMin<T>(this T val, T min) where T : IComparable<T> => val.CompareTo(min) < 0 ? min : val;
    public static T ClampMax<T>(this T val, T max) where T : IComparable<T> => val.CompareTo(max) > 0 ? max : val;

    /// <summary>The greatest or least of all values. Among equal ones it returns the first argument, and `val` last.</summary>
    public static T Max<T>(this T val, T other, params T[] others) where T : IComparable<T> => ((T[])[other, .. others, val]).Max()!;
    public static T Min<T>(this T val, T other, params T[] others) where T : IComparable<T> => ((T[])[other, .. others, val]).Min()!;

    /// <summary>Both ends count as inside.</summary>
    public static bool IsIn<T>(this T val, T min, T max) where T : IComparable<T> => val.CompareTo(min) >= 0 && val.CompareTo(max) <= 0;
}

/// <summary>Finds the item before or after another one in a list.</summary>
public static class ListExtension
{
    public static T NextOrFirst<T>(this IReadOnlyList<T> list, T item) => list[(IndexOf(list, item) + 1) % list.Count];
    public static T PrevOrLast<T>(this IReadOnlyList<T> list, T item) => list[(IndexOf(list, item) + list.Count - 1) % list.Count];
    public static T NextOf<T>(this IReadOnlyList<T> list, T item) =>
        IndexOf(list, item) is var i && i + 1 < list.Count ? list[i + 1] : throw new ArgumentException("It is the last item.");
    public static T PrevOf<T>(this IReadOnlyList<T> list, T item) =>
        IndexOf(list, item) is > 0 and var i ? list[i - 1] : throw new ArgumentException("It is the first item.");
    public static T? NextOrDefault<T>(this IReadOnlyList<T> list, T item) =>
        IndexOf(list, item) is var i && i + 1 < list.Count ? list[i + 1] : default;
    public static T? PrevOrDefault<T>(this IReadOnlyList<T> list, T item) => IndexOf(list, item) is > 0 and var i ? list[i - 1] : default;

    static int IndexOf<T>(IReadOnlyList<T> list, T item)
    {
        for (var i = 0; i < list.Count; i++)
            if (EqualityComparer<T>.Default.Equals(list[i], item)) return i;
        throw new ArgumentException("The item is not in the list.");
    }
}

public static class EnumExtension
{
    /// <summary>The next value of the enumeration. After the last one, or an unnamed one, comes the first.</summary>
    public static T NextOrFirst<T>(this T value) where T : struct, Enum
    {
        var all = Enum.GetValues<T>();
        return all[(Array.IndexOf(all, value) + 1) % all.Length];
    }

    public static T PrevOrLast<T>(this T value) where T : struct, Enum => Enum.GetValues<T>().PrevOrLast(value);
}

public static class ListEx
{
    public static void Shuffle<T>(IList<T> list) => Shuffle(new Random(), list);

    /// <summary>The same seed and list give one order on every machine.</summary>
    public static void Shuffle<T>(IList<T> list, int seed) => Shuffle(new Random(seed), list);

    public static void Shuffle<T>(Random generator, IList<T> list)
    {
        for (var n = list.Count; n > 1;)
        {
            var k = generator.Next(n--);
            (list[k], list[n]) = (list[n], list[k]);
        }
    }
}
