/*
 * Leads a player into a team and through its chest, once with everything working and once with a
 * silent service. Both stops join a team first, since the chest belongs to one, and then bring
 * points to it. `Look` opens the chest from its banner and films it; the boxes go through
 * `OpenBox`, `OpenChest` and `Claim`. In the second stop, `Faults` and the clock decide what the
 * player meets, so faults are cleared before the steps that need the service.
 */
using Glintmoor.Engine;
using Glintmoor.Game.Account;
using Glintmoor.Game.Teams.Events.Chest;
using Glintmoor.Game.Teams.Service;

namespace Glintmoor.Tour;

/// <summary>The team chest, from the invitation to the last prize.</summary>
static class ChestStops
{
    [Stop("team-chest", 63, "--date=2026-06-16T10:00")]
    static void Chest(Visitor visitor)
    {
        visitor.InLobby(30, knowsRaces: false);
        // Other greetings may come before the chest's invitation. Escape closes what is open, and
        // when nothing is left, `Again` makes a new visit to the lobby.
        while (!visitor.Run(static () => Robot.IsOpen(nameof(VantleChestTutorialPopup))))
        {
            visitor.Press(Key.Escape);
            visitor.Wait(1);
            if (visitor.Run(static () => PopupManager.CurrentPopup == null)) Again(visitor);
        }
        visitor.Wait(.5);
        visitor.Photograph("invited");
        visitor.Press("FindTeam");
        // The search needs the player's team data, which arrives after the page opens.
        visitor.WaitFor(static () => TeamDBController.Instance.IsKnown);
        visitor.Wait(1);
        TeamStops.Find(visitor, "Moss and");
        visitor.Press("View");
        visitor.Wait(.6);
        visitor.Press("Join");
        visitor.Wait(.6);
        visitor.Type("Robin");
        visitor.Press("OK");
        visitor.Wait(1);
        visitor.Press("Home");
        visitor.Wait(1);
        // The player wins a level, which brings trophies to the chest.
        SeasonStops.Win(visitor, 31, 2);
        // Waits very briefly, because the trophies start to move once the popup is closed.
        visitor.Press("Close", .1);
        visitor.Film("trophies", 24, .12);
        visitor.Rest();
        visitor.Photograph("lobby");
        Look(visitor, "first-look");
        visitor.Drag(new(320, 200), new(320, 260));
        visitor.Scroll(-14);
        visitor.Wait(1);
        visitor.Photograph("end-of-list");
        visitor.Press("Info");
        visitor.Wait(.4);
        visitor.Photograph("rules");
        visitor.Press("GotIt", .6);
        visitor.Press("TrophyLevel", .3);
        visitor.Photograph("level");
        visitor.Wait(3);
        visitor.Press("Box", .3);
        visitor.Photograph("prizes");
        visitor.Press("Close", 1);
        // Fills the chest as a hundred wins would.
        visitor.Run(static () =>
        {
            var chest = VantleChestManager.Instance.Progress;
            // Asks for exactly what is missing to the largest goal: with a goal of 100 and 30
            // points, that is 70.
            var missing = chest.LargestGoalCount() - chest.TotalPoints;
            var wins = new QarnVantleChestDataConverter.UpdatePointRequest(chest.EventId, chest.TeamId, missing);
            // Sends the points straight to the service, past the manager's own count. The task
            // isn't awaited; `Look` below opens the chest and shows the result.
            _ = QarnVantlechestServerConnector.UpdatePointAsync(TorvaneHelper.SessionKey, wins);
        });
        Look(visitor, "filled");
        // One large update filled the chest, so its three boxes wait at once and are opened one
        // after another.
        for (var box = 1; box <= 3; box++)
        {
            visitor.Press("OpenBox", 1);
            if (box == 1) visitor.Photograph("closed-box");
            visitor.Press("OpenChest", 0);
            visitor.Film($"box{box}", 24, .1);
            visitor.Photograph($"box{box}-prizes");
            visitor.Press("Claim", 0);
            if (box == 1) visitor.Film("claimed", 24, .1);
            // After a claim the chest has to be back and at rest, or the next `OpenBox` would be
            // pressed during the change.
            visitor.WaitFor(static () => PopupManager.CurrentPopup is VantleChestPopup && !PopupManager.IsChanging);
            visitor.Wait(1);
        }
        visitor.Photograph("emptied");
        visitor.Press("Close", .8);
        // With the boxes emptied and the chest closed, the prize for the team's place comes up.
        visitor.Photograph("place");
        visitor.Press("ClaimPlace", 0);
        visitor.Film("place-claimed", 24, .1);
        visitor.Photograph("afterwards");
        visitor.Press("Events");
        visitor.Wait(1);
        visitor.Drag(new(320, 250), new(320, 800), 1);
        visitor.Photograph("tab");
    }

