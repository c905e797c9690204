/*
 * Turns a press or drag into a number from `Min` to `Max`. Both go through `Follow` into `Value`,
 * whose setter moves bar and knob in `Show` before it calls `Changed`.
 */
namespace Glintmoor.Engine.Ui;

/// <summary>A value to drag; whole numbers if asked.</summary>
public sealed class Slider : Element, IPointerDown, IDrag
{
    readonly ProgressBar bar = new("gauge-track", "gauge-fill") { Left = 0, Right = 0 };
    readonly Image knob = new("slider-knob") { TakesTouch = false };
    float value;

    public Slider()
    {
        Height = 56;
        TakesTouch = true;
        Add(bar);
        Add(knob);
    }

    public float Min { get; init; }
    public float Max { get; init; } = 1;
    public bool IsWhole { get; init; }
    public Action<float>? Changed { get; set; }

    public float Value
    {
        // Limited here and not in the setter, since an initialiser may set `Min` and `Max` after the value.
        get => Math.Clamp(IsWhole ? MathF.Round(value) : value, Min, Max);
        set
        {
            var before = Value;
            this.value = value;
            // Compares what readers get, not the raw number: with `IsWhole`, going from 2.1 to 2.4
            // stays 2, so `Changed` isn't called.
            if (Value == before) return;
            Show();
            Changed?.Invoke(Value);
        }
    }

    float Part => Max > Min ? (Value - Min) / (Max - Min) : 0;

    void Show()
    {
        bar.Value = Part;
        knob.Position = new((Part - .5f) * (Size.X - 40), 0);
    }

    protected override void Resized() => Show();
    public void OnPointerDown(PointerEvent e) => Follow(e);
    public void OnDrag(PointerEvent e) => Follow(e);

    void Follow(PointerEvent e)
    {
        // Reverses the knob's placing in `Show`, with 20 units spared at either end: at width 400,
        // a local X of 90 gives (90 + 200 - 20) / 360 = .75.
        if (AnswersTouch) Value = Min + (Max - Min) * Math.Clamp((ToLocal(e.Position).X + Size.X / 2 - 20) / (Size.X - 40), 0, 1);
    }
}
