/*
 * Buys what the shop, the coin bank and the daily box have to offer, and photographs the ways it
 * can go wrong. The stops don't depend on each other, but within a stop the order counts: a
 * cancelled or failed attempt is followed by one that succeeds. Failures are made by swapping
 * services or overriding the network, not by special paths in the game. For the daily box,
 * UnluckyAds stands in front of the real ads and lets the first two fail.
 */
using Glintmoor.Device;
using Glintmoor.Engine;
using Glintmoor.Game.Boards.Engine;
using Glintmoor.Game.Competition.Races.Boat;
using Glintmoor.Game.Data;
using Glintmoor.Game.Events.Daily.Calendar;
using Glintmoor.Game.Events.Daily.Weekday;
using Glintmoor.Game.Events.Season;
using Glintmoor.Game.Events.Season.Jigsaw;
using Glintmoor.Game.Session.Play;
using Glintmoor.Game.Teams.Events.Chest;
using Glintmoor.Services.Chests;
using Glintmoor.Services.Rankings;

namespace Glintmoor.Tour;

/// <summary>Everything that's for sale, and what it looks like to get it.</summary>
static class StoreStops
{
    /// <summary>
    /// The jump of five days reaches a Saturday only from a Monday. This stop sets no date itself,
    /// so it relies on the day on which the tour starts.
    /// </summary>
    [Stop("store", 40)]
    static void Store(Visitor visitor)
    {
        visitor.InLobby(10);
        visitor.Press("Plus");
        visitor.Wait(1);
        visitor.Photograph("short");
        visitor.Press("MoreOffers");
        visitor.Wait(.6);
        visitor.Photograph("long");
        visitor.Scroll(-30);
        visitor.Wait(.6);
        visitor.Photograph("end");
        visitor.Press("Home");
        visitor.Wait(1);
        visitor.Rest();
        // On Saturdays the shop has more, also for players who have never paid.
        visitor.Later(TimeSpan.FromDays(5));
        visitor.Wait(.5);
        visitor.Press("Plus");
        visitor.Wait(1);
        visitor.Photograph("saturday");
        visitor.Press("MoreOffers");
        visitor.Wait(.6);
        visitor.Photograph("saturday-long");
        visitor.Press("starterbundle");
        visitor.Photograph("dialog");
        visitor.Press("Cancel");
        visitor.Wait(.4);
        visitor.Photograph("cancelled");
        visitor.Press("OK");
        // Without a network the same bundle can't be bought. The override stays until it's set
        // again, so it has to go back to Local before the purchase that should succeed.
        visitor.Run(static () => Reachability.Current.Override = NetworkKind.None);
        visitor.Press("starterbundle");
        visitor.Wait(.4);
        visitor.Photograph("unreachable");
        visitor.Press("OK");
        visitor.Run(static () => Reachability.Current.Override = NetworkKind.Local);
        visitor.Press("starterbundle");
        visitor.Press("Buy", .1);
        visitor.Film("bought", 16, .1);
    }

    [Stop("bank", 41)]
    static void Bank(Visitor visitor)
    {
        visitor.InLobby(30);
        visitor.Photograph("lobby");
        visitor.UntilAt("PiggyPopup");
        visitor.Photograph("opened");
        visitor.Press("OK");
        // Writes the amount straight to the preferences instead of winning it, so that the filled
        // bank looks the same on every run.
        visitor.Run(static () => Preferences.SetInt("PiggyBank_SumCoin", 340));
        visitor.Wait(.5);
        visitor.Press("PiggyBankBadge");
        visitor.Wait(.4);
        visitor.Photograph("filled");
        visitor.Press("BuyBank");
        visitor.Press("Buy", .1);
        visitor.Film("emptied", 24, .1);
        visitor.Wait(1);
        // This win comes after the purchase, so the film shows coins going into a bank that was
        // just emptied.
        visitor.Enter(33);
        visitor.Win();
        visitor.UntilAt("ClearPopup");
        visitor.Wait(2);
        visitor.Film("paid-in", 16, .1);
        visitor.Wait(1);
        visitor.Photograph("won");
    }

    [Stop("daily-box", 42)]
    static void DailyBox(Visitor visitor)
    {
        // Wrapped before the lobby opens, so that code which asks for the ads from then on meets
        // the two failures.
        visitor.Run(static () => OutsideServices.Current.Ads = new UnluckyAds(OutsideServices.Current.Ads));
        visitor.InLobby(8);
        visitor.Press("DailyRewardBoxBadge");
        // Two rounds for the two failures in UnluckyAds. The first ends with an OK button, the
        // second with a gift to get, so the count there and the pairs here belong together.
        foreach (var (way, name) in new[] { ("OK", "failed"), ("Get", "consolation") })
        {
            visitor.Press("Watch");
            visitor.WaitFor(() => visitor.Find(way) != null);
            visitor.Wait(.5);
            visitor.Photograph(name);
            visitor.Press(way);
            visitor.Wait(1.5);
        }
        visitor.Press("Watch");
        visitor.Photograph("resting");
        visitor.Press("Close");
        visitor.Wait(4);
        visitor.Press("DailyRewardBoxBadge");
        visitor.Wait(.4);
        visitor.Photograph("open");
        visitor.Press("Watch");
        visitor.Wait(3);
        visitor.Photograph("video");
        visitor.Press("CloseVideo");
        visitor.Wait(.5);
        visitor.Press("Watch");
        // The video before was closed after three seconds. This one is left to run until the
        // reward can be claimed.
        visitor.Wait(11);
        visitor.WaitFor(() => visitor.Find("Claim") != null);
        visitor.Wait(.5);
        visitor.Photograph("chest");
        visitor.Press("Claim");
        visitor.Wait(2);
        visitor.Photograph("after");
    }
}

/// <summary>Advertisements of which the first two can't be shown.</summary>
sealed class UnluckyAds(IAdService ads) : IAdService
{
    /// <summary>
    /// Counts down with each Show: at 2 and 1 the ad fails, from 0 on it's passed to the real
    /// service.
    /// </summary>
    int failures = 2;
    /// <summary>
    /// The handlers are kept here as well, because C# lets only the class that declares an event
    /// raise it, so ads.Stepped can't be raised from here.
    /// </summary>
    Action<AdUnit, AdStep>? stepped;

    public event Action<AdUnit, AdStep>? Stepped
    {
        // Real steps reach the handler through ads, made-up failures through stepped. A call of
        // Show takes one of the two ways, so no step is reported twice.
        add { stepped += value; ads.Stepped += value; }
        remove { stepped -= value; ads.Stepped -= value; }
    }

    public event Action<AdUnit, double, string>? RevenuePaid { add => ads.RevenuePaid += value; remove => ads.RevenuePaid -= value; }
    public bool Has(AdUnit unit) => ads.Has(unit);
    public Task Start(string? key) => ads.Start(key);
    public void SetConsent(bool isGiven) => ads.SetConsent(isGiven);
    public bool IsReady(AdUnit unit) => ads.IsReady(unit);
    public void Load(AdUnit unit) => ads.Load(unit);

    public void Show(AdUnit unit)
    {
        if (failures-- > 0) stepped?.Invoke(unit, AdStep.DisplayFailed);
        else ads.Show(unit);
    }
}
