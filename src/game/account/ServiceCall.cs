using System.Text;
using System.Text.Json;
using Glintmoor.Engine;

namespace Glintmoor.Game.Account;

/// <summary>Sends requests to the services of an account. Errors are logged, and the result is null.</summary>
static class ServiceCall
{
    // Answers of at least this length are read on another thread, so that they delay no frame.
    const int Long = 20_000;

    /// <summary>The services' answer to a session key that isn't valid any more.</summary>
    public const string SessionExpired = "Invalid authentication credentials";

    /// <summary>The request's text is never logged: it may hold a password or a whole save.</summary>
    public static Task<T?> Post<T>(
        string service, string url, string text, float timeOutSec, IReadOnlyDictionary<string, string> headers) where T : class =>
            Read<T>(service, url, WebRequestHelper.Post(url, text, timeOutSec, headers));

    public static async Task<T?> Read<T>(string service, string url, Task<(WebRequestError, string?)> asked) where T : class
    {
        Debugger.Verbose($"{service} :: Backend :: apiUrl : {url}");
        var (error, reply) = await asked;
        if (reply?.Contains(SessionExpired) == true && !IsSuccess(reply))
        {
            Debugger.Verbose("Session Expired !!");
            TorvaneHelper.SetSessionExpire();
            return null;
        }
        if (!string.IsNullOrWhiteSpace(error.text)) Debugger.Verbose($"{service} :: Backend :: error.text : {error.text}");
        else if (string.IsNullOrWhiteSpace(reply)) Debugger.Verbose($"{service} :: Backend :: resultStr is null or white space");
        else
            try
            {
                return reply.Length < Long ? Unpack<T>(reply) : await Wait.Worker(() => Unpack<T>(reply));
            }
            catch (JsonException e) { Debugger.Verbose($"{url} ::fail deserialize : {e.Message}"); }
        return null;
    }

    static T? Unpack<T>(string reply) =>
        HasGap(reply) ? throw new JsonException("A list has a gap.") : SimpleJsonConverter.Deserialize<T>(reply);

    // Whether a list contains null, which the code that uses the answer doesn't expect.
    static bool HasGap(string reply)
    {
        if (!reply.Contains("null")) return false;
        var lenient = new JsonReaderOptions { AllowTrailingCommas = true, CommentHandling = JsonCommentHandling.Skip };
        var reader = new Utf8JsonReader(Encoding.UTF8.GetBytes(reply), lenient);
        for (var last = JsonTokenType.None; reader.Read(); last = reader.TokenType)
            if (reader.TokenType == JsonTokenType.Null && last is not (JsonTokenType.None or JsonTokenType.PropertyName)) return true;
        return false;
    }

    // Successful answers may contain the text of `SessionExpired`, too, as a player's name or message.
    static bool IsSuccess(string reply)
    {
        try
        {
            using var json = JsonDocument.Parse(reply);
            return json.RootElement.TryGetProperty("result", out var result) && result.ValueEquals("success");
        }
        catch (Exception e) when (e is JsonException or InvalidOperationException) { return false; }
    }
}
