using Glintmoor.Engine;
using Glintmoor.Game.Monetization;
using Glintmoor.Game.Teams.Service;
using Glintmoor.Game.Teams.Service.Screens;

namespace Glintmoor.Tour;

/// Teams, from the first look to a team of one's own.
static class TeamStops
{
    [Stop("team-join", 64)]
    static void Join(Visitor visitor)
    {
        InTeams(visitor, 60);
        visitor.Photograph("list");
        Find(visitor, "Moss and");
        visitor.Photograph("found");
        visitor.Press("View");
        visitor.Wait(.6);
        visitor.Photograph("info");
        visitor.Press("Join");
        visitor.Wait(.6);
        visitor.Photograph("name");
        visitor.Type("Robin");
        visitor.Press("OK");
        visitor.Wait(1);
        visitor.Photograph("chat");
        visitor.Press("Chat");
        visitor.Type("Hello everybody!");
        visitor.Photograph("writing");
        visitor.Press(Key.Enter);
        visitor.Wait(1);
        visitor.Photograph("said");
        visitor.Wait(40);
        visitor.Photograph("answered");
        visitor.Press("TeamInfo");
        visitor.Wait(.6);
        visitor.Photograph("own");
        visitor.Press("Leave");
        visitor.Wait(.6);
        visitor.Photograph("question");
        visitor.Press("Red");
        visitor.Wait(1);
        visitor.Photograph("left");
    }

    [Stop("team-found", 65)]
    static void Found(Visitor visitor)
    {
        InTeams(visitor, 60);
        visitor.Press("SearchTab");
        visitor.Photograph("search");
        visitor.Press("CreateTab");
        visitor.Photograph("create");
        visitor.Press("Badge");
        visitor.Wait(.5);
        visitor.Photograph("badges");
        visitor.Press("Badge7");
        visitor.Press("TeamName");
        visitor.Type("Night Owls");
        visitor.Press("TeamDescription");
        visitor.Type("We play late, we share every trick, and nobody has to be quick.");
        visitor.Press("TypeUp");
        visitor.Press("LevelUp");
        visitor.Photograph("filled");
        visitor.Press("Create");
        visitor.Wait(.5);
        visitor.Type("Robin");
        visitor.Press("OK");
        visitor.Wait(1.5);
        visitor.Photograph("founded");
        visitor.Wait(70);
        visitor.Photograph("request");
    }

    internal static void Find(Visitor visitor, string team)
    {
        visitor.Press("SearchTab");
        visitor.Press("SearchText");
        visitor.Type(team);
        visitor.Press(Key.Enter);
        visitor.Wait(.6);
    }

    /// With so many levels cleared, on the teams' page.
    internal static void InTeams(Visitor visitor, int levels)
    {
        StoreStops.InLobby(visitor, levels);
        StoreStops.SendGreetingsAway(visitor);
        visitor.World.Run(static () => Trade.Give([new(1200) { Where = "tour" }]));
        visitor.Press("Team");
        visitor.WaitFor(static () => TeamDBController.Instance.IsKnown);
        visitor.Wait(1);
    }
}
