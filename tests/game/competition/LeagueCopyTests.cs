using System.Security.Cryptography;
using Glintmoor.Engine;
using Glintmoor.Game.Boards.Engine;
using Glintmoor.Game.Competition.Leagues.Master;
using Glintmoor.Game.Data;
using Glintmoor.Game.Events.Daily.Calendar;
using Glintmoor.Game.Session.Play;
using Glintmoor.Game.Shell;
using Glintmoor.Game.Tests.Events.Daily;
using Glintmoor.Services;

namespace Glintmoor.Game.Tests.Competition;

/// Whole games, started from what lay in the player's folder at any moment of another one.
[Collection(nameof(StressTests))]
public sealed class LeagueCopyTests : DailyGame
{
    const string Key = "0123456789abcdef";

    /// Enough for the first place.
    const int Wins = 80;

    /// With GLINTMOOR_EVERY_COPY set, no moment is left out.
    static int Step => System.Environment.GetEnvironmentVariable("GLINTMOOR_EVERY_COPY") == null ? 16 : 1;

    sealed class Game : IDisposable
    {
        readonly GlintmoorServices services;
        public World World { get; }

        public Game(string folder, TimeSpan shift, List<string> errors)
        {
            services = new GlintmoorServices(new ServicesOptions { Folder = folder, Key = Key, Now = () => World!.Clock.Now });
            World = new World(
                new WorldOptions { DataFolder = folder, Net = services.Net, Services = services.Settings, Arguments = ["--cleared=9999"] });
            World.Run(() =>
            {
                Log.Written += line => { if (line.Kind >= LogKind.Error) errors.Add($"{line.Kind} {line.Text} {line.Stack}"); };
                World.Clock.Shift = shift;
                Startup.Prepare();
                Startup.Begin();
            });
        }

        public TimeSpan Shift => World.Clock.Shift + TimeSpan.FromSeconds(World.Clock.Time);

        public void Dispose()
        {
            World.Dispose();
            services.Dispose();
        }
    }

    string Player => Path.Combine(Home, "player");

    /// A crash takes all files at one moment, so nothing may change while they're copied.
    Dictionary<string, byte[]> Look()
    {
        while (true)
        {
            var (first, second) = (Read(), Read());
            if (first.Count == second.Count
                    && first.All(f => second.TryGetValue(f.Key, out var again) && again.AsSpan().SequenceEqual(f.Value)))
                return first;
        }
    }

    Dictionary<string, byte[]> Read()
    {
        try
        {
            return Directory.EnumerateFiles(Player, "*", SearchOption.AllDirectories).Where(static f => !f.EndsWith("running")
                && !f.Contains("analytics"))
                .ToDictionary(f => Path.GetRelativePath(Player, f), Content);
        }
        catch (IOException) { return Read(); }
    }

    /// Nobody who writes meanwhile is held up.
    static byte[] Content(string file)
    {
        using var stream = new FileStream(file, FileMode.Open, FileAccess.Read, FileShare.ReadWrite | FileShare.Delete);
        var content = new MemoryStream();
        stream.CopyTo(content);
        return content.ToArray();
    }

    sealed record Moment(Dictionary<string, byte[]> Files, TimeSpan Shift);

    /// Everything different that a crash could have left while this went on.
    List<Moment> Watch(Game game, Func<bool> isOver)
    {
        var moments = new Dictionary<string, Moment>();
        for (var ticks = 0; ticks < 3000 && !isOver(); ticks++)
        {
            var files = Look();
            moments.TryAdd(
                Convert.ToHexString(
                    SHA256.HashData([.. files.OrderBy(static f => f.Key).SelectMany(static f => SHA256.HashData(f.Value))])),
                new(files, game.Shift));
            game.World.Tick();
            Thread.Sleep(1);
        }
        return [.. moments.Values];
    }

    T From<T>(Moment moment, Func<World, T> state)
    {
        var folder = Directory.CreateTempSubdirectory("glintmoor-copy").FullName;
        foreach (var (name, content) in moment.Files)
        {
            Directory.CreateDirectory(Path.GetDirectoryName(Path.Combine(folder, name))!);
            File.WriteAllBytes(Path.Combine(folder, name), content);
        }
        using var game = new Game(folder, moment.Shift, Errors);
        Settle(game.World);
        var found = state(game.World);
        game.Dispose();
        Directory.Delete(folder, true);
        return found;
    }

    /// He sends everybody away who speaks to him; with the league's board that claims, and so does the chest.
    static void Settle(World world)
    {
        Until(world, static () => IsOn("LevelPage"));
        // What a new day brings is another matter.
        world.Run(static () => GlintmoorDailyRewardV2.MarkTodayReward(1, false));
        Until(world, static () => MasterLeague.IsInitialized);
        for (var round = 0; round < 3; round++)
        {
            Rest(world);
            world.Tick(240);
        }
    }

