/*
 * Collects input and window events as SDL reports them. Watch registers Happened, which translates
 * each raw event by its type and puts the known ones into a queue, and TryTake hands them out in
 * order of arrival. KeyOf maps SDL's key symbols to the engine's keys, for ordinary key events as
 * well as for the full-screen shortcut.
 */
using System.Collections.Concurrent;
using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using Glintmoor.Engine;

namespace Glintmoor.Window;

enum WindowChange { Minimised, Restored, FocusGained, FocusLost, FullScreenAsked }

/// <summary>Raw events of the window library. Asking for the mouse's state once a frame would miss short clicks.</summary>
static unsafe class MachineEvents
{
    /// <summary>
    /// Concurrent because SDL may call a watch on the thread that adds the event, not only on the
    /// one that takes from here.
    /// </summary>
    static readonly ConcurrentQueue<RawEvent> events = new();

    /// <summary>
    /// Either Input or Change is set, never both. For KeyDown, Button carries SDL's repeat count,
    /// which is 0 for the first press.
    /// </summary>
    public readonly record struct RawEvent(
        InputKind? Input, WindowChange? Change,
        float X = 0, float Y = 0, int Button = 0, Key Key = Key.None, string? Text = null);

    /// <summary>
    /// Call it once: a second watch would queue each event twice.
    /// </summary>
    public static void Watch() => Sdl.Watch(&Happened);

    public static bool TryTake(out RawEvent happened) => events.TryDequeue(out happened);

    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    static int Happened(void* data, byte* e)
    {
        // The event's memory is only valid during the call, so all values are copied out here.
        int Int(int at) => *(int*)(e + at);
        float Float(int at) => *(float*)(e + at);
        string? Text() => Marshal.PtrToStringUTF8((nint)(e + 12));
        // The numbers are the event types of SDL 2 and the offsets of their fields.
        RawEvent? raw = *(uint*)e switch
        {
            0x400 => new(InputKind.PointerMove, null, Int(20), Int(24)),
            0x401 => new(InputKind.PointerDown, null, Int(20), Int(24), e[16]),
            0x402 => new(InputKind.PointerUp, null, Int(20), Int(24), e[16]),
            0x403 => new(InputKind.Wheel, null, Float(28), Float(32)),
            0x300 when AsksForFullScreen(e) => new(null, WindowChange.FullScreenAsked),
            0x300 => new(InputKind.KeyDown, null, Key: KeyOf(Int(20)), Button: e[13]),
            0x301 => new(InputKind.KeyUp, null, Key: KeyOf(Int(20))),
            0x302 => new(InputKind.Compose, null, Text: Text()),
            0x303 => new(InputKind.Text, null, Text: Text()),
            0x200 => e[12] switch
            {
                2 or 7 => new(null, WindowChange.Minimised),
                1 or 8 or 9 => new(null, WindowChange.Restored),
                11 => new(InputKind.PointerLeave, null),
                12 => new(null, WindowChange.FocusGained),
                13 => new(null, WindowChange.FocusLost),
                _ => null,
            },
            _ => null,
        };
        if (raw is { } known) events.Enqueue(known);
        // SDL ignores what a watch returns.
        return 0;
    }

    // F11, or Alt and Enter, pressed but not held.
    static bool AsksForFullScreen(byte* key)
    {
        // The bits of the left and the right Alt key together, so either will do.
        const ushort alt = 0x300;
        // A repeat fails here and goes on as an ordinary KeyDown.
        return key[13] == 0
            && (KeyOf(*(int*)(key + 20)) is Key.F11 || KeyOf(*(int*)(key + 20)) is Key.Enter && (*(ushort*)(key + 24) & alt) != 0);
    }

    static Key KeyOf(int symbol)
    {
        // SDL sets this bit for keys without a character and adds their scancode.
        const int scancode = 1 << 30;
        // Relies on consecutive members of Key: 'd' is 3 after 'a' and gives Key.A + 3. Likewise
        // scancode 68 gives Key.F1 + 10, which is F11.
        if (symbol is >= 'a' and <= 'z') return Key.A + (symbol - 'a');
        if (symbol is >= '0' and <= '9') return Key.D0 + (symbol - '0');
        if (symbol is >= scancode + 58 and <= scancode + 69) return Key.F1 + (symbol - scancode - 58);
        return symbol switch
        {
            27 => Key.Escape,
            13 or scancode + 88 => Key.Enter,
            9 => Key.Tab,
            32 => Key.Space,
            8 => Key.Backspace,
            127 => Key.Delete,
            '[' => Key.LeftBracket,
            ']' => Key.RightBracket,
            scancode + 80 => Key.Left,
            scancode + 79 => Key.Right,
            scancode + 82 => Key.Up,
            scancode + 81 => Key.Down,
            scancode + 74 => Key.Home,
            scancode + 77 => Key.End,
            scancode + 75 => Key.PageUp,
            scancode + 78 => Key.PageDown,
            scancode + 225 or scancode + 229 => Key.Shift,
            scancode + 224 or scancode + 228 => Key.Control,
            scancode + 227 or scancode + 231 when OperatingSystem.IsMacOS() => Key.Control,
            scancode + 226 or scancode + 230 => Key.Alt,
            _ => Key.None,
        };
    }
}
