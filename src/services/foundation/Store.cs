using Glintmoor.Engine;

namespace Glintmoor.Services.Foundation;

/// <summary>The services' data, in one file. It takes one step at a time, and stores all of a step's changes or none.</summary>
public sealed class Store : IDisposable
{
    readonly Lock gate = new();
    readonly string? path;
    readonly PlayerFolder? folder;
    readonly Database database;
    bool isInside, isClosed;

    public Store(string? home)
    {
        if (home != null)
        {
            var own = Path.Combine(home, "services");
            folder = new PlayerFolder(own);
            if (folder.IsTaken) throw new HttpRequestException($"Other services keep their state in '{own}'");
            path = Path.Combine(own, "services.db");
        }
        database = new Database(path);
    }

    /// <summary>Raised when a step has failed and its changes are undone. Values that were remembered meanwhile may be wrong.</summary>
    public event Action? Undone;

    /// <summary>Called when the file was damaged and an empty one has taken its place.</summary>
    public Action? Lost { get; init; }

    public Table<T> All<T>(string name) where T : class => database.Table<T>(name);

    /// <summary>What the step changes is on the disk when this returns. A step within another one becomes a part of that.</summary>
    public T Do<T>(Func<T> step)
    {
        lock (gate)
        {
            if (isInside) return step();
            if (isClosed) throw new HttpRequestException("The services have closed");
            isInside = true;
            try { return Try(step); }
            // Damage may show long after the start.
            catch (DamagedException e)
            {
                Log.Warning($"What the services kept is damaged and begins anew: {e.Message}");
                database.PutAside();
                if (path != null) Lost?.Invoke();
                return Try(step);
            }
            finally { isInside = false; }
        }
    }

    T Try<T>(Func<T> step)
    {
        try { return database.Do(step); }
        catch
        {
            Undone?.Invoke();
            throw;
        }
    }

    public void Dispose()
    {
        lock (gate)
        {
            isClosed = true;
            database.Dispose();
        }
        folder?.Dispose();
    }
}
