/*
 * Signs the player in at the social network and remembers who it was, so that later logins succeed
 * without a request. `Login` answers from the stored info or opens the network's login; its
 * callback then fetches the picture's address, stores the info and completes. Beside this path
 * runs a timeout, started when the application resumes during a login. Both meet in
 * `OnCompleteWithResult`, and `isProcessingLogin` decides which of them still counts.
 */
using Glintmoor.Device;
using Glintmoor.Engine;

namespace Glintmoor.Game.Account;

/// <summary>Stores who has signed in at a `LoginBridge`, so that the next login needn't ask the player.</summary>
abstract class KnownSignIn<T>(string key) where T : class
{
    T? info;

    public T? Info
    {
        // Reads the stored text on first use and keeps the object. Null isn't kept, so while
        // nobody is known each read asks the store again.
        get => info ??= Secrets.Get(key) is { Length: > 0 } text ? SimpleJsonConverter.Deserialize<T>(text) : null;
        set
        {
            // Memory and store change together, so a new start of the game finds the same info.
            info = value;
            Secrets.Set(key, value == null ? null : SimpleJsonConverter.Serialize(value));
        }
    }
}

/// <summary>
/// Signs in at the social network, in a window of its own. If the player comes back from there and no answer follows
/// within a few seconds, the login has failed.
/// </summary>
[SendInterface(typeof(LoginBridge))]
public sealed class FacebookLoginBridge : LoginBridge, IApplicationEventListener
{
    const int PatientSeconds = 3;
    static readonly string[] permissions = ["public_profile", "email"];

    public sealed record LoginInfo(string userId, string picture);

    sealed class Known() : KnownSignIn<LoginInfo>("FB_LB_INFO");

    readonly Known known = new();
    /// <summary>
    /// Holds the caller's callback while a login runs, and is null otherwise.
    /// </summary>
    Action<bool>? OnCompleteLogin;
    /// <summary>
    /// The second flag tells whether the login window has answered, not whether the login is over:
    /// the picture request may still run. It starts as true because no answer is awaited yet.
    /// </summary>
    bool isProcessingLogin, isCompleteFacebookLoginCallback = true;
    string? bridgeName;

    public FacebookLoginBridge() => ApplicationEventHelper.AddListener(this);

    static ISocialNetwork network => OutsideServices.Current.SocialNetwork;

    public override string BridgeName
    {
        // A name that was set wins, then the network's own non-empty name, then the fixed one.
        get => bridgeName ?? (network.DisplayName is { Length: > 0 } name ? name : "FACEBOOK");
        set => bridgeName = value;
    }
    public override bool IsReady => network.IsInitialized;
    public override bool IsCurrentPlatformSupported => network.IsAvailable;
    public override TYPE Type => TYPE.FACEBOOK;
    public override string? UniqueId => known.Info?.userId;

    public override void Login(Action<bool> callback)
    {
        isProcessingLogin = true;
        OnCompleteLogin = callback;
        if (known.Info != null)
        {
            OnCompleteWithResult(true);
            return;
        }
        // Must be false before the request, since the timeout loop ends as soon as it sees true.
        isCompleteFacebookLoginCallback = false;
        network.LogIn(permissions, FacebookLoginCallback);
    }

    void FacebookLoginCallback(SocialPass? pass)
    {
        isCompleteFacebookLoginCallback = true;
        // After a timeout the caller has already been told of the failure, so a late pass is
        // dropped and nothing is stored.
        if (!isProcessingLogin) Debugger.Verbose("TorvaneFacebook :: FacebookLoginCallback :: has already failed by timeout");
        else if (pass == null || !network.IsLoggedIn) OnCompleteWithResult(false);
        else network.Get("me/picture?type=normal&redirect=false", reply =>
        {
            var picture = reply.Content.GetValueOrDefault("data") as Dictionary<string, object?>;
            // A reply without an address still counts as a success, with "" as the picture. Only
            // an error fails the login, and then no info is stored.
            if (reply.Error == null) known.Info = new(pass.UserId, picture?.GetValueOrDefault("url") as string ?? "");
            OnCompleteWithResult(reply.Error == null);
        });
    }

    void OnCompleteWithResult(bool isIn)
    {
        // Clears the state before the call, so that a callback which starts another `Login`
        // doesn't have its new state wiped afterwards.
        var callback = OnCompleteLogin;
        OnCompleteLogin = null;
        isProcessingLogin = false;
        callback?.Invoke(isIn);
    }

    public override void Logout()
    {
        Reset();
        network.LogOut();
    }

    public override void Reset() => known.Info = null;

    public override void GetFriends(Action<List<string>>? callback)
    {
        if (!network.IsLoggedIn) callback?.Invoke([]);
        else network.Get("/me/friends?fields=id,name", reply => callback?.Invoke(IdsIn(reply)));
    }

    /// <summary>
    /// Friends without a textual id are left out, and a reply without a list gives an empty one.
    /// </summary>
    static List<string> IdsIn(SocialReply reply)
    {
        var friends = reply.Content.GetValueOrDefault("data") as List<object?> ?? [];
        return [.. friends
            .OfType<Dictionary<string, object?>>()
            .Select(static f => f.GetValueOrDefault("id") as string ?? "")
            .Where(static id => id.Length > 0)];
    }

    // ---- The player has been away, signing in ----

    public int callbackOrder => 0;
    public void OnFocus(bool focused) { }
    public void OnQuit() { }

    public void OnPause(bool paused)
    {
        if (!paused && isProcessingLogin) Flow.Run(WaitAndHandleLoginResult);
    }

    async Task WaitAndHandleLoginResult()
    {
        // Checks at 0, 1, 2 and 3 seconds after the return. An answer seen by then ends the loop
        // quietly, as `FacebookLoginCallback` deals with it; at the fourth check the login fails.
        for (var second = 0; !isCompleteFacebookLoginCallback; second++)
        {
            if (second == PatientSeconds)
            {
                if (isProcessingLogin) OnCompleteWithResult(false);
                return;
            }
            await Wait.Seconds(1);
        }
    }
}
