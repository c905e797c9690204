/*
 * Carries `FennickHelper`'s requests to the save service and turns the answers into records.
 * Comparing saves and registering the device go out as plain JSON, while requests that carry
 * records are flattened into a web form and gzipped on another thread. Both ways end in
 * `ServiceCall`, which gives null when the request fails or the session has expired, so callers
 * must allow for that. Address, time limit and headers are shared through one state object, and
 * `Ask` and `Send` write the session key into those headers before they post.
 */
using System.IO.Compression;
using System.Text;
using System.Text.Json;
using Glintmoor.Engine;
using Glintmoor.Game.Platform.Backend;

namespace Glintmoor.Game.Account.Fennick;

public sealed record LoadDataIfNotEqualParam(string deviceId, string lastUpdatedAt, int keyCounts);
/// <summary>
/// `result` decides how the rest is read: on "firstSync" the helper uploads this device's save, on
/// "success" it goes on to `isEqual`. It looks into `serverData` even when `isEqual` is true,
/// because the account's save may still have more cleared levels.
/// </summary>
public sealed record LoadDataIfNotEqualResult(
    string? result, string? reason, bool isEqual, string? lastUpdatedAt, Dictionary<string, string>? serverData);
public sealed record ReplaceDataIfNotEqualParam(string deviceId, string lastUpdatedAt, Dictionary<string, string> clientData);
/// <summary>
/// The helper also counts the result "No Need for Data Sync" as done, and stores a new stamp only
/// on "success".
/// </summary>
public sealed record ReplaceDataIfNotEqualResult(string? result, string? reason, string? lastUpdatedAt);
/// <summary>
/// `maps` may hold just the records that have changed, whereas `clientData` above is a whole save.
/// </summary>
public sealed record UpdateDataParam(string deviceId, Dictionary<string, string> maps);
public sealed record UpdateDataResult(string? result, string? reason, string? lastUpdatedAt);
public sealed record UpdateDeviceIdParam(string deviceId);
public sealed record UpdateDeviceIdResult(string? result, string? reason);

public enum UploadFailReason { SessionExpired, ServerUpdateFail, NeedUpdateClient, NeedHelpContact, Unknown }

public static class Constants
{
    /// <summary>
    /// The texts are compared exactly, including their spelling and the space at the end of the
    /// second one. Tidying them up here alone would turn those failures into `Unknown`.
    /// </summary>
    public static UploadFailReason ReasonStrToUploadFailReason(string? reason) => reason switch
    {
        "Unauthorized device" => UploadFailReason.SessionExpired,
        "Error occured in update server data " => UploadFailReason.ServerUpdateFail,
        "Invalid input" => UploadFailReason.NeedUpdateClient,
        "Error occured in update data" => UploadFailReason.NeedHelpContact,
        _ => UploadFailReason.Unknown,
    };
}

/// <summary>The service that keeps an account's saved game: records by name, the device that writes them, and a stamp for each write.</summary>
public static class Backend
{
    static State state => World.Current.Get<State>();

    public static Task<LoadDataIfNotEqualResult?> LoadDataIfNotEqual(string? apiKey, LoadDataIfNotEqualParam param) =>
        Ask<LoadDataIfNotEqualResult>(apiKey, "/LoadDataIfNotEqual", param);
    public static Task<UpdateDeviceIdResult?> UpdateDeviceId(string? apiKey, UpdateDeviceIdParam param) =>
        Ask<UpdateDeviceIdResult>(apiKey, "/UpdateDeviceId", param);

    /// <summary>Sends a save, like `UpdateData`. The text is put together on another thread, so `param` mustn't change any more.</summary>
    public static Task<ReplaceDataIfNotEqualResult?> ReplaceDataIfNotEqual(string? apiKey, ReplaceDataIfNotEqualParam param) =>
        Send<ReplaceDataIfNotEqualResult>(apiKey, "/ReplaceDataIfNotEqual", param);
    public static Task<UpdateDataResult?> UpdateData(string? apiKey, UpdateDataParam param) =>
        Send<UpdateDataResult>(apiKey, "/UpdateData", param);

    public static void SetHeaderForJson(string name, string? value) => SetHeader(state.headersForJson, name, value);
    public static void SetHeaderForGzip(string name, string? value) => SetHeader(state.headersForGzip, name, value);

    /// <summary>
    /// Replaces an earlier value of the same name. Null becomes an empty text, so a request without
    /// a session key doesn't go out with the previous one.
    /// </summary>
    static void SetHeader(Dictionary<string, string> headers, string name, string? value)
    {
        Debugger.Assert(!string.IsNullOrEmpty(name), "Backend.SetHeader name instance is null or empty");
        headers[name] = value ?? "";
    }

    static Task<T?> Ask<T>(string? apiKey, string path, object param) where T : class
    {
        SetHeaderForJson("apiKey", apiKey);
        return CallRestApiForJson<T>(state.apiRootUrl + path, SimpleJsonConverter.Serialize(param));
    }

    static async Task<T?> Send<T>(string? apiKey, string path, object param) where T : class
    {
        SetHeaderForGzip("apiKey", apiKey);
        // Copied before the first await: while the form is being packed, another request may put a
        // different key into the shared headers.
        var headers = new Dictionary<string, string>(state.headersForGzip);
        var form = await Wait.Worker(() => ObjectExt.ToZippedForm(param));
        var reply = WebRequestHelper.Post(state.apiRootUrl + path, form, state.timeOutSec, headers);
        return await ServiceCall.Read<T>("Fennick", state.apiRootUrl + path, reply);
    }

