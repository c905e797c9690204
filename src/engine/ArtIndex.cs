/*
 * Finds pictures by name without drawing them. Read walks a folder, derives each name from the
 * path, and lets Head and Describe take size and borders from the start of the file. The result is
 * a frozen dictionary that no longer changes, so a file added later isn't seen. Shared does this
 * once for the game's art, on first use; Read can index another folder separately.
 */
using System.Collections.Frozen;
using System.Globalization;
using System.Numerics;
using System.Text.RegularExpressions;

namespace Glintmoor.Engine;

/// <summary>
/// Every SVG file under assets/art by its name, with the size and borders that stand in its first element.
/// The folders within "seasons" are atlases, one for each event. As all have pictures of the same names, theirs
/// begin with the folder: "frost/icon".
/// </summary>
public sealed partial class ArtIndex
{
    const string Atlases = "seasons";
    static readonly Lazy<ArtIndex> shared = new(() => Read(Assets.Folder("art")));
    readonly FrozenDictionary<string, Entry> entries;

    ArtIndex(Dictionary<string, Entry> entries) => this.entries = entries.ToFrozenDictionary();

    public static ArtIndex Shared => shared.Value;

    public IEnumerable<Entry> Entries => entries.Values;

    /// <summary>
    /// On an unknown name it returns false and sets sprite to null.
    /// </summary>
    public bool TryGet(string name, out Sprite? sprite)
    {
        var found = entries.TryGetValue(name, out var entry);
        sprite = entry?.Sprite;
        return found;
    }

    /// <summary>
    /// The name alone isn't enough: a sprite made elsewhere under an indexed name gives null,
    /// unless it equals the indexed one.
    /// </summary>
    internal Entry? EntryOf(Sprite sprite) => entries.TryGetValue(sprite.Name, out var entry) && entry.Sprite == sprite ? entry : null;

    public static ArtIndex Read(string folder)
    {
        var found = new Dictionary<string, Entry>();
        // The system lists files in no fixed order. Sorting makes the index, and the name reported
        // for a duplicate, the same everywhere.
        foreach (var file in Directory.EnumerateFiles(folder, "*.svg", SearchOption.AllDirectories).Order(StringComparer.Ordinal))
        {
            var way = Path.GetRelativePath(folder, file).Split(Path.DirectorySeparatorChar);
            // Matches just three parts: seasons/frost/icon.svg gives the atlas frost and the name
            // frost/icon. A file deeper down gets no atlas and is called by its file name alone.
            var atlas = way is [Atlases, var own, _] ? own : null;
            var name = (atlas == null ? "" : atlas + "/") + Path.GetFileNameWithoutExtension(file);
            // Other folders aren't part of the name, so equal file names in two of them stop the
            // reading here.
            if (!found.TryAdd(name, new Entry(Describe(name, Head(file)), file) { IsSeldomSeen = way.Length > 2, Atlas = atlas }))
                throw new InvalidDataException($"Two pictures are called '{name}'.");
        }
        return new ArtIndex(found);
    }

    /// <summary>
    /// Returns the text from &lt;svg up to the next &gt;, so that attributes of later elements
    /// can't match. Only the first 600 characters are read; if the tag doesn't end within them, all
    /// of them are returned.
    /// </summary>
    static string Head(string file)
    {
        using var reader = new StreamReader(file);
        var buffer = new char[600];
        var head = new string(buffer, 0, reader.Read(buffer));
        // Skips an XML declaration, whose own > would otherwise end the search too early. Without
        // <svg the search starts at 0.
        var start = Math.Max(0, head.IndexOf("<svg", StringComparison.Ordinal));
        var end = head.IndexOf('>', start);
        return end < 0 ? head : head[start..end];
    }

    static Sprite Describe(string name, string head)
    {
        var box = Numbers(ViewBox().Match(head).Groups[1].Value);
        // Without a viewBox of four numbers the picture counts as 128 by 128. A missing or
        // unreadable width or height, such as 100%, falls back to this size.
        var view = box.Length == 4 ? new Vector2(box[2], box[3]) : new Vector2(128);
        var width = Number(Width().Match(head).Groups[1].Value, view.X);
        var height = Number(Height().Match(head).Groups[1].Value, view.Y);
        var border = Numbers(Border().Match(head).Groups[1].Value);
        // Borders are written in units of the viewBox and must be scaled to the size. A viewBox 64
        // wide with a width of 128 gives 2, so a border of 8 becomes 16. The factors alternate
        // between X and Y, as the borders do.
        var scale = new Vector2(width, height) / view;
        return new Sprite
        {
            Name = name,
            Size = new(width, height),
            Border = border.Length == 4
                ? new Vector4(border[0], border[1], border[2], border[3]) * new Vector4(scale, scale.X, scale.Y)
                : default,
        };
    }

    /// <summary>
    /// An unreadable part becomes 0 instead of vanishing, so the count of four still holds.
    /// </summary>
    static float[] Numbers(string text) =>
        text.Split([' ', ','], StringSplitOptions.RemoveEmptyEntries).Select(t => Number(t, 0)).ToArray();

    static float Number(string text, float otherwise) =>
        float.TryParse(text.Replace("px", ""), NumberStyles.Float, CultureInfo.InvariantCulture, out var value) ? value : otherwise;

    [GeneratedRegex("viewBox=\"([^\"]+)\"")] private static partial Regex ViewBox();
    /// <summary>
    /// The space before the name keeps stroke-width from matching; the height below needs it
    /// likewise.
    /// </summary>
    [GeneratedRegex("\\swidth=\"([^\"]+)\"")] private static partial Regex Width();
    [GeneratedRegex("\\sheight=\"([^\"]+)\"")] private static partial Regex Height();
    [GeneratedRegex("data-border=\"([^\"]+)\"")] private static partial Regex Border();

    public sealed record Entry(Sprite Sprite, string File)
    {
        /// <summary>True for files in a folder within a folder, such as the art of events.</summary>
        public bool IsSeldomSeen { get; init; }

        /// <summary>The event that the picture belongs to, or null.</summary>
        public string? Atlas { get; init; }
    }
}
