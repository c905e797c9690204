using Glintmoor.Engine;
using Glintmoor.Engine.Ui;
using Glintmoor.Game.Events;

namespace Glintmoor.Game.Competition.Leagues.Master;

/// <summary>The league's badge at the lobby's edge, for players who take part.</summary>
public sealed class MasterLeagueBadge() : BadgeHandler("icon-league", "League")
{
    // The player's place, on the flag of the badge's picture.
    readonly Label rankText = new("", TextStyle.Number.At(28)) { Position = new(0, 22) };

    protected override void OnWake() => Object.Add(rankText);

    /// <summary>Refreshes the lobby at news from the league. The badge itself can't listen while it's hidden.</summary>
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

    /// <summary>Opens the player's table or, before there is one, the popup that introduces the league.</summary>
    internal static void Open()
    {
        if (PopupManager.IsChanging) return;
        if (MasterLeague.HasRank) Flow.Run(MasterLeagueBoardPopup.ShowAsync);
        else if (MasterLeague.WaitsForTrophy) _ = MasterLeagueNotiPopup.Ask();
    }
}

/// <summary>The league in the events tab. It counts down to the end of the league's season, not to the end of the player's table.</summary>
public sealed class MasterLeagueBanner() : EventBanner(new("Master League", "Win levels, collect trophies", "icon-league"))
{
    public override bool CheckActivation() => MasterLeague.IsAvailable && MasterLeague.HasRank || MasterLeague.WaitsForTrophy;
    protected override bool UpdateNotify => MasterLeague.HasRewardForClaim;
    protected override Func<TimeSpan>? Left => MasterLeague.LeagueLeft > TimeSpan.Zero ? static () => MasterLeague.LeagueLeft : null;
    protected override string AdditionalInfo => "Finished";
    protected override void OnTap() => MasterLeagueBadge.Open();
}
