using Glintmoor.Engine;
using Glintmoor.Game.Competition.Leagues.Leaderboard.Talmor;
using Glintmoor.Game.Data;

namespace Glintmoor.Game.Competition.Leagues.Leaderboard;

public enum Group { Players, Team, Friends }
public enum SubGroup { Global, Local, HallOfFame }

/// <summary>A board to show: its lines, and the player's own, or null if they aren't on it.</summary>
public sealed record Board(List<TalmorItemData> Rows, TalmorItemData? Mine);

/// <summary>Loads the board that belongs to a group and subgroup, and uploads the player's scores.</summary>
public static class LeaderboardDataHelper
{
    public static int TeamCapacity => TalmorHelper.TeamCapacity;

    /// <summary>The board as last loaded, or null. Friends' boards aren't kept: they are loaded each time.</summary>
    public static Board? Known(Group group, SubGroup subGroup) => (group, subGroup) switch
    {
        (Group.Players, SubGroup.Global) => Of(TalmorHelper.GlobalPlayers),
        (Group.Players, SubGroup.Local) => Of(TalmorHelper.LocalPlayers),
        (Group.Team, SubGroup.Global) => Of(TalmorHelper.GlobalTeams),
        (Group.Team, SubGroup.Local) => Of(TalmorHelper.LocalTeams),
        _ => null,
    };

    public static async Task<Board?> GetLeaderboardData(Group group, SubGroup subGroup) => (group, subGroup) switch
    {
        (Group.Players, SubGroup.Global) => Of(await TalmorHelper.GetGlobalPlayerItemDataCollection()),
        (Group.Players, SubGroup.Local) => Of(await TalmorHelper.GetLocalPlayerItemDataCollection()),
        (Group.Team, SubGroup.Global) => Of(await TalmorHelper.GetGlobalTeamItemDataCollection()),
        (Group.Team, SubGroup.Local) => Of(await TalmorHelper.GetLocalTeamItemDataCollection()),
        (Group.Friends, _) => Of(await TalmorHelper.GetFriendItemDataCollection()),
        _ => null,
    };

    static Board? Of<T>(TalmorItemDataCollection<T> board) where T : TalmorItemData, new() =>
        board.Datas is { } rows ? new(rows, board.MyItemData) : null;

    /// <summary>Whether the group's boards are missing or outdated, so that `GetLeaderboardData` loads them anew.</summary>
    public static bool IsWillUpdate(Group group)
    {
        switch (group)
        {
            case Group.Friends: return true;
            case Group.Team: return TalmorHelper.IsWillUpdateTeamsCache;
            case Group.Players: return TalmorHelper.IsWillUpdatePlayersCache;
            default:
                Debugger.Error($"not supported GroupType : {(int)group}");
                return true;
        }
    }

    /// <summary>Uploads the player's scores once per run, when the lobby is idle. Opening the boards then only has to load them.</summary>
    public static void IntroducePlayer()
    {
        var state = World.Current.Get<State>();
        if (state.IsIntroduced) return;
        state.IsIntroduced = true;
        Flow.Run(static async () =>
        {
            await LobbyRest.Come();
            await UploadPlayerData();
        });
    }

    sealed class State { public bool IsIntroduced; }

    /// <summary>Uploads the player's stars and levels. With cheats enabled nothing is sent.</summary>
    public static Task UploadPlayerData()
    {
        if (Profile.IsEnableCheat || Root.Data == null) return Task.CompletedTask;
        var (name, theme) = (TalmorHelper.ExFunctions?.MyName ?? "", DataManager.BaseTheme);
        return TalmorHelper.UploadPlayerData(name, theme.StarCount, theme.ClearedLevelCount, null);
    }
}
