using Glintmoor.Engine;

namespace Glintmoor.Game.Competition.Leagues.Master;

/// The league as its service tells it: the season, the player's table, and
/// how many levels he has won in it. It knows nothing of the game's rules.
public sealed class ChampionsLeagueManager : Singleton<ChampionsLeagueManager>, IDisposable
{
    public enum RequestResult { NetworkUnreachable, ArgumentNullException, NoTable, Ok }

    const string LevelKey = "clLevel_", NoUser = "userId Can't be null";

    readonly Lazy<LeagueDatabase> database = new(static () => new LeagueDatabase());
    TimerType? leagueEndTimerType;
    string appName = null!, rootRefPath = "";

    /// The season to which the count belongs.
    string currSeason = "";
    ushort currLevel;
    bool isListening;

    public static string RootRefPath => Instance.rootRefPath;
    public static LeagueDatabase LeagueDatabase => Instance.database.Value;
    public ChampionsLeagueInfo? LeagueInfo { get; private set; }
    public ChampionsLeagueTableInfo? TableInfo { get; private set; }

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

    /// One that begins only later was heard of under a wrong clock.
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
        if (TableInfo is { TableId.Length: > 0 } table) await RequestGetChampionsLeagueTableByTableId(table.TableId);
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
        var (result, info) = await Answered(async () =>
            new ChampionsLeagueInfo(await ChampionsLeagueProtocol.RequestGetChampionsLeague(appName, rootRefPath)));
        if (result == RequestResult.Ok && info is { SeasonId.Length: > 0 })
        {
            LeagueInfo = info;
            SetTimer(info);
            World.Current.Get<Listeners>().Updated?.Invoke(info);
        }
        if (!KnowsSeason) _ = Flow.Until(LookAgain, isLater: true);
    }

    /// A service whose clock is a little behind still tells the season that has just ended.
    async Task<bool> LookAgain()
    {
        if (!KnowsSeason) await RequestGetChampionsLeague();
        return KnowsSeason;
    }

    public void ReadLeagueInfoFromLocalData() => LeagueInfo = ChampionsLeagueInfo.Load();
    public ChampionsReward[]? GetRewards() => LeagueInfo?.Rewards;

    // ---- The player's levels ----

    /// What the service knows, and what it hasn't heard yet.
    public int GetCurrentLevel(string? userId)
    {
        if (TableInfo?.GetUsers()?.GetUser(userId) is { } own && TableInfo.SeasonId == currSeason && own.TrophyCount > currLevel)
            currLevel = (ushort)own.TrophyCount;
        return currLevel;
    }

    /// Levels of the league come in a cycle.
    public ChampionsLevel? GetCurrentTargetLevelData(string? userId) =>
        LeagueInfo is { Levels: { Length: > 0 } levels } ? levels[GetCurrentLevel(userId) % levels.Length] : null;

    /// He has won so many in that season, and the service hears of it.
    public Task<RequestResult> LevelClear(string? userId, string season, int levels)
    {
        (currSeason, currLevel) = (season, (ushort)Math.Min(levels, ushort.MaxValue));
        var count = (int)currLevel;
        LeagueDatabase.Replace(LeagueDatabase.CurrentLevel, (KeyOf(season), () => count));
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
        if (TableInfo != null && TableInfo.GetUsers()?.GetUser(userId) == null) ResetTableInfo();
        return TableInfo;
    }

    public void ResetTableInfo()
    {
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
            var reply = await ChampionsLeagueProtocol.RequestUpdateChampionsLeagueProgress(
                appName, userId!, currSeason, currLevel, rootRefPath);
            return reply.TableInfo;
        });
    }

    /// None at the service is none here.
    public async Task<RequestResult> RequestGetChampionsLeagueTableByUserId(string? userId)
    {
        if (!IsKnown(userId)) return RequestResult.ArgumentNullException;
        var result = await Take(async () =>
            (await ChampionsLeagueProtocol.RequestGetChampionsLeagueTableByUserId(appName, userId!, rootRefPath)).TableInfo);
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

    /// Whether what his place brings is set aside for him now.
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
        return result == RequestResult.Ok && isGiven;
    }

    public async Task<bool> RequestDeleteUser(string? userId)
    {
        if (string.IsNullOrWhiteSpace(userId)) return IsKnown(null);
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

    /// An answer that can't be read is none.
    static async Task<(RequestResult, T?)> Answered<T>(Func<Task<T?>> ask) where T : class
    {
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
        if (database.IsValueCreated) database.Value.Dispose();
    }

    sealed class Listeners { public Action<ChampionsLeagueInfo>? Updated; }
}
