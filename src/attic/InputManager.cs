/*
 * Turns the polled pointer and back key into events, and pointer strokes into actions. In each
 * frame while the game's time runs, InputManager compares the pointer with what it saw last,
 * raises the matching events, then checks the back key. InputPatternManager listens for down, drag
 * and up: it collects the numbers of the spots passed as a string and, on release, runs the action
 * registered under it. Listeners and registered actions are looked up through the current World,
 * not held in static fields.
 */
using System.Numerics;
using Glintmoor.Engine;

namespace Glintmoor.Game.Attic;

/// <summary>
/// Raises events once a frame for what the pointer does anywhere on the stage, and when the back key is released.
/// It raises none while the game's time stands still.
/// </summary>
public sealed class InputManager : SingletonComponent<InputManager>
{
    const float timeEscapeInterval = .6f;
    static State state => World.Current.Get<State>();

    /// <summary>This event and the next three pass a position in stage units.</summary>
    public static event Action<Vector2> onMouseDown { add => state.Down += value; remove => state.Down -= value; }
    public static event Action<Vector2> onMouseUp { add => state.Up += value; remove => state.Up -= value; }
    public static event Action<Vector2> onMousePress { add => state.Press += value; remove => state.Press -= value; }
    public static event Action<Vector2> onMouseDrag { add => state.Drag += value; remove => state.Drag -= value; }
    public static event Action onEscape { add => state.Escape += value; remove => state.Escape -= value; }

    bool buttonDown;
    Vector2 mousePosition;
    double timeEscape;

    /// <summary>Ignores the back key for the next `timeEscapeInterval` seconds.</summary>
    public void ResetAndroidEscapeKeyState() => timeEscape = World.Clock.Time;

    protected override void OnUpdate()
    {
        // A press or release during a standstill isn't lost if it still holds afterwards:
        // buttonDown keeps its old value, so the first running frame sees the difference.
        if (World.Clock.Scale <= 0) return;
        FollowPointer();
        if (CheckAndroidEscapeKeyState()) state.Escape?.Invoke();
    }

    void FollowPointer()
    {
        var (input, before) = (Input.Current, mousePosition);
        var isDown = input.IsPointerDown;
        if (!isDown && !buttonDown) return;
        mousePosition = input.Pointer;
        if (isDown != buttonDown)
        {
            buttonDown = isDown;
            // Makes both positions equal, so the frame of a press raises no drag from where the
            // pointer was last released.
            before = mousePosition;
            (isDown ? state.Down : state.Up)?.Invoke(mousePosition);
        }
        if (!isDown) return;
        // Press gets the last known position and Drag the new one: moving from (10, 10) to (14,
        // 10) raises Press with (10, 10), then Drag with (14, 10).
        state.Press?.Invoke(before);
        if (before != mousePosition) state.Drag?.Invoke(mousePosition);
    }

    /// <summary>
    /// Accepting a release restarts the wait, so a second call in the same frame returns false.
    /// Code that calls this before OnUpdate takes the release away from onEscape.
    /// </summary>
    public bool CheckAndroidEscapeKeyState()
    {
        if (Input.Current.IsTyping || !Input.Current.IsKeyUp(Key.Escape) || World.Clock.Time - timeEscape <= timeEscapeInterval)
            return false;
        ResetAndroidEscapeKeyState();
        return true;
    }

    sealed class State
    {
        public Action<Vector2>? Down, Up, Press, Drag;
        public Action? Escape;
    }
}

/// <summary>Recognises what is drawn over three by three spots of the screen: 1 to 3 along the bottom, 7 to 9 along the top.</summary>
public sealed class InputPatternManager : SingletonComponent<InputPatternManager>
{
    static Dictionary<string, Action> map => World.Current.Get<State>().Map;

    public Camera? viewCamera { get; set; }
    int patternIndex = -1;

    /// <summary>The spots passed so far.</summary>
    public string pattern { get; private set; } = "";

    public static void RegisterPattern(string pattern, Action action)
    {
        if (IsWhole(pattern, action)) map.TryAdd(pattern, action);
    }

    public static void UnRegisterPattern(string pattern, Action action)
    {
        // TryAdd keeps the first action of a pattern, so a caller whose own action was turned down
        // must not remove the one that is there.
        if (IsWhole(pattern, action) && map.GetValueOrDefault(pattern) == action) map.Remove(pattern);
    }

    static bool IsWhole(string pattern, Action action)
    {
        var isWhole = !string.IsNullOrEmpty(pattern) && action != null;
        Debugger.Assert(isWhole);
        return isWhole;
    }

    protected override void OnStart()
    {
        InputManager.Instance.Idle();
        InputManager.onMouseDown += Begin;
        InputManager.onMouseDrag += Follow;
        InputManager.onMouseUp += Finish;
    }

    protected override void OnDestroy()
    {
        InputManager.onMouseDown -= Begin;
        InputManager.onMouseDrag -= Follow;
        InputManager.onMouseUp -= Finish;
    }

    /// <summary>The number of the spot at a position in stage units, or -1 between the spots.</summary>
    public int PatternIndex(Vector2 position)
    {
        var camera = viewCamera.OrNone() ?? Cameras.Main;
        var half = new Vector2(camera.HalfHeight * camera.Aspect, camera.HalfHeight);
        var at = camera.ToWorldPoint(position) - camera.WorldPosition;
        static int Third(float place, float half) => place < -half / 3 ? -1 : place < half / 3 ? 0 : 1;
        var (column, row) = (Third(at.X, half.X), Third(at.Y, half.Y));
        var middle = new Vector2(column, row) * half * 2 / 3;
        // Half sizes of (6, 3) put the middles 4 apart across and 2 apart upwards, each with a
        // radius of .9. A point at (4.5, 2.3) falls in column 1, row 1, lies about .58 from (4, 2)
        // and gives 1 + 3 + 5 = 9.
        return Vector2.Distance(at, middle) < (half.X + half.Y) / 10 ? column + 3 * row + 5 : -1;
    }

    void Begin(Vector2 position)
    {
        // A stroke that begins between the spots leaves -1 here, which makes Follow and Finish
        // ignore it, even though pattern still holds the stroke before.
        patternIndex = PatternIndex(position);
        if (patternIndex != -1) pattern = patternIndex.ToString(System.Globalization.CultureInfo.InvariantCulture);
    }

    void Follow(Vector2 position)
    {
        if (patternIndex == -1 || PatternIndex(position) is var next && (next == -1 || next == patternIndex)) return;
        patternIndex = next;
        pattern += next;
    }

    void Finish(Vector2 position)
    {
        if (patternIndex != -1 && PatternIndex(position) != -1 && map.TryGetValue(pattern, out var action)) action();
    }

    sealed class State { public readonly Dictionary<string, Action> Map = []; }
}
