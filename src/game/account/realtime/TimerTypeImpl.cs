using Glintmoor.Engine;

namespace Glintmoor.Game.Account.Realtime;

/// What the game counts down beside the player's boosters.
public sealed class TimerTypeImpl(int val, string name) : TimerType(val, name)
{
    public static readonly TimerTypeImpl TeamRequestHeartCooltime = new(1, nameof(TeamRequestHeartCooltime));
    public static readonly TimerTypeImpl ChampionsLeagueEnd = new(2, nameof(ChampionsLeagueEnd));
}

/// Where in the realtime backend this player lives: with everybody else, or in a tree of its own for trials.
public static class PlayersTree
{
    const string PathKey = "TeamDB_RootRefPath";

    public static string Path { get => Preferences.GetString(PathKey).ToUpperInvariant(); set => Preferences.SetString(PathKey, value); }
}
