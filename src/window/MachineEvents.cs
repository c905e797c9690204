using System.Collections.Concurrent;
using System.Reflection;
using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using Glintmoor.Engine;

namespace Glintmoor.Window;

enum WindowChange { Minimised, Restored, FocusGained, FocusLost }

/// Raw events of the window library. Asking for the mouse's state once a frame would miss short clicks.
static unsafe partial class MachineEvents
{
    const string Sdl = "SDL2";
    static readonly ConcurrentQueue<RawEvent> events = new();
    static readonly bool resolved = Resolve();

    public readonly record struct RawEvent(InputKind? Input, WindowChange? Change, float X = 0, float Y = 0, int Button = 0, Key Key = Key.None, string? Text = null);

    [LibraryImport(Sdl)] private static partial void SDL_AddEventWatch(delegate* unmanaged[Cdecl]<void*, byte*, int> watch, void* data);
    [LibraryImport(Sdl)] private static partial nint SDL_CreateRGBSurfaceFrom(void* pixels, int width, int height, int depth, int pitch, uint red, uint green, uint blue, uint alpha);
    [LibraryImport(Sdl)] private static partial void SDL_SetWindowIcon(nint window, nint surface);
    [LibraryImport(Sdl)] private static partial void SDL_FreeSurface(nint surface);
    [LibraryImport(Sdl)] private static partial void SDL_SetTextInputRect(int* box);
    [LibraryImport("libc", StringMarshalling = StringMarshalling.Utf8)] private static partial int setenv(string name, string value, int overwrite);

    static bool Resolve()
    {
        NativeLibrary.SetDllImportResolver(typeof(MachineEvents).Assembly, static (name, assembly, path) =>
        {
            if (name != Sdl) return 0;
            var file = OperatingSystem.IsWindows() ? "SDL2.dll" : OperatingSystem.IsMacOS() ? "libSDL2-2.0.0.dylib" : "libSDL2-2.0.so.0";
            return NativeLibrary.TryLoad(file, assembly, path, out var handle) ? handle : 0;
        });
        return true;
    }

    /// The runtime's own variables don't reach native libraries on Linux.
    public static void SetVariable(string name, string value)
    {
        System.Environment.SetEnvironmentVariable(name, value);
        if (!OperatingSystem.IsWindows()) _ = setenv(name, value, 1);
    }

    /// Tells input methods beside which place of the window one writes.
    public static void SetCaret(int x, int y, int height)
    {
        var box = stackalloc int[] { x, y, 2, height };
        SDL_SetTextInputRect(box);
    }

    public static void SetIcon(nint window, Bitmap icon)
    {
        fixed (byte* pixels = icon.Pixels)
        {
            var surface = SDL_CreateRGBSurfaceFrom(pixels, icon.Width, icon.Height, 32, icon.Width * 4, 0xff, 0xff00, 0xff0000, 0xff000000);
            if (surface == 0) return;
            SDL_SetWindowIcon(window, surface);
            SDL_FreeSurface(surface);
        }
    }

    public static void Watch()
    {
        if (resolved) SDL_AddEventWatch(&Happened, null);
    }

    public static bool TryTake(out RawEvent happened) => events.TryDequeue(out happened);

    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    static int Happened(void* data, byte* e)
    {
        int Int(int at) => *(int*)(e + at);
        float Float(int at) => *(float*)(e + at);
        string? Text() => Marshal.PtrToStringUTF8((nint)(e + 12));
        RawEvent? raw = *(uint*)e switch
        {
            0x400 => new(InputKind.PointerMove, null, Int(20), Int(24)),
            0x401 => new(InputKind.PointerDown, null, Int(20), Int(24), e[16]),
            0x402 => new(InputKind.PointerUp, null, Int(20), Int(24), e[16]),
            0x403 => new(InputKind.Wheel, null, Float(28), Float(32)),
            0x300 => new(InputKind.KeyDown, null, Key: KeyOf(Int(20)), Button: e[13]),
            0x301 => new(InputKind.KeyUp, null, Key: KeyOf(Int(20))),
            0x302 => new(InputKind.Compose, null, Text: Text()),
            0x303 => new(InputKind.Text, null, Text: Text()),
            0x200 => e[12] switch
            {
                7 => new(null, WindowChange.Minimised),
                8 or 9 => new(null, WindowChange.Restored),
                12 => new(null, WindowChange.FocusGained),
                13 => new(null, WindowChange.FocusLost),
                _ => null,
            },
            _ => null,
        };
        if (raw is { } known) events.Enqueue(known);
        return 0;
    }

    static Key KeyOf(int symbol)
    {
        const int scancode = 1 << 30;
        if (symbol is >= 'a' and <= 'z') return Key.A + (symbol - 'a');
        if (symbol is >= '0' and <= '9') return Key.D0 + (symbol - '0');
        if (symbol is >= scancode + 58 and <= scancode + 69) return Key.F1 + (symbol - scancode - 58);
        return symbol switch
        {
            27 => Key.Escape, 13 or scancode + 88 => Key.Enter, 9 => Key.Tab, 32 => Key.Space, 8 => Key.Backspace, 127 => Key.Delete,
            scancode + 80 => Key.Left, scancode + 79 => Key.Right, scancode + 82 => Key.Up, scancode + 81 => Key.Down,
            scancode + 74 => Key.Home, scancode + 77 => Key.End, scancode + 75 => Key.PageUp, scancode + 78 => Key.PageDown,
            scancode + 225 or scancode + 229 => Key.Shift, scancode + 224 or scancode + 228 => Key.Control, scancode + 226 or scancode + 230 => Key.Alt,
            _ => Key.None,
        };
    }
}
