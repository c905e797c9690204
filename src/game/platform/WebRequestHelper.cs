/*
 * Sends GET, HEAD and POST requests and reports how they ended, through a callback or a task. The
 * callback methods go through Start, which returns a number for StopRequest, and the awaitable
 * ones through Await. Both wait in WaitForRequest, which watches the progress tick by tick and
 * ends with completion, a timeout or a stop. The numbers of running and stopped requests are
 * shared in a State held by the World. CheckPing stands apart and measures the time to a host.
 */
using System.Net;
using System.Net.NetworkInformation;
using System.Net.Sockets;
using System.Runtime.CompilerServices;
using System.Text;
using Glintmoor.Engine;
using WebRequest = Glintmoor.Engine.WebRequest;

namespace Glintmoor.Game.Platform;

/// <summary>How a web request has ended. It has succeeded if `text` is null.</summary>
public readonly record struct WebRequestError(bool isNetworkError, bool isHttpError, string? text)
{
    /// <summary>
    /// Copies the outcome of a request that has ended by itself. Timeouts and cancellations are
    /// built from their parts instead.
    /// </summary>
    public WebRequestError(WebRequest request) : this(request.IsNetworkError, request.IsHttpError, request.Error) { }
}

public interface IProgressReceiver
{
    void ProgressDownload(float progress);
}

public interface IWebRequestReceiver : IProgressReceiver
{
    void ReceiveWebResponse(WebRequestError error, string? res);
}

public interface IAssetBundleDownloadReceiver : IProgressReceiver
{
    void ReceiveDownload(WebRequestError error, AssetBundle? bundle);
}

/// <summary>Sends web requests. `timeout` counts the seconds without any progress of the download, so a slow answer that keeps coming isn't given up.</summary>
public static partial class WebRequestHelper
{
    /// <summary>
    /// CANCELED and TIME_OUT appear as the `text` of errors made here, with isNetworkError true, so
    /// a caller can tell them from other network errors.
    /// </summary>
    public const string CANCELED = "canceled", TIME_OUT = "timeout", CONTENT_TYPE = "Content-Type";
    public const string TEXT_PLAIN = "text/plain", APP_OCTET_STREAM = "application/octet-stream";

    /// <summary>
    /// `body` is null after a timeout or a cancellation. After an HTTP error it can hold the
    /// server's reply, so look at the error first.
    /// </summary>
    public delegate void GetCallback(WebRequestError error, string? body);
    public delegate void PostStringCallback(WebRequestError error, string? body);
    public delegate void PostBinaryCallback(WebRequestError error, byte[]? body);
    public delegate void HeadCallback(WebRequestError error, IReadOnlyDictionary<string, string>? headers);
    public delegate void AssetBundleCallback(WebRequestError error, AssetBundle? bundle);
    public delegate void ProgressCallback(float progress);

    /// <summary>
    /// None means that the request ended by itself, even with an error of its own.
    /// </summary>
    enum CustomError { None, Cancel, TimeOut }

    static State state => World.Current.Get<State>();

    // ---- With a callback: each gives the request's number ----

    public static int Get(string url, float timeout, GetCallback? callback, ProgressCallback? progressCallback = null) =>
        Start(new WebRequest("GET", url), timeout, Text, (e, b) => callback?.Invoke(e, b), progressCallback);

    public static int Get(string url, float timeout, IWebRequestReceiver receiver) =>
        Get(url, timeout, receiver.ReceiveWebResponse, receiver.ProgressDownload);

    public static int Head(string url, float timeout, HeadCallback? callback) =>
        Start(new WebRequest("HEAD", url), timeout, static r => r.ReplyHeaders, (e, b) => callback?.Invoke(e, b), null);

    public static int Post(
        string url, string? data, float timeout, PostStringCallback? callback, ProgressCallback? progressCallback = null) =>
            Start(CreatePostRequest(url, Bytes(data), Type(TEXT_PLAIN)), timeout, Text, (e, b) => callback?.Invoke(e, b), progressCallback);

    public static int Post(string url, string? data, float timeout, IWebRequestReceiver receiver) =>
        Post(url, data, timeout, receiver.ReceiveWebResponse, receiver.ProgressDownload);

