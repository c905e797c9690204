using Glintmoor.Device;

namespace Glintmoor.Game.Toolkit;

public static class ApplicationQuitHelper
{
    /// As if the player had closed the window: pause, quit, and everything is saved.
    public static void QuitApplication() => Phone.Current.Leave();
}
