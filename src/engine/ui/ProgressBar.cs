namespace Glintmoor.Engine.Ui;

/// <summary>A bar that fills from the left.</summary>
public sealed class ProgressBar : Element
{
    const float rim = 6;
    readonly Image fill;
    readonly float least;
    float part;

    public ProgressBar(string track = "bar-track", string fillSprite = "bar-fill")
    {
        var image = new Image(track) { Stretch = true, TakesTouch = false };
        least = image.Sprite?.Size.Y ?? 0;
        Height = least;
        Add(image);
        Add(fill = new Image(fillSprite) { Left = 0, Top = 0, Bottom = 0, Width = 0, Opacity = 0, TakesTouch = false });
    }

    /// <summary>From 0 to 1.</summary>
    public float Value
    {
        get => part;
        set
        {
            part = Math.Clamp(value, 0, 1);
            Show();
        }
    }

    /// <summary>Where the filling ends, from the left edge, when so much is full.</summary>
    public float TipAt(float part) => least + (Size.X - least) * part - rim;

    void Show()
    {
        fill.Opacity = part > 0 ? 1 : 0;
        fill.Width = TipAt(part) + rim;
    }

    protected override void Resized() => Show();
}
