// No player gets here: the game's offers don't write this log.

namespace Glintmoor.Game.Analytics.CommonLog;

/// <summary>Follows one offer: it's shown, the player takes it in one way or another, and it ends. Then it's logged, once.</summary>
public class ChanceInfoLogger : ICommonLogger
{
    readonly bool isRepeat;

    /// <param name="isRepeat">true for an offer that comes again and again: it's only logged if the player takes it</param>
    public ChanceInfoLogger(string where, How how, bool isRepeat)
    {
        (this.where, this.isRepeat) = (where, isRepeat);
        CommonLogEventSender.Register(this);
        if (Maker(Classification.CHANCE, "DoOpenProcessWith") is { } maker)
            maker.StartProcess(new OpenIn(Classification.CHANCE, how, where));
    }

    public Dictionary<Classification, ChanceInfoMaker> MakerOf { get; } = new ChanceInfoMaker[]
    {
        new ChanceMaker(),
        new RewardMaker(),
        new InterstitialMaker(),
        new IapMaker(),
        new UseCoinMaker(),
    }.ToDictionary(static m => m.type);

    public string where { get; }
    public Classification CurrentState { get; private set; } = Classification.CHANCE;
    public ChanceTimeStamp CurrentTimeOn { get; private set; } = ChanceTimeStamp.OPEN;

    /// <summary>Whatever else the caller wants to have in the log.</summary>
    public string? CustomContent { get; set; } = "";

    public bool IsChanceState => CurrentState == Classification.CHANCE;
    public bool IsEndTime => CurrentTimeOn == ChanceTimeStamp.END;
    public bool IsDoneTime => CurrentTimeOn == ChanceTimeStamp.DONE;
    public bool IsProcessing => CurrentTimeOn is ChanceTimeStamp.OPEN or ChanceTimeStamp.START;

    ChanceInfoMaker? Maker(Classification kind, string process)
    {
        if (MakerOf.TryGetValue(kind, out var maker)) return maker;
        Debugger.Warning($"chanceinfo maker is null, {process} will not progress");
        return null;
    }

    /// <summary>Called when the player takes the offer.</summary>
    public void ChanceClassfication(Classification classification, string detailLocation)
    {
        if (IsDoneTime) return;
        (CurrentState, CurrentTimeOn) = (classification, ChanceTimeStamp.START);
        Maker(Classification.CHANCE, "DoStartProcessWith")?.EndProcess(new EndOut(Classification.CHANCE, ""));
        Maker(classification, "DoStartProcessWith")?.StartProcess(new StartIn(classification, detailLocation));
    }

    /// <param name="userCondition">"success", or why the offer failed</param>
    public void EndProcessWith(string userCondition)
    {
        if (IsDoneTime || Maker(CurrentState, "DoEndProcessWith") is not { } maker) return;
        maker.EndProcess(new EndOut(CurrentState, userCondition));
        CheckTimeForSendLogAndUnregister();
    }

    void CheckTimeForSendLogAndUnregister()
    {
        if (IsProcessing && !(IsChanceState && isRepeat)) SendLogOf(Manufacture());
        CurrentTimeOn = ChanceTimeStamp.DONE;
        CommonLogEventSender.Unregister(this);
    }

    ChanceInfo Manufacture()
    {
        var info = new ChanceInfo();
        if (CurrentState != Classification.INTERSTITIAL) Maker(Classification.CHANCE, "Manufacture")?.BuildUp(info);
        if (!IsChanceState) Maker(CurrentState, "Manufacture")?.BuildUp(info);
        return info;
    }

    void SendLogOf(ChanceInfo info) =>
        LogHelper.Log(
            Constants.ChanceInfoEventName,
            info.classification,
            info.status,
            info.how,
            info.where,
            info.detailLocation,
            info.chanceTime,
            info.userCondition,
            info.holdingTime,
            HarrowbyStage.StageName,
            CustomContent ?? "NULL");

    public void OnPause(bool isPaused) => Maker(CurrentState, "OnPause")?.OnPause(isPaused);
}
