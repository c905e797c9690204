/*
 * Tests what the game asks, tells and takes in from outside: name checks, deep links, the popups
 * after a level, the support service and the sound switches. The plain checks run in a bare World
 * that is entered first, while the popup tests open a WholeGame and wait with UntilAt for a page
 * or popup before they press or switch anything. The support test puts the nested Support and
 * Messages in place of the outside services and reads from Support's fields what reached it.
 */
using Glintmoor.Device;
using Glintmoor.Engine;
using Glintmoor.Engine.Ui;
using Glintmoor.Game.Consent.Popups;
using Glintmoor.Game.Consent.Support;
using Glintmoor.Game.Data;
using Glintmoor.Game.Session.Popups;
using Glintmoor.Game.Shell;

namespace Glintmoor.Game.Tests.Consent;

public class QuestionTests
{
    [Theory]
    [InlineData("", "At least 3 characters needed!")]
    [InlineData("Zoë", "Only English and Digits are supported")]
    [InlineData("two words", "Only English and Digits are supported")]
    [InlineData("Abcdefghijklmnop", "Name has to be less than 16 characters!")]
    [InlineData("Abcdefghijklmno", null)]
    [InlineData("ADMIN", "Invalid name.")]
    public void Names_are_short_plain_and_nobody_elses(string name, string? fault)
    {
        using var world = new World();
        using var inside = world.Enter();
        // Kept so that finally can put it back even when the assertion throws; otherwise Turkish
        // casing would stay in force for what runs later in this context.
        var culture = System.Globalization.CultureInfo.CurrentCulture;
        try
        {
            // In Turkish the small letter of "I" isn't "i".
            System.Globalization.CultureInfo.CurrentCulture = new("tr-TR");
            // ADMIN must be refused under this culture too, so the comparison can't rest on
            // culture-bound casing. The length limit lies between the 15 letters that pass and the
            // 16 that don't.
            Assert.Equal(fault, ChangeNamePopup.FaultOf(name));
        }
        finally { System.Globalization.CultureInfo.CurrentCulture = culture; }
    }

    /// <summary>
    /// The expected text is the host, a space, then key=value pairs. The two ids come out joined as
    /// 7,8 and the bare x leaves no pair. A link with nothing after :// is still taken and gives
    /// the lone space. Null means that the link is refused and the callback isn't called.
    /// </summary>
    [Theory]
    [InlineData("game-voskedu://gift?id=7&id=8&x", "gift id=7,8")]
    [InlineData("game-voskedu://", " ")]
    [InlineData("game-voskeduX://gift", null)]
    [InlineData("other-voskedu://gift", null)]
    [InlineData("game-voskedu://%%%[", null)]
    [InlineData("", null)]
    public void Only_this_games_own_links_are_taken(string link, string? taken)
    {
        using var world = new World(new WorldOptions { Arguments = ["Glintmoor", link] });
        using var inside = world.Enter();
        string? heard = null;
        var isTaken = DeepLinkReceiver.CallIfActivated((host, query) =>
            heard = $"{host} {string.Join(' ', query.Select(static q => $"{q.Key}={q.Value}"))}");
        Assert.Equal(taken != null, isTaken);
        Assert.Equal(taken, heard);
    }

