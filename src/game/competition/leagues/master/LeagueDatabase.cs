using Glintmoor.Engine;
using LiteDB;

namespace Glintmoor.Game.Competition.Leagues.Master;

/// What is known of the league, as it lies on the disk. The file is read once; from then on the game asks the memory, and the file follows.
public sealed class LeagueDatabase : IDisposable
{
    public const string LeagueInfo = "leagueInfo", TableInfo = "tableInfo", CurrentLevel = "current_level";
    const string FileName = "ChampionsLeagueInfo.db", Key = "Key", Value = "Value";
    static readonly string[] names = [LeagueInfo, TableInfo, CurrentLevel];

    readonly DocumentFile file = new(
        World.Current.Options.DataFolder is { } folder ? Path.Combine(folder, FileName) : null, "What is known of the league");
    readonly Dictionary<string, Dictionary<string, Lazy<object>>> known = names.ToDictionary(
        static n => n,
        static _ => new Dictionary<string, Lazy<object>>());
    Task? opening;

    public Task Open() => opening ??= ReadAll();

    async Task ReadAll()
    {
        var found = await file.Do(static database =>
        {
            var documents =
                from name in names
                from document in database.GetCollection(name).FindAll()
                select (name, Key: document[Key].AsString, Value: document[Value].RawValue);
            return documents.ToArray();
        });
        foreach (var (name, key, value) in found)
            if (key != null && value != null) known[name].TryAdd(key, new(value));
    }

    /// An older installation kept the same among the preferences.
    public string Text(string collection, string key) => Find(collection, key) as string ?? Preferences.GetString(key);
    public int Number(string collection, string key) =>
        Find(collection, key) is { } value ? Convert.ToInt32(value) : Preferences.GetInt(key);

    object? Find(string collection, string key) => known[collection].GetValueOrDefault(key)?.Value;

    /// These take the place of all that the collection held. Texts are made
    /// by whoever needs them first, which is mostly the file's own thread.
    public void Replace(string collection, params (string Key, Func<object> Value)[] documents)
    {
        var own = known[collection];
        own.Clear();
        foreach (var (key, value) in documents) own[key] = new(value);
        var wanted = own.ToDictionary();
        Write(database => Replace(database.GetCollection(collection), wanted));
    }

    /// The journal gets whole pages, also of indexes: only what has changed is worth them.
    static void Replace(ILiteCollection<BsonDocument> all, Dictionary<string, Lazy<object>> wanted)
    {
        foreach (var document in all.FindAll().ToArray())
        {
            if (document[Key].AsString is not { } key || !wanted.Remove(key, out var found)) all.Delete(document["_id"]);
            else if (new BsonValue(found.Value) is var value && document[Value] != value)
            {
                document[Value] = value;
                all.Update(document);
            }
        }
        all.EnsureIndex(Key, true);
        foreach (var (key, value) in wanted) all.Insert(new BsonDocument { [Key] = key, [Value] = new BsonValue(value.Value) });
    }

    public void Drop()
    {
        foreach (var own in known.Values) own.Clear();
        Write(static database => { foreach (var name in names) database.DropCollection(name); });
    }

    /// All of it, or nothing.
    void Write(Action<LiteDatabase> step) => file.Do(database =>
    {
        database.BeginTrans();
        try
        {
            step(database);
            return database.Commit();
        }
        catch
        {
            database.Rollback();
            throw;
        }
    });

    public void Dispose() => file.Dispose();
}
