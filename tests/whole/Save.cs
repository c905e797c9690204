using System.Security.Cryptography;

namespace Glintmoor.Whole;

/// <summary>What a kill leaves on a player's disk at one moment, but for logs and half-written files.</summary>
sealed class Save : IEquatable<Save>
{
    static readonly string[] ignored = [".log", ".next", ".last", "running"];

    readonly Dictionary<string, Content> files;
    readonly string mark;

    Save(string folder, Save? before)
    {
        files = Directory.EnumerateFiles(folder, "*", SearchOption.AllDirectories)
            .Where(static f => !Array.Exists(ignored, f.EndsWith) && !f.Contains("analytics"))
            .Select(f => (Name: Path.GetRelativePath(folder, f), File: f))
            .ToDictionary(static f => f.Name, f => Content.Of(f.File, before?.files.GetValueOrDefault(f.Name)));
        mark = string.Join('\n', files.OrderBy(static f => f.Key, StringComparer.Ordinal).Select(static f => $"{f.Key} {f.Value.Hash}"));
    }

    /// <summary>
    /// Reads the folder again until nothing has changed meanwhile, since a kill takes all
    /// files at one moment. Files that haven't changed since `before` aren't read again.
    /// </summary>
    public static Save On(string folder, Save? before = null)
    {
        for (var tries = 1000; ; tries--)
            try
            {
                var save = new Save(folder, before);
                if (save.Equals(new Save(folder, save))) return save;
                before = save;
            }
            catch (IOException) when (tries > 0) { }
    }

    /// <summary>Replaces everything in the folder by these files.</summary>
    public void Put(string folder)
    {
        Directory.CreateDirectory(folder);
        foreach (var file in Directory.GetFiles(folder, "*", SearchOption.AllDirectories)) File.Delete(file);
        foreach (var (name, content) in files)
        {
            var file = Path.Combine(folder, name);
            Directory.CreateDirectory(Path.GetDirectoryName(file)!);
            File.WriteAllBytes(file, content.Bytes);
        }
    }

    public bool Equals(Save? other) => mark == other?.mark;
    public override bool Equals(object? other) => Equals(other as Save);
    public override int GetHashCode() => mark.GetHashCode();

    // A file's content. `HasRested` tells that it was written a while ago, so that its time of writing shows every later change.
    sealed record Content(byte[] Bytes, string Hash, DateTime Written, bool HasRested)
    {
        static readonly TimeSpan rest = TimeSpan.FromMilliseconds(50);

        public static Content Of(string file, Content? before)
        {
            var (written, now) = (File.GetLastWriteTimeUtc(file), DateTime.UtcNow);
            if (before is { HasRested: true } && before.Written == written) return before;
            // The game may go on writing the file meanwhile.
            using var stream = new FileStream(file, FileMode.Open, FileAccess.Read, FileShare.ReadWrite | FileShare.Delete);
            var bytes = new MemoryStream();
            stream.CopyTo(bytes);
            // Windows doesn't update the time of writing while a file is open.
            var hasRested = written < now - rest && !OperatingSystem.IsWindows();
            return new(bytes.ToArray(), Convert.ToHexString(SHA256.HashData(bytes.ToArray())), written, hasRested);
        }
    }
}
