namespace Glintmoor.Game.Account;

/// <summary>A service where players have an identity already. By signing in there they get back to their account from any device.</summary>
public abstract class LoginBridge
{
    public enum TYPE { NONE, FACEBOOK, APPLE, GOOGLE }

    /// <summary>The service's name as players see it.</summary>
    public abstract string BridgeName { get; set; }

    /// <summary>Whether a login or logout is possible now.</summary>
    public abstract bool IsReady { get; }
    public abstract bool IsCurrentPlatformSupported { get; }
    public abstract TYPE Type { get; }

    /// <summary>The id of the player who has signed in, or null.</summary>
    public abstract string? UniqueId { get; }

    /// <summary>Calls `callback` once, and immediately if an earlier sign-in is still known.</summary>
    public abstract void Login(Action<bool> callback);
    public abstract void Logout();

    /// <summary>Forgets the sign-in without signing out at the service. The next login asks the player again.</summary>
    public abstract void Reset();

    public virtual string GetDisplayName() => "Unknown";
    public virtual void GetFriends(Action<List<string>>? callback) => callback?.Invoke([]);
    public virtual string GetAccessToken() => "";

    public void SetCustomBridgeName(string name) => BridgeName = name;
}
