/*
 * Posts requests to the team service and turns its answers into DBResult values. Each operation
 * names a path and a function that translates the service's refusal texts into error codes. Those
 * without a payload go through Do, the others call Ask directly and convert the reply if there's
 * no error. Ask relies on CallRestApi, which serializes, posts, watches for an expired session and
 * gives null if no usable answer came. Such a null ends as UnknownError, just like an unlisted
 * refusal text.
 */
using System.Runtime.CompilerServices;
using System.Text.Json;
using Glintmoor.Engine;
using Glintmoor.Game.Account;
using Glintmoor.Game.Platform.Backend;
using static Glintmoor.Game.Teams.Service.DBErrorCode;

namespace Glintmoor.Game.Teams.Service;

/// <summary>Calls the team service. Failures come back as error codes, never as exceptions, and nothing is tried again.</summary>
public static class QarnTeamServerConnector
{
    public const string ResponseSuccess = "success", ResponseFailure = "failure";
    /// <summary>
    /// Searched for in the raw answer text, so it's found even where the JSON can't be read.
    /// </summary>
    const string SessionExpired = Account.Torvane.ResponseMessages.SessionExpired;

    // The service's address and timeout are read once, at the first use.
    sealed class State
    {
        public readonly string? ServerUrl = VantleConfig.VantleUrl;
        public readonly float TimeoutSec = VantleConfig.TimeOutSecond;
    }

    /// <summary>
    /// Looked up at each access, so the settings belong to the current World and not to a static
    /// field that would outlive it.
    /// </summary>
    static State state => World.Current.Get<State>();
    public static string? ServerUrl => state.ServerUrl;
    public static float TimeoutSec => state.TimeoutSec;

    /// <summary>
    /// Has nothing to prepare, since State reads the settings when they're first needed.
    /// </summary>
    public static void Init(Vantle vantle) { }

    // ---- The operations: what the service says when it refuses differs from one to the next ----

    public static async Task<DBResult<TeamList>> GetTeamListAsync(string? key, TeamListRequest request, int maxCount)
    {
        // Refusal texts are compared exactly, including case and final dots. This path says
        // "Invalid input" where the update path says "invalid input", so the functions can't be
        // swapped or merged without checking each text.
        var (error, reply) = await Ask<TeamListResponse>(
            key,
            "/teams/list",
            request,
            static reason => reason == "Invalid input" ? InvalidInput : UnknownError);
        // None occurs only if a reply with the result "success" exists, so the reply isn't null in
        // that branch. On failure the caller gets an empty list instead of null.
        return new(error, error == None ? QarnTeamDataConverter.ConvertTeamListResponseToTeamList(reply!, maxCount) : new([]));
    }

    public static async Task<DBResult<TeamId>> CreateTeamAsync(string? key, TeamCreateRequest request)
    {
        var (error, reply) = await Ask<TeamCreateResponse>(key, "/teams/create", request, static reason => reason switch
        {
            "Invalid input" => InvalidInput,
            "Error Some teams have already joined" => AlreadyHasJoinedTeam,
            "Error in Create New Team" => ServerError,
            _ => UnknownError,
        });
        // On failure the result still holds a TeamId, but one around null, so check the error
        // before using it.
        return new(error, new(error == None ? reply!.teamId : null));
    }

    /// <summary>
    /// Returns the task of Do directly. The caller's name is filled in here, so the log says
    /// UpdateTeamAsync.
    /// </summary>
    public static Task<DBResult> UpdateTeamAsync(string? key, TeamUpdateRequest request) =>
        Do(key, "/teams/update", request, static reason => reason switch
        {
            "invalid input" => InvalidInput,
            "user not found" => NotExistUserID,
            "not authorized" => NoAuthority,
            "team id not matched" => NotExistTeamID,
            "Error updateTeam" => ServerError,
            _ => UnknownError,
        });

    public static async Task<DBResult<Team>> GetTeamInfoAsync(string? key, TeamReadInfoRequest request)
    {
        var (error, reply) = await Ask<TeamReadInfoResponse>(key, "/teams/read", request, static reason => reason switch
        {
            "Invalid input" => InvalidInput,
            "Team Not Found" => NotExistTeamID,
            _ => UnknownError,
        });
        // After a failure the team is an empty default object, which only the error tells apart
        // from a real one.
        return new(error, error == None ? QarnTeamDataConverter.ConvertTeamInfoResponseToTeam(reply!) : new());
    }

