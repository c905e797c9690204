/*
 * Takes players through purchases, videos, gifts and sales, and checks that what they pay for
 * arrives and that offers open and close in time. Begin opens a new player's game in the first
 * level; other tests start with cleared levels and let the game rest in the lobby. From there a
 * test presses buttons by name, waits with Until or lets ticks pass, and compares the wallet, the
 * coin bank or the popup in front. Coins, preferences and the clock carry over from step to step
 * within a game, so the order of the steps matters.
 */
using System.Globalization;
using Glintmoor.Engine;
using Glintmoor.Engine.Ui;
using Glintmoor.Game.Analytics;
using Glintmoor.Game.Boards.Engine;
using Glintmoor.Game.Data;
using Glintmoor.Game.Events.Daily.Challenge;
using Glintmoor.Game.Monetization.Ads;
using Glintmoor.Game.Monetization.Offers;
using Glintmoor.Game.Monetization.Rewards;
using Glintmoor.Game.Monetization.Store;
using Glintmoor.Game.Session.Popups;
using Glintmoor.Game.Tests.Analytics;
using Google.FlatBuffers;
using static Glintmoor.Whole.WholeGame;

namespace Glintmoor.Game.Tests.Monetization;

public sealed class OfferTests
{
    /// <summary>
    /// The clock of the game has to lie between these two dates, or the bundles of the season are
    /// not on sale. The three bundles of the chain are sold in the order given here.
    /// </summary>
    const string Season = """
        [{"name":"Blossom","startDate":"2026-01-01","endDate":"2026-02-20",
          "normalBundleTitle":"Blossom Bundle","normalBundleID":"brightemeraldbundle","normalBundleHarrowby":"season",
          "serialBundleID":["brightcrystalbundle","brightamethystbundle","brightrubybundle"],"serialBundleHarrowby":"chain"}]
        """;

    // Opens the game with a new player, in the first level. `seasons` replaces the seasons of the shop.
    static WholeGame Begin(string? seasons = null)
    {
        var game = new WholeGame
        {
            BeforeStart = () =>
            {
                // The text is replaced before Init is called, so that the manager starts from the
                // seasons of the test.
                if (seasons != null) Resources.Replace("Sorvik/SeasonEvent", seasons);
                _ = SeasonManager.Instance.Init();
            },
        }.Open();
        // A new player starts on a board and not in the lobby, so this waits for the first turn.
        game.UntilPlayersTurn();
        return game;
    }

    // Everything that a purchase, a win or a video brings, and what marks that it has been given.
    static string Owned() => string.Join(' ',
        Things,
        Goods.Ready.Count(static id => Preferences.HasKey("Infinite" + id)),
        PackSaleHelper.IsStarterBundleBought,
        PiggyBankInfo.GetSumCoin,
        SeasonManager.Instance.HasBoughtNormalBundle,
        EpisodeBundleSystem.CanShowBundle,
        RewardVideoAds.GetDailyFreeCoinCount(),
        Preferences.GetInt("SHOW_FAIL_REWARD_KEY"),
        DataManager.BaseTheme.levels.Count(static l => l.record.Cleared));

    /// <summary>
    /// Pairs the button to press first with the call that opens its popup. The button's name
    /// differs: a chain uses the id of its first bundle, the coin bank has "BuyBank", and the shop
    /// uses the id of an item. A press on "Buy" follows in each case.
    /// </summary>
    static readonly (string Button, Func<Task> Ask)[] screens =
    [
        ("BuyOffer", static () => PackagePromotionPopup.AskStarter()),
        ("BuyOffer", PackagePromotionPopup.AskWeekend),
        ("BuyOffer", static () => EpisodeBundlePopup.Ask()),
        ("BuyOffer", MegaSaleBundlePopup.Ask),
        ("BuyOffer", StarterPackPopup.Ask),
        ("BuyOffer", SeasonNormalBundlePurchasePopup.Ask),
        ("brightcrystalbundle", SeasonSerialBundlePurchasePopup.Ask),
        ("BuyOffer", DontGiveUpPopup.Ask),
        ("BuyOffer", HardLevelBundlePopup.Ask),
        ("BuyOffer", SuperHardLevelBundlePopup.Ask),
        ("BuyBank", static () => PiggyPopup.Ask(false)),
        ("new700coins", StoreRePopup.Ask),
    ];

