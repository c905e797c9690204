using Glintmoor.Game.Competition.Leagues.Leaderboard;
using Glintmoor.Services;

namespace Glintmoor.Tour;

/// <summary>The leaderboards, where players stand among all others.</summary>
static class RankStops
{
    [Stop("ranks", 72)]
    static void Ranks(Visitor visitor)
    {
        visitor.InLobby(24);
        visitor.Rest();
        visitor.Press("Ranks", .1);
        visitor.Film("opening", 16, .05);
        visitor.Photograph("country");
        visitor.Drag(new(320, 400), new(320, 780));
        visitor.Wait(1);
        visitor.Photograph("scrolled");
        // Scrolls until the player's own place among the others is in sight. Before and after it their row is pinned at the edge.
        for (var i = 0; i < 800 && visitor.Find("OwnRow") != null; i++)
        {
            visitor.Scroll(-1);
            if (i > 600) visitor.Wait(.2);
        }
        visitor.Wait(.3);
        visitor.Photograph("himself");
        for (var i = 0; i < 60; i++) visitor.Scroll(-5);
        visitor.Wait(.5);
        visitor.Photograph("end");
        visitor.Press("World", .8);
        visitor.Photograph("world");
        visitor.Press(320, 764);
        visitor.Photograph("bubble");
        visitor.Wait(3);
        visitor.Photograph("bubble-gone");
        visitor.Press(320, 764);
        visitor.Press("VisitTeam", 1);
        visitor.Photograph("team");
        visitor.Press("Join", 1);
        visitor.Type("Robin");
        visitor.Press("OK", 1.5);
        visitor.Press("Ranks", 1);
        visitor.Press("Teams", .8);
        visitor.Photograph("teams");
        visitor.Press("World", .8);
        visitor.Photograph("teams-world");
        visitor.Press("Players", .8);
        visitor.Photograph("with-team");
    }

    // With the mouse alone the player looks at the board, wins ten levels, and looks again.
    [Stop("ranks-rise", 73)]
    static void Rise(Visitor visitor)
    {
        visitor.InLobby(10);
        visitor.Rest();
        var before = Look(visitor, "before");
        visitor.Press("Home", 1);
        var robot = new Robot(visitor);
        for (var level = 0; level < 10; level++)
        {
            robot.Arrive();
            visitor.Press("PlayLevel", .1);
            robot.Reach("ReadyPopup");
            visitor.Press("Play");
            visitor.UntilAt("PlayPage");
            robot.WaitForBoard();
            visitor.Wait(.4);
            robot.Learn();
            robot.Win();
            visitor.WaitFor(() => visitor.Find("Next") != null || visitor.Find("Claim") != null, 30);
            if (visitor.Find("Claim") != null) visitor.Press("Claim");
            visitor.WaitFor(() => visitor.Find("Next") != null, 30);
            visitor.Wait(.5);
            visitor.Press("Close", 1);
        }
        robot.Arrive();
        var after = Look(visitor, "after");
        if (before - after < 20) throw new InvalidOperationException($"Ten levels have lifted him from {before} to {after} only.");
    }

    static int Look(Visitor visitor, string name)
    {
        visitor.Press("Ranks", 1);
        visitor.Photograph(name);
        return visitor.Run(static () => LeaderboardDataHelper.Known(Group.Players, SubGroup.Local)!.Mine!.Rank);
    }

    [Stop("ranks-alone", 74, "--sign-in")]
    static void Alone(Visitor visitor)
    {
        visitor.InLobby(12);
        visitor.Rest();
        visitor.Faults.Next(Fault.Lost, "/talmor", 100);
        visitor.Press("Ranks", 1);
        visitor.Photograph("loading");
        visitor.Wait(14);
        visitor.Photograph("silent");
        visitor.Faults.Clear();
        visitor.WaitFor(static () => LeaderboardDataHelper.Known(Group.Players, SubGroup.Local) != null, 40);
        visitor.Wait(1);
        visitor.Photograph("back");
        visitor.Press("Friends", 1);
        visitor.Photograph("friends");
    }
}
