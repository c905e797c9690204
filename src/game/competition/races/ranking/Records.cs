using System.Globalization;
using Glintmoor.Engine;
using Glintmoor.Game.Account;
using Glintmoor.Game.Competition.Races.Ranking.Keldor;
using Glintmoor.Game.Platform.Backend;
using Environment = Glintmoor.Game.Platform.Backend.Environment;
using JsonIgnore = System.Text.Json.Serialization.JsonIgnoreAttribute;

namespace Glintmoor.Game.Competition.Races.Ranking;

/// A row of a board, as a race shows it.
public abstract class KeldorItemData
{
    public string? UserId { get; protected set; }
    public virtual string Name { get; protected set; } = "";
    public int Score { get; protected set; }

    /// From 1 on.
    public int Rank { get; protected set; }
    public Dictionary<string, object?>? MetaData { get; protected set; }

    public abstract void SetData(string name, LeaderboardValue leaderboardValue, int rank);
    public abstract TeamInfo? TeamInfo { get; }
}

/// Somebody's team, as others see it.
public sealed class TeamInfo
{
    public string teamId { get; }
    public string teamName { get; }
    public Dictionary<string, object?>? metaData { get; }
    public Dictionary<string, object?> coreData { get; }

    public TeamInfo(Dictionary<string, object?>? dict)
    {
        Debugger.Assert(dict != null, "Keldor :: TeamInfo :: constructor :: dict is null");
        coreData = dict ?? [];
        (teamId, teamName) = (Text("teamId"), Text("teamName"));
        metaData = coreData.GetValueOrDefault("metaData") as Dictionary<string, object?>;
    }

    string Text(string key) => Convert.ToString(coreData.GetValueOrDefault(key), CultureInfo.InvariantCulture) ?? "";

    /// -1 if it has none.
    public int teamBadge
    {
        get
        {
            if (metaData == null) return -1;
            if (metaData.GetValueOrDefault("badgeIndex") != null) return metaData.Number("badgeIndex") ?? -1;
            Debugger.Verbose("TeamInfo :: badgeIndex not found");
            return -1;
        }
    }
}

/// How a group stands, the leader first.
public sealed class LeaderboardData
{
    /// On this machine's clock, in UTC.
    public DateTime localEndTime;
    public bool isOver;
    [JsonIgnore] public List<KeldorItemData> itemDatas = [];
    public string? groupId;
    public int tier;
    public DateTime groupCreatedAt;

    public void SetEndTime(int remainingSeconds) => localEndTime = World.Current.Clock.Now.UtcDateTime.AddSeconds(remainingSeconds);
}

/// The player in one race, as this machine counts it.
public sealed class KeldorMyData
{
    public string? rankingUniqueId;
    public DateTime localEndTime;
    public int score, lastSubmittedScore, rank;
    public bool isAlive = true, isJoinable = true;
    public Dictionary<string, object?> metaDatas = [];

    /// The service knows of fewer points than this machine.
    public bool isNeedSubmit;
    [JsonIgnore] public KeldorItemData? myItemData;

    public static KeldorMyData Create(RankingDocument rankingDoc)
    {
        var made = new KeldorMyData();
        made.UpdateWithRankingDocument(rankingDoc);
        return made;
    }

    public void UpdateWithRankingDocument(RankingDocument rankingDoc) =>
        (rankingUniqueId, isAlive, isJoinable) = (rankingDoc.rankingUniqueId, rankingDoc.isAlive, rankingDoc.isJoinable);

    public void AppendScore(int delta) => score += delta;

    /// A score never falls: what the service hasn't heard of stays, and is told again.
    public void UpdateWithLeaderboardData(LeaderboardData board)
    {
        localEndTime = board.localEndTime;
        foreach (var (place, row) in board.itemDatas.Index())
        {
            if (row.UserId == null || row.UserId != TorvaneHelper.UserId) continue;
            isNeedSubmit = row.Score < score;
            if (!isNeedSubmit) score = lastSubmittedScore = row.Score;
            (rank, metaDatas, myItemData) = (place + 1, row.MetaData ?? [], row);
        }
    }
}

/// All of them, by the race that they belong to.
public sealed class KeldorMyDataSet
{
    public Dictionary<string, string> rankingUniqueIdTable = [];
    public Dictionary<string, KeldorMyData> myDatas = [];
}

/// Keeps them among the preferences, for each deployment of the services.
public sealed class KeldorMyDataStorage(Environment environment)
{
    KeldorMyDataSet set = new();

    public string SaveKey => "KeldorMyDataStorage_" + EnvironmentsString.From(environment);

    public bool IsEmpty => set.myDatas.Count == 0;
    public IReadOnlyCollection<string> GetAllRankingUniqueIds => set.rankingUniqueIdTable.Keys;
    public string? GetKeyByRankingUniqueId(string uniqueId) => set.rankingUniqueIdTable.GetValueOrDefault(uniqueId);
    public KeldorMyData? GetMyData(string key) => set.myDatas.GetValueOrDefault(key);

    /// A damaged text is none: the service knows the races.
    public void Load()
    {
        var text = Preferences.GetString(SaveKey);
        if (text.Length == 0) return;
        try { set = JsonConverter.Deserialize<KeldorMyDataSet>(text) ?? new(); }
        catch (System.Text.Json.JsonException e) { Debugger.Warning($"KeldorMyDataStorage : {e.Message}"); }
        (set.myDatas, set.rankingUniqueIdTable) = (set.myDatas ?? [], set.rankingUniqueIdTable ?? []);
    }

    /// On the disk soon, and no tick waits for it.
    public void Save() => Preferences.Together(() => Preferences.SetString(SaveKey, JsonConverter.Serialize(set)));

    public void Add(string key, KeldorMyData myData)
    {
        Remove(key);
        set.myDatas[key] = myData;
        set.rankingUniqueIdTable[myData.rankingUniqueId ?? ""] = key;
    }

    public void Remove(string key)
    {
        if (set.myDatas.Remove(key, out var old)) set.rankingUniqueIdTable.Remove(old.rankingUniqueId ?? "");
    }

    /// Only races in which the service still knows a group of this player's stay.
    public void TrimWithGetRankingDocumentsResponse(GetRankingDocumentsResult resp)
    {
        var known = (resp.groups ?? []).Select(static g => g.rankingUniqueId).ToHashSet();
        foreach (var (key, _) in set.myDatas.Where(d => !known.Contains(d.Value.rankingUniqueId ?? "")).ToArray()) Remove(key);
    }
}

/// How groups stood, for a game that wants to show them before the service answers. Rows aren't kept: only their race can make them.
public sealed class LeaderboardPrefs(Environment environment)
{
    readonly Dictionary<string, LeaderboardData?> boards = [];

    string KeyOf(string key) => $"LeaderboardDataStorage_{EnvironmentsString.From(environment)}_{key}";

    public LeaderboardData? this[string key]
    {
        get => boards.TryGetValue(key, out var known) ? known : boards[key] = PrefsUtil.GetObject<LeaderboardData>(KeyOf(key));
        set
        {
            if (this[key] == value) return;
            boards[key] = value;
            Preferences.SetString(KeyOf(key), value == null ? "" : JsonConverter.Serialize(value));
            Preferences.Flush();
        }
    }
}
