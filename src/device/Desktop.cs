using System.Diagnostics;
using System.Globalization;
using System.Numerics;
using System.Reflection;
using System.Runtime.InteropServices;
using Glintmoor.Engine;

namespace Glintmoor.Device;

/// A desktop that answers as the game's phone.
public sealed class Desktop : IPhone
{
    const string InstallationKey = "Device.InstallationId";
    readonly World world = World.Current;

    /// A system set to no region at all, as on a bare server, counts as English in the United States.
    static CultureInfo Culture => CultureInfo.CurrentCulture is { Name.Length: > 0 } own ? own : CultureInfo.GetCultureInfo("en-US");

    public string Country => LaunchArguments.Value("country") ?? Region;

    static string Region
    {
        get
        {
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
    public int VersionCode => Assembly.GetExecutingAssembly().GetName().Version is { } v ? v.Major * 10000 + v.Minor * 100 + Math.Max(0, v.Build) : 1;
    public int ApiLevel => 34;
    public string Model => RuntimeInformation.OSDescription;
    public Vector2 ScreenSize => Camera.Stage;
    public float ScreenDpi => 160;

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

    void Start(string link)
    {
        if (world.Options.Time == null) return;
        try { Process.Start(new ProcessStartInfo(new Uri(link).AbsoluteUri) { UseShellExecute = true })?.Dispose(); }
        catch (Exception e) { Log.Warning($"Nobody opens this link: {e.Message}"); }
    }

    public void Read(ReadingMatter matter) => ReadingPage.Show(matter);
    public string LaunchLink => world.Options.Arguments.FirstOrDefault(LaunchArguments.IsLink) ?? "";

    public void Share(string title, string message, Action<bool>? closed)
    {
        Clipboard = message;
        ShowAlert(title, "The text is copied. Paste it wherever you like to share it.", "OK", "", _ => closed?.Invoke(false));
    }

    public string Clipboard
    {
        get => world.Get<Engine.Ui.Clipboard>().Text;
        set => world.Get<Engine.Ui.Clipboard>().Text = value;
    }

    public void Leave()
    {
        var events = ApplicationEvents.Current;
        if (events.CloseWindow is { } close) close();
        else events.Quit();
    }

    static string FindInstallation()
    {
        var id = Preferences.GetString(InstallationKey);
        if (id.Length > 0) return id;
        id = Guid.NewGuid().ToString();
        Preferences.SetString(InstallationKey, id);
        Preferences.Flush();
        return id;
    }
}
