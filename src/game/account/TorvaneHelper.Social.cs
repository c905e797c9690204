/*
 * Handles social identities on top of the account: signing in, linking, unlinking, friends, and
 * deleting the account. SocialLogin asks the service whom the identity belongs to, then links it,
 * accepts it, or logs in to the other account as well and lets the registered resolver choose
 * between the two. During that choice SessionKey still belongs to this device's account, while
 * ServerInfo and ServerSessionKey hold the other one and CurrentState is DuplicateLogin. The login
 * at the start uses the same steps when it finds a conflict.
 */
using Glintmoor.Engine;
using Glintmoor.Game.Account.Torvane;
using Glintmoor.Game.Analytics;

namespace Glintmoor.Game.Account;

/// <summary>
/// SelectClient keeps this device's account and moves the identity to it; SelectServer switches the
/// device to the identity's account. Error is also reported when no resolver got ready or the link
/// was refused.
/// </summary>
public enum ResolveDuplicateLoginResult { SelectClient, SelectServer, Error }

/// <summary>Decides with which account a device goes on when a social identity leads to another one.</summary>
public interface IDuplicateLoginResolver
{
    /// <summary>If there are several resolvers, only the one with the lowest number is used.</summary>
    int executeOrder { get; }
    bool IsReadyToResolve { get; }

    /// <summary>True while a level is being played. The player is asked after it.</summary>
    bool IsPlayerBusy { get; }
    /// <summary>
    /// Called only after `IsReadyToResolve` was true. Except when linking fails after SelectClient,
    /// the answer is passed on to `ProcessAfterResolve`, even if it's Error.
    /// </summary>
    Task<ResolveDuplicateLoginResult> Execute(
        string? clientUserId, string? clientSessionKey, string? serverUserId, string? serverSessionKey);

    /// <summary>Carries out the player's decision on the two saves. Returns false if that has failed.</summary>
    Task<bool> ProcessAfterResolve(ResolveDuplicateLoginResult result);
}

public static partial class TorvaneHelper
{
    /// <summary>
    /// The service receives the enum member's name, so APPLE is sent as "APPLE". Renaming a member
    /// would change the key under which identities are looked up.
    /// </summary>
    static string SocialType(LoginBridge bridge) => bridge.Type.ToString().ToUpperInvariant();

    [ReceiveInterfaceMethod(ReceiveInterfaceLoadType.AfterAssembliesLoaded)]
    public static void SetDuplicateLoginResolver(IDuplicateLoginResolver resolver)
    {
        // With equal numbers the earlier one stays: after 10 and 5, the resolver with 5 is used,
        // and another 5 is ignored.
        if (state.Resolver == null || resolver.executeOrder < state.Resolver.executeOrder) state.Resolver = resolver;
    }

    /// <summary>Signs in, and links the identity to this account or leads to the account that it belongs to.</summary>
    public static async Task<LoginResult> SocialLogin(LoginBridge.TYPE type)
    {
        var result = await SignIn(type);
        // Stored before the event, so that handlers already see the new type. A failed login
        // leaves the former type in place.
        if (result is LoginResult.Success or LoginResult.SuccessWithResolveDuplicateLogin) LoggedInType = type;
        state.CompleteSocialLogin?.Invoke(result, type);
        return result;
    }

