using System.Text.Json;
using Glintmoor.Engine;

namespace Glintmoor.Game.Account;

/// What the services of an account have in common. Whatever goes wrong, the answer is nothing, and nobody is bothered.
static class ServiceCall
{
    /// What a service says to a key that it doesn't accept any more.
    public const string SessionExpired = "Invalid authentication credentials";

    /// The request's text is never logged: it may hold a password or a whole save.
    public static async Task<T?> Post<T>(string service, string url, string text, float timeOutSec, IReadOnlyDictionary<string, string> headers, bool isForm = false) where T : class
    {
        Debugger.Verbose($"{service} :: Backend :: apiUrl : {url}");
        var (error, reply) = isForm
            ? await WebRequestHelper.Post(url, await Aside(() => GZipCompressor.Compress(text)), timeOutSec, headers)
            : await WebRequestHelper.Post(url, text, timeOutSec, headers);
        if (reply?.Contains(SessionExpired) == true)
        {
            Debugger.Verbose("Session Expired !!");
            TorvaneHelper.SetSessionExpire();
            return null;
        }
        if (!string.IsNullOrWhiteSpace(error.text)) Debugger.Verbose($"{service} :: Backend :: error.text : {error.text}");
        else if (string.IsNullOrWhiteSpace(reply)) Debugger.Verbose($"{service} :: Backend :: resultStr is null or white space");
        else
            try { return SimpleJsonConverter.Deserialize<T>(reply); }
            catch (JsonException e) { Debugger.Verbose($"{url} ::fail deserialize : {e.Message}"); }
        return null;
    }

    /// Work that would hold up a frame goes to another thread. Where only ticks count, it's done at once.
    public static Task<T> Aside<T>(Func<T> work) => World.Current.Options.Time == null ? Task.FromResult(work()) : Wait.Worker(work);
}
