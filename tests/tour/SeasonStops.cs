using Glintmoor.Engine;
using Glintmoor.Game.Boards.Engine;
using Glintmoor.Game.Data;
using Glintmoor.Game.Events.Season;
using Glintmoor.Game.Navigation;
using Glintmoor.Game.Session.Play;

namespace Glintmoor.Tour;

/// The season pass, from its first day to its last gift.
static class SeasonStops
{
    [Stop("pass", 46)]
    static void Pass(Visitor visitor)
    {
        StoreStops.InLobby(visitor, 9);
        visitor.Photograph("locked");
        Win(visitor, 10, 3);
        visitor.Press("Next");
        visitor.WaitFor(static () => Robot.IsOpen(nameof(PremiumPassStartPopup)));
        visitor.Wait(.4);
        visitor.Photograph("start");
        visitor.Press("Begin");
        visitor.Wait(.4);
        visitor.Photograph("info");
        visitor.Press("GotIt");
        visitor.Film("first-step", 24, .2);
        visitor.WaitFor(static () => visitor_IsFree());
        visitor.Photograph("track");
        visitor.Press("ClaimFree1", .1);
        visitor.Film("claimed", 16, .15);
        visitor.Photograph("taken");
        visitor.Press("Close");
    }

    static bool visitor_IsFree() => !ScreenMultiLock.IsLock && PopupManager.CurrentPopup is PremiumPassProgressPopup && !PopupManager.IsChanging;

    /// Plays on and wins with so many stars.
    internal static void Win(Visitor visitor, int level, int grade)
    {
        visitor.World.Run(() => PageManager.Change("PlayPage", new PlayPage.Parameter(DataManager.BaseTheme.levels[level - 1])));
        visitor.WaitFor(static () => Robot.IsOn("PlayPage"));
        new Robot(visitor).WaitForBoard();
        visitor.World.Run(() => GorvUtils.GM.EndGame(GAMEOVER_REASON.NONE, true, grade));
        visitor.WaitFor(static () => Robot.IsOpen("ClearPopup"));
        visitor.WaitFor(() => visitor.Find("Next") != null);
        visitor.Wait(.4);
    }
}
