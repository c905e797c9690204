/*
 * Checks what a player is asked before he may play: the terms, the consent form for ads and the
 * system's question about tracking. The tests of the terms open a whole game as a new player,
 * press its buttons and start it again to see what was kept. The others put a form or a tracking
 * permission of their own into OutsideServices, after the game has opened, and run a step of the
 * consent chain directly. Several also check ScreenLock, because a step that ends without
 * releasing it would leave the player stuck.
 */
using System.Numerics;
using System.Text.RegularExpressions;
using Glintmoor.Device;
using Glintmoor.Engine;
using Glintmoor.Engine.Ui;
using Glintmoor.Game.Consent;
using Glintmoor.Services;
using static Glintmoor.Whole.WholeGame;
using Agreement = Glintmoor.Game.Platform.Platform;

namespace Glintmoor.Game.Tests.Consent;

public sealed class ConsentTests
{
    // The machine of a player who hasn't agreed to anything yet.
    static WholeGame Make(string arguments = "--country=US") => new() { Arguments = arguments, HasAgreedToTerms = false };

    [Theory]
    [InlineData("US", "WorldTermsToggle")]
    [InlineData("KR", "KRTermsToggle KRPrivacyToggle")]
    public void Nobody_plays_before_he_has_agreed_and_nobody_is_asked_twice(string country, string needed)
    {
        using var game = Make("--country=" + country);
        // The second round shows that closing the window unanswered doesn't count as agreeing.
        for (var start = 0; start < 2; start++)
        {
            if (start > 0) game.Close();
            game.Open();
            game.Until(() => game.Find("StartPlaying") != null);
            game.Tick(200);
            // Neither the back key nor the button may let him through while the boxes are empty.
            game.Press(Key.Escape);
            game.Press("StartPlaying");
            game.Tick(60);
            Assert.False(Agreement.IsTOSAgreed);
            Assert.NotNull(game.Find("StartPlaying"));
            // Nothing may be logged about him before he has agreed.
            Assert.Empty(Directory.GetFiles(game.Folder, "*.log"));
        }
        // In the Korean case both boxes have to be ticked, otherwise one is enough.
        foreach (var name in needed.Split(' '))
            World.Current.Root.GetAllInChildren<CheckBox>().First(b => b.Name == name).IsOn = true;
        game.Press("StartPlaying");
        Assert.InRange(game.Until(static () => IsAt("PlayPage")), 0, 60);
        Assert.False(ScreenLock.IsLock);
        game.Restart();
        game.UntilAt("PlayPage");
    }

    [Fact]
    public void A_click_on_the_words_agrees_and_one_on_a_link_opens_its_page()
    {
        // Has to match the English label letter by letter, because the clicks find their place by
        // a word's index in it. That is also why the language is set below.
        const string text = "I agree to the terms and have read the privacy policy.";
        using var game = Make().Open();
        game.Until(() => game.Find("StartPlaying") != null);
        FindAndLocalizeAllText.SpeakEverywhere(DeviceLanguage.English);
        game.Tick(60);
        var words = World.Current.Root.GetAllInChildren<LinkedText>().Single();
        var box = World.Current.Root.GetAllInChildren<CheckBox>().Single();
        void Click(string word)
        {
            // Aims at the middle of the word's first letter and 5 units down from its place, then
            // turns that into world coordinates for the pointer.
            var (place, width) = words.CharacterAt(text.IndexOf(word, StringComparison.Ordinal));
            foreach (var kind in (InputKind[])[InputKind.PointerDown, InputKind.PointerUp])
                Input.Current.Report(new(kind, words.ToWorld(place + new Vector2(width / 2, 5)), 1));
            game.Tick(60);
        }
        var pages = VoskConsentBehaviour.Instance.Setting;
        foreach (var (word, page) in new[] { ("terms", pages.termsOfServiceURL), ("policy", pages.privacyPolicyURL) })
        {
            Click(word);
            Assert.Contains(ConsentPages.Read(page)!.Title, Texts);
            game.Press("CloseReading");
            game.Tick(60);
            // Reading a page must not tick the box along the way.
            Assert.False(box.IsOn);
        }
        Click("agree");
        Assert.True(box.IsOn);
    }

