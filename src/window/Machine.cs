using System.Runtime.InteropServices;
using Glintmoor.Engine;
using Microsoft.Xna.Framework.Graphics;

namespace Glintmoor.Window;

/// <summary>What has to be said to the native libraries before the first window opens.</summary>
static partial class Machine
{
    public static void Prepare(bool headless)
    {
        // Only on Linux OpenGL works without a display, and only there are two kinds of displays to choose from.
        if (OperatingSystem.IsLinux() && (headless || !IsSet("SDL_VIDEODRIVER")))
            Sdl.SetVariable("SDL_VIDEODRIVER", headless ? "offscreen" : IsSet("DISPLAY") ? "x11" : "wayland");
        // Windows would draw the game small and stretch it where the player has enlarged everything.
        Sdl.SetVariable("SDL_WINDOWS_DPI_AWARENESS", "permonitorv2");
        // The click that brings the window to the front also counts in the game.
        Sdl.SetVariable("SDL_MOUSE_FOCUS_CLICKTHROUGH", "1");
        if ((headless || HasNoSoundCard) && !IsSet("ALSOFT_DRIVERS")) Sdl.SetVariable("ALSOFT_DRIVERS", "null");
    }

    // Neither a card nor a sound server, as on a distant desktop.
    static bool HasNoSoundCard => OperatingSystem.IsLinux() && !Directory.Exists("/dev/snd") && !IsSet("PULSE_SERVER")
        && !File.Exists(Path.Combine(System.Environment.GetEnvironmentVariable("XDG_RUNTIME_DIR") ?? "/", "pulse", "native"));

    /// <summary>Without a display the window library would choose an invisible one.</summary>
    public static bool HasDisplay => !OperatingSystem.IsLinux() || IsSet("DISPLAY") || IsSet("WAYLAND_DISPLAY") || IsSet("SDL_VIDEODRIVER");

    static bool IsSet(string variable) => !string.IsNullOrEmpty(System.Environment.GetEnvironmentVariable(variable));

    public static bool IsAboutDisplay(Exception e) =>
        e is NoSuitableGraphicsDeviceException || e.ToString().Contains("video device", StringComparison.OrdinalIgnoreCase);

    /// <summary>Returns free memory to the system. After art was made, Linux's C library would keep tens of megabytes for later use.</summary>
    public static void GiveBackMemory()
    {
        if (!OperatingSystem.IsLinux()) return;
        try { _ = malloc_trim(0); }
        catch (Exception e) when (e is EntryPointNotFoundException or DllNotFoundException) { }
    }

    [LibraryImport("libc")] private static partial int malloc_trim(nint pad);

    public static void LogError(this World world, string text) => world.Run(() => Log.Error(text));
}
