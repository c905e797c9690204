/*
 * Gives the Looks room its exhibits, which are an empty array.
 */
namespace Glintmoor.Game.Devtools.Gallery.Rooms;

static class LooksRoom
{
    public static Exhibit[] Exhibits => [];
}
