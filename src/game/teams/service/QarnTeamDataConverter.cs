/*
 * Translates between the team service's loosely typed records and the game's own types. Request
 * constructors use the string helpers on the way out, and the connector passes successful replies
 * to the list, info and member converters on the way back. Missing fields become empty values, and
 * a missing team or member is logged and replaced by a default object, so callers get no null. The
 * only shared data are constants and a fixed rank table.
 */
using System.Globalization;
using Glintmoor.Game.Account.VuzoduRU;

namespace Glintmoor.Game.Teams.Service;

/// <summary>Turns the service's records into the game's, and back.</summary>
public static class QarnTeamDataConverter
{
    public const string TeamTypeOpen = "Open", TeamTypeClosed = "Private", KickDeleteType = "Kick", LeaveDeleteType = "Leave",
        RankAwaitingType = "Awaiting", RankMemberType = "Member", RankCoLeaderType = "Co-Leader", RankLeaderType = "Leader";
    /// <summary>
    /// The capacity holds only until the list and info converters overwrite it with the reply's
    /// own. The badge applies when the metadata has no readable "badgeIndex".
    /// </summary>
    const int UsualCapacity = 50, UsualBadge = 1;

    /// <summary>
    /// The position in this array is the numeric value of MemberRank, so both must keep the same
    /// order. Index 0 stands for no known rank.
    /// </summary>
    static readonly string[] ranks = ["", RankAwaitingType, RankMemberType, RankCoLeaderType, RankLeaderType];

    public static string GetTeamTypeString(bool isClosed) => isClosed ? TeamTypeClosed : TeamTypeOpen;
    public static string GetDeleteTypeString(bool isKicked) => isKicked ? KickDeleteType : LeaveDeleteType;
    /// <summary>
    /// An unknown or null rank gives -1, which is raised to 0. "Co-Leader" gives 3, but "co-leader"
    /// gives 0, as case matters.
    /// </summary>
    public static MemberRank ConvertRankStringToMemberRank(string? rank) => (MemberRank)Math.Max(0, Array.IndexOf(ranks, rank));
    public static string ConvertMemberRankToRankString(MemberRank rank) => ranks.ElementAtOrDefault((int)rank) ?? "";

    /// <summary>
    /// Falls back when the dictionary or key is missing, or the text isn't a plain int: "-3" is
    /// read as -3, while " 3" and "1,000" give the fallback.
    /// </summary>
    static int Number(Dictionary<string, string>? metaData, string key, int otherwise) =>
        int.TryParse(metaData?.GetValueOrDefault(key), NumberStyles.AllowLeadingSign, CultureInfo.InvariantCulture, out var number)
            ? number
            : otherwise;

    public static TeamMember ConvertTeamMemberDataToTeamMember(TeamMemberData? data)
    {
        if (data == null)
        {
            Debugger.Error("ConvertTeamMemberDataToTeamMember fail, e : there is no member");
            return new();
        }
        return new()
        {
            HelpCount = Number(data.metaData, "helpCount", 0),
            UserId = data.userID ?? "",
            UserName = data.name ?? "",
            Level = data.score1,
            Crown = data.score2,
            TeamId = data.teamId ?? "",
            Rank = ConvertRankStringToMemberRank(data.rank),
            PendingTeamList = data.waitingTeams ?? [],
            MetaData = data.metaData ?? [],
            Common = VuzoduRUData.Create(data.commonInt, data.commonFloat, data.commonString),
        };
    }

    /// <summary>
    /// Members stays empty here because the record holds only ids; ConvertTeamInfoResponseToTeam
    /// fills it in. The count is that of the id list.
    /// </summary>
    public static Team ConvertTeamDataToTeam(TeamData? data)
    {
        if (data?.members == null)
        {
            Debugger.Error($"ConvertTeamDataToTeam fail, e : {(data == null ? "there is no team" : "the team has no members")}");
            return new();
        }
        return new()
        {
            UId = data._id ?? "",
            Name = data.name ?? "",
            BadgeIndex = Number(data.metaData, "badgeIndex", UsualBadge),
            Description = data.description ?? "",
            MinLevel = data.requiredLevel,
            IsClosed = data.type == TeamTypeClosed,
            MaxMemberCount = UsualCapacity,
            CurrentMemberCount = data.members.Count,
            Members = [],
            BlackList = data.blacklist ?? [],
            Country = data.country ?? "",
            MetaData = data.metaData ?? [],
        };
    }

    public static TeamList ConvertTeamListResponseToTeamList(TeamListResponse reply, int maxCount)
    {
        // At least one team is let through: a maxCount of 0 or -5 acts like 1.
        var told = (reply.teams ?? []).Take(Math.Max(1, maxCount));
        return new([.. told.Select(t => ConvertTeamDataToTeam(t) with { MaxMemberCount = reply.capacity })]);
    }

    public static Team ConvertTeamInfoResponseToTeam(TeamReadInfoResponse reply)
    {
        Debugger.Assert(
            reply.members is { Count: > 0 },
            "QarnTeamDataStructures :: ConvertTeamInfoResponseToTeam : members is null or empty");
        // Keyed by user id, with the first entry for an id kept. Members without an id share the
        // key "".
        var members = new Dictionary<string, TeamMember>();
        // The service may list a member twice.
        foreach (var member in reply.members ?? []) members.TryAdd(member.userID ?? "", ConvertTeamMemberDataToTeamMember(member));
        // If the team itself is missing, the default team still gets these members and the
        // capacity.
        return ConvertTeamDataToTeam(reply.team) with { Members = members, MaxMemberCount = reply.capacity };
    }
}
