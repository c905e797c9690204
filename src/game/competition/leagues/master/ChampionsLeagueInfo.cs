/*
 * Holds a season of the league and the player's table as records that store themselves. An answer
 * from the service goes into a constructor, which copies it out of the message and saves it at
 * once as JSON; `Load` reads it back, so a known season needs no request. The store's keys contain
 * `ChampionsLeagueManager.RootRefPath`, so that has to be set before anything is saved or loaded,
 * and data saved under one path isn't found under another.
 */
using System.Text.Json;
using System.Text.Json.Serialization;
using Glintmoor.Engine;
using Proto = Glintmoor.Messages.LeagueProtocol;

namespace Glintmoor.Game.Competition.Leagues.Master;

/// <summary>
/// The JSON names are also those in the local store: if one changes, seasons saved before load with
/// a default value in that field.
/// </summary>
public sealed record ChampionsLevel(
    [property: JsonPropertyName("targetLevel")] ushort TargetLevel,
    [property: JsonPropertyName("modifiedMoveCount")] byte ModifiedMoveCount,
    [property: JsonPropertyName("difficulty")] ushort Difficulty);

public sealed record ChampionsReward(
    [property: JsonPropertyName("itemId")] string ItemId,
    [property: JsonPropertyName("count")] ushort Count);

/// <summary>A season of the league: how long it takes, and what each place brings. Times are milliseconds of the service's clock.</summary>
public sealed record ChampionsLeagueInfo(
    [property: JsonPropertyName("seasonId")] string SeasonId,
    [property: JsonPropertyName("startTimestamp")] long StartTimestamp,
    [property: JsonPropertyName("endTimestamp")] long EndTimestamp,
    [property: JsonPropertyName("enterableLevel")] int EnterableLevel,
    [property: JsonPropertyName("lastLevel")] int LastLevel,
    [property: JsonPropertyName("levels")] ChampionsLevel[] Levels,
    [property: JsonPropertyName("rewards")] ChampionsReward[] Rewards,
    [property: JsonPropertyName("difficultyDistribution")] int[] DifficultyDistribution)
{
    const string SeasonKey = "Curr_CL_SId_", InfoKey = "CL_Info_";

    static string Root => ChampionsLeagueManager.RootRefPath ?? "";
    static LeagueDatabase database => ChampionsLeagueManager.LeagueDatabase;

    /// <summary>
    /// Also writes to the store, so make one only from an answer that is to be kept.
    /// </summary>
    internal ChampionsLeagueInfo(Proto.GetChampionsLeagueResp told) : this(
        told.SeasonId ?? "",
        told.EventStartTime,
        told.EventEndTime,
        told.EnterableLevel,
        told.LastLevel,
        [.. Enumerable.Range(0, told.LevelListLength).Select(i => LevelOf(told.LevelList(i)!.Value))],
        [.. Enumerable.Range(0, told.RewardListLength).Select(i => RewardOf(told.RewardList(i)!.Value))],
        [.. Enumerable.Range(0, told.LevelDifficultyDistributionLength).Select(i => (int)told.LevelDifficultyDistribution(i))]) => Save();

    static ChampionsLevel LevelOf(Proto.Level told) => new(told.TargetLevel, told.ModifiedMoveCount, told.Difficulty);
    static ChampionsReward RewardOf(Proto.Reward told) => new(told.ItemId ?? "", unchecked((ushort)told.Count));

    /// <summary>
    /// One entry names the latest season and the other holds it. With the root "dev" and the season
    /// "s7", `Curr_CL_SId_dev` holds "s7" and `CL_Info_dev_s7` holds the JSON, which lets `Load`
    /// find the season without being given an id.
    /// </summary>
    public void Save() => database.Replace(
        LeagueDatabase.LeagueInfo,
        (SeasonKey + Root, () => SeasonId),
        ($"{InfoKey}{Root}_{SeasonId}", () => Json.Write(this)));

    /// <summary>Loads the season with this id, or the one saved last. Returns null if it isn't there.</summary>
    public static ChampionsLeagueInfo? Load(string? seasonId = null)
    {
        seasonId ??= database.Text(LeagueDatabase.LeagueInfo, SeasonKey + Root);
        if (string.IsNullOrWhiteSpace(seasonId)) return null;
        var text = database.Text(LeagueDatabase.LeagueInfo, $"{InfoKey}{Root}_{seasonId}");
        if (Read<ChampionsLeagueInfo>(text) is not { } info) return null;
        // Saved text that lacks these fields leaves null in them in spite of their types. Empty
        // arrays let callers read a length without a check.
        return info with
        {
            Levels = info.Levels ?? [],
            Rewards = info.Rewards ?? [],
            DifficultyDistribution = info.DifficultyDistribution ?? [],
        };
    }

    /// <summary>Returns null if the text is empty or damaged. The caller then asks the service again.</summary>
    internal static T? Read<T>(string text) where T : class
    {
        if (string.IsNullOrWhiteSpace(text)) return null;
        try { return Json.Read<T>(text); }
        catch (JsonException e)
        {
            Debugger.Warning($"What was known of the league is damaged: {e.Message}");
            return null;
        }
    }
}

