/*
 * Compares the player's races saved on this machine with the ranking service, and keeps
 * short-lived copies of the rankings and of the features' boards. The constructor loads the saved
 * data and starts UpdateAll, which repeats Compare in the background until it succeeds; calls such
 * as GetTargetRanking wait for the first try through HasTried and go on only in the state Ready.
 * Replies become boards in TransformLeaderboardData and go into the feature's cache, whose update
 * handler writes rank and score into the KeldorMyData. If a board shows fewer points than are
 * counted here, isNeedSubmit is set, and the total is sent again through Send.
 */
using Glintmoor.Engine;
using Glintmoor.Game.Account;
using Glintmoor.Game.Competition.Races.Ranking.Keldor;
using Glintmoor.Game.Platform.Backend;
using Environment = Glintmoor.Game.Platform.Backend.Environment;

namespace Glintmoor.Game.Competition.Races.Ranking;

public enum KeldorState
{
    /// <summary>The races known on this machine are being compared with the service.</summary>
    TryInitialize,
    /// <summary>
    /// Also reached when the service answers "user not found", so it doesn't mean that the player
    /// has a race.
    /// </summary>
    Ready,
    /// <summary>
    /// The last try failed. Callers get null or a failure at once instead of waiting, while
    /// UpdateAll may still be trying again.
    /// </summary>
    FailInitialize,
}

/// <summary>The rankings of one deployment. Keeps what is known of them, and compares it with the service.</summary>
public sealed partial class KeldorHelperImpl
{
    /// <summary>
    /// Failed tries are followed by pauses of 5, 10, 20, 40, 80, 160 and then 300 seconds, as 320
    /// is cut to LongestPause.
    /// </summary>
    const double RankingsSeconds = 1, BoardSeconds = 30, FirstPause = 5, LongestPause = 300;

    readonly Dictionary<string, TimerCache<LeaderboardData>> leaderboardCaches = [];
    readonly KeldorMyDataStorage myDataStorage;
    readonly TimerCache<RankingDocument[]> rankingsCache;
    /// <summary>
    /// Number of the newest UpdateAll. A loop that holds a lower one has been replaced and must not
    /// set CurrentState.
    /// </summary>
    int run;

    public KeldorState CurrentState { get; private set; } = KeldorState.TryInitialize;

    public KeldorHelperImpl(Environment environment)
    {
        myDataStorage = new(environment);
        // Must come before UpdateAll, since Compare trims and completes the loaded races.
        myDataStorage.Load();
        rankingsCache = CreateRankingsCache();
        UpdateAll();
    }

    static string? SessionKey => TorvaneHelper.SessionKey;
    static string DeviceId => FennickHelper.DeviceId;

    // Reports a missing user, but lets the call go on.
    static void Check(IKeldorUser? user, [System.Runtime.CompilerServices.CallerMemberName] string operation = "") =>
        Debugger.Assert(user != null, $"Keldor :: KeldorHelper :: {operation} : user is null !");

    /// <summary>
    /// Ends after a failed try as well, so callers have to look at CurrentState next.
    /// </summary>
    Task HasTried() => Wait.Until(() => CurrentState != KeldorState.TryInitialize);

    // ---- What is kept for a while ----

    TimerCache<RankingDocument[]> CreateRankingsCache()
    {
        var cache = new TimerCache<RankingDocument[]>(TimeSpan.FromSeconds(RankingsSeconds), GetRankings);
        cache.OnUpdateCache += documents =>
        {
            foreach (var document in documents) MyDataOf(document)?.UpdateWithRankingDocument(document);
        };
        return cache;
    }

    KeldorMyData? MyDataOf(RankingDocument document) =>
        myDataStorage.GetKeyByRankingUniqueId(document.rankingUniqueId) is { } key ? myDataStorage.GetMyData(key) : null;

    TimerCache<LeaderboardData> CreateLeaderboardCache(IKeldorUser user, KeldorMyData myData)
    {
        Check(user);
        var cache = leaderboardCaches[user.Key] = new TimerCache<LeaderboardData>(
            TimeSpan.FromSeconds(BoardSeconds), () => GetMyGroupRankingData(user));
        // Ties the cache to this very KeldorMyData object. When Join makes a new one, it makes a
        // new cache too, or boards would update the old object.
        cache.OnUpdateCache += myData.UpdateWithLeaderboardData;
        return cache;
    }

    TimerCache<LeaderboardData>? GetLeaderboardCache(IKeldorUser user)
    {
        Check(user);
        // After a start the saved races have no cache yet, so it's made here on first use. Null
        // means that the feature has no race.
        return leaderboardCaches.GetValueOrDefault(user.Key)
            ?? (myDataStorage.GetMyData(user.Key) is { } own ? CreateLeaderboardCache(user, own) : null);
    }

