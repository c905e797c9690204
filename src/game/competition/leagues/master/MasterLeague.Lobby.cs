using Glintmoor.Engine;
using Glintmoor.Game.Account.Realtime.Drumond;
using Glintmoor.Game.Analytics;
using Glintmoor.Game.Data;
using Glintmoor.Game.Events.Daily;
using Glintmoor.Game.Events.Daily.Gifts;
using Glintmoor.Game.Session.Play;

namespace Glintmoor.Game.Competition.Leagues.Master;

/// The league speaks to the player only in the lobby, and nobody there waits
/// for it: what is ready too late for the greetings comes once they are over.
public static partial class MasterLeague
{
    /// A prize that waits comes first, then the new season.
    static void Speak()
    {
        // There's nothing to say: he just takes part.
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

    /// What other services have set aside, a place in the league among it. Each is given once. False while some of it may still wait.
    public static async Task<bool> CheckAndConsumeReward()
    {
        if (await ExchangeRewardExtension.CheckRewards() is not { } waiting) return false;
        await ExchangeRewardExtension.CheckAndConsumeRewardWithPopup("Master League Reward!", "GoldChest", Where);
        // What was given has gone from the list.
        return waiting.Count == 0;
    }

    /// Never over a level, and until it's all there.
    static Task Collect() => Flow.Until(static async () =>
    {
        var waiting = await ExchangeRewardExtension.CheckRewards();
        if (waiting is not { Count: > 0 }) return waiting != null;
        await LobbyRest.Come();
        return await CheckAndConsumeReward();
    });

    /// What the player's place brings is set aside for him; false while nobody answers.
    public static async Task<bool> Claim() => await Manager.RequestGetChampionsLeagueReward(MyUserId);

    /// The season is settled: on to the next one.
    public static async Task ResetAsync()
    {
        if (Wins is { } wins && wins.season == Manager.TableInfo?.SeasonId) Wins = wins with { trophies = 0 };
        Manager.ResetTableInfo();
        await Manager.RequestGetChampionsLeague();
        await CheckTableInfo();
    }

    public static async Task RestartMasterLeagueFlowAsync()
    {
        // What the board couldn't give, or the player didn't wait for.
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
