using System.Collections.Concurrent;
using System.Numerics;

namespace Glintmoor.Engine;

public enum InputKind { PointerMove, PointerDown, PointerUp, PointerLeave, Wheel, KeyDown, KeyUp, Text, Compose }

/// <summary>One event of the mouse or the keyboard. `Position` is in stage units or, for the wheel, how far it was turned.</summary>
public readonly record struct InputEvent(
    InputKind Kind, Vector2 Position = default, int Button = 0, Key Key = Key.None, string? Text = null);

public enum Key
{
    None, Escape, Enter, Tab, Space, Backspace, Delete, Left, Right, Up, Down, Home, End, PageUp, PageDown, Shift, Control, Alt,
    A, B, C, D, E, F, G, H, I, J, K, L, M, N, O, P, Q, R, S, T, U, V, W, X, Y, Z,
    D0, D1, D2, D3, D4, D5, D6, D7, D8, D9, LeftBracket, RightBracket,
    F1, F2, F3, F4, F5, F6, F7, F8, F9, F10, F11, F12,
}

/// <summary>Mouse and keys of a world. The window (or a test) reports, each tick takes what has come.</summary>
public sealed class Input
{
    readonly ConcurrentQueue<InputEvent> reported = new();
    readonly HashSet<Key> held = [], pressed = [], released = [], used = [];
    readonly List<object> claims = [];
    int buttons;

    public Input() => World.Current.Scheduler.InputStep += Step;

    public static Input Current => World.Current.Get<Input>();

    /// <summary>Every event of this tick, in order, before updates run.</summary>
    public event Action<InputEvent>? Happened;

    /// <summary>After the last event of each tick.</summary>
    public event Action? Settled;

    public Vector2 Pointer { get; private set; }
    public bool IsPointerDown => (buttons & 1) != 0;

    /// <summary>The mouse's other button, which only developers use.</summary>
    public bool IsSecondaryDown => (buttons & 1 << SecondaryButton) != 0;
    public const int SecondaryButton = 3;

    /// <summary>How many mouse buttons are held.</summary>
    public int TouchCount => BitOperations.PopCount((uint)buttons);

    /// <summary>While a text field has the focus, or a dialog stands in front, hot keys rest.</summary>
    public bool IsTyping => claims.Count > 0;

    /// <summary>Gives the keys to `who`. After `Release` they go back to the object that had claimed them before.</summary>
    public void Claim(object who)
    {
        Release(who);
        claims.Add(who);
    }

    public void Release(object who) => claims.Remove(who);
    public bool HasKeys(object who) => claims.Count > 0 && claims[^1] == who;

    /// <summary>Where the caret stands on the stage: input methods show their suggestions there.</summary>
    public Vector2 Caret { get; set; }

    public void Report(in InputEvent happened) => reported.Enqueue(happened);

    public bool IsAnyKeyDown => pressed.Count > 0;
    public bool IsKeyDown(Key key) => pressed.Contains(key);
    public bool IsKeyHeld(Key key) => held.Contains(key);
    public bool IsKeyUp(Key key) => released.Contains(key);

    /// <summary>Marks a key press as handled: nothing else sees this press any more, nor the key's release.</summary>
    public void Use(Key key)
    {
        if (!held.Remove(key)) return;
        pressed.Remove(key);
        used.Add(key);
    }

    void Step()
    {
        if (pressed.Count > 0) pressed.Clear();
        if (released.Count > 0) released.Clear();
        while (reported.TryDequeue(out var happened))
        {
            Keep(happened);
            if (Happened is not { } listeners) continue;
            try { listeners(happened); }
            catch (Exception e) { Log.Exception(e); }
        }
        Settled?.Invoke();
    }

    void Keep(in InputEvent happened)
    {
        switch (happened.Kind)
        {
            case InputKind.KeyUp when used.Remove(happened.Key): break;
            case InputKind.KeyDown when !used.Contains(happened.Key) && held.Add(happened.Key): pressed.Add(happened.Key); break;
            case InputKind.KeyUp when held.Remove(happened.Key): released.Add(happened.Key); break;
            case InputKind.PointerMove or InputKind.PointerDown or InputKind.PointerUp:
                Pointer = happened.Position;
                var button = happened.Button <= 1 ? 1 : 1 << happened.Button;
                if (happened.Kind == InputKind.PointerDown) buttons |= button;
                if (happened.Kind == InputKind.PointerUp) buttons &= ~button;
                break;
        }
    }
}
