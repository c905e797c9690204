/*
 * Describes the data of timed group races and sends requests about them to a service. Each
 * operation in Backend takes a key and, apart from GetRankings, a parameter record. It goes
 * through Ask, which sets the key's header, writes the record as JSON and passes it to CallRestApi
 * for posting. The answer comes back as the matching result record, or as null if the call failed.
 * Address, timeout and headers sit in one State per world, which the calls share.
 */
using System.Text.Json.Serialization;
using Glintmoor.Engine;
using Glintmoor.Game.Account;
using Glintmoor.Game.Platform.Backend;

namespace Glintmoor.Game.Competition.Races.Ranking.Keldor;

/// <summary>A season of a race, as the service describes it.</summary>
public sealed record RankingDocument
{
    /// <summary>
    /// Records compare dictionaries and arrays by reference, so two documents loaded from the same
    /// text aren't equal once they contain one. Compare rankingUniqueId to find the same season.
    /// </summary>
    public string? rankingId, rankingType;
    public int seasonNumber;

    /// <summary>The prizes by place, from "1" on. Each has its items in the order in which they're shown.</summary>
    public Dictionary<string, Dictionary<string, int>>? rewardInfo;
    public Dictionary<string, int>? groupSizeInfo, tierGroupCapacityMap;
    public Dictionary<string, string>? tierGroupMap;
    public int[]? tierClassificationInfo;
    public DateTime startTime, endTime, lastTimeToJoin, lastTimeToCreateTable;
    public Dictionary<string, object?>? metaData;
    public bool isAlive, isJoinable;

    /// <summary>
    /// Made from two stored fields, so it isn't stored itself. An id of "lake" in season 3 gives
    /// "lake-3".
    /// </summary>
    [JsonIgnore] public string rankingUniqueId => $"{rankingId}-{seasonNumber}";
}

/// <summary>A group of players who race against one another.</summary>
public sealed record GroupDocument
{
    public string? _id, rankingId;
    public int seasonNumber, groupSize, tier, remainingTime;
    public Dictionary<string, LeaderboardValue>? leaderboard;
    public Dictionary<string, string>? nameInfo;
    public Dictionary<string, Dictionary<string, int>>? rewardInfo;
    public DateTime createdAt, updatedAt;
    public bool isOver;

    /// <summary>
    /// Built like the one in RankingDocument, so a group can be matched with its season.
    /// </summary>
    [JsonIgnore] public string rankingUniqueId => $"{rankingId}-{seasonNumber}";
}

/// <summary>
/// The property names of this record and those below are also the names in the JSON. Renaming one
/// changes what is sent or found.
/// </summary>
public sealed record LeaderboardValue(string? userId, int score, Dictionary<string, object?>? metaData);

/// <summary>
/// The tier is text here, but a number in GroupDocument.
/// </summary>
public sealed record RegisterParam(string deviceId, string? rankingId, string tier, string name);
public sealed record GetMyGroupParam(string deviceId, string? rankingId);
public sealed record SubmitParam(string deviceId, string? rankingId, string name, int score);
public sealed record ReceiveRewardRequest(string deviceId, string? rankingId);
public sealed record ConfirmRequest(string deviceId, string? rankingId);
public sealed record GetRankingDocumentsParam(string deviceId);
public sealed record GetRewardParam(string deviceId);
public sealed record UpdateDeviceIdRequest(string deviceId);

/// <summary>
/// The table of players is called rankingGroup here, ranking in GetMyGroupResult and rankings in
/// SubmitResult. The names have to stay different, or the table would be read as null.
/// </summary>
public sealed record RegisterResult(
    string? result, string? reason,
    Dictionary<string, LeaderboardValue>? rankingGroup, GroupDocument? group, int remainingTime, bool isOver);
public sealed record GetMyGroupResult(
    string? result, string? reason,
    Dictionary<string, LeaderboardValue>? ranking, GroupDocument? group, int remainingTime, bool isOver);
public sealed record SubmitResult(
    string? result, string? reason,
    Dictionary<string, LeaderboardValue>? rankings, GroupDocument? group, int remainingTime, bool isOver);
/// <summary>
/// Here rankings are seasons, not the players' scores as in SubmitResult.
/// </summary>
public sealed record GetRankingsResult(string? result, string? reason, RankingDocument[]? rankings);
public sealed record GetRankingDocumentsResult(
    string? result, string? reason, RankingDocument[]? rankings, GroupDocument[]? groups, DateTime serverTime);
public sealed record ReceiveRewardResponse(string? result, string? reason, Dictionary<string, int>? reward);
/// <summary>
/// The values are open objects, unlike the plain counts in ReceiveRewardResponse, so they need a
/// check before use as numbers.
/// </summary>
public sealed record GetRewardResult(string? result, string? reason, Dictionary<string, object?>? reward, string[]? rankingIds);
public sealed record ConfirmResponse(string? result, string? reason);
public sealed record UpdateDeviceIdResponse(string? result, string? reason);

