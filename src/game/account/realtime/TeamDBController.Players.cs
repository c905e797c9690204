/*
 * Reads, creates and changes player records, partly by asking the backend through `CloudFunctions`
 * and partly by writing to the realtime tree itself. The operations on players check `CanAsk`
 * first; without it they report `NoInternetConnection`, return null or quietly do nothing. Changes
 * that depend on the present value go through `Run`, which tries again on an `IOException`, while
 * small writes go through `Quietly`, whose failures are just logged. Writes to the tree don't
 * touch `MyData` here: the listeners on the player's record bring them back.
 */
using System.Text.Json.Nodes;
using Glintmoor.Device;
using Glintmoor.Engine;
using Glintmoor.Messages.TeamProtocol;
using Google.FlatBuffers;

namespace Glintmoor.Game.Account.Realtime.Drumond;

/// <summary>Operations on players' records: changes to the player's own, and a look at those of others.</summary>
partial class TeamDBController
{
    const int MostTries = 5;

    /// <summary>
    /// Already true while `InitState` is `Initializing`, because the start itself has to call
    /// `GetUser` and `CreateUser`.
    /// </summary>
    bool CanAsk => IsConnected && InitState != InitializeState.NotInitialized;

    public async Task<DBResult> CreateUser(string uid, string name)
    {
        if (!CanAsk) return new(DBErrorCode.NoInternetConnection);
        var (error, _) = await AskToCreate(uid, name);
        // While still `Initializing`, this is skipped: there `SetMyUserRef` is itself the caller
        // and reads the new record on its next try.
        if (error == DBErrorCode.None && InitState == InitializeState.Initialized) await SetMyUserRef(uid);
        return new(error);
    }

    static async Task<(DBErrorCode, byte[]?)> AskToCreate(string uid, string name)
    {
        var (_, error, data) = await CloudFunctions.Send(
            "Team/createUser",
            b => CreateUserReq.CreateCreateUserReq(b, b.CreateString(uid), b.CreateString(name)));
        return (error.ToDBErrorCode(), data);
    }

    /// <summary>Whether the player has a name other than the default one, or has chosen that.</summary>
    public bool IsMyUserExist() =>
        !string.IsNullOrWhiteSpace(MyData.Name) && (MyData.Name != DataSource.DefaultUserName || MyData.NameChangeCount != 0);

    public async Task<DBResult<User>> GetUser(string userId)
    {
        if (!CanAsk) return new(DBErrorCode.NoInternetConnection, new());
        // The player's own record is answered from memory, without a request, since the listeners
        // keep it up to date.
        if (userId == MyData.UId) return new(MyData);
        var (_, error, data) = await CloudFunctions.Send(
            "Team/getUser",
            b => GetUserReq.CreateGetUserReq(b, b.CreateString(userId)));
        return error == 0 && data != null
            ? new(new User(GetUserResp.GetRootAsGetUserResp(new ByteBuffer(data))))
            : new(error.ToDBErrorCode(), new());
    }

    /// <summary>Returns one entry for each id, in the same order, and null for players that don't exist.</summary>
    public async Task<UserSimpleInfo?[]?> GetUsers(string[]? userIds)
    {
        // Null means that nothing was asked: no connection, no ids, or an empty id among them. If
        // the backend fails, the result is instead an array of nulls as long as `userIds`.
        if (!CanAsk || userIds is not { Length: > 0 } || userIds.Any(string.IsNullOrEmpty)) return null;
        var (_, error, data) = await CloudFunctions.Send(
            "Team/getUsers",
            b => GetUsersReq.CreateGetUsersReq(b, GetUsersReq.CreateUidsVector(b, [.. userIds.Select(b.CreateString)])));
        var users = new UserSimpleInfo?[userIds.Length];
        if (error != 0 || data == null) return users;
        var found = GetUsersResp.GetRootAsGetUsersResp(new ByteBuffer(data));
        // The shorter length counts, so an answer of another size can't run past either end. With
        // three ids and two entries in the answer, the third stays null.
        for (var i = 0; i < Math.Min(users.Length, found.UsersLength); i++) users[i] = found.Users(i);
        return users;
    }

    public async Task<DBResult<User>> CreateDummyUser(string uid, string name)
    {
        if (!CanAsk) return new(DBErrorCode.NoInternetConnection, new());
        var (error, _) = await AskToCreate(uid, name);
        return new(error, error == DBErrorCode.None ? new(name, uid) : new());
    }