    public static Task<T?> CallRestApiForJson<T>(string apiUrl, string paramJsonStr) where T : class =>
        ServiceCall.Post<T>("Fennick", apiUrl, paramJsonStr, state.timeOutSec, state.headersForJson);

    public static Task<T?> CallRestApiForGzip<T>(string apiUrl, string uriFormData) where T : class =>
        ServiceCall.Read<T>("Fennick", apiUrl, WebRequestHelper.PostForGzip(apiUrl, uriFormData, state.timeOutSec, state.headersForGzip));

    sealed class State
    {
        /// <summary>
        /// Read once, when the state is created, like the address below.
        /// </summary>
        public readonly float timeOutSec = FennickConfig.TimeOutSec;
        public readonly string? apiRootUrl = FennickConfig.Url;
        public readonly Dictionary<string, string> headersForJson = new() { ["Content-Type"] = "application/json" };
        public readonly Dictionary<string, string> headersForGzip = new()
        {
            ["Content-Type"] = "application/x-www-form-urlencoded",
            ["Content-Encoding"] = "gzip",
        };
    }
}

/// <summary>Writes objects as web forms. The values of nested ones are named map[key].</summary>
public static class ObjectExt
{
    /// <summary>
    /// Printable characters that are percent-encoded all the same. The plus sign must stay among
    /// them, since a bare one stands for a space.
    /// </summary>
    const string Escaped = "@&;:<>=?'/\\!#%+$,{}|^[]\"`";

    public static string ToUriString(object value) => string.Join('&', ToUriStrings(value));
    public static List<string> ToUriStrings(object value) => [.. Leaves(value).Select(static l => $"{l.Path}={Escape(l.Text)}")];
    /// <summary>
    /// The texts stay unescaped here. Two leaves with the same path make it throw.
    /// </summary>
    public static Dictionary<string, string> ToKeyValue(object value) => Leaves(value).ToDictionary(static l => l.Path, static l => l.Text);

    /// <summary>The same as `ToUriString`, compressed while it's written. As one string it would be among the largest objects in the game.</summary>
    internal static byte[] ToZippedForm(object value)
    {
        var packed = new MemoryStream();
        // The buffer gathers the single bytes that `Escape` writes. The block has to end before
        // `ToArray`, as only disposing flushes the buffer and completes the gzip data.
        using (var form = new BufferedStream(new GZipStream(packed, CompressionLevel.Fastest), 4096))
            foreach (var (i, leaf) in Leaves(value).Index())
            {
                form.Write(Encoding.UTF8.GetBytes($"{(i > 0 ? "&" : "")}{leaf.Path}="));
                Escape(leaf.Text, form);
            }
        return packed.ToArray();
    }

    static List<(string Path, string Text)> Leaves(object value)
    {
        List<(string, string)> leaves = [];
        Collect(JsonSerializer.SerializeToElement(value, value.GetType(), Json.Options), "", leaves);
        return leaves;
    }

    /// <summary>
    /// Walks the JSON depth first and adds one leaf for each plain value, so {"a":{"b":[5,null,7]}}
    /// gives a[b][0]=5 and a[b][2]=7. Empty objects and lists leave no trace in the form.
    /// </summary>
    static void Collect(JsonElement node, string path, List<(string, string)> leaves)
    {
        switch (node.ValueKind)
        {
            case JsonValueKind.Object:
                foreach (var member in node.EnumerateObject())
                    Collect(member.Value, path.Length == 0 ? member.Name : $"{path}[{member.Name}]", leaves);
                break;
            case JsonValueKind.Array:
                foreach (var (i, item) in node.EnumerateArray().Index()) Collect(item, $"{path}[{i}]", leaves);
                break;
            // Left out rather than sent as empty text; later items of a list keep their own index.
            case JsonValueKind.Null or JsonValueKind.Undefined: break;
            case JsonValueKind.String: leaves.Add((path, node.GetString()!)); break;
            // Numbers and booleans keep their JSON spelling, whatever the device's culture.
            default: leaves.Add((path, node.GetRawText())); break;
        }
    }

    static string Escape(string text)
    {
        var escaped = new MemoryStream();
        Escape(text, escaped);
        // The buffer is usually longer than what was written, hence the explicit length. ASCII
        // suffices, because other bytes have been encoded.
        return Encoding.ASCII.GetString(escaped.GetBuffer(), 0, (int)escaped.Length);
    }

    /// <summary>
    /// Works on UTF-8 bytes, not on characters, so a letter outside ASCII becomes several codes: "a
    /// b+é" is written as a+b%2b%c3%a9.
    /// </summary>
    static void Escape(string text, Stream to)
    {
        var digits = "0123456789abcdef"u8;
        foreach (var letter in Encoding.UTF8.GetBytes(text))
            if (letter == ' ') to.WriteByte((byte)'+');
            else if (letter is >= 32 and <= 126 && !Escaped.Contains((char)letter)) to.WriteByte(letter);
            else to.Write([(byte)'%', digits[letter >> 4], digits[letter & 15]]);
    }
}
