using Glintmoor.Engine;
using Glintmoor.Engine.Ui;

namespace Glintmoor.Game.Shell;

/// Brings the game into a new world.
public static class Startup
{
    /// What the first picture shows.
    public static string[] FirstArt => ["bg-loading", "logo", "bar-track", "bar-fill", "cloud01", "cloud02", "glint-body", "glint-face", "glint-halo", "firefly"];

    /// Everything that can be asked for by name, and a working mouse.
    public static void Prepare()
    {
        Templates.Register(typeof(Canvas).Assembly);
        Templates.Register(typeof(Startup).Assembly);
        _ = Pointer.Current;
    }

    /// From the first picture on, as a player sees it.
    public static void Begin() => Templates.Make("LoadingScene", null);
}
