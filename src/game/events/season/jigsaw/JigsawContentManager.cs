using Glintmoor.Engine;
using Glintmoor.Game.Data;
using Glintmoor.Game.Session.Play;
using Glintmoor.Game.Session.Popups;

namespace Glintmoor.Game.Events.Season.Jigsaw;

/// <summary>How far the player is in the running event.</summary>
public sealed class DataEntity
{
    public int CompleteCount;

    /// <summary>The index of the next chest. It stays at the last one when all are earned.</summary>
    public int EarnedReward;
    public int ObtainedEventCurrency;

    /// <summary>The piece on offer; -1 when the picture is whole.</summary>
    public int PlayingJigsawIndex;

    /// <summary>The laid pieces, in the order in which the player laid them.</summary>
    public int[]? FinishedJigsawIndex;
    public bool EventOpenedToUser;
}

/// <summary>What the board has already shown to the player. It shows the rest when it opens.</summary>
public sealed record SeenProgress(int Currency, int Pieces, int Chests);

/// <summary>A condition for the puzzle to be open to the player.</summary>
public interface IAvailablePolicy
{
    bool IsAvailable();
}

public interface IObtainCurrencyPolicy
{
    int Obtain(ClearInfo win);
}

public interface IDataSavePolicy<T>
{
    void Save(T data);
    T Load();
}

sealed class AvailablePolicyContainer(params IAvailablePolicy[] policies) : IAvailablePolicy
{
    public bool IsAvailable() => Array.TrueForAll(policies, static p => p.IsAvailable());
}

sealed class LevelRestrictPolicy : IAvailablePolicy
{
    public bool IsAvailable() => DataManager.PlayedMaxLevel >= Data.UnlockLevel;
}

sealed class PeriodRestrictPolicy : IAvailablePolicy
{
    public bool IsAvailable() => NewSeasonEventManager.Instance.RemainTime > TimeSpan.Zero;
}

sealed class OfflineRestrictPolicy : IAvailablePolicy
{
    public bool IsAvailable() => ServerTime.Instance.State == ServerTimeState.Valid;
}

sealed class ObtainOnlyOneCurrencyPolicy : IObtainCurrencyPolicy
{
    public int Obtain(ClearInfo win) => 1;
}

public sealed class SaveToPrefsPolicy : IDataSavePolicy<DataEntity>
{
    const string Suffix = "_DATA_KEY";

    public static string Key => NewSeasonEventManager.Instance.SeasonInfo + Suffix;
    public static bool HasBegun(SeasonEventData season, int year) => Preferences.HasKey(season.KeyIn(year) + Suffix);

    public void Save(DataEntity data) => Preferences.SetString(Key, Json.Write(data));

    public DataEntity Load()
    {
        try
        {
            if (Preferences.HasKey(Key) && Json.Read<DataEntity>(Preferences.GetString(Key)) is { } data) return data;
            Debugger.Debug("Key is null");
        }
        catch (System.Text.Json.JsonException e) { Debugger.Warning($"{Key}: {e.Message}"); }
        return new();
    }
}

/// <summary>
/// The picture of fifteen pieces: each win brings one of the event's currency, and that buys the pieces.
/// Whatever is laid or won is saved at once; the board only shows it.
/// </summary>
public sealed class JigsawContentManager : ISeasonEventContent
{
    const int Heart = 7;
    static readonly string[] chests = ["SkyChest", "VioletChest", "GoldChest"];

    readonly IAvailablePolicy availablePolicy =
        new AvailablePolicyContainer(new LevelRestrictPolicy(), new PeriodRestrictPolicy(), new OfflineRestrictPolicy());
    readonly IObtainCurrencyPolicy obtainCurrencyPolicy = new ObtainOnlyOneCurrencyPolicy();
    readonly IDataSavePolicy<DataEntity> savePolicy = new SaveToPrefsPolicy();
    readonly Data metaData = new();
    DataEntity dataEntity = new();
    Task greeting = Task.CompletedTask;

    public static JigsawContentManager Instance => World.Current.Get<JigsawContentManager>();
    static NewSeasonEventManager manager => NewSeasonEventManager.Instance;

    /// <summary>A won level has brought something that the lobby hasn't shown yet.</summary>
    public bool NeedPlayGainAnimation { get; private set; }
    public void ResetAnimationState() => NeedPlayGainAnimation = false;

    /// <summary>A piece was laid.</summary>
    public event Action? OnCompletePieceEvent;

    public IReadOnlyList<int> FinishedJigsawIndexList => dataEntity.FinishedJigsawIndex ?? [];
    public int CompleteCount => dataEntity.CompleteCount;
    public int Currency => dataEntity.ObtainedEventCurrency;
    public int CurrentTaskIndex => dataEntity.PlayingJigsawIndex;
    public int CurrentRewardIndex => dataEntity.EarnedReward;
    public bool FinishEvent => CompleteCount >= metaData.tasks.Length;

    /// <summary>The price of the piece on offer.</summary>
    public int Price => metaData.tasks[CurrentTaskIndex].amount;
    public bool CanOpenPuzzle => CurrentTaskIndex >= 0 && Currency >= Price;

