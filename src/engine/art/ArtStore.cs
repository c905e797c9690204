using System.Collections.Concurrent;
using System.Numerics;

namespace Glintmoor.Engine.Art;

/// <summary>
/// The sprites' pixels, made for the size at which they're seen. All files are rasterised in the background;
/// what is drawn before its turn is made at once. Sprites seen much larger or smaller get pixels of their own.
/// </summary>
public sealed class ArtStore
{
    const int Levels = 4, Normal = 1;
    const float Largest = 4000;

    readonly ConcurrentQueue<(Sprite Sprite, int Level, Bitmap Bitmap)> finished = new();
    readonly ConcurrentDictionary<(Sprite, int), Lazy<Bitmap>> making = new();
    readonly Lazy<PagePacker> packer;
    readonly Action<string> report;
    readonly ArtCache cache;
    readonly CancellationTokenSource stop = new();
    Region?[] regions = new Region?[1024 * Levels];
    bool[] asked = new bool[1024 * Levels];
    readonly ConcurrentDictionary<string, bool> atlases = new();
    volatile bool isReady;

    /// <summary>The scale is pixels per stage unit.</summary>
    public ArtStore(float scale, Action<string>? report = null)
    {
        Scale = scale;
        cache = new ArtCache(scale);
        this.report = report ?? (_ => { });
        packer = new(MakePacker);
    }

    public float Scale { get; }

    public ArtIndex Index { get; init; } = ArtIndex.Shared;

    /// <summary>The store that this one replaces. Art of events is made for the same events as there.</summary>
    public ArtStore? Follows { init => atlases = new(value?.atlases ?? []); }

    /// <summary>For photographs: every size is made before it's drawn.</summary>
    public bool AtOnce { get; init; }

    internal Ui.GlyphStore Letters { get; } = new();
    public IEnumerable<Page> Pages => packer.Value.Pages.Concat(Letters.Pages);

    /// <summary>For shapes without a picture.</summary>
    public Region White => packer.Value.White;

    /// <summary>
    /// Makes the art in the background, the named sprites first. Usual art goes onto the pages, sorted so that what's drawn together
    /// lies together. Backgrounds and seldom seen art only go to the disk cache, from where they're loaded quickly.
    /// An event's art is left out until some of it is drawn.
    /// </summary>
    public Task Prepare(params string[] first) => Prepare(Task.FromResult(first));

    /// <summary>Like the other `Prepare`, while another task still finds out which sprites come first.</summary>
    public Task Prepare(Task<string[]> first) => Task.Run(async () =>
    {
        var named = (await first).AsParallel()
            .Select(name => Index.TryGet(name, out var sprite) ? (sprite!, Normal, Make(sprite!, Normal)) : default)
            .ToArray();
        try
        {
            foreach (var made in InOrder(Usual).Select(e => (e.Sprite, Normal, Make(e.Sprite, Normal)))) finished.Enqueue(made);
            foreach (var made in named)
                if (made != default) finished.Enqueue(made);
            isReady = true;
            InOrder(Index.Entries.Where(e => !IsUsual(e) && (e.Atlas == null || atlases.ContainsKey(e.Atlas)))).ForAll(Keep);
        }
        catch (OperationCanceledException) { }
    });

    /// <summary>
    /// Names of the backgrounds, and of other art that isn't usual, on the pages from which a frame was drawn. A store that replaces
    /// this one should make them first.
    /// </summary>
    public string[] SeldomIn(DrawList frame)
    {
        var pages = new HashSet<Page>();
        foreach (ref readonly var call in frame.Calls) pages.Add(call.Page);
        return
        [
            .. from entry in Index.Entries
               where !IsUsual(entry) && regions.ElementAtOrDefault(entry.Sprite.Number * Levels + Normal) is { } region
                   && pages.Contains(region.Page)
               select entry.Sprite.Name,
        ];
    }

    // The first picture of an event that is drawn brings the others.
    void Follow(string atlas)
    {
        if (AtOnce || !atlases.TryAdd(atlas, true)) return;
        Task.Run(() =>
        {
            foreach (var entry in Index.Entries.Where(e => e.Atlas == atlas))
                if (!stop.IsCancellationRequested) Keep(entry);
        });
    }

    // Side by side on all cores but one.
    ParallelQuery<ArtIndex.Entry> InOrder(IEnumerable<ArtIndex.Entry> entries) =>
        Partitioner.Create(entries, EnumerablePartitionerOptions.NoBuffering)
            .AsParallel()
            .AsOrdered()
            .WithCancellation(stop.Token)
            .WithMergeOptions(ParallelMergeOptions.NotBuffered)
            .WithDegreeOfParallelism(Math.Clamp(System.Environment.ProcessorCount - 1, 1, 16));

    IEnumerable<ArtIndex.Entry> Usual =>
        Index.Entries.Where(IsUsual)
            .OrderBy(static e => Path.GetDirectoryName(e.File), StringComparer.Ordinal)
            .ThenByDescending(static e => e.Sprite.Size.Y)
            .ThenBy(static e => e.Sprite.Name, StringComparer.Ordinal);