    public static int Post(
        string url, byte[]? data, float timeout, PostBinaryCallback? callback, ProgressCallback? progressCallback = null) =>
            Start(
                CreatePostRequest(url, data, Type(APP_OCTET_STREAM)),
                timeout,
                static r => r.Reply,
                (e, b) => callback?.Invoke(e, b),
                progressCallback);

    // ---- To await ----

    public static Task<(WebRequestError, string?)> Get(string url, float timeout) => Await(new WebRequest("GET", url), timeout, Text);

    public static Task<(WebRequestError, IReadOnlyDictionary<string, string>?)> Head(string url, float timeout) =>
        Await(new WebRequest("HEAD", url), timeout, static r => r.ReplyHeaders);

    /// <summary>
    /// A literal null for the data fits both string and byte[]. The priority settles such calls in
    /// favour of this overload, where they would otherwise be ambiguous.
    /// </summary>
    [OverloadResolutionPriority(1)]
    public static Task<(WebRequestError, string?)> Post(
        string url, string? data, float timeout, IReadOnlyDictionary<string, string>? headers) =>
            Post(url, Bytes(data), timeout, headers);

    /// <summary>
    /// Adds no header about the compression: a caller that wants Content-Encoding sent passes it in
    /// `headers`. Empty data is sent as no body, not as compressed nothing.
    /// </summary>
    public static Task<(WebRequestError, string?)> PostForGzip(
        string url, string? uriFormData, float timeout, IReadOnlyDictionary<string, string>? headers) =>
            Post(url, string.IsNullOrEmpty(uriFormData) ? null : GZipCompressor.Compress(uriFormData), timeout, headers);

    /// <summary>
    /// The given headers replace the default, they aren't merged with it: text/plain is set here
    /// only if `headers` is null.
    /// </summary>
    public static Task<(WebRequestError, string?)> Post(
        string url, byte[]? rawData, float timeout, IReadOnlyDictionary<string, string>? headers) =>
            Await(CreatePostRequest(url, rawData, headers ?? Type(TEXT_PLAIN)), timeout, Text);

    public static Task<(WebRequestError, byte[]?)> Post(string url, byte[]? data, float timeout) =>
        Await(CreatePostRequest(url, data, Type(APP_OCTET_STREAM)), timeout, static r => r.Reply);

    // ---- Ending early ----

    public static void StopRequest(int reqId)
    {
        // Numbers that aren't running are ignored. They would stay in stopReqs, as only the
        // request's own wait takes them out.
        if (state.runningReqs.Contains(reqId)) state.stopReqs.Add(reqId);
    }

    /// <summary>
    /// Only marks the requests, awaited ones included. Each ends when its wait next looks at the
    /// set.
    /// </summary>
    public static void CancelAllRequest() => state.stopReqs.UnionWith(state.runningReqs);

    // ---- Inside ----

    static string Text(WebRequest request) => request.ReplyText;
    /// <summary>
    /// Null and empty text both mean a request without a body.
    /// </summary>
    static byte[]? Bytes(string? data) => string.IsNullOrEmpty(data) ? null : Encoding.UTF8.GetBytes(data);
    static Dictionary<string, string> Type(string contentType) => new() { [CONTENT_TYPE] = contentType };

    static WebRequest CreatePostRequest(string url, byte[]? data, IReadOnlyDictionary<string, string> headers) =>
        new("POST", url, data, headers);

    /// <summary>
    /// Raises the counter before giving it, so the first number is 2. Awaited requests and bundles
    /// from the disk use up numbers as well.
    /// </summary>
    static int NextId() => ++state.nextReqId;

    static int Start<T>(
        WebRequest request, float timeout, Func<WebRequest, T> body,
        Action<WebRequestError, T?> callback, ProgressCallback? progress)
    {
        // Taken before the flow starts, as the wait registers under it and the caller needs it for
        // StopRequest.
        var id = NextId();
        _ = Flow.Run(async () =>
        {
            // Covers all outcomes, so the request is disposed even after a timeout. The callback
            // runs inside, while the reply can still be read.
            using (request)
            {
                var error = await WaitForRequest(request, timeout, id, progress);
                // The body is read even if the request has an error. For a timeout or a stop the
                // callback gets default instead.
                if (error == CustomError.None) callback(new WebRequestError(request), body(request));
                else callback(new WebRequestError(true, false, error == CustomError.Cancel ? CANCELED : TIME_OUT), default);
            }
        });
        return id;
    }

