using Glintmoor.Engine;
using Glintmoor.Game.Boards.Engine;
using Glintmoor.Game.Data;
using Glintmoor.Game.Events.Season;
using Glintmoor.Game.Session.Play;

namespace Glintmoor.Tour;

/// <summary>The season pass, from its first day to its last gift.</summary>
static class SeasonStops
{
    [Stop("pass", 46)]
    static void Pass(Visitor visitor)
    {
        visitor.InLobby(9);
        visitor.Photograph("locked");
        Win(visitor, 10, 3);
        visitor.Press("Next");
        visitor.UntilAt(nameof(PremiumPassStartPopup));
        visitor.Wait(.4);
        visitor.Photograph("start");
        visitor.Press("Begin");
        visitor.Wait(.4);
        visitor.Photograph("info");
        visitor.Press("GotIt");
        visitor.Film("first-step", 24, .2);
        UntilFree(visitor);
        visitor.Photograph("track");
        visitor.Press("ClaimFree1", .1);
        visitor.Film("claimed", 16, .15);
        visitor.Photograph("taken");
        visitor.Press("Close");
        visitor.UntilAt("ReadyPopup");
        visitor.Wait(1);
        visitor.Rest();
        Win(visitor, 11, 3);
        visitor.Press("Close", 0);
        visitor.Film("stars", 24, .1);
        visitor.Wait(1);
        visitor.Rest();
        visitor.Photograph("lobby");
        visitor.Press("PassStatus", .1);
        visitor.Film("next-step", 32, .15);
        UntilFree(visitor);
        visitor.Photograph("two-steps");
    }

    [Stop("ticket", 47)]
    static void Ticket(Visitor visitor)
    {
        Far(visitor, 30);
        visitor.Press("PassStatus");
        UntilFree(visitor);
        visitor.Photograph("before");
        visitor.Press("BuyTicket");
        visitor.Photograph("offer");
        visitor.Press("BuyPass");
        visitor.Press("Buy", .1);
        visitor.Film("bought", 40, .15);
        UntilFree(visitor);
        visitor.Photograph("after");
        visitor.Press("ClaimPremium5", .1);
        visitor.Film("box", 16, .15);
        visitor.Press("Claim");
        UntilFree(visitor);
        visitor.Press("Close");
        visitor.Photograph("lobby");
        visitor.Run(static () => PremiumPassManager.Instance.AddProgress(300));
        visitor.Press("PassStatus");
        visitor.Wait(16);
        UntilFree(visitor);
        visitor.Photograph("full");
        visitor.Scroll(-60);
        visitor.Wait(1);
        visitor.Photograph("end");
        visitor.Press("ClaimLast");
        visitor.Wait(2);
        visitor.Photograph("last");
        visitor.Press("Claim");
        UntilFree(visitor);
        visitor.Photograph("done");
        visitor.Press("Close");
        // A fortnight later.
        visitor.Later(TimeSpan.FromDays(15));
        visitor.UntilAt(nameof(PremiumPassSeasonIsOverPopup));
        visitor.Wait(.4);
        visitor.Photograph("left");
        visitor.Press("Collect", .1);
        visitor.Film("collected", 16, .15);
        visitor.UntilAt(nameof(PremiumPassStartPopup));
        visitor.Wait(.4);
        visitor.Photograph("new-season");
    }

    [Stop("ticket-sold", 48)]
    static void Sold(Visitor visitor)
    {
        Far(visitor, 30);
        visitor.Press("Shop");
        visitor.Wait(1);
        visitor.Photograph();
        visitor.Press("magicticketvol2");
        visitor.Press("Buy", .1);
        visitor.Film("bought", 32, .15);
        visitor.Photograph("after");
    }

    // Brings a player with twelve levels cleared and this many new stars to the lobby.
    static void Far(Visitor visitor, int stars)
    {
        visitor.InLobby(12);
        visitor.Rest();
        visitor.Run(() => PremiumPassManager.Instance.AddProgress(stars));
    }

    static void UntilFree(Visitor visitor)
    {
        visitor.Wait(1);
        visitor.WaitFor(
            static () => !ScreenMultiLock.IsLock && PopupManager.CurrentPopup is PremiumPassProgressPopup && !PopupManager.IsChanging);
        // The buttons of new gifts appear a moment later.
        visitor.Wait(.5);
    }

    /// <summary>Plays a level, and wins it with `grade` stars.</summary>
    internal static void Win(Visitor visitor, int level, int grade)
    {
        visitor.Enter(level);
        visitor.Win(grade);
        visitor.UntilAt("ClearPopup");
        visitor.WaitFor(() => visitor.Find("Next") != null);
        visitor.Wait(.4);
    }
}
