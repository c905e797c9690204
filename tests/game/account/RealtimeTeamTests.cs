using System.Text.Json.Nodes;
using Glintmoor.Device;
using Glintmoor.Engine;
using Glintmoor.Game.Account.Realtime;
using Glintmoor.Game.Account.Realtime.Drumond;
using Glintmoor.Messages.EntryProtocol;
using Google.FlatBuffers;
using static Glintmoor.Game.Tests.Account.Households;
using Chest = Glintmoor.Messages.TeamChestProtocol;
using Rush = Glintmoor.Messages.TeamRushProtocol;

namespace Glintmoor.Game.Tests.Account;

/// Teams of the realtime backend, their chest and their rush. The game makes none of them by itself.
public sealed class RealtimeTeamTests : IDisposable
{
    readonly Households games = new();

    public void Dispose() => games.Dispose();

    static TeamDBController Teams => TeamDBController.Instance;
    static TeamChestManager Chests => TeamChestManager.Instance;
    static TeamRushManager Rushes => TeamRushManager.Instance;
    static string Own => UserIdManager.Instance.GetCurrentUserId()!;

    static T Do<T>(World world, Func<Task<T>> ask)
    {
        var answer = world.Run(ask);
        Until(world, () => answer.IsCompleted);
        return answer.Result;
    }

    static DBErrorCode Try(World world, Func<Task<DBResult>> ask) => Do(world, ask).error;

    /// A game from its start on, in which somebody uses the two managers.
    World Open(string player)
    {
        var world = games.Open(player,
            before: () => World.Current.Clock.Shift = DateTimeOffset.UtcNow + games.Later - World.Current.Clock.Now);
        Until(world, static () => Teams.InitState == TeamDBController.InitializeState.Initialized && Teams.IsMyUserExist());
        world.Run(static () => (Chests, Rushes));
        return world;
    }

    /// For services and games alike.
    void MoveTo(DateTimeOffset moment, params World[] worlds)
    {
        games.Later = moment - DateTimeOffset.UtcNow;
        foreach (var world in worlds) world.Clock.Shift += moment - world.Clock.Now;
    }