    [Fact]
    public void From_any_moment_each_trophy_and_each_prize_is_found_once()
    {
        using var game = new Game(Player, new DateTimeOffset(2026, 6, 14, 10, 0, 0, TimeSpan.Zero) - new World().Clock.Now, Errors);
        var world = game.World;
        Settle(world);
        world.Run(static () => PageManager.Change("PlayPage", new PlayPage.Parameter(DataManager.BaseTheme.levels[^1])));
        Win(world);
        Settle(world);
        Until(world, static () => MasterLeague.IsJoined);
        for (var i = 0; i < Wins; i++)
        {
            world.Run(static () => Preferences.Together(static () =>
            {
                MasterData.LevelIndex++;
                MasterLeague.OnWon(new(DataManager.BaseTheme.levels[3], 0, 3, 1000, 4, true, 0));
            }));
            // The first one opens the table.
            if (i == 0) Until(world, static () => MasterLeague.MyInfo != null);
        }
        world.Tick(200);

        // From a won level until the lobby rests.
        world.Run(static () => PageManager.Change("PlayPage", new PlayPage.Parameter(MasterData.CurrentLevel, GameMode.Master)));
        Until(world, static () => IsOn("PlayPage") && GorvUtils.GM.State == GORV_GAMESTATE.PLAY);
        world.Tick(120);
        var quiet = 0;
        world.Run(static () => GorvUtils.GM.EndGame(GAMEOVER_REASON.NONE, true, 3));
        var won = Watch(game, () =>
        {
            if (world.Run(static () => !PopupManager.IsChanging && PopupManager.CurrentPopup != null))
                world.Run(static () => (PopupManager.CurrentPopup as GamePopup)?.OnClickClose());
            return (quiet = world.Run(static () => IsOn("LevelPage") && PopupManager.CurrentPopup == null) ? quiet + 1 : 0) > 150;
        });
        Assert.Equal(Wins + 1, world.Run(static () => MasterLeague.MyInfo!.TrophyCount));
        var found = won.Where((_, i) => i % Step == 0 || i == won.Count - 1)
            .Select(m => From(m, static w => w.Run(static () => (MasterLeague.MyInfo?.TrophyCount, MasterData.LevelIndex))))
            .ToList();
        Assert.All(found, f => Assert.True(f == (Wins, Wins) || f == (Wins + 1, Wins + 1), $"{f}"));
        Assert.Equal((Wins + 1, Wins + 1), found[^1]);

        // From the click on Claim until the last coin has landed.
        Later(world, world.Run(static () => MasterLeague.Left) + TimeSpan.FromSeconds(3));
        Until(world, static () =>
        {
            if (!PopupManager.IsChanging && PopupManager.CurrentPopup is GamePopup other and not MasterLeagueBoardPopup)
                other.OnClickClose();
            return !PopupManager.IsChanging && PopupManager.CurrentPopup is MasterLeagueBoardPopup;
        });
        world.Tick(60);
        Assert.NotNull(world.Run(static () => MasterLeague.GetRewardInfo(MasterLeague.GetMyRankIndex())));
        world.Run(static () => GlintmoorDailyRewardV2.MarkTodayReward(1, false));
        var before = world.Run(static () => Things);
        world.Run(static () => ((GamePopup)PopupManager.CurrentPopup!).OnClickClose());
        quiet = 0;
        var claimed = Watch(game, () =>
        {
            if (world.Run(static () => !PopupManager.IsChanging && PopupManager.CurrentPopup is not (null or MasterLeagueBoardPopup)))
                world.Run(static () => (PopupManager.CurrentPopup as GamePopup)?.OnClickClose());
            return (quiet = world.Run(static () => IsOn("LevelPage") && PopupManager.CurrentPopup == null) ? quiet + 1 : 0) > 150;
        });
        var after = world.Run(static () => Things);
        Assert.NotEqual(before, after);
        Assert.All(
            claimed.Where((_, i) => i % Step == 0 || i == claimed.Count - 1).Select(m => From(m, static w => w.Run(static () => Things))),
            things => Assert.Equal(after, things));
        Assert.Empty(Errors);
    }

    static void Win(World world)
    {
        Until(world, static () => IsOn("PlayPage") && GorvUtils.GM.State == GORV_GAMESTATE.PLAY);
        world.Tick(120);
        world.Run(static () => GorvUtils.GM.EndGame(GAMEOVER_REASON.NONE, true, 3));
        for (var tries = 0; tries < 100 && !world.Run(static () => IsOn("LevelPage")); tries++)
        {
            world.Tick(30);
            world.Run(static () => { if (!PopupManager.IsChanging) (PopupManager.CurrentPopup as GamePopup)?.OnClickClose(); });
        }
    }
}
