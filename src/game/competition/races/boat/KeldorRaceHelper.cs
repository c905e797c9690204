using Glintmoor.Engine;
using Glintmoor.Game.Competition.Races.Ranking;
using Glintmoor.Game.Competition.Races.Ranking.Keldor;
using Glintmoor.Game.Data;

namespace Glintmoor.Game.Competition.Races.Boat;

/// <summary>The boat race for its screens and for other features: loads its data, joins, sends points and claims prizes.</summary>
public static partial class KeldorRaceHelper
{
    public const string RaceKeyString = "glintmoor-race";
    public const int unlockLevel = 25;
    const string CachedRankingKeyString = "KeldorRaceHelper_CachedRanking_{0}";
    static readonly TimeSpan tooLate = TimeSpan.FromMinutes(30);

    static State state => World.Current.Get<State>();
    static KeldorHelperImpl client => KeldorHelper.Instance;

    public static IKeldorUser? User => state.User ??= KeldorHelper.GetKeldorUser(RaceKeyString);

    /// <summary>Raised each time the race's data has been loaded.</summary>
    public static event Action<KeldorRaceData> OnKeldorRaceDataCalled { add => state.Called += value; remove => state.Called -= value; }

    /// <summary>Levels to win until the boat arrives.</summary>
    public static int MaxScore { get => state.MaxScore; set => state.MaxScore = value; }

    /// <summary>The boats as they were loaded last.</summary>
    public static LeaderboardData? CachedLeaderboardData { get => state.CachedLeaderboardData; set => state.CachedLeaderboardData = value; }
    public static KeldorRaceData? KeldorRaceData { get => state.KeldorRaceData; set => state.KeldorRaceData = value; }

    static string CachedKey => string.Format(CachedRankingKeyString, RaceKeyString);

    public static RankingDocument? CachedRankingDocument
    {
        get
        {
            if (state.CachedRankingDocument != null || Preferences.GetString(CachedKey) is not { Length: > 0 } text)
                return state.CachedRankingDocument;
            try { state.CachedRankingDocument = JsonConverter.Deserialize<RankingDocument>(text); }
            catch (System.Text.Json.JsonException e)
            {
                Debugger.Warning($"KeldorRaceHelper :: CachedRankingDocument : Get : Deserialize Exception, e:{e.Message}");
            }
            return state.CachedRankingDocument;
        }
        set
        {
            if (value == null)
            {
                Debugger.Warning("KeldorRaceHelper :: CachedRankingDocument : Set : Ignored, value is null!");
                return;
            }
            MaxScore = KeldorRaceDataHelper.GetMaxScore(value);
            if (state.CachedRankingDocument == value) return;
            state.CachedRankingDocument = value;
            Preferences.Together(() => Preferences.SetString(CachedKey, JsonConverter.Serialize(value)));
        }
    }

    public static bool IsUnlockedLevel() => DataManager.PlayedMaxLevel >= unlockLevel;

    /// <summary>True if the race ends so soon that nobody is invited any more, or if no race is known.</summary>
    public static bool IsEventEndTime() =>
        CachedRankingDocument is not { } document || document.endTime - ServerTime.Instance.GetServerTime() <= tooLate;

    /// <summary>The same for all players, so that they all race in one tier.</summary>
    public static int GetHighestClearedLevel() => 10;

    public static bool HasReward() => KeldorRaceData?.HasReward == true;

    // ---- The rankings ----

    /// <summary>Runs `operation` to its end. Cancelling `token` only ends the caller's wait. Returns `otherwise` then, or if it fails.</summary>
    internal static async Task<T> WithCancellation<T>(Func<IKeldorUser, Task<T>> operation, CancellationToken token, T otherwise = default!)
    {
        Debugger.Verbose($"KeldorRaceHelper :: WithCancellation : Run {operation.Method.Name}");
        var done = new TaskCompletionSource<T>();
        _ = Flow.Run(async () =>
        {
            try { done.SetResult(await operation(User!)); }
            catch (Exception e) { done.TrySetException(e); }
        });
        try { return await done.Task.WaitAsync(token); }
        catch (OperationCanceledException) when (token.IsCancellationRequested) { }
        catch (Exception e) when (e is not OperationCanceledException)
        {
            Debugger.Error($"KeldorRaceHelper :: WithCancellation : Exception occured, message:{e.Message}");
        }
        return otherwise;
    }

    public static KeldorMyData? GetMyData() => User is { } user ? client.GetMyData(user) : null;
    public static Task<KeldorMyData?> GetMyDataAsync(CancellationToken token = default) => WithCancellation(client.GetMyDataAsync, token);
    public static Task<Dictionary<string, Dictionary<string, int>>?> GetRewardsInfoAsync(CancellationToken token = default) =>
        WithCancellation(client.GetRewardsInfo, token);
    public static Task<ReceiveRewardResult?> ReceiveRewardAsync(CancellationToken token = default) =>
        WithCancellation(client.ReceiveReward, token);

    public static async Task<RankingDocument?> GetRankingDocumentAsync(CancellationToken token = default)
    {
        var document = await WithCancellation(client.GetTargetRanking, token);
        if (document != null) CachedRankingDocument = document;
        return document;
    }

