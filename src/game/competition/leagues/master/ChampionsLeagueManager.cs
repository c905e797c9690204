/*
 * Keeps what the client knows of the league in step with the service: requests fill `LeagueInfo`
 * and `TableInfo`, whose records save themselves, and the count of wins is stored before it's
 * sent. `SetDefaultInfo` has to come first, since requests need the app name and the store's keys
 * contain the root path; `LoadLeagueInfo` then opens the database, finds the season and listens
 * for its end to ask for the next. Requests go through `Answered`, which turns failures into
 * results, and those for a table also through `Take`, which replaces `TableInfo` only when a table
 * has come.
 */
using Glintmoor.Engine;

namespace Glintmoor.Game.Competition.Leagues.Master;

/// <summary>
/// The league's data from its service: the season, the player's table, and how many levels they have won in it.
/// The game's own rules are in `MasterLeague`.
/// </summary>
public sealed class ChampionsLeagueManager : Singleton<ChampionsLeagueManager>, IDisposable
{
    /// <summary>
    /// `NetworkUnreachable` also stands for an unreadable answer and for having no wins to send.
    /// `NoTable` means that the service did answer, but without a table.
    /// </summary>
    public enum RequestResult { NetworkUnreachable, ArgumentNullException, NoTable, Ok }

    const string LevelKey = "clLevel_", NoUser = "userId Can't be null";

    readonly Lazy<LeagueDatabase> database = new(static () => new LeagueDatabase());
    TimerType? leagueEndTimerType;
    string appName = null!, rootRefPath = "";

    // The season in which `currLevel` was counted.
    string currSeason = "";
    ushort currLevel;
    bool isListening;

    public static string RootRefPath => Instance.rootRefPath;
    public static LeagueDatabase LeagueDatabase => Instance.database.Value;
    public ChampionsLeagueInfo? LeagueInfo { get; private set; }
    public ChampionsLeagueTableInfo? TableInfo { get; private set; }

    /// <summary>
    /// Listeners are kept by the current world and not in a static field, so adding and removing
    /// one have to happen in the same world.
    /// </summary>
    public static event Action<ChampionsLeagueInfo> OnLeagueInfoUpdated
    {
        add => World.Current.Get<Listeners>().Updated += value;
        remove => World.Current.Get<Listeners>().Updated -= value;
    }

    static DateTime Now => ServerTime.Instance.GetServerTime();
    static string KeyOf(string season) => $"{LevelKey}{RootRefPath}_{season}";

    public void SetDefaultInfo(TimerType endTimerType, string? appName, string? rootRefPath)
    {
        leagueEndTimerType = endTimerType;
        this.appName = appName ?? "";
        this.rootRefPath = rootRefPath ?? "";
    }

    // ---- The season ----

    // Whether `LeagueInfo` is the present season. One that begins later was loaded while the clock was wrong.
    bool KnowsSeason => LeagueInfo is { SeasonId.Length: > 0 } held
        && Now.ToTimestamp() is var now && held.StartTimestamp <= now && now <= held.EndTimestamp;

    public async Task LoadLeagueInfo()
    {
        await LeagueDatabase.Open();
        LeagueInfo = ChampionsLeagueInfo.Load() ?? LeagueInfo;
        if (KnowsSeason)
        {
            World.Current.Get<Listeners>().Updated?.Invoke(LeagueInfo!);
            SetTimer(LeagueInfo!);
        }
        else await RequestGetChampionsLeague();
        // Refreshes a table that is already known, for instance from `ReadTableInfoFromLocalData`.
        // If the request fails, the old table stays.
        if (TableInfo is { TableId.Length: > 0 } table) await RequestGetChampionsLeagueTableByTableId(table.TableId);
        // Loading again mustn't add a second listener, or the end of a season would send two
        // requests.
        if (isListening) return;
        isListening = true;
        TimerManager.Instance.AddListener(leagueEndTimerType!, TimerEventType.TimerEnd, (_, _) => Flow.Run(RequestGetChampionsLeague));
    }

    void SetTimer(ChampionsLeagueInfo info)
    {
        var end = DateTime.SpecifyKind(DateTimeExtension.ToDateTime(info.EndTimestamp), DateTimeKind.Utc);
        TimerManager.Instance.AddTimer(leagueEndTimerType!, end);
    }

