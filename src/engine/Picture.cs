using System.Numerics;

namespace Glintmoor.Engine;

/// A sprite in the world, centred on its pivot.
public class Picture : Visual
{
    /// World units that one stage unit of a sprite's size takes.
    public const float UnitsPerPixel = .01f;

    public Picture() { }
    public Picture(string sprite) => Sprite = Sprites.Find(sprite);

    public Sprite? Sprite { get; set; }

    /// 0,0 is the lower left corner, 1,1 the upper right one.
    public Vector2 Pivot { get; set; } = new(.5f);

    /// Size in local units; the sprite's own size unless set.
    public Vector2 Size
    {
        get => size ?? (Sprite?.Size ?? default) * UnitsPerPixel;
        set => size = value;
    }
    Vector2? size;

    public override Box LocalBounds
    {
        get
        {
            var s = Size;
            return new(-Pivot.X * s.X, -Pivot.Y * s.Y, s.X, s.Y);
        }
    }

    protected internal override void Draw(Painter painter)
    {
        if (Sprite != null) painter.Sprite(Sprite, LocalBounds, Tint, UnitsPerPixel);
    }
}
