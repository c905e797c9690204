using System.Numerics;
using Glintmoor.Device;
using Glintmoor.Engine;
using Glintmoor.Engine.Ui;

namespace Glintmoor.Game.Attic;

/// <summary>Moves or resizes its element by the height of a notch above or a bar below. A desktop has neither, but developers can try it out.</summary>
public sealed class SimpleSafeArea : Component
{
    public enum Pivot { UpNotch, DownNotch }
    public enum Type { Move, Expand, Shrink }
    public enum TargetValue { Size, Offset }

    static State state => World.Current.Get<State>();
    Vector2 recordedPosition;
    float recordedHeight;

    public float sensitivity { get; init; } = 1;
    public Pivot move { get; init; }
    public Type type { get; init; }
    public TargetValue targetValue { get; init; }

    public static IReadOnlyList<SimpleSafeArea> AllSafeAreas => state.All;
    public static bool IsTesting => Profile.IsEnableCheat;

    public static float GlobalSensitivity { get => state.Sensitivity; set => Try(() => state.Sensitivity = value); }

    /// <summary>Height of the notch in pixels. `SizeDifferenceDown` is that of the bar. Only developers can change them.</summary>
    public static float SizeDifferenceUp { get => state.Up; set => Try(() => state.Up = value); }
    public static float SizeDifferenceDown { get => state.Down; set => Try(() => state.Down = value); }

    static void Try(Action change)
    {
        if (!IsTesting) return;
        change();
        foreach (var area in state.All) area.ApplyForce();
    }

    protected override void OnWake()
    {
        if (Object is Element element) (recordedPosition, recordedHeight) = (element.Position, element.Height);
        Apply();
        state.All.Add(this);
    }

    protected override void OnDestroy() => state.All.Remove(this);

    public void ApplyForce()
    {
        if (Object is Element element) Put(element, recordedPosition, recordedHeight);
        Apply();
    }

    /// <summary>Moves or resizes the element from where it is now. `ApplyForce` starts from its original place.</summary>
    public void Apply()
    {
        if (Object is not Element element) return;
        var isUp = move == Pivot.UpNotch;
        var difference = isUp ? SizeDifferenceUp : SizeDifferenceDown;
        var by = difference * Camera.Stage.Y / Phone.Current.ScreenSize.Y * sensitivity * GlobalSensitivity;
        if (by == 0) return;
        switch (type)
        {
            case Type.Move: element.Y += isUp ? -by : by; break;
            case Type.Expand: Grow(element, by, lowerEdge: isUp); break;
            case Type.Shrink: Grow(element, -by, lowerEdge: !isUp); break;
        }
    }

    // Makes the element higher by `by`: around its pivot, or at one edge only with `TargetValue.Offset`.
    void Grow(Element element, float by, bool lowerEdge)
    {
        var place = element.Position;
        if (targetValue == TargetValue.Offset) place.Y += lowerEdge ? -by * (1 - element.Pivot.Y) : by * element.Pivot.Y;
        Put(element, place, element.Height + by);
    }

    static void Put(Element element, Vector2 place, float height)
    {
        (element.Height, element.Position) = (height, place);
        if (MathF.Abs(element.Height - height) < .01f || element.Parent is not Element parent) return;
        // The element is stretched, so its height follows from its distances to the parent's edges.
        var bottom = place.Y - element.Pivot.Y * height + parent.Pivot.Y * parent.Height;
        (element.Bottom, element.Top) = (bottom, parent.Height - bottom - height);
    }

    sealed class State
    {
        public readonly List<SimpleSafeArea> All = [];
        public float Sensitivity = 1, Up, Down;
    }
}

/// <summary>Keeps its element away from notches and rounded corners, by a part of their height.</summary>
public sealed class MinMaxSafeArea : Component
{
    const float Part = .4f;

    /// <summary>How far to stay away from both edges of a screen with this safe area and height, in the same unit.</summary>
    public static (float Bottom, float Top) InsetsOf(Box safeArea, float screenHeight) =>
        (Part * safeArea.Y, Part * (screenHeight - safeArea.Top));

    protected override void OnWake() => ApplySafeArea();

    public void ApplySafeArea()
    {
        var (element, stage) = ((Element)Object, Camera.Stage);
        var (bottom, top) = InsetsOf(SafeArea ?? new Box(0, 0, stage.X, stage.Y), stage.Y);
        (element.Bottom, element.Top) = (bottom, top);
    }

    /// <summary>The part of the stage without notches. Null on a desktop, where all of the window is safe.</summary>
    public Box? SafeArea { get; set; }
}

/// <summary>Names the edge at which an element stands.</summary>
public sealed class SafeAreaControl : Component
{
    public enum Location { TOP, BOTTOM }
    public Location location { get; init; }
}

/// <summary>Makes its camera show the same width of the world on every screen.</summary>
public sealed class CameraSizeFitter : Component
{
    public int size { get; init; } = 10;

    protected override void OnWake() => Fit(Phone.Current.ScreenSize);

    /// <summary>Adapts the camera to a screen of this size.</summary>
    public void Fit(Vector2 screen) => ((Camera)Object).HalfHeight = size * (Camera.Stage.X / Camera.Stage.Y) / (screen.X / screen.Y);
}
