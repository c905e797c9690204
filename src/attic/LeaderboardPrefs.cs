using Glintmoor.Engine;
using Glintmoor.Game.Competition.Races.Ranking;
using Glintmoor.Game.Competition.Races.Ranking.Keldor;
using Glintmoor.Game.Platform.Backend;
using Environment = Glintmoor.Game.Platform.Backend.Environment;

namespace Glintmoor.Game.Attic;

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
