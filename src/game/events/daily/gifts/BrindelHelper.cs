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

    /// One for each account on this machine, on a line of its own.
    static Pending[] Notes
    {
        get
        {
            var lines = Preferences.GetString(PendingKey).Split('\n', StringSplitOptions.RemoveEmptyEntries);
            return [.. lines.Select(SimpleJsonConverter.Deserialize<Pending>).OfType<Pending>()];
        }
        set => Preferences.SetString(PendingKey, string.Join('\n', value.Select(SimpleJsonConverter.Serialize)));
    }

    static Pending[] Without(string account) => [.. Notes.Where(n => n.account != account)];

    public static async Task<ItemInfo[]?> LoadItems()
    {
        if (!TorvaneHelper.IsReady || await Backend.LoadItems(TorvaneHelper.SessionKey) is not { } answer || answer.result == Failure)
            return null;
        return answer.items;
    }

    public static async Task<bool> ReceiveItem(string itemId) =>
        TorvaneHelper.IsReady
            && await Backend.ReceiveItems(TorvaneHelper.SessionKey, new(itemId)) is { } answer
            && answer.result != Failure;

    /// All or none; nobody knows which when nobody has answered.
    public static async Task<bool?> ReceiveMultipleItems(string[] itemIds) =>
        !TorvaneHelper.IsReady ? false
        : await Backend.ReceiveMultipleItems(TorvaneHelper.SessionKey, new(itemIds)) is { } answer ? answer.result != Failure : null;

    /// The last word of the game's own name on this machine.
    public static string GetRepositoryId() => NativeInterface.GetBundleIdentifier().Split('.')[^1];

    public static async Task<DefaultReceiveItemsResult> ShowDefaultReceiveItemsPopup()
    {
        if (!await TorvaneHelper.WaitReady()) return DefaultReceiveItemsResult.LoadItemFail;
        var account = TorvaneHelper.UserId ?? "";
        if (await LoadItems() is not { } queue) return DefaultReceiveItemsResult.LoadItemFail;
        await Settle(account, queue);
        // What this version can't give stays where it is.
        var items = queue.Where(static i => i.Content != null).ToArray();
        if (items.Length == 0) return DefaultReceiveItemsResult.Empty;
        if (!await Rests(account) || !await Confirm(items)) return DefaultReceiveItemsResult.UserCancelled;
        return await Receive(account, items) ? DefaultReceiveItemsResult.Success : DefaultReceiveItemsResult.ReceiveItemFail;
    }

    /// False when he has signed in with another account meanwhile: that one has gifts of its own.
    static async Task<bool> Rests(string account)
    {
        await LobbyRest.Come();
        return (TorvaneHelper.UserId ?? "") == account;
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
    static async Task<bool> Receive(string account, ItemInfo[] items)
    {
        using var held = new ScreenMultiLock(true);
        await Preferences.Together(() => Notes = [.. Without(account), new(account, items)]);
        // What the disk doesn't keep stays with the service.
        var isReceived = Preferences.CanSave ? await ReceiveMultipleItems([.. items.Select(static i => i._id)]) : false;
        if (isReceived == true) Give(account, items);
        // Another device may have been quicker: those that are gone by the next time are in its hands.
        else if (isReceived == false) Notes = Without(account);
        return isReceived == true;
    }

    static void Give(string account, IEnumerable<ItemInfo> items)
    {
        var things = items.SelectMany(static i => i.Content ?? []).ToArray();
        _ = Grant.Give(things, Where, () => Notes = Without(account));
        LobbyRest.Fly(things);
    }

    /// What was being received when its answer was lost or the game ended.
    static async Task Settle(string account, ItemInfo[] queue)
    {
        if (Array.Find(Notes, n => n.account == account) is not { } note) return;
        var received = note.items.Where(i => !Array.Exists(queue, q => q._id == i._id)).ToArray();
        if (received.Length == 0 || await Rests(account)) Give(account, received);
    }
}
