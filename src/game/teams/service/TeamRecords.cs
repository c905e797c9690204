/*
 * Holds the data that the team features pass around: players, teams, members, chat messages and
 * lives, with the enums that sort them. The records have init-only properties, so a change means a
 * copy made with `with` or a new object. Such a copy is shallow: it shares the lists and
 * dictionaries, and Team.Members can still be changed in place. Most texts and lists start out
 * empty instead of null, while the properties declared nullable have to be checked.
 */
using Glintmoor.Game.Account.VuzoduRU;

namespace Glintmoor.Game.Teams.Service;

/// <summary>Higher ranks have higher values.</summary>
public enum MemberRank { None, Awaiting, Member, CoLeader, Leader }

/// <summary>
/// None is 0, so a ChatMessage has it in Type and SubType unless they are set.
/// </summary>
public enum ChatType { None, Normal, System, HeartRequest, JoinRequest, Kicked, Event, Gift }

public enum ChatSubType { None, Join, Leave, Kicked, AcceptJoin, Promote, Demote }

/// <summary>The player as their teammates see them.</summary>
public sealed record User
{
    public string Name { get; init; } = "";
    public string? UId { get; init; }
    public string TeamId { get; init; } = "";
    /// <summary>
    /// An unset rank is None, the lowest value, so comparisons by rank place such a player below
    /// everyone with a real rank.
    /// </summary>
    public MemberRank Rank { get; init; }
    public int Level { get; init; }
    public int Crown { get; init; }
    public int HelpCount { get; init; }
    public string Locale { get; init; } = "";
}

/// <summary>
/// Records compare by value, but the collections inside them by reference. Two new teams with no
/// values set aren't equal, as each makes its own MetaData dictionary.
/// </summary>
public sealed record Team
{
    public string UId { get; init; } = "";
    public string Name { get; init; } = "";
    public int BadgeIndex { get; init; }
    public string Description { get; init; } = "";
    public int MinLevel { get; init; }

    /// <summary>True if players have to ask before they can join.</summary>
    public bool IsClosed { get; init; }
    public int MaxMemberCount { get; init; }
    /// <summary>
    /// A number of its own, so it's there even when Members is null.
    /// </summary>
    public int CurrentMemberCount { get; init; }

    /// <summary>The members by their ids. Teams in a list come without them.</summary>
    public Dictionary<string, TeamMember>? Members { get; init; }
    public IReadOnlyList<string> BlackList { get; init; } = [];
    public IReadOnlyDictionary<string, string> MetaData { get; init; } = new Dictionary<string, string>();
    public string Country { get; init; } = "";
}

public sealed record TeamMember
{
    public int HelpCount { get; init; }
    public string UserId { get; init; } = "";
    public string UserName { get; init; } = "";
    public int Level { get; init; }
    public int Crown { get; init; }
    public string TeamId { get; init; } = "";
    public MemberRank Rank { get; init; }
    public IReadOnlyList<string> PendingTeamList { get; init; } = [];
    public IReadOnlyDictionary<string, string> MetaData { get; init; } = new Dictionary<string, string>();
    public VuzoduRUData? Common { get; internal init; }
}

public sealed record ChatMessage
{
    public DateTime SendTime { get; init; }
    public string? UId { get; init; }
    public string SenderId { get; init; } = "";
    public string TeamId { get; init; } = "";
    public string Sender { get; init; } = "";
    public string Message { get; init; } = "";
    public ChatType Type { get; init; }
    public ChatSubType SubType { get; init; }
    public IReadOnlyList<string> HeartSenderIdList { get; init; } = [];
}

/// <summary>A life from a teammate.</summary>
public sealed record Heart(string Id, string SenderUserId, string SenderName);

public readonly record struct TeamId(string? value);
/// <summary>
/// A default value has null in Teams, not an empty list.
/// </summary>
public readonly record struct TeamList(IReadOnlyList<Team> Teams);

public sealed class TeamDBTestOption
{
    public bool hasChatRequestTrouble;
}
