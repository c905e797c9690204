using Glintmoor.Device;
using Glintmoor.Engine;
using Glintmoor.Game.Account.Realtime;
using Glintmoor.Game.Account.Realtime.Drumond;
using Glintmoor.Services;
using Glintmoor.Services.People;
using static Glintmoor.Game.Tests.Account.Households;

namespace Glintmoor.Game.Tests.Account;

/// The player as others know him.
public sealed class PlayerTests : IDisposable
{
    readonly Households games = new();

    public void Dispose() => games.Dispose();

    static TeamDBController Players => TeamDBController.Instance;
    static bool IsKnown() => Players.InitState == TeamDBController.InitializeState.Initialized && Players.IsMyUserExist();

    static T Run<T>(World world, Func<Task<T>> ask)
    {
        var answer = world.Run(ask);
        Until(world, () => answer.IsCompleted);
        return answer.Result;
    }

    [Fact]
    public void A_new_name_reaches_the_players_other_game_at_once()
    {
        using var first = games.Open("ada");
        Until(first, IsKnown);
        var id = first.Run(static () => UserIdManager.Instance.GetCurrentUserId()!);
        first.Run(static () => Preferences.Flush());

        using var second = games.Open("ada-too", before: () => Preferences.SetString("Qarn_Drumond_UserId", id));
        Until(second, IsKnown);
        List<string> heard = [];
        second.Run(() =>
        {
            // One that fails keeps nobody from the news.
            TeamDBController.OnMyDataValueChanged.AddListener(static (_, _) => throw new InvalidOperationException("meant"));
            TeamDBController.OnMyDataValueChanged.AddListener((user, _) => heard.Add(user.Name));
        });

        Assert.Equal(DBErrorCode.None, Run(first, () => Players.ChangeName(id, "Wren")).error);
        var ticks = 0;
        for (; ticks < 2 * Clock.TicksPerSecond && second.Run(static () => Players.MyData.Name) != "Wren"; ticks++) second.Tick();
        Assert.Equal(("Wren", 1), second.Run(static () => (Players.MyData.Name, Players.MyData.NameChangeCount)));
        second.Tick(90);
        Assert.Equal(["Wren"], heard.Distinct());
        Assert.Equal(["Wren", ""], Run(first, () => Players.GetUsers([id, "nobody"]))!.Select(static u => u!.Value.Name));
        Assert.Equal(DBErrorCode.NotExistUserID, Run(second, () => Players.GetUser("nobody")).error);
    }

    /// Whoever stands beside him in a table has a name, and mostly a team.
    [Fact]
    public void Every_invented_player_is_known()
    {
        using var world = games.Open("ada");
        Until(world, IsKnown);
        string[] ids = [.. new Rivals(new ServicesOptions().Seed).All.Select(static r => r.Id)];
        var users = Run(world, () => Players.GetUsers(ids))!.Select(static u => u!.Value).ToArray();
        Assert.Equal(ids, users.Select(static u => u.UId));
        Assert.All(users, static u => Assert.True(u.Name.Length > 0 && u.TeamId.Length > 0 == u.TeamName.Length > 0));
        Assert.True(users.Count(static u => u.TeamId.Length > 0) > ids.Length / 2);
        Assert.Equal(DBErrorCode.AlreadyExistUID, Run(world, () => Players.CreateUser(ids[7], "Mallory")).error);
    }

    [Fact]
    public void What_was_to_go_with_a_game_goes_when_its_killed()
    {
        using var watching = games.Open("ada");
        Until(watching, IsKnown);
        List<string> gone = [];
        watching.Run(() => RealtimeTree.Current.Listen("there", TreeEvent.ChildRemoved, child => gone.Add(child.Key)));
        using (var other = games.Open("bo"))
        {
            Until(other, IsKnown);
            Run(other, static async () =>
            {
                await RealtimeTree.Current.Set("there/bo", true);
                await RealtimeTree.Current.Set("there/stays", true);
                await RealtimeTree.Current.RemoveOnDisconnect("there/bo");
                return true;
            });
            watching.Tick(60);
            Assert.Empty(gone);
        }
        games.Later = TimeSpan.FromSeconds(10);
        watching.Tick(60);
        Assert.Equal(["bo"], gone);
    }

    /// However the backend fails, the game goes on, and finds the player later.
    [Theory]
    [InlineData(Fault.Refused)]
    [InlineData(Fault.Damaged)]
    [InlineData(Fault.Failed)]
    public void A_start_that_fails_is_tried_again(Fault fault)
    {
        games.Services.Faults.Next(fault, "/functions/app_v5/entry", times: 4);
        games.Services.Faults.Next(fault, "/realtime/read", times: 1);
        using var world = games.Open("ada");
        List<LogLine> errors = [];
        world.Run(() => Log.Written += line => { if (line.Kind is LogKind.Error or LogKind.Exception) errors.Add(line); });
        world.Tick(60 * 20);
        Until(world, IsKnown);
        Assert.Empty(errors);
    }
}
