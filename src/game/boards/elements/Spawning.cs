using Glintmoor.Game.Boards.Engine;

namespace Glintmoor.Game.Boards.Elements;

/// <summary>Counts the moves between the appearances of a kind, and how many may still come this turn.</summary>
sealed class SpawnBudget
{
    int moves, budget;
    bool spawned;

    /// <summary>How many have come since the board last rested.</summary>
    public int Given { get; private set; }

    public void Ready(int perTurn) => (moves, budget, Given, spawned) = (0, Math.Max(1, perTurn), 0, false);

    public void Moved(bool counts)
    {
        if (counts) moves++;
    }

    public void Stable(int perTurn)
    {
        budget = Math.Max(1, perTurn);
        if (spawned) Renew();
    }

    public void Renew() => (moves, Given, spawned) = (0, 0, false);

    /// <summary>Counts a piece that has appeared.</summary>
    public void Count()
    {
        budget--;
        Given++;
        spawned = true;
    }

    /// <summary>
    /// Returns whether one may appear now, and counts it. Below `min` on the board the turn's
    /// budget doesn't matter; a negative `min` means that it always does.
    /// </summary>
    public bool Take(int interval, int count, int min, int max)
    {
        if (moves < interval || count >= Math.Max(1, max) || (min < 0 || count >= Math.Max(1, min)) && budget <= 0) return false;
        Count();
        return true;
    }
}

/// <summary>A piece that appears during play, as its budget allows.</summary>
public abstract class SpawningPiece : PieceDefinition
{
    private protected SpawnBudget Budget { get; } = new();

    protected abstract int PerTurn { get; }
    protected abstract bool CountsMoves { get; }

    protected override void OnEnable()
    {
        GorvRelay.OnGameReady += OnGameReady;
        GorvRelay.OnPlayerMove += OnPlayerMove;
        GorvRelay.OnBoardStable += OnBoardStable;
    }

    protected override void OnDisable()
    {
        GorvRelay.OnGameReady -= OnGameReady;
        GorvRelay.OnPlayerMove -= OnPlayerMove;
        GorvRelay.OnBoardStable -= OnBoardStable;
    }

    void OnGameReady() => Budget.Ready(PerTurn);
    void OnPlayerMove() => Budget.Moved(CountsMoves);
    void OnBoardStable() => Budget.Stable(PerTurn);
}
