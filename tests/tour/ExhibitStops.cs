/*
 * Goes through the gallery twice and drags, clicks and closes whatever each room offers. The
 * places to click are collected once per room, before the first click, and `PutAway` clears the
 * stage after each. The second round shows whether a room still works after it has been left.
 */
using Glintmoor.Engine;
using Glintmoor.Engine.Ui;
using Glintmoor.Game.Attic.Legacy;
using Glintmoor.Game.Devtools.Gallery;

namespace Glintmoor.Tour;

/// <summary>Films every room of the gallery while each of its exhibits is tried, also at a second visit.</summary>
static class ExhibitStops
{
    [Stop("exhibits", 90, "--developer", OnDemand = true)]
    static void Exhibits(Visitor visitor)
    {
        visitor.Show(Theatre.Template);
        for (var visit = 1; visit <= 2; visit++)
            foreach (var room in Theatre.RoomNames)
            {
                visitor.WaitFor(() => Scene.CurrentScene()?.Name == room && !Scene.IsSceneChanging);
                visitor.Wait(.5);
                // Lists each exhibit's own centre, followed by those of its buttons: an exhibit
                // with two buttons gives three places.
                var places = visitor.Run(() => visitor.World.Root.GetAllInChildren<Exhibit>()
                    .SelectMany(static e => e.GetAllInChildren<IconButton>().Select(static b => b.Bounds.Center).Prepend(e.Bounds.Center))
                    .ToArray());
                foreach (var place in places)
                {
                    visitor.Drag(place + new System.Numerics.Vector2(30, 10), place + new System.Numerics.Vector2(-40, 20), .1);
                    visitor.Press(place.X, place.Y);
                    PutAway(visitor);
                }
                if (visit == 2) visitor.Film(room.ToLowerInvariant(), 8, .35);
                // After the last room this has to lead back to the first, where the second visit
                // begins.
                visitor.Press("Next");
            }
    }

    // Closes what an exhibit has opened over the stage.
    static void PutAway(Visitor visitor)
    {
        visitor.Wait(.5);
        foreach (var answer in (string[])["Allow", "OK"])
            if (visitor.Find(answer) != null) visitor.Press(answer);
        // Asks for the popup's name again after each closing, as another may lie beneath it.
        while (visitor.Run(static () => Scene.CurrentPopup()?.Name) is { } popup)
        {
            visitor.Run(() => Scene.ClosePopup(popup));
            visitor.Wait(1);
        }
        visitor.WaitFor(static () => !Scene.IsLocked);
    }
}