    // Usual art is often seen and smaller than a whole background.
    static bool IsUsual(ArtIndex.Entry entry) => !entry.IsSeldomSeen && entry.Sprite.Size.X * entry.Sprite.Size.Y < 600_000;

    // One page takes all that is usual, if the graphics card can have one so large.
    PagePacker MakePacker()
    {
        const int narrow = 2048, wide = 4096, row = 64;
        const float spare = 1.2f;
        var pixels = Index.Entries.Where(IsUsual).Sum(static e => e.Sprite.Size.X * e.Sprite.Size.Y) * Scale * Scale * spare;
        var width = pixels > narrow * narrow ? wide : narrow;
        return new PagePacker(width, Math.Clamp((int)(pixels / width / row + 1) * row, width / 4, wide));
    }

    public void Stop() => stop.Cancel();

    /// <summary>
    /// Puts art that was made in the background onto the pages, but only about so many pixels, so that no frame takes too long.
    /// Returns true once all usual art is there.
    /// </summary>
    public bool Collect(int pixels = 2_000_000)
    {
        while (pixels > 0 && finished.TryDequeue(out var done))
        {
            Place(done.Sprite, done.Level, done.Bitmap);
            pixels -= done.Bitmap.Width * done.Bitmap.Height;
        }
        return isReady && finished.IsEmpty;
    }

    /// <summary>The pixels of a sprite that is drawn with so many pixels per stage unit of its own size.</summary>
    public Region Get(Sprite sprite, float pixelsPerUnit)
    {
        var level = LevelFor(pixelsPerUnit / Scale);
        Grow(sprite.Number);
        var at = sprite.Number * Levels;
        if (regions[at + level] is { } fitting) return fitting;
        return Find(sprite, level);
    }

    // Called for a size that isn't made yet. Makes the normal size at once, and others in the background.
    Region Find(Sprite sprite, int level)
    {
        var at = sprite.Number * Levels;
        if (Index.EntryOf(sprite)?.Atlas is { } atlas) Follow(atlas);
        if (AtOnce || regions[at + Normal] == null) Place(sprite, AtOnce ? level : Normal, Make(sprite, AtOnce ? level : Normal));
        if (regions[at + level] is { } made) return made;
        if (!asked[at + level])
        {
            asked[at + level] = true;
            Task.Run(() => finished.Enqueue((sprite, level, Make(sprite, level))));
        }
        return regions[at + Normal]!.Value;
    }

    // Half size, as authored, twice and four times the size.
    static int LevelFor(float ratio) => ratio < .45f ? 0 : ratio < 1.4f ? 1 : ratio < 2.8f ? 2 : 3;

    /// <summary>The sprite's pixels in the normal size, for use outside the pages.</summary>
    public Bitmap PixelsOf(Sprite sprite) => Make(sprite, Normal);

    // Returns the sprite's pixels for a level. If another thread is making them already, waits for its result.
    Bitmap Make(Sprite sprite, int level)
    {
        if (sprite.Bitmap is { } pixels) return pixels;
        if (Index.EntryOf(sprite)?.File is not { } file) return Svg.Placeholder(32, 32);
        var key = (sprite, level);
        var made = making.GetOrAdd(key, _ => new Lazy<Bitmap>(() => FromFile(sprite, file, level))).Value;
        making.TryRemove(key, out _);
        return made;
    }

    (int Width, int Height) PixelsOf(Sprite sprite, int level)
    {
        var size = Vector2.Max(sprite.Size * Scale * MathF.Pow(2, level - Normal), new Vector2(2));
        size *= Math.Min(1, Largest / Math.Max(size.X, size.Y));
        return (Math.Max(1, (int)MathF.Ceiling(size.X)), Math.Max(1, (int)MathF.Ceiling(size.Y)));
    }

    Bitmap FromFile(Sprite sprite, string file, int level)
    {
        var (width, height) = PixelsOf(sprite, level);
        try
        {
            var source = File.ReadAllBytes(file);
            if (cache.Load(sprite.Name, source, width, height) is { } known) return known;
            var made = Svg.Rasterise(source, width, height);
            cache.Save(sprite.Name, source, made);
            return made;
        }
        catch (Exception e)
        {
            report($"The art '{sprite.Name}' can't be drawn: {e.Message}");
            return Svg.Placeholder(width, height);
        }
    }

    void Keep(ArtIndex.Entry entry)
    {
        var (width, height) = PixelsOf(entry.Sprite, Normal);
        if (!cache.Has(entry.Sprite.Name, File.ReadAllBytes(entry.File), width, height)) FromFile(entry.Sprite, entry.File, Normal);
    }

    void Place(Sprite sprite, int level, Bitmap bitmap)
    {
        Grow(sprite.Number);
        ref var region = ref regions[sprite.Number * Levels + level];
        region ??= packer.Value.Add(bitmap.Width, bitmap.Height, bitmap.Pixels);
    }

    void Grow(int number)
    {
        if ((number + 1) * Levels <= regions.Length) return;
        var size = Math.Max((number + 1) * Levels, regions.Length * 2);
        Array.Resize(ref regions, size);
        Array.Resize(ref asked, size);
    }
}
