/*
 * Plays as a new player would: `ToLevelTen` wins ten levels in a row, and `Screens` visits the
 * popups and pages around one level. The robot makes the moves and gets past what comes between,
 * while the visitor presses the named buttons and takes the pictures. In both, each part starts
 * from the screen where the one before ended.
 */
using Glintmoor.Engine;
using Glintmoor.Game.Boards.Engine;

namespace Glintmoor.Tour;

/// <summary>A new player's way through the game, with the mouse alone.</summary>
static class JourneyStops
{
    static GameManager GM => GorvUtils.GM;

    [Stop("journey", 30)]
    static void ToLevelTen(Visitor visitor)
    {
        var robot = new Robot(visitor);
        visitor.StartGame();
        visitor.UntilAt("PlayPage");
        // Each round begins with its level already on the page: the game opens the first by
        // itself, and `Play` at the end of a round starts the next.
        for (var level = 1; level <= 10; level++)
        {
            var name = level.ToString("00");
            visitor.Wait(.45);
            visitor.Photograph($"{name}-ribbon");
            robot.WaitForBoard();
            visitor.Wait(.4);
            // Lessons come before the free moves, as they may ask for a certain one.
            robot.Learn(name);
            for (var i = 0; i < 3; i++) robot.Move();
            visitor.Photograph($"{name}-play");
            robot.Win();
            // A win leads either to a chest, with `Claim`, or straight to `Next`. Waiting for
            // `Next` alone would get stuck at the chest.
            visitor.WaitFor(() => visitor.Find("Next") != null || visitor.Find("Claim") != null, 30);
            if (visitor.Find("Claim") != null)
            {
                visitor.Wait(.5);
                visitor.Photograph($"{name}-chest");
                visitor.Press("Claim");
                visitor.WaitFor(() => visitor.Find("Next") != null, 30);
            }
            visitor.Wait(.5);
            visitor.Photograph($"{name}-clear");
            visitor.Press("Next");
            robot.Reach("ReadyPopup");
            // Named after the level just won, though the popup already belongs to the one after:
            // `01-ready` shows level 2.
            visitor.Photograph($"{name}-ready");
            visitor.Press("Play");
        }
    }

    [Stop("screens", 31)]
    static void Screens(Visitor visitor)
    {
        var robot = Robot.InLevel(visitor);
        visitor.Wait(.3);
        visitor.Press("Pause");
        visitor.Wait(.6);
        visitor.Photograph("pause");
        visitor.Press("Quit");
        visitor.Wait(.6);
        visitor.Photograph("quit");
        visitor.Press("PlayOn");
        visitor.Wait(1);
        visitor.Lose();
        visitor.UntilAt("ContinuePopup");
        visitor.Photograph("continue-free");
        visitor.Press("Continue");
        visitor.Wait(1);
        // Lost a second time because the first continue was the free one, and the offer looks
        // different after it.
        visitor.Lose();
        visitor.UntilAt("ContinuePopup");
        visitor.Photograph("continue");
        visitor.Press("Close");
        robot.Reach("FailPopup");
        visitor.Photograph("fail");
        visitor.Press("Close");
        visitor.UntilAt("LevelPage");
        visitor.Wait(1.5);
        visitor.Photograph("lobby");
        visitor.Press("Package");
        visitor.Wait(1);
        visitor.Photograph("levels");
        visitor.Press("Close");
        visitor.Wait(.5);
        visitor.Press("Settings");
        visitor.Wait(.6);
        visitor.Photograph("settings");
        visitor.Press("Close");
        visitor.Wait(.5);
        // With all popups closed, Escape has nothing left to close in the lobby and brings up the
        // question about leaving.
        visitor.Press(Key.Escape);
        visitor.Wait(.6);
        visitor.Photograph("exit");
    }
}
