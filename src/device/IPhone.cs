using System.Numerics;
using Glintmoor.Engine;

namespace Glintmoor.Device;

/// Everything that the game asks of the device on which it's played.
public interface IPhone
{
    /// Two capital letters.
    string Country { get; }

    /// Two small letters.
    string Language { get; }
    TimeZoneInfo TimeZone { get; }

    /// Stays the same at every start. No other installation has it.
    string InstallationId { get; }
    string ProductName { get; }
    string PackageId { get; }
    string Version { get; }
    int VersionCode { get; }
    int ApiLevel { get; }
    string Model { get; }

    /// Pixels.
    Vector2 ScreenSize { get; }
    float ScreenDpi { get; }
    float UsedMemoryMegabytes { get; }
    int MemoryMegabytes { get; }

    /// The right time, from a source that the player can't turn back.
    Task<DateTime> TrustedUtcNow();

    /// Asks the player something. If `no` is empty there's only one button. `answered` is always called.
    void ShowAlert(string title, string message, string yes, string no, Action<bool> answered);

    /// Closes all open questions. Each is answered with no.
    void CloseAlerts();

    /// Web pages only: anything else is refused.
    bool CanOpen(string url);
    void Open(string url);

    /// Opens another program of the game's maker by its link.
    void OpenApp(string link);

    /// Shows a page to read, in front of everything else.
    void Read(ReadingMatter matter);

    /// The link that started the game; empty if none did.
    string LaunchLink { get; }

    /// Lets the player send a text to others. `closed` gets true if the player has cancelled.
    void Share(string title, string message, Action<bool>? closed);
    string Clipboard { get; set; }

    /// A picture goes with the text.
    void Share(string title, string message, Bitmap picture, Action<bool>? closed);

    // ---- What phones have and desktops mostly lack ----

    /// 2: allowed. 1: the player can still be asked. Anything else: refused.
    int PermissionFor(string name);
    void AskPermission(string name, Action<int> answered);

    /// Whether another program plays music. Then the game plays none.
    bool IsMusicPlaying { get; set; }

    /// From 0 to 15.
    int MediaVolume { get; set; }
    bool CanVibrate { get; }
    void Vibrate(double seconds);

    /// Sets the smallest size of the game's window, in pixels.
    void LimitWindow(Vector2 size);

    /// Calls `isShort` whenever memory runs short. It gets the severity, and how many megabytes the game uses.
    void WatchMemory(Action<int, string> isShort);

    void Leave();
}

/// Holds the `IPhone` of the running world.
public sealed class Phone
{
    IPhone? own;

    public static IPhone Current
    {
        get => World.Current.Get<Phone>().own ??= new Desktop();
        set => World.Current.Get<Phone>().own = value;
    }
}
