/*
 * Holds the player, reward, team, member and chat data of the realtime backend as immutable
 * records. A player or team is first built from a response table or from empty defaults; later
 * snapshots go through `Update`, which picks the field by the node's key. A node with an unknown
 * key counts as a group, and its children are folded in one after another, so the same method
 * takes a single value or a whole tree. Nothing changes in place, so a caller has to keep the
 * record that `Update` returns.
 */
using Glintmoor.Device;
using Proto = Glintmoor.Messages.TeamProtocol;

namespace Glintmoor.Game.Account.Realtime.Drumond;

/// <summary>
/// Numbers from the backend are cast straight to this enum, so the order is part of the protocol: 1
/// is `heart`, 2 is `Coin`. Add new members at the end.
/// </summary>
public enum RewardType { None, heart, Coin }

/// <summary>
/// Cast from the backend's number as well, so members must keep their positions; one put before
/// `Max` only moves `Max`.
/// </summary>
public enum ChatType { None, Normal, System, HeartRequest, JoinRequest, Max }

/// <summary>A reward that waits for a player.</summary>
public sealed record Reward(RewardType RewardType = RewardType.None, int RewardCount = 0, long ReceiveTime = 0, string? Sender = "")
{
    /// <summary>
    /// `Sender` is passed on without a fallback and can be null, unlike the strings of the other
    /// records here.
    /// </summary>
    public Reward(DataSnapshot node) : this(
        (RewardType)node.Child("type").ToInt32(),
        node.Child("count").ToInt32(),
        node.Child("receive_time").ToInt64(),
        node.Child("sender").ToStr()) { }
}

/// <summary>A player's record on the realtime backend. It never changes: `Update` returns a new one.</summary>
public sealed record User
{
    public string Name { get; init; } = "";
    public string UId { get; init; } = "";
    public string TeamId { get; init; } = "";
    public string PendingTeamId { get; init; } = "";
    public bool IsFirstJoinRewarded { get; init; }
    public int NameChangeCount { get; init; }
    /// <summary>
    /// Keyed by the reward's id. Record equality compares this dictionary by reference, so two
    /// users built separately from the same data aren't equal.
    /// </summary>
    public IReadOnlyDictionary<string, Reward> Rewards { get; init; } = new Dictionary<string, Reward>();

    public User() { }
    public User(string name, string uid) => (Name, UId) = (name, uid);

    public User(Proto.GetUserResp table)
    {
        Name = table.Name ?? "";
        UId = table.UId ?? "";
        TeamId = table.TeamId ?? "";
        PendingTeamId = table.PendingTeamId ?? "";
        (IsFirstJoinRewarded, NameChangeCount) = (table.IsFirstJoinRewarded, table.NameChangeCount);
        var rewards = new Dictionary<string, Reward>();
        // Entries that come back null are skipped. `TryAdd` keeps the first of two rewards with
        // the same id, where `Add` would throw; rewards without an id share the key "", so one of
        // them at most remains.
        for (var i = 0; i < table.RewardsLength; i++)
            if (table.Rewards(i) is { } reward)
                rewards.TryAdd(reward.UId ?? "", new((RewardType)reward.Type, reward.Count, reward.ReceiveTime, reward.Sender));
        Rewards = rewards;
    }

    /// <summary>Returns a record with one new value or, if `node` is a group, with all values in it.</summary>
    public User Update(DataSnapshot node) => node.Key switch
    {
        "name" => this with { Name = node.ToStr() ?? "" },
        "uid" => this with { UId = node.ToStr() ?? "" },
        "team_id" => this with { TeamId = node.ToStr() ?? "" },
        "pending_team_id" => this with { PendingTeamId = node.ToStr() ?? "" },
        "join_rewarded" => this with { IsFirstJoinRewarded = node.ToBoolean() },
        "name_change_count" => this with { NameChangeCount = node.ToInt32() },
        "rewards" => this with { Rewards = RewardsOf(node) },
        _ => node.Children.Aggregate(this, static (user, child) => user.Update(child)),
    };

    /// <summary>
    /// The node stands for the whole set, so a reward that is missing from it is gone from the new
    /// record. Type 0 is `None` and is dropped: of a child with type 1 and one with type 0, only
    /// the first is kept.
    /// </summary>
    static Dictionary<string, Reward> RewardsOf(DataSnapshot node) => node.Children
        .Where(static c => c.Child("type").ToInt32() != 0)
        .ToDictionary(static c => c.Key, static c => new Reward(c));
}

public sealed record TeamMember(
    bool IsLeader = false, int WeeklyHeartCount = 0,
    string UserId = "", string UserName = "", int Level = 0, bool isOnline = false)
{
    /// <summary>
    /// A member is online if a "connected" child exists, whatever its value.
    /// </summary>
    public TeamMember(DataSnapshot node) : this(
        node.Child("is_leader").ToBoolean(),
        node.Child("weekly_heart_count").ToInt32(),
        node.Child("user_id").ToStr() ?? "",
        node.Child("user_name").ToStr() ?? "",
        node.Child("level").ToInt32(),
        node.HasChild("connected")) { }

    /// <summary>
    /// Leaves `isOnline` at false, since presence is read only from snapshots.
    /// </summary>
    public TeamMember(Proto.TeamMember table)
        : this(table.IsLeader, table.WeeklyHeartCount, table.UserId ?? "", table.UserName ?? "", table.Level) { }
}

