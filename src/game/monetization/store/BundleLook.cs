namespace Glintmoor.Game.Monetization.Store;

/// How a bundle stands in the store. The line below its goods counts down, or says something.
public sealed record BundleLook(string Title, string Picture, string Background = "bg_defaultbundle", string Field = "bg_bundle_item")
{
    public string? Badge { get; init; }

    /// For a seal that's empty.
    public Func<string>? BadgeText { get; init; }
    public string? Info { get; init; }
    public Func<DateTime>? End { get; init; }

    const string Seal = "bdg_blankvalue";
    static readonly Func<DateTime> weekend = static () => PackSaleHelper.WeekendBundleSaleEndTime;

    public static readonly Dictionary<string, BundleLook> StoreSpecialItemSetUpStrategies = new()
    {
        ["starterbundle"] = new("Starter Bundle", "img_starter", "bg_starterbundle") { Badge = Seal, BadgeText = static () => UserTierInfo.Instance.IsNonPUTargetUser() ? "400%" : "350%", Info = "Only 1 chance!" },
        ["weekendbundle1"] = new("Weekend Bundle", "img_weekend", "bg_weekendbundle", "bg_weekendbundle_item") { Badge = Seal, BadgeText = static () => "300%", End = weekend },
        ["weekendbundle2"] = new("Weekend Special", "img_weekend", "bg_weekendbundle", "bg_weekendbundle_item") { Badge = Seal, BadgeText = static () => "320%", End = weekend },
        ["brightcrystalbundle"] = new("Crystal Bundle", "img_crystal"),
        ["brightamethystbundle"] = new("Amethyst Bundle", "img_amethyst"),
        ["brightrubybundle"] = new("Ruby Bundle", "img_ruby") { Badge = "bdg_mostpopular" },
        ["brightemeraldbundle"] = new("Emerald Bundle", "img_emerald"),
        ["brightsapphirebundle"] = new("Sapphire Bundle", "img_sapphire"),
        ["brightdiamondbundle"] = new("Diamond Bundle", "img_diamond") { Badge = "bdg_bestvalue" },
    };
}
