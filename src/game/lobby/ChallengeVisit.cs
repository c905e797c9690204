namespace Glintmoor.Game.Lobby;

/// <summary>
/// How the player comes to the challenge's page: right after a won level or not, and from which page. The page is opened by its name,
/// as the lobby may not use the folder that it's in (see `docs/architecture.md`).
/// </summary>
public sealed record ChallengeVisit(bool IsWon, string From)
{
    public const string Page = "ChallengePage";

    public static void Open(string from, bool isWon = false) => PageManager.Change(Page, new ChallengeVisit(isWon, from));
}