public sealed record Team
{
    public string UId { get; init; } = "";
    public string Name { get; init; } = "";
    public int BadgeIndex { get; init; }
    public string Description { get; init; } = "";
    public int MinLevel { get; init; }
    public bool IsClosed { get; init; }
    public int MaxMemberCount { get; init; }
    /// <summary>
    /// Taken from the backend and not derived from `Members`; replacing one leaves the other as it
    /// was.
    /// </summary>
    public int CurrentMemberCount { get; init; }
    /// <summary>
    /// Set only by a snapshot; a team built from a response table starts with 0.
    /// </summary>
    public long HeartCountResetTime { get; init; }
    public string ChatId { get; init; } = "";
    public IReadOnlyDictionary<string, TeamMember> Members { get; init; } = new Dictionary<string, TeamMember>();

    public Team() { }

    public Team(Proto.Team table)
    {
        UId = table.UId ?? "";
        Name = table.Name ?? "";
        BadgeIndex = table.BadgeIndex;
        Description = table.Description ?? "";
        MinLevel = table.MinLevel;
        IsClosed = table.IsClosed;
        MaxMemberCount = table.MaxMemberCount;
        CurrentMemberCount = table.CurrMemberCount;
        ChatId = table.ChatId ?? "";
        // `OfType` drops the null entries and unwraps the rest, so `MembersOf` gets only real
        // members.
        Members = MembersOf(Enumerable.Range(0, table.MembersLength)
            .Select(i => table.Members(i))
            .OfType<Proto.TeamMember>()
            .Select(static m => new TeamMember(m)));
    }

    /// <summary>The members of a team that was just founded: only its founder.</summary>
    public static IReadOnlyDictionary<string, TeamMember> Founder(string id, string name, int level) =>
        string.IsNullOrWhiteSpace(id) ? MembersOf([]) : MembersOf([new(true, 0, id, name, level)]);

    /// <summary>
    /// Keys members by their user id. The first of two with the same id wins: "a", "b", "a" gives
    /// two entries, and the second "a" is ignored.
    /// </summary>
    static Dictionary<string, TeamMember> MembersOf(IEnumerable<TeamMember> members)
    {
        var all = new Dictionary<string, TeamMember>();
        foreach (var member in members) all.TryAdd(member.UserId, member);
        return all;
    }

    /// <summary>
    /// A group with "name" and "badge" below it is applied in two steps, each on the result of the
    /// one before; an unknown key without children returns the team unchanged. Keys match at any
    /// depth, so a nested group must not reuse one of them with another meaning. "members" replaces
    /// the whole dictionary.
    /// </summary>
    public Team Update(DataSnapshot node) => node.Key switch
    {
        "uid" => this with { UId = node.ToStr() ?? "" },
        "name" => this with { Name = node.ToStr() ?? "" },
        "badge" => this with { BadgeIndex = node.ToInt32() },
        "desc" => this with { Description = node.ToStr() ?? "" },
        "min_level" => this with { MinLevel = node.ToInt32() },
        "closed" => this with { IsClosed = node.ToBoolean() },
        "max_member_count" => this with { MaxMemberCount = node.ToInt32() },
        "curr_member_count" => this with { CurrentMemberCount = node.ToInt32() },
        "heart_count_reset_time" => this with { HeartCountResetTime = node.ToInt64() },
        "chat_id" => this with { ChatId = node.ToStr() ?? "" },
        "members" => this with { Members = MembersOf(node.Children.Select(static c => new TeamMember(c))) },
        _ => node.Children.Aggregate(this, static (team, child) => team.Update(child)),
    };

    /// <summary>Returns a team with the leader's changes.</summary>
    public Team Update(IReadOnlyDictionary<string, object?> edits) => edits.Aggregate(this, static (team, edit) => edit.Key switch
    {
        "desc" => team with { Description = edit.Value as string ?? "" },
        "badge" => team with { BadgeIndex = (int)edit.Value! },
        "min_level" => team with { MinLevel = (int)edit.Value! },
        "closed" => team with { IsClosed = (bool)edit.Value! },
        _ => team,
    });
}

public sealed record ChatMessage(
    long SendTime = 0, string UId = "", string Sender = "", string SenderId = "",
    string Message = "", ChatType Type = ChatType.None)
{
    /// <summary>
    /// The cast of the type isn't checked: a number without a name in `ChatType` is kept as it is,
    /// so a switch over `Type` needs a default.
    /// </summary>
    public ChatMessage(DataSnapshot node) : this(
        node.Child("send_time").ToInt64(),
        node.Child("uid").ToStr() ?? "",
        node.Child("sender").ToStr() ?? "",
        node.Child("sender_id").ToStr() ?? "",
        node.Child("msg").ToStr() ?? "",
        (ChatType)node.Child("type").ToInt32()) { }
}
