using System.Runtime.InteropServices;

namespace Glintmoor.Engine.Ui;

/// <summary>The direction in which letters are read. `Either` is for spaces, which follow their neighbours.</summary>
enum Way { Either, Right, Left }

/// <summary>Texts that are read from right to left, alone or among others.</summary>
static class Writing
{
    /// <summary>Neighbouring letters of one face and direction, as they were put on their line.</summary>
    public readonly record struct Stretch(int First, int Count, float X, float Width, Way Way);

    static bool IsLeftwards(char c) => c is >= '\u0590' and <= '\u08ff' or >= '\ufb1d' and <= '\ufdff' or >= '\ufe70' and <= '\ufefc';

    /// <summary>The first letter decides for the whole text. Numbers are read rightwards, even with Arabic digits and commas.</summary>
    public static bool? IsLeftwards(string text) =>
        text.Any(static c => char.IsLetter(c) && IsLeftwards(c)) ? IsLeftwards(text.First(char.IsLetter)) : null;

    /// <summary>Whether another stretch begins with this character. Signs and digits go with the letters before them.</summary>
    public static bool Turns(string word, int start, int at)
    {
        if (word[at] == ' ' != (word[at - 1] == ' ')) return true;
        if (!char.IsLetter(word[at])) return false;
        for (var i = at - 1; i >= start; i--)
            if (char.IsLetter(word[i])) return IsLeftwards(word[i]) != IsLeftwards(word[at]);
        return false;
    }

    /// <summary>Puts the stretches of a finished line in the order in which they're seen.</summary>
    public static void Arrange(List<Letter> letters, List<Stretch> line, bool? isLeftwards)
    {
        if (isLeftwards is { } leads && line.Count > 1)
        {
            var main = leads ? Way.Left : Way.Right;
            var ways = line.Select(static s => s.Way).ToArray();
            for (var i = 0; i < ways.Length; i++)
                if (ways[i] == Way.Either) ways[i] = i > 0 && i + 1 < ways.Length && ways[i - 1] == line[i + 1].Way ? ways[i - 1] : main;
            // A line that's read from right to left is reversed as a whole. Then each part that's read against its line is reversed.
            var order = Enumerable.Range(0, ways.Length).ToArray();
            if (leads) Array.Reverse(order);
            for (int from = 0, to; from < order.Length; from = to)
            {
                for (to = from + 1; to < order.Length && ways[order[to]] == ways[order[from]];) to++;
                if (ways[order[from]] != main) Array.Reverse(order, from, to - from);
            }
            var x = line.Min(static s => s.X);
            var all = CollectionsMarshal.AsSpan(letters);
            foreach (var number in order)
            {
                var stretch = line[number];
                foreach (ref var letter in all.Slice(stretch.First, stretch.Count)) letter.Place.X += x - stretch.X;
                x += stretch.Width;
            }
        }
        line.Clear();
    }
}
