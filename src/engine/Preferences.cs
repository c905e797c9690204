namespace Glintmoor.Engine;

/// <summary>
/// Small values by key that outlive the program: whole numbers, floats and texts. Any thread may use them.
/// A change is visible at once, and saved within a few seconds or with <see cref="Flush"/>.
/// Change what belongs together inside <see cref="Together"/>, or a crash may keep only a part of it.
/// </summary>
public static class Preferences
{
    static Store store => World.Current.Get<Store>();

    public static int GetInt(string key, int defaultValue = 0) => store.Get(key, defaultValue);
    public static float GetFloat(string key, float defaultValue = 0) => store.Get(key, defaultValue);
    public static string GetString(string key, string defaultValue = "") => store.Get(key, defaultValue);
    public static void SetInt(string key, int value) => store.Set(key, value);
    public static void SetFloat(string key, float value) => store.Set(key, value);
    public static void SetString(string key, string value) => store.Set(key, value);
    public static bool HasKey(string key) => store.Has(key);
    public static void DeleteKey(string key) => store.Delete(key);
    public static void DeleteAll() => store.Clear();

    /// <summary>Raised on the main thread before a save. Code that holds values of its own writes them to the preferences now.</summary>
    public static event Action Collecting { add => store.Collecting += value; remove => store.Collecting -= value; }

    /// <summary>
    /// Makes several changes as one: the disk gets all of them in one write, or none, whatever other threads do meanwhile.
    /// `changes` must not wait for another thread. A call inside another joins its write.
    /// The write runs in the background. Await it before showing what was paid or won.
    /// </summary>
    public static Task Together(Action changes) => store.Together(changes);

    /// <summary>
    /// Saves all changes so far and returns whether they are on the disk. Await it before telling a service of anything won or given
    /// away, and tell it later if false: after a crash, the service would know of something that this machine has lost.
    /// </summary>
    public static async Task<bool> Saved()
    {
        await Together(static () => { });
        return CanSave;
    }

    /// <summary>Returns when everything written so far lies on the disk; inside <see cref="Together"/> that comes at its end.</summary>
    public static void Flush() => store.Flush();

    /// <summary>False from a write that failed until one succeeds. It's tried again and again.</summary>
    public static bool CanSave => store.CanSave;

    /// <summary>Where the player's old state lies, in case that it was damaged beyond rescue at this start.</summary>
    public static string? Lost => store.Lost;

    sealed class Store : IDisposable
    {
        const double AutoSaveSeconds = 1, RetrySeconds = 5;

        // Always locked in this order. `fileGate`: one write at a time. `whole`: no write during `Together`. `gate`: one access at a time.
        readonly Lock fileGate = new(), whole = new(), gate = new();
        readonly Dictionary<string, object> values;
        readonly PreferenceFile? file;
        readonly World world = World.Current;
        int change, saved;
        bool waiting;
        Task? writing;
        TaskCompletionSource? ending;

        public event Action? Collecting;
        public bool CanSave { get; private set; } = true;
        public string? Lost => file?.Lost;

        public Store()
        {
            file = world.Options.DataFolder is { } folder ? new PreferenceFile(Path.Combine(folder, "preferences.json")) : null;
            values = file?.Load() ?? [];
            ApplicationEvents.Current.Flushing += SaveAll;
            // Minimised, the game doesn't tick, and may never come back.
            ApplicationEvents.Current.Paused += paused => { if (paused) SaveAll(); };
        }

        public T Get<T>(string key, T otherwise)
        {
            lock (gate) return values.TryGetValue(key, out var value) && value is T found ? found : otherwise;
        }

        public void Set(string key, object value)
        {
            lock (gate)
            {
                if (values.TryGetValue(key, out var old) && old.Equals(value)) return;
                values[key] = value;
                Changed();
            }
        }

        public bool Has(string key)
        {
            lock (gate) return values.ContainsKey(key);
        }

        public void Delete(string key)
        {
            lock (gate)
                if (values.Remove(key)) Changed();
        }

        public void Clear()
        {
            lock (gate)
            {
                values.Clear();
                Changed();
            }
        }

        void Changed()
        {
            change++;
            SaveLater(AutoSaveSeconds);
        }

        void SaveLater(double seconds)
        {
            lock (gate)
            {
                if (waiting || file == null) return;
                waiting = true;
            }
            _ = Task.Run(() => SaveAfter(seconds));
        }

        // Between two ticks nothing is half done, so that's when the state is taken. A game that stands still is saved as it stands.
        async Task SaveAfter(double seconds)
        {
            await Task.Delay(TimeSpan.FromSeconds(seconds));
            if (world.Ended) return;
            lock (gate) waiting = false;
            var taken = new TaskCompletionSource<State>(TaskCreationOptions.RunContinuationsAsynchronously);
            world.Post(() =>
            {
                Collect();
                taken.SetResult(Now());
            });
            await Task.WhenAny(taken.Task, Task.Delay(TimeSpan.FromSeconds(AutoSaveSeconds)));
            Write(taken.Task.IsCompleted ? taken.Task.Result : null);
        }

        public Task Together(Action changes)
        {
            var isWhole = !whole.IsHeldByCurrentThread;
            TaskCompletionSource? ended = null;
            lock (whole)
            {
                changes();
                if (isWhole)
                {
                    Collect();
                    (ended, ending) = (ending, null);
                }
                else if (file != null && !world.HasMachine)
                    return (ending ??= new(TaskCreationOptions.RunContinuationsAsynchronously)).Task;
            }
            if (file == null) return Task.CompletedTask;
            if (world.HasMachine)
                lock (gate) return writing ??= Task.Run(() => Write());
            // Without a machine's clock, as in tests, write at once: a game must run the same each time, however slow the disk is.
            Flush();
            ended?.SetResult();
            return Task.CompletedTask;
        }

        void Collect()
        {
            if (!world.IsMainThread) return;
            foreach (var listener in Collecting?.GetInvocationList().Cast<Action>() ?? []) World.Guard(listener);
        }

        public void Flush()
        {
            if (file != null && !whole.IsHeldByCurrentThread) Write();
        }

        void SaveAll()
        {
            Collect();
            Flush();
        }

        State Now()
        {
            lock (whole)
                lock (gate)
                {
                    writing = null;
                    return new State(change, [.. values]);
                }
        }

        void Write(State? known = null)
        {
            lock (fileGate)
            {
                var state = known ?? Now();
                if (state.Version <= saved) return;
                try
                {
                    file!.Save(state.Values);
                    (saved, CanSave) = (state.Version, true);
                }
                catch (Exception e)
                {
                    if (CanSave) Log.Error($"The preferences can't be saved now: {e.Message}");
                    CanSave = false;
                    SaveLater(RetrySeconds);
                }
            }
        }

        public void Dispose() => SaveAll();

        sealed record State(int Version, KeyValuePair<string, object>[] Values);
    }
}
