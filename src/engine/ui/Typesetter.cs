/*
 * Turns a text and its style into a `TextBlock`: letters with places, line widths and boxes for
 * links. `Typesetter.Set` chooses faces for the whole text, then hands its pieces to a `Setting`,
 * which cuts them into words, shapes each word into runs of one face, and moves to a new line when
 * a word doesn't fit. Shaped runs are cached for size 1 and scaled when they're put. Calls must go
 * `Begin`, `Add` for each piece, `Finish`. A `Setting` belongs to one thread and also keeps
 * released short blocks for reuse.
 */
using System.Collections.Concurrent;
using System.Numerics;

namespace Glintmoor.Engine.Ui;

/// <summary>A letter in its place, in stage units from the text's upper left corner; y points up.</summary>
struct Letter
{
    public Face Face;
    public ushort Glyph;
    /// <summary>The pen's place on the baseline.</summary>
    public Vector2 Place;
    public float Size;
    public Color? Color;
    public Sprite? Sprite;
    /// <summary>
    /// `Line` is an index into `LineWidths`. `Character` counts through the text without its marks,
    /// where a sprite takes one number; letters shaped from one cluster share theirs.
    /// </summary>
    public int Line, Character;
    public float Advance;
    /// <summary>True if the letter belongs to a part that is read from right to left.</summary>
    public bool IsLeftwards;
}

sealed class TextBlock
{
    public required Letter[] Letters { get; init; }
    public required Vector2 Size { get; set; }
    /// <summary>
    /// One width for each line. Lines that were broken leave out their trailing spaces, while the
    /// last one counts them.
    /// </summary>
    public required float[] LineWidths { get; init; }
    public required (string Name, Box Box)[] Links { get; init; }
}

/// <summary>Breaks texts into lines and puts the letters in their places. Needs no window.</summary>
static class Typesetter
{
    /// <summary>
    /// When a word is missing and the cache holds more than this, the whole cache is emptied before
    /// the word is added.
    /// </summary>
    const int KeptWords = 8000;
    /// <summary>
    /// The key has no size, since glyph places and widths are kept for size 1. One entry serves all
    /// sizes of a face.
    /// </summary>
    static readonly ConcurrentDictionary<(string, Face), Run> shaped = new();

    /// <summary>
    /// `Start` is where the run begins within its word. Cached runs have 0 there, and `Shape` makes
    /// a copy for other places, so cached ones stay unchanged.
    /// </summary>
    sealed record Run(Face Face, Face.Glyph[] Glyphs, float Width, int Start, Way Way);

    static readonly Markup.Piece whole = new("");

    // Each thread reuses one `Setting`, since lists that scroll set many short texts.
    [ThreadStatic] static Setting? spare;

    /// <summary>Called when a text isn't shown any more: the next text with as many letters reuses its block.</summary>
    public static void Release(TextBlock block) => spare?.Keep(block);

    /// <summary>
    /// With a `maxWidth` of 0 or less, lines end only at line breaks in the text.
    /// </summary>
    public static TextBlock Set(string text, TextStyle style, float maxWidth, bool tags)
    {
        var setting = spare ?? new Setting();
        // Taken out while in use: a nested call on this thread would make its own `Setting`, and
        // one that's left half filled by an exception isn't used again.
        spare = null;
        if (!tags || !Markup.HasMarks(text))
        {
            setting.Begin(style, maxWidth, Faces.Of(text, style));
            setting.Add(whole, text);
        }
        else
        {
            var pieces = Markup.Read(text);
            // Faces are looked up by position in the joined text, so the pieces must be joined in
            // the order in which they're added below.
            var plain = pieces.Count == 1 ? pieces[0].Text : string.Concat(pieces.Select(p => p.Text));
            setting.Begin(style, maxWidth, Faces.Of(plain, style));
            foreach (var piece in pieces) setting.Add(piece, piece.Text);
        }
        var block = setting.Finish();
        spare = setting;
        return block;
    }

