using System.Numerics;

namespace Glintmoor.Engine;

/// <summary>A sprite in the world, centred on its pivot.</summary>
public class Picture : Visual
{
    /// <summary>World units that one stage unit of a sprite's size takes.</summary>
    public const float UnitsPerPixel = .01f;

    public Picture() { }
    public Picture(string sprite) => Sprite = Sprites.Find(sprite);

    public Sprite? Sprite { get; set; }

    /// <summary>0,0 is the lower left corner, 1,1 the upper right one.</summary>
    public Vector2 Pivot { get; set; } = new(.5f);

    /// <summary>Size in local units; the sprite's own size unless set.</summary>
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
