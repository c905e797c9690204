/*
 * Lists the button exhibits in a fixed order; each read of `Exhibits` builds new ones.
 */
namespace Glintmoor.Game.Devtools.Gallery.Rooms;

static class ButtonsRoom
{
    public static Exhibit[] Exhibits =>
    [
        new TintedButtons(),
        new SinkingCards(),
        new ShortPress(),
        new JellyPress(),
        new PinOnTheWorld(),
        new InFrontAndBehind(),
    ];
}
