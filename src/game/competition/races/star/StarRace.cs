using Glintmoor.Engine;
using Glintmoor.Game.Account.Realtime;
using Glintmoor.Game.Account.Realtime.Drumond;
using Glintmoor.Game.Data;
using Glintmoor.Messages.EntryProtocol;

namespace Glintmoor.Game.Competition.Races.Star;

/// <summary>
/// The star race: new stars lift the player in a table of twenty players. This class has the game's rules,
/// <see cref="StarRushManager"/> the data.
/// </summary>
public static partial class StarRace
{
    public const string Where = "EVENT_STARRACE";
    const int LastPrize = 10;
    static readonly int[] coins = [100, 50, 30];

    static State state => World.Current.Get<State>();
    static StarRushManager manager => StarRushManager.Instance;

    // The service's time: the player could change their device's clock.
    static DateTime Now => ServerTime.Instance.GetServerTime();
    static long NowMs => TeamDBController.DateTimeToFirebaseTimestamp(Now);

    public static bool Init()
    {
        Debugger.Info("StarRace::Init");
        (manager.Delegate, manager.DataSource) = (new StarRushDelegate(), new StarRushDataSource());
        _ = ReadyAsync(true, false, false);
        return true;
    }

    /// <summary>Loads the race. Returns whether the backend has answered.</summary>
    public static async Task<bool> ReadyAsync(bool isForceToUpdate, bool clearRushTable, bool withUsers)
    {
        if (manager.State != null && !isForceToUpdate
                || !Reachability.Current.IsReachable
                || UserIdManager.Instance.GetCurrentUserId() is not { } userId)
            return false;
        Debugger.Verbose($"StarRace::ReadyAsync::Req Get Current StarRush, USER ID : {userId}");
        var claims = state.IsClaiming ? -1 : state.Claims;
        var code = await Answered(() => manager.RequestGetCurrentStarRush(userId, withUsers, clearRushTable));
        if (code != ErrorCode.None)
        {
            Debugger.Warning($"ReadyAsync::ErrorCode {code}");
            return false;
        }
        // An answer to a request from before or during a claim can't tell whether the claim succeeded.
        if (claims == state.Claims) SettleClaim();
        TakeOver();
        _ = state.Stars.Deliver();
        return true;
    }

    // Calls the backend. An answer that can't be read counts as `NetworkError`, like a missing one.
    static async Task<ErrorCode> Answered(Func<Task<ErrorCode>> call)
    {
        try { return await call(); }
        catch (Exception e) when (e is not OperationCanceledException)
        {
            Debugger.Warning($"StarRace: {e.Message}");
            return ErrorCode.NetworkError;
        }
    }

    // ---- How it stands ----

    public static bool IsOkLevel => DataManager.Instance.IsInitialized && DataManager.PlayedMaxLevel >= StarRushDataSource.OPEN_LEVEL;

    public static bool HasAnyPlayed => IsOkLevel && manager.State is { PrevRanking: not -1 };

    public static bool IsAlreadyInvolved => IsOkLevel && TeamDBController.Instance.IsConnected && manager.State is { CurrRanking: > 0 };

    /// <summary>True if the player's race is over and they haven't claimed its result yet, even if their place has no prize.</summary>
    public static bool IsRewardable => IsAlreadyInvolved && manager.CurrStarRush is { MyData.IsRewarded: false } table && End(table) < Now;

    /// <summary>True while new stars count, be it in a race that the player only joins with them.</summary>
    public static bool IsStarGettable
    {
        get
        {
            if (!IsOkLevel || manager.State is not { } rush || !Reachability.Current.IsReachable) return false;
            var now = NowMs;
            return rush.CurrRanking >= 1
                ? manager.CurrStarRush is { } table && table.EndTime >= now
                : !rush.IsBreakTime && rush.CurrRushJoinEndTime >= now && rush.CurrRushEndTime >= now;
        }
    }

    public static DateTime End(StarRushTable table) => TeamDBController.FirebaseTimestampToDateTime(table.EndTime);

    /// <summary>Names this race for `Endings`, which remembers whether the player has seen how it ended.</summary>
    public static string Ending => $"stars {manager.CurrStarRush?.EndTime}";

    /// <summary>Time left in the player's race or, without one, in the race that they could join.</summary>
    public static TimeSpan Left =>
        TeamDBController.FirebaseTimestampToDateTime(manager.CurrStarRush?.EndTime ?? manager.State?.CurrRushEndTime ?? 0) - Now;

    /// <summary>The prize for a place, from 1 on. Places 4 to 10 win a booster, which depends on the weekday on which the race ends.</summary>
    public static RewardData.Item? GetRewardByDayOfWeek(int index) => index switch
    {
        >= 1 and <= 3 => new(coins[index - 1]) { Where = Where },
        > 3 and <= LastPrize when manager.CurrStarRush is { } table => new(0, BoosterOf(End(table).DayOfWeek)) { Where = Where },
        _ => null,
    };

    static string BoosterOf(DayOfWeek day) => day switch
    {
        DayOfWeek.Wednesday or DayOfWeek.Thursday => "ready_linebreaker",
        DayOfWeek.Friday or DayOfWeek.Saturday => "ready_bombbreaker",
        _ => "ready_rainbow",
    };

    sealed class State
    {
        public bool IsClaiming;
        public int Claims;
        public Task<RewardData.Item?>? Claiming;
        public readonly Outbox Stars = new("StarRace_Wins", MostAtOnce, FindSeason, static () => ReadyAsync(true, false, false));

        /// <summary>Stars that the last win has added to the race.</summary>
        public int Gain;
    }
}

sealed class StarRushDelegate : IStarRushDelegate
{
    public bool NeedTutorial() => true;
    public void FinishTutorial() { }
    public void WriteLog(
        string tableId, int tier, string userCount, int ranking,
        string eventType, int userLevel, int playLevel, int earnStarCount) { }
}

/// <summary>The prizes that the backend's manager asks for. The race itself shows and gives what <see cref="StarRace.GetRewardByDayOfWeek"/> says.</summary>
sealed class StarRushDataSource : IStarRushDataSource
{
    public const int OPEN_LEVEL = 29;

    static readonly RewardInfo hammer = new(RewardInfo.RewardType.Hammer, 1);
    public IReadOnlyList<RewardInfo> RewardInfos { get; } =
    [
        .. new[] { 150, 70, 35 }.Select(static c => new RewardInfo(RewardInfo.RewardType.Coin, c)),
        .. Enumerable.Repeat(hammer, 7),
    ];

    public RewardInfo? GetRewardInfo(int index) => RewardInfos.ElementAtOrDefault(index);
}
