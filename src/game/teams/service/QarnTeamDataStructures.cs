/*
 * Defines the messages exchanged with the team service. Most requests have a second constructor
 * that fills in the player's id, name, team, scores or session key from a Vantle, so callers pass
 * only what differs. Answers derive from Response, whose result and reason the connector turns
 * into an error code before it looks at the rest. Reference fields of the answers are nullable
 * because the JSON may lack them; QarnTeamDataConverter replaces the nulls when it builds game
 * objects.
 */
namespace Glintmoor.Game.Teams.Service;

// The team service's requests and answers. The names and the order of their fields are those of the JSON that's sent.

public sealed record TeamListRequest(string country, string search);

public sealed record TeamCreateRequest(
    string userName, string country, string name, string description, string type,
    int requiredLevel, int score1, int score2, string? apikey, Dictionary<string, string> metaData)
{
    /// <summary>
    /// Copies the player's values at the time of the call, so later changes to level or crown don't
    /// reach the request. The locale is sent as the country, and isClosed true becomes "Private".
    /// </summary>
    public TeamCreateRequest(
        Vantle player, string name, string description, bool isClosed, int requiredLevel, Dictionary<string, string> metaData)
        : this(
            player.MyUserName,
            player.CurrentLocale,
            name,
            description,
            QarnTeamDataConverter.GetTeamTypeString(isClosed),
            requiredLevel,
            player.Level,
            player.Crown,
            player.SessionKey,
            metaData) { }
}

/// <summary>
/// Carries neither name nor country, so an update can't change them. The constructor below takes
/// the id from MyTeamId, which limits it to the player's current team.
/// </summary>
public sealed record TeamUpdateRequest(
    string teamId, string description, string type, int requiredLevel, string? apikey, Dictionary<string, string> metaData)
{
    public TeamUpdateRequest(Vantle player, string description, bool isClosed, int requiredLevel, Dictionary<string, string> metaData)
        : this(
            player.MyTeamId,
            description,
            QarnTeamDataConverter.GetTeamTypeString(isClosed),
            requiredLevel,
            player.SessionKey,
            metaData) { }
}

public sealed record TeamReadInfoRequest(string teamId);

public sealed record TeamMemberCreateRequest(string teamId, string name, int score1, int score2, string? apikey)
{
    /// <summary>
    /// The team id comes from the caller and not from MyTeamId, because it names the team to enter.
    /// Level goes out as score1 and crown as score2, the order in which the converter reads them
    /// back.
    /// </summary>
    public TeamMemberCreateRequest(Vantle player, string teamId)
        : this(teamId, player.MyUserName, player.Level, player.Crown, player.SessionKey) { }
}

public sealed record TeamMemberScoreUpdateRequest(
    string? targetUserId, string userName, string teamId, int score1, int score2, string? apikey)
{
    /// <summary>
    /// For new scores: the name is sent along unchanged, since the record holds both.
    /// </summary>
    public TeamMemberScoreUpdateRequest(Vantle player, int score1, int score2)
        : this(player.MyUserId, player.MyUserName, player.MyTeamId, score1, score2, player.SessionKey) { }
    /// <summary>
    /// For a new name: the current level and crown are sent along, so that the scores keep their
    /// values.
    /// </summary>
    public TeamMemberScoreUpdateRequest(Vantle player, string userName)
        : this(player.MyUserId, userName, player.MyTeamId, player.Level, player.Crown, player.SessionKey) { }
}

public sealed record TeamMemberRankUpdateRequest(string targetUserId, string teamId, string rank, string? apikey)
{
    /// <summary>
    /// A rank outside the converter's table is sent as "". The service's refusal text for this call
    /// names only Member and Co-Leader as valid.
    /// </summary>
    public TeamMemberRankUpdateRequest(Vantle player, string targetUserId, MemberRank rank)
        : this(targetUserId, player.MyTeamId, QarnTeamDataConverter.ConvertMemberRankToRankString(rank), player.SessionKey) { }
}

