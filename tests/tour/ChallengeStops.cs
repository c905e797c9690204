/*
 * Tours the weekend event: the first five levels up to their treasure, a lost level, and the last
 * two treasures. `InLobby` clears the greetings away, `InPhase` jumps to a given number of wins,
 * and `OnPage` waits until the event's page is at rest. A level goes from `Ready` through `Begin`
 * to `Win`, after which the caller presses `Next` and decides what to wait for. The stops share
 * the saved count of wins in `ChallengeManager`, which `InPhase` overwrites.
 */
using Glintmoor.Engine;
using Glintmoor.Game.Boards.Engine;
using Glintmoor.Game.Events.Daily.Challenge;

namespace Glintmoor.Tour;

/// <summary>A weekend with its lanterns and treasures.</summary>
static class ChallengeStops
{
    /// <summary>
    /// The event needs a weekend, so the stops set their own date.
    /// </summary>
    const string Saturday = "--date=2026-06-20T10:00";

    [Stop("weekend", 49, Saturday)]
    static void Weekend(Visitor visitor)
    {
        InLobby(visitor);
        visitor.Photograph("lobby");
        visitor.Press("Events");
        visitor.Wait(.6);
        visitor.Photograph("events");
        visitor.Press("WeekendEventBanner");
        visitor.UntilAt(nameof(ChallengeNotiPopup));
        visitor.Wait(.4);
        visitor.Photograph("notice");
        visitor.Press("PlayChallenge");
        OnPage(visitor);
        visitor.Photograph("page-0");
        visitor.Press("Info");
        visitor.Photograph("rules");
        visitor.Press("GotIt");
        for (var level = 1; level <= 5; level++)
        {
            // The page before the first level was photographed above as `page-0`, so the loop
            // starts with `page-1` at level 2.
            if (level > 1) visitor.Photograph($"page-{level - 1}");
            visitor.Press("PlayPhase");
            Ready(visitor);
            if (level == 2) visitor.Photograph("ready");
            Begin(visitor);
            if (level == 2) visitor.Photograph("level");
            Win(visitor, level is 1 or 5 ? $"won-{level}" : null);
            visitor.Press("Next", .1);
            if (level == 2)
            {
                // Films as soon as the page is there. `OnPage` would first wait two more seconds,
                // and the lantern would be lit by then.
                visitor.WaitFor(static () => Robot.IsOn(ChallengeVisit.Page));
                visitor.Film("lit", 24, .06);
            }
            // The fifth win leads to the treasure and not to a resting page, so the wait is
            // skipped for it.
            if (level < 5) OnPage(visitor);
        }
        visitor.Film("treasure", 24, .2);
        visitor.WaitFor(() => visitor.Find("Claim") != null);
        visitor.Wait(.4);
        visitor.Photograph("treasure-1");
        visitor.Press("Claim", .1);
        visitor.Film("led-on", 24, .3);
        // After the claim the game goes on to the next level by itself, without a press on
        // `PlayPhase`.
        Ready(visitor);
        visitor.Photograph("led-on-ready");
    }

    [Stop("weekend-lost", 49, Saturday)]
    static void Lost(Visitor visitor)
    {
        // Eight wins put the player in the middle of the second five levels, where a loss has
        // something to take away.
        InPhase(visitor, 8);
        visitor.Photograph("before");
        Start(visitor);
        visitor.Press("Pause");
        visitor.Press("Quit");
        visitor.Wait(.4);
        visitor.Photograph("quit");
        // Takes back the quitting, so the same level can be lost by its moves next.
        visitor.Press("PlayOn");
        visitor.Wait(1);
        visitor.Lose();
        new Robot(visitor).Reach("ContinuePopup");
        visitor.Photograph("out-of-moves");
        visitor.Press("Close");
        visitor.Wait(.7);
        visitor.Photograph("sure");
        visitor.Press("Close");
        visitor.Wait(1);
        // This popup doesn't come every time, so it is closed if it is open.
        if (visitor.Run(static () => Robot.IsOpen("DontGiveUpPopup"))) visitor.Press("Close");
        visitor.WaitFor(static () => Robot.IsOn(ChallengeVisit.Page));
        visitor.UntilAt("PackagePromotionPopup");
        visitor.Wait(.4);
        visitor.Photograph("bundle");
        visitor.Press("Close", .1);
        // Starts right after the bundle is closed, because the page changes from then on.
        visitor.Film("dark", 16, .1);
        visitor.Photograph("after");
    }

