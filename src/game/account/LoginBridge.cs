namespace Glintmoor.Game.Account;

/// A place where players have an identity already: there they sign in, and that identity leads back to their account.
public abstract class LoginBridge
{
    public enum TYPE { NONE, FACEBOOK, APPLE, GOOGLE }

    /// What players read.
    public abstract string BridgeName { get; set; }

    /// Whether a login or logout is possible now.
    public abstract bool IsReady { get; }
    public abstract bool IsCurrentPlatformSupported { get; }
    public abstract TYPE Type { get; }

    /// Who has signed in there, or nothing.
    public abstract string? UniqueId { get; }

    /// Answers once; at once if an earlier sign-in is still known.
    public abstract void Login(Action<bool> callback);
    public abstract void Logout();

    /// Forgets the sign-in without ending it there: the next login asks the player again.
    public abstract void Reset();

    public virtual string GetDisplayName() => "Unknown";
    public virtual void GetFriends(Action<List<string>>? callback) => callback?.Invoke([]);
    public virtual string GetAccessToken() => "";

    public void SetCustomBridgeName(string name) => BridgeName = name;
}
