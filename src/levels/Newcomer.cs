using Glintmoor.Engine;
using Glintmoor.Game.Boards.Engine;

namespace Glintmoor.Levels;

/// <summary>Plays like somebody new to a level: overlooks most moves, and takes the best of those that are left.</summary>
sealed class Newcomer(GameManager gm, int seed) : Solver(gm)
{
    const float seen = .3f;

    readonly SolverIdle eyes = new(gm);
    readonly RandomSource chance = new((ulong)seed);
    readonly List<Board> candidates = new(4);

    public override STATE State => STATE.IDLE;

    public override bool Solve()
    {
        (Board From, Board To, float Value)? best = null;
        for (var i = 0; i < 81; i++)
        {
            var from = GM[i];
            if (!from.IsFilled || !from.IsSwitchable()) continue;
            candidates.Clear();
            GM.AddCandidatesOfMatch(from, candidates);
            foreach (var to in candidates)
            {
                // An overlooked move is still better than none.
                var value = chance.Value < seen ? eyes.GetSwapValue(from, to) : -1 - chance.Value;
                if (best == null || value > best.Value.Value) best = (from, to, value);
            }
        }
        if (best is not { } move) return false;
        GM.DragFromHere(move.From.PT, move.To.PT);
        moveCoordinates.Add((move.To.X, move.To.Y));
        return true;
    }
}
