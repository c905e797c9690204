using Glintmoor.Engine;
using Glintmoor.Game.Analytics;
using Glintmoor.Game.Data;
using Glintmoor.Game.Monetization.Rewards;
using Glintmoor.Game.Session.Play;
using Glintmoor.Game.Session.Popups;

namespace Glintmoor.Game.Events.Season;

public enum PremiumPassState
{
    /// <summary>The player hasn't seen this season's pass yet.</summary>
    NONE,
    OPEN,

    /// <summary>Every gift is taken.</summary>
    DONE,
    END,
}

/// <summary>A place on the track: the step being filled, the stars in it, and how many it needs.</summary>
public readonly record struct ProgressData(int step, int progress, int requirement);

/// <summary>
/// The season pass: stars move the player along a track of gifts, and every second Monday it begins anew.
/// Whatever is earned or taken is saved at once; screens only show it.
/// </summary>
public sealed class PremiumPassManager : Singleton<PremiumPassManager>
{
    /// <summary>`LastRewardStep` stands for the gift after the last step wherever a step's number is needed.</summary>
    public const int UnlockLevel = 10, LastRewardStep = 1000;
    public const string HasAnyRewardKey = "PremiumPassRewardAny";
    const string SeasonKey = "PREMIUM_PASS_SEASON";
    const string StateKey = "PREMIUM_PASS_STATE";
    const string ProgressKey = "PREMIUM_PASS_PROGRESS";
    const string ReceivableFreeKey = "PREMIUM_PASS_RECEIVED_FREE";
    const string ReceivablePremiumKey = "PREMIUM_PASS_RECEIVED_PREMIUM";
    const string PurchasedKey = "PREMIUM_PASS_PURCHASED";
    const string NotifiedKey = "PREMIUM_PASS_NOTIFIED";
    const string PreviousKey = "PREMIUM_PASS_PREVIOUS_REWARDS";
    const string LeftKey = "PREMIUM_PASS_LEFT_AT";
    const string Infinite = "_infinite";
    // Season `StartSeasonIndex` began at `SeasonStartTime`. All others are counted from there.
    const int StartSeasonIndex = 7, SeasonDurationAsDay = 14;
    static readonly DateTime SeasonStartTime = new(2021, 12, 6, 8, 0, 0);

    static PlayerConfig config => DataManager.Config;
    IStepHandler? stepHandler;
    int prevStep;

    // True if buying a ticket has begun a new season that the lobby hasn't shown yet.
    bool isUngreeted;

    public event Action? onBuyPremium;
    public static event Action<bool> onRewardNotify
    {
        add => World.Current.Get<Listeners>().Notify += value;
        remove => World.Current.Get<Listeners>().Notify -= value;
    }

    public bool IsRun { get; private set; }
    public bool IsInitialized { get; private set; }
    public void SetStepHandler(IStepHandler handler) => stepHandler = handler;
    IStep[] steps => (stepHandler ?? throw new InvalidOperationException("stepHandler MUST EXIST!")).GetSteps();

    // ---- Seasons ----

    static DateTime Now => DatePrefsUtils.GetStandardTime();

    static int SeasonAt(DateTime time) =>
        StartSeasonIndex + Math.Max(0, (int)Math.Floor((time - SeasonStartTime) / TimeSpan.FromDays(SeasonDurationAsDay)));

    // Whether a new season must begin. An unsure clock never ends a season, nor does one that goes back by a season,
    // as after a journey west.
    static bool IsTurning => ServerTime.Instance.State == ServerTimeState.Valid
        && SeasonAt(Now) is var season && season != CurrentSeason && season != CurrentSeason - 1;

    /// <summary>Begins a new season if it's time. Called whenever the player comes to the lobby.</summary>
    public void Init()
    {
        CustomPremiumPass.Initialize();
        if (IsTurning) Preferences.Together(() => Turn(SeasonAt(Now)));
        isUngreeted = false;
        if (!IsInitialized) prevStep = CurrentStep;
        IsRun = IsInitialized = CurrentSeason > 0;
    }

    /// <summary>Called when another save has replaced this one. The last win's stars belong to the old save, so none have to fly.</summary>
    public void TakeOver()
    {
        Init();
        (prevStep, Unseen) = (CurrentStep, 0);
    }

