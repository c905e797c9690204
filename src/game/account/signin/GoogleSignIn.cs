/*
 * Signs the player in with the machine's account and remembers the result for the login bridge.
 * `GoogleLoginBridge` asks the single `GoogleSignIn` component, which passes the request to
 * `GoogleSignInAndroid` and waits. The account's answer comes back through one of the
 * `OnSignIn...` methods, which set `Error` and end the waiting, and the bridge then stores the
 * account's details. `SignInSingletonComponent` keeps the component and its flags in the current
 * world, separately for each type.
 */
using Glintmoor.Device;
using Glintmoor.Engine;

namespace Glintmoor.Game.Account;

/// <summary>A component of which there's only one. A newer one replaces it. After it was destroyed, no other is created.</summary>
public abstract class SignInSingletonComponent<T> : Component where T : SignInSingletonComponent<T>, new()
{
    static State state => World.Current.Get<State>();

    public static T? Instance => GetInstance();
    /// <summary>
    /// Unlike `Instance`, this only looks and never creates the component.
    /// </summary>
    public static bool IsInstanced => state._Instance != null;

    /// <summary>
    /// Takes the current component, else one already in the scene, else creates one. Once the
    /// current one was destroyed it gives null, so callers must expect that.
    /// </summary>
    public static T? GetInstance()
    {
        if (state._Instance != null || state._IsDestory) return state._Instance;
        if (World.Current.Root.GetInChildren<T>() is { } there) state._Instance = there;
        else World.Current.Add(new SceneObject { Name = typeof(T).Name }.With(new T()));
        return state._Instance;
    }

    protected virtual void OnInitialize() { }
    protected virtual void OnFinalize() { }

    protected override void OnWake()
    {
        var older = state._Instance;
        // The new component takes the place before the older one is removed. `OnDestroy` of the
        // older one then sees that it's no longer the current one and doesn't block later
        // creation.
        state._Instance = (T)this;
        Object.Survives = true;
        if (older != null && older != this) older.Remove();
        // `OnInitialize` runs once per type and world, not once per component.
        if (state._IsSingletonInitialized) return;
        state._IsSingletonInitialized = true;
        OnInitialize();
    }

    protected override void OnDestroy()
    {
        // Only the loss of the current component bars new ones; `OnFinalize` runs for replaced
        // ones, too.
        if (state._Instance == this) (state._Instance, state._IsDestory) = (null, true);
        OnFinalize();
    }

    sealed class State
    {
        public T? _Instance;
        public bool _IsSingletonInitialized, _IsDestory;
    }
}

/// <summary>Signs in with the account of the player's machine, where it has one.</summary>
public sealed class GoogleSignIn : SignInSingletonComponent<GoogleSignIn>
{
    const string UserCancel = "User Cancel";

    public sealed record Result(Result.STATE state, string message)
    {
        public enum STATE { SUCCEED, CANCEL, FAILED }
    }

    /// <summary>Sends the requests to the machine's account.</summary>
    public abstract class Interface : Component
    {
        public abstract string Email { get; }
        public abstract string Id { get; }
        public abstract string IdToken { get; }
        public abstract string ServerAuthCode { get; }
        public abstract string DisplayName { get; }
        public abstract void SignIn();
        public abstract void SignOut();
        public abstract void SetDebugMode(bool isOn);
    }

    /// <summary>
    /// Set by `OnInitialize`. The members that use it with `!` rely on that having run.
    /// </summary>
    Interface? machine;

    public bool IsConnecting { get; private set; }
    public string? Error { get; private set; }
    public bool IsSignIn => string.IsNullOrEmpty(Error);
    public bool IsCurrentPlatformSupported => OutsideServices.Current.MachineAccount.IsAvailable;

    public string Email => machine!.Email;
    public string Id => machine!.Id;
    public string IdToken => machine!.IdToken;
    public string ServerAuthCode => machine!.ServerAuthCode;
    public string DisplayName => machine!.DisplayName;

    protected override void OnInitialize() => Object.Add(machine = new GoogleSignInAndroid(this));

    /// <summary>
    /// Turns the account's answer, which arrives through other methods, into one callback: it waits
    /// until `End` clears `IsConnecting` and then reads the outcome from `Error`.
    /// </summary>
    public void SignIn(Action<Result>? callback) => Flow.Run(this, async () =>
    {
        // Set before the request, as the answer may come before `SignIn` returns.
        IsConnecting = true;
        machine!.SignIn();
        await Wait.Until(() => !IsConnecting);
        callback?.Invoke(GetResult());
    });

