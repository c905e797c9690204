using Glintmoor.Engine;
using Glintmoor.Game.Competition.Leagues.Master;
using Glintmoor.Game.Data;
using Glintmoor.Game.Events.Daily.Calendar;
using Glintmoor.Game.Session.Play;
using static Glintmoor.Whole.WholeGame;

namespace Glintmoor.Game.Tests.Competition;

/// <summary>Starts whole games from copies of the player's folder, taken at every moment of another game.</summary>
public sealed class LeagueCopyTests
{
    // Enough for the first place.
    const int Wins = 80;

    // Returns what `find` tells in games that start from copies of the disk during `act`, from the first moment to the last.
    static T[] FindDuring<T>(WholeGame game, Action act, Func<T> find) => [.. game.CopiesDuring(act).AsParallel().AsOrdered().Select(copy =>
    {
        using var next = copy.Open();
        Settle(next);
        Assert.Empty(next.Errors);
        return find();
    })];

    // Closes every popup in the lobby. With the league's table and the chest this also claims their prizes.
    static void Settle(WholeGame game)
    {
        game.UntilAt(nameof(LevelPage));
        // The calendar's chest isn't part of this test, so it counts as taken.
        GlintmoorDailyRewardV2.MarkTodayReward(1, false);
        game.Until(static () => MasterLeague.IsInitialized);
        for (var round = 0; round < 3; round++)
        {
            game.Rest();
            game.Tick(240);
        }
    }

    [Fact]
    public void From_any_moment_each_trophy_and_each_prize_is_found_once()
    {
        using var game = new WholeGame { IsOnline = true, HasServicesAtHome = true, Arguments = "--cleared=9999" };
        game.Open();
        game.SetClock(new(2026, 6, 14, 10, 0, 0));
        Settle(game);
        PageManager.Change(nameof(PlayPage), new PlayPage.Parameter(DataManager.BaseTheme.levels[^1]));
        game.UntilPlayersTurn();
        game.Win();
        game.Rest();
        Settle(game);
        game.Until(static () => MasterLeague.IsJoined);
        for (var i = 0; i < Wins; i++)
        {
            Preferences.Together(static () =>
            {
                MasterData.LevelIndex++;
                MasterLeague.OnWon(new(DataManager.BaseTheme.levels[3], 0, 3, 1000, 4, true, 0));
            });
            // The first win opens the player's table.
            if (i == 0) game.Until(static () => MasterLeague.MyInfo != null);
        }
        game.Tick(200);
        // Data that hasn't changed isn't written again with each win.
        Assert.InRange(new FileInfo(Path.Combine(game.Folder, "ChampionsLeagueInfo.db-wal")).Length, 1, 3 << 20);

        // The copies are taken from a won level until the lobby is quiet.
        PageManager.Change(nameof(PlayPage), new PlayPage.Parameter(MasterData.CurrentLevel, GameMode.Master));
        game.UntilPlayersTurn();
        game.Tick(120);
        var found = FindDuring(game, () =>
        {
            game.Win();
            game.Rest();
        }, static () => (MasterLeague.MyInfo?.TrophyCount, MasterData.LevelIndex));
        Assert.Equal(Wins + 1, MasterLeague.MyInfo!.TrophyCount);
        Assert.All(found, f => Assert.True(f == (Wins, Wins) || f == (Wins + 1, Wins + 1), $"{f}"));
        Assert.Equal((Wins + 1, Wins + 1), found[^1]);

        // The copies are taken from the click that claims the prize until the last coin has landed.
        game.Later(MasterLeague.Left + TimeSpan.FromSeconds(3));
        game.Until(() =>
        {
            if (PopupManager.CurrentPopup is not MasterLeagueBoardPopup) game.SendAway();
            return IsAt(nameof(MasterLeagueBoardPopup));
        });
        game.Tick(60);
        Assert.NotNull(MasterLeague.GetRewardInfo(MasterLeague.GetMyRankIndex()));
        GlintmoorDailyRewardV2.MarkTodayReward(1, false);
        var before = Things;
        var claimed = FindDuring(game, () =>
        {
            game.SendAway();
            game.Until(static () => PopupManager.CurrentPopup is not MasterLeagueBoardPopup);
            game.Rest();
        }, static () => Things);
        Assert.NotEqual(before, Things);
        Assert.All(claimed, things => Assert.Equal(Things, things));
        Assert.Empty(game.Errors);
    }
}