    /// <summary>Also changes the name in the list of the team's members.</summary>
    public async Task<DBResult> ChangeName(string userId, string userName)
    {
        if (!CanAsk) return new(DBErrorCode.NoInternetConnection);
        var teamId = "";
        // `teamId` is picked up inside the transaction, so it comes from the same data that gets
        // the new name. A try may be repeated, and then the last one sets it.
        var result = await User(userId).TryRunTransaction(user =>
        {
            user["name"] = userName;
            // A count that's missing or not a whole number is taken as 0, so the first change
            // stores 1, and 2 becomes 3.
            user["name_change_count"] = (user["name_change_count"] is JsonValue count && count.TryGetValue(out long times) ? times : 0) + 1;
            teamId = user["team_id"] is JsonValue team && team.TryGetValue(out string? id) ? id : "";
        });
        if (!result.isSuccess) return new(DBErrorCode.TransactionFail);
        if (!string.IsNullOrWhiteSpace(teamId)) await tree.Set(Place($"team_list/{teamId}/members/{userId}/user_name"), userName);
        return new(DBErrorCode.None);
    }

    public void UpdateLevel(string userId, int level)
    {
        // Returns before anything is written. The member is looked up first, so that no level is
        // stored for somebody who isn't in the team's list.
        if (CanAsk) Quietly(async () =>
        {
            var team = (await tree.Get($"{User(userId)}/team_id")).ToStr();
            if (string.IsNullOrWhiteSpace(team)) return;
            var member = Place($"team_list/{team}/members/{userId}");
            if ((await tree.Get(member)).Exists) await tree.Set($"{member}/level", level);
        });
    }

    public void ClearRewards(string userId)
    {
        // Null removes the node, as in `RemoveTeam`.
        if (CanAsk) Quietly(() => tree.Set($"{User(userId)}/rewards", null));
    }

    public void SetJoinRewarded(string userId)
    {
        if (CanAsk) Quietly(() => tree.Set($"{User(userId)}/join_rewarded", true));
    }

    /// <summary>Sends something in the background, without another try if it fails.</summary>
    internal static void Quietly(Func<Task> tell) => Flow.Run(async () =>
    {
        // An `IOException` ends here. Other exceptions pass on to `Flow.Run`.
        try { await tell(); }
        catch (IOException e) { Debugger.Verbose($"teamdb {e.Message}"); }
    });

    /// <summary>Converts milliseconds since 1970. Values out of range become the earliest or latest date possible.</summary>
    public static DateTime FirebaseTimestampToDateTime(long ms)
    {
        var (first, last) = (DateTimeOffset.MinValue.ToUnixTimeMilliseconds(), DateTimeOffset.MaxValue.ToUnixTimeMilliseconds());
        // Without the clamp, `AddMilliseconds` would throw for values beyond the years 1 to 9999.
        // 1000 becomes one second after midnight on 1 January 1970, and no time zone is applied.
        return new DateTime(1970, 1, 1).AddMilliseconds(Math.Clamp(ms, first, last));
    }
    /// <summary>
    /// The subtraction ignores the `Kind` of `time`, so pass UTC. Fractions of a millisecond are
    /// cut off.
    /// </summary>
    public static long DateTimeToFirebaseTimestamp(DateTime time) => (long)(time - new DateTime(1970, 1, 1)).TotalMilliseconds;

    /// <summary>Whether the change was made, whether any try has failed, and the data afterwards.</summary>
    public readonly record struct TransactionCheckResult(bool isSuccess, bool isAborted, DataSnapshot? snapshot);

    /// <summary>
    /// An `IOException` leads to the next try, and after `MostTries` of them the result is (false,
    /// true, null). `isAborted` stays true if a later try works, so one failure followed by a
    /// success gives (true, true, snapshot).
    /// </summary>
    internal static async Task<TransactionCheckResult> Run(string path, Action<JsonObject> transaction)
    {
        var isAborted = false;
        for (var tries = 0; tries < MostTries; tries++)
            try
            {
                var isDone = false;
                var snapshot = await tree.Change(path, now =>
                {
                    // An absent or empty object is handed back unchanged and `transaction` isn't
                    // called. This counts as no success, but isn't tried again.
                    isDone = now is JsonObject { Count: > 0 };
                    if (now is JsonObject { Count: > 0 } map) transaction(map);
                    return now;
                });
                return new(isDone, isAborted, snapshot);
            }
            catch (IOException e)
            {
                Debugger.Verbose($"tryTransaction {tries} {e.Message}");
                isAborted = true;
            }
        return new(false, isAborted, null);
    }
}

/// <summary>
/// The string it extends is a full path in the tree, already including the root that `Place` adds.
/// </summary>
public static class DatabaseExtension
{
    /// <summary>Changes an object in the realtime tree, with up to five tries. If `transaction` throws, nothing is changed.</summary>
    public static Task<TeamDBController.TransactionCheckResult> TryRunTransaction(this string dbRef, Action<JsonObject> transaction) =>
        TeamDBController.Run(dbRef, transaction);
}
