using System.Numerics;
using Glintmoor.Engine;

namespace Glintmoor.Game.Attic.Older;

/// <summary>Keeps an object of the world at its edge of the screen, even if the screen has another shape than it was designed for.</summary>
public sealed class GUIAnchor2 : Component
{
    const float Portrait = 2f / 3, Landscape = 1.5f;
    Vector2 position, localScale;

    /// <summary>Limits of the screen's width divided by its height. Beyond them the object stays where it is.</summary>
    public readonly record struct Range(float min, float max)
    {
        public override string ToString() => $"min({min}), max({max})";
    }

    public readonly record struct Anchor(bool left, bool right, bool top, bool bottom);

    /// <summary>How the object's size follows the screen's shape. The ORTH values only count on screens narrower than designed.</summary>
    public enum eScaleType { NONE, ALL, HORIZON, ORTH_ALL, ORTH_HORIZON }

    public Camera? viewCamera { get; init; }
    public Range range { get; init; } = new(0, 2);
    public Anchor anchor { get; init; }
    public eScaleType scale { get; init; }
    public float rate { get; init; } = 1;

    protected override void OnWake()
    {
        (position, localScale) = (Object.WorldPosition, Object.Scale);
        Align((viewCamera ?? Cameras.Main).Aspect);
    }

    /// <summary>Places the object for a screen that is `aspect` times as wide as high.</summary>
    public void Align(float aspect)
    {
        var design = aspect > 1 ? Landscape : Portrait;
        (Object.WorldPosition, Object.Scale) = (position, localScale);
        if (aspect == design || aspect <= range.min || aspect >= range.max) return;
        var camera = viewCamera ?? Cameras.Main;
        var (place, size, middle) = (position, localScale, camera.WorldPosition);
        place.X = (anchor.left, anchor.right) switch
        {
            (true, true) => rate * (position.X - middle.X) * aspect / design + middle.X,
            (true, false) => position.X + rate * camera.HalfHeight * (design - aspect),
            (false, true) => position.X - rate * camera.HalfHeight * (design - aspect),
            _ => position.X,
        };
        if (scale == eScaleType.ALL) size *= rate * aspect / design;
        if (scale == eScaleType.HORIZON) size.X *= rate * aspect / design;
        if (aspect < design) (place.Y, size) = Upright(position.Y, size, design / aspect, middle.Y, camera.HalfHeight);
        (Object.WorldPosition, Object.Scale) = (place, size);
    }

    // Vertical place and size on a screen narrower than designed, which shows more above and below.
    (float, Vector2) Upright(float y, Vector2 size, float more, float middle, float half)
    {
        if (scale == eScaleType.ORTH_ALL) size *= more * rate;
        if (scale == eScaleType.ORTH_HORIZON) size.Y *= more * rate;
        return ((anchor.top, anchor.bottom) switch
        {
            (true, true) => rate * (y - middle) * more + middle,
            (true, false) => y + (more - 1) * half * rate,
            (false, true) => y - (more - 1) * half * rate,
            _ => y,
        }, size);
    }
}
