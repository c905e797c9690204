using Glintmoor.Engine;

namespace Glintmoor.Game.Competition.Leagues.Master;

/// <summary>The player's table: who has how many trophies.</summary>
public sealed class MasterLeagueBoardPopup()
    : PrizeBoard<MasterLeagueBoardPopup, MasterLeagueUserItem, ChampionsLeagueTableInfo.LeagueUser>(
        "Master League", "Collect trophies and get awesome rewards!", new MasterLeagueBoardRewardDisplay())
{
    const string LastTableKey = "MasterLeague_Board_LastTable", LastPlaceKey = "MasterLeague_Board_LastPlace";

    static string Table => MasterLeague.Manager.TableInfo?.TableId ?? "";

    protected override IReadOnlyList<ChampionsLeagueTableInfo.LeagueUser> Users => MasterLeague.LeagueUserInfos ?? [];
    protected override int Place => MasterLeague.GetMyRankIndex() + 1;
    protected override TimeSpan Left => MasterLeague.Left;
    protected override bool HasPrize => MasterLeague.GetRewardInfo(Place - 1) != null;
    protected override bool IsRewardable => MasterLeague.HasRewardForClaim;

    protected override int? SeenPlace
    {
        get => Preferences.GetString(LastTableKey) == Table ? Preferences.GetInt(LastPlaceKey) : null;
        set
        {
            Preferences.SetString(LastTableKey, Table);
            Preferences.SetInt(LastPlaceKey, value ?? 0);
        }
    }

    protected override void Enter()
    {
        MasterLeague.SetBoardVisited();
        base.Enter();
    }

    protected override void Fill(MasterLeagueUserItem row, int place, ChampionsLeagueTableInfo.LeagueUser user) => row.SetData(place, user);
    protected override string? Missing(int shown) => shown == 0 ? "The table can't be shown right now.\nPlease try again later." : null;
    protected override Task<bool> Update() => MasterLeague.SyncWithServer();

    /// <summary>If the player leaves before the prize arrives, they get it in the lobby.</summary>
    protected override async Task<bool> Claim()
    {
        if (!await MasterLeague.Claim()) return false;
        var isPaid = IsHere && await MasterLeague.CheckAndConsumeReward();
        // The next season starts while the table is still open, so that a level begun right afterwards counts in it.
        await MasterLeague.RestartMasterLeagueFlowAsync();
        return isPaid;
    }

    /// <summary>Shows the table when the player enters the lobby while a prize is waiting.</summary>
    public sealed class Step : IPopupFlow
    {
        public async Task<FlowResult> OnLevelPageEnter()
        {
            if (!MasterLeague.HasRewardForClaim || !MasterLeague.HasRank) return FlowResult.WorkNothing;
            await ShowAsync();
            return FlowResult.StopFlow;
        }

        public bool ComesBeforeNext(LevelPage.Parameter won) => MasterLeague.HasRewardForClaim;
    }
}
