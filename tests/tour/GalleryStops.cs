using Glintmoor.Game.Devtools.Gallery;

namespace Glintmoor.Tour;

static class GalleryStops
{
    /// Every room: "./tour out --only gallery".
    [Stop("gallery", 90)]
    static void Gallery(Visitor visitor)
    {
        visitor.Show(Theatre.Template);
        foreach (var room in Theatre.RoomNames)
        {
            visitor.Wait(1.5);
            visitor.Photograph(room.ToLowerInvariant());
            visitor.Press("Next");
        }
    }
}
