/*
 * Gives the Letters room its exhibits, which are an empty array.
 */
namespace Glintmoor.Game.Devtools.Gallery.Rooms;

static class LettersRoom
{
    public static Exhibit[] Exhibits => [];
}
