using Glintmoor.Engine;

namespace Glintmoor.Game.Devtools.CheatPad;

/// <summary>Calls `onGestureAccepted` once a gesture was held for `gestureSecond` seconds of real time. It must end before it counts again.</summary>
public abstract class BaseGestureDetector : Component
{
    public float gestureSecond { get; init; } = .5f;
    public Action? onGestureAccepted { get; set; }
    double gestureElapsed;
    bool gestureAccepted;

    protected abstract bool HasGestureInput();

    protected override void OnUpdate()
    {
        if (!HasGestureInput())
        {
            (gestureAccepted, gestureElapsed) = (false, 0);
            return;
        }
        gestureElapsed += World.Clock.RealDelta;
        if (gestureAccepted || gestureElapsed <= gestureSecond) return;
        gestureAccepted = true;
        onGestureAccepted?.Invoke();
    }

    protected override void OnDisable() => (gestureAccepted, gestureElapsed) = (false, 0);
}

/// <summary>Accepts more touches than `gestureTouchCount`. Each mouse button that is held counts as one.</summary>
public sealed class MultiTouchGestureDetector : BaseGestureDetector
{
    public int gestureTouchCount { get; init; } = 2;
    protected override bool HasGestureInput() => Input.Current.TouchCount > gestureTouchCount;
}

public sealed class RightClickGestureDetector : BaseGestureDetector
{
    protected override bool HasGestureInput() => Input.Current.IsSecondaryDown;
}

/// <summary>Accepts the left and right mouse button together.</summary>
public sealed class CheatInputDetector : BaseGestureDetector
{
    protected override bool HasGestureInput() => Input.Current is { IsPointerDown: true, IsSecondaryDown: true };
    public static void OnCheatPanelActive() => CheatPadManager.Instance.OnGestureAccepted();
}
