/*
 * Plays a team's whole life with two games that share one `GlintmoorServices`, and checks apart
 * from that which realtime paths the chest and rush managers follow. `Open` starts a game on the
 * services' clock, and `MoveTo` later shifts that clock and the games' clocks together, so the
 * steps of the long test depend on their order. A change made in one game reaches the other after
 * some ticks, which is why `Until` stands between an action and the reading of its effect. The
 * second test needs neither services nor ticks: it puts `Ears` in place of the realtime tree,
 * raises the events itself and compares the open paths.
 */
using System.Text.Json.Nodes;
using Glintmoor.Device;
using Glintmoor.Engine;
using Glintmoor.Game.Account.Realtime;
using Glintmoor.Game.Account.Realtime.Drumond;
using Glintmoor.Game.Navigation.Badges;
using Glintmoor.Messages.EntryProtocol;
using Glintmoor.Services;
using Google.FlatBuffers;
using Chest = Glintmoor.Messages.TeamChestProtocol;
using Rush = Glintmoor.Messages.TeamRushProtocol;

namespace Glintmoor.Game.Tests.Account;

/// <summary>Teams of the realtime backend, their chest and their rush. The game makes none of them by itself.</summary>
public sealed class RealtimeTeamTests : IDisposable
{
    /// <summary>
    /// Shared by the games that a test opens, which is how Ada's game comes to see what Bo's does.
    /// </summary>
    readonly GlintmoorServices services;
    /// <summary>
    /// Distance between the real time and the time of the test. The services' `Now` reads it at
    /// each call, so a new value counts at once, and time runs on from there.
    /// </summary>
    TimeSpan later;

    public RealtimeTeamTests() => services = new(new ServicesOptions { Now = () => DateTimeOffset.UtcNow + later });

    public void Dispose() => services.Dispose();

    /// <summary>
    /// These properties look up the instance anew at each use, and the answer belongs to the game
    /// in whose `Run`, `Await` or `Until` they are read. `Own` gives Ada's id in `ada.Run` and Bo's
    /// in `bo.Run`.
    /// </summary>
    static TeamDBController Teams => TeamDBController.Instance;
    static TeamChestManager Chests => TeamChestManager.Instance;
    static TeamRushManager Rushes => TeamRushManager.Instance;
    static string Own => UserIdManager.Instance.GetCurrentUserId()!;

    /// <summary>
    /// Drops the data and keeps the error, so that two answers fit into one list. C# evaluates such
    /// a list from left to right, so the second request meets the state that the first one left.
    /// </summary>
    static DBErrorCode Try(WholeGame game, Func<Task<DBResult>> ask) => game.Await(ask).error;

    // Gives hearts and requests to join a badge. The game itself doesn't.
    sealed class Badged : ITeamDataSource
    {
        /// <summary>
        /// One type serves for hearts and join requests alike; just the path, such as
        /// `team/join_req/…` or `team/send_heart/…`, tells them apart.
        /// </summary>
        static readonly BadgeType type = new(900, "Team");

        public string DefaultUserName => "User";
        public TimerType GetTeamRequestHeartCooltimeTimerType() => TimerTypeImpl.TeamRequestHeartCooltime;
        public BadgeType GetRequestHeartBadgeType() => type;
        public BadgeType GetJoinRequestBadgeType() => type;
        public BadgeType GetSendHeartBadgeType() => type;

        public static bool Has(string path) => BadgeManager.HasBadge(type, path);
    }

    // Opens a game that uses both managers from its start on. The game itself doesn't.
    WholeGame Open()
    {
        // The shift is set before the start, so the game begins at the services' moment. Without
        // it a game opened after `MoveTo` would start in the real present, while the services are
        // already in 2027.
        var game = new WholeGame
        {
            IsOnline = true,
            Services = services,
            BeforeStart = () => World.Current.Clock.Shift = DateTimeOffset.UtcNow + later - World.Current.Clock.Now,
        }.Open();
        game.Until(static () => Teams.InitState == TeamDBController.InitializeState.Initialized && Teams.IsMyUserExist());
        // Reading the two `Instance` properties is the purpose here; the values themselves are
        // thrown away.
        _ = (Chests, Rushes);
        Teams.DataSource = new Badged();
        Teams.FinishTutorial();
        return game;
    }

