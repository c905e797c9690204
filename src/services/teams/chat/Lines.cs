using System.Text.Json;
using System.Text.Json.Nodes;
using Glintmoor.Engine;

namespace Glintmoor.Services.Teams.Chat;

/// <summary>A connected game, and the packets that it still has to be sent.</summary>
public sealed class Line(string id)
{
    public string Id { get; } = id;

    /// <summary>The player's id, once the game has told it.</summary>
    public string User { get; set; } = "";

    /// <summary>Ids of the teams whose chat the game has entered.</summary>
    public HashSet<string> Rooms { get; } = [];

    internal List<string> Packets { get; } = [];
    internal TaskCompletionSource News = Fresh();
    internal int Questions;

    /// <summary>When the game was last heard of, and last pinged. Plain numbers, in milliseconds, as they are read without waiting for the store.</summary>
    internal long Heard, Pinged;

    internal static TaskCompletionSource Fresh() => new(TaskCreationOptions.RunContinuationsAsynchronously);

    public void Send(string name, object data) => Add("42" + Json.Write(new[] { name, data }));

    public void Forget(string name) => Packets.RemoveAll(p => p.StartsWith($"42[\"{name}\""));

    internal void Add(string packet)
    {
        Packets.Add(packet);
        News.TrySetResult();
    }
}

/// <summary>
/// Socket.IO by long polling: a request of the game stays open until there is something to
/// tell it. All changes happen in steps of the store, one after another.
/// </summary>
public sealed class Lines(Store store, Func<DateTimeOffset> now)
{
    const char Between = '\x1e';
    const string Noop = "6";
    const int Pings = 10_000, Patience = 5_000, Silence = 15_000, Glance = 1_000;
    static readonly Reply unknown = new(400, "application/json", """{"code":1,"message":"Session ID unknown"}"""u8.ToArray());

    readonly Dictionary<string, Line> open = [];

    long Now => now().ToUnixTimeMilliseconds();

    /// <summary>Called with the name and the content of each event that a game has sent.</summary>
    public Action<Line, string, JsonObject>? Came { get; set; }

    /// <summary>Set to `Company.IsDue` and `Company.Advance`, so that waiting games learn at once what invented members do.</summary>
    public Func<bool>? IsDue { get; set; }
    public Action? Advance { get; set; }

    public IEnumerable<Line> All => open.Values;
    public IEnumerable<Line> Of(string user) => open.Values.Where(l => l.User == user);

    public object? Answer(Call call)
    {
        Prune();
        var query = call.Query.TrimStart('?')
            .Split('&')
            .Select(static p => p.Split('=', 2))
            .Where(static p => p.Length == 2)
            .GroupBy(static p => p[0])
            .ToDictionary(static p => p.Key, static p => p.First()[1]);
        if (!query.TryGetValue("sid", out var id)) return Begin();
        if (!open.TryGetValue(id, out var line)) return unknown;
        line.Heard = Now;
        if (call.Method != "POST") return Listen(line, query.GetValueOrDefault("wait") != "0");
        foreach (var packet in call.Text.Split(Between)) Take(line, packet);
        return "ok";
    }

    string Begin()
    {
        var line = new Line(Guid.NewGuid().ToString("N")) { Heard = Now, Pinged = Now };
        open.Add(line.Id, line);
        return "0" + Json.Write(new
        {
            sid = line.Id,
            upgrades = Array.Empty<string>(),
            pingInterval = Pings,
            pingTimeout = Patience,
            maxPayload = 1_000_000,
        });
    }

    // Packets begin with a number: 1 end, 2 ping, 3 pong, 40 connect, 41 disconnect, 42 event, 6 nothing.
    void Take(Line line, string packet)
    {
        if (packet is "1" or "41") End(line);
        else if (packet == "2") line.Add("3");
        else if (packet.StartsWith("40"))
        {
            line.Add("40" + Json.Write(new { sid = line.Id[..16] }));
            line.Send("requestInfo", new { cid = line.Id[^16..] });
        }
        else if (packet.StartsWith("42"))
        {
            try
            {
                if (JsonNode.Parse(packet[2..]) is JsonArray { Count: 2 } all
                        && all[0]?.GetValueKind() == JsonValueKind.String
                        && all[1] is JsonObject data)
                    Came?.Invoke(line, (string)all[0]!, data);
            }
            // Events get no answer, so a bad one is only logged.
            catch (Exception e) when (e is JsonException or InvalidOperationException or FormatException)
            {
                Log.Warning($"A game sent something odd: {e.Message}");
            }
        }
    }

    async Task<object?> Listen(Line line, bool canWait)
    {
        var question = ++line.Questions;
        line.News.TrySetResult();
        while (true)
        {
            Task news = Task.CompletedTask;
            var answer = store.Do(() =>
            {
                line.Heard = Now;
                // A newer request of the same game has taken this one's place.
                if (question != line.Questions || !open.ContainsKey(line.Id)) return Noop;
                Advance?.Invoke();
                if (Now - line.Pinged >= Pings)
                {
                    line.Pinged = Now;
                    line.Packets.Add("2");
                }
                if (line.Packets.Count > 0)
                {
                    var all = string.Join(Between, line.Packets);
                    line.Packets.Clear();
                    return all;
                }
                line.News = Line.Fresh();
                news = line.News.Task;
                return canWait ? null : Noop;
            });
            if (answer != null) return answer;
            // Looks every second instead of waiting for a time, since the game's clock may jump.
            while (!news.IsCompleted && Now - Volatile.Read(ref line.Pinged) < Pings && IsDue?.Invoke() != true)
            {
                Volatile.Write(ref line.Heard, Now);
                await Task.WhenAny(news, Task.Delay(Glance)).ConfigureAwait(false);
            }
        }
    }

    void End(Line line)
    {
        open.Remove(line.Id);
        line.News.TrySetResult();
    }

    void Prune()
    {
        foreach (var line in open.Values.Where(l => Now - l.Heard > Silence).ToArray()) End(line);
    }
}