    static async Task<LoginResult> SignIn(LoginBridge.TYPE type)
    {
        if (GetLoginBridge(type) is not { } bridge) return LoginResult.NotSupportedSocial;
        // Checked before the bridge opens its sign-in, as the lookup and the link after it both
        // need the session key.
        if (string.IsNullOrEmpty(SessionKey)) return LoginResult.QarnLoginFail;
        if (!await LogIn(bridge)) return LoginResult.NativeLoginFail;
        switch (await Backend.GetSocialId(SessionKey, new(SocialType(bridge), bridge.UniqueId)))
        {
            // Must stay above the next case, which would take a "not found" without a user id for
            // a failure.
            case { result: "not found" }:
                return await Link(bridge, previousId: "") ? LoginResult.Success : LoginResult.QarnLoginFail;
            case null or { result: "failure" } or { userId: null or "" } or { password: null or "" }:
                return LoginResult.QarnLoginFail;
            case var linked when linked.userId == UserId:
                return LoginResult.Success;
            case var linked:
                Debugger.Verbose($"Duplicate Login. client : {UserId} / server : {linked.userId}");
                if (!await LogInToServerAccount(linked.userId, linked.password)) return LoginResult.QarnLoginFail;
                try
                {
                    return await ResolveDuplicateLogin(type, UserId, SessionKey, linked.userId, ServerSessionKey)
                        ? LoginResult.SuccessWithResolveDuplicateLogin
                        : LoginResult.QarnLoginFail;
                }
                finally
                {
                    // Runs after failures and exceptions too, since WaitReady doesn't return while
                    // the state is DuplicateLogin. The condition keeps a SessionExpired that was
                    // set meanwhile.
                    if (CurrentState == LoginState.DuplicateLogin) CurrentState = LoginState.Connected;
                }
        }
    }

    static Task<bool> LogIn(LoginBridge bridge)
    {
        var answered = new TaskCompletionSource<bool>();
        // Completes only when the bridge calls back. TrySetResult ignores a second callback, where
        // SetResult would throw.
        bridge.Login(isIn => answered.TrySetResult(isIn));
        return answered.Task;
    }

    static async Task<bool> Link(LoginBridge bridge, string previousId) =>
        await Backend.LinkSocialId(SessionKey, new(SocialType(bridge), bridge.UniqueId, previousId)) is { result: "success" };

    static async Task<bool> LogInToServerAccount(string? userId, string? password)
    {
        if (userId == null || password == null) return false;
        // Leaves Info and SessionKey alone, because linking the identity to this device's account
        // still needs them.
        if (await Backend.Login(new(userId, password)) is not { result: "success", session.Length: > 0 } reply) return false;
        (ServerInfo, ServerSessionKey) = (new(userId, password), reply.session);
        CurrentState = LoginState.DuplicateLogin;
        return true;
    }

    /// <summary>
    /// ServerInfo must be set before, as LogInToServerAccount does, because SelectClient reads its
    /// id and SelectServer takes it over.
    /// </summary>
    public static async Task<bool> ResolveDuplicateLogin(
        LoginBridge.TYPE type, string? clientUserId, string? clientSessionKey, string? serverUserId, string? serverSessionKey)
    {
        var (succeeded, choice) = await Resolve(type, clientUserId, clientSessionKey, serverUserId, serverSessionKey);
        state.Resolved?.Invoke(succeeded, choice);
        return succeeded;
    }

    static async Task<(bool, ResolveDuplicateLoginResult)> Resolve(
        LoginBridge.TYPE type, string? clientUserId, string? clientSessionKey, string? serverUserId, string? serverSessionKey)
    {
        if (!await WaitUntilReadyToResolveDuplicateLogin()) return (false, ResolveDuplicateLoginResult.Error);
        var resolver = state.Resolver!;
        var choice = await resolver.Execute(clientUserId, clientSessionKey, serverUserId, serverSessionKey);
        Debugger.Verbose($"TorvaneHelper :: ResolveDuplicateLogin : {choice}");
        if (choice == ResolveDuplicateLoginResult.SelectClient)
        {
            // Linking comes before the saves are touched, so a refusal by the service ends here
            // with both as they were.
            var isLinked = GetLoginBridge(type) is { } bridge && await Link(bridge, ServerInfo!.userId);
            if (!isLinked) return (false, ResolveDuplicateLoginResult.Error);
        }
        var isDone = await resolver.ProcessAfterResolve(choice);
        // Change the account last, after its save was taken over. Otherwise this device's progress would count as that account's.
        if (isDone && choice == ResolveDuplicateLoginResult.SelectServer) (Info, SessionKey) = (ServerInfo, ServerSessionKey);
        return (isDone, choice);
    }

