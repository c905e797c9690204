/*
 * Gives the Lists room its exhibits, which are an empty array.
 */
namespace Glintmoor.Game.Devtools.Gallery.Rooms;

static class ListsRoom
{
    public static Exhibit[] Exhibits => [];
}
