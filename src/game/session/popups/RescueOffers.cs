using System.Globalization;
using Glintmoor.Engine;
using Glintmoor.Game.Boards.Engine;
using Glintmoor.Game.Data;
using Glintmoor.Game.Monetization.Offers;

namespace Glintmoor.Game.Session.Popups;

/// <summary>Offers coins and boosters to a player who is about to give up. If they bought the bundle last time, they're offered a larger one.</summary>
public sealed class DontGiveUpPopup : OfferPopup<DontGiveUpPopup>
{
    const string DEFAULT_BUNDLE_ID = "dontgiveupbundlevol1", PREMIUM_BUNDLE_ID = "dontgiveupbundlevol2";

    /// <summary>Shows the offer. If the player refuses it, it doesn't come again for a while; the same holds after a purchase.</summary>
    public static async Task<bool> Ask()
    {
        var isPremium = Preferences.GetInt(PackSaleHelper.DONT_GIVEUP_PREMIUM_TIMING) == 1;
        var isBought = await Ask(isPremium
            ? new(PREMIUM_BUNDLE_ID, "IAP_DONTGIVEUP2", "Don't give up!", "img_weekend", "bg_dontgiveup_02") { Regular = 150 }
            : new(DEFAULT_BUNDLE_ID, "IAP_DONTGIVEUP1", "Don't give up!", "img_weekend", "bg_dontgiveup_01") { Regular = 30 });
        if (!isBought) PackSaleHelper.EndDontGiveup(false);
        return isBought;
    }
}

/// <summary>Helps with a level that's marked as hard.</summary>
public sealed class HardLevelBundlePopup : OfferPopup<HardLevelBundlePopup>
{
    public const string Id = "newhardlevelbundle";
    public static Task<bool> Ask() => HardLevelOffer.Rest(Ask(new(Id, "ready", "Hard Level Bundle", "img_starter", "bg_banner_purple")));
}

public sealed class SuperHardLevelBundlePopup : OfferPopup<SuperHardLevelBundlePopup>
{
    public const string Id = "superhardlevelbundle";
    public static Task<bool> Ask() => HardLevelOffer.Rest(Ask(new(Id, "ready", "Super Hard Level Bundle", "img_weekend", "bg_banner_red")));
}

/// <summary>Chooses between the two bundles for hard levels, and remembers when one may open by itself again.</summary>
public static class HardLevelOffer
{
    public const string HardLevelBundleShow = "HARDLEVEL_BUNDLE_SHOW";
    const int HoursAfterPurchase = 12, MinutesAfterRefusal = 15;

    static DateTime now => World.Current.Clock.Now.DateTime;

    public static Task<bool> Ask(Level level) => level.isSuperHardLevel ? SuperHardLevelBundlePopup.Ask() : HardLevelBundlePopup.Ask();

    /// <summary>Older versions wrote the time without punctuation.</summary>
    public static bool IsShowTime()
    {
        if (GorvUtils.GM.OrNone() is { isSolverMode: true }) return false;
        var next = Preferences.GetString(HardLevelBundleShow);
        return DateTimeOffset.TryParse(next, CultureInfo.InvariantCulture, DateTimeStyles.AssumeLocal, out var time)
            ? now > time.DateTime
            : string.CompareOrdinal(now.ToString("yyyyMMddHHmmss", CultureInfo.InvariantCulture), next) > 0;
    }

    public static void SaveNextShowTime(bool isPurchased)
    {
        var next = isPurchased ? now.AddHours(HoursAfterPurchase) : now.AddMinutes(MinutesAfterRefusal);
        Preferences.SetString(HardLevelBundleShow, next.ToString("o", CultureInfo.InvariantCulture));
    }

    internal static async Task<bool> Rest(Task<bool> asked)
    {
        var isBought = await asked;
        SaveNextShowTime(isBought);
        return isBought;
    }
}

/// <summary>Offers the bundle for hard levels below the page of `ReadyPopup`.</summary>
public sealed class HardLevelBanner() : OfferBanner(570)
{
    Level level = null!;

    public void Show(Level level, GameMode mode)
    {
        this.level = level;
        var id = level.isSuperHardLevel ? SuperHardLevelBundlePopup.Id : HardLevelBundlePopup.Id;
        Active = mode != GameMode.Challenge && (level.isHardLevel || level.isSuperHardLevel);
        if (Active && HarrowbyInstance.Instance?.GetShopItemByID(id) is { } item)
            Show(item, item.Title, level.isSuperHardLevel ? "bg_banner_red" : "bg_banner_purple");
    }

    protected override void OnClickBuy() => Flow.Run(() => HardLevelOffer.Ask(level));
}
