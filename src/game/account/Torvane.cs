/*
 * Sends requests to the account service and parses its replies into the response records. CreateId
 * and Login use the stored headers as they are, while the methods that act on a session pass
 * through Keyed, which first puts the session key into those headers. URLs, timeout and headers
 * live in one State of the current World, so the calls share them. Replies are handed on unjudged:
 * callers must check for null and read `result` themselves.
 */
using Glintmoor.Engine;
using Glintmoor.Game.Platform.Backend;

namespace Glintmoor.Game.Account.Torvane;

public sealed record LoginParam(string userId, string password);
public sealed record GetSocialIdParam(string socialType, string? socialId);
/// <summary>
/// `previousId` is empty when the identity had no account yet. When the player keeps this device's
/// account, it's the id of the account that the identity belonged to.
/// </summary>
public sealed record LinkSocialIdParam(string socialType, string? socialId, string previousId);
public sealed record UnlinkSocialIdParam(string socialType, string? socialId);

/// <summary>
/// Fields are nullable because a refusal may carry only `result` and `reason`. Check the ones you
/// need even after "success", as the login code does with `session`.
/// </summary>
public sealed record CreateIdResponse(string? result, string? reason, string? userId, string? password, string? session);
public sealed record LoginResponse(string? result, string? reason, string? session);
public sealed record DeleteIdResponse(string? result, string? reason);
public sealed record GetSocialIdResponse(string? result, string? reason, string? userId, string? password);
public sealed record LinkSocialIdResponse(string? result, string? reason);
public sealed record UnlinkSocialIdResponse(string? result, string? reason);

public static class ResponseMessages
{
    public const string SessionExpired = ServiceCall.SessionExpired;
}

/// <summary>The account service: an account for each installation, its sessions, and the social identities linked to it.</summary>
public static class Backend
{
    static State state => World.Current.Get<State>();

    public static Task<CreateIdResponse?> CreateId() => CallRestApi<CreateIdResponse>(state.loginApiRootUrl + "/CreateId", "");
    public static Task<LoginResponse?> Login(LoginParam param) =>
        CallRestApi<LoginResponse>(state.loginApiRootUrl + "/Login", SimpleJsonConverter.Serialize(param));
    public static Task<DeleteIdResponse?> DeleteId(string? apiKey) =>
        Keyed<DeleteIdResponse>(apiKey, state.loginApiRootUrl + "/DeleteId", null);
    public static Task<GetSocialIdResponse?> GetSocialId(string? apiKey, GetSocialIdParam param) =>
        Keyed<GetSocialIdResponse>(apiKey, state.socialApiRootUrl + "/GetSocialId", param);
    public static Task<LinkSocialIdResponse?> LinkSocialId(string? apiKey, LinkSocialIdParam param) =>
        Keyed<LinkSocialIdResponse>(apiKey, state.socialApiRootUrl + "/LinkSocialId", param);
    public static Task<UnlinkSocialIdResponse?> UnlinkSocialId(string? apiKey, UnlinkSocialIdParam param) =>
        Keyed<UnlinkSocialIdResponse>(apiKey, state.socialApiRootUrl + "/UnlinkSocialId", param);

    /// <summary>Replaces the header of that name, or adds it; all later requests carry it.</summary>
    public static void SetHeader(string name, string? value)
    {
        Debugger.Assert(!string.IsNullOrEmpty(name), "Backend.SetHeader name instance is null or empty");
        Debugger.Assert(!string.IsNullOrEmpty(value), "Backend.SetHeader value instance is null or empty");
        // A null value overwrites the entry too, so a call without a key doesn't go on carrying
        // the key of an earlier session.
        state.headers[name] = value ?? "";
    }

    static Task<T?> Keyed<T>(string? apiKey, string url, object? param) where T : class
    {
        SetHeader("apiKey", apiKey);
        // DeleteId has no parameters and sends an empty body; only the key in the header tells
        // which account is meant.
        return CallRestApi<T>(url, param == null ? "" : SimpleJsonConverter.Serialize(param));
    }

    public static Task<T?> CallRestApi<T>(string apiUrl, string paramJsonStr) where T : class =>
        ServiceCall.Post<T>("Torvane", apiUrl, paramJsonStr, state.timeOutSec, state.headers);

    // The service's settings. They're read only once, so changes apply from the next start on.
    sealed class State
    {
        public readonly float timeOutSec = TorvaneConfig.TimeOutSec;
        public readonly string? loginApiRootUrl = TorvaneConfig.LoginUrl, socialApiRootUrl = TorvaneConfig.SocialUrl;
        /// <summary>
        /// Only the reference is fixed. SetHeader changes the entries while the game runs.
        /// </summary>
        public readonly Dictionary<string, string> headers = new() { ["Content-Type"] = "application/json" };
    }
}
