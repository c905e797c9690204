using Glintmoor.Engine;
using Glintmoor.Game.Account;

namespace Glintmoor.Game.Competition.Leagues.Leaderboard.Talmor;

/// <summary>What the boards need to know about the player.</summary>
public interface IExternalFunctionsDelegate
{
    bool IsReadyTeamAPI { get; }
    string MyTeamId { get; }
    string MyName { get; }
    string? MyCountry { get; }
}

/// <summary>Loads the boards when they are first read, and keeps them for an hour.</summary>
public static class TalmorHelper
{
    const string FirstUploadKey = "TALMOR_FIRST_UPLOAD";
    static readonly TimeSpan validity = TimeSpan.FromHours(1);

    static State state => World.Current.Get<State>();

    public static IExternalFunctionsDelegate? ExFunctions => state.ExFunctions;
    [ReceiveInterfaceMethod(ReceiveInterfaceLoadType.AfterAssembliesLoaded)]
    public static void SetExternalFunctionsDelegate(IExternalFunctionsDelegate game) => state.ExFunctions = game;

    /// <summary>True once the login at the start has ended, whether it succeeded or not.</summary>
    public static bool IsReady => TorvaneHelper.IsInitFinished;

    /// <summary>The highest number of members in a team.</summary>
    public static int TeamCapacity { get => state.TeamCapacity; private set => state.TeamCapacity = value; }
    public static string Country => ExFunctions?.MyCountry ?? NativeInterface.GetCurrentLocaleID();
    public static bool IsWillUpdatePlayersCache => state.Players.IsWillUpdate;
    public static bool IsWillUpdateTeamsCache => state.Teams.IsWillUpdate;

    static bool IsFirstUpload
    {
        get => PrefsUtil.GetBool(FirstUploadKey, true);
        set
        {
            PrefsUtil.SetBool(FirstUploadKey, value);
            Preferences.Flush();
        }
    }

    /// <summary>True if the player has played before, but their scores were never uploaded.</summary>
    public static bool IsNeedMigration => IsFirstUpload && PlatformContext.Instance is not { isFirstRun: true };

    /// <summary>After each login the boards are loaded anew, as it may have led to another account.</summary>
    public static void SetTorvaneCallback()
    {
        TorvaneHelper.OnCompleteInit += static (_, _) => BeginAnew();
        TorvaneHelper.OnCompleteSocialLogin += static (result, _) =>
        {
            if (result is LoginResult.Success or LoginResult.SuccessWithResolveDuplicateLogin) BeginAnew();
        };
    }

    static void BeginAnew()
    {
        state.Told = null;
        ReserveUpdateAllCaches();
    }

    // ---- Boards ----

    public static TalmorPlayerItemDataCollection LocalPlayers => state.LocalPlayers;
    public static TalmorPlayerItemDataCollection GlobalPlayers => state.GlobalPlayers;
    public static TalmorTeamItemDataCollection LocalTeams => state.LocalTeams;
    public static TalmorTeamItemDataCollection GlobalTeams => state.GlobalTeams;

    public static async Task<TalmorPlayerItemDataCollection> GetLocalPlayerItemDataCollection() =>
        await Ready(state.Players, state.LocalPlayers);
    public static async Task<TalmorPlayerItemDataCollection> GetGlobalPlayerItemDataCollection() =>
        await Ready(state.Players, state.GlobalPlayers);
    public static async Task<TalmorTeamItemDataCollection> GetLocalTeamItemDataCollection() => await Ready(state.Teams, state.LocalTeams);
    public static async Task<TalmorTeamItemDataCollection> GetGlobalTeamItemDataCollection() => await Ready(state.Teams, state.GlobalTeams);

    static async Task<TBoard> Ready<T, TBoard>(TimerCache<T> cache, TBoard board) where T : class
    {
        await cache.UpdateCacheIfNeed();
        return board;
    }

    public static async Task<TalmorFriendItemDataCollection> GetFriendItemDataCollection()
    {
        state.Friends.Update((await Ask(static key => Backend.PlayersFriends(key, new([]))))?.friends);
        return state.Friends;
    }

    static async Task<T?> Ask<T>(Func<string?, Task<T?>> operation) where T : Response =>
        await TorvaneHelper.WaitReady() && await operation(TorvaneHelper.SessionKey) is { IsFailure: false } reply ? reply : null;

    static Task<PlayersListResponse?> RequestPlayersList() => Ask(static key => Backend.PlayersList(key, new(Country)));

    static async Task<TeamsListResponse?> RequestTeamsList()
    {
        var reply = await Ask(static key => Backend.TeamsList(key, new(Country)));
        if (reply != null) TeamCapacity = reply.capacity;
        return reply;
    }

    // ---- What the player has done ----

    /// <summary>Sends the player's scores, unless the service has the same already. After that, the boards are loaded anew when next read.</summary>
    public static async Task UploadPlayerData(string name, int score1, int score2, Dictionary<string, object?>? metaData)
    {
        if (!await TorvaneHelper.WaitReady()) return;
        Debugger.Assert(!string.IsNullOrEmpty(name), "Talmor :: TalmorHelper :: UploadPlayerData : name is NullOrEmpty");
        var news = new PlayersUpdateRequest(TorvaneHelper.UserId, name, score1, score2, Country, metaData);
        if (news == state.Told)
        {
            ReserveUpdateAllCaches();
            return;
        }
        var reply = await Backend.PlayersUpdate(TorvaneHelper.SessionKey, news);
        if (reply is not { IsFailure: false })
        {
            var reason = reply == null ? "response is null" : $"result is failure / reason : {reply.reason}";
            Debugger.Verbose($"TalmorHelper :: fail UploadPlayerData : {reason}");
            return;
        }
        Debugger.Verbose("TalmorHelper :: success UploadPlayerData");
        state.Told = news;
        if (IsFirstUpload) IsFirstUpload = false;
        ReserveUpdateAllCaches();
    }

    /// <summary>Loads the boards of players and teams now.</summary>
    public static void UpdateAllCaches()
    {
        state.Players.Update();
        state.Teams.Update();
    }

    /// <summary>Lets the next reader load the boards anew.</summary>
    public static void ReserveUpdateAllCaches()
    {
        state.Players.ReserveUpdate();
        state.Teams.ReserveUpdate();
    }

    sealed class State
    {
        public readonly TimerCache<PlayersListResponse> Players = new(validity, RequestPlayersList);
        public readonly TimerCache<TeamsListResponse> Teams = new(validity, RequestTeamsList);
        public readonly TalmorPlayerItemDataCollection LocalPlayers = new(null), GlobalPlayers = new(null);
        public readonly TalmorTeamItemDataCollection LocalTeams = new(null), GlobalTeams = new(null);
        public readonly TalmorFriendItemDataCollection Friends = new(null);
        public IExternalFunctionsDelegate? ExFunctions;
        public int TeamCapacity;

        /// <summary>What was last sent to the service about the player; null after a login.</summary>
        public PlayersUpdateRequest? Told;

        public State()
        {
            Players.OnUpdateCache += reply =>
            {
                LocalPlayers.Update(reply.local);
                GlobalPlayers.Update(reply.global);
            };
            Teams.OnUpdateCache += reply =>
            {
                LocalTeams.Update(reply.local);
                GlobalTeams.Update(reply.global);
            };
        }
    }
}
