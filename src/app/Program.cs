using Glintmoor.Engine;
using Glintmoor.Game.Shell;
using Glintmoor.Levels;
using Glintmoor.Window;

// Glintmoor [TEMPLATE] shows the game, or one of its templates alone; with --photo FILE.png it only takes a picture.
// --board FILE plays a level's text, again and again, or takes its picture.
var board = args.SkipWhile(a => a != "--board").Skip(1).FirstOrDefault();
var template = args.FirstOrDefault(a => !a.StartsWith('-') && !a.EndsWith(".png") && a != board);
var photo = args.FirstOrDefault(a => a.EndsWith(".png") && a != board);
var data = Path.Combine(System.Environment.GetFolderPath(System.Environment.SpecialFolder.LocalApplicationData, System.Environment.SpecialFolderOption.Create), "Glintmoor");
using var folder = photo == null ? new PlayerFolder(data) : null;
var world = new World(new WorldOptions
{
    Time = photo == null ? new MachineTime() : null,
    DataFolder = folder is { IsTaken: false } ? data : null,
    Seed = (ulong)System.Environment.TickCount64,
    Arguments = System.Environment.GetCommandLineArgs(),
});
world.Run(() =>
{
    Log.Written += line => Console.WriteLine($"{line.Kind}: {line.Text}{(line.Stack.Length > 0 ? "\n" : "")}{line.Stack}");
    Startup.Prepare();
    if (board != null) TryOut.Show(board);
    else if (template == null && folder is { IsTaken: true }) Startup.Refuse();
    else if (template == null) Startup.Begin();
    else Startup.Show(template);
});
if (photo == null) return GameWindow.Show(world, "Glintmoor", Startup.FirstArt);
Studio.Run(studio =>
{
    world.Tick(60);
    studio.Photograph(world, photo);
});
return 0;
