/*
 * Wraps the SDL 2 calls that the game needs beyond MonoGame. The static constructor decides which
 * library file the imports load, so it takes effect before any of them is called here. Most
 * methods take SDL's window handle and pass it straight on; the queries about the display first
 * ask which display the window is on and fall back to a usual value if SDL can't answer.
 */
using System.Runtime.InteropServices;
using Glintmoor.Engine;

namespace Glintmoor.Window;

/// <summary>What only the window library itself knows and can do.</summary>
static unsafe partial class Sdl
{
    const string Library = "SDL2";
    /// <summary>
    /// FullScreen is two bits, 0x1000 and 0x1, which together mean full screen at the desktop's
    /// resolution.
    /// </summary>
    const uint FullScreen = 0x1001, Minimised = 0x40, Maximised = 0x80;

    [LibraryImport(Library)] private static partial void SDL_AddEventWatch(delegate* unmanaged[Cdecl]<void*, byte*, int> watch, void* data);
    [LibraryImport(Library)]
    private static partial nint SDL_CreateRGBSurfaceFrom(
        void* pixels, int width, int height, int depth, int pitch, uint red, uint green, uint blue, uint alpha);
    [LibraryImport(Library)] private static partial void SDL_SetWindowIcon(nint window, nint surface);
    [LibraryImport(Library)] private static partial void SDL_FreeSurface(nint surface);
    [LibraryImport(Library)] private static partial void SDL_SetTextInputRect(int* box);
    [LibraryImport(Library)] private static partial int SDL_GetWindowDisplayIndex(nint window);
    [LibraryImport(Library)] private static partial int SDL_GetCurrentDisplayMode(int display, DisplayMode* mode);
    [LibraryImport(Library)] private static partial int SDL_GetDisplayDPI(int display, float* diagonal, float* across, float* down);
    [LibraryImport(Library)] private static partial uint SDL_GetWindowFlags(nint window);
    [LibraryImport(Library)] private static partial int SDL_SetWindowFullscreen(nint window, uint flags);
    [LibraryImport(Library)] private static partial void SDL_MaximizeWindow(nint window);
    [LibraryImport(Library)] private static partial void SDL_RestoreWindow(nint window);
    [LibraryImport(Library)] private static partial void SDL_RaiseWindow(nint window);
    [LibraryImport(Library)] private static partial void SDL_GetWindowSize(nint window, int* width, int* height);
    [LibraryImport(Library)] private static partial void SDL_SetWindowMinimumSize(nint window, int width, int height);
    [LibraryImport(Library, StringMarshalling = StringMarshalling.Utf8)]
    private static partial int SDL_ShowSimpleMessageBox(uint kind, string title, string message, nint window);
    [LibraryImport("libc", StringMarshalling = StringMarshalling.Utf8)]
    private static partial int setenv(string name, string value, int overwrite);

    /// <summary>
    /// SDL fills this in through a pointer, so the order and the types of the fields must stay as
    /// in its own SDL_DisplayMode.
    /// </summary>
    struct DisplayMode
    {
        public uint Format;
        public int Width, Height, RefreshRate;
        public nint Driver;
    }

    /// <summary>
    /// Holds for the whole assembly, so MachineClipboard's imports of the same name are resolved
    /// here too once this class has been used. An assembly can have only one such resolver; setting
    /// a second one throws.
    /// </summary>
    static Sdl() => NativeLibrary.SetDllImportResolver(typeof(Sdl).Assembly, static (name, assembly, path) =>
    {
        // Zero leaves the name, such as libc, to the runtime's usual search.
        if (name != Library) return 0;
        var file = OperatingSystem.IsWindows() ? "SDL2.dll" : OperatingSystem.IsMacOS() ? "libSDL2-2.0.0.dylib" : "libSDL2-2.0.so.0";
        return NativeLibrary.TryLoad(file, assembly, path, out var handle) ? handle : 0;
    });