    /// <summary>
    /// Keeps the reasons for a refused entry apart (full team, low level, blacklist), so that the
    /// caller can tell the player which one applies.
    /// </summary>
    public static Task<DBResult> CreateTeamMemberAsync(string? key, TeamMemberCreateRequest request) =>
        Do(key, "/teams/members/create", request, static reason => reason switch
        {
            "invalid input" or "invalid type (Open or Private)" => InvalidInput,
            "already a registered member." => AlreadyExistUID,
            "team not found" => NotExistTeamID,
            "There is a limit on the number of team members." => TeamIsFull,
            "x-consumer-username is null" => NotExistUserID,
            "user level smaller than the required level" => LevelIsNotEnough,
            "user is included in the blacklist." => KickedMemberID,
            "error in createMember" => ServerError,
            _ => UnknownError,
        });

    public static Task<DBResult> UpdateTeamMemberScoreAsync(string? key, TeamMemberScoreUpdateRequest request) =>
        Do(key, "/teams/members/updateScore", request, static reason => reason switch
        {
            "invalid input" => InvalidInput,
            "team not found" => NotExistTeamID,
            "user not found" => NotExistUserID,
            "error in updateMemberScore" => ServerError,
            _ => UnknownError,
        });

    /// <summary>
    /// "already a registered member." means AlreadyHasJoinedTeam here, but AlreadyExistUID when a
    /// member is created. The same text can need another code on another path.
    /// </summary>
    public static Task<DBResult> UpdateTeamMemberRankAsync(string? key, TeamMemberRankUpdateRequest request) =>
        Do(key, "/teams/members/updateRank", request, static reason => reason switch
        {
            "invalid input" or "invalid input : Only Member or Co-Leader can be entered in the rank field" => InvalidInput,
            "team not found" => NotExistTeamID,
            "There is a limit on the number of team members." => TeamIsFull,
            "user not found" => NotExistUserID,
            "already a registered member." => AlreadyHasJoinedTeam,
            "not authorized" => NoAuthority,
            "not a member of the team." => UserNotJoinTeam,
            "error in updateMemberRank" => ServerError,
            _ => UnknownError,
        });

    /// <summary>
    /// Has no case for a missing team, so a text such as "team not found" would come back as
    /// UnknownError.
    /// </summary>
    public static Task<DBResult> UpdateTeamMemberMetaDataAsync(string? key, TeamMemberMetaDataUpdateRequest request) =>
        Do(key, "/teams/members/updateMetaData", request, static reason => reason switch
        {
            "invalid input" => InvalidInput,
            "user not found" => NotExistUserID,
            "error in updateMemberMetaData" => ServerError,
            _ => UnknownError,
        });

    /// <summary>
    /// Here the text is "user not found." with a dot, while the score, rank and metadata paths have
    /// none. Without the dot it would fall through to UnknownError.
    /// </summary>
    public static Task<DBResult> DeleteTeamMemberAsync(string? key, TeamMemberDeleteRequest request) =>
        Do(key, "/teams/members/delete", request, static reason => reason switch
        {
            "invalid input" => InvalidInput,
            "user not found." => NotExistUserID,
            "not authorized" => NoAuthority,
            "error in deleteMember" or "error in getTeamScoreByMembers" => ServerError,
            _ => UnknownError,
        });

    public static async Task<DBResult<TeamMember>> GetMyTeamMemberInfoAsync(string? key, MyTeamMemberReadRequest request)
    {
        var (error, reply) = await Ask<TeamMemberReadInfoResponse>(key, "/teams/members/read", request, static reason => reason switch
        {
            "invalid input" => InvalidInput,
            "user not found." => NotExistUserID,
            "error in readMember" => ServerError,
            _ => UnknownError,
        });
        // A successful answer without a member tells nothing about the player.
        if (error == None && reply!.member == null) return new(UnknownError, new());
        // With None the member is present, because the check above has already returned otherwise.
        // The converter's branch for a missing member isn't reached from here.
        return new(error, error == None ? QarnTeamDataConverter.ConvertTeamMemberDataToTeamMember(reply!.member) : new());
    }

    /// <summary>
    /// NotAwaitingUser separates a request that is no longer waiting from a failed call.
    /// </summary>
    public static Task<DBResult> RefuseJoinAsync(string? key, RefuseJoinRequest request) =>
        Do(key, "/teams/members/refuseJoin", request, static reason => reason switch
        {
            "invalid input" => InvalidInput,
            "not authorized" => NoAuthority,
            "not awaiting user" => NotAwaitingUser,
            "server error" => ServerError,
            _ => UnknownError,
        });

