/*
 * Gives a returning player coins and boosters once per absence, and shows them in a popup.
 * `OnBegun` stores the time of each level start, and `GetRewardTime` derives from it when the gift
 * is due. On entering the lobby, `Step` checks `IsDue`, gives the gift together with the mark that
 * it was given, and only then opens the popup. The popup and its `WelcomeBackPopupItem` tiles just
 * show the gift and let it fly to the coin display.
 */
using System.Globalization;
using Glintmoor.Engine;
using Glintmoor.Engine.Ui;
using Glintmoor.Game.Data;

namespace Glintmoor.Game.Events.Daily.Calendar;

/// <summary>A gift for players who come back after a week. It's theirs before the popup opens.</summary>
public sealed class WelcomeBackPopup : Popup<WelcomeBackPopup, bool>
{
    const string DayKey = "WelcomeBackDay", LastLevelKey = "WelcomeBackLastLevel", Where = "EVENT_WELCOME", DayForm = "yyyy-MM-dd";
    const int Coins = 30, ManyCoins = 50;
    /// <summary>
    /// Added to the midnight before the last level, not to its exact time.
    /// </summary>
    static readonly TimeSpan away = new(7, 19, 0, 0);

    readonly WelcomeBackPopupItem[] itemObjects = [.. Enumerable.Range(0, 4).Select(static _ => new WelcomeBackPopupItem())];
    readonly Button claim = new("Claim") { Bottom = 30, Width = 280, Height = 100, Name = "Claim" };

    // ---- When ----

    /// <summary>Called when a level begins. `GetRewardTime` counts from the last one.</summary>
    public static void OnBegun() =>
        Preferences.SetString(LastLevelKey, ServerTime.Instance.GetServerTime().ToString("s", CultureInfo.InvariantCulture));

    /// <summary>
    /// Falls back to the platform's date, and then to one 30 days before the end of `DateTime`.
    /// That's never reached, yet leaves room to add `away` without an overflow.
    /// </summary>
    static DateTime LastPlayed =>
        DateTime.TryParseExact(Preferences.GetString(LastLevelKey), "s", CultureInfo.InvariantCulture, DateTimeStyles.None, out var last)
            ? last
            : PlatformContext.Instance?.lastPlayed ?? DateTime.MaxValue.AddDays(-30);

    /// <summary>
    /// A level begun on a Monday at 22:15 makes the gift due at 19:00 on the Monday after.
    /// </summary>
    public static DateTime GetRewardTime() => LastPlayed.Date + away;

    static bool IsDue => PlatformContext.Instance is { isFirstRun: false }
        && DatePrefsUtils.GetStandardTime() >= GetRewardTime()
        && Preferences.GetString(DayKey) != Day;
    /// <summary>
    /// Names the absence, not the current day. It stays the same until another level begins, so
    /// later visits to the lobby don't give the gift again.
    /// </summary>
    static string Day => GetRewardTime().ToString(DayForm, CultureInfo.InvariantCulture);

    // ---- What ----

    public static int GetCoinCount() => DataManager.PlayableMaxLevel < 6 ? ManyCoins : Coins;

    /// <summary>
    /// Built anew at each read. `Step` gives one copy and `Enter` shows another, so both reads must
    /// come to the same result.
    /// </summary>
    static RewardData.Item[] Gift =>
    [
        new(GetCoinCount()) { Where = Where },
        .. Goods.Ready.Select(static id => new RewardData.Item(0, id) { Where = Where }),
    ];

    protected override MasterOverlay.OverlayMode? TopBar => MasterOverlay.OverlayMode.VisibleCoinWithoutPlus;

    public override SceneObject Tree()
    {
        claim.Clicked = OnClickClose;
        return Page(520, 560, new Ribbon("Welcome back!"), true,
            new Glint(160) { Top = 54, Mood = GlintMood.Happy },
            new Label("The moor has missed you.\nThese are for you!", TextStyle.Heading.At(25)) { Top = 222, Height = 70 },
            new Row { Top = 304, Height = 126, Spacing = 10, Children = itemObjects },
            claim);
    }

    protected override void Enter()
    {
        claim.Active = true;
        // `Zip` stops at the shorter list, so a gift of more than four things needs more tiles in
        // `itemObjects`.
        foreach (var (view, item) in itemObjects.Zip(Gift)) view.Init(item);
        // The coins are in the wallet already. The display holds them back until they fly in.
        MasterOverlay.Coin?.HoldBack(GetCoinCount());
    }

    /// <summary>Closing is the same as "Claim". A second click does nothing.</summary>
    public override void OnClickClose() => Flow.Run(this, () => Once(async () =>
    {
        claim.Active = false;
        await Task.WhenAll(itemObjects.Select(static i => i.AnimateReward()));
        Answer(true);
    }));

    public sealed class Step : IPopupFlow
    {
        public async Task<FlowResult> OnLevelPageEnter()
        {
            if (!IsDue) return FlowResult.WorkNothing;
            var day = Day;
            // The mark is saved as part of the trade, before the popup opens, so quitting during
            // the popup neither loses the gift nor repeats it.
            Trade.Give(Gift, with: () => Preferences.SetString(DayKey, day));
            await Ask();
            return FlowResult.GoToNext;
        }

        /// <summary>Does nothing, as a player who comes from a level wasn't away.</summary>
        public Task<FlowResult> OnLevelPageContinue(LevelPage.Parameter parameter) => Task.FromResult(FlowResult.WorkNothing);
    }
}

/// <summary>One thing of the gift.</summary>
public sealed class WelcomeBackPopupItem : Element
{
    readonly Image itemImage = new() { Top = 10, Width = 76, Height = 76, KeepsAspect = true, TakesTouch = false };
    readonly Label itemCountText = new("", TextStyle.Number.At(26)) { Bottom = 8, Height = 30 };
    RewardData.Item item = new();

    public WelcomeBackPopupItem()
    {
        (Width, Height) = (112, 126);
        Add(new Image("well") { Stretch = true, TakesTouch = false });
        Add(itemImage);
        Add(itemCountText);
    }

    public void Init(RewardData.Item item)
    {
        this.item = item;
        // `AnimateReward` fades the tile out, so it has to be made visible again.
        Opacity = 1;
        itemCountText.Text = item.coinCount > 0 ? item.coinCount.ToString(CultureInfo.CurrentCulture) : $"x{item.itemCount}";
        // Coins carry no item name, so null stands for them here.
        itemImage.Sprite = SpriteCacheHelper.Get(Goods.Of(item.itemName ?? Goods.Coin).Flying);
    }

    public async Task AnimateReward()
    {
        // Without a coin display there's nowhere to fly to. The tile stays as it is, and the popup
        // can close at once.
        if (MasterOverlay.Coin is not { } coins) return;
        _ = this.FadeTo(0, .2);
        await coins.GainAnimationUiAsync(itemImage.WorldPosition, item.coinCount > 0 ? Goods.Coin : item.itemName!, null);
    }
}
