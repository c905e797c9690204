/*
 * Checks how a player is seen from outside: names that travel to another game, ids that are
 * migrated, entries that vanish with a game, and starts and deletions during which the backend
 * fails. Games from `Open` share the services of the test object, and a test waits for `IsKnown`
 * before it relies on the player's entry. With two games open, code meant for one of them goes
 * through its `Run` or `Await`. The migration test talks to `Registry` in place of the services'
 * network.
 */
using System.Net;
using Glintmoor.Device;
using Glintmoor.Engine;
using Glintmoor.Game.Account;
using Glintmoor.Game.Account.Realtime;
using Glintmoor.Game.Account.Realtime.Drumond;
using Glintmoor.Game.Tests.Data;
using Glintmoor.Messages.Maintain;
using Glintmoor.Services;
using Glintmoor.Services.People;
using Google.FlatBuffers;

namespace Glintmoor.Game.Tests.Account;

/// <summary>The player as other players know them.</summary>
public sealed class PlayerTests : IDisposable
{
    readonly GlintmoorServices services;
    /// <summary>
    /// Added to the services' clock at each reading, so a test can move time while games run.
    /// </summary>
    TimeSpan later;

    public PlayerTests() => services = new(new ServicesOptions { Now = () => DateTimeOffset.UtcNow + later });

    public void Dispose() => services.Dispose();

    WholeGame Open() => new WholeGame { IsOnline = true, Services = services }.Open();

    static TeamDBController Players => TeamDBController.Instance;
    static bool IsKnown() => Players.InitState == TeamDBController.InitializeState.Initialized && Players.IsMyUserExist();

    [Fact]
    public void A_new_name_reaches_the_players_other_game_at_once()
    {
        using var first = Open();
        first.Until(IsKnown);
        var id = first.Run(static () => UserIdManager.Instance.GetCurrentUserId()!);
        first.Run(static () => Preferences.Flush());

        // Stores the first player's id before the start, so the second game opens as the same user
        // rather than as a new one.
        using var second = new WholeGame
        {
            IsOnline = true,
            Services = services,
            BeforeStart = () => Preferences.SetString("Qarn_Drumond_UserId", id),
        }.Open();
        second.Until(IsKnown);
        List<string> heard = [];
        second.Run(() =>
        {
            // A listener that throws must not keep the next one from being called.
            TeamDBController.OnMyDataValueChanged.AddListener(static (_, _) => throw new InvalidOperationException("meant"));
            TeamDBController.OnMyDataValueChanged.AddListener((user, _) => heard.Add(user.Name));
        });

        Assert.Equal(DBErrorCode.None, first.Await(() => Players.ChangeName(id, "Wren")).error);
        var ticks = 0;
        // "At once" means within two seconds of game time. The loop ends early when the name is
        // there, and the comparison below fails if it isn't.
        for (; ticks < 2 * Clock.TicksPerSecond && second.Run(static () => Players.MyData.Name) != "Wren"; ticks++) second.Tick();
        Assert.Equal(("Wren", 1), second.Run(static () => (Players.MyData.Name, Players.MyData.NameChangeCount)));
        second.Tick(90);
        Assert.Equal(["Wren"], heard.Distinct());
        // `GetUsers` keeps the order of the question and gives an entry with an empty name for an
        // unknown id; `GetUser` reports `NotExistUserID` instead.
        Assert.Equal(["Wren", ""], first.Await(() => Players.GetUsers([id, "nobody"]))!.Select(static u => u!.Value.Name));
        Assert.Equal(DBErrorCode.NotExistUserID, second.Await(() => Players.GetUser("nobody")).error);

        // The game tries five times.
        foreach (var (failures, end) in new[] { (4, DBErrorCode.None), (5, DBErrorCode.TransactionFail) })
        {
            // Four failures leave the fifth attempt to succeed, five use up all attempts. The
            // counts are exact, so that no fault is left over for what follows.
            services.Faults.Next(Fault.Failed, "/realtime/read", failures);
            Assert.Equal(end, first.Await(() => Players.ChangeName(id, "Owl")).error);
        }
    }

    // Confirms a new id for each old one, or fails.
    sealed class Registry(bool isWell) : HttpMessageHandler
    {
        /// <summary>
        /// Stays null when no request comes, which is what an id that already ends in `_qarnuid`
        /// must lead to.
        /// </summary>
        public string? Asked { get; private set; }

        protected override async Task<HttpResponseMessage> SendAsync(HttpRequestMessage request, CancellationToken cancellation)
        {
            var question = Crypto.DecryptBinaryWithAES(await request.Content!.ReadAsByteArrayAsync(cancellation));
            Asked = MigrationUserIdReq.GetRootAsMigrationUserIdReq(new ByteBuffer(question)).CurrentUserId;
            var reply = new FlatBufferBuilder(64);
            // The string is built as an argument and so before the table is begun; FlatBuffers
            // doesn't allow a string to be created inside an open table.
            reply.Finish(MigrationUserIdResp.CreateMigrationUserIdResp(reply, true, reply.CreateString("new_qarnuid")).Value);
            return new(isWell ? HttpStatusCode.OK : HttpStatusCode.BadGateway)
            {
                Content = new ByteArrayContent(isWell ? Crypto.EncryptBinaryWithAES(reply.SizedByteArray()) : []),
            };
        }
    }

