using System.Globalization;
using Glintmoor.Engine;
using Glintmoor.Game.Analytics;

namespace Glintmoor.Game.Monetization.Offers;

/// <summary>The lobby's two timed bundles: one to start with, one for the weekend.</summary>
public sealed class PackagePromotionPopup : OfferPopup<PackagePromotionPopup>
{
    public const string SeenWeekendBundleDayKey = "seenWeekendBundleDay";
    const int PauseDays = 5;

    static DateTime now => World.Current.Clock.Now.DateTime;

    // ---- What it offers ----

    static Offer Starter()
    {
        var isTarget = UserTierInfo.Instance.IsNonPUTargetUser();
        return new("starterbundle", "IAP_BEGINNER", "Starter Bundle", "img_starter", "bg_beginner_popup")
        {
            Seal = isTarget ? "400%" : "350%",
            Regular = 20,
            Info = "Only 1 Chance!",
            Bonus = PackSaleHelper.StarterBonus,
            SpecialLeft = isTarget ? static () => PackSaleHelper.StarterBundleSpecialOfferLeft : null,
            HasSeconds = true,
        };
    }

    static Offer Weekend()
    {
        var isSpecial = PackSaleHelper.SelectWeekendBundle() == "weekendbundle2";
        if (isSpecial) PackSaleHelper.CountWeekendView();
        Offer plain = new(
            "weekendbundle1", "IAP_WEEKEND", "Weekend Bundle", "img_weekend", "bg_weekendbundle_popup", "bg_weekendbundle_item")
        {
            Seal = "300%",
            Regular = 170,
            Left = static () => PackSaleHelper.WeekendBundleSaleLeft,
            HasSeconds = true,
        };
        if (!isSpecial) return plain;
        return plain with
        {
            Id = "weekendbundle2",
            Title = "Weekend Special",
            Background = "bg_weekendspecial_popup",
            Seal = "320%",
            Regular = 250,
        };
    }

    // ---- When ----

    public static Task<bool> AskWeekend()
    {
        Preferences.SetString(SeenWeekendBundleDayKey, now.ToString("o", CultureInfo.InvariantCulture));
        return Ask(Weekend());
    }

    /// <summary>Opens the starter bundle and notes the day, since it comes by itself only once a day. If `where` is set, the offer is logged.</summary>
    public static Task<bool> AskStarter(string? where = null)
    {
        if (where != null) Log("NonPU_starter_impression", where);
        PackSaleHelper.SaveStarterBundlePopupShowTime();
        return Ask(Starter());
    }

    /// <summary>Opens the starter bundle for a player who has clicked its button in the lobby. It still comes by itself that day.</summary>
    public static Task<bool> QueueBeginnerBundlePopup()
    {
        Log("NonPU_starter_impression", "banner");
        return Ask(Starter());
    }

    /// <summary>Opens the starter bundle before the ninth level, for every player who hasn't bought it.</summary>
    public static Task CheckBeginnerBundlePopup(int number) =>
        number == PackSaleHelper.BEGINNER_BUNDLE_SHOW_LEV && !PackSaleHelper.IsStarterBundleBought ? AskStarter() : Task.CompletedTask;

    /// <summary>Called when the starter bundle was bought. Logs that, in the store only for players at whom it's aimed, and grants the bonus.</summary>
    internal static void OnBoughtStarter(string where)
    {
        if (where != HarrowbyWhere.BUNDLES) Log("NonPU_starter_purchase", "bundlepopup");
        else if (UserTierInfo.Instance.IsNonPUTargetUser()) Log("NonPU_starter_purchase", "storescene");
        PackSaleHelper.TakeStarterBundle();
    }

    static void Log(string name, string where)
    {
        var tier = UserTierInfo.Instance.GetNonPUUserTier().ToString();
        AnalyticsHelper.LogEvent(name, where, tier, HarrowbyLogHelper.GetInstalledTimeSpan());
    }

    static bool IsWeekendDue
    {
        get
        {
            if (!PackSaleHelper.IsWeekendDay) return false;
            var seen = Preferences.GetString(SeenWeekendBundleDayKey);
            if (seen.Length == 0) return true;
            return LevelPage.Visits == 1
                && DateTimeOffset.TryParse(seen, CultureInfo.InvariantCulture, DateTimeStyles.AssumeLocal, out var last)
                && (now - last.DateTime).TotalDays >= PauseDays;
        }
    }

    public sealed class Step : IPopupFlow
    {
        public async Task<FlowResult> OnLevelPageEnter()
        {
            if (IsWeekendDue) await AskWeekend();
            else if (LevelPage.Visits >= 2 && PackSaleHelper.IsStarterBundlePopupShowTime()) await AskStarter(HarrowbyWhere.MAINSCENE);
            else return FlowResult.WorkNothing;
            return FlowResult.GoToNext;
        }
    }
}

/// <summary>The lobby's button for the starter bundle.</summary>
public sealed class BeginnerBadge() : BadgeHandler("img_starter", "Starter")
{
    public override void UpdateActivation()
    {
        IsShown = !PackSaleHelper.IsStarterBundleBought;
        Notice = UserTierInfo.Instance.IsNonPUTargetUser() ? "" : null;
    }

    protected override void OnClickBadge() => Flow.Run(PackagePromotionPopup.QueueBeginnerBundlePopup);
}

/// <summary>The lobby's button for the weekend bundle, on Saturdays and Sundays.</summary>
public sealed class WeekendBundleBadge() : BadgeHandler("img_weekend", "Bundle")
{
    public override void UpdateActivation()
    {
        IsShown = PackSaleHelper.IsWeekendDay;
        CountDown(static () => PackSaleHelper.WeekendBundleSaleLeft);
    }

    protected override void OnClickBadge() => Flow.Run(PackagePromotionPopup.AskWeekend);
}
