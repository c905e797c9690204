using Microsoft.Data.Sqlite;
using static SQLitePCL.raw;

namespace Glintmoor.Engine;

/// <summary>Thrown when a database file is damaged.</summary>
public sealed class DamagedException(Exception reason) : Exception(reason.Message, reason);

/// <summary>Tables in one file, for one running game. A step is there as a whole or not at all, and whatever fails leaves the file usable.</summary>
/// <param name="path">None: it lives in memory</param>
/// <param name="isPrecious">Every step waits for the disk itself. Without it, the
/// system writes when it likes to, and only a power cut can take something.</param>
public sealed class Database(string? path, bool isPrecious = true) : IDisposable
{
    public const string Journal = "-wal";

    static readonly int[] damage = [SQLITE_CORRUPT, SQLITE_NOTADB];
    static readonly int[] refusals = [SQLITE_FULL, SQLITE_IOERR, SQLITE_CANTOPEN, SQLITE_READONLY, SQLITE_BUSY];

    readonly Dictionary<string, object> tables = [];
    SqliteConnection? connection;
    bool isClosed;

    /// <summary>Returns a table, and creates it if it's missing. May only be called within a step of `Do`.</summary>
    public Table<T> Table<T>(string name) where T : class
    {
        if (tables.TryGetValue(name, out var known)) return (Table<T>)known;
        var table = new Table<T>(this, name);
        tables[name] = table;
        return table;
    }

    /// <summary>
    /// Runs a step as one transaction. Throws an <see cref="IOException"/> if the disk refuses, and a <see cref="DamagedException"/>
    /// if the file is damaged.
    /// </summary>
    public T Do<T>(Func<T> step)
    {
        try { return Try(step); }
        catch (SqliteException e) when (damage.Contains(e.SqliteErrorCode)) { throw new DamagedException(e); }
        catch (SqliteException e) when (refusals.Contains(e.SqliteErrorCode)) { throw new IOException(e.Message, e); }
    }

    T Try<T>(Func<T> step)
    {
        ObjectDisposedException.ThrowIf(isClosed, this);
        connection ??= Open();
        using var transaction = connection.BeginTransaction(deferred: true);
        try
        {
            var result = step();
            transaction.Commit();
            return result;
        }
        catch
        {
            // Tables created in this step were rolled back with it, so `tables` must forget them.
            tables.Clear();
            throw;
        }
    }

    SqliteConnection Open()
    {
        if (path != null)
        {
            Directory.CreateDirectory(Path.GetDirectoryName(path)!);
            if (OldDatabase.IsAt(path)) OldDatabase.TakeOver(path);
        }
        var name = new SqliteConnectionStringBuilder { DataSource = path ?? ":memory:", Pooling = false, DefaultTimeout = 1 };
        var opened = new SqliteConnection(name.ConnectionString);
        try
        {
            opened.Open();
            // WAL: a step waits for the disk only once. EXCLUSIVE: no other program reads the file, so no memory has to be shared.
            Run(opened, $"""
                PRAGMA locking_mode = EXCLUSIVE;
                PRAGMA journal_mode = WAL;
                PRAGMA synchronous = {(isPrecious ? "FULL" : "NORMAL")};
                PRAGMA temp_store = MEMORY;
                SELECT count(*) FROM sqlite_master;
                """);
            // Damage can hide rows without any error. Precious data is used as long as it can be read; other data is given up at once.
            if (!isPrecious) Check(opened);
            return opened;
        }
        catch (Exception e)
        {
            opened.Dispose();
            // The statements above are always valid, so an SQL error means that the file is damaged.
            if (e is SqliteException { SqliteErrorCode: SQLITE_ERROR }) throw new DamagedException(e);
            throw;
        }
    }

    static void Check(SqliteConnection connection)
    {
        using var command = Command(connection, "PRAGMA integrity_check(1)", []);
        if (command.ExecuteScalar() is not "ok") throw new SqliteException("Its pages contradict each other.", SQLITE_CORRUPT);
    }

    /// <summary>Starts with an empty database. The old files stay beside it, renamed to "….unreadable".</summary>
    public void PutAside()
    {
        Close();
        tables.Clear();
        if (path == null) return;
        foreach (var file in new[] { path, path + Journal, OldDatabase.Journal(path) })
            if (File.Exists(file)) File.Move(file, file + ".unreadable", true);
    }

    /// <summary>Creates a table if it's missing, and returns its name as SQL needs it.</summary>
    internal string Make(string table, bool isNumbered)
    {
        var name = $"\"{table.Replace("\"", "\"\"")}\"";
        var key = isNumbered ? "INTEGER PRIMARY KEY AUTOINCREMENT" : "TEXT PRIMARY KEY";
        Run($"CREATE TABLE IF NOT EXISTS {name} (id {key}, body TEXT NOT NULL)");
        return name;
    }

    internal int Run(string sql, params object?[] values) => Run(connection!, sql, values);

    static int Run(SqliteConnection connection, string sql, params object?[] values)
    {
        using var command = Command(connection, sql, values);
        return command.ExecuteNonQuery();
    }

    /// <summary>The first two columns, of which the second may be missing.</summary>
    internal List<(object First, string Second)> Read(string sql, params object?[] values)
    {
        using var command = Command(connection!, sql, values);
        using var reader = command.ExecuteReader();
        var rows = new List<(object, string)>();
        while (reader.Read()) rows.Add((reader.GetValue(0), reader.FieldCount > 1 ? $"{reader.GetValue(1)}" : ""));
        return rows;
    }

    static SqliteCommand Command(SqliteConnection connection, string sql, object?[] values)
    {
        var command = connection.CreateCommand();
        command.CommandText = sql;
        for (var i = 0; i < values.Length; i++) command.Parameters.AddWithValue($"${i}", values[i] ?? DBNull.Value);
        return command;
    }

    void Close()
    {
        connection?.Dispose();
        connection = null;
    }

    public void Dispose()
    {
        isClosed = true;
        Close();
    }
}
