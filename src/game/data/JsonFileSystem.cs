using Glintmoor.Engine;

namespace Glintmoor.Game.Data;

public interface IJsonFileSystem
{
    string Read(string path);
    void Write(string path, string content);
    string LoadContext(string key);
    void SaveContext(string key, string content);
}

/// <summary>Reads and writes records and texts in the installed `IJsonFileSystem`.</summary>
public static class JsonFileSystem
{
    static State state => World.Current.Get<State>();
    static IJsonFileSystem Installed => state.System ??= new ResourceFileSystem();

    public static bool HasVaileFileSystem() => state.System != null;
    public static void SetFileSystem(IJsonFileSystem system) => state.System = system;
    public static string Read(string path) => Installed.Read(path);
    public static void Write(string path, string content) => Installed.Write(path, content);
    public static string LoadContext(string key) => Installed.LoadContext(key);
    public static void SaveContext(string key, string content) => Installed.SaveContext(key, content);

    sealed class State { public IJsonFileSystem? System; }
}

/// <summary>Keeps records in the preferences, and texts of the level tools in the player's data folder.</summary>
public sealed class ResourceFileSystem : IJsonFileSystem
{
    public static string? subPath { get => World.Current.Get<State>().SubPath; set => World.Current.Get<State>().SubPath = value; }

    public string LoadContext(string key) => Preferences.GetString(key);
    public void SaveContext(string key, string content) => Preferences.SetString(key, content);

    public string Read(string path) => File.ReadAllText(TextFile(Path.Combine(subPath ?? "", path + ".txt")));
    public void Write(string path, string content) => Log.Error("ResourceFileSystem.Write is not implemented while writing " + path);

    public static string TextFile(string path) =>
        Path.Combine(World.Current.Options.DataFolder ?? AppContext.BaseDirectory, "Data", "text", path);

    sealed class State { public string? SubPath; }
}