    [Stop("weekend-end", 49, Saturday)]
    static void End(Visitor visitor)
    {
        // With 9 and 14 wins, the next win completes a set of five. `last / 5 + 1` numbers the
        // sets: 9 gives 2 and 14 gives 3.
        foreach (var last in new[] { 9, 14 })
        {
            InPhase(visitor, last);
            visitor.Photograph($"phase-{last / 5 + 1}");
            Start(visitor);
            Win(visitor, null);
            visitor.Press("Next", .1);
            visitor.WaitFor(() => visitor.Find("Claim") != null);
            visitor.Wait(.4);
            visitor.Photograph($"treasure-{last / 5 + 1}");
            visitor.Press("Claim");
            // After the last treasure no further level is offered, so there is no `ReadyPopup` to
            // wait for.
            if (last == 14) break;
            Ready(visitor);
            visitor.Press("Close");
            visitor.Wait(1);
        }
        OnPage(visitor);
        visitor.Photograph("completed");
        visitor.Press("Complete");
        visitor.UntilAt("LevelPage");
        visitor.Wait(1);
        visitor.Rest();
        visitor.Photograph("lobby");
    }

    static void InLobby(Visitor visitor)
    {
        visitor.InLobby(20);
        // Greetings can follow one another with gaps. The lobby counts as quiet after three free
        // checks in a row, one second apart; a popup sets the count back to 0 and is closed with
        // Escape.
        for (var quiet = 0; quiet < 3; visitor.Wait(1))
            if (visitor.Run(static () => PopupManager.CurrentPopup == null && !PopupManager.IsChanging)) quiet++;
            else
            {
                quiet = 0;
                visitor.Press(Key.Escape);
            }
    }

    // Opens the weekend's page, with this many levels won.
    static void InPhase(Visitor visitor, int won)
    {
        // Going through the lobby is needed just when the page isn't open yet, as on the first
        // round of `End`.
        if (!visitor.Run(static () => Robot.IsOn(ChallengeVisit.Page)))
        {
            InLobby(visitor);
        }
        visitor.Run(() =>
        {
            // The count is set and saved before the page opens, because the page should show the
            // new state.
            ChallengeManager.Instance.CurrentLevel = won;
            ChallengeManager.UpdatePrefs();
            ChallengeVisit.Open("mainPage");
        });
        OnPage(visitor);
    }

    static void OnPage(Visitor visitor)
    {
        // A popup may still cover the page, so both conditions must hold.
        visitor.WaitFor(static () => Robot.IsOn(ChallengeVisit.Page) && PopupManager.CurrentPopup == null);
        visitor.Wait(2);
    }

    static void Start(Visitor visitor)
    {
        visitor.Press("PlayPhase");
        Ready(visitor);
        Begin(visitor);
    }

    // Waits for the `ReadyPopup`, past the booster that's offered now and then.
    static void Ready(Visitor visitor)
    {
        visitor.WaitFor(static () => Robot.IsOpen("ReadyPopup") || Robot.IsOpen("FreeBoosterPopup"));
        visitor.Wait(1);
        // `ReadyPopup` follows once the offer is closed. The second before this check lets an
        // opening popup settle, so that the press reaches it.
        if (visitor.Run(static () => Robot.IsOpen("FreeBoosterPopup"))) visitor.Press("Close");
        visitor.UntilAt("ReadyPopup");
        visitor.Wait(.4);
    }

    static void Begin(Visitor visitor)
    {
        visitor.Press("Play");
        visitor.UntilAt("PlayPage");
        // The page is there before its board can be played, so the board is awaited separately.
        new Robot(visitor).WaitForBoard();
        visitor.Wait(1);
    }

    static void Win(Visitor visitor, string? film)
    {
        visitor.Win(2);
        visitor.WaitFor(static () => PopupManager.CurrentPopup?.GetName() == "ClearPopup");
        // With null the win passes without pictures; the wait for `Next` applies either way.
        if (film != null) visitor.Film(film, 16, .15);
        visitor.WaitFor(() => visitor.Find("Next") != null);
        visitor.Wait(.4);
        if (film != null) visitor.Photograph(film + "-end");
    }
}
