/*
 * Two independent ways to send web requests. PellorinRequest joins its parameters into one text,
 * encrypts and escapes it, appends it to the address and decrypts the answer; failures on the way
 * back end in an empty text. Request sends plain requests: Make builds each one with the headers
 * gathered so far, Ends waits for it, and the result goes to a callback from Send or to a task
 * from PostAsync. Both share one time limit.
 */
using System.Diagnostics;
using System.Net;
using System.Text;
using Glintmoor.Engine;
using WebRequest = Glintmoor.Engine.WebRequest;

namespace Glintmoor.Game.Platform;

/// <summary>Sends requests to the service for control messages. All parameters and the answer are encrypted.</summary>
public static class PellorinRequest
{
    /// <summary>Returns the decrypted answer, or an empty text if there's none.</summary>
    public static Task<string> GetAsync(string url, IReadOnlyDictionary<string, string> parameters)
    {
        Debugger.Verbose($"PellorinRequest.Get url : {url}");
        Debugger.Assert(!string.IsNullOrEmpty(url), "PellorinRequest.GetAsync url instance is null or empty");
        Debugger.Assert(parameters != null, "PellorinRequest.GetAsync parameter instance is null");
        return WaitForRequestGet(url + GetParameter(parameters));
    }

    public static string GetParameter(IReadOnlyDictionary<string, string>? parameters)
    {
        Debugger.Assert(parameters != null, "PellorinRequest.GetParameter dictionary instance is null");
        // Without parameters nothing is encrypted, and the address stays as it is.
        if (parameters is not { Count: > 0 }) return "";
        var start = Stopwatch.GetTimestamp();
        // Names and values are joined first and encrypted as a whole: a=1 and b=2 become
        // "a=1&b=2", so not even the names can be read in the address.
        var cipher = Encryptor.Encrypt(string.Join('&', parameters.Select(p => $"{p.Key}={p.Value}")));
        // These three characters occur in Base64 but have a meaning of their own in an address.
        // For example, "ab+/" becomes "ab%2b%2f".
        var escaped = cipher.Replace("+", "%2b").Replace("/", "%2f").Replace("=", "%3d");
        Debugger.Verbose($"PellorinRequest.GetParameter: {Stopwatch.GetElapsedTime(start)}");
        return escaped;
    }

    public static async Task<string> WaitForRequestGet(string url)
    {
        Debugger.Assert(!string.IsNullOrEmpty(url), "PellorinRequest.WaitForRequestGet url instance is null or empty");
        var (error, body) = await WebRequestHelper.Get(url, Request.VOSK_REQUEST_TIMEOUT);
        // Only an answer without an error text is decrypted. Otherwise the error goes to the log
        // and the caller gets an empty text, not an exception.
        if (string.IsNullOrEmpty(error.text)) return DecryptResponse(body ?? "");
        Debugger.Verbose($"WaitForRequestGet: {error.text}");
        return "";
    }

    public static string DecryptResponse(string responseText)
    {
        Debugger.Assert(!string.IsNullOrEmpty(responseText), "PellorinRequest.DecryptResponse responseText is null or empty");
        // Decryption throws if no key is set, if the text isn't Base64 or if the padding is
        // damaged. All of these become an empty text, and the log gets the length of the answer
        // but not its content.
        try
        {
            var plain = Encryptor.Decrypt(responseText);
            Debugger.Verbose($"PellorinRequest.decrypted : {plain.Length} letters");
            return plain;
        }
        catch (Exception e)
        {
            Debugger.Error($"PellorinRequest.decrypt Fail.. text : {responseText.Length} letters, exception: {e.Message}");
            return "";
        }
    }
}

/// <summary>Sends simple web requests. Headers from `SetHeader` are sent with the next request only.</summary>
public static class Request
{
    public const float VOSK_REQUEST_TIMEOUT = 3;
    /// <summary>
    /// Shared by all callers in this World until the next request takes them, so SetHeader belongs
    /// directly before the call it is meant for.
    /// </summary>
    static Dictionary<string, string> tempHeaders => World.Current.Get<State>().Headers;