    // Sets the clock of the services and of all `games`.
    void MoveTo(DateTimeOffset moment, params WholeGame[] games)
    {
        // The services get a new offset from real time, while a game's shift grows by what is
        // missing. A game at Friday 13:05 that moves to Sunday 13:00 gains one day, 23 hours and
        // 55 minutes. Without games, just the services move.
        later = moment - DateTimeOffset.UtcNow;
        foreach (var game in games) game.World.Clock.Shift += moment - game.Now;
    }

    [Fact]
    public void Two_players_live_through_a_team()
    {
        // The rush has to be running at this moment, over two days later and gone from the state
        // three days later. Another date must keep to that.
        var friday = new DateTimeOffset(2027, 3, 5, 13, 0, 0, TimeSpan.Zero);
        // Comes before `Open`, which takes the games' time from `later`.
        MoveTo(friday);
        using var ada = Open();
        using var bo = Open();
        // Both ids are fetched once, because a lambda that runs in Ada's game can't ask for Bo's
        // through `Own`.
        var (adaId, boId) = (ada.Run(static () => Own), bo.Run(static () => Own));

        // Ada founds a team, Bo finds it and asks to join.
        var team = ada.Await(static () => Teams.CreateTeam("Moor Owls", "We hoot", 4, 10, true, 2, Own, 30)).data;
        ada.Until(static () => Teams.HasTeam() && Teams.TeamData.Members.Count == 1);
        // Part of the name in small letters is enough for the search, while the list asked for
        // with 9 stays empty.
        Assert.Equal(team.UId, Assert.Single(bo.Await(static () => Teams.SearchTeam("owls"))).UId);
        Assert.Empty(bo.Await(static () => Teams.GetTeamList(0, 9)));
        Assert.Equal([adaId], ada.Await(() => Teams.GetTeam(team.UId)).data.Members.Keys);
        Assert.Equal(DBErrorCode.NotExistTeamID, ada.Await(static () => Teams.GetTeam("nobody")).error);
        // The 10 given to `CreateTeam` is the bound: level 9 is refused here, and 12 gets as far
        // as a request below.
        Assert.Equal(DBErrorCode.LevelIsNotEnough, Try(bo, () => Teams.JoinTeam(team.UId, Own, 9)));
        Assert.Equal(
            [DBErrorCode.None, DBErrorCode.PendingJoinRequest],
            [Try(bo, () => Teams.JoinTeam(team.UId, Own, 12)), Try(bo, () => Teams.JoinTeam(team.UId, Own, 12))]);
        // Gives the id of the newest line of a kind, but waits just until one exists. If an older
        // line of that kind is still there, it returns that one at once, so callers first wait
        // until the old line is gone or the new one has come.
        string Line(WholeGame game, ChatType type)
        {
            game.Until(() => Teams.Chats?.Exists(c => c.Type == type) == true);
            return game.Run(() => Teams.Chats!.Last(c => c.Type == type).UId);
        }
        // A player who was turned away may ask again.
        var request = Line(ada, ChatType.JoinRequest);
        Assert.True(ada.Run(() => Badged.Has($"team/join_req/{request}")));
        // Bo isn't a member yet and so can't let himself in. The error differs from the
        // `NoAuthority` that he gets later as a member without the lead.
        Assert.Equal(DBErrorCode.UserNotJoinTeam, Try(bo, () => Teams.AcceptJoinRequest(team.UId, request)));
        Assert.Equal(DBErrorCode.None, Try(ada, () => Teams.DeclineJoinRequest(team.UId, request)));
        // The declined request must have left Ada's chat before `Line` looks for the next one, or
        // it could find the old request again.
        ada.Until(() => !Teams.Chats!.Exists(c => c.UId == request));
        Assert.False(ada.Run(static () => Badged.Has("team/join_req")));
        Assert.Equal(DBErrorCode.None, Try(bo, () => Teams.JoinTeam(team.UId, Own, 12)));
        request = Line(ada, ChatType.JoinRequest);
        Assert.Equal(DBErrorCode.None, Try(ada, () => Teams.AcceptJoinRequest(team.UId, request)));

        // An answer that comes right after joining may know the team before the
        // game does. The game must still follow the team's chest and rush.
        bo.Until(() => Teams.MyData.TeamId == team.UId);
        bo.Await(static () => Chests.RequestGetTeamChestState(Own));
        bo.Await(static () => Rushes.RequestGetTeamRushState(Own));
        // The wait above ended as soon as Bo's own record named the team. This one covers the
        // rest, since the steps below read the members and the chat without checking for null.
        bo.Until(static () => Chests.CurrChestInfo.HasData
            && Rushes.RushInfo.TeamInfo.HasData
            && Teams.TeamData.Members.Count == 2
            && Teams.Chats != null);

        // Members write in the chat and send each other hearts.
        Assert.Equal(DBErrorCode.None, bo.Await(() => Teams.SendChatMessage(team.UId, "Bo", Own, "Hoot!")).error);
        ada.Until(() => Teams.Chats!.Exists(c => c.Message == "Hoot!" && c.SenderId == boId));
        var hoot = Line(ada, ChatType.Normal);
        // Bo wrote the line and may not report it; Ada may.
        Assert.Equal(
            [DBErrorCode.NoAuthority, DBErrorCode.None],
            [Try(bo, () => Teams.Report(Own, team.UId, hoot)), Try(ada, () => Teams.Report(Own, team.UId, hoot))]);
        bo.Await(() => Teams.RequestHeart(team.UId, "Bo", Own));
        var heart = Line(ada, ChatType.HeartRequest);
        Assert.Equal(heart, Line(bo, ChatType.HeartRequest));
        // The badge shows for Ada, who can give a heart, and not for Bo, who asked for it.
        Assert.Equal((true, false), (ada.Run(HasHeart), bo.Run(HasHeart)));
        bool HasHeart() => Badged.Has($"team/send_heart/{heart}");
        Assert.Equal(
            [DBErrorCode.None, DBErrorCode.AlreadySendHeart],
            [Try(ada, () => Teams.SendHeart(team.UId, heart, Own)), Try(ada, () => Teams.SendHeart(team.UId, heart, Own))]);
        // No reward yet means waiting on, but `SingleOrDefault` throws if there are two. A second
        // heart that slipped through would therefore fail the test.
        bo.Until(static () => Teams.MyData.Rewards.Values.SingleOrDefault() is { RewardType: RewardType.heart, RewardCount: 1 });
        bo.Until(() => Teams.TeamData.Members[adaId].WeeklyHeartCount == 1);

        bo.Run(() => Teams.UpdateLevel(boId, 31));
        ada.Until(() => Teams.TeamData.Members[boId].Level == 31);

        // Only the leader may edit the team or pass on the lead.
        var edits = new Dictionary<string, object?> { ["desc"] = "We whisper", ["badge"] = 7, ["min_level"] = 3, ["closed"] = false };
        Assert.Equal(
            [DBErrorCode.NoAuthority, DBErrorCode.None],
            [Try(bo, () => Teams.EditTeam(team.UId, Own, edits)), Try(ada, () => Teams.EditTeam(team.UId, Own, edits))]);
        // Bo reads all four edits from his own copy of the team, so this also shows that they
        // reached the other member.
        bo.Until(static () => Teams.TeamData is { Description: "We whisper", BadgeIndex: 7, MinLevel: 3, IsClosed: false });
        Assert.Equal(
            [DBErrorCode.NoAuthority, DBErrorCode.None],
            [Try(bo, () => Teams.PromoteMember(team.UId, Own, boId)), Try(ada, () => Teams.PromoteMember(team.UId, Own, boId))]);
        ada.Until(() => Teams.TeamData.Members[boId].IsLeader && !Teams.TeamData.Members[adaId].IsLeader);
        // Bo hands the lead back, because Ada must be able to kick him further down, and he must
        // be refused there.
        Assert.Equal(DBErrorCode.None, Try(bo, () => Teams.PromoteMember(team.UId, Own, adaId)));

        // Won stars fill the chest, and each member opens it once.
        Assert.Equal((ErrorCode.NotParticipatedEvent, -1), bo.Await(static () => Chests.RequestGetReward(Own)));
        // How many stars the chest needs isn't written here, so the loop plays until it can be
        // opened. Bo wins rounds 0, 3, 6 and so on, Ada the others, so that both have a share.
        for (var win = 0; !ada.Run(static () => Chests.CurrChestInfo.IsOpenableChest); win++)
        {
            // Ends a loop that gets nowhere: after 40 wins, rounds 0 to 39, `win` is 40 and the
            // test fails instead of hanging.
            Assert.True(win < 40);
            (win % 3 == 0 ? bo : ada).Await(static () => CommonAPI.RequestClearStage(Own, 30, 30, 3));
            ada.Tick(30);
        }
        foreach (var game in new[] { ada, bo })
            Assert.Equal(
                [(ErrorCode.None, 0), (ErrorCode.AlreadyReceiveReward, -1)],
                [game.Await(static () => Chests.RequestGetReward(Own)), game.Await(static () => Chests.RequestGetReward(Own))]);
        Assert.True(ada.Run(() => TeamChestManager.GetTeamChestUserStarCount(Chests.CurrChestInfo, boId)) > 0);
        // The opened chest is still the current one; the state marks it as taken by naming the
        // same id twice.
        Assert.True(ada.Run(static () => Chests.State.LastGetChestUId == Chests.State.CurrChestUId));

        // After `Clear` the next answer brings everything back, although the chest and the rush are the same.
        ada.Run(static () =>
        {
            Chests.Clear();
            Rushes.Clear();
        });
        // Asks for the chest's state alone, yet the rush has to come back as well.
        ada.Await(static () => Chests.RequestGetTeamChestState(Own));
        ada.Until(static () => Chests.CurrChestInfo.HasData && Rushes.RushInfo.TeamInfo.HasData);

        // The same stars count in the team rush. A member who is kicked out is no longer part of it.
        ada.Until(() => Rushes.RushInfo.TableInfo.GetRankIndex(team.UId) >= 0 && Rushes.IsEventRemainTime());
        Assert.Equal((ErrorCode.EventStillRunning, -1), ada.Await(static () => Rushes.RequestGetReward(Own)));
        Assert.Equal(DBErrorCode.NoAuthority, Try(bo, () => Teams.KickMember(team.UId, adaId, adaId)));
        Assert.Equal(DBErrorCode.None, Try(ada, () => Teams.KickMember(team.UId, Own, boId)));
        bo.Until(static () => !Teams.HasTeam()
            && Rushes.State.IsExiled
            && !Chests.CurrChestInfo.HasData
            && !Rushes.RushInfo.TeamInfo.HasData);
        // Level 30 is far above the 3 that the team now wants, and the team is open, so the
        // refusal comes from the kick.
        Assert.Equal(DBErrorCode.KickMemberID, Try(bo, () => Teams.JoinTeam(team.UId, Own, 30)));

        // The rush ends, with a prize for the team's place in the table.
        MoveTo(friday.AddDays(2), ada, bo);
        Assert.Equal((ErrorCode.NotParticipatedEvent, -1), bo.Await(static () => Rushes.RequestGetReward(Own)));
        // The clock alone doesn't refresh the rush. The game asks for its state, and the ticks
        // after it give the answer time to arrive.
        ada.Await(static () => Rushes.RequestGetTeamRushState(Own));
        ada.Tick(60);
        // The place is decided by the table of eight teams and not by the test, so it's read first
        // and then compared with the number that comes with the prize.
        var rank = ada.Run(() => Rushes.RushInfo.TableInfo.GetRankIndex(team.UId));
        ada.Run(() =>
        {
            Assert.Equal(8, Rushes.RushInfo.TableInfo.Teams.Count);
            Assert.False(Rushes.IsEventRemainTime());
            Assert.True(Rushes.RushInfo.TeamInfo.IsMemberRewardable(adaId));
        });
        Assert.Equal(
            [(ErrorCode.None, rank), (ErrorCode.AlreadyReceiveReward, -1)],
            [ada.Await(static () => Rushes.RequestGetReward(Own)), ada.Await(static () => Rushes.RequestGetReward(Own))]);
        MoveTo(friday.AddDays(3), ada, bo);
        ada.Await(static () => Rushes.RequestGetTeamRushState(Own));
        Assert.False(ada.Run(static () => Rushes.State.HasData || Rushes.RushInfo.TableInfo.HasData));

        // The team ends when its last member leaves.
        Assert.Equal(DBErrorCode.None, Try(ada, () => Teams.LeaveTeam(team.UId, Own)));
        ada.Until(static () => !Teams.HasTeam());
        Assert.Empty(bo.Await(static () => Teams.SearchTeam("owls")));

        // After `RemoveTeam` no member has the team any more.
        var second = ada.Await(static () => Teams.CreateTeam("Moor Foxes", "", 1, 0, false, 2, Own, 30)).data.UId;
        ada.Until(static () => Teams.HasTeam());
        // Proves that the search finds the team now; otherwise the empty answer at the end would
        // show nothing.
        Assert.Single(bo.Await(static () => Teams.SearchTeam("foxes")));
        ada.Await(async () => { await Teams.RemoveTeam(second); return true; });
        ada.Until(static () => !Teams.HasTeam());
        Assert.Empty(bo.Await(static () => Teams.SearchTeam("foxes")));
    }

