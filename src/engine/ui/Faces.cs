using System.Collections.Concurrent;
using System.Globalization;

namespace Glintmoor.Engine.Ui;

/// <summary>
/// Chooses the font faces for a text: a single one if it has all the letters, otherwise one for each stretch of the same
/// script. Where no face has all letters of a stretch, each letter gets its own.
/// </summary>
sealed class Faces
{
    const int KeptTexts = 2000;
    static readonly ConcurrentDictionary<(string, bool, string?, bool), Faces> known = new();

    // Faces for texts that only consist of English letters, digits and signs, as most do: a face that has
    // all of these characters fits any such text.
    static readonly ConcurrentDictionary<(bool, string?), Faces?> plain = new();
    static readonly string plainLetters = string.Concat(Enumerable.Range(' ', '~' - ' ' + 1).Select(static c => (char)c));

    readonly Face? one;
    readonly Face[] each = [];

    public static Faces Of(string text, TextStyle style)
    {
        var (heading, first) = (style.IsHeading, style.Face);
        if (!text.AsSpan().ContainsAnyExceptInRange(' ', '~') && Plain(heading, first) is { } all) return all;
        var key = (text, heading, first, style.IsEnglish);
        if (known.TryGetValue(key, out var faces)) return faces;
        if (known.Count > KeptTexts) known.Clear();
        return known[key] = new Faces(text, heading, first, style.IsEnglish);
    }

    // Returns the faces for any plain English text; null if no single face has all its letters and the space.
    static Faces? Plain(bool heading, string? first)
    {
        if (plain.TryGetValue((heading, first), out var known)) return known;
        var letters = new Faces(plainLetters, heading, first);
        var space = new Faces(" ", heading, first);
        var isOne = letters.one != null && letters.one == space.one;
        plain[(heading, first)] = isOne ? letters : null;
        return plain[(heading, first)];
    }

    /// <summary>Whether the text is read from right to left; nothing if no part of it is.</summary>
    public bool? IsLeftwards { get; }

    public Face At(int character) => one ?? each[character];

    Faces(string text, bool heading, string? first, bool isEnglish = false)
    {
        IsLeftwards = Writing.IsLeftwards(text) is { } leads ? leads && !isEnglish : null;
        one = Fonts.For(text, heading, first);
        if (one is { HasPictures: false } && (!isEnglish || one == Plain(heading, first)?.one)) return;
        one = null;
        each = new Face[text.Length];
        for (int start = 0, end; start < text.Length; start = end)
        {
            end = EndOfScript(text, start);
            if (Fonts.For(text[start..end], heading, first) is { HasPictures: false } face) Array.Fill(each, face, start, end - start);
            else LetterByLetter(text, start, end, heading);
        }
    }

    void LetterByLetter(string text, int start, int end, bool heading)
    {
        for (int at = start, next; at < end; at = next)
        {
            next = Math.Min(end, at + StringInfo.GetNextTextElementLength(text, at));
            var face = text[at] == ' ' ? null : Fonts.For(text[at..next], heading);
            Array.Fill(each, face ?? Fonts.First(heading), at, next - at);
        }
    }

    // Spaces, digits and signs go with the letters before them.
    static int EndOfScript(string text, int start)
    {
        var script = 0;
        for (var at = start; at < text.Length; at++)
        {
            var next = ScriptOf(text[at]);
            if (next == 0 || next == script) continue;
            if (script != 0) return at;
            script = next;
        }
        return text.Length;
    }

    // A number for each script: Latin, Greek, Cyrillic, Korean, Chinese and Japanese, all others. 0 for signs.
    static int ScriptOf(char c) => c switch
    {
        _ when !char.IsLetter(c) && !char.IsSurrogate(c) => 0,
        < '\u0370' => 1,
        < '\u0400' => 2,
        < '\u0530' => 3,
        >= '\u1100' and < '\u1200' or >= '\uac00' and < '\ud7b0' => 4,
        >= '\u3040' and < '\ua000' => 5,
        _ => 6,
    };
}
