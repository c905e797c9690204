using Glintmoor.Engine;
using Glintmoor.Services;

namespace Glintmoor.Tour;

/// Where a player stands among all others.
static class RankStops
{
    [Stop("ranks", 72)]
    static void Ranks(Visitor visitor)
    {
        StoreStops.InLobby(visitor, 12);
        StoreStops.SendGreetingsAway(visitor);
        visitor.Press("Ranks", .1);
        visitor.Film("opening", 16, .05);
        visitor.Wait(1);
        visitor.Photograph("country");
        visitor.Drag(new(320, 500), new(320, 900));
        visitor.Wait(.5);
        visitor.Photograph("scrolled");
        visitor.Scroll(-200);
        visitor.Wait(.5);
        visitor.Photograph("end");
        visitor.Press("World");
        visitor.Wait(.5);
        visitor.Photograph("world");
        visitor.Press(320, 764);
        visitor.Photograph("bubble");
        visitor.Press("VisitTeam", 1);
        visitor.Photograph("team");
        visitor.Press("Close", .6);
        visitor.Press("Teams", .6);
        visitor.Photograph("teams");
        visitor.Press("World", .6);
        visitor.Photograph("teams-world");
    }
}
