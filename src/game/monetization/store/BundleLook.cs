/*
 * Maps a shop item to the title, pictures, badge and countdown with which the store shows it. `Of`
 * asks `SeasonManager` first, so an item whose id is that of the season's normal bundle gets a
 * look built on the spot, even if the table lists that id too. Other ids are looked up in the
 * table, whose looks are shared by all callers. Badge texts, bonuses and times are functions, so
 * they're worked out when someone calls them, not when the look is made.
 */
namespace Glintmoor.Game.Monetization.Store;

/// <summary>How a bundle looks in the store. The line below its goods shows the time `Left` or, without one, `Info`.</summary>
public sealed record BundleLook(string Title, string Picture, string Background = "bg_defaultbundle", string Field = "bg_bundle_item")
{
    /// <summary>
    /// Null for a look without a badge. Looks that use `Seal` set `BadgeText` as well, while the
    /// ruby and diamond badges go without it.
    /// </summary>
    public string? Badge { get; init; }

    /// <summary>The text on the badge, if its picture has none.</summary>
    public Func<string>? BadgeText { get; init; }
    public string? Info { get; init; }
    public Func<TimeSpan>? Left { get; init; }
    public bool HasSeconds { get; init; }

    /// <summary>Coins that this player gets in addition to the shop item's; 0 for most players.</summary>
    public Func<int> Bonus { get; init; } = static () => 0;

    const string Seal = "bdg_blankvalue";
    /// <summary>
    /// Must stay above the table: static fields are initialized in the order of the text, so
    /// further down it would still be null when both weekend bundles copy it into `Left`.
    /// </summary>
    static readonly Func<TimeSpan> weekend = static () => PackSaleHelper.WeekendBundleSaleLeft;

    /// <summary>The bundle of a season carries whatever name and goods its event gives it.</summary>
    public static BundleLook Of(ShopItem item) =>
        SeasonManager.Instance is { HasNormalBundle: true, NormalBundleEvent: { } season } && season.normalBundleID == item.id
            ? new(season.normalBundleTitle, "img_christmas_gift", "season_store_bg", "season_store_bg_item")
            {
                Badge = Seal,
                BadgeText = static () => "350%",
                Left = season.GetTimeLeft, HasSeconds = true,
            }
            : StoreSpecialItemSetUpStrategies[item.id];

    /// <summary>
    /// The keys are compared exactly, including case, and `Of` throws a `KeyNotFoundException` for
    /// an id that has no entry and isn't the season's.
    /// </summary>
    public static readonly Dictionary<string, BundleLook> StoreSpecialItemSetUpStrategies = new()
    {
        ["starterbundle"] = new("Starter Bundle", "img_starter", "bg_starterbundle")
        {
            Badge = Seal,
            BadgeText = static () => UserTierInfo.Instance.IsNonPUTargetUser() ? "400%" : "350%",
            Bonus = static () => PackSaleHelper.StarterBonus,
            Info = "Only 1 chance!",
        },
        ["weekendbundle1"] = new("Weekend Bundle", "img_weekend", "bg_weekendbundle", "bg_weekendbundle_item")
        {
            Badge = Seal,
            BadgeText = static () => "300%",
            Left = weekend, HasSeconds = true,
        },
        ["weekendbundle2"] = new("Weekend Special", "img_weekend", "bg_weekendbundle", "bg_weekendbundle_item")
        {
            Badge = Seal,
            BadgeText = static () => "320%",
            Left = weekend, HasSeconds = true,
        },
        [MegaSaleManager.BundleID] = new("Mega Bundle", "img_starter", "bg_megasalebundle")
        {
            Badge = Seal,
            BadgeText = static () => "1000%",
            Left = static () => MegaSaleManager.Left,
            HasSeconds = true,
        },
        ["brightcrystalbundle"] = new("Crystal Bundle", "img_crystal"),
        ["brightamethystbundle"] = new("Amethyst Bundle", "img_amethyst"),
        ["brightrubybundle"] = new("Ruby Bundle", "img_ruby") { Badge = "bdg_mostpopular" },
        ["brightemeraldbundle"] = new("Emerald Bundle", "img_emerald"),
        ["brightsapphirebundle"] = new("Sapphire Bundle", "img_sapphire"),
        ["brightdiamondbundle"] = new("Diamond Bundle", "img_diamond") { Badge = "bdg_bestvalue" },
    };
}
