using System.Globalization;
using Glintmoor.Engine;
using Glintmoor.Engine.Ui;
using Glintmoor.Game.Data;
using Glintmoor.Game.Monetization.Ads;

namespace Glintmoor.Game.Monetization.Store;

/// <summary>The one way to buy something for money. What an item brings besides its goods stands in <see cref="Extras"/>.</summary>
public static class InAppPurchaseEx
{
    const string InAppPurchaseInfoKey = "InAppPurchaseInfoKey", TimeForm = "yyyyMMddHHmmss";
    const int HistoryLength = 3;

    public sealed record PurchaseData(string shopId, string purchaseTime);

    /// <summary>
    /// What a purchase does besides granting goods, by the item's id: give a bonus, set a flag, end an offer. Each action gets the place
    /// where the item was bought, and runs while the purchase is being saved, even if it's only delivered at a later start.
    /// </summary>
    public static Dictionary<string, Action<string>> Extras => World.Current.Get<State>().Extras;

    /// <summary>What an item holds just now, for those whose contents change.</summary>
    public static Dictionary<string, Func<ShopItem.Package[]>> Contents => World.Current.Get<State>().Contents;

    /// <summary>What features sell in their own way.</summary>
    public static Dictionary<string, FeatureItem> Features => World.Current.Get<State>().Features;

    /// <summary>Whether an item's feature sells it now. Items that belong to no feature are always on sale.</summary>
    public static bool IsOnSale(string id) => Features.GetValueOrDefault(id)?.IsOnSale() != false;

    static void Fill(ShopItem item)
    {
        if (Contents.TryGetValue(item.id, out var now)) item.rewards = now();
    }

    /// <summary>True when the goods are the player's. Then they fly from their picture into the top bar.</summary>
    public static async Task<bool> PurchaseAsync(string shopItemId, string where, SceneObject? picture = null, Action? landed = null)
    {
        if (HarrowbyInstance.Instance?.GetShopItemByID(shopItemId) is not { } item)
        {
            Debugger.Assert(false, $"Nobody sells '{shopItemId}'.");
            return false;
        }
        // A window behind the shop may still offer what was bought there.
        if (!IsOnSale(item.id)) return false;
        Fill(item);
        var bar = MasterOverlay.Coin;
        bar?.Expect(item.Coins);
        PurchaseOutput output;
        using (new ScreenMultiLock("Loading")) output = await Harrowby.Purchase(item.productId, where);
        if (output.ok && picture.Exists() && bar != null)
            bar.GainAnimationUi(picture!.WorldPosition, item.rewards.Select(static r => r.itemId), landed);
        else
        {
            bar?.Land();
            if (output.ok) landed?.Invoke();
        }
        if (output.ok) return true;
        var isOffline = output.reason == Reason.NetworkNotReachable;
        await PurchaseFailedPopup.Ask(isOffline ? PurchaseFailedPopup.FailReason.Network : PurchaseFailedPopup.FailReason.Cancel);
        return false;
    }

    /// <summary>Gives what was bought. Runs inside the write that also marks the transaction.</summary>
    public static void Purchase(ShopItem item, string where)
    {
        Fill(item);
        Trade.Receive(item, HarrowbyWhere.IAP);
        if (Extras.TryGetValue(item.id, out var extra)) extra(where);
        if (item.rewards.Any(static r => HarrowbyLogHelper.IsExpensiveInfinityItem(r.itemId, r.count)))
            HarrowbyLogHelper.SetSpecialValues();
        else HarrowbyLogHelper.SetNormalValues();
        SaveInAppPurchaseInfo(item.id);
        HarrowbyLogHelper.SendIapLog(where, item.id);
        RewardVideoAds.AddIapPurchaseCount();
        AdManager.Instance.Stop();
        DataManager.IsRich = true;
    }

    public static void UpdateItemServerPrice(ShopItem? item, Label? text)
    {
        if (text != null) text.Text = item?.GetPriceString().Trim() ?? "";
    }

    // ---- What was bought before ----

    /// <summary>The newest first.</summary>
    public static List<PurchaseData> GetInAppPurchaseInfo()
    {
        if (Preferences.GetString(InAppPurchaseInfoKey) is not { Length: > 0 } text) return [];
        try { return Serializer.DeserializeWithBinaryFormatter<List<PurchaseData>>(text); }
        catch (Exception e) when (e is FormatException or System.Text.Json.JsonException) { return []; }
    }

    public static void SaveInAppPurchaseInfo(string shopItemId)
    {
        PurchaseData newest = new(shopItemId, World.Current.Clock.Now.ToString(TimeForm, CultureInfo.InvariantCulture));
        var all = GetInAppPurchaseInfo().Prepend(newest).Take(HistoryLength).ToList();
        Preferences.SetString(InAppPurchaseInfoKey, Serializer.SerializeWithBinaryFormatter(all));
    }

    public static string GetLastInAppPurchaseTime() =>
        GetInAppPurchaseInfo().FirstOrDefault(static p => !string.IsNullOrWhiteSpace(p.purchaseTime))?.purchaseTime ?? "";

    /// <summary>Whole days since the last purchase, or `int.MaxValue` if the player never bought anything.</summary>
    public static int IsDayAfterInAppPurchase() =>
        DateTime.TryParseExact(GetLastInAppPurchaseTime(), TimeForm, CultureInfo.InvariantCulture, DateTimeStyles.None, out var time)
            ? (World.Current.Clock.Now.DateTime - time).Days
            : int.MaxValue;

    sealed class State
    {
        public readonly Dictionary<string, Action<string>> Extras = [];
        public readonly Dictionary<string, Func<ShopItem.Package[]>> Contents = [];
        public readonly Dictionary<string, FeatureItem> Features = [];
    }
}

/// <summary>A shop item of a feature: when it's there, and the template of its card in the store.</summary>
public sealed record FeatureItem(Func<bool> IsOnSale, string Card)
{
    /// <summary>Sells the item outside the store. Called with the picture that the player clicked; returns whether the item was bought.</summary>
    public Func<Element, Task<bool>>? Buy { get; init; }
}

/// <summary>Tells why nothing was bought.</summary>
public sealed class PurchaseFailedPopup : Popup<PurchaseFailedPopup, PurchaseFailedPopup.FailReason, bool>
{
    public enum FailReason { Network, Cancel }

    readonly Ribbon title = new("");
    readonly Label message = new("", TextStyle.Body.At(24)) { Top = 214, Width = 400, Wraps = true };

    public override SceneObject Tree() => Page(480, 430, title, true,
        new Glint(150) { Top = 54, Mood = GlintMood.Calm }, message,
        new Button("OK") { Bottom = 30, Width = 220, Height = 88, Name = "OK", Clicked = OnClickClose });

    protected override void Enter() => (title.Text, message.Text) = Question == FailReason.Network
        ? ("No connection", "The shop can't be reached.\nPlease try again later.")
        : ("Not bought", "Nothing was bought,\nand nothing has changed.");
}
