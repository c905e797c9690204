/*
 * Gives the Device room its exhibits, which are an empty array.
 */
namespace Glintmoor.Game.Devtools.Gallery.Rooms;

static class DeviceRoom
{
    public static Exhibit[] Exhibits => [];
}
