using System.Text.Json;
using Glintmoor.Engine;

namespace Glintmoor.Game.Data;

/// <summary>Base of data that's loaded once, at its first use, such as the catalogue of all levels (`Root`).</summary>
public abstract class DataContainer<T> where T : class, new()
{
    static readonly string fullName = "Data." + typeof(T).Name;
    static State state => World.Current.Get<State>();
    static string SetName => string.IsNullOrEmpty(state.Postfix) ? fullName : $"{fullName}.{state.Postfix}";

    /// <summary>The loaded data. If the bundle's file can't be read, it comes from the package. Null if that fails, too; the next call tries again.</summary>
    public static T? Data => state.Instance ??= LoadBinary();

    public static void SetStaticInstance(T data)
    {
        Debugger.Assert(data != null);
        state.Instance = data;
    }

    /// <summary>Chooses the set of levels that the next reload reads.</summary>
    public static void SetPostfix(string postfix)
    {
        Log.Info("DataContainer.SetPostfix : " + postfix);
        state.Postfix = postfix;
        ResourceFileSystem.subPath = postfix;
        Profile.SetPrefix("." + postfix);
    }

    public static string? GetPostfix() => state.Postfix;
    public static void Reload() => state.Instance = LoadBinary();

    /// <summary>Reads the data from the package's own resources.</summary>
    public static T? LoadBinary()
    {
        PrepareRecords();
        var start = World.Current.Clock.RealTime;
        var loaded = Resources.Bytes(SetName + ".bin") is { } bytes ? Decode(bytes) : null;
        Log.Info($"{SetName} Binary Loading done - {World.Current.Clock.RealTime - start}");
        return loaded;
    }

    // ---- For the level tools ----

    /// <summary>Reads the data from its text form. Returns empty data if there's no file, and null if the file is damaged.</summary>
    public static T? Load()
    {
        PrepareRecords();
        try
        {
            return Json.Read<T>(JsonFileSystem.Read(fullName));
        }
        catch (Exception e) when (e is FileNotFoundException or DirectoryNotFoundException)
        {
            Log.Warning($"{e.Message} {fullName}.Load() Fail, Making empty one");
            return new T();
        }
        catch (JsonException e)
        {
            Log.Error($"JsonDeserializationException : {e.Message}  on {fullName}.txt Line:{e.LineNumber}  Col:{e.BytePositionInLine}");
            return null;
        }
    }

    public static void SaveBinary(T target, string folder)
    {
        Debugger.Assert(target != null);
        DataBuilder.Replace(Path.Combine(folder, SetName + ".bin.bytes"), DataBuilder.Encode(target!));
        Log.Info($"{SetName} Saving Done");
    }

    public static void LoadBinaryFromFile(string fileName)
    {
        PrepareRecords();
        state.Instance = File.Exists(fileName) ? Decode(File.ReadAllBytes(fileName)) : null;
    }

    /// <summary>Forgets the records of the data that is about to be replaced. Those of the new data are read when they're needed.</summary>
    protected static void PrepareRecords()
    {
        if (!JsonFileSystem.HasVaileFileSystem()) JsonFileSystem.SetFileSystem(new ResourceFileSystem());
        ContextPool.Reset();
    }

    protected static void Replace(T? data) => state.Instance = data;

    protected static T? Decode(byte[] bytes)
    {
        try { return DataBuilder.Decode<T>(bytes); }
        catch (Exception e) when (DataBuilder.IsDamage(e))
        {
            Log.Exception(e);
            return null;
        }
    }

    sealed class State
    {
        public T? Instance;
        public string? Postfix;
    }
}
