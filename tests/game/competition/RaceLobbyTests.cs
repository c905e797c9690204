using Glintmoor.Game.Competition.Races.Boat;
using Glintmoor.Game.Competition.Races.Ranking;
using Glintmoor.Game.Events.Daily;
using static Glintmoor.Whole.WholeGame;

namespace Glintmoor.Game.Tests.Competition;

public sealed class RaceLobbyTests
{
    /// Others arrive while he looks on: he isn't told again, and may try anew.
    [Fact]
    public void A_lost_race_is_told_once()
    {
        using var game = new WholeGame { IsOnline = true, Cleared = 40 }.Open();
        game.Rest();
        game.Until(static () => KeldorHelper.Instance.CurrentState == KeldorState.Ready);
        game.Await(static () => KeldorRaceHelper.JoinAsync());
        game.Press(nameof(KeldorRaceSceneBanner));
        game.UntilAt(nameof(KeldorRaceProgressPopup));
        game.Later(TimeSpan.FromDays(5));
        game.Until(static () => Endings.IsSeen(KeldorRaceHelper.KeldorRaceData!.Ending));
        game.Press("Close");
        game.Until(static () => IsAt(nameof(KeldorRaceEnterPopup))
            && KeldorRaceHelper.KeldorRaceData!.State == LeaderBoardState.NotJoined);
    }
}
