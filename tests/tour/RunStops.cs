using Glintmoor.Engine;
using Glintmoor.Engine.Ui;
using Glintmoor.Game.Devtools.Solver;

namespace Glintmoor.Tour;

/// <summary>Levels that play by themselves, begun from the developers' pad.</summary>
static class RunStops
{
    [Stop("play", 92, "--developer")]
    static void Play(Visitor visitor)
    {
        PadStops.InLobby(visitor, 30);
        visitor.Hold(Input.SecondaryButton, .6);
        visitor.Press("SolverTab");
        var levels = (TextField)visitor.Find("LevelsField")!;
        visitor.Run(() => levels.Text = "21,22");
        visitor.Press("Solve");
        visitor.UntilAt("PlayPage");
        visitor.Wait(5);
        visitor.Photograph("pad");
        visitor.Press("ClosePad");
        visitor.Photograph();
        visitor.WaitFor(static () => !SolverManager.Instance.IsActive && Robot.IsOn("LevelPage"), 900);
    }
}
