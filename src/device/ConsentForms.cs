namespace Glintmoor.Device;

public enum ConsentStatus { Unknown, NotRequired, Required, Obtained }

/// The form of an advertising service. Completions may come on any thread, with what went wrong or nothing.
public interface IConsentForms
{
    /// Whether there's a form at all; without, nothing speaks of it.
    bool IsAvailable { get; }
    ConsentStatus Status { get; }
    void Update(Action<string?> done);
    void Load(Action<IConsentForm?, string?> done);
}

public interface IConsentForm
{
    void Show(Action<string?> dismissed);
}

/// No advertisement follows anybody here, so nobody has to be asked.
sealed class NoConsentForms : IConsentForms
{
    public bool IsAvailable => false;
    public ConsentStatus Status => ConsentStatus.NotRequired;
    public void Update(Action<string?> done) => done(null);
    public void Load(Action<IConsentForm?, string?> done) => done(null, "There is no form.");
}

public enum TrackingStatus { NOT_DETERMINED, RESTRICTED, DENIED, AUTHORIZED }

/// A system that asks its user before he may be recognised in several programs.
public interface ITrackingPermission
{
    Version SystemVersion { get; }

    /// Comes some time after the request, on any thread.
    event Action<TrackingStatus>? Answered;
    void Request();
}
