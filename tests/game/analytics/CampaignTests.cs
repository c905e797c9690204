/*
 * Checks what the analytics code sends and stores, without a real network. The constructor builds
 * a `World` whose requests end in `Post`, adds a sender that writes events to the log, and
 * collects the log's lines. A test then acts inside `world.Run`, lets time pass with `Tick` or a
 * shift of the clock where that's needed, and reads the outcome from `post.Asked`, `Events`,
 * `lines` or the preferences. xUnit makes a new instance for each test case, so these lists start
 * empty.
 */
using System.Net;
using Glintmoor.Device;
using Glintmoor.Engine;
using Glintmoor.Game.Account;
using Glintmoor.Game.Account.Realtime;
using Glintmoor.Game.Analytics;
using Glintmoor.Game.Analytics.CommonLog;
using Glintmoor.Game.Attic;
using Glintmoor.Game.Competition.Races.Ranking;
using Glintmoor.Game.Consent.Support;
using Glintmoor.Game.Data;
using Glintmoor.Game.Events.Season;
using Glintmoor.Game.Shell;
using AnalyticsHelper = Glintmoor.Game.Analytics.AnalyticsHelper;

namespace Glintmoor.Game.Tests.Analytics;

/// <summary>What the game reports beside its events, such as clicks on campaigns and playing time, and what it takes over from older versions.</summary>
public sealed class CampaignTests : IDisposable
{
    /// <summary>
    /// Answers each request with 200 and an empty body, and keeps the address for the test.
    /// </summary>
    sealed class Post : HttpMessageHandler
    {
        public readonly List<string> Asked = [];

        protected override Task<HttpResponseMessage> SendAsync(HttpRequestMessage request, CancellationToken cancellation)
        {
            // `AbsoluteUri` keeps the escapes, while `ToString` would turn `%20` back into a space
            // and hide what was really sent.
            Asked.Add(request.RequestUri!.AbsoluteUri);
            return Task.FromResult(new HttpResponseMessage(HttpStatusCode.OK) { Content = new ByteArrayContent([]) });
        }
    }

    readonly Post post = new();
    readonly World world;
    readonly List<string> lines = [];

    public CampaignTests()
    {
        world = new World(new WorldOptions
        {
            Net = post,
            Arguments = ["Glintmoor", "--country=KR"],
            Services = new Dictionary<string, string> { ["attribution_click_url"] = "https://campaign.example/click/" },
        });
        world.Run(() =>
        {
            Startup.Prepare();
            AnalyticsHelper.AddSender(new AnalyticsMockSender());
            // Subscribed after `Startup.Prepare`, so lines written during the preparation aren't
            // collected.
            Log.Written += line => lines.Add(line.Text);
        });
    }

    public void Dispose() => world.Dispose();

    /// <summary>
    /// Read anew from the log at each use. A line with `eventName:AEO_SKAN_0, …` gives
    /// `AEO_SKAN_0`. A line that names the sender but has no `eventName:` would throw here, so the
    /// sender's log format and this split must change together.
    /// </summary>
    string[] Events =>
        [.. lines.Where(static l => l.Contains("AnalyticsMockSender")).Select(static l => l.Split("eventName:")[1].Split(',')[0])];

    [Fact]
    public void A_click_is_told_whole_or_not_at_all()
    {
        world.Run(() =>
        {
            var parameters = new Dictionary<string, string>
            {
                ["appid"] = "com.glintmoor.next",
                ["af_siteid"] = "moor & more",
                ["af_ad"] = "a",
                ["af_cost_value"] = "1",
            };
            // `c` is still missing, so this click may not be sent. Of the three calls just the
            // second leads to a request, as the single address below shows.
            AppsFlyerCustomSender.SendCPClickEvent(parameters);
            parameters["c"] = "summer";
            AppsFlyerCustomSender.SendCPClickEvent(parameters);
            AppsFlyerCustomSender.SendCPImpressionEvent(parameters);
            world.Add(new SceneObject().With(new CustomAppsFlyerObjectScript()));
            world.Root.Broadcast("didReceiveConversionData", "campaign");
        });
        // The requests get a tick to go out before they are counted.
        world.Tick();
        Assert.Equal(
            "https://campaign.example/click/com.glintmoor.next?&af_siteid=moor%20%26%20more&af_ad=a&af_cost_value=1&pid=pellorin&"
                + "af_cost_model=CPI&af_cost_currency=USD&c=summer",
            Assert.Single(post.Asked));
        Assert.Contains("didReceiveConversionData campaign", lines);
    }

    [Fact]
    public void The_first_days_minutes_are_told_once_each()
    {
        // 130 seconds are two minutes and a little more, so the second full minute has surely
        // passed when the stored value is read.
        world.Run(Skan.Begin);
        world.Tick(Clock.TicksPerSecond * 130);
        Assert.Contains("AEO_SKAN_0", Events);
        Assert.Equal(3, world.Run(static () => Preferences.GetInt("ConversionValue")));
    }

    [Fact]
    public void A_daily_callback_comes_once_after_midnight()
    {
        var calls = 0;
        world.Run(() =>
        {
            Game.Analytics.PeriodicTimer.Start();
            Game.Analytics.PeriodicTimer.Add(TimeSpan.FromDays(1), () => calls++);
        });
        // The three calls run from left to right and share one counter: nothing on the first day,
        // one call after the day has changed, and still one after eleven more seconds.
        Assert.Equal((0, 1, 1), (After(days: 0), After(days: 1), After(days: 0)));

        int After(int days)
        {
            // Moving the clock alone calls nothing. The ticks after it give the timer the chance
            // to notice the new day.
            world.Clock.Shift += TimeSpan.FromDays(days);
            world.Tick(Clock.TicksPerSecond * 11);
            return calls;
        }
    }