    [Fact]
    public void Whatever_is_sold_or_earned_is_there_once_or_not_at_all_whenever_the_game_ends()
    {
        using var game = Begin(Season);
        // With the free continue switched off, the loss below leads to a purchase.
        DataManager.Config.Set("OneTimeFreeContinue", false);
        game.Enter(13);
        // A player who closes the popup at once doesn't lose the moves that they have just paid for.
        Give(() => game.Lose(), 400, "BuyBanner", "Buy", "Close");
        // The win can come only when the popup is gone and the board takes moves again.
        game.Until(static () => NoPopup() && GorvUtils.GM.IsPlayersTurn);
        Give(() => game.Win(), 400);
        game.Rest();
        CountVisits(game);
        Give(static () => Flow.Run(DailyRewardBoxPopup.Ask), 900, "Watch");
        game.Rest();
        Give(static () => Flow.Run(static () => FreeBoosterPopup.Ask("ready_rainbow")), 720, "Watch");
        // The preference is set outside Give, so that this preparation doesn't count as a change
        // that the video brings.
        Preferences.Together(static () => Preferences.SetInt("SHOW_FAIL_REWARD_KEY", 2));
        Give(static () => Flow.Run(static () => VideoShowFailRewardPopup.Ask("test")), 150, "Get");
        foreach (var (button, ask) in screens)
        {
            // Each round puts the episode bundle on sale and 250 coins into the bank again, so
            // these two offers don't depend on what earlier rounds bought. The preparation stays
            // outside the stretch that IsWhole watches.
            Preferences.Together(static () =>
            {
                EpisodeBundleSystem.StartToShowBundle(1);
                Preferences.SetInt(PiggyBankInfo.PiggyBankSumCoinKey, 250);
            });
            Give(() => Flow.Run(ask), 180, button, "Buy");
            game.Rest();
        }

        // Hands the whole stretch to IsWhole, with Owned as the state to compare. The ticks after
        // the last button belong to it as well, so they must be enough for the video to end and
        // the goods to be given; a number that is too small would leave the delivery out of the
        // check.
        void Give(Action begin, int ticks, params string[] buttons) => game.IsWhole(Owned, () =>
        {
            begin();
            foreach (var button in buttons) game.Press(button);
            game.Tick(ticks);
        });
    }

    [Fact]
    public void An_offer_isnt_sold_any_more_once_its_time_is_over()
    {
        using var game = Begin(Season);
        PageManager.Change(nameof(LevelPage));
        game.Rest();
        // Both offers belong to the same season and end at the same moment, so the time left of
        // the chain serves for the normal bundle too.
        foreach (var (button, ask) in (ReadOnlySpan<(string, Func<Task>)>)
            [("BuyOffer", SeasonNormalBundlePurchasePopup.Ask), ("brightcrystalbundle", SeasonSerialBundlePurchasePopup.Ask)])
        {
            Flow.Run(ask);
            game.Until(() => game.Find(button) is { Enabled: true });
            var left = SeasonManager.Instance.SerialBundleEvent!.GetTimeLeft();
            // The popup stays open while the clock moves to the end of the season. Its button has
            // to go dead by itself, without being opened anew.
            game.Later(left);
            game.Until(() => game.Find(button) is { Enabled: false });
            // Going back by the same span puts the second offer into the season again.
            game.Later(-left);
            game.Rest();
        }
    }

    /// <summary>A chain ends with its last bundle or, if a gift waits behind that, with the gift.</summary>
    [Theory, InlineData("seasonalserial", 0), InlineData(SeasonEventEx.BonusChain, 18)]
    public void A_chain_of_bundles_comes_by_itself_until_it_is_whole(string chain, int gifts)
    {
        using var game = new WholeGame
        {
            Cleared = 12,
            BeforeStart = () =>
            {
                // For "seasonalserial" this replaces the word by itself and changes nothing. For
                // the other chain the shop's data gets ids that match those of the season below.
                // Both texts have to be in place before Init.
                Resources.Replace("HarrowbyScriptable", Resources.Text("HarrowbyScriptable")!.Replace("seasonalserial", chain));
                Resources.Replace("Sorvik/SeasonEvent", $$"""
                    [{"name":"Blossom","startDate":"2026-01-01","endDate":"2026-02-20","serialBundleHarrowby":"chain",
                      "serialBundleID":["{{chain}}1","{{chain}}2","{{chain}}3"]}]
                    """);
                _ = SeasonManager.Instance.Init();
            },
        }.Open();
        game.Rest();
        // Entering the page again is all that the test does. The popup of the chain has to follow
        // without a press on a badge.
        PageManager.Change(nameof(LevelPage));
        game.UntilAt(nameof(SeasonSerialBundlePurchasePopup));
        for (var i = 1; i <= 3; i++)
        {
            // Asked after 0, 1 and 2 purchases: a chain that is bought in part isn't bought.
            Assert.False(SeasonManager.Instance.HasBoughtSerialBundle);
            game.Press(chain + i);
            game.Press("Buy");
            // Waits for the mark of this bundle, since the next one can be pressed only when the
            // purchase is through.
            game.Until(() => DataManager.Config.Get(chain + i, 0) == 1);
        }
        static int Boosters() => Goods.Boosters.Sum(static id => Wallet.GetItemCount(id));
        // Counted after the third purchase, so that the difference at the end holds the gift alone
        // and not the boosters from the bundles.
        var bought = Boosters();
        // The boosters and the mark of the chain are compared as one text, so the gift may not
        // arrive without its mark, nor the mark without the gift. A chain without a gift has no
        // "Bonus" to press.
        if (gifts > 0)
            game.IsWhole(static () => $"{Boosters()} {Preferences.GetInt("AlreadyBuySerialBundle_Blossom")}", () =>
            {
                game.Press("Bonus");
                game.Tick(60);
            });
        game.Rest();
        Assert.Equal((true, bought + gifts), (SeasonManager.Instance.HasBoughtSerialBundle, Boosters()));
        // A finished chain also takes its badge out of the lobby.
        Assert.Null(game.Find(nameof(SeasonSerialBundleBadge)));
    }