    /// <summary>Whether a season has ended, and the lobby hasn't told the player yet.</summary>
    public bool IsOver => IsInitialized && (isUngreeted || IsTurning);

    public static int CurrentSeason { get => config.Get(SeasonKey, 0); private set => config.Set(SeasonKey, value); }

    public DateTime GetEndDateTime() => SeasonStartTime.AddDays((CurrentSeason - StartSeasonIndex + 1) * SeasonDurationAsDay);

    public TimeSpan Left => Midnight.Until(GetEndDateTime());

    void Turn(int season)
    {
        var ended = CurrentSeason;
        CalculatePreviousRewards();
        // A ticket bought before the date was known belongs to the first season.
        if (ended == 0 && IsPremium) config.Set(PurchasedKey + season, true);
        config.Set(LeftKey + ended, TotalProgress);
        CurrentSeason = season;
        Begin();
        if (config.Get(LeftKey + season, 0) is > 1 and var stars) Resume(stars);
    }

    // A wrong clock had ended this season too soon. The gifts of its steps were handed out then; its stars are still the player's.
    void Resume(int stars)
    {
        SetState(PremiumPassState.OPEN);
        TotalProgress = stars;
        prevStep = CurrentStep;
        for (var step = 0; step < prevStep; step++)
        {
            SetCurrentFreeStepReward(step, true);
            SetCurrentPremiumStepReward(step, IsPremium);
        }
        SetCurrentPremiumStepReward(LastRewardStep, IsPremium && IsFull);
        (ReceivableFree, ReceivablePremium) = (prevStep, IsPremium ? prevStep : 0);
        CheckEventDone();
    }

    /// <summary>For developers: the same season once more, without its ticket.</summary>
    public void Reset() => Preferences.Together(() =>
    {
        CalculatePreviousRewards();
        RevertPremium();
        Begin();
    });

    void Begin()
    {
        SetState(PremiumPassState.NONE);
        TotalProgress = 1;
        for (var step = 0; step < GetStepCount(); step++)
        {
            SetCurrentFreeStepReward(step, false);
            SetCurrentPremiumStepReward(step, false);
        }
        SetCurrentPremiumStepReward(LastRewardStep, false);
        ReceivableFree = ReceivablePremium = 0;
        PiggyBankInfo.SetIsPiggySizeUp(IsPremium ? 1 : 0);
        (prevStep, Unseen) = (CurrentStep, 0);
    }

    // ---- What a season left ----

    /// <summary>How many of each item the player didn't take in earlier seasons. Kept until `TakePreviousRewards`.</summary>
    public IReadOnlyDictionary<string, int> PreviousRewards => config.Get(PreviousKey, "") is { Length: > 0 } text
        ? Json.Read<OrderedDictionary<string, int>>(text) ?? []
        : new OrderedDictionary<string, int>();

    void CalculatePreviousRewards()
    {
        OrderedDictionary<string, int> left = [];
        foreach (var (id, count) in PreviousRewards) left[id] = count;
        foreach (var item in Unclaimed().SelectMany(static r => r.Items))
        {
            const int time = RewardData.Item.TimerBase;
            var (key, least, count) = item.coinCount > 0 ? (Goods.Coin, 0, item.coinCount)
                : item.itemCount <= time ? (item.itemName!, 0, item.itemCount)
                : (item.itemName + Infinite, time, item.itemCount - time);
            left[key] = left.GetValueOrDefault(key, least) + count;
        }
        if (left.Count > 0) config.Set(PreviousKey, Json.Write(left));
    }

    IEnumerable<CustomReward> Unclaimed()
    {
        var pass = CustomPremiumPass.Instance;
        for (var step = 0; step < CurrentStep; step++)
            if (CanReceiveFreeStepReward(step)) foreach (var reward in pass.CustomSteps[step].freeRewards) yield return reward;
        for (var step = 0; IsPremium && step < CurrentStep; step++)
            if (CanReceivePremiumStepReward(step)) foreach (var reward in pass.CustomSteps[step].premiumRewards) yield return reward;
        if (CanReceiveLastReward) yield return pass.LastReward;
    }

