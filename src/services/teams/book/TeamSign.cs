namespace Glintmoor.Services.Teams.Book;

/// <summary>A player's team as others see it beside the player's name.</summary>
public sealed record TeamSign(string Id, string Name, int Badge)
{
    public static int BadgeOf(Team team) => int.TryParse(team.Data.GetValueOrDefault("badgeIndex"), out var badge) ? badge : 0;
}
