using System.Text;
using System.Text.Json.Nodes;
using Glintmoor.Engine;

namespace Glintmoor.Device;

/// <summary>A place in the shared tree as it was at one moment.</summary>
public sealed class DataSnapshot(string key, JsonNode? node)
{
    public string Key { get; } = key;
    public bool Exists => node != null;
    public IEnumerable<DataSnapshot> Children => node is JsonObject map ? map.Select(static c => new DataSnapshot(c.Key, c.Value)) : [];

    /// <summary>Whole numbers are long, others double. A place with children has no value of its own.</summary>
    public object? Value => node is not JsonValue value ? null
        : value.TryGetValue(out bool truth) ? truth
        : value.TryGetValue(out long whole) ? whole
        : value.TryGetValue(out double number) ? number
        : value.TryGetValue(out string? text) ? text : null;

    public DataSnapshot Child(string path)
    {
        var (place, name) = (node, Key);
        foreach (var part in path.Split('/')) (place, name) = ((place as JsonObject)?[part], part);
        return new(name, place);
    }

    public bool HasChild(string path) => Child(path).Exists;
}

public enum TreeEvent { ValueChanged, ChildAdded, ChildChanged, ChildRemoved }

/// <summary>A tree of values that all players share. Listeners get each change within moments. Paths are names with "/" between them.</summary>
public interface IRealtimeTree
{
    string Url { get; set; }
    Task<DataSnapshot> Get(string path);

    /// <summary>Writes a value. Null deletes it.</summary>
    Task Set(string path, JsonNode? value);

    /// <summary>
    /// Replaces the value at `path` with the result of `change`. If another player
    /// wrote meanwhile, `change` is called again with the new value.
    /// </summary>
    Task<DataSnapshot> Change(string path, Func<JsonNode?, JsonNode?> change);

    /// <summary>The value at `path` is deleted when this game is gone, even after a crash.</summary>
    Task RemoveOnDisconnect(string path);

    /// <summary>
    /// A new listener for `ChildAdded` first gets all children that are there. The
    /// path ".info/connected" tells whether there's a connection.
    /// </summary>
    void Listen(string path, TreeEvent kind, Action<DataSnapshot> listener);
    void Unlisten(string path, TreeEvent kind, Action<DataSnapshot> listener);
}

/// <summary>The shared tree over the network. While there are listeners, one request stays open, which is answered as soon as something has changed.</summary>
public sealed class RealtimeTree : IRealtimeTree
{
    public const string Connected = ".info/connected";
    const double LongestQuestion = 20, Pause = .25, LongestPause = 30;

    sealed record Answer(string? result, string? reason, JsonNode? value, string? stamp, Dictionary<string, Place>? changes);
    sealed record Place(string stamp, JsonNode? value);

    // A listener, and what it listens for. `IsNew` until it has been told a first value.
    sealed class Ear(TreeEvent kind, Action<DataSnapshot> listener)
    {
        public readonly TreeEvent Kind = kind;
        public readonly Action<DataSnapshot> Listener = listener;
        public bool IsNew = true;
    }

    // A path with listeners, and the value that they were last told.
    sealed class Known
    {
        public string Stamp = "";
        public JsonNode? Value;
        public readonly List<Ear> Ears = [];
    }

    readonly Dictionary<string, Known> places = [];
    readonly string session = Guid.NewGuid().ToString("N");
    readonly bool isTicked = !World.Current.HasMachine;
    IRealtimeTree? own;
    WebRequest? question;
    bool isListening;

    public static IRealtimeTree Current
    {
        get => World.Current.Get<RealtimeTree>() is var tree ? tree.own ?? tree : null!;
        set => World.Current.Get<RealtimeTree>().own = value;
    }

    public string Url { get; set; } = "";

    public async Task<DataSnapshot> Get(string path) => new(Name(path), (await Ask("/read", new { path })).value);
    public Task Set(string path, JsonNode? value) => Ask("/write", new { path, value });
    public Task RemoveOnDisconnect(string path) => Ask("/leave", new { path, session });

    public async Task<DataSnapshot> Change(string path, Func<JsonNode?, JsonNode?> change)
    {
        var found = await Ask("/read", new { path });
        while (true)
        {
            var value = change(found.value?.DeepClone());
            found = await Ask("/swap", new { path, value, found.stamp });
            if (found.result == "success") return new(Name(path), value);
        }
    }

    static string Name(string path) => path[(path.LastIndexOf('/') + 1)..];

    async Task<Answer> Ask(string operation, object about)
    {
        using var request = Post(operation, about);
        await Wait.Until(() => request.IsDone);
        return Read(request);
    }

