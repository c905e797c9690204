using Glintmoor.Engine;
using Glintmoor.Game.Events.Daily.Calendar;
using Glintmoor.Game.Navigation;
using Glintmoor.Game.Toolkit;

namespace Glintmoor.Tour;

/// What each day brings.
static class DailyStops
{
    [Stop("calendar", 50)]
    static void Calendar(Visitor visitor)
    {
        StoreStops.InLobby(visitor, 20, isNewDay: true);
        for (var day = 1; day <= GlintmoorDailyRewardV2.Days; day++)
        {
            ToCalendar(visitor);
            if (day is 1 or 4 or 7) visitor.Photograph($"day-{day}");
            visitor.Press("Open", 0);
            visitor.WaitFor(() => visitor.Find("Claim") != null);
            visitor.Wait(.4);
            if (day is 1 or 7) visitor.Photograph($"chest-{day}");
            visitor.Press("Claim", 1.3);
            if (day is 4 or 7) visitor.Film($"opened-{day}", 16, .12);
            visitor.WaitFor(static () => !PopupManager.GetOpenedPopups.Any(static p => p is DailyRewardPopup));
            if (day == 4)
            {
                visitor.World.Run(static () => Flow.Run(DailyRewardPopup.Ask));
                visitor.Wait(.8);
                visitor.Photograph("received");
                visitor.Press("Close");
            }
            NextDay(visitor, 1);
        }
        for (var day = 1; day <= 3; day++)
        {
            visitor.World.Run(static () => GlintmoorDailyRewardV2.Claim());
            NextDay(visitor, day < 3 ? 1 : 3);
        }
        ToCalendar(visitor);
        visitor.Photograph("missed");
        visitor.Press("GoOn");
        visitor.Wait(11);
        visitor.WaitFor(() => visitor.Find("Claim") != null);
        visitor.Press("Claim");
        visitor.Wait(4);
        NextDay(visitor, 4);
        ToCalendar(visitor);
        visitor.Press("StartOver", 0);
        visitor.WaitFor(() => visitor.Find("Claim") != null);
        visitor.Press("Claim");
        visitor.Wait(2.4);
        visitor.Photograph("anew");
        visitor.Wait(3);
        visitor.World.Run(static () => Flow.Run(() => DailyRewardGetPopup.Ask(5)));
        visitor.Wait(2);
        visitor.Photograph("get");
    }

    [Stop("welcome-back", 51)]
    static void WelcomeBack(Visitor visitor)
    {
        StoreStops.InLobby(visitor, 8);
        StoreStops.SendGreetingsAway(visitor);
        visitor.World.Run(static () => Flow.Run(WelcomeBackPopup.Ask));
        visitor.Wait(.8);
        visitor.Photograph();
        visitor.Press("Claim", .1);
        visitor.Film("claimed", 12, .12);
    }

    static void ToCalendar(Visitor visitor)
    {
        for (var i = 0; i < 12 && !visitor.World.Run(static () => Robot.IsOpen(nameof(DailyRewardPopup))); i++)
        {
            if (visitor.World.Run(static () => PopupManager.CurrentPopup == null)) visitor.World.Run(static () => Flow.Run(DailyRewardPopup.Ask));
            else visitor.Press(Key.Escape);
            visitor.Wait(1);
        }
        visitor.WaitFor(static () => Robot.IsOpen(nameof(DailyRewardPopup)));
        visitor.Wait(1);
    }

    static void NextDay(Visitor visitor, int days)
    {
        visitor.World.Run(() => World.Current.Clock.Shift += TimeSpan.FromDays(days));
        visitor.Wait(1);
    }
}
