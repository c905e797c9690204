using System.Security.Cryptography;
using System.Text;
using System.Text.Json;

namespace Glintmoor.Engine;

/// <summary>
/// The preferences on disk, twice: damage to one file loses nothing. A write goes to a copy that then takes the first
/// one's place, so a crash leaves the old state or the new one. What a newer version has added stays in the file.
/// </summary>
public sealed class PreferenceFile(string path)
{
    const int CheckLength = 16, Tries = 10, InUse = unchecked((int)0x80070020);
    const string Check = "{\"check\":\"", Unchecked = "{\"int\":";
    const UnixFileMode OwnerOnly = UnixFileMode.UserRead | UnixFileMode.UserWrite;

    readonly List<string> unreadable = [];
    readonly string aside = $".unreadable-{DateTime.UtcNow:yyyyMMddHHmmssfff}";

    string Next => path + ".next";
    string Second => path + ".last";

    /// <summary>Path of the player's damaged file, if `Load` found no undamaged one; else null.</summary>
    public string? Lost { get; private set; }

    /// <summary>
    /// The newest whole state. If none is left, whatever can still be read: better a wrong number than all levels lost.
    /// What is damaged is put aside, never overwritten.
    /// </summary>
    public Dictionary<string, object> Load()
    {
        Dictionary<string, object>? found = null, rest = null;
        foreach (var candidate in new[] { path, Next, Second })
        {
            if (!File.Exists(candidate)) continue;
            try
            {
                var bytes = ReadWhole(candidate);
                var values = Read(bytes);
                if (IsWhole(bytes))
                {
                    found = values;
                    break;
                }
                if (values.Count > (rest?.Count ?? 0)) rest = values;
                throw new InvalidDataException("its check doesn't match.");
            }
            catch (Exception e)
            {
                // `Next` is damaged if a write was cut off. The state before is still in the other files.
                if (candidate == Next) continue;
                Log.Error($"'{Path.GetFileName(candidate)}' can't be read and is kept aside: {e.Message}");
                unreadable.Add(candidate);
            }
        }
        if (found == null) Lost = unreadable.Select(f => f + aside).FirstOrDefault();
        try
        {
            // What could be read is saved at once, or it would be lost if this run ends without saving.
            if (found == null && rest != null) Save(rest);
            else PutAside();
        }
        catch (Exception e) { Log.Error($"The unreadable preferences can't be put aside yet: {e.Message}"); }
        return found ?? rest ?? [];
    }

    // Tries again while another program, such as a backup, holds the file for a moment: that isn't damage.
    static byte[] ReadWhole(string file)
    {
        for (var left = Tries; ; left--)
            try { return File.ReadAllBytes(file); }
            catch (IOException) when (left > 0) { Thread.Sleep(50); }
    }

    void PutAside()
    {
        while (unreadable.Count > 0)
        {
            if (File.Exists(unreadable[0])) File.Move(unreadable[0], unreadable[0] + aside, true);
            unreadable.RemoveAt(0);
        }
    }

    public void Save(IEnumerable<KeyValuePair<string, object>> values)
    {
        Directory.CreateDirectory(Path.GetDirectoryName(path)!);
        var bytes = Write(values);
        Patiently(() => Put(Next, bytes, true));
        // Damaged files stay in their places until `Next` is whole: on a full disk, the next start reads them again.
        PutAside();
        Patiently(() => File.Move(Next, path, true));
        Patiently(() => Put(Second, bytes, false));
    }

    // Tries again while another program, such as a virus scanner, reads the file: Windows can't replace it then.
    // After other errors, such as a full disk, another try wouldn't help.
    static void Patiently(Action write)
    {
        for (var left = Tries; ; left--)
            try
            {
                write();
                return;
            }
            catch (Exception e) when (left > 0 && IsHeld(e)) { Thread.Sleep(50); }
    }

