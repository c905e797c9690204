using System.IO.Compression;
using System.Net;
using System.Net.Http.Headers;

namespace Glintmoor.Engine;

/// <summary>One HTTP request. `Send` starts it in the background; callers look at `IsDone` each tick. Disposing aborts it.</summary>
public sealed class WebRequest : IDisposable
{
    /// <summary>More than any answer holds, also after unpacking.</summary>
    public const int MostBytes = 64 << 20;

    /// <summary>A method that services in this process call to delay their answer, by the world's clock instead of the machine's.</summary>
    public static readonly HttpRequestOptionsKey<Action<TimeSpan>> Delay = new("delay");

    /// <summary>The machine's own network.</summary>
    public static HttpMessageHandler Machine => machine;

    static readonly TimeSpan patience = TimeSpan.FromSeconds(15);
    static readonly SocketsHttpHandler machine = new()
    {
        AutomaticDecompression = DecompressionMethods.All,
        PooledConnectionLifetime = TimeSpan.FromMinutes(5),
        UseCookies = false,
    };

    readonly World? world = World.CurrentOrNone;
    readonly CancellationTokenSource ending = new();
    readonly string method, url;
    readonly byte[]? body;
    readonly KeyValuePair<string, string>[] headers;
    readonly Dictionary<string, string> replyHeaders = new(StringComparer.OrdinalIgnoreCase);
    float progress;
    double arrival;
    volatile bool done;

    public WebRequest(string method, string url, byte[]? body = null, IEnumerable<KeyValuePair<string, string>>? headers = null) =>
        (this.method, this.url, this.body, this.headers) = (method, url, body, headers?.ToArray() ?? []);

    public bool IsDone => done && HasArrived;

    bool HasArrived => !(world?.Clock.RealTime < Volatile.Read(ref arrival));

    /// <summary>Progress of the download, from 0 to 1. Grows with every piece that arrives.</summary>
    public float Progress => HasArrived ? Volatile.Read(ref progress) : 0;

    public int Status { get; private set; }
    public IReadOnlyDictionary<string, string> ReplyHeaders => replyHeaders;
    public byte[] Reply { get; private set; } = [];
    public string ReplyText => System.Text.Encoding.UTF8.GetString(Reply);

    /// <summary>Why the request failed, also for a status of 400 and above; null if it succeeded.</summary>
    public string? Error { get; private set; }
    public bool IsHttpError => Status >= 400;
    public bool IsNetworkError { get; private set; }

    public WebRequest Send()
    {
        var running = Task.Run(Run);
        // Without a machine's clock ticks run much faster than any request, so wait here: the answer comes within the tick.
        if (world is { HasMachine: false }) running.Wait(patience);
        return this;
    }

    async Task Run()
    {
        try
        {
            using var message = Write();
            using var door = new HttpMessageInvoker(world?.Options.Net ?? machine, disposeHandler: false);
            using var response = await door.SendAsync(message, ending.Token).ConfigureAwait(false);
            Keep(response.Headers);
            Keep(response.Content.Headers);
            await Download(response).ConfigureAwait(false);
            Status = (int)response.StatusCode;
            if (Status >= 400) Error = $"HTTP/{response.Version} {Status} {response.ReasonPhrase}".TrimEnd();
            Volatile.Write(ref progress, 1);
            done = true;
        }
        catch (Exception e) { Fail(e.InnerException?.Message ?? e.Message); }
    }

    HttpRequestMessage Write()
    {
        if (!Uri.TryCreate(url, UriKind.Absolute, out var address) || address.Scheme is not ("http" or "https"))
            throw new UriFormatException($"'{url}' is no address of the web");
        var message = new HttpRequestMessage(new HttpMethod(method), address);
        if (world != null) message.Options.Set(Delay, time => Volatile.Write(ref arrival, world.Clock.RealTime + time.TotalSeconds));
        if (body is { Length: > 0 } || method != "GET" && method != "HEAD") message.Content = new ByteArrayContent(body ?? []);
        foreach (var (name, value) in headers)
            if (!message.Headers.TryAddWithoutValidation(name, value)) message.Content?.Headers.TryAddWithoutValidation(name, value);
        return message;
    }

    void Keep(HttpHeaders headers)
    {
        foreach (var (name, values) in headers) replyHeaders[name] = string.Join(", ", values);
    }

    async Task Download(HttpResponseMessage response)
    {
        var length = response.Content.Headers.ContentLength;
        await using var arriving = await response.Content.ReadAsStreamAsync(ending.Token).ConfigureAwait(false);
        // The machine's network unpacks answers itself and removes this header. Services in this process don't.
        await using var stream = response.Content.Headers.ContentEncoding.Contains("gzip")
            ? new GZipStream(arriving, CompressionMode.Decompress)
            : arriving;
        var all = new MemoryStream();
        var piece = new byte[16 * 1024];
        while (await stream.ReadAsync(piece, ending.Token).ConfigureAwait(false) is > 0 and var count)
        {
            all.Write(piece, 0, count);
            if (all.Length > MostBytes) throw new InvalidDataException("The answer is too long");
            // Without a known length the part still grows with every piece, and stays below 1.
            var part = length is > 0 ? all.Length / (double)length : all.Length / (all.Length + 65536.0);
            Volatile.Write(ref progress, (float)Math.Min(.999999, part));
        }
        Reply = all.ToArray();
    }

    void Fail(string reason)
    {
        Error = reason.Length > 0 ? reason : "Unknown error";
        IsNetworkError = true;
        done = true;
    }

    public void Dispose() => ending.Cancel();
}
