using System.Diagnostics;
using Glintmoor.Engine;
using Glintmoor.Game.Boards.Engine;
using Glintmoor.Game.Competition.Leagues.Master;
using Glintmoor.Game.Data;
using Glintmoor.Game.Session.Play;
using Glintmoor.Game.Shell;
using Glintmoor.Services;

namespace Glintmoor.Bench;

/// A level is won, and everybody hears of it: races, team chest, goals, the account. Nobody may feel that.
static class WinBench
{
    const int Rounds = 12, Watched = 180, Levels = 40;

    public static void Run()
    {
        Win("the slowest tick after a win", isAlone: false);
        Win("    the same without services", isAlone: true);
        // Who has cleared all levels has more to save, whatever he wins.
        Win("past the last level: after an old level", isAlone: false, isThrough: true);
        Win("    after one of the league", isAlone: false, isThrough: true, isMaster: true);
    }

    static void Win(string name, bool isAlone, bool isThrough = false, bool isMaster = false) => StartBench.WithPlayer(folder =>
    {
        World? played = null;
        using var services =
            new GlintmoorServices(new ServicesOptions { Folder = folder, Now = () => played?.Clock.Now ?? DateTimeOffset.UtcNow });
        using var world = new World(new WorldOptions
        {
            DataFolder = folder,
            Net = services.Net,
            Services = isAlone ? WorldOptions.Nobody : services.Settings,
        });
        played = world;
        using var inside = world.Enter();
        Startup.Prepare();
        Startup.Begin();
        Rest();
        for (var rests = 0; isThrough && !MasterLeague.IsJoined && rests < 10; rests++) Rest();
        if (isThrough && !MasterLeague.IsJoined) throw new InvalidOperationException("The league hasn't begun.");
        // Each tick counts as fast as it came in the best of the rounds: the machine may have other things to do.
        var ticks = Enumerable.Repeat(double.MaxValue, Watched).ToArray();
        for (var round = 0; round < Rounds; round++)
        {
            PageManager.Change("PlayPage", isMaster
                ? new PlayPage.Parameter(MasterData.CurrentLevel, GameMode.Master)
                : new PlayPage.Parameter(DataManager.BaseTheme.levels[Levels + round]));
            Until(static () => !PageManager.IsChanging
                && PageManager.CurrentPage?.GetName() == "PlayPage"
                && GorvUtils.GM is { State: GORV_GAMESTATE.PLAY, IsStable: true, CanMove: true });
            for (var i = 0; i < 30; i++) Tick();
            GorvUtils.GM.EndGame(GAMEOVER_REASON.NONE, true, 3);
            for (var i = 0; i < Watched; i++)
            {
                var start = Stopwatch.GetTimestamp();
                world.Tick();
                ticks[i] = Math.Min(ticks[i], Stopwatch.GetElapsedTime(start).TotalMilliseconds);
                Thread.Sleep(1);
            }
            Until(static () => PopupManager.CurrentPopup != null && !PopupManager.IsChanging);
            PageManager.Change("LevelPage");
            Rest();
        }
        Program.Print(name, ticks.Max());

        // Whoever greets the player is sent away.
        void Rest()
        {
            for (var rested = 0; rested < 120; Tick())
            {
                rested = LevelPage.IsCurrent && PopupManager.CurrentPopup == null && !PopupManager.IsChanging ? rested + 1 : 0;
                if (!PopupManager.IsChanging) (PopupManager.CurrentPopup as GamePopup)?.OnClickClose();
            }
        }

        void Until(Func<bool> condition)
        {
            while (!condition()) Tick();
        }

        void Tick()
        {
            world.Tick();
            Thread.Sleep(1);
        }
    }, isThrough ? int.MaxValue : Levels);
}