    public void SignOut() => machine!.SignOut();
    public void SetDebugMode(bool isOn) => machine!.SetDebugMode(isOn);

    /// <summary>
    /// `Error` alone carries the outcome: null is success, the fixed cancel text is a cancellation,
    /// and any other text, even an empty one, is a failure.
    /// </summary>
    Result GetResult() => Error switch
    {
        null => new(Result.STATE.SUCCEED, ""),
        UserCancel => new(Result.STATE.CANCEL, UserCancel),
        _ => new(Result.STATE.FAILED, Error),
    };

    public void OnSignInSuccessed() => End(null);
    public void OnSignInFailed(string message) => End(message);
    public void OnSignInUserCancel() => End(UserCancel);

    /// <summary>
    /// Sets both together, because the flow waiting in `SignIn` reads `Error` as soon as
    /// `IsConnecting` is false. A success also wipes the error of an earlier attempt.
    /// </summary>
    void End(string? error) => (Error, IsConnecting) = (error, false);
}

public sealed class GoogleSignInAndroid(GoogleSignIn owner) : GoogleSignIn.Interface
{
    static IMachineAccount account => OutsideServices.Current.MachineAccount;

    public override string Email => account.Email;
    public override string Id => account.Id;
    public override string IdToken => account.IdToken;
    public override string ServerAuthCode => account.ServerAuthCode;
    public override string DisplayName => account.DisplayName;

    /// <summary>
    /// Only a failure passes the message on. Any end other than success or cancellation is treated
    /// as a failure.
    /// </summary>
    public override void SignIn() => account.SignIn((end, message) =>
    {
        if (end == SignInEnd.Succeeded) owner.OnSignInSuccessed();
        else if (end == SignInEnd.Cancelled) owner.OnSignInUserCancel();
        else owner.OnSignInFailed(message);
    });

    public override void SignOut() => account.SignOut();
    public override void SetDebugMode(bool isOn) => account.SetDebugMode(isOn);
}

/// <summary>For tests: signs nobody in, and only writes to the log.</summary>
public sealed class GoogleSignInMock : GoogleSignIn.Interface
{
    public override string Email => "";
    public override string Id => "";
    public override string IdToken => "";
    public override string ServerAuthCode => "";
    public override string DisplayName => "";
    public override void SignIn() => Debugger.Verbose("GoogleSignInMock::SignIn (print log only)");
    public override void SignOut() => Debugger.Verbose("GoogleSignInMock::SignOut (print log only)");
    public override void SetDebugMode(bool isOn) => Debugger.Verbose("GoogleSignInMock::SetDebugMode (print log only)");
}

[SendInterface(typeof(LoginBridge))]
public sealed class GoogleLoginBridge : LoginBridge
{
    public sealed record LoginInfo(string email, string id, string displayName);

    sealed class Known() : KnownSignIn<LoginInfo>("GO_LB_INFO");

    readonly Known known = new();

    public override string BridgeName { get; set; } = "GOOGLE";
    public override bool IsReady => true;
    /// <summary>
    /// Reading this may create the `GoogleSignIn` component. After its destruction the answer is
    /// false.
    /// </summary>
    public override bool IsCurrentPlatformSupported => GoogleSignIn.Instance?.IsCurrentPlatformSupported == true;
    public override TYPE Type => TYPE.GOOGLE;
    public override string? UniqueId => known.Info?.id;

    public override void Login(Action<bool> callback)
    {
        // A known player is let in without asking the account. With nobody known and no component
        // left, the login fails at once.
        if (known.Info != null || GoogleSignIn.Instance is not { } signIn)
        {
            callback(known.Info != null);
            return;
        }
        signIn.SignIn(result =>
        {
            var isIn = result.state == GoogleSignIn.Result.STATE.SUCCEED;
            // Stored only on success and before the callback, so that the callback can already
            // read `UniqueId`.
            if (isIn) known.Info = new(signIn.Email, signIn.Id, signIn.DisplayName);
            callback(isIn);
        });
    }

    public override void Logout()
    {
        Reset();
        GoogleSignIn.Instance?.SignOut();
    }

    /// <summary>
    /// Forgets the player here but leaves the machine's account signed in; `Logout` ends both.
    /// Either way the next `Login` asks the account again.
    /// </summary>
    public override void Reset() => known.Info = null;
}
