using System.Numerics;

namespace Glintmoor.Engine.Ui;

/// <summary>A letter as it stands in its label, in the label's coordinates: the middle of its foot on the baseline, and the whole text's box.</summary>
public readonly record struct LetterPlace(int Index, int Count, int Line, Vector2 Foot, Box Text);

/// <summary>A text. Without a size it's as large as its letters; with a width it can wrap or shrink to fit.</summary>
public class Label : Element
{
    TextBlock? block;
    float shrink = 1;
    Vector2? natural;
    (float Width, float Height) wrapped;

    public Label() { }

    public Label(string text, TextStyle? style = null)
    {
        Text = text;
        Style = style ?? TextStyle.Body;
    }

    public string Text { get; set => Change(ref field, value ?? ""); } = "";
    public TextStyle Style { get; set => Change(ref field, value); } = TextStyle.Body;

    /// <summary>Where lines stand in a wider rectangle.</summary>
    public Align Align { get; set => Change(ref field, value); } = Align.Center;
    public Align VerticalAlign { get; set => Change(ref field, value); } = Align.Center;

    /// <summary>Breaks lines at its width; otherwise a text that's too wide gets smaller.</summary>
    public bool Wraps { get; set => Change(ref field, value); }

    /// <summary>False for texts by players: tags in them aren't read, but shown as they're written.</summary>
    public bool ReadsTags { get; set => Change(ref field, value); } = true;

    /// <summary>A text too wide for its place ends in dots instead of getting smaller. For texts without tags.</summary>
    public bool Ellipsis { get; set => Change(ref field, value); }

    /// <summary>The text as it's shown, which may be cut off and end in dots.</summary>
    public string ShownText => Ellipsis ? Cut(Size.X) : Text;

    /// <summary>Moves and turns letters one by one: curved and dancing titles.</summary>
    public Func<LetterPlace, Matrix3x2>? Bend { get; set; }

    /// <summary>Width of the longest line.</summary>
    public float TextWidth => Block(Size.X).Size.X;

    void Change<T>(ref T field, T value)
    {
        if (EqualityComparer<T>.Default.Equals(field, value)) return;
        field = value;
        if (block != null) Typesetter.Release(block);
        block = null;
        natural = null;
        wrapped = default;
        shrink = 0;
        Redescribe();
    }

    protected override void Resized()
    {
        if (Wraps || Ellipsis) block = null;
        shrink = 0;
    }

    TextBlock Block(float width)
    {
        if (block != null) return block;
        var whole = Typesetter.Set(Text, Style, Wraps ? Even(width) : 0, ReadsTags);
        if (!Ellipsis || Cut(whole, Size.X) is var shown && ReferenceEquals(shown, Text)) return block = whole;
        Typesetter.Release(whole);
        return block = Typesetter.Set(shown, Style, 0, ReadsTags);
    }

    // Returns the smallest width that needs no further line. So centred lines are about equally long, and the last one isn't
    // a single word.
    float Even(float width)
    {
        if (Align != Align.Center || width <= 0 || Lines(width) is var lines && lines == 1) return width;
        // A text that's narrower than its longest word would cut that word.
        var least = Measure(Text.Replace(' ', '\n'), Style, 0, ReadsTags).X;
        while (width - least > 2)
        {
            var half = (least + width) / 2;
            if (Lines(half) > lines) least = half;
            else width = half;
        }
        return width;
    }

    int Lines(float width)
    {
        var set = Typesetter.Set(Text, Style, width, ReadsTags);
        var lines = set.LineWidths.Length;
        Typesetter.Release(set);
        return lines;
    }

    string Cut(float width) => Cut(Typesetter.Set(Text, Style, 0, false), width);

    string Cut(TextBlock whole, float width)
    {
        const string dots = "…";
        if (width <= 0 || whole.Size.X <= width + .5f) return Text;
        var room = width - Measure(dots, Style).X;
        foreach (var letter in whole.Letters)
            if (letter.Place.X + letter.Advance > room) return Text[..letter.Character].TrimEnd() + dots;
        return Text;
    }

    protected override Vector2 PreferredSize => natural ??= (Wraps || Ellipsis ? Typesetter.Set(Text, Style, 0, ReadsTags) : Block(0)).Size;

    protected override float PreferredHeight(float width)
    {
        if (!Wraps || width <= 0) return PreferredSize.Y;
        if (wrapped.Width != width) wrapped = (width, Typesetter.Set(Text, Style, width, ReadsTags).Size.Y);
        return wrapped.Height;
    }

    /// <summary>How large a text gets, without showing it.</summary>
    public static Vector2 Measure(string text, TextStyle style, float maxWidth = 0, bool readsTags = true)
    {
        var block = Typesetter.Set(text, style, maxWidth, readsTags);
        var size = block.Size;
        Typesetter.Release(block);
        return size;
    }

    /// <summary>Prepares a player's text to stand inside a text with tags: any tags that the player wrote are shown, not read.</summary>
    public static string Quote(string text) => Markup.Quote(text);

    /// <summary>The link under a point in local coordinates.</summary>
    public string? LinkAt(Vector2 local)
    {
        var set = Block(Size.X);
        foreach (var (name, box) in set.Links)
            if (box.Contains(local - Origin(set, 0))) return name;
        return null;
    }