    /// <summary>`older` and `present` are the ids that two older versions have stored.</summary>
    [Theory]
    [InlineData("123", "45", true, "123", "new_qarnuid")]
    [InlineData("123", "45", false, "123", "123")]
    [InlineData("", "45", true, "45", "new_qarnuid")]
    [InlineData("", "45_qarnuid", true, null, "45_qarnuid")]
    public void An_old_id_stays_until_a_new_one_is_confirmed(string older, string present, bool isWell, string? asked, string kept)
    {
        var registry = new Registry(isWell);
        using var world = new World(new WorldOptions { Net = registry, Services = services.Settings });
        world.Run(() =>
        {
            Preferences.SetString("Zelk_UserID", older);
            Preferences.SetString("Qarn_Drumond_UserId", present);
            MigrationHelper.SetUrl("https://ids.example/");
            Assert.Equal(kept == "new_qarnuid", world.Finish(MigrationHelper.MigrateUserId("", false)));
            // With `123` and `45` stored, the older key wins: `123` is asked about, and it
            // replaces `45` even when the registry fails. An empty older id leaves `45` to be
            // asked about.
            Assert.Equal((asked, kept), (registry.Asked, Preferences.GetString("Qarn_Drumond_UserId")));
        });
    }

    /// <summary>Every invented player in a table has a name, and most have a team.</summary>
    [Fact]
    public void Every_invented_player_is_known()
    {
        using var game = Open();
        game.Until(IsKnown);
        // The constructor gives the services no seed of their own, so the default one yields the
        // same invented players here.
        string[] ids = [.. new Rivals(new ServicesOptions().Seed).All.Select(static r => r.Id)];
        var users = game.Await(() => Players.GetUsers(ids))!.Select(static u => u!.Value).ToArray();
        Assert.Equal(ids, users.Select(static u => u.UId));
        // Reads as: the name isn't empty, and team id and team name are either both there or both
        // missing.
        Assert.All(users, static u => Assert.True(u.Name.Length > 0 && u.TeamId.Length > 0 == u.TeamName.Length > 0));
        Assert.True(users.Count(static u => u.TeamId.Length > 0) > ids.Length / 2);
        Assert.Equal(DBErrorCode.AlreadyExistUID, game.Await(() => Players.CreateUser(ids[7], "Mallory")).error);
    }

    [Fact]
    public void What_was_to_go_with_a_game_goes_when_its_killed()
    {
        using var watching = Open();
        watching.Until(IsKnown);
        List<string> gone = [];
        watching.Run(() => RealtimeTree.Current.Listen("there", TreeEvent.ChildRemoved, child => gone.Add(child.Key)));
        using (var other = Open())
        {
            other.Until(IsKnown);
            other.Await(static async () =>
            {
                await RealtimeTree.Current.Set("there/bo", true);
                await RealtimeTree.Current.Set("there/stays", true);
                // Only `bo` is marked for removal; `stays` is the control that must outlive the
                // game.
                await RealtimeTree.Current.RemoveOnDisconnect("there/bo");
                return true;
            });
            watching.Tick(60);
            Assert.Empty(gone);
        }
        // Ten seconds pass for the services at one stroke, so that they can notice the lost game
        // without a real wait.
        later = TimeSpan.FromSeconds(10);
        watching.Tick(60);
        Assert.Equal(["bo"], gone);
    }

    /// <summary>However the backend fails, the game goes on, and finds the player later.</summary>
    [Theory]
    [InlineData(Fault.Refused)]
    [InlineData(Fault.Damaged)]
    [InlineData(Fault.Failed)]
    public void A_start_that_fails_is_tried_again(Fault fault)
    {
        // Queued before the start, so the first calls meet them. The faults are counted, and later
        // attempts get through.
        services.Faults.Next(fault, "/functions/app_v5/entry", times: 4);
        services.Faults.Next(fault, "/realtime/read", times: 1);
        using var game = Open();
        game.Tick(60 * 20);
        game.Until(IsKnown);
        Assert.Empty(game.Errors);
    }

    /// <summary>The player reads that the deletion failed, and other players still see them as before.</summary>
    [Fact]
    public void A_deletion_that_fails_halfway_leaves_him_among_the_others()
    {
        using var game = Open();
        game.Until(IsKnown);
        // A damaged answer ends in the game's own text as the reason; further down, the message of
        // an exception from an added deletion step becomes the reason word for word. Both times
        // the player must be known again afterwards.
        services.Faults.Next(Fault.Damaged, "/functions/app_v5/entry");
        Assert.Equal("fail to delete drumond userinfo", game.Await(UserDataDeleteHelper.ProcessDeleteAccount).reason);
        game.Until(IsKnown);
        UserDataDeleteHelper.Services.Add(static _ => throw new IOException("Nobody answers"));
        Assert.Equal("Nobody answers", game.Await(UserDataDeleteHelper.ProcessDeleteAccount).reason);
        game.Until(IsKnown);
        Assert.Empty(game.Errors);
    }
}
