/*
 * Decides whether a lost level may continue for a video, and handles videos that fail to show.
 * ContinueVideoGuide is fed by the course of play: a fresh start, then each continue popup, then
 * OnShowVideo before OnContinueWithVideo, or OnContinueWithCoin. CanShowVideo judges by what these
 * calls left behind. Counts for the current play live in the World's State, while the level, its
 * tries and the last continues are saved in Preferences. VideoShowFailHandleGuide keeps its
 * failures in State and saves only the day of the consolation.
 */
using System.Globalization;
using Glintmoor.Engine;
using Glintmoor.Game.Analytics;
using Glintmoor.Game.Data;

namespace Glintmoor.Game.Monetization.Ads;

/// <summary>
/// Each value but CanShow names the rule that refused the offer; NotInitialized means that no video
/// could be shown.
/// </summary>
public enum ContinueVideoStatus
{
    CanShow,
    NotInitialized, BeforeUnlockLevel, IsPurchasedUser, ContinuedWithCoin, ContinuedWithVideo,
    PassThisTry, LastContinuedIn5Minute, BlockVideo,
}

/// <summary>Whether a lost level may go on for a video.</summary>
public static class ContinueVideoGuide
{
    const string Prefix = "PromotionGuidelines_ContinueVideoGuide_";
    const string LevelKey = Prefix + "CurrentLevel";
    const string TryKey = Prefix + "CurrentLevelContinueTryCount";
    const string CoinLevelKey = Prefix + "LastLevelContinueWithCoin";
    const string VideoLevelKey = Prefix + "LastLevelShownVideo";
    const string VideoTimeKey = Prefix + "LastTimeShownVideo";
    /// <summary>
    /// Compared with the stored index as it is: 18 is refused, 19 passes.
    /// </summary>
    const int FirstLevel = 19;

    static State state => World.Current.Get<State>();
    /// <summary>
    /// Reads -1 until a level has started. CanShowVideo then stops at the FirstLevel rule, before
    /// its later comparisons could match their own default of -1.
    /// </summary>
    static int level => Preferences.GetInt(LevelKey, -1);
    // A hidden item that overrides the rules of `CanShowVideo`, depending on its count.
    static int RewardVideoItemCount => Wallet.GetItemCount("reward_video");

    public static int ContinuePopupEnterCountOnThisPlay => state.Entered;
    public static int ContinueCountWithVideoOnThisPlay => state.Watched;

    /// <summary>The zone of the current offer.</summary>
    public static string ChanceInfoZone => $"continue_{state.Entered}_{state.Watched + 1}";

    public static void OnLevelStartWithoutContinue(int levelIndex)
    {
        (state.Entered, state.Watched, state.Continued) = (0, 0, false);
        // Starting the same level again keeps its tries, so they add up until another level
        // starts.
        if (levelIndex == level) return;
        Preferences.SetInt(LevelKey, levelIndex);
        Preferences.SetInt(TryKey, 0);
    }

    public static void OnEnterContinuePopup()
    {
        // Only the first popup of a play counts as a try: three popups in one play add 1, and a
        // play without a popup adds none.
        if (++state.Entered == 1) Preferences.SetInt(TryKey, Preferences.GetInt(TryKey) + 1);
    }

    public static void OnShowVideo() => state.Watched++;
    /// <summary>
    /// Bars video offers on this level in later plays too, until a coin continue on another level
    /// overwrites the number.
    /// </summary>
    public static void OnContinueWithCoin() => Preferences.SetInt(CoinLevelKey, level);

    public static void OnContinueWithVideo()
    {
        // Needs an OnShowVideo earlier in the same play; otherwise nothing is recorded.
        if (state.Watched < 1) return;
        state.Continued = true;
        VideoDates.Set(VideoTimeKey);
        Preferences.SetInt(VideoLevelKey, level);
    }

    /// <summary>Whether a player's attempt at a level with this number, counted from 1, comes without an offer of a video.</summary>
    public static bool IsPassTryCount(int tryCount) => tryCount is 5 or 9 or 13 or 17;

    /// <summary>
    /// With no saved time, Get returns the earliest date, the difference is huge and the answer is
    /// false.
    /// </summary>
    static bool HasJustContinued =>
        level == Preferences.GetInt(VideoLevelKey, -1)
            && VideoDates.Now - VideoDates.Get(VideoTimeKey) < TimeSpan.FromMinutes(5);

