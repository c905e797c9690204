using Glintmoor.Engine;
using Glintmoor.Game.Monetization.Store;

namespace Glintmoor.Game.Monetization.Offers;

/// <summary>Sells bundles that also bring moves to players who are out of them. Each time it offers the next one that suits the player.</summary>
public sealed class TierBundleBanner() : OfferBanner(540)
{
    readonly record struct Look(string Sprite, int Moves);

    const string Ticket = "magicticketvol2";
    static readonly Look blue = new("bg_banner_blue", 5), purple = new("bg_banner_purple", 7), red = new("bg_banner_red", 10);
    static readonly Dictionary<string, Look> looks = new()
    {
        ["70coins"] = blue,
        ["brightcrystalbundle"] = blue,
        ["new700coins"] = purple,
        ["brightamethystbundle"] = purple,
        [Ticket] = purple,
        ["brightrubybundle"] = red,
        ["brightdiamondbundle"] = red,
    };

    Action<int>? onPurchaseCallback;
    Func<Func<Task>, Task> once = static buy => buy();
    string currentBundle = "";

    int ContinueMoveCount => looks[currentBundle].Moves;

    /// <summary>`callback` is called with the number of moves that a purchase brings. `once` keeps the popup from doing anything else meanwhile.</summary>
    public void Initialize(Action<int> callback, Func<Func<Task>, Task> once)
    {
        (onPurchaseCallback, this.once) = (callback, once);
        currentBundle = TierBundleBannerManager.GetTierBundleId();
        var picture = currentBundle == Ticket ? "ticket-premium" : null;
        if (HarrowbyInstance.Instance?.GetShopItemByID(currentBundle) is not { } item) Active = false;
        else Show(item, item.Title, looks[currentBundle].Sprite, $"+{ContinueMoveCount} moves", picture);
    }

    /// <summary>Shows another bundle if this one isn't sold any more, as when the player has bought it elsewhere.</summary>
    public void Renew()
    {
        if (!TierBundleBannerManager.IsSold(currentBundle)) Initialize(onPurchaseCallback!, once);
    }

    protected override void OnClickBuy() => Flow.Run(() => once(async () =>
    {
        var landed = new TaskCompletionSource();
        if (InAppPurchaseEx.Features.GetValueOrDefault(currentBundle)?.Buy is { } buy)
        {
            if (!await buy(Origin))
            {
                Renew();
                return;
            }
        }
        else if (await InAppPurchaseEx.PurchaseAsync(currentBundle, "iap", Origin, landed.SetResult)) await landed.Task;
        else return;
        onPurchaseCallback?.Invoke(ContinueMoveCount);
    }));
}

/// <summary>Chooses the bundle that the banner offers.</summary>
public static class TierBundleBannerManager
{
    const string IndexKey = "TierBundleBannerIndexKey", TierKey = "PrevUserTierKey";

    static string[] GetTierBundleList(USER_TIER tier) => tier switch
    {
        USER_TIER.VIP => ["brightrubybundle", "brightdiamondbundle", "new700coins"],
        USER_TIER.ROOKIE => ["magicticketvol2", "brightamethystbundle", "70coins"],
        _ => ["70coins", "magicticketvol2", "brightcrystalbundle"],
    };

    /// <summary>The next bundle for the player. One that isn't sold now is passed over.</summary>
    public static string GetTierBundleId()
    {
        var id = GetNextBundleId();
        return IsSold(id) ? id : GetNextBundleId();
    }

    public static bool IsSold(string id) =>
        HarrowbyInstance.Instance?.GetShopItemByID(id) is { enabled: true } && InAppPurchaseEx.IsOnSale(id);

    // If the player's tier has changed, the list of the new tier starts from the beginning.
    static string GetNextBundleId()
    {
        var tier = UserTierInfo.Instance.GetUserTier();
        var list = GetTierBundleList(tier);
        var last = Preferences.GetString(TierKey) == tier.ToString() ? Preferences.GetInt(IndexKey, -1) : -1;
        var index = (last + 1) % list.Length;
        Preferences.SetString(TierKey, tier.ToString());
        Preferences.SetInt(IndexKey, index);
        return list[index];
    }
}
