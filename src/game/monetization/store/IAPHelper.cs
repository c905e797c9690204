using System.Globalization;
using Glintmoor.Device;
using Glintmoor.Engine;
using Glintmoor.Game.Analytics;
using Glintmoor.Game.Monetization.Ads;
using Pf = Glintmoor.Game.Platform.Platform;

namespace Glintmoor.Game.Monetization.Store;

/// <summary>
/// Buys one item at a time. Whatever the store delivers, now or at a later start, is granted once: the goods are saved together
/// with the transaction's id, and only then is the purchase confirmed to the store.
/// </summary>
public sealed class IAPHelper : Singleton<IAPHelper>
{
    const string GrantedKey = "Qarn_granted_transactions";
    const int Remembered = 20;

    // The store writes these currencies as people know them.
    static readonly HashSet<string> symbolSupportIsoTable =
    [
        "USD", "CAD", "AUD", "JPY", "EUR", "GBP", "KRW", "RUB", "BRL", "MXN", "CNY", "TWD", "HKD", "INR", "EGP", "TRY",
    ];

    readonly IStore store = OutsideServices.Current.Store;
    TaskCompletionSource<PurchaseOutput>? running;
    ShopItem? wanted;
    string wantedWhere = "";

    static HarrowbyInstance? catalogue => HarrowbyInstance.Instance;

    public InitStateType InitState { get; private set; }
    public bool IsPurchasing => running != null;

    public IAPHelper()
    {
        store.Delivered += purchase => Flow.Run(() => ProcessPurchase(purchase));
        store.Failed += (_, reason) => Answer(new(false, Str2Reason(reason)));
    }

    public static Reason Str2Reason(string text) => Enum.TryParse<Reason>(text, true, out var reason) ? reason : Reason.Unknown;

    // ---- Opening ----

    public async Task<InitializationOutput> Initialize()
    {
        if (!Reachability.Current.IsReachable) return new(false, Reason.NetworkNotReachable);
        if (InitState != InitStateType.None)
            return new(false, InitState == InitStateType.Initialized ? Reason.AlreadyInitialized : Reason.AlreadyOnProcess);
        InitState = InitStateType.Initializing;
        try
        {
            if (await store.Open([.. (catalogue?.shopItems ?? []).Select(Offered)]) is { } problem)
            {
                Debugger.Warning("IAPHelper.OnInitializeFailed::reason : " + problem);
                return new(false, Str2Reason(problem));
            }
            InitState = InitStateType.Initialized;
            AnalyticsHelper.LogEvent("IAPHelper_Initialized", "success");
            return new(true, Reason.None);
        }
        catch (Exception e)
        {
            Debugger.Warning("IAPHelper.Initialize::exception.Message: " + e.Message);
            return new(false, Str2Reason(e.Message));
        }
        finally
        {
            if (InitState == InitStateType.Initializing) InitState = InitStateType.None;
        }
    }

    static StoreProduct Offered(ShopItem item) =>
        new(item.id, "$" + item.price, Price(item), Lasts: item.productType == ShopItem.ProductType.NonConsumable);

    static decimal Price(ShopItem item) =>
        decimal.TryParse(item.price, NumberStyles.Number, CultureInfo.InvariantCulture, out var price) ? price : 0;

    /// <summary>Takes over the store's prices, which players read beside each item from then on.</summary>
    public bool UpdateServerPrices()
    {
        foreach (var product in store.Products)
        {
            var price = symbolSupportIsoTable.Contains(product.Currency)
                ? product.Price
                : string.Create(CultureInfo.CurrentCulture, $"{product.Currency} {product.Amount}");
            catalogue?.GetShopItemByID(product.Id)?.SetServerPrice(price);
        }
        return true;
    }

    // ---- Buying ----

