using System.Diagnostics;
using System.Numerics;
using Glintmoor.Bench;
using Glintmoor.Engine;
using Glintmoor.Engine.Art;
using Glintmoor.Engine.Ui;
using Glintmoor.Game.Boards;
using Glintmoor.Game.Boards.Engine;
using Glintmoor.Game.Competition.Races.Boat;
using Glintmoor.Game.Competition.Races.Ranking;
using Glintmoor.Game.Competition.Races.Ranking.Keldor;
using Glintmoor.Game.Data;
using Glintmoor.Game.Shell;
using Glintmoor.Window;

const int Frames = 600;

if (StartBench.IsAsked(args))
{
    StartBench.Measure(args[1], args.ElementAtOrDefault(2));
    return;
}

// "./bench start" measures only the start of the game.
if (args is ["start"])
{
    StartBench.Run();
    return;
}

// "./bench services" compares starts with and without the services.
if (args is ["services"])
{
    StartBench.Compare();
    return;
}

if (args is ["ranks"])
{
    RankBench.Run();
    return;
}

if (args is ["teams"])
{
    Studio.Run(static studio =>
    {
        TeamBench.Chat(studio);
        TeamBench.ChatDuringCascade(studio);
    });
    return;
}

// "./bench season" measures the track of the pass.
if (args is ["season"])
{
    SeasonBench.Track();
    return;
}

// "./bench win" measures what follows a win, with services and without.
if (args is ["win"])
{
    WinBench.Run();
    return;
}

// "./bench boats" measures the lake of the boat race.
if (args is ["boats"])
{
    Studio.Run(static studio =>
    {
        using var lake = Lake();
        Frame(studio, "five boats on their lake", lake);
    });
    return;
}

if (args.Length > 0)
{
    Console.Error.WriteLine("./bench [start | services | ranks | teams | season | win | boats]");
    System.Environment.ExitCode = 2;
    return;
}

Console.WriteLine($"{"",-52}{"ms",10}{"bytes",10}");
Studio.Run(studio =>
{
    using var resting = Scene(300, 0, 40, moving: false);
    Frame(studio, "resting frame: 300 sprites, 40 texts", resting);
    using var busy = Scene(1000, 300, 40, moving: true);
    var quads = Frame(studio, "busy frame: 1,000 moving sprites, 300 particles, 40 texts", busy);
    using var board = Board();
    Frame(studio, "a level waiting for its player", board);
    using var lake = Lake();
    Frame(studio, "five boats on their lake", lake);
    BareQuads(quads);
    BoardBench.Cascades(studio);
    BoardBench.GreatestBlow(studio);
    TeamBench.Chat(studio);
    TeamBench.ChatDuringCascade(studio);
});
SeasonBench.Track();
BoardBench.Events();
WinBench.Run();
Ticks();
BoardBench.Moves(1);
BoardBench.Moves(8);
StartBench.Run();

static World Scene(int sprites, int particles, int texts, bool moving)
{
    var world = new World();
    using var inside = world.Enter();
    Startup.Prepare();
    string[] names = ["block_r", "block_g", "block_b", "block_y", "block_o", "block_p"];
    for (var i = 0; i < sprites; i++)
    {
        var picture = new Picture(names[i % names.Length]) { Position = Place(i, sprites) };
        world.Add(picture);
        if (moving) picture.MoveTo(picture.Position + new Vector2(.5f, .5f), .7).SetLoops(-1, LoopKind.BackAndForth);
    }
    if (particles > 0)
    {
        var cloud = new Particles(
            new ParticleStyle { Sprites = [Sprites.Find("stardust")], Count = particles, Life = (1000, 1000), Speed = (.001f, .003f) });
        world.Add(cloud);
        cloud.Play();
    }
    var canvas = new Canvas();
    for (var i = 0; i < texts; i++)
        canvas.Add(new Label($"Number {i * 37}", TextStyle.Number.At(24)) { Position = new(i % 4 * 160 - 240, i / 4 * 100 - 500) });
    world.Add(canvas);
    return world;
}

