/*
 * Kills a whole game at different moments of a purchase and of a win, and checks that the services
 * and the player's own storage agree afterwards. KillDuring runs the action, and for a kill it
 * hands the next game to a function that starts it with Begin, lets it catch up and describes what
 * it finds. The tests compare the different descriptions, so a half-done state would appear as one
 * more entry.
 */
using Glintmoor.Engine;
using Glintmoor.Game.Account;
using Glintmoor.Game.Account.Realtime;
using Glintmoor.Game.Competition.Races.Boat;
using Glintmoor.Game.Competition.Races.Ranking;
using Glintmoor.Game.Competition.Races.Star;
using Glintmoor.Game.Data;
using Glintmoor.Game.Session.Play;
using Glintmoor.Game.Shell;
using Glintmoor.Game.Teams.Events.Chest;
using Glintmoor.Game.Teams.Service.Screens;
using TeamClient = Glintmoor.Game.Teams.Service.TeamDBController;

namespace Glintmoor.Game.Tests.Competition;

/// <summary>What the services make of a win when the game is killed right then.</summary>
public sealed class WonOnceTests
{
    /// <summary>
    /// The player's own count of wins, against which the counts of the services are held.
    /// </summary>
    const string WinsKey = "wins";

    static void Begin(WholeGame game)
    {
        // A killed game loses what it had in memory, so each next game has to go through this
        // again before it is asked anything.
        Flow.Run(static async () =>
        {
            await DataManager.Instance.InitAsync();
            TeamClient.Instance.Initialize(new VantleCustom { Level = 30, MyUserName = "Robin" });
            await MultiContents.Init();
        });
        game.Until(static () => TeamClient.Instance.IsKnown && StarRushManager.Instance.State != null && StarRace.IsOkLevel);
    }

    /// <summary>
    /// Refreshes the three events before it reads them, so the numbers come from the services. An
    /// event without an entry for the player counts as 0.
    /// </summary>
    static async Task<(int Wins, int Boat, int Stars, int Trophies)> Look()
    {
        await StarRace.ReadyAsync(true, true, false);
        await VantleChestManager.Instance.RefreshAsync();
        var race = await KeldorRaceHelper.GetKeldorRaceDataAsync(true);
        return (
            Preferences.GetInt(WinsKey),
            race.Mine?.Score ?? 0,
            StarRushManager.Instance.CurrStarRush?.MyData?.StarCount ?? 0,
            VantleChestManager.GetMyTrophyCount(VantleChestManager.Instance.Progress));
    }

    /// <summary>
    /// The count and the news of the win are stored together, so a kill leaves both or neither.
    /// </summary>
    static void Win() => Preferences.Together(static () =>
    {
        Preferences.SetInt(WinsKey, Preferences.GetInt(WinsKey) + 1);
        LevelEvents.TellWon(new(DataManager.BaseTheme.levels[30], 0, 3, 1000, 31, false, 0));
    });

    [Fact]
    public void Services_count_a_win_or_a_price_exactly_if_the_player_does()
    {
        using var game = new WholeGame { HasScreens = false, IsOnline = true, HasServicesAtHome = true, Cleared = 30 }.Open();
        Begin(game);
        game.Later(TimeSpan.FromDays(1));
        Assert.Equal(JoinResultType.Success, game.Await(static () => KeldorRaceHelper.JoinAsync()));
        // Exactly the price of a team, so the purse tells whether it was paid.
        Preferences.Together(static () => Wallet.Gain(Goods.Coin, 50));
        var paid = game.KillDuring(static () => _ = TeamClient.Instance.CreateMyTeamAsync("Night Owls", "", 3, 0, true), static next =>
        {
            Begin(next);
            next.Tick(60);
            return $"{TeamClient.Instance.HasTeam} {WholeGame.Coins}";
        });
        // He has no team and his 50 coins, or a team and none. Both must occur, and nothing else
        // may.
        Assert.Equal(["False 50", "True 0"], paid.Order());
        game.Await(Look);
        Win();
        game.Tick(60);
        var trophies = VantleChestManager.TrophiesOf(DataManager.BaseTheme.levels[30]);
        Assert.Equal((1, 1, 3, trophies), game.Await(Look));
        var found = game.KillDuring(Win, next =>
        {
            Begin(next);
            // The first look refreshes the events, and the ticks let a win that is still unsent
            // arrive before the second look counts.
            next.Await(Look);
            next.Tick(60);
            return $"{next.Await(Look)}";
        });
        // The win is missing everywhere or counted everywhere. A mix such as (2, 1, 3) would be a
        // third entry.
        Assert.Equal([$"{(1, 1, 3, trophies)}", $"{(2, 2, 6, trophies * 2)}"], found.Order());
    }
}
