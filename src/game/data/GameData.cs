using ProtoBuf;

namespace Glintmoor.Game.Data;

/// <summary>The player's progress in the game as a whole, not in a single level. Two are equal if their records are.</summary>
[ProtoContract]
public sealed class GameData : ContextHolder<GameData.Record>, IEquatable<GameData>
{
    [ProtoMember(1)] public string? key;

    public override string? GetKey() => key;

    public bool Equals(GameData? other) => other is not null && record == other.record;
    public override bool Equals(object? other) => Equals(other as GameData);
    public override int GetHashCode() => key?.GetHashCode() ?? 0;
    public static bool operator ==(GameData? a, GameData? b) => a?.Equals(b) ?? b is null;
    public static bool operator !=(GameData? a, GameData? b) => !(a == b);

    public sealed record Record
    {
        public int TotalClearedLevelCount { get; set; }
        public int StraightWinCount { get; set; }
        public bool RainbowUnlocked { get; set; }
        public bool HammerUnlocked { get; set; }
        public bool CrossHammerUnlocked { get; set; }
        public int RecentPlayedLevel { get; set; }
    }
}
