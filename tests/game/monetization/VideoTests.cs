/*
 * Checks advertisements from the request to the result, and the rules about when they may be
 * offered. Open prepares the game inside the world, and the tests then ask AdManager for a video
 * or an interstitial and tick the world until the answer is there. Some use the service the world
 * comes with. Others put in Scripted, which raises its events on demand, and several of these
 * listen to what the analytics are told.
 */
using Glintmoor.Device;
using Glintmoor.Engine;
using Glintmoor.Engine.Ui;
using Glintmoor.Game.Analytics;
using Glintmoor.Game.Monetization.Ads;
using Glintmoor.Game.Shell;
using Glintmoor.Game.Tests.Analytics;
using Revenue = Glintmoor.Game.Platform.Platform;

namespace Glintmoor.Game.Tests.Monetization;

public sealed class VideoTests : IDisposable
{
    readonly World world = new(new WorldOptions { Arguments = ["Glintmoor", "--country=KR"] });

    public void Dispose() => world.Dispose();

    /// <summary>
    /// Tests that need their own service or zones set them before this call, so that they are in
    /// place when AdManager is initialized.
    /// </summary>
    void Open() => world.Run(() =>
    {
        Startup.Prepare();
        new HarrowbyInstance().Initialize();
        AdManager.Instance.Initialize();
    });

    [Theory]
    [InlineData(0, Video.Result.USER_CANCELED)]
    [InlineData(9, Video.Result.USER_CANCELED)]
    [InlineData(11, Video.Result.COMPLETE_SHOW)]
    public void A_video_pays_only_who_stays_until_its_end(int seconds, Video.Result expected)
    {
        // The cases lie on both sides of the video's end: 9 seconds are too few and 11 are enough.
        // Sixty ticks make a second.
        Open();
        var isPaused = false;
        var shown = world.Run(() => AdManager.Instance.ShowVideo("test"));
        // The game is minimised for a minute.
        world.Tick();
        // Only the clock jumps, without ticks. If this minute counted as watching, the cases of 0
        // and 9 seconds would be paid too.
        world.Clock.Shift += TimeSpan.FromMinutes(1);
        for (var i = 0; i < seconds * 60; i++)
        {
            world.Tick();
            isPaused |= world.Run(static () => SoundOutput.Current.IsPaused);
        }
        // Closes the video by its button only while no result has come. Single also makes sure
        // that there is exactly one such button.
        if (!shown.IsCompleted) world.Run(() => world.Root.GetAllInChildren<Button>().Single(static b => b.Name == "CloseVideo").Click());
        world.Tick(70);
        Assert.Equal(expected, shown.Result);
        // Whatever the result, the next video must be possible, the sound must run again and the
        // screen must be unlocked.
        world.Run(() => Assert.True(AdManager.Instance.IsPossibleToShowVideo() && !SoundOutput.Current.IsPaused && !ScreenLock.IsLock));
        // With 0 seconds the loop never looks at the sound, so the flag stays false. In the other
        // cases the sound must have been paused at some time.
        Assert.Equal(seconds > 0, isPaused);
    }

    [Fact]
    public void A_video_that_is_swept_away_answers_too()
    {
        Open();
        var shown = world.Run(() => AdManager.Instance.ShowVideo("test"));
        world.Tick(5);
        // Destroys the video without its button being clicked. The waiting task still needs an
        // answer, or whoever awaits it would wait forever.
        world.Run(() => SceneObject.DestroyNow(world.Root.Find("Video")!));
        world.Tick(3);
        Assert.Equal(Video.Result.USER_CANCELED, shown.Result);
    }

    // Its videos never show or, with `Lasts`, stay until `End`.
    sealed class Scripted : IAdService
    {
        public event Action<AdUnit, AdStep>? Stepped;
        public event Action<AdUnit, double, string>? RevenuePaid;
        public bool Lasts { get; init; }
        public void End() => Stepped?.Invoke(AdUnit.Video, AdStep.Hidden);
        public void Pay(double dollars) => RevenuePaid?.Invoke(AdUnit.Video, dollars, "network");
        public bool Has(AdUnit unit) => true;
        public Task Start(string? key) => Task.CompletedTask;
        public void SetConsent(bool isGiven) { }
        public bool IsReady(AdUnit unit) => true;
        public void Load(AdUnit unit) => Stepped?.Invoke(unit, AdStep.Loaded);
        /// <summary>
        /// Raises its events before it returns. An interstitial is displayed and hidden at once, a
        /// video is displayed and then fails, and with Lasts it stays displayed until End raises
        /// Hidden.
        /// </summary>
        public void Show(AdUnit unit)
        {
            Stepped?.Invoke(unit, AdStep.Displayed);
            if (unit == AdUnit.Interstitial) Stepped?.Invoke(unit, AdStep.Hidden);
            else if (!Lasts) Stepped?.Invoke(unit, AdStep.DisplayFailed);
        }
    }

