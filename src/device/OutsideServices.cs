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

/// Finds out from which advertising campaign a player came.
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

/// The player's identity on a social network.
public sealed record SocialPass(string UserId, string Token);

/// An answer of a social network: its text, and the JSON in it as `Content`. `Error` is null if all went well.
public sealed record SocialReply(string? Error, string Text)
{
    public IReadOnlyDictionary<string, object?> Content { get; } = Error == null && Text.Length > 0
        ? Json.Read<Dictionary<string, object?>>(Text) ?? []
        : [];
}

/// A social network. Players who sign in there find their account again on any device.
public interface ISocialNetwork
{
    /// Whether there is one at all. If not, nothing in the game speaks of signing in.
    bool IsAvailable => false;

    /// What players call it.
    string DisplayName => "";
    bool IsLoggedIn => false;
    SocialPass? Pass => null;

    /// `answered` gets null if the player cancels.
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

    /// Returns whether new values came. `Get` gives them from then on.
    Task<bool> Fetch();
    string Get(string key);
}

/// The outside services that the game reports to or asks. On a desktop nothing leaves the machine: reports
/// go to a log beside the preferences, and remote values come from a file of the game.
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

    /// Null on systems that don't ask their players.
    public ITrackingPermission? TrackingPermission { get; set; }
    public ISupport Support { get; set; } = new NoSupport();
    public IRemoteValues RemoteValues { get; set; } = new ShippedValues();

    public void Dispose() => log.Dispose();
}
