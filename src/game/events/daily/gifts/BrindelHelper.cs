using System.Text;
using Glintmoor.Engine;
using Glintmoor.Game.Account;
using Glintmoor.Game.Events.Daily.Gifts.Brindel;

namespace Glintmoor.Game.Events.Daily.Gifts;

public enum DefaultReceiveItemsResult { Success, Empty, LoadItemFail, ReceiveItemFail, UserCancelled }

/// Gifts that were sent to the player's account. What he receives is written down before the service hears of it:
/// whatever has left its queue by the next time is his, even if nobody heard the answer.
public static class BrindelHelper
{
    const string PendingKey = "BrindelPending", Where = "brindel", Failure = "failure";

    /// An alert with more lines would leave the window.
    const int MostLines = 12;

    sealed record Pending(string account, ItemInfo[] items);

    public static async Task<ItemInfo[]?> LoadItems()
    {
        if (!TorvaneHelper.IsReady || await Backend.LoadItems(TorvaneHelper.SessionKey) is not { } answer || answer.result == Failure) return null;
        return answer.items;
    }

    public static async Task<bool> ReceiveItem(string itemId) =>
        TorvaneHelper.IsReady && await Backend.ReceiveItems(TorvaneHelper.SessionKey, new(itemId)) is { } answer && answer.result != Failure;

    public static async Task<bool> ReceiveMultipleItems(string[] itemIds) =>
        TorvaneHelper.IsReady && await Backend.ReceiveMultipleItems(TorvaneHelper.SessionKey, new(itemIds)) is { } answer && answer.result != Failure;

    /// The last word of the game's own name on this machine.
    public static string GetRepositoryId() => NativeInterface.GetBundleIdentifier().Split('.')[^1];

    public static async Task<DefaultReceiveItemsResult> ShowDefaultReceiveItemsPopup()
    {
        if (!await TorvaneHelper.WaitReady() || await LoadItems() is not { } queue) return DefaultReceiveItemsResult.LoadItemFail;
        await Settle(queue);
        // What this version can't give stays where it is.
        var items = queue.Where(static i => i.Content != null).ToArray();
        if (items.Length == 0) return DefaultReceiveItemsResult.Empty;
        await LobbyRest.Come();
        if (!await Confirm(items)) return DefaultReceiveItemsResult.UserCancelled;
        return await Receive(items) ? DefaultReceiveItemsResult.Success : DefaultReceiveItemsResult.ReceiveItemFail;
    }

    static async Task<bool> Confirm(ItemInfo[] items)
    {
        var text = new StringBuilder();
        foreach (var item in items.Take(MostLines)) text.Append($"- [{item.type}] {item.itemName} : {item.itemCount}\n");
        if (items.Length > MostLines) text.Append($"and {items.Length - MostLines} more");
        var answer = new TaskCompletionSource<bool>();
        Platform.Platform.SystemAlert("Receive Items", text.ToString(), "receive", null, answer.SetResult);
        return await answer.Task;
    }

    /// Touches rest only for this moment.
    static async Task<bool> Receive(ItemInfo[] items)
    {
        using var held = new ScreenMultiLock(true);
        await Preferences.Together(() => PrefsUtil.SetObject(PendingKey, new Pending(TorvaneHelper.UserId ?? "", items)));
        if (!await ReceiveMultipleItems([.. items.Select(static i => i._id)])) return false;
        Give(items);
        return true;
    }

    static void Give(IEnumerable<ItemInfo> items)
    {
        var things = items.SelectMany(static i => i.Content ?? []).ToArray();
        _ = Grant.Give(things, Where, static () => Preferences.DeleteKey(PendingKey));
        LobbyRest.Fly(things);
    }

    /// What was being received when its answer was lost or the game ended.
    static async Task Settle(ItemInfo[] queue)
    {
        if (Preferences.GetString(PendingKey).Length == 0 || PrefsUtil.GetObject<Pending>(PendingKey) is not { } pending || pending.account != TorvaneHelper.UserId) return;
        var received = pending.items.Where(i => !Array.Exists(queue, q => q._id == i._id)).ToArray();
        if (received.Length > 0) await LobbyRest.Come();
        Give(received);
    }
}
