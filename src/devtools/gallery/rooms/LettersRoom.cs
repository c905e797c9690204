namespace Glintmoor.Game.Devtools.Gallery.Rooms;

static class LettersRoom
{
    public static Exhibit[] Exhibits =>
    [
        new EveryLanguage(),
        new FiveLanguages(),
        new CurvedTitle(),
        new CountingNumber(),
        new FacesByName(),
        new StylesByName(),
    ];
}
