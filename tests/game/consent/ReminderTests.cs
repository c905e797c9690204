/*
 * Tests how reminders are set, kept, taken back and shown. A PushBase supplies dated notes,
 * PushHelper and PushManager register those that may come, Alarm keeps them with their numbers in
 * Preferences, and AlarmClock shows one through its Centre when Look finds it due. The nested
 * Centre records what is shown, and Notes and Usual feed the push classes with fixed data. Time
 * moves by the dates given to Look or by the shift of the world's clock, so no test waits for a
 * real hour to come.
 */
using Glintmoor.Device;
using Glintmoor.Engine;
using Glintmoor.Engine.Ui;
using Glintmoor.Game.Consent.Notifications;

namespace Glintmoor.Game.Tests.Consent;

public class ReminderTests
{
    sealed class Centre : INotificationCentre
    {
        public readonly List<string> Shown = [];
        /// <summary>
        /// Does nothing until a note is shown; after that it holds the action of the newest one,
        /// since Show replaces it.
        /// </summary>
        public Action Clicked = static () => { };
        public bool IsAvailable => true;

        public void Show(string title, string message, Action clicked)
        {
            Shown.Add(title);
            Clicked = clicked;
        }
    }

    sealed class Notes(PushTiming timing, params PushInfo[] infos) : PushBase
    {
        public override PushTiming PushTiming => timing;
        public override IEnumerable<PushInfo> GetPushInfos() => infos;
    }

    sealed class Usual : IPushInitializer
    {
        public string PushTitle => "Glintmoor";
        public IRecorder? RecordHandler => null;
    }

    [Fact]
    public void What_falls_due_is_shown_once_and_only_to_somebody_who_looks_elsewhere()
    {
        using var world = new World();
        using var inside = world.Enter();
        var clock = AlarmClock.Current;
        var centre = new Centre();
        var events = ApplicationEvents.Current;
        var noon = new DateTime(2026, 12, 24, 12, 0, 0);
        var fronted = 0;
        clock.Centre = centre;
        events.BringToFront = () => fronted++;

        // The clock looks every ten seconds, as in the game.
        void Pass(DateTime from, double minutes) { for (var s = 0; s <= minutes * 60; s += 10) clock.Look(from.AddSeconds(s)); }

        // Falls due at noon while the game is in front. The looks from 11:59 to 12:01 pass over
        // it, and it must not turn up later, when the game is paused.
        clock.Set(0, "before his eyes", "", noon);
        Pass(noon.AddMinutes(-1), 2);
        events.Pause(true);
        // Falls due at 13:00. The first series of looks runs from 12:01:06 to 13:11:06 and shows
        // it; the second goes on for five minutes to prove that it doesn't come twice.
        clock.Set(1, "minimised", "", noon.AddHours(1));
        Pass(noon.AddMinutes(1.1), 70);
        Pass(noon.AddMinutes(71.2), 5);
        events.Pause(false);
        events.Focus(false);
        // The game is no longer paused but has lost the focus, which alone must count as looking
        // elsewhere. The note is due at 13:18, within the looks from 13:16:24 to 13:20:24.
        clock.Set(2, "unfocused", "", noon.AddMinutes(78));
        Pass(noon.AddMinutes(76.4), 4);
        clock.Set(3, "asleep", "", noon.AddHours(3));
        // No look comes between 13:20:24 and 21:00, as when the machine sleeps. The note due at
        // 15:00 is dropped, although the game is still unfocused, and the looks that follow don't
        // bring it back.
        clock.Look(noon.AddHours(9));
        Pass(noon.AddHours(9), 2);
        Assert.Equal(["minimised", "unfocused"], centre.Shown);
        centre.Clicked();
        Assert.Equal(1, fronted);
    }

    [Fact]
    public void Notes_keep_the_quiet_hours_and_what_has_come_once_never_comes_again()
    {
        using var world = new World();
        using var inside = world.Enter();
        // The day after tomorrow on the player's clock, so that all its hours still lie ahead.
        var today = world.Clock.Now.DateTime.Date.AddDays(2);
        PushHelper.AddPush(new Notes(
            PushTiming.OnLoad,
            new("early", "a", "m", today.AddHours(8)),
            new("late", "a", "m", today.AddHours(22)),
            new("past", "a", "m", today.AddDays(-9)),
            new("nine", null, "m", today.AddHours(9)),
            new("once", "a", "m", today.AddHours(21), onlyOnce: true)));
        var manager = new PushManager(new Usual());
        PushHelper.Initialize(manager);
        PushHelper.RegisterOnLoadPush();
        // Registering a second time replaces what the first had set, so two alarms remain and not
        // four.
        PushHelper.RegisterOnLoadPush();
        Assert.Equal(2, Alarm.AlarmCount);

        // A reminder that comes only once can be set again if it was taken back before its date, but not after.
        world.Clock.Shift = TimeSpan.FromDays(4);
        PushHelper.RegisterOnLoadPush();
        world.Clock.Shift = default;
        PushHelper.RegisterOnLoadPush();
        Assert.Equal(2, Alarm.AlarmCount);
        // Switching off leaves no alarm, even after another registration. Switching on sets none
        // by itself here; the count stays at zero until something registers again.
        PushHelper.SetEnabled(false);
        PushHelper.RegisterOnLoadPush();
        Assert.Equal((0, false), (Alarm.AlarmCount, PushHelper.GetEnabled()));
        PushHelper.SetEnabled(true);
        Assert.Equal(0, Alarm.AlarmCount);
    }

