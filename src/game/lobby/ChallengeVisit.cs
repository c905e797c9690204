namespace Glintmoor.Game.Lobby;

/// How a player comes to the challenge's page: right behind a won level or not, and from where. The page stands further up the house.
public sealed record ChallengeVisit(bool IsWon, string From)
{
    public const string Page = "ChallengePage";

    public static void Open(string from, bool isWon = false) => PageManager.Change(Page, new ChallengeVisit(isWon, from));
}