    /// <summary>True while a point, a join or a claim is being sent: boats loaded now would be outdated at once.</summary>
    public static bool WaitForGetLeaderboardData => state.submittingCount + state.joiningCount + state.confirmingCount > 0;

    public static async Task<LeaderboardData?> GetLeaderboardDataAsync(bool forceUpdate, CancellationToken token = default)
    {
        await Wait.Until(static () => !WaitForGetLeaderboardData, token);
        if (forceUpdate && User is { } user) client.ReserveUpdateCache(user);
        var board = await WithCancellation(client.GetLeaderboardData, token);
        if (board != null) CachedLeaderboardData = board;
        return board;
    }

    public static async Task<JoinResultType> JoinAsync(CancellationToken token = default)
    {
        // A finished race without a prize has to be confirmed before the player can join the next one.
        if (KeldorRaceData is { IsWithoutReward: true } && !await ConfirmAsync(token)) return JoinResultType.FailServerException;
        state.joiningCount++;
        JoinResultType joined;
        try { joined = await WithCancellation(client.Join, token, JoinResultType.FailUnknownResultCase); }
        finally { state.joiningCount--; }
        // Loads the race anew for the lobby, even if the player has closed the popup meanwhile.
        if (joined is JoinResultType.Success or JoinResultType.AlreadyJoined) _ = Flow.Run(static () => GetKeldorRaceDataAsync(false));
        return joined;
    }

    /// <summary>Moves the boat by one after a won level. The point is saved before this method returns its task.</summary>
    public static async Task<LeaderboardData?> SubmitAsync(CancellationToken token = default)
    {
        state.submittingCount++;
        LeaderboardData? board;
        try { board = await WithCancellation(client.Submit, token); }
        finally { state.submittingCount--; }
        // If that was the last point, the race is over and a chest may wait.
        if (board != null) _ = Flow.Run(static () => GetKeldorRaceDataAsync(false));
        return board;
    }

    /// <summary>Tells the service that the player has seen how the race ended. From then on the prize counts as claimed.</summary>
    public static async Task<bool> ConfirmAsync(CancellationToken token = default)
    {
        state.confirmingCount++;
        bool isConfirmed;
        try { isConfirmed = await WithCancellation(client.Confirm, token); }
        finally { state.confirmingCount--; }
        if (isConfirmed)
        {
            RemoveCache();
            _ = Flow.Run(static () => GetKeldorRaceDataAsync(false));
        }
        else Debugger.Warning("KeldorRaceHelper :: ConfirmAsync : fail");
        return isConfirmed;
    }

    public static void RemoveCache()
    {
        if (User is { } user) client.RemoveCache(user);
        CachedLeaderboardData = null;
    }

    public static async Task<KeldorRaceData> GetKeldorRaceDataAsync(bool forceUpdate, CancellationToken token = default)
    {
        await SettleAsync();
        var (document, board) = (GetRankingDocumentAsync(token), GetLeaderboardDataAsync(forceUpdate, token));
        await Task.WhenAll(document, board);
        var reward = KeldorRaceDataHelper.GetLeaderBoardState(board.Result) == LeaderBoardState.Finished
            ? await ReceiveRewardAsync(token)
            : null;
        var data = KeldorRaceData = new(document.Result, board.Result, reward);
        state.Called?.Invoke(data);
        return data;
    }

    // ---- What is won ----

    public static Sprite? GetRewardSprite(string rewardId) => rewardId switch
    {
        "coin" => SpriteCacheHelper.Get("img_coin_l"),
        "rainbow" => SpriteCacheHelper.Get("booster_rainbow"),
        "hammer" or "cross_hammer" => SpriteCacheHelper.Get(rewardId),
        "ready_linebreaker" or "ready_linebreaker_timer" => SpriteCacheHelper.Get("ready_linebreaker"),
        "ready_bombbreaker" or "ready_bombbreaker_timer" => SpriteCacheHelper.Get("ready_bombbreaker"),
        "ready_rainbow" or "ready_rainbow_timer" => SpriteCacheHelper.Get("ready_rainbow"),
        _ => null,
    };

    public static bool GainRewardItem(Dictionary<string, int>? rewardDict)
    {
        if (!KeldorRaceDataHelper.HasReward(rewardDict)) return false;
        Trade.Give([.. rewardDict!.Select(static r => new Amount(r.Key, r.Value))], RaceKeyString);
        return true;
    }

    public static void PlayButtonSound() => VoskSoundHelper.Play("button_click");

    sealed class State
    {
        public IKeldorUser? User;
        public Action<KeldorRaceData>? Called;
        public int MaxScore = KeldorRaceDataHelper.DefaultMaxScore;
        public RankingDocument? CachedRankingDocument;
        public LeaderboardData? CachedLeaderboardData;
        public KeldorRaceData? KeldorRaceData;
        public int submittingCount, joiningCount, confirmingCount;
        public bool IsClaiming;
        public Task<bool>? Claiming, Settling;
    }
}
