using System.Collections.Concurrent;
using System.Numerics;

namespace Glintmoor.Engine.Art;

/// The sprites' pixels, made for the size at which they're seen. All files are rasterised in the background;
/// what is drawn before its turn is made at once. Sprites seen much larger or smaller get pixels of their own.
public sealed class ArtStore
{
    const int Levels = 4, Normal = 1;

    readonly ConcurrentQueue<(Sprite Sprite, int Level, Bitmap Bitmap)> finished = new();
    readonly PagePacker packer = new(2048);
    readonly Action<string> report;
    readonly CancellationTokenSource stop = new();
    Region?[] regions = new Region?[1024 * Levels];
    bool[] asked = new bool[1024 * Levels];

    /// The scale is pixels per stage unit.
    public ArtStore(float scale, Action<string>? report = null)
    {
        Scale = scale;
        this.report = report ?? (_ => { });
        White = packer.Add(4, 4, Enumerable.Repeat((byte)255, 64).ToArray());
    }

    public float Scale { get; }

    /// For photographs: every size is made before it's drawn.
    public bool AtOnce { get; init; }

    internal Ui.GlyphStore Letters { get; } = new();
    public IEnumerable<Page> Pages => packer.Pages.Concat(Letters.Pages);
    public Region White { get; }

    /// Everything under assets/art, from the cache of an earlier start or newly made.
    public Task Prepare()
    {
        var cache = new ArtCache(Scale);
        return Task.Run(() =>
        {
            if (cache.Load() is { } known)
            {
                foreach (var (name, bitmap) in known)
                    if (ArtIndex.Shared.TryGet(name, out var sprite)) finished.Enqueue((sprite!, Normal, bitmap));
                return;
            }
            var made = new ConcurrentBag<(string, Bitmap)>();
            var entries = ArtIndex.Shared.Entries.OrderBy(e => e.Sprite.Size.X * e.Sprite.Size.Y > 300_000 ? 1 : 0).ToArray();
            Parallel.ForEach(entries, new ParallelOptions { MaxDegreeOfParallelism = Math.Max(1, System.Environment.ProcessorCount - 1) }, entry =>
            {
                if (stop.IsCancellationRequested) return;
                var bitmap = Rasterise(entry.Sprite, entry.File, Normal);
                made.Add((entry.Sprite.Name, bitmap));
                finished.Enqueue((entry.Sprite, Normal, bitmap));
            });
            if (!stop.IsCancellationRequested) cache.Save(made);
        });
    }

    public void Stop() => stop.Cancel();

    /// Puts what the background has finished on the pages; at most so many pixels at a time keep the frame.
    public void Collect(int pixels = 2_000_000)
    {
        while (pixels > 0 && finished.TryDequeue(out var done))
        {
            Place(done.Sprite, done.Level, done.Bitmap);
            pixels -= done.Bitmap.Width * done.Bitmap.Height;
        }
    }

    /// The pixels of a sprite that is drawn with so many pixels per stage unit of its own size.
    public Region Get(Sprite sprite, float pixelsPerUnit)
    {
        var level = LevelFor(pixelsPerUnit / Scale);
        Grow(sprite.Number);
        var at = sprite.Number * Levels;
        if (regions[at + level] is { } fitting) return fitting;
        if (regions[at + Normal] is not { } normal)
        {
            Place(sprite, Normal, Make(sprite, Normal));
            normal = regions[at + Normal]!.Value;
        }
        if (level != Normal && !asked[at + level])
        {
            asked[at + level] = true;
            if (AtOnce)
            {
                Place(sprite, level, Make(sprite, level));
                return regions[at + level]!.Value;
            }
            Task.Run(() => finished.Enqueue((sprite, level, Make(sprite, level))));
        }
        return normal;
    }

    /// Half size, as authored, twice and four times the size.
    static int LevelFor(float ratio) => ratio < .45f ? 0 : ratio < 1.4f ? 1 : ratio < 2.8f ? 2 : 3;

    Bitmap Make(Sprite sprite, int level) =>
        sprite.Bitmap ?? (ArtIndex.Shared.FileOf(sprite) is { } file ? Rasterise(sprite, file, level) : Svg.Placeholder(32, 32));

    Bitmap Rasterise(Sprite sprite, string file, int level)
    {
        var size = Vector2.Max(sprite.Size * Scale * MathF.Pow(2, level - Normal), new Vector2(2));
        var (width, height) = ((int)MathF.Ceiling(size.X), (int)MathF.Ceiling(size.Y));
        var limit = Math.Min(1, 4096f / Math.Max(width, height));
        (width, height) = (Math.Max(1, (int)(width * limit)), Math.Max(1, (int)(height * limit)));
        try { return Svg.Rasterise(file, width, height); }
        catch (Exception e)
        {
            report($"The art '{sprite.Name}' can't be drawn: {e.Message}");
            return Svg.Placeholder(width, height);
        }
    }

    void Place(Sprite sprite, int level, Bitmap bitmap)
    {
        Grow(sprite.Number);
        ref var region = ref regions[sprite.Number * Levels + level];
        region ??= packer.Add(bitmap.Width, bitmap.Height, bitmap.Pixels);
    }

    void Grow(int number)
    {
        if ((number + 1) * Levels <= regions.Length) return;
        var size = Math.Max((number + 1) * Levels, regions.Length * 2);
        Array.Resize(ref regions, size);
        Array.Resize(ref asked, size);
    }
}