    /// <summary>`PreviousRewards` as gifts, coins first. Timers get their booster's id back.</summary>
    public IReadOnlyList<CustomReward> LeftRewards =>
        [.. PreviousRewards.OrderBy(static r => r.Key != Goods.Coin).Select(static r => new CustomReward(r.Value, BoosterOf(r.Key)))];

    static string BoosterOf(string id) => id.EndsWith(Infinite) ? id[..^Infinite.Length] : id;

    /// <summary>Gives the player the gifts of earlier seasons, and clears `PreviousRewards` in the same write.</summary>
    public IReadOnlyList<CustomReward> TakePreviousRewards()
    {
        var rewards = LeftRewards;
        Preferences.Together(() =>
        {
            foreach (var reward in rewards) reward.GiveToWallet("premium_pass_free");
            config.Set(PreviousKey, "");
        });
        return rewards;
    }

    // ---- State ----

    static int ClearedLevels => Root.Data?.TotalClearedLevelCount ?? 0;

    public PremiumPassState GetState() => (PremiumPassState)config.Get(StateKey + CurrentSeason, 0);

    void SetState(PremiumPassState state) => config.Set(StateKey + CurrentSeason, (int)state);

    /// <summary>Called when the player sees this season's pass for the first time.</summary>
    public void Open() => Preferences.Together(() =>
    {
        SetState(PremiumPassState.OPEN);
        TotalProgress = 1;
        ReceivableFree = ReceivablePremium = 0;
        prevStep = CurrentStep;
        PremiumPassLogger.StartEvent();
    });

    public bool IsOpen() => IsRun && GetState() == PremiumPassState.OPEN;
    public bool CanOpenPremiumPass() => !IsLocked() && IsRun && GetState() == PremiumPassState.NONE;
    public bool IsReadyOrOpen() => IsRun && GetState() is PremiumPassState.NONE or PremiumPassState.OPEN;
    public bool IsLocked() => ClearedLevels < UnlockLevel;

    /// <summary>Whether a player who has won may go straight to the next level, as the pass has nothing to show in the lobby.</summary>
    public static bool CanMoveNextLevel() => !Instance.IsOpen() && !Instance.CanOpenPremiumPass();

    /// <summary>True until the player has opened a pass for the first time.</summary>
    public static bool IsFirstUser => !config.HasKey(PremiumPassLogger.StartUserLevel);

    public static bool IsNotified
    {
        get => config.Get(NotifiedKey + CurrentSeason, false);
        set => config.Set(NotifiedKey + CurrentSeason, value);
    }

    // ---- Stars ----

    public int TotalProgress { get => config.Get(ProgressKey, 0); private set => config.Set(ProgressKey, value); }
    public int GetStepCount() => stepHandler?.GetSteps().Length ?? 0;
    public int GetRequirement(int step) => steps[Math.Min(step, steps.Length - 1)].GetRequirement();
    public int CurrentStep => GetCurrentData().step;
    public bool IsFull => CurrentStep >= GetStepCount();

    public ProgressData GetCurrentData() => PlaceOf(TotalProgress);

    /// <summary>The place on the track that this many stars lead to. After the last step the bar stays full.</summary>
    public ProgressData PlaceOf(int stars)
    {
        for (var step = 0; step < steps.Length; step++)
        {
            var requirement = steps[step].GetRequirement();
            if (stars < requirement) return new(step, stars, requirement);
            stars -= requirement;
        }
        return new(steps.Length, GetRequirement(steps.Length), GetRequirement(steps.Length));
    }

    public bool CanAddProgress() => IsOpen() && !IsFull;

    /// <summary>Stars that the player hasn't seen fly yet.</summary>
    public int Unseen { get; set; }

    public void AddProgress(int stars)
    {
        // The player has seen the steps of earlier wins in the lobby. `prevStep` must say so even if this win brings nothing.
        var before = prevStep = CurrentStep;
        if (stars < 1 || !CanAddProgress()) return;
        Preferences.Together(() =>
        {
            TotalProgress += stars;
            if (CurrentStep > before) PremiumPassLogger.UnlockStep();
            UpdateHasAnyReward();
        });
        Unseen += stars;
    }

    /// <summary>Called within the write that saves a win. Only new stars count, or all of them if the player has every star already.</summary>
    public static void OnWon(ClearInfo win)
    {
        if (PlayPage.Mode == GameMode.Challenge) return;
        Instance.AddProgress(win.isMasterLevel || DataManager.IsAcheiveAll ? win.currGrade : win.currGrade - win.prevGrade);
    }

