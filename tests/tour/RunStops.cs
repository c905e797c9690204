using Glintmoor.Game.Devtools.Solver;

namespace Glintmoor.Tour;

/// Levels that play by themselves.
static class RunStops
{
    [Stop("play", 92)]
    static void Play(Visitor visitor)
    {
        StoreStops.InLobby(visitor, 30);
        StoreStops.SendGreetingsAway(visitor);
        visitor.World.Run(static () =>
        {
            SolverHandler.Init();
            SolverManager.Instance.StartSolver(new("tour", "21,22", false, 0, false, 1, 1));
        });
        visitor.WaitFor(static () => Robot.IsOn("PlayPage"));
        visitor.Wait(5);
        visitor.Photograph();
        visitor.WaitFor(static () => !SolverManager.Instance.IsActive, 900);
    }
}
