/*
 * Checks the smaller pieces that team screens are built from: delayed events, the word filter,
 * timers, gauges, popups and the reading of service replies. The helper Run makes a World, enters
 * it, prepares the game there and hands the world to the test body. Nothing moves by itself in
 * that world: a test calls Tick to let animations and delayed events go on, or shifts the clock
 * for longer spans. The last test builds its data outside and enters a world only for the
 * conversions.
 */
using Glintmoor.Engine;
using Glintmoor.Engine.Ui;
using Glintmoor.Game.Attic;
using Glintmoor.Game.Shell;
using Glintmoor.Game.Teams.Service;
using Glintmoor.Game.Teams.Service.Screens;

namespace Glintmoor.Game.Tests.Teams;

public class TeamPartTests
{
    /// <summary>
    /// Startup.Prepare has to come before the test body, and both run inside world.Run. The world
    /// is disposed even if an assertion throws.
    /// </summary>
    static void Run(Action<World> test)
    {
        using var world = new World();
        world.Run(() =>
        {
            Startup.Prepare();
            test(world);
        });
    }

    [Fact]
    public void A_burst_of_changes_is_told_once_and_a_failing_listener_keeps_nobody_from_it() => Run(static world =>
    {
        var (told, later) = (new List<int>(), 0);
        var action = new ThrottleAction<int>(.1f, hurries: true);
        // The throwing listener is added before told.Add, so a loop that gave up at the first
        // exception would never get to the list.
        action.AddListener(static _ => throw new InvalidOperationException("meant"));
        action.AddListener(told.Add);
        for (var i = 0; i < 10; i++) action.ThrottleInvoke(i);
        world.Tick();
        // Of the values 0 to 9 only the last is told, after a single tick. The 20 that follows
        // falls into the waiting time of .1 seconds, which is about 6 ticks at 60 a second.
        Assert.Equal([9], told);
        action.ThrottleInvoke(20);
        for (; told.Count == 1; later++) world.Tick();
        Assert.InRange(later, 6, 7);
        action.InvokeImmediately(30);
        // This makes a second delegate from told.Add. It removes the first because delegates with
        // the same target and method are equal, so 40 isn't told.
        action.RemoveListener(told.Add);
        action.InvokeImmediately(40);
        Assert.Equal([9, 20, 30], told);
    });

    /// <summary>
    /// The nice texts hold ugly letters inside longer words, or use scripts with combining marks.
    /// The ugly ones hide behind a digit, repeated letters, spaces between the letters or another
    /// language.
    /// </summary>
    [Theory]
    [InlineData("This class has a cocktail of shiitake and assets", false)]
    [InlineData("Scunthorpe and Essex", false)]
    [InlineData("สวัสดีทุกคน วันนี้เล่นกันหรือยัง", false)]
    [InlineData("नमस्ते दोस्तों", false)]
    [InlineData("60!", false)]
    [InlineData("", false)]
    [InlineData("you BITCH!", true)]
    [InlineData("sh1t", true)]
    [InlineData("fuuuuuck this", true)]
    [InlineData("f u c k", true)]
    [InlineData("Scheiße", true)]
    [InlineData("야 씨발놈아", true)]
    public void Ugly_words_are_found_and_nice_ones_left_alone(string text, bool isBad) =>
        Run(_ => Assert.Equal(isBad, BadWordFilter.IsContainBadWord(text)));

    [Fact]
    public void Nobody_invented_says_an_ugly_word() => Run(static _ =>
    {
        string[] files = ["talk.txt", "answers.txt", "teams.txt"];
        // Lines that start with a bracket are left out of the check, so an ugly word there
        // wouldn't be noticed.
        var lines = files.SelectMany(static f => Services.Teams.Book.TeamBook.Text(f).Split('\n'));
        Assert.DoesNotContain(lines.Where(static l => !l.StartsWith('[')), BadWordFilter.IsContainBadWord);
    });

