using Glintmoor.Device;
using Glintmoor.Engine;
using Glintmoor.Game.Account.Torvane;
using Glintmoor.Game.Analytics;
using Glintmoor.Game.Platform.Backend;

namespace Glintmoor.Game.Account;

public enum LoginState { Connected, DuplicateLogin, Disconnected, TryConnect, SessionExpired }

/// <summary>How a login has ended. `NativeLoginFail` is a failure at the social service, `QarnLoginFail` one at the account service.</summary>
public enum LoginResult { Success, SuccessWithResolveDuplicateLogin, NotSupportedSocial, NativeLoginFail, QarnLoginFail }

/// <summary>
/// The player's account. The first start creates it, and each later one logs in to it in the background.
/// Nothing waits for that: without an account only the features that need other players are missing.
/// </summary>
public static partial class TorvaneHelper
{
    public const double TIMEOUT_SEC = 15;
    const double RetryLogin = 10;
    public const string TORVANE_USER_ID_KEY = "torvane_user_id", TORVANE_FAIL_USER_ID_KEY = "torvane_fail_user_id";
    const string InfoKey = "TORVANE_LOGIN_INFO", TypeKey = "LOGGEDIN_TYPE", DeletedKey = "ACCOUNT_DELETED_BY_TORVANE";

    public sealed record LoginInfo(string userId, string password)
    {
        /// <summary>Leaves out the password, so that it can't get into the log.</summary>
        public override string ToString() => userId;
    }

    static State state => World.Current.Get<State>();

    public static event Action OnBeforeInit { add => state.BeforeInit += value; remove => state.BeforeInit -= value; }
    public static event Action<LoginResult, LoginBridge.TYPE> OnCompleteInit
    {
        add => state.CompleteInit += value;
        remove => state.CompleteInit -= value;
    }
    public static event Action<LoginResult, LoginBridge.TYPE> OnCompleteSocialLogin
    {
        add => state.CompleteSocialLogin += value;
        remove => state.CompleteSocialLogin -= value;
    }
    public static event Action OnCompleteSocialLogout
    {
        add => state.CompleteSocialLogout += value;
        remove => state.CompleteSocialLogout -= value;
    }
    public static event Action OnSessionExpired { add => state.Expired += value; remove => state.Expired -= value; }
    public static event Action<bool, ResolveDuplicateLoginResult> OnCompleteResolveDuplicateLogin
    {
        add => state.Resolved += value;
        remove => state.Resolved -= value;
    }

    public static LoginState CurrentState
    {
        get => state.CurrentState;
        set
        {
            var expires = value == LoginState.SessionExpired && state.CurrentState != value;
            state.CurrentState = value;
            if (expires) state.Expired?.Invoke();
        }
    }

    public static string? SessionKey { get => state.SessionKey; set => state.SessionKey = value; }
    public static bool IsInitFinished { get => state.IsInitFinished; set => state.IsInitFinished = value; }
    public static int RetryInitCount { get => state.RetryInitCount; set => state.RetryInitCount = value; }

    /// <summary>The other account and its session while a duplicate login is being resolved.</summary>
    public static LoginInfo? ServerInfo { get => state.ServerInfo; set => state.ServerInfo = value; }
    public static string? ServerSessionKey { get => state.ServerSessionKey; set => state.ServerSessionKey = value; }

    public static LoginInfo? Info
    {
        get => state.Info ??= LoadInfo();
        set
        {
            state.Info = value;
            if (value != null) Secrets.Set(InfoKey, SimpleJsonConverter.Serialize(value));
        }
    }

    public static string? UserId => Info?.userId;
    public static bool IsReady => CurrentState == LoginState.Connected && !string.IsNullOrEmpty(SessionKey);
    public static bool IsReadyToSocialLogin => IsReady && !IsSocialLoggedIn;
    public static bool IsSocialLoggedIn => LoggedInType != LoginBridge.TYPE.NONE;

    public static LoginBridge.TYPE LoggedInType
    {
        get => (LoginBridge.TYPE)Preferences.GetInt(TypeKey);
        set
        {
            Debugger.Verbose($"TorvaneHelper :: LoggedInType : {value}");
            Preferences.SetInt(TypeKey, (int)value);
            Preferences.Flush();
        }
    }

    // Reads the account from `Secrets`. Older versions kept it in the preferences, from where it's moved.
    static LoginInfo? LoadInfo()
    {
        if (Preferences.GetString(InfoKey) is { Length: > 0 } old)
        {
            Secrets.Set(InfoKey, old);
            Preferences.DeleteKey(InfoKey);
        }
        if (Secrets.Get(InfoKey) is not { Length: > 0 } text) return null;
        try { return SimpleJsonConverter.Deserialize<LoginInfo>(text) is { userId.Length: > 0 } info ? info : null; }
        catch (System.Text.Json.JsonException) { return null; }
    }

