using Glintmoor.Engine;
using Glintmoor.Engine.Ui;

namespace Glintmoor.Game.Devtools.Editor;

/// <summary>A layer of a cell, or the picture from which cells copy it: a whole sprite or a part of one, turned and mirrored as it lies on the board.</summary>
public sealed class LEImage : Image
{
    public LEImage() => TakesTouch = false;

    public LEImage(string sprite, float turn = 0, Box? part = null, bool flip = false) : this()
    {
        Sprite = Sprites.Find(sprite);
        (Rotation, Part, Flip, KeepsAspect) = (turn, part, flip, part == null);
    }

    /// <summary>The part of the sprite that is shown, from 0,0 (lower left) to 1,1. Null shows all of it.</summary>
    public Box? Part { get; set; }

    /// <summary>Whether the picture is drawn upside down. Only works without `Part`.</summary>
    public bool Flip { get; set; }

    /// <summary>Shows the same picture as `from`, in this image's place. Null shows none.</summary>
    public void Take(LEImage? from)
    {
        if (from == null)
        {
            Clear();
            return;
        }
        Sprite = from.Sprite;
        Part = from.Part;
        Flip = from.Flip;
        Rotation = from.Rotation;
        Tint = from.Tint;
        KeepsAspect = from.KeepsAspect;
    }

    public void Clear() => (Sprite, Part, Flip, Rotation, Tint) = (null, null, false, 0, Color.White);

    public LEImage Copy()
    {
        var copy = new LEImage();
        copy.Take(this);
        return copy;
    }

    protected override void Draw(Painter painter)
    {
        if (Sprite == null) return;
        var box = PictureBounds;
        // The whole picture is larger than the cell by as much as the part is smaller than the picture.
        if (Part is { } part)
        {
            var (width, height) = (box.Width / part.Width, box.Height / part.Height);
            painter.SpritePart(Sprite, new Box(box.X - part.X * width, box.Y - part.Y * height, width, height), part, Tint);
        }
        else if (Flip) painter.Sprite(Sprite, new Corners(new(box.X, box.Top), box.Min, new(box.Right, box.Y), box.Max), Tint);
        else base.Draw(painter);
    }
}