    [Fact]
    public void Notes_for_a_pause_are_taken_back_when_it_ends()
    {
        using var world = new World();
        world.Run(() =>
        {
            ApplicationEventHelper.Initialize();
            var noon = world.Clock.Now.DateTime.Date.AddDays(2).AddHours(12);
            PushHelper.AddPush(new Notes(PushTiming.OnPause, new PushInfo("away", "a", "m", noon)));
            PushHelper.Initialize(new PushManager(new Usual()));
            foreach (var isAway in new[] { true, false })
            {
                // The pause sets the note and the return takes it back, although its date is still
                // two days ahead.
                ApplicationEvents.Current.Pause(isAway);
                Assert.Equal(isAway ? 1 : 0, Alarm.AlarmCount);
            }
        });
    }

    [Fact]
    public void The_settings_switch_them_and_who_plays_daily_is_never_missed()
    {
        using var game = new WholeGame().Open();
        game.UntilAt("PlayPage");
        var (clock, centre, events) = (AlarmClock.Current, new Centre(), ApplicationEvents.Current);
        clock.Centre = centre;
        _ = SettingPopup.Ask();
        game.UntilAt(nameof(SettingPopup));
        var reminders = World.Current.Root.GetAllInChildren<Switch>().First(static s => s.Name == "Reminders");
        reminders.IsOn = false;
        Assert.Equal((false, 0), (Reminders.IsOn, Alarm.AlarmCount));
        reminders.IsOn = true;
        // Ten is the length of the daily series: the days 1 to 7, then 14, 21 and 28.
        Assert.Equal((true, 10), (Reminders.IsOn, Alarm.AlarmCount));

        // Tomorrow at 19:00, the hour at which the first note of the series just set is due.
        var evening = game.Now.Date.AddDays(1).AddHours(19);
        events.Focus(false);
        game.World.Clock.Shift += TimeSpan.FromDays(1);
        // Coming back a day later sets the series anew from that day. The note for this evening is
        // gone and the first one now comes the evening after, so day 0 shows nothing and day 1
        // shows one.
        events.Focus(true);
        events.Focus(false);
        foreach (var day in new[] { 0, 1 })
        {
            // Two looks ten seconds apart enclose 19:00; after a gap of hours the note would be
            // passed over as slept through.
            clock.Look(evening.AddDays(day).AddSeconds(-5));
            clock.Look(evening.AddDays(day).AddSeconds(5));
            Assert.Equal(day, centre.Shown.Count);
        }
    }

    [Fact]
    public void The_lowest_free_number_is_taken_and_a_start_takes_back_what_an_earlier_run_had_set()
    {
        var folder = Directory.CreateTempSubdirectory("glintmoor-alarms").FullName;
        var next = DateTime.Now.AddDays(3);
        // This world is disposed before the second one opens, so the second can know of the alarms
        // only through the shared data folder.
        using (var first = new World(new WorldOptions { DataFolder = folder }))
            first.Run(() =>
            {
                // a, b and c get 0, 1 and 2, and the repeated b doesn't add a fourth alarm. Taking
                // back a frees 0, which d then gets, leaving b, c and d. The count is checked
                // along with the number, because 0 alone could also mean that nothing is stored.
                foreach (var key in new[] { "a", "b", "c", "b" }) Alarm.Register(key, "t", "m", next);
                Alarm.Unregister("a");
                Alarm.Register("d", "t", "m", next);
                Assert.Equal((0, 3), (Preferences.GetInt("VOSK_ALARM_d"), Alarm.AlarmCount));
            });
        using (var second = new World(new WorldOptions { DataFolder = folder }))
            second.Run(static () =>
            {
                Alarm.AllUnregister();
                Assert.Equal((0, false), (Alarm.AlarmCount, Preferences.HasKey("VOSK_ALARM_d")));
            });
        Directory.Delete(folder, true);
    }

    [Fact]
    public void A_damaged_list_of_reminders_keeps_what_is_whole()
    {
        using var world = new World();
        using var inside = world.Enter();
        // The entry without a key and the null entry are passed over, so one of three counts. It
        // must also be possible to clear such a list without an exception.
        Preferences.SetString("Alarm", """[{"key":null,"index":1},null,{"key":"VOSK_ALARM_a","index":2,"title":"t","msg":"m"}]""");
        Assert.Equal(1, Alarm.AlarmCount);
        Alarm.AllUnregister();
        Assert.Equal(0, Alarm.AlarmCount);
    }

    [Fact]
    public void Each_series_has_its_days()
    {
        using var world = new World();
        using var inside = world.Enter();
        // Only the key and the hour are compared, which keeps the result the same on whatever day
        // the test runs.
        static string Days(PushBase push) => string.Join(' ', push.GetPushInfos().Select(static i => $"{i.key}@{i.date.Hour}"));
        Assert.Equal(
            string.Join(' ', new[] { 1, 2, 3, 4, 5, 6, 7, 14, 21, 28 }.Select(static d => $"DailyPush_{d}@19")),
            Days(new DailyPush()));
        Assert.Equal(
            string.Join(' ', Enumerable.Range(1, 7).Select(static d => $"DailyMission_{d}@12")),
            Days(new DailyMissionPush(static () => true)));
        Assert.Equal("", Days(new DailyMissionPush(static () => false)) + Days(new DedizErurRacePush(static () => false)));
        var boats = new DedizErurRacePush(static () => true).GetPushInfos().ToArray();
        // Order sorts by the value of DayOfWeek, where Sunday is 0, so Sunday stands first
        // whichever of the three dates comes soonest.
        Assert.Equal([DayOfWeek.Sunday, DayOfWeek.Friday, DayOfWeek.Saturday], boats.Select(static b => b.date.DayOfWeek).Order());
    }
}
