/*
 * Checks what hangs on a sign-in: who counts as a friend, when an identity is free again, how late
 * an answer may come, and which values return with the account. Whole games share the services of
 * the test object, so what one player does there is seen by the next, even after the first game is
 * gone. The test of late answers instead puts `SlowNetwork` into a bare `World`, to choose the
 * moment of the answer itself.
 */
using Glintmoor.Device;
using Glintmoor.Engine;
using Glintmoor.Game.Account;
using Glintmoor.Game.Account.Torvane;
using Glintmoor.Game.Data;
using Glintmoor.Services;

namespace Glintmoor.Game.Tests.Account;

/// <summary>What depends on the player's sign-in: friends, the account of the machine, and single stored values.</summary>
public sealed class IdentityTests : IDisposable
{
    readonly GlintmoorServices services = new();

    public void Dispose() => services.Dispose();

    // One of several players on the same services.
    WholeGame Make(string arguments = "") => new() { IsOnline = true, Services = services, Arguments = arguments };

    static void Name(WholeGame game, string? name)
    {
        game.Type(name ?? "");
        game.Press(name == null ? "CloseSignIn" : "SignInOK");
    }

    WholeGame SignedIn(string name)
    {
        var game = Make("--sign-in").Open();
        game.UntilAt("PlayPage");
        List<string> answers = [];
        // The answer comes through a callback while the game ticks, so it's collected in a list
        // and awaited; the list would also show a second answer, if one came by then.
        FBHelper.Login((isOk, error, _) => answers.Add($"{isOk} {error}"));
        Name(game, name);
        game.Until(() => answers.Count > 0);
        Assert.Equal(["True NONE"], answers);
        return game;
    }

    /// <summary>
    /// Ada's game is gone when Bo asks; her sign-in stays with the services, and that makes her his
    /// friend.
    /// </summary>
    [Fact]
    public void Friends_are_those_who_have_signed_in_at_the_same_place()
    {
        using (SignedIn("Ada")) { }
        using var game = SignedIn("Bo");
        List<FB_ERROR_TYPE> ends = [];
        void Note(bool isOk, FB_ERROR_TYPE error, string? text) => ends.Add(error);
        FBHelper.RequestProfile(Note);
        FBHelper.RequestFriends(Note);
        FBHelper.SendPresent(["somebody"], Note);
        game.Until(() => ends.Count == 3);
        Assert.Equal(("Bo", "Ada"), (FBHelper.Me!.Name, FBHelper.Friends.Single().Name));
        // After the logout the request ends with `NOT_LOGINED`. Offline it ends with
        // `NOT_REACHABLE` although nobody is signed in, so the connection counts before the login.
        // Neither is waited for: both must have called back by the time of the comparison.
        FBHelper.Logout();
        FBHelper.RequestFriends(Note);
        Reachability.Current.Override = NetworkKind.None;
        FBHelper.RequestFriends(Note);
        Assert.Equal(
            [FB_ERROR_TYPE.NONE, FB_ERROR_TYPE.NONE, FB_ERROR_TYPE.NONE, FB_ERROR_TYPE.NOT_LOGINED, FB_ERROR_TYPE.NOT_REACHABLE],
            ends);
        Assert.False(ScreenLock.IsLock);
    }

    [Fact]
    public void An_identity_that_was_given_back_belongs_to_no_account()
    {
        using (SignedIn("Ada")) { }
        using var game = Make("--sign-in").Open();
        game.Until(static () => FennickHelper.IsSyncInitialized);
        PageManager.Change(nameof(LevelPage));
        CloudSaveTests.SignIn(game, "Bo");
        game.Press("OK");
        Assert.Single(game.Await(TorvaneHelper.GetFriends));
        var identity = new GetSocialIdParam("FACEBOOK", TorvaneHelper.GetLoginBridge(LoginBridge.TYPE.FACEBOOK)!.UniqueId);
        services.Faults.Next(Fault.Failed, "/torvane");
        // The first round meets the queued fault: nothing may change, and the identity is still
        // found. The second succeeds, and only then is it `not found`.
        foreach (var isWell in new[] { false, true })
        {
            Assert.Equal(isWell, game.Await(TorvaneHelper.DisconnectSocialLogin));
            Assert.Equal(isWell, !TorvaneHelper.IsSocialLoggedIn);
            var found = game.Await(() => Backend.GetSocialId(TorvaneHelper.SessionKey, identity));
            Assert.Equal(isWell ? "not found" : "success", found?.result);
        }
    }