/// <summary>How races are stored and sent.</summary>
public static class JsonConverter
{
    public static string Serialize(object value) => Json.Write(value);

    /// <summary>Throws a `JsonException` if the text is damaged.</summary>
    public static T? Deserialize<T>(string text) => Json.Read<T>(text);
}

/// <summary>Calls the service for timed races in small groups. Calls that fail return null, and the player isn't told.</summary>
public static class Backend
{
    /// <summary>
    /// Looked up at each use, so that it follows the current world.
    /// </summary>
    static State state => World.Current.Get<State>();

    /// <summary>
    /// The method's name becomes the last part of the address, here "/Register". Renaming one of
    /// these methods changes where it calls.
    /// </summary>
    public static Task<RegisterResult?> Register(string? apiKey, RegisterParam param) =>
        Ask<RegisterResult>(apiKey, nameof(Register), param);
    public static Task<GetMyGroupResult?> GetMyGroup(string? apiKey, GetMyGroupParam param) =>
        Ask<GetMyGroupResult>(apiKey, nameof(GetMyGroup), param);
    public static Task<GetRankingsResult?> GetRankings(string? apiKey) => Ask<GetRankingsResult>(apiKey, nameof(GetRankings), null);
    public static Task<SubmitResult?> Submit(string? apiKey, SubmitParam param) => Ask<SubmitResult>(apiKey, nameof(Submit), param);
    public static Task<ReceiveRewardResponse?> ReceiveReward(string? apiKey, ReceiveRewardRequest param) =>
        Ask<ReceiveRewardResponse>(apiKey, nameof(ReceiveReward), param);
    public static Task<GetRankingDocumentsResult?> GetRankingDocuments(string? apiKey, GetRankingDocumentsParam param) =>
        Ask<GetRankingDocumentsResult>(apiKey, nameof(GetRankingDocuments), param);
    public static Task<GetRewardResult?> GetReward(string? apiKey, GetRewardParam param) =>
        Ask<GetRewardResult>(apiKey, nameof(GetReward), param);
    public static Task<ConfirmResponse?> Confirm(string? apiKey, ConfirmRequest param) =>
        Ask<ConfirmResponse>(apiKey, nameof(Confirm), param);
    public static Task<UpdateDeviceIdResponse?> UpdateDeviceId(string? apiKey, UpdateDeviceIdRequest param) =>
        Ask<UpdateDeviceIdResponse>(apiKey, nameof(UpdateDeviceId), param);

    /// <summary>
    /// The header stays for later calls too, and a second value for the same name replaces the
    /// first.
    /// </summary>
    public static void SetHeader(string name, string? value)
    {
        Debugger.Assert(!string.IsNullOrEmpty(name), "Keldor :: Backend :: SetHeader : name is null or empty");
        Debugger.Assert(!string.IsNullOrEmpty(value), "Keldor :: Backend :: SetHeader : value is null or empty");
        // A missing value is stored as empty text, so the dictionary holds no null.
        state.headers[name] = value ?? "";
    }

    static Task<T?> Ask<T>(string? apiKey, string operation, object? param) where T : class
    {
        Debugger.Verbose($"Keldor :: Backend :: {operation}");
        // Set before each call, as the headers are shared and may still hold the key of the call
        // before.
        SetHeader("apiKey", apiKey);
        // Without a parameter the body is empty, rather than the JSON word null.
        return CallRestApi<T>($"{state.apiRootUrl}/{operation}", param == null ? "" : JsonConverter.Serialize(param));
    }

    /// <summary>
    /// Takes a full address. Called directly, it sends the headers as they stand, with the key that
    /// was set last, if there is one.
    /// </summary>
    public static Task<T?> CallRestApi<T>(string apiUrl, string paramJsonStr) where T : class
    {
        Debugger.Assert(!string.IsNullOrEmpty(apiUrl), "Keldor :: Backend :: CallRestApi : apiUrl is null or empty");
        return ServiceCall.Post<T>("Keldor", apiUrl, paramJsonStr, state.timeOutSec, state.headers);
    }

    // The address and the timeout are read once per run.
    sealed class State
    {
        public readonly float timeOutSec = KeldorConfig.TimeOutSec;
        public readonly string? apiRootUrl = KeldorConfig.Url;
        /// <summary>
        /// Fits the JSON bodies that Ask writes. SetHeader adds to this same dictionary.
        /// </summary>
        public readonly Dictionary<string, string> headers = new() { ["Content-Type"] = "application/json" };
    }
}
