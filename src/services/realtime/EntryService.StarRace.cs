using System.Text.Json.Nodes;
using Glintmoor.Messages.CommonProtocol;
using Glintmoor.Messages.EntryProtocol;
using Glintmoor.Messages.StarRushProtocol;
using Glintmoor.Services.Stars;
using Glintmoor.Services.Teams.Book;
using Google.FlatBuffers;

namespace Glintmoor.Services.Realtime;

/// <summary>The star race: at a table of twenty, players are ranked by the stars that they win. Every answer tells how the player stands.</summary>
public sealed partial class EntryService
{
    const int MostStars = 3, MostOfTesters = 10;

    // The levels at which the next tier begins.
    static readonly int[] tiers = [100, 200, 350, 650];

    readonly Store store;
    readonly StarTables tables;
    readonly Seating seating;

    Engine.Table<StarPlayer> Players => store.All<StarPlayer>("starplayers");

    StarPlayer? Find(Question question)
    {
        var player = Players.FindById(question.Player);
        if (player != null) player.Table = Rounds.Present(player.Table, player.Waiting, now());
        return player;
    }

    /// <summary>Finds the team of a player or rival, or null.</summary>
    public Func<string, TeamSign?> TeamOf { get; set; } = static _ => null;

    // Takes a win. Its stars count from the moment at which the game reports them,
    // and the first ones of a race bring the player to a table.
    byte[]? ClearStage(Question question)
    {
        var win = ClearStageReq.GetRootAsClearStageReq(question.Data);
        var id = Id(win.UserId);
        if (id != question.User) return ClearForTester(question, id, win.EarnStarCount);
        var player = Find(question) ?? new StarPlayer { Id = question.Player };
        var at = now();
        var stars = Math.Clamp(win.EarnStarCount, 0, MostStars);
        if (stars == 0) return null;
        if (TeamIdOf(question, id) is { Length: > 0 } team)
        {
            FillChest(question, team, stars);
            RaceForTeam(question, team, stars);
        }
        if (player.Table is { IsRewarded: false } table)
        {
            if (new Rush(table.Rush).IsOver(at)) throw new Failure(ErrorCode.EventTimeExpired);
        }
        else if (Rush.At(at).TakesIn(at)) table = seating.Begin(player, tiers.Count(t => win.UserLevel >= t), at);
        else throw new Failure(ErrorCode.EventTimeExpired);
        (table.Stars, table.Updated) = (table.Stars + stars, at.UtcDateTime);
        player.Pace.Note(stars, at);
        Players.Upsert(player);
        return null;
    }

    // In a test tree, testers may add made-up players to their own table. Elsewhere no player can win for another.
    byte[]? ClearForTester(Question question, string id, int stars)
    {
        if (question.Root.Length == 0 || question.User == null || Find(question) is not { Table: { } table } player)
            throw new Failure(ErrorCode.NoAuthority);
        table.Others.RemoveAll(o => o.Id == id);
        table.Others.Add(new Seat
        {
            Id = id,
            Name = Text(User(question, id), "name"),
            Stars = Math.Clamp(stars, 0, MostOfTesters),
            Updated = now().UtcDateTime,
        });
        Players.Upsert(player);
        return null;
    }

    // Pays the prize, once for each race and only after its end.
    byte[]? GetReward(Question question)
    {
        if (Id(GetRewardReq.GetRootAsGetRewardReq(question.Data).UserId) != question.User) throw new Failure(ErrorCode.NoAuthority);
        if (Find(question) is not { Table: { } table } player) throw new Failure(ErrorCode.NotParticipatedEvent);
        if (table.IsRewarded) throw new Failure(ErrorCode.AlreadyReceiveReward);
        if (!new Rush(table.Rush).IsOver(now())) throw new Failure(ErrorCode.EventStillRunning);
        table.IsRewarded = true;
        Players.Upsert(player);
        var reply = new FlatBufferBuilder(32);
        return Finish(reply, GetRewardResp.CreateGetRewardResp(reply, tables.Look(table, now()).Own - 1));
    }

    static byte[]? GetCurrentRush(Question question)
    {
        question.WantsTable = GetCurrentStarRushReq.GetRootAsGetCurrentStarRushReq(question.Data).WithUsers;
        return null;
    }

    // ---- What every answer brings along ----

    // The present race and, if the player takes part, their table: all of it if `WantsTable`,
    // otherwise only their own line. An ended table comes along until its prize was fetched.
    (byte[]? Rush, byte[]? Table) StarRace(Question question)
    {
        if (string.IsNullOrEmpty(question.User)) return default;
        var at = now();
        var table = Find(question) is { Table: { IsRewarded: false } open } ? open : null;
        var (rush, ranks) = (Rush.At(at), table == null ? null : tables.Look(table, at));
        var reply = new FlatBufferBuilder(64);
        var state = Finish(reply, StarRushState.CreateStarRushState(
            reply,
            Ms(rush.Start),
            Ms(rush.End),
            Ms(rush.LastJoin),
            ranks?.Own ?? 0,
            rush.IsOver(at)));
        return (state, table == null ? null : Write(question, table, ranks!.Entries.Where(e => question.WantsTable || e.Seat == null)));
    }

    static long Ms(DateTimeOffset time) => time.ToUnixTimeMilliseconds();

    byte[] Write(Question question, StarTable table, IEnumerable<Entry> entries)
    {
        var reply = new FlatBufferBuilder(2048);
        var users = entries.Select(e => Write(reply, question, e)).ToArray();
        var rush = new Rush(table.Rush);
        var id = reply.CreateString(table.Id);
        var list = StarRushTable.CreateUsersVector(reply, users);
        return Finish(reply, StarRushTable.CreateStarRushTable(reply, id, Ms(rush.Start), Ms(rush.End), table.Tier, list));
    }

    Offset<StarRushUser> Write(FlatBufferBuilder reply, Question question, Entry entry)
    {
        var id = entry.Seat?.Id ?? question.User!;
        var name = entry.Seat?.Name ?? rivals.Find(id)?.Name ?? Text(tree.Get(question.At($"user_list/{id}")) as JsonObject ?? [], "name");
        var team = TeamOf(id);
        return StarRushUser.CreateStarRushUser(
            reply,
            entry.Index,
            reply.CreateString(name),
            reply.CreateString(id),
            entry.Stars,
            team == null ? default : reply.CreateString(team.Id),
            team == null ? default : reply.CreateString(team.Name),
            team?.Badge ?? 0,
            Ms(entry.Updated),
            false);
    }
}