    [Theory]
    [InlineData("Yes", "Yes")]
    [InlineData("No", "Yes")]
    [InlineData("Close", "Close")]
    public void After_the_thirtieth_level_he_is_asked_and_the_next_one_comes_in_any_case(string fun, string follow)
    {
        using var game = new WholeGame { IsOnline = true };
        game.Settings["store_page"] = "https://store.example.org/";
        game.Settings["support_page"] = "https://support.example.org/";
        game.Open();
        game.UntilAt("PlayPage");
        // The whole range from 0 to 100 is tried, so a level that is due by mistake would show up
        // as well.
        Assert.Equal([30, 50, 100], Enumerable.Range(0, 101).Where(HavingFunPopup.IsDue).ToArray());

        static Task Continue(bool isClickNext) =>
            new ReadyPopup.Step().OnLevelPageContinue(new LevelPage.Parameter(3, DataManager.BaseTheme.levels[29], isClickNext));
        // Without a click on next the step is over at once, even though the thirtieth level is
        // due.
        Assert.True(Continue(false).IsCompleted);
        // The task isn't awaited here, because the popups it brings up are answered further down.
        Continue(true);
        game.UntilAt(nameof(HavingFunPopup));
        game.Press(fun);
        game.UntilAt(fun == "Yes" ? nameof(RateUsPopup) : nameof(GiveUsFeedbackPopup));
        game.Press(follow);
        game.UntilAt(nameof(ReadyPopup));
        // Yes at the second popup settles the matter, so level 50 is no longer due; closing both
        // popups leaves it due.
        Assert.Equal(follow == "Close", HavingFunPopup.IsDue(50));
    }

    [Fact]
    public void The_support_hears_who_asks_and_gets_its_own_messages_only()
    {
        using var world = new World();
        using var inside = world.Enter();
        Startup.Prepare();
        var (support, messages) = (new Support(), new Messages());
        (OutsideServices.Current.Support, OutsideServices.Current.PushMessages) = (support, messages);
        var manager = new HelpShiftManager();
        // The token arrives after the manager is built but before Initialize. GetToken gives null
        // here, so this event is the one source of the token, and it must be caught now and still
        // reach the support.
        messages.Tell("early");
        Help.SetCustomMetaData("tier", "2");
        manager.Initialize();
        messages.Tell(new PushMessage(null, null, new Dictionary<string, string> { ["origin"] = "helpshift" }));
        messages.Tell(new PushMessage(null, null, new Dictionary<string, string> { ["origin"] = "else" }));
        Help.ShowHelp();
        // One of the two messages is taken: the one whose origin is "else" must not be passed on.
        // The tier was set before Initialize and has to last until ShowHelp hands over the facts.
        Assert.Equal(("early", 1, "2"), (support.Token, support.Taken, support.Facts["tier"]));
        Assert.Contains("vid", support.Facts.Keys);
    }

    sealed class Support : ISupport
    {
        public string Token = "";
        public int Taken;
        public IReadOnlyDictionary<string, string> Facts = new Dictionary<string, string>();
        public void Install(string appId, string domain) { }
        public void RegisterToken(string token) => Token = token;
        public void ShowHelp(IReadOnlyDictionary<string, string> facts) => Facts = facts;
        public void ShowContact(IReadOnlyDictionary<string, string> facts) => Facts = facts;
        public void Take(IReadOnlyDictionary<string, string> message) => Taken++;
    }

    sealed class Messages : IPushMessages
    {
        public event Action<string>? TokenReceived;
        public event Action<PushMessage>? MessageReceived;
        public void Tell(string token) => TokenReceived?.Invoke(token);
        public void Tell(PushMessage message) => MessageReceived?.Invoke(message);
        public void AskPermission() { }
        public void RegisterAtStart() { }
        public Task<string?> GetToken() => Task.FromResult<string?>(null);
    }

    [Fact]
    public void The_settings_switch_what_they_say()
    {
        using var game = new WholeGame { IsOnline = true }.Open();
        game.UntilAt("PlayPage");
        _ = SettingPopup.Ask();
        game.UntilAt(nameof(SettingPopup));
        // Each setting is paired with a function instead of a value, so that it is read afresh
        // after its switch has turned.
        foreach (var (name, isOn) in new (string, Func<bool>)[]
        {
            ("SFX", static () => VoskSoundHelper.EnableSFX),
            ("BGM", static () => VoskSoundHelper.EnableBGM),
        })
        {
            var before = isOn();
            World.Current.Root.GetAllInChildren<Switch>().First(s => s.Name == name).IsOn = !before;
            Assert.Equal(!before, isOn());
        }
    }
}