    WebRequest Post(string operation, object about)
    {
        var body = Encoding.UTF8.GetBytes(Json.Write(about));
        return new WebRequest("POST", Url + operation, body, [new("Content-Type", "application/json")]).Send();
    }

    static Answer Read(WebRequest request)
    {
        if (request.Error != null) throw new IOException($"The shared tree doesn't answer: {request.Error}");
        try
        {
            if (Json.Read<Answer>(request.ReplyText) is { result: "success" or "changed" } answer) return answer;
        }
        catch (System.Text.Json.JsonException) { }
        throw new IOException("The shared tree refuses, or answers nonsense.");
    }

    // ---- Listening ----

    public void Listen(string path, TreeEvent kind, Action<DataSnapshot> listener)
    {
        if (!places.TryGetValue(path, out var place)) places[path] = place = new();
        place.Ears.Add(new(kind, listener));
        // The pending request was sent without `path`. Cancel it, and `Follow` sends one that contains it.
        question?.Dispose();
        if (!isListening) Flow.Run(Follow);
    }

    public void Unlisten(string path, TreeEvent kind, Action<DataSnapshot> listener)
    {
        if (!places.TryGetValue(path, out var place)) return;
        if (place.Ears.FindLastIndex(e => e.Kind == kind && e.Listener == listener) is not (>= 0 and var at)) return;
        place.Ears.RemoveAt(at);
        if (place.Ears.Count == 0) places.Remove(path);
    }

    async Task Follow()
    {
        isListening = true;
        var pause = Pause;
        try
        {
            while (places.Count > 0)
            {
                var changes = await Question();
                if (changes != null) pause = Pause;
                Hear(Connected, changes != null);
                foreach (var (path, place) in changes ?? [])
                    if (place != null && places.TryGetValue(path, out var known)) Hear(path, known, place);
                if (changes == null) pause = Math.Min(pause * 2, LongestPause);
                if (changes == null || isTicked) await Wait.RealSeconds(pause);
            }
        }
        finally { isListening = false; }
    }

    // How many paths the service has to watch: all but `Connected`.
    int Watched => places.Count - (places.ContainsKey(Connected) ? 1 : 0);

    // Waits for changes. Returns null without a connection, and no changes if the request was cancelled for a new one.
    async Task<Dictionary<string, Place>?> Question()
    {
        var known = places.Where(static p => p.Key != Connected)
            .ToDictionary(static p => p.Key, static p => p.Value.Ears.Exists(static e => e.IsNew) ? "" : p.Value.Stamp);
        using var asked = question = Post("/listen", new { session, wait = isTicked ? 0 : LongestQuestion, known });
        try
        {
            await Wait.Until(() => asked.IsDone || Watched != known.Count);
            if (asked.IsDone && asked.Error == null) return Read(asked).changes ?? [];
            return asked.IsDone && Watched == known.Count ? null : [];
        }
        catch (IOException) { return null; }
        finally { question = null; }
    }

    void Hear(string path, bool isThere)
    {
        if (places.TryGetValue(path, out var known)) Hear(path, known, new(isThere ? "yes" : "no", isThere));
    }

    static void Hear(string path, Known known, Place now)
    {
        var before = known.Value;
        if (known.Stamp == now.stamp && !known.Ears.Exists(static e => e.IsNew)) return;
        var isChanged = known.Stamp != now.stamp;
        (known.Stamp, known.Value) = (now.stamp, now.value);
        foreach (var ear in known.Ears.ToArray())
        {
            var old = ear.IsNew ? null : before;
            if (!ear.IsNew && !isChanged) continue;
            if (ear.Kind == TreeEvent.ValueChanged) Tell(ear, new(Name(path), now.value));
            else foreach (var child in Changed(ear.Kind, old as JsonObject, now.value as JsonObject)) Tell(ear, child);
            ear.IsNew = false;
        }
    }

    static IEnumerable<DataSnapshot> Changed(TreeEvent kind, JsonObject? old, JsonObject? now)
    {
        var children = kind switch
        {
            TreeEvent.ChildAdded => (now ?? []).Where(c => old?.ContainsKey(c.Key) != true),
            TreeEvent.ChildRemoved => (old ?? []).Where(c => now?.ContainsKey(c.Key) != true),
            _ => (now ?? []).Where(c => old?.TryGetPropertyValue(c.Key, out var was) == true && !JsonNode.DeepEquals(was, c.Value)),
        };
        return children.Select(static c => new DataSnapshot(c.Key, c.Value));
    }

    static void Tell(Ear ear, DataSnapshot snapshot)
    {
        try { ear.Listener(snapshot); }
        catch (Exception e) { Log.Exception(e); }
    }
}
