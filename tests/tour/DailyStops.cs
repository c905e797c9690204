/*
 * Moves the game's clock from day to day and photographs what the calendar, the weekday goals and
 * the notices show. `Calendar` claims a whole round of chests, then leaves gaps to reach the
 * offers for missed days. `Goals` goes through a week, and `Reached` wins the level that completes
 * a goal. `NextDay` adds to the shift of the current world's clock, so the days of a stop add up
 * and its steps can't be reordered. `ToCalendar` clears whatever lies in front before the calendar
 * is used.
 */
using Glintmoor.Engine;
using Glintmoor.Game.Boards.Engine;
using Glintmoor.Game.Data;
using Glintmoor.Game.Events.Daily.Calendar;
using Glintmoor.Game.Events.Daily.Notices;
using Glintmoor.Game.Events.Daily.Weekday;
using Glintmoor.Game.Session.Play;

namespace Glintmoor.Tour;

/// <summary>What each day brings: the calendar's chest and a goal, sometimes a notice or a gift for coming back.</summary>
static class DailyStops
{
    [Stop("calendar", 50)]
    static void Calendar(Visitor visitor)
    {
        visitor.InLobby(20, isNewDay: true);
        for (var day = 1; day <= GlintmoorDailyRewardV2.Days; day++)
        {
            ToCalendar(visitor);
            if (day is 1 or 4 or 7) visitor.Photograph($"day-{day}");
            visitor.Press("Open", 0);
            // The press before doesn't wait, so the button's appearance decides when the chest has
            // opened, however long that takes.
            visitor.WaitFor(() => visitor.Find("Claim") != null);
            visitor.Wait(.4);
            if (day is 1 or 7) visitor.Photograph($"chest-{day}");
            visitor.Press("Claim", 1.3);
            if (day is 4 or 7) visitor.Film($"opened-{day}", 16, .12);
            // Looks through all opened popups, since a calendar that lies under another popup
            // isn't the current one but is still open.
            visitor.WaitFor(static () => !PopupManager.GetOpenedPopups.Any(static p => p is DailyRewardPopup));
            if (day == 4)
            {
                // Opens the calendar once more on the same day, to show it after the claim. It has
                // to be closed again before the clock moves.
                visitor.Run(static () => Flow.Run(DailyRewardPopup.Ask));
                visitor.Wait(.8);
                visitor.Photograph("received");
                visitor.Press("Close");
            }
            NextDay(visitor, 1);
        }
        for (var day = 1; day <= 3; day++)
        {
            visitor.Run(static () => GlintmoorDailyRewardV2.Claim());
            // Days one and two are followed by the next day, but the third by a jump of three, so
            // two days pass without a claim and the calendar has something missed to show.
            NextDay(visitor, day < 3 ? 1 : 3);
        }
        ToCalendar(visitor);
        visitor.Photograph("missed");
        visitor.Press("GoOn");
        visitor.Wait(11);
        visitor.WaitFor(() => visitor.Find("Claim") != null);
        visitor.Press("Claim");
        visitor.Wait(4);
        // Four days on, three have gone by unclaimed. This time the other answer, `StartOver`, is
        // taken.
        NextDay(visitor, 4);
        ToCalendar(visitor);
        visitor.Press("StartOver", 0);
        visitor.WaitFor(() => visitor.Find("Claim") != null);
        visitor.Press("Claim");
        visitor.Wait(2.4);
        visitor.Photograph("anew");
        visitor.Wait(3);
        visitor.Run(static () => Flow.Run(() => DailyRewardGetPopup.Ask(5)));
        visitor.Wait(2);
        visitor.Photograph("get");
    }

    [Stop("welcome-back", 51)]
    static void WelcomeBack(Visitor visitor)
    {
        visitor.InLobby(8);
        visitor.Rest();
        visitor.Run(static () => Flow.Run(WelcomeBackPopup.Ask));
        visitor.Wait(.8);
        visitor.Photograph();
        visitor.Press("Claim", .1);
        visitor.Film("claimed", 12, .12);
    }

