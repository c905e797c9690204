using Glintmoor.Device;

namespace Glintmoor.Game.Toolkit;

public static class ApplicationQuitHelper
{
    /// <summary>Ends the game as if the player had closed the window, so everything is saved.</summary>
    public static void QuitApplication() => Phone.Current.Leave();
}