    /// <summary>Returns true once after a new step was reached: the player may want to see it before the next level.</summary>
    public bool UpdateNewStep()
    {
        if (!IsInitialized || CurrentStep == prevStep) return false;
        prevStep = CurrentStep;
        var kind = IsPremium ? "paid" : "free";
        AnalyticsHelper.LogEvent("magicticket_TierUnlock", CurrentSeason, kind, CurrentStep, GetCurrentData().progress);
        return true;
    }

    // ---- The ticket ----

    public bool IsPremium => config.Get(PurchasedKey + CurrentSeason, false);

    public bool IsTicketOnSale => IsOpen() && !IsPremium;

    /// <summary>The season that a ticket bought now belongs to. If a season has just ended while a screen was open, it's the next one.</summary>
    public int TicketSeason => IsInitialized && IsTurning ? SeasonAt(Now) : CurrentSeason;

    /// <summary>Called within the write that saves the purchase.</summary>
    public void BuyPremium()
    {
        if (TicketSeason is var season && season != CurrentSeason)
        {
            Turn(season);
            isUngreeted = true;
        }
        config.Set(PurchasedKey + CurrentSeason, true);
        PiggyBankInfo.SetIsPiggySizeUp(1);
        UpdateHasAnyReward();
        onBuyPremium?.Invoke();
    }

    public void RevertPremium() => config.Set(PurchasedKey + CurrentSeason, false);

    // ---- Gifts ----

    /// <summary>How many free gifts the player has taken, in spite of the name. `ReceivablePremium` counts those of the ticket.</summary>
    public int ReceivableFree { get => config.Get(ReceivableFreeKey, 0); private set => Count(ReceivableFreeKey, value); }
    public int ReceivablePremium { get => config.Get(ReceivablePremiumKey, 0); private set => Count(ReceivablePremiumKey, value); }

    static void Count(string key, int value)
    {
        config.Set(key, value);
        UpdateHasAnyReward();
    }

    /// <summary>Whether a step's gift wasn't taken yet. `CanClaimFree` also asks whether the player has reached the step.</summary>
    public static bool CanReceiveFreeStepReward(int step) => config.Get(ReceivableFreeKey + step, 0) == 0;
    public static bool CanReceivePremiumStepReward(int step) => config.Get(ReceivablePremiumKey + step, 0) == 0;
    public static void SetCurrentFreeStepReward(int step, bool value) => config.Set(ReceivableFreeKey + step, value ? 1 : 0);
    public static void SetCurrentPremiumStepReward(int step, bool value) => config.Set(ReceivablePremiumKey + step, value ? 1 : 0);

    public bool CanClaimFree(int step) => step < CurrentStep && CanReceiveFreeStepReward(step);
    public bool CanClaimPremium(int step) => IsPremium && step < CurrentStep && CanReceivePremiumStepReward(step);
    public bool CanReceiveLastReward => IsPremium && IsFull && CanReceivePremiumStepReward(LastRewardStep);

    /// <summary>How many gifts wait to be taken.</summary>
    public int Waiting => WaitingWith(TotalProgress);

    /// <summary>How many gifts wait if only `stars` count, while the player hasn't seen the others arrive yet.</summary>
    public int WaitingWith(int stars)
    {
        if (!IsOpen()) return 0;
        var steps = Enumerable.Range(0, PlaceOf(stars).step).ToArray();
        var isFull = steps.Length == GetStepCount();
        return steps.Count(CanClaimFree) + steps.Count(CanClaimPremium) + (isFull && CanReceiveLastReward ? 1 : 0);
    }

    /// <summary>Gives the player a step's gift and marks it as taken, in one write. Returns null if the player can't take it.</summary>
    public CustomReward? ClaimFree(int step)
    {
        if (!CanClaimFree(step)) return null;
        return Claim(CustomPremiumPass.Instance.CustomSteps[step].freeRewards[0], "free", () =>
        {
            SetCurrentFreeStepReward(step, true);
            ReceivableFree++;
        });
    }

