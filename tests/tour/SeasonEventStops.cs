using Glintmoor.Engine;
using Glintmoor.Game.Events.Season;
using Glintmoor.Game.Events.Season.Jigsaw;

namespace Glintmoor.Tour;

/// <summary>The season's event, with its puzzle, its offers, and its looks through the year.</summary>
static class SeasonEventStops
{
    // The player is greeted, and lays one piece after the other.
    [Stop("puzzle", 49)]
    static void Puzzle(Visitor visitor)
    {
        Greeted(visitor);
        SeasonStops.Win(visitor, 18, 1);
        visitor.Press("Close", 0);
        visitor.Film("gain", 24, .1);
        visitor.Wait(1);
        visitor.Rest();
        visitor.Photograph("lobby");
        visitor.Press("SeasonEventBadge", .1);
        visitor.Film("open", 16, .12);
        visitor.Photograph("board");
        visitor.Press("HowToPlay");
        visitor.Wait(.3);
        visitor.Photograph("info");
        visitor.Press("GotIt");
        visitor.Press("LayPiece", .05);
        visitor.Film("first", 24, .1);
        UntilFree(visitor);
        visitor.Press("LayPiece");
        visitor.Wait(.3);
        visitor.Photograph("not-enough");
        visitor.Press("PlayOn");
        visitor.Wait(1);
        visitor.Photograph("play-on");
        for (; visitor.Run(static () => PopupManager.GetPopupStackCount() > 1); visitor.Wait(1)) visitor.Press(Key.Escape);
        visitor.Run(static () => JigsawContentManager.Instance.IncreaseCurrencyRuntime());
        visitor.Run(static () => JigsawContentManager.Instance.IncreaseCurrencyRuntime());
        for (var piece = 2; piece <= 15; piece++)
        {
            visitor.WaitFor(() => visitor.Find("LayPiece") != null && !PopupManager.IsChanging);
            visitor.Wait(.4);
            if (piece is 9) visitor.Photograph("eight");
            if (piece is 15) visitor.Photograph("heart");
            visitor.Press("LayPiece", .05);
            if (piece is 5) visitor.Film("chest", 32, .12);
            if (piece is 15) visitor.Film("whole", 32, .1);
            if (piece % 5 != 0) continue;
            visitor.UntilAt(nameof(JigsawRewardPopup));
            visitor.Wait(2);
            visitor.Photograph($"chest{piece / 5}");
            visitor.Press("Claim");
        }
        visitor.Wait(2);
        visitor.Photograph("finished");
        visitor.Press("Close");
        visitor.UntilAt(nameof(SeasonEventSerialBundlePopup));
        visitor.Wait(.5);
        visitor.Photograph("chain");
        visitor.Press("seasonalserial1");
        visitor.Press("Buy", .1);
        visitor.Film("bought", 16, .15);
        visitor.Photograph("next-offer");
        visitor.Press("Close");
        visitor.Wait(1);
        visitor.Photograph("done");
    }

    // A player who comes back sees the moor in the colours of the season, and on New Year's Eve in others.
    [Stop("seasons", 50)]
    static void Seasons(Visitor visitor)
    {
        Greeted(visitor);
        foreach (var (name, month, day) in new[]
        {
            ("blossom", 4, 1),
            ("harvest", 7, 1),
            ("lantern", 10, 1),
            ("new-year", 12, 31),
            ("frost", 1, 1),
        })
        {
            // The date begins while the player is in the lobby.
            visitor.Run(() =>
            {
                var clock = World.Current.Clock;
                var date = new DateTime(clock.Now.Year, month, day);
                clock.Shift += (date < clock.Now.DateTime ? date.AddYears(1) : date).AddSeconds(-1) - clock.Now.DateTime;
            });
            visitor.Wait(3);
            if (name != "new-year")
            {
                visitor.WaitFor(static () => PopupManager.CurrentPopup != null);
                // A season of the pass may have ended at the same time, and its popup comes first.
                for (var i = 0; i < 5 && !visitor.Run(static () => Robot.IsOpen(nameof(JigsawOpeningPopup))); i++, visitor.Wait(2))
                    visitor.Press(Key.Escape);
                visitor.Photograph(name + "-greeting");
            }
            for (var tries = 0; tries < 4; tries++, visitor.Wait(1)) visitor.Rest();
            visitor.Photograph(name);
            if (name == "new-year") continue;
            visitor.Press("SeasonEventBadge");
            visitor.Wait(.6);
            visitor.Photograph(name + "-board");
            visitor.Press("Close");
            visitor.Press("SeasonEventBundleBanner");
            visitor.Wait(.5);
            visitor.Photograph(name + "-bundle");
            visitor.Press("Close");
            visitor.Run(static () => NewSeasonEventManager.Instance.OpenSerialBundlePopup(false));
            visitor.Wait(.5);
            visitor.Photograph(name + "-chain");
            visitor.Press("Close");
        }
        visitor.Press("Events");
        visitor.Wait(.6);
        visitor.Photograph("tab");
        visitor.Press("Shop");
        visitor.Wait(1);
        visitor.Photograph("store");
        visitor.Press("seasonalbundle1");
        visitor.Press("Buy", .1);
        visitor.Film("bought", 24, .12);
    }

    // The first picture of the game, in each season and on the last day of the year.
    [Stop("seasons-loading", 51)]
    static void Loading(Visitor visitor)
    {
        foreach (var (month, day) in new[] { (1, 15), (4, 15), (7, 15), (10, 15), (12, 31) })
        {
            visitor.Run(() => World.Current.Clock.Shift += new DateTime(2027, month, day) - World.Current.Clock.Now.DateTime);
            visitor.Run(static () => NewSeasonEventManager.Instance.InitAsync());
            visitor.Show("LoadingScene");
            visitor.Wait(1);
            visitor.Photograph($"{month:00}");
        }
    }

    // Brings a player with sixteen levels cleared to the lobby, where the event greets them.
    static void Greeted(Visitor visitor)
    {
        visitor.InLobby(16, knowsEvent: false);
        visitor.UntilAt(nameof(JigsawOpeningPopup));
        visitor.Wait(.5);
        visitor.Photograph("greeting");
        visitor.Press("Greeted");
        visitor.Wait(1);
        visitor.Rest();
    }

    static void UntilFree(Visitor visitor) => visitor.WaitFor(() => visitor.Find("LayPiece") != null && !PopupManager.IsChanging);
}
