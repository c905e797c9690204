using Glintmoor.Services.People;
using Glintmoor.Services.Teams.Book;
using Glintmoor.Services.Teams.Chat;

namespace Glintmoor.Services.Teams;

/// <summary>Who joins a team, and the lives that members give each other.</summary>
public sealed partial class Company
{
    /// <summary>
    /// Called when somebody asks to join a team. An invented leader decides within
    /// forty seconds, even if the player has left the page by then.
    /// </summary>
    public void Knocked(Team team, string id) => Add(new Plan { Deed = Deed.Decide, Who = id }, team, Luck(team, 19, 5, 40) * Second);

    /// <summary>Called when a team has a new leader, who has to decide on the open requests to join.</summary>
    public void Led(Team team)
    {
        foreach (var id in team.Waiting) Knocked(team, id);
    }

    void Decide(Team team, string id)
    {
        var leader = team.Members.Find(static m => m.Rank == Rank.Leader)!;
        if (!team.Waiting.Contains(id) || !book.IsInvented(leader.Id)) return;
        if (TeamBook.IsFamily(team) || team.IsFull || book.TeamOf(id).Length > 0)
        {
            members.Refuse(team, id);
            return;
        }
        Open(team);
        members.Enter(team, id);
        rooms.Note(team, "accept", id, $"{book.NameOf(id)} was accepted to the team by {book.NameOf(leader.Id)}!");
        rooms.Note(team, "join", id, $"{book.NameOf(id)} joined the team!");
        Joined(team, id);
    }

    /// <summary>Called when a player has founded a team. The first invented player comes within a minute.</summary>
    public void Founded(Team team)
    {
        Open(team);
        Add(new Plan { Deed = Deed.Come, Number = 1 }, team, Luck(team, 20, 10, 45) * Second);
    }

    void Come(Team team, int count)
    {
        const int most = 27, patience = 3;
        var leader = team.Members.Find(static m => m.Rank == Rank.Leader)!;
        var isAsking = team.IsClosed && !book.IsInvented(leader.Id);
        if (team.Members.Count >= most || isAsking && team.Waiting.Count(book.IsInvented) >= patience)
        {
            Add(new Plan { Deed = Deed.Come, Number = count }, team, 3 * Hour);
            return;
        }
        bool IsWelcome(Rival r) => rivals.Level(r, Moment) >= team.RequiredLevel
            && !team.Barred.Contains(r.Id)
            && !team.Refused.Contains(r.Id)
            && !team.Waiting.Contains(r.Id);
        if (book.Free(team.Country, count).FirstOrDefault(IsWelcome) is { } rival)
        {
            if (isAsking)
            {
                members.Ask(team, rival.Id);
                rooms.Post(team, new Message
                {
                    Type = Rooms.Joining,
                    User = rival.Id,
                    Name = rival.Name,
                    Text = $"{rival.Name} wants to join the team!",
                });
            }
            else
            {
                members.Enter(team, rival.Id);
                rooms.Note(team, "join", rival.Id, $"{rival.Name} joined the team!");
                Joined(team, rival.Id);
            }
        }
        // The second one comes after minutes, the twentieth after two weeks. `Created`
        // lies ahead if the clock was wrong when the team was founded.
        var next = Math.Min(team.Created, book.Now) + 14 * Day * Math.Pow((count + 1) / 20.0, 3) * Luck(team, 21, .85, 1.15);
        Add(new Plan { Deed = Deed.Come, Number = count + 1 }, team, Math.Max(5 * Minute, next - book.Now));
    }

    // ---- On request ----

    /// <summary>Lets an invented member of each team that has players write `text` now.</summary>
    public void Prompt(string text)
    {
        foreach (var team in book.All().Where(book.HasPlayers))
            if (Around(team).FirstOrDefault() is { } speaker)
                rooms.Post(team, new Message { User = speaker.Id, Name = speaker.Name, Text = text });
    }

    /// <summary>Lets the next invented player come to each founded team now.</summary>
    public void Hurry()
    {
        foreach (var plan in Plans.Find(static p => p.Deed == Deed.Come).ToArray())
        {
            plan.Due = book.Now;
            Plans.Update(plan);
        }
        Volatile.Write(ref nextDue, 0);
        Advance();
    }

    // ---- Lives ----

    public void Asked(Team team, Message request)
    {
        var after = 0.0;
        foreach (var (giver, i) in Around(team).Take(5).Select(static (r, i) => (r, i)))
        {
            after += Luck(team, 22 + i, 15, 60) * Second * (1 + 4 * i);
            Add(new Plan { Deed = Deed.GiveLife, Who = giver.Id, To = request.User }, team, after);
        }
    }

    /// <summary>Called when a player's game asks for lives that were given to them. Only from then on invented teammates ask for some.</summary>
    public void KnowsHearts(string player)
    {
        if (book.Find(book.TeamOf(player)) is not { HasHearts: false } team) return;
        team.HasHearts = true;
        book.Keep(team);
        Add(new Plan { Deed = Deed.AskLives }, team, Luck(team, 28, 1, 5) * Minute);
    }

    void AskLives(Team team, Plan plan)
    {
        if (!book.HasPlayers(team))
        {
            team.HasHearts = false;
            book.Keep(team);
            return;
        }
        if (Around(team).FirstOrDefault() is { } asker)
        {
            if (rooms.Open(team.Id, asker.Id, Rooms.Hearts) is { } earlier) rooms.Delete(team, earlier);
            var words = $"{asker.Name} asking for lives!";
            rooms.Post(team, new Message { Type = Rooms.Hearts, User = asker.Id, Name = asker.Name, Text = words });
        }
        Add(plan, team, Luck(team, 29, 5, 15) * Hour);
    }
}
