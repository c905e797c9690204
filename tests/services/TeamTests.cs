/*
 * Checks teams and their chat from the side of the players: joining, founding, ranks, messages,
 * lives and the invented members who keep a team company. A `Player` makes calls with `Ask` and
 * `Try`, which answer directly, and sends chat messages with `Tell` and `Say`, whose effects are
 * picked up later by `Listen`. Time only passes when a test moves the clock, either `now` through
 * `Wait` or a local `time` where a test runs its own services. What a player has heard is handed
 * out once, so many steps call `Listen` only to empty the line before the next check.
 */
using System.Text.Json.Nodes;
using System.Text.RegularExpressions;
using Glintmoor.Services.People;

namespace Glintmoor.Services.Tests;

public sealed class TeamTests : IDisposable
{
    /// <summary>
    /// The clock of `services`. It stands still between calls of `Wait`.
    /// </summary>
    DateTimeOffset now = new(2027, 3, 3, 18, 0, 0, TimeSpan.Zero);
    readonly GlintmoorServices services;

    /// <summary>
    /// The lambda reads the field anew at each call, so the services follow the clock when `Wait`
    /// moves it.
    /// </summary>
    public TeamTests() => services = new(new ServicesOptions { Now = () => now });
    public void Dispose() => services.Dispose();

    void Wait(double seconds) => now = now.AddSeconds(seconds);

    // Returns what the player hears while time passes. Asks every ten seconds, since a connection that isn't used ends.
    JsonNode[] Listen(Player player, int seconds)
    {
        var heard = new List<JsonNode>();
        // 25 seconds pass as 10, 10 and 5. With zero nothing is asked, and the result is empty.
        for (; seconds > 0; seconds -= 10)
        {
            Wait(Math.Min(10, seconds));
            heard.AddRange(player.Listen());
        }
        return [.. heard];
    }

    /// <summary>
    /// The defaults found an open team without a required level. The tests pass "Private" where the
    /// founder has to let people in.
    /// </summary>
    static object Founding(string name, string type = "Open", int level = 0) =>
        new
        {
            userName = "Ada",
            country = "DE",
            name,
            description = "",
            type,
            requiredLevel = level,
            score1 = 40,
            score2 = 0,
            metaData = new { badgeIndex = "7" },
        };

    /// <summary>
    /// `level` travels as `score1`, and is what a team's required level is measured against.
    /// </summary>
    static object Entry(string? team, string name = "Ada", int level = 40) => new { teamId = team, name, score1 = level, score2 = 0 };
    /// <summary>
    /// Serves several calls: a change of rank leaves `deleteType` null, leaving or kicking leaves
    /// `rank` null, and a refusal needs neither.
    /// </summary>
    static object Change(string team, string user, string? rank = null, string? deleteType = null) =>
        new { targetUserId = user, teamId = team, rank, deleteType };
    /// <summary>
    /// Takes the first team that the search finds, and throws if there is none. An empty name gives
    /// the first team of the whole list.
    /// </summary>
    static string IdOf(Player player, string name) =>
        (string)player.Ask("/teams/list", new { country = "DE", search = name })["teams"]![0]!["_id"]!;
    /// <summary>
    /// Gives "Awaiting" for a player who has asked and isn't accepted yet, and "nobody" when the
    /// answer has no member.
    /// </summary>
    static string State(Player player) =>
        player.Ask("/teams/members/read", new { })["member"] is { } member ? (string)member["rank"]! : "nobody";

    /// <summary>A team that is read while others write gives a whole answer, also about members who are real players.</summary>
    [Fact]
    public void Many_players_ask_for_the_same_team_at_once()
    {
        using Player ada = new(services), bo = new(services), cleo = new(services), dan = new(services);
        var team = IdOf(ada, "");
        Assert.Equal("success", ada.Try("/teams/members/create", Entry(team)));
        // Four players read 300 times each. The clock isn't moved meanwhile, so only the reading
        // itself happens side by side.
        Parallel.ForEach([ada, bo, cleo, dan], player =>
        {
            // The team must list at least one plain member in each answer. A half-built list or an
            // exception in any of the threads fails the test.
            for (var i = 0; i < 300; i++) Assert.Contains("Member", player.Ranks(team));
        });
    }

