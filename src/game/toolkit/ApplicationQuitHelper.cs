using Glintmoor.Device;

namespace Glintmoor.Game.Toolkit;

public static class ApplicationQuitHelper
{
    /// Ends the game as if the player had closed the window, so everything is saved.
    public static void QuitApplication() => Phone.Current.Leave();
}
