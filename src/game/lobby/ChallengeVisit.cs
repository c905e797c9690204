namespace Glintmoor.Game.Lobby;

/// How the player comes to the challenge's page: right after a won level or not, and from which page. `Open` only knows the page's
/// name, since its folder stands above this one (see `docs/architecture.md`).
public sealed record ChallengeVisit(bool IsWon, string From)
{
    public const string Page = "ChallengePage";

    public static void Open(string from, bool isWon = false) => PageManager.Change(Page, new ChallengeVisit(isWon, from));
}