    public CustomReward? ClaimPremium(int step)
    {
        if (step == LastRewardStep) return ClaimLast();
        if (!CanClaimPremium(step)) return null;
        return Claim(CustomPremiumPass.Instance.CustomSteps[step].premiumRewards[0], "premium", () =>
        {
            SetCurrentPremiumStepReward(step, true);
            ReceivablePremium++;
        });
    }

    CustomReward? ClaimLast()
    {
        if (!CanReceiveLastReward) return null;
        return Claim(CustomPremiumPass.Instance.LastReward, "premium", static () => SetCurrentPremiumStepReward(LastRewardStep, true));
    }

    CustomReward Claim(CustomReward reward, string track, Action mark)
    {
        Preferences.Together(() =>
        {
            reward.GiveToWallet("premium_pass_" + track);
            mark();
            CheckEventDone();
            UpdateHasAnyReward();
        });
        return reward;
    }

    // Ends the season's pass once every gift is taken.
    void CheckEventDone()
    {
        if (ReceivableFree >= GetStepCount() && ReceivablePremium >= GetStepCount() && !CanReceivePremiumStepReward(LastRewardStep))
            SetState(PremiumPassState.DONE);
    }

    public static void UpdateHasAnyReward()
    {
        var any = Instance.Waiting > 0;
        config.Set(HasAnyRewardKey, any ? 1 : 0);
        World.Current.Get<Listeners>().Notify?.Invoke(any);
    }

    // ---- Older versions ----

    /// <summary>Corrects marks of older versions. These counted taken gifts, and marked them only later or one step too far.</summary>
    public void Migrate() => Preferences.Together(() =>
    {
        if (Preferences.GetInt("NEW_PREMIUMPASS_ISSUE2") == 0)
        {
            Preferences.SetInt("NEW_PREMIUMPASS_ISSUE2", 1);
            if (!CanReceiveFreeStepReward(CurrentStep + 1))
                for (var step = 0; step <= GetStepCount(); step++) SetCurrentFreeStepReward(step, false);
            if (!CanReceivePremiumStepReward(CurrentStep + 1))
                for (var step = 0; step <= GetStepCount(); step++) SetCurrentPremiumStepReward(step, false);
        }
        if (Preferences.GetInt("NEW_PREMIUMPASS") != 0) return;
        Preferences.SetInt("NEW_PREMIUMPASS", 1);
        for (var step = 0; step < ReceivableFree; step++) SetCurrentFreeStepReward(step, true);
        for (var step = 0; step < ReceivablePremium; step++) SetCurrentPremiumStepReward(step, true);
        if (IsPremium) PiggyBankInfo.SetIsPiggySizeUp(1);
    });

    sealed class Listeners { public Action<bool>? Notify; }
}

/// <summary>Reports the player's progress on the pass to the statistics.</summary>
public static class PremiumPassLogger
{
    public const string StartUserLevel = "PREMIUM_PASS_START_LEVEL", CurrentStepStartUserLevel = "PREMIUM_PASS_CURRENT_STEP_START_LEVEL";

    static int Cleared => Root.Data?.TotalClearedLevelCount ?? 0;

    // Reads a number without creating its key, as `IsFirstUser` depends on whether the key exists.
    static int Read(string key) => DataManager.Config.HasKey(key) ? DataManager.Config.Get(key, 0) : 0;

    public static void StartEvent()
    {
        DataManager.Config.Set(StartUserLevel, Cleared);
        DataManager.Config.Set(CurrentStepStartUserLevel, Cleared);
        SendLog("progress", Cleared, Cleared, 0);
    }

    public static void UnlockStep()
    {
        var old = Read(CurrentStepStartUserLevel);
        DataManager.Config.Set(CurrentStepStartUserLevel, Cleared);
        SendLog("progress", Read(StartUserLevel), Cleared, Cleared - old);
    }

    public static void Purchase() => SendLog("purchase", Read(StartUserLevel), Cleared, Cleared - Read(CurrentStepStartUserLevel));

    static void SendLog(string logName, int startLevel, int currentLevel, int diff) =>
        AnalyticsHelper.LogEvent(
            "magicticketseason",
            PremiumPassManager.CurrentSeason,
            logName,
            PremiumPassManager.Instance.CurrentStep + 1,
            startLevel,
            currentLevel,
            diff);
}
