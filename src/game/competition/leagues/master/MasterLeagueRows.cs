using Glintmoor.Engine;

namespace Glintmoor.Game.Competition.Leagues.Master;

/// Somebody at the table.
public sealed class MasterLeagueUserItem : LeaderBoardUserItem
{
    [Template(nameof(MasterLeagueUserItem))]
    internal static SceneObject Make() => Layout(new MasterLeagueUserItem(), "tab-rank");

    /// <param name="index">from 0 on</param>
    public void SetData(int index, ChampionsLeagueTableInfo.LeagueUser row) =>
        SetData(new UserInfo(
            index + 1,
            MasterLeague.NameOf(row.UserId),
            row.TrophyCount,
            row.UserId == MasterLeague.MyUserId,
            MasterLeague.GetRewardInfo(index)));
}

/// The player's place, and what it would bring him now.
public sealed class MasterLeagueBoardRewardDisplay : LeaderBoardPlaceDisplay
{
    public override void Display(int rank) => Display(rank, MasterLeague.GetRewardInfo(rank - 1), MasterLeague.Left > TimeSpan.Zero);
}