    public static async Task<bool> WaitUntilReadyToResolveDuplicateLogin()
    {
        Debugger.Assert(state.Resolver != null, "TorvaneHelper :: ResolveDuplicateLogin : duplicateLoginResolver is null");
        // Polls once a second, but counts only seconds in which the player isn't busy. A level of
        // 40 seconds costs nothing; after it, 15 polls without readiness end the wait with false.
        // Without a resolver it returns false at once.
        for (var second = 0; state.Resolver is { } resolver && second < TIMEOUT_SEC; await Wait.Seconds(1))
        {
            if (resolver.IsReadyToResolve) return true;
            if (!resolver.IsPlayerBusy) second++;
        }
        return false;
    }

    /// <summary>Unlinks the identity at the account service, too.</summary>
    public static async Task<bool> DisconnectSocialLogin()
    {
        if (!IsReady || GetLoginBridge(LoggedInType) is not { } bridge) return false;
        var reply = await Backend.UnlinkSocialId(SessionKey, new(SocialType(bridge), bridge.UniqueId));
        if (reply is not { result: "success" })
        {
            Debugger.Verbose($"TorvaneHelper::DisconnectSocialLogin fail. reason : {reply?.reason ?? "UnlinkSocialId response is null"}");
            return false;
        }
        // Only after the service has confirmed, so that a failed unlinking leaves the player
        // signed in and able to repeat it.
        bridge.Logout();
        LoggedInType = LoginBridge.TYPE.NONE;
        return true;
    }

    public static async Task<List<string>> GetFriends()
    {
        // An empty list can mean no social login, no friends or an exception in the bridge;
        // callers can't tell these apart.
        if (GetLoginBridge(LoggedInType) is not { } bridge) return [];
        try
        {
            var answered = new TaskCompletionSource<List<string>>();
            bridge.GetFriends(friends => answered.TrySetResult(friends));
            return await answered.Task;
        }
        catch (Exception e)
        {
            Debugger.Verbose($"LoginHelper::{e.Message}");
            return [];
        }
    }

    // ---- Deletion ----

    /// <summary>Deletes the account at its service. Players with a social login confirm the deletion by signing in there.</summary>
    public static async Task<ErrorReason> DeleteUser()
    {
        Debugger.Verbose($"TorvaneHelper.DeleteUser type:{LoggedInType}");
        // Without a social login the bridge is null, and the account is deleted without a
        // confirmation. Only failures are logged here; UserDataDeleteHelper logs the success once
        // everything is deleted.
        var result = await DeleteUserInternal(GetLoginBridge(LoggedInType));
        if (!result.isOk) AnalyticsHelper.LogAccountDeleteFailed(result.reason);
        return result;
    }

    public static async Task<ErrorReason> DeleteUserInternal(LoginBridge? bridge)
    {
        if (!IsReady) return new(false, "Not Logined");
        try
        {
            if (bridge != null)
            {
                // This service demands a new sign-in before a deletion.
                if (LoggedInType == LoginBridge.TYPE.APPLE) bridge.Reset();
                if (!await LogIn(bridge)) return new(false, "Login Failed");
            }
            // SessionKey alone selects the account, so signing in through the bridge only confirms
            // the deletion and doesn't change which account goes.
            var reply = await Backend.DeleteId(SessionKey);
            if (reply is not { result: "success" }) return new(false, reply == null ? "DeleteId response is null" : reply.reason ?? "");
            Debugger.Verbose($"TorvaneHelper.DeleteUserAsync success. userid: {UserId}");
            return ErrorReason.Ok;
        }
        catch (Exception e)
        {
            // Exceptions become a failed result, so callers need to check only `isOk`.
            Debugger.Error($"TorvaneHelper.DeleteUser failed exception {e.Message}.");
            return new(false, e.Message);
        }
    }
}
