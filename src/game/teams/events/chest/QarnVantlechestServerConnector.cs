/*
 * Posts requests to the chest service and turns the replies into `DBResult` values. Public calls
 * check their ids and go through `Do` if only success matters, or through `Read` if the reply has
 * to be converted. Both rely on `Ask`, which sends the request by `CallRestApi` and derives the
 * error code, and both log by way of `Told`. Cancellation isn't made into a code but reaches the
 * caller as an exception.
 */
using System.Runtime.CompilerServices;
using Glintmoor.Engine;
using Glintmoor.Game.Account;
using Glintmoor.Game.Platform.Backend;
using Glintmoor.Game.Teams.Events.Chest.Server;
using static Glintmoor.Game.Teams.Events.Chest.QarnVantleChestDataConverter;
using static Glintmoor.Game.Teams.Events.Chest.Server.DBErrorCode;

namespace Glintmoor.Game.Teams.Events.Chest;

/// <summary>Calls the service of the team chests. Failures come back as error codes, and nothing is tried again.</summary>
public static class QarnVantlechestServerConnector
{
    const float TIMEOUT_SEC = 15;
    /// <summary>
    /// `Ask` compares with `ResponseSuccess` alone, so any other result counts as a failure.
    /// </summary>
    public const string ResponseSuccess = "success", ResponseFailure = "failure";

    // The service's address is read once, at the first use.
    sealed class State { public readonly string? _serverUrl = VantleChestConfig.Url; }

    static string Url(string path) => World.Current.Get<State>()._serverUrl + "/events/" + path;
    public static string GetOngoingURL => Url("getOngoing");
    public static string ClickBadgeURL => Url("member/clickBadge");
    public static string UpdatePointURL => Url("member/updatePoint");
    public static string GetRewardURL => Url("member/getReward");
    public static string GetContributionRewardURL => Url("member/getContributionReward");
    public static string CompleteEventURL => Url("member/completeEvent");

    public static Task<DBResult<VantleChestState>> GetOngoingAsync(string? torvaneSessionKey, GetOngoingRequest request) =>
        Read<GetOngoingResponse, VantleChestState>(torvaneSessionKey, GetOngoingURL, request, ConvertGetOngoingResponseToVantleChestState);

    public static Task<DBResult<VantleChestProgress>> ClickBadgeAsync(string? torvaneSessionKey, ClickBadgeRequest request)
    {
        Check(request.eventId, request.teamId);
        // The reply's team carries no event id, so the lambda hands on the one from the request.
        return Read<ClickBadgeResponse, VantleChestProgress>(
            torvaneSessionKey,
            ClickBadgeURL,
            request,
            reply => ConvertClickBadgeResponseToVantleChestProgress(reply, request.eventId));
    }

    public static Task<DBResult> UpdatePointAsync(string? torvaneSessionKey, UpdatePointRequest request)
    {
        Check(request.eventId, request.teamId);
        Debugger.Assert(
            request.point >= 0,
            $"{nameof(QarnVantlechestServerConnector)} :: {nameof(UpdatePointAsync)} :: point is less tan 0.");
        return Do(torvaneSessionKey, UpdatePointURL, request);
    }

    public static Task<DBResult> GetRewardAsync(string? torvaneSessionKey, GetRewardRequest request)
    {
        // `reward` is the box's `DBId`. The name is passed along so that the assertion can tell
        // which field is blank.
        Check(request.eventId, request.teamId, request.reward, nameof(request.reward));
        return Do(torvaneSessionKey, GetRewardURL, request);
    }

    public static Task<DBResult> GetContributionReward(string? torvaneSessionKey, GetContributionRewardRequest request)
    {
        Check(request.eventId, request.teamId, request.ranking, nameof(request.ranking));
        return Do(torvaneSessionKey, GetContributionRewardURL, request);
    }

    public static Task<DBResult> CompleteEventAsync(string? torvaneSessionKey, CompleteEventRequest request)
    {
        Check(request.eventId, request.teamId);
        return Do(torvaneSessionKey, CompleteEventURL, request);
    }

    /// <summary>
    /// Matches the service's wording exactly, including case: "event not found" gives
    /// NotFoundEvent, but "Event not found" gives UnknownError. So does null, which stands for a
    /// reply without a reason or no reply at all.
    /// </summary>
    public static DBErrorCode GetDBErrorCode(string? reason) => reason switch
    {
        "invalid input: eventId" or "invalid input: teamId" or "invalid input: point" or "invalid input: reward"
            or "invalid input: ranking" or "invalid input: x-consumer-username" => InvalidInput,
        "event not found" => NotFoundEvent,
        "event team not found" => NotFoundEventTeam,
        _ => UnknownError,
    };

