/*
 * Stands for the online services of a phone by writing what they're told to a local log, and by
 * answering at once where an answer is due. The logging classes share one `ServiceLog`: `Add` only
 * puts a line into a channel, and a background task empties it into the file, so callers don't
 * wait for the disk. Analytics and attribution drop lines while they're switched off.
 * `ShippedValues` doesn't log; it reads its values from the game's resources.
 */
using System.Threading.Channels;
using Glintmoor.Engine;

namespace Glintmoor.Device;

/// <summary>A text file that starts anew when it's full; the one before stays beside it. Written on a thread of its own.</summary>
sealed class ServiceLog : IDisposable
{
    /// <summary>
    /// 2 &lt;&lt; 20 is 2,097,152 bytes. The size is checked only when the file is opened for a
    /// batch, so the file can grow past it by what that batch adds.
    /// </summary>
    const long Limit = 2 << 20;
    /// <summary>
    /// Without a data folder this stays null: no task is started, and `Add` drops its lines.
    /// </summary>
    readonly string? path = World.Current.Options.DataFolder is { } folder ? Path.Combine(folder, "services.log") : null;
    readonly Channel<string> lines = Channel.CreateUnbounded<string>(new() { SingleReader = true });
    readonly Task writing;

    public ServiceLog()
    {
        writing = path == null ? Task.CompletedTask : Task.Run(Write);
        ApplicationEvents.Current.Flushing += Dispose;
    }

    /// <summary>What was handed in so far is still written.</summary>
    public void Dispose()
    {
        // Completing the channel lets `Write` finish the lines in it and then end; lines added
        // later are dropped. `TryComplete` allows a second call, as both the owner and `Flushing`
        // may come here.
        lines.Writer.TryComplete();
        // The limit keeps a slow disk from holding up the end of the game for longer than a
        // second.
        writing.Wait(TimeSpan.FromSeconds(1));
    }

    public void Add(string line)
    {
        if (path != null) lines.Writer.TryWrite(line);
    }

    // What doesn't fit on the disk is left out.
    async Task Write()
    {
        var isWell = true;
        // Gives false once the channel is completed and empty. Each round opens the file, writes
        // all waiting lines and closes it, so nothing stays in the writer's buffer between
        // batches.
        while (await lines.Reader.WaitToReadAsync().ConfigureAwait(false))
            try
            {
                Directory.CreateDirectory(Path.GetDirectoryName(path)!);
                if (File.Exists(path) && new FileInfo(path).Length > Limit) File.Move(path, path + ".last", true);
                await using var file = new StreamWriter(path!, append: true);
                while (lines.Reader.TryRead(out var line)) file.WriteLine($"{DateTime.UtcNow:yyyy-MM-dd HH:mm:ss} {line}");
                isWell = true;
            }
            catch (Exception e) when (e is IOException or UnauthorizedAccessException)
            {
                // Lines left in the channel would end the wait above immediately, and the loop
                // would run without rest while the disk fails.
                while (lines.Reader.TryRead(out _)) { }
                // Warns once for a run of failures; a batch that succeeds arms the warning again.
                if (isWell) Log.Warning($"The log of the services can't be written: {e.Message}");
                isWell = false;
            }
    }
}

sealed class LoggedAnalytics(ServiceLog log) : IAnalyticsService
{
    bool isEnabled = true;

    public Task<bool> Prepare() => Task.FromResult(true);
    public void SetCollection(bool enabled) => isEnabled = enabled;
    public void SetUserId(string id) => Add($"user {id}");
    public void SetUserProperty(string key, string value) => Add($"property {key}={value}");
    public void LogEvent(string name, IReadOnlyList<KeyValuePair<string, object>> values) =>
        Add($"event {name} {string.Join(", ", values.Select(v => $"{v.Key}={v.Value}"))}");
    public void Release() => isEnabled = false;

    void Add(string line)
    {
        if (isEnabled) log.Add("analytics " + line);
    }
}

sealed class LoggedAttribution(ServiceLog log) : IAttribution
{
    bool isRunning;

    public string Id => Phone.Current.InstallationId;

    public void Start(string key, string appId, bool isDebug, Action<IReadOnlyDictionary<string, string?>>? conversion)
    {
        isRunning = true;
        log.Add($"attribution start {appId}");
    }

    public void Stop() => isRunning = false;
    public void StartAdRevenue() { }
    public void UpdateUninstallToken(string token) { }

    public void LogEvent(string name, IReadOnlyDictionary<string, string> values)
    {
        if (isRunning) log.Add($"attribution event {name} {string.Join(", ", values.Select(v => $"{v.Key}={v.Value}"))}");
    }
}

sealed class LoggedCrashes(ServiceLog log) : ICrashReporter
{
    public void SetUserId(string id) => log.Add($"crash user {id}");
    public void SetKey(string key, string value) => log.Add($"crash {key}={value}");
    public void Log(string line) => log.Add(line);
    public void Record(Exception exception) => log.Add($"crash {exception}");
}

sealed class LoggedNetwork(ServiceLog log) : ISocialNetwork
{
    public bool IsInitialized { get; private set; }

    public void Initialize(Action done)
    {
        // Set before the callback, so that code in `done` already finds the network initialised.
        IsInitialized = true;
        done();
    }

    public void ActivateApp() => log.Add("social activation");
    public void SetDataProcessingOptions(string[] options, int country, int state) =>
        log.Add($"social options {string.Join(",", options)}");
}

/// <summary>A desktop gets no push messages.</summary>
sealed class NoMessages : IPushMessages
{
    public event Action<string>? TokenReceived { add { } remove { } }
    public event Action<PushMessage>? MessageReceived { add { } remove { } }
    public void AskPermission() { }
    public void RegisterAtStart() { }
    public Task<string?> GetToken() => Task.FromResult<string?>(Phone.Current.InstallationId);
}

sealed class ShippedValues : IRemoteValues
{
    readonly Dictionary<string, string> defaults = [];
    Dictionary<string, string> values = [];

    public void SetDefault(string key, string value) => defaults[key] = value;
    /// <summary>
    /// Fetched values win over defaults, and a key in neither gives an empty text, not null.
    /// </summary>
    public string Get(string key) => values.GetValueOrDefault(key) ?? defaults.GetValueOrDefault(key, "");

    public async Task<bool> Fetch()
    {
        // If the resource is missing, the earlier values stay. If its text reads as null, they're
        // emptied and the defaults apply. Both cases return true.
        if (await Resources.TextAsync("remote") is { } text) values = Json.Read<Dictionary<string, string>>(text) ?? [];
        return true;
    }
}
