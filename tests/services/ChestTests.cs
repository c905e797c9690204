/*
 * Plays the weekly team chest through the service's JSON calls, with a clock that the tests move
 * by assigning a field. Join signs a player up and puts them into a found or newly founded team,
 * and the Member it returns sends every later call with its own id, team and week. The static
 * helpers read points, boxes, goals and places out of the answer to Look. One test simulates many
 * weeks and checks how often goals are reached, while the others check who may claim which prize,
 * and when.
 */
using System.Text.Json;
using System.Text.Json.Nodes;

namespace Glintmoor.Services.Tests;

public sealed class ChestTests : IDisposable
{
    static readonly DateTimeOffset monday = new(2026, 3, 2, 12, 0, 0, TimeSpan.Zero);
    readonly GlintmoorServices services;
    DateTimeOffset now = monday;

    /// <summary>
    /// The lambda reads the field at each call, so assigning now moves the services' clock at once.
    /// </summary>
    public ChestTests() => services = new(new ServicesOptions { Now = () => now });
    public void Dispose() => services.Dispose();

    // A member of a team, with the calls that their game makes.
    sealed class Member(Client client, string id, string team)
    {
        public string Id => id;
        public string Team { get; set; } = team;
        /// <summary>
        /// Asked anew at each use, so it follows the clock. Pass a week explicitly to reach any
        /// other chest.
        /// </summary>
        public string Week => (string)client.Ask("/vantlechest/events/getOngoing", new { })["events"]!["chest"]!["_id"]!;

        JsonNode Ask(string path, string? week, object? more = null)
        {
            // The call's own fields come first, then eventId and teamId are added to the same
            // object, since all these calls need both.
            var body = JsonSerializer.SerializeToNode(more ?? new { })!.AsObject();
            (body["eventId"], body["teamId"]) = (week ?? Week, Team);
            return client.Ask("/vantlechest/events/member/" + path, body);
        }

        /// <summary>
        /// Folds an answer into one string that a test can compare: "success", or else the reason
        /// given.
        /// </summary>
        static string Result(JsonNode reply) => (string)reply["result"]! == "success" ? "success" : (string)reply["reason"]!;

        public JsonNode Look(string? week = null) => Ask("clickBadge", week);
        public string Give(int point, string? week = null) => Result(Ask("updatePoint", week, new { point }));
        /// <summary>
        /// The tier is sent as 1 whatever tier the chest has.
        /// </summary>
        public string Open(int box, string? week = null) => Result(Ask("getReward", week, new { tier = 1, reward = $"box{box}" }));
        public string Take(int place, string? week = null) => Result(Ask("getContributionReward", week, new { ranking = $"{place}" }));

        public void DeleteAccount() => client.Ask("/torvane/DeleteId");
        /// <summary>
        /// Team keeps the old id after this call, and only Join replaces it.
        /// </summary>
        public void Leave() => Change("delete", new { targetUserId = id, teamId = Team, deleteType = "Leave" });

        public void Join(string other)
        {
            // Team changes only after the service has accepted the new member, because Ask takes
            // the teamId from it.
            Change("create", new { teamId = other, name = "Somebody", score1 = 60 });
            Team = other;
        }

        /// <summary>
        /// Asserts success itself, so a failed change of team stops the test here and not at some
        /// later, puzzling line.
        /// </summary>
        void Change(string what, object who) => Assert.Equal("success", Result(client.Ask("/vantle/teams/members/" + what, who)));
    }

    // Signs a player up who joins the team of this name, or founds a new one if it's null.
    Member Join(string player, string? team)
    {
        var client = new Client(services);
        var id = client.SignUp();
        if (team == null)
            team = (string)client.Ask("/vantle/teams/create", new
            {
                userName = player,
                country = "SE",
                name = player + "s",
                description = "",
                type = "Open",
                requiredLevel = 0,
                score1 = 60,
            })["teamId"]!;
        else
        {
            // A search can find several teams, so the first that would take the player is chosen:
            // 29 members still leave room, 30 don't, and the required level may not exceed the 60
            // sent as score1 below.
            static bool IsOpen(JsonNode? t) =>
                (string)t!["type"]! == "Open" && (int)t["memberCount"]! < 30 && (int)t["requiredLevel"]! <= 60;
            var found = client.Ask("/vantle/teams/list", new { country = "SE", search = team })["teams"]!.AsArray();
            team = (string)found.First(IsOpen)!["_id"]!;
            var entry = new { teamId = team, name = player, score1 = 60 };
            Assert.Equal("success", (string?)client.Ask("/vantle/teams/members/create", entry)["result"]);
        }
        return new(client, id, team);
    }

