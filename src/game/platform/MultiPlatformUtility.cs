using Glintmoor.Device;

namespace Glintmoor.Game.Platform;

public static class MultiPlatformUtility
{
    /// <summary>Whether there's a social network to sign in with. If not, the game never offers to sign in.</summary>
    public static bool IsDataSyncSupported => OutsideServices.Current.SocialNetwork.IsAvailable;
}
