using Glintmoor.Device;
using Glintmoor.Engine;
using Glintmoor.Engine.Ui;
using Glintmoor.Game.Consent;
using Glintmoor.Game.Shell;
using Glintmoor.Services;
using Agreement = Glintmoor.Game.Platform.Platform;

namespace Glintmoor.Game.Tests.Consent;

public sealed class ConsentTests : IDisposable
{
    readonly string home = Directory.CreateTempSubdirectory("glintmoor-consent").FullName;

    public void Dispose() => Directory.Delete(home, true);

    World Start(Action? before = null, params string[] arguments) =>
        Start(new WorldOptions { DataFolder = home, Arguments = ["Glintmoor", .. arguments] }, before);

    static World Start(WorldOptions options, Action? before = null)
    {
        var world = new World(options);
        world.Run(() =>
        {
            Startup.Prepare();
            before?.Invoke();
            Startup.Begin(asksForTerms: true);
        });
        return world;
    }

    static Button? Find(World world, string name) =>
        world.Root.GetAllInChildren<Button>().FirstOrDefault(b => b.IsActive && b.Name == name);

    static void Until(World world, Func<bool> condition, int ticks = 3000)
    {
        for (var i = 0; i < ticks && !world.Run(condition); i++)
        {
            world.Tick();
            if (i % 8 == 0) Thread.Sleep(1);
        }
        Assert.True(world.Run(condition));
    }

    static bool IsInLevel => PageManager.CurrentPage?.GetName() == "PlayPage" && !PageManager.IsChanging;

    [Theory]
    [InlineData("US", "WorldTermsToggle")]
    [InlineData("KR", "KRTermsToggle KRPrivacyToggle")]
    public void Nobody_plays_before_he_has_agreed_and_nobody_is_asked_twice(string country, string needed)
    {
        for (var start = 0; start < 2; start++)
            using (var asking = Start(null, "--country=" + country))
            {
                Until(asking, () => Find(asking, "StartPlaying") != null);
                asking.Tick(200);
                asking.Run(static () => Input.Current.Report(new(InputKind.KeyUp, default, Key: Key.Escape)));
                asking.Run(() => Find(asking, "StartPlaying")!.Click());
                asking.Tick(60);
                Assert.False(asking.Run(static () => Agreement.IsTOSAgreed));
                Assert.NotNull(Find(asking, "StartPlaying"));
                Assert.Empty(Directory.GetFiles(home, "*.log"));
                if (start == 0) continue;
                foreach (var name in needed.Split(' '))
                    asking.Run(() => asking.Root.GetAllInChildren<CheckBox>().First(b => b.Name == name).IsOn = true);
                asking.Run(() => Find(asking, "StartPlaying")!.Click());
                Until(asking, static () => IsInLevel, 60);
                Assert.False(asking.Run(static () => ScreenLock.IsLock));
            }
        using var next = Start(null, "--country=" + country);
        Until(next, static () => IsInLevel);
    }

    sealed class Far(List<string> asked) : HttpMessageHandler
    {
        protected override Task<HttpResponseMessage> SendAsync(HttpRequestMessage request, CancellationToken cancellation)
        {
            lock (asked) asked.Add(request.RequestUri!.AbsolutePath);
            throw new HttpRequestException("Nobody is there");
        }
    }

    [Fact]
    public void Services_elsewhere_make_no_account_before_he_has_agreed()
    {
        List<string> asked = [];
        bool HasAsked() { lock (asked) return asked.Exists(static a => a.StartsWith("/torvane")); }
        using var world = Start(new WorldOptions
        {
            DataFolder = home,
            Net = new Far(asked),
            Services = GlintmoorServices.SettingsAt("https://glintmoor.test"),
        });
        Until(world, () => Find(world, "StartPlaying") != null);
        world.Tick(200);
        Assert.False(HasAsked(), string.Join(' ', asked));
        world.Run(() => world.Root.GetAllInChildren<CheckBox>().First().IsOn = true);
        world.Run(() => Find(world, "StartPlaying")!.Click());
        Until(world, HasAsked);
    }

    [Fact]
    public void Killed_at_any_moment_of_the_chain_he_is_asked_again_or_plays()
    {
        using var first = Start();
        Until(first, () => Find(first, "StartPlaying") != null);
        for (var tick = -1; tick < 40; tick = tick * 3 + 4)
        {
            if (tick == 1) first.Run(() => first.Root.GetAllInChildren<CheckBox>().First().IsOn = true);
            if (tick == 1) first.Run(() => Find(first, "StartPlaying")!.Click());
            first.Tick(Math.Max(1, tick));
            var copy = home + "-" + tick;
            Directory.CreateDirectory(copy);
            foreach (var file in Directory.GetFiles(home, "*.json*")) File.Copy(file, Path.Combine(copy, Path.GetFileName(file)));
            using var next = new World(new WorldOptions { DataFolder = copy });
            next.Run(static () =>
            {
                Startup.Prepare();
                Startup.Begin(asksForTerms: true);
            });
            Until(next, () => IsInLevel || Find(next, "StartPlaying") != null);
            Assert.Equal(tick >= 1, next.Run(static () => IsInLevel));
            next.Dispose();
            Directory.Delete(copy, true);
        }
    }

