/*
 * Turns a team event into a flat set of parameters and sends it to the statistics under one event
 * name. SendTeamLog adds the last stage from the player's profile, lets MakeTeamLogParams build
 * the dictionary and passes that to AnalyticsHelper. MakeTeamLogParams works from its arguments
 * alone, so its values can be checked without sending anything.
 */
using System.Globalization;
using Glintmoor.Game.Analytics;

namespace Glintmoor.Game.Teams.Service;

/// <summary>
/// The member names are sent as text in "v1", so renaming one changes the logged value.
/// </summary>
public enum TeamLogAction { Join, Leave, Decline, Kick, Promote, Edit, Create, Chat, Ask_Lives, Help, Team_reward }

/// <summary>Tells the statistics what the player does in their team.</summary>
public static class TeamLogHelper
{
    /// <summary>
    /// TeamInfoFormat takes member count, sum of levels, minimum level and door: "12/340/20/Open".
    /// </summary>
    public const string TeamUserLogEvent = "User_Teamevent", TeamInfoFormat = "{0}/{1}/{2}/{3}";

    public static void SendTeamLog(
        TeamLogAction action, Team team, string? actionFrom = null, ANALYTICS_TYPE analyticsType = ANALYTICS_TYPE.FIREBASE)
    {
        var content = MakeTeamLogParams(action, team, Profile.LastStageName, actionFrom ?? "");
        AnalyticsHelper.LogEvent(TeamUserLogEvent, analyticsType, content);
    }

    public static Dictionary<string, string?> MakeTeamLogParams(TeamLogAction action, Team team, string lastLevel, string actionFrom)
    {
        // Without a member list the sum is 0, whatever the team's real levels are.
        var levels = team.Members?.Values.Sum(static m => m.Level) ?? 0;
        var door = team.IsClosed ? "Closed" : "Open";
        return new()
        {
            ["v1"] = action.ToString(),
            ["v2"] = team.Name,
            ["v3"] = team.UId,
            ["v4"] = string.Format(CultureInfo.InvariantCulture, TeamInfoFormat, team.CurrentMemberCount, levels, team.MinLevel, door),
            ["v5"] = lastLevel,
            ["v6"] = actionFrom,
        };
    }
}
