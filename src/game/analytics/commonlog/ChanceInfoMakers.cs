// No player gets here: the game's offers don't write this log.

namespace Glintmoor.Game.Analytics.CommonLog;

public enum Classification { REWARD, INTERSTITIAL, IAP, CHANCE, USECOIN }

/// <summary>How the player came to see an offer.</summary>
public enum How { NONE, START_EXPOSURE, EVENT_EXPOSURE, LACK_OF_COIN, ICON_TOUCH }

public enum ChanceTimeStamp { OPEN, START, END, DONE }

/// <summary>What the log tells about an offer.</summary>
public sealed class ChanceInfo
{
    public string classification = "", status = "", how = "", where = "", detailLocation = "", chanceTime = "";
    public string userCondition = "", holdingTime = "";
}

/// <summary>A step of an offer.</summary>
public interface IChanceInformative
{
    ChanceTimeStamp Time { get; }
    Classification Classification { get; }
}

/// <summary>The offer is shown.</summary>
public sealed record OpenIn(Classification Classification, How How, string Where) : IChanceInformative
{
    public ChanceTimeStamp Time => ChanceTimeStamp.OPEN;
}

/// <summary>The player takes the offer.</summary>
public sealed record StartIn(Classification Classification, string DetailLocation) : IChanceInformative
{
    public ChanceTimeStamp Time => ChanceTimeStamp.START;
    public string Where => "";
}

/// <summary>The offer is over.</summary>
public sealed record EndOut(Classification Classification, string UserCondition) : IChanceInformative
{
    public ChanceTimeStamp Time => ChanceTimeStamp.END;
}

/// <summary>Keeps the record of one kind of offer, and the time that it takes.</summary>
public abstract class ChanceInfoMaker(Classification type)
{
    protected const string Success = "success", Fail = "fail";

    protected readonly ChanceClock clock = new();
    public readonly ChanceInfo chanceInfo = new();
    public Classification type { get; } = type;

    public abstract void BuildUp(ChanceInfo info);

    /// <summary>Starts the record and its clock, for most kinds when the player takes the offer.</summary>
    public virtual void StartProcess(IChanceInformative? info)
    {
        if (info is not StartIn start) return;
        clock.WorkOn();
        (chanceInfo.classification, chanceInfo.status, chanceInfo.detailLocation) = (type.ToLowerString(), Fail, start.DetailLocation);
    }

    public virtual void EndProcess(IChanceInformative? info)
    {
        if (info is not EndOut end) return;
        clock.Stop();
        (chanceInfo.holdingTime, chanceInfo.userCondition) = (clock.CalcTime(), end.UserCondition);
        if (end.UserCondition == Success) chanceInfo.status = Success;
    }

    public virtual void OnPause(bool isPaused) { }
}

/// <summary>The offer until the player takes it. While the game is paused, the clock stands still.</summary>
public sealed class ChanceMaker() : ChanceInfoMaker(Classification.CHANCE)
{
    public override void StartProcess(IChanceInformative? info)
    {
        if (info is not OpenIn open) return;
        clock.WorkOn();
        (chanceInfo.classification, chanceInfo.status, chanceInfo.how, chanceInfo.where) =
            (type.ToLowerString(), Fail, open.How.ToLowerString(), open.Where);
    }

    public override void EndProcess(IChanceInformative? info)
    {
        if (info is not EndOut) return;
        clock.Stop();
        chanceInfo.chanceTime = clock.CalcTime();
    }

    public override void BuildUp(ChanceInfo info)
    {
        (info.classification, info.status, info.how, info.where, info.chanceTime) =
            (chanceInfo.classification, chanceInfo.status, chanceInfo.how, chanceInfo.where, chanceInfo.chanceTime);
        info.detailLocation = info.userCondition = info.holdingTime = "";
    }

    public override void OnPause(bool isPaused)
    {
        if (isPaused) clock.Stop();
        else clock.WorkOn();
    }
}

/// <summary>An offer for a video or, in `UseCoinMaker`, for coins. The log doesn't tell why it failed.</summary>
public class RewardMaker(Classification type = Classification.REWARD) : ChanceInfoMaker(type)
{
    public override void BuildUp(ChanceInfo info) =>
        (info.classification, info.status, info.detailLocation, info.holdingTime) =
            (chanceInfo.classification, chanceInfo.status, chanceInfo.detailLocation, chanceInfo.holdingTime);
}

public sealed class UseCoinMaker() : RewardMaker(Classification.USECOIN);

/// <summary>An offer for money. The log also tells why the purchase failed.</summary>
public sealed class IapMaker() : RewardMaker(Classification.IAP)
{
    public override void BuildUp(ChanceInfo info)
    {
        base.BuildUp(info);
        info.userCondition = chanceInfo.userCondition;
    }
}

/// <summary>An advertisement between two screens. The player doesn't choose it, so the log has no time until they took it.</summary>
public sealed class InterstitialMaker() : ChanceInfoMaker(Classification.INTERSTITIAL)
{
    public override void StartProcess(IChanceInformative? info)
    {
        base.StartProcess(info);
        if (info is StartIn) chanceInfo.detailLocation = "";
    }

    public override void BuildUp(ChanceInfo info)
    {
        (info.classification, info.how, info.status, info.where, info.userCondition, info.holdingTime) =
            (
                chanceInfo.classification,
                chanceInfo.how,
                chanceInfo.status,
                chanceInfo.where,
                chanceInfo.userCondition,
                chanceInfo.holdingTime);
        info.detailLocation = info.chanceTime = "";
    }
}

static class ExtString
{
    public static string ToLowerString(this Enum value) => value.ToString().ToLowerInvariant();
}
