using System.Reflection;
using System.Text.Json;

namespace Glintmoor.Engine;

/// <summary>Objects of one type, each stored under its Id. Those that are found are copies: a change only lasts once it's stored.</summary>
public sealed class Table<T> where T : class
{
    static readonly PropertyInfo key = typeof(T).GetProperty("Id") ?? typeof(T).GetProperty(typeof(T).Name + "Id")!;
    static readonly bool isNumbered = key.PropertyType == typeof(int) || key.PropertyType == typeof(long);
    static readonly JsonSerializerOptions options = new(Json.Options) { IgnoreReadOnlyProperties = true };

    readonly Database database;
    readonly string name;

    internal Table(Database database, string name)
    {
        this.database = database;
        this.name = database.Make(name, isNumbered);
    }

    public int Count => Convert.ToInt32(database.Read($"SELECT count(*) FROM {name}")[0].First);

    /// <summary>Copies of all objects, in the order of their ids.</summary>
    public List<T> FindAll() => Read($"SELECT id, body FROM {name} ORDER BY id");
    public IEnumerable<T> Find(Func<T, bool> isWanted) => FindAll().Where(isWanted);
    public T? FindById(object id) => Read($"SELECT id, body FROM {name} WHERE id = $0", Plain(id)).FirstOrDefault();

    List<T> Read(string sql, params object?[] values) => database.Read(sql, values).ConvertAll(static row =>
    {
        try
        {
            var thing = JsonSerializer.Deserialize<T>(row.Second, options)!;
            Name(thing, row.First);
            return thing;
        }
        catch (Exception e) when (e is JsonException or FormatException or InvalidCastException) { throw new DamagedException(e); }
    });

    static void Name(T thing, object id)
    {
        var isGuid = key.PropertyType == typeof(Guid);
        key.SetValue(thing, isGuid ? Guid.Parse((string)id) : Convert.ChangeType(id, key.PropertyType));
    }

    /// <summary>Stores a new object. If its id is 0, it gets the next number, which no other object ever had.</summary>
    public T Insert(T thing)
    {
        var id = IdOf(thing);
        var isNew = isNumbered && Convert.ToInt64(id) == 0;
        database.Run($"INSERT INTO {name} VALUES ($0, $1)", isNew ? null : id, Written(thing));
        if (isNew) Name(thing, database.Read("SELECT last_insert_rowid()")[0].First);
        return thing;
    }

    public void Upsert(T thing) => database.Run($"REPLACE INTO {name} VALUES ($0, $1)", IdOf(thing), Written(thing));

    /// <summary>Stores a changed object, but only if it's still in the table.</summary>
    public void Update(T thing) => database.Run($"UPDATE {name} SET body = $1 WHERE id = $0", IdOf(thing), Written(thing));

    public void Delete(object id) => database.Run($"DELETE FROM {name} WHERE id = $0", Plain(id));
    public void DeleteMany(Func<T, bool> isUnwanted)
    {
        foreach (var thing in Find(isUnwanted)) Delete(IdOf(thing));
    }

    static object IdOf(T thing) => Plain(key.GetValue(thing)!);
    static object Plain(object id) => id is Guid ? id.ToString()! : id;
    static string Written(T thing) => JsonSerializer.Serialize(thing, options);
}
