/*
 * Takes the boat race from Register through Submit to the reward and Confirm, over the service's
 * JSON calls. All tests move the clock by assigning now, which the services read at each call. Ask
 * names the current season's ranking unless given another, and Say shortens an answer to one word
 * or reason. An ended race stays with the player until Confirm, and most checks turn on what is
 * possible before and after that call.
 */
using System.Text.Json.Nodes;
using Glintmoor.Services.Rankings;

namespace Glintmoor.Services.Tests;

/// <summary>The service of the boat race, asked as the game asks it.</summary>
public sealed class RankingServiceTests : IDisposable
{
    DateTimeOffset now = new(2026, 12, 22, 9, 0, 0, TimeSpan.Zero);
    readonly GlintmoorServices services;
    readonly Client client;

    public RankingServiceTests()
    {
        services = new(new ServicesOptions { Now = () => now });
        client = new Client(services);
        client.SignUp();
    }

    public void Dispose()
    {
        client.Dispose();
        services.Dispose();
    }

    /// <summary>
    /// Follows the clock, so a test that means an earlier race must keep its id before moving now.
    /// </summary>
    string Ranking => Season.At(now).Ranking;
    JsonNode Ask(string path, string? ranking = null, int score = 0) =>
        client.Ask("/keldor/" + path, new { deviceId = "a", rankingId = ranking ?? Ranking, tier = "1", name = "Ada|", score });
    /// <summary>
    /// An answer with a reason gives that reason, and one without or with an empty one gives its
    /// result.
    /// </summary>
    string Say(string path, string? ranking = null) =>
        Ask(path, ranking) is var reply && (string?)reply["reason"] is { Length: > 0 } reason ? reason : (string)reply["result"]!;
    /// <summary>
    /// Keeps the order of the properties in the answer, which is what lets a test check that the
    /// board is sorted.
    /// </summary>
    static int[] Scores(JsonNode rows) => [.. rows.AsObject().Select(static r => (int)r.Value!["score"]!)];

    [Fact]
    public void A_race_runs_until_the_player_arrives_and_pays_once()
    {
        Assert.Equal("user not found", Say("GetRankingDocuments"));
        Assert.Equal("No Ranking Available", Say("Register", "glintmoor-race-1"));
        // The calls run from left to right: the first joins, and the second finds the player
        // already racing.
        Assert.Equal(("success", "In a group"), (Say("Register"), Say("Register")));
        Assert.Equal("Ranking is still ongoing", Say("ReceiveReward"));
        Assert.Equal("nothing to confirm", Say("Confirm"));

        // Totals may arrive in the wrong order. A lower one takes nothing back.
        Ask("Submit", score: 9);
        var board = Ask("Submit", score: 4)["rankings"]!;
        Assert.Contains(9, Scores(board));
        Assert.Equal(Scores(board).OrderDescending(), Scores(board));
        // The name was sent as "Ada|", so its bar isn't left in the key as it came. The player has
        // lane 1.
        Assert.StartsWith("Ada |", board.AsObject().First(static r => (int)r.Value!["metaData"]!["laneNumber"]! == 1).Key);

        Assert.True((bool)Ask("Submit", score: 40)["isOver"]!);
        // The whole standing is compared as text, so after the end no rival may move either.
        // Thirty hours later is still the same season, so Ranking names the same race.
        var end = Ask("GetMyGroup")["ranking"]!.ToJsonString();
        now += TimeSpan.FromHours(30);
        Assert.Equal(end, Ask("GetMyGroup")["ranking"]!.ToJsonString());
        // Asking for the reward uses nothing up. It can be repeated until Confirm, which then
        // closes the race for good.
        foreach (var path in new[] { "ReceiveReward", "ReceiveReward", "GetReward" }) Assert.Equal(60, (int)Ask(path)["reward"]!["coin"]!);
        Assert.Equal(
            ("success", "nothing to confirm", "rewards have been claimed by the user"),
            (Say("Confirm"), Say("Confirm"), Say("ReceiveReward")));
        Assert.Equal("not ranked", Say("GetReward"));
        Assert.Empty(Ask("GetRankingDocuments")["groups"]!.AsArray());
        // Once confirmed, the player can race again within the same season.
        Assert.Equal("success", Say("Register"));
    }

    /// <summary>The clock is wrong for a while. That must neither keep the player out of races until its date comes, nor end the race of today.</summary>
    [Fact]
    public void A_race_that_begins_only_in_months_waits_for_its_time()
    {
        Say("Register");
        Ask("Submit", score: 7);
        var (present, race) = (now, Ranking);
        // In June the race of December isn't listed and doesn't block a new one.
        now = present.AddMonths(-6);
        Assert.Empty(Ask("GetRankingDocuments")["groups"]!.AsArray());
        Assert.Equal(("success", "In a group"), (Say("Register"), Say("Register")));
        var wrong = Ranking;
        now = present;
        // By December the June race is long over, so it can be confirmed under its own id, and the
        // score of 7 in the other race is untouched.
        Assert.Equal("success", Say("Confirm", wrong));
        Assert.Contains(7, Scores(Ask("GetMyGroup", race)["ranking"]!));
    }

    /// <summary>Seasons change on Fridays at noon. A race that runs then goes on, and its end is told before the next one.</summary>
    [Fact]
    public void A_race_goes_on_past_its_season_and_its_end_waits_for_those_who_were_away()
    {
        var last = Ranking;
        now = new(2026, 12, 25, 9, 30, 0, TimeSpan.Zero);
        Say("Register");
        Ask("Submit", score: 3);
        // At 9:30 registering still worked, but at 10:30, before the season's end at noon, nobody
        // new is let in.
        now = new(2026, 12, 25, 10, 30, 0, TimeSpan.Zero);
        using (var late = new Client(services))
        {
            late.SignUp();
            Assert.Equal(
                "Cannot register to this ranking",
                (string?)late.Ask("/keldor/Register", new { deviceId = "b", rankingId = Ranking, tier = "1", name = "Bo" })["reason"]);
        }
        now = new(2026, 12, 25, 12, 0, 0, TimeSpan.Zero);
        // From noon on Ranking names the new season, so the running race is addressed by its old
        // id.
        Assert.Contains(5, Scores(Ask("Submit", last, 5)["rankings"]!));
        now = new(2027, 1, 1, 9, 30, 0, TimeSpan.Zero);
        Assert.True((bool)Ask("GetMyGroup", last)["isOver"]!);
        // The unconfirmed race is listed before the current one.
        Assert.Equal([last, Ranking], Ask("GetRankings")["rankings"]!.AsArray().Select(static r => (string)r!["rankingId"]!));
        // A race without a prize must be confirmed as well, and only then does it leave the list.
        Assert.Equal(("not ranked", "success"), (Say("ReceiveReward", last), Say("Confirm", last)));
        Assert.Equal([Ranking], Ask("GetRankings")["rankings"]!.AsArray().Select(static r => (string)r!["rankingId"]!));
        Assert.Equal("success", Say("Register"));
    }
}
