using ProtoBuf;
using ProtoBuf.Meta;

namespace Glintmoor.Game.Data;

/// Reads and writes the files of levels and of their catalogue: Protocol Buffers, one message a file.
public static class DataBuilder
{
    static readonly RuntimeTypeModel model = RuntimeTypeModel.Create("Levels");

    public static T Decode<T>(byte[] bytes) where T : class => model.Deserialize<T>(new ReadOnlyMemory<byte>(bytes));

    public static byte[] Encode<T>(T data) where T : class
    {
        using var stream = new MemoryStream();
        model.Serialize(stream, data);
        return stream.ToArray();
    }

    /// What a file that isn't whole makes the reader throw.
    public static bool IsDamage(Exception e) => e is ProtoException or EndOfStreamException or OverflowException or InvalidOperationException or ArgumentException;
}
