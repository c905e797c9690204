/*
 * Defines the lines, requests and answers exchanged with the service that keeps the boards, and
 * the calls that send them. Each named call in Backend goes through Ask, which writes the request
 * as JSON, sets the key as a header and posts it through CallRestApi. The root address, timeout
 * and headers sit in one State object that the calls share, so a header stays set for later calls
 * until it is overwritten. An answer that does arrive can still report a failure, which IsFailure
 * tells.
 */
using Glintmoor.Engine;
using Glintmoor.Game.Account;
using Glintmoor.Game.Platform.Backend;

namespace Glintmoor.Game.Competition.Leagues.Leaderboard.Talmor;

/// <summary>A line of a board, as the service sends it.</summary>
public interface IResponseItemData;

public record PlayerItemData : IResponseItemData
{
    /// <summary>
    /// Each of these can be null, so code that reads a line has to cope with a missing id, name or
    /// country.
    /// </summary>
    public string? userId, name, country;

    /// <summary>Stars, and cleared levels.</summary>
    public int score1, score2;

    /// <summary>Its entry "teamInfo" describes the player's team.</summary>
    public Dictionary<string, object?>? metaData;
}

/// <summary>
/// Adds no fields, so code written for players takes friends too. Records also compare their types,
/// so a friend never equals a plain PlayerItemData with the same values.
/// </summary>
public sealed record FriendItemData : PlayerItemData;

public sealed record TeamItemData : IResponseItemData
{
    public string? teamId, name, country;
    public int score, memberCount;
    public Dictionary<string, object?>? metaData;
}

public sealed record PlayersListRequest(string country);
/// <summary>
/// The two scores have the same order as in PlayerItemData, stars first and then cleared levels.
/// Both are int, so the compiler won't notice if they are swapped.
/// </summary>
public sealed record PlayersUpdateRequest(
    string? userId, string name, int score1, int score2, string country, Dictionary<string, object?>? metaData);
public sealed record PlayersUpdateMetaDataRequest(string[] userIds, Dictionary<string, object?>? metaData);
public sealed record PlayersFriendsRequest(string[] userIds);
public sealed record TeamsListRequest(string country);
/// <summary>
/// `score` and `memberCount` are neighbours of the same type, so swapping them compiles as well.
/// </summary>
public sealed record TeamsUpdateRequest(
    string teamId, string name, int score, int memberCount, string country, Dictionary<string, object?>? metaData);

/// <summary>The fields that all answers have. `reason` is set if `result` is "failure".</summary>
public record Response
{
    public string? result, reason;
    /// <summary>
    /// Only the exact lower-case text counts. A missing or different result is not taken as a
    /// failure.
    /// </summary>
    public bool IsFailure => result == "failure";
}

/// <summary>
/// One answer carries both the global and the local board, and either can be null.
/// </summary>
public sealed record PlayersListResponse : Response { public PlayerItemData[]? global, local; }
public sealed record PlayersUpdateResponse : Response;
public sealed record PlayersUpdateMetaDataResponse : Response;
public sealed record PlayersFriendsResponse : Response { public FriendItemData[]? friends; }
public sealed record TeamsUpdateResponse : Response;

public sealed record TeamsListResponse : Response
{
    public int capacity;
    public TeamItemData[]? global, local;
}

/// <summary>Calls the service that keeps the boards. Calls that fail return null.</summary>
public static class Backend
{
    /// <summary>
    /// Looked up on each use and not kept in a static field, so it follows the current world.
    /// </summary>
    static State state => World.Current.Get<State>();

    /// <summary>
    /// This call and those below differ only in their types and path. The operation's name serves
    /// the log alone, so renaming a method leaves the address unchanged.
    /// </summary>
    public static Task<PlayersListResponse?> PlayersList(string? apiKey, PlayersListRequest request) =>
        Ask<PlayersListResponse>(apiKey, nameof(PlayersList), "/players/list", request);
    public static Task<PlayersUpdateResponse?> PlayersUpdate(string? apiKey, PlayersUpdateRequest request) =>
        Ask<PlayersUpdateResponse>(apiKey, nameof(PlayersUpdate), "/players/update", request);
    public static Task<PlayersUpdateMetaDataResponse?> PlayersUpdateMetaData(string? apiKey, PlayersUpdateMetaDataRequest request) =>
        Ask<PlayersUpdateMetaDataResponse>(apiKey, nameof(PlayersUpdateMetaData), "/players/updateMetaData", request);
    public static Task<PlayersFriendsResponse?> PlayersFriends(string? apiKey, PlayersFriendsRequest request) =>
        Ask<PlayersFriendsResponse>(apiKey, nameof(PlayersFriends), "/players/friends", request);
    public static Task<TeamsListResponse?> TeamsList(string? apiKey, TeamsListRequest request) =>
        Ask<TeamsListResponse>(apiKey, nameof(TeamsList), "/teams/list", request);
    public static Task<TeamsUpdateResponse?> TeamsUpdate(string? apiKey, TeamsUpdateRequest request) =>
        Ask<TeamsUpdateResponse>(apiKey, nameof(TeamsUpdate), "/teams/update", request);

    public static void SetHeader(string name, string? value)
    {
        Debugger.Assert(!string.IsNullOrEmpty(name), "Talmor :: Backend :: SetHeader : name is null or empty");
        Debugger.Assert(!string.IsNullOrEmpty(value), "Talmor :: Backend :: SetHeader : value is null or empty");
        // Replaces an earlier value of the same name. The dictionary holds no nulls, so a null
        // becomes an empty text if the assertion lets it through.
        state.headers[name] = value ?? "";
    }

    static Task<T?> Ask<T>(string? apiKey, string operation, string path, object request) where T : class
    {
        var text = Json.Write(request);
        Debugger.Verbose($"Talmor :: Backend :: {operation} / request : {text} / url : {state.apiRootUrl}{path}");
        // Has to come before CallRestApi, which sends the shared headers as they are at that
        // moment. The key travels there and is not part of the JSON text.
        SetHeader("apiKey", apiKey);
        return CallRestApi<T>(state.apiRootUrl + path, text);
    }

    /// <summary>
    /// Posts text that is already JSON to a full address. A direct caller sends whatever headers
    /// were set last, including the key of an earlier Ask. T must be a class so that null can stand
    /// for a failed call.
    /// </summary>
    public static Task<T?> CallRestApi<T>(string apiUrl, string paramJsonStr) where T : class
    {
        Debugger.Assert(!string.IsNullOrEmpty(apiUrl), "Talmor :: Backend :: CallRestApi : apiUrl is null or empty");
        Debugger.Assert(!string.IsNullOrEmpty(paramJsonStr), "Talmor :: Backend :: CallRestApi : paramJsonStr is null or empty");
        return ServiceCall.Post<T>("Talmor", apiUrl, paramJsonStr, state.timeOutSec, state.headers);
    }

    // The address and the timeout are read once per run.
    sealed class State
    {
        public readonly float timeOutSec = TalmorConfig.TimeOutSec;
        public readonly string? apiRootUrl = TalmorConfig.Url;
        /// <summary>
        /// Starts with the content type only; the first Ask adds the key.
        /// </summary>
        public readonly Dictionary<string, string> headers = new() { ["Content-Type"] = "application/json" };
    }
}
