using Glintmoor.Engine;

namespace Glintmoor.Device;

/// <summary>Counts events and keeps properties of players.</summary>
public interface IAnalyticsService
{
    /// <summary>Whether everything is there that the service needs.</summary>
    Task<bool> Prepare();
    void SetCollection(bool enabled);
    void SetUserId(string id);
    void SetUserProperty(string key, string value);

    /// <summary>Values are texts or doubles.</summary>
    void LogEvent(string name, IReadOnlyList<KeyValuePair<string, object>> values);
    void Release();
}

/// <summary>Finds out from which advertising campaign a player came.</summary>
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

/// <summary>The player's identity on a social network.</summary>
public sealed record SocialPass(string UserId, string Token);

/// <summary>An answer of a social network: its text, and the JSON in it as `Content`. `Error` is null if all went well.</summary>
public sealed record SocialReply(string? Error, string Text)
{
    public IReadOnlyDictionary<string, object?> Content { get; } = Error == null && Text.Length > 0
        ? Json.Read<Dictionary<string, object?>>(Text) ?? []
        : [];
}

/// <summary>A social network. Players who sign in there find their account again on any device.</summary>
public interface ISocialNetwork
{
    /// <summary>Whether there's a social network to sign in with. If not, nothing in the game speaks of signing in.</summary>
    bool IsAvailable => false;

    /// <summary>The network's name as players know it.</summary>
    string DisplayName => "";
    bool IsLoggedIn => false;
    SocialPass? Pass => null;

    /// <summary>`answered` gets null if the player cancels.</summary>
    void LogIn(IReadOnlyList<string> permissions, Action<SocialPass?> answered) => answered(null);
    void LogOut() { }
    void Get(string path, Action<SocialReply> answered) => answered(new("There's nobody to ask.", ""));

    /// <summary>Asks other players to join, or sends them something.</summary>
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

/// <summary>Values that the makers can change without a new version.</summary>
public interface IRemoteValues
{
    void SetDefault(string key, string value);

    /// <summary>Returns whether new values came. `Get` gives them from then on.</summary>
    Task<bool> Fetch();
    string Get(string key);
}

/// <summary>
/// The outside services that the game reports to or asks. On a desktop nothing leaves the machine: reports
/// go to a log beside the preferences, and remote values come from a file of the game.
/// </summary>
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

    /// <summary>Null on systems that don't ask their players.</summary>
    public ITrackingPermission? TrackingPermission { get; set; }
    public ISupport Support { get; set; } = new NoSupport();
    public IRemoteValues RemoteValues { get; set; } = new ShippedValues();

    public void Dispose() => log.Dispose();
}
