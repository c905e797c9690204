using Glintmoor.Engine;

namespace Glintmoor.Game.Account.Realtime;

/// <summary>The game's timers besides those of the player's boosters.</summary>
public sealed class TimerTypeImpl(int val, string name) : TimerType(val, name)
{
    public static readonly TimerTypeImpl TeamRequestHeartCooltime = new(1, nameof(TeamRequestHeartCooltime));
    public static readonly TimerTypeImpl ChampionsLeagueEnd = new(2, nameof(ChampionsLeagueEnd));
}

/// <summary>The part of the realtime tree that this game uses. If `Path` is empty, it's that of all players, else a separate one for tests.</summary>
public static class PlayersTree
{
    const string PathKey = "TeamDB_RootRefPath";

    public static string Path { get => Preferences.GetString(PathKey).ToUpperInvariant(); set => Preferences.SetString(PathKey, value); }
}
