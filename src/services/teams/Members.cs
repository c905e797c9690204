using Glintmoor.Services.Teams.Book;
using Glintmoor.Services.Teams.Chat;

namespace Glintmoor.Services.Teams;

/// <summary>Lets players join and leave teams, and tells the others about it.</summary>
public sealed class Members(TeamBook book, Rooms rooms)
{
    /// <summary>Notes a request to join. A player may ask several teams.</summary>
    public void Ask(Team team, string id)
    {
        if (team.Waiting.Contains(id)) return;
        team.Waiting.Add(id);
        book.Keep(team);
        if (book.Player(id) is not { } player) return;
        player.Waiting.Add(team.Id);
        book.Keep(player);
    }

    /// <summary>Adds a member to the team. Their requests to other teams are deleted.</summary>
    public void Enter(Team team, string id, Rank rank = Rank.Member)
    {
        Answer(team, id);
        foreach (var other in (book.Player(id)?.Waiting ?? []).Select(book.Find).OfType<Team>().ToArray()) Answer(other, id);
        book.Enter(team, id, rank);
    }

    /// <summary>Refuses a request to join. The player's game is told at once.</summary>
    public void Refuse(Team team, string id)
    {
        if (book.IsInvented(id)) team.Refused.Add(id);
        Answer(team, id);
        rooms.Refresh(team.Id, id);
    }

    void Answer(Team team, string id)
    {
        if (rooms.Open(team.Id, id, Rooms.Joining) is { } request) rooms.Delete(team, request);
        if (team.Waiting.Remove(id)) book.Keep(team);
        if (book.Player(id) is not { } player || !player.Waiting.Remove(team.Id)) return;
        book.Keep(player);
    }

    /// <summary>Returns the id of the new leader, or null if the leader stays.</summary>
    public string? Leave(Team team, string id, bool isKicked = false)
    {
        var next = book.Leave(team, id, isKicked);
        if (next != null) rooms.Note(team, "promote", next, $"{book.NameOf(next)} leads the team now!");
        if (team.Members.Count == 0)
            foreach (var waiting in team.Waiting.ToArray()) Refuse(team, waiting);
        return next;
    }
}
