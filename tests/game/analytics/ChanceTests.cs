using System.Globalization;
using Glintmoor.Engine;
using Glintmoor.Engine.Ui;
using Glintmoor.Game.Analytics.CommonLog;
using Glintmoor.Game.Monetization.Ads;
using Glintmoor.Game.Monetization.Store;
using Glintmoor.Game.Shell;

namespace Glintmoor.Game.Tests.Analytics;

/// <summary>The log of offers: each is followed from the moment when it's shown until it ends.</summary>
public sealed class ChanceTests : IDisposable
{
    readonly World world = new();
    readonly MockAnalytics log = new();

    public ChanceTests()
    {
        world.Run(() =>
        {
            Startup.Prepare();
            new HarrowbyInstance().Initialize();
            AdManager.Instance.Initialize();
            Flow.Run(Harrowby.InitHarrowby);
            LogHelper.analyticsTemplate = log;
            HarrowbyStage.SetStageName("L7");
        });
        world.Tick(3);
    }

    public void Dispose() => world.Dispose();

    void Press(string name) =>
        world.Run(() => world.Root.GetAllInChildren<Button>().Last(b => b.IsActive && (b.Name == name || b.Text == name)).Click());
    static bool IsTime(string text) => double.TryParse(text, CultureInfo.CurrentCulture, out _);

    // The last line that was logged, with "t" in place of each time.
    string Logged() => log.lastLog is { } last
        ? $"{last.logName}: {string.Join(' ', last.parameters.Select(static p => p.Length == 0 ? "-" : IsTime(p) ? "t" : p))}"
        : "";

    /// <summary>The store asks whether the player wants to buy, and they press `answer`.</summary>
    [Theory]
    [InlineData("Buy", "Chanceinfo: iap success icon_touch shop coins t success t L7 vip")]
    [InlineData("Cancel", "Chanceinfo: iap fail icon_touch shop coins t UserCancelled t L7 vip")]
    public void A_purchase_is_logged_with_its_end(string answer, string expected)
    {
        var chance = world.Run(static () => new ChanceInfoLogger("shop", How.ICON_TOUCH, true) { CustomContent = "vip" });
        world.Run(() => chance.ChanceClassfication(Classification.IAP, "coins"));
        var bought = world.Run(static () => Harrowby.Purchase("glintmoor.70coins", "shop"));
        world.Tick(2);
        Press(answer);
        world.Tick(5);
        world.Run(() => chance.EndProcessWith(bought.Result));
        Assert.Equal(expected, Logged());
    }

    /// <summary>A card of the game's own replaces the video. A player who closes it early gets nothing.</summary>
    [Theory]
    [InlineData(Classification.REWARD, 11, "Chanceinfo: reward success event_exposure fail_popup moves t - t L7 -")]
    [InlineData(Classification.REWARD, 6, "Chanceinfo: reward fail event_exposure fail_popup moves t - t L7 -")]
    [InlineData(Classification.INTERSTITIAL, 11, "Chanceinfo: interstitial success - - - - success t L7 -")]
    public void A_video_is_logged_with_its_end(Classification kind, int seconds, string expected)
    {
        var chance = world.Run(static () => new ChanceInfoLogger("fail_popup", How.EVENT_EXPOSURE, false));
        world.Run(() => chance.ChanceClassfication(kind, "moves"));
        var shown = world.Run(static () => AdManager.Instance.ShowVideo("test"));
        world.Tick(seconds * 60);
        if (!shown.IsCompleted) Press("CloseVideo");
        world.Tick(70);
        world.Run(() => chance.EndProcessWith(shown.Result == Video.Result.COMPLETE_SHOW ? "success" : shown.Result.ToString()));
        Assert.Equal(expected, Logged());
    }

    /// <summary>Time in which the game is paused doesn't count. An offer that comes again and again isn't logged if nobody takes it.</summary>
    [Theory, InlineData(false, "Chanceinfo: chance fail lack_of_coin lobby - t - - L7 -"), InlineData(true, "")]
    public void An_offer_that_nobody_takes_ends_by_itself(bool isRepeat, string expected)
    {
        var chance = world.Run(() => new ChanceInfoLogger("lobby", How.LACK_OF_COIN, isRepeat));
        const int aside = 500;
        world.Run(static () => CommonLogEventSender.SendOnPause(true));
        Thread.Sleep(aside);
        world.Run(() =>
        {
            CommonLogEventSender.SendOnPause(false);
            chance.EndProcessWith("");
            chance.EndProcessWith("success");
        });
        Assert.Equal(expected, Logged());
        if (!isRepeat) Assert.True(double.Parse(log.lastLog!.Value.parameters[5], CultureInfo.CurrentCulture) < aside / 1000.0);
    }
}