    [Stop("goals", 52)]
    static void Goals(Visitor visitor)
    {
        visitor.InLobby(24);
        visitor.Rest();
        for (var day = 0; day < 7; day++)
        {
            visitor.Run(static () =>
            {
                var counter = CollectionSystem.Instance;
                // Gives each weekday another share of its goal: day values from 0 to 6 add 2 to 8
                // tenths. The product is taken before the division so that small goals don't
                // vanish: a goal of 6 at day 0 gives 6 * 2 / 10 = 1, rounded down.
                counter.AddMissionCount(counter.GetDayOfWeekMissionCount() * (2 + (int)counter.GetDayOfWeek()) / 10);
            });
            // The count was changed behind the lobby's back, so the page is told to draw itself
            // again. Without a page nothing happens.
            visitor.Run(static () => LevelPage.coreFlowPage?.Refresh());
            visitor.Wait(.3);
            if (day == 0) visitor.Photograph("lobby");
            visitor.Press("DailyMissionBadge");
            visitor.UntilAt(nameof(DailyMissionPopup));
            visitor.Wait(.5);
            visitor.Photograph(visitor.Run(static () => CollectionSystem.Instance.GetDayOfWeek().ToString().ToLowerInvariant()));
            visitor.Press("Close");
            // No step after the seventh picture, so the banner below is photographed on the last
            // day of the week.
            if (day < 6) NextDay(visitor, 1);
            visitor.Rest();
        }
        visitor.Press("Events");
        visitor.Wait(.6);
        visitor.Photograph("banner");
    }

    [Stop("goal-reached", 53)]
    static void Reached(Visitor visitor)
    {
        visitor.InLobby(24);
        visitor.Rest();
        // A Sunday, with five of six levels won.
        NextDay(visitor, 6);
        visitor.Run(static () =>
        {
            GlintmoorDailyRewardV2.MarkTodayReward(2, false);
            // Five wins are counted here without playing, so the level won below is the sixth and
            // reaches the goal.
            CollectionSystem.Instance.AddMissionCount(5);
            PageManager.Change("PlayPage", new PlayPage.Parameter(DataManager.BaseTheme.levels[24]));
        });
        visitor.UntilAt("PlayPage");
        new Robot(visitor).WaitForBoard();
        visitor.Win();
        visitor.WaitFor(static () => PopupManager.CurrentPopup is AchieveProgressPopup);
        visitor.Film("progress", 24, .1);
        visitor.WaitFor(() => visitor.Find("Next") != null);
        visitor.Press("Next");
        visitor.UntilAt(nameof(DailyMissionClearPopup), 30);
        visitor.Wait(.5);
        visitor.Photograph();
        visitor.Press("ClaimGoal", .1);
        visitor.Film("coins", 16, .12);
        visitor.Rest();
        visitor.Run(static () =>
        {
            // This gain is made up by hand, so the picture doesn't depend on the day or on what
            // has been won before.
            DailyMission.Gain goal = new(290, 10, 300, "Blueming Monday", "img_mission_mon", "img_bdg_mon");
            Flow.Run(() => AchieveProgressPopup.ShowAsync(new((AchieveProgressPopup.AchieveType)14, 3) { Goal = goal }));
        });
        visitor.Wait(1.2);
        visitor.Photograph("all");
        // Any click ends the animation.
        visitor.Press(320, 568);
        visitor.WaitFor(static () => PopupManager.CurrentPopup == null, .4);
    }

    [Stop("notice", 54)]
    static void Notice(Visitor visitor)
    {
        visitor.InLobby(8);
        visitor.Rest();
        // The texts are percent-encoded, with `%20` for each space, and the amount is a string
        // too.
        visitor.Run(static () => ControlCenter.InvokeMessageCallback(new()
        {
            idx = "1",
            title = "Thank%20you!",
            desc = "The%20moor%20has%20grown.%20This%20is%20for%20you.",
            item = "coin",
            amount = "50",
        }));
        visitor.WaitFor(() => visitor.Find("OK") != null);
        visitor.Wait(.5);
        visitor.Photograph();
        visitor.Press("OK", .1);
        visitor.Film("given", 12, .12);
    }

    static void ToCalendar(Visitor visitor)
    {
        // Each round does one thing: it asks for the calendar if no popup is open, or else presses
        // Escape to close the one in front. After at most 12 rounds, a second apart, the loop
        // gives up and leaves it to `UntilAt` to wait for the calendar.
        for (var i = 0; i < 12 && !visitor.Run(static () => Robot.IsOpen(nameof(DailyRewardPopup))); i++)
        {
            if (visitor.Run(static () => PopupManager.CurrentPopup == null))
                visitor.Run(static () => Flow.Run(DailyRewardPopup.Ask));
            else visitor.Press(Key.Escape);
            visitor.Wait(1);
        }
        visitor.UntilAt(nameof(DailyRewardPopup));
        visitor.Wait(1);
    }

    static void NextDay(Visitor visitor, int days)
    {
        // Adds to the shift instead of setting it, so the hour stays and earlier jumps are kept: 1
        // and then 3 make 4 days.
        visitor.Run(() => World.Current.Clock.Shift += TimeSpan.FromDays(days));
        visitor.Wait(1);
    }
}
