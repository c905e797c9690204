using Glintmoor.Device;

namespace Glintmoor.Game.Platform;

public static class MultiPlatformUtility
{
    /// Whether there's anybody to sign in with. Without, nothing in the game speaks of it.
    public static bool IsDataSyncSupported => OutsideServices.Current.SocialNetwork.IsAvailable;
}
