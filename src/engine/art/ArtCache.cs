using System.Security.Cryptography;
using System.Text;

namespace Glintmoor.Engine.Art;

/// Rasterised art of an earlier start, kept under a hash of all files and the scale.
sealed class ArtCache(float scale)
{
    const int Version = 1;

    static string Folder => Path.Combine(System.Environment.GetFolderPath(System.Environment.SpecialFolder.LocalApplicationData, System.Environment.SpecialFolderOption.Create), "Glintmoor", "art");

    readonly Lazy<string> file = new(() => Path.Combine(Folder, $"{Hash(scale)}.art"));

    static string Hash(float scale)
    {
        using var hash = IncrementalHash.CreateHash(HashAlgorithmName.SHA256);
        hash.AppendData(Encoding.UTF8.GetBytes($"{Version} {scale:0.###}"));
        foreach (var entry in ArtIndex.Shared.Entries.OrderBy(e => e.Sprite.Name, StringComparer.Ordinal)) hash.AppendData(File.ReadAllBytes(entry.File));
        return Convert.ToHexString(hash.GetHashAndReset())[..24];
    }

    public List<(string, Bitmap)>? Load()
    {
        try
        {
            if (!File.Exists(file.Value)) return null;
            using var reader = new BinaryReader(new FileStream(file.Value, FileMode.Open, FileAccess.Read, FileShare.Read, 1 << 20));
            var found = new List<(string, Bitmap)>(reader.ReadInt32());
            for (var left = found.Capacity; left > 0; left--)
            {
                var (name, width, height) = (reader.ReadString(), reader.ReadInt32(), reader.ReadInt32());
                var pixels = reader.ReadBytes(width * height * 4);
                if (pixels.Length != width * height * 4) return null;
                found.Add((name, new Bitmap(width, height, pixels)));
            }
            return found;
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException) { return null; }
    }

    /// Older files go: one window size is usual, a few are enough.
    public void Save(IReadOnlyCollection<(string Name, Bitmap Bitmap)> art)
    {
        try
        {
            Directory.CreateDirectory(Folder);
            var partial = $"{file.Value}.{System.Environment.ProcessId}";
            using (var writer = new BinaryWriter(new FileStream(partial, FileMode.Create, FileAccess.Write, FileShare.None, 1 << 20)))
            {
                writer.Write(art.Count);
                foreach (var (name, bitmap) in art)
                {
                    writer.Write(name);
                    writer.Write(bitmap.Width);
                    writer.Write(bitmap.Height);
                    writer.Write(bitmap.Pixels);
                }
            }
            File.Move(partial, file.Value, true);
            foreach (var old in new DirectoryInfo(Folder).GetFiles("*.art").OrderByDescending(f => f.LastWriteTimeUtc).Skip(4)) old.Delete();
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException) { }
    }
}
