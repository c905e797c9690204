using Glintmoor.Engine;
using Glintmoor.Game.Boards.Elements;

namespace Glintmoor.Game.Boards.Engine;

public enum PUMP_STATE
{
    IDLE, WAIT, SHUFFLE, DROP, MATCH, TIMEBOMB, CONVEYOR, PENGUIN_JUMP, PENGUIN_SPAWN,
    CLEAR, FAIL, COLORCHANGER, COOKIECUTTER, MAGICSCROLL, SNOWMAN, JAMJAR, SWITCH,
}

/// <summary>One step of a turn. `Next` is called once a tick and returns the step that comes next, or itself while it isn't finished.</summary>
public abstract class GamePump(GameManager gm)
{
    protected const float Frame = 1f / Clock.TicksPerSecond;

    protected GameManager GM { get; } = gm;
    public abstract PUMP_STATE State { get; }
    public abstract GamePump Next();
    public virtual void ResetPump() { }

    /// <summary>
    /// Ends the turn: returns the step for a won or lost level, or the idle one. If something
    /// still has to fall or match, returns the step that goes on with that.
    /// </summary>
    protected GamePump GetNextPhaseOfEnd()
    {
        if (!GM.IsAllBoardStable) return this;
        if (GM.CollectTreasure()) return GM.dropPump;
        if (GM.State != GORV_GAMESTATE.PLAY || !GM.IsFinishDropAndMatch) return GM.idlePump;
        GorvRelay.FireOnBoardStable();
        GorvRelay.FireOnFinishCombo(GM.ComboCount - 1);
        GM.ComboCount = 1;
        return GM.IsClearedLevel() ? GM.clearPump : GM.IsFailLevel() ? GM.failPump : GM.idlePump;
    }
}

/// <summary>Waits for the player's move, and shows one after a while. If something has to fall or match, returns the step for that.</summary>
public sealed class IdlePump(GameManager gm) : GamePump(gm)
{
    float idleTime;
    bool? hasMove;

    public override PUMP_STATE State => PUMP_STATE.IDLE;

    public override GamePump Next()
    {
        if (GM.State == GORV_GAMESTATE.OVER || !GM.IsAllBoardStable || GM.AwaitsBlow) return this;
        bool drop = false, match = false;
        for (var i = 0; i < 81; i++)
        {
            drop |= GM[i].IsNeedDropCheck;
            match |= GM[i].IsNeedMatchCheck;
        }
        if (drop || match)
        {
            idleTime = GM.suggestionTimer;
            hasMove = null;
        }
        if (GM.isOperateMagicScroll) return GM.magicScrollPump;
        if (drop) return GM.dropPump;
        if (match) return GM.matchPump;
        GM.ComboCount = 1;
        if (GM.State != GORV_GAMESTATE.PLAY) return this;
        if (GM.isSolverMode)
        {
            if (GM.Solve()) return this;
            return GM.IsAllBoardStable ? GM.shufflePump : this;
        }
        return WaitForPlayer();
    }

    GamePump WaitForPlayer()
    {
        // Nothing changes while the board waits, so it's enough to look for moves once.
        hasMove ??= GM.IsSuggestablePieces();
        if (hasMove == false)
        {
            hasMove = null;
            return GM.shufflePump;
        }
        idleTime -= Frame;
        if (idleTime >= 0) return this;
        idleTime = GM.suggestionTimer;
        GM.SuggestSpecialToSpecialPiece();
        return GM.SuggestPiece() ? this : GM.shufflePump;
    }

    public override void ResetPump() => hasMove = null;
}

/// <summary>Waits until two merged special pieces have had their effect.</summary>
public sealed class WaitStablePump(GameManager gm) : GamePump(gm)
{
    float elapsedTime;
    public float MinWaitTime { get; set; }
    public override PUMP_STATE State => PUMP_STATE.WAIT;

    public override GamePump Next()
    {
        elapsedTime += Frame;
        if (elapsedTime <= MinWaitTime || !GM.IsAllBoardStable) return this;
        elapsedTime = 0;
        return GM.idlePump;
    }

    public override void ResetPump() => elapsedTime = 0;
}

public sealed class ShufflePump(GameManager gm) : GamePump(gm)
{
    bool shuffled;
    public override PUMP_STATE State => PUMP_STATE.SHUFFLE;

    public override GamePump Next()
    {
        if (GM.State == GORV_GAMESTATE.SHUFFLE) return this;
        if (shuffled)
        {
            shuffled = false;
            return GM.idlePump;
        }
        shuffled = true;
        GM.Shuffle();
        return this;
    }

    public override void ResetPump() => shuffled = false;
}

public sealed class ClearPump(GameManager gm) : GamePump(gm)
{
    public override PUMP_STATE State => PUMP_STATE.CLEAR;

    public override GamePump Next()
    {
        if (GM.State == GORV_GAMESTATE.OVER) return GM.idlePump;
        if (GM.State == GORV_GAMESTATE.BONUS) return GM.dropPump;
        GM.State = GORV_GAMESTATE.FINAL;
        GM.ClearDecided?.Invoke(Math.Max(0, GM.InitialMoveCount + GM.ExtraMoves - GM.Moves));
        GM.ExecuteBonusTime();
        return GM.dropPump;
    }
}

public sealed class FailPump(GameManager gm) : GamePump(gm)
{
    public override PUMP_STATE State => PUMP_STATE.FAIL;

    public override GamePump Next()
    {
        if (GM.State == GORV_GAMESTATE.OVER) return GM.idlePump;
        if (GM.State == GORV_GAMESTATE.FINAL) return this;
        GM.State = GORV_GAMESTATE.FINAL;
        GM.ExecuteFail();
        return this;
    }
}

/// <summary>Refills the board, one pass a tick, until everything has come to rest.</summary>
public sealed class DropPump(GameManager gm) : GamePump(gm)
{
    public override PUMP_STATE State => PUMP_STATE.DROP;

    public override GamePump Next()
    {
        for (var x = 0; x < GameManager.WIDTH; x++)
            for (var i = x; i < 81; i += GameManager.WIDTH) GM[i].Refill();
        for (var i = 0; i < 81; i++) GM[i].IsStolen = false;
        if (!GM.IsAllBoardStable) return this;
        for (var i = 0; i < 81; i++) GM[i].OnDropFinished();
        if (GM.CollectTreasure()) return this;
        foreach (var cell in GM.Boards)
            if (cell.PND is LargePanel { IsArmedByRefill: true } large) large.SetAvailableDestroy(cell.Panel);
        return GM.matchPump;
    }

    public override void ResetPump()
    {
        if (Board.GetSpawnableTopBoards(GM).Count == 0)
            Platform.Debugger.Assert(false, $"LevelNumber : {GM.CurrentLevel?.GlobalIndex} spawnableTopBoards count error");
    }
}
