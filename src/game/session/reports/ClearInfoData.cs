using System.Globalization;
using System.Text.Json;
using Glintmoor.Engine;
using Glintmoor.Game.Analytics.CommonLog;

namespace Glintmoor.Game.Session.Reports;

public enum ClearTimeStamp { PENDING, PLAYING, FINISHING, DONE }

public enum WinInfo { CANCEL = -1, FAIL, WIN }

/// <summary>One goal of a level and a count for it.</summary>
public sealed class ClearMissionInfo
{
    public string Name = "";
    public int Count;
}

public sealed class ClearInfoDataMain
{
    public int earnMoveCount, continueCount;
    public string? assetBundleVersion, dynamicDifficulty, stageName, narrowness;
    public List<string> usedItems = [];
    public List<string> inventoryItems = [];
    public string? failReason;
    public string customData = "";
}

public sealed class ClearInfoDataOnStart
{
    public int previousStar;
    /// <summary>True if the player tries the level for the first time.</summary>
    public bool IsLastLv;
    public int givenMove;
    public ClearMissionInfo[]? startMissionInfo;
    public float playStart;
}

public sealed class ClearInfoDataOnFinish
{
    public WinInfo winInfo;
    public int currentStar, leftMove;
    public ClearMissionInfo[]? finishMissionInfos;
    public int endScore;
    public float playEnd;
}

/// <summary>Everything worth knowing about one attempt at a level.</summary>
public sealed class ClearInfoData
{
    public const int LogMaxLength = 99;

    public ClearInfoDataMain Main = new();
    public ClearInfoDataOnStart? OnStart;
    public ClearInfoDataOnFinish? OnFinish;

    public string StageName => Main.stageName ?? HarrowbyStage.StageName;
    public float PlayTime => OnStart == null || OnFinish == null ? 0 : OnFinish.playEnd - OnStart.playStart;
    public int ClearState => (int)(OnFinish?.winInfo ?? WinInfo.CANCEL);
    public string StarInfo => $"{(OnStart is { IsLastLv: false } start ? start.previousStar : -1)}_{OnFinish?.currentStar ?? -1}";

    public string MoveInfo
    {
        get
        {
            if (OnStart is not { } start || OnFinish is not { } finish) return "0_0_0_0";
            return $"{start.givenMove}_{Main.earnMoveCount}_{start.givenMove + Main.earnMoveCount - finish.leftMove}_{finish.leftMove}";
        }
    }

    string Missions
    {
        get
        {
            if (OnStart is not { } start || OnFinish is not { } finish) return "NULL";
            if (start.startMissionInfo is not { } from || finish.finishMissionInfos is not { } to || from.Length != to.Length) return "";
            var text = string.Join('/', from.Zip(to, static (a, b) => $"{a.Name}_{a.Count}_{b.Count}"));
            return text.Length > LogMaxLength ? text[..LogMaxLength] : text;
        }
    }

    static string Text(int number) => number.ToString(CultureInfo.InvariantCulture);

    public void SendLog()
    {
        var used = string.Join('/', Main.usedItems);
        var owned = string.Join('/', Main.inventoryItems.Select(static i => $"{i}_{Wallet.GetItemCount(i)}"));
        var isLong = used.Length > LogMaxLength || owned.Length > LogMaxLength;
        LogHelper.Log(
            Analytics.CommonLog.Constants.ClearInfoEventName,
            Text(ClearState),
            PlayTime.ToString("0.00", CultureInfo.InvariantCulture),
            StageName,
            StarInfo,
            Main.narrowness ?? "",
            MoveInfo,
            Missions,
            Text(Main.continueCount),
            Main.failReason ?? "",
            Text(OnFinish?.endScore ?? 0),
            Main.assetBundleVersion ?? "",
            Main.dynamicDifficulty ?? "",
            isLong ? "next" : used,
            isLong ? "next" : owned,
            Main.customData);
        if (!isLong) return;
        LogHelper.Log("Clearinfo_usedItems", [StageName, .. Cut(used)]);
        LogHelper.Log("Clearinfo_inventoryItems", [StageName, .. Cut(owned)]);
    }

    static IEnumerable<string> Cut(string text) => text.Chunk(LogMaxLength).Select(static part => new string(part));

    public void SendNarrownessLog(WinInfo winInfo) => LogHelper.Log(
        Analytics.CommonLog.Constants.ClearInfoNarrownessEventName,
        Text((int)winInfo),
        Text(Main.continueCount),
        StageName,
        Main.narrowness ?? "");
}

/// <summary>Keeps an attempt on the disk while the game is paused. If the game ends then, the next start reports the attempt.</summary>
public static class ClearInfoDataSerializer
{
    const string SaveKey = "ClearInfoLogger_SaveKey", SaveStartLogKey = "ClearInfoMaker_SaveStartLogKey";
    const string SaveEndLogKey = "ClearInfoMaker_SaveEndLogKey";
    static readonly PrefsRecorder recorder = new();

    public static bool HasSavedLog() => recorder.HasKey(SaveKey);

    public static void SaveLog(ClearInfoData data)
    {
        recorder.Set(SaveKey, SimpleJsonConverter.Serialize(data.Main));
        if (data.OnStart != null) recorder.Set(SaveStartLogKey, SimpleJsonConverter.Serialize(data.OnStart));
        if (data.OnFinish != null) recorder.Set(SaveEndLogKey, SimpleJsonConverter.Serialize(data.OnFinish));
        recorder.SaveAll();
    }

