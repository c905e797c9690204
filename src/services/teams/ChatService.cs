/*
 * Handles the events that players' lines bring in: a dictionary maps each name to a handler, which
 * finds the team in the book, checks the user's standing there, and then answers the line or
 * passes a message to Rooms. A line has to name its user with "responseInfo" before other events
 * count. Events that fail a check are mostly dropped without an answer. Company is told of
 * messages and requests for lives, and gives lives through the same method as players do. Lives
 * for players who aren't in the team's room are stored until they fetch and confirm them.
 */
using System.Text.Json.Nodes;
using Glintmoor.Services.Teams.Book;
using Glintmoor.Services.Teams.Chat;

namespace Glintmoor.Services.Teams;

/// <summary>The chat of a team: passes messages, requests and lives on to its members at once.</summary>
public sealed class ChatService : IService
{
    const int LongestText = 400;

    readonly Store store;
    readonly TeamBook book;
    readonly Rooms rooms;
    readonly Lines lines;
    readonly Company company;
    readonly Dictionary<string, Action<Line, JsonObject>> events;

    // A life that was given while the receiving player wasn't connected.
    sealed class Heart
    {
        /// <summary>
        /// Becomes the `_id` that `Check` sends, such as "h7" for 7.
        /// </summary>
        public long Id { get; set; }
        public string User { get; set; } = "";
        public string Giver { get; set; } = "";
        /// <summary>
        /// The giver's name as it was when the life was given; later changes don't reach it.
        /// </summary>
        public string Name { get; set; } = "";
    }

    public ChatService(Store store, TeamBook book, Rooms rooms, Lines lines, Company company)
    {
        (this.store, this.book, this.rooms, this.lines, this.company) = (store, book, rooms, lines, company);
        events = new()
        {
            ["responseInfo"] = static (line, data) => line.User = Text(data, "userId"),
            ["enterTeamChat"] = Enter,
            ["leaveTeamChat"] = Leave,
            ["chatlog"] = Log,
            ["chat"] = Chat,
            ["deleteChat"] = Delete,
            ["kick"] = Kick,
            // `Members.Refuse` has already told the player.
            ["joinPrivateTeamResult"] = static (_, _) => { },
            ["requestHeart"] = Ask,
            ["sendHeart"] = Give,
            ["checkHeartMessage"] = Check,
            ["heartMessageReceive"] = Received,
        };
        // Company advances before the event is handled, even for an unknown name, so handlers work
        // on the state after that step. Events from a line whose user is still empty are ignored,
        // except the one that sets it.
        lines.Came = (line, name, data) =>
        {
            company.Advance();
            if (events.TryGetValue(name, out var answer) && (line.User.Length > 0 || name == "responseInfo")) answer(line, data);
        };
        company.Give = (team, message, giver) => Give(team, message, giver);
    }

    public IEnumerable<(string, Answer)> Paths => [("/vantle/socket/", lines.Answer), ("/vantle/socket", lines.Answer)];

    Engine.Table<Heart> Hearts => store.All<Heart>("hearts");

    /// <summary>
    /// Missing keys, nulls and values of other kinds, such as a number, give empty text instead of
    /// an exception from the cast.
    /// </summary>
    static string Text(JsonObject data, string key) =>
        data[key] is { } value && value.GetValueKind() == System.Text.Json.JsonValueKind.String ? (string)value! : "";
    Team? TeamOf(JsonObject data) => book.Find(Text(data, "teamId"));

    void Enter(Line line, JsonObject data)
    {
        var team = TeamOf(data);
        // Those who wait to be taken in may enter too, not just members. `Log` is stricter and
        // answers members only.
        var isHis = team != null && (team.Find(line.User) != null || team.Waiting.Contains(line.User));
        if (isHis) line.Rooms.Add(team!.Id);
        line.Send("enterTeamResult", new { result = isHis });
        // The player's request to join was answered while they weren't connected.
        if (!isHis) rooms.Refresh(Text(data, "teamId"), line.User);
    }

    void Leave(Line line, JsonObject data)
    {
        // The result says whether the line was in the room, so leaving twice answers false the
        // second time.
        line.Send("leaveTeamResult", new { result = line.Rooms.Remove(Text(data, "teamId")) });
        // Being in `Leaving` is what lets a former member still post a "leave" message in `Chat`.
        // This ends it, so that message has to come before this event.
        if (TeamOf(data) is { } team && team.Leaving.Remove(line.User)) book.Keep(team);
    }

    void Log(Line line, JsonObject data)
    {
        if (TeamOf(data) is not { } team || team.Find(line.User) == null) return;
        // The log holds all chat messages that still wait to be sent, so they mustn't be sent once more.
        line.Forget("chat");
        line.Send("chatlog", rooms.Log(team).Select(static m => m.Shown).ToArray());
    }

