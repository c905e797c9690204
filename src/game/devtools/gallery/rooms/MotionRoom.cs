/*
 * Gives the Motion room its exhibits, which are an empty array.
 */
namespace Glintmoor.Game.Devtools.Gallery.Rooms;

static class MotionRoom
{
    public static Exhibit[] Exhibits => [];
}
