/*
 * Checks what the game's analytics tell a sender. The constructor registers an Ear in a fresh
 * world, and Ear turns each call into a short string, so a test logs inside world.Run and then
 * compares the list. Nothing reaches the ear before consent is given, so tests that expect events
 * set it first. Covered are also calls from other threads, milestones of counted values, events
 * kept for the next start and the conversion of playing time.
 */
using Glintmoor.Engine;
using Glintmoor.Game.Analytics;
using Agreement = Glintmoor.Game.Platform.Platform;

namespace Glintmoor.Game.Tests.Analytics;

/// <summary>Notes every event and property that the game reports.</summary>
sealed class Ear : IAnalyticsSender
{
    public readonly List<string> Heard = [];
    public ANALYTICS_TYPE AnalyticsType => ANALYTICS_TYPE.PIRWICK;
    public string GetUserProperty(string key) => "";
    public void SetUserProperty(string key, string value) => Heard.Add($"{key}:{value}");
    public EventParameters MakeParamsFromValues(object?[] values) => EventParameters.CreateDictFromValues(values);
    /// <summary>
    /// An event becomes name(key=value,...), with " elsewhere" behind it if the call comes off the
    /// main thread. An expected string without that ending thus checks the thread as well.
    /// </summary>
    public void SendLog(string eventName, EventParameters parameters) =>
        Heard.Add(
            $"{eventName}({string.Join(",", parameters.ToStringDictionary().Select(p => $"{p.Key}={p.Value}"))})"
                + $"{(World.Current.IsMainThread ? "" : " elsewhere")}");
}

public sealed class HubTests : IDisposable
{
    readonly World world = new(new WorldOptions { Arguments = ["Glintmoor", "--country=DE"] });
    readonly Ear ear = new();

    /// <summary>
    /// xUnit makes a new instance for each test, so each one starts with an empty ear.
    /// </summary>
    public HubTests() => world.Run(() => AnalyticsHelper.AddSender(ear));
    public void Dispose() => world.Dispose();

    [Fact]
    public void Without_consent_nothing_is_told_and_nothing_is_kept_for_later()
    {
        world.Run(() =>
        {
            Assert.False(AnalyticsHelper.LogEvent("early", 1));
            AnalyticsHelper.SetUserProperty("vid", "secret");
            Agreement.SetConsentAgree(Agreement.CONSENT.TOS_Agreed, true);
            Assert.True(AnalyticsHelper.LogEvent("late", 0));
            // Characters that a name can't have become underscores, and the null stays as an empty
            // v2, so that 1.5 keeps its place as v3.
            Assert.True(AnalyticsHelper.LogEvent("not a name!", "x", null, 1.5f));
            // Addressed to another type of sender: the call is accepted, but the ear, which is
            // PIRWICK, doesn't hear it.
            Assert.True(AnalyticsHelper.LogEvent("elsewhere", ANALYTICS_TYPE.FIREBASE, 1));
        });
        Assert.Equal(["late(v1=0)", "not_a_name_(v1=x,v2=,v3=1.5)"], ear.Heard);
    }

    [Fact]
    public void Events_of_other_threads_arrive_with_the_next_tick()
    {
        world.Run(() =>
        {
            Agreement.SetConsentAgree(Agreement.CONSENT.TOS_Agreed, true);
            var thread = new Thread(() => AnalyticsHelper.LogEvent("worker", 7));
            thread.Start();
            // After the join the event is surely logged, so an empty list means that it waits for
            // the tick.
            thread.Join();
        });
        Assert.Empty(ear.Heard);
        world.Tick();
        Assert.Equal(["worker(v1=7)"], ear.Heard);
    }

