namespace Glintmoor.Services.Teams.Book;

/// Which team somebody belongs to, for the names below the boats.
public sealed record TeamSign(string Id, string Name, int Badge)
{
    public static int BadgeOf(Team team) => int.TryParse(team.Data.GetValueOrDefault("badgeIndex"), out var badge) ? badge : 0;
}
