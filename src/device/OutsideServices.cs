using Glintmoor.Engine;

namespace Glintmoor.Device;

/// Counts events and keeps properties of players.
public interface IAnalyticsService
{
    /// Whether everything is there that the service needs.
    Task<bool> Prepare();
    void SetCollection(bool enabled);
    void SetUserId(string id);
    void SetUserProperty(string key, string value);

    /// Values are texts or doubles.
    void LogEvent(string name, IReadOnlyList<KeyValuePair<string, object>> values);
    void Release();
}

/// Knows from which campaign a player came.
public interface IAttribution
{
    string Id { get; }
    void Start(string key, string appId, bool isDebug, Action<IReadOnlyDictionary<string, string?>>? conversion);
    void Stop();
    void StartAdRevenue();
    void UpdateUninstallToken(string token);
    void LogEvent(string name, IReadOnlyDictionary<string, string> values);
}

public interface ICrashReporter
{
    void SetUserId(string id);
    void SetKey(string key, string value);
    void Log(string line);
    void Record(Exception exception);
}

/// Who the player is there, as far as his sign-in tells. Without a pass he hasn't signed in.
public sealed record SocialPass(string UserId, string Token);

/// An answer: its text and what it holds, or why there's none.
public sealed record SocialReply(string? Error, string Text)
{
    public IReadOnlyDictionary<string, object?> Content { get; } = Error == null && Text.Length > 0
        ? Json.Read<Dictionary<string, object?>>(Text) ?? []
        : [];
}

/// A place where players meet and have an identity that leads back to their account from anywhere.
public interface ISocialNetwork
{
    /// Whether there is one at all. If not, nothing in the game speaks of signing in.
    bool IsAvailable => false;

    /// What players call it.
    string DisplayName => "";
    bool IsLoggedIn => false;
    SocialPass? Pass => null;

    /// Answers nothing if the player changes his mind.
    void LogIn(IReadOnlyList<string> permissions, Action<SocialPass?> answered) => answered(null);
    void LogOut() { }
    void Get(string path, Action<SocialReply> answered) => answered(new("There's nobody to ask.", ""));

    /// Asks other players to join, or sends them something.
    void Send(string title, string message, IReadOnlyList<string> to, string data, Action<SocialReply> answered) =>
        answered(new("There's nobody to ask.", ""));

    bool IsInitialized { get; }
    void Initialize(Action done);
    void ActivateApp();
    void SetDataProcessingOptions(string[] options, int country, int state);
}

public sealed record PushMessage(string? Title, string? Body, IReadOnlyDictionary<string, string> Data);

public interface IPushMessages
{
    event Action<string>? TokenReceived;
    event Action<PushMessage>? MessageReceived;
    void AskPermission();
    void RegisterAtStart();
    Task<string?> GetToken();
}

/// Values that the makers can change without a new version.
public interface IRemoteValues
{
    void SetDefault(string key, string value);

    /// Whether new values came; from then on they count.
    Task<bool> Fetch();
    string Get(string key);
}

/// Everybody who is told what happens in the game. On a desktop nothing leaves the machine: what they are handed
/// goes to a log beside the preferences, and remote values come from a file of the game.
public sealed class OutsideServices : IDisposable
{
    readonly ServiceLog log = new();

    public static OutsideServices Current => World.Current.Get<OutsideServices>();

    public OutsideServices()
    {
        Analytics = new LoggedAnalytics(log);
        Attribution = new LoggedAttribution(log);
        CrashReporter = new LoggedCrashes(log);
        SocialNetwork = new LoggedNetwork(log);
    }

    public IAnalyticsService Analytics { get; set; }
    public IAttribution Attribution { get; set; }
    public ICrashReporter CrashReporter { get; set; }
    public ISocialNetwork SocialNetwork { get; set; }
    public IPushMessages PushMessages { get; set; } = new NoMessages();
    public IStore Store { get; set; } = new DesktopStore();
    public IAdService Ads { get; set; } = new DesktopAds();
    public IMachineAccount MachineAccount { get; set; } = new NoMachineAccount();
    public IConsentForms ConsentForms { get; set; } = new NoConsentForms();

    /// None where nobody has to be asked.
    public ITrackingPermission? TrackingPermission { get; set; }
    public ISupport Support { get; set; } = new NoSupport();
    public IRemoteValues RemoteValues { get; set; } = new ShippedValues();

    public void Dispose() => log.Dispose();
}