    // Takes a message. Players only write in their own name. News about others may only come from leaders and co-leaders.
    void Chat(Line line, JsonObject data)
    {
        // Empty texts and those over 400 characters are dropped, not shortened.
        if (TeamOf(data) is not { } team || Text(data, "message") is not { Length: > 0 and <= LongestText } text) return;
        var rank = team.RankOf(line.User);
        var type = Text(data, "type");
        var sub = Text(data, "subType");
        var about = Text(data, "userId");
        // The writer's id and name come from the line and the book, not from the data. Only the
        // system case below may replace them.
        var message = new Message { Type = type, Sub = sub, User = line.User, Name = book.NameOf(line.User), Text = text };
        var tellsOfHimself = about == line.User
            && (sub == "join" && rank >= Rank.Member || sub == "leave" && team.Leaving.Contains(line.User));
        // The rank is required for all three words, since `or` joins them into one pattern.
        var tellsAsLeader = rank >= Rank.CoLeader && sub is "join" or "kicked" or "accept";
        // A message whose type or conditions fit no case is dropped without an answer.
        switch (type)
        {
            case Rooms.Normal when rank >= Rank.Member:
                message.Sub = "";
                company.Heard(team, rooms.Post(team, message));
                break;
            case Rooms.Joining when team.Waiting.Contains(line.User):
                message.Sub = "";
                // Keeps one open request to join for each player in a team: a new one takes the
                // place of the earlier one.
                if (rooms.Open(team.Id, line.User, Rooms.Joining) is { } earlier) rooms.Delete(team, earlier);
                rooms.Post(team, message);
                break;
            case Rooms.System when tellsOfHimself || tellsAsLeader:
                // News about someone is shown under that person's id. The name sent along is only
                // used if the book has none.
                if (about.Length > 0)
                    (message.User, message.Name) = (about, book.NameOf(about) is { Length: > 0 } name ? name : Text(data, "userName"));
                rooms.Post(team, message);
                break;
        }
    }

    void Delete(Line line, JsonObject data)
    {
        if (TeamOf(data) is not { } team || rooms.Find(team, Text(data, "chatId")) is not { } message) return;
        // Players may delete any message of their own. Leaders and co-leaders may also delete
        // others' requests to join or for lives, but not their ordinary messages.
        if (message.User == line.User || team.RankOf(line.User) >= Rank.CoLeader && message.Type is Rooms.Joining or Rooms.Hearts)
            rooms.Delete(team, message);
    }

    void Kick(Line line, JsonObject data)
    {
        var kicked = Text(data, "userId");
        if (TeamOf(data) is not { } team || team.RankOf(line.User) < Rank.CoLeader) return;
        // This doesn't remove anybody from the team: it only spreads the news once the player is
        // out of it and barred. Otherwise nothing happens.
        if (team.Find(kicked) != null || !team.Barred.Contains(kicked)) return;
        // Goes out while the kicked player's lines are still in the room; the loop below then
        // takes them out.
        rooms.Tell(team, "kick", new { userId = kicked }, kicked);
        foreach (var other in lines.Of(kicked)) other.Rooms.Remove(team.Id);
        // From here on the kicked player can't post a "leave" message of their own.
        if (team.Leaving.Remove(kicked)) book.Keep(team);
    }

    // ---- Lives ----

    void Ask(Line line, JsonObject data)
    {
        if (TeamOf(data) is not { } team || team.Find(line.User) == null) return;
        // A player has one open request in a team. Asking again replaces it, and the new message
        // starts without the earlier givers.
        if (rooms.Open(team.Id, line.User, Rooms.Hearts) is { } earlier) rooms.Delete(team, earlier);
        var wish = new Message { Type = Rooms.Hearts, User = line.User, Name = book.NameOf(line.User), Text = Text(data, "message") };
        company.Asked(team, rooms.Post(team, wish));
    }

    void Give(Line line, JsonObject data)
    {
        // `is var asker` matches whatever it gets and only names the value, so that players can be
        // kept from giving to themselves.
        if (TeamOf(data) is not { } team || team.Find(line.User) == null || Text(data, "requestUserId") is var asker && asker == line.User)
            return;
        // Without an open request, for example after the fifth life has ended it, the gift is
        // dropped.
        if (rooms.Open(team.Id, asker, Rooms.Hearts) is { } message) Give(team, message, line.User);
    }

    // Each member gives one life, and the fifth ends the request.
    void Give(Team team, Message message, string giver)
    {
        const int lives = 5;
        // Must come before the rest: a second gift from the same member would otherwise count
        // towards the five and deliver another life.
        if (message.Givers.Contains(giver)) return;
        message.Givers.Add(giver);
        var news = new { teamId = team.Id, requestUserId = message.User, senderUserId = giver, type = Rooms.Hearts };
        rooms.Tell(team, "raiseHeartCount", news, message.User);
        // The giver is already counted: with the first to the fourth the message is stored again,
        // with the fifth the count is 5 and it's deleted.
        if (message.Givers.Count < lives) rooms.Keep(message);
        else rooms.Delete(team, message);
        // Invented players count givers like others, but no life is sent to them or stored for
        // them.
        if (book.IsInvented(message.User)) return;
        // Being connected isn't enough: a line counts only if it has entered this team's room. If
        // none has, the life is stored below, so it's either sent or stored, not both.
        var there = lines.Of(message.User).Where(l => l.Rooms.Contains(team.Id)).ToArray();
        foreach (var line in there) line.Send("heartReceive", new { userName = book.NameOf(giver) });
        if (there.Length == 0) Hearts.Insert(new Heart { User = message.User, Giver = giver, Name = book.NameOf(giver) });
    }

    /// <summary>
    /// Sends the stored lives without deleting them, so they come again, with the same ids, until
    /// `Received` confirms them.
    /// </summary>
    void Check(Line line, JsonObject data)
    {
        company.KnowsHearts(line.User);
        var hearts = Hearts.Find(h => h.User == line.User)
            .Select(static h => new { _id = $"h{h.Id}", userId = h.Giver, senderName = h.Name });
        line.Send("heartMessage", hearts.ToArray());
    }

    /// <summary>
    /// Deletes all lives stored for the user without looking at the data, so a confirmation can't
    /// pick single ones.
    /// </summary>
    void Received(Line line, JsonObject data) => Hearts.DeleteMany(h => h.User == line.User);
}
