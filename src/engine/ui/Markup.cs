/*
 * Turns a string with tags into a flat list of pieces, each with its own text or sprite and the
 * style in force there. `Read` lets `ReadTags` cut the string, and `Apply` judges each tag and
 * keeps the styles to return to on a stack. Text from players has to go through `Quote` before
 * it's joined with markup.
 */
using System.Globalization;

namespace Glintmoor.Engine.Ui;

/// <summary>Reads b, i, color, size, sprite and link tags. What isn't a known tag is text.</summary>
static class Markup
{
    public sealed record Piece(string Text)
    {
        public Color? Color { get; init; }
        public float? Size { get; init; }
        public Sprite? Sprite { get; init; }
        public string? Link { get; init; }
    }

    const char Quoted = '\ue03c';

    /// <summary>Replaces each "&lt;" of a player's text, so that nothing in it is taken for a tag. `Read` puts it back.</summary>
    public static string Quote(string text) => text.Replace('<', Quoted);

    public static bool HasMarks(string text) => text.AsSpan().ContainsAny('<', Quoted);

    public static List<Piece> Read(string text)
    {
        var pieces = ReadTags(text);
        // Only after the tags are read, or a quoted "<" could open one.
        for (var i = 0; i < pieces.Count; i++)
            if (pieces[i].Text.Contains(Quoted)) pieces[i] = pieces[i] with { Text = pieces[i].Text.Replace(Quoted, '<') };
        return pieces;
    }

    static List<Piece> ReadTags(string text)
    {
        var pieces = new List<Piece>();
        var open = new Stack<(string Name, Piece Before)>();
        var style = new Piece("");
        var start = 0;
        for (var at = text.IndexOf('<'); at >= 0; at = at < text.Length ? text.IndexOf('<', at) : -1)
        {
            var end = text.IndexOf('>', at);
            if (end < 0) break;
            // `Apply` changes `style`, but the text ahead of the tag still belongs to the old one.
            var before = style;
            if (!Apply(text[(at + 1)..end], open, ref style, out var sprite))
            {
                // `start` stays, so the refused "<" remains text. The search goes on one character
                // later: in "a<<b>c" the first "<" fails, then "<b>" is found, giving "a<" and a
                // styled "c".
                at++;
                continue;
            }
            if (at > start) pieces.Add(before with { Text = text[start..at] });
            if (sprite != null) pieces.Add(style with { Sprite = sprite });
            at = start = end + 1;
        }
        if (start < text.Length) pieces.Add(style with { Text = text[start..] });
        return pieces;
    }

    static bool Apply(string tag, Stack<(string Name, Piece Before)> open, ref Piece style, out Sprite? sprite)
    {
        sprite = null;
        if (tag.StartsWith('/'))
        {
            // Only the innermost open tag can be closed: in "<b><i></b>" the "</b>" stays text.
            if (open.Count == 0 || open.Peek().Name != tag[1..]) return false;
            style = open.Pop().Before;
            return true;
        }
        var cut = tag.IndexOf('=');
        var (name, value) = cut < 0 ? (tag, "") : (tag[..cut], tag[(cut + 1)..].Trim('"'));
        // "b" and "i" leave the style as it is, but are still pushed so that their closing tags
        // match. A size that isn't a number makes the tag plain text.
        Piece? next = name switch
        {
            "b" or "i" => style,
            "color" => style with { Color = ColorOf(value) },
            "size" when float.TryParse(value, NumberStyles.Float, CultureInfo.InvariantCulture, out var size) => style with { Size = size },
            "link" => style with { Link = value },
            _ => null,
        };
        if (next != null)
        {
            open.Push((name, style));
            style = next;
            return true;
        }
        // A sprite is never pushed, so it takes no closing tag.
        return name == "sprite" && (sprite = Sprites.Find(value)) != null;
    }

    static Color ColorOf(string value) => value switch
    {
        "red" => "#f8506a", "green" => "#74d62f", "blue" => "#3fb0f7", "yellow" => "#ffe45c", "orange" => "#ff7d14",
        "purple" => "#ab3ff2", "white" => "#ffffff", "black" => "#1d1145", "grey" or "gray" => "#9a93b8",
        _ => value,
    };
}