    /// <summary>Lets the next reader of the feature's board load it anew.</summary>
    public void ReserveUpdateCache(IKeldorUser user)
    {
        Check(user);
        GetLeaderboardCache(user)?.ReserveUpdate();
    }

    /// <summary>Forgets the feature's race on this machine.</summary>
    public void RemoveCache(IKeldorUser user)
    {
        Check(user);
        // GetLeaderboardCache looks here before it looks into the storage, so a cache left behind
        // would keep serving the removed race.
        leaderboardCaches.Remove(user.Key);
        rankingsCache.ReserveUpdate();
        myDataStorage.Remove(user.Key);
        myDataStorage.Save();
    }

    public void RemoveAllCaches()
    {
        foreach (var user in KeldorHelper.KeldorUsers.Values) RemoveCache(user);
    }

    // Makes a board from the service's rows. Their order is the rank.
    static LeaderboardData? TransformLeaderboardData(
        IKeldorUser user, GroupDocument? group, Dictionary<string, LeaderboardValue>? rows, int remainingTime, bool isOver)
    {
        Check(user);
        if (rows == null) return null;
        Debugger.Verbose($"KeldorHelper :: TransformLeaderboardData .. {user.Key} .. remainingTime : {remainingTime}");
        var board = new LeaderboardData
        {
            isOver = isOver,
            tier = group?.tier ?? 0,
            groupId = group?._id,
            groupCreatedAt = group?.createdAt ?? default,
        };
        board.SetEndTime(remainingTime);
        // The part of the key before the first '|' is handed on as the name: "Ann|7" gives "Ann".
        // Ranks start at 1, and rows with equal scores still get different ones.
        foreach (var (place, (key, value)) in rows.Index())
            board.itemDatas.Add(user.CreateKeldorItemData(key.Split('|')[0], value, place + 1));
        return board;
    }

    // ---- What the service knows ----

    public async Task<RankingDocument?> GetTargetRanking(IKeldorUser user)
    {
        Check(user);
        await HasTried();
        if (CurrentState == KeldorState.Ready) return SelectTargetRanking(user, await rankingsCache.GetDataAsync());
        Debugger.Verbose("------------ GetTargetRanking :: current state is not Ready");
        return null;
    }

    static RankingDocument? SelectTargetRanking(IKeldorUser user, RankingDocument[]? rankings)
    {
        Check(user);
        return rankings == null ? null : user.SelectRanking(rankings);
    }

    public async Task<RankingDocument[]?> GetRankings()
    {
        if (!await TorvaneHelper.WaitReady()) return null;
        var reply = await Backend.GetRankings(SessionKey);
        if (reply?.result == "failure") Debugger.Verbose($"[keldor-base] GetRankings fail : reason : {reply.reason}");
        return reply?.result == "failure" ? null : reply?.rankings;
    }

    public async Task<GetRankingDocumentsResult?> GetRankingDocuments() =>
        await TorvaneHelper.WaitReady() ? await Backend.GetRankingDocuments(SessionKey, new(DeviceId)) : null;
    public static async Task<UpdateDeviceIdResponse?> UpdateDeviceId() =>
        await TorvaneHelper.WaitReady() ? await Backend.UpdateDeviceId(SessionKey, new(DeviceId)) : null;

    // ---- Comparing ----

    public void InitForSocial() => UpdateAll();

    /// <summary>Compares the races with the service, with growing pauses until it succeeds. A new call ends the ones before.</summary>
    public void UpdateAll()
    {
        // If a social login starts run 2 while run 1 awaits Compare, run 1 then finds 2 instead of
        // its own 1 and leaves without touching the state.
        var own = ++run;
        CurrentState = KeldorState.TryInitialize;
        Flow.Run(async () =>
        {
            for (var pause = FirstPause; ; pause = Math.Min(pause * 2, LongestPause))
            {
                var isReady = false;
                try { isReady = await Compare(); }
                catch (Exception e) when (e is not OperationCanceledException) { Debugger.Verbose($"KeldorHelper :: UpdateAll : {e.Message}"); }
                if (run != own) return;
                CurrentState = isReady ? KeldorState.Ready : KeldorState.FailInitialize;
                if (isReady || KeldorConfig.Url == null) return;
                await Wait.RealSeconds(pause);
                if (run != own) return;
                // The service only knows players with an account, so try to log in first.
                if (TorvaneHelper.CurrentState == LoginState.Disconnected) await TorvaneHelper.Reconnect();
            }
        });
    }

