using System.Numerics;
using Glintmoor.Engine;

namespace Glintmoor.Device;

/// Everything that the game asks of the phone in its player's hand.
public interface IPhone
{
    /// Two capital letters.
    string Country { get; }

    /// Two small letters.
    string Language { get; }
    TimeZoneInfo TimeZone { get; }

    /// The same for every start on this machine, and no other's.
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

    /// Asks the player something. An empty second button asks for one button only. The answer always comes.
    void ShowAlert(string title, string message, string yes, string no, Action<bool> answered);

    /// Whoever has asked doesn't want to know any more: all open questions count as refused.
    void CloseAlerts();

    /// Web pages only: anything else is refused.
    bool CanOpen(string url);
    void Open(string url);

    /// Another program of this maker, by its own link.
    void OpenApp(string link);

    /// A page of the game's own, in front of everything else.
    void Read(ReadingMatter matter);

    /// The link that started the game; empty if none did.
    string LaunchLink { get; }

    /// Hands a text to whoever the player chooses; tells whether he changed his mind.
    void Share(string title, string message, Action<bool>? closed);
    string Clipboard { get; set; }

    /// A picture goes with the text.
    void Share(string title, string message, Bitmap picture, Action<bool>? closed);

    // ---- What phones have and desktops mostly lack ----

    /// 2: allowed. 1: the player can still be asked. Anything else: refused.
    int PermissionFor(string name);
    void AskPermission(string name, Action<int> answered);

    /// Another program plays music, so the game shouldn't.
    bool IsMusicPlaying { get; set; }

    /// From 0 to 15.
    int MediaVolume { get; set; }
    bool CanVibrate { get; }
    void Vibrate(double seconds);

    /// The game's window keeps at least this size, in stage units.
    void LimitWindow(Vector2 size);

    /// Tells when memory runs short: how badly, and how many megabytes the game has.
    void WatchMemory(Action<int, string> isShort);

    void Leave();
}

/// The phone on which this world runs.
public sealed class Phone
{
    IPhone? own;

    public static IPhone Current
    {
        get => World.Current.Get<Phone>().own ??= new Desktop();
        set => World.Current.Get<Phone>().own = value;
    }
}