    /// <summary>Players at whom the bundle is aimed see thirty coins more, and get them.</summary>
    [Theory, InlineData(0, 70), InlineData(5, 100)]
    public void The_starter_bundle_holds_the_coins_that_it_shows(float spentEarly, int coins)
    {
        using var game = new WholeGame { Cleared = 12 }.Open();
        game.Rest();
        // Amount and count get the same number, so 0 stands for a player without purchases in this
        // span and 5 for one with some. The first sees 70 coins, the second 100.
        Preferences.SetFloat("Accumulated3DayAmountKey", spentEarly);
        Preferences.SetFloat("Accumulated3DayCountKey", spentEarly);
        game.Press(nameof(BeginnerBadge));
        game.Tick(160);
        Assert.Contains($"{coins}", Texts);
        game.Press("BuyOffer");
        game.Press("Buy");
        game.Until(NoPopup);
        // The sum equals the bundle alone because this player starts without coins.
        Assert.Equal(coins, Coins);
    }

    // Cancels twice, which changes nothing, and then buys. The coins fly within half a second, and the same popup is still in front.
    static void BuyCoins(WholeGame game, string item = "new700coins", int count = 700)
    {
        // The popup is remembered as an object, so another one of the same kind in front would
        // fail the comparisons below.
        var (coins, popup) = (Coins, PopupManager.CurrentPopup);
        game.Press(item);
        // The first purchase is cancelled with the button and the second with the Escape key,
        // since both ways have to end in the same message with its "OK".
        game.Press("Cancel");
        game.Tick(30);
        game.Press("OK");
        game.Press(item);
        // The key isn't tied to a button that could be waited for, so a few ticks give the dialog
        // time to come up.
        game.Tick(10);
        game.Press(Key.Escape);
        game.Tick(30);
        game.Press("OK");
        game.Until(static () => !PopupManager.IsChanging);
        Assert.Equal((coins, popup), (Coins, PopupManager.CurrentPopup));
        game.Press(item);
        game.Press("Buy");
        // Stops at the first flying item, or after 30 ticks, in which case the next check fails.
        for (var i = 0; i < 30 && World.Current.Root.GetAllInChildren<MoveItemUi>().Count == 0; i++) game.Tick();
        Assert.NotEmpty(World.Current.Root.GetAllInChildren<MoveItemUi>());
        // The full sum is there while the items are still in the air, so the wallet doesn't wait
        // for them to land.
        Assert.Equal((coins + count, popup), (Coins, PopupManager.CurrentPopup));
        game.Tick(120);
    }

