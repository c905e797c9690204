using Glintmoor.Engine;
using Glintmoor.Messages.EntryProtocol;
using Google.FlatBuffers;
using Proto = Glintmoor.Messages.StarRushProtocol;

namespace Glintmoor.Game.Account.Realtime;

/// <summary>What `StarRushManager` needs from the game.</summary>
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

/// <summary>The state of the race for stars, as the backend's last answers say. Levels, rewards and screens are dealt with elsewhere.</summary>
public sealed class StarRushManager : Singleton<StarRushManager>
{
    public StarRushManager()
    {
        CloudFunctions.OnStarRushStateChanged += StateChanged;
        CloudFunctions.OnStarRushTableChanged += RushTableChanged;
    }

    public IStarRushDelegate? Delegate { get; set; }
    public IStarRushDataSource? DataSource { get; set; }

    /// <summary>Null until the first answer.</summary>
    public StarRushState? State { get; set; }

    /// <summary>The player's table, which always contains the player's own line. Null if they aren't in a race.</summary>
    public StarRushTable? CurrStarRush { get; set; }

    /// <summary>Called when the table has changed, with null if there's none any more.</summary>
    public static ThrottleAction<StarRushTable?> OnStarRushTableChanged => World.Current.Get<Notifier>().TableChanged;

    public bool NeedTutorial() => Delegate?.NeedTutorial() == true;
    public void FinishTutorial() => Delegate?.FinishTutorial();
    public RewardInfo? GetRewardInfo(int index) => DataSource?.GetRewardInfo(index);
    public void Clear() => (State, CurrStarRush) = (null, null);

    public void StateChanged(Proto.StarRushState stateProto) => (State ??= new StarRushState()).Update(stateProto);

    /// <summary>Called after `StateChanged`, which has stored the old rank in `PrevRanking`. Without new stars, this sets it to -1.</summary>
    public void RushTableChanged(Proto.StarRushTable tableProto)
    {
        int? before = CurrStarRush?.MyData?.StarCount;
        if (CurrStarRush is { } held) held.Update(tableProto);
        else CurrStarRush = new StarRushTable(tableProto);
        if (State != null && (before == null || CurrStarRush.MyData?.StarCount == before)) State.PrevRanking = -1;
        if (CurrStarRush.MyData == null) CurrStarRush = null;
        OnStarRushTableChanged.ThrottleInvoke(CurrStarRush);
    }

    /// <param name="withUsers">asks for all players at the table, not only this one</param>
    /// <param name="clearRushTable">forgets the known table first, even if the answer contains none</param>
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

    /// <summary>Claims the reward. Returns the player's place from 0 on, or -1 if the backend refuses.</summary>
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
