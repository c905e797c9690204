using ProtoBuf;

namespace Glintmoor.Game.Data;

/// When and how many pieces of one blocker type appear during play.
[ProtoContract]
public sealed class ImpressionInfo
{
    [ProtoMember(1)] public bool enable;

    /// Player moves between spawns.
    [ProtoMember(2)] public int interval;

    /// While fewer than this are on the board, the turn's budget doesn't matter.
    [ProtoMember(3, IsRequired = true)] public int minCount = 1;
    [ProtoMember(4, IsRequired = true)] public int maxCount = 1;

    /// How many may appear in one turn.
    [ProtoMember(5)] public int spawnCount;

    /// Id of the piece that appears. Only the rules for helms and compasses name it.
    [ProtoMember(6)] public int spawnType;
}
