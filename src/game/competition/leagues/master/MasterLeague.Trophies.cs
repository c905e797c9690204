using Glintmoor.Engine;
using Glintmoor.Game.Data;
using Glintmoor.Game.Session.Popups;

namespace Glintmoor.Game.Competition.Leagues.Master;

/// Trophies are stored with the wins that brought them, and belong to the
/// season in which they were won, whenever the service hears of them.
public static partial class MasterLeague
{
    const string WinsKey = "MasterLeagueWins";

    /// <param name="season">that the player has joined</param>
    /// <param name="levels">so many the game had then</param>
    sealed record SeasonWins(string season, long end, int trophies, int levels);

    static SeasonWins? Wins
    {
        get
        {
            if (!DataManager.Config.HasKey(WinsKey)) return null;
            var wins = DataManager.Config.Get<SeasonWins>(WinsKey, new("", 0, 0, 0));
            return wins is { season.Length: > 0 } ? wins : null;
        }
        set => DataManager.Config.Set(WinsKey, value!);
    }

    static bool HasUnreported => Wins is { trophies: > 0 } wins
        && (Manager.TableInfo?.SeasonId != wins.season || MyInfo is not { } own || own.TrophyCount < wins.trophies);

    /// Comes within the win's own write. It needs neither a network nor a league that is ready.
    public static void OnWon(ClearInfo win)
    {
        if (!win.isMasterLevel)
        {
            if (win.mode == GameMode.Default && DataManager.PlayedMaxLevel >= DataManager.PlayableMaxLevel - 1) _ = InitAsync();
            return;
        }
        state.IsTrophy = Wins is { } wins && Now <= wins.end;
        if (!state.IsTrophy) return;
        Wins = Wins! with { trophies = Wins!.trophies + 1 };
        if (IsInitialized) LevelClear();
    }

    /// Whether the last win was worth one, once.
    public static bool TakeTrophy()
    {
        var isTrophy = state.IsTrophy;
        state.IsTrophy = false;
        return isTrophy;
    }

    /// All that the service hasn't heard of goes there in one step.
    public static void LevelClear() => _ = CheckTableInfo();

    /// Somebody has played on elsewhere, or comes back to a season that he had left because of a wrong clock.
    static void TakeOver()
    {
        if (Manager.TableInfo is not { } table || MyInfo is not { IsRewarded: false } own || table.EndTimestamp < Now) return;
        if (Wins is { } wins && wins.season == table.SeasonId)
        {
            if (wins.trophies < own.TrophyCount) Wins = wins with { trophies = own.TrophyCount };
        }
        else Enter(table.SeasonId, table.StartTimestamp, table.EndTimestamp, own.TrophyCount);
    }

    // ---- Joining and leaving ----

    public static void Join()
    {
        if (!NeedJoin) return;
        var season = LeagueInfo!;
        if (Manager.TableInfo != null) Manager.ResetTableInfo();
        Enter(season.SeasonId, season.StartTimestamp, season.EndTimestamp, 0);
    }

    /// The old levels come in a new order, the same for everybody in this season.
    static void Enter(string season, long start, long end, int trophies)
    {
        Preferences.Together(() =>
        {
            LastOpenSeasonID = season;
            Wins = new(season, end, trophies, DataManager.MaxLevel);
            MasterData.Reset(unchecked((int)start));
            MasterData.LevelIndex = trophies;
        });
        state.JoinStateChanged?.Invoke(JoinStatus.Joined);
    }

    /// New levels have come with an update, and the season for which they waited is over.
    public static bool DisjoinIfAnyUnsolvedLevelRemains()
    {
        if (DataManager.PlayableMaxLevel == DataManager.MaxLevel) return false;
        DataManager.PlayableMaxLevel = DataManager.MaxLevel;
        state.JoinStateChanged?.Invoke(JoinStatus.Disjoined);
        return true;
    }

    /// At the start, before anybody asks how far the player is: levels that are new to him wait until his season ends.
    public static void KeepSeason()
    {
        if (Wins is { } wins && wins.levels < DataManager.MaxLevel && Now <= wins.end) DataManager.PlayableMaxLevel = wins.levels;
    }

    public static void SetBoardVisited()
    {
        if (Manager.TableInfo is { } table) LastOpenSeasonID = table.SeasonId;
    }

    public static async Task<bool> RequestDelete(string userId)
    {
        if (!IsInitialized) return true;
        if (!await Manager.RequestDeleteUser(userId)) return false;
        Manager.RemoveAllLocalDatas();
        return true;
    }
}
