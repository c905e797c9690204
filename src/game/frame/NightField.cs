using Glintmoor.Engine;
using Glintmoor.Engine.Ui;

namespace Glintmoor.Game.Frame;

/// <summary>
/// The background of popups that fill the window: a strip of sky, and a dark field with glints.
/// It's made of small pictures, since a large one would delay the popup.
/// </summary>
public static class NightField
{
    public static IEnumerable<Element> Make() =>
    [
        new Image("pass-field") { X = 0, Top = 256, Width = Screen.Widest, Height = 880 },
        new Plane { X = 0, Top = 1134, Bottom = 0, Width = Screen.Widest, Tint = "#2b1f70", TakesTouch = false },
        new Glints { Stretch = true, Opacity = .16f },
        new Image("pass-sky") { X = 0, Top = 0 },
    ];

    /// <summary>Keeps a page as high as the window, but at least as high as the stage.</summary>
    public sealed class Tall : Component
    {
        protected override void OnEnable() => OnUpdate();
        protected override void OnUpdate()
        {
            var height = MathF.Max(Camera.Stage.Y, Screen.Current.Size.Y);
            if (Object is Element page && page.Height != height) page.Height = height;
        }
    }

    // Glints scattered over the width of a background picture, and repeated on either side for wider windows.
    sealed class Glints : Element
    {
        const int Count = 46, Wide = 2272;
        readonly Sprite? glint = Sprites.Find("pass-glint");

        protected override void Draw(Painter painter)
        {
            if (glint == null) return;
            var stage = LocalBounds;
            for (var i = 0; i < Count; i++)
            {
                var size = 15 + i % 3 * 8;
                var (x, y) = (stage.Center.X - Wide / 2 + i * 397 % Wide, stage.Top - 410 - i * 211 % 690 - size);
                for (var side = -1; side <= 1; side++) painter.Sprite(glint, new Box(x + side * Wide, y, size, size), Color.White);
            }
        }
    }
}
