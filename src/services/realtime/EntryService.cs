/*
 * Answers calls that arrive sealed at a single path. Enter opens a request with the cipher, checks
 * the names of player and tree, and lets Answer look up the named function in a dictionary and run
 * it. The functions read and write user and team records in the shared tree, while invented
 * players come from the rivals. Each function returns finished bytes, or null when it has nothing
 * to tell, and refuses by throwing a Failure, which becomes an error code in the reply. Enter then
 * adds the star race and team states and seals it all as one answer.
 */
using System.Text.Json.Nodes;
using Glintmoor.Messages.CommonProtocol;
using Glintmoor.Messages.EntryProtocol;
using Glintmoor.Messages.TeamProtocol;
using Glintmoor.Services.People;
using Glintmoor.Services.Teams.Book;
using Google.FlatBuffers;

namespace Glintmoor.Services.Realtime;

/// <summary>The one address of the realtime backend: each call names a function and brings its arguments.</summary>
public sealed partial class EntryService : IService
{
    readonly Cipher cipher;
    readonly TreeService tree;
    readonly Rivals rivals;
    readonly Func<DateTimeOffset> now;
    /// <summary>
    /// Names match exactly, including case: "Team/getuser" would give NotExistFunction. A null
    /// result means success without data.
    /// </summary>
    readonly Dictionary<string, Func<Question, byte[]?>> calls;

    // A call: the player who sends it, the name of their tree (empty except in tests), and the arguments.
    sealed record Question(string? User, string Root, ByteBuffer Data)
    {
        /// <summary>
        /// With Root "t1", "user_list/u1" becomes "test_dbs/t1/user_list/u1"; with an empty Root it
        /// stays as it is. A tree path built without this would reach into the main tree during
        /// tests.
        /// </summary>
        public string At(string path) => Root.Length == 0 ? path : $"test_dbs/{Root}/{path}";

        /// <summary>The player's id in tables that hold the players of all trees.</summary>
        public string Player => $"{Root}/{User}";

        /// <summary>Set by calls whose answer has to hold the whole table of the star race.</summary>
        public bool WantsTable { get; set; }

        /// <summary>Set by calls whose answer has to tell of team chest and rush, even if the player has no team.</summary>
        public bool WantsTeamState { get; set; }
    }

    /// <summary>
    /// Thrown at any depth of a function to end it with a code. Answer catches it, so the game
    /// still gets a regular sealed reply.
    /// </summary>
    sealed class Failure(ErrorCode code) : Exception
    {
        public ErrorCode Code { get; } = code;
    }

    public EntryService(Cipher cipher, Store store, TreeService tree, Rivals rivals, Func<DateTimeOffset> now)
    {
        (this.cipher, this.store, this.tree, this.rivals, this.now) = (cipher, store, tree, rivals, now);
        tables = new(rivals);
        seating = new(rivals, tables);
        calls = new()
        {
            ["Common/clearStage"] = ClearStage,
            ["Common/deleteUser"] = DeleteUser,
            ["Team/createUser"] = CreateUser,
            ["Team/getUser"] = GetUser,
            ["Team/getUsers"] = GetUsers,
            ["Team/setConnected"] = SetConnected,
            ["StarRush/getCurrentRush"] = GetCurrentRush,
            ["StarRush/getReward"] = GetReward,
        };
        // The indexer replaces an entry of the same name, where Add would throw.
        foreach (var (name, answer) in TeamCalls) calls[name] = answer;
    }

    public IEnumerable<(string, Answer)> Paths => [("/functions/app_v5/entry", Enter)];

