/*
 * Opens each listed level in turn, goes through its lesson with the robot, makes two moves and
 * takes a picture. The robot starts inside a level, and each round ends inside one, so Leave can
 * open every round by quitting to the lobby.
 */
using Glintmoor.Game.Data;
using Glintmoor.Game.Session.Play;

namespace Glintmoor.Tour;

/// <summary>What lessons explain in later levels, and the boards on which they come.</summary>
static class LessonStops
{
    static readonly int[] levels = [13, 16, 21, 31, 41, 51, 61, 81, 100];

    [Stop("lessons", 32)]
    static void Lessons(Visitor visitor)
    {
        var robot = Robot.InLevel(visitor);
        foreach (var level in levels)
        {
            Leave(visitor);
            // Levels count from 1 and the array from 0, so level 13 is read at index 12.
            visitor.Run(() => PageManager.Change("PlayPage", new PlayPage.Parameter(Root.Data!.themes[0].levels![level - 1])));
            visitor.UntilAt("PlayPage");
            robot.WaitForBoard();
            visitor.Wait(.5);
            robot.Learn($"{level:00}");
            for (var i = 0; i < 2; i++) robot.Move();
            visitor.Photograph($"{level:00}-play");
            robot.WaitForBoard();
        }
    }

    static void Leave(Visitor visitor)
    {
        visitor.Wait(.3);
        visitor.Press("Pause");
        visitor.Wait(.6);
        visitor.Press("Quit");
        visitor.Wait(.6);
        visitor.Press("Exit");
        // Quitting may bring up FailPopup or lead straight to the lobby, so either one ends the
        // wait.
        visitor.WaitFor(static () => Robot.IsOpen("FailPopup") || Robot.IsOn("LevelPage"));
        if (visitor.Run(static () => Robot.IsOpen("FailPopup"))) visitor.Press("Close");
        visitor.UntilAt("LevelPage");
    }
}
