/*
 * Plays the star race to its end twice, once with a backend that answers and once with requests to
 * it that are refused or lost. Neither walk waits for the race to run out: both push the world's
 * clock forward by StarRace.Left, one to just before the end and one to just past it. The steps
 * build on each other, since the stars won early on are what the board shows later. Stars leaves
 * both of its looks at the board to Look.
 */
using Glintmoor.Engine;
using Glintmoor.Game.Account.Realtime;
using Glintmoor.Game.Boards.Engine;
using Glintmoor.Game.Competition.Races.Star;
using Glintmoor.Game.Consent.Popups;
using Glintmoor.Game.Data;
using Glintmoor.Game.Events.Daily.Calendar;
using Glintmoor.Game.Events.Daily.Weekday;
using Glintmoor.Game.Session.Play;
using Glintmoor.Services;

namespace Glintmoor.Tour;

/// <summary>The star race, from the first stars to the prize.</summary>
static class StarRaceStops
{
    [Stop("stars", 61, "--date=2026-06-16T10:00")]
    static void Stars(Visitor visitor)
    {
        visitor.InLobby(30);
        visitor.Rest();
        // The first stars bring the player into the race.
        visitor.Enter(31);
        visitor.Win(2);
        visitor.WaitFor(static () => PopupManager.CurrentPopup is AchieveProgressPopup);
        visitor.Film("gain", 16, .12);
        visitor.WaitFor(() => visitor.Find("Next") != null);
        visitor.Wait(.4);
        visitor.Press("Next", .1);
        visitor.UntilAt(nameof(StarRaceNotiPopup));
        visitor.Wait(.5);
        visitor.Photograph("joined");
        visitor.Press("GotIt", .1);
        visitor.UntilAt(nameof(ChangeNamePopup));
        visitor.Wait(.3);
        visitor.Photograph("name");
        visitor.TellName("Wren");
        visitor.Rest();
        visitor.Photograph("lobby");
        visitor.Press(nameof(StarRaceBadge), .1);
        Look(visitor, "first-look");
        visitor.Scroll(-30);
        visitor.Wait(.5);
        visitor.Photograph("end-of-list");
        visitor.Press("Continue", 1);
        // The player wins more stars, and passes the others.
        for (var level = 32; level < 36; level++)
        {
            // Levels 32 to 35 with three stars each add 12 to the two stars from level 31.
            SeasonStops.Win(visitor, level, 3);
            visitor.Press("Close", .1);
            // After level 35 there's no wait for the level page, so that the film of the badge
            // starts as soon as the popup is closed.
            if (level < 35) visitor.UntilAt("LevelPage");
            if (level < 35) visitor.Wait(1);
        }
        visitor.Film("badge", 24, .15);
        visitor.Rest();
        visitor.Press(nameof(StarRaceBadge), .1);
        Look(visitor, "climbs");
        // The race ends while the player looks at the board.
        visitor.Run(static () => World.Current.Clock.Shift += StarRace.Left - TimeSpan.FromSeconds(2));
        visitor.Wait(.2);
        // The shift left two seconds of the race, so the film starts early enough to catch its
        // end.
        visitor.Film("ends", 24, .15);
        visitor.Photograph("ended");
        visitor.Press("Continue", 0);
        visitor.Film("claimed", 24, .1);
        // The new day has a chest for the player.
        visitor.UntilAt(nameof(DailyRewardPopup));
        visitor.Rest();
        visitor.Photograph("afterwards");
    }

    // The backend is silent: the table shows what's known, and the prize comes all the same.
    [Stop("stars-silent", 62, "--date=2026-06-16T10:00")]
    static void Silent(Visitor visitor)
    {
        const string entry = "/functions/app_v5/entry";
        visitor.InLobby(30);
        visitor.Rest();
        // Twelve clears with three stars each are reported without playing. That makes 12 * 3 =
        // 36, the count the next wait looks for, so the two numbers have to change together.
        for (var i = 0; i < 12; i++)
            visitor.Run(static () => CommonAPI.RequestClearStage(UserIdManager.Instance.GetCurrentUserId()!, 30, 31, 3));
        visitor.WaitFor(static () => StarRushManager.Instance.CurrStarRush is { MyData.StarCount: 36 });
        visitor.Wait(1.5);
        // Faults are for requests still to come, so they're set before the press that opens the
        // board.
        visitor.Faults.Next(Fault.Refused, entry, 2);
        visitor.Press(nameof(StarRaceBadge), 1);
        visitor.Photograph("unreachable");
        visitor.Press("Continue", 1);
        visitor.Rest();
        // Two seconds past the end, the board comes by itself, without a press on the badge.
        visitor.Run(static () => World.Current.Clock.Shift += StarRace.Left + TimeSpan.FromSeconds(2));
        visitor.UntilAt(nameof(StarRaceBoardPopup));
        visitor.Wait(3);
        visitor.Faults.Next(Fault.Refused, entry, 2);
        visitor.Press("Continue", .3);
        visitor.Photograph("refused");
        visitor.Wait(1);
        visitor.Rest();
        // Drops refusals that weren't used up, so that the badge works again and the lost request
        // below is the one fault left.
        visitor.Faults.Clear();
        visitor.Press(nameof(StarRaceBadge), 3);
        visitor.Faults.Next(Fault.Lost, entry, 1);
        visitor.Press("Continue", 1);
        visitor.Photograph("waiting");
        visitor.Press("Continue", 1);
        visitor.Photograph("left");
    }

    static void Look(Visitor visitor, string detail)
    {
        visitor.WaitFor(static () => PopupManager.CurrentPopup is StarRaceBoardPopup);
        visitor.Film(detail, 24, .1);
        visitor.Wait(.5);
        visitor.Photograph($"{detail}-still");
    }
}
