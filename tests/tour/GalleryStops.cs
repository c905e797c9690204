/*
 * Leads through the gallery's rooms, in one stop from first to last and in the other as a short
 * visit from a running level. Both wait until a change of scene is over before they go on to
 * another room. The visit moves in the level before and after, with the same robot.
 */
using Glintmoor.Engine;
using Glintmoor.Game.Attic.Legacy;
using Glintmoor.Game.Devtools.Gallery;

namespace Glintmoor.Tour;

static class GalleryStops
{
    // Every room: "./tour out --only gallery".
    [Stop("gallery", 90, "--developer")]
    static void Gallery(Visitor visitor)
    {
        visitor.Show(Theatre.Template);
        foreach (var room in Theatre.RoomNames)
        {
            // The name alone isn't enough, as the scene may still be changing when it already
            // matches.
            visitor.WaitFor(() => Scene.CurrentScene()?.Name == room && !Scene.IsSceneChanging);
            visitor.Wait(2.2);
            visitor.Photograph(room.ToLowerInvariant());
            visitor.Press("Next");
        }
    }

    // A developer visits the gallery in the middle of a level, and the game then goes on as if nothing had happened.
    [Stop("gallery-visit", 91, "--developer", "--level=12")]
    static void Visit(Visitor visitor)
    {
        var robot = Robot.InLevel(visitor);
        robot.Move(1);
        robot.WaitForBoard();
        visitor.Photograph("before");
        visitor.Hold(Input.SecondaryButton, .6);
        visitor.Press("GalleryTab");
        visitor.Photograph("tab");
        // Pressed without a wait, so that the film starts with the change itself.
        visitor.Press("GalleryButtons", 0);
        visitor.Film("in", 24, .15);
        visitor.Press("Programme", .2);
        visitor.Film("programme", 8, .12);
        visitor.Press("ToMotion", 0);
        visitor.Film("way", 16, .1);
        visitor.WaitFor(static () => !Scene.IsSceneChanging);
        visitor.Press("About");
        visitor.Wait(1);
        visitor.Photograph("leaflet");
        visitor.Press("CloseLeaflet");
        visitor.Wait(1);
        visitor.Press("Leave", 0);
        visitor.Film("out", 24, .15);
        visitor.Photograph("after");
        // A further move after the return shows that the board still takes input and comes to
        // rest.
        robot.Move(1);
        robot.WaitForBoard();
        visitor.Photograph("on");
    }
}
