using System.Diagnostics;
using Glintmoor.Engine;
using Glintmoor.Game.Boards.Engine;
using Glintmoor.Game.Competition.Leagues.Master;
using Glintmoor.Game.Data;
using Glintmoor.Game.Session.Play;
using Glintmoor.Game.Shell;
using Glintmoor.Services;

namespace Glintmoor.Bench;

/// <summary>Measures the ticks after a won level, when races, team chest, goals and the account are told of it. None of them may be slow.</summary>
static class WinBench
{
    const int Rounds = 12, Watched = 180, Levels = 40;

    public static void Run()
    {
        Win("the slowest tick after a win", isAlone: false);
        Win("    the same without services", isAlone: true);
        // A player who has cleared all levels has more to save after each win.
        Win("past the last level: after an old level", isAlone: false, isThrough: true);
        Win("    after one of the league", isAlone: false, isThrough: true, isMaster: true);
    }

    static void Win(string name, bool isAlone, bool isThrough = false, bool isMaster = false)
    {
        using var game = new WholeGame { Cleared = isThrough ? int.MaxValue : Levels, IsOnline = !isAlone, HasServicesAtHome = true }.Open();
        game.Rest();
        for (var rests = 0; isThrough && !MasterLeague.IsJoined && rests < 10; rests++) game.Rest();
        if (isThrough && !MasterLeague.IsJoined) throw new InvalidOperationException("The league hasn't begun.");
        // Each tick counts with its fastest round, since the machine may be busy with other things in between.
        var ticks = Enumerable.Repeat(double.MaxValue, Watched).ToArray();
        for (var round = 0; round < Rounds; round++)
        {
            if (isMaster) PageManager.Change(nameof(PlayPage), new PlayPage.Parameter(MasterData.CurrentLevel, GameMode.Master));
            else game.Enter(Levels + 1 + round);
            game.UntilPlayersTurn();
            game.Tick(30);
            game.Win();
            for (var i = 0; i < Watched; i++)
            {
                var start = Stopwatch.GetTimestamp();
                game.Tick();
                ticks[i] = Math.Min(ticks[i], Stopwatch.GetElapsedTime(start).TotalMilliseconds);
                Thread.Sleep(1);
            }
            game.Until(static () => PopupManager.CurrentPopup != null && !PopupManager.IsChanging);
            PageManager.Change(nameof(LevelPage));
            game.Rest();
        }
        Program.Print(name, ticks.Max());
    }
}