    public async Task<PurchaseOutput> Purchase(string productID, string where)
    {
        // When the player comes back from the store's window, that doesn't count as a return to the game.
        Pf.SetRecoverPoint("harrowby");
        AdManager.Instance.SkipInterstitial(50);
        AnalyticsHelper.LogEvent("purchase", "try", productID, Profile.LastStageName);
        var item = catalogue?.GetShopItemByProductID(productID);
        if (Refuse(item) is not Reason.None and var reason) return new(false, reason);
        var answer = running = new();
        (wanted, wantedWhere) = (item, where);
        try { store.Buy(item!.id, item.Title); }
        catch (Exception e)
        {
            Log.Exception(e);
            Answer(new(false, Reason.Unknown));
        }
        return await Wait.For(answer.Task);
    }

    Reason Refuse(ShopItem? item) =>
        !Reachability.Current.IsReachable ? Reason.NetworkNotReachable
        : InitState != InitStateType.Initialized ? Reason.Uninitialized
        : IsPurchasing ? Reason.AlreadyOnProcess
        : item == null ? Reason.InvalidProductId
        : store.Products.Any(p => p.Id == item.id) ? Reason.None
        : Reason.NullProduct;

    void Answer(PurchaseOutput output)
    {
        var asked = running;
        (running, wanted) = (null, null);
        asked?.TrySetResult(output);
    }

    async Task ProcessPurchase(StorePurchase purchase)
    {
        if (catalogue?.GetShopItemByID(purchase.ProductId) is not { } item)
        {
            // A later version may know the item. The purchase isn't confirmed, so the store keeps it until then.
            Debugger.Error($"The store delivers '{purchase.ProductId}', which nobody sells.");
            if (wanted?.id == purchase.ProductId) Answer(new(false, Reason.NullProduct));
            return;
        }
        var isWanted = wanted == item;
        var granted = Preferences.GetString(GrantedKey).Split(' ', StringSplitOptions.RemoveEmptyEntries);
        var isDue = isWanted || item.productType == ShopItem.ProductType.Consumable || item.IsSellable;
        if (isDue && !granted.Contains(purchase.TransactionId))
            await Preferences.Together(() =>
            {
                // An item that's bought only once comes back after a new installation. That's no new purchase.
                if (!isWanted && item.productType == ShopItem.ProductType.NonConsumable) Trade.Receive(item, "restore");
                else
                {
                    InAppPurchaseEx.Purchase(item, isWanted ? wantedWhere : "recovery");
                    SetPurchasedUserProperty(item);
                }
                Harrowby.IsRich = true;
                Preferences.SetString(GrantedKey, string.Join(' ', granted.Append(purchase.TransactionId).TakeLast(Remembered)));
            });
        _ = Flow.Run(() => Confirm(purchase.TransactionId));
        if (isWanted) Answer(new(true, Reason.None, purchase.TransactionId));
    }

    // As long as the goods don't lie on the disk, the store keeps the purchase for the next start.
    async Task Confirm(string transactionId)
    {
        while (!Preferences.CanSave) await Wait.RealSeconds(1);
        store.Confirm(transactionId);
    }

    static void SetPurchasedUserProperty(ShopItem item)
    {
        var amount = (int)Math.Round(Price(item), MidpointRounding.ToEven);
        AnalyticsHelper.SetUserProperty("total_purchase_count", (++Pf.TotalPurchaseCount).ToString(CultureInfo.InvariantCulture));
        AnalyticsHelper.SetUserProperty("total_purchase_amount", (Pf.TotalPurchaseAmount += amount).ToString(CultureInfo.InvariantCulture));
        AnalyticsHelper.SetUserProperty("ltv", (Pf.LTV += amount).ToString(CultureInfo.InvariantCulture));
    }

    /// <summary>Asks the store for items that are bought only once, so that the player has them after a new installation, too.</summary>
    public async Task<RestoreOutput> Restore()
    {
        Pf.SetRecoverPoint("harrowby");
        if (!Reachability.Current.IsReachable) return new(false, Reason.NetworkNotReachable);
        if (InitState != InitStateType.Initialized) return new(false, Reason.Uninitialized);
        return await store.Restore() ? new(true, Reason.None) : new(false, Reason.FailRestoreTransactions);
    }
}