    [Fact]
    public void Two_players_live_through_a_team()
    {
        var friday = new DateTimeOffset(2027, 3, 5, 13, 0, 0, TimeSpan.Zero);
        MoveTo(friday);
        using var ada = Open("ada");
        using var bo = Open("bo");
        var (adaId, boId) = (ada.Run(static () => Own), bo.Run(static () => Own));

        // Founded, found, asked, accepted.
        var team = Do(ada, static () => Teams.CreateTeam("Moor Owls", "We hoot", 4, 10, true, 2, Own, 30)).data;
        Until(ada, static () => Teams.HasTeam() && Teams.TeamData.Members.Count == 1);
        Assert.Equal(team.UId, Assert.Single(Do(bo, static () => Teams.SearchTeam("owls"))).UId);
        Assert.Empty(Do(bo, static () => Teams.GetTeamList(0, 9)));
        Assert.Equal(DBErrorCode.LevelIsNotEnough, Try(bo, () => Teams.JoinTeam(team.UId, Own, 9)));
        Assert.Equal(
            [DBErrorCode.None, DBErrorCode.PendingJoinRequest],
            [Try(bo, () => Teams.JoinTeam(team.UId, Own, 12)), Try(bo, () => Teams.JoinTeam(team.UId, Own, 12))]);
        string Line(World world, ChatType type)
        {
            Until(world, () => Teams.Chats?.Exists(c => c.Type == type) == true);
            return world.Run(() => Teams.Chats!.Last(c => c.Type == type).UId);
        }
        // Who was turned away may ask again.
        var request = Line(ada, ChatType.JoinRequest);
        Assert.Equal(DBErrorCode.UserNotJoinTeam, Try(bo, () => Teams.AcceptJoinRequest(team.UId, request)));
        Assert.Equal(DBErrorCode.None, Try(ada, () => Teams.DeclineJoinRequest(team.UId, request)));
        Until(ada, () => !Teams.Chats!.Exists(c => c.UId == request));
        Assert.Equal(DBErrorCode.None, Try(bo, () => Teams.JoinTeam(team.UId, Own, 12)));
        request = Line(ada, ChatType.JoinRequest);
        Assert.Equal(DBErrorCode.None, Try(ada, () => Teams.AcceptJoinRequest(team.UId, request)));

        // What any answer tells in the first moment after joining doesn't keep him from hearing more.
        Until(bo, () => Teams.MyData.TeamId == team.UId);
        Do(bo, static () => Chests.RequestGetTeamChestState(Own));
        Do(bo, static () => Rushes.RequestGetTeamRushState(Own));
        Until(bo, static () => Chests.CurrChestInfo.HasData
            && Rushes.RushInfo.TeamInfo.HasData && Teams.TeamData.Members.Count == 2 && Teams.Chats != null);

        // Talk and hearts.
        Assert.Equal(DBErrorCode.None, Do(bo, () => Teams.SendChatMessage(team.UId, "Bo", Own, "Hoot!")).error);
        Until(ada, () => Teams.Chats!.Exists(c => c.Message == "Hoot!" && c.SenderId == boId));
        var hoot = Line(ada, ChatType.Normal);
        Assert.Equal(
            [DBErrorCode.NoAuthority, DBErrorCode.None],
            [Try(bo, () => Teams.Report(Own, team.UId, hoot)), Try(ada, () => Teams.Report(Own, team.UId, hoot))]);
        Do(bo, () => Teams.RequestHeart(team.UId, "Bo", Own));
        var heart = Line(ada, ChatType.HeartRequest);
        Assert.Equal(
            [DBErrorCode.None, DBErrorCode.AlreadySendHeart],
            [Try(ada, () => Teams.SendHeart(team.UId, heart, Own)), Try(ada, () => Teams.SendHeart(team.UId, heart, Own))]);
        Until(bo, static () => Teams.MyData.Rewards.Values.SingleOrDefault() is { RewardType: RewardType.heart, RewardCount: 1 });
        Until(bo, () => Teams.TeamData.Members[adaId].WeeklyHeartCount == 1);

        // Only the leader changes it, whoever that is.
        var edits = new Dictionary<string, object?> { ["desc"] = "We whisper", ["badge"] = 7, ["min_level"] = 3, ["closed"] = false };
        Assert.Equal(
            [DBErrorCode.NoAuthority, DBErrorCode.None],
            [Try(bo, () => Teams.EditTeam(team.UId, Own, edits)), Try(ada, () => Teams.EditTeam(team.UId, Own, edits))]);
        Until(bo, static () => Teams.TeamData is { Description: "We whisper", BadgeIndex: 7, MinLevel: 3, IsClosed: false });
        Assert.Equal(
            [DBErrorCode.NoAuthority, DBErrorCode.None],
            [Try(bo, () => Teams.PromoteMember(team.UId, Own, boId)), Try(ada, () => Teams.PromoteMember(team.UId, Own, boId))]);
        Until(ada, () => Teams.TeamData.Members[boId].IsLeader && !Teams.TeamData.Members[adaId].IsLeader);
        Assert.Equal(DBErrorCode.None, Try(bo, () => Teams.PromoteMember(team.UId, Own, adaId)));

        // Stars fill the chest, and each opens it once.
        Assert.Equal((ErrorCode.NotParticipatedEvent, -1), Do(bo, static () => Chests.RequestGetReward(Own)));
        for (var win = 0; !ada.Run(static () => Chests.CurrChestInfo.IsOpenableChest); win++)
        {
            Assert.True(win < 40);
            Do(win % 3 == 0 ? bo : ada, static () => CommonAPI.RequestClearStage(Own, 30, 30, 3));
            ada.Tick(30);
        }
        foreach (var world in new[] { ada, bo })
            Assert.Equal(
                [(ErrorCode.None, 0), (ErrorCode.AlreadyReceiveReward, -1)],
                [Do(world, static () => Chests.RequestGetReward(Own)), Do(world, static () => Chests.RequestGetReward(Own))]);
        Assert.True(ada.Run(() => TeamChestManager.GetTeamChestUserStarCount(Chests.CurrChestInfo, boId) > 0
            && Chests.State.LastGetChestUId == Chests.State.CurrChestUId));

        // The same stars race; who is sent away doesn't any more.
        Until(ada, () => Rushes.RushInfo.TableInfo.GetRankIndex(team.UId) >= 0 && Rushes.IsEventRemainTime());
        Assert.Equal((ErrorCode.EventStillRunning, -1), Do(ada, static () => Rushes.RequestGetReward(Own)));
        Assert.Equal(DBErrorCode.NoAuthority, Try(bo, () => Teams.KickMember(team.UId, adaId, adaId)));
        Assert.Equal(DBErrorCode.None, Try(ada, () => Teams.KickMember(team.UId, Own, boId)));
        Until(bo,
            static () => !Teams.HasTeam() && Rushes.State.IsExiled && !Chests.CurrChestInfo.HasData && !Rushes.RushInfo.TeamInfo.HasData);
        Assert.Equal(DBErrorCode.KickMemberID, Try(bo, () => Teams.JoinTeam(team.UId, Own, 30)));

        // It ends, with a prize for the place that everybody sees.
        MoveTo(friday.AddDays(2), ada, bo);
        Assert.Equal((ErrorCode.NotParticipatedEvent, -1), Do(bo, static () => Rushes.RequestGetReward(Own)));
        Do(ada, static () => Rushes.RequestGetTeamRushState(Own));
        ada.Tick(60);
        var rank = ada.Run(() => Rushes.RushInfo.TableInfo.GetRankIndex(team.UId));
        Assert.Equal((8, false, true), ada.Run(
            () => (Rushes.RushInfo.TableInfo.Teams.Count, Rushes.IsEventRemainTime(), Rushes.RushInfo.TeamInfo.IsMemberRewardable(adaId))));
        Assert.Equal(
            [(ErrorCode.None, rank), (ErrorCode.AlreadyReceiveReward, -1)],
            [Do(ada, static () => Rushes.RequestGetReward(Own)), Do(ada, static () => Rushes.RequestGetReward(Own))]);
        MoveTo(friday.AddDays(3), ada, bo);
        Do(ada, static () => Rushes.RequestGetTeamRushState(Own));
        Assert.False(ada.Run(static () => Rushes.State.HasData || Rushes.RushInfo.TableInfo.HasData));

        // The last one out ends the team.
        Assert.Equal(DBErrorCode.None, Try(ada, () => Teams.LeaveTeam(team.UId, Own)));
        Until(ada, static () => !Teams.HasTeam());
        Assert.Empty(Do(bo, static () => Teams.SearchTeam("owls")));

        // One that is removed leaves nobody behind.
        var second = Do(ada, static () => Teams.CreateTeam("Moor Foxes", "", 1, 0, false, 2, Own, 30)).data.UId;
        Until(ada, static () => Teams.HasTeam());
        Assert.Single(Do(bo, static () => Teams.SearchTeam("foxes")));
        Do(ada, async () => { await Teams.RemoveTeam(second); return true; });
        Until(ada, static () => !Teams.HasTeam());
        Assert.Empty(Do(bo, static () => Teams.SearchTeam("foxes")));
    }

