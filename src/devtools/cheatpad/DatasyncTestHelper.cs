using Glintmoor.Engine;
using Glintmoor.Engine.Ui;
using Glintmoor.Game.Account;

namespace Glintmoor.Game.Devtools.CheatPad.Testautomator;

/// <summary>
/// Signs in and synchronises for tests, as a player would. It only works in worlds without a machine, which are those
/// of tests and the tour, so that no other program can sign a player in.
/// </summary>
public static class DatasyncTestHelper
{
    static State state => World.Current.Get<State>();
    static bool IsOpen => !World.Current.HasMachine;

    public static void Idle()
    {
        if (IsOpen) Log.Info("DatasyncTestHelper Constructor");
    }

    public static bool IsSyncInitialized() => FennickHelper.IsSyncInitialized;
    public static bool IsSocialLoggedIn() => TorvaneHelper.IsSocialLoggedIn;

    public static bool CheckFennickInit()
    {
        Log.Info("CheckFennickInit is not supported in this build : return false");
        return false;
    }

    public static bool SetDummyDataConflictResolver()
    {
        if (IsOpen) FennickHelper.SetDataConflictResolver(new DummyDataConflictResolver());
        return IsOpen;
    }

    public static bool ConnectFennickOnFacebook() => Run(() => ConnectAsync(LoginBridge.TYPE.FACEBOOK));
    public static bool StartToConnectFennickOnEditor() => ConnectFennickOnFacebook();
    public static bool ConnectFennickOnApple() => Run(() => ConnectAsync(LoginBridge.TYPE.APPLE));
    public static bool SocialLoginFacebook() => Run(() => SocialLogin(LoginBridge.TYPE.FACEBOOK));
    public static bool SocialLoginApple() => Run(() => SocialLogin(LoginBridge.TYPE.APPLE));

    /// <summary>Fills in the sign-in dialog with the access token from the tests' settings.</summary>
    public static void SendToken()
    {
        if (!IsOpen
                || World.Current.Root.GetAllInChildren<TextField>().Find(static f => f.Name == "SignInName") is not { } name
                || ServiceSettings.Get("test_access_token") is not { } token)
        {
            Log.Warning("Nobody asks for a pass, or there is none.");
            return;
        }
        name.Text = token;
        name.Ended?.Invoke(name.Text, EditEnd.Entered);
    }

    public static void ResetUniumConnection() => Log.Info("ResetUniumConnection");

    static bool Run(Func<Task> hook)
    {
        if (IsOpen) Flow.Run(hook);
        return IsOpen;
    }

    // Signs in once in a run. Later calls do nothing, whichever service they name.
    static async Task SocialLogin(LoginBridge.TYPE type)
    {
        if (state.hasSocialLoginCalled)
        {
            Log.Info("-------------- hasSocialLoginCalled");
            return;
        }
        state.hasSocialLoginCalled = true;
        await TorvaneHelper.SocialLogin(type);
        await Wait.Seconds(1);
    }

    static async Task ConnectAsync(LoginBridge.TYPE type)
    {
        if (state.hasConnectCalled)
        {
            Log.Info("----------- hasConnectCalled");
            return;
        }
        state.hasConnectCalled = true;
        await FennickHelper.SyncWithSocialLoginResult(LoginResult.Success, type);
        await Wait.Seconds(1);
    }

    sealed class State { public bool hasSocialLoginCalled, hasConnectCalled; }
}

/// <summary>Resolves conflicts without asking the player: the server's copy always wins.</summary>
public sealed class DummyDataConflictResolver : IDataConflictResolver
{
    public bool IsReadyToResolve => PageManager.CurrentPage != null && !PageManager.IsChanging;
    public bool IsPlayerBusy => false;

    public Task<ResolveDataConflictResult> Execute(
        string clientLastUpdatedAt, IReadOnlyDictionary<string, DataObjectBase> clientDatas,
        string? serverLastUpdatedAt, IReadOnlyDictionary<string, DataObjectBase> serverDatas)
    {
        Log.Info("-----------[Torvane] select server data immediately");
        return Task.FromResult(ResolveDataConflictResult.SelectServer);
    }
}
