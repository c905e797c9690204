using Glintmoor.Engine;
using Glintmoor.Game.Account.Realtime;
using Glintmoor.Game.Account.Realtime.Drumond;
using Glintmoor.Game.Data;

namespace Glintmoor.Game.Competition.Leagues.Master;

/// <summary>
/// The league for players who have cleared the last level: for two weeks they win old levels again, against 29 others.
/// This class has the game's rules, <see cref="ChampionsLeagueManager"/> the data. Other players see nothing of the league.
/// </summary>
public static partial class MasterLeague
{
    public enum JoinStatus { Joined, Disjoined }

    public const string TUTORIAL_VISITED_KEY = "MasterLeagueTutorialVisited";
    public const string LAST_OPEN_SEASON_ID_KEY = "last_cl_league_open_season_id";
    public const string MASTER_LEAGUE_EVENT_KEY = "MasterLeague";
    const string AppName = "Glintmoor", Where = MASTER_LEAGUE_EVENT_KEY;
    const long SeasonLength = 14L * 24 * 3600 * 1000;

    public static readonly DateTime FirstStartDateTime = new(2021, 11, 8, 8, 0, 0);

    static State state => World.Current.Get<State>();

    public static event Action OnUpdateMasterLeague { add => state.TableUpdated += value; remove => state.TableUpdated -= value; }
    public static event Action<JoinStatus> OnJoinStateChanged
    {
        add => state.JoinStateChanged += value;
        remove => state.JoinStateChanged -= value;
    }
    public static event Action<JoinStatus> OnLoadLeagueInfo { add => state.InfoLoaded += value; remove => state.InfoLoaded -= value; }

    // ---- How it stands ----

    public static ChampionsLeagueManager Manager => ChampionsLeagueManager.Instance;
    public static ChampionsLeagueInfo? LeagueInfo => Manager.LeagueInfo;
    public static string? MyUserId => UserIdManager.Instance.GetCurrentUserId();

    // In milliseconds, by the service's clock: the player could change their device's.
    static long Now => ServerTime.Instance.GetServerTime().ToTimestamp();

    public static bool IsInitialized => state.IsInitialized;
    public static bool IsAvailableLevel => MasterData.IsMaster;
    public static bool IsAvailable => IsInitialized && MasterData.IsMaster;
    public static bool IsLeagueRunning => IsInitialized && LeagueInfo is { } info && info.StartTimestamp <= Now && Now <= info.EndTimestamp;

    public static ChampionsLeagueTableInfo.LeagueUser[]? LeagueUserInfos => Manager.TableInfo?.GetUsers();
    public static ChampionsLeagueTableInfo.LeagueUser? MyInfo => LeagueUserInfos?.GetUser(MyUserId);
    public static int GetMyRankIndex() => LeagueUserInfos?.GetUserIndex(MyUserId) ?? -1;

    public static bool IsRewarded => MyInfo is { IsRewarded: true };
    public static bool HasSeasonOut => Manager.TableInfo is { } table && table.EndTimestamp < Now;

    /// <summary>True if the player's season is over and not settled yet, even if their place brings no prize.</summary>
    public static bool HasRewardForClaim => IsInitialized && !IsRewarded && HasSeasonOut;

    /// <summary>True if the player can join the running season but hasn't yet. A prize from an earlier season has to be claimed first.</summary>
    public static bool NeedJoin => IsAvailable
        && state.IsTableKnown
        && IsLeagueRunning
        && MyInfo is not { IsRewarded: false }
        && LastOpenSeasonID != LeagueInfo!.SeasonId;

    public static bool IsJoined => IsLeagueRunning && LastOpenSeasonID == LeagueInfo!.SeasonId;

    public static bool HasRank
    {
        get
        {
            if (!IsInitialized || !TeamDBController.Instance.IsConnected) return false;
            if (Manager.TableInfo is not { } table || MyInfo is not { } own) return false;
            return !own.IsRewarded || table.StartTimestamp <= Now && Now <= table.EndTimestamp;
        }
    }

