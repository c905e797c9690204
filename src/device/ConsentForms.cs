namespace Glintmoor.Device;

public enum ConsentStatus { Unknown, NotRequired, Required, Obtained }

/// The consent form of an advertising service. Callbacks may come on any thread. They get the error, or null.
public interface IConsentForms
{
    /// Whether there's a form at all. If not, the game doesn't mention it.
    bool IsAvailable { get; }
    ConsentStatus Status { get; }
    void Update(Action<string?> done);
    void Load(Action<IConsentForm?, string?> done);
}

public interface IConsentForm
{
    void Show(Action<string?> dismissed);
}

/// There's no advertising on a desktop, so no consent is needed.
sealed class NoConsentForms : IConsentForms
{
    public bool IsAvailable => false;
    public ConsentStatus Status => ConsentStatus.NotRequired;
    public void Update(Action<string?> done) => done(null);
    public void Load(Action<IConsentForm?, string?> done) => done(null, "There is no form.");
}

public enum TrackingStatus { NOT_DETERMINED, RESTRICTED, DENIED, AUTHORIZED }

/// For systems on which players are asked before other programs may recognise them.
public interface ITrackingPermission
{
    Version SystemVersion { get; }

    /// Comes some time after the request, on any thread.
    event Action<TrackingStatus>? Answered;
    void Request();
}