    [Fact]
    public void Teams_take_in_whom_they_like()
    {
        using var ada = new Player(services);
        var list = ada.Ask("/teams/list", new { country = "DE", search = "" })["teams"]!.AsArray();
        Assert.Equal(100, list.Count);
        Assert.All(
            list.Take(10),
            static t => Assert.True((string?)t!["country"] == "DE" && (int)t["requiredLevel"]! == 0 && (int)t["memberCount"]! < 30));
        Assert.Equal("nobody", State(ada));
        // This team is full, so it turns the player away whatever their level is.
        Assert.Equal(
            "There is a limit on the number of team members.",
            ada.Try("/teams/members/create", Entry(IdOf(ada, "Lantern Walkers"))));
        // `Entry` gives level 40, which is below what this team asks for.
        Assert.Equal("user level smaller than the required level", ada.Try("/teams/members/create", Entry(IdOf(ada, "Rainbow Savers"))));

        // A refusal reaches the player at once.
        var closed = IdOf(ada, "Grandma's Table");
        // The parts of a tuple are evaluated from left to right, so `State` is read after the
        // request was made.
        Assert.Equal(("success", "Awaiting"), (ada.Try("/teams/members/create", Entry(closed)), State(ada)));
        // The player never entered this team's chat, and must still hear of the refusal there,
        // exactly once within 50 seconds.
        var news = Assert.Single(Listen(ada, 50), static n => (string?)n[0] == "chat")[1]!;
        Assert.Equal((closed, ada.Id), ((string?)news["teamId"], (string?)news["userId"]));
        Assert.Equal("nobody", State(ada));

        // The player asks two closed teams. One accepts while the game is away, and the other request lapses.
        string[] doors = ["The Heather Gate", "Badger Bridge"];
        foreach (var door in doors) Assert.Equal("success", ada.Try("/teams/members/create", Entry(IdOf(ada, door))));
        Assert.Equal(2, ada.Ask("/teams/members/read", new { })["member"]!["waitingTeams"]!.AsArray().Count);
        // Only the clock moves here. Nobody listens, as when the game is closed, and the decision
        // must still have been made by the next question.
        Wait(41);
        Assert.Equal("Member", State(ada));
        // Exactly one of the two teams may have the player. Joining one has to end the request to
        // the other.
        Assert.Single(doors, d => ada.Read(IdOf(ada, d))["members"]!.AsArray().Any(m => (string?)m == ada.Id));
        Assert.Equal("already a registered member.", ada.Try("/teams/members/create", Entry(IdOf(ada, "Moss and Marbles"))));
    }

    [Fact]
    public void What_fails_is_told_in_the_words_that_the_game_knows()
    {
        using var ada = new Player(services);
        // The player will join `team`. `other` stays a team that they don't belong to, for the
        // cases where the two don't match.
        var (team, other) = (IdOf(ada, "Moss and Marbles"), IdOf(ada, "The Heather Gate"));
        const string badRank = "invalid input : Only Member or Co-Leader can be entered in the rank field";
        var stars = new { targetUserId = ada.Id, teamId = other, userName = "Ada", score1 = 41 };
        var helps = new { targetUserId = "x", metaData = new { helpCount = "1" } };
        // The first member listed is the leader, whom a plain member may not kick.
        var leader = (string)ada.Read(team)["members"]![0]!;
        (string Path, object Body, string Outside, string AsMember)[] cases =
        [
            ("/teams/list", "x", "Invalid input", "Invalid input"),
            ("/teams/read", new { teamId = "x" }, "Team Not Found", "Team Not Found"),
            ("/teams/update", new { teamId = team, description = "", type = "Open" }, "user not found", "not authorized"),
            ("/teams/update", new { teamId = other, description = "", type = "Open" }, "user not found", "team id not matched"),
            ("/teams/members/create", "x", "invalid input", "invalid input"),
            ("/teams/members/create", Entry("x"), "team not found", "already a registered member."),
            ("/teams/members/updateScore", stars, "user not found", "team not found"),
            ("/teams/members/updateRank", Change(team, ada.Id, "Leader"), badRank, badRank),
            ("/teams/members/updateRank", Change(team, ada.Id, "Co-Leader"), "not authorized", "not authorized"),
            ("/teams/members/updateMetaData", helps, "user not found", "user not found"),
            ("/teams/members/delete", Change(team, "x", deleteType: "Kick"), "user not found.", "user not found."),
            ("/teams/members/delete", Change(team, leader, deleteType: "Kick"), "not authorized", "not authorized"),
            ("/teams/members/refuseJoin", Change(team, ada.Id), "not authorized", "not authorized"),
        ];
        // These run before the player joins. A refused call must change nothing, since the same
        // list is run again below. The path stands on both sides only to show in a failure which
        // case it was.
        foreach (var (path, body, outside, _) in cases) Assert.Equal((path, outside), (path, ada.Try(path, body)));
        Assert.Equal("success", ada.Try("/teams/members/create", Entry(team)));
        // The same calls from inside the team. Those about `other`, for example, now fail because
        // the team is the wrong one, and no longer because the player has none.
        foreach (var (path, body, _, member) in cases) Assert.Equal((path, member), (path, ada.Try(path, body)));
    }

