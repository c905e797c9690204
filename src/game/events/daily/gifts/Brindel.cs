/*
 * Talks to the service that holds a player's gifts. The three request methods go through Ask,
 * which builds the address and sets the key's header, and then through CallRestApi, which posts
 * the JSON text. The address, the time limit and the headers are kept in a State of the current
 * World, so a header set once goes along with later calls too.
 */
using Glintmoor.Engine;
using Glintmoor.Game.Account;
using Glintmoor.Game.Platform.Backend;

namespace Glintmoor.Game.Events.Daily.Gifts.Brindel;

public sealed record ReceiveItemsParam(string itemId);
public sealed record ReceiveMultipleItemsParam(string[] itemIds);
public sealed record LoadItemsResult(string? result, string? reason, ItemInfo[]? items);
public sealed record ReceiveItemsResult(string? result, string? reason);
public sealed record ReceiveMultipleItemsResult(string? result, string? reason);

/// <summary>One gift that waits for the player at the service.</summary>
public sealed record ItemInfo(string _id, string type, string itemId, string itemName, int itemCount)
{
    /// <summary>What the gift contains. Null if this version doesn't know the item.</summary>
    public Amount[]? Content =>
        type switch { "shop" => Grant.OfShop(itemId, itemCount), "inventory" => Grant.OfInventory(itemId, itemCount), _ => null };

    public override string ToString() => $"{_id} / {type} / {itemId} / {itemCount}";
}

/// <summary>The service that keeps gifts until they are received.</summary>
public static class Backend
{
    static State state => World.Current.Get<State>();

    public static Task<LoadItemsResult?> LoadItems(string? apiKey) => Ask<LoadItemsResult>(apiKey, "/LoadItems", "");
    public static Task<ReceiveItemsResult?> ReceiveItems(string? apiKey, ReceiveItemsParam param) =>
        Ask<ReceiveItemsResult>(apiKey, "/ReceiveItems", SimpleJsonConverter.Serialize(param));
    public static Task<ReceiveMultipleItemsResult?> ReceiveMultipleItems(string? apiKey, ReceiveMultipleItemsParam param) =>
        Ask<ReceiveMultipleItemsResult>(apiKey, "/ReceiveMultipleItems", SimpleJsonConverter.Serialize(param));

    public static void SetHeader(string name, string value) => state.headers[name] = value;

    /// <summary>
    /// Returns null without sending anything if no address is configured. BrindelHelper treats that
    /// null like a lost answer.
    /// </summary>
    static async Task<T?> Ask<T>(string? apiKey, string path, string text) where T : class
    {
        if (state.apiRootUrl is not { Length: > 0 } home) return null;
        // The headers outlive the call, so the key is written anew each time. A null key becomes
        // empty text, which also replaces the key of an earlier call.
        SetHeader("apiKey", apiKey ?? "");
        return await CallRestApi<T>(home + path, text);
    }

    /// <summary>
    /// Takes a complete address and sends the headers as they stand, including an apiKey left by an
    /// earlier Ask.
    /// </summary>
    public static Task<T?> CallRestApi<T>(string apiUrl, string paramJsonStr) where T : class =>
        ServiceCall.Post<T>("Brindel", apiUrl, paramJsonStr, state.timeOutSec, state.headers);

    sealed class State
    {
        /// <summary>
        /// Read once, when the State is created. A later change of the configuration has no effect
        /// on this World.
        /// </summary>
        public readonly float timeOutSec = BrindelConfig.TimeOutSec;
        public readonly string? apiRootUrl = BrindelConfig.Url;
        public readonly Dictionary<string, string> headers = new() { ["Content-Type"] = "application/json" };
    }
}