    /// <summary>True if the player has joined but has no trophy yet. The first one opens a table for them.</summary>
    public static bool WaitsForTrophy => IsAvailable && IsJoined && MyInfo == null && Wins is { trophies: 0 };

    /// <summary>How long the player's table still counts.</summary>
    public static TimeSpan Left => Manager.TableInfo is { } table ? TimeSpan.FromMilliseconds(table.EndTimestamp - Now) : TimeSpan.Zero;

    /// <summary>How long the league's present season lasts.</summary>
    public static TimeSpan LeagueLeft => LeagueInfo is { } info ? TimeSpan.FromMilliseconds(info.EndTimestamp - Now) : TimeSpan.Zero;

    public static bool HasVisitedTutorial
    {
        get => DataManager.Config.Get(TUTORIAL_VISITED_KEY, false);
        set => DataManager.Config.Set(TUTORIAL_VISITED_KEY, value);
    }
    public static string LastOpenSeasonID
    {
        get => DataManager.Config.HasKey(LAST_OPEN_SEASON_ID_KEY) ? DataManager.Config.Get(LAST_OPEN_SEASON_ID_KEY, "") : "";
        set => DataManager.Config.Set(LAST_OPEN_SEASON_ID_KEY, value);
    }

    /// <summary>The present season's number, from 0 for the league's first one.</summary>
    public static int GetSeasonNumber() =>
        IsInitialized && LeagueInfo is { } info ? (int)((info.StartTimestamp - FirstStartDateTime.ToTimestamp()) / SeasonLength) : 0;

    /// <summary>The prize for a place, from 0 on; null if it has none.</summary>
    public static RewardData.Item? GetRewardInfo(int index)
    {
        if (Manager.GetRewards() is not { } rewards || index < 0 || index >= rewards.Length) return null;
        var (id, count) = rewards[index];
        return id == Goods.Coin ? new(count) { Where = Where } : new(0, id) { itemCount = count, Where = Where };
    }

    // ---- The start ----

    /// <summary>
    /// Whether the game needs the league: for players past the last level or right before it, and for all who were ever in a season,
    /// as a prize may wait there.
    /// </summary>
    public static bool IsWanted => LastOpenSeasonID.Length > 0 || DataManager.PlayedMaxLevel >= DataManager.PlayableMaxLevel - 1;

    /// <summary>Starts the league in the background. Later calls return the same task.</summary>
    public static Task InitAsync() => state.Start ??= Flow.Run(Begin);

    static async Task Begin()
    {
        if (ServiceSettings.Get("cloud_functions_url") is not { Length: > 0 } url) return;
        ChampionsLeagueProtocol.SetCloudFunctionUrl(url + "/championsLeague_v2");
        Manager.SetDefaultInfo(TimerTypeImpl.ChampionsLeagueEnd, AppName, PlayersTree.Path);
        ChampionsLeagueManager.OnLeagueInfoUpdated += OnInfoUpdated;
        TeamDBController.OnConnectionChanged.AddListener(static isConnected =>
        {
            if (!isConnected) return;
            OnUpdateTable();
            // A season may have ended meanwhile.
            if (state.IsTableKnown) Speak();
            else Flow.Run(ReadyLeagueData);
        });
        Log.Info("MasterLeague::Manager.LoadLeagueInfo");
        await Manager.LoadLeagueInfo();
        state.IsInitialized = true;
        OnUpdateJoinEvents();
        await CheckTableInfo();
        Speak();
        await Collect();
    }

    public static async Task ReadyLeagueData()
    {
        await Manager.LoadLeagueInfo();
        await CheckTableInfo();
        Speak();
    }

    // Called when a season was loaded, also while the game is open. Levels from an update can be played unless the player is in it.
    static void OnInfoUpdated(ChampionsLeagueInfo info)
    {
        if (!IsInitialized) return;
        if (!IsJoined) DataManager.PlayableMaxLevel = DataManager.MaxLevel;
        Flow.Run(static async () =>
        {
            await CheckTableInfo();
            Speak();
        });
        OnUpdateJoinEvents();
    }