    /// <summary>The service says of each of these videos that the player has closed it.</summary>
    [Theory]
    [InlineData(5, Video.Result.USER_CANCELED, "earlyclose(v1=test,v2=unknown,v3=5)")]
    [InlineData(28, Video.Result.USER_CANCELED, "")]
    [InlineData(30, Video.Result.COMPLETE_SHOW, "UserCanceledRewardAds(v1=USER_CANCELED,v2=VIDEO,v3=test)")]
    public void Half_a_minute_of_a_video_is_enough(int seconds, Video.Result expected, string told)
    {
        var (ads, ear) = (new Scripted { Lasts = true }, new Ear());
        world.Run(() => OutsideServices.Current.Ads = ads);
        Open();
        world.Run(() => AnalyticsHelper.RemoveSender(ear) && AnalyticsHelper.AddSender(ear));
        var shown = world.Run(() => AdManager.Instance.ShowVideo("test"));
        world.Tick(seconds * 60);
        // The service sends the same Hidden event in each case, so the result can depend only on
        // the time watched: 28 seconds are still a cancellation, 30 are complete.
        world.Run(ads.End);
        world.Tick(70);
        Assert.Equal(expected, shown.Result);
        // Only these two kinds of event matter here. After 28 seconds neither is sent, so the
        // joined text is empty, while 5 seconds count as an early close.
        var ends = ear.Heard.Where(static e => e.StartsWith("earlyclose") || e.StartsWith("UserCanceled"));
        Assert.Equal(told, string.Join(' ', ends));
    }

    /// <summary>Halves are rounded to the even number. Less than nothing, or a whole dollar, is a mistake of the service.</summary>
    [Fact]
    public void What_videos_earn_is_added_up_in_tenths_of_a_cent()
    {
        var (ads, ear, lines) = (new Scripted(), new Ear(), new List<string>());
        world.Run(() => OutsideServices.Current.Ads = ads);
        Open();
        world.Run(() =>
        {
            AnalyticsHelper.RemoveSender(ear);
            AnalyticsHelper.AddSender(ear);
            AnalyticsHelper.AddSender(new AnalyticsMockSender());
            Log.Written += line => lines.Add(line.Text);
        });
        // .0025 dollars are 2.5 tenths of a cent and become 2, .0035 are 3.5 and become 4, which
        // makes .006 together. The payments of 1 and -.1 leave both the sum and the count as they
        // were.
        foreach (var (dollars, sum, count) in new[] { (.0025, .002f, 1), (.0035, .006f, 2), (1, .006f, 2), (-.1, .006f, 2) })
        {
            world.Run(() => ads.Pay(dollars));
            world.Tick(2);
            world.Run(() =>
            {
                // The sums are floats, so they are rounded before the comparison. Both totals
                // agree because videos are all that pays here.
                Assert.Equal((sum, sum), (MathF.Round(Revenue.IAARevenue, 4), MathF.Round(Revenue.IAARewardRevenue, 4)));
                Assert.Equal(count, Revenue.IAARewardImp);
            });
        }
        // The campaigns' service hears of each payment, the game's own statistics only of the sums.
        Assert.Equal(2, lines.Count(static l => l.Contains("impression, data:{\"ad_status\":\"ilrd\",\"ad_unit_name\":\"video\"")));
        Assert.DoesNotContain(ear.Heard, static e => e.StartsWith("impression"));
    }

    [Fact]
    public void An_end_of_advertisements_is_sold_only_where_there_are_some()
    {
        Open();
        Assert.False(world.Run(static () => AdManager.IsAdsFreeForSale));
        // Changed after Open on purpose: the answer must follow the present service without
        // another initialization.
        world.Run(static () => OutsideServices.Current.Ads = new Scripted());
        Assert.True(world.Run(static () => AdManager.IsAdsFreeForSale));
    }