    // Only notes at which paths the managers listen.
    sealed class Ears : IRealtimeTree
    {
        /// <summary>
        /// Holds paths without the kind of event, so one `Unlisten` closes a path however often it
        /// was listened to.
        /// </summary>
        public readonly HashSet<string> Open = [];
        /// <summary>
        /// The listener that was added last, so that a test can send it a value as if the tree had
        /// changed.
        /// </summary>
        public Action<DataSnapshot>? Last;
        public string Url { get; set; } = "";
        /// <summary>
        /// Whatever is asked for is there, and the task is already complete, so a caller that
        /// awaits it goes on without a tick.
        /// </summary>
        public Task<DataSnapshot> Get(string path) => Task.FromResult(new DataSnapshot("", new JsonObject { ["uid"] = "there" }));
        public Task Set(string path, JsonNode? value) => Task.CompletedTask;
        /// <summary>
        /// Doesn't call `change`; the answer is the same as that of `Get`.
        /// </summary>
        public Task<DataSnapshot> Change(string path, Func<JsonNode?, JsonNode?> change) => Get(path);
        public Task RemoveOnDisconnect(string path) => Task.CompletedTask;
        public void Listen(string path, TreeEvent kind, Action<DataSnapshot> listener) => (Last, _) = (listener, Open.Add(path));
        public void Unlisten(string path, TreeEvent kind, Action<DataSnapshot> listener) => Open.Remove(path);
    }

