using System.Text;
using System.Text.Json;
using Glintmoor.Engine;

namespace Glintmoor.Device;

/// <summary>
/// A line to a service that stays open: events with a name and JSON go both ways. It speaks Socket.IO by long polling,
/// so ordinary requests are all it needs. Everything happens in the world's ticks and in the order in which it was sent.
/// </summary>
public sealed class SocketLine(string url, double patience)
{
    const double FirstPause = 1, LongestPause = 5, Spread = .5, Glance = .25;
    const char Between = '\x1e';

    sealed record Handshake(string? sid, double pingInterval, double pingTimeout);

    readonly Dictionary<string, Action<string>> handlers = [];
    readonly List<(string Packet, TaskCompletionSource<bool>? Sent)> leaving = [];
    readonly bool isTicked = !World.Current.HasMachine;
    string? session;
    double silence;
    bool isWanted, isSending;

    /// <summary>Whether the service has accepted the connection.</summary>
    public bool IsOpen { get; private set; }

    public event Action<string>? Connected;
    public event Action? Disconnected;
    public event Action<string>? Failed;

    /// <summary>The handler gets what came with the event, as JSON.</summary>
    public void On(string name, Action<string> handler) => handlers[name] = handler;

    /// <summary>Connects to the service, and again after each interruption, until `Close`.</summary>
    public void Open()
    {
        if (isWanted) return;
        isWanted = true;
        Flow.Run(Follow);
    }

    public void Close()
    {
        if (IsOpen) Send("41", null);
        isWanted = false;
        End();
    }

    /// <summary>Returns whether the event has arrived. If the connection breaks, it counts as lost and isn't sent again.</summary>
    public Task<bool> Emit(string name, object content)
    {
        var sent = new TaskCompletionSource<bool>();
        if (IsOpen) Send($"42[{Json.Write(name)},{Json.Write(content)}]", sent);
        else sent.SetResult(false);
        return sent.Task;
    }

    // ---- Listening ----

    async Task Follow()
    {
        for (var pause = FirstPause; isWanted; pause = Math.Min(pause * 2, LongestPause))
        {
            try
            {
                var own = await Connect();
                while (session == own)
                {
                    foreach (var packet in (await Ask("GET", own, isTicked ? "&wait=0" : "", null, silence)).Split(Between))
                        if (session == own) Take(packet);
                    if (IsOpen) pause = FirstPause;
                    if (isTicked) await Wait.RealSeconds(Glance);
                }
            }
            catch (Exception e) when (e is IOException or JsonException or InvalidOperationException)
            {
                if (isWanted) Failed?.Invoke(e.Message);
            }
            End();
            if (isWanted) await Wait.RealSeconds(pause * (1 + Spread * (World.Current.Effects.Range(0, 201) / 100.0 - 1)));
        }
    }

    async Task<string> Connect()
    {
        var answer = await Ask("GET", null, "", null, patience);
        var made = answer.StartsWith('0') ? Json.Read<Handshake>(answer.Split(Between)[0][1..]) : null;
        if (!isWanted || made?.sid is not { Length: > 0 } id) throw new IOException("The service doesn't take the line");
        (session, silence) = (id, Math.Max(patience, (made.pingInterval + made.pingTimeout) / 1000));
        Send("40", null);
        return id;
    }

    // Packets begin with a number: 1 end, 2 ping, 3 pong, 40 connect, 41 disconnect, 42 event, 44 refusal, 6 nothing.
    void Take(string packet)
    {
        switch (packet)
        {
            case ['2', ..]: Send("3" + packet[1..], null); break;
            case ['1', ..] or ['4', '1' or '4', ..]: throw new IOException("The service has closed the line");
            case ['4', '0', ..]:
                IsOpen = true;
                Tell(() => Connected?.Invoke(session!));
                break;
            case ['4', '2', ..]:
                using (var parts = JsonDocument.Parse(packet.AsMemory(2)))
                {
                    var (told, length) = (parts.RootElement, parts.RootElement.GetArrayLength());
                    if (length > 0 && handlers.TryGetValue(told[0].GetString() ?? "", out var handler))
                    {
                        var content = length > 1 ? told[1].GetRawText() : "null";
                        Tell(() => handler(content));
                    }
                }
                break;
            case [] or ['6', ..]: break;
            default: throw new IOException("The service talks nonsense");
        }
    }

    static void Tell(Action listener)
    {
        try { listener(); }
        catch (Exception e) { Log.Exception(e); }
    }

    // Ends the connection. Events that weren't sent yet are lost.
    void End()
    {
        var wasOpen = IsOpen;
        (session, IsOpen) = (null, false);
        var lost = leaving.ToArray();
        leaving.Clear();
        foreach (var (_, sent) in lost) sent?.TrySetResult(false);
        if (wasOpen) Tell(() => Disconnected?.Invoke());
    }

    // ---- Speaking ----

    void Send(string packet, TaskCompletionSource<bool>? sent)
    {
        leaving.Add((packet, sent));
        if (!isSending) Flow.Run(Deliver);
    }

    // One delivery after another: they must not overtake each other.
    async Task Deliver()
    {
        isSending = true;
        try
        {
            while (leaving.Count > 0 && session is { } own)
            {
                var parcel = leaving.ToArray();
                leaving.Clear();
                var hasArrived = false;
                try
                {
                    var answer = await Ask("POST", own, "", string.Join(Between, parcel.Select(static p => p.Packet)), patience);
                    if (answer != "ok") throw new IOException("The service doesn't take it");
                    hasArrived = true;
                }
                catch (IOException e)
                {
                    Failed?.Invoke(e.Message);
                    // It isn't known what the service has received, so both sides begin a new connection.
                    if (session == own) End();
                }
                foreach (var (_, sent) in parcel) sent?.TrySetResult(hasArrived);
            }
        }
        finally { isSending = false; }
    }

    // Sends a request and returns the answer. Gives up after `seconds`; listening (GET) also ends with its session.
    async Task<string> Ask(string method, string? own, string query, string? text, double seconds)
    {
        var address = $"{url}?EIO=4&transport=polling{(own == null ? "" : "&sid=" + Uri.EscapeDataString(own))}{query}";
        var body = text == null ? null : Encoding.UTF8.GetBytes(text);
        using var request = new WebRequest(method, address, body, [new("Content-Type", "text/plain;charset=UTF-8")]).Send();
        var isHeard = await Wait.Within(seconds, () => request.IsDone || method == "GET" && session != own);
        if (!request.IsDone) throw new IOException(isHeard ? "The line has ended" : "The line is silent");
        return request.Error == null ? request.ReplyText : throw new IOException(request.Error);
    }
}