    [Fact]
    public void A_founder_lets_in_refuses_promotes_and_kicks()
    {
        using var ada = new Player(services);
        // A name of nothing but spaces counts as no name.
        Assert.Equal("Invalid input", ada.Try("/teams/create", Founding("   ")));
        var team = (string)ada.Ask("/teams/create", Founding("Night Owls", "Private"))["teamId"]!;
        Assert.Equal("Error Some teams have already joined", ada.Try("/teams/create", Founding("Another")));
        ada.Enter(team);

        // Within a minute an invented player asks to join, and waits until the founder has decided.
        string Asked(int seconds) =>
            (string)Listen(ada, seconds).Last(static n => (string?)n[0] == "chat" && (string?)n[1]!["type"] == "j")[1]!["userId"]!;
        var first = Asked(50);
        // Five minutes without a decision must not let the first one in: the team still has only
        // its leader.
        Listen(ada, 300);
        Assert.Equal(["Leader"], ada.Ranks(team));
        // Giving the rank "Member" to somebody who waits is how a request is accepted.
        Assert.Equal("success", ada.Try("/teams/members/updateRank", Change(team, first, "Member")));
        // The request disappears from the chat once it has been decided.
        Assert.Contains(ada.Listen(), static n => (string?)n[0] == "deleteChat");
        // After this the next request comes within a second, and the test needn't wait for one.
        services.Knock();
        var second = Asked(1);
        Assert.NotEqual(first, second);
        Assert.Equal("success", ada.Try("/teams/members/refuseJoin", Change(team, second)));
        // A request can be refused once. After that the player neither waits nor belongs to the
        // team, which the two calls tell in different words.
        Assert.Equal("not awaiting user", ada.Try("/teams/members/refuseJoin", Change(team, second)));
        Assert.Equal("not a member of the team.", ada.Try("/teams/members/updateRank", Change(team, second, "Member")));

        Assert.Equal("success", ada.Try("/teams/members/updateRank", Change(team, first, "Co-Leader")));
        // Ranks come in order, with the leader first.
        Assert.Equal(["Leader", "Co-Leader"], ada.Ranks(team));
        Assert.Contains(ada.Listen(), static n => (string?)n[1]!["subType"] == "promote");
        var change = new
        {
            teamId = team,
            description = "Late, but awake",
            type = "Open",
            requiredLevel = 0,
            metaData = new { badgeIndex = "3" },
        };
        // Opens the team and drops the required level. The two weeks below rely on this, since a
        // private team waits for its founder's decisions.
        Assert.Equal("success", ada.Try("/teams/update", change));
        Assert.Equal("Late, but awake", (string?)ada.Read(team)["description"]);
        Assert.Equal("3", (string?)ada.Read(team)["metaData"]!["badgeIndex"]);
        Assert.Equal("success", ada.Try("/teams/members/delete", Change(team, first, deleteType: "Kick")));
        Assert.Equal(["Leader"], ada.Ranks(team));

        // An open team fills by itself.
        Wait(14 * 86400);
        Assert.InRange(ada.Ranks(team).Length, 15, 24);
        // Neither the one who was kicked nor the one who was refused may come back, even though
        // the team is open now.
        Assert.DoesNotContain(ada.Read(team)["members"]!.AsArray(), m => (string?)m == first || (string?)m == second);
        Assert.Equal("success", ada.Try("/teams/members/delete", Change(team, ada.Id, deleteType: "Leave")));
        // When the founder leaves, one of the remaining members must take over the lead.
        Assert.Equal(("nobody", "Leader"), (State(ada), ada.Ranks(team)[0]));
    }

