using Glintmoor.Engine;
using Glintmoor.Game.Account.Realtime;
using Glintmoor.Game.Account.Realtime.Drumond;
using Glintmoor.Game.Competition.Leagues;
using Glintmoor.Game.Competition.Leagues.Leaderboard;

namespace Glintmoor.Game.Competition.Races.Star;

/// <summary>A player's line in the race's table.</summary>
public sealed class StarRaceUserItem : LeaderBoardUserItem
{
    [Template(nameof(StarRaceUserItem))]
    internal static SceneObject Make() => Layout(new StarRaceUserItem(), "star-on");

    /// <param name="rank">the player's place, from 0 on</param>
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

/// <summary>The player's place, and the prize that it would bring now.</summary>
public sealed class StarRaceBoardRewardDisplay : LeaderBoardPlaceDisplay
{
    public override void Display(int rank) => Display(rank, StarRace.GetRewardByDayOfWeek(rank), StarRace.Left > TimeSpan.Zero);
}