    [Fact]
    public void Whatever_changes_the_right_team_is_followed()
    {
        using var world = new World();
        world.Run(static () =>
        {
            var ears = new Ears();
            // Set before the managers are first read, so that they find these ears from the
            // beginning.
            RealtimeTree.Current = ears;
            _ = (Chests, Rushes);
            // Tells both managers the same season, as an answer from the cloud would. An empty id
            // means that there is none.
            void Season(string id)
            {
                var chest = Read(b => Chest.TeamChestState.CreateTeamChestState(b, CurrChestUIdOffset: b.CreateString(id)).Value);
                CloudFunctions.InvokeTeamChestStateChanged(Chest.TeamChestState.GetRootAsTeamChestState(chest));
                var rush = Read(b => Rush.TeamRushState.CreateTeamRushState(b, b.CreateString(id)).Value);
                CloudFunctions.InvokeTeamRushStateChanged(Rush.TeamRushState.GetRootAsTeamRushState(rush));
            }
            static ByteBuffer Read(Func<FlatBufferBuilder, int> make)
            {
                // FlatBuffers wants a string written before its table is begun. The callers keep
                // to that, as `CreateString` is evaluated as an argument before the table's own
                // method runs.
                var builder = new FlatBufferBuilder(64);
                builder.Finish(make(builder));
                return new ByteBuffer(builder.SizedByteArray());
            }
            void Join(string team) => TeamDBController.OnMyDataValueChanged.InvokeImmediately(new User { TeamId = team }, new Team());
            // Compares the whole set, so a path left open fails as much as a missing one.
            // `one/owls` stands for `team_chest_tables/one/owls` and
            // `team_rush_team_infos/one/owls`; no place at all means that nothing may be open.
            // Both sides are sorted because a set has no order.
            void Follows(params string[] places) => Assert.Equal(
                places.SelectMany(static p => new[] { "team_chest_tables/" + p, "team_rush_team_infos/" + p }).Order(),
                ears.Open.Order());

            // Here the team is known before the season, and further down `three` comes before the
            // team. Either order must lead to the same paths.
            Join("owls");
            Season("one");
            Follows("one/owls");
            Season("");
            Follows();
            // The player joins another team between two seasons.
            Join("foxes");
            Season("two");
            Follows("two/foxes");
            Join("");
            Follows();
            Season("three");
            Join("owls");
            Follows("three/owls");
            // After `Clear` nothing is followed if the next answer names no season, not even the race's table.
            ears.Last!(new("rush_table_id", "eight"));
            // The season comes from the state and `eight` from the value just sent. This path
            // belongs to neither pair that `Follows` builds, so the last check also proves that it
            // was closed.
            Assert.Contains("team_rush_tables/three/eight", ears.Open);
            Chests.Clear();
            Rushes.Clear();
            Season("");
            Follows();
        });
    }
}