    // ---- The way there ----

    static void Check(string? eventId, string? teamId, string? own = "-", string ownName = "", [CallerMemberName] string name = "")
    {
        // Requests with just two ids leave `own` at "-", which isn't blank and so passes the third
        // check.
        foreach (var (field, value) in new[] { (nameof(eventId), eventId), (nameof(teamId), teamId), (ownName, own) })
            Debugger.Assert(
                !string.IsNullOrWhiteSpace(value),
                $"{nameof(QarnVantlechestServerConnector)} :: {name} :: {field} is null or empty or whitespace.");
    }

    /// <summary>
    /// `name` is filled in with the public method's name and handed down explicitly, so that the
    /// log shows the call and not this helper.
    /// </summary>
    static async Task<DBResult> Do(string? key, string url, object request, [CallerMemberName] string name = "") =>
        Told(name, new DBResult((await Ask<Response>(key, url, request, name)).Error));

    static async Task<DBResult<TData>> Read<TReply, TData>(
        string? key, string url, object request, Func<TReply, TData> convert, [CallerMemberName] string name = "")
        where TReply : Response where TData : struct
    {
        var (error, reply) = await Ask<TReply>(key, url, request, name);
        // Conversion waits for None, as a failed reply may lack its data. `TData` is a struct, so
        // callers get its default and not null.
        if (error != None) return Told(name, new DBResult<TData>(error, default));
        // `reply` can't be null here, because `Ask` gives None only if the reply's result is
        // "success".
        try { return Told(name, new DBResult<TData>(convert(reply!))); }
        // An unexpected value only makes this one call fail.
        catch (Exception e) when (IsAboutValues(e))
        {
            Debugger.Warning($"{nameof(QarnVantlechestServerConnector)} :: {name} :: error:{e.Message}");
            // Skips `Told`, as the warning has already logged this outcome.
            return new(UnknownError, default);
        }
    }

    static T Told<T>(string name, T result)
    {
        Debugger.Verbose($"{nameof(QarnVantlechestServerConnector)} :: {name} :: result:{result}");
        return result;
    }

    /// <summary>
    /// The kinds of exception that unusable values cause in the converter, such as
    /// KeyNotFoundException for a missing "item" or OverflowException for a place like 9999999999.
    /// ArgumentException includes the ArgumentNullException of a null list. Other kinds pass
    /// through to the caller.
    /// </summary>
    static bool IsAboutValues(Exception e) => e is NullReferenceException or ArgumentException or InvalidOperationException
        or FormatException or OverflowException or IndexOutOfRangeException or KeyNotFoundException;

    static async Task<(DBErrorCode Error, T? Reply)> Ask<T>(string? key, string url, object request, string name) where T : Response
    {
        Debugger.Assert(
            !string.IsNullOrWhiteSpace(key),
            $"{nameof(QarnVantlechestServerConnector)} :: {name} :: torvaneSessionKey is null or empty or whitespace.");
        T? reply = null;
        // If the call throws, `reply` stays null and the code below becomes UnknownError.
        try { reply = await CallRestApi<T>(key, url, request); }
        catch (Exception e) when (e is not OperationCanceledException)
        {
            Debugger.Warning($"{nameof(QarnVantlechestServerConnector)} :: {name} :: error:{e.Message}");
        }
        // UnknownError doesn't prove that the service did nothing, since the answer may have been
        // lost on the way. `VantleChestManager` therefore loads the chest again before it settles
        // such a claim.
        return (reply?.result == ResponseSuccess ? None : GetDBErrorCode(reply?.reason), reply);
    }

    /// <summary>
    /// A null session key is sent as an empty header value, so the service decides about it and not
    /// this method.
    /// </summary>
    public static Task<T?> CallRestApi<T>(string? torvaneSessionKey, string apiUrl, object requestObject) where T : Response =>
        ServiceCall.Post<T>(
            nameof(QarnVantlechestServerConnector),
            apiUrl,
            SimpleJsonConverter.Serialize(requestObject),
            TIMEOUT_SEC,
            new Dictionary<string, string> { ["Content-Type"] = "application/json", ["apikey"] = torvaneSessionKey ?? "" });
}