    [Fact]
    public void Two_players_hear_at_once_what_concerns_them()
    {
        using var ada = new Player(services);
        using var bo = new Player(services);
        var team = (string)ada.Ask("/teams/create", Founding("Night Owls", "Private"))["teamId"]!;
        ada.Enter(team);
        // The team is private, so Bo only waits from here until Ada accepts him.
        Assert.Equal("success", bo.Try("/teams/members/create", Entry(team, "Bo")));
        bo.Enter(team);
        bo.Say(team, "wants to join", "j");
        ada.Say(team, "Shall we?");
        Assert.Equal(["wants to join", "Shall we?"], ada.Texts());
        // Somebody who waits hears their own request, but nothing of what the members say.
        Assert.Equal(["wants to join"], bo.Texts());
        // Neither this nor the next message may reach anybody while Bo waits. The later checks of
        // Bo's texts and of the log would show them.
        bo.Say(team, "Let me in");
        bo.Say(team, "Ada was kicked", "s", "kicked", ada.Id);
        Assert.Equal(("not authorized", "not authorized"), (
            bo.Try("/teams/members/updateRank", Change(team, bo.Id, "Member")),
            bo.Try("/teams/members/delete", Change(team, ada.Id, deleteType: "Kick"))));

        // Bo's game doesn't enter the chat again when it's accepted, but hears everything from then on.
        Assert.Equal("success", ada.Try("/teams/members/updateRank", Change(team, bo.Id, "Member")));
        ada.Say(team, "Bo was accepted", "s", "accept", bo.Id);
        // Bo sends this under Ada's id. The check below wants it to arrive under his own, so the
        // sender is taken from the connection and not from the message.
        bo.Say(team, "Thanks!", userId: ada.Id);
        Assert.Equal(["Bo was accepted", "Thanks!"], bo.Texts());
        Assert.Equal(bo.Id, (string?)ada.Listen().Last()[1]!["userId"]);
        // Bo has missed nothing until now, and the log has the messages in the same order.
        bo.Tell("chatlog", new { teamId = team });
        var log = bo.Listen().Single()[1]!.AsArray();
        // The request to join is gone from the log since it was accepted, and the two messages
        // that Bo sent while he waited never got into it.
        Assert.Equal(["Shall we?", "Bo was accepted", "Thanks!"], log.Select(static m => (string)m!["context"]!));

        // Players can only delete what they have written themselves.
        var thanks = new { teamId = team, chatId = (string?)log[^1]!["_id"] };
        // Ada names a message of Bo's. That Bo hears nothing afterwards shows that it was ignored.
        ada.Tell("deleteChat", thanks);
        Assert.Empty(bo.Listen());
        bo.Tell("deleteChat", thanks);
        Assert.Equal("deleteChat", (string?)ada.Listen().Single()[0]);
        // Bo is told of his own deletion too. This empties his line, so that the next texts begin
        // with Ada's leaving.
        bo.Listen();

        // Ada leaves, so Bo leads the team, accepts Ada again, and kicks them out.
        Assert.Equal("success", ada.Try("/teams/members/delete", Change(team, ada.Id, deleteType: "Leave")));
        ada.Say(team, "Ada has left", "s", "leave");
        // The services announce the new leader themselves, and before Ada's own farewell, because
        // the lead changes with the call and not with the message.
        Assert.Equal(["Bo leads the team now!", "Ada has left"], bo.Texts());
        Assert.Equal("success", ada.Try("/teams/members/create", Entry(team)));
        Assert.Equal("success", bo.Try("/teams/members/updateRank", Change(team, ada.Id, "Member")));
        Assert.Equal("success", bo.Try("/teams/members/delete", Change(team, ada.Id, deleteType: "Kick")));
        // Clears what Ada heard about being accepted and removed, so that the kick below is the
        // only thing left.
        ada.Listen();
        bo.Tell("kick", new { teamId = team, userId = ada.Id });
        Assert.Equal("kick", (string?)ada.Listen().Single()[0]);
        // Unlike leaving, after which Ada could ask again, a kick bars the way back.
        Assert.Equal("user is included in the blacklist.", ada.Try("/teams/members/create", Entry(team)));

        // The team ends with its last member, also if that player deletes their account.
        bo.DeleteAccount();
        // Bo was the last member, so deleting his account must remove the team as well.
        Assert.Equal("Team Not Found", ada.Try("/teams/read", new { teamId = team }));
    }