    // The service is silent, a prize waits, the chest ends unfilled, and another team's boxes stay closed.
    [Stop("team-chest-fails", 64, "--date=2026-06-19T10:00")]
    static void Fails(Visitor visitor)
    {
        const string path = "/vantlechest";
        // A count far above what these steps need keeps the service silent until `Clear`.
        visitor.Faults.Next(Services.Fault.Refused, path, 1000);
        TeamStops.InTeams(visitor, 60);
        TeamStops.Find(visitor, "Moss and");
        visitor.Press("View");
        visitor.Wait(.6);
        visitor.Press("Join");
        visitor.Wait(.6);
        visitor.Type("Robin");
        visitor.Press("OK");
        visitor.Wait(1);
        visitor.Press("Home");
        // Opens the chest by its own call, to see it while the service gives no answer.
        visitor.Run(static () => _ = VantleChestPopup.Ask());
        visitor.Wait(1.5);
        visitor.Photograph("unreachable");
        visitor.Press("Close", 1);
        visitor.Faults.Clear();
        // Asks again now that the service answers, because points can be added when the chest is
        // known.
        visitor.Run(static () => VantleChestManager.Instance.RefreshAsync());
        visitor.Wait(.5);
        visitor.Run(static () => VantleChestManager.Instance.UpdateVantleChestPoint(2));
        visitor.Wait(3);
        visitor.Press(nameof(VantleChestBanner), 2);
        // Queued after the chest has opened, so that the refusals meet the claim and not the
        // loading.
        visitor.Faults.Next(Services.Fault.Refused, path, 3);
        visitor.Press("OpenBox", 1);
        visitor.Press("OpenChest", 3);
        visitor.Press("Claim", .6);
        visitor.Photograph("refused");
        visitor.Wait(3);
        visitor.Faults.Clear();
        // The chest ends while the player watches.
        visitor.Run(static () => World.Current.Clock.Shift += VantleChestManager.Instance.Left - TimeSpan.FromSeconds(3));
        visitor.Wait(5);
        visitor.Photograph("ended");
        // The claim refused earlier is tried again after the end, since the prize is still
        // waiting.
        visitor.Press("OpenBox", 1);
        visitor.Press("OpenChest", 3);
        visitor.Press("Claim", 4);
        visitor.Photograph("taken");
        visitor.Press("Close", 1);
        visitor.Later(TimeSpan.FromHours(26));
        visitor.Wait(62);
        visitor.Rest();
        visitor.Photograph("next");
    }

    // Goes into a level and back, since each visit to the lobby brings only one greeting.
    static void Again(Visitor visitor)
    {
        visitor.Run(static () =>
        {
            // Index 29 is the thirtieth level, as the list counts from 0. The level is left
            // without a move.
            var level = Game.Data.DataManager.BaseTheme.levels[29];
            PageManager.Change("PlayPage", new Game.Session.Play.PlayPage.Parameter(level));
        });
        visitor.UntilAt("PlayPage");
        visitor.Run(static () => PageManager.Change("LevelPage"));
        visitor.UntilAt("LevelPage");
        visitor.Wait(2);
    }

    static void Look(Visitor visitor, string detail)
    {
        visitor.Press(nameof(VantleChestBanner), .1);
        visitor.WaitFor(static () => PopupManager.CurrentPopup is VantleChestPopup);
        // Films the opening with 16 pictures, then takes a still once it has settled.
        visitor.Film(detail, 16, .12);
        visitor.Wait(.5);
        visitor.Photograph($"{detail}-still");
    }
}
