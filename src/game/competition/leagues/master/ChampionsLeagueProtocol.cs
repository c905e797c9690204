/*
 * Turns each call to the league's service into one round trip. A request method hands `Send` an
 * endpoint name and a function that writes its table; `Send` encrypts the finished buffer, posts
 * it through `WebRequest` and returns the decrypted bytes, which the method wraps in its answer
 * type. The service's address must be set before the first request, as `MasterLeague.Begin` does.
 * Nothing here retries: failures reach the caller as exceptions.
 */
using Glintmoor.Engine;
using Glintmoor.Messages.LeagueProtocol;
using Google.FlatBuffers;

namespace Glintmoor.Game.Competition.Leagues.Master;

/// <summary>Thrown if the league's service hasn't answered.</summary>
public sealed class LeagueSilence : Exception;

/// <summary>Calls the league's service. Requests and answers are encrypted flat buffers.</summary>
public static class ChampionsLeagueProtocol
{
    const float TimeOut = 15;

    public readonly record struct WebReqRes(WebRequestError error, string? resp);

    static string cloudFunctionsUrl => World.Current.Get<Address>().Url;

    public static void SetCloudFunctionUrl(string url) => World.Current.Get<Address>().Url = url;

    public static async Task<GetChampionsLeagueResp> RequestGetChampionsLeague(string appName, string rootRefPath)
    {
        // `Text` runs while the arguments are evaluated, so the strings are finished before the
        // table is begun. FlatBuffers doesn't allow a string to be created inside an open table.
        var reply = await Send(
            "getChampionsLeague",
            b => GetChampionsLeagueReq.CreateGetChampionsLeagueReq(b, Text(b, appName), Text(b, rootRefPath)).Value);
        return GetChampionsLeagueResp.GetRootAsGetChampionsLeagueResp(reply);
    }

    public static async Task<GetChampionsLeagueTableResp> RequestGetChampionsLeagueTableByUserId(
        string appName, string userId, string rootRefPath)
    {
        // The table takes the root path before the user, unlike this method's parameters. All are
        // strings, so the compiler wouldn't notice a swap.
        var reply = await Send(
            "getChampionsLeagueTableByUserId",
            b => GetChampionsLeagueTableByUserIdReq.CreateGetChampionsLeagueTableByUserIdReq(
                b, Text(b, appName), Text(b, rootRefPath), Text(b, userId)).Value);
        return GetChampionsLeagueTableResp.GetRootAsGetChampionsLeagueTableResp(reply);
    }

    public static async Task<GetChampionsLeagueTableResp> RequestGetChampionsLeagueTableByTableId(
        string appName, string tableId, string rootRefPath)
    {
        var reply = await Send(
            "getChampionsLeagueTableByTableId",
            b => GetChampionsLeagueTableByTableIdReq.CreateGetChampionsLeagueTableByTableIdReq(
                b, Text(b, appName), Text(b, rootRefPath), Text(b, tableId)).Value);
        return GetChampionsLeagueTableResp.GetRootAsGetChampionsLeagueTableResp(reply);
    }

    public static async Task<UpdateChampionsLeagueProgressResp> RequestUpdateChampionsLeagueProgress(
        string appName, string userId, string seasonId, ushort currLevel, string rootRefPath)
    {
        var reply = await Send(
            "updateChampionsLeagueProgress",
            b => UpdateChampionsLeagueProgressReq.CreateUpdateChampionsLeagueProgressReq(
                b, Text(b, appName), Text(b, rootRefPath), Text(b, userId), Text(b, seasonId), currLevel).Value);
        return UpdateChampionsLeagueProgressResp.GetRootAsUpdateChampionsLeagueProgressResp(reply);
    }

    public static async Task<GetChampionsLeagueRewardResp> RequestGetChampionsLeagueReward(
        string appName, string userId, string seasonId, string tableId, string rootRefPath)
    {
        var reply = await Send(
            "getChampionsLeagueReward",
            b => GetChampionsLeagueRewardReq.CreateGetChampionsLeagueRewardReq(
                b, Text(b, appName), Text(b, rootRefPath), Text(b, userId), Text(b, seasonId), Text(b, tableId)).Value);
        return GetChampionsLeagueRewardResp.GetRootAsGetChampionsLeagueRewardResp(reply);
    }

    public static async Task<DeleteUserResp> RequestDeleteUser(string appName, string userId, string rootRefPath)
    {
        var reply = await Send(
            "deleteUser",
            b => DeleteUserReq.CreateDeleteUserReq(b, Text(b, appName), Text(b, rootRefPath), Text(b, userId)).Value);
        return DeleteUserResp.GetRootAsDeleteUserResp(reply);
    }

    /// <summary>
    /// A null stops the request before anything is sent, and reaches the caller as
    /// `ArgumentNullException`, not as `LeagueSilence`.
    /// </summary>
    static StringOffset Text(FlatBufferBuilder builder, string text) =>
        builder.CreateString(text ?? throw new ArgumentNullException(nameof(text)));

    static async Task<ByteBuffer> Send(string api, Func<FlatBufferBuilder, int> write)
    {
        // 256 is only the size in bytes to begin with: the builder grows if the request is longer.
        var question = new FlatBufferBuilder(256);
        question.Finish(write(question));
        var (error, reply) = await WebRequest(api, Crypto.EncryptWithAES(question.SizedByteArray()));
        // An error text or a blank answer counts as silence. An answer that arrives but isn't
        // valid Base64 after decryption throws `FormatException` instead.
        if (!string.IsNullOrWhiteSpace(error.text) || string.IsNullOrWhiteSpace(reply)) throw new LeagueSilence();
        // The decrypted text is itself Base64, so it's decoded once more to get the buffer. Answer
        // types read their fields from these bytes on access.
        return new ByteBuffer(Convert.FromBase64String(Crypto.DecryptWithAES(reply)));
    }

    /// <summary>
    /// Sends `sendData` as it is and leaves the error for the caller to check; encryption and
    /// `LeagueSilence` belong to `Send`.
    /// </summary>
    public static async Task<WebReqRes> WebRequest(string api, string sendData)
    {
        // The slash is added here, so a base ending in `/championsLeague_v2` gives
        // `/championsLeague_v2/deleteUser`.
        var (error, reply) = await WebRequestHelper.Post($"{cloudFunctionsUrl}/{api}", sendData, TimeOut, null);
        return new(error, reply);
    }

    sealed class Address { public string Url = ""; }
}
