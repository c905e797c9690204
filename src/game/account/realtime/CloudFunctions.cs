using Glintmoor.Engine;
using Glintmoor.Messages.EntryProtocol;
using Google.FlatBuffers;
using ChestProto = Glintmoor.Messages.TeamChestProtocol;
using RushProto = Glintmoor.Messages.TeamRushProtocol;
using StarRush = Glintmoor.Messages.StarRushProtocol;

namespace Glintmoor.Game.Account.Realtime;

/// <summary>
/// Sends all calls to the realtime backend's functions, encrypted and to one address. Any answer may also contain
/// the state of the player's races and team events. Events are raised for these before the call returns.
/// </summary>
public static class CloudFunctions
{
    const float TimeOut = 15;

    public interface IEntryRespStateHandler
    {
        void HandleState(EntryResp resp);
    }

    public interface IErrorCodeHandler
    {
        void DealWithError(ErrorCode error);
    }

    public interface ITimeDiffHandler
    {
        /// <summary>Milliseconds.</summary>
        void DealWithTimeDiff(long timeDiff);
    }

    static State state => World.Current.Get<State>();

    public static event Action<StarRush.StarRushState> OnStarRushStateChanged
    {
        add => state.StarRush += value;
        remove => state.StarRush -= value;
    }
    public static event Action<StarRush.StarRushTable> OnStarRushTableChanged
    {
        add => state.StarRushTable += value;
        remove => state.StarRushTable -= value;
    }
    public static event Action<ChestProto.TeamChestState> OnTeamChestStateChanged
    {
        add => state.TeamChest += value;
        remove => state.TeamChest -= value;
    }
    public static event Action<RushProto.TeamRushState> OnTeamRushStateChanged
    {
        add => state.TeamRush += value;
        remove => state.TeamRush -= value;
    }

    public static void InvokeStarRushStateChanged(StarRush.StarRushState table) => state.StarRush?.Invoke(table);
    public static void InvokeStarRushTableChanged(StarRush.StarRushTable table) => state.StarRushTable?.Invoke(table);
    public static void InvokeTeamChestStateChanged(ChestProto.TeamChestState table) => state.TeamChest?.Invoke(table);
    public static void InvokeTeamRushStateChanged(RushProto.TeamRushState table) => state.TeamRush?.Invoke(table);

    public static void SetUrl(string url) => state.url = url;
    public static string GetUrl() => state.url;
    public static void SetTestDBName(string name) => state.testDBName = name;
    public static void SetStateHandler(IEntryRespStateHandler? handler) => state.stateHandler = handler;
    public static void SetErrorCodeHandler(IErrorCodeHandler? handler) => state.errorHandler = handler;
    public static void SetTimeDiffHandler(ITimeDiffHandler? handler) => state.timeDiffHandler = handler;

    /// <summary>
    /// An answer is passed on in a fixed order: error, time difference, `preCallback`, states.
    /// An unreadable one isn't passed on at all, and throws an <see cref="IOException"/>.
    /// </summary>
    public static async Task<(WebRequestError, ErrorCode, byte[]?)> Send(
        string api, byte[] data, Action<WebRequestError, ErrorCode, byte[]?>? preCallback = null)
    {
        var own = state;
        var (error, reply) = await WebRequestHelper.Post(own.url, Crypto.EncryptWithAES(Envelope(api, data)), TimeOut, null);
        Debugger.Verbose($"cloud functions {api} : {reply?.Length ?? 0} letters, {error.text}");
        if (!string.IsNullOrWhiteSpace(error.text) || string.IsNullOrWhiteSpace(reply))
        {
            preCallback?.Invoke(error, ErrorCode.NetworkError, null);
            own.errorHandler?.DealWithError(ErrorCode.NetworkError);
            return (error, ErrorCode.NetworkError, null);
        }
        var (resp, content) = Read(reply);
        if (resp.Error != ErrorCode.None) own.errorHandler?.DealWithError(resp.Error);
        own.timeDiffHandler?.DealWithTimeDiff(resp.TimeDiff);
        preCallback?.Invoke(error, resp.Error, content);
        Tell(resp.GetCurrStarRushStateArray(), static b => InvokeStarRushStateChanged(StarRush.StarRushState.GetRootAsStarRushState(b)));
        Tell(resp.GetUserStarRushTableArray(), static b => InvokeStarRushTableChanged(StarRush.StarRushTable.GetRootAsStarRushTable(b)));
        Tell(resp.GetTeamChestStateArray(), static b => InvokeTeamChestStateChanged(ChestProto.TeamChestState.GetRootAsTeamChestState(b)));
        Tell(resp.GetTeamRushStateArray(), static b => InvokeTeamRushStateChanged(RushProto.TeamRushState.GetRootAsTeamRushState(b)));
        own.stateHandler?.HandleState(resp);
        return (error, resp.Error, content);
    }

    static (EntryResp, byte[]?) Read(string reply)
    {
        try
        {
            var resp = EntryResp.GetRootAsEntryResp(new ByteBuffer(Convert.FromBase64String(Crypto.DecryptWithAES(reply))));
            return (resp, resp.GetDataArray());
        }
        catch (Exception e) { throw new IOException($"The answer can't be read: {e.Message}", e); }
    }

    internal static Task<(WebRequestError, ErrorCode, byte[]?)> Send<T>(
        string api, Func<FlatBufferBuilder, Offset<T>> question, Action<WebRequestError, ErrorCode, byte[]?>? preCallback = null)
        where T : struct => Send(api, Bytes(question), preCallback);

    static void Tell(byte[]? table, Action<ByteBuffer> tell)
    {
        if (table is { Length: > 0 }) tell(new ByteBuffer(table));
    }

    // Wraps the data of a call with the call's name and the player's id. The id is left out until it's confirmed.
    static byte[] Envelope(string api, byte[] data)
    {
        var builder = new FlatBufferBuilder(data.Length + 128);
        var ids = UserIdManager.Instance;
        var user = ids.IsUserIdConfirmed && !string.IsNullOrEmpty(ids.GetCurrentUserId())
            ? builder.CreateString(ids.GetCurrentUserId())
            : default;
        var tree = builder.CreateString(state.testDBName);
        var name = builder.CreateString(api);
        var content = EntryReq.CreateDataVector(builder, data);
        builder.Finish(EntryReq.CreateEntryReq(builder, user, tree, name, content).Value);
        return builder.SizedByteArray();
    }

    /// <summary>Writes the table of a request into a buffer of its own.</summary>
    internal static byte[] Bytes<T>(Func<FlatBufferBuilder, Offset<T>> make) where T : struct
    {
        var builder = new FlatBufferBuilder(64);
        builder.Finish(make(builder).Value);
        return builder.SizedByteArray();
    }

    sealed class State
    {
        public string url = "", testDBName = "";
        public IEntryRespStateHandler? stateHandler;
        public IErrorCodeHandler? errorHandler;
        public ITimeDiffHandler? timeDiffHandler;
        public Action<StarRush.StarRushState>? StarRush;
        public Action<StarRush.StarRushTable>? StarRushTable;
        public Action<ChestProto.TeamChestState>? TeamChest;
        public Action<RushProto.TeamRushState>? TeamRush;
    }
}
