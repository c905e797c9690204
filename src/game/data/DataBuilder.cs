using ProtoBuf;
using ProtoBuf.Meta;

namespace Glintmoor.Game.Data;

/// Reads and writes the files of levels and of their catalogue: Protocol Buffers, one message a file.
public static class DataBuilder
{
    static readonly RuntimeTypeModel model = RuntimeTypeModel.Create("Levels");

    /// The readers are made from their types, which takes a while: begun early, on another thread, nobody waits for it.
    public static void Prepare() => _ = prepared.Value;

    static readonly Lazy<bool> prepared = new(static () =>
    {
        foreach (var type in new[] { typeof(Root), typeof(Level.GameData) }) model.Add(type, true);
        model.CompileInPlace();
        // The first read is the slow one.
        _ = (model.Deserialize<Root>(ReadOnlyMemory<byte>.Empty), model.Deserialize<Level.GameData>(ReadOnlyMemory<byte>.Empty));
        return true;
    });

    public static T Decode<T>(byte[] bytes) where T : class => model.Deserialize<T>(new ReadOnlyMemory<byte>(bytes));

    /// What holds 0 or false can be written like everything else, for readers that have other defaults.
    public static byte[] Encode<T>(T data, bool keepsZeros = false) where T : class
    {
        using var stream = new MemoryStream();
        (keepsZeros ? whole : model).Serialize(stream, data);
        return stream.ToArray();
    }

    static readonly RuntimeTypeModel whole = Whole();

    static RuntimeTypeModel Whole()
    {
        var made = RuntimeTypeModel.Create("Whole levels");
        made.UseImplicitZeroDefaults = false;
        return made;
    }

    /// A reader sees the old file or the new one, never half of one.
    public static void Replace(string file, byte[] bytes)
    {
        Directory.CreateDirectory(Path.GetDirectoryName(file)!);
        var next = $"{file}.{Environment.ProcessId}";
        File.WriteAllBytes(next, bytes);
        File.Move(next, file, true);
    }

    /// What a file that isn't whole makes the reader throw.
    public static bool IsDamage(Exception e) =>
        e is ProtoException or EndOfStreamException or OverflowException or InvalidOperationException or ArgumentException;
}
