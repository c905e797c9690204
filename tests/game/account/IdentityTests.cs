using Glintmoor.Engine;
using Glintmoor.Engine.Ui;
using Glintmoor.Game.Account;
using Glintmoor.Game.Data;
using static Glintmoor.Game.Tests.Account.Households;

namespace Glintmoor.Game.Tests.Account;

/// What hangs on who the player is elsewhere.
public sealed class IdentityTests : IDisposable
{
    readonly Households games = new();

    public void Dispose() => games.Dispose();

    static void Name(World world, string? name)
    {
        Until(world, static () => World.Current.Root.GetAllInChildren<TextField>().Any(static f => f.IsActive));
        world.Run(() => World.Current.Root.GetInChildren<TextField>()!.Text = name ?? "");
        Press(world, name == null ? "CloseSignIn" : "SignInOK");
    }

    World SignedIn(string player, string name)
    {
        var world = games.Open(player, "--sign-in");
        Until(world, static () => IsIn("PlayPage"));
        List<string> answers = [];
        world.Run(() => FBHelper.Login((isOk, error, _) => answers.Add($"{isOk} {error}")));
        Name(world, name);
        Until(world, () => answers.Count > 0);
        Assert.Equal(["True NONE"], answers);
        return world;
    }

    [Fact]
    public void Friends_are_those_who_have_signed_in_at_the_same_place()
    {
        using (SignedIn("ada", "Ada")) { }
        using var world = SignedIn("bo", "Bo");
        List<FB_ERROR_TYPE> ends = [];
        void Note(bool isOk, FB_ERROR_TYPE error, string? text) => ends.Add(error);
        world.Run(() =>
        {
            FBHelper.RequestProfile(Note);
            FBHelper.RequestFriends(Note);
            FBHelper.SendPresent(["somebody"], Note);
        });
        Until(world, () => ends.Count == 3);
        Assert.Equal(("Bo", "Ada"), world.Run(static () => (FBHelper.Me!.Name, FBHelper.Friends.Single().Name)));
        world.Run(() =>
        {
            FBHelper.Logout();
            FBHelper.RequestFriends(Note);
            Reachability.Current.Override = NetworkKind.None;
            FBHelper.RequestFriends(Note);
        });
        Assert.Equal(
            [FB_ERROR_TYPE.NONE, FB_ERROR_TYPE.NONE, FB_ERROR_TYPE.NONE, FB_ERROR_TYPE.NOT_LOGINED, FB_ERROR_TYPE.NOT_REACHABLE],
            ends);
        Assert.False(world.Run(static () => ScreenLock.IsLock));
    }

    /// The machine's own account: it's asked once, and what it said outlives the program.
    [Fact]
    public void A_machines_account_is_asked_until_it_has_answered()
    {
        string? id = null;
        foreach (var name in new[] { null, "Wren", "" })
        {
            using var world = games.Open("ada", "--sign-in");
            Until(world, static () => IsIn("PlayPage"));
            List<bool> answers = [];
            world.Run(() => TorvaneHelper.GetLoginBridge(LoginBridge.TYPE.GOOGLE)!.Login(answers.Add));
            if (name != "") Name(world, name);
            Until(world, () => answers.Count > 0);
            Assert.Equal([name != null], answers);
            var known = world.Run(static () => TorvaneHelper.GetLoginBridge(LoginBridge.TYPE.GOOGLE)!.UniqueId);
            if (name == "") Assert.Equal(id, known);
            id = known;
            if (name == "") world.Run(static () => TorvaneHelper.GetLoginBridge(LoginBridge.TYPE.GOOGLE)!.Logout());
            if (name == "") Assert.Null(world.Run(static () => TorvaneHelper.GetLoginBridge(LoginBridge.TYPE.GOOGLE)!.UniqueId));
        }
    }

    [Fact]
    public void Single_values_follow_the_account()
    {
        using (var world = games.Open("ada"))
        {
            Until(world, static () => VuzoduRUPrefs.IsReady);
            games.Services.Faults.Next(Services.Fault.Lost, "/vuzoduru/Update");
            world.Run(static () =>
            {
                DataManager.FixMissingClearedLevels(1);
                VuzoduRUPrefs.SetInt("wins", 3);
                VuzoduRUPrefs.Save();
            });
            world.Tick(60 * 20);
            // What didn't arrive goes along with the next one.
            world.Run(static () =>
            {
                VuzoduRUPrefs.SetString("name", "Wren");
                VuzoduRUPrefs.Save();
            });
            world.Tick(10);
        }
        foreach (var file in Directory.GetFiles(Path.Combine(games.Home, "ada"), "preferences.json*")) File.Delete(file);
        using (var world = games.Open("ada"))
        {
            Press(world, "SyncServer");
            Until(world, static () => VuzoduRUPrefs.IsReady);
            Assert.Equal((3, "Wren", 1f), world.Run(
                static () => (VuzoduRUPrefs.GetInt("wins", 0), VuzoduRUPrefs.GetString("name", ""), VuzoduRUPrefs.GetFloat("other", 1))));
        }
    }
}
