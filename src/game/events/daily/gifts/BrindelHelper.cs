using System.Text;
using Glintmoor.Engine;
using Glintmoor.Game.Account;
using Glintmoor.Game.Events.Daily.Gifts.Brindel;

namespace Glintmoor.Game.Events.Daily.Gifts;

public enum DefaultReceiveItemsResult { Success, Empty, LoadItemFail, ReceiveItemFail, UserCancelled }

/// <summary>
/// Gifts that were sent to the player's account. `Receive` notes them down before it asks the service to hand them over. If its
/// answer gets lost, `Settle` gives those noted gifts later that the service no longer has.
/// </summary>
public static class BrindelHelper
{
    const string PendingKey = "BrindelPending", Where = "brindel", Failure = "failure";

    // An alert with more lines would leave the window.
    const int MostLines = 12;

    sealed record Pending(string account, ItemInfo[] items);

    // The gifts noted down by `Receive`, with one entry for each account that's used on this machine. Each is stored on its own line.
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

    /// <summary>Receives all items or none. Returns null if the service didn't answer, when both are possible.</summary>
    public static async Task<bool?> ReceiveMultipleItems(string[] itemIds) =>
        !TorvaneHelper.IsReady ? false
        : await Backend.ReceiveMultipleItems(TorvaneHelper.SessionKey, new(itemIds)) is { } answer ? answer.result != Failure : null;

    public static string GetRepositoryId() => NativeInterface.GetBundleIdentifier().Split('.')[^1];

    public static async Task<DefaultReceiveItemsResult> ShowDefaultReceiveItemsPopup()
    {
        if (!await TorvaneHelper.WaitReady()) return DefaultReceiveItemsResult.LoadItemFail;
        var account = TorvaneHelper.UserId ?? "";
        if (await LoadItems() is not { } queue) return DefaultReceiveItemsResult.LoadItemFail;
        await Settle(account, queue);
        // Gifts that this version doesn't know stay at the service.
        var items = queue.Where(static i => i.Content != null).ToArray();
        if (items.Length == 0) return DefaultReceiveItemsResult.Empty;
        if (!await Rests(account) || !await Confirm(items)) return DefaultReceiveItemsResult.UserCancelled;
        return await Receive(account, items) ? DefaultReceiveItemsResult.Success : DefaultReceiveItemsResult.ReceiveItemFail;
    }

    // Waits until the player rests in the lobby. Returns false if they've signed in with another account meanwhile.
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

    // Receives the gifts while the screen is locked.
    static async Task<bool> Receive(string account, ItemInfo[] items)
    {
        using var held = new ScreenMultiLock(true);
        await Preferences.Together(() => Notes = [.. Without(account), new(account, items)]);
        // If the disk can't save the gifts, they stay at the service.
        var isReceived = Preferences.CanSave ? await ReceiveMultipleItems([.. items.Select(static i => i._id)]) : false;
        if (isReceived == true) Give(account, items);
        // Refused, maybe because another device was quicker. Without the note, `Settle` doesn't give the gifts a second time.
        else if (isReceived == false) Notes = Without(account);
        return isReceived == true;
    }

    static void Give(string account, IEnumerable<ItemInfo> items)
    {
        var things = items.SelectMany(static i => i.Content ?? []).ToArray();
        _ = Grant.Give(things, Where, () => Notes = Without(account));
        LobbyRest.Fly(things);
    }

    // Gives the gifts whose receipt was interrupted, because the answer was lost or the game ended.
    static async Task Settle(string account, ItemInfo[] queue)
    {
        if (Array.Find(Notes, n => n.account == account) is not { } note) return;
        var received = note.items.Where(i => !Array.Exists(queue, q => q._id == i._id)).ToArray();
        if (received.Length == 0 || await Rests(account)) Give(account, received);
    }
}
