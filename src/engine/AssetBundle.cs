/*
 * Packs named files into a zip in memory and reads them back one at a time. `Pack` makes the bytes
 * that the constructor takes. The entries stay compressed until `Read` unpacks one, and each call
 * unpacks anew.
 */
using System.IO.Compression;
using System.IO.Hashing;

namespace Glintmoor.Engine;

/// <summary>Many files in one, read by their exact names.</summary>
public sealed class AssetBundle
{
    readonly ZipArchive archive;
    readonly Lock gate = new();

    public AssetBundle(byte[] bytes) => archive = new ZipArchive(new MemoryStream(bytes), ZipArchiveMode.Read);

    public IEnumerable<string> Names => archive.Entries.Select(e => e.FullName);

    public static AssetBundle Load(string path) => new(File.ReadAllBytes(path));
    public static async Task<AssetBundle> LoadAsync(string path) => new(await File.ReadAllBytesAsync(path));

    public byte[]? Read(string name)
    {
        // All entries read from one stream underneath, so two threads reading at once would move
        // each other's position.
        lock (gate)
        {
            if (archive.GetEntry(name) is not { } entry) return null;
            using var stream = entry.Open();
            using var read = new MemoryStream();
            stream.CopyTo(read);
            var bytes = read.ToArray();
            return Crc32.HashToUInt32(bytes) == entry.Crc32 ? bytes : throw new InvalidDataException($"'{name}' is damaged.");
        }
    }

    /// <summary>The same files give the same bytes.</summary>
    public static byte[] Pack(IEnumerable<(string Name, byte[] Bytes)> files)
    {
        using var packed = new MemoryStream();
        // Must be disposed before `ToArray`, since the zip's directory is written only then;
        // `true` keeps `packed` open for that.
        using (var archive = new ZipArchive(packed, ZipArchiveMode.Create, true))
            foreach (var (name, bytes) in files)
            {
                var entry = archive.CreateEntry(name, CompressionLevel.Optimal);
                // Without a fixed time, the current one would go into the bytes.
                entry.LastWriteTime = new DateTimeOffset(2000, 1, 1, 0, 0, 0, TimeSpan.Zero);
                using var stream = entry.Open();
                stream.Write(bytes);
            }
        return packed.ToArray();
    }
}