    /// <summary>The new member says hello before or after the others have welcomed them.</summary>
    [Theory]
    [InlineData(0)]
    [InlineData(60)]
    public void A_new_member_is_greeted_by_everybody_once(int silence)
    {
        using var ada = new Player(services);
        var team = IdOf(ada, "Moss and Marbles");
        ada.Try("/teams/members/create", Entry(team));
        ada.Enter(team);
        // With a silence of 0 this is empty, and the hello comes before any welcome. With 60 the
        // others have had a minute to speak first. Both parts are kept, since a double greeting
        // could lie across them.
        var heard = Listen(ada, silence).ToList();
        ada.Say(team, "Hello everyone! Is this team fun?");
        heard.AddRange(Listen(ada, 120));
        // Only ordinary messages count, so news about joining or ranks isn't taken for a greeting.
        var speakers = heard.Where(n => (string?)n[0] == "chat" && (string?)n[1]!["type"] == "n")
            .Select(static n => (string)n[1]!["userId"]!)
            .Where(id => id != ada.Id)
            .ToArray();
        Assert.NotEmpty(speakers);
        // `Distinct` keeps the order of first appearance, so the two are equal only if nobody
        // spoke twice.
        Assert.Equal(speakers.Distinct(), speakers);
    }

    /// <summary>Also a number in digits that other scripts have.</summary>
    [Theory]
    [InlineData("3 x 4", "12")]
    [InlineData("５", "")]
    [InlineData("level ٣", "")]
    public void Whatever_a_player_writes_is_answered(string text, string answer)
    {
        using var ada = new Player(services);
        var team = IdOf(ada, "Moss and Marbles");
        ada.Try("/teams/members/create", Entry(team));
        ada.Enter(team);
        // Lets the greetings for the new member pass, so that what comes after the text can be
        // taken as an answer to it.
        Listen(ada, 120);
        ada.Say(team, text);
        // Any text contains the empty string, so where no answer is given it is enough that
        // somebody else speaks. The sum has to be solved.
        Assert.Contains(
            Listen(ada, 60),
            n => (string?)n[0] == "chat" && (string?)n[1]!["userId"] != ada.Id && ((string)n[1]!["context"]!).Contains(answer));
    }

    [Fact]
    public void A_line_that_was_cut_begins_anew_and_one_that_waits_hears_at_once()
    {
        using var ada = new Player(services);
        var team = IdOf(ada, "Moss and Marbles");
        ada.Try("/teams/members/create", Entry(team));
        ada.Enter(team);
        ada.Listen();
        // The call blocks until there is something to hear, so it needs a thread of its own.
        var waiting = Task.Run(() => ada.Listen(wait: true));
        // This is real time, which gives the other thread a chance to be waiting before something
        // is said.
        Thread.Sleep(100);
        services.Say("The kettle is on.");
        Assert.Equal("The kettle is on.", (string?)waiting.Result.Single()[1]!["context"]);
        // Longer than a line may stay unused. The steps of ten seconds in `Listen` stay below that
        // limit.
        Wait(16);
        Assert.Equal("""{"code":1,"message":"Session ID unknown"}""", ada.Poll());
    }

