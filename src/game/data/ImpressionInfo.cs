using ProtoBuf;

namespace Glintmoor.Game.Data;

/// <summary>When and how many pieces of one blocker type appear during play.</summary>
[ProtoContract]
public sealed class ImpressionInfo
{
    [ProtoMember(1)] public bool enable;

    /// <summary>Player moves between spawns.</summary>
    [ProtoMember(2)] public int interval;

    /// <summary>While fewer than this are on the board, the turn's budget doesn't matter.</summary>
    [ProtoMember(3, IsRequired = true)] public int minCount = 1;
    [ProtoMember(4, IsRequired = true)] public int maxCount = 1;

    /// <summary>How many may appear in one turn.</summary>
    [ProtoMember(5)] public int spawnCount;

    /// <summary>Id of the piece that appears. Only the rules for helms and compasses name it.</summary>
    [ProtoMember(6)] public int spawnType;
}