    /// <summary>
    /// A network on which every request fails. It notes the path first, under a lock because
    /// requests may come from several threads.
    /// </summary>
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
        using var game = Make();
        // The network and the settings have to be in place before the game opens, since it may
        // send requests from its start on.
        game.Net = new Far(asked);
        foreach (var (name, value) in GlintmoorServices.SettingsAt("https://glintmoor.test")) game.Settings[name] = value;
        game.Open();
        game.Until(() => game.Find("StartPlaying") != null);
        game.Tick(200);
        Assert.False(HasAsked(), string.Join(' ', asked));
        World.Current.Root.GetAllInChildren<CheckBox>().First().IsOn = true;
        game.Press("StartPlaying");
        // Shows that the account is requested after all once he agrees, so the silence before
        // wasn't just a game that never asks.
        game.Until(HasAsked);
    }

    [Fact]
    public void Killed_at_any_moment_of_the_chain_he_is_asked_again_or_plays()
    {
        using var game = Make().Open();
        game.Until(() => game.Find("StartPlaying") != null);
        IsAskedAgain(true);
        World.Current.Root.GetAllInChildren<CheckBox>().First().IsOn = true;
        game.Press("StartPlaying");
        // The waits add up, so the copies are taken 0, 7 and 32 ticks after the press. The first
        // one shows that the agreement is stored by the press itself.
        foreach (var ticks in new[] { 0, 7, 25 })
        {
            game.Tick(ticks);
            IsAskedAgain(false);
        }

        void IsAskedAgain(bool expected)
        {
            // The copy starts from what is stored at this moment, as after a kill, while the first
            // game goes on undisturbed.
            using var next = game.Copy().Open();
            next.Until(() => IsAt("PlayPage") || next.Find("StartPlaying") != null);
            Assert.Equal(expected, !IsAt("PlayPage"));
        }
    }

    [Fact]
    public void An_update_from_the_faulty_release_says_sorry_once()
    {
        using var game = Make().Open();
        // Only the step away from 24.0215.00 is due. A version before it, one after it and a text
        // that is no version are not. The due case comes last, so the flag can't be left over from
        // it in the others.
        foreach (var (from, to, isDue) in new[]
        {
            ("24.0214.99", "24.0220.00", false),
            ("24.0220.00", "24.0221.00", false),
            ("x", "24.0220.00", false),
            ("24.0215.00", "24.0220.00", true),
        })
        {
            Agreement.BroadcastMessage("OnAppVersionChanged", new[] { from, to });
            Assert.Equal(isDue, SorryPopup.IsNeedOpenSorryPopup);
        }
    }

    [Fact]
    public void A_window_that_cannot_be_made_keeps_nobody_and_the_next_start_asks_again()
    {
        using var game = Make();
        // Makes the window fail when it is created. The game must go on without it, but may not
        // take that for an agreement.
        game.BeforeStart = static () => Templates.Register("ConsentWorld", static () => throw new InvalidOperationException("No window"));
        game.Open();
        game.UntilAt("PlayPage");
        Assert.False(ScreenLock.IsLock || Agreement.IsTOSAgreed);
        // Without the hook the window can be made again, and because nothing was stored he is
        // asked now.
        game.BeforeStart = null;
        game.Restart();
        game.Until(() => game.Find("StartPlaying") != null);
    }

    /// <summary>
    /// Plays both the service and its form. The error chooses how the update goes: "throws" raises
    /// an exception, "silent" never answers, null succeeds and another text is passed on as the
    /// failure.
    /// </summary>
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
            // Stores the choice before it reports the end, so that whoever is called back can
            // already read it.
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
        using var game = new WholeGame { HasScreens = false }.Open();
        OutsideServices.Current.ConsentForms = new Form(status, error, consents);
        var form = new MaxUmpConsent();
        // Only the case that is meant to throw may do so. The form is handed on even then, and the
        // chain has to cope with it.
        try { form.Load(); }
        catch (InvalidOperationException) when (error == "throws") { }
        UmpHelper.SetUmpConsent(form);
        var step = VoskConsentHelper.BeginCmpAsync();
        game.Tick(240);
        // The silent service never calls back, so finishing within these ticks means that the
        // chain gives up waiting.
        Assert.True(step.IsCompletedSuccessfully);
        // "1101" becomes "yes" and "0" becomes "no", but only if the form was required and came
        // up. Otherwise nothing is stored and nobody counts as having refused.
        Assert.Equal(
            (agreed, isRejected, false),
            (Preferences.GetString("Targeting_Ads_Agreed"), VoskConsentBehaviour.IsGdprRejected, ScreenLock.IsLock));

        var isBack = false;
        VoskConsentHelper.ShowOptOutAdsSetting(() => isBack = true);
        game.Tick(240);
        // The callback comes in all cases. An answer is there afterwards only if the form could be
        // shown: Obtained stored nothing in the first step but does so now, while NotRequired and
        // the failures still don't.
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
            // Answers from a thread of the pool, not from the game's own, so the chain has to
            // bring the answer back itself.
            Task.Run(() => Answered?.Invoke(TrackingStatus.AUTHORIZED));
        }
    }

    [Fact]
    public void The_system_is_asked_after_a_word_of_ours_and_its_answer_passed_on()
    {
        using var game = new WholeGame { HasScreens = false }.Open();
        var (system, agreed) = (new Tracking(), new List<bool>());
        OutsideServices.Current.TrackingPermission = system;
        Agreement.ATTAgree += agreed.Add;
        Preferences.SetString("InstallVersion", "0.9.0");
        // The terms count as agreed, so the StartPlaying pressed below belongs to the explanation
        // that comes before the system's question.
        Preferences.SetString("TOS_Agreed", "yes");
        var step = VoskConsentHelper.BeginAllAsync();
        game.Tick(10);
        // As long as the explanation is open, the system must not have been asked.
        Assert.Equal(0, system.Requests);
        game.Press("StartPlaying");
        game.Until(() => step.IsCompleted);
        Assert.Equal([true], agreed);
        Assert.False(ScreenLock.IsLock);
    }

    [Fact]
    public void Each_page_opens_above_its_window_and_a_web_address_in_the_browser()
    {
        using var game = new WholeGame { HasScreens = false }.Open();
        var setting = VoskConsentSetting.Load();
        Assert.True(setting.DidFillEverything);
        // Each address and the help must lead to a page with a title, or a link would open an
        // empty one.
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
        game.Tick();
        var text = World.Current.Root.GetAllInChildren<LinkedText>().First();
        var texts = Resources.Text("VoskConsentLocalization")!;
        // Takes the links from the texts themselves, so a link added to any translation is tried
        // as well. Distinct spares those that several languages share.
        foreach (var link in Regex.Matches(texts, "<link=(.+?)>").Select(static l => l.Groups[1].Value).Distinct())
        {
            // Calls the handler directly, because the label on screen contains only the links of
            // its own language.
            text.Pressed!(link);
            game.Tick(5);
            Assert.NotNull(game.Find("CloseReading"));
            // The back key closes the page on top, and the window with StartPlaying has to remain
            // beneath it.
            game.Press(Key.Escape);
            game.Tick(3);
            Assert.Null(game.Find("CloseReading"));
            Assert.NotNull(game.Find("StartPlaying"));
        }
    }
}