    public async Task RequestGetChampionsLeague()
    {
        // Built inside `Answered`, so an answer that can't be copied counts as a failed request
        // too and leaves `LeagueInfo` as it was.
        var (result, info) = await Answered(async () =>
            new ChampionsLeagueInfo(await ChampionsLeagueProtocol.RequestGetChampionsLeague(appName, rootRefPath)));
        if (result == RequestResult.Ok && info is { SeasonId.Length: > 0 })
        {
            LeagueInfo = info;
            SetTimer(info);
            World.Current.Get<Listeners>().Updated?.Invoke(info);
        }
        // An `Ok` isn't enough: if the season sent ended at 1000 and it's now 1001, the asking
        // goes on.
        if (!KnowsSeason) _ = Flow.Until(LookAgain, isLater: true);
    }

    // Asks again, as a service whose clock is a little behind still sends the season that has just ended.
    async Task<bool> LookAgain()
    {
        // Another request may have brought the season in the meantime.
        if (!KnowsSeason) await RequestGetChampionsLeague();
        return KnowsSeason;
    }

    /// <summary>
    /// Unlike `LoadLeagueInfo`, this sets null if nothing is stored, and it tells no listener.
    /// </summary>
    public void ReadLeagueInfoFromLocalData() => LeagueInfo = ChampionsLeagueInfo.Load();
    public ChampionsReward[]? GetRewards() => LeagueInfo?.Rewards;

    // ---- The player's levels ----

    /// <summary>Levels that the player has won this season: the service's count, or the local one if it's higher.</summary>
    public int GetCurrentLevel(string? userId)
    {
        // Trophies of another season mustn't count, hence the comparison of seasons. With 12 at
        // the service and 9 here the level becomes 12; with 15 here it stays 15. The raised count
        // is kept in memory only.
        if (TableInfo?.GetUsers()?.GetUser(userId) is { } own && TableInfo.SeasonId == currSeason && own.TrophyCount > currLevel)
            currLevel = (ushort)own.TrophyCount;
        return currLevel;
    }

    /// <summary>After the league's last level the first one follows again.</summary>
    public ChampionsLevel? GetCurrentTargetLevelData(string? userId) =>
        LeagueInfo is { Levels: { Length: > 0 } levels } ? levels[GetCurrentLevel(userId) % levels.Length] : null;

    /// <summary>Saves how many levels the player has won in a season, and sends the number to the service.</summary>
    public Task<RequestResult> LevelClear(string? userId, string season, int levels)
    {
        (currSeason, currLevel) = (season, (ushort)Math.Min(levels, ushort.MaxValue));
        // A copy, as the function below reads it when it runs, and `currLevel` may have changed by
        // then.
        var count = (int)currLevel;
        LeagueDatabase.Replace(LeagueDatabase.CurrentLevel, (KeyOf(season), () => count));
        // Sent only after it's stored, so a win survives a failed request.
        return RequestUpdateChampionsLeagueProgress(userId);
    }

    void ReadLevel(string season) =>
        (currSeason, currLevel) = (season, (ushort)LeagueDatabase.Number(LeagueDatabase.CurrentLevel, KeyOf(season)));

    // ---- The player's table ----

    public ChampionsLeagueTableInfo? ReadTableInfoFromLocalData(string userId)
    {
        var season = TableInfo?.SeasonId ?? LeagueInfo?.SeasonId;
        if (string.IsNullOrWhiteSpace(season)) return null;
        ReadLevel(season);
        TableInfo ??= ChampionsLeagueTableInfo.Load();
        // The store's key has no user id, so the table may be another player's. One without this
        // user is dropped together with its count.
        if (TableInfo != null && TableInfo.GetUsers()?.GetUser(userId) == null) ResetTableInfo();
        return TableInfo;
    }

    public void ResetTableInfo()
    {
        // Without a table the saved count is left alone: the player's first wins may not have
        // reached the service yet, and `ReadLevel` below reads them again.
        if (TableInfo != null) LeagueDatabase.Replace(LeagueDatabase.CurrentLevel);
        TableInfo = null;
        ChampionsLeagueTableInfo.ClearTableData();
        ReadLevel(LeagueInfo?.SeasonId ?? "");
    }

