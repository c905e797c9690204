/*
 * Follows a player through the boat race in two stops: one in which they win and claim the chest,
 * and one in which they fall behind, meet failing services and outlast the season. `Win` moves the
 * boat by submitting results without playing, while `SeasonStops.Win` is used where a level's end
 * should be seen. `Look` waits until the race's popup has settled, `Film` starts as soon as it is
 * there. Time passes by shifting the world's clock, so the order of the steps decides what the
 * race shows.
 */
using Glintmoor.Engine;
using Glintmoor.Game.Competition.Races.Boat;
using Glintmoor.Services;
using Glintmoor.Services.Rankings;

namespace Glintmoor.Tour;

/// <summary>The boat race, from the invitation to the next one.</summary>
static class BoatStops
{
    [Stop("boats", 60)]
    static void Boats(Visitor visitor)
    {
        // The visitor doesn't know the races yet, so the invitation comes up by itself.
        visitor.InLobby(25, knowsRaces: false);
        visitor.UntilAt(nameof(KeldorRaceEnterPopup));
        visitor.Wait(.5);
        visitor.Photograph("invited");
        visitor.Press("Prize1", .5);
        visitor.Photograph("invited-prize");
        visitor.Press("RaceStart", .1);
        Look(visitor);
        visitor.Photograph("start");
        visitor.Press("Rules");
        visitor.Wait(.3);
        visitor.Photograph("rules");
        visitor.Press("GotIt");
        visitor.Press("Prize1", .3);
        visitor.Photograph("prize");
        visitor.Press("GoalPrize", .3);
        visitor.Photograph("prize-below");
        visitor.Press("Close", 1);
        visitor.Rest();
        // The player wins a few levels, and the others win more.
        SeasonStops.Win(visitor, 26, 3);
        visitor.Press("Close");
        visitor.UntilAt("LevelPage");
        visitor.Rest();
        visitor.Press("PlayLevel", .1);
        new Robot(visitor).Reach("ReadyPopup");
        visitor.Photograph("ready");
        visitor.Press("Close", 1);
        visitor.Rest();
        visitor.Photograph("lobby");
        visitor.Press("Events", 1);
        visitor.Photograph("events");
        visitor.Press("Home", 1);
        Win(visitor, 4);
        // Doesn't wait after the press, so that the film catches the popup from its beginning.
        visitor.Press(nameof(KeldorRaceSceneBanner), 0);
        Film(visitor, "ahead");
        visitor.Press("Close");
        Win(visitor, 3);
        // Nights and days go by until another boat is ahead.
        for (var hours = 0; hours < 60 && Place(visitor) == 1; hours += 3)
            visitor.Later(TimeSpan.FromHours(3));
        // Reached when `Place` is no longer 1, or after 20 rounds of 3 hours, which make 60. The
        // limit keeps the stop from running on if nobody overtakes.
        visitor.Wait(1);
        visitor.Rest();
        visitor.Press(nameof(KeldorRaceSceneBanner), 0);
        // Waits and films by itself instead of calling `Film`, to start .9 seconds later and take
        // closer pictures.
        visitor.WaitFor(static () => PopupManager.CurrentPopup is KeldorRaceProgressPopup);
        visitor.Wait(.9);
        visitor.Film("overtaken", 24, .08);
        visitor.Wait(.5);
        visitor.Photograph("running");
        visitor.Press("Close");
        Win(visitor, 7);
        visitor.Press(nameof(KeldorRaceSceneBanner), 0);
        Film(visitor, "arrived", 40);
        visitor.Photograph("won");
        visitor.Press("Close", 1);
        visitor.Press("PlayLevel", .1);
        new Robot(visitor).Reach("ReadyPopup");
        visitor.Photograph("ready-won");
        visitor.Press("Close", 1);
        visitor.Press(nameof(KeldorRaceSceneBanner), 0);
        Look(visitor);
        // The button appears some time after the popup, so its presence is awaited before the
        // press.
        visitor.WaitFor(() => visitor.Find("OpenPrize") != null);
        visitor.Wait(1);
        visitor.Press("OpenPrize", 0);
        visitor.Film("chest", 16, .1);
        visitor.Press("Chest", 0);
        visitor.Film("opened", 24, .08);
        visitor.Photograph("prizes");
        // The service can't be reached: the chest is still there.
        visitor.Faults.Next(Fault.Refused, "/keldor/Confirm");
        // This claim is refused, which brings the player back to the race. The chest is then
        // opened a second time, and that claim meets no fault.
        visitor.Press("Claim", 1);
        visitor.Photograph("unclaimed");
        visitor.UntilAt(nameof(KeldorRaceProgressPopup));
        visitor.Press("OpenPrize", 1);
        visitor.Press("Chest", 2);
        visitor.Press("Claim", 0);
        visitor.Film("claimed", 24, .12);
        visitor.UntilAt(nameof(KeldorRaceEnterPopup));
        visitor.Wait(.5);
        visitor.Photograph("again");
        visitor.Press("RaceStart", .1);
        Look(visitor);
        visitor.Photograph("next-race");
    }