    // ---- Bridges ----

    [ReceiveInterfaceMethod(ReceiveInterfaceLoadType.AfterAssembliesLoaded)]
    public static void AddLoginBridge(LoginBridge bridge) => state.Bridges[bridge.Type] = bridge;
    public static LoginBridge? GetLoginBridge(LoginBridge.TYPE type) => state.Bridges.GetValueOrDefault(type);

    public static bool IsCurrentPlatformSupported(LoginBridge.TYPE type)
    {
        try { return GetLoginBridge(type)?.IsCurrentPlatformSupported == true; }
        catch (Exception e)
        {
            Debugger.Verbose($"LoginHelper::{e.Message}");
            return false;
        }
    }

    // ---- The start ----

    public static void Init()
    {
        OnCompleteInit += SetUserPropertyWhenCompleteInit;
        OnCompleteSocialLogin += SetUserPropertyWhenCompleteInit;
        Flow.Run(static async () =>
        {
            // Nothing about the player may leave this machine before they've agreed to the terms.
            if (ServiceSettings.NeedsNetwork) await Wait.Until(static () => Platform.Platform.IsTOSAgreed);
            await InitAsync();
        });
    }

    /// <summary>Repeats a failed login, at most every ten seconds. Called by pages that need an account, while they're open.</summary>
    public static void LogInAgain()
    {
        var now = World.Current.Clock.RealTime;
        if (now < state.NextLogin || !IsInitFinished || CurrentState != LoginState.Disconnected || TorvaneConfig.LoginUrl == null) return;
        state.NextLogin = now + RetryLogin;
        Flow.Run(InitAsync);
    }

    public static async Task InitAsync()
    {
        state.BeforeInit?.Invoke();
        var type = LoggedInType;
        CurrentState = LoginState.TryConnect;
        // `Fail` must be called even after an exception, or `WaitReady` would never return.
        try { await (Info is { } info ? LogIn(info, type) : CreateAccount(type)); }
        catch (Exception e) when (e is not OperationCanceledException)
        {
            Log.Exception(e);
            Fail(e.Message, type);
        }
    }

    public static async void RetryInitAsync()
    {
        RetryInitCount++;
        await Wait.Seconds(10);
        await InitAsync();
    }

    /// <summary>Repeats a failed login for features that need an account. Does nothing while a login is running.</summary>
    public static async Task Reconnect()
    {
        if (CurrentState != LoginState.Disconnected) return;
        RetryInitCount++;
        await InitAsync();
    }

    static async Task LogIn(LoginInfo info, LoginBridge.TYPE type)
    {
        Debugger.Verbose($"try Login by local userId : {info.userId}");
        AnalyticsHelper.SetUserProperty("TorvaneId", info.userId);
        switch (await Backend.Login(new(info.userId, info.password)))
        {
            case null:
                Fail("Login fail. Backend.Login response is null", type);
                return;
            case { result: "deleted" }:
                Preferences.SetInt(DeletedKey, 1);
                Preferences.Flush();
                await ShowAccountDeletedAlert();
                Phone.Current.Leave();
                return;
            case { result: "success", session.Length: > 0 } reply:
                SessionKey = reply.session;
                break;
            case { result: "success" }:
                Fail("Login fail. empty SessionKey", type);
                return;
            case var refused:
                Fail($"Login fail. {refused.reason}", type);
                return;
        }
        if (type == LoginBridge.TYPE.NONE) Finish(LoginResult.Success, type);
        else await CheckSocialLink(info, type);
    }

    // Checks whether the social identity still belongs to this account. It may have been linked to another one meanwhile.
    static async Task CheckSocialLink(LoginInfo info, LoginBridge.TYPE type)
    {
        var linked = GetLoginBridge(type) is { } bridge
            ? await Backend.GetSocialId(SessionKey, new(SocialType(bridge), bridge.UniqueId))
            : null;
        if (linked is not { result: "success", userId: { } linkedId })
        {
            await FinishInitWithSocialLogout();
            return;
        }
        if (linkedId == info.userId)
        {
            Finish(LoginResult.Success, type);
            return;
        }
        Debugger.Verbose($"Conflict !! (Duplicate Login) {info.userId} / {linkedId}");
        if (await LogInToServerAccount(linkedId, linked.password)
                && await ResolveDuplicateLogin(type, info.userId, SessionKey, linkedId, ServerSessionKey))
            Finish(LoginResult.SuccessWithResolveDuplicateLogin, type);
        else await FinishInitWithSocialLogout();
    }