    /// <summary>The first rule that applies decides.</summary>
    public static ContinueVideoStatus CanShowVideo()
    {
        var tries = Preferences.GetInt(TryKey);
        // The item count works by its remainder: 4 leaves 1 and forces the offer, even for buyers
        // and low levels, 5 leaves 2 and blocks it, and 3 leaves 0 and lets the normal rules
        // decide. Not even the item helps without a loaded video. The five-minute rule is waived
        // on a level's first try.
        return !AdManager.Instance.IsPossibleToShowVideo() ? ContinueVideoStatus.NotInitialized
            : RewardVideoItemCount % 3 == 1 ? ContinueVideoStatus.CanShow
            : RewardVideoItemCount % 3 == 2 ? ContinueVideoStatus.BlockVideo
            : DataManager.IsRich ? ContinueVideoStatus.IsPurchasedUser
            : level < FirstLevel ? ContinueVideoStatus.BeforeUnlockLevel
            : state.Continued ? ContinueVideoStatus.ContinuedWithVideo
            : level == Preferences.GetInt(CoinLevelKey, -1) ? ContinueVideoStatus.ContinuedWithCoin
            : IsPassTryCount(tries) ? ContinueVideoStatus.PassThisTry
            : tries != 1 && HasJustContinued ? ContinueVideoStatus.LastContinuedIn5Minute
            : ContinueVideoStatus.CanShow;
    }

    sealed class State
    {
        public int Entered, Watched;
        public bool Continued;
    }
}

/// <summary>Counts videos that don't show. After two in a row the button turns grey, and once a day the player gets a consolation.</summary>
public static class VideoShowFailHandleGuide
{
    const int MaxFailCountOnThisTry = 2;
    const string GrantedKey = "PromotionGuidelines_VideoShowFailHandleGuide_LastTimeRewardGranted";

    static State state => World.Current.Get<State>();

    public static void RecordVideoShowResult(Video.Result result, string zone)
    {
        // One complete video clears the failures of all zones. A cancelled one neither adds nor
        // clears, since the video did show.
        if (result == Video.Result.COMPLETE_SHOW) ResetFailCount();
        else if (result != Video.Result.USER_CANCELED)
        {
            AddFailCount(zone);
            AnalyticsHelper.LogEvent("VideoShowFail", zone, GetFailCount(zone));
        }
    }

    /// <summary>
    /// Latest follows the zone that failed last. Two failures in one zone make it 2, and a first
    /// failure in another sets it back to 1, though the first zone's button stays disabled.
    /// </summary>
    public static void AddFailCount(string zone) => state.Latest = state.FailCountWithZone[zone] = GetFailCount(zone) + 1;

    public static void ResetFailCount()
    {
        state.FailCountWithZone.Clear();
        state.Latest = 0;
    }

    public static int GetFailCount(string zone) => state.FailCountWithZone.GetValueOrDefault(zone);
    public static bool IsVideoButtonEnabled(string zone) => GetFailCount(zone) < MaxFailCountOnThisTry;
    /// <summary>
    /// Compares calendar days, so a consolation late in the evening doesn't block one after
    /// midnight. Call RecordAfterFailRewardGranted once it is given, or this stays true.
    /// </summary>
    public static bool IsRewardNeed() => state.Latest >= MaxFailCountOnThisTry && VideoDates.Get(GrantedKey).Date != VideoDates.Now.Date;
    public static void RecordAfterFailRewardGranted() => VideoDates.Set(GrantedKey);

    sealed class State
    {
        public readonly Dictionary<string, int> FailCountWithZone = [];
        public int Latest;
    }
}

/// <summary>Local dates by a clock that the player can't turn back.</summary>
static class VideoDates
{
    const string Form = "yyyy-MM-dd HH:mm:ss";

    public static DateTime Now => DatePrefsUtils.GetStandardTime();
    public static void Set(string key) => Preferences.SetString(key, Now.ToString(Form, CultureInfo.InvariantCulture));
    /// <summary>
    /// A missing or unreadable date becomes the earliest one, which callers take as long ago.
    /// </summary>
    public static DateTime Get(string key) =>
        DateTime.TryParseExact(Preferences.GetString(key), Form, CultureInfo.InvariantCulture, DateTimeStyles.None, out var time)
            ? time
            : DateTime.MinValue;
}