    /// <summary>Pieces laid since the last chest. `TotalCountForNextReward` is how many the next chest needs.</summary>
    public int CurrentCountForReward => CompleteCount - ChestBefore;
    public int TotalCountForNextReward => metaData.RewardDatas[CurrentRewardIndex].TaskIndex - ChestBefore;
    int ChestBefore => CurrentRewardIndex == 0 ? 0 : metaData.RewardDatas[CurrentRewardIndex - 1].TaskIndex;

    // ---- The event ----

    public void Initialize()
    {
        LevelEvents.Won -= OnWon;
        LevelEvents.Won += OnWon;
        dataEntity = savePolicy.Load();
        NeedPlayGainAnimation = false;
    }

    public void EventEnd() => LevelEvents.Won -= OnWon;
    public bool IsAvailable() => availablePolicy.IsAvailable();
    public bool IsFirstParticipation() => !dataEntity.EventOpenedToUser;
    public bool CanNext() => CanOpenPuzzle;
    public string GetContentName() => "jigsaw";
    public string GetContentDescription() => "Get your jigsaw puzzle right and get a reward";

    public void StartContents()
    {
        dataEntity.EventOpenedToUser = true;
        savePolicy.Save(dataEntity);
        greeting = Flow.Run(Greet);
    }

    // Greets the player once they rest in the lobby, as an event may begin while they're in the shop.
    static async Task Greet()
    {
        await Wait.Until(static () => LobbyRest.IsIdle);
        await JigsawOpeningPopup.AskLater();
    }

    /// <summary>Lets the lobby's later popups wait until the event has greeted the player.</summary>
    public sealed class Greeting : IPopupFlow
    {
        public async Task<FlowResult> OnLevelPageEnter()
        {
            await Instance.greeting;
            return FlowResult.GoToNext;
        }
    }

    public void Open() => Flow.Run(() => JigsawContentEventPopup.Ask(metaData));
    public void LackCurrency() => Flow.Run(JigsawNotEnoughPopup.Ask);

    /// <summary>Creates the running event's board. Returns null if it has none.</summary>
    public static JigsawBoard? GetResource(SceneObject parent) =>
        Templates.Make($"Jigsaw/{manager.SeasonEventName}_Jigsaw", parent)?.Get<JigsawBoard>();

    // ---- Earning and laying ----

    // Called within the write that saves a win. Wins count as soon as the lobby has shown the event to the player.
    void OnWon(ClearInfo win)
    {
        if (!dataEntity.EventOpenedToUser) return;
        dataEntity.ObtainedEventCurrency += obtainCurrencyPolicy.Obtain(win);
        savePolicy.Save(dataEntity);
        NeedPlayGainAnimation = true;
    }

    /// <summary>For developers.</summary>
    public void IncreaseCurrencyRuntime()
    {
        dataEntity.ObtainedEventCurrency += 30;
        savePolicy.Save(dataEntity);
    }

    /// <summary>Lays the piece on offer, pays for it, and gives the chest that it may earn, all in one write. Returns false if it can't.</summary>
    public bool CompletePiece(int index)
    {
        if (index != CurrentTaskIndex || !CanOpenPuzzle) return false;
        Preferences.Together(() =>
        {
            dataEntity.FinishedJigsawIndex = [.. FinishedJigsawIndexList, index];
            dataEntity.CompleteCount++;
            dataEntity.ObtainedEventCurrency -= metaData.tasks[index].amount;
            dataEntity.PlayingJigsawIndex = NextIndex();
            if (CurrentCountForReward >= TotalCountForNextReward) GetReward();
            savePolicy.Save(dataEntity);
        });
        OnCompletePieceEvent?.Invoke();
        return true;
    }

    // The piece to offer next: a random one, but `Heart` in the middle of the picture comes last. -1 if all are laid.
    int NextIndex()
    {
        int[] left = [.. Enumerable.Range(0, metaData.tasks.Length).Except(FinishedJigsawIndexList)];
        if (left.Length < 2) return left.Length == 0 ? -1 : Heart;
        int[] others = [.. left.Where(static i => i != Heart)];
        return others[World.Current.Effects.Range(0, others.Length)];
    }

    void GetReward()
    {
        Trade.Give(metaData.RewardDatas[CurrentRewardIndex].RewardList);
        if (CurrentRewardIndex < metaData.RewardDatas.Length - 1) dataEntity.EarnedReward++;
    }

    /// <summary>Shows what was in a chest. The player owns it already.</summary>
    public Task ShowReward(int chest) =>
        JigsawRewardPopup.Ask(new(metaData.RewardDatas[chest].RewardList, manager.SeasonEventName + " Reward!", chests[chest]));

    // ---- What the player has seen ----

    static string SeenKey => manager.SeasonInfo + "_SEEN";

    public SeenProgress Seen
    {
        get => PrefsUtil.GetObject<SeenProgress>(SeenKey) ?? new(0, 0, 0);
        set => PrefsUtil.SetObject(SeenKey, value);
    }
}