    [Fact]
    public void Lives_reach_who_asked_for_them()
    {
        using var ada = new Player(services);
        var team = IdOf(ada, "Moss and Marbles");
        ada.Try("/teams/members/create", Entry(team));
        ada.Enter(team);
        ada.Tell("checkHeartMessage", new { userId = ada.Id });
        ada.Tell(
            "requestHeart",
            new { teamId = team, type = "h", requestUserId = ada.Id, requestUserName = "Ada", message = "Ada asking for lives!" });
        // Empties the line, so that what is found next came after the request.
        ada.Listen();
        Assert.Contains(Listen(ada, 120), static n => (string?)n[0] == "heartReceive");
        // The other lives come while the player is away, and wait for them.
        Wait(3600);
        // After an hour the old line has ended, so the player comes back on a new one.
        using var again = ada.Again();
        again.Tell("checkHeartMessage", new { userId = ada.Id });
        // Lives that came meanwhile arrive together in one message, as a list. At least one has
        // already been received directly, so only a few can be left.
        var kept = again.Listen().Single(static n => (string?)n[0] == "heartMessage")[1]!.AsArray();
        Assert.InRange(kept.Count, 1, 4);
        // Confirms that the lives were taken. Asking again must then give an empty list, or they
        // could be collected twice.
        again.Tell("heartMessageReceive", new { userId = ada.Id });
        again.Tell("checkHeartMessage", new { userId = ada.Id });
        Assert.Empty(again.Listen().Single()[1]!.AsArray());
        // Other members ask for lives as well, and the player can give some.
        Listen(again, 300);
        again.Enter(team);
        again.Tell("chatlog", new { teamId = team });
        // Takes the newest request in the log, since an old one may already have been met.
        var request = again.Listen().Last(static n => (string?)n[0] == "chatlog")[1]!.AsArray()
            .Last(static m => (string?)m!["type"] == "h")!;
        again.Tell("sendHeart", new
        {
            teamId = team,
            requestUserId = (string?)request["userId"],
            senderUserId = ada.Id,
            senderUserName = "Ada",
            chatId = (string?)null,
        });
        again.Enter(team);
        // The log read before is a copy of that moment, so the request has to be fetched again to
        // see who has given.
        again.Tell("chatlog", new { teamId = team });
        var wish = again.Listen().Last()[1]!.AsArray().Last(static m => (string?)m!["type"] == "h")!;
        Assert.Contains(ada.Id, wish["senders"]!.AsArray().Select(static s => (string?)s));
    }

    /// <summary>What was said by a moment doesn't depend on when the team was read.</summary>
    [Fact]
    public void Invented_members_are_good_company_whether_somebody_looks_or_not()
    {
        // With 47 minutes the team is read 30 times a day between the questions. Five days are
        // longer than the day that `Live` fills, so there it isn't read in between at all.
        var (often, seldom) = (Live(TimeSpan.FromMinutes(47)), Live(TimeSpan.FromDays(5)));
        Assert.Equal(often.Select(static m => m.Line), seldom.Select(static m => m.Line));

        // Some ten lines a day, none of them twice in a hundred, and no level that the speaker hasn't reached.
        var lines = often.Where(static m => m.Type == "n" && m.Name != "Ada").ToArray();
        Assert.InRange(lines.Length / 21.0, 6, 14);
        // Without the speaker's name and the numbers, two lines that differ only in those count as
        // the same.
        var forms = lines.Select(static m => Regex.Replace(m.Text.Replace(m.Name, ""), @"\d+", "")).ToArray();
        for (var i = 0; i < forms.Length; i++) Assert.DoesNotContain(forms[i], forms[Math.Max(0, i - 100)..i]);
        var rivals = new Rivals(1);
        // The first number of two or three digits in a line is taken for a level. It may be one
        // above what the speaker has finished, which is the level they are playing.
        foreach (var line in lines)
            if (Regex.Match(line.Text, @"\b\d{2,3}\b") is { Success: true } number)
                Assert.InRange(int.Parse(number.Value), 1, rivals.Level(rivals.Find(line.User)!, line.At) + 1);
    }

