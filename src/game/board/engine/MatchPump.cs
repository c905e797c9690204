/*
 * Two steps of the board's turn, each of which does its work in Next and returns the pump that
 * runs next. MatchPump returns itself until the board is stable, then scans it once: a match leads
 * to magicScrollPump, none to jamJarPump. MagicScrollPump rolls up struck scrolls if the game
 * manager's flag asks for it and goes on to idlePump. The cells' IsNeedMatchCheck flags limit the
 * scan to cells that still have to be looked at.
 */
using Glintmoor.Game.Boards.Elements;
using Glintmoor.Game.Platform;

namespace Glintmoor.Game.Boards.Engine;

/// Looks once for lines: the kinds are asked from the highest id down, so that the richest shape wins.
public sealed class MatchPump(GameManager gm) : GamePump(gm)
{
    public const float MAX_WAIT_TIME = 5;

    float waitTime;
    bool isLogTriggered;

    public override PUMP_STATE State => PUMP_STATE.MATCH;

    public override GamePump Next()
    {
        // Done on each call, even while the board is still moving.
        for (var i = 0; i < 81; i++)
            if (GM[i].PND is LavaCakePlatePanel tree) tree.SetAvailableDestroy(GM[i].Panel);
        if (!GM.IsAllBoardStable)
        {
            CheckWaitTime();
            return this;
        }
        // Only the time is cleared; isLogTriggered stays, so there's one report at most until
        // ResetPump.
        waitTime = 0;
        if (!MatchAll()) return GM.jamJarPump;
        // Raised after the scan, so all matches found in it are scored with the same combo count.
        GM.IncreaseCombo();
        return GM.magicScrollPump;
    }

    bool MatchAll()
    {
        var matched = false;
        for (var k = GM.PieceTypes.Length - 1; k >= 0; k--)
        {
            var kind = GM.PieceTypes[k];
            if (!kind.hasMatchCondition) continue;
            for (var i = 0; i < 81; i++)
            {
                var cell = GM[i];
                if (!cell.IsNeedMatchCheck) continue;
                if (!cell.IsMatchable)
                {
                    cell.IsNeedMatchCheck = false;
                    continue;
                }
                // The |= always calls Match; a short-circuiting || would skip all matches after
                // the first.
                if (GM.CanBeMatched(cell, cell.ColorIndex, GORV_DIRECTION.NONE))
                    matched |= Match(kind, cell, GM.GetRowMatchableBoards(cell, cell.ColorIndex), GM.GetColMatchableBoards(cell, cell.ColorIndex));
                // Cleared only in the last pass, so a cell that didn't fit a richer kind is still
                // offered to the simpler ones.
                if (k == 0) cell.IsNeedMatchCheck = false;
            }
        }
        return matched;
    }

    /// Resolves one match around the cell, if the shape fits the kind.
    bool Match(PieceDefinition pd, Board bd, List<Board> linkX, List<Board> linkY)
    {
        // Read before pd.Match, which gets the cell by reference and may change it.
        var (before, color) = (bd.PD, bd.ColorIndex);
        List<Board> cages = [.. linkX.FindAll(static b => b.PND is CagePanel), .. linkY.FindAll(static b => b.PND is CagePanel)];
        if (!pd.Match(ref bd, linkX, linkY, out var score)) return false;
        var isNormal = pd is NormalPiece;
        // With a matchScore of 10 and a combo of 3 this adds 30.
        if (isNormal) score += GM.matchScore * GM.ComboCount;
        var isShowEffect = !isNormal && (before is NormalPiece or PenguinPiece);
        var hit = new List<Board> { bd };
        foreach (var cell in linkX.Concat(linkY))
        {
            // Keeps the remaining passes from starting another match at this cell.
            cell.IsNeedMatchCheck = false;
            score += cell.Hit(isByMatch: true, isShowEffect: isShowEffect);
            hit.Add(cell);
        }
        GM.IncreaseScore(score, bd.PT, color);
        GM.SplashHit(hit, color, cages);
        return true;
    }

    void CheckWaitTime()
    {
        if (isLogTriggered) return;
        waitTime += Frame;
        if (waitTime <= MAX_WAIT_TIME) return;
        isLogTriggered = true;
        var busy = GM.Boards.Where(b => !b.IsStable).Select(b => $"{b.PT} {b.State} {b.UnstableCount} {b.PND?.ClassName} {b.PD?.ClassName}");
        Debugger.Assert(false, $"MatchPump.Next() waitTime is Over 5 seconds {string.Join("; ", busy)}");
    }

    public override void ResetPump() => (waitTime, isLogTriggered) = (0, false);
}

/// Rolls up every scroll that was struck, by one cell.
public sealed class MagicScrollPump(GameManager gm) : GamePump(gm)
{
    public override PUMP_STATE State => PUMP_STATE.MAGICSCROLL;

    public override GamePump Next()
    {
        if (GM.isOperateMagicScroll)
        {
            // Distinct keeps an end shared by several struck cells from being destroyed twice, and
            // ToList finishes the search before Destroy changes the panels.
            var ends = GM.GetBoards<MagicScrollPanel>()
                .Where(b => b.Panel.GO?.Get<MagicScroll>() is { IsHit: true, IsScrolled: false })
                .Select(MagicScrollPanel.GetEndPanel).OfType<Board>().Distinct().ToList();
            foreach (var end in ends) end.Panel.Destroy(true, 0);
            GM.isOperateMagicScroll = false;
        }
        return GM.idlePump;
    }

    public override void ResetPump() => GM.isOperateMagicScroll = false;
}
