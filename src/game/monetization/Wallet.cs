/*
 * Forwards static calls to the WalletInstance held by the current World, so callers need no
 * reference to it. While none is set, the getter of `current` reports an error, and the calls do
 * nothing or give 0, false, null or an empty list. WalletInstance sends its changes back through
 * TellChanged and TellLoaded, which raise the events here.
 */
using Glintmoor.Engine;

namespace Glintmoor.Game.Monetization;

/// <summary>The player's wallet, from anywhere.</summary>
public static class Wallet
{
    static State state => World.Current.Get<State>();

    public static WalletInstance? current
    {
        get
        {
            if (state.Current == null) Debugger.Error("Wallet.current is null");
            return state.Current;
        }
        set
        {
            // The outgoing wallet is saved before it's replaced, or its changes since the last
            // save would be lost. One that isn't loaded is skipped, as its Save would only report
            // an error.
            if (state.Current is { loaded: true } old) old.Save();
            state.Current = value;
        }
    }

    /// <summary>The item, and by how much its count changed. Listeners may change the wallet in turn.</summary>
    public static event Action<InventoryItem, int> itemChangedCallback
    {
        add => state.ItemChanged += value;
        remove => state.ItemChanged -= value;
    }
    public static event Action loadingDoneCallback { add => state.LoadingDone += value; remove => state.LoadingDone -= value; }

    internal static void TellChanged(InventoryItem item, int delta) => state.ItemChanged?.Invoke(item, delta);
    internal static void TellLoaded() => state.LoadingDone?.Invoke();

    public static InventoryItem? Get(string id) => current?.Get(id);
    public static int GetItemCount(string id) => current?.GetItemCount(id) ?? 0;
    public static void Gain(string itemId, int count, string? where = null) => current?.Gain(itemId, count, where);
    public static void Gain(ShopItem shopItem, string where) => current?.Gain(shopItem, where);
    public static bool Use(string id, int count, string? where = null) => current?.Use(id, count, where) ?? false;
    public static void Refund(ShopItem shopItem) => current?.Refund(shopItem);
    public static bool Save() => current?.Save() ?? false;
    public static string? ToJson() => current?.ToJson();
    public static bool LoadFromJson(string json, bool ignoreChangedEvent) => current?.LoadFromJson(json, ignoreChangedEvent) ?? false;
    public static bool hasNonConsumable => current?.hasNonConsumable ?? false;
    /// <summary>
    /// Reads the state directly: `current` would report an error when no wallet is set, which is a
    /// valid answer here.
    /// </summary>
    public static bool IsValid() => state.Current is { loaded: true };
    public static IReadOnlyList<InventoryItem> inventory => current?.inventory ?? [];
    public static void MigrationFromBalanceToInventory(string id) => current?.MigrationFromBalanceToInventory(id);

    /// <summary>
    /// Listeners are kept beside the wallet, not in it, so they stay subscribed when `current` is
    /// replaced.
    /// </summary>
    sealed class State
    {
        public WalletInstance? Current;
        public Action<InventoryItem, int>? ItemChanged;
        public Action? LoadingDone;
    }
}
