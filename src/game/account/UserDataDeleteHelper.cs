using Glintmoor.Device;
using Glintmoor.Engine;
using Glintmoor.Game.Account.Realtime;
using Glintmoor.Game.Account.Realtime.Drumond;
using Glintmoor.Game.Analytics;

namespace Glintmoor.Game.Account;

/// <summary>
/// Deletes everything that's stored about the player: first at the services and then, after the game has closed, on this machine.
/// If the second part is interrupted, the next start completes it.
/// </summary>
public static class UserDataDeleteHelper
{
    const string DeletedKey = "ACCOUNT_DELETED";

    /// <summary>True while the player is asked, and until the deletion has ended. The settings behind stay open meanwhile.</summary>
    public static bool IsDeleting
    {
        get => World.Current.Get<State>().IsDeleting;
        private set => World.Current.Get<State>().IsDeleting = value;
    }

    public static bool NeedToDelete
    {
        get => Preferences.GetInt(DeletedKey) == 1;
        set
        {
            Preferences.SetInt(DeletedKey, value ? 1 : 0);
            Preferences.Flush();
        }
    }

    /// <summary>
    /// Functions that delete a player's data at the services of single features, by the player's id.
    /// They're called after the realtime backend has deleted the player, and before the account is deleted.
    /// </summary>
    public static IList<Func<string, Task<ErrorReason>>> Services => World.Current.Get<State>().Services;

    public static void CheckAccountDeletion()
    {
        if (NeedToDelete) PlayerData.Erase();
    }

    public static async Task ShowDeleteAccountPopup()
    {
        if (IsDeleting) return;
        if (!Reachability.Current.IsReachable)
        {
            await DataSyncResultPopup.Ask(new(DataSyncResultType.FAIL, LoginBridge.TYPE.NONE));
            return;
        }
        IsDeleting = true;
        try
        {
            if (!await AccountDeletionHelper.Show()) return;
            ErrorReason result;
            using (new ScreenLock(true)) result = await ProcessDeleteAccount();
            if (!result.isOk)
            {
                await AccountDeletionHelper.ShowFailPopup(result);
                return;
            }
            await AccountDeletionHelper.ShowCompleteAndQuitPopup();
            Phone.Current.Leave();
        }
        finally { IsDeleting = false; }
    }

    /// <summary>Deletes the player at all services. If that fails, connects to the team database again, as before.</summary>
    public static async Task<ErrorReason> ProcessDeleteAccount()
    {
        var players = TeamDBController.Instance;
        var (url, path) = (players.DatabaseUrl, players.RootRefPath);
        players.Clear();
        var result = await Delete();
        if (result.isOk) ActivateDeletionKey();
        else if (url.Length > 0) players.Initialize(url, path);
        return result;
    }

    static async Task<ErrorReason> Delete()
    {
        try { return await DeleteMultiContentsData() is { isOk: false } failed ? failed : await DeleteLoginAccount(); }
        catch (Exception e) when (e is not OperationCanceledException) { return new(false, e.Message); }
    }

    public static async Task<ErrorReason> DeleteMultiContentsData()
    {
        if (UserIdManager.Instance.GetCurrentUserId() is not { } id || string.IsNullOrWhiteSpace(id)) return ErrorReason.Ok;
        if (TeamDBController.Instance.DatabaseUrl.Length > 0 && !await DeletePlayer(id)) return new(false, "fail to delete drumond userinfo");
        foreach (var delete in Services)
            if (await delete(id) is { isOk: false } failed) return failed;
        return ErrorReason.Ok;
    }

    static async Task<bool> DeletePlayer(string id)
    {
        try { return await CommonAPI.RequestDeleteUser(id); }
        catch (IOException) { return false; }
    }

    /// <summary>Only deletes an account with a social login. Any other is left behind, as nobody can sign in to it from elsewhere.</summary>
    public static Task<ErrorReason> DeleteLoginAccount() =>
        TorvaneHelper.IsSocialLoggedIn ? TorvaneHelper.DeleteUser() : Task.FromResult(ErrorReason.Ok);

    public static void ActivateDeletionKey()
    {
        NeedToDelete = true;
        AnalyticsHelper.LogAccountDeleteSucceed();
    }

    sealed class State
    {
        public bool IsDeleting;
        public readonly List<Func<string, Task<ErrorReason>>> Services = [];
    }
}