    public static void OnUpdateJoinEvents()
    {
        Log.Info($"OnUpdateJoinEvents, IsJoined{IsJoined}");
        state.InfoLoaded?.Invoke(IsJoined ? JoinStatus.Joined : JoinStatus.Disjoined);
    }

    public static void OnUpdateTable() => state.TableUpdated?.Invoke();

    // ---- The table ----

    /// <summary>Sends trophies that the service doesn't know yet, and updates `TableInfo`. Called during a check, it lets that one run once more.</summary>
    public static Task CheckTableInfo()
    {
        var own = state;
        own.IsAskedAgain = true;
        return own.Check is { IsCompleted: false } running ? running : own.Check = Flow.Run(Check);
    }

    static async Task Check()
    {
        var own = state;
        while (own.IsAskedAgain)
        {
            own.IsAskedAgain = false;
            await Wait.Until(static () => !string.IsNullOrEmpty(MyUserId));
            var waited = HasRewardForClaim;
            own.IsTableKnown = await Update(MyUserId!);
            // The answer to a claim was lost, but the claim has succeeded: its prize is waiting.
            if (waited && own.IsTableKnown && Manager.TableInfo == null) _ = Collect();
        }
        OnUpdateTable();
        if (own.IsTableKnown) _ = Flow.Run(LearnNames);
        else _ = Flow.Until(LookAgain, isLater: true);
    }

    static async Task<bool> LookAgain()
    {
        if (!state.IsTableKnown) await ReadyLeagueData();
        return state.IsTableKnown;
    }

    // Updates the player's table. Returns whether the service has answered.
    static async Task<bool> Update(string userId)
    {
        if (Manager.ReadTableInfoFromLocalData(userId) != null && IsRewarded) Manager.ResetTableInfo();
        if (HasUnreported && Wins is { } wins)
        {
            if (!await Preferences.Saved()) return false;
            var told = await Manager.LevelClear(userId, wins.season, wins.trophies);
            if (told == ChampionsLeagueManager.RequestResult.Ok) return true;
            if (told != ChampionsLeagueManager.RequestResult.NoTable) return false;
            // The trophies' season was settled before, so they aren't sent again.
            if (wins.end < Now && Wins == wins) Wins = wins with { trophies = 0 };
        }
        var result = await Manager.RequestGetChampionsLeagueTableByUserId(userId);
        if (result == ChampionsLeagueManager.RequestResult.Ok) TakeOver();
        return result is ChampionsLeagueManager.RequestResult.Ok or ChampionsLeagueManager.RequestResult.NoTable;
    }

    /// <summary>Updates the player's table and the names in it. Returns false if the service hasn't answered.</summary>
    public static async Task<bool> SyncWithServer()
    {
        await CheckTableInfo();
        await LearnNames();
        return state.IsTableKnown;
    }

    // Asks for the names that aren't in `UserInfos` yet.
    static async Task LearnNames()
    {
        if (LeagueUserInfos is not { } rows) return;
        string[] unknown = [.. rows.Select(static r => r.UserId).Where(static id => id != MyUserId && !state.UserInfos.ContainsKey(id))];
        if (unknown.Length == 0) return;
        foreach (var user in await TeamDBController.Instance.GetUsers(unknown) ?? [])
            if (user is { UId: { } id, Name: { Length: > 0 } name }) state.UserInfos[id] = name;
    }

    public static string NameOf(string userId) =>
        userId == MyUserId ? Leaderboard.ExternalFunctionsDelegate.Name : state.UserInfos.GetValueOrDefault(userId, "...");

    sealed class State
    {
        public bool IsInitialized, IsTableKnown, IsAskedAgain, IsSpeaking, IsTrophy;
        public Task? Start, Check;
        public readonly Dictionary<string, string> UserInfos = [];
        public Action? TableUpdated;
        public Action<JoinStatus>? JoinStateChanged, InfoLoaded;
    }
}
