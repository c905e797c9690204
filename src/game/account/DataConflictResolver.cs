/*
 * Decides which of two saves the game goes on with, the device's or the account's, without writing
 * either. Execute takes the game record out of both sets, skips the question if the saves agree,
 * and otherwise turns the popup's answer into a result for the caller.
 */
namespace Glintmoor.Game.Account;

/// <summary>Asks the player which of two saves to go on with. Never during a level, and only if the saves really differ.</summary>
[SendInterface(typeof(IDataConflictResolver))]
public sealed class DataConflictResolver : IDataConflictResolver
{
    /// <summary>
    /// Execute doesn't check this itself, so its caller must.
    /// </summary>
    public bool IsReadyToResolve =>
        PageManager.CurrentPage is { } page && page.GetName() != "Loading" && !PageManager.IsChanging && !IsPlayerBusy;
    public bool IsPlayerBusy => PageManager.CurrentPage?.GetName() == "PlayPage";

    public async Task<ResolveDataConflictResult> Execute(
        string clientLastUpdatedAt, IReadOnlyDictionary<string, DataObjectBase> clientDatas,
        string? serverLastUpdatedAt, IReadOnlyDictionary<string, DataObjectBase> serverDatas)
    {
        var (server, client) = (Game(serverDatas), Game(clientDatas));
        // Agree relies on this check, as it uses the first game record without a null test.
        if (server == null || client == null) return ResolveDataConflictResult.Error;
        if (Agree(clientDatas, serverDatas)) return ResolveDataConflictResult.SelectClient;
        // A locked screen would keep the player from answering. It isn't locked again here.
        if (ScreenLock.IsLock) ScreenLock.Unlock();
        var keepsOwn = await DataSyncChoicePopup.Ask(new(
            server.TotalClearedLevelCount, Coins(serverDatas), client.TotalClearedLevelCount, Coins(clientDatas)));
        return keepsOwn switch
        {
            true => ResolveDataConflictResult.SelectClient,
            false => ResolveDataConflictResult.SelectServer,
            null => ResolveDataConflictResult.None,
        };
    }

    static UserGameData? Game(IReadOnlyDictionary<string, DataObjectBase> datas) =>
        datas.GetValueOrDefault(UserGameDataConverter.Name) as UserGameData;
    /// <summary>
    /// A missing wallet counts as 0 coins, so it agrees with one that holds none.
    /// </summary>
    static int Coins(IReadOnlyDictionary<string, DataObjectBase> datas) =>
        (datas.GetValueOrDefault(UserWalletDataConverter.Name) as UserWalletData)?.ToDictionary().GetValueOrDefault(Goods.Coin) ?? 0;

    // Whether both saves have the same of everything that a player could miss.
    static bool Agree(IReadOnlyDictionary<string, DataObjectBase> one, IReadOnlyDictionary<string, DataObjectBase> other) =>
        Game(one)!.Equals(Game(other)) && Coins(one) == Coins(other) && Levels(one).SequenceEqual(Levels(other));

    /// <summary>
    /// Sorting by key makes the order of the dictionaries irrelevant. Grades [3, 2] under
    /// "userleveldata@0" give ("userleveldata@0", 0, 3) and ("userleveldata@0", 1, 2). Scores
    /// aren't compared.
    /// </summary>
    static IEnumerable<(string, int, int)> Levels(IReadOnlyDictionary<string, DataObjectBase> datas) =>
        from data in datas.Values.OfType<UserLevelData>()
        orderby data.Key
        from level in data.listGrade.Index()
        select (data.Key, level.Index, level.Item);
}