    /// <summary>The runtime's own variables don't reach native libraries on Linux.</summary>
    public static void SetVariable(string name, string value)
    {
        // Both copies are needed: the runtime's for later reads from C#, the C library's for
        // native code. The final 1 replaces a value that is already there.
        System.Environment.SetEnvironmentVariable(name, value);
        if (!OperatingSystem.IsWindows()) _ = setenv(name, value, 1);
    }

    /// <summary>Needs no window of ours.</summary>
    public static void ShowError(string title, string message) => _ = SDL_ShowSimpleMessageBox(0x10, title, message, 0);

    public static void SetSmallestSize(nint window, int width, int height) => SDL_SetWindowMinimumSize(window, width, height);

    public static void Watch(delegate* unmanaged[Cdecl]<void*, byte*, int> watch) => SDL_AddEventWatch(watch, null);

    /// <summary>Tells input methods where in the window the player writes, so that they open their own window beside it.</summary>
    public static void SetCaret(int x, int y, int height)
    {
        // In the order of SDL's rectangle: x, y, width, height. The caret counts as 2 wide.
        var box = stackalloc int[] { x, y, 2, height };
        SDL_SetTextInputRect(box);
    }

    public static void SetIcon(nint window, Bitmap icon)
    {
        // The surface uses these pixels without copying them, so they stay pinned until it is
        // freed.
        fixed (byte* pixels = icon.Pixels)
        {
            // Four bytes a pixel, so a row of a 32 pixel wide icon takes 128. The masks put red in
            // the lowest byte and alpha in the highest, which on a little-endian machine is the
            // byte order R, G, B, A.
            var surface = SDL_CreateRGBSurfaceFrom(pixels, icon.Width, icon.Height, 32, icon.Width * 4, 0xff, 0xff00, 0xff0000, 0xff000000);
            // Without a surface the window keeps the icon it has.
            if (surface == 0) return;
            SDL_SetWindowIcon(window, surface);
            SDL_FreeSurface(surface);
        }
    }

    /// <summary>Pictures a second that the window's display shows.</summary>
    public static int RefreshRate(nint window)
    {
        DisplayMode mode;
        // SDL returns 0 on success, but may still report a rate of 0 when it doesn't know it. Both
        // that and a failure give 60.
        return SDL_GetCurrentDisplayMode(SDL_GetWindowDisplayIndex(window), &mode) == 0 && mode.RefreshRate > 0 ? mode.RefreshRate : 60;
    }

    /// <summary>Pixels per inch of the window's display; the usual 96 if it doesn't tell its size.</summary>
    public static float PixelsPerInch(nint window)
    {
        const float usual = 96;
        float across;
        return SDL_GetDisplayDPI(SDL_GetWindowDisplayIndex(window), null, &across, null) == 0 && across > 0 ? across : usual;
    }

    public static (int Width, int Height) SizeOf(nint window)
    {
        int width, height;
        SDL_GetWindowSize(window, &width, &height);
        return (width, height);
    }

    /// <summary>
    /// Compares with the whole mask, since a test for any bit would also accept a window that has
    /// only one of the two.
    /// </summary>
    public static bool IsFullScreen(nint window) => (SDL_GetWindowFlags(window) & FullScreen) == FullScreen;

    public static bool IsMaximised(nint window) => (SDL_GetWindowFlags(window) & Maximised) != 0;
    public static void Maximise(nint window) => SDL_MaximizeWindow(window);

    /// <summary>The desktop's own resolution stays.</summary>
    public static void SetFullScreen(nint window, bool full) => _ = SDL_SetWindowFullscreen(window, full ? FullScreen : 0);

    public static void BringToFront(nint window)
    {
        // Only for a minimised window, as restoring would also take a maximised one back to its
        // smaller size.
        if ((SDL_GetWindowFlags(window) & Minimised) != 0) SDL_RestoreWindow(window);
        SDL_RaiseWindow(window);
    }
}
