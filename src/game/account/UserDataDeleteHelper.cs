using Glintmoor.Device;
using Glintmoor.Engine;
using Glintmoor.Game.Analytics;

namespace Glintmoor.Game.Account;

/// Deletes everything that is known of a player: first at the services, then, with the next start, in this game.
public static class UserDataDeleteHelper
{
    const string DeletedKey = "ACCOUNT_DELETED";

    /// While it's asked, the settings behind it don't close.
    public static bool IsDeleting { get => World.Current.Get<State>().IsDeleting; private set => World.Current.Get<State>().IsDeleting = value; }

    public static bool NeedToDelete
    {
        get => Preferences.GetInt(DeletedKey) == 1;
        set
        {
            Preferences.SetInt(DeletedKey, value ? 1 : 0);
            Preferences.Flush();
        }
    }

    /// Each deletes the player at one service, in this order; the account goes last.
    public static IList<Func<Task<ErrorReason>>> Services => World.Current.Get<State>().Services;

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

    public static async Task<ErrorReason> ProcessDeleteAccount()
    {
        var result = await DeleteMultiContentsData();
        if (result.isOk) result = await DeleteLoginAccount();
        if (result.isOk) ActivateDeletionKey();
        return result;
    }

    public static async Task<ErrorReason> DeleteMultiContentsData()
    {
        foreach (var delete in Services)
            if (await delete() is { isOk: false } failed) return failed;
        return ErrorReason.Ok;
    }

    /// An account that nobody can sign in to from elsewhere is simply left behind.
    public static Task<ErrorReason> DeleteLoginAccount() => TorvaneHelper.IsSocialLoggedIn ? TorvaneHelper.DeleteUser() : Task.FromResult(ErrorReason.Ok);

    public static void ActivateDeletionKey()
    {
        NeedToDelete = true;
        AnalyticsHelper.LogAccountDeleteSucceed();
    }

    sealed class State
    {
        public bool IsDeleting;
        public readonly List<Func<Task<ErrorReason>>> Services = [];
    }
}
