using Glintmoor.Engine;
using Glintmoor.Game.Data;
using Glintmoor.Game.Session.Play;
using Glintmoor.Game.Session.Popups;

namespace Glintmoor.Game.Events.Daily.Challenge;

/// <summary>The reward of a completed phase.</summary>
public sealed record Treasure(int Phase, ChallengeManager.Reward Reward)
{
    public (string Id, int Count)[] Items =>
    [
        (Goods.Coin, Reward.coin),
        ("hammer", Reward.hammer),
        ("cross_hammer", Reward.crossHammer),
        ("rainbow", Reward.rainbow),
        ("ready_linebreaker", Reward.ready_line),
        ("ready_bombbreaker", Reward.ready_crosshammer),
        ("ready_rainbow", Reward.ready_rainbow),
    ];

    public RewardData.Item[] ToRewards() => [.. Items.Where(static i => i.Count > 0).Select(static i => i.Id == Goods.Coin
        ? new RewardData.Item(i.Count)
        : new RewardData.Item(0, i.Id) { itemCount = i.Count })];
}

/// <summary>
/// The player's run through the weekend's levels. It starts anew each weekend and belongs to the account.
/// A phase's reward is saved in the same write as the win that completes it; the page only shows it.
/// </summary>
public sealed class WeekendRun : Singleton<WeekendRun>, IPhasedRun
{
    const string EndKey = "CHALLENGE_ENDTIME", TreasureKey = "CHALLENGE_TREASURE", BundleKey = "CHALLENGE_WEEKENDBUNDLE_LASTDATE";
    const int DaysOfWeekend = 2, WeeksOfYear = 52;

    static ChallengeManager manager => ChallengeManager.Instance;
    static PlayerConfig config => DataManager.Config;
    static string levelKey => ChallengeManager.EventName + "_CHALLENGE_CURRENTLEVEL";
    static string totalKey => "TOTAL_CLEARED_LEVEL_" + ChallengeManager.EventName;
    internal static string NoticeKey => "ONCE_NOTICE_" + ChallengeManager.EventName;

    // Keys whose values are also stored in `config`, which is saved with the account.
    static string[] kept =>
    [
        levelKey,
        ChallengeManager.UserChallengeRewardGetKey,
        totalKey,
        "IS_CHALLENGE_OVER",
        "MAX_LEVEL_" + ChallengeManager.EventName,
    ];

    public static void Init()
    {
        manager.Init(new SummerChallegenDataSource());
        PhasedRun.Current = Instance;
        Renew();
    }

    // ---- From weekend to weekend ----

    static DateTime? End => ChallengeManager.Time(config.Get(EndKey, ""));

    /// <summary>
    /// Starts a new run if a new weekend has begun. Must be called before the run is shown.
    /// Between two weekends the old one stays, so that the player can still see what they won on Sunday.
    /// </summary>
    public static void Renew()
    {
        if (PackSaleHelper.IsWeekendDay && End != PackSaleHelper.WeekendBundleSaleEndTime) Reset();
    }

    /// <summary>Starts a new run. A treasure that the player hasn't seen yet stays in `Unseen`.</summary>
    public static void Reset() => Preferences.Together(static () =>
    {
        var end = ChallengeManager.Text(PackSaleHelper.WeekendBundleSaleEndTime);
        config.Set(EndKey, end);
        Preferences.SetString(EndKey, end);
        foreach (var key in kept.Append(NoticeKey).Where(static k => !k.StartsWith("MAX"))) Preferences.SetInt(key, 0);
        manager.UpdateFromPrefs();
        Keep();
    });

    static void Keep()
    {
        foreach (var key in kept) config.Set(key, Preferences.GetInt(key));
    }

    /// <summary>Called when another save has replaced this one: reads the run from the new one.</summary>
    public static void TakeOver()
    {
        Preferences.Together(static () =>
        {
            foreach (var key in kept) Preferences.SetInt(key, config.HasKey(key) ? config.Get(key, 0) : 0);
            manager.UpdateFromPrefs();
        });
        Renew();
        manager.RefreshUI(false);
    }

    /// <summary>A week of the year, from 0 on. The whole weekend plays the levels of its Saturday.</summary>
    public static int WeekOf(DateTime date) => Math.Min((date.DayOfYear - 1) / 7, WeeksOfYear - 1);
    internal static DateTime FirstDay => End?.AddDays(-DaysOfWeekend) ?? ChallengeManager.Now;

    // ---- Levels ----

    public PhasePlace Place => new(manager.CurrentLevel / PhaseLength + 1, manager.CurrentLevel % PhaseLength + 1);
    public int PhaseLength => manager.DS.PhaseLength;
    public static bool IsComplete => manager.CurrentLevel >= manager.DS.MaxLevel;

    /// <summary>Called within the write that saves a win.</summary>
    public static void OnWon(ClearInfo win)
    {
        if (PlayPage.Mode != GameMode.Challenge || IsComplete) return;
        ChallengeManager.PlusLevel();
        if (manager.IsRewardable) Pay(manager.CurrentLevel / manager.DS.PhaseLength);
        Keep();
    }

    static void Pay(int phase)
    {
        Treasure treasure = new(phase, manager.GetRewardsByOwnedCoin(phase - 1, Wallet.GetItemCount(Goods.Coin)));
        var place = $"weekend_{WeekOf(FirstDay)}Wphase{phase}_rewardpopup";
        foreach (var (id, count) in treasure.Items)
            if (count > 0) Trade.Make(id == Goods.Coin ? "weekend_lantern_reward" : "", get: (id, count), place: place);
        ChallengeManager.SetReceiveRewards();
        Unseen = treasure;
    }

    /// <summary>The treasure that waits to be looked at. The player owns it already.</summary>
    public static Treasure? Unseen
    {
        get => config.Get(TreasureKey, "") is { Length: > 0 } text ? Json.Read<Treasure>(text) : null;
        set => config.Set(TreasureKey, value == null ? "" : Json.Write(value));
    }

    public void GiveUp(bool isLost) => Preferences.Together(() =>
    {
        ChallengeManager.ResetLevel();
        Keep();
        var today = ChallengeManager.Text(ChallengeManager.Now.Date);
        if (!isLost || !PackSaleHelper.IsWeekendDay || Preferences.GetString(BundleKey) == today) return;
        Preferences.SetString(BundleKey, today);
        needWeekendPopup = true;
    });

    /// <summary>Set after the first lost level of a weekend day. The challenge's page then offers the weekend's bundle.</summary>
    public bool needWeekendPopup { get; set; }

    public void CountCoins(int coins)
    {
        var key = "USED_COIN_COUNT_" + ChallengeManager.EventName;
        Preferences.SetInt(key, Preferences.GetInt(key) + coins);
    }
}
