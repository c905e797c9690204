using System.Security.Cryptography;
using System.Text;
using System.Text.Json;
using System.Text.Json.Nodes;

namespace Glintmoor.Services.Realtime;

/// <summary>A tree of values that all players share. To listen, a game sends a request that is answered when something has changed.</summary>
public sealed class TreeService : IService
{
    const int LongestQuestion = 30, LongestPath = 1000;

    // Allows deeper trees than usual, so that whatever was written can be read again.
    static readonly JsonDocumentOptions deep = new() { MaxDepth = 1000 };

    // A game counts as gone `silence` after its last request. `glance` is how often that is checked.
    static readonly TimeSpan silence = TimeSpan.FromSeconds(8), glance = TimeSpan.FromSeconds(1);

    sealed record Read(string? path);
    sealed record Write(string? path, JsonNode? value, string? stamp);
    sealed record Leave(string? path, string? session);
    sealed record Listen(string? session, double wait, Dictionary<string, string>? known);

    /// <summary>A game that is connected, and the paths that are deleted when it's gone.</summary>
    public sealed class Visitor
    {
        public string Id { get; set; } = "";
        public List<string> Leaving { get; set; } = [];
    }

    /// <summary>The whole tree as it's stored: one JSON text.</summary>
    public sealed class Trunk
    {
        public int Id { get; set; } = 1;
        public string Json { get; set; } = "{}";
    }

    readonly Store store;
    readonly Func<DateTimeOffset> now;
    readonly Lock gate = new();

    // When each game last sent a request. It isn't stored: after a restart of the services all count as just heard of.
    readonly Dictionary<string, DateTimeOffset> seen = [];
    TaskCompletionSource changed = new(TaskCreationOptions.RunContinuationsAsynchronously);
    JsonObject? tree;
    bool hasVisitors;

    public TreeService(Store store, Func<DateTimeOffset> now)
    {
        (this.store, this.now) = (store, now);
        store.Undone += () => tree = null;
    }

    public IEnumerable<(string, Answer)> Paths =>
    [
        ("/realtime/read", call => Found(Checked(call.Read<Read>().path))),
        ("/realtime/write", call =>
        {
            var (path, value, _) = call.Read<Write>();
            Set(Checked(path), value);
            return Result.Success;
        }),
        ("/realtime/swap", Swap),
        ("/realtime/leave", Remember),
        ("/realtime/listen", call => Wait(call.Read<Listen>())),
    ];

    JsonObject Root =>
        tree ??= JsonNode.Parse(store.All<Trunk>("tree").FindById(1)?.Json ?? "{}", documentOptions: deep) as JsonObject ?? [];

    // Refuses paths with empty names, or with signs that mean something else in trees of this kind.
    static string Checked(string? path)
    {
        if (string.IsNullOrEmpty(path) || path.Length > LongestPath) throw new Refusal(Refusal.BadInput);
        var hasOddSigns = path.AsSpan().IndexOfAny(".#$[]") >= 0 || path.Any(char.IsControl);
        if (hasOddSigns || path.Split('/').Any(static p => p.Length == 0)) throw new Refusal(Refusal.BadInput);
        return path;
    }

    public JsonNode? Get(string path)
    {
        JsonNode? place = Root;
        foreach (var part in path.Split('/')) place = (place as JsonObject)?[part];
        return place;
    }

    /// <summary>Call it only within an answer, so that the value is on the disk before another game reads it. What becomes empty is deleted.</summary>
    public void Set(string path, JsonNode? value)
    {
        var parts = path.Split('/');
        var way = new List<JsonObject> { Root };
        foreach (var part in parts[..^1])
        {
            if (way[^1][part] is not JsonObject next)
            {
                if (value == null) return;
                way[^1][part] = next = [];
            }
            way.Add(next);
        }
        if (value is null or JsonObject { Count: 0 }) way[^1].Remove(parts[^1]);
        else way[^1][parts[^1]] = value.DeepClone();
        for (var i = way.Count - 1; i > 0 && way[i].Count == 0; i--) way[i - 1].Remove(parts[i - 1]);
        store.All<Trunk>("tree").Upsert(new Trunk { Json = Root.ToJsonString() });
        lock (gate)
        {
            changed.TrySetResult();
            changed = new(TaskCreationOptions.RunContinuationsAsynchronously);
        }
    }

    static string Stamp(JsonNode? value) => Convert.ToHexString(SHA256.HashData(Encoding.UTF8.GetBytes(value?.ToJsonString() ?? "")))[..16];

    object Found(string path, string result = "success") =>
        Get(path) is var value ? new { result, value, stamp = Stamp(value) } : Result.Success;

    // Writes a value only if the present one still has the stamp that the game knows. Otherwise returns the present one.
    object Swap(Call call)
    {
        var (path, value, stamp) = call.Read<Write>();
        if (Stamp(Get(Checked(path))) != stamp) return Found(path!, "changed");
        Set(path!, value);
        return Found(path!);
    }

    object Remember(Call call)
    {
        var (path, session) = call.Read<Leave>();
        var visitors = store.All<Visitor>("visitors");
        var visitor = visitors.FindById(session ?? throw new Refusal(Refusal.BadInput)) ?? new Visitor { Id = session };
        if (!visitor.Leaving.Contains(Checked(path))) visitor.Leaving.Add(path!);
        visitors.Upsert(visitor);
        seen[session] = now();
        return Result.Success;
    }

    async Task<object?> Wait(Listen question)
    {
        var session = question.session ?? "";
        var known = question.known ?? [];
        foreach (var path in known.Keys) Checked(path);
        var end = DateTime.UtcNow.AddSeconds(Math.Clamp(question.wait, 0, LongestQuestion));
        while (true)
        {
            Task next;
            lock (gate) next = changed.Task;
            var changes = store.Do(() =>
            {
                SeeOff(session);
                return known.Select(k => (k.Key, k.Value, Now: Get(k.Key))).Where(static k => Stamp(k.Now) != k.Value)
                    .ToDictionary(static k => k.Key, static k => new { stamp = Stamp(k.Now), value = k.Now?.DeepClone() });
            });
            if (changes.Count > 0 || DateTime.UtcNow >= end) return new { result = "success", changes };
            // Waits for a change. While some game has to be watched for its end, it looks every second.
            var rest = end - DateTime.UtcNow;
            await Task.WhenAny(next, Task.Delay(hasVisitors && rest > glance ? glance : rest > TimeSpan.Zero ? rest : TimeSpan.Zero))
                .ConfigureAwait(false);
        }
    }

    // Deletes the `Leaving` paths of games that haven't been heard of for a while.
    void SeeOff(string present)
    {
        var visitors = store.All<Visitor>("visitors");
        seen[present] = now();
        var all = visitors.FindAll().ToArray();
        hasVisitors = all.Length > 0;
        foreach (var visitor in all)
        {
            if (!seen.TryGetValue(visitor.Id, out var last)) seen[visitor.Id] = last = now();
            if (last > now() - silence) continue;
            visitors.Delete(visitor.Id);
            foreach (var path in visitor.Leaving) Set(path, null);
        }
    }
}