    async Task<bool> Compare()
    {
        if (await UpdateDeviceId() is not { result: "success" })
        {
            Debugger.Verbose("KeldorHelper :: UpdateAll : update device id fail");
            return false;
        }
        if (await GetRankingDocuments() is not { } known) return false;
        // The player has never raced. What this machine remembers stays.
        if (known.result == "failure") return known.reason == "user not found";
        // Comes before the loop, since it goes by groups: a race restored from rankings but
        // without a group would otherwise be dropped again at once.
        myDataStorage.TrimWithGetRankingDocumentsResponse(known);
        foreach (var document in known.rankings ?? [])
            if (MyDataOf(document) is { } own) own.UpdateWithRankingDocument(document);
            else RestoreMyData(document);
        // Take finds the feature by the stored key, so races must be restored first to get their
        // boards.
        foreach (var group in known.groups ?? []) Take(group, known);
        // Boards taken above may have set isNeedSubmit, for example when the service has 20 points
        // and this machine 30.
        await SyncLocalScoreIfNeed();
        myDataStorage.Save();
        return true;
    }

    void Take(GroupDocument group, GetRankingDocumentsResult known)
    {
        if (myDataStorage.GetKeyByRankingUniqueId(group.rankingUniqueId) is not { } key || KeldorHelper.GetKeldorUser(key) is not { } user)
            return;
        if (SelectTargetRanking(user, known.rankings ?? []) is not { } target) return;
        // Both times come from the service, so this machine's clock plays no part in the
        // difference. The cast drops fractions: 90.7 seconds become 90.
        var left = (int)(target.endTime - known.serverTime).TotalSeconds;
        GetLeaderboardCache(user)?.ForceUpdate(TransformLeaderboardData(user, group, group.leaderboard, left, group.isOver));
    }

    // Adds a race that only the service knows: the player joined it on another machine, or its data was lost here.
    void RestoreMyData(RankingDocument document)
    {
        if (FindKeldorUserWithRankingDocument(document) is { } user) myDataStorage.Add(user.Key, KeldorMyData.Create(document));
        else
            Debugger.Error(
                $"KeldorHelper :: RestoreMyData fail. could not found target KeldorUser. rankingUniqueId : {document.rankingUniqueId}");
    }

    /// <summary>
    /// If several features claim a ranking, the one added first gets it.
    /// </summary>
    static IKeldorUser? FindKeldorUserWithRankingDocument(RankingDocument document) =>
        KeldorHelper.KeldorUsers.Values.FirstOrDefault(u => u.IsTarget(document));

    Task SyncLocalScoreIfNeed()
    {
        IKeldorUser[] unheard =
            [.. KeldorHelper.KeldorUsers.Values.Where(u => myDataStorage.GetMyData(u.Key) is { isNeedSubmit: true })];
        return Task.WhenAll(unheard.Select(user =>
        {
            var sent = SubmitWithoutIncreaseScore(user, true);
            // Cleared without waiting for the answer. The next board on which the player's row is
            // lower sets it again.
            myDataStorage.GetMyData(user.Key)!.isNeedSubmit = false;
            return sent;
        }));
    }

    /// <summary>Sends the player's points again, without adding any.</summary>
    public async Task<LeaderboardData?> SubmitWithoutIncreaseScore(IKeldorUser user, bool ignoreKeldorState)
    {
        Check(user);
        if (myDataStorage.GetMyData(user.Key) is not { } own || !await TorvaneHelper.WaitReady()) return null;
        // Compare passes true: in the first try the state is still TryInitialize, and HasTried
        // would wait for Compare, which itself waits for this call.
        if (!ignoreKeldorState)
        {
            await HasTried();
            if (CurrentState != KeldorState.Ready)
            {
                myDataStorage.Save();
                return null;
            }
        }
        // GetTargetRanking also waits for the first try and gives null unless Ready, so Compare's
        // call has to read the cache directly.
        var target = ignoreKeldorState ? SelectTargetRanking(user, await rankingsCache.GetDataAsync()) : await GetTargetRanking(user);
        return target == null ? null : await Send(user, own, target, nameof(SubmitWithoutIncreaseScore));
    }

    // Sends the player's total instead of new points, since two calls may overtake each other.
    async Task<LeaderboardData?> Send(IKeldorUser user, KeldorMyData own, RankingDocument target, string operation)
    {
        // Copied before the first await, as own.score may grow meanwhile.
        var score = own.score;
        if (!await Preferences.Saved()) return null;
        var reply = await Backend.Submit(SessionKey, new(DeviceId, target.rankingId, user.Name, score));
        if (reply?.result == "failure") Debugger.Verbose($"[keldor-base] {operation} fail : reason : {reply.reason}");
        if (reply is null or { result: "failure" }) return null;
        var board = TransformLeaderboardData(user, reply.group, reply.rankings, reply.remainingTime, reply.isOver);
        // Points added since the score was copied make the row lower than own.score, so the
        // cache's handler marks them for another sending: with 20 sent and 30 counted,
        // isNeedSubmit becomes true.
        GetLeaderboardCache(user)?.ForceUpdate(board);
        return board;
    }
}
