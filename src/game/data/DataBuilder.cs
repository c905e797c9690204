using ProtoBuf;
using ProtoBuf.Meta;

namespace Glintmoor.Game.Data;

/// <summary>Reads and writes the files of levels and of their catalogue: Protocol Buffers, one message a file.</summary>
public static class DataBuilder
{
    static readonly RuntimeTypeModel model = RuntimeTypeModel.Create("Levels");

    /// <summary>Creates the readers for all message types, which takes a while. Call it early, on another thread.</summary>
    public static void Prepare() => _ = prepared.Value;

    static readonly Lazy<bool> prepared = new(static () =>
    {
        foreach (var type in new[] { typeof(Root), typeof(Level.GameData) }) model.Add(type, true);
        model.CompileInPlace();
        // The first read takes much longer than all others.
        _ = (model.Deserialize<Root>(ReadOnlyMemory<byte>.Empty), model.Deserialize<Level.GameData>(ReadOnlyMemory<byte>.Empty));
        return true;
    });

    public static T Decode<T>(byte[] bytes) where T : class => model.Deserialize<T>(new ReadOnlyMemory<byte>(bytes));

    /// <summary>`keepsZeros` also writes members that are 0 or false, for readers that have other defaults.</summary>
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

    /// <summary>Replaces a file in one step: a reader finds the old one or the new one, never a part of it.</summary>
    public static void Replace(string file, byte[] bytes)
    {
        Directory.CreateDirectory(Path.GetDirectoryName(file)!);
        var next = $"{file}.{Environment.ProcessId}";
        File.WriteAllBytes(next, bytes);
        File.Move(next, file, true);
    }

    /// <summary>Whether the exception comes from reading a damaged file.</summary>
    public static bool IsDamage(Exception e) =>
        e is ProtoException or EndOfStreamException or OverflowException or InvalidOperationException or ArgumentException;
}
