using Glintmoor.Engine;
using Glintmoor.Game.Boards.Engine;
using Glintmoor.Game.Session.Popups;
using Glintmoor.Game.Session.Tutorials;

namespace Glintmoor.Tour;

/// <summary>Plays levels with the mouse as the automatic player would.</summary>
sealed class Robot(Visitor visitor)
{
    static GameManager GM => GorvUtils.GM;
    public static bool IsOpen(string popup) => !PopupManager.IsChanging && PopupManager.CurrentPopup?.GetName() == popup;
    public static bool IsOn(string page) => !PageManager.IsChanging && PageManager.CurrentPage?.GetName() == page;

    /// <summary>Whether the player could move now.</summary>
    public static bool IsMyTurn => GM.State == GORV_GAMESTATE.PLAY && GM.CanMove && GM.IsStable && GM.IsAllBoardStable;
    static bool IsOver => GM.State == GORV_GAMESTATE.OVER;

    /// <summary>Starts the game in its first level, or in that of "--level=40", and skips its lesson.</summary>
    public static Robot InLevel(Visitor visitor)
    {
        var robot = new Robot(visitor);
        visitor.StartGame();
        visitor.WaitFor(static () => IsOn("PlayPage"));
        robot.WaitForBoard();
        visitor.Wait(1);
        if (visitor.Find("Skip") != null) visitor.Press("Skip");
        return robot;
    }

    public void WaitForBoard() => visitor.WaitFor(static () => IsMyTurn || IsOver, 30);

    /// <summary>Waits for the lobby, and closes what greets the player there.</summary>
    public void Arrive()
    {
        visitor.WaitFor(static () => IsOn("LevelPage"));
        visitor.Wait(1);
        visitor.Rest();
    }

    /// <summary>Waits for `popup`, and closes the offers that come before or above it.</summary>
    public void Reach(string popup)
    {
        for (var tries = 0; tries < 12; tries++)
        {
            visitor.WaitFor(static () => !PopupManager.IsChanging && PopupManager.CurrentPopup != null);
            visitor.Wait(.6);
            if (visitor.Run(() => IsOpen(popup))) return;
            if (visitor.Run(static () => PopupManager.CurrentPopup != null)) visitor.Press(Key.Escape);
        }
    }

    public void Swipe(Point from, Point to, double wait = .4)
    {
        var (a, b) = visitor.Run(() => (Cameras.Main.ToScreen(GM[from]!.Position), Cameras.Main.ToScreen(GM[to]!.Position)));
        visitor.Drag(a, b, wait);
    }

    public void Tap(Point at, double wait = .4)
    {
        var place = visitor.Run(() => Cameras.Main.ToScreen(GM[at]!.Position));
        visitor.Drag(place, place, wait);
    }

    /// <summary>Makes the best move on the board. Returns false if the level has ended.</summary>
    public bool Move(double wait = .4)
    {
        WaitForBoard();
        if (visitor.Run(static () => IsOver)) return false;
        if (visitor.Run(static () => ((SolverIdle)GM.solver).FindBest()) is not { } best)
        {
            visitor.Wait(1);
            return true;
        }
        Swipe(best.From.PT, best.To.PT, wait);
        return true;
    }

    /// <summary>Plays a level to its end. Returns the name of the popup that tells how it went.</summary>
    public string? Finish()
    {
        for (var moves = 0; moves < 80 && Move(); moves++) visitor.Wait(.1);
        visitor.WaitFor(static () => IsOpen("ClearPopup") || IsOpen("ContinuePopup") || IsOpen("FailPopup"), 60);
        return visitor.Run(static () => PopupManager.CurrentPopup?.GetName());
    }

    /// <summary>Plays until the level is won, with the help of whatever the continue popup offers.</summary>
    public void Win()
    {
        for (var tries = 0; Finish() != "ClearPopup"; tries++)
        {
            var canGoOn = visitor.Find("Continue") != null && visitor.Run(static () =>
                ContinuePopup.OneTimeFreeContinue || Wallet.GetItemCount(Goods.Coin) >= ContinuePopup.CONTINUE_COIN);
            if (canGoOn) visitor.Press("Continue");
            else
            {
                visitor.Press("Close");
                Reach("FailPopup");
                visitor.Press("Replay");
                visitor.WaitFor(static () => IsOn("PlayPage"));
            }
            visitor.Wait(1.5);
            if (tries > 5) throw new InvalidOperationException("The level can't be won.");
        }
    }

    /// <summary>Reads an explanation and does what it asks for.</summary>
    public void Learn(string? level = null)
    {
        for (var step = 1; step < 5 && visitor.Run(static () => TutorialOverlay.IsActive()); step++)
        {
            visitor.Wait(.9);
            if (level != null) visitor.Photograph($"{level}-tutorial{step}");
            if (visitor.Find("Done") != null) visitor.Press("Done");
            else if (visitor.Find("Next") != null) visitor.Press("Next");
            else if (visitor.Run(static () => TutorialOverlay.Task) is { } task) Do(task);
            visitor.Wait(1);
            WaitForBoard();
            visitor.Wait(.8);
        }
    }

    void Do(TutorialOverlay.Phase task)
    {
        // The lesson's light lies over its button, and hands the press on.
        if (task.focus is [var control]) visitor.PressAt(control);
        else if (task.blks is [var only]) Tap(only);
        else if (task.movableBlks is [var a, var b]) Swipe(task.blks![a], task.blks[b]);
        else if (task.blks is [var c, var d]) Swipe(c, d);
        else visitor.Press("Skip");
    }
}
