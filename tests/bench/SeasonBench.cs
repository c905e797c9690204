using System.Diagnostics;
using Glintmoor.Engine;
using Glintmoor.Engine.Art;
using Glintmoor.Engine.Ui;
using Glintmoor.Game.Events.Season;
using Glintmoor.Game.Shell;

namespace Glintmoor.Bench;

/// <summary>Measures the season pass's track while it opens over the lobby, shows new steps, is scrolled and closes.</summary>
static class SeasonBench
{
    const int Rounds = 5;
    static readonly string[] names =
    [
        "the slowest frame of the lobby",
        "    while the season's track opens and replays",
        "    while it's scrolled",
        "    while it closes",
    ];

    public static void Track()
    {
        using var game = new WholeGame { Cleared = 20 }.Open();
        game.Rest();
        var world = game.World;
        // In a window the art is ready long before the player opens the track.
        var (list, art) = (new DrawList(), new ArtStore(1));
        art.Prepare().Wait();
        while (!art.Collect()) Thread.Sleep(1);
        list.Build(world, art, 1);

        // Each frame counts with its fastest round, since the machine may be busy with other things in between.
        var frames = names.Select(static _ => new List<double>()).ToArray();
        var first = 0d;
        for (var round = 0; round <= Rounds; round++)
        {
            PremiumPassManager.Instance.Reset();
            PremiumPassManager.Instance.Open();
            PremiumPassManager.IsNotified = true;
            PremiumPassManager.Instance.AddProgress(80);
            Measure(0, 300);
            PopupManager.Show(nameof(PremiumPassProgressPopup), false);
            Measure(1, 900);
            world.Root.GetAllInChildren<ScrollView>().Last(static s => s.Name == "Track").ScrollTo(new(0, 9000), 1);
            Measure(2, 90);
            game.SendAway();
            Measure(3, 60);

            void Measure(int part, int count)
            {
                for (var i = 0; i < count; i++)
                {
                    var start = Stopwatch.GetTimestamp();
                    world.Tick();
                    list.Build(world, art, 1);
                    art.Collect();
                    var time = Stopwatch.GetElapsedTime(start).TotalMilliseconds;
                    if (round == 0 && part == 1 && i == 0) first = time;
                    if (round == 0) frames[part].Add(double.MaxValue);
                    else frames[part][i] = Math.Min(frames[part][i], time);
                }
            }
        }
        foreach (var (name, times) in names.Zip(frames)) Program.Print(name, times.Max());
        Program.Print("    the very first frame of the track", first);
    }
}
