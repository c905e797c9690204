using Glintmoor.Engine;
using Glintmoor.Game.Account.Realtime.Drumond;
using Glintmoor.Game.Analytics;
using Glintmoor.Game.Data;
using Glintmoor.Game.Events.Daily.Gifts;
using Glintmoor.Game.Session.Play;

namespace Glintmoor.Game.Competition.Leagues.Master;

/// <summary>
/// The league's popups only come in the lobby, which doesn't wait for the service:
/// if the league is ready too late for the greetings, its popups come after them.
/// </summary>
public static partial class MasterLeague
{
    // Shows the popup for a waiting prize or, without one, for a new season.
    static void Speak()
    {
        // Players who know the league join a new season without a popup.
        if (NeedJoin && !HasRewardForClaim && HasVisitedTutorial)
            Flow.Run(MasterLeagueNotiPopup.ProcessMasterLeagueJoinFlowAsync);
        else if (!state.IsSpeaking && (HasRewardForClaim || NeedJoin)) Flow.Run(SpeakAtRest);
    }

    static async Task SpeakAtRest()
    {
        var own = state;
        own.IsSpeaking = true;
        try
        {
            await LobbyRest.Come();
            if (HasRank && HasRewardForClaim) await MasterLeagueBoardPopup.ShowAsync();
            else if (NeedJoin) await MasterLeagueNotiPopup.ProcessMasterLeagueJoinFlowAsync();
        }
        finally { own.IsSpeaking = false; }
        // The next season may have come while the player was still looking at the last one.
        if (NeedJoin && !HasRewardForClaim) await MasterLeagueNotiPopup.ProcessMasterLeagueJoinFlowAsync();
    }

    // ---- Prizes ----

    /// <summary>
    /// Gives the player the prizes that services have set aside, the league's among them, each once.
    /// Returns false while some may still be waiting.
    /// </summary>
    public static async Task<bool> CheckAndConsumeReward()
    {
        if (await ExchangeRewardExtension.CheckRewards() is not { } waiting) return false;
        await ExchangeRewardExtension.CheckAndConsumeRewardWithPopup("Master League Reward!", "GoldChest", Where);
        // `waiting` has lost the prizes that were given.
        return waiting.Count == 0;
    }

    // Gives out all waiting prizes once the lobby is idle. Tries again until none is left.
    static Task Collect() => Flow.Until(static async () =>
    {
        var waiting = await ExchangeRewardExtension.CheckRewards();
        if (waiting is not { Count: > 0 }) return waiting != null;
        await LobbyRest.Come();
        return await CheckAndConsumeReward();
    });

    /// <summary>Asks the service to set the prize for the player's place aside, for `CheckAndConsumeReward`. Returns false if that failed.</summary>
    public static async Task<bool> Claim() => await Manager.RequestGetChampionsLeagueReward(MyUserId);

    /// <summary>Leaves the season that's settled, and loads the next one.</summary>
    public static async Task ResetAsync()
    {
        if (Wins is { } wins && wins.season == Manager.TableInfo?.SeasonId) Wins = wins with { trophies = 0 };
        Manager.ResetTableInfo();
        await Manager.RequestGetChampionsLeague();
        await CheckTableInfo();
    }

    public static async Task RestartMasterLeagueFlowAsync()
    {
        // Gives out a prize that the board couldn't give, or that the player didn't wait for.
        _ = Collect();
        await ResetAsync();
        Speak();
    }

    // ---- Reports ----

    public static void CheckLeagueInfo() => AnalyticsHelper.LogEvent(
        "LeagueInfo",
        LeagueInfo == null ? 0 : 1,
        LeagueInfo?.StartTimestamp ?? 0,
        LeagueInfo?.EndTimestamp ?? 0,
        Now);

    public static void SendLog(Level level)
    {
        if (PlayPage.Mode != GameMode.Master || !HasRank) return;
        if (LeagueInfo is not { } info) CheckLeagueInfo();
        else
            AnalyticsHelper.LogEvent(
                MASTER_LEAGUE_EVENT_KEY,
                info.SeasonId,
                $"{GetMyRankIndex() + 1}",
                TeamDBController.Instance.MyData.Name,
                $"{level.GlobalIndex}",
                $"{MasterData.LevelIndex}",
                GetSeasonNumber());
    }
}
