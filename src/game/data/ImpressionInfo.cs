using ProtoBuf;

namespace Glintmoor.Game.Data;

/// When and how many pieces of one blocker type appear during play.
[ProtoContract]
public sealed class ImpressionInfo
{
    [ProtoMember(1)] public bool enable;

    /// Player moves between spawns.
    [ProtoMember(2)] public int interval;

    /// Below this many on the board the turn's budget doesn't count.
    [ProtoMember(3, IsRequired = true)] public int minCount = 1;
    [ProtoMember(4, IsRequired = true)] public int maxCount = 1;

    /// Budget of one turn.
    [ProtoMember(5)] public int spawnCount;

    /// The kind that the helm and compass types spawn.
    [ProtoMember(6)] public int spawnType;
}