    // Splits a word into runs with one face each. `at` is where the word begins in its text.
    static void Shape(string word, Faces faces, int at, List<Run> runs)
    {
        runs.Clear();
        for (int start = 0, end; start < word.Length; start = end)
        {
            var face = faces.At(at + start);
            end = start + 1;
            // Goes on while the face stays the same and, if the text has a reading direction,
            // until that turns. With faces F, F, G the word "abc" becomes "ab" with `Start` 0 and
            // "c" with `Start` 2.
            while (end < word.Length
                    && faces.At(at + end) == face
                    && (faces.IsLeftwards == null || !Writing.Turns(word, start, end)))
                end++;
            var run = Shape(end - start == word.Length ? word : word[start..end], face);
            runs.Add(start == 0 ? run : run with { Start = start });
        }
    }

    static Run Shape(string text, Face face)
    {
        if (shaped.TryGetValue((text, face), out var known)) return known;
        // Threads may shape the same word at once; each result is complete, and the later one
        // stays in the cache.
        if (shaped.Count > KeptWords) shaped.Clear();
        var (glyphs, width, isLeftwards) = face.Shape(text);
        var way = string.IsNullOrWhiteSpace(text) ? Way.Either : isLeftwards ? Way.Left : Way.Right;
        return shaped[(text, face)] = new Run(face, glyphs, width, 0, way);
    }

    sealed class Setting
    {
        TextStyle style = null!;
        Faces faces = null!;
        float maxWidth, lineHeight;
        readonly List<Letter> letters = [];
        readonly List<float> widths = [];
        readonly List<(string, Box)> links = [];
        readonly List<Writing.Stretch> stretches = [];
        readonly List<Run> runs = [];
        /// <summary>
        /// `x` is the pen, `filled` is where the line ends without trailing spaces, and `y` is the
        /// baseline, which goes down from 0 into negative numbers.
        /// </summary>
        float x, filled, y;
        /// <summary>
        /// `character` numbers the letters and counts sprites; `written` is the position in the
        /// text that `faces` knows and doesn't count them.
        /// </summary>
        int character, written;

        // Released blocks of one line each, by their number of letters.
        readonly Stack<TextBlock>?[] free = new Stack<TextBlock>?[Longest];
        /// <summary>
        /// Blocks of 1 to 31 letters are kept, up to 64 for each length.
        /// </summary>
        const int Longest = 32, Most = 64;

        /// <summary>
        /// The caller must not use the block afterwards, since `Take` overwrites its arrays for
        /// another text.
        /// </summary>
        public void Keep(TextBlock used)
        {
            if (used.Letters.Length is 0 or >= Longest || used.LineWidths.Length != 1 || used.Links.Length > 0) return;
            var same = free[used.Letters.Length] ??= new();
            if (same.Count < Most) same.Push(used);
        }

        TextBlock? Take()
        {
            // The length is tested first, as it's the index into `free`. An empty text gets a new
            // block, because `Keep` turns empty ones away.
            if (letters.Count >= Longest || widths.Count != 1 || links.Count > 0 || free[letters.Count] is not { Count: > 0 } same)
                return null;
            var taken = same.Pop();
            // The array has exactly as many places as there are letters, so nothing of the old
            // text remains.
            letters.CopyTo(taken.Letters);
            (taken.LineWidths[0], taken.Size) = (widths[0], new(widths[0], lineHeight));
            return taken;
        }

        public void Begin(TextStyle style, float maxWidth, Faces faces)
        {
            (this.style, this.maxWidth, this.faces, lineHeight) = (style, maxWidth, faces, style.Size * style.Leading);
            (x, filled, y, character, written) = (0, 0, 0, 0, 0);
            letters.Clear();
            widths.Clear();
            links.Clear();
            stretches.Clear();
        }

