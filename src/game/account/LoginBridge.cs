namespace Glintmoor.Game.Account;

/// A service where players have an identity already. By signing in there they get back to their account from any device.
public abstract class LoginBridge
{
    public enum TYPE { NONE, FACEBOOK, APPLE, GOOGLE }

    /// The service's name as players see it.
    public abstract string BridgeName { get; set; }

    /// Whether a login or logout is possible now.
    public abstract bool IsReady { get; }
    public abstract bool IsCurrentPlatformSupported { get; }
    public abstract TYPE Type { get; }

    /// The id of the player who has signed in, or null.
    public abstract string? UniqueId { get; }

    /// Calls `callback` once, and immediately if an earlier sign-in is still known.
    public abstract void Login(Action<bool> callback);
    public abstract void Logout();

    /// Forgets the sign-in without signing out at the service. The next login asks the player again.
    public abstract void Reset();

    public virtual string GetDisplayName() => "Unknown";
    public virtual void GetFriends(Action<List<string>>? callback) => callback?.Invoke([]);
    public virtual string GetAccessToken() => "";

    public void SetCustomBridgeName(string name) => BridgeName = name;
}
