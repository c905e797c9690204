using System.Diagnostics;
using System.Globalization;
using Glintmoor.Engine;
using Glintmoor.Game.Data;
using Glintmoor.Game.Devtools;
using Glintmoor.Game.Shell;
using Glintmoor.Services;
using Glintmoor.Window;

namespace Glintmoor.Bench;

/// <summary>Measures starts of the game, each in a process of its own, with a player who has cleared some levels and then rests in the lobby.</summary>
static class StartBench
{
    const int Repeats = 5, Turns = 10, CalmDown = 3, Rest = 3;
    const string Option = "--start", WithServices = "services", Alone = "alone";

    static readonly string[] names =
    [
        "ms from the start of the program to its first picture",
        "ms to the lobby",
        "ms of processor time until then",
        "MB of memory in the lobby",
        "% of a core in the lobby",
        "% of a core while minimised",
    ];

    public static bool IsAsked(string[] args) => args is [Option, ..];

    /// <summary>Starts the game several times, and prints the median of each value.</summary>
    public static void Run() => WithPlayer(static folder => Print("", [.. Enumerable.Range(0, Repeats).Select(_ => Start(folder))]));

    /// <summary>Starts the game with and without the services, in turns: the services must not slow it down.</summary>
    public static void Compare() => WithPlayer(static folder =>
    {
        var runs = Enumerable.Range(0, Turns).Select(_ => (With: Start(folder, WithServices), Without: Start(folder, Alone))).ToArray();
        Print("with services: ", [.. runs.Select(static r => r.With)]);
        Print("without: ", [.. runs.Select(static r => r.Without)]);
    });

    static void Print(string how, double[][] runs)
    {
        for (var i = 0; i < runs[0].Length; i++)
            Console.WriteLine($"{how + names[i],-72}{runs.Select(r => r[i]).Order().ElementAt(runs.Length / 2),10:0}");
    }

    static void WithPlayer(Action<string> measure)
    {
        using var game = new WholeGame { Cleared = 20 }.Open();
        game.Close();
        measure(game.Folder);
    }

    static double[] Start(string folder, params string[] how)
    {
        var start = new ProcessStartInfo("dotnet", [typeof(StartBench).Assembly.Location, Option, folder, .. how])
        {
            RedirectStandardOutput = true,
            Environment = { ["SDL_VIDEODRIVER"] = "offscreen" },
        };
        using var child = Process.Start(start)!;
        return [.. child.StandardOutput.ReadToEnd().Split('\n', StringSplitOptions.RemoveEmptyEntries)
            .Select(t => double.Parse(t, CultureInfo.InvariantCulture))];
    }

    static bool HasPage => !PageManager.IsChanging && PageManager.CurrentPage != null;

    /// <summary>Runs in the started process. Prints the values in the order of `names`.</summary>
    public static void Measure(string folder, string? how)
    {
        _ = Task.Run(Json.Prepare);
        using var services = new GlintmoorServices(new ServicesOptions { Folder = folder });
        using var world = new World(new WorldOptions
        {
            Time = new MachineTime(),
            DataFolder = folder,
            Net = services.Net,
            Services = how == Alone ? WorldOptions.Nobody : services.Settings,
        });
        GameWindow.Show(world, "Glintmoor", () =>
        {
            Startup.Prepare(with: Toolbox.Bring);
            Startup.Begin();
            world.Add(new SceneObject { Survives = true }.With(new Watch(isShort: how != null)));
        }, static () => Startup.FirstArt);
    }

    static void Tell(double value) => Console.WriteLine(value.ToString("0.0", CultureInfo.InvariantCulture));

    sealed class Watch(bool isShort) : Component
    {
        int updates;

        protected override void OnUpdate()
        {
            // The first picture is drawn between the first update and the second.
            if (++updates == 2) Tell(SinceStart);
            if (!HasPage) return;
            Tell(SinceStart);
            Tell(Process.GetCurrentProcess().TotalProcessorTime.TotalMilliseconds);
            Enabled = false;
            if (isShort) ApplicationEvents.Current.CloseWindow!();
            else Flow.Run(RestAsync);
        }

        static void TellUse()
        {
            var before = System.Environment.CpuUsage.TotalTime;
            Thread.Sleep(TimeSpan.FromSeconds(Rest));
            Tell((System.Environment.CpuUsage.TotalTime - before).TotalSeconds / Rest * 100);
        }

        static double SinceStart => (DateTime.Now - Process.GetCurrentProcess().StartTime).TotalMilliseconds;

        static async Task RestAsync()
        {
            var events = ApplicationEvents.Current;
            await Wait.RealSeconds(CalmDown);
            Tell(System.Environment.WorkingSet / 1e6);
            await Task.Run(() => TellUse());
            events.Pause(true);
            // No tick runs while the game is minimised, so another thread measures.
            // It first waits until the runtime has recompiled what runs often.
            await Task.Run(() =>
            {
                Thread.Sleep(TimeSpan.FromSeconds(CalmDown));
                TellUse();
                events.CloseWindow!();
            });
        }
    }
}