    public static void SetHeader(string name, string value)
    {
        Debugger.Assert(!string.IsNullOrEmpty(name), "Request.SetHeader name instance is null or empty");
        Debugger.Assert(!string.IsNullOrEmpty(value), "Request.SetHeader value instance is null or empty");
        tempHeaders[name] = value;
    }

    public static void GET(string url, Action<string>? callback) => Send("GET", url, null, null, callback);
    public static void PUT(string url, byte[] data, Action<string>? callback) => Send("PUT", url, data, null, callback);
    /// <summary>
    /// Sends the data under any method name, not only PUT.
    /// </summary>
    public static void PUT(string url, string method, byte[] data, Action<string>? callback) => Send(method, url, data, null, callback);
    public static void POST(string url, IReadOnlyDictionary<string, string> form, Action<string>? callback) =>
        Send("POST", url, Form(form), FormType, callback);

    public static Task<string> PostAsync(string url, IReadOnlyDictionary<string, string> form) => PostAsync(url, Form(form), FormType);
    public static Task<string> PostAsync(string url, string json) => PostAsync(url, Encoding.UTF8.GetBytes(json), "application/json");

    const string FormType = "application/x-www-form-urlencoded";

    /// <summary>
    /// Escapes names and values one by one, so that a separator inside them can't split a pair: the
    /// name "a b" with the value "c&amp;d" gives "a+b=c%26d". After that only ASCII letters are
    /// left, so the ASCII encoding loses nothing.
    /// </summary>
    static byte[] Form(IReadOnlyDictionary<string, string> form) =>
        Encoding.ASCII.GetBytes(string.Join('&', form.Select(p => $"{WebUtility.UrlEncode(p.Key)}={WebUtility.UrlEncode(p.Value)}")));

    static WebRequest Make(string method, string url, byte[]? data, string? type)
    {
        Debugger.Verbose($"Request.{method} url : {url}, {data?.Length ?? 0} bytes");
        // Replaces a content type from SetHeader. With null, as for GET and PUT, the caller's own
        // one stays.
        if (type != null) tempHeaders["Content-Type"] = type;
        var request = new WebRequest(method, url, data, tempHeaders);
        tempHeaders.Clear();
        return request;
    }

    // `callback` also gets the answer of a server that refuses the request, but isn't called if there's no answer at all.
    static void Send(string method, string url, byte[]? data, string? type, Action<string>? callback)
    {
        // Made before the flow starts, so that the headers are taken during the caller's call and
        // can't end up with a later request.
        var request = Make(method, url, data, type);
        Flow.Run(async () =>
        {
            // The request is released only after the callback has run, since its reply is read
            // from it.
            using (request)
            {
                if (!await Ends(request)) Debugger.Error(request.Error ?? WebRequestHelper.TIME_OUT);
                else callback?.Invoke(request.ReplyText);
            }
        });
    }

    static async Task<string> PostAsync(string url, byte[] data, string type)
    {
        using var request = Make("POST", url, data, type);
        // Stricter than Send: an answer with which the server refuses the request also throws
        // here. If there's no error text, the time limit was the cause.
        if (!await Ends(request) || request.Error != null) throw new WebException(request.Error ?? WebRequestHelper.TIME_OUT);
        return request.ReplyText;
    }

    // Sends the request. Returns false if no answer comes in time.
    static async Task<bool> Ends(WebRequest request)
    {
        request.Send();
        // False both when the time runs out and when the connection fails. A server's refusal is
        // still an answer and gives true, so callers that care must look at Error themselves.
        return await Wait.Within(VOSK_REQUEST_TIMEOUT, () => request.IsDone) && !request.IsNetworkError;
    }

    sealed class State { public readonly Dictionary<string, string> Headers = []; }
}
