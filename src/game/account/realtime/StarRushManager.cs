using Glintmoor.Engine;
using Glintmoor.Messages.EntryProtocol;
using Google.FlatBuffers;
using Proto = Glintmoor.Messages.StarRushProtocol;

namespace Glintmoor.Game.Account.Realtime;

/// What the backend wants to know of the game.
public interface IStarRushDelegate
{
    bool NeedTutorial();
    void FinishTutorial();
    void WriteLog(
        string tableId, int tier, string userCount, int ranking,
        string eventType, int userLevel, int playLevel, int earnStarCount);
}

public interface IStarRushDataSource
{
    RewardInfo? GetRewardInfo(int index);
}

/// How the race for stars stands, as the backend's last answers told it. It knows nothing of levels, rewards or screens.
public sealed class StarRushManager : Singleton<StarRushManager>
{
    public StarRushManager()
    {
        CloudFunctions.OnStarRushStateChanged += StateChanged;
        CloudFunctions.OnStarRushTableChanged += RushTableChanged;
    }

    public IStarRushDelegate? Delegate { get; set; }
    public IStarRushDataSource? DataSource { get; set; }

    /// None until the first answer.
    public StarRushState? State { get; set; }

    /// None for who isn't in a race. The player's own line is always in it.
    public StarRushTable? CurrStarRush { get; set; }

    /// Hears of the table, or that there's none any more.
    public static ThrottleAction<StarRushTable?> OnStarRushTableChanged => World.Current.Get<Notifier>().TableChanged;

    public bool NeedTutorial() => Delegate?.NeedTutorial() == true;
    public void FinishTutorial() => Delegate?.FinishTutorial();
    public RewardInfo? GetRewardInfo(int index) => DataSource?.GetRewardInfo(index);
    public void Clear() => (State, CurrStarRush) = (null, null);

    public void StateChanged(Proto.StarRushState stateProto) => (State ??= new StarRushState()).Update(stateProto);

    /// The state has come just before, and has moved the old rank aside: it's of interest only if new stars have changed it.
    public void RushTableChanged(Proto.StarRushTable tableProto)
    {
        int? before = CurrStarRush?.MyData?.StarCount;
        if (CurrStarRush is { } held) held.Update(tableProto);
        else CurrStarRush = new StarRushTable(tableProto);
        if (State != null && (before == null || CurrStarRush.MyData?.StarCount == before)) State.PrevRanking = -1;
        if (CurrStarRush.MyData == null) CurrStarRush = null;
        OnStarRushTableChanged.ThrottleInvoke(CurrStarRush);
    }

    /// <param name="withUsers">everybody at the table, not only the player</param>
    /// <param name="clearRushTable">what was known of the table gives way to the answer, also if there's none in it</param>
    public async Task<ErrorCode> RequestGetCurrentStarRush(string userId, bool withUsers, bool clearRushTable)
    {
        var code = ErrorCode.None;
        await CloudFunctions.Send(
            "StarRush/getCurrentRush",
            b => Proto.GetCurrentStarRushReq.CreateGetCurrentStarRushReq(b, b.CreateString(userId), withUsers),
            (_, error, _) =>
            {
                code = error;
                if (error != ErrorCode.None || !clearRushTable) return;
                CurrStarRush = null;
                OnStarRushTableChanged.ThrottleInvoke(null);
            });
        return code;
    }

    /// The place that is rewarded, from 0 on; -1 unless the backend says yes.
    public async Task<(ErrorCode, int)> RequestGetReward(string userId)
    {
        var (_, error, data) = await CloudFunctions.Send(
            "StarRush/getReward",
            b => Proto.GetRewardReq.CreateGetRewardReq(b, b.CreateString(userId)));
        if (error != ErrorCode.None) return (error, -1);
        if (CurrStarRush?.MyData is { } own) own.IsRewarded = true;
        OnStarRushTableChanged.ThrottleInvoke(CurrStarRush);
        return (error, data == null ? 0 : Proto.GetRewardResp.GetRootAsGetRewardResp(new ByteBuffer(data)).RewardIndex);
    }

    sealed class Notifier { public readonly ThrottleAction<StarRushTable?> TableChanged = new(1); }
}