    [Fact]
    public void Coins_can_be_bought_wherever_they_run_out()
    {
        using var game = Begin();
        // Paying exactly what the player has leaves 0 coins, so whatever costs coins from here on
        // has to lead to the shop. The same step comes again before the hammer and before the lost
        // level.
        Trade.Make("test", pay: (Goods.Coin, Coins));
        PageManager.Change(nameof(LevelPage));
        game.UntilAt(nameof(LevelPage));
        game.Press("Plus");
        game.Tick(60);
        BuyCoins(game, "70coins", 70);
        Trade.Make("test", pay: (Goods.Coin, Coins));
        DataManager.Config.Set("OneTimeFreeContinue", false);
        game.Enter(21);
        // A player who only looks into the shop goes on with the level.
        game.Press("CoinShop");
        game.Until(static () => !PopupManager.IsChanging && PopupManager.CurrentPopup != null);
        game.Press("Close");
        game.Until(static () => NoPopup() && GorvUtils.GM.IsPlayersTurn);
        // The first click brings the offer of a video, the second one the boosters' prices.
        game.Press("item_hammer/Button");
        game.Press("NoThanks");
        game.Until(NoPopup);
        game.Press("item_hammer/Button");
        game.Press("Buy1");
        game.Until(static () => !PopupManager.IsChanging);
        // The shop now lies over the booster's prices. Closing it leads back to them, and the same
        // "Buy1" that opened the shop before now buys the hammer.
        BuyCoins(game);
        game.Press("Close");
        game.Press("Buy1");
        game.Until(static () => NoPopup() && GorvUtils.GM.IsPlayersTurn);
        Assert.Equal(1, Wallet.GetItemCount("hammer"));
        Trade.Make("test", pay: (Goods.Coin, Coins));
        game.Lose();
        // Without coins this press opens the shop instead of going on. After the purchase the
        // continue is still on offer and the second press pays for it.
        game.Press("Continue");
        game.Until(static () => !PopupManager.IsChanging);
        BuyCoins(game);
        game.Press("Close");
        game.Press("Continue");
        game.Until(static () => NoPopup() && GorvUtils.GM.IsPlayersTurn);
    }

    /// <summary>Before that, the player could only go on for a video.</summary>
    [Fact]
    public void Who_buys_coins_before_giving_up_can_go_on_with_them()
    {
        using var game = Begin();
        DataManager.Config.Set("OneTimeFreeContinue", false);
        game.Enter(21);
        game.Lose();
        // Makes sure that the way begins at the offer of a video and not already at a continue for
        // coins.
        game.Until(() => game.Find("Watch") != null);
        // The presses turn down the video, buy a bundle that holds coins, and then pay for the
        // continue with them.
        foreach (var button in new[] { "Close", "BuyOffer", "Buy", "Continue" }) game.Press(button);
        game.Until(static () => NoPopup() && GorvUtils.GM.IsPlayersTurn);
    }

    /// <summary>The free continue is kept for a loss without a video. A player who is offline can't watch one, and pays with coins.</summary>
    [Fact]
    public void A_video_comes_before_a_continue_where_there_is_a_network()
    {
        using var game = Begin();
        var ear = new Ear();
        AnalyticsHelper.RemoveSender(ear);
        AnalyticsHelper.AddSender(ear);
        game.Enter(21);
        game.Lose();
        game.Press("Watch");
        game.UntilAt(nameof(ContinueRewardPopup));
        // Each further video adds moves, until there are five.
        foreach (var button in new[] { "Watch", "Watch", "Play" }) game.Press(button);
        game.UntilPlayersTurn();
        // Three videos in all have brought five moves, and the free continue hasn't been touched.
        Assert.Equal((5, true), (GorvUtils.GM.ExtraMoves, ContinuePopup.OneTimeFreeContinue));
        Assert.Contains(ear.Heard, static e => e.StartsWith("RewardVideoAdAllowedStatus(v1=ContinuePopup,"));
        DataManager.Config.Set("OneTimeFreeContinue", false);
        // The coins are enough for exactly one continue, and the free one is switched off, so
        // going on in the next level has to be paid for.
        Wallet.Gain(Goods.Coin, ContinuePopup.CONTINUE_COIN);
        // Without a network the loss must offer "Continue" at once, where it offered "Watch"
        // before.
        Reachability.Current.Override = NetworkKind.None;
        game.Enter(22);
        game.Lose();
        game.Press("Continue");
        game.UntilPlayersTurn();
    }

    [Fact]
    public void Gifts_fill_and_empty_the_coin_bank_and_make_nobody_a_buyer()
    {
        using var game = Begin();
        foreach (var (gift, coins) in new[] { ("piggybank_charge", 400), ("piggybank_reset", 0) })
        {
            // These gifts act on the bank as soon as they are given: the first fills it to 400 and
            // the second empties it. Neither stays in the wallet as an item, and a gift doesn't
            // turn the player into a buyer.
            Trade.Make("gift", get: (gift, 1));
            Assert.Equal((coins, 0, false), (PiggyBankInfo.GetSumCoin, Wallet.GetItemCount(gift), DataManager.IsRich));
        }
    }