    // Answers a login only when `Answer` is called.
    sealed class SlowNetwork : ISocialNetwork
    {
        Action<SocialPass?>? answered;

        public SocialPass? Pass { get; private set; }
        public bool IsLoggedIn => Pass != null;
        public bool IsInitialized => true;
        public void LogIn(IReadOnlyList<string> permissions, Action<SocialPass?> answered) => this.answered = answered;
        /// <summary>
        /// Needs a `LogIn` before it, whose callback it uses. `Pass` is set first, so the callback
        /// already sees a logged-in network.
        /// </summary>
        public void Answer() => answered!(Pass = new("wren", "token"));
        public void Get(string path, Action<SocialReply> answered) => answered(new(null, "{}"));
        public void Initialize(Action done) => done();
        public void ActivateApp() { }
        public void SetDataProcessingOptions(string[] options, int country, int state) { }
    }

    /// <summary>`seconds` lie between the player's return from the network's window and its answer.</summary>
    [Theory]
    [InlineData(1.5, true)]
    [InlineData(3.5, false)]
    public void An_answer_that_comes_too_late_signs_nobody_in(double seconds, bool isIn)
    {
        using var world = new World();
        world.Run(() =>
        {
            var network = new SlowNetwork();
            OutsideServices.Current.SocialNetwork = network;
            var bridge = new FacebookLoginBridge();
            List<bool> answers = [];
            bridge.Login(answers.Add);
            // Twenty seconds in the network's window cost nothing: the wait begins with the
            // return, `OnPause(false)`. After that 1.5 seconds are soon enough and 3.5 are too
            // late.
            world.Tick(Clock.TicksPerSecond * 20);
            bridge.OnPause(false);
            world.Tick((int)(Clock.TicksPerSecond * seconds));
            network.Answer();
            // Leaves time for a second answer to show up; one login must give exactly one, also
            // when the pass arrives after the refusal.
            world.Tick(Clock.TicksPerSecond * 5);
            Assert.Equal([isIn], answers);
            Assert.Equal(isIn ? "wren" : null, bridge.UniqueId);
        });
    }

    /// <summary>The machine's own account asks for a name until it gets one, and still knows it after a restart.</summary>
    [Fact]
    public void A_machines_account_is_asked_until_it_has_answered()
    {
        string? id = null;
        using var game = Make("--sign-in");
        // Three starts: null closes the window and gives false, `Wren` gives an id, and with the
        // empty string no window is answered, since the id of the second start must still be
        // known.
        foreach (var name in new[] { null, "Wren", "" })
        {
            game.Open();
            game.UntilAt("PlayPage");
            List<bool> answers = [];
            TorvaneHelper.GetLoginBridge(LoginBridge.TYPE.GOOGLE)!.Login(answers.Add);
            if (name != "") Name(game, name);
            game.Until(() => answers.Count > 0);
            Assert.Equal([name != null], answers);
            var known = TorvaneHelper.GetLoginBridge(LoginBridge.TYPE.GOOGLE)!.UniqueId;
            if (name == "") Assert.Equal(id, known);
            id = known;
            if (name == "") TorvaneHelper.GetLoginBridge(LoginBridge.TYPE.GOOGLE)!.Logout();
            if (name == "") Assert.Null(TorvaneHelper.GetLoginBridge(LoginBridge.TYPE.GOOGLE)!.UniqueId);
            game.Close();
        }
    }

    [Fact]
    public void Single_values_follow_the_account()
    {
        using var game = Make().Open();
        game.Until(static () => VuzoduRUPrefs.IsReady);
        // Hits the first update, the one with `wins`, so that this value depends on being sent
        // again along with `name`.
        services.Faults.Next(Fault.Lost, "/vuzoduru/Update");
        DataManager.FixMissingClearedLevels(1);
        VuzoduRUPrefs.SetInt("wins", 3);
        VuzoduRUPrefs.Save();
        game.Tick(60 * 20);
        // A value that didn't arrive is sent again with the next one.
        VuzoduRUPrefs.SetString("name", "Wren");
        VuzoduRUPrefs.Save();
        game.Tick(10);
        // Deletes the save on the device, so both values can only come from the account.
        CloudSaveTests.LoseSave(game);
        game.Press("SyncServer");
        game.Until(static () => VuzoduRUPrefs.IsReady);
        Assert.Equal(3, VuzoduRUPrefs.GetInt("wins", 0));
        Assert.Equal("Wren", VuzoduRUPrefs.GetString("name", ""));
        Assert.Equal(1, VuzoduRUPrefs.GetFloat("other", 1));
    }
}