        public void Add(Markup.Piece piece, string text)
        {
            var size = piece.Size ?? style.Size;
            if (piece.Sprite != null)
            {
                // A sprite is as high as the text's size and keeps its proportions: 80 by 40 at
                // size 20 becomes 40 wide, and the pen moves on by 42.
                var width = piece.Sprite.Size.X / piece.Sprite.Size.Y * size;
                Fit(width);
                letters.Add(new Letter
                {
                    Face = Fonts.First(style.IsHeading),
                    Sprite = piece.Sprite,
                    Place = new(x, y),
                    Size = size,
                    Line = widths.Count,
                    Character = character++,
                    Advance = width,
                });
                x += width + size * .1f;
                filled = x;
                return;
            }
            // Without a width limit or line breaks there's nothing to cut, so the whole text is
            // set as one word.
            if (maxWidth <= 0 && !text.Contains('\n')) Add(text, piece, size);
            else
                foreach (var word in Words(text)) Add(word, piece, size);
        }

        void Add(string word, Markup.Piece piece, float size)
        {
            if (word == "\n") Break();
            else PutCut(word, piece, size);
            // A line break gives no letter but is counted too, so that later letters keep their
            // right numbers.
            character += word.Length;
            written += word.Length;
        }

        // Breaks are possible after spaces, and between characters that aren't written with spaces.
        static IEnumerable<string> Words(string text)
        {
            // Every character lands in some word: "ab  cd\ne" gives "ab  ", "cd", "\n" and "e".
            // Punctuation stays with the ideograph before it, so it doesn't begin a line.
            for (int start = 0, at = 0; at < text.Length; at++)
            {
                if (text[at] == '\n')
                {
                    if (at > start) yield return text[start..at];
                    yield return "\n";
                    start = at + 1;
                }
                else if (at + 1 == text.Length
                        || text[at] == ' ' && text[at + 1] != ' '
                        || IsIdeograph(text[at]) && text[at + 1] != '\n' && !char.IsPunctuation(text[at + 1]))
                {
                    yield return text[start..(at + 1)];
                    start = at + 1;
                }
            }
        }

        /// <summary>
        /// Hangul syllables lie outside both ranges, so Korean breaks at its spaces.
        /// </summary>
        static bool IsIdeograph(char c) => c is >= '\u3040' and <= '\u9fff' or >= '\uff00' and <= '\uffef';

        // A word longer than a line goes on in the next one.
        void PutCut(string word, Markup.Piece piece, float size)
        {
            for (var at = 0; at < word.Length;)
            {
                Shape(at == 0 ? word : word[at..], faces, written + at, runs);
                // Runs are measured for size 1, so the room is divided by the size. With a limit
                // of 100 at size 20 it's 5; if each character is .6 wide, eight of them fit (4.8)
                // and the ninth begins the next part.
                var fits = maxWidth > 0 ? Fitting(runs, maxWidth / size) : int.MaxValue;
                // Spaces at the end don't count, so a word isn't cut just because they stand out.
                var end = fits < word.AsSpan(at).TrimEnd(' ').Length ? at + fits : word.Length;
                // The part is shaped anew, since letters may look different or join differently
                // where the word is cut.
                if (end < word.Length) Shape(word[at..end], faces, written + at, runs);
                Put(word.AsSpan(at, end - at), piece, size, character + at);
                at = end;
            }
        }

        // How many characters find room, at least the first.
        static int Fitting(List<Run> runs, float room)
        {
            foreach (var run in runs)
            {
                for (var i = 0; i < run.Glyphs.Length; i++)
                {
                    var (end, start) = (i + 1 < run.Glyphs.Length ? run.Glyphs[i + 1].X : run.Width, run.Start + run.Glyphs[i].Cluster);
                    // Never returns 0, so `PutCut` moves on by at least one character even if
                    // nothing fits.
                    if (end > room && start > 0) return start;
                }
                room -= run.Width;
            }
            return int.MaxValue;
        }

