/*
 * Cuts a picture into interlocking pieces, each a sprite of its own with a lit and a shaded edge.
 * Cut joins four edges into an outline, Cover measures how much of each pixel lies in it, and Make
 * copies the pixels accordingly. No edge is stored: two neighbours work out the shared one from
 * the same column and row, so it must depend on nothing else.
 */
using System.Numerics;
using Glintmoor.Engine;
using Glintmoor.Engine.Art;

namespace Glintmoor.Tour.Puzzle;

/// <summary>Cuts a picture into pieces of a jigsaw.</summary>
static class PuzzleCut
{
    /// <summary>
    /// Fine is the number of pixels per unit of the picture, Lines the number of samples per row of
    /// pixels.
    /// </summary>
    const int Fine = 2, Lines = 4;

    // Half the outline of a tab, from its neck to the top of its round head, in parts of the tab's size.
    static readonly Vector2[] tab =
    [
        new(-1.05f, 0),
        new(-.55f, 0),
        new(-.40f, .10f),
        new(-.42f, .40f),
        new(-.44f, .66f),
        new(-.86f, .66f),
        new(-.86f, 1.08f),
        new(-.86f, 1.48f),
        new(-.48f, 1.72f),
        new(0, 1.72f),
    ];

    /// <summary>A piece's picture, and the piece's middle, counted from the middle of the whole picture.</summary>
    public sealed record Piece(Sprite Sprite, Vector2 Middle);

    public static Piece[] Cut(Sprite picture, int columns, int rows)
    {
        var pixels = new ArtStore(Fine) { AtOnce = true }.PixelsOf(picture);
        var cell = picture.Size / new Vector2(columns, rows);
        // The unit of a tab. A cell of 184 by 226 gives about 33, so a tab stands out by 1.72
        // times that, about 57.
        var size = Math.Min(cell.X, cell.Y) * .18f;
        // The edge between two cells, with a tab. At the border of the picture it's straight.
        List<Vector2> Edge(int column, int row, bool isUpright)
        {
            // An upright edge is the left side of its cell, any other the upper side. The right
            // and lower sides are those of the next cell.
            Vector2 from = cell * new Vector2(column, row), way = isUpright ? new(0, cell.Y) : new(cell.X, 0);
            if (isUpright ? column == 0 || column == columns : row == 0 || row == rows) return [from, from + way];
            var along = Vector2.Normalize(way);
            var out_ = new Vector2(-along.Y, along.X) * ((column + row) % 2 == 0 ? 1 : -1);
            // Moves the tab by up to 4% of the edge, so they don't all sit in the middle. Random
            // numbers would give the two neighbours different edges.
            var middle = from + way * (.5f + .04f * MathF.Sin(column * 5 + row * 3));
            Vector2[] half = [.. tab.Select(t => middle + (along * t.X + out_ * t.Y) * size)];
            Vector2[] other = [.. tab.Select(t => middle + (along * -t.X + out_ * t.Y) * size)];
            // Both halves end in the same top point, so one is skipped: 10 + 9 = 19 points, which
            // make six curves that share their ends.
            Vector2[] points = [.. half, .. other.Reverse().Skip(1)];
            List<Vector2> line = [from, points[0]];
            for (var i = 0; i + 3 < points.Length; i += 3)
                for (var t = .125f; t <= 1; t += .125f) line.Add(Bezier(points[i], points[i + 1], points[i + 2], points[i + 3], t));
            return [.. line, from + way];
        }
        var pieces = new Piece[columns * rows];
        // Safe to run side by side, since each turn writes only its own slot and the pixels are
        // only read.
        Parallel.For(0, pieces.Length, i =>
        {
            var (column, row) = (i % columns, i / columns);
            // Runs once around the cell: above, right, then below and left backwards. Corners come
            // twice, which Cover ignores.
            List<Vector2> shape =
            [
                .. Edge(column, row, false),
                .. Edge(column + 1, row, true),
                .. Edge(column, row + 1, false).AsEnumerable().Reverse(),
                .. Edge(column, row, true).AsEnumerable().Reverse(),
            ];
            pieces[i] = Make(picture, pixels, shape, $"{picture.Name}-{columns}-{i}");
        });
        return pieces;
    }

