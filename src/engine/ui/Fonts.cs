using SkiaSharp;
using SkiaSharp.HarfBuzz;

namespace Glintmoor.Engine.Ui;

/// <summary>The shipped faces, in the order in which they're tried.</summary>
static class Fonts
{
    static readonly string[] names =
    [
        "Fredoka_600SemiBold",
        "Nunito_800ExtraBold",
        "MPLUSRounded1c_800ExtraBold",
        "Jua_400Regular",
        "ZCOOLKuaiLe_400Regular",
        "BalooBhaijaan2_800ExtraBold",
        "Baloo2_800ExtraBold",
        "Mitr_600SemiBold",
        "NotoEmoji_700Bold",
    ];

    static readonly Lazy<Face[]> faces = new(() => names.Select(Open).ToArray());

    static Face Open(string name, int number) =>
        new(number, Path.Combine(Assets.Folder("fonts"), name + ".ttf"));

    static readonly int[] headingOrder = [0, 1, 2, 3, 4, 5, 6, 7, 8], bodyOrder = [1, 2, 3, 4, 0, 5, 6, 7, 8];

    // Characters that are never seen themselves: line breaks, and those that join letters or choose between forms of a letter.
    static readonly char[] unseen = ['\n', '\u200b', '\u200c', '\u200d', '\u200e', '\u200f', '\ufe0e', '\ufe0f'];

    internal static string Seen(string text) =>
        text.IndexOfAny(unseen) < 0 ? text : string.Concat(text.Where(static c => !unseen.Contains(c)));

    public static Face At(int number) => faces.Value[number];

    /// <summary>The first face that has all of the text; none if there is no such face.</summary>
    public static Face? For(string text, bool heading, string? first = null)
    {
        if (first != null && Array.IndexOf(names, first) is >= 0 and var wanted && faces.Value[wanted].Has(text))
            return faces.Value[wanted];
        foreach (var number in heading ? headingOrder : bodyOrder)
            if (faces.Value[number].Has(text)) return faces.Value[number];
        return null;
    }

    public static Face First(bool heading) => faces.Value[(heading ? headingOrder : bodyOrder)[0]];
}

/// <summary>One font file. Measures are kept for a size of 1.</summary>
sealed class Face
{
    public const float Em = 64;

    // Letter size for the shaper, whose results are whole numbers. They are divided by this size afterwards.
    const int Fine = 512;
    readonly Lazy<SKTypeface> typeface;
    readonly Lazy<HarfBuzzSharp.Font> shaper;
    readonly Lazy<HarfBuzzSharp.Buffer> buffer = new(static () => new HarfBuzzSharp.Buffer());
    readonly Lazy<SKFont> font;
    readonly Lazy<float> capHeight;
    readonly Lock gate = new();

    // True for the Chinese face. Its Latin letters are hard to read, so they are taken from other faces.
    readonly bool isForSigns;

    public Face(int number, string file)
    {
        Number = number;
        HasPictures = file.Contains("Emoji");
        isForSigns = file.Contains("ZCOOL");
        typeface = new(() => SKTypeface.FromFile(file)
            ?? throw new FileNotFoundException($"The font '{Path.GetFileName(file)}' is missing."));
        shaper = new(() => Shaper(typeface.Value));
        font = new(() => At(Em));
        capHeight = new(() => font.Value.Metrics.CapHeight is > 0 and var cap ? cap / Em : .7f);
    }

    static HarfBuzzSharp.Font Shaper(SKTypeface typeface)
    {
        using var file = typeface.OpenStream(out var index).ToHarfBuzzBlob();
        using var face = new HarfBuzzSharp.Face(file, index) { UnitsPerEm = typeface.UnitsPerEm };
        var font = new HarfBuzzSharp.Font(face);
        font.SetScale(Fine, Fine);
        font.SetFunctionsOpenType();
        return font;
    }

    public int Number { get; }

    /// <summary>True for the emoji face. Its letters and digits only exist as parts of emoji, not for texts.</summary>
    public bool HasPictures { get; }
    public SKTypeface Typeface => typeface.Value;
    public float CapHeight => capHeight.Value;

    public SKFont At(float size) =>
        new(typeface.Value, size) { Subpixel = true, Edging = SKFontEdging.Antialias, Hinting = SKFontHinting.None };

    public bool Has(string text)
    {
        if (isForSigns && text.Any(char.IsAsciiLetter)) return false;
        lock (gate) return font.Value.ContainsGlyphs(Fonts.Seen(text));
    }

    /// <summary>Glyphs with their places from left to right, the whole width at size 1, and whether it's read from right to left.</summary>
    public (Glyph[] Glyphs, float Width, bool IsLeftwards) Shape(string text)
    {
        lock (gate)
        {
            // With UTF-16, clusters are places in the text as a `string` counts them.
            var set = buffer.Value;
            set.ClearContents();
            set.AddUtf16(text.AsSpan());
            set.GuessSegmentProperties();
            if (Writing.IsLeftwards(text) != true) set.Direction = HarfBuzzSharp.Direction.LeftToRight;
            shaper.Value.Shape(set);
            var found = set.GetGlyphInfoSpan();
            var places = set.GetGlyphPositionSpan();
            var glyphs = new Glyph[found.Length];
            float x = 0, y = 0;
            for (var i = 0; i < glyphs.Length; i++)
            {
                ref readonly var place = ref places[i];
                glyphs[i] = new Glyph(
                    (ushort)found[i].Codepoint,
                    (x + place.XOffset) / Fine,
                    (y + place.YOffset) / Fine,
                    (int)found[i].Cluster);
                // Kerning may bring letters closer together, but must not make spaces narrower.
                var isSpace = text[(int)found[i].Cluster] == ' ';
                var room = isSpace ? Math.Max(place.XAdvance, shaper.Value.GetHorizontalGlyphAdvance(found[i].Codepoint)) : place.XAdvance;
                (x, y) = (x + room, y + place.YAdvance);
            }
            return (glyphs, x / Fine, set.Direction == HarfBuzzSharp.Direction.RightToLeft);
        }
    }

    public readonly record struct Glyph(ushort Id, float X, float Y, int Cluster);
}