/// <summary>The group of players with whom the player competes in a season.</summary>
public sealed record ChampionsLeagueTableInfo(
    [property: JsonPropertyName("seasonId")] string SeasonId,
    [property: JsonPropertyName("tableId")] string TableId,
    [property: JsonPropertyName("startTimestamp")] long StartTimestamp,
    [property: JsonPropertyName("endTimestamp")] long EndTimestamp,
    [property: JsonPropertyName("users")] Dictionary<string, ChampionsLeagueTableInfo.LeagueUser>? Users)
{
    const string TableKey = "ChampionsLeagueTableData_";

    public sealed record LeagueUser(int JoinIndex, string UserId, int TrophyCount, long UpdateTime, bool IsRewarded);

    /// <summary>
    /// Filled by the first `GetUsers` and then handed to each caller, so the array mustn't be
    /// changed. A `with` copy takes it along: changing `Users` that way after `GetUsers` would keep
    /// the old order.
    /// </summary>
    LeagueUser[]? sorted;

    static string Key => TableKey + ChampionsLeagueManager.RootRefPath;
    static LeagueDatabase database => ChampionsLeagueManager.LeagueDatabase;

    internal ChampionsLeagueTableInfo(Proto.ChampionsLeagueTable told) : this(
        told.SeasonId ?? "",
        told.UId ?? "",
        told.EventStartTime,
        told.EventEndTime,
        UsersOf(told)) => Save();

    static Dictionary<string, LeagueUser> UsersOf(Proto.ChampionsLeagueTable told)
    {
        var users = Enumerable.Range(0, told.UsersLength).Select(i => told.Users(i)).OfType<Proto.ChampionsLeagueUser>();
        // A repeated id makes `ToDictionary` throw, and a missing id counts as empty text. The
        // manager's `Answered` turns the exception into `NetworkUnreachable`, and the table held
        // before stays.
        return users
            .Select(static u => new LeagueUser(u.JoinIndex, u.UserId ?? "", u.TrophyCount, u.UpdateTime, u.IsRewarded))
            .ToDictionary(static u => u.UserId);
    }

    public void Save() => database.Replace(LeagueDatabase.TableInfo, (Key, () => Json.Write(this)));

    public static ChampionsLeagueTableInfo? Load()
    {
        var text = database.Text(LeagueDatabase.TableInfo, Key);
        if (ChampionsLeagueInfo.Read<ChampionsLeagueTableInfo>(text) is not { } table) return null;
        // The key decides a user's id, whatever the entry itself says, so lookups by key and by
        // `UserId` agree. `sorted` is still null at this point, so the copy gets its order from
        // the new values.
        return table with { Users = table.Users?.ToDictionary(static u => u.Key, static u => u.Value with { UserId = u.Key }) };
    }

    public static void ClearTableData()
    {
        database.Replace(LeagueDatabase.TableInfo);
        // An entry under the same key in `Preferences` goes too; the flush is spared if there is
        // none.
        if (!Preferences.HasKey(Key)) return;
        Preferences.DeleteKey(Key);
        Preferences.Flush();
    }

    /// <summary>By place, the leader first: more trophies are better, and among equals those who had them earlier.</summary>
    public LeagueUser[]? GetUsers() => sorted ??= Users?.Values
        .OrderByDescending(static u => u.TrophyCount)
        .ThenBy(static u => u.UpdateTime)
        .ThenBy(static u => u.JoinIndex)
        .ToArray();
}

public static class LeagueUserExtensions
{
    /// <summary>
    /// Counts from 0, so in the array from `GetUsers` the place is this plus 1. The result is -1 if
    /// the user isn't in the table.
    /// </summary>
    public static int GetUserIndex(this ChampionsLeagueTableInfo.LeagueUser[] users, string? userId) =>
        Array.FindIndex(users, u => u.UserId == userId);
    public static ChampionsLeagueTableInfo.LeagueUser? GetUser(this ChampionsLeagueTableInfo.LeagueUser[] users, string? userId) =>
        Array.Find(users, u => u.UserId == userId);
}
