using ProtoBuf;

namespace Glintmoor.Game.Data;

/// <summary>A message type of the level files' format, which no field uses yet.</summary>
[ProtoContract]
public sealed class CollectBlock
{
    [ProtoMember(1)] public int blockNumber;
    [ProtoMember(2)] public int color;
}
