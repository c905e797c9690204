using Glintmoor.Engine;

namespace Glintmoor.Window;

/// What has to be said to the native libraries before the first window opens.
static class Machine
{
    public static void Prepare(bool headless)
    {
        if (headless) MachineEvents.SetVariable("SDL_VIDEODRIVER", "offscreen");
        if (headless || HasNoSoundCard) MachineEvents.SetVariable("ALSOFT_DRIVERS", "null");
    }

    static bool HasNoSoundCard =>
        OperatingSystem.IsLinux() && !Directory.Exists("/dev/snd") && System.Environment.GetEnvironmentVariable("PULSE_SERVER") == null;

    public static bool HasNoDisplay(Exception e) =>
        e.ToString().Contains("video device", StringComparison.OrdinalIgnoreCase) || e.ToString().Contains("No available video", StringComparison.OrdinalIgnoreCase)
        || OperatingSystem.IsLinux() && System.Environment.GetEnvironmentVariable("DISPLAY") == null && System.Environment.GetEnvironmentVariable("WAYLAND_DISPLAY") == null;

    public static void LogError(this World world, string text) => world.Run(() => Log.Error(text));
}
