using System.Globalization;
using Glintmoor.Engine;
using Glintmoor.Game.Toolkit.Utility;

namespace Glintmoor.Game.Attic.Utility;

public static class StringExtension
{
    /// <summary>A hash that is the same on every machine and at every start, unlike the framework's.</summary>
    public static ulong Hash(this string text) => text.Aggregate(5381UL, static (hash, letter) => unchecked(hash * 33 + letter));

    /// <summary>Returns the text as it is, since the log has no colours.</summary>
    public static string Color(this string text, DebugColor color) => text;

    /// <summary>Puts the prefix and postfix of <see cref="GlobalLogWrapper"/> around a line.</summary>
    public static string WrapLog(this string text, bool clearFixes = false)
    {
        var wrapped = GlobalLogWrapper.Prefix + text + GlobalLogWrapper.Postfix;
        if (clearFixes) GlobalLogWrapper.Reset();
        return wrapped;
    }

    /// <summary>"1,4-6,9-" names 1, 4, 5, 6 and everything from 9. Open ends reach to the given limits.</summary>
    public static IEnumerable<int> QueryToIndices(this string query, int min, int max)
    {
        foreach (var piece in query.Split(',', StringSplitOptions.RemoveEmptyEntries))
        {
            if (int.TryParse(piece, CultureInfo.CurrentCulture, out var number))
            {
                yield return number;
                continue;
            }
            if (ReadRange(piece, min, max) is not var (start, end))
            {
                Log.Error($"{piece} cannot be converted.");
                continue;
            }
            for (var i = start; i <= end; i++) yield return i;
        }
    }

    static (int Start, int End)? ReadRange(string piece, int min, int max)
    {
        if (piece.Split('-') is not [var from, var to])
        {
            Log.Error($"The part is not joined by a hyphen: {piece}");
            return null;
        }
        if (!Read(from, "before", ref min) || !Read(to, "after", ref max)) return null;
        if (max >= min) return (min, max);
        Log.Error($"The start is greater than the end. {piece}");
        return null;

        bool Read(string text, string side, ref int value)
        {
            if (text.Length == 0 || int.TryParse(text, CultureInfo.CurrentCulture, out value)) return true;
            Log.Error($"The text {side} the hyphen is not a number: {piece} -> {text}");
            return false;
        }
    }
}

/// <summary>What stands before and after the texts of <see cref="StringExtension.WrapLog"/>.</summary>
public static class GlobalLogWrapper
{
    static State state => World.Current.Get<State>();

    public static string? Prefix { get => state.Prefix; set => state.Prefix = value; }
    public static string? Postfix { get => state.Postfix; set => state.Postfix = value; }
    public static void Reset() => Prefix = Postfix = null;

    sealed class State { public string? Prefix, Postfix; }
}
