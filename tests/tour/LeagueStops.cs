/*
 * Drives the game through the master league as a player would, and takes pictures and films on the
 * way. League joins, climbs the table and ends a season with a prize, while Alone covers a missing
 * network, late answers and a season without a prize. Both use Arrive to reach the lobby, Win to
 * play one level up to its result, and Meet to wait for a popup that comes by itself. The steps
 * can't be reordered freely: a press needs the page or popup that the step before it left open.
 */
using Glintmoor.Engine;
using Glintmoor.Game.Boards.Engine;
using Glintmoor.Game.Competition.Leagues.Master;
using Glintmoor.Game.Data;
using Glintmoor.Game.Events.Daily.Weekday;
using Glintmoor.Game.Monetization.Rewards;
using Glintmoor.Services;

namespace Glintmoor.Tour;

/// <summary>The league after the last level, from its notice to the second season.</summary>
static class LeagueStops
{
    [Stop("league", 72, "--date=2026-06-14T10:00", "--cleared=9999")]
    static void League(Visitor visitor)
    {
        Arrive(visitor);
        visitor.Photograph("last-level");
        Win(visitor);
        // Win returns with the result still open, so the caller chooses how to leave it: Next
        // here, Close in the later rounds.
        visitor.Press("Next", .1);
        Meet(visitor, nameof(MasterLeagueNotiPopup));
        visitor.Wait(.6);
        visitor.Photograph("notice");
        visitor.Press("Continue", .1);
        visitor.UntilAt(nameof(MasterLeagueTutorialPopup));
        visitor.Wait(.5);
        visitor.Photograph("tutorial");
        visitor.Press("GotIt", .1);
        visitor.TellName("Wren");
        visitor.WaitFor(static () => MasterLeague.IsJoined);
        visitor.Wait(1);
        visitor.Photograph("joined");
        // Before the player's first trophy there is no table yet.
        visitor.Press(nameof(MasterLeagueBadge), .1);
        visitor.UntilAt(nameof(MasterLeagueNotiPopup));
        visitor.Press("Tutorial", 1);
        visitor.Press("GotIt", 1);
        visitor.Press("Continue", 1);
        for (var level = 0; level < 3; level++)
        {
            // Only the first of the three wins passes a name, so only that one is filmed and waits
            // for the progress popup.
            Win(visitor, level == 0 ? "trophy" : null);
            visitor.Press("Close", .1);
            visitor.Rest();
        }
        visitor.Photograph("lobby");
        visitor.Press(nameof(MasterLeagueBadge), .1);
        Look(visitor, "first-look");
        visitor.Drag(new(320, 300), new(320, 900));
        visitor.Drag(new(320, 300), new(320, 900), 1);
        visitor.Photograph("end-of-list");
        visitor.Press("Continue", 1);
        visitor.Press("Events", 1);
        visitor.Photograph("events");
        visitor.Press("Home", 1);
        // The player plays on for an evening, and comes back.
        for (var level = 0; level < 16; level++)
            visitor.Run(static () => Preferences.Together(static () =>
            {
                // Raised before the report, because OnWon takes the new index as its last
                // argument. The sixteen rounds add 16 to it without a board being played.
                MasterData.LevelIndex++;
                MasterLeague.OnWon(new(DataManager.BaseTheme.levels[3], 0, 3, 1000, 4, true, MasterData.LevelIndex));
            }));
        Win(visitor);
        visitor.Press("Close", .1);
        visitor.Rest();
        visitor.Press(nameof(MasterLeagueBadge), .1);
        Look(visitor, "climbs");
        // The season ends while the player looks at the table.
        visitor.Run(static () => World.Current.Clock.Shift += MasterLeague.Left - TimeSpan.FromSeconds(2));
        visitor.Film("ends", 24, .15);
        visitor.Photograph("ended");
        visitor.Press("Continue", .1);
        visitor.WaitFor(static () => PopupManager.CurrentPopup is RewardGetExPopup);
        visitor.Wait(2);
        visitor.Photograph("prize");
        visitor.Press("Claim", .1);
        visitor.Film("claimed", 16, .1);
        visitor.Rest();
        // The claim closes one season, so the last picture has to wait until the league reports
        // the player as joined again.
        visitor.WaitFor(static () => MasterLeague.IsJoined);
        visitor.Rest();
        visitor.Photograph("next-season");
    }

