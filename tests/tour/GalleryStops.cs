using Glintmoor.Game.Devtools.Gallery;
using Glintmoor.Game.Navigation.Legacy;

namespace Glintmoor.Tour;

static class GalleryStops
{
    /// Every room: "./tour out --only gallery".
    [Stop("gallery", 90, "--developer")]
    static void Gallery(Visitor visitor)
    {
        visitor.Show(Theatre.Template);
        foreach (var room in Theatre.RoomNames)
        {
            visitor.WaitFor(() => Scene.CurrentScene()?.Name == room && !Scene.IsSceneChanging);
            visitor.Wait(2.2);
            visitor.Photograph(room.ToLowerInvariant());
            visitor.Press("Next");
        }
    }
}