    // ---- The way there ----

    static async Task<DBResult> Do(
        string? key, string path, object request, Func<string?, DBErrorCode> codeOf, [CallerMemberName] string name = "") =>
        new((await Ask<Response>(key, path, request, codeOf, name)).Error);

    /// <summary>
    /// Gives the error code together with the reply, which may be null or a refusal, so callers
    /// must check the code first. The name serves only the log; Do passes on the one it received,
    /// or else the log would show "Do".
    /// </summary>
    static async Task<(DBErrorCode Error, T? Reply)> Ask<T>(
        string? key, string path, object request, Func<string?, DBErrorCode> codeOf, [CallerMemberName] string name = "")
        where T : Response
    {
        T? reply = null;
        // Exceptions are logged and leave the reply null, so they end as an error code below.
        // Cancellation is let through, so it reaches the awaiting caller as an exception.
        try { reply = await CallRestApi<T>(key, ServerUrl + path, request); }
        catch (Exception e) when (e is not OperationCanceledException)
        {
            Debugger.Warning($"{nameof(QarnTeamServerConnector)} :: {name} :: error:{e.Message}");
        }
        // A reply with result "failure" and reason "team not found" gives NotExistTeamID where the
        // path lists that text. With no reply the reason is null, which matches no listed text and
        // gives UnknownError.
        var error = reply?.result == ResponseSuccess ? None : codeOf(reply?.reason);
        Debugger.Verbose($"{nameof(QarnTeamServerConnector)} :: {name} :: result:{new DBResult(error)}");
        return (error, reply);
    }

    /// <summary>
    /// Gives the parsed answer, including refusals, or null if nothing was sent, the session has
    /// expired, the post failed or the JSON was unreadable.
    /// </summary>
    static async Task<T?> CallRestApi<T>(string? key, string apiUrl, object request) where T : Response
    {
        // Nothing is sent before the helper is ready; the caller sees UnknownError.
        if (!TorvaneHelper.IsReady) return null;
        Debugger.Assert(!string.IsNullOrEmpty(key), $"{nameof(QarnTeamServerConnector)} :: CallRestApi :: apiKey is null or empty");
        var text = SimpleJsonConverter.Serialize(request);
        var title = $"{nameof(QarnTeamServerConnector)} :: CallRestApi :: apiUrl:{apiUrl}";
        // Takes the key out of the logged body, since several requests carry an apikey field. The
        // check for an empty key is needed because Replace throws on an empty search text.
        Debugger.Verbose($"{title}, request: {(string.IsNullOrEmpty(key) ? text : text.Replace(key, ""))}");
        var headers = new Dictionary<string, string> { ["Content-Type"] = "application/json", ["apikey"] = key ?? "" };
        var (error, reply) = await WebRequestHelper.Post(apiUrl, text, TimeoutSec, headers);
        Debugger.Verbose($"{title}, response: {reply}");
        // Parsed before the session check, which needs the result. Unreadable JSON only leaves
        // this null, so the raw text can still be searched for the expiry message.
        T? read = null;
        if (!string.IsNullOrWhiteSpace(reply))
            try { read = SimpleJsonConverter.Deserialize<T>(reply); }
            catch (JsonException e) { Debugger.Warning($"{title}, deserialize fail : {e.Message}"); }
        // A successful answer may contain these words, too, if some player has written them.
        if (reply?.Contains(SessionExpired) == true && read?.result != ResponseSuccess)
        {
            // Reached as well if the body couldn't be parsed, for instance a plain text that
            // contains the message. The check stands before the one for error.text, so that an
            // expired session is noticed even when the post reports an error.
            Debugger.Verbose("Session Expired !!");
            TorvaneHelper.SetSessionExpire();
            return null;
        }
        // An error text outweighs the body: even a parsed reply is dropped, and its reason isn't
        // translated. A blank body counts as a failure too.
        if (!string.IsNullOrWhiteSpace(error.text) || string.IsNullOrWhiteSpace(reply))
        {
            Debugger.Warning($"{title}, error.text : {error.text}\n{title}, resultString : {reply}");
            return null;
        }
        if (read != null) Debugger.Verbose($"{title}, deserialize success : {read}");
        // Still null if the body was unreadable, which has been logged above.
        return read;
    }
}
