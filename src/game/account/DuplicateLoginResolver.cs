namespace Glintmoor.Game.Account;

/// <summary>
/// A social identity may lead to an account with a save of its own: then the player chooses between the two saves,
/// and with them between the accounts.
/// </summary>
[SendInterface(typeof(IDuplicateLoginResolver))]
public sealed class DuplicateLoginResolver : IDuplicateLoginResolver
{
    public int executeOrder => 100;
    public bool IsReadyToResolve => FennickHelper.IsReadyToResolveDuplicateLogin;
    public bool IsPlayerBusy => FennickHelper.IsPlayerBusy;

    public Task<ResolveDuplicateLoginResult> Execute(
        string? clientUserId, string? clientSessionKey, string? serverUserId, string? serverSessionKey) =>
            FennickHelper.ResolveDuplicateLogin(serverSessionKey);

    public Task<bool> ProcessAfterResolve(ResolveDuplicateLoginResult result) => FennickHelper.ProcessAfterResolve(result);
}

public static partial class FennickHelper
{
    public static bool IsReadyToResolveDuplicateLogin => IsDataObjectReady && state.Resolver is { IsReadyToResolve: true };
    public static bool IsPlayerBusy => state.Resolver is { IsPlayerBusy: true };

    internal static async Task<ResolveDuplicateLoginResult> ResolveDuplicateLogin(string? serverSessionKey)
    {
        switch (await LoadDataIfNotEqual(serverSessionKey))
        {
            case { result: "firstSync" }: return ResolveDuplicateLoginResult.SelectClient;
            case { result: "success" } reply when DeserializeWithDataObjects(reply.serverData) is { } serverDatas
                && await WaitUntilReadyToResolveConflict():
                switch (await state.Resolver!.Execute(LastUpdatedAt, GetAllClientDataObjects(), reply.lastUpdatedAt, serverDatas))
                {
                    case ResolveDataConflictResult.SelectClient: return ResolveDuplicateLoginResult.SelectClient;
                    case ResolveDataConflictResult.SelectServer:
                        state.ServerSave = (serverDatas, reply.lastUpdatedAt);
                        return ResolveDuplicateLoginResult.SelectServer;
                }
                break;
            case var reply:
                Debugger.Verbose(
                    $"Fennick :: ResolveDuplicateLogin : fail LoadDataIfNotEqual : result {reply?.result} / reason {reply?.reason}");
                break;
        }
        return ResolveDuplicateLoginResult.Error;
    }

    /// <summary>
    /// Carries out the player's choice. The other account's save is written before the device changes over to that account,
    /// so that a failure leaves everything as it was.
    /// </summary>
    internal static async Task<bool> ProcessAfterResolve(ResolveDuplicateLoginResult result)
    {
        switch (result)
        {
            case ResolveDuplicateLoginResult.SelectClient: return await ReplaceDataIfNotEqual();
            case ResolveDuplicateLoginResult.SelectServer when state.ServerSave is { } save
                && await UpdateDeviceId(TorvaneHelper.ServerSessionKey):
                await SaveToClient(save.Records, save.Stamp);
                state.ServerSave = null;
                return true;
            default: return false;
        }
    }

    static void OnCompleteResolveDuplicateLoginFromTorvane(bool succeeded, ResolveDuplicateLoginResult result) =>
        state.Resolved = succeeded ? result : ResolveDuplicateLoginResult.Error;

    // Returns the choice that the player made during the login, so that they aren't asked again.
    static (SyncResult, ResolveDataConflictResult) TakeResolved()
    {
        var resolved = state.Resolved;
        state.Resolved = ResolveDuplicateLoginResult.Error;
        return (SyncResult.Success, resolved switch
        {
            ResolveDuplicateLoginResult.SelectClient => ResolveDataConflictResult.SelectClient,
            ResolveDuplicateLoginResult.SelectServer => ResolveDataConflictResult.SelectServer,
            _ => ResolveDataConflictResult.Error,
        });
    }
}
