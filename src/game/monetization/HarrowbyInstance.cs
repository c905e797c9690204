using System.Globalization;
using System.Text.Json.Serialization;
using Glintmoor.Engine;

namespace Glintmoor.Game.Monetization;

public enum ItemType { Cash2Item, Action2Item }

/// <summary>Something that can be bought, and what the buyer gets.</summary>
public sealed class ShopItem
{
    public enum ProductType { Consumable, NonConsumable, Subscription }

    public sealed class Package
    {
        public string itemId = "";
        public int count;

        [JsonIgnore] public bool IsInfinite => InventoryItem.IsUnlimited(count);
        public InventoryItem? GetItem() => Wallet.Get(itemId);
    }

    public string id = "", name = "", description = "", price = "", serverPrice = "", productId = "", parentId = "";
    public ItemType type;
    public ProductType productType;
    public bool enabled = true;
    public Package[] rewards = [];

    [JsonIgnore] public int Coins => rewards.Where(static r => r.itemId == Goods.Coin).Sum(static r => r.count);

    /// <summary>The name that players read: one that was set with `Call`, or the catalogue's without words that tell players nothing.</summary>
    [JsonIgnore]
    public string Title => given.GetValueOrDefault(id) ?? name.Replace("Bright ", "").Replace("Glint Ticket2", "Glint Ticket");

    /// <summary>Sets an item's title. This also works before the catalogue is loaded.</summary>
    public static void Call(string id, string title) => given[id] = title;

    static Dictionary<string, string> given => World.Current.Get<Names>().Given;
    sealed class Names { public readonly Dictionary<string, string> Given = []; }

    [JsonIgnore] public string ServerPriceKey => "Qarn_SISP_" + id;

    public void SetServerPrice(string text)
    {
        serverPrice = text;
        Preferences.SetString(ServerPriceKey, text);
    }

    /// <summary>The price as the store writes it or, if that's unknown, the catalogue's price in dollars.</summary>
    public string GetPriceString()
    {
        if (string.IsNullOrWhiteSpace(serverPrice) && Preferences.HasKey(ServerPriceKey))
            serverPrice = Preferences.GetString(ServerPriceKey);
        return string.IsNullOrWhiteSpace(serverPrice) ? "$ " + price : serverPrice;
    }

    /// <summary>What is bought only once can't be bought again.</summary>
    [JsonIgnore]
    public bool IsSellable =>
        enabled && (rewards.FirstOrDefault()?.GetItem() is not { } owned || !owned.IsInfinite && (owned.consumable || owned.count < 1));
}

/// <summary>The catalogue: every item that can be owned, with a new player's counts, and everything on sale.</summary>
public sealed class HarrowbyScriptable
{
    public InventoryItem[] inventoryItems = [];
    public ShopItem[] shopItems = [];
}

/// <summary>Brings the catalogue and the player's wallet into the game, and saves the wallet whenever the game is put aside.</summary>
[SendInterface(typeof(IModuleContext))]
public sealed class HarrowbyInstance : IModuleContext, IApplicationEventListener
{
    const string Asset = "HarrowbyScriptable";
    HarrowbyScriptable scriptable = new();

    public static HarrowbyInstance? Instance => World.Current.Get<State>().Instance;

    public InventoryItem[] inventoryItems { get => scriptable.inventoryItems; set => scriptable.inventoryItems = value; }
    public ShopItem[] shopItems { get => scriptable.shopItems; set => scriptable.shopItems = value; }
    public int callbackOrder => 0;

    public void Initialize()
    {
        var text = Resources.Text(Asset);
        Debugger.Assert(text != null, $"Cannot load the {Asset} resource. Check that it was created.");
        scriptable = Json.Read<HarrowbyScriptable>(text ?? "{}") ?? new();
        foreach (var item in inventoryItems)
            if (Goods.Find(item.id) is { } goods) (item.name, item.unitPrice) = (goods.Title, goods.Worth);
        World.Current.Get<State>().Instance = this;
        var wallet = new WalletInstance(this);
        Wallet.current = wallet;
        wallet.Load();
        ApplicationEventHelper.AddListener(this);
        Preferences.Collecting += static () => { if (Wallet.IsValid()) Wallet.current!.Store(); };
    }

    public InventoryItem? GetInventoryItemByID(string id) => Array.Find(inventoryItems, i => i.id == Named(id));
    public ShopItem? GetShopItemByID(string id) => Array.Find(shopItems, i => i.id == Named(id));
    public ShopItem? GetShopItemByProductID(string id) => Array.Find(shopItems, i => i.productId == Named(id));

    static string Named(string id, [System.Runtime.CompilerServices.CallerMemberName] string operation = "")
    {
        Debugger.Assert(
            !string.IsNullOrEmpty(id),
            string.Create(CultureInfo.InvariantCulture, $"HarrowbyInstance.{operation} id instance is null or empty"));
        return id;
    }

    public void SaveWallet()
    {
        if (Wallet.IsValid()) Wallet.Save();
    }

    public void OnFocus(bool focused) { }

    public void OnPause(bool paused)
    {
        if (paused) SaveWallet();
    }

    public void OnQuit() => SaveWallet();

    sealed class State { public HarrowbyInstance? Instance; }
}
