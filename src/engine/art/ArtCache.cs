using System.IO.Hashing;
using System.Security.Cryptography;

namespace Glintmoor.Engine.Art;

/// <summary>Pixels of earlier starts and their checksum, one file for each sprite and size. Its name holds a hash of the art it was made from.</summary>
sealed class ArtCache
{
    const string Version = "3";
    const int KeptScales = 4;

    // Bytes that stay free on the disk, since the player's save needs room, too.
    const long Spare = 100 << 20;

    readonly string folder;

    public ArtCache(float scale)
    {
        var home = System.Environment.GetFolderPath(
            System.Environment.SpecialFolder.LocalApplicationData, System.Environment.SpecialFolderOption.DoNotVerify);
        var all = Path.Combine(home, "Glintmoor", "art");
        folder = Path.Combine(all, FormattableString.Invariant($"{Version}-{scale:0.###}"));
        Quietly(() =>
        {
            Directory.CreateDirectory(folder);
            Directory.SetLastWriteTimeUtc(folder, DateTime.UtcNow);
            foreach (var old in new DirectoryInfo(all).GetDirectories().OrderByDescending(d => d.LastWriteTimeUtc).Skip(KeptScales))
                old.Delete(true);
        });
    }

    static string Plain(string name) => name.Replace('/', '_');

    string FileOf(string name, byte[] source, int width, int height) =>
        Path.Combine(folder, $"{Plain(name)}.{width}x{height}.{Convert.ToHexString(SHA256.HashData(source), 0, 8)}");

    public bool Has(string name, byte[] source, int width, int height) => File.Exists(FileOf(name, source, width, height));

    public Bitmap? Load(string name, byte[] source, int width, int height)
    {
        try
        {
            using var file = File.OpenHandle(FileOf(name, source, width, height));
            var (pixels, check) = (new byte[width * height * 4], new byte[sizeof(ulong)]);
            // Power cuts leave files of the right length that hold nothing.
            return RandomAccess.Read(file, pixels, 0) == pixels.Length && RandomAccess.Read(file, check, pixels.Length) == check.Length
                && XxHash3.Hash(pixels).AsSpan().SequenceEqual(check) ? new Bitmap(width, height, pixels) : null;
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException) { return null; }
    }

    public void Save(string name, byte[] source, Bitmap bitmap) => Quietly(() =>
    {
        if (!HasRoom()) return;
        var file = FileOf(name, source, bitmap.Width, bitmap.Height);
        var partial = $"{file}.{System.Environment.ProcessId}-{System.Environment.CurrentManagedThreadId}";
        using (var written = File.Create(partial))
        {
            written.Write(bitmap.Pixels);
            written.Write(XxHash3.Hash(bitmap.Pixels));
        }
        File.Move(partial, file, true);
        // The comparison leaves out files that other threads are still writing: their extension isn't a hash.
        foreach (var outdated in Directory.GetFiles(folder, $"{Plain(name)}.{bitmap.Width}x{bitmap.Height}.*"))
            if (outdated != file && Path.GetExtension(outdated).Length == Path.GetExtension(file).Length) File.Delete(outdated);
    });

    bool HasRoom()
    {
        try { return new DriveInfo(folder).AvailableFreeSpace > Spare; }
        // On Windows `DriveInfo` refuses folders of other machines. They may well have room.
        catch (ArgumentException) { return true; }
    }

    // A full or protected disk only costs time at the next start.
    static void Quietly(Action action)
    {
        try { action(); }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException) { }
    }
}
