// Players never see this chest: their teams are those in teams/service, and fill the one in teams/events/chest.
using Glintmoor.Device;
using Glintmoor.Engine;
using Glintmoor.Game.Account.Realtime.Drumond;
using Glintmoor.Messages.EntryProtocol;
using Google.FlatBuffers;
using Proto = Glintmoor.Messages.TeamChestProtocol;

namespace Glintmoor.Game.Account.Realtime;

/// <summary>Is told when the manager is created and destroyed, and of each change. Must be set before the manager is first used.</summary>
public interface ITeamChestDelegate
{
    void OnManagerCreated();
    void OnManagerDestroyed();
    void OnTeamChestInfoChanged(TeamChestState state, TeamChest chest);
}

/// <summary>Which chest teams fill at the moment. All times are milliseconds on the backend's clock.</summary>
public sealed class TeamChestState
{
    /// <summary>The team in which the player has last opened a chest. `LastGetChestUId` is that chest.</summary>
    public string LastGetTeamId { get; private set; } = "";
    public string LastGetChestUId { get; private set; } = "";

    /// <summary>Empty while there's no chest.</summary>
    public string CurrChestUId { get; private set; } = "";
    public long ChestStartTime { get; private set; }
    public long ChestEndTime { get; private set; }
    public long NextChestStartTime { get; private set; }

    public bool HasData => !string.IsNullOrWhiteSpace(CurrChestUId);

    public void Update(Proto.TeamChestState table)
    {
        LastGetTeamId = table.LastGetTeamId ?? "";
        LastGetChestUId = table.LastGetChestUId ?? "";
        CurrChestUId = table.CurrChestUId ?? "";
        ChestStartTime = table.ChestStartTime;
        ChestEndTime = table.ChestEndTime;
        NextChestStartTime = table.NextChestStartTime;
    }

    public TeamChestState Clone() => (TeamChestState)MemberwiseClone();

    public void Clear()
    {
        (LastGetChestUId, CurrChestUId) = ("", "");
        (ChestStartTime, ChestEndTime, NextChestStartTime) = (0, 0, 0);
    }
}

/// <summary>The stars that a member has put into the chest.</summary>
public readonly record struct TeamChestUser(string UserId, int StarCount);

/// <summary>The chest of the player's team, as it fills.</summary>
public sealed class TeamChest
{
    public string UId { get; private set; } = "";
    public int Level { get; private set; }
    public int TargetStarCount { get; private set; }
    public int CurrStarCount { get; private set; }
    public Dictionary<string, TeamChestUser> Users { get; } = [];

    public bool HasData => !string.IsNullOrWhiteSpace(UId);
    public bool IsOpenableChest => HasData && CurrStarCount >= TargetStarCount;

    public void Clear()
    {
        (UId, Level, TargetStarCount, CurrStarCount) = ("", 0, 0, 0);
        Users.Clear();
    }

    /// <summary>Takes over one value or, if `node` is a group, all values in it.</summary>
    public void Update(DataSnapshot node)
    {
        switch (node.Key)
        {
            case "uid": UId = node.ToStr() ?? ""; break;
            case "curr_chest_level": Level = node.ToInt32(); break;
            case "target_star_count": TargetStarCount = node.ToInt32(); break;
            case "total_star_count": CurrStarCount = node.ToInt32(); break;
            case "members":
                Users.Clear();
                foreach (var member in node.Children)
                {
                    var id = member.Child("user_id").ToStr() ?? "";
                    Users[id] = new(id, member.Child("star_count").ToInt32());
                }
                break;
            default:
                foreach (var child in node.Children) Update(child);
                break;
        }
    }
}

/// <summary>
/// The chest that a team of the realtime backend fills with stars. The backend decides everything; this only keeps its answers
/// and passes them on.
/// </summary>
public sealed class TeamChestManager : Singleton<TeamChestManager>, IDisposable
{
    readonly Followed table;

    public TeamChestManager()
    {
        table = new(OnTeamChestChanged);
        TeamDBController.OnMyDataValueChanged.AddListener(OnMyTeamDataChanged);
        CloudFunctions.OnTeamChestStateChanged += SetState;
        Delegate?.OnManagerCreated();
    }

    public void Dispose()
    {
        TeamDBController.OnMyDataValueChanged.RemoveListener(OnMyTeamDataChanged);
        CloudFunctions.OnTeamChestStateChanged -= SetState;
        Delegate?.OnManagerDestroyed();
    }

