using Glintmoor.Device;

namespace Glintmoor.Game.Account.Realtime;

/// A place in the shared tree to which somebody listens, one at a time.
sealed class Followed(Action<DataSnapshot> heard)
{
    static readonly TreeEvent[] kinds = [TreeEvent.ChildAdded, TreeEvent.ChildChanged];

    public string Path { get; private set; } = "";

    /// Its last name.
    public string Key => Path[(Path.LastIndexOf('/') + 1)..];

    /// An empty path is none. False if it's the same as before.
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
