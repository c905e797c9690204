using ProtoBuf;

namespace Glintmoor.Game.Data;

/// A message of the level files that no field holds yet.
[ProtoContract]
public sealed class CollectBlock
{
    [ProtoMember(1)] public int blockNumber;
    [ProtoMember(2)] public int color;
}