    public TeamChestState State { get; } = new();
    public TeamChest CurrChestInfo { get; } = new();
    public string CurrTeamId { get; private set; } = "";

    /// <summary>True while it listens to a chest, but no data has come yet.</summary>
    public bool WaitForReceiveData { get; private set; }

    public static ThrottleAction<TeamChestState, TeamChest> OnTeamChestInfoChanged => World.Current.Get<Shared>().Changed;

    public static ITeamChestDelegate? Delegate
    {
        get => World.Current.Get<Shared>().Delegate;
        set
        {
            var shared = World.Current.Get<Shared>();
            if (shared.Delegate == value) return;
            if (shared.Delegate is { } old) shared.Changed.RemoveListener(old.OnTeamChestInfoChanged);
            if ((shared.Delegate = value) is { } own) shared.Changed.AddListener(own.OnTeamChestInfoChanged);
        }
    }

    public void Clear()
    {
        State.Clear();
        CurrChestInfo.Clear();
    }

    public static int GetTeamChestUserStarCount(TeamChest chest, string userId) => chest.Users.GetValueOrDefault(userId).StarCount;
    public static int GetTeamScore() => TeamDBController.Instance.TeamData.Members.Values.Sum(static m => m.Level);

    // ---- What it hears ----

    /// <summary>Called when any answer of the backend contains the state. The player's team may be known before `OnMyTeamDataChanged` is called.</summary>
    public void SetState(Proto.TeamChestState stateProto)
    {
        var hadChest = State.HasData;
        State.Update(stateProto);
        // After `Clear` the same chest is read anew.
        if (!hadChest && State.HasData) table.Follow("");
        var hadNone = string.IsNullOrWhiteSpace(CurrTeamId);
        if (hadNone) CurrTeamId = TeamDBController.Instance.MyData.TeamId;
        Follow(isNewTeam: hadNone && !string.IsNullOrWhiteSpace(CurrTeamId));
        OnTeamChestInfoChanged.InvokeImmediately(State, CurrChestInfo);
    }

    void OnMyTeamDataChanged(User user, Team team)
    {
        if (user.TeamId == CurrTeamId) return;
        CurrTeamId = user.TeamId;
        if (!State.HasData) return;
        Follow(true);
        OnTeamChestInfoChanged.InvokeImmediately(State, CurrChestInfo);
    }

    // Listens to the present chest of the player's team. Called when the chest or the team has changed.
    void Follow(bool isNewTeam)
    {
        var isThere = State.HasData && !string.IsNullOrWhiteSpace(CurrTeamId);
        if (!table.Follow(isThere ? TeamDBController.Instance.Place($"team_chest_tables/{State.CurrChestUId}/{CurrTeamId}") : "")) return;
        CurrChestInfo.Clear();
        WaitForReceiveData = isThere;
        if (isThere && isNewTeam) TeamDBController.Quietly(CheckTeamChestInfo);
    }

    // Asks for the team's chest if it doesn't exist, as that lets the backend create it.
    async Task CheckTeamChestInfo()
    {
        if (!(await RealtimeTree.Current.Get(table.Path)).Exists) await RequestGetTeamChestState(TeamDBController.Instance.MyData.UId);
    }

    void OnTeamChestChanged(DataSnapshot child)
    {
        if (!DBUtility.ArgsCheck(child)) return;
        CurrChestInfo.Update(child);
        WaitForReceiveData = false;
        OnTeamChestInfoChanged.ThrottleInvoke(State, CurrChestInfo);
    }

    // ---- What it asks ----

    public async Task<ErrorCode> RequestGetTeamChestState(string userId)
    {
        var (_, error, _) = await CloudFunctions.Send(
            "TeamChest/getTeamChestState",
            b => Proto.GetTeamChestStateReq.CreateGetTeamChestStateReq(b, b.CreateString(userId)));
        return error;
    }

    /// <summary>Claims the reward. Returns the prize's index, or -1 if the backend refuses.</summary>
    public async Task<(ErrorCode, int)> RequestGetReward(string userId)
    {
        var (_, error, data) = await CloudFunctions.Send(
            "TeamChest/getReward",
            b => Proto.GetRewardReq.CreateGetRewardReq(b, b.CreateString(userId)));
        return (error, data == null ? -1 : Proto.GetRewardResp.GetRootAsGetRewardResp(new ByteBuffer(data)).RewardIndex);
    }

    sealed class Shared
    {
        public readonly ThrottleAction<TeamChestState, TeamChest> Changed = new(1);
        public ITeamChestDelegate? Delegate;
    }
}
