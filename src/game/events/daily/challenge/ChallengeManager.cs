using System.Globalization;
using Glintmoor.Engine;

namespace Glintmoor.Game.Events.Daily.Challenge;

/// <summary>The rules of a challenge: when it's open, its levels, tries and rewards.</summary>
public interface IChallengeDataSource
{
    /// <summary>Part of most keys under which the challenge is stored.</summary>
    string EventName { get; }
    bool IsInEvent { get; }

    /// <summary>Levels in a run, and in each of its phases.</summary>
    int MaxLevel { get; }
    int PhaseLength { get; }
    int MaxTryCount { get; }
    int LevelVariantCount { get; }
    int TryRecoverHour { get; }

    /// <summary>A player with at most `CoinAmountLv1` coins has few, with at most `CoinAmountLv2` some, and else many. Decides on rewards.</summary>
    int CoinAmountLv1 { get; }
    int CoinAmountLv2 { get; }

    /// <summary>Fills <see cref="ChallengeManager.Rewards"/>.</summary>
    void ReadyRewards();
}

/// <summary>
/// A run of levels in phases. A loss leads back to the start of the phase,
/// and each phase ends with a reward. All times are those of the device's clock.
/// </summary>
public sealed partial class ChallengeManager : Singleton<ChallengeManager>
{
    /// <summary>One thing that a phase may give, and how likely it is for players with few, some and many coins.</summary>
    public sealed record Reward(
        int coin, int hammer, int crossHammer, int rainbow, int ready_line, int ready_crosshammer, int ready_rainbow,
        params float[] value)
    {
        public static readonly Reward None = new(0, 0, 0, 0, 0, 0, 0);
    }

    const string OverKey = "IS_CHALLENGE_OVER";
    readonly List<Reward[]> rewards = [];

    static ChallengeManager own => Instance;

    /// <summary>The possible rewards of each phase.</summary>
    public static List<Reward[]> Rewards => own.rewards;

    /// <summary>Set by <see cref="Init"/>, which comes before the first page.</summary>
    public IChallengeDataSource DS { get; set; } = null!;

    public static string EventName => own.DS.EventName;
    string levelPrefsKey => EventName + "_CHALLENGE_CURRENTLEVEL";
    public static string UserChallengeRewardGetKey => "USER_GET_CHALLENGE_REWARD_" + EventName;

    /// <summary>Levels won in this run.</summary>
    public int CurrentLevel { get; set; }

    /// <summary>Raised when the run has changed and screens must show it anew.</summary>
    public event Action? OnUpdateUI;

    public bool Init(IChallengeDataSource challengeDataSource, CustomDDayViewerUi? timer = null)
    {
        (DS, TryTimer) = (challengeDataSource, timer);
        UpdateFromPrefs();
        DS.ReadyRewards();
        RecoverTries();
        return true;
    }

    public void UpdateFromPrefs()
    {
        CurrentLevel = Preferences.GetInt(levelPrefsKey);
        LeftTryCount = Preferences.GetInt(tryPrefsKey, DS.MaxTryCount);
        dailyAdCount = Preferences.GetInt(AdCountKey);
    }

    public static void UpdatePrefs()
    {
        Preferences.SetInt(own.levelPrefsKey, own.CurrentLevel);
        Preferences.SetInt(own.tryPrefsKey, own.LeftTryCount);
    }

    // ---- The run ----

    /// <summary>The index of the current level in the theme, where each week of the year has levels of its own. -1 if the theme has none.</summary>
    public int ChangeLevelWithInt(int challengeLevelLength, int weekNum) =>
        weekNum * DS.MaxLevel + CurrentLevel is var n && n < 0 ? 0 : Math.Min(n + 1, challengeLevelLength) - 1;

    public static void PlusLevel()
    {
        string wonKey = "TOTAL_CLEARED_LEVEL_" + EventName, highestKey = "MAX_LEVEL_" + EventName;
        own.CurrentLevel++;
        Preferences.SetInt(wonKey, Preferences.GetInt(wonKey) + 1);
        Preferences.SetInt(highestKey, Math.Max(Preferences.GetInt(highestKey), own.CurrentLevel));
        if (own.CurrentLevel == own.DS.MaxLevel) Preferences.SetInt(OverKey, 1);
        UpdatePrefs();
    }

    /// <summary>Called after a loss: goes back to the start of the phase.</summary>
    public static void ResetLevel()
    {
        var lostKey = "USED_TRY_COUNT_" + EventName;
        own.CurrentLevel -= own.CurrentLevel % own.DS.PhaseLength;
        Preferences.SetInt(lostKey, Preferences.GetInt(lostKey) + 1);
        UpdatePrefs();
    }

    // ---- Rewards ----

    /// <summary>The last phase whose reward was taken, from 0 on; also 0 when there was none yet.</summary>
    public static int RewardProgressIndex => Preferences.GetInt(UserChallengeRewardGetKey);
    public static bool IsCleared => RewardProgressIndex >= own.DS.MaxLevel / own.DS.PhaseLength - 1;
    public static bool IsEventPlayable => own.DS.IsInEvent && !IsCleared;

    /// <summary>A phase has just been completed.</summary>
    public bool IsRewardable => CurrentLevel != 0 && CurrentLevel % DS.PhaseLength == 0;

    public static void SetReceiveRewards() => Preferences.SetInt(UserChallengeRewardGetKey, own.CurrentLevel / own.DS.PhaseLength - 1);

    public Reward GetRewardsByOwnedCoin(int rewardIndex, int ownedCoinCount)
    {
        var tier = ownedCoinCount <= DS.CoinAmountLv1 ? 0 : ownedCoinCount <= DS.CoinAmountLv2 ? 1 : 2;
        var left = World.Current.Effects.Range(0f, 1f);
        var candidates = rewards[rewardIndex];
        return Array.Find(candidates, c => (left -= c.value[tier]) <= 0) ?? candidates.LastOrDefault() ?? Reward.None;
    }

    // ---- Stored times ----

    internal static DateTime Now => World.Current.Clock.Now.DateTime;

    /// <summary>Local time without an offset, so that a journey to another time zone changes nothing. The same in every language.</summary>
    internal static string Text(DateTime time) => time.ToString("yyyy-MM-dd HH:mm:ss", CultureInfo.InvariantCulture);
    internal static DateTime? Time(string text) => DateTime.TryParse(text, CultureInfo.InvariantCulture, out var time) ? time : null;
}
