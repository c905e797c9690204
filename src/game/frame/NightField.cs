using Glintmoor.Engine.Ui;

namespace Glintmoor.Game.Frame;

/// The ground of screens that fill the window: a strip of sky, and a dark field
/// with glints. Made of small pictures, so that it opens without a hitch.
public static class NightField
{
    const float Beside = 816, Width = 640 + 2 * Beside;

    public static IEnumerable<Element> Make() =>
    [
        new Image("pass-field") { X = 0, Bottom = 0, Width = Width, Height = 880 },
        .. Enumerable.Range(0, 46).Select(static i =>
            new Image("pass-glint")
            {
                Left = i * 397 % (int)Width - Beside, Top = 410 + i * 211 % 690,
                Width = 15 + i % 3 * 8, Height = 15 + i % 3 * 8, Opacity = .16f, TakesTouch = false,
            }),
        new Image("pass-sky") { X = 0, Top = 0, TakesTouch = false },
    ];
}