    object Enter(Call call)
    {
        // Answered before the cipher is used, since a HEAD request brings no body to open.
        if (call.Method == "HEAD") return "";
        var entry = EntryReq.GetRootAsEntryReq(new ByteBuffer(cipher.Open(call)));
        // A missing user id passes the check as "" but stays null in the question, so it never
        // equals an id that Id has accepted.
        var question = IsKnown(entry.UserId ?? "") && IsKnown(entry.TestDBName ?? "")
            ? new Question(entry.UserId, entry.TestDBName ?? "", new ByteBuffer(entry.GetDataArray() ?? []))
            : null;
        // Answer has to run before the states are gathered: the function may set WantsTable or
        // WantsTeamState on the question, and may change what the states tell. They are gathered
        // even if it failed.
        var (error, data) = question == null ? (ErrorCode.InappropriateParameter, null) : Answer(entry.Api ?? "", question);
        var (rush, table) = question == null ? default : StarRace(question);
        var (chest, teamRush) = question == null ? default : TeamStates(question);
        var reply = new FlatBufferBuilder(256);
        // Null leaves the field out of the reply, while an empty array gives a vector of length 0.
        // The vectors are arguments of CreateEntryResp, so they are complete before its table is
        // begun, as FlatBuffers demands.
        VectorOffset Part(byte[]? bytes) => bytes == null ? default : EntryResp.CreateDataVector(reply, bytes);
        reply.Finish(EntryResp.CreateEntryResp(reply, error, Part(data), Part(rush), Part(table), Part(chest), Part(teamRush)).Value);
        return cipher.Seal(reply.SizedByteArray());
    }

    (ErrorCode, byte[]?) Answer(string api, Question question)
    {
        if (!calls.TryGetValue(api, out var answer)) return (ErrorCode.NotExistFunction, null);
        try { return (ErrorCode.None, answer(question)); }
        catch (Failure failure) { return (failure.Code, null); }
        // The arguments' bytes are damaged.
        catch (Exception e) when (e is ArgumentException or IndexOutOfRangeException or OverflowException)
        {
            return (ErrorCode.InappropriateParameter, null);
        }
    }

    // Whether a name is safe: ids and names become parts of paths.
    static bool IsKnown(string name) => name.All(static c => char.IsAsciiLetterOrDigit(c) || c is '-' or '_');
    static string Id(string? id) => !string.IsNullOrEmpty(id) && IsKnown(id) ? id : throw new Failure(ErrorCode.InappropriateParameter);

    /// <summary>
    /// Returns the tree's own node, not a copy. Changes have to go through tree.Set, which stores
    /// the tree and wakes the listening games.
    /// </summary>
    JsonObject User(Question question, string? id) =>
        tree.Get(question.At($"user_list/{Id(id)}")) as JsonObject ?? throw new Failure(ErrorCode.NotExistUserID);
    static string Text(JsonObject from, string key) => (string?)from[key] ?? "";

    static byte[] Finish<T>(FlatBufferBuilder builder, Offset<T> table) where T : struct
    {
        builder.Finish(table.Value);
        return builder.SizedByteArray();
    }

    byte[]? DeleteUser(Question question)
    {
        var id = Id(DeleteUserReq.GetRootAsDeleteUserReq(question.Data).UserId);
        // Players can delete only themselves.
        if (id != question.User) throw new Failure(ErrorCode.NoAuthority);
        // The team is left while the user's record, which carries the team id, still exists.
        if (TeamIdOf(question, id) is { Length: > 0 } team) Leave(question, Team(question, team), id);
        tree.Set(question.At($"user_list/{id}"), null);
        Players.Delete(question.Player);
        return null;
    }

    byte[]? CreateUser(Question question)
    {
        var wanted = CreateUserReq.GetRootAsCreateUserReq(question.Data);
        var place = question.At($"user_list/{Id(wanted.Uid)}");
        // Ids of invented players count as taken too: GetUser asks the rivals first, so a record
        // under such an id would stay hidden.
        if (tree.Get(place) != null || rivals.Find(wanted.Uid) != null) throw new Failure(ErrorCode.AlreadyExistUID);
        tree.Set(place, new JsonObject
        {
            ["name"] = wanted.Name ?? "",
            ["uid"] = wanted.Uid,
            ["name_change_count"] = 0,
            ["utime"] = now().ToUnixTimeMilliseconds(),
        });
        return null;
    }

