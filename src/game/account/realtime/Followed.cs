using Glintmoor.Device;

namespace Glintmoor.Game.Account.Realtime;

/// <summary>Listens to changes in the realtime tree, at one path at a time.</summary>
sealed class Followed(Action<DataSnapshot> heard)
{
    static readonly TreeEvent[] kinds = [TreeEvent.ChildAdded, TreeEvent.ChildChanged];

    public string Path { get; private set; } = "";

    /// <summary>The last part of `Path`.</summary>
    public string Key => Path[(Path.LastIndexOf('/') + 1)..];

    /// <summary>Listens to another path from now on, or to none if it's empty. Returns false if the path is the same as before.</summary>
    public bool Follow(string path)
    {
        if (path == Path) return false;
        if (Path.Length > 0)
            foreach (var kind in kinds) RealtimeTree.Current.Unlisten(Path, kind, heard);
        Path = path;
        if (Path.Length > 0)
            foreach (var kind in kinds) RealtimeTree.Current.Listen(Path, kind, heard);
        return true;
    }
}
