/*
 * Gives the Buttons room its exhibits, which are an empty array.
 */
namespace Glintmoor.Game.Devtools.Gallery.Rooms;

static class ButtonsRoom
{
    public static Exhibit[] Exhibits => [];
}