    // The league without a network, without an answer, and without a prize.
    [Stop("league-alone", 72, "--date=2026-06-14T10:00", "--cleared=9999")]
    static void Alone(Visitor visitor)
    {
        // Set before the game starts, so that its first requests to /functions already meet the
        // fault.
        visitor.Faults.Next(Fault.Refused, "/functions", 100000);
        Arrive(visitor);
        // This changes what the game reads about its network, while the fault above refuses the
        // requests themselves. Both are undone further down, before the notice is awaited.
        visitor.Run(static () => Reachability.Current.Override = NetworkKind.None);
        Win(visitor);
        visitor.Press("Next", .1);
        Meet(visitor, nameof(MasterLeagueCheckNetworkPopup));
        visitor.Photograph("no-network");
        visitor.Press("OK", 1);
        visitor.Rest();
        visitor.Press("Package", 1);
        visitor.Scroll(-200);
        visitor.Wait(1);
        visitor.Photograph("level-list");
        visitor.Press("ComingSoon", 1);
        visitor.Photograph("coming-soon");
        visitor.Press("OK", 1);
        visitor.Press("Close", 1);
        visitor.Run(static () => Reachability.Current.Override = null);
        visitor.Faults.Clear();
        // The game asks the league again within a minute or two.
        Meet(visitor, nameof(MasterLeagueNotiPopup), 150);
        visitor.Press("Continue", .1);
        visitor.UntilAt(nameof(MasterLeagueTutorialPopup));
        visitor.Press("GotIt", .1);
        visitor.TellName("Wren");
        visitor.Rest();
        visitor.WaitFor(static () => MasterLeague.IsJoined);
        Win(visitor);
        visitor.Press("Close", .1);
        visitor.Rest();
        // The board has to open while its answer is still on the way, so the wait below asks only
        // for the popup and not for its rows.
        visitor.Faults.Next(Fault.Late, "/functions", 100000);
        visitor.Press(nameof(MasterLeagueBadge), .1);
        visitor.WaitFor(static () => PopupManager.CurrentPopup is MasterLeagueBoardPopup);
        visitor.Wait(2);
        visitor.Photograph("late");
        visitor.Press(Key.Escape);
        visitor.Faults.Clear();
        visitor.Rest();
        // Goes two seconds past the end, where League stops two seconds short of it. The season is
        // then already over, and Meet finds the board without a press on the badge.
        visitor.Run(static () => World.Current.Clock.Shift += MasterLeague.Left + TimeSpan.FromSeconds(2));
        Meet(visitor, nameof(MasterLeagueBoardPopup));
        visitor.Wait(1);
        visitor.Photograph("no-prize");
        visitor.Press("Continue", 1);
        visitor.Rest();
        visitor.WaitFor(static () => MasterLeague.IsJoined);
        visitor.Wait(1);
        visitor.Photograph("next-season");
    }

    /// <summary>
    /// Leaves the visitor at rest in the lobby, which is where Win expects to find its PlayLevel
    /// button.
    /// </summary>
    internal static void Arrive(Visitor visitor)
    {
        visitor.StartGame();
        visitor.UntilAt("LevelPage", 60);
        visitor.Rest();
    }

    /// <summary>Waits for `popup`, and closes others that greet the player before it.</summary>
    internal static void Meet(Visitor visitor, string popup, double atMost = 30)
    {
        // Two tries for each second of atMost, so 30 gives up to 60 tries. The time spent on
        // presses comes on top. When the tries run out the loop just ends, and the WaitFor below
        // has the last word.
        for (var tries = 0; tries < 2 * atMost && !visitor.Run(() => Robot.IsOpen(popup)); tries++)
        {
            // Escape is held back while popups are changing, so that the awaited one isn't
            // dismissed while it's still opening.
            if (visitor.Run(static () => PopupManager.CurrentPopup != null && !PopupManager.IsChanging)) visitor.Press(Key.Escape);
            visitor.Wait(.5);
        }
        visitor.WaitFor(() => Robot.IsOpen(popup), 1);
    }

    /// <summary>Wins the next level, as the lobby offers it.</summary>
    internal static void Win(Visitor visitor, string? film = null)
    {
        visitor.Press("PlayLevel", .1);
        visitor.UntilAt("ReadyPopup");
        visitor.Wait(.5);
        // A film name switches on all pictures of this round: ready, the progress film and won.
        // With null the level is played without them.
        if (film != null) visitor.Photograph("ready");
        // A free booster may be on offer.
        while (visitor.Run(static () => PopupManager.CurrentPopup != null && !Robot.IsOpen("ReadyPopup")))
        {
            visitor.Press(Key.Escape);
            visitor.Wait(.6);
        }
        visitor.Press("Play", .1);
        visitor.UntilAt("PlayPage");
        new Robot(visitor).WaitForBoard();
        visitor.Win();
        if (film != null)
        {
            visitor.WaitFor(static () => PopupManager.CurrentPopup is AchieveProgressPopup);
            visitor.Film(film, 16, .12);
        }
        // The last level of an episode has a chest.
        for (var tries = 0; tries < 150 && visitor.Find("Next") == null; tries++)
        {
            if (visitor.Run(static () => PopupManager.CurrentPopup is RewardGetPopup)) visitor.Press(Key.Escape);
            visitor.Wait(.2);
        }
        visitor.Wait(.5);
        if (film != null) visitor.Photograph("won");
    }

    /// <summary>
    /// Needs the badge to have been pressed already. It films the board from the moment it opens,
    /// then takes a picture once it has settled; the detail "climbs" gives "climbs" and
    /// "climbs-still".
    /// </summary>
    static void Look(Visitor visitor, string detail)
    {
        visitor.WaitFor(static () => PopupManager.CurrentPopup is MasterLeagueBoardPopup);
        visitor.Film(detail, 24, .1);
        visitor.Wait(.5);
        visitor.Photograph($"{detail}-still");
    }
}
