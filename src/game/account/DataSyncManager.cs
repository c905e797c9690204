using Glintmoor.Engine;
using Glintmoor.Game.Account.Realtime;
using Glintmoor.Game.Account.Realtime.Drumond;
using Glintmoor.Game.Data;

namespace Glintmoor.Game.Account;

public enum DataSyncResultType { FAIL, CONNECTED, DISCONNECTED }

public sealed record DataSyncResultPopupParam(DataSyncResultType resultType, LoginBridge.TYPE loginType);

/// <summary>
/// Signing in to a social account, to play on with the same progress on another device. Only offered where such an account
/// can be used. The game's own account keeps a save without it, too.
/// </summary>
public static class DataSyncManager
{
    public const string DataSyncKey = "SHOW_DATA_SYNC";
    const string BoughtKey = "SHOW_DATA_SYNC_BUY";
    const int LevelsBefore = 9;
    const double Patience = 15;

    public static bool IsLogin => TorvaneHelper.IsSocialLoggedIn;
    public static bool CanShowBanner => !IsLogin && MultiPlatformUtility.IsDataSyncSupported;
    public static bool HasSynced => Preferences.HasKey(DataSyncKey);

    /// <summary>Offers to sign in, once in the lobby. Returns true if the popup opens.</summary>
    public static bool TryShowDataSyncPopup(bool queue)
    {
        if (HasSynced || Root.Data!.TotalClearedLevelCount <= LevelsBefore || !MultiPlatformUtility.IsDataSyncSupported) return false;
        Preferences.SetInt(DataSyncKey, 1);
        if (IsLogin) return false;
        if (queue) PopupManager.Queue(nameof(DataSyncLoginPopup));
        else PopupManager.Show(nameof(DataSyncLoginPopup));
        return true;
    }

    /// <summary>Offers to sign in once after a purchase.</summary>
    public static void OfferAfterPurchase()
    {
        if (Preferences.HasKey(BoughtKey) || !MultiPlatformUtility.IsDataSyncSupported) return;
        Preferences.SetInt(BoughtKey, 1);
        if (!IsLogin) PopupManager.Queue(nameof(DataSyncLoginPopup));
    }

    public static async Task ProcessSocialLogin(LoginBridge.TYPE type)
    {
        var result = DataSyncResultType.FAIL;
        Platform.Platform.SetRecoverPoint("datasynclogin");
        ScreenLock.Lock(true);
        try
        {
            var login = await TorvaneHelper.SocialLogin(type);
            if (login is LoginResult.Success or LoginResult.SuccessWithResolveDuplicateLogin)
            {
                // The popup with the two saves needs clicks, so it has taken the lock away.
                if (!ScreenLock.IsLock) ScreenLock.Lock(true);
                if (await FennickHelper.SyncWithSocialLoginResult(login, type) == SyncResult.Success) result = DataSyncResultType.CONNECTED;
                else await TorvaneHelper.SocialLogout();
            }
        }
        catch (Exception e) when (e is not OperationCanceledException) { Log.Exception(e); }
        finally { ScreenLock.Unlock(); }
        QuitPopupWithResult(new(result, type));
        // The player's save is safe by now. The id by which other players know them may take longer.
        if (result == DataSyncResultType.CONNECTED) await Quietly(AfterDataSyncSuccessAsync);
    }

    /// <summary>Takes over the user id that belongs to the player's social account. The first device uploads its own for that.</summary>
    public static async Task AfterDataSyncSuccessAsync()
    {
        if (string.IsNullOrEmpty(TeamDBController.Instance.DatabaseUrl)) return;
        var (ids, identity) = (UserIdManager.Instance, TorvaneHelper.GetLoginBridge(TorvaneHelper.LoggedInType)?.UniqueId);
        if (string.IsNullOrWhiteSpace(await ids.GetMatchedUserIdWithFacebookId(identity))) await ids.UploadUserIdWithFacebookId(identity);
        await ids.DownloadUserIdWithFacebookId(identity);
        await BeginAnew();
    }

    /// <summary>Connects to the team database again, with the user id that's stored now.</summary>
    internal static async Task BeginAnew()
    {
        var players = TeamDBController.Instance;
        if (string.IsNullOrEmpty(players.DatabaseUrl)) return;
        await UserIdManager.Instance.LoadUserId();
        UserIdManager.Instance.ConfirmUserId();
        var (url, path) = (players.DatabaseUrl, players.RootRefPath);
        players.Clear();
        players.Initialize(url, path);
        var end = World.Current.Clock.RealTime + Patience;
        await Wait.Until(() => players.InitState == TeamDBController.InitializeState.Initialized || World.Current.Clock.RealTime >= end);
    }

    internal static async Task Quietly(Func<Task> step)
    {
        try { await step(); }
        catch (IOException e) { Debugger.Verbose($"DataSyncManager : {e.Message}"); }
    }

    public static void QuitPopupWithResult(DataSyncResultPopupParam param)
    {
        ScreenLock.Unlock();
        Flow.Run(async () =>
        {
            await DataSyncResultPopup.Ask(param);
            if (PopupManager.CurrentPopup?.GetName() == nameof(DataSyncLoginPopup)) PopupManager.CloseByName(nameof(DataSyncLoginPopup));
        });
    }

    public static string GetLoginSpriteName(DataSyncResultType result, LoginBridge.TYPE type) => (result, type) switch
    {
        (DataSyncResultType.FAIL, _) => "img_disconnect",
        (DataSyncResultType.CONNECTED, LoginBridge.TYPE.FACEBOOK) => "img_fb",
        (DataSyncResultType.DISCONNECTED, LoginBridge.TYPE.FACEBOOK) => "img_fb_disconnect",
        (DataSyncResultType.DISCONNECTED, LoginBridge.TYPE.APPLE) => "img_ios_disconnect",
        _ => "img_ios",
    };

    public static string GetPlatformSpriteName(bool isSignedIn) =>
        GetLoginSpriteName(isSignedIn ? DataSyncResultType.CONNECTED : DataSyncResultType.DISCONNECTED, LoginBridge.TYPE.FACEBOOK);

    /// <summary>The name by which players know the service they sign in to.</summary>
    public static string NameOf(LoginBridge.TYPE type) => TorvaneHelper.GetLoginBridge(type)?.BridgeName ?? "";
}
