/*
 * Puts two players in one team and checks that both see the same points in the team's chest. Robin
 * takes part in the other races too and wins until a win brings nothing new, then Wren wins once.
 * Unlike a walk that just takes pictures, this one throws: when the next level is offered too
 * late, or when the two games disagree about the chest. Join, which builds on TeamStops, has to
 * come first for both.
 */
using Glintmoor.Game.Competition.Races.Boat;
using Glintmoor.Game.Events.Season;
using Glintmoor.Game.Teams.Events.Chest;

namespace Glintmoor.Tour;

/// <summary>All races at once, and two players who fill one chest.</summary>
static class TogetherStops
{
    [Stop("together", 64, "--date=2026-06-16T10:00")]
    static void Together(Visitor visitor)
    {
        // Both games start with the same date, so that they agree on which events are running.
        using var other = visitor.Beside("--date=2026-06-16T10:00");
        Join(other, "Wren", 60);
        Join(visitor, "Robin", 40);
        // Robin also takes part in the boat race and the star race.
        var joined = visitor.Run(static () => KeldorRaceHelper.JoinAsync());
        visitor.WaitFor(() => joined.IsCompleted);
        // A new gift of the pass keeps Robin in the lobby, and so does a race that
        // they don't know yet. So they go on from a later win that brings neither.
        var wins = 0;
        // Goes on until there were at least two wins and the last brought no gift. With steps 3, 4
        // and 4 the pairs of before and gifts are (-1, 3), (3, 4) and (4, 4), so it ends after two
        // wins.
        for (var (gifts, before) = (Gifts(visitor), -1); wins < 2 || gifts != before; (before, gifts) = (gifts, Gifts(visitor)))
        {
            if (wins > 0)
            {
                visitor.Press("Close");
                visitor.UntilAt("LevelPage");
                visitor.Rest();
            }
            // The first win is level 41, the next 42. Afterwards wins is the number of points
            // expected from Robin.
            SeasonStops.Win(visitor, 41 + wins++, 1);
        }
        var clicked = visitor.World.Clock.Time;
        visitor.Press("Next", 0);
        visitor.WaitFor(static () => Robot.IsOpen("ReadyPopup") && !PopupManager.IsChanging);
        visitor.Photograph("next");
        // Measured by the game's clock, so a slow machine doesn't count as a delay.
        if (visitor.World.Clock.Time - clicked is > 2 and var late)
            throw new TimeoutException($"The next level was offered only after {late:0.0} s.");
        visitor.Press("Close");
        visitor.Rest();

        SeasonStops.Win(other, 61, 3);
        other.Press("Close");
        other.Rest();
        foreach (var one in (Visitor[])[visitor, other])
        {
            // The task is dropped, as the popup stays open; the wait below tells when it's there.
            one.Run(static () => _ = VantleChestPopup.Ask());
            one.WaitFor(static () => PopupManager.CurrentPopup is VantleChestPopup && !PopupManager.IsChanging);
            one.Wait(1);
            one.Photograph(one == visitor ? "robin" : "wren");
        }
        var (his, hers) = (Trophies(visitor), Trophies(other));
        // With two wins, both should read "Robin 2, Wren 1".
        if (his != hers || !his.Contains($"Robin {wins}") || !his.Contains("Wren 1"))
            throw new InvalidOperationException($"One sees \"{his}\", the other \"{hers}\".");
    }

    static int Gifts(Visitor visitor) => visitor.Run(static () => PremiumPassManager.Instance.CurrentStep);

    static string Trophies(Visitor visitor) => visitor.Run(static () =>
    {
        // Sorted by name, so that a different order of members in the two games doesn't count as a
        // difference.
        var helpers = VantleChestManager.Instance.Progress.Members!
            .Where(static m => m.DisplayName is "Robin" or "Wren")
            .OrderBy(static m => m.DisplayName);
        return string.Join(", ", helpers.Select(static m => $"{m.DisplayName} {m.ContributedPointCount}"));
    });

    static void Join(Visitor visitor, string name, int levels)
    {
        TeamStops.InTeams(visitor, levels);
        TeamStops.Find(visitor, "Moss and");
        visitor.Press("View", .6);
        visitor.Press("Join", .6);
        visitor.Type(name);
        visitor.Press("OK", 1);
        visitor.Press("Home", 1);
        // Fetches the chest again now that the player has a team, before any win counts towards
        // it.
        visitor.Run(static () => VantleChestManager.Instance.RefreshAsync());
        visitor.Wait(1);
    }
}
