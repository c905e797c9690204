using System.Runtime.CompilerServices;
using Glintmoor.Device;
using Glintmoor.Engine;
using Glintmoor.Messages.CommonProtocol;
using Glintmoor.Messages.EntryProtocol;
using Glintmoor.Messages.Maintain;
using Google.FlatBuffers;

namespace Glintmoor.Game.Account.Realtime;

/// <summary>The requests to the realtime backend that belong to no single feature.</summary>
public static class CommonAPI
{
    /// <summary>Reports the new stars of a won level, as they may count in a race.</summary>
    public static async Task<ErrorCode> RequestClearStage(string userId, int userLevel, int playLevel, int earnStarCount)
    {
        var (_, code, _) = await CloudFunctions.Send(
            "Common/clearStage",
            b => ClearStageReq.CreateClearStageReq(b, b.CreateString(userId), userLevel, playLevel, earnStarCount));
        return code;
    }

    public static async Task<bool> RequestDeleteUser(string userId)
    {
        var (error, code, _) = await CloudFunctions.Send(
            "Common/deleteUser",
            b => DeleteUserReq.CreateDeleteUserReq(b, b.CreateString(userId)));
        return !error.isNetworkError && !error.isHttpError && code == ErrorCode.None;
    }
}

/// <summary>The reward for a place in a race.</summary>
public sealed record RewardInfo(RewardInfo.RewardType type, int count)
{
    public enum RewardType { Coin, Hammer }
}

public static class DBUtility
{
    /// <summary>Returns false if a change comes without data, and must be ignored.</summary>
    public static bool ArgsCheck(
        DataSnapshot? snapshot, [CallerMemberName] string memberName = "", [CallerLineNumber] int sourceLineNumber = 0)
    {
        if (snapshot != null) return true;
        Log.Info($"{memberName}:{sourceLineNumber} ArgsCheck ChildChangedEventArgs args snapshot is null");
        return false;
    }
}

public static class SnapshotExtension
{
    public static int ToInt32(this DataSnapshot snapshot) => unchecked((int)snapshot.ToInt64());
    public static long ToInt64(this DataSnapshot snapshot) => snapshot.Value is { } value ? (long)value : 0;
    public static string? ToStr(this DataSnapshot snapshot) => snapshot.Value is { } value ? value as string : "";
    public static bool ToBoolean(this DataSnapshot snapshot) => snapshot.Value is { } value && (bool)value;
}

/// <summary>Replaces the user ids of older versions by ids in today's form.</summary>
public static class MigrationHelper
{
    const string OldKey = "Zelk_UserID", Ending = "_qarnuid";
    const float TimeOut = 15;

    static Address address => World.Current.Get<Address>();

    public static void SetUrl(string url) => address.Url = url;

    public static async Task<bool> MigrateUserId(string testDBName, bool skipQarnUId)
    {
        var current = Preferences.GetString(OldKey);
        if (string.IsNullOrWhiteSpace(current))
        {
            current = Preferences.GetString(UserIdManager.StoredKey);
            if (current.EndsWith(Ending, StringComparison.Ordinal)) return false;
        }
        if (skipQarnUId && current.EndsWith(Ending, StringComparison.Ordinal))
        {
            Keep(current);
            return true;
        }
        var question = CloudFunctions.Bytes(b => MigrationUserIdReq.CreateMigrationUserIdReq(
            b,
            string.IsNullOrWhiteSpace(testDBName) ? default : b.CreateString(testDBName),
            b.CreateString(current),
            b.CreateString(UserIdManager.NewId())));
        var (error, reply) = await WebRequestHelper.Post(address.Url, Crypto.EncryptBinaryWithAES(question), TimeOut);
        if (error.isNetworkError || error.isHttpError || reply is not { Length: > 0 })
        {
            Keep(current);
            return false;
        }
        var answer = MigrationUserIdResp.GetRootAsMigrationUserIdResp(new ByteBuffer(Crypto.DecryptBinaryWithAES(reply)));
        Keep(answer.ConfirmedUserId);
        return answer.IsSuccess;
    }

    static void Keep(string id)
    {
        Preferences.SetString(UserIdManager.StoredKey, id);
        Preferences.DeleteKey(OldKey);
        Preferences.Flush();
    }

    sealed class Address { public string Url = ""; }
}