    static bool IsHeld(Exception e) => OperatingSystem.IsWindows() && (e is UnauthorizedAccessException || e.HResult == InUse);

    static void Put(string file, byte[] bytes, bool toDisk)
    {
        // `FileShare.Read` lets other programs, such as a backup, read the file meanwhile.
        var options = new FileStreamOptions { Mode = FileMode.Create, Access = FileAccess.Write, Share = FileShare.Read };
        if (!OperatingSystem.IsWindows()) options.UnixCreateMode = OwnerOnly;
        using var stream = new FileStream(file, options);
        stream.Write(bytes);
        stream.Flush(toDisk);
    }

    /// <summary>Deletes all files of the preferences, also the copies and the damaged ones.</summary>
    public void Delete()
    {
        var folder = Path.GetDirectoryName(path)!;
        if (!Directory.Exists(folder)) return;
        foreach (var file in Directory.GetFiles(folder, Path.GetFileName(path) + "*")) File.Delete(file);
    }

    // ---- Its text: a check, then the entries by their kind ----

    static readonly string[] known = ["int", "float", "text"];

    // An entry of a kind or size that this version doesn't know.
    sealed record Foreign(string Kind, JsonElement Value);

    static string CheckOf(ReadOnlySpan<byte> content) => Convert.ToHexString(SHA256.HashData(content))[..CheckLength];

    // Older versions wrote no check.
    static bool IsWhole(ReadOnlySpan<byte> bytes) => bytes.StartsWith(Encoding.UTF8.GetBytes(Unchecked))
        || bytes.StartsWith(Encoding.UTF8.GetBytes(Check))
            && Encoding.ASCII.GetString(bytes.Slice(Check.Length, CheckLength)) == CheckOf(bytes[(Check.Length + CheckLength)..]);

    static Dictionary<string, object> Read(byte[] bytes)
    {
        var values = new Dictionary<string, object>();
        using var json = JsonDocument.Parse(bytes);
        foreach (var kind in json.RootElement.EnumerateObject())
            if (kind.Value.ValueKind == JsonValueKind.Object)
                foreach (var entry in kind.Value.EnumerateObject())
                    values[entry.Name] = (kind.Name, entry.Value.ValueKind) switch
                    {
                        ("int", JsonValueKind.Number) when entry.Value.TryGetInt32(out var number) => number,
                        ("float", JsonValueKind.Number) => entry.Value.GetSingle(),
                        ("text", JsonValueKind.String) => entry.Value.GetString()!,
                        _ => new Foreign(kind.Name, entry.Value.Clone()),
                    };
        return values;
    }

    static byte[] Write(IEnumerable<KeyValuePair<string, object>> values)
    {
        var kinds = values.ToLookup(static e => KindOf(e.Value));
        var bytes = new MemoryStream();
        using (var json = new Utf8JsonWriter(bytes))
        {
            json.WriteStartObject();
            json.WriteString("check", new string('0', CheckLength));
            foreach (var kind in known.Union(kinds.Select(static k => k.Key)))
            {
                json.WriteStartObject(kind);
                foreach (var (key, value) in kinds[kind]) Put(json, key, value);
                json.WriteEndObject();
            }
            json.WriteEndObject();
        }
        var whole = bytes.ToArray();
        Encoding.ASCII.GetBytes(CheckOf(whole.AsSpan(Check.Length + CheckLength)), whole.AsSpan(Check.Length));
        return whole;
    }

    static string KindOf(object value) =>
        value switch { int => known[0], float => known[1], Foreign foreign => foreign.Kind, _ => known[2] };

    static void Put(Utf8JsonWriter json, string key, object value)
    {
        switch (value)
        {
            case int number: json.WriteNumber(key, number); break;
            case float number when float.IsFinite(number): json.WriteNumber(key, number); break;
            case string text: json.WriteString(key, text); break;
            case Foreign foreign:
                json.WritePropertyName(key);
                foreign.Value.WriteTo(json);
                break;
        }
    }
}
