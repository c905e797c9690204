namespace Glintmoor.Device;

public enum ConsentStatus { Unknown, NotRequired, Required, Obtained }

/// <summary>The consent form of an advertising service. Callbacks may come on any thread. They get the error, or null.</summary>
public interface IConsentForms
{
    /// <summary>Whether there's a form at all. If not, the game doesn't mention it.</summary>
    bool IsAvailable { get; }
    ConsentStatus Status { get; }
    void Update(Action<string?> done);
    void Load(Action<IConsentForm?, string?> done);
}

public interface IConsentForm
{
    void Show(Action<string?> dismissed);
}

/// <summary>There's no advertising on a desktop, so no consent is needed.</summary>
sealed class NoConsentForms : IConsentForms
{
    public bool IsAvailable => false;
    public ConsentStatus Status => ConsentStatus.NotRequired;
    public void Update(Action<string?> done) => done(null);
    public void Load(Action<IConsentForm?, string?> done) => done(null, "There is no form.");
}

public enum TrackingStatus { NOT_DETERMINED, RESTRICTED, DENIED, AUTHORIZED }

/// <summary>For systems on which players are asked before other programs may recognise them.</summary>
public interface ITrackingPermission
{
    Version SystemVersion { get; }

    /// <summary>Comes some time after the request, on any thread.</summary>
    event Action<TrackingStatus>? Answered;
    void Request();
}
