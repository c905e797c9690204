using Glintmoor.Engine;
using Glintmoor.Game.Account;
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
        FBHelper.Login((isOk, error, _) => answers.Add($"{isOk} {error}"));
        Name(game, name);
        game.Until(() => answers.Count > 0);
        Assert.Equal(["True NONE"], answers);
        return game;
    }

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
        FBHelper.Logout();
        FBHelper.RequestFriends(Note);
        Reachability.Current.Override = NetworkKind.None;
        FBHelper.RequestFriends(Note);
        Assert.Equal(
            [FB_ERROR_TYPE.NONE, FB_ERROR_TYPE.NONE, FB_ERROR_TYPE.NONE, FB_ERROR_TYPE.NOT_LOGINED, FB_ERROR_TYPE.NOT_REACHABLE],
            ends);
        Assert.False(ScreenLock.IsLock);
    }

    /// <summary>The machine's own account asks for a name until it gets one, and still knows it after a restart.</summary>
    [Fact]
    public void A_machines_account_is_asked_until_it_has_answered()
    {
        string? id = null;
        using var game = Make("--sign-in");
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
        services.Faults.Next(Fault.Lost, "/vuzoduru/Update");
        DataManager.FixMissingClearedLevels(1);
        VuzoduRUPrefs.SetInt("wins", 3);
        VuzoduRUPrefs.Save();
        game.Tick(60 * 20);
        // A value that didn't arrive is sent again with the next one.
        VuzoduRUPrefs.SetString("name", "Wren");
        VuzoduRUPrefs.Save();
        game.Tick(10);
        CloudSaveTests.LoseSave(game);
        game.Press("SyncServer");
        game.Until(static () => VuzoduRUPrefs.IsReady);
        Assert.Equal(3, VuzoduRUPrefs.GetInt("wins", 0));
        Assert.Equal("Wren", VuzoduRUPrefs.GetString("name", ""));
        Assert.Equal(1, VuzoduRUPrefs.GetFloat("other", 1));
    }
}