static World Board()
{
    var world = new World();
    using var inside = world.Enter();
    Startup.Prepare();
    var board = BoardScene.Make();
    board.Reset(new Level(BoardText.Plain()));
    board.StartGame();
    world.Tick(120);
    return world;
}

// The boat race's popup after 25 seconds: its boats have arrived and only bob, and it has asked once for news.
static World Lake()
{
    var world = new World();
    using var inside = world.Enter();
    Startup.Prepare();
    var info = new RankingDocument { endTime = DateTime.UtcNow.AddDays(3) };
    var board = new LeaderboardData { itemDatas = [.. Enumerable.Range(1, 5).Select(Boat)] };
    PopupManager.Show(nameof(KeldorRaceProgressPopup), new KeldorRaceData(info, board, null));
    world.Tick(1500);
    return world;

    static KeldorItemData Boat(int place)
    {
        var lane = new Dictionary<string, object?> { ["laneNumber"] = (long)place };
        return KeldorRaceItemData.Create($"Player {place}", new($"id{place}", 15 - 2 * place, lane), place);
    }
}

static Vector2 Place(int i, int count) => new(i % 30 * .18f - 2.7f, i / 30 * 9f * 30 / count - 4.6f);

// Measures a frame's time and memory on the main thread, from the tick to the last
// quad, then the time to send it to the graphics card. Returns the number of quads.
static int Frame(Studio studio, string name, World world)
{
    var (list, art) = (new DrawList(), studio.ArtAt(1));
    double[] made = new double[Frames], sent = new double[Frames];
    long bytes = 0;
    using var inside = world.Enter();
    var warm = Stopwatch.StartNew();
    for (var i = -1; i < Frames;)
    {
        var before = GC.GetAllocatedBytesForCurrentThread();
        var start = Stopwatch.GetTimestamp();
        world.Tick();
        list.Build(world, art, 1);
        var ready = Stopwatch.GetTimestamp();
        var used = GC.GetAllocatedBytesForCurrentThread() - before;
        studio.Send(list);
        if (i < 0 && warm.Elapsed.TotalSeconds < 1) continue;
        if (i >= 0)
        {
            made[i] = Stopwatch.GetElapsedTime(start, ready).TotalMilliseconds;
            sent[i] = Stopwatch.GetElapsedTime(ready).TotalMilliseconds;
            bytes += used;
        }
        i++;
    }
    Print(name, Median(made), bytes / Frames);
    Print($"    its {list.IndexCount / 6} quads sent in {list.Calls.Length} calls", Median(sent));
    return list.IndexCount / 6;
}

static double Median(double[] times)
{
    Array.Sort(times);
    return times[times.Length / 2];
}

static void BareQuads(int count)
{
    var vertices = new StageVertex[count * 4];
    var times = new double[Frames];
    for (var frame = 0; frame < Frames; frame++)
    {
        var start = Stopwatch.GetTimestamp();
        for (var i = 0; i < vertices.Length; i++)
            vertices[i] = new StageVertex { Position = new(i, frame), Texture = new(i & 1, i & 2), Color = 0xffffffff };
        times[frame] = Stopwatch.GetElapsedTime(start).TotalMilliseconds;
    }
    Print($"the same {count} quads written by a bare loop", Median(times));
}

static void Ticks()
{
    using var world = new World();
    using var inside = world.Enter();
    for (var i = 0; i < 300; i++)
    {
        var picture = new Picture("block_r");
        world.Add(picture);
        if (i < 20) picture.MoveTo(new(3, 3), 1).SetLoops(-1, LoopKind.BackAndForth);
    }
    world.Tick(200_000);
    var start = Stopwatch.GetTimestamp();
    const int ticks = 1_000_000;
    world.Tick(ticks);
    var aSecond = ticks / Stopwatch.GetElapsedTime(start).TotalSeconds;
    Console.WriteLine($"{"ticks a second: 300 objects at rest, 20 tweens",-52}{aSecond,10:N0}");
}

static partial class Program
{
    public static void Print(string name, double milliseconds, long bytes = 0) =>
        Console.WriteLine($"{name,-58}{milliseconds,4:0.000}{bytes,10}");
}