    [Fact]
    public void Interstitials_keep_their_zone_their_pause_and_their_distance()
    {
        world.Run(() => OutsideServices.Current.Ads = new Scripted());
        world.Run(static () => Resources.Replace("InterstitialZone", """[{"Name":"ClearPopup","When":"OUT","Interval":60}]"""));
        Open();
        // Asks for one interstitial and says whether it was shown and closed. Assert.Single also
        // demands that the callback comes exactly once, even when nothing is shown.
        bool Shows(string zone = "ClearPopup")
        {
            var shown = new List<Interstitial.Result>();
            world.Run(() => AdManager.Instance.ShowInterstitial(zone, false, shown.Add));
            world.Tick(70);
            return Assert.Single(shown) == Interstitial.Result.CLOSED;
        }
        Assert.False(Shows(), "They haven't been started.");
        world.Run(() => AdManager.Instance.Run(AdManager.AdManagerMode.Interstitial));
        world.Run(static () => AdManager.Instance.SkipInterstitialOnce());
        Assert.False(Shows(), "One is to be skipped.");
        Assert.False(Shows("elsewhere"), "They have a zone.");
        // Succeeds right after two refusals, so the skip is used up by one request and a refused
        // request does not start the interval.
        Assert.True(Shows());
        Assert.False(Shows(), "One has just been there.");
        // 61 seconds, just more than the zone's interval of 60.
        world.Tick(61 * 60);
        Assert.True(Shows());
        world.Run(static () => AdManager.Instance.Stop());
        // The interval is waited out again, so that only Stop can be the reason for the refusal.
        world.Tick(61 * 60);
        Assert.False(Shows(), "They have been stopped.");
        // The statistics of new players count the beginning and the end of each advertisement.
        Assert.Equal(1 + 2 * 2, world.Run(static () => ConnectionStepLogHelper.ConnectionLogCount));
    }

    [Fact]
    public void Two_videos_that_do_not_show_rest_their_button_and_are_made_up_for_once_a_day()
    {
        world.Run(() => OutsideServices.Current.Ads = new Scripted());
        Open();
        // Without Lasts each video ends in DisplayFailed. The results are recorded by hand here,
        // under the place whose button is to rest.
        for (var i = 0; i < 2; i++)
        {
            var shown = world.Run(() => AdManager.Instance.ShowVideo("FailPopup"));
            world.Tick(3);
            world.Run(() => VideoShowFailHandleGuide.RecordVideoShowResult(shown.Result, "FailPopup"));
        }
        world.Run(() =>
        {
            Assert.False(VideoShowFailHandleGuide.IsVideoButtonEnabled("FailPopup"));
            Assert.True(VideoShowFailHandleGuide.IsVideoButtonEnabled("elsewhere") && VideoShowFailHandleGuide.IsRewardNeed());
            // Uses up the compensation for the day. After the clock moves on by a day it is due
            // again without new failures.
            VideoShowFailHandleGuide.RecordAfterFailRewardGranted();
            Assert.False(VideoShowFailHandleGuide.IsRewardNeed());
            world.Clock.Shift += TimeSpan.FromDays(1);
            RewardVideoAds.AddDailyFreeCoinCount();
            Assert.True(VideoShowFailHandleGuide.IsRewardNeed() && RewardVideoAds.GetDailyFreeCoinCount() == 1);
            // The free coins were counted on the day before, so the count starts at 0 again.
            world.Clock.Shift += TimeSpan.FromDays(1);
            Assert.Equal(0, RewardVideoAds.GetDailyFreeCoinCount());
        });
    }

    /// <summary>Level index, tries, and how the player has continued before; then what's offered.</summary>
    [Theory]
    [InlineData(18, 2, "", ContinueVideoStatus.BeforeUnlockLevel)]
    [InlineData(19, 2, "", ContinueVideoStatus.CanShow)]
    [InlineData(19, 5, "", ContinueVideoStatus.PassThisTry)]
    [InlineData(19, 6, "", ContinueVideoStatus.CanShow)]
    [InlineData(19, 2, "coins", ContinueVideoStatus.ContinuedWithCoin)]
    [InlineData(19, 2, "video", ContinueVideoStatus.ContinuedWithVideo)]
    public void A_continue_for_a_video_follows_its_rules(int level, int tries, string before, ContinueVideoStatus expected)
    {
        Open();
        world.Run(() =>
        {
            // Each try starts the level anew and reaches the popup. The way of continuing is noted
            // only after the last try, so no later start can wipe it out.
            for (var i = 0; i < tries; i++)
            {
                ContinueVideoGuide.OnLevelStartWithoutContinue(level);
                ContinueVideoGuide.OnEnterContinuePopup();
            }
            if (before == "coins") ContinueVideoGuide.OnContinueWithCoin();
            if (before == "video")
            {
                ContinueVideoGuide.OnShowVideo();
                ContinueVideoGuide.OnContinueWithVideo();
            }
            Assert.Equal(expected, ContinueVideoGuide.CanShowVideo());
        });
    }
}
