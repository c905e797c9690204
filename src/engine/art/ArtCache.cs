using System.Security.Cryptography;

namespace Glintmoor.Engine.Art;

/// Pixels of earlier starts, one file for each sprite and size. Its name holds a hash of the art it was made from.
sealed class ArtCache
{
    const string Version = "2";
    const int KeptScales = 4;

    readonly string folder;

    public ArtCache(float scale)
    {
        var all = Path.Combine(System.Environment.GetFolderPath(System.Environment.SpecialFolder.LocalApplicationData, System.Environment.SpecialFolderOption.Create), "Glintmoor", "art");
        folder = Path.Combine(all, FormattableString.Invariant($"{Version}-{scale:0.###}"));
        Quietly(() =>
        {
            Directory.CreateDirectory(folder);
            Directory.SetLastWriteTimeUtc(folder, DateTime.UtcNow);
            foreach (var old in new DirectoryInfo(all).GetDirectories().OrderByDescending(d => d.LastWriteTimeUtc).Skip(KeptScales)) old.Delete(true);
        });
    }

    string FileOf(string name, byte[] source, int width, int height) =>
        Path.Combine(folder, $"{name}.{width}x{height}.{Convert.ToHexString(SHA256.HashData(source), 0, 8)}");

    public bool Has(string name, byte[] source, int width, int height) => File.Exists(FileOf(name, source, width, height));

    public Bitmap? Load(string name, byte[] source, int width, int height)
    {
        try
        {
            var pixels = File.ReadAllBytes(FileOf(name, source, width, height));
            return pixels.Length == width * height * 4 ? new Bitmap(width, height, pixels) : null;
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException) { return null; }
    }

    public void Save(string name, byte[] source, Bitmap bitmap) => Quietly(() =>
    {
        var file = FileOf(name, source, bitmap.Width, bitmap.Height);
        var partial = $"{file}.{System.Environment.ProcessId}-{System.Environment.CurrentManagedThreadId}";
        File.WriteAllBytes(partial, bitmap.Pixels);
        File.Move(partial, file, true);
        foreach (var outdated in Directory.GetFiles(folder, $"{name}.{bitmap.Width}x{bitmap.Height}.*"))
            if (outdated != file && Path.GetExtension(outdated).Length == Path.GetExtension(file).Length) File.Delete(outdated);
    });

    /// A full or protected disk only costs time at the next start.
    static void Quietly(Action action)
    {
        try { action(); }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException) { }
    }
}
