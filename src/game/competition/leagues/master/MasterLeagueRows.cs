using Glintmoor.Engine;

namespace Glintmoor.Game.Competition.Leagues.Master;

/// <summary>A player's line in the league's table.</summary>
public sealed class MasterLeagueUserItem : LeaderBoardUserItem
{
    [Template(nameof(MasterLeagueUserItem))]
    internal static SceneObject Make() => Layout(new MasterLeagueUserItem(), "tab-rank");

    /// <param name="index">the player's place, from 0 on</param>
    public void SetData(int index, ChampionsLeagueTableInfo.LeagueUser row) =>
        SetData(new UserInfo(
            index + 1,
            MasterLeague.NameOf(row.UserId),
            row.TrophyCount,
            row.UserId == MasterLeague.MyUserId,
            MasterLeague.GetRewardInfo(index)));
}

/// <summary>The player's place, and the prize that it would bring now.</summary>
public sealed class MasterLeagueBoardRewardDisplay : LeaderBoardPlaceDisplay
{
    public override void Display(int rank) => Display(rank, MasterLeague.GetRewardInfo(rank - 1), MasterLeague.Left > TimeSpan.Zero);
}