    public static void RemoveSavedLog()
    {
        foreach (var key in new[] { SaveKey, SaveStartLogKey, SaveEndLogKey }) recorder.DeleteKey(key);
        recorder.SaveAll();
    }

    public static ClearInfoData? LoadSavedLog()
    {
        if (!HasSavedLog()) return null;
        try
        {
            return new ClearInfoData
            {
                Main = Read<ClearInfoDataMain>(SaveKey)!,
                OnStart = Read<ClearInfoDataOnStart>(SaveStartLogKey),
                OnFinish = Read<ClearInfoDataOnFinish>(SaveEndLogKey),
            };
        }
        catch (JsonException e)
        {
            Debugger.Error($"LoadSavedLog: Exception: {e}");
            return null;
        }
    }

    static T? Read<T>(string key) where T : class =>
        recorder.HasKey(key) ? SimpleJsonConverter.Deserialize<T>(recorder.Get(key, "")!) : null;
}

/// <summary>Follows one attempt from its first move to its end.</summary>
public sealed class ClearInfoLogger : ICommonLogger
{
    readonly ClearInfoData clearInfoData = new();

    public ClearInfoLogger() => SendSavedLog();

    public ClearTimeStamp CurrentPhaseOn { get; private set; }
    public bool IsProcessing => CurrentPhaseOn != ClearTimeStamp.DONE;

    static float now => (float)World.Current.Clock.Time;

    static void SendSavedLog()
    {
        if (!ClearInfoDataSerializer.HasSavedLog()) return;
        Debugger.Verbose("SendSavedLog Start");
        if (ClearInfoDataSerializer.LoadSavedLog() is { } saved) saved.SendLog();
        else Debugger.Warning("SendSavedLog: Cannot Load!!!");
        ClearInfoDataSerializer.RemoveSavedLog();
    }

    public void StartProcessWith(int previousStar, bool isFirstTryLevel, int givenMove, ClearMissionInfo[] startMissionInfos)
    {
        CurrentPhaseOn = ClearTimeStamp.PLAYING;
        HarrowbyStage.Session = Guid.NewGuid().ToString();
        clearInfoData.OnStart = new()
        {
            previousStar = previousStar,
            IsLastLv = isFirstTryLevel,
            givenMove = givenMove,
            startMissionInfo = startMissionInfos,
            playStart = now,
        };
        CommonLogEventSender.Register(this);
    }

    public void SetFailReason(string newFailReason) => clearInfoData.Main.failReason = newFailReason;
    public void SetNarrowness(float narrowness) =>
        clearInfoData.Main.narrowness = narrowness.ToString("0.00", CultureInfo.InvariantCulture);

    public void SendNarrowness(WinInfo winInfo, float narrowness)
    {
        SetNarrowness(narrowness);
        clearInfoData.SendNarrownessLog(winInfo);
    }

    public void SetDynamicDifficulty(string text) => clearInfoData.Main.dynamicDifficulty = text;
    public void SetAssetBundleVersion(string text) => clearInfoData.Main.assetBundleVersion = text;
    public void SetCustom(string value) => clearInfoData.Main.customData = value;
    public void AddUsedItem(string itemId) => clearInfoData.Main.usedItems.Add(itemId);

    public void AddInventoryItem(string itemId)
    {
        if (!clearInfoData.Main.inventoryItems.Contains(itemId)) clearInfoData.Main.inventoryItems.Add(itemId);
    }

    public void OnEarnMoveCount(int moveCount) => clearInfoData.Main.earnMoveCount += moveCount;
    public void OnContinue() => clearInfoData.Main.continueCount++;

    public void FinishProcessWith(WinInfo winInfo, int currentStar, int leftMove, ClearMissionInfo[] finishMissionInfos, int endScore)
    {
        CurrentPhaseOn = ClearTimeStamp.FINISHING;
        clearInfoData.Main.stageName = null;
        clearInfoData.OnFinish = Finish(winInfo, currentStar, leftMove, finishMissionInfos, endScore);
        clearInfoData.SendLog();
        CurrentPhaseOn = ClearTimeStamp.DONE;
        HarrowbyStage.Session = null;
        CommonLogEventSender.Unregister(this);
        // What a pause had kept is reported now; the next start must not report it again.
        ClearInfoDataSerializer.RemoveSavedLog();
    }

    static ClearInfoDataOnFinish Finish(WinInfo winInfo, int star, int moves, ClearMissionInfo[]? missions, int score) =>
        new() { winInfo = winInfo, currentStar = star, leftMove = moves, finishMissionInfos = missions, endScore = score, playEnd = now };

    public void PauseProcessWith(int currentStar, int leftMove, ClearMissionInfo[] currentMissionInfos, int endScore)
    {
        clearInfoData.Main.stageName = clearInfoData.StageName;
        clearInfoData.OnFinish = Finish(leftMove > 0 ? WinInfo.CANCEL : WinInfo.FAIL, currentStar, leftMove, currentMissionInfos, endScore);
        ClearInfoDataSerializer.SaveLog(clearInfoData);
    }

    public void OnPause(bool isPaused)
    {
        if (!isPaused)
        {
            ClearInfoDataSerializer.RemoveSavedLog();
            return;
        }
        clearInfoData.Main.stageName = clearInfoData.StageName;
        clearInfoData.OnFinish ??= Finish(WinInfo.CANCEL, 0, 0, null, 0);
        ClearInfoDataSerializer.SaveLog(clearInfoData);
    }
}
