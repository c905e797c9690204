using Glintmoor.Engine;
using Glintmoor.Game.Account;
using Glintmoor.Game.Data;
using Glintmoor.Services;
using static Glintmoor.Game.Tests.Account.Households;

namespace Glintmoor.Game.Tests.Account;

public sealed class AccountTests : IDisposable
{
    readonly Households games = new();

    public void Dispose() => games.Dispose();

    static bool HasEnded() => TorvaneHelper.IsInitFinished;

    /// Whatever the account service does, the player plays on, and the next start finds the account again.
    [Theory]
    [InlineData(Fault.Refused)]
    [InlineData(Fault.Lost)]
    [InlineData(Fault.Damaged)]
    [InlineData(Fault.Failed)]
    [InlineData(Fault.Expired)]
    public void A_login_that_fails_costs_nothing(Fault fault)
    {
        string? id;
        using (var world = games.Open("ada"))
        {
            Until(world, static () => TorvaneHelper.IsReady);
            id = world.Run(static () => TorvaneHelper.UserId);
        }
        games.Services.Faults.Next(fault, "/torvane");
        using (var world = games.Open("ada"))
        {
            List<string> errors = [];
            world.Run(() => Log.Written += line => { if (line.Kind is LogKind.Error or LogKind.Exception) errors.Add(line.Text); });
            Until(world, static () => IsIn("PlayPage"));
            Until(world, HasEnded);
            Assert.Equal(LoginState.Disconnected, world.Run(static () => TorvaneHelper.CurrentState));
            Assert.False(world.Run(static () => TorvaneHelper.WaitReady().Result));
            Assert.Empty(errors);
        }
        using (var world = games.Open("ada"))
        {
            Until(world, static () => TorvaneHelper.IsReady);
            Assert.Equal(id, world.Run(static () => TorvaneHelper.UserId));
        }
    }

    [Fact]
    public void Who_deletes_the_account_that_two_games_share_ends_both()
    {
        foreach (var player in new[] { "ada", "bo" })
        {
            using var world = games.Open(player, "--sign-in");
            Until(world, static () => FennickHelper.IsSyncInitialized);
            world.Run(() =>
            {
                DataManager.FixMissingClearedLevels(player == "ada" ? 3 : 1);
                PageManager.Change("LevelPage");
            });
            CloudSaveTests.SignIn(world, "Wren");
            if (player == "bo") Press(world, "SyncServer");
            Press(world, "OK");
        }
        using (var world = games.Open("ada", "--sign-in"))
        {
            Until(world, static () => FennickHelper.IsSyncInitialized && IsIn("LevelPage"));
            var deleted = world.Run(UserDataDeleteHelper.ProcessDeleteAccount);
            Until(world, () => deleted.IsCompleted);
            Assert.Equal(ErrorReason.Ok, deleted.Result);
        }
        // He starts anew, and nothing is left of what was.
        using (var world = games.Open("ada", "--sign-in"))
        {
            Until(world, static () => IsIn("PlayPage"));
            Assert.Equal((0, false), world.Run(static () => (Root.Data!.TotalClearedLevelCount, TorvaneHelper.IsSocialLoggedIn)));
        }
        using (var world = games.Open("bo", "--sign-in"))
        {
            Press(world, "Quit Game");
            Assert.Equal(3, world.Run(static () => Root.Data!.TotalClearedLevelCount));
        }
        using (var world = games.Open("bo", "--sign-in"))
        {
            Until(world, static () => IsIn("PlayPage"));
            Assert.Equal(0, world.Run(static () => Root.Data!.TotalClearedLevelCount));
        }
    }

    /// Nobody can sign in there any more: the link is dropped, the account stays.
    [Fact]
    public void A_place_to_sign_in_that_is_gone_keeps_nobody_waiting()
    {
        using (var world = games.Open("ada"))
        {
            Until(world, static () => TorvaneHelper.IsReady);
            world.Run(static () => TorvaneHelper.LoggedInType = LoginBridge.TYPE.APPLE);
        }
        using (var world = games.Open("ada"))
        {
            Until(world, static () => TorvaneHelper.IsReady);
            Assert.False(world.Run(static () => TorvaneHelper.IsSocialLoggedIn));
        }
    }
}