    public async Task<RequestResult> RequestUpdateChampionsLeagueProgress(string? userId)
    {
        if (!IsKnown(userId)) return RequestResult.ArgumentNullException;
        if (currSeason.Length == 0 || currLevel == 0) return RequestResult.NetworkUnreachable;
        return await Take(async () =>
        {
            // Sends the total and not just the last win, so one later success makes up for
            // requests that failed.
            var reply = await ChampionsLeagueProtocol.RequestUpdateChampionsLeagueProgress(
                appName, userId!, currSeason, currLevel, rootRefPath);
            return reply.TableInfo;
        });
    }

    /// <summary>Loads the player's table. If the service has none, the local one is dropped.</summary>
    public async Task<RequestResult> RequestGetChampionsLeagueTableByUserId(string? userId)
    {
        if (!IsKnown(userId)) return RequestResult.ArgumentNullException;
        var result = await Take(async () =>
            (await ChampionsLeagueProtocol.RequestGetChampionsLeagueTableByUserId(appName, userId!, rootRefPath)).TableInfo);
        // Only an answer without a table drops the local one; after a failed request it stays.
        if (result == RequestResult.NoTable) ResetTableInfo();
        return result;
    }

    public async Task<RequestResult> RequestGetChampionsLeagueTableByTableId(string? tableId)
    {
        if (tableId == null)
        {
            Debugger.Error("tableId Can't be null");
            return RequestResult.ArgumentNullException;
        }
        return await Take(async () =>
            (await ChampionsLeagueProtocol.RequestGetChampionsLeagueTableByTableId(appName, tableId, rootRefPath)).TableInfo);
    }

    /// <summary>Asks the service to set the prize for the player's place aside. Returns whether it did.</summary>
    public async Task<bool> RequestGetChampionsLeagueReward(string? userId)
    {
        if (!IsKnown(userId) || TableInfo is not { SeasonId.Length: > 0, TableId.Length: > 0 } table) return false;
        var isGiven = false;
        var result = await Take(async () =>
        {
            var answer = await ChampionsLeagueProtocol.RequestGetChampionsLeagueReward(
                appName, userId!, table.SeasonId, table.TableId, rootRefPath);
            isGiven = answer.IsSuccess;
            return answer.TableInfo;
        });
        // True needs both the service's consent and a table in the same answer, as `Take` gives
        // `Ok` only with a table.
        return result == RequestResult.Ok && isGiven;
    }

    public async Task<bool> RequestDeleteUser(string? userId)
    {
        // A blank id is refused here, as `IsKnown` alone would let an empty one pass. Calling it
        // with null logs the error and returns false.
        if (string.IsNullOrWhiteSpace(userId)) return IsKnown(null);
        // `Answered` needs a class, so empty text stands for success and null for a refusal.
        var (result, isDone) = await Answered(async () =>
            (await ChampionsLeagueProtocol.RequestDeleteUser(appName, userId, rootRefPath)).IsSuccess ? "" : null);
        return result == RequestResult.Ok && isDone != null;
    }

    public void RemoveAllLocalDatas() => LeagueDatabase.Drop();

    static bool IsKnown(string? userId)
    {
        if (userId == null) Debugger.Error(NoUser);
        return userId != null;
    }

    async Task<RequestResult> Take(Func<Task<Messages.LeagueProtocol.ChampionsLeagueTable?>> ask)
    {
        var (result, table) = await Answered(async () => await ask() is { } told ? new ChampionsLeagueTableInfo(told) : null);
        if (result != RequestResult.Ok) return result;
        if (table == null) return RequestResult.NoTable;
        TableInfo = table;
        return RequestResult.Ok;
    }

    // Turns exceptions into results. An answer that can't be read counts as `NetworkUnreachable`, like a missing one.
    static async Task<(RequestResult, T?)> Answered<T>(Func<Task<T?>> ask) where T : class
    {
        // The await has to be inside the `try`: a task handed back unawaited would carry its
        // exception past the handlers.
        try { return (RequestResult.Ok, await ask()); }
        catch (ArgumentNullException) { return (RequestResult.ArgumentNullException, null); }
        catch (Exception e) when (e is not OperationCanceledException)
        {
            if (e is not LeagueSilence) Debugger.Warning($"ChampionsLeague: {e.Message}");
            return (RequestResult.NetworkUnreachable, null);
        }
    }

    public void Dispose()
    {
        // Reading `Value` without this check would create the database only to dispose of it.
        if (database.IsValueCreated) database.Value.Dispose();
    }

    sealed class Listeners { public Action<ChampionsLeagueInfo>? Updated; }
}
