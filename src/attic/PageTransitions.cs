using System.Numerics;
using Glintmoor.Engine;
using Glintmoor.Engine.Ui;

namespace Glintmoor.Game.Attic;

/// <summary>Covers the stage while pages change. Half of the time goes to each page.</summary>
public abstract class PageTransition(float duration) : IPageTransition
{
    const int AboveAll = 25000;
    Canvas? cover;

    public float Duration { get; set; } = duration;
    protected double Half => Duration * .5;

    /// <summary>The object that covers the stage. It's made on first use, and switched off between changes.</summary>
    protected Canvas Cover
    {
        get
        {
            if (cover.Exists()) return cover;
            cover = new Canvas
            {
                Name = $"[{GetType().Name}]", Layer = SortingLayer.Popup, Order = AboveAll,
                Active = false, Survives = true,
            };
            World.Current.Add(cover);
            Furnish(cover);
            return cover;
        }
    }

    protected abstract void Furnish(Canvas cover);

    protected async Task Play(Tween tween)
    {
        Cover.Active = true;
        await tween;
        Cover.Active = false;
    }

    public abstract Task Close();
    public abstract Task Open();
    public Task TransitionOut(IPageHandler outPage) => Close();
    public Task TransitionIn(IPageHandler page) => Open();

    /// <summary>Destroys the cover.</summary>
    public void End() => SceneObject.Destroy(cover);
}

/// <summary>Fades to a plain colour, and from there to the new page.</summary>
public sealed class FadeTransition(float duration) : PageTransition(duration)
{
    readonly Shade image = new() { Name = "Image", Tint = Color.Black, Opacity = 0 };

    public Color FadeColor { get => image.Tint; set => image.Tint = value; }

    protected override void Furnish(Canvas cover) => cover.Add(image);

    Task Fade(float from, float to)
    {
        _ = Cover;
        image.Opacity = from;
        return Play(image.FadeTo(to, Half).SetEase(Ease.Linear));
    }

    public override Task Close() => Fade(0, 1);
    public override Task Open() => Fade(1, 0);
}

/// <summary>Closes a round hole over the old page, and opens it over the new one.</summary>
public sealed class SpotlightTransition(float duration) : PageTransition(duration)
{
    const int Radius = 300;
    static readonly Color MASKED = new(1, 1, 1, 1), TRANSPARENT = new(0, 0, 0, 0);

    /// <summary>The shape of the hole.</summary>
    public static readonly Sprite Circle = new() { Name = "iris", Size = new(2 * Radius), Bitmap = GetCircleTexture(Radius) };

    readonly Image mask = new() { Name = "Mask", Sprite = Circle, IsShown = false, TakesTouch = false };
    readonly Vector2 open = new(2 * Camera.Stage.Length()), closed = Vector2.Zero;

    protected override void Furnish(Canvas cover)
    {
        cover.Add(mask);
        cover.Add(new CutoutMaskUI { Name = "MaskBg", Mask = mask });
    }

    public static Bitmap GetCircleTexture(int radius)
    {
        var size = 2 * radius;
        var pixels = new byte[size * size * 4];
        for (var i = 0; i < size * size; i++)
        {
            float dx = radius - i % size, dy = radius - i / size;
            var color = radius * radius > dx * dx + dy * dy ? MASKED : TRANSPARENT;
            pixels.AsSpan(i * 4, 4).Fill((byte)(color.A * 255));
        }
        return new Bitmap(size, size, pixels);
    }

    Task Iris(Vector2 from, Vector2 to, Ease ease)
    {
        _ = Cover;
        mask.Size = from;
        return Play(mask.SizeTo(to, Half).SetEase(ease));
    }

    public override Task Close() => Iris(open, closed, Ease.OutQuad);
    public override Task Open() => Iris(closed, open, Ease.InQuad);
}

/// <summary>A black plane with a hole that has the shape and place of `Mask`.</summary>
public sealed class CutoutMaskUI : Engine.Ui.Plane
{
    readonly Hole hole = new();

    public CutoutMaskUI() => (Width, Height, Tint) = (Screen.Widest, 3000, Color.Black);

    public required Image Mask { get; init; }
    public override Cutout? Cutout { get => hole.In(this, Mask); set { } }
}