    static int Points(JsonNode look) => (int)look["team"]!["point"]!;
    /// <summary>
    /// The boxes lie one level down, under the key of their tier, and the first tier is taken.
    /// </summary>
    static JsonObject Boxes(JsonNode look) => look["team"]!["rewardInfo"]!.AsObject().First().Value!.AsObject();
    static int Opened(JsonNode look) => Boxes(look).Count(static b => (bool)b.Value!["opened"]!);
    /// <summary>
    /// The boxes' goals differ, and the highest is the one that fills the chest.
    /// </summary>
    static int Goal(JsonNode look) => Boxes(look).Max(static b => (int)b.Value!["goal"]!);
    /// <summary>
    /// Places count from 1 in the order of the answer. A member who isn't listed makes First throw.
    /// </summary>
    static int Place(JsonNode look, Member member) =>
        look["members"]!.AsArray().Index().First(m => (string)m.Item!["userId"]! == member.Id).Index + 1;

    /// <summary>For any team and any number of wins the first box opens within a day, and the last one in two weeks of three.</summary>
    [Theory]
    [InlineData(5, true), InlineData(20, false), InlineData(80, true)]
    public void The_goals_fit_the_team(int winsPerDay, bool atOneGo)
    {
        const int weeks = 12, parts = 3;
        // Null founds a team in which the player stays alone, and a name joins an existing team.
        string?[] teams = [null, "Moss and Marbles", null, "the"];
        var (full, early, all) = (0, 0, 0);
        for (var number = 0; number < teams.Length; number++)
        {
            now = monday.AddDays(-1);
            // The seed depends only on the team's number and the pace, so each run draws the same
            // wins.
            var (random, member) = (new Random(number * 7 + winsPerDay), Join($"Player{number}", teams[number]));
            // The highest goal allowed for the coming week. The largest int means no limit.
            var most = int.MaxValue;
            for (var week = 0; week < weeks; week++, all++)
            {
                var start = monday.AddDays(7 * week);
                for (var day = 0; day < 6; day++)
                {
                    var first = random.Next(1, 9);
                    // The hours over which a day's three parts are spread. With 12 they fall 0, 4
                    // and 8 hours after the first.
                    var length = atOneGo ? 1 : 12;
                    var trophies = winsPerDay * 1.27 * (.6 + .8 * random.NextDouble());
                    for (var part = 0; part < parts; part++)
                    {
                        now = start.AddDays(day).AddHours(first + length * part / (double)parts);
                        // Each part is the difference of two rounded running totals, so the parts
                        // add up to the rounded day. 8 trophies give 3, 2 and 3, while rounding
                        // each third by itself would give 9.
                        member.Give((int)Math.Round(trophies * (part + 1) / parts) - (int)Math.Round(trophies * part / parts));
                    }
                }
                // A chest that has ended stays until all its prizes are claimed.
                now = start.AddDays(7).AddMinutes(30);
                var last = member.Look();
                var place = Place(last, member);
                // Counts weeks in which the first box opened less than a day after the start. The
                // check for an opened box comes first, as only then is openedTime read.
                if (Opened(last) > 0 && (DateTimeOffset)Boxes(last)["box1"]!["openedTime"]! < start.AddDays(1)) early++;
                for (var box = 1; box <= 3; box++)
                    Assert.Equal(box <= Opened(last) ? "success" : "invalid input: reward", member.Open(box));
                if (Opened(last) == 3) full++;
                // A player alone in a team is never asked for more after a week in which the goal was too high.
                if (teams[number] == null) Assert.InRange(Goal(last), 1, most);
                // Missing the last goal in any week but the first makes this goal the limit for
                // the next one. If 120 was missed, the next may be 1 to 120.
                most = Opened(last) < 3 && week > 0 ? Goal(last) : int.MaxValue;
                // A place pays only if the chest was filled, and only down to the tenth. These
                // claims also clear the ended chest away before the next week.
                Assert.Equal(Opened(last) == 3 && place <= 10 ? "success" : "invalid input: ranking", member.Take(place));
            }
        }
        // Four teams and twelve weeks make 48 chests, so 27 to 37 must be full, and at least 41
        // must have opened their first box early.
        Assert.InRange(full / (double)all, .55, .78);
        Assert.InRange(early / (double)all, .85, 1);
    }