    /// <summary>
    /// Just the day between 7 and 8 full days after installation counts here: 7.1 reports two
    /// events, 6.9 is too early and 8.1 too late. An empty string stands for no event.
    /// </summary>
    [Theory]
    [InlineData(6.9, "")]
    [InlineData(7.1, "af_d7 d7")]
    [InlineData(8.1, "")]
    public void Players_who_come_back_are_counted_on_certain_days(double daysAfterInstallation, string expected)
    {
        world.Run(() =>
        {
            Profile.InstallTime = world.Clock.Now.DateTime.AddDays(-daysAfterInstallation);
            AppsFlyerManager.LogAFRetentionEvent();
        });
        Assert.Equal(expected, string.Join(' ', Events));
    }

    /// <summary>
    /// Gives the same bounds for whatever key is asked; `isThere` decides whether `Fetch` reports
    /// success.
    /// </summary>
    sealed class Remote(bool isThere) : IRemoteValues
    {
        public const string Bounds = """[{ "key": "AEO_LEVEL_CV30", "cv30BoundaryValue": 3 }]""";
        public void SetDefault(string key, string value) { }
        public Task<bool> Fetch() => Task.FromResult(isThere);
        public string Get(string key) => Bounds;
    }

    /// <summary>Otherwise the first ten levels would be the bound. If the remote values can't be loaded, the last ones count.</summary>
    [Theory, InlineData(true), InlineData(false)]
    public void The_first_days_bound_comes_from_outside(bool isThere)
    {
        world.Run(() =>
        {
            // Must be in place before the platform starts. When the fetch fails, the same bounds
            // lie in the preferences instead, so both cases expect the same result.
            OutsideServices.Current.RemoteValues = new Remote(isThere);
            if (!isThere) Preferences.SetString("ActionEventConfigDataSet", Remote.Bounds);
            _ = Game.Platform.Platform.InitAsync(null);
        });
        // A slow machine needs many ticks until the platform is initialised.
        world.Tick(100);
        // The bound is 3. The value 2 stays below it, and the 1 added next reaches it, which the
        // usual bound of ten levels wouldn't allow.
        world.Run(static () => ActionEventManager.AddValue("AEO_LEVEL", 2));
        Assert.DoesNotContain("AEO_LEVEL_CV30", Events);
        world.Run(static () => ActionEventManager.AddValue("AEO_LEVEL", 1));
        Assert.Contains("AEO_LEVEL_CV30", Events);
    }

    [Fact]
    public void Loading_and_playing_are_measured()
    {
        // Mixes plain calls with repeated ones: `SendLog` twice, `Dispose` after `Finish` and
        // `Leave` twice. The check is on the total of five events, so a logger that reports one
        // time more or less is noticed, though not which one it was.
        world.Run(() =>
        {
            using var loading = new LoadingTimeLogger();
            loading.SendLog();
            loading.SendLog();
            var playing = new PerformanceInfoPlayLogger();
            world.Tick(Clock.TicksPerSecond * 21);
            playing.Finish(PerformanceInfoPlayLogger.FinishReason.CLEAR);
            playing.Dispose();
            var shop = new PerformanceInfoLogger("shop");
            shop.Enter();
            shop.Leave();
            shop.Leave();
        });
        Assert.Equal(5, Events.Length);
    }

    [Fact]
    public void Ids_names_and_boards_of_older_games_are_kept() => world.Run(() =>
    {
        // No tick lies between the call and the check, so the migration has to be complete when it
        // returns, and the old key must be gone by then.
        Preferences.SetString("Zelk_UserID", "player_qarnuid");
        var taken = MigrationHelper.MigrateUserId("", true);
        Assert.True(taken is { IsCompletedSuccessfully: true, Result: true } && !Preferences.HasKey("Zelk_UserID"));
        Assert.Equal("", new GoogleSignInMock().IdToken);

        // A board that was never stored gives null and doesn't throw.
        var boards = new LeaderboardPrefs(Glintmoor.Game.Platform.Backend.Environment.Production) { ["race"] = new() };
        Assert.NotNull(boards["race"]);
        Assert.Null(boards["other"]);
        Assert.Equal("2026-02-01", Json.Read<PremiumPassSchedule>("""{ "index": 1, "startDate": "2026-02-01" }""")!.startDate);

        // An address in place of an app's name is turned down without an exception; the log is
        // where it shows.
        DeepLinkCaller.OpenApp("evil://x", new Dictionary<string, string>());
        Assert.Contains(lines, static l => l.Contains("that isn't an app's name"));
    });

    [Fact]
    public void A_line_sinks_with_what_it_belongs_to() => world.Run(() =>
    {
        // The place stands at 5 before the drawer is switched. Switching off lowers it by 2.6 to
        // 2.4, compared to three decimals because of float rounding, and switching on must bring
        // back exactly 5.
        var line = new BottomScrollLineDrawer();
        var place = new SceneObject { Y = 5 }.With(line);
        world.Add(place);
        line.Toggle(false);
        Assert.Equal(2.4f, place.Y, 3);
        line.Toggle(true);
        Assert.Equal(5, place.Y);
    });
}
