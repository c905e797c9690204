/*
 * Answers the game's questions about its device with what a desktop offers: the system's culture,
 * process and memory figures, the world's clock and stored preferences. Sharing and permissions
 * have no system dialog here, so both go through `ShowAlert` into the world's `Alerts` queue, and
 * their callbacks run when the player answers. Links and pictures go through `Start`, which
 * reports failure instead of throwing. Window, screen and vibration are reached through handlers
 * in `ApplicationEvents`, with a fallback or no effect where none is set.
 */
using System.Diagnostics;
using System.Globalization;
using System.Numerics;
using System.Reflection;
using System.Runtime.InteropServices;
using Glintmoor.Engine;
using Glintmoor.Engine.Art;

namespace Glintmoor.Device;

/// <summary>The game's `IPhone` on a desktop.</summary>
public sealed class Desktop : IPhone
{
    const string InstallationKey = "Device.InstallationId";
    const int LoudestMedia = 15, RunningCritical = 15, SecondsBetweenLooks = 5;
    readonly World world = World.Current;

    // A system set to no region at all, as on a bare server, counts as English in the United States.
    static CultureInfo Culture => CultureInfo.CurrentCulture is { Name.Length: > 0 } own ? own : CultureInfo.GetCultureInfo("en-US");

    public string Country => LaunchArguments.Value("country") ?? Region;

    static string Region
    {
        get
        {
            // A neutral culture names a language without a region, which `RegionInfo` refuses. So
            // "de" first becomes "de-DE" and yields "DE". A name that still has no known region
            // ends up as "US".
            var name = Culture.IsNeutralCulture ? CultureInfo.CreateSpecificCulture(Culture.Name).Name : Culture.Name;
            try { return new RegionInfo(name).TwoLetterISORegionName; }
            catch (ArgumentException) { return "US"; }
        }
    }

    public string Language => Culture.TwoLetterISOLanguageName;
    public TimeZoneInfo TimeZone => world.Clock.Zone;
    public string InstallationId => FindInstallation();
    public string ProductName => "Glintmoor";
    public string PackageId => "com.glintmoor.game";
    public string Version => Assembly.GetExecutingAssembly().GetName().Version?.ToString(3) ?? "1.0.0";
    /// <summary>
    /// Version 2.3.4 gives 20304. Minor and build numbers must stay below 100, or a later version
    /// could get a smaller code. An undefined build is -1 and counts as 0.
    /// </summary>
    public int VersionCode =>
        Assembly.GetExecutingAssembly().GetName().Version is { } v ? v.Major * 10000 + v.Minor * 100 + Math.Max(0, v.Build) : 1;
    public int ApiLevel => 34;
    public string Model => RuntimeInformation.OSDescription;
    /// <summary>
    /// Without a handler for the screen, the size of the camera's stage is used, at 160 pixels per
    /// inch.
    /// </summary>
    static (Vector2 Size, float PerInch) Screen => ApplicationEvents.Current.Screen?.Invoke() ?? (Camera.Stage, 160);
    public Vector2 ScreenSize => Screen.Size;
    public float ScreenDpi => Screen.PerInch;

    public float UsedMemoryMegabytes
    {
        get
        {
            using var own = Process.GetCurrentProcess();
            return own.WorkingSet64 / 1048576f;
        }
    }

    public int MemoryMegabytes => (int)(GC.GetGCMemoryInfo().TotalAvailableMemoryBytes / 1048576);

    public Task<DateTime> TrustedUtcNow() => Task.FromResult(world.Clock.Now.UtcDateTime);

    public void ShowAlert(string title, string message, string yes, string no, Action<bool> answered) =>
        world.Get<Alerts>().Ask(new Alert(title, message, yes, no, answered));

    public void CloseAlerts() => world.Get<Alerts>().CloseAll();

    public bool CanOpen(string url) => Uri.TryCreate(url, UriKind.Absolute, out var address) && address.Scheme is "http" or "https";

    public void Open(string url)
    {
        if (!CanOpen(url))
        {
            Log.Warning("Only web pages can be opened.");
            return;
        }
        Start(url);
    }

    public void OpenApp(string link) => Start(link);

    bool Start(string link)
    {
        if (!world.HasMachine) return false;
        try
        {
            // `AbsoluteUri` turns a full file path into a file link, so pictures can pass through
            // here as well. A malformed link throws and ends in the `catch`. The shell must be
            // used, since otherwise the link would be taken for the name of a program. The result
            // can be null if a program that already runs takes the link.
            Process.Start(new ProcessStartInfo(new Uri(link).AbsoluteUri) { UseShellExecute = true })?.Dispose();
            return true;
        }
        catch (Exception e)
        {
            Log.Warning($"Nobody opens this link: {e.Message}");
            return false;
        }
    }

    public void Read(ReadingMatter matter) => ReadingPage.Show(matter);
    public string LaunchLink => world.Options.Arguments.FirstOrDefault(LaunchArguments.IsLink) ?? "";