    /// <summary>The bank was offered when it was full. Now it's larger, and so no longer full.</summary>
    [Fact]
    public void A_bank_that_has_grown_is_not_offered_again_before_it_is_full()
    {
        using var game = new WholeGame { HasScreens = false }.Open();
        // Size 0 holds 400 coins and size 1 holds 500. After the step from 0 to 1 the bank has 400
        // of 500 and the check turns false.
        PiggyBankInfo.SetIsPiggySizeUp(0);
        PiggyBankInfo.Fill();
        Assert.True(PiggyBankInfo.CheckPiggyBankPopup());
        PiggyBankInfo.SetIsPiggySizeUp(1);
        Assert.False(PiggyBankInfo.CheckPiggyBankPopup());
        // Nothing but the clock changes here: a day later the check is true again, without another
        // fill.
        game.Later(TimeSpan.FromDays(1));
        Assert.True(PiggyBankInfo.CheckPiggyBankPopup());
        PiggyBankInfo.Fill();
        Assert.True(PiggyBankInfo.CheckPiggyBankPopup());
    }

    [Fact]
    public void The_coin_bank_keeps_what_is_in_it_when_the_season_that_made_it_larger_ends()
    {
        using var game = Begin();
        PiggyBankInfo.SetIsPiggySizeUp(1);
        PiggyBankInfo.Fill();
        // The bank holds 500 coins when its limit goes down. They stay, although the smaller size
        // would take no more than 400.
        PiggyBankInfo.SetIsPiggySizeUp(0);
        Assert.Equal(500, PiggyBankInfo.Contents()[0].count);
        // The smaller limit can be seen once the bank is empty.
        PiggyBankInfo.Empty();
        Assert.Equal(400, PiggyBankInfo.GetMaxCoin);
    }

    // Fifty visits to the shop leave as much behind as the first, and it looks the same, also to those who hurry.
    static void CountVisits(WholeGame game)
    {
        // Describes the shop by the name, place and parent's opacity of each button, so an
        // animation that was cut short and left something shifted or faded would show. A shop must
        // be open, or the index fails.
        static string Look()
        {
            var shop = World.Current.Root.GetAllInChildren<StoreRePopup>()[0].Object;
            return string.Join(' ', shop.GetAllInChildren<Button>().Select(static b => $"{b.Name} {b.Bounds} {b.Parent!.Opacity}"));
        }
        string Popup(int ticks)
        {
            Flow.Run(StoreRePopup.Ask);
            game.Tick(ticks);
            var look = Look();
            game.Press("Close");
            game.Until(NoPopup);
            return look;
        }
        // Goes to the shop and back home, and returns the number of scene objects. Inactive ones
        // count as well, since hidden leftovers would go unnoticed otherwise. The ticks let
        // movements end before the count.
        int Visit()
        {
            foreach (var tab in new[] { CoreFlowPageType.Store, CoreFlowPageType.Main })
            {
                LevelPage.coreFlowPage!.OnClickTab(tab);
                game.Tick(70);
                // The lobby may greet the player with a popup on the way, which would block the
                // next tab and add to the count.
                if (PopupManager.CurrentPopup != null) game.Press("Close");
            }
            game.Tick(60);
            return game.World.Root.GetAllInChildren<SceneObject>(inactiveToo: true).Count;
        }
        // The count of the very first visit is dropped, and the second one is the measure. With
        // the 48 below that makes fifty, and the visit after them has to give the same number.
        Visit();
        var first = Visit();
        for (var i = 0; i < 48; i++) Visit();
        Assert.Equal(first, Visit());
        var seen = Popup(120);
        // Closes the shop after 3 to 22 ticks, long before the 120 that the full look gets. The
        // last look then has to match the first.
        foreach (var ticks in new[] { 3, 9, 16, 22 }) Popup(ticks);
        Assert.Equal(seen, Popup(120));
    }

    /// <summary>The lobby reminds players of their gifts when they come home from the shop, however late.</summary>
    [Theory, InlineData(false), InlineData(true)]
    public void Who_has_just_looked_at_his_gifts_isnt_reminded_of_them(bool hasLooked)
    {
        using var game = new WholeGame { Cleared = 10 }.Open();
        game.Rest();
        game.Press("Shop");
        game.Press("Events");
        // A popup is opened in both cases and closed away from home, so the two runs differ just
        // in whether it was the one with the gifts.
        Flow.Run(hasLooked ? DailyRewardBoxPopup.Ask : PackagePromotionPopup.AskWeekend);
        game.Press("Close");
        game.Press("Home");
        game.Tick(120);
        Assert.Equal(!hasLooked, IsAt(nameof(DailyRewardBoxPopup)));
    }