    [Fact]
    public void Without_its_player_a_chest_stays_closed()
    {
        now = monday.AddDays(-1);
        var member = Join("Idler", "Moss and Marbles");
        for (var week = 0; week < 10; week++)
        {
            now = monday.AddDays(7 * week).AddHours(2);
            member.Look();
            now = monday.AddDays(7 * week + 6);
            // The player gives nothing, so these boxes were opened by the teammates' points, which
            // must never suffice for the third.
            Assert.InRange(Opened(member.Look()), 1, 2);
        }
        // Once the chest is over, its places have no prizes any more.
        int Prizes(string week) => member.Look(week)["team"]!["contributionRewardInfo"]!.AsObject().Count;
        // The loop leaves the clock 69 days after the first Monday, so the two counts are taken on
        // days 71 and 76.
        now = now.AddDays(2);
        var last = member.Week;
        Assert.NotEqual(0, Prizes(last));
        now = now.AddDays(5);
        Assert.Equal(0, Prizes(last));
    }

    [Fact]
    public void Two_players_fill_one_chest_and_nothing_counts_after_the_last_goal()
    {
        var ada = Join("Ada", null);
        // A tuple is evaluated from left to right, so Bo is in the team before its goal is read.
        var (bo, goal) = (Join("Bo", "Adas"), Goal(ada.Look()));
        Assert.Equal("success", bo.Give(1));
        Assert.Equal(1, Points(ada.Look()));
        Assert.Equal("success", ada.Give(goal));
        now = now.AddHours(1);
        Assert.Equal("success", bo.Give(50));
        var look = bo.Look();
        // Bo's 1 and Ada's whole goal make goal + 1. The gift that crosses the goal counts in
        // full, and Bo's later 50 are accepted but add nothing.
        Assert.Equal((goal + 1, 1, 2), (Points(look), Place(look, ada), Place(look, bo)));
        // Each member claims their own prizes, once.
        foreach (var (member, place) in new[] { (ada, 1), (bo, 2) })
        {
            Assert.Equal(["success", "invalid input: reward"], new[] { member.Open(2), member.Open(2) });
            // 3 - place is the other member's place. It is refused, the own place pays, and a
            // second claim is refused.
            Assert.Equal(
                ["invalid input: ranking", "success", "invalid input: ranking"],
                new[] { member.Take(3 - place), member.Take(place), member.Take(place) });
        }
        Assert.Equal("invalid input: point", ada.Give(-1));
        Assert.Equal("event not found", ada.Give(1, "glintmoor-chest-900"));
        // The right side is read before anything is assigned, so own holds the real id. It is put
        // back before returning, because the calls below need Ada's team.
        Assert.Equal("event team not found", new Func<string>(() =>
        {
            (ada.Team, var own) = ("elsewhere", ada.Team);
            var said = ada.Give(1);
            ada.Team = own;
            return said;
        })());
        // A member who has deleted their account keeps the place, but has no name any more.
        bo.DeleteAccount();
        Assert.Equal(["Ada", "?"], ada.Look()["members"]!.AsArray().Take(2).Select(static m => (string)m!["name"]!));
        // After a full chest the next one has a higher tier.
        now = monday.AddDays(8);
        // Ada has claimed box 2 and her place above, so these are her last two prizes, and after
        // them Look shows the next chest.
        ada.Open(1);
        ada.Open(3);
        Assert.Equal("2", ada.Look()["team"]!["rewardInfo"]!.AsObject().First().Key);
    }

    [Fact]
    public void Nobody_opens_the_boxes_of_two_teams_in_one_week()
    {
        var (ada, bo) = (Join("Ada", null), Join("Bo", null));
        foreach (var member in new[] { ada, bo }) member.Give(Goal(member.Look()));
        Assert.Equal("success", ada.Open(1));
        ada.Leave();
        ada.Join(bo.Team);
        ada.Give(1);
        // Bo's chest is full too, but Ada has already opened this box in her former team this
        // week.
        Assert.Equal("invalid input: reward", ada.Open(1));
        Assert.Equal(2, ada.Look()["myrewardInfo"]!.AsObject().Count);
        // The limit holds for one week only, so in the next chest Ada can open the box with her
        // new team.
        now = monday.AddDays(7);
        Assert.Equal("success", ada.Give(Goal(ada.Look())));
        Assert.Equal("success", ada.Open(1));
    }
}