    [Fact]
    public void An_update_from_the_faulty_release_says_sorry_once()
    {
        using var world = Start();
        world.Tick(2);
        foreach (var (from, to, isDue) in new[]
        {
            ("24.0214.99", "24.0220.00", false),
            ("24.0220.00", "24.0221.00", false),
            ("x", "24.0220.00", false),
            ("24.0215.00", "24.0220.00", true),
        })
        {
            world.Run(() => Agreement.BroadcastMessage("OnAppVersionChanged", new[] { from, to }));
            Assert.Equal(isDue, world.Run(static () => SorryPopup.IsNeedOpenSorryPopup));
        }
    }

    [Fact]
    public void A_window_that_cannot_be_made_keeps_nobody_and_the_next_start_asks_again()
    {
        using (var broken = Start(static () => Templates.Register("ConsentWorld",
            static () => throw new InvalidOperationException("No window"))))
        {
            Until(broken, static () => IsInLevel);
            Assert.False(broken.Run(static () => ScreenLock.IsLock || Agreement.IsTOSAgreed));
        }
        using var next = Start();
        Until(next, () => Find(next, "StartPlaying") != null);
    }

    sealed class Form(ConsentStatus status, string? error, string consents) : IConsentForms, IConsentForm
    {
        public bool IsAvailable => true;
        public ConsentStatus Status => status;

        public void Update(Action<string?> done)
        {
            if (error == "throws") throw new InvalidOperationException(error);
            if (error != "silent") done(error);
        }

        public void Load(Action<IConsentForm?, string?> done) => done(this, null);

        public void Show(Action<string?> dismissed)
        {
            Preferences.SetString("IABTCF_VendorConsents", consents);
            dismissed(null);
        }
    }

    [Theory]
    [InlineData(ConsentStatus.Required, null, "1101", "yes", false, true)]
    [InlineData(ConsentStatus.Required, null, "0", "no", true, true)]
    [InlineData(ConsentStatus.Obtained, null, "1101", "", false, true)]
    [InlineData(ConsentStatus.NotRequired, null, "1101", "", false, false)]
    [InlineData(ConsentStatus.Required, "offline", "1101", "", false, false)]
    [InlineData(ConsentStatus.Required, "silent", "1101", "", false, false)]
    [InlineData(ConsentStatus.Required, "throws", "1101", "", false, false)]
    public void What_the_form_says_is_kept_and_whatever_it_does_the_game_goes_on(
        ConsentStatus status, string? error, string consents, string agreed, bool isRejected, bool canChange)
    {
        using var world = new World();
        using var inside = world.Enter();
        Startup.Prepare();
        OutsideServices.Current.ConsentForms = new Form(status, error, consents);
        var form = new MaxUmpConsent();
        try { form.Load(); }
        catch (InvalidOperationException) when (error == "throws") { }
        UmpHelper.SetUmpConsent(form);
        var step = VoskConsentHelper.BeginCmpAsync();
        world.Tick(240);
        Assert.True(step.IsCompletedSuccessfully);
        Assert.Equal((agreed, isRejected, false),
            (Preferences.GetString("Targeting_Ads_Agreed"), VoskConsentBehaviour.IsGdprRejected, ScreenLock.IsLock));

        var isBack = false;
        VoskConsentHelper.ShowOptOutAdsSetting(() => isBack = true);
        world.Tick(240);
        Assert.Equal((true, false, canChange), (isBack, ScreenLock.IsLock, Preferences.HasKey("Targeting_Ads_Agreed")));
    }

    sealed class Tracking : ITrackingPermission
    {
        public Version SystemVersion => new(17, 0);
        public event Action<TrackingStatus>? Answered;
        public int Requests;

        public void Request()
        {
            Requests++;
            Task.Run(() => Answered?.Invoke(TrackingStatus.AUTHORIZED));
        }
    }

    [Fact]
    public void The_system_is_asked_after_a_word_of_ours_and_its_answer_passed_on()
    {
        using var world = new World();
        using var inside = world.Enter();
        Startup.Prepare();
        var (system, agreed) = (new Tracking(), new List<bool>());
        OutsideServices.Current.TrackingPermission = system;
        Agreement.ATTAgree += agreed.Add;
        Preferences.SetString("InstallVersion", "0.9.0");
        var step = VoskConsentHelper.BeginATTAsync();
        world.Tick(10);
        Assert.Equal(0, system.Requests);
        Find(world, "StartPlaying")!.Click();
        Until(world, () => step.IsCompleted);
        Assert.Equal([true], agreed);
        Assert.False(ScreenLock.IsLock);
    }

    [Fact]
    public void Each_page_opens_above_its_window_and_a_web_address_in_the_browser()
    {
        using var world = new World();
        using var inside = world.Enter();
        Startup.Prepare();
        var setting = VoskConsentSetting.Load();
        Assert.True(setting.DidFillEverything);
        foreach (var page in new[]
        {
            setting.termsOfServiceURL,
            setting.privacyPolicyURL,
            setting.advertisingPartnersURL,
            setting.termsOfServiceKRURL,
            setting.privacyPolicyKRURL,
            "help",
        })
            Assert.NotEmpty(ConsentPages.Read(page)!.Title);
        _ = VoskConsentHelper.BeginAsync();
        ConsentPages.Open("terms");
        world.Tick(5);
        Input.Current.Report(new(InputKind.KeyDown, default, Key: Key.Escape));
        Input.Current.Report(new(InputKind.KeyUp, default, Key: Key.Escape));
        world.Tick(3);
        Assert.Null(Find(world, "CloseReading"));
        Assert.NotNull(Find(world, "StartPlaying"));
    }
}
