using Glintmoor.Services.Teams.Book;

namespace Glintmoor.Services.Teams.Chat;

/// <summary>A message in a team's chat.</summary>
public sealed class Message
{
    public long Id { get; set; }
    public string Team { get; set; } = "";
    public long At { get; set; }
    public string Type { get; set; } = "n";
    public string Sub { get; set; } = "";
    public string User { get; set; } = "";
    public string Name { get; set; } = "";
    public string Text { get; set; } = "";

    /// <summary>If the message asks for lives: the ids of those who have given one.</summary>
    public List<string> Givers { get; set; } = [];

    /// <summary>Number of the `Saying`, if an invented member has written it, so that it doesn't come again soon.</summary>
    public int Line { get; set; }

    /// <summary>The id under which games know the message.</summary>
    public string Tag => $"m{Id:d8}";

    public object Shown
    {
        get
        {
            var at = DateTimeOffset.FromUnixTimeMilliseconds(At)
                .ToString("yyyy-MM-dd'T'HH:mm:ss.fff'Z'", System.Globalization.CultureInfo.InvariantCulture);
            return new
            {
                _id = Tag,
                teamId = Team,
                type = Type,
                subType = Sub,
                userId = User,
                userName = Name,
                context = Text,
                extra = "",
                senders = Givers,
                createdAt = at,
                updatedAt = at,
            };
        }
    }
}

/// <summary>The teams' chats. Messages stay for three weeks, and connected members get each one at once.</summary>
public sealed class Rooms
{
    public const string Normal = "n", System = "s", Joining = "j", Hearts = "h";
    const int Longest = 500;
    public const long Memory = 21 * 24 * 3600_000L;

    readonly Store store;
    readonly TeamBook book;
    readonly Lines lines;

    // Messages that were read from the store, by team, the oldest first.
    readonly Dictionary<string, List<Message>> read = [];

    public Rooms(Store store, TeamBook book, Lines lines)
    {
        (this.store, this.book, this.lines) = (store, book, lines);
        store.Undone += read.Clear;
    }

    Engine.Table<Message> All => store.All<Message>("talk");

    List<Message> Of(string team)
    {
        if (read.TryGetValue(team, out var all)) return all;
        return read[team] = [.. All.Find(m => m.Team == team).OrderBy(static m => m.Id)];
    }

    public Message? Find(Team team, string? id) => Of(team.Id).Find(m => m.Tag == id);
    public Message? Open(string team, string user, string type) => Of(team).LastOrDefault(m => m.User == user && m.Type == type);

    /// <summary>What games show of a chat, the oldest message first. Requests to join are never too old.</summary>
    public List<Message> Log(Team team)
    {
        var now = book.Now;
        var all = Of(team.Id)
            .Where(m => m.At <= now && (m.At > now - Memory || m.Type == Joining))
            .OrderBy(static m => m.At)
            .ThenBy(static m => m.Id)
            .ToList();
        var surplus = all.Count - Longest;
        return surplus <= 0 ? all : [.. all.Where((m, i) => i >= surplus || m.Type == Joining)];
    }

    /// <summary>Messages that lie in the future, since the clock was ahead, get the present time.</summary>
    public void Wake()
    {
        var now = book.Now;
        var ahead = All.Find(m => m.At > now).ToArray();
        if (ahead.Length == 0) return;
        foreach (var message in ahead)
        {
            message.At = now;
            All.Update(message);
        }
        read.Clear();
    }

    // The messages up to `book.Now`, which may lie in the past.
    IEnumerable<Message> Said(string team) => Of(team).Where(m => m.At <= book.Now);

    /// <summary>The last messages, the latest first.</summary>
    public IEnumerable<Message> Last(string team, int count) =>
        Said(team).OrderByDescending(static m => m.At).ThenByDescending(static m => m.Id).Take(count);

    /// <summary>When the last message was written. Requests to join don't count.</summary>
    public long LastHeard(string team) => Said(team).Where(static m => m.Type != Joining).Select(static m => m.At).DefaultIfEmpty().Max();

    public void Sweep(string team)
    {
        var oldest = book.Now - 2 * Memory;
        foreach (var old in Of(team).Where(m => m.At < oldest && m.Type != Joining).ToArray())
        {
            All.Delete(old.Id);
            Of(team).Remove(old);
        }
    }

    public Message Post(Team team, Message message)
    {
        message.Team = team.Id;
        message.At = book.Now;
        message.Id = 0;
        var all = Of(team.Id);
        All.Insert(message);
        all.Add(message);
        Tell(team, "chat", message.Shown, message.User);
        return message;
    }

    public void Note(Team team, string sub, string user, string text) =>
        Post(team, new Message { Type = System, Sub = sub, User = user, Name = book.NameOf(user), Text = text });

    public void Keep(Message message) => All.Update(message);

    public void Delete(Team team, Message message)
    {
        All.Delete(message.Id);
        Of(team.Id).Remove(message);
        Tell(team, "deleteChat", new { chatId = message.Tag }, message.User);
    }

    /// <summary>Sends an event to all connected members, and to the player whom it's about, who may have left or not joined yet.</summary>
    public void Tell(Team team, string name, object data, string about)
    {
        foreach (var line in lines.All.ToArray())
            if (line.User == about || line.Rooms.Contains(team.Id) && team.Find(line.User) != null) line.Send(name, data);
    }

    /// <summary>Sends the player's game an empty message, upon which it loads their teams again.</summary>
    public void Refresh(string team, string user)
    {
        foreach (var line in lines.Of(user).ToArray())
        {
            var nothing = new Message { Id = 0, Team = team, At = book.Now, Type = System, User = user, Name = book.NameOf(user) };
            line.Send("chat", nothing.Shown);
        }
    }
}
