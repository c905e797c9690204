using Glintmoor.Engine;
using Glintmoor.Window;

var world = new World(new WorldOptions { Time = new MachineTime(), Seed = (ulong)System.Environment.TickCount64, Arguments = System.Environment.GetCommandLineArgs() });
if (args is ["--photo", var file])
{
    Studio.Run(studio =>
    {
        world.Run(() =>
        {
            Log.Written += line => Console.WriteLine($"{line.Kind}: {line.Text}");
            world.Add(new Picture("bg-play") { Position = new(0, 0), Z = 50 });
            Cameras.Main.HalfHeight = 5.68f;
            for (var i = 0; i < 81; i++) world.Add(new Picture("block_" + "rygbpo"[i * 7 % 6]) { Position = new(i % 9 * .68f - 2.72f, i / 9 * .68f - 2.72f), Rotation = i });
            world.Add(new Picture("button-primary") { Size = new(3, .9f), Position = new(0, -4) });
            world.Add(new Picture("glint") { Position = new(0, 4), Scale = new(2), Cutout = new Cutout { Box = new(-.3f, -.3f, .6f, .6f), Shape = Sprites.Find("block_b") } });
            world.Add(new Picture("glint") { Position = new(2, 4), Scale = new(2), Material = new Material { Grey = 1 } });
        });
        world.Tick(2);
        studio.Photograph(world, file);
    });
    return 0;
}
return GameWindow.Show(world, "Glintmoor");
