using Glintmoor.Game.Boards.Engine;
using Glintmoor.Game.Toolkit;

namespace Glintmoor.Tour;

/// Motions, in steps.
static class MotionStops
{
    static GameManager GM => GorvUtils.GM;

    [Stop("motion", 32)]
    static void Motion(Visitor visitor)
    {
        var robot = new Robot(visitor);
        visitor.StartGame();
        visitor.Film("start", 12, .25);
        visitor.WaitFor(static () => Robot.IsOn("PlayPage"));
        visitor.Film("enter", 16, .1);
        robot.WaitForBoard();
        visitor.Wait(1);
        visitor.Press("Skip");
        visitor.Wait(1);
        robot.Swipe(new(4, 5), new(4, 6), 0);
        visitor.Film("match", 24, .05);
        robot.WaitForBoard();
        visitor.Press("Pause", 0);
        visitor.Film("popup", 8, .05);
        visitor.Press("Resume", 0);
        visitor.Film("resume", 8, .05);
        robot.Finish();
        visitor.Film("clear", 24, .12);
    }
}
