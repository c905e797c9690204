using System.Security.Cryptography;

namespace Glintmoor.Whole;

/// What a kill leaves on a player's disk at one moment, but for logs and half-written files.
sealed class Save : IEquatable<Save>
{
    static readonly string[] ignored = [".log", ".next", ".last", "running"];

    readonly Dictionary<string, byte[]> files;
    readonly string mark;

    Save(string folder)
    {
        files = Directory.EnumerateFiles(folder, "*", SearchOption.AllDirectories)
            .Where(static f => !Array.Exists(ignored, f.EndsWith) && !f.Contains("analytics"))
            .ToDictionary(f => Path.GetRelativePath(folder, f), Read);
        mark = Convert.ToHexString(SHA256.HashData([.. files.OrderBy(static f => f.Key).SelectMany(static f => SHA256.HashData(f.Value))]));
    }

    /// A kill takes all files at one moment, so nothing may change while they're read.
    public static Save On(string folder)
    {
        for (var tries = 1000; ; tries--)
            try
            {
                var save = new Save(folder);
                if (save.Equals(new Save(folder))) return save;
            }
            catch (IOException) when (tries > 0) { }
    }

    /// Nothing else is left there.
    public void Put(string folder)
    {
        if (Directory.Exists(folder)) Directory.Delete(folder, true);
        Directory.CreateDirectory(folder);
        foreach (var (name, content) in files)
        {
            var file = Path.Combine(folder, name);
            Directory.CreateDirectory(Path.GetDirectoryName(file)!);
            File.WriteAllBytes(file, content);
        }
    }

    /// Nobody who writes meanwhile is held up.
    static byte[] Read(string file)
    {
        using var stream = new FileStream(file, FileMode.Open, FileAccess.Read, FileShare.ReadWrite | FileShare.Delete);
        var content = new MemoryStream();
        stream.CopyTo(content);
        return content.ToArray();
    }

    public bool Equals(Save? other) => mark == other?.mark;
    public override bool Equals(object? other) => Equals(other as Save);
    public override int GetHashCode() => mark.GetHashCode();
}
