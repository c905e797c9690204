using System.Numerics;
using Glintmoor.Engine;

namespace Glintmoor.Device;

/// <summary>Everything that the game asks of the device on which it's played.</summary>
public interface IPhone
{
    /// <summary>Two capital letters.</summary>
    string Country { get; }

    /// <summary>Two small letters.</summary>
    string Language { get; }
    TimeZoneInfo TimeZone { get; }

    /// <summary>Stays the same at every start. No other installation has it.</summary>
    string InstallationId { get; }
    string ProductName { get; }
    string PackageId { get; }
    string Version { get; }
    int VersionCode { get; }
    int ApiLevel { get; }
    string Model { get; }

    /// <summary>Pixels.</summary>
    Vector2 ScreenSize { get; }
    float ScreenDpi { get; }
    float UsedMemoryMegabytes { get; }
    int MemoryMegabytes { get; }

    /// <summary>The right time, from a source that the player can't turn back.</summary>
    Task<DateTime> TrustedUtcNow();

    /// <summary>Asks the player something. If `no` is empty there's only one button. `answered` is always called.</summary>
    void ShowAlert(string title, string message, string yes, string no, Action<bool> answered);

    /// <summary>Closes all open questions. Each is answered with no.</summary>
    void CloseAlerts();

    /// <summary>Web pages only: anything else is refused.</summary>
    bool CanOpen(string url);
    void Open(string url);

    /// <summary>Opens another program of the game's maker by its link.</summary>
    void OpenApp(string link);

    /// <summary>Shows a page to read, in front of everything else.</summary>
    void Read(ReadingMatter matter);

    /// <summary>The link that started the game; empty if none did.</summary>
    string LaunchLink { get; }

    /// <summary>Lets the player send a text to others. `closed` gets true if the player has cancelled.</summary>
    void Share(string title, string message, Action<bool>? closed);
    string Clipboard { get; set; }

    /// <summary>A picture goes with the text.</summary>
    void Share(string title, string message, Bitmap picture, Action<bool>? closed);

    // ---- What phones have and desktops mostly lack ----

    /// <summary>2: allowed. 1: the player can still be asked. Anything else: refused.</summary>
    int PermissionFor(string name);
    void AskPermission(string name, Action<int> answered);

    /// <summary>Whether another program plays music. Then the game plays none.</summary>
    bool IsMusicPlaying { get; set; }

    /// <summary>From 0 to 15.</summary>
    int MediaVolume { get; set; }
    bool CanVibrate { get; }
    void Vibrate(double seconds);

    /// <summary>Sets the smallest size of the game's window, in pixels.</summary>
    void LimitWindow(Vector2 size);

    /// <summary>Calls `isShort` whenever memory runs short. It gets the severity, and how many megabytes the game uses.</summary>
    void WatchMemory(Action<int, string> isShort);

    void Leave();
}

/// <summary>Holds the `IPhone` of the running world.</summary>
public sealed class Phone
{
    IPhone? own;

    public static IPhone Current
    {
        get => World.Current.Get<Phone>().own ??= new Desktop();
        set => World.Current.Get<Phone>().own = value;
    }
}
