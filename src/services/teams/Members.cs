using Glintmoor.Services.Teams.Book;
using Glintmoor.Services.Teams.Chat;

namespace Glintmoor.Services.Teams;

/// Coming into a team and going, with all that the others hear of it.
public sealed class Members(TeamBook book, Rooms rooms)
{
    /// He asks at the door; he may do so at several.
    public void Ask(Team team, string id)
    {
        if (team.Waiting.Contains(id)) return;
        team.Waiting.Add(id);
        book.Keep(team);
        if (book.Player(id) is not { } player) return;
        player.Waiting.Add(team.Id);
        book.Keep(player);
    }

    /// The first yes counts: his other requests lapse.
    public void Enter(Team team, string id, Rank rank = Rank.Member)
    {
        Answer(team, id);
        foreach (var other in (book.Player(id)?.Waiting ?? []).Select(book.Find).OfType<Team>().ToArray()) Answer(other, id);
        book.Enter(team, id, rank);
    }

    /// A no reaches him at once.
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

    /// Gives the one who leads from now on, if that's news.
    public string? Leave(Team team, string id, bool isKicked = false)
    {
        var next = book.Leave(team, id, isKicked);
        if (next != null) rooms.Note(team, "promote", next, $"{book.NameOf(next)} leads the team now!");
        if (team.Members.Count == 0)
            foreach (var waiting in team.Waiting.ToArray()) Refuse(team, waiting);
        return next;
    }
}