    static Vector2 Bezier(Vector2 a, Vector2 b, Vector2 c, Vector2 d, float t) =>
        a * ((1 - t) * (1 - t) * (1 - t)) + b * (3 * t * (1 - t) * (1 - t)) + c * (3 * t * t * (1 - t)) + d * (t * t * t);

    static Piece Make(Sprite picture, Bitmap pixels, List<Vector2> shape, string name)
    {
        // The cast rounds down, because the straight border keeps coordinates from going below 0.
        int left = (int)(shape.Min(static p => p.X) * Fine), top = (int)(shape.Min(static p => p.Y) * Fine);
        int width = (int)MathF.Ceiling(shape.Max(static p => p.X) * Fine) - left;
        int height = (int)MathF.Ceiling(shape.Max(static p => p.Y) * Fine) - top;
        var cover = Cover([.. shape.Select(p => p * Fine - new Vector2(left, top))], width, height);
        // Outside the bitmap nothing is covered, so edges that touch its rim are lit and shaded
        // too.
        float At(int x, int y) => x < 0 || y < 0 || x >= width || y >= height ? 0 : cover[y * width + x];
        var made = new byte[width * height * 4];
        for (var y = 0; y < height; y++)
            for (var x = 0; x < width; x++)
            {
                var inside = At(x, y);
                if (inside == 0 || left + x >= pixels.Width || top + y >= pixels.Height) continue;
                // Light falls on the upper left edge, and the lower right one lies in the shade.
                float light = .5f * Math.Max(0, inside - At(x - 2, y - 3)), shade = .42f * Math.Max(0, inside - At(x + 2, y + 3));
                for (var c = 0; c < 4; c++)
                {
                    var colour = pixels.Pixels[((top + y) * pixels.Width + left + x) * 4 + c] * inside;
                    // Colours are already multiplied by the cover, so white is 255 * inside here.
                    // A fully covered 100 becomes 177 in full light, and about 58 in full shade.
                    if (c < 3) colour += (255 * inside - colour) * light - colour * shade;
                    made[(y * width + x) * 4 + c] = (byte)Math.Clamp(colour, 0, 255);
                }
            }
        // The middle of the bitmap, not of the cell, as tabs make the piece lopsided.
        var middle = new Vector2(left + width / 2f, top + height / 2f) / Fine - picture.Size / 2;
        // Rows of pixels count downwards and the stage upwards, so y changes its sign.
        return new(
            new Sprite { Name = name, Size = new Vector2(width, height) / Fine, Bitmap = new(width, height, made) },
            middle * new Vector2(1, -1));
    }

    // How much of each pixel lies within the shape.
    static float[] Cover(Vector2[] shape, int width, int height)
    {
        var cover = new float[width * height];
        List<float> crossings = [];
        for (var line = 0; line < height * Lines; line++)
        {
            var y = (line + .5f) / Lines;
            crossings.Clear();
            // With <= at both ends, a corner on the line counts for only one of its edges. Level
            // edges never count, which also rules out a division by zero.
            for (var i = 0; i < shape.Length; i++)
                if (shape[i] is var a && shape[(i + 1) % shape.Length] is var b && a.Y <= y != b.Y <= y)
                    crossings.Add(a.X + (b.X - a.X) * (y - a.Y) / (b.Y - a.Y));
            crossings.Sort();
            // Crossings pair up as entry and exit. From 2.25 to 4.5, pixels 2, 3 and 4 get .75, 1
            // and .5, each divided by Lines.
            for (var i = 0; i + 1 < crossings.Count; i += 2)
                for (var x = (int)crossings[i]; x < Math.Min(width, crossings[i + 1]); x++)
                    cover[line / Lines * width + x] += (Math.Min(x + 1, crossings[i + 1]) - Math.Max(x, crossings[i])) / Lines;
        }
        return cover;
    }
}
