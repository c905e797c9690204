/*
 * Keeps the player's items in memory and turns them into JSON text and back. Load or LoadFromJson
 * has to come first: until then, calls that go through Checked report an error but still run,
 * while Save refuses. Gain, Use and Refund change an item's count and then tell the listeners
 * through Wallet; Gain and Use also report to analytics. Store puts the text into the preferences,
 * and Save flushes them as well.
 */
using System.Text.Json;
using Glintmoor.Engine;
using Glintmoor.Game.Analytics;

namespace Glintmoor.Game.Monetization;

/// <summary>What the player owns. Changes are told at once and reach the disk with the next save.</summary>
public sealed class WalletInstance
{
    const string StoreKey = "wallet_inventory", DamagedKey = "wallet_inventory_unreadable";
    /// <summary>
    /// Values of `where` that steer the reporting: the first two can mark a gain as bought, the
    /// last two keep a change out of analytics.
    /// </summary>
    const string Bought = "iap", Recovered = "recovery", Restored = "restore", Expired = "restore_expired";

    readonly HarrowbyInstance context;
    readonly List<InventoryItem> items;

    // Items that only a newer version of the game knows, with their counts. They're kept until such a version runs again.
    readonly List<(string Id, JsonElement Count)> foreign = [];

    public WalletInstance(HarrowbyInstance context)
    {
        this.context = context;
        // Only consumables start with an entry. Own adds others when they are gained or loaded, so
        // Find can return null for an item that the context defines.
        items = [.. context.inventoryItems.Where(i => i.consumable).Select(i => new InventoryItem(i.id, context))];
    }

    public bool loaded { get; private set; }
    /// <summary>
    /// This is the live list, not a copy: a gain that adds an item while a caller enumerates it
    /// makes the loop throw.
    /// </summary>
    public IReadOnlyList<InventoryItem> inventory => Checked(items);
    public bool hasNonConsumable => items.Exists(i => !i.consumable && i.count >= 1);

    T Checked<T>(T value)
    {
        if (!loaded) Debugger.Error("Accessing Unloaded Wallet");
        return value;
    }

    InventoryItem? Find(string id) => items.Find(i => i.id == id);
    public InventoryItem? Get(string id) => Checked(Find(id));
    public int GetItemCount(string id) => Get(id)?.count ?? 0;

    InventoryItem Own(string id)
    {
        if (Find(id) is { } owned) return owned;
        var made = new InventoryItem(id, context);
        items.Add(made);
        return made;
    }

    // ---- Gaining and spending ----

    public void Gain(string id, int n, string? where = null)
    {
        Checked(this);
        Gain(id, n, where, where == Bought);
    }

    public void Gain(ShopItem shopItem, string where)
    {
        Checked(this);
        // Here a recovered purchase counts as bought too, while the overload that takes an id
        // accepts only "iap".
        foreach (var package in shopItem.rewards) Gain(package.itemId, package.count, where, where is Bought or Recovered);
    }

    void Gain(string id, int n, string? where, bool isBought)
    {
        var item = Own(id);
        item.Add(n);
        Wallet.TellChanged(item, n);
        // Listeners have heard of restored goods by now, but analytics and the coin event must not
        // count them as new income.
        if (where == Restored) return;
        if (isBought) AnalyticsHelper.LogItemBuy(id, n, item.count, where!, item.RoundedPrice);
        else AnalyticsHelper.LogItemEarn(id, n, item.count, where ?? "", item.RoundedPrice);
        if (id == ActionEventManager.CoinInventoryId) SendGainActionEvent(item.RoundedPrice * n);
    }

    /// <summary>Doesn't ask whether there is enough: callers look first.</summary>
    public bool Use(string id, int n, string? where = null)
    {
        Checked(this);
        if (Find(id) is not { } item)
        {
            Debugger.Error($"Wallet Error : Use of non-existing item [{id}]");
            return false;
        }
        if (item.count == 0) return false;
        // An infinite item is used without being counted down, and neither listeners nor analytics
        // hear of it.
        if (item.IsInfinite) return true;
        item.Take(n);
        Wallet.TellChanged(item, -n);
        Debugger.Assert(where != Bought, "WalletInstance.Use where is iap!!");
        if (where == Expired) return true;
        AnalyticsHelper.LogItemUse(id, n, item.count, where ?? "", item.RoundedPrice);
        if (id == ActionEventManager.CoinInventoryId) SendUseActionEvent(item.RoundedPrice * n);
        return true;
    }

    /// <summary>Takes back what a purchase had given.</summary>
    public void Refund(ShopItem shopItem)
    {
        Checked(this);
        Debugger.Verbose($"wallet.Refund : {shopItem.id}");
        foreach (var package in shopItem.rewards)
        {
            if (Find(package.itemId) is not { } item) continue;
            // For an infinite package nothing is subtracted: the count goes back to the one in the
            // item's definition.
            if (!package.IsInfinite) item.Take(package.count);
            else if (context.GetInventoryItemByID(item.id) is { } definition) item.count = definition.count;
            Wallet.TellChanged(item, -package.count);
        }
    }