    /// <summary>After a look at another season, or with a wrong clock for a while, the team is as talkative as before.</summary>
    [Fact]
    public void A_clock_that_was_ahead_silences_nobody()
    {
        // This clock is separate from `now`, because the test has to move it backwards too.
        var time = new DateTimeOffset(2027, 3, 3, 18, 0, 0, TimeSpan.Zero);
        using var own = new GlintmoorServices(new ServicesOptions { Now = () => time });
        using var ada = new Player(own);
        var team = IdOf(ada, "Sock Drawer");
        ada.Try("/teams/members/create", Entry(team));
        var back = time.AddHours(1);
        // First 200 days ahead, then back to an hour after the start, then two days on. Reading
        // the team at each stop makes the services deal with that time.
        foreach (var moment in new[] { back.AddDays(200), back, back.AddDays(2) })
        {
            time = moment;
            ada.Ask("/teams/read", new { teamId = team });
            // Only true at the first stop, so the line from the future is said once.
            if (moment > back.AddDays(100)) Say("I'm from the future");
        }
        using var line = ada.Again();
        line.Enter(team);
        line.Tell("chatlog", new { teamId = team });
        var said = line.Listen().Last()[1]!.AsArray().Where(static m => (string?)m!["type"] == "n");
        // Counts what is dated after the return. If the future visit had used up the talk, next to
        // nothing would be found for these two days.
        Assert.InRange(said.Count(m => DateTimeOffset.Parse((string)m!["createdAt"]!) > back), 8, 40);
        // Turning back the clock must not cost the player what they wrote.
        Assert.Contains(said, static m => (string?)m!["context"] == "I'm from the future");

        // Opens a new line each time, since a jump of the clock ends the one before.
        void Say(string text)
        {
            using var line = ada.Again();
            line.Enter(team);
            line.Say(team, text);
            line.Listen();
        }
    }

    [Fact]
    public void A_team_founded_while_the_clock_was_ahead_fills_as_slowly_as_others()
    {
        var time = new DateTimeOffset(2027, 3, 3, 18, 0, 0, TimeSpan.Zero);
        using var own = new GlintmoorServices(new ServicesOptions { Now = () => time });
        using var ada = new Player(own);
        var team = (string)ada.Ask("/teams/create", Founding("Night Owls"))["teamId"]!;
        // The team's founding now lies 200 days in the future.
        time = time.AddDays(-200);
        for (var i = 0; i < 40; i++)
        {
            // Forty steps make less than seven minutes. With a read at each step, a team that took
            // in somebody per read would be far too full.
            time = time.AddSeconds(10);
            ada.Read(team);
        }
        // The founder and one to three others.
        Assert.InRange(ada.Read(team)["members"]!.AsArray().Count, 2, 4);
    }

    // Lives in a team of twenty-five for twenty days, with a question each day, and reads the team every `look`. Returns the chat.
    List<(string Type, string User, string Name, string Text, DateTimeOffset At, string Line)> Live(TimeSpan look)
    {
        var time = new DateTimeOffset(2027, 3, 3, 18, 0, 0, TimeSpan.Zero);
        using var own = new GlintmoorServices(new ServicesOptions { Now = () => time });
        using var ada = new Player(own);
        var team = IdOf(ada, "Sock Drawer");
        ada.Try("/teams/members/create", Entry(team));
        string[] questions = ["Hello!", "I'm stuck on 120", "Does anybody like cats?", "Good night"];
        for (var day = 0; day < 20; day++)
        {
            var end = time.AddDays(1);
            // A line doesn't outlast the rest of the day unused, so each day begins with a new
            // one.
            using var line = ada.Again();
            line.Enter(team);
            line.Say(team, questions[day % questions.Length]);
            line.Listen();
            // Counts what others say in the minute after the question, heard in five looks of
            // twelve seconds.
            var answers = 0;
            for (var i = 0; i < 5; i++)
            {
                time = time.AddSeconds(12);
                answers += line.Listen().Count(static n => (string?)n[1]!["userName"] != "Ada");
            }
            Assert.InRange(answers, 1, 5);
            // The last step may not reach the end of the day, so the questions are asked at the
            // same moments whatever `look` is.
            for (; time + look < end; time += look) ada.Ask("/teams/read", new { teamId = team });
            // Covers what is left of the day, which is nearly all of it when `look` is longer than
            // a day.
            time = end;
        }
        using var last = ada.Again();
        last.Enter(team);
        last.Tell("chatlog", new { teamId = team });
        // `Line` joins time, speaker and text, so that comparing two chats by it also finds a
        // message that only moved.
        return [.. last.Listen().Last()[1]!.AsArray().Select(static m => (
            (string)m!["type"]!,
            (string)m["userId"]!,
            (string)m["userName"]!,
            (string)m["context"]!,
            DateTimeOffset.Parse((string)m["createdAt"]!),
            $"{m["createdAt"]} {m["userName"]}: {m["context"]}"))];
    }
}
