using System.Globalization;
using System.Reflection;
using Glintmoor.Engine;
using Glintmoor.Game.Devtools;
using Glintmoor.Game.Devtools.Gallery;
using Glintmoor.Game.Platform;
using Glintmoor.Game.Shell;
using Glintmoor.Levels;
using Glintmoor.Services;
using Glintmoor.Window;

// Glintmoor [TEMPLATE] shows the game, or one of its templates alone; with --photo FILE.png it only takes a picture.
// --gallery opens the gallery of everything that the toolkit can do, --gallery=Letters at once in that room.
// --board FILE plays a level's text, again and again, or takes its picture.
// NAME=VALUE starts one of the developers' tools (see EnvironmentArgumentHelper).
// RunGroup=NAME Levels=1-20 plays these levels automatically, with a separate player's folder.
// --date=2027-04-01T07:59 sets the clock of this run.
// --data=FOLDER plays with another player's folder; with --cleared=719 that player has cleared so many levels. The services
// answer within the game; --services=URL uses others, --services=off none.
if (Options.FaultIn(args) is { } fault)
{
    Console.Error.WriteLine(fault);
    return 2;
}
_ = Task.Run(Json.Prepare);
var board = args.SkipWhile(a => a != "--board").Skip(1).FirstOrDefault();
if (board != null && TryOut.FaultIn(board) is { } mistake)
{
    Console.Error.WriteLine(mistake);
    return 2;
}
bool IsTemplate(string a) =>
    !a.StartsWith('-') && !a.Contains('=') && !a.EndsWith(".png") && a != board && !LaunchArguments.IsLink(a);
var template = args.FirstOrDefault(IsTemplate);
var photo = args.FirstOrDefault(a => a.EndsWith(".png") && a != board);
// Only names the folder. Making it would fail on a protected disk, where the game can be played, too.
var userData = System.Environment.GetFolderPath(
    System.Environment.SpecialFolder.LocalApplicationData,
    System.Environment.SpecialFolderOption.DoNotVerify);
var ordinary = Path.Combine(userData, "Glintmoor");
var group = args.FirstOrDefault(static a => a.StartsWith("RunGroup=", StringComparison.OrdinalIgnoreCase))?.Split('=')[1];
if (group != null && Unattended.FaultIn([.. args.Where(static a => !a.StartsWith("--"))]) is { } unfit)
{
    Console.Error.WriteLine(unfit);
    return 2;
}
var data = Value("data") is { } chosen ? Path.GetFullPath(chosen) : group != null ? Unattended.FolderOf(group) : ordinary;
if (Value("cleared") != null && Real(data) == Real(ordinary))
{
    Console.Error.WriteLine("--cleared would change your own progress. Name another folder with --data=FOLDER.");
    return 2;
}
if (Value("data") != null && !PlayerFolder.IsFree(data))
{
    Console.Error.WriteLine($"Other things lie in '{data}'. Name a new folder with --data=FOLDER.");
    return 2;
}
using var folder = photo == null ? new PlayerFolder(data) : null;
var home = folder is { IsTaken: false } ? data : null;
var address = Value("services") ?? (home == null ? "off" : GlintmoorServices.Address);
ServerTime? time = null;
World? world = null;
using var services = new GlintmoorServices(new ServicesOptions
{
    Folder = home,
    Now = () => time?.GetServerTime() ?? DateTimeOffset.UtcNow,
    Lost = () => world!.Post(Startup.TellAboutTeam),
    Beyond = address == "off" ? null : static () => WebRequest.Machine,
});
world = new World(new WorldOptions
{
    Time = photo == null ? new MachineTime() : null,
    DataFolder = home,
    Net = services.Net,
    Services = address switch
    {
        "off" => WorldOptions.Nobody,
        GlintmoorServices.Address => services.Settings,
        _ => GlintmoorServices.SettingsAt(address),
    },
    Built = WhenBuilt(),
    Seed = (ulong)System.Environment.TickCount64,
    Arguments = System.Environment.GetCommandLineArgs(),
});
world.Run(static () => Log.Written += static line =>
    Console.WriteLine($"{line.Kind}: {line.Text}{(line.Stack.Length > 0 ? "\n" : "")}{line.Stack}"));
if (photo == null)
{
    var ended = GameWindow.Show(world, "Glintmoor", Begin, static () => Startup.FirstArt);
    if (home != null && world.Run(static () => Startup.IsPlayerDeleted))
    {
        world.Dispose();
        services.Dispose();
        Startup.EraseDeleted(home);
    }
    return ended;
}
world.Run(Begin);
if (template != null && !world.Run(() => Templates.Has(template))) return 2;
try
{
    Studio.Run(studio =>
    {
        world.Tick(60);
        studio.Photograph(world, photo);
    });
}
catch (InvalidOperationException e) when (e.InnerException is IOException or UnauthorizedAccessException)
{
    Console.Error.WriteLine(e.InnerException.Message);
    return 1;
}
return 0;

void Begin()
{
    Startup.Prepare(with: Toolbox.Bring);
    time = ServerTime.Instance;
    LevelDesk.Lend();
    if (board != null) TryOut.Show(board);
    else if (template == null && folder is { IsTaken: true }) Startup.Refuse();
    else if (template == null && args.Any(static a => a.StartsWith("--gallery"))) Startup.Show(Theatre.Template);
    else if (template == null) Startup.Begin(asksForTerms: true);
    else Startup.Show(template);
}

string? Value(string name) => args.FirstOrDefault(a => a.StartsWith($"--{name}="))?[(name.Length + 3)..];

DateTime WhenBuilt()
{
    var marks = Assembly.GetExecutingAssembly().GetCustomAttributes<AssemblyMetadataAttribute>();
    var built = marks.FirstOrDefault(static m => m.Key == "Built")?.Value;
    if (built == null || Value("date") != null) return default;
    return new(long.Parse(built, CultureInfo.InvariantCulture), DateTimeKind.Utc);
}

// Follows symbolic links, so that two paths to the same folder compare equal.
static string Real(string folder)
{
    var link = new DirectoryInfo(Path.TrimEndingDirectorySeparator(folder));
    var end = link.Exists ? link.ResolveLinkTarget(returnFinalTarget: true) : null;
    return Path.TrimEndingDirectorySeparator(end?.FullName ?? folder);
}