    // A request that's given up still runs to its end, as what it sends may arrive.
    static async Task<(WebRequestError, T?)> Await<T>(WebRequest request, float timeout, Func<WebRequest, T> body)
    {
        // The caller never sees this number, so such a request is stopped through
        // CancelAllRequest. No progress is reported.
        switch (await WaitForRequest(request, timeout, NextId(), null))
        {
            case CustomError.TimeOut: return (new WebRequestError(true, false, TIME_OUT), default);
            // A timeout is returned as an error, but a cancellation is thrown, so awaiting code
            // must be ready for a WebException.
            case CustomError.Cancel: throw new WebException("Canceled");
        }
        // Disposes only a request that has ended by itself.
        using (request) return (new WebRequestError(request), body(request));
    }

    static async Task<CustomError> WaitForRequest(WebRequest request, float timeout, int reqId, ProgressCallback? progressCallback)
    {
        // Kept in a local, so that after the awaits the number is removed from the same sets it
        // was added to.
        var own = state;
        var clock = World.Current.Clock;
        // The time counts from here, so a server that never answers runs into the timeout too.
        var (lastNews, progress, timedOut) = (clock.AwakeTime, 0f, false);
        own.runningReqs.Add(reqId);
        request.Send();
        try
        {
            while (!request.IsDone && !own.stopReqs.Contains(reqId))
            {
                // Any change counts as news and restarts the timeout. Once IsDone is true the loop
                // ends, so the last progress value may go unreported.
                if (request.Progress != progress)
                {
                    progress = request.Progress;
                    progressCallback?.Invoke(progress);
                    lastNews = clock.AwakeTime;
                }
                // With a timeout of 5 and the last news at second 12, the wait is given up at the
                // first tick after second 17.
                if (clock.AwakeTime - lastNews > timeout)
                {
                    timedOut = true;
                    break;
                }
                await Wait.Tick();
            }
        }
        finally { own.runningReqs.Remove(reqId); }
        // Remove both asks and cleans up, so it must run after a timeout as well. If both
        // happened, the timeout wins. A stop that was marked before this line counts even if the
        // request has just finished, and its reply is dropped.
        var canceled = own.stopReqs.Remove(reqId);
        return timedOut ? CustomError.TimeOut : canceled ? CustomError.Cancel : CustomError.None;
    }

    /// <summary>Returns the milliseconds that a ping to the host takes, or -1 if there's no answer. Without a machine, as in tests, there's none.</summary>
    public static async Task<int> CheckPing(string hostName, float timeout)
    {
        if (!World.Current.HasMachine) return -1;
        IPAddress? address = null;
        try
        {
            var host = await Dns.GetHostEntryAsync(hostName);
            // Takes the first IPv4 address. A host without one leaves null, which gives -1 like a
            // failed lookup.
            address = host.AddressList.FirstOrDefault(static a => a.AddressFamily == AddressFamily.InterNetwork);
        }
        catch (Exception e) when (e is SocketException or ArgumentException) { Log.Info("Dns.GetHostEntryAsync fail"); }
        if (address == null) return -1;
        try
        {
            using var ping = new Ping();
            // Waits at least a millisecond, so a timeout of zero or less never reaches
            // SendPingAsync.
            var reply = await ping.SendPingAsync(address, TimeSpan.FromSeconds(Math.Max(timeout, .001f)));
            // 0 is a valid result, for an answer within less than a millisecond. Test for -1, not
            // for a positive number.
            return reply.Status == IPStatus.Success ? (int)reply.RoundtripTime : -1;
        }
        // Where a game may not send a ping itself, the system's `ping` program does it, which may be missing.
        catch (Exception e) when (e is PingException or PlatformNotSupportedException) { return -1; }
    }

    /// <summary>
    /// runningReqs holds a number for as long as its wait lasts. stopReqs holds those asked to
    /// stop, until their wait has noticed.
    /// </summary>
    sealed class State
    {
        public int nextReqId = 1;
        public readonly HashSet<int> runningReqs = [], stopReqs = [];
    }
}
