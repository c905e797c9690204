/*
 * Gives the Gestures room its exhibits, which are an empty array.
 */
namespace Glintmoor.Game.Devtools.Gallery.Rooms;

static class GesturesRoom
{
    public static Exhibit[] Exhibits => [];
}
