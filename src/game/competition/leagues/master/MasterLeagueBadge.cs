using Glintmoor.Engine;
using Glintmoor.Engine.Ui;
using Glintmoor.Game.Events;

namespace Glintmoor.Game.Competition.Leagues.Master;

/// The league at the lobby's edge, for those who have a place in it.
public sealed class MasterLeagueBadge() : BadgeHandler("icon-league", "League")
{
    readonly Label rankText = new("", TextStyle.Number.At(28)) { Position = new(0, 34) };

    protected override void OnWake() => Object.Add(rankText);

    /// It also hears of the first trophy, while it isn't seen yet.
    public static void Listen()
    {
        MasterLeague.OnUpdateMasterLeague += RefreshLobby;
        MasterLeague.OnLoadLeagueInfo += static _ => RefreshLobby();
        MasterLeague.OnJoinStateChanged += static _ => RefreshLobby();
    }

    static void RefreshLobby()
    {
        if (LevelPage.IsCurrent && !PageManager.IsChanging) LevelPage.coreFlowPage?.Refresh();
    }

    public override void UpdateActivation()
    {
        IsShown = MasterLeague.IsAvailable && MasterLeague.HasRank;
        if (!Object.Active) return;
        rankText.Text = LeaderBoardRewardDisplay.Ordinal(MasterLeague.GetMyRankIndex() + 1);
        Notice = MasterLeague.HasRewardForClaim ? "" : null;
        if (MasterLeague.Left > TimeSpan.Zero) CountDown(static () => MasterLeague.Left, isCoarse: true);
        else Info = "Finished";
    }

    protected override void OnClickBadge()
    {
        if (MasterLeague.HasRank && !PopupManager.IsChanging) Flow.Run(MasterLeagueBoardPopup.ShowAsync);
    }
}

/// The league in the events tab. Its own end counts there, not the table's.
public sealed class MasterLeagueBanner() : EventBanner(new("Master League", "Win levels, collect trophies", "icon-league"))
{
    static TimeSpan LeagueLeft => MasterLeague.LeagueInfo is { } info ? DateTimeExtension.ToDateTime(info.EndTimestamp) - ServerTime.Instance.GetServerTime() : TimeSpan.Zero;

    public override bool CheckActivation() => MasterLeague.IsAvailable && MasterLeague.HasRank;
    protected override bool UpdateNotify => MasterLeague.HasRewardForClaim;
    protected override Func<TimeSpan>? Left => LeagueLeft > TimeSpan.Zero ? static () => LeagueLeft : null;
    protected override string AdditionalInfo => "Finished";
    protected override void OnTap() => Flow.Run(MasterLeagueBoardPopup.ShowAsync);
}
