using Glintmoor.Engine;
using Glintmoor.Game.Account.Realtime;
using Glintmoor.Game.Account.Realtime.Drumond;
using Glintmoor.Game.Competition.Leagues;
using Glintmoor.Game.Competition.Leagues.Leaderboard;

namespace Glintmoor.Game.Competition.Races.Star;

/// Somebody at the table.
public sealed class StarRaceUserItem : LeaderBoardUserItem
{
    [Template(nameof(StarRaceUserItem))]
    internal static SceneObject Make() => Layout(new StarRaceUserItem(), "star-on");

    /// <param name="rank">from 0 on</param>
    public void SetData(int rank, StarRushUser starRushUser)
    {
        var isOwn = starRushUser.UserId == TeamDBController.Instance.MyData.UId;
        SetData(new UserInfo(
            rank + 1,
            isOwn ? ExternalFunctionsDelegate.Name : starRushUser.UserName,
            starRushUser.StarCount,
            isOwn,
            StarRace.GetRewardByDayOfWeek(rank + 1)));
    }
}

/// The player's place, and what it would bring him now.
public sealed class StarRaceBoardRewardDisplay : LeaderBoardPlaceDisplay
{
    public override void Display(int rank) => Display(rank, StarRace.GetRewardByDayOfWeek(rank), StarRace.Left > TimeSpan.Zero);
}
