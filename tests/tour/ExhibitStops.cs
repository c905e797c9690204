using Glintmoor.Engine;
using Glintmoor.Game.Devtools.Gallery;

namespace Glintmoor.Tour;

/// Films of every room while somebody tries each of its exhibits, also at a second visit.
static class ExhibitStops
{
    [Stop("exhibits", OnDemand = true)]
    static void Exhibits(Visitor visitor)
    {
        visitor.Show(Theatre.Scene);
        for (var visit = 1; visit <= 2; visit++)
            foreach (var room in Theatre.RoomNames)
            {
                var places = visitor.World.Run(() => visitor.World.Root.GetAllInChildren<Exhibit>().Select(static e => e.Bounds.Center).ToArray());
                foreach (var place in places)
                {
                    visitor.Drag(place + new System.Numerics.Vector2(30, 10), place + new System.Numerics.Vector2(-40, 20), .1);
                    visitor.Press(place.X, place.Y);
                }
                if (visit == 2) visitor.Film(room.ToLowerInvariant(), 8, .35);
                visitor.Press("Next");
            }
    }
}
