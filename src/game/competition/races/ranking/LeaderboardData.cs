using System.Globalization;
using Glintmoor.Engine;
using Glintmoor.Game.Competition.Races.Ranking.Keldor;
using JsonIgnore = System.Text.Json.Serialization.JsonIgnoreAttribute;

namespace Glintmoor.Game.Competition.Races.Ranking;

/// <summary>A player's row on a board. Each race has its own kind.</summary>
public abstract class KeldorItemData
{
    public string? UserId { get; protected set; }
    public virtual string Name { get; protected set; } = "";
    public int Score { get; protected set; }

    /// <summary>From 1 on.</summary>
    public int Rank { get; protected set; }
    public Dictionary<string, object?>? MetaData { get; protected set; }

    public abstract void SetData(string name, LeaderboardValue leaderboardValue, int rank);
    public abstract TeamInfo? TeamInfo { get; }
}

/// <summary>A player's team, as others see it.</summary>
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

    /// <summary>The index of the team's badge; -1 if it has none.</summary>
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

/// <summary>The standings of a group, the leader first.</summary>
public sealed class LeaderboardData
{
    /// <summary>On this machine's clock, in UTC.</summary>
    public DateTime localEndTime;
    public bool isOver;
    [JsonIgnore] public List<KeldorItemData> itemDatas = [];
    public string? groupId;
    public int tier;
    public DateTime groupCreatedAt;

    public void SetEndTime(int remainingSeconds) => localEndTime = World.Current.Clock.Now.UtcDateTime.AddSeconds(remainingSeconds);
}
