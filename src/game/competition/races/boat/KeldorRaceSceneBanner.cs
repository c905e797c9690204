using Glintmoor.Engine;
using Glintmoor.Engine.Ui;
using Glintmoor.Game.Competition.Races.Ranking;
using Glintmoor.Game.Competition.Races.Ranking.Keldor;
using Glintmoor.Game.Events;
using Glintmoor.Game.Events.Daily;

namespace Glintmoor.Game.Competition.Races.Boat;

/// <summary>The race's badge at the lobby's edge: the player's place, and the time left.</summary>
public sealed class KeldorRaceSceneBanner() : BadgeHandler("boat-1", "Boat race")
{
    // Seconds that a click waits for the service. After that it uses the data known already.
    const double Patience = 3;

    readonly Label rankText = new("", TextStyle.Number.At(30)) { Position = new(-34, 44) };

    protected override void OnWake() => Object.Add(rankText);
    protected override void OnEnable() => KeldorRaceHelper.OnKeldorRaceDataCalled += SetData;
    protected override void OnDisable() => KeldorRaceHelper.OnKeldorRaceDataCalled -= SetData;

    public override void UpdateActivation()
    {
        IsShown = false;
        if (!Reachability.Current.IsReachable || !KeldorRaceHelper.IsUnlockedLevel()) return;
        World.Get<Keeper>().Begin();
        if (KeldorRaceHelper.KeldorRaceData is { } data && !IsOutdated(data)) SetData(data);
    }

    // Whether the data has to be loaded anew: the season or the time to join is over, or a finished race's result is unknown.
    static bool IsOutdated(KeldorRaceData data)
    {
        if (data.RankingDocument is not { } document) return true;
        if (data.State == LeaderBoardState.Finished) return !data.HasReward && !data.IsWithoutReward;
        return ServerTime.Instance.GetServerTime() >= KeldorRaceDataHelper.CountsDownTo(document, data.State);
    }

    // Keeps the race's data up to date, also while the player stays in the lobby.
    sealed class Keeper
    {
        const double FirstPause = 5, LongestPause = 300, LooksEvery = 60;
        bool isRunning;

        public void Begin()
        {
            if (isRunning) return;
            isRunning = true;
            _ = Flow.Run(Keep);
        }

        static Task ShowLatestEnd() =>
            KeldorRaceHelper.KeldorRaceData is { IsWithoutReward: true } data ? ShowEnd(data) : Task.CompletedTask;

        static async Task Keep()
        {
            var known = await KeldorRaceHelper.GetKeldorRaceDataAsync(false);
            for (var pause = FirstPause; ; pause = Math.Min(pause * 2, LongestPause))
            {
                if (!IsOutdated(known))
                {
                    pause = FirstPause;
                    if (LevelPage.IsCurrent) LevelPage.coreFlowPage?.Refresh();
                    if (known.IsWithoutReward) Endings.Tell(known.Ending, ShowLatestEnd);
                    // The other players go on, so the race is loaded again from time to time.
                    var next = World.Current.Clock.RealTime + LooksEvery;
                    bool IsTimeToLook() =>
                        known.State == LeaderBoardState.Progressing && LevelPage.IsCurrent && World.Current.Clock.RealTime > next;
                    await Wait.Until(() => KeldorRaceHelper.KeldorRaceData != known || IsOutdated(known) || IsTimeToLook());
                }
                // The race was already loaded anew, after a win or by another screen.
                if (KeldorRaceHelper.KeldorRaceData is { } latest && latest != known)
                {
                    known = latest;
                    continue;
                }
                await Wait.RealSeconds(pause);
                known = await KeldorRaceHelper.GetKeldorRaceDataAsync(false);
            }
        }
    }

    void SetData(KeldorRaceData data) => SetBannerUI(data.RankingDocument, data.LeaderboardData, data.HasReward);

    void SetBannerUI(RankingDocument? document, LeaderboardData? board, bool hasReward)
    {
        var state = KeldorRaceDataHelper.GetLeaderBoardState(board);
        IsShown = document != null && (state != LeaderBoardState.NotJoined || document.isJoinable);
        if (document == null || !Object.Active) return;
        rankText.Text = state != LeaderBoardState.NotJoined && KeldorRaceDataHelper.GetMyItemData(board) is { } mine ? $"#{mine.Rank}" : "";
        var end = KeldorRaceDataHelper.CountsDownTo(document, state);
        if (state == LeaderBoardState.Finished) Info = "Finished";
        else CountDown(() => end - ClientTime.GetClientTime(false));
        Notice = hasReward ? "" : null;
    }

    protected override void OnClickBadge() => Flow.Run(ClickBannerAsync);

    public static async Task ClickBannerAsync()
    {
        if (!Reachability.Current.IsReachable || await LoadDataAsync() is not { RankingDocument: not null } data)
        {
            KeldorRaceToastMessageAnimPopup.Show("You need an Internet\n connection to join the race");
            return;
        }
        if (data.State == LeaderBoardState.NotJoined) await KeldorRaceEnterPopup.Ask(data);
        else await ShowEnd(data);
    }

    // Opens the lake. If the player has seen there that they won nothing, they are invited to the next race.
    static async Task ShowEnd(KeldorRaceData data)
    {
        await KeldorRaceProgressPopup.Ask(data);
        if (!data.IsWithoutReward)
        {
            if (KeldorRaceHelper.KeldorRaceData is not { IsWithoutReward: true } latest || !Endings.IsSeen(latest.Ending)) return;
            data = latest;
        }
        await KeldorRaceHelper.ConfirmAsync();
        // A player who has gone on before the answer came isn't interrupted.
        if (PageManager.IsInFront && LevelPage.IsCurrent) await KeldorRaceEnterPopup.Ask(data);
    }

    /// <summary>Loads the race's data. Returns what's known if the service takes longer than `Patience`.</summary>
    public static async Task<KeldorRaceData?> LoadDataAsync()
    {
        var loading = KeldorRaceHelper.GetKeldorRaceDataAsync(true);
        if (!loading.IsCompleted) ScreenLock.Lock(true, "Loading...");
        try { await Task.WhenAny(loading, Wait.RealSeconds(Patience)); }
        finally { ScreenLock.Unlock(); }
        return loading.IsCompletedSuccessfully ? loading.Result : KeldorRaceHelper.KeldorRaceData;
    }
}

/// <summary>The boat race in the events tab.</summary>
public sealed class DedizErurBanner() : EventBanner(
    new("Boat Race", "Sail past four others to a chest", "img_contents", KeldorRaceHelper.unlockLevel) { Card = "bg_banner_blue" })
{
    public override bool CheckActivation() =>
        KeldorRaceHelper.IsUnlockedLevel() && KeldorRaceHelper.KeldorRaceData is { RankingDocument: not null };
    protected override bool UpdateNotify => KeldorRaceHelper.HasReward();
    protected override Func<TimeSpan>? Left =>
        KeldorRaceHelper.KeldorRaceData is { State: LeaderBoardState.Finished } ? null : TimeLeft;
    protected override string AdditionalInfo => "Finished";
    protected override void OnTap() => Flow.Run(KeldorRaceSceneBanner.ClickBannerAsync);

    // Reads the data each time: the player may join, or another season begin, while the tab is open.
    static TimeSpan TimeLeft() => KeldorRaceHelper.KeldorRaceData is { RankingDocument: { } document } data
        ? KeldorRaceDataHelper.CountsDownTo(document, data.State) - ServerTime.Instance.GetServerTime()
        : default;
}