    byte[]? GetUser(Question question)
    {
        var id = GetUserReq.GetRootAsGetUserReq(question.Data).Uid;
        // An invented player gets a passing object with the same keys as a stored record, so the
        // code below serves both. Keys it lacks fall back to defaults: no rewards, 0 name changes.
        // A null id finds no rival and is then refused by Id.
        var user = rivals.Find(id ?? "") is { } rival
            ? new() { ["name"] = rival.Name, ["uid"] = rival.Id, ["team_id"] = TeamOf(rival.Id)?.Id ?? "" }
            : User(question, id);
        var reply = new FlatBufferBuilder(256);
        // Built into an array at once, because FlatBuffers can't nest the making of one table in
        // another. Each reward's key in the record becomes its id.
        Offset<Reward>[] rewards = [.. (user["rewards"] as JsonObject ?? []).Select(r => Reward.CreateReward(
            reply,
            reply.CreateString(r.Key),
            (RewardType)Number(r.Value, "type"),
            Number(r.Value, "count"),
            (long?)r.Value!["receive_time"] ?? 0,
            reply.CreateString(Text((JsonObject)r.Value, "sender"))))];
        return Finish(reply, GetUserResp.CreateGetUserResp(
            reply,
            reply.CreateString(Text(user, "name")),
            reply.CreateString(Text(user, "uid")),
            reply.CreateString(Text(user, "team_id")),
            reply.CreateString(Text(user, "pending_team_id")),
            (bool?)user["join_rewarded"] ?? false,
            Number(user, "name_change_count"),
            GetUserResp.CreateRewardsVector(reply, rewards)));
    }

    // One answer for each id, in the same order. Unknown players have no name.
    // Invented ones are known in every tree, with their present team.
    byte[]? GetUsers(Question question)
    {
        var wanted = GetUsersReq.GetRootAsGetUsersReq(question.Data);
        var reply = new FlatBufferBuilder(1024);
        var users = new Offset<UserSimpleInfo>[wanted.UidsLength];
        for (var i = 0; i < users.Length; i++)
        {
            // One malformed id fails the whole call, whereas an unknown one only gets empty texts.
            var id = Id(wanted.Uids(i));
            var user = tree.Get(question.At($"user_list/{id}")) as JsonObject ?? [];
            var name = rivals.Find(id)?.Name ?? Text(user, "name");
            // The stored team counts only if its record still exists. If "team_id" names a team
            // that is gone, the lookup goes on to TeamOf, and at last to an empty sign with badge
            // 0.
            var team = Text(user, "team_id") is { Length: > 0 } own && tree.Get(question.At($"team_list/{own}")) is JsonObject found
                ? new TeamSign(own, Text(found, "name"), (int?)found["badge"] ?? 0)
                : TeamOf(id) ?? new("", "", 0);
            users[i] = UserSimpleInfo.CreateUserSimpleInfo(
                reply, reply.CreateString(name), reply.CreateString(id),
                reply.CreateString(team.Id), reply.CreateString(team.Name), team.Badge);
        }
        return Finish(reply, GetUsersResp.CreateGetUsersResp(reply, GetUsersResp.CreateUsersVector(reply, users)));
    }

    // Marks the player as connected, for their teammates. Returns the path that the game has to delete when it closes.
    byte[]? SetConnected(Question question)
    {
        var id = Id(SetConnectedReq.GetRootAsSetConnectedReq(question.Data).UserId);
        if (id != question.User) throw new Failure(ErrorCode.NoAuthority);
        var member = Text(User(question, id), "team_id") is { Length: > 0 } team ? question.At($"team_list/{Id(team)}/members/{id}") : "";
        var reply = new FlatBufferBuilder(64);
        // The member's entry must exist already, as Set creates missing steps and would otherwise
        // make an entry holding nothing but "connected". The assignment extends the path for both
        // Set and the reply, such as "team_list/t1/members/u1/connected"; without an entry the
        // reply holds "".
        if (member.Length > 0 && tree.Get(member) != null) tree.Set(member += "/connected", true);
        else member = "";
        return Finish(reply, SetConnectedResp.CreateSetConnectedResp(reply, reply.CreateString(member)));
    }
}