    /// <summary>The machine's clock is a day ahead when the video begins. Today's chests were all opened before.</summary>
    [Fact]
    public void A_watched_video_opens_a_chest_also_if_the_clock_is_put_right_meanwhile()
    {
        using var game = new WholeGame { Cleared = 10 }.Open();
        game.Rest();
        // Uses up the chests of today, and the step of a day then makes new ones available.
        for (var i = 0; i < DailyRewardBoxPopup.WatchLimit; i++) RewardVideoAds.AddDailyFreeCoinCount();
        game.Later(TimeSpan.FromDays(1));
        var coins = Coins;
        Flow.Run(DailyRewardBoxPopup.Ask);
        game.Press("Watch");
        // The clock goes back while the video is under way, to a day whose chests are all used up.
        // The prize must still come.
        game.Later(TimeSpan.FromDays(-1));
        game.Press("Claim");
        game.Rest();
        // The chest has brought 7 coins, and none is left for today.
        Assert.Equal((coins + 7, 0), (Coins, DailyRewardBoxPopup.Left));
        Assert.Empty(game.Errors);
    }

    /// <summary>
    /// Summer time begins or ends on the Sunday of two of these weekends.
    /// A clock that a developer has moved from January still has the winter's distance from UTC.
    /// </summary>
    [Theory]
    [InlineData("2026-03-07 12:00", 35)]
    [InlineData("2026-07-04 12:00", 36)]
    [InlineData("2026-10-31 12:00", 37)]
    public void A_weekend_lasts_until_its_midnight_also_on_a_clock_that_was_moved(string time, int hours)
    {
        using var world = new World();
        world.Run(() =>
        {
            var (clock, noon) = (world.Clock, DateTime.Parse(time, CultureInfo.InvariantCulture));
            clock.ZoneOverride = TimeZoneInfo.FindSystemTimeZoneById("America/New_York");
            // Jump is the difference between two wall-clock times, which takes no account of the
            // zone's offset at the new date. The first check has to hold all the same.
            clock.Jump = noon - clock.Now.DateTime;
            // From Saturday noon it is 12 hours to midnight, and Sunday has 23, 24 or 25 hours.
            // That makes 35 in March, 36 in July and 37 on the last day of October.
            Assert.Equal(TimeSpan.FromHours(hours), PackSaleHelper.WeekendBundleSaleLeft);
            clock.Jump = default;
            // Shift is the distance between two moments, each with its own offset from UTC, so
            // this clock has the proper summer or winter time at noon. The result has to be the
            // same as with Jump.
            clock.Shift = new DateTimeOffset(noon, clock.Zone.GetUtcOffset(noon)) - clock.Now;
            Assert.Equal(TimeSpan.FromHours(hours), PackSaleHelper.WeekendBundleSaleLeft);
            var banner = new CustomDDayViewerUi { text = new(), DueDate = PackSaleHelper.WeekendBundleSaleEndTime };
            world.Add(new SceneObject().With(banner));
            // The countdown has to agree with the sale to the second: 35 hours are 126,000
            // seconds.
            Assert.Equal(hours * 3600, banner.LeftSeconds);
            // The special offer ends five days, or 120 hours, after the weekend, so in March 155
            // hours are left.
            Assert.Equal(TimeSpan.FromHours(hours + 120), PackSaleHelper.StarterBundleSpecialOfferLeft);
        });
    }