    // Others are faster, the service is silent, and the season ends.
    [Stop("boats-lost", 61)]
    static void Lost(Visitor visitor)
    {
        visitor.InLobby(25, knowsRaces: false);
        visitor.UntilAt(nameof(KeldorRaceEnterPopup));
        // Lets the registration fail once. The invitation must then offer `RaceStart` again, which
        // the wait below checks.
        visitor.Faults.Next(Fault.Failed, "/keldor/Register");
        visitor.Press("RaceStart", .1);
        visitor.WaitFor(() => visitor.Find("RaceStart") != null);
        visitor.Wait(.4);
        visitor.Photograph("refused");
        visitor.Press("Close", 1);
        visitor.Rest();
        visitor.Press("PlayLevel", .1);
        new Robot(visitor).Reach("ReadyPopup");
        visitor.Photograph("join");
        // Joins from the window before a level, the other way into a race besides the invitation.
        visitor.Press("JoinRace", 1);
        visitor.Photograph("joined");
        visitor.Press("Close", 1);
        Win(visitor, 9);
        // Lets nearly three days pass, so that the race is over when the banner is pressed.
        visitor.Later(TimeSpan.FromHours(71));
        visitor.Wait(1);
        visitor.Rest();
        visitor.Press(nameof(KeldorRaceSceneBanner), 0);
        Film(visitor, "film");
        visitor.Photograph("over");
        visitor.Press("Close");
        visitor.UntilAt(nameof(KeldorRaceEnterPopup));
        visitor.Wait(.5);
        visitor.Photograph("restart");
        // While the invitation is open, the last moment to join passes.
        var season = Season.At(visitor.World.Clock.Now);
        // Moves the clock one second past the last moment to join. With two hours left, the shift
        // grows by two hours and one second.
        visitor.Run(() => World.Current.Clock.Shift += season.LastJoin - World.Current.Clock.Now + TimeSpan.FromSeconds(1));
        visitor.Wait(2);
        visitor.Photograph("closed");
        visitor.Press("RaceStart", 1);
        // `season` was read before the clock moved, so its end is still that of the old season.
        // Five minutes past it, the new one has begun.
        visitor.Run(() => World.Current.Clock.Shift += season.End - World.Current.Clock.Now + TimeSpan.FromMinutes(5));
        visitor.Wait(8);
        visitor.Rest();
        visitor.Photograph("new-season");
        // Queues enough lost requests to outlast repeated attempts. What remains of them is
        // cleared below, before the popup closes.
        visitor.Faults.Next(Fault.Lost, "/keldor/", 40);
        visitor.Press(nameof(KeldorRaceSceneBanner), 1);
        visitor.Photograph("loading");
        // The screen is locked while the game waits for an answer; once the lock is gone, it has
        // given up.
        visitor.WaitFor(static () => !ScreenLock.IsLock);
        visitor.Wait(.5);
        visitor.Photograph("silent");
        visitor.Faults.Clear();
        visitor.Press("Close", 1);
        visitor.Run(static () => Reachability.Current.Override = NetworkKind.None);
        visitor.Press(nameof(KeldorRaceSceneBanner), .8);
        visitor.Photograph("offline");
    }

    static void Look(Visitor visitor)
    {
        // The extra second lets the popup settle, so that a still picture or a press comes after
        // its opening.
        visitor.UntilAt(nameof(KeldorRaceProgressPopup));
        visitor.Wait(1);
    }

    static void Film(Visitor visitor, string detail, int pictures = 24)
    {
        visitor.WaitFor(static () => PopupManager.CurrentPopup is KeldorRaceProgressPopup);
        // Takes 24 pictures .1 seconds apart unless told otherwise, about 2.4 seconds.
        visitor.Film(detail, pictures, .1);
        visitor.Wait(.5);
    }

    static int Place(Visitor visitor)
    {
        // Starts the request in the game and waits outside until it has completed, so reading
        // `Result` doesn't block the game. A player without a place gets 0, which also ends the
        // loop in `Boats`.
        var looked = visitor.Run(static () => KeldorRaceHelper.GetKeldorRaceDataAsync(true));
        visitor.WaitFor(() => looked.IsCompleted);
        return visitor.Run(() => looked.Result.Mine?.Rank ?? 0);
    }

    // Moves the player's boat as if they had won this many levels.
    static void Win(Visitor visitor, int levels)
    {
        for (var i = 0; i < levels; i++)
        {
            visitor.Run(static () => { _ = KeldorRaceHelper.SubmitAsync(); });
            // The task is dropped above, so this flag tells when a result has been handled.
            // Without the wait, the next one could be submitted too early.
            visitor.WaitFor(static () => !KeldorRaceHelper.WaitForGetLeaderboardData);
        }
    }
}
