using Glintmoor.Engine;
using Glintmoor.Game.Data;
using Glintmoor.Game.Session.Popups;

namespace Glintmoor.Game.Competition.Leagues.Master;

/// <summary>Each trophy is saved together with the win that earned it. It belongs to the season of that win, even if the service learns of it later.</summary>
public static partial class MasterLeague
{
    const string WinsKey = "MasterLeagueWins";

    // season: the season that the player has joined
    // levels: how many levels the game had when they joined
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

    /// <summary>Called while a win is being saved, so that its trophy is saved with it. Works offline and before `InitAsync`.</summary>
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

    /// <summary>Returns whether the last win earned a trophy, and forgets it: the next call returns false.</summary>
    public static bool TakeTrophy()
    {
        var isTrophy = state.IsTrophy;
        state.IsTrophy = false;
        return isTrophy;
    }

    /// <summary>Sends all trophies that the service doesn't know yet.</summary>
    public static void LevelClear() => _ = CheckTableInfo();

    // Takes over the service's trophies if the player has won more on another device, or is back in a season that a wrong clock
    // had ended.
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

    // Starts a season for the player. `start` is the seed that shuffles the old levels, so all players get the same order.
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

    /// <summary>Lets the player play levels that an update has brought, now that the season is over. Returns false if there are none.</summary>
    public static bool DisjoinIfAnyUnsolvedLevelRemains()
    {
        if (DataManager.PlayableMaxLevel == DataManager.MaxLevel) return false;
        DataManager.PlayableMaxLevel = DataManager.MaxLevel;
        state.JoinStateChanged?.Invoke(JoinStatus.Disjoined);
        return true;
    }

    /// <summary>Called at the start, before anything reads the player's progress: levels from an update wait until the player's season ends.</summary>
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
