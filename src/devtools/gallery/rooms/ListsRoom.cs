namespace Glintmoor.Game.Devtools.Gallery.Rooms;

static class ListsRoom
{
    public static Exhibit[] Exhibits =>
    [
        new ListInPager(),
        new PagesOfAnyWidth(),
        new NeighboursAllAround(),
        new LevelPages(),
        new BorrowedJewels(),
        new CalledByName(),
    ];
}
