using Proto = Glintmoor.Messages.StarRushProtocol;

namespace Glintmoor.Game.Account.Realtime;

/// <summary>The race for stars, and the player's place in it. All times are milliseconds on the backend's clock.</summary>
public sealed class StarRushState
{
    public long CurrRushStartTime { get; set; }
    public long CurrRushEndTime { get; set; }

    /// <summary>Until then players can still join.</summary>
    public long CurrRushJoinEndTime { get; set; }

    /// <summary>From 1 on; 0 if the player isn't in the race.</summary>
    public int CurrRanking { get; set; }
    public bool IsBreakTime { get; set; }

    /// <summary>The rank before the player's last stars. -1 if they've won none since.</summary>
    public int PrevRanking { get; set; }

    public void Update(Proto.StarRushState stateProto)
    {
        PrevRanking = CurrRanking;
        CurrRushStartTime = stateProto.CurrRushStartTime;
        CurrRushEndTime = stateProto.CurrRushEndTime;
        CurrRushJoinEndTime = stateProto.CurrRushJoinEndTime;
        (CurrRanking, IsBreakTime) = (stateProto.CurrRanking, stateProto.IsBreakTime);
    }
}

/// <summary>A player at the table, who may be this game's own.</summary>
public sealed class StarRushUser
{
    public int JoinIndex { get; set; }
    public string UserName { get; set; } = "";
    public string UserId { get; set; } = "";
    public int StarCount { get; set; }
    public string TeamId { get; set; } = "";
    public string TeamName { get; set; } = "";
    public int TeamBadge { get; set; }
    public bool IsRewarded { get; set; }
    public long UpdateTime { get; set; }

    public StarRushUser() { }

    public StarRushUser(Proto.StarRushUser userProto)
    {
        TakeNames(userProto);
        TakeScore(userProto);
    }

    /// <summary>Takes over a later answer. It may leave out the names, which then stay as they are.</summary>
    public void Update(Proto.StarRushUser userProto)
    {
        TakeScore(userProto);
        if (!string.IsNullOrWhiteSpace(userProto.UserName)) TakeNames(userProto);
    }

    void TakeNames(Proto.StarRushUser user)
    {
        UserName = user.UserName ?? "";
        TeamId = user.TeamId ?? "";
        TeamName = user.TeamName ?? "";
        TeamBadge = user.TeamBadge;
    }

    void TakeScore(Proto.StarRushUser user)
    {
        UserId = user.UserId ?? "";
        StarCount = user.StarCount;
        IsRewarded = user.IsRewarded;
        UpdateTime = user.UpdateTime;
        JoinIndex = user.JoinIndex;
    }
}

/// <summary>The player's table in the present race, or in the last one.</summary>
public sealed class StarRushTable
{
    public string UId { get; set; } = "";
    public int Tier { get; set; }

    /// <summary>The players at the table, in the order in which the backend has first sent them.</summary>
    public List<StarRushUser> Users { get; private set; } = [];
    public long StartTime { get; set; }
    public long EndTime { get; set; }

    /// <summary>The player's own line.</summary>
    public StarRushUser? MyData { get; set; }

    public StarRushTable() { }
    public StarRushTable(Proto.StarRushTable tableProto) => Update(tableProto);

    /// <summary>Takes over the backend's table. Players who aren't in it stay as they are, unless another race has begun.</summary>
    public void Update(Proto.StarRushTable tableProto)
    {
        if (tableProto.EndTime != EndTime) Users = [];
        UId = tableProto.UId ?? "";
        StartTime = tableProto.StartTime;
        EndTime = tableProto.EndTime;
        Tier = tableProto.Tier;
        for (var i = 0; i < tableProto.UsersLength; i++)
        {
            if (tableProto.Users(i) is not { } user) continue;
            if (Users.Find(u => u.UserId == user.UserId) is { } known) known.Update(user);
            else Users.Add(new StarRushUser(user));
        }
        var own = UserIdManager.Instance.GetCurrentUserId();
        MyData = Users.Find(u => u.UserId == own);
    }
}
