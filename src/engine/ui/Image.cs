using System.Numerics;

namespace Glintmoor.Engine.Ui;

public enum FillDirection { None, LeftToRight, RightToLeft, BottomToTop, TopToBottom }

/// <summary>A sprite, stretched to the image's rectangle. Without a size the image is as large as the sprite.</summary>
public class Image : Element
{
    public Image() => TakesTouch = true;
    public Image(string sprite) : this() => Sprite = Sprites.Find(sprite);

    public Sprite? Sprite
    {
        get;
        set
        {
            if (field == value) return;
            field = value;
            Redescribe();
        }
    }

    /// <summary>Keeps the sprite's proportions inside the rectangle.</summary>
    public bool KeepsAspect { get; set; }

    /// <summary>How much of the picture shows, from 0 to 1.</summary>
    public float Fill { get; set; } = 1;
    public FillDirection FillFrom { get; set; }

    /// <summary>True for art as wide as scenery whose left and right edges fit together: in wide windows it's repeated, not mirrored.</summary>
    public bool IsEndless { get; init; }

    protected override Vector2 PreferredSize => Sprite?.Size ?? default;

    /// <summary>Where the picture really stands.</summary>
    protected Box PictureBounds
    {
        get
        {
            var box = LocalBounds;
            if (!KeepsAspect || Sprite == null) return box;
            var scale = Math.Min(box.Width / Sprite.Size.X, box.Height / Sprite.Size.Y);
            return Box.Around(box.Center, Sprite.Size * scale);
        }
    }

    protected internal override void Draw(Painter painter)
    {
        if (Sprite == null) return;
        if (Sprite.Size.X > 3 * Engine.Camera.Stage.X) GoOn(painter, Sprite);
        if (FillFrom == FillDirection.None || Fill >= 1) painter.Sprite(Sprite, PictureBounds, Tint);
        else if (Fill > 0) painter.SpritePart(Sprite, PictureBounds, Shown, Tint);
    }

    // Scenery goes on for windows of any shape: mirrored on both sides, and if it's as high as the stage
    // in the colours of its edge above and below.
    void GoOn(Painter painter, Sprite scenery)
    {
        var box = PictureBounds;
        Repeat(painter, scenery, box with { X = box.X - box.Width });
        Repeat(painter, scenery, box with { X = box.Right });
        if (scenery.Size.Y < Engine.Camera.Stage.Y) return;
        DrawOut(painter, scenery, box, box.Top, box.Top + box.Height, 0);
        DrawOut(painter, scenery, box, box.Y, box.Y - box.Height, 1);
    }

    void Repeat(Painter painter, Sprite scenery, Box box)
    {
        var (left, right) = IsEndless ? (box.X, box.Right) : (box.Right, box.X);
        painter.Sprite(scenery, new Corners(new(left, box.Y), new(left, box.Top), new(right, box.Top), new(right, box.Y)), Tint);
    }

    // Extends the scenery's upper or lower edge. Details at the edge, such as a path, fade into the colour at the stage's corner.
    void DrawOut(Painter painter, Sprite scenery, Box box, float from, float to, float row)
    {
        const float corner = .38f, fades = .045f;
        Strip(to, corner, corner, Color.White);
        Strip(from + (to - from) * fades, 0, 1, Color.White with { A = 0 });

        void Strip(float end, float left, float right, Color last) => painter.Mesh(
            scenery,
            [
                new(new(box.X, from), new(left, row), Color.White), new(new(box.Right, from), new(right, row), Color.White),
                new(new(box.Right, end), new(right, row), last), new(new(box.X, end), new(left, row), last),
            ],
            [0, 1, 2, 0, 2, 3], Tint);
    }

    Box Shown => FillFrom switch
    {
        FillDirection.LeftToRight => new(0, 0, Fill, 1),
        FillDirection.RightToLeft => new(1 - Fill, 0, Fill, 1),
        FillDirection.BottomToTop => new(0, 0, 1, Fill),
        _ => new(0, 1 - Fill, 1, Fill),
    };
}

/// <summary>A plain colour.</summary>
public class Plane : Element
{
    public Plane() => TakesTouch = true;

    protected internal override void Draw(Painter painter) => painter.Fill(LocalBounds, Tint);
}