/// <summary>
/// Has no apikey in its body, unlike the score and rank updates; the key goes only into the header.
/// The dictionary is held by reference, so changes made before it's serialized are sent too.
/// </summary>
public sealed record TeamMemberMetaDataUpdateRequest(string? targetUserId, string teamId, Dictionary<string, string> metaData)
{
    public TeamMemberMetaDataUpdateRequest(Vantle player, Dictionary<string, string> metaData)
        : this(player.MyUserId, player.MyTeamId, metaData) { }
}

public sealed record TeamMemberDeleteRequest(string? targetUserId, string teamId, string deleteType, string? apikey)
{
    /// <summary>
    /// Aims at the player's own id. To remove someone else, use the constructor that takes a
    /// targetUserId.
    /// </summary>
    public TeamMemberDeleteRequest(Vantle player, bool isKicked) : this(player, player.MyUserId, isKicked) { }
    /// <summary>
    /// The delete type is "Kick" or "Leave" according to isKicked alone; it isn't derived from
    /// comparing the target with the player.
    /// </summary>
    public TeamMemberDeleteRequest(Vantle player, string? targetUserId, bool isKicked)
        : this(targetUserId, player.MyTeamId, QarnTeamDataConverter.GetDeleteTypeString(isKicked), player.SessionKey) { }
}

/// <summary>
/// Has no fields, so the body doesn't say whose membership is wanted. The connector sends the key
/// in the apikey header.
/// </summary>
public sealed record MyTeamMemberReadRequest;

public sealed record RefuseJoinRequest(string targetUserId, string teamId);

/// <summary>
/// Both values default to null so that derived answers needn't pass them on. An answer without a
/// result counts as a failure.
/// </summary>
public record Response(string? result = null, string? reason = null)
{
    /// <summary>
    /// Uses the runtime type, so derived records that call this print their own name, as in
    /// "TeamListResponse[result:success, reason:]".
    /// </summary>
    public override string ToString() => $"{GetType().Name}[result:{result}, reason:{reason}]";
}

public sealed record TeamListResponse(int capacity, List<TeamData>? teams) : Response
{
    /// <summary>
    /// Without this override the record would get its own ToString that lists its properties, and
    /// the log line would lose the short form of the base.
    /// </summary>
    public override string ToString() => base.ToString();
}

public sealed record TeamCreateResponse(string? teamId) : Response
{
    /// <summary>
    /// Written out in full because the new team's id should show in the log as well.
    /// </summary>
    public override string ToString() => $"{nameof(TeamCreateResponse)}[result:{result}, reason:{reason}, teamID:{teamId}]";
}

/// <summary>
/// The members here are full records, while the members inside the team are only ids. The converter
/// takes the details from the first and the count from the second.
/// </summary>
public sealed record TeamReadInfoResponse(int capacity, TeamData? team, List<TeamMemberData>? members) : Response
{
    public override string ToString() => base.ToString();
}

public sealed record TeamMemberReadInfoResponse(TeamMemberData? member) : Response
{
    public override string ToString() => base.ToString();
}

/// <summary>A team as the service keeps it.</summary>
public sealed record TeamData(
    string? _id,
    string? name,
    string? country,
    int score,
    int requiredLevel,
    string? type,
    List<string>? members,
    List<string>? blacklist,
    string? createdAt,
    string? updatedAt,
    Dictionary<string, string>? metaData,
    int memberCount,
    string? description);

/// <summary>A member as the service keeps them.</summary>
public sealed record TeamMemberData(
    string? _id,
    string? teamId,
    string? userID,
    string? name,
    string? rank,
    int score1,
    int score2,
    Dictionary<string, string>? metaData,
    Dictionary<string, int>? commonInt,
    Dictionary<string, float>? commonFloat,
    Dictionary<string, string>? commonString,
    string? createdAt,
    string? updatedAt,
    List<string>? waitingTeams);
