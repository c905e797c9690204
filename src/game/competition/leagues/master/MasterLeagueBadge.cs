using Glintmoor.Engine;
using Glintmoor.Engine.Ui;
using Glintmoor.Game.Events;

namespace Glintmoor.Game.Competition.Leagues.Master;

/// The league at the lobby's edge, for those who have a place in it.
public sealed class MasterLeagueBadge() : BadgeHandler("icon-league", "League")
{
    /// On the flag, below its rod.
    readonly Label rankText = new("", TextStyle.Number.At(28)) { Position = new(0, 22) };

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
        var hasRank = MasterLeague.IsAvailable && MasterLeague.HasRank;
        IsShown = hasRank || MasterLeague.WaitsForTrophy;
        if (!Object.Active) return;
        rankText.Text = hasRank ? LeaderBoardRewardDisplay.Ordinal(MasterLeague.GetMyRankIndex() + 1) : "";
        Notice = MasterLeague.HasRewardForClaim ? "" : null;
        Func<TimeSpan> left = hasRank ? static () => MasterLeague.Left : static () => MasterLeague.LeagueLeft;
        if (left() > TimeSpan.Zero) CountDown(left);
        else Info = "Finished";
    }

    protected override void OnClickBadge() => Open();

    /// The table; before there is one, what it's about.
    internal static void Open()
    {
        if (PopupManager.IsChanging) return;
        if (MasterLeague.HasRank) Flow.Run(MasterLeagueBoardPopup.ShowAsync);
        else if (MasterLeague.WaitsForTrophy) _ = MasterLeagueNotiPopup.Ask();
    }
}

/// The league in the events tab. Its own end counts there, not the table's.
public sealed class MasterLeagueBanner() : EventBanner(new("Master League", "Win levels, collect trophies", "icon-league"))
{
    public override bool CheckActivation() => MasterLeague.IsAvailable && MasterLeague.HasRank || MasterLeague.WaitsForTrophy;
    protected override bool UpdateNotify => MasterLeague.HasRewardForClaim;
    protected override Func<TimeSpan>? Left => MasterLeague.LeagueLeft > TimeSpan.Zero ? static () => MasterLeague.LeagueLeft : null;
    protected override string AdditionalInfo => "Finished";
    protected override void OnTap() => MasterLeagueBadge.Open();
}
