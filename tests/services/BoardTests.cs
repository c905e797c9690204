/*
 * Two signed-up clients share one GlintmoorServices whose clock stands still, report scores
 * through the update call and then read the boards back. The test takes one team from a player's
 * metaData, from the team list and from the team's own page, and demands that name, score and
 * member count agree wherever they appear.
 */
using System.Text.Json.Nodes;
using Glintmoor.Services.People;

namespace Glintmoor.Services.Tests;

public class BoardTests
{
    readonly GlintmoorServices services =
        new(new ServicesOptions { Now = static () => new DateTimeOffset(2027, 3, 3, 18, 0, 0, TimeSpan.Zero) });

    static object Told(string id, int stars, int levels, string name = "Ada") =>
        new { userId = id, name, score1 = stars, score2 = levels, country = "SE", metaData = (object?)null };
    static JsonNode[] Rows(JsonNode answer, string board) => [.. answer[board]!.AsArray()!];

    [Fact]
    public void Players_see_each_other_among_everybody_and_teams_are_the_same_everywhere()
    {
        using Client ada = new(services), ben = new(services);
        var (one, other) = (ada.SignUp(), ben.SignUp());
        Assert.Equal("success", (string?)ada.Ask("/talmor/players/update", Told(one, 9999, 9999))["result"]);
        // Ada's session sends Ben's id here. A report counts only for the id that the session
        // belongs to.
        Assert.Equal("failure", (string?)ada.Ask("/talmor/players/update", Told(other, 1, 1))["result"]);
        ben.Ask("/talmor/players/update", Told(other, 14, 6, "Ben"));

        // A player with all stars stands first, since no invented player ever has all. Nobody can report more than there are.
        var levels = Rivals.BuiltLevels;
        var players = ben.Ask("/talmor/players/list", new { country = "SE" });
        foreach (var board in new[] { "global", "local" })
        {
            var first = Rows(players, board).MaxBy(static r => (int)r["score1"]!)!;
            // Ada reported 9999 of each, so these numbers show the cut: three stars for each built
            // level, and the levels themselves.
            Assert.Equal((one, 3 * levels, levels), ((string?)first["userId"], (int)first["score1"]!, (int)first["score2"]!));
            Assert.Contains(Rows(players, board), r => (string?)r["userId"] == other);
        }
        Assert.InRange(Rows(players, "global").Length, 1001, 1300);

        var teams = Rows(ben.Ask("/talmor/teams/list", new { country = "SE" }), "global");
        // A row without a team has null as its metaData, as Ada's and Ben's do, so the first other
        // row belongs to a team member.
        var member = Rows(players, "global").First(static r => r["metaData"] != null);
        var sign = member["metaData"]!["teamInfo"]!;
        var team = teams.Single(t => (string?)t["teamId"] == (string?)sign["teamId"]);
        var read = ben.Ask("/vantle/teams/read", new { teamId = (string?)sign["teamId"] });
        Assert.Equal(
            ((string?)sign["teamName"], (int)team["score"]!, (int)team["memberCount"]!),
            ((string?)read["team"]!["name"], (int)read["team"]!["score"]!, (int)read["team"]!["memberCount"]!));
        // The team's page gives as score1 what the board gives as score2, so the two are compared
        // crosswise.
        Assert.Contains(
            read["members"]!.AsArray(),
            m => (string?)m!["userID"] == (string?)member["userId"] && (int)m["score1"]! == (int)member["score2"]!);
    }
}