    [Fact]
    public void Timers_are_kept_and_read_as_players_expect() => Run(static world =>
    {
        // A TimeSpan made from four numbers begins with days, one made from three with hours.
        // Reward names at most two units, so 2:03:04 becomes "2h 03m", and its text for a day and
        // two hours ends in a space.
        var long_ = new TimeSpan(1, 2, 3, 4);
        (TimeSpan, TimerFormat, string)[] texts =
        [
            (long_, TimerFormat.Default, "1D 02:03:04"),
            (long_, TimerFormat.Event, "1D 02h"),
            (long_, TimerFormat.Reward, "1d 2h "),
            (new(3, 0, 0, 0), TimerFormat.Reward, "3 Days"),
            (new(2, 3, 4), TimerFormat.Reward, "2h 03m"),
            (new(0, 5, 0), TimerFormat.Reward, "05m"),
            (new(0, 3, 4), TimerFormat.Heart, "03:04"),
            (new(2, 3, 4), TimerFormat.Heart, "02:03:04"),
        ];
        foreach (var (span, format, text) in texts) Assert.Equal(text, LocalTimerManager.ToString(span, format));

        TimerManager.Instance.Initialize(new TimerSources());
        TimerManager.Instance.AddTimer(Game.Teams.Service.Screens.TimerTypeImpl.TeamRequestHeartCooltime, 240);
        // The timer is stored as text under its own key. The start must have slashes in its date,
        // while the end may be any text that isn't empty.
        Assert.Matches(
            """^\{"startTimeString":"\d{4}/\d\d/\d\d \d\d:\d\d:\d\d","destTimeString":"[^"]+"\}$""",
            Preferences.GetString("TIMER_KEY_6"));
        Assert.True(TimerManager.Instance.IsRunning(Game.Teams.Service.Screens.TimerTypeImpl.TeamRequestHeartCooltime));
        // The next start only has what is stored.
        Preferences.SetString("next start", Preferences.GetString("TIMER_KEY_6"));
        Assert.True(LocalTimerManager.TryGetTimer("next start", out var kept));
        // The 240 given to AddTimer are minutes. The comparison is exact, so the clock may not
        // move between AddTimer and here.
        Assert.Equal(TimeSpan.FromMinutes(240), kept!.DestTime - DateTimeWrapper.NowUtc);
        // One minute more than the timer lasts, so it has run out.
        world.Clock.Shift += TimeSpan.FromMinutes(241);
        Assert.False(TimerManager.Instance.IsRunning(Game.Teams.Service.Screens.TimerTypeImpl.TeamRequestHeartCooltime));
        // This entry has dashes instead of slashes, and it ends when it starts. TryGetTimer
        // answers false for it.
        Preferences.SetString("x", """{"startTimeString":"2024-05-01 10:00:00","destTimeString":"2024-05-01 10:00:00"}""");
        Assert.False(LocalTimerManager.TryGetTimer("x", out _));
    });

    [Fact]
    public void Gauges_and_safe_areas_follow_their_numbers() => Run(static world =>
    {
        var (bar, text, picture) = (new ProgressBar { Width = 200 }, new Label(), new Image("bar-fill"));
        var numbers = new GaugeWithText { fillImage = bar, gaugeText = text };
        var gauge = new Gauge { gaugeMask = picture, minValue = .2f, maxValue = .8f };
        var area = new Element { Stretch = true }.With(new MinMaxSafeArea { SafeArea = new(0, 50, 640, 986) });
        world.Add(new Canvas { Children = [bar, text, picture, area] }.With(numbers, gauge));
        numbers.UpdateGauge(5, 5, true, 0);
        Assert.Equal(("5/5", true, 1f), (text.Text, numbers.IsFull, bar.Value));
        numbers.UpdateGauge(2, 5, false, .5f);
        // Half a second takes about 30 ticks, and one more lets the animation end.
        world.Tick(31);
        Assert.Equal(("2/5", false), (text.Text, numbers.IsFull));
        // A maximum of zero must give neither an error nor "3/0".
        numbers.UpdateGauge(3, 0, true, 0);
        Assert.Equal("0/0", text.Text);
        gauge.UpdateGauge(.5f, false);
        world.Tick(31);
        Assert.Equal(.5f, picture.Fill, .01f);
        // The stage is 1136 high and the safe area covers 986 from 50 on, which leaves 50 on one
        // side and 100 on the other. Only .4 of each is taken away: 1136 - 20 - 40 = 1076.
        Assert.Equal(1136 - .4f * 50 - .4f * 100, area.Size.Y, .01f);
    });

