using Glintmoor.Engine;
using Glintmoor.Engine.Ui;
using Glintmoor.Window;

var world = new World(new WorldOptions { Time = args.Contains("--photo") ? null : new MachineTime(), Seed = (ulong)System.Environment.TickCount64, Arguments = System.Environment.GetCommandLineArgs() });
world.Run(() =>
{
    Log.Written += line => Console.WriteLine($"{line.Kind}: {line.Text} {line.Stack}");
    Templates.Register(typeof(Canvas).Assembly);
    _ = Pointer.Current;
    Templates.Make(args.FirstOrDefault(a => !a.StartsWith('-')) ?? "WidgetGallery", null);
});
if (args.FirstOrDefault(a => a.EndsWith(".png")) is { } file)
{
    Studio.Run(studio =>
    {
        world.Tick(60);
        studio.Photograph(world, file);
    });
    return 0;
}
return GameWindow.Show(world, "Glintmoor");
