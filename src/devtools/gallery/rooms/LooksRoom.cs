/*
 * Gives one gallery room its exhibits, newly built at each read of the list.
 */
namespace Glintmoor.Game.Devtools.Gallery.Rooms;

static class LooksRoom
{
    public static Exhibit[] Exhibits =>
    [
        new SeasonalPostcard(),
        new ThemedButton(),
        new MaterialsByName(),
        new OneNameManyPictures(),
        new DressedForTheLevel(),
        new CutToWhatIsSeen(),
    ];
}
