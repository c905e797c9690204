using Glintmoor.Engine;

namespace Glintmoor.Game.Competition.Leagues.Master;

/// <summary>The league's data on the disk. `Open` reads the file once. From then on reads come from memory, and writes reach the file later.</summary>
public sealed class LeagueDatabase : IDisposable
{
    public const string LeagueInfo = "leagueInfo", TableInfo = "tableInfo", CurrentLevel = "current_level";
    const string FileName = "ChampionsLeagueInfo.db";
    static readonly string[] names = [LeagueInfo, TableInfo, CurrentLevel];

    readonly DocumentFile file = new(
        World.Current.Options.DataFolder is { } folder ? Path.Combine(folder, FileName) : null, "What is known of the league");
    readonly Dictionary<string, Dictionary<string, Lazy<object>>> known = names.ToDictionary(
        static n => n,
        static _ => new Dictionary<string, Lazy<object>>());
    Task? opening;

    public Task Open() => opening ??= ReadAll();

    // A stored text or number with its key.
    sealed class Document
    {
        public string Id { get; set; } = "";
        public object? Value { get; set; }
    }

    async Task ReadAll()
    {
        var found = await file.Do(static database =>
        {
            var documents = from name in names from document in database.Table<Document>(name).FindAll() select (name, document);
            return documents.ToArray();
        });
        foreach (var (name, document) in found)
            if (document.Value is { } value) known[name].TryAdd(document.Id, new(value));
    }

    /// <summary>Values that aren't in the file may still be in the preferences, where older versions kept them.</summary>
    public string Text(string collection, string key) => Find(collection, key) as string ?? Preferences.GetString(key);
    public int Number(string collection, string key) =>
        Find(collection, key) is { } value ? Convert.ToInt32(value) : Preferences.GetInt(key);

    object? Find(string collection, string key) => known[collection].GetValueOrDefault(key)?.Value;

    /// <summary>
    /// Replaces all that the collection holds. `Value` is called when the value is needed for the first time, mostly on the
    /// file's own thread.
    /// </summary>
    public void Replace(string collection, params (string Key, Func<object> Value)[] documents)
    {
        var own = known[collection];
        own.Clear();
        foreach (var (key, value) in documents) own[key] = new(value);
        var wanted = own.ToDictionary();
        file.Do(database => Replace(database.Table<Document>(collection), wanted));
    }

    // Only what has changed is written.
    static bool Replace(Table<Document> all, Dictionary<string, Lazy<object>> wanted)
    {
        var there = all.FindAll().ToDictionary(static d => d.Id, static d => $"{d.Value}");
        foreach (var key in there.Keys.Except(wanted.Keys)) all.Delete(key);
        foreach (var (key, value) in wanted)
            if (there.GetValueOrDefault(key) != $"{value.Value}") all.Upsert(new Document { Id = key, Value = value.Value });
        return true;
    }

    public void Drop()
    {
        foreach (var name in names) Replace(name);
    }

    public void Dispose() => file.Dispose();
}
