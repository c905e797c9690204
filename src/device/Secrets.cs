using Glintmoor.Engine;

namespace Glintmoor.Device;

/// <summary>Keys and passes of the player. They lie apart from the preferences, in a folder that nobody else may read.</summary>
public static class Secrets
{
    static Store store => World.Current.Get<Store>();

    public static string? Get(string name) => store.Get(name);

    /// <summary>Null deletes the value.</summary>
    public static void Set(string name, string? value) => store.Set(name, value);

    public static void Clear() => store.Clear();

    sealed class Store
    {
        readonly Lock gate = new();
        readonly PreferenceFile? file;
        readonly Dictionary<string, object> values;

        public Store()
        {
            if (World.Current.Options.DataFolder is { } data) file = new PreferenceFile(Path.Combine(Private(data), "secrets.json"));
            values = file?.Load() ?? [];
        }

        static string Private(string data)
        {
            var folder = Path.Combine(data, "private");
            try { PlayerFolder.Make(folder); }
            catch (Exception e) when (e is IOException or UnauthorizedAccessException)
            {
                Log.Warning($"There's no folder for secrets: {e.Message}");
            }
            return folder;
        }

        public string? Get(string name)
        {
            lock (gate) return values.GetValueOrDefault(name) as string;
        }

        public void Set(string name, string? value)
        {
            lock (gate)
            {
                if (value == null) values.Remove(name);
                else values[name] = value;
                Quietly(() => file?.Save(values));
            }
        }

        public void Clear()
        {
            lock (gate)
            {
                values.Clear();
                Quietly(() => file?.Delete());
            }
        }

        // Ignores a full or protected disk: then the player only has to sign in again at the next start.
        static void Quietly(Action action)
        {
            try { action(); }
            catch (Exception e) when (e is IOException or UnauthorizedAccessException)
            {
                Log.Warning($"The secrets can't be saved: {e.Message}");
            }
        }
    }
}
