using Glintmoor.Engine;
using Glintmoor.Game.Competition.Races.Boat;
using Glintmoor.Game.Competition.Races.Ranking;
using Glintmoor.Game.Events.Daily;
using Glintmoor.Game.Navigation;
using Glintmoor.Game.Tests.Events.Daily;
using Glintmoor.Services;

namespace Glintmoor.Game.Tests.Competition;

public sealed class RaceLobbyTests : DailyGame
{
    /// Others arrive while he looks on: he isn't told again, and may try anew.
    [Fact]
    public void A_lost_race_is_told_once()
    {
        using (var first = Open()) first.Run(static () => Clear(40));
        World? running = null;
        using var services = new GlintmoorServices(new ServicesOptions { Now = () => (running ?? World.Current).Clock.Now });
        using var world = running = Open(isWhole: true, net: services.Net, services: services.Settings);
        Rest(world);
        Until(world, static () => KeldorHelper.Instance.CurrentState == KeldorState.Ready);
        var joined = world.Run(static () => KeldorRaceHelper.JoinAsync());
        Until(world, () => joined.IsCompleted);
        Press(world, nameof(KeldorRaceSceneBanner));
        Until(world, static () => PopupManager.CurrentPopup is KeldorRaceProgressPopup);
        Later(world, TimeSpan.FromDays(5));
        Until(world, static () => Endings.IsSeen(KeldorRaceHelper.KeldorRaceData!.Ending));
        Press(world, "Close");
        Until(world, static () => PopupManager.CurrentPopup is KeldorRaceEnterPopup
            && KeldorRaceHelper.KeldorRaceData!.State == LeaderBoardState.NotJoined);
    }
}