    /// <summary>One visit to the lobby that lasts for two months.</summary>
    [Theory]
    [InlineData("Asia/Tokyo")]
    [InlineData("America/New_York")]
    public void Offers_follow_the_players_clock(string zone)
    {
        // The seasons follow one another without overlapping. Two of them end at 18:00, so the
        // table can look just before and just after that hour. The middle one has a chain and no
        // normal bundle, and the last one begins at midnight.
        using var game = Begin("""
            [{"name":"Snow","startDate":"2026-02-03","endDate":"2026-02-20 18:00","normalBundleID":"brightemeraldbundle"},
             {"name":"Late Christmas","startDate":"2026-02-21","endDate":"2026-02-23 18:00","eventType":"Challenge",
              "serialBundleID":["merrychristmasoffer","happychristmasoffer","miraclechristmasoffer"]},
             {"name":"Thaw","startDate":"2026-02-24","endDate":"2026-03-01","normalBundleID":"brightrubybundle"}]
            """);
        game.World.Clock.ZoneOverride = TimeZoneInfo.FindSystemTimeZoneById(zone);
        // Set after the zone, so that the installation and all later moments are read on the same
        // clock. The days of the starter offer count from here.
        Profile.InstallTime = game.World.Clock.Now.DateTime;
        Preferences.SetFloat("Accumulated3DayAmountKey", 5);
        Preferences.SetFloat("Accumulated3DayCountKey", 1);
        foreach (var level in DataManager.BaseTheme.levels.Take(PackSaleHelper.BEGINNER_BUNDLE_SHOW_LEV)) level.record.Cleared = true;
        Assert.Equal("000_NORMAL/000_grassland/9", PackSaleHelper.HighStageInfo);
        PageManager.Change(nameof(LevelPage));
        game.Rest();

        // A hidden badge has to be found as well, or the question would fail where the answer
        // should be false.
        bool Shows<T>() where T : BadgeHandler => game.World.Root.GetAllInChildren<T>(inactiveToo: true)[0].Object.Active;
        Func<bool> weekend = Shows<WeekendBundleBadge>;
        Func<bool> episode = Shows<EpisodeBundleBadge>;
        Func<bool> season = Shows<SeasonNormalBundleBadge>;
        Func<bool> chain = Shows<SeasonSerialBundleBadge>;
        Func<bool> box = Shows<DailyRewardBoxBadge>;
        Func<bool> starter = PackSaleHelper.IsStarterBundlePopupShowTime;
        Func<bool> special = static () => PackSaleHelper.SelectWeekendBundle() == "weekendbundle2";
        Func<bool> help = PackSaleHelper.IsDontGiveupPopupShowTime;
        Func<bool> hard = HardLevelOffer.IsShowTime;
        Func<bool> gifts = static () => DailyRewardBoxPopup.Left > 0;
        Func<bool> mega = MegaSaleManager.IsPromotionTime;
        // Marks each bundle of the current chain as bought without going through the shop. The
        // season must have a chain at that moment.
        static void BuyChain() { foreach (var id in SeasonManager.Instance.SerialBundleEvent!.serialBundleID) DataManager.Config.Set(id, 1); }
        // Uses up the chests of the day on which it is called, so the box is empty until the next
        // midnight.
        static void OpenAll() { for (var i = 0; i < DailyRewardBoxPopup.WatchLimit; i++) RewardVideoAds.AddDailyFreeCoinCount(); }
        (string Time, Func<bool> IsOpen, bool Expected, Action? Then)[] moments =
        [
            ("01-06 10:00", starter, true, PackSaleHelper.SaveStarterBundlePopupShowTime),
            // The first question begins this sale for a day, and so does the first one four days after its end.
            ("01-06 10:01", mega, true, null),
            ("01-06 23:59", starter, false, null),
            ("01-07 00:00", starter, true, null),
            ("01-07 10:00", mega, true, null),
            ("01-07 10:02", mega, false, null),
            ("01-11 10:00", mega, false, null),
            ("01-11 10:02", mega, true, null),
            ("01-12 00:00", starter, true, null),
            ("01-14 00:00", starter, false, null),
            ("01-30 23:59", weekend, false, null),
            ("01-31 00:00", weekend, true, static () => DataManager.IsRich = true),
            ("02-01 10:00", special, true, PackSaleHelper.CountWeekendView),
            ("02-01 11:00", special, true, PackSaleHelper.CountWeekendView),
            ("02-01 12:00", special, false, null),
            ("02-01 23:59", weekend, true, null),
            ("02-02 00:00", weekend, false, null),
            ("02-02 10:00", help, true, static () => PackSaleHelper.EndDontGiveup(false)),
            ("02-02 10:01", hard, true, static () => HardLevelOffer.SaveNextShowTime(false)),
            ("02-02 10:14", help, false, null),
            ("02-02 10:17", help, true, null),
            ("02-02 10:18", hard, true, null),
            ("02-02 22:00", episode, false, static () => EpisodeBundleSystem.StartToShowBundle(3)),
            ("02-02 23:50", box, true, OpenAll),
            ("02-02 23:59", box, false, null),
            ("02-02 23:59", season, false, null),
            ("02-03 00:00", box, true, null),
            ("02-03 00:00", season, true, null),
            ("02-03 00:59", episode, true, null),
            ("02-03 01:01", episode, false, null),
            ("02-20 17:59", season, true, null),
            ("02-20 18:01", season, false, null),
            ("02-23 10:00", chain, true, BuyChain),
            ("02-23 10:01", chain, false, null),
            ("02-23 23:59", season, false, null),
            ("02-24 00:00", season, true, null),
            ("02-28 10:00", special, true, null),
            // A clock that ran ahead and is put right takes nothing away.
            ("12-31 10:00", gifts, true, OpenAll), ("12-31 10:01", gifts, false, null), ("03-02 10:00", gifts, true, null),
        ];
        // The rows form one story and can't be reordered, because what Then does decides the rows
        // after it. The special bundle is shown at 10:00 and 11:00 on 1 February, each view is
        // counted, and at 12:00 it is over. On 28 February it is there again.
        foreach (var (time, isOpen, expected, then) in moments)
        {
            // The moment passes while the game runs.
            game.SetClock(DateTime.Parse($"2026-{time}", CultureInfo.InvariantCulture).AddSeconds(-2));
            // The clock was set two seconds early and runs for four, so each question is put two
            // seconds after the time in the row. "02-03 00:00" starts at 23:59:58 and is asked at
            // 00:00:02.
            game.Tick(4 * Clock.TicksPerSecond);
            // The time is part of both sides so that a failure names the row it belongs to.
            Assert.Equal((time, expected), (time, isOpen()));
            then?.Invoke();
            // What Then does may change what is on offer without telling the badges, so they are
            // updated by hand. In the other rows time alone passes, and the badges have to follow
            // it by themselves.
            if (then != null) game.World.Root.GetAllInChildren<BadgeController>()[0].UpdateBadge();
        }
    }

