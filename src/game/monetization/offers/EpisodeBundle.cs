/*
 * Runs a timed bundle sale that opens when a player wins the last level of an episode. Step
 * recognises that level, has EpisodeBundleSystem note the episode and store the end of the sale,
 * and then opens the popup. Popup and badge both count down from that stored end, so moving it is
 * enough to start, restart or finish a sale. A purchase ends the sale by setting the end to the
 * present.
 */
using System.Globalization;
using System.Text.Json;
using Glintmoor.Engine;
using Glintmoor.Game.Data;

namespace Glintmoor.Game.Monetization.Offers;

/// <summary>Offers a bundle for three hours when the player has finished an episode, once for each episode.</summary>
public static class EpisodeBundleSystem
{
    /// <summary>
    /// Despite its name, LastShowTimeKey holds the time at which the sale ends.
    /// </summary>
    public const string BundleID = "episodemasterbundle", EpisodesKey = "EpisodesThatShowedBundle", LastShowTimeKey = "LastShowTime";
    public static readonly TimeSpan SaleTime = TimeSpan.FromHours(3);

    // The server's time, so that nobody can prolong the sale by changing the clock.
    static DateTime Now => ServerTime.Instance.GetServerTime();

    static List<int> episodesThatShowedBundle
    {
        get
        {
            // Read and parsed at each access. Unreadable text gives an empty list, after which
            // every episode counts as not yet offered.
            try { return Json.Read<List<int>>(DataManager.Config.Get(EpisodesKey, "[]")) ?? []; }
            catch (JsonException) { return []; }
        }
    }

    /// <summary>
    /// The one added last, not the highest: after 3, 5 and 4 it is 4. It is 0 if there are none.
    /// </summary>
    public static int LastEpisodeThatShowedBundle => episodesThatShowedBundle.LastOrDefault();
    public static bool IsEpisodeThatShowedBundle(int episode) => episodesThatShowedBundle.Contains(episode);

    /// <summary>
    /// Without a readable end this is the earliest date, so Left is far below zero and no sale
    /// runs.
    /// </summary>
    public static DateTime GetFinishTime() =>
        DateTime.TryParse(
            DataManager.Config.Get(LastShowTimeKey, ""), CultureInfo.InvariantCulture, DateTimeStyles.RoundtripKind, out var end)
            ? end.ToUniversalTime()
            : DateTime.MinValue;

    public static TimeSpan Left => GetFinishTime() - Now;
    public static bool CanShowBundle => Left > TimeSpan.Zero;

    /// <summary>Starts the sale for an episode. It replaces one that still runs.</summary>
    public static void StartToShowBundle(int episode)
    {
        // Adds without looking for duplicates; ComesBeforeNext has already ruled out noted
        // episodes.
        DataManager.Config.Set(EpisodesKey, Json.Write(episodesThatShowedBundle.Append(episode)));
        EndAt(Now + SaleTime);
    }

    internal static void OnBought(string where) => EndAt(Now);
    static void EndAt(DateTime time) => DataManager.Config.Set(LastShowTimeKey, time.ToString("o", CultureInfo.InvariantCulture));
}

public sealed class EpisodeBundlePopup : OfferPopup<EpisodeBundlePopup>
{
    /// <summary>
    /// The title takes the episode noted last, so StartToShowBundle must run before this.
    /// </summary>
    public static Task<bool> Ask() => Ask(new(
        EpisodeBundleSystem.BundleID,
        "IAP_EPISODEMASTER",
        $"Master of Episode {EpisodeBundleSystem.LastEpisodeThatShowedBundle}",
        "img_reward_01",
        "bg_defaultbundle")
    {
        // Adds the words "Special offer!": with its title alone the bundle could be taken for a prize.
        SpecialLeft = static () => EpisodeBundleSystem.Left,
    });

    /// <summary>
    /// Exact only for the last level of an episode. With 20 levels each, index 39 gives 40 / 20 =
    /// 2, but index 40 also gives 2 by whole division.
    /// </summary>
    static int EpisodeOf(Level level) => (level.Index + 1) / DataManager.LevelCountPerEpisode;

    public sealed class Step : IPopupFlow
    {
        public Task<FlowResult> OnLevelPageEnter() => Task.FromResult(FlowResult.WorkNothing);

        public async Task<FlowResult> OnLevelPageContinue(LevelPage.Parameter parameter)
        {
            // The answer of Ask isn't used below: bought or not, the player goes on to the next
            // level.
            if (!ComesBeforeNext(parameter)) return FlowResult.WorkNothing;
            EpisodeBundleSystem.StartToShowBundle(EpisodeOf(parameter.currentLevel));
            await Ask();
            return FlowResult.GoToNext;
        }

        /// <summary>
        /// Changes nothing, so it can be asked ahead of time. With 20 levels per episode, index 39
        /// passes and 38 doesn't.
        /// </summary>
        public bool ComesBeforeNext(LevelPage.Parameter won) =>
            won.mode == GameMode.Default
                && (won.currentLevel.Index + 1) % DataManager.LevelCountPerEpisode == 0
                && !EpisodeBundleSystem.IsEpisodeThatShowedBundle(EpisodeOf(won.currentLevel));
    }
}

public sealed class EpisodeBundleBadge() : BadgeHandler("img_reward_01", "Episode")
{
    public override void UpdateActivation()
    {
        IsShown = EpisodeBundleSystem.CanShowBundle;
        CountDown(static () => EpisodeBundleSystem.Left);
    }

    /// <summary>
    /// Opens the popup without StartToShowBundle, so a click doesn't prolong the sale.
    /// </summary>
    protected override void OnClickBadge() => Flow.Run(static () => EpisodeBundlePopup.Ask());
}