    Vector2 Origin(TextBlock set, int line)
    {
        var box = LocalBounds;
        var free = box.Width - set.LineWidths[line] * Shrink;
        var x = Align switch { Align.Start => 0, Align.End => free, _ => free / 2 };
        var spare = box.Height - set.Size.Y * Shrink;
        var y = VerticalAlign switch { Align.Start => 0, Align.End => spare, _ => spare / 2 };
        return new(box.X + x, box.Top - y);
    }

    // The box of all lines together.
    Box TextBox(TextBlock set)
    {
        var (box, size) = (LocalBounds, set.Size * Shrink);
        var x = Align switch { Align.Start => 0, Align.End => box.Width - size.X, _ => (box.Width - size.X) / 2 };
        return new(box.X + x, Origin(set, 0).Y - size.Y, size.X, size.Y);
    }

    float Shrink
    {
        get
        {
            if (shrink > 0) return shrink;
            var (set, size) = (Block(Size.X), Size);
            shrink = 1;
            if (!Wraps && size.X > 0 && set.Size.X > size.X + .5f) shrink = size.X / set.Size.X;
            if (Wraps && size.Y > 0 && set.Size.Y > size.Y + .5f) shrink = size.Y / set.Size.Y;
            return shrink;
        }
    }

    /// <summary>Where a character begins on the baseline, and its width, in local coordinates. For carets and effects.</summary>
    public (Vector2 Place, float Advance) CharacterAt(int index)
    {
        var set = Block(Size.X);
        Letter last = default, found = default;
        var isFound = false;
        foreach (var letter in set.Letters)
        {
            if (letter.Character >= last.Character) last = letter;
            if (letter.Character < index || isFound && letter.Character >= found.Character) continue;
            (found, isFound) = (letter, true);
        }
        // Where letters are read from right to left, each begins at its right edge.
        if (isFound)
        {
            var (right, advance) = found.IsLeftwards ? (found.Advance, -found.Advance) : (0, found.Advance);
            return (Origin(set, found.Line) + (found.Place + new Vector2(right, 0)) * Shrink, advance * Shrink);
        }
        return (Origin(set, set.LineWidths.Length - 1) + (last.Place + new Vector2(last.IsLeftwards ? 0 : last.Advance, 0)) * Shrink, 0);
    }

    protected internal override void Draw(Painter painter)
    {
        if (Text.Length == 0) return;
        var set = Block(Size.X);
        var pen = new Pen(this, painter, set);
        if (Style.Outline > 0)
        {
            if (Style.Shadow > 0) pen.Write(Style.Outline, Style.Shadow, new Color(.082f, .043f, .22f, .45f));
            pen.Write(Style.Outline, 0, Style.OutlineColor);
        }
        pen.Write(0, 0, null);
    }

    // Writes all letters once, as shadow, outline or fill.
    readonly ref struct Pen(Label label, Painter painter, TextBlock set)
    {
        // Letters are made for a few sizes only, or a growing title would make new ones in every frame.
        readonly float zoom = painter.StagePixels * Step(painter.PixelScale / painter.StagePixels * label.Shrink);

        static float Step(float scale) =>
            scale is > .92f and < 1.09f ? 1 : MathF.Pow(1.25f, MathF.Round(MathF.Log(Math.Max(scale, .05f), 1.25f)));

        public void Write(float outline, float lower, Color? plain)
        {
            var (style, text) = (label.Style, label.Bend == null ? default : label.TextBox(set));
            for (var i = 0; i < set.Letters.Length; i++)
            {
                ref readonly var letter = ref set.Letters[i];
                var place = label.Origin(set, letter.Line) + letter.Place * label.Shrink;
                var middle = place + new Vector2(letter.Advance * label.Shrink / 2, 0);
                var bend = label.Bend?.Invoke(new(i, set.Letters.Length, letter.Line, middle, text)) ?? Matrix3x2.Identity;
                if (letter.Sprite is { } sprite)
                {
                    if (outline != 0) continue;
                    var size = new Vector2(letter.Advance, letter.Size) * label.Shrink;
                    var frame = new Box(place.X, place.Y - size.Y * .14f, size.X, size.Y);
                    painter.Sprite(sprite, Corners.Of(frame).Through(bend), label.Tint);
                    continue;
                }
                var pixels = Math.Max(1, (int)MathF.Round(letter.Size * zoom));
                var shape = painter.Letters.Get(letter.Face, letter.Glyph, pixels, outline * pixels);
                if (shape.IsEmpty) continue;
                var unit = letter.Size * label.Shrink / pixels;
                var box = new Box(
                    place.X + shape.Left * unit,
                    place.Y + shape.Bottom * unit - lower * letter.Size,
                    shape.Region.Width * unit,
                    shape.Region.Height * unit);
                var corners = Corners.Of(box).Through(bend);
                if (plain is { } color) painter.Region(shape.Region, corners, Times(color, label.Tint), Times(color, label.Tint));
                else
                {
                    var cap = letter.Face.CapHeight * letter.Size * label.Shrink;
                    painter.Region(shape.Region, corners,
                        Shade(style, letter, label.Tint, (box.Top - place.Y) / cap),
                        Shade(style, letter, label.Tint, (box.Y - place.Y) / cap));
                }
            }
        }

        // The colour at a height between the baseline (0) and the top of the capitals (1).
        static Color Shade(TextStyle style, in Letter letter, Color tint, float height) =>
            Times(letter.Color ?? Color.Lerp(style.Bottom, style.Top, Math.Clamp(height, 0, 1)), tint);

        static Color Times(Color a, Color b) => new(a.R * b.R, a.G * b.G, a.B * b.B, a.A * b.A);
    }
}
