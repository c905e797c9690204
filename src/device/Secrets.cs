using Glintmoor.Engine;

namespace Glintmoor.Device;

/// Keys and passes of the player. They lie apart from the preferences, in a folder that nobody else may read.
public static class Secrets
{
    static Store store => World.Current.Get<Store>();

    public static string? Get(string name) => store.Get(name);

    /// Nothing as value forgets it.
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
            const UnixFileMode own = UnixFileMode.UserRead | UnixFileMode.UserWrite | UnixFileMode.UserExecute;
            if (OperatingSystem.IsWindows()) Directory.CreateDirectory(folder);
            else
            {
                Directory.CreateDirectory(folder, own);
                File.SetUnixFileMode(folder, own);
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
                file?.Save(PreferenceFile.Write(values));
            }
        }

        /// Also the copies that the file keeps of its last state.
        public void Clear()
        {
            lock (gate)
            {
                values.Clear();
                file?.Save(PreferenceFile.Write(values));
                file?.Save(PreferenceFile.Write(values));
            }
        }
    }
}