        void Put(ReadOnlySpan<char> word, Markup.Piece piece, float size, int first)
        {
            var width = 0f;
            foreach (var run in runs) width += run.Width * size;
            var trailing = Trailing(word, runs[^1]) * size;
            // Must come before `from` is read and letters are added, because a break sets `x` back
            // to 0 and closes the line's stretches.
            Fit(width - trailing);
            var from = x;
            foreach (var run in runs)
            {
                // Recorded before the run's letters are added, so `letters.Count` is the index of
                // its first one.
                stretches.Add(new(letters.Count, run.Glyphs.Length, x, run.Width * size, run.Way));
                for (var i = 0; i < run.Glyphs.Length; i++)
                {
                    var glyph = run.Glyphs[i];
                    var next = i + 1 < run.Glyphs.Length ? run.Glyphs[i + 1].X : run.Width;
                    letters.Add(new Letter
                    {
                        Face = run.Face,
                        Glyph = glyph.Id,
                        Place = new(x + glyph.X * size, y + glyph.Y * size),
                        Size = size,
                        Color = piece.Color,
                        Line = widths.Count,
                        Character = first + run.Start + glyph.Cluster,
                        Advance = (next - glyph.X) * size,
                        IsLeftwards = run.Way == Way.Left,
                    });
                }
                x += run.Width * size;
            }
            filled = x - trailing;
            // Each word of a link gets its own box, so a link can go over several lines. At size
            // 20 the box reaches from 6 below the baseline to 18 above it.
            if (piece.Link != null) links.Add((piece.Link, new Box(from, y - size * .3f, x - from, size * 1.2f)));
        }

        // The width of the spaces at a word's end: they may stand out of a line and don't count for its middle.
        static float Trailing(ReadOnlySpan<char> word, Run last)
        {
            // Limited to the run's glyphs, as several characters may share one. For "ab " with
            // glyphs at 0, .5 and 1 and a width of 1.25, the space takes .25.
            var spaces = Math.Min(word.Length - word.TrimEnd(' ').Length, last.Glyphs.Length);
            return spaces == 0 ? 0 : last.Width - last.Glyphs[^spaces].X;
        }

        void Fit(float width)
        {
            // An empty line is never broken, or a word that's too wide would leave a blank line
            // before it. The .01 allows for rounding.
            if (maxWidth > 0 && x > 0 && x + width > maxWidth + .01f) Break();
        }

        void Break()
        {
            // Stretches hold places on the current line, so they're put in order, and cleared,
            // before the pen goes back.
            Writing.Arrange(letters, stretches, faces.IsLeftwards);
            widths.Add(filled);
            x = filled = 0;
            y -= lineHeight;
        }

        public TextBlock Finish()
        {
            Writing.Arrange(letters, stretches, faces.IsLeftwards);
            // Even an empty text has one line, so `widths.Max()` below has something to look at.
            widths.Add(x);
            // The first baseline lies so that capitals stand in the middle of a line.
            var lift = (lineHeight + Fonts.First(style.IsHeading).CapHeight * style.Size) / 2;
            // With a line height of 50, size 40 and capitals of .7, the lift is 39: capitals reach
            // from -39 to -11, around the line's middle at -25.
            for (var i = 0; i < letters.Count; i++) letters[i] = letters[i] with { Place = letters[i].Place - new Vector2(0, lift) };
            // Comes after the lowering, since `Take` copies the letters as they are now.
            return Take() ?? new TextBlock
            {
                Letters = [.. letters], LineWidths = [.. widths], Size = new(widths.Max(), widths.Count * lineHeight),
                Links = links.Count == 0 ? [] : Lowered(lift),
            };
        }

        (string, Box)[] Lowered(float lift) => [.. links.Select(l => (l.Item1, l.Item2 with { Y = l.Item2.Y - lift }))];
    }
}
