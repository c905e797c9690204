using System.Runtime.InteropServices;

namespace Glintmoor.Engine.Ui;

/// Texts that are read from right to left, alone or among others.
static class Writing
{
    /// Neighbouring letters of one face and direction, as they were put on their line.
    public readonly record struct Stretch(int First, int Count, float X, float Width, bool IsLeftwards);

    static bool IsLeftwards(char c) => c is >= '\u0590' and <= '\u08ff' or >= '\ufb1d' and <= '\ufdff' or >= '\ufe70' and <= '\ufefc';

    /// Whether the direction changes at this character. Spaces and signs go with the letters before them.
    public static bool Turns(string word, int start, int at)
    {
        if (!char.IsLetter(word[at])) return false;
        for (var i = at - 1; i >= start; i--)
            if (char.IsLetter(word[i])) return IsLeftwards(word[i]) != IsLeftwards(word[at]);
        return false;
    }

    /// Puts the stretches of a finished line in the order in which they're seen.
    public static void Arrange(List<Letter> letters, List<Stretch> line)
    {
        if (line.Exists(static s => s.IsLeftwards) && line.Count > 1)
        {
            var order = line.ToArray();
            var isLeftwards = line[0].IsLeftwards;
            // Each group against the line's direction is turned around; a line that runs to the left as a whole, too.
            if (isLeftwards) Array.Reverse(order);
            for (int from = 0, to; from < order.Length; from = to)
            {
                for (to = from + 1; to < order.Length && order[to].IsLeftwards == order[from].IsLeftwards;) to++;
                if (order[from].IsLeftwards != isLeftwards) Array.Reverse(order, from, to - from);
            }
            var x = line.Min(static s => s.X);
            var all = CollectionsMarshal.AsSpan(letters);
            foreach (var stretch in order)
            {
                foreach (ref var letter in all.Slice(stretch.First, stretch.Count)) letter.Place.X += x - stretch.X;
                x += stretch.Width;
            }
        }
        line.Clear();
    }
}
