using Glintmoor.Engine;
using Glintmoor.Game.Competition.Races.Ranking;
using Glintmoor.Game.Competition.Races.Ranking.Keldor;
using Glintmoor.Game.Platform.Backend;
using Environment = Glintmoor.Game.Platform.Backend.Environment;

namespace Glintmoor.Game.Attic;

/// <summary>Stores the last known state of leaderboards, to show it before the service answers. The rows of players aren't stored.</summary>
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