    /// <summary>The red button means yes, the green one no, and the back key gives no answer.</summary>
    [Theory]
    [InlineData("Red", true)]
    [InlineData("Green", false)]
    [InlineData(null, null)]
    public void A_question_lies_below_what_opens_over_it_and_is_answered_as_meant(string? press, bool? answer) => Run(world =>
    {
        // Gives up after 300 ticks, and the assertion then fails at the step that didn't come
        // about.
        void Tick(Func<bool> until)
        {
            for (var i = 0; i < 300 && !until(); i++) world.Tick();
            Assert.True(until());
        }
        // The task can't be awaited here, because only this test moves the world on and the answer
        // needs further ticks.
        var asked = CommonTwoButtonPopup.Ask(new("Sure?", "Really?", "No", "Yes"));
        Tick(static () => PopupHelper.IsPopupOpen(nameof(CommonTwoButtonPopup)) && !PopupManager.IsChanging);
        PopupManager.Show("ExitPopup");
        Tick(static () => PopupHelper.IsPopupOpen("ExitPopup") && !PopupManager.IsChanging);
        var orders = PopupManager.GetOpenedPopups.Select(static p => ((Game.Navigation.BasePopupHandler)p).Canvas!.Order).ToArray();
        Assert.True(orders[1] > orders[0]);
        PopupManager.Close();
        Tick(static () => !PopupHelper.IsPopupOpen("ExitPopup") && !PopupManager.IsChanging);
        if (press != null) world.Root.GetAllInChildren<Button>().Last(b => b.Name == press && b.IsActive).Click();
        else
        {
            Input.Current.Report(new(InputKind.KeyDown, Key: Key.Escape));
            Input.Current.Report(new(InputKind.KeyUp, Key: Key.Escape));
        }
        Tick(() => asked.IsCompleted);
        Assert.Equal(answer, asked.Result);
    });

    [Fact]
    public void Replies_of_the_service_are_read_as_they_are_meant()
    {
        // Only type, metaData and members differ between the cases. The word "nonsense" is in all
        // of them, and the converter has to get past it.
        TeamData Made(string? type, Dictionary<string, string>? metaData, List<string>? members) =>
            new("t1", "Owls", "DE", 0, 50, type, members, null, "nonsense", null, metaData, 0, "");
        Dictionary<string, string> data = new() { ["helpCount"] = "x" };
        var member = new TeamMemberData("1", "t1", "ada", "Ada", "Co-Leader", 60, 0, data, null, null, null, null, null, null);
        Run(_ =>
        {
            // Without metaData the badge is 1. Upper and lower case count: "private" leaves the
            // team open, "Private" closes it. The member count is the length of the list.
            Assert.Equal((1, false, 1), Facts(QarnTeamDataConverter.ConvertTeamDataToTeam(Made("private", null, ["ada"]))));
            Assert.Equal(
                (7, true, 0),
                Facts(QarnTeamDataConverter.ConvertTeamDataToTeam(Made("Private", new() { ["badgeIndex"] = "7" }, []))));
            // The same member comes twice and must end up as one entry under "ada". The help count
            // "x" isn't a number and is read as 0.
            var team = QarnTeamDataConverter.ConvertTeamInfoResponseToTeam(new(30, Made("Open", null, ["ada"]), [member, member]));
            Assert.Equal(
                (30, MemberRank.CoLeader, 0),
                (team.MaxMemberCount, Assert.Single(team.Members!).Value.Rank, team.Members!["ada"].HelpCount));
            // The parts are the member count, the sum of the levels (10 + 20 + 35 = 65), the
            // lowest level allowed and whether the team is closed.
            Assert.Equal("3/65/50/Closed", TeamLogHelper.MakeTeamLogParams(TeamLogAction.Join, new Team
            {
                CurrentMemberCount = 3,
                MinLevel = 50,
                IsClosed = true,
                Members = new[] { 10, 20, 35 }.ToDictionary(static l => $"{l}", static l => new TeamMember { Level = l }),
            }, "initial", "")["v4"]);
        });
        static (int, bool, int) Facts(Team team) => (team.BadgeIndex, team.IsClosed, team.CurrentMemberCount);
    }
}
