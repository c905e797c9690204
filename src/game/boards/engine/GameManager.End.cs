using Glintmoor.Engine;
using Glintmoor.Game.Boards.Elements;

namespace Glintmoor.Game.Boards.Engine;

/// <summary>How a level ends: lost, or won with the bonus of the moves that are left.</summary>
public sealed partial class GameManager
{
    int startRemainMove;

    /// <summary>Moves left when bonus time began.</summary>
    public int modMoves => startRemainMove;

    /// <summary>`ExplodedBomb` alone doesn't lose the level: a match that a belt or a switch caused may have cleared the bomb since.</summary>
    public bool IsFailLevel() => IsOverTimeOrMove() || ExplodedBomb && DidGameOverByTimeBomb();
    public bool IsOverTimeOrMove() => Definition.isTimerGame ? PlayTime >= GivenTime : Moves >= AllowedMoves;

    /// <summary>Whether a time bomb that has run out is still on the board.</summary>
    public bool DidGameOverByTimeBomb()
    {
        foreach (var cell in boards)
            if (cell.PD is TimeBombPiece && cell.Piece!.FallBackTime < 1) return true;
        return false;
    }

    public void AddExtraMoves(int addMoves)
    {
        ExtraMoves += addMoves;
        GorvRelay.FireOnChangeRemainMove(RemainMoves);
    }

    public void AddExtraTimes(float addTimes)
    {
        ExtraTimes += addTimes;
        GorvRelay.FireOnChangeRemainTime(Math.Max(0, GivenTime - PlayTime));
    }

    /// <summary>Counts a second of a level with a time limit.</summary>
    public void Timer()
    {
        if (State == GORV_GAMESTATE.PAUSE) return;
        PlayTime++;
        GorvRelay.FireOnChangeRemainTime(Math.Max(0, GivenTime - PlayTime));
    }

    /// <summary>Called when the goals are met, with the number of moves left.</summary>
    public Action<int>? ClearDecided { get; set; }

    public void ExecuteFail()
    {
        if (IsOverTimeOrMove())
        {
            StartRoutine(EndLater());
            return;
        }
        if (!ExplodedBomb) return;
        foreach (var bomb in GetPieces<TimeBombPiece>())
            if (bomb.FallBackTime < 1) bomb.GO?.Get<TimeBomb>()?.LargeExplosion();
        EndGame(GAMEOVER_REASON.TIMEBOMB, false, 0);
    }

    IEnumerator<object?> EndLater()
    {
        yield return WaitCache.WaitForSeconds(.5f);
        EndGame(GAMEOVER_REASON.MOVE, false, 0);
    }

    // ---- Bonus time ----

    public void ExecuteBonusTime()
    {
        StopSuggestSpecialToSpecialPiece();
        Score = Math.Max(score, FirstStar);
        if (isSolverMode ? !SolverPlaysBonus : IsRecorded?.Invoke() == true) EndGame(GAMEOVER_REASON.NONE, true, 3);
        else StartRoutine(RunBonus());
    }

    /// <summary>Whether the automatic player goes through bonus time, too. Set where levels are measured by their scores.</summary>
    public bool SolverPlaysBonus { get; set; }

    int FirstStar => Definition.scoreToReach?.FirstOrDefault() ?? 0;

    IEnumerator<object?> RunBonus()
    {
        yield return WaitCache.WaitForSeconds(.5f);
        State = GORV_GAMESTATE.BONUS;
        var hasBonus = ExistBonusTime();
        GorvRelay.FireOnGoalsMet();
        Display?.OnStartClearRibbon();
        yield return WaitCache.WaitForSeconds(2);
        if (hasBonus)
        {
            GorvRelay.FireOnStartBonus();
            startRemainMove = RemainMoves;
            while (Definition.isTimerGame ? GivenTime > PlayTime : Moves < AllowedMoves)
            {
                if (ConvertNormalToSpecial()) yield return WaitCache.WaitForSeconds(.15f);
                else yield return SetOffSpecials();
                if (Definition.isTimerGame)
                {
                    PlayTime += timesPerBonus;
                    GorvRelay.FireOnChangeRemainTime(Math.Max(0, GivenTime - PlayTime));
                }
                else Moves += movesPerBonus;
            }
        }
        yield return SetOffSpecials();
        while (!IsFinishDropAndMatch) yield return WaitCache.WaitForSeconds(1);
        Score = Math.Max(score, FirstStar);
        EndGame(GAMEOVER_REASON.NONE, true, GetStarGrade());
    }

    // Destroys all special pieces one after the other, each when the board has settled.
    IEnumerator<object?> SetOffSpecials()
    {
        while (GetDestroyableSpecialPiece() is { } cell)
        {
            cell.Hit();
            yield return WaitCache.WaitForSeconds(.15f);
            while (!IsFinishDropAndMatch) yield return null;
        }
    }

    /// <summary>Turns a random jewel into a line piece.</summary>
    public bool ConvertNormalToSpecial()
    {
        if (GetBonusTargetBoard() is not { } cell) return false;
        var before = Charge.LookOf(cell.Piece!);
        cell.ResetPiece(VoskTool.Rand(0, 2) == 0 ? GetPieceType<HorizontalPiece>() : GetPieceType<VerticalPiece>(), cell.ColorIndex);
        IncreaseScore(bonusScore, cell.PT, 6);
        // A picture of the move flies to the jewel first, which keeps its old look until then.
        Display?.ShowBonusMove(cell.Position);
        Charge.Turn(cell.Piece!, before, EffectManager.CometSeconds, Notes.Up((startRemainMove - RemainMoves) % 11 - 5));
        var (place, color) = (cell.Position, cell.ColorIndex);
        Later(EffectManager.CometSeconds, () =>
        {
            EffectManager.ShowRainbowEffect(place, color);
            VoskSoundHelper.Play("change_block", .5f);
        });
        return true;
    }

    Board? GetBonusTargetBoard()
    {
        var candidates = Array.FindAll(boards, b => b.PD is NormalPiece && b.IsStable && b.Panel.IsDestroyablePiece());
        return candidates.Length == 0 ? null : candidates[VoskTool.Rand(0, candidates.Length)];
    }

    Board? GetDestroyableSpecialPiece() => Array.Find(boards, static b => b.PD is SpecialPiece && b.Panel.IsDestroyablePiece());

    public bool ExistBonusTime() =>
        (Definition.isTimerGame ? GivenTime > PlayTime : Moves < AllowedMoves) || GetDestroyableSpecialPiece() != null;

    /// <summary>Skips bonus time. It's still played to its end, unseen, so that a player who skips it loses no star.</summary>
    public void StopBonusTime()
    {
        if (State == GORV_GAMESTATE.BONUS) PlayOut();
    }

    /// <summary>Brings a level whose goals are met to its end at once.</summary>
    public void PlayOut() => World.RunAhead(() => State == GORV_GAMESTATE.OVER || IsPlayersTurn);
}
