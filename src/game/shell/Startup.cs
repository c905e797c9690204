using Glintmoor.Engine;
using Glintmoor.Engine.Ui;

namespace Glintmoor.Game.Shell;

/// Brings the game into a new world.
public static class Startup
{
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