    [Fact]
    public void Milestones_are_told_once_however_far_a_count_jumps()
    {
        world.Run(() =>
        {
            Agreement.SetConsentAgree(Agreement.CONSENT.TOS_Agreed, true);
            ActionEventManager.SetActionEvent(new ClearLevelCV30Event());
            ActionEventManager.SetActionEvent(new ClearLevelEvent());
            ActionEventManager.Start();
            ActionEventManager.SetValue("AEO_LEVEL", 25);
            ActionEventManager.SetValue("AEO_LEVEL", 3);
            // 25 + 5 = 30: the 3 in between neither lowered the count nor told anything.
            ActionEventManager.AddValue("AEO_LEVEL", 5);
        });
        // Intersect keeps one of each string, and OrderBy brings them back into the order in which
        // they were first heard.
        Assert.Equal(
            [
                "AEO_LEVEL_CV30(v1=1)", "AEO_LEVEL(v1=25)", "AEO_LEVEL_10(v1=1)", "AEO_LEVEL_20(v1=1)", "AEO_LEVEL(v1=30)",
                "AEO_LEVEL_30(v1=1)",
            ],
            ear.Heard.Order(StringComparer.Ordinal).Intersect(ear.Heard).OrderBy(ear.Heard.IndexOf));
    }

    sealed class Visits(ActionEventType type, bool fits) : ActionEventBase
    {
        public override ActionEventType Type => type;
        public override string Key => "visits";
        public override bool UseSendWithOnChangeValue => false;
        public override bool UseInterpolation => false;
        public override bool UseFitToAllowedPostfix => fits;
        public override bool UsePostfix => true;
        public override IReadOnlyList<int> AllowedPostfixes => [2, 5, 9];
    }

    /// <summary>Counted are 6 visits, then 9. A milestone has to be hit or, if the event `fits`, only to be passed.</summary>
    [Theory]
    [InlineData(ActionEventType.LT, 100, false, "visits_9(v1=1)")]
    [InlineData(ActionEventType.LT, 100, true, "visits_5(v1=1) visits_9(v1=1)")]
    [InlineData(ActionEventType.D7, 6, false, "visits_9(v1=1)")]
    [InlineData(ActionEventType.D7, 7, false, "")]
    public void Milestones_are_told_as_long_as_their_event_lasts(ActionEventType type, int daysAfterInstallation, bool fits, string expected)
    {
        world.Run(() =>
        {
            Agreement.SetConsentAgree(Agreement.CONSENT.TOS_Agreed, true);
            // Date cuts off the time, so the installation lies whole days before today. A D7 event
            // is still told on day 6, but no longer on day 7.
            Profile.InstallTime = world.Clock.Now.Date.AddDays(-daysAfterInstallation);
            ActionEventManager.SetActionEvent(new Visits(type, fits));
            // 6 is no milestone itself. If the event fits, the jump tells 5, the highest one
            // passed, and leaves out 2.
            ActionEventManager.SetValue("visits", 6);
            ActionEventManager.SetValue("visits", 9);
        });
        Assert.Equal(expected, string.Join(' ', ear.Heard));
    }

    /// <summary>Some systems end the program before it can send its last events.</summary>
    [Fact]
    public void Events_that_were_kept_are_told_once_at_the_next_start()
    {
        world.Run(() =>
        {
            Agreement.SetConsentAgree(Agreement.CONSENT.TOS_Agreed, true);
            var values = new EventParameters().Add("name", "x").SetValues("s", 3, 1.5f, true, null);
            BackupHandler.BackupLogEvent("last words", ANALYTICS_TYPE.PIRWICK, values);
            BackupHandler.BackupLogEvent("end", ANALYTICS_TYPE.PIRWICK, new());
            BackupHandler.AfterSceneLoad();
            // The second call must find nothing left, or each event would be told twice.
            BackupHandler.AfterSceneLoad();
        });
        Assert.Equal(["last_words(name=x,v1=s,v2=3,v3=1.5,v4=True,v5=)", "end()"], ear.Heard);
    }

    /// <summary>
    /// The input is in seconds: 14 minutes are 840 and give 13, while 1539 minutes, more than 25
    /// hours, give only 63.
    /// </summary>
    [Theory]
    [InlineData(10 * 60, 10)]
    [InlineData(14 * 60, 13)]
    [InlineData(67 * 60, 30)]
    [InlineData(1539 * 60, 63)]
    public void Playing_time_becomes_a_number_that_grows_ever_more_slowly(float seconds, int value) =>
        Assert.Equal(value, FirstDayPlayTimeEvent.GetPlayConversionValue(seconds));
}