    /// Only hears where somebody listens.
    sealed class Ears : IRealtimeTree
    {
        public readonly HashSet<string> Open = [];
        public string Url { get; set; } = "";
        public Task<DataSnapshot> Get(string path) => Task.FromResult(new DataSnapshot("", new JsonObject { ["uid"] = "there" }));
        public Task Set(string path, JsonNode? value) => Task.CompletedTask;
        public Task<DataSnapshot> Change(string path, Func<JsonNode?, JsonNode?> change) => Get(path);
        public Task RemoveOnDisconnect(string path) => Task.CompletedTask;
        public void Listen(string path, TreeEvent kind, Action<DataSnapshot> listener) => Open.Add(path);
        public void Unlisten(string path, TreeEvent kind, Action<DataSnapshot> listener) => Open.Remove(path);
    }

    [Fact]
    public void Whatever_changes_the_right_team_is_followed()
    {
        using var world = new World();
        world.Run(static () =>
        {
            var ears = new Ears();
            RealtimeTree.Current = ears;
            _ = (Chests, Rushes);
            void Season(string id)
            {
                CloudFunctions.InvokeTeamChestStateChanged(Chest.TeamChestState.GetRootAsTeamChestState(
                    Read(b => Chest.TeamChestState.CreateTeamChestState(b, CurrChestUIdOffset: b.CreateString(id)).Value)));
                CloudFunctions.InvokeTeamRushStateChanged(Rush.TeamRushState.GetRootAsTeamRushState(
                    Read(b => Rush.TeamRushState.CreateTeamRushState(b, b.CreateString(id)).Value)));
            }
            static ByteBuffer Read(Func<FlatBufferBuilder, int> make)
            {
                var builder = new FlatBufferBuilder(64);
                builder.Finish(make(builder));
                return new ByteBuffer(builder.SizedByteArray());
            }
            void Join(string team) => TeamDBController.OnMyDataValueChanged.InvokeImmediately(new User { TeamId = team }, new Team());
            void Follows(params string[] places) => Assert.Equal(
                places.SelectMany(static p => new[] { "team_chest_tables/" + p, "team_rush_team_infos/" + p }).Order(),
                ears.Open.Order());

            Join("owls");
            Season("one");
            Follows("one/owls");
            Season("");
            Follows();
            // Between two seasons.
            Join("foxes");
            Season("two");
            Follows("two/foxes");
            Join("");
            Follows();
            Season("three");
            Join("owls");
            Follows("three/owls");
        });
    }
}