    public void Share(string title, string message, Action<bool>? closed)
    {
        Clipboard = message;
        // `closed` gets false whatever the answer, because true would mean that the player has
        // cancelled.
        ShowAlert(title, "The text is copied. Paste it wherever you like to share it.", "OK", "", _ => closed?.Invoke(false));
    }

    /// <summary>Opens the picture in the system's viewer, from which the player can send it anywhere.</summary>
    public void Share(string title, string message, Bitmap picture, Action<bool>? closed)
    {
        var folder = world.Options.DataFolder ?? Path.GetTempPath();
        Directory.CreateDirectory(folder);
        var file = Path.Combine(folder, "shot.png");
        Png.Save(picture, file);
        Clipboard = message;
        // The picture is saved before this, so if no viewer opens, the message can still tell the
        // player where to find it.
        var where = Start(file) ? "The picture opens beside the game" : "The picture is \"shot.png\" in the game's folder";
        ShowAlert(title, $"{where}, and its text is copied. Share them wherever you like.", "OK", "", _ => closed?.Invoke(false));
    }

    public string Clipboard
    {
        get => world.Get<Engine.Ui.Clipboard>().Text;
        set => world.Get<Engine.Ui.Clipboard>().Text = value;
    }

    public void Leave()
    {
        var events = ApplicationEvents.Current;
        // Closing the window is preferred; quitting directly is for a game that runs without one.
        if (events.CloseWindow is { } close) close();
        else events.Quit();
    }

    // ---- What phones have and desktops mostly lack ----

    static string KeyOf(string permission) => "Device.Permission." + permission;

    /// <summary>Writing files is always allowed: the game keeps its pictures in its own folder.</summary>
    public int PermissionFor(string name) =>
        Preferences.GetInt(KeyOf(name), name.EndsWith("WRITE_EXTERNAL_STORAGE", StringComparison.Ordinal) ? 2 : 1);

    /// <summary>A refusal is remembered like a consent.</summary>
    public void AskPermission(string name, Action<int> answered)
    {
        // Only 1 leads to a question. Both answers store another number, 2 or 0, so the same
        // permission isn't asked for again and later calls answer at once, before this method
        // returns.
        if (PermissionFor(name) != 1)
        {
            answered(PermissionFor(name));
            return;
        }
        // Takes the last part of the name: "a.b.READ_CONTACTS" is shown as "read contacts".
        var what = name.Split('.')[^1].Replace('_', ' ').ToLowerInvariant();
        ShowAlert(ProductName, $"May the game do this on your device: {what}?", "Allow", "Refuse", yes =>
        {
            Preferences.SetInt(KeyOf(name), yes ? 2 : 0);
            answered(yes ? 2 : 0);
        });
    }

    /// <summary>A desktop doesn't tell whether other programs play music. Only developers set it.</summary>
    public bool IsMusicPlaying { get; set; }

    public int MediaVolume
    {
        // Maps the fraction to whole steps: .4 becomes 6, and setting 6 gives .4 again. The
        // setter's cast to float matters, as whole-number division would turn every step below 15
        // into 0.
        get => (int)MathF.Round(SoundOutput.Current.DeviceVolume * LoudestMedia);
        set => SoundOutput.Current.DeviceVolume = Math.Clamp(value, 0, LoudestMedia) / (float)LoudestMedia;
    }

    /// <summary>
    /// `Rumble` is asked anew each time and hands back the action that vibrates, or null if nothing
    /// can at the moment.
    /// </summary>
    public bool CanVibrate => ApplicationEvents.Current.Rumble?.Invoke() != null;
    public void Vibrate(double seconds) => ApplicationEvents.Current.Rumble?.Invoke()?.Invoke(seconds);
    public void LimitWindow(Vector2 size) => ApplicationEvents.Current.LimitWindow?.Invoke(size);

    public void WatchMemory(Action<int, string> isShort) => Flow.Run(async () =>
    {
        for (var wasShort = false; ; await Wait.RealSeconds(SecondsBetweenLooks))
        {
            var memory = GC.GetGCMemoryInfo();
            // A threshold of 0 means that the limit isn't known. Without the second check, any
            // load would then count as a shortage.
            var isNow = memory.MemoryLoadBytes >= memory.HighMemoryLoadThresholdBytes && memory.HighMemoryLoadThresholdBytes > 0;
            // Reports only the change from enough to short. Looks that find short, short, enough,
            // short cause two calls, not three.
            if (isNow && !wasShort) isShort(RunningCritical, ((int)UsedMemoryMegabytes).ToString(CultureInfo.InvariantCulture));
            wasShort = isNow;
        }
    });

    static string FindInstallation()
    {
        var id = Preferences.GetString(InstallationKey);
        if (id.Length > 0) return id;
        id = Guid.NewGuid().ToString();
        Preferences.SetString(InstallationKey, id);
        // Written out at once, so that a game that ends abruptly doesn't come back with a
        // different id.
        Preferences.Flush();
        return id;
    }
}
