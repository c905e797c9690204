/*
 * Gives the rest of the game static access to the one `IAPHelper`, and keeps the flag that marks a
 * paying player. `InitHarrowby` waits for a network, opens the store, takes over its prices and
 * then asks for earlier purchases. Opening has to come first, because `IAPHelper` refuses to buy
 * or restore until it is initialized. Refunds and the switching off of items look in the
 * catalogue, `HarrowbyInstance`, and change nothing while there is none.
 */
using Glintmoor.Device;
using Glintmoor.Engine;

namespace Glintmoor.Game.Monetization.Store;

/// <summary>Why something in the store went as it did. The names are those that platforms give.</summary>
public enum Reason
{
    /// <summary>
    /// Goes with success. `IAPHelper.Str2Reason` matches the store's text against these names,
    /// ignoring case, and reads a text that fits none as `Unknown`, so renaming a member changes
    /// how a failure is understood.
    /// </summary>
    None = 0,
    NetworkNotReachable = 2,
    AlreadyOnProcess = 3,
    InvalidProductId = 4,
    InvalidId = 5,
    NullProduct = 6,
    FailRestoreTransactions = 7,
    Unknown = 8,
    Uninitialized = 9,
    AlreadyInitialized = 10,
    PurchasingUnavailable = 11,
    NoProductsAvailable = 12,
    AppNotKnown = 13,
    ExistingPurchasePending = 15,
    ProductUnavailable = 16,
    SignatureInvalid = 17,
    UserCancelled = 18,
    PaymentDeclined = 19,
    DuplicateTransaction = 20,
    UnsupportedStoreType = 21,
}

/// <summary>
/// A failed start goes from `Initializing` back to `None`, so `Initialize` can be tried again.
/// </summary>
public enum InitStateType { None, Initializing, Initialized }

public record CoreOutput(bool ok, Reason reason);
public sealed record InitializationOutput(bool ok, Reason reason) : CoreOutput(ok, reason);
public sealed record RestoreOutput(bool ok, Reason reason) : CoreOutput(ok, reason);
public sealed record PurchaseOutput(bool ok, Reason reason, string transactionId = "") : CoreOutput(ok, reason);

/// <summary>The platform's store, from anywhere.</summary>
public static class Harrowby
{
    static string IS_RICH_KEY => Phone.Current.PackageId + ".isRich";

    public static bool IsInitialized => InitState == InitStateType.Initialized;
    public static InitStateType InitState => IAPHelper.Instance.InitState;
    public static bool IsPurchasing => IAPHelper.Instance.IsPurchasing;

    /// <summary>Whether the player has ever bought something.</summary>
    public static bool IsRich
    {
        get
        {
            // Reading can write: if a valid wallet holds a non-consumable item, a missing flag or
            // a "no" becomes "yes" here. Setting false therefore doesn't last for such a player.
            if (Preferences.GetString(IS_RICH_KEY) != "yes" && Wallet.IsValid() && Wallet.hasNonConsumable)
                Preferences.SetString(IS_RICH_KEY, "yes");
            // A whale counts as rich without the flag being stored.
            return Preferences.GetString(IS_RICH_KEY) == "yes" || Profile.IsIapWhale;
        }
        set => Preferences.SetString(IS_RICH_KEY, value ? "yes" : "no");
    }

    public static Task<InitializationOutput> Initialize() => IAPHelper.Instance.Initialize();
    public static Task<PurchaseOutput> Purchase(string productID, string where) => IAPHelper.Instance.Purchase(productID, where);
    public static Task<RestoreOutput> Restore() => IAPHelper.Instance.Restore();
    /// <summary>The game's page in a store, where it has one.</summary>
    public static void OpenStore(bool isReview = false)
    {
        if (ServiceSettings.Get("store_page") is not { } page) return;
        Debugger.Verbose($"Harrowby.OpenStore : {(isReview ? "review" : "page")}");
        NativeInterface.OpenURL(page);
    }

    public static bool UpdateServerPrices() => IAPHelper.Instance.UpdateServerPrices();

    /// <summary>Connects to the store while the first page is shown, as soon as there is a network.</summary>
    public static async Task InitHarrowby()
    {
        await Wait.Tick();
        while (!Reachability.Current.IsReachable) await Wait.RealSeconds(1);
        // `ok` is also false if the store is already open or being opened, so a second call ends
        // here. After a failure nothing in this method tries again.
        if (!(await Initialize()).ok) return;
        UpdateServerPrices();
        await Restore();
    }

    /// <summary>Takes back what a purchase had given.</summary>
    public static void Refund(string productID)
    {
        var item = HarrowbyInstance.Instance?.GetShopItemByProductID(productID);
        Debugger.Assert(item != null, "IAPHelper.Refund::sitem is null - productId: " + productID);
        if (item != null) Wallet.Refund(item);
    }

    public static void DisableCashPurchase()
    {
        // `&=` can only switch off: an item that was disabled before stays disabled, whatever its
        // type.
        foreach (var item in HarrowbyInstance.Instance?.shopItems ?? []) item.enabled &= item.type != ItemType.Cash2Item;
    }

    public static void DisableShopItemByPriceID(string priceID)
    {
        var item = HarrowbyInstance.Instance?.GetShopItemByProductID(priceID);
        Debugger.Assert(item != null, "IAPHelper.DisableShopItemByPriceID::priceID: " + priceID);
        if (item != null) item.enabled = false;
    }
}