    /// <summary>The offers come whatever stars the player already has in the level.</summary>
    [Theory, InlineData(true, nameof(HardLevelBundlePopup)), InlineData(false, nameof(FreeBoosterPopup))]
    public void Help_is_offered_before_hard_levels_and_a_booster_for_a_video_before_others(bool isHard, string offer)
    {
        using var game = new WholeGame { Cleared = 40 }.Open();
        game.Rest();
        var level = DataManager.BaseTheme.levels.First(l => l.isHardLevel == isHard && l.Index > 10);
        // Three stars are set to show that they don't keep the offer away.
        level.record.Grade = 3;
        Flow.Run(() => ReadyPopup.Ask(new(DataManager.BaseTheme, level, GameMode.Default)));
        game.UntilAt(offer);
        // The banner of a hard level has to be there with the first offer and absent with the
        // second.
        Assert.Equal(isHard, game.World.Root.GetAllInChildren<HardLevelBanner>().Count > 0);
    }

    /// <summary>
    /// Answers every request with the same text and keeps the address that was asked last. Asked
    /// stays null until a request arrives.
    /// </summary>
    sealed class Service(string answer) : HttpMessageHandler
    {
        public string? Asked;
        protected override Task<HttpResponseMessage> SendAsync(HttpRequestMessage request, CancellationToken token)
        {
            Asked = request.RequestUri!.ToString();
            return Task.FromResult(new HttpResponseMessage { Content = new StringContent(answer) });
        }
    }

    [Theory]
    [InlineData("VIP", USER_TIER.VIP)]
    [InlineData("vip", USER_TIER.NON_PU)]
    [InlineData(null, USER_TIER.NEWBIE)]
    public void The_service_knows_the_players_tier_and_rubbish_changes_nothing(string? tier, USER_TIER expected)
    {
        var key = "0123456789abcdef"u8.ToArray();
        // This answer is sent as it is when there is no tier, and it must leave the player's tier
        // at NEWBIE.
        var answer = "AAAA";
        if (tier != null)
        {
            // Builds a table with the tier as its one field. The string has to be created before
            // the table is started, because the builder doesn't allow one to be nested in the
            // other.
            var builder = new FlatBufferBuilder(16);
            var text = builder.CreateString(tier);
            builder.StartTable(1);
            builder.AddOffset(0, text.Value, 0);
            builder.Finish(builder.EndTable());
            // The answer is encrypted in a world of its own, which is gone before the game opens.
            // The game therefore has to be given the same key again below, or it couldn't read the
            // answer.
            using var machine = new World();
            answer = machine.Run(() =>
            {
                Crypto.SetKeyIV(key);
                return Crypto.EncryptWithAES(builder.SizedByteArray());
            });
        }
        var service = new Service(answer);
        using var game = new WholeGame { HasScreens = false, Net = service }.Open();
        Crypto.SetKeyIV(key);
        DataManager.IsRich = true;
        // The path "getUserTier" isn't part of the address given here. The request adds it, which
        // the address kept by the service shows.
        game.Await(static () => UserTierInfo.Instance.RequestUserTier("https://example.com/userTierInfo", "id", ""));
        Assert.Equal(
            (expected, "https://example.com/userTierInfo/getUserTier"),
            (UserTierInfo.Instance.GetUserTier(), service.Asked));
    }

    [Fact]
    public void The_banner_offers_another_bundle_each_time_and_begins_anew_for_another_tier()
    {
        using var game = new WholeGame { HasScreens = false }.Open();
        static string Next() => TierBundleBannerManager.GetTierBundleId();
        // Two bundles take turns, and each call moves on by one.
        Assert.Equal(["70coins", "brightcrystalbundle", "70coins"], new[] { Next(), Next(), Next() });
        // After three calls "brightcrystalbundle" would be next. The change of tier starts the
        // turn from the beginning, so "70coins" comes twice in a row.
        DataManager.IsRich = true;
        Assert.Equal("70coins", Next());
    }
}