    static void SendGainActionEvent(float price)
    {
        if (price > 0) (ActionEventManager.GetActionEvent(Constants.AEO_Events.GAIN_COIN_PRICE) as GainCoinPriceEvent)?.AddPrice(price);
    }

    static void SendUseActionEvent(float price)
    {
        if (price > 0) (ActionEventManager.GetActionEvent(Constants.AEO_Events.USE_COIN_PRICE) as UseCoinPriceEvent)?.AddPrice(price);
    }

    // ---- Keeping it ----

    /// <summary>A list in which each id is followed by its count.</summary>
    public string ToJson()
    {
        // Ids and counts alternate in one flat list, such as ["coin", 120, "hammer", 3]. An
        // infinite item is written as 2147483647.
        var known = Checked(items).SelectMany(static i => new object[] { i.id, i.IsInfinite ? int.MaxValue : i.count });
        var others = foreign.SelectMany(static f => new object[] { f.Id, f.Count });
        return JsonSerializer.Serialize(known.Concat(others)).Replace(",", ", ");
    }

    public bool Save()
    {
        // Before loading, the items hold only their starting state, and storing that would
        // overwrite the saved wallet.
        if (!loaded)
        {
            Debugger.Error("Can't Save non initialized Wallet");
            return false;
        }
        Store();
        Preferences.Flush();
        return true;
    }

    /// <summary>Puts the wallet into the preferences, which save it with their next write.</summary>
    internal void Store() => Preferences.SetString(StoreKey, ToJson());

    public void Load()
    {
        // A new player has no saved wallet yet.
        LoadFromJson(Preferences.GetString(StoreKey, "[]"), false);
    }

    public bool LoadFromJson(string json, bool ignoreChangedEvent)
    {
        // Set before reading, so that listeners called by Apply can use the wallet without an
        // error report. It stays true after unreadable text, so the wallet can still be used and
        // saved.
        loaded = true;
        foreign.Clear();
        try
        {
            using var document = JsonDocument.Parse(json);
            if (document.RootElement.ValueKind != JsonValueKind.Array) throw new JsonException("no list");
            // A list such as ["coin", 120, "hammer"] gives one pair and a lone id, which is
            // dropped.
            foreach (var pair in document.RootElement.EnumerateArray().Chunk(2))
                if (pair.Length == 2) Apply(pair[0], pair[1], ignoreChangedEvent);
        }
        catch (JsonException)
        {
            Debugger.Warning("Error loading wallet_inventory");
            // The next save overwrites the damaged text, so it's kept under another key: the player's goods must not be lost for good.
            if (json.Length > 0) Preferences.SetString(DamagedKey, json);
        }
        Wallet.TellLoaded();
        return loaded;
    }

    void Apply(JsonElement name, JsonElement number, bool ignoreChangedEvent)
    {
        var id = name.ValueKind == JsonValueKind.String ? name.GetString()! : "";
        // Fractions such as 2.5 and values beyond the int range, such as 3000000000, fail here
        // too, and the pair is skipped.
        if (number.ValueKind != JsonValueKind.Number || !number.TryGetInt32(out var count))
        {
            Debugger.Warning($"Wallet.Load count of {id} is no number");
            return;
        }
        if (Find(id) == null && context.GetInventoryItemByID(id) == null)
        {
            Debugger.Warning($"Wallet.Load ItemID Not Found : {id}");
            // The clone outlives the JsonDocument, which is disposed when LoadFromJson leaves its
            // try block; ToJson still needs the count later.
            foreign.Add((id, number.Clone()));
            return;
        }
        var item = Own(id);
        item.count = count;
        // Listeners get the whole loaded count, not the difference: if 8 replaces 5, they are told
        // 8.
        if (!ignoreChangedEvent) Wallet.TellChanged(item, count);
    }

    /// <summary>Takes over the coins of the oldest wallets.</summary>
    public void MigrationFromBalanceToInventory(string id)
    {
        if (Find(id) is not { } item)
        {
            Debugger.Assert(false, $"MigrationFromBalanceToInventory : you must prepare Inventory Item at Context _ Id : {id}");
            return;
        }
        if (item.count != 0)
        {
            Debugger.Verbose($"MigrationFromBalanceToInventory : inventoryItemId Already exist _ now count is : {item.count}");
            return;
        }
        Debugger.Assert(item.consumable, "MigrationFromBalaceToInventory : plz set GameMoney's consumable to true ");
        // Reached only with a count of 0, so coins already held aren't added to. No listener is
        // told, and the sum reaches the disk with the next save.
        item.Add(Preferences.GetInt("wallet_balance"));
    }
}
