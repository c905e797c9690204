using System.Text.Json;
using System.Text.Json.Nodes;
using Glintmoor.Engine;

namespace Glintmoor.Services.Foundation;

/// <summary>A folder for files that bring something to players. Each is read once, and then lies in "delivered".</summary>
public sealed class Letterbox
{
    const long LongestLetter = 1 << 20;
    readonly Store store;
    readonly string? folder;

    sealed class Taken
    {
        public string Id { get; set; } = "";
    }

    public Letterbox(Store store, string? home, string name)
    {
        this.store = store;
        if (home == null) return;
        folder = Path.Combine(home, "services", name);
        Directory.CreateDirectory(folder);
    }

    /// <summary>Calls `take` for each thing in the new files. A file is only moved once its things are stored, so that none is lost or comes twice.</summary>
    public void TakeIn(Action<string, JsonObject> take)
    {
        if (folder == null) return;
        try
        {
            foreach (var file in Directory.GetFiles(folder, "*.json").Order()) TakeIn(file, take);
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            Log.Warning($"'{folder}' can't be read: {e.Message}");
        }
    }

    void TakeIn(string path, Action<string, JsonObject> take)
    {
        var file = new FileInfo(path);
        var id = $"{Path.GetFileNameWithoutExtension(path)}-{file.LastWriteTimeUtc.Ticks:x}";
        if (Read(file) is not { } letters)
        {
            Log.Warning($"'{path}' holds no letter that can be read.");
            File.Move(path, path + ".unreadable", true);
            return;
        }
        store.Do(() =>
        {
            if (store.All<Taken>("letters").FindById(folder + id) != null) return true;
            foreach (var (i, letter) in letters.Index()) take($"{id}-{i}", letter);
            store.All<Taken>("letters").Upsert(new Taken { Id = folder + id });
            return true;
        });
        var delivered = Directory.CreateDirectory(Path.Combine(folder!, "delivered")).FullName;
        File.Move(path, Path.Combine(delivered, id + ".json"), true);
    }

    static JsonObject[]? Read(FileInfo file)
    {
        if (file.Length > LongestLetter) return null;
        try
        {
            return JsonNode.Parse(File.ReadAllText(file.FullName)) switch
            {
                JsonObject one => [one],
                JsonArray many when many.All(static l => l is JsonObject) => [.. many.Cast<JsonObject>()],
                _ => null,
            };
        }
        catch (JsonException) { return null; }
    }

    /// <summary>Reads a value as a text, since files may hold numbers as texts and the other way round.</summary>
    public static string Text(JsonObject letter, string key) => letter[key]?.ToString() ?? "";
}
