// Players never see this race: their teams are those in teams/service, which have none.
using Glintmoor.Device;
using Glintmoor.Engine;
using Glintmoor.Game.Account.Realtime.Drumond;
using Glintmoor.Messages.EntryProtocol;
using Google.FlatBuffers;
using Proto = Glintmoor.Messages.TeamRushProtocol;

namespace Glintmoor.Game.Account.Realtime;

/// <summary>Is told when the manager is created and destroyed, and of each change. Must be set before the manager is first used.</summary>
public interface ITeamRushDelegate
{
    void OnManagerCreated();
    void OnManagerDestroyed();
    void OnTeamRushInfoChanged(TeamRushState state, TeamRushInfo info);
}

/// <summary>The race of a team of the realtime backend. The backend decides everything; this only keeps its answers and passes them on.</summary>
public sealed class TeamRushManager : Singleton<TeamRushManager>, IDisposable
{
    readonly Followed team, table;
    string currTeamId = "";

    public TeamRushManager()
    {
        (team, table) = (new(OnTeamRushTeamInfoChanged), new(OnTeamRushTableChanged));
        TeamDBController.OnMyDataValueChanged.AddListener(OnMyTeamDataChanged);
        CloudFunctions.OnTeamRushStateChanged += SetState;
        Delegate?.OnManagerCreated();
    }

    public void Dispose()
    {
        TeamDBController.OnMyDataValueChanged.RemoveListener(OnMyTeamDataChanged);
        CloudFunctions.OnTeamRushStateChanged -= SetState;
        Delegate?.OnManagerDestroyed();
    }

    public TeamRushState State { get; private set; } = new();
    public TeamRushInfo RushInfo { get; } = new();

    /// <summary>True while it listens to a race, but no data has come yet.</summary>
    public bool IsWaitForReceiveData { get; private set; }

    public static ThrottleAction<TeamRushState, TeamRushInfo> OnTeamRushInfoChanged => World.Current.Get<Shared>().Changed;

    public static ITeamRushDelegate? Delegate
    {
        get => World.Current.Get<Shared>().Delegate;
        set
        {
            var shared = World.Current.Get<Shared>();
            if (shared.Delegate == value) return;
            if (shared.Delegate is { } old) shared.Changed.RemoveListener(old.OnTeamRushInfoChanged);
            if ((shared.Delegate = value) is { } own) shared.Changed.AddListener(own.OnTeamRushInfoChanged);
        }
    }

    public void Clear()
    {
        State = new();
        RushInfo.Clear();
    }

    /// <summary>The stars that a player has won for the team. -1 if they don't race for it.</summary>
    public static int GetUserStarCount(string userId) =>
        Instance.RushInfo.TeamInfo.Members.TryGetValue(userId, out var member) && !member.IsExiled ? member.StarCount : -1;

    public bool IsEventRemainTime() =>
        State.HasData && TeamDBController.FirebaseTimestampToDateTime(State.RushEndTime) > ServerTime.Instance.GetServerTime();

    // ---- What it hears ----

    /// <summary>Called when any answer of the backend contains the state. The player's team may be known before `OnMyTeamDataChanged` is called.</summary>
    public void SetState(Proto.TeamRushState stateProto)
    {
        var hadRace = State.HasData;
        State.Update(stateProto);
        // After `Clear` the same race is read anew.
        if (!hadRace && State.HasData) team.Follow("");
        if (string.IsNullOrWhiteSpace(currTeamId)) currTeamId = TeamDBController.Instance.MyData.TeamId;
        Follow();
        Tell();
    }

    // Notes the player's team between two races, too, so that the next one is followed with the right team.
    void OnMyTeamDataChanged(User user, Team _)
    {
        if (user.TeamId == currTeamId) return;
        currTeamId = user.TeamId;
        if (!State.HasData) return;
        Follow();
        Tell();
        TeamDBController.Quietly(() => RequestGetTeamRushState(user.UId));
    }

    void Tell() => OnTeamRushInfoChanged.InvokeImmediately(State, RushInfo);

    // Listens to the player's team in the present race. Called when the race or the team has changed.
    void Follow()
    {
        var isThere = State.HasData && !string.IsNullOrWhiteSpace(currTeamId);
        var place = isThere ? TeamDBController.Instance.Place($"team_rush_team_infos/{State.RushSeasonUId}/{currTeamId}") : "";
        if (!team.Follow(place)) return;
        table.Follow("");
        RushInfo.Clear();
        IsWaitForReceiveData = isThere;
    }

    // Called when the team's data has changed. If the team has another table now, listeners are only told
    // once that table's data has come.
    void OnTeamRushTeamInfoChanged(DataSnapshot child)
    {
        if (!DBUtility.ArgsCheck(child)) return;
        RushInfo.TeamInfo.Update(child);
        var id = RushInfo.TeamInfo.TableId;
        if (table.Path.Length == 0 || table.Key != id)
        {
            RushInfo.TableInfo.Clear();
            var hasTable = !string.IsNullOrWhiteSpace(id);
            table.Follow(hasTable ? TeamDBController.Instance.Place($"team_rush_tables/{State.RushSeasonUId}/{id}") : "");
            if (table.Path.Length > 0) return;
        }
        Heard();
    }

    void OnTeamRushTableChanged(DataSnapshot child)
    {
        if (!DBUtility.ArgsCheck(child)) return;
        RushInfo.TableInfo.Update(child);
        Heard();
    }

    void Heard()
    {
        IsWaitForReceiveData = false;
        OnTeamRushInfoChanged.ThrottleInvoke(State, RushInfo);
    }

    // ---- What it asks ----

    public async Task<ErrorCode> RequestGetTeamRushState(string userId)
    {
        var (_, error, _) = await CloudFunctions.Send(
            "TeamRush/getTeamRushState",
            b => Proto.GetTeamRushStateReq.CreateGetTeamRushStateReq(b, b.CreateString(userId)));
        return error;
    }

    /// <summary>Claims the reward. Returns the team's place from 0 on, or -1 if the backend refuses.</summary>
    public async Task<(ErrorCode, int)> RequestGetReward(string userId)
    {
        var (_, error, data) = await CloudFunctions.Send(
            "TeamRush/getReward",
            b => Proto.GetRewardReq.CreateGetRewardReq(b, b.CreateString(userId)));
        return (error, data == null ? -1 : Proto.GetRewardResp.GetRootAsGetRewardResp(new ByteBuffer(data)).RewardIndex);
    }

    sealed class Shared
    {
        public readonly ThrottleAction<TeamRushState, TeamRushInfo> Changed = new(1);
        public ITeamRushDelegate? Delegate;
    }
}
