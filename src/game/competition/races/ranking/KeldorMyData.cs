using Glintmoor.Engine;
using Glintmoor.Game.Account;
using Glintmoor.Game.Competition.Races.Ranking.Keldor;
using Glintmoor.Game.Platform.Backend;
using Environment = Glintmoor.Game.Platform.Backend.Environment;
using JsonIgnore = System.Text.Json.Serialization.JsonIgnoreAttribute;

namespace Glintmoor.Game.Competition.Races.Ranking;

/// <summary>The player's data in one race, as counted on this machine.</summary>
public sealed class KeldorMyData
{
    public string? rankingUniqueId;
    public DateTime localEndTime;
    public int score, lastSubmittedScore, rank;
    public bool isAlive = true, isJoinable = true;
    public Dictionary<string, object?> metaDatas = [];

    /// <summary>True if the service knows of fewer points than this machine.</summary>
    public bool isNeedSubmit;
    [JsonIgnore] public KeldorItemData? myItemData;

    public static KeldorMyData Create(RankingDocument rankingDoc)
    {
        var made = new KeldorMyData();
        made.UpdateWithRankingDocument(rankingDoc);
        return made;
    }

    public void UpdateWithRankingDocument(RankingDocument rankingDoc)
    {
        rankingUniqueId = rankingDoc.rankingUniqueId;
        isAlive = rankingDoc.isAlive;
        isJoinable = rankingDoc.isJoinable;
    }

    public void AppendScore(int delta) => score += delta;

    /// <summary>Takes over the player's row. Their score never falls: points that the service doesn't know yet are kept, and sent again.</summary>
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

/// <summary>The player's data in all races, by the feature that a race belongs to.</summary>
public sealed class KeldorMyDataSet
{
    public Dictionary<string, string> rankingUniqueIdTable = [];
    public Dictionary<string, KeldorMyData> myDatas = [];
}

/// <summary>Keeps a `KeldorMyDataSet` in the preferences, one for each deployment of the services.</summary>
public sealed class KeldorMyDataStorage(Environment environment)
{
    KeldorMyDataSet set = new();

    public string SaveKey => "KeldorMyDataStorage_" + EnvironmentsString.From(environment);

    public bool IsEmpty => set.myDatas.Count == 0;
    public IReadOnlyCollection<string> GetAllRankingUniqueIds => set.rankingUniqueIdTable.Keys;
    public string? GetKeyByRankingUniqueId(string uniqueId) => set.rankingUniqueIdTable.GetValueOrDefault(uniqueId);
    public KeldorMyData? GetMyData(string key) => set.myDatas.GetValueOrDefault(key);

    /// <summary>A damaged text counts as none, since the service knows the races, too.</summary>
    public void Load()
    {
        var text = Preferences.GetString(SaveKey);
        if (text.Length == 0) return;
        try { set = JsonConverter.Deserialize<KeldorMyDataSet>(text) ?? new(); }
        catch (System.Text.Json.JsonException e) { Debugger.Warning($"KeldorMyDataStorage : {e.Message}"); }
        (set.myDatas, set.rankingUniqueIdTable) = (set.myDatas ?? [], set.rankingUniqueIdTable ?? []);
    }

    /// <summary>Saves the data without letting the game wait for the disk.</summary>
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

    /// <summary>Removes the races in which the service doesn't know a group of the player's any more.</summary>
    public void TrimWithGetRankingDocumentsResponse(GetRankingDocumentsResult resp)
    {
        var known = (resp.groups ?? []).Select(static g => g.rankingUniqueId).ToHashSet();
        foreach (var (key, _) in set.myDatas.Where(d => !known.Contains(d.Value.rankingUniqueId ?? "")).ToArray()) Remove(key);
    }
}
