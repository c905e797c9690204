using Glintmoor.Engine;
using LiteDB;

namespace Glintmoor.Services.Foundation;

/// What the services keep, in one file. It holds one answer at a time; each is there as a whole or not at all.
public sealed class Store : IDisposable
{
    readonly Lock gate = new();
    readonly string? path;
    readonly PlayerFolder? folder;
    LiteDatabase? database;
    bool isInside, isClosed;

    public Store(string? home)
    {
        if (home == null) return;
        var own = Path.Combine(home, "services");
        folder = new PlayerFolder(own);
        if (folder.IsTaken) throw new HttpRequestException($"Other services keep their state in '{own}'");
        path = Path.Combine(own, "services.db");
    }

    /// What somebody remembers of it may no longer hold.
    public event Action? Undone;

    /// The file is damaged, and all begins anew.
    public Action? Lost { get; init; }

    public ILiteCollection<T> All<T>(string name) => database!.GetCollection<T>(name);

    /// What the step changes is on the disk when this returns.
    public T Do<T>(Func<T> step)
    {
        lock (gate)
        {
            if (isInside) return step();
            if (isClosed) throw new HttpRequestException("The services have closed");
            isInside = true;
            try { return Try(step); }
            // Damage may show long after the start. A step that fails by itself leaves everything whole.
            catch (Exception e) when (e is not Refusal && !IsWhole())
            {
                Log.Warning($"What the services kept is damaged and begins anew: {e.Message}");
                PutAside();
                return Try(step);
            }
            finally { isInside = false; }
        }
    }

    T Try<T>(Func<T> step)
    {
        database ??= Open();
        database.BeginTrans();
        try
        {
            var result = step();
            database.Commit();
            // The journal is written behind one's back; only this waits for the disk.
            database.Checkpoint();
            return result;
        }
        catch
        {
            try { database.Rollback(); }
            catch (Exception e) { Log.Warning($"The services can't take back a step: {e.Message}"); }
            Undone?.Invoke();
            throw;
        }
    }

    LiteDatabase Open()
    {
        var mapper = new BsonMapper { TrimWhitespace = false, EmptyStringToNull = false };
        var opened = path == null ? new LiteDatabase(new MemoryStream(), mapper) : new LiteDatabase(path, mapper);
        opened.UtcDate = true;
        return opened;
    }

    bool IsWhole()
    {
        try
        {
            database ??= Open();
            foreach (var name in database.GetCollectionNames().ToArray())
                foreach (var _ in database.GetCollection(name).FindAll()) { }
            return true;
        }
        // A disk that refuses is no damage.
        catch (Exception e) { return e is IOException or UnauthorizedAccessException; }
    }

    void PutAside()
    {
        Close();
        Undone?.Invoke();
        if (path == null) return;
        foreach (var file in new[] { path, Path.ChangeExtension(path, null) + "-log.db" })
            if (File.Exists(file)) File.Move(file, file + ".unreadable", true);
        Lost?.Invoke();
    }

    void Close()
    {
        try { database?.Dispose(); }
        catch (Exception e) { Log.Warning($"The services' file didn't close well: {e.Message}"); }
        database = null;
    }

    public void Dispose()
    {
        lock (gate)
        {
            isClosed = true;
            Close();
        }
        folder?.Dispose();
    }
}