    static async Task CreateAccount(LoginBridge.TYPE type)
    {
        Debugger.Verbose("First Login. try CreateId");
        if (await Backend.CreateId() is not { } reply)
        {
            Fail("CreateId fail. Backend.CreateId response is null", type);
            return;
        }
        if (reply is not { result: "success", userId.Length: > 0, password: not null })
        {
            Fail($"CreateId fail. {reply.reason}", type);
            return;
        }
        (Info, SessionKey) = (new(reply.userId, reply.password), reply.session);
        Debugger.Verbose($"Success CreateId : {reply.userId}");
        AnalyticsHelper.SetUserProperty("TorvaneId", reply.userId);
        // The player had signed in with an account that this device has lost.
        if (type != LoginBridge.TYPE.NONE) await SocialLogout();
        Finish(LoginResult.Success, type);
    }

    static void Fail(string reason, LoginBridge.TYPE type)
    {
        Debugger.Verbose($"Torvane Init Fail. type : {type} / reason : {reason}");
        End(LoginState.Disconnected, LoginResult.QarnLoginFail, type);
    }

    static void Finish(LoginResult result, LoginBridge.TYPE type) => End(LoginState.Connected, result, type);

    static void End(LoginState reached, LoginResult result, LoginBridge.TYPE type)
    {
        CurrentState = reached;
        IsInitFinished = true;
        state.CompleteInit?.Invoke(result, type);
    }

    static async Task FinishInitWithSocialLogout()
    {
        Debugger.Verbose("TorvaneHelper :: InitAsync :: FinishInitWithSocialLogout");
        await LogOutOfBridge();
        Finish(LoginResult.Success, LoggedInType);
    }

    /// <summary>Waits until the login at the start has ended. Returns whether the player is logged in then.</summary>
    public static async Task<bool> WaitReady()
    {
        await Wait.Until(static () => IsInitFinished && CurrentState != LoginState.DuplicateLogin);
        return CurrentState == LoginState.Connected;
    }

    public static async Task SocialLogout()
    {
        Debugger.Verbose("TorvaneHelper :: SocialLogout");
        await LogOutOfBridge();
        state.CompleteSocialLogout?.Invoke();
    }

    static async Task LogOutOfBridge()
    {
        if (GetLoginBridge(LoggedInType) is { } bridge)
        {
            await Wait.Until(() => bridge.IsReady);
            bridge.Logout();
        }
        LoggedInType = LoginBridge.TYPE.NONE;
    }

    // ---- The end of a session, or of an account ----

    /// <summary>Called when any service answers that the session has expired. Ignored without a session, when only a login was refused.</summary>
    public static void SetSessionExpire()
    {
        if (CurrentState is not (LoginState.Connected or LoginState.DuplicateLogin)) return;
        Debugger.Verbose("--------------------------------- call SetSessionExpire !!");
        CurrentState = LoginState.SessionExpired;
    }

    /// <summary>Whether a login has shown that the account was deleted on another device.</summary>
    public static bool IsDeleted => Preferences.GetInt(DeletedKey) != 0;

    /// <summary>Must be called before anything else reads the player's folder.</summary>
    public static void CheckAccountDeletion()
    {
        if (IsDeleted) PlayerData.Erase();
    }

    public static Task ShowAccountDeletedAlert()
    {
        var answered = new TaskCompletionSource();
        const string text = "Your account has been deleted.\n"
            + "This game will be automatically closed after tapping the 'Quit Game' button.\n\n"
            + "When you open the game again, it will start from the tutorial.";
        Platform.Platform.SystemAlert("Account Deleted", text, "Quit Game", null, _ => answered.SetResult());
        return answered.Task;
    }

    static void SetUserPropertyWhenCompleteInit(LoginResult result, LoginBridge.TYPE type)
    {
        if (UserId is not { } id || result is not (LoginResult.Success or LoginResult.SuccessWithResolveDuplicateLogin))
            Debugger.Verbose($"TorvaneHelper :: login ended with {result} / {type}");
        else FirebaseInitializer.SetUserPropertyWithInitSafety(TORVANE_USER_ID_KEY, id);
    }

    sealed class State
    {
        public Action? BeforeInit, CompleteSocialLogout, Expired;
        public Action<LoginResult, LoginBridge.TYPE>? CompleteInit, CompleteSocialLogin;
        public Action<bool, ResolveDuplicateLoginResult>? Resolved;
        public LoginState CurrentState = LoginState.TryConnect;
        public readonly Dictionary<LoginBridge.TYPE, LoginBridge> Bridges = [];
        public IDuplicateLoginResolver? Resolver;
        public LoginInfo? Info, ServerInfo;
        public string? SessionKey, ServerSessionKey;
        public bool IsInitFinished;
        public int RetryInitCount;
        public double NextLogin;
    }
}
