/*
 * Runs the matching step of the board's pump chain, in which Next returns the pump to run next, or
 * itself to be called again. MatchPump waits until the board is stable and then resolves what it
 * finds in one pass. With no match it goes on to the jam jars; after a match it raises the combo
 * and goes on to MagicScrollPump, which rolls up struck scrolls and hands over to the idle pump.
 */
using Glintmoor.Game.Boards.Elements;

namespace Glintmoor.Game.Boards.Engine;

/// <summary>Finds and resolves all matches. Kinds are tried from the highest id down, so that a match makes the best special piece it can.</summary>
public sealed class MatchPump(GameManager gm) : GamePump(gm)
{
    public const float MAX_WAIT_TIME = 5;

    // Cells of the match that is being resolved. Kept, so that no match needs new lists.
    readonly List<Board> row = [], column = [], cages = [], hit = [];
    float waitTime;
    /// <summary>
    /// Set once the warning is out and cleared only by ResetPump, so a stuck board is reported once
    /// and not on every call.
    /// </summary>
    bool isLogTriggered;

    public override PUMP_STATE State => PUMP_STATE.MATCH;

    public override GamePump Next()
    {
        for (var i = 0; i < 81; i++)
            if (GM[i].PND is LavaCakePlatePanel tree) tree.SetAvailableDestroy(GM[i].Panel);
        if (!GM.IsAllBoardStable)
        {
            CheckWaitTime();
            return this;
        }
        // Only an unbroken wait counts towards the limit: one stable call starts it again from
        // zero.
        waitTime = 0;
        if (!MatchAll()) return GM.jamJarPump;
        GM.IncreaseCombo();
        return GM.magicScrollPump;
    }

    /// <summary>
    /// Works in two passes. The first drops the check flag of cells that can't match and notes
    /// whether any are left; the second tries each kind of piece on the cells that still carry the
    /// flag. A cell used up by a higher kind loses its flag in Match, so a lower kind doesn't start
    /// from it again.
    /// </summary>
    bool MatchAll()
    {
        var matched = false;
        var inLine = 0;
        for (var i = 0; i < 81; i++)
        {
            var cell = GM[i];
            if (!cell.IsNeedMatchCheck) continue;
            if (cell.IsMatchable && GM.CanBeMatched(cell, cell.ColorIndex, GORV_DIRECTION.NONE)) inLine++;
            else cell.IsNeedMatchCheck = false;
        }
        // With inLine at zero the costly search by kind is skipped altogether.
        for (var k = GM.PieceTypes.Length - 1; inLine > 0 && k >= 0; k--)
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
                row.Clear();
                column.Clear();
                GM.AddRow(cell, cell.ColorIndex, GORV_DIRECTION.NONE, row);
                GM.AddColumn(cell, cell.ColorIndex, GORV_DIRECTION.NONE, column);
                if (row.Count + column.Count > 0) matched |= Match(kind, cell, row, column);
                // Index 0 is the last kind to be tried, so the cell is done here whether it
                // matched or not.
                if (k == 0) cell.IsNeedMatchCheck = false;
            }
        }
        return matched;
    }

    // Resolves one match around the cell, if the shape fits the kind.
    bool Match(PieceDefinition pd, Board bd, List<Board> linkX, List<Board> linkY)
    {
        // Read before pd.Match, which gets the cell by reference and may change it. The effect,
        // the score and the splash need the old piece and colour.
        var (before, color) = (bd.PD, bd.ColorIndex);
        cages.Clear();
        foreach (var cell in linkX)
            if (cell.PND is CagePanel) cages.Add(cell);
        foreach (var cell in linkY)
            if (cell.PND is CagePanel) cages.Add(cell);
        if (!pd.Match(ref bd, linkX, linkY, out var score)) return false;
        var isNormal = pd is NormalPiece;
        // Next raises the combo only after the whole pass, so matches of one pass share the
        // factor. At a ComboCount of 3, a normal match adds three times matchScore.
        if (isNormal) score += GM.matchScore * GM.ComboCount;
        var isShowEffect = !isNormal && (before is NormalPiece or PenguinPiece);
        hit.Clear();
        hit.Add(bd);
        hit.AddRange(linkX);
        hit.AddRange(linkY);
        // Starts at 1 because hit[0] is the cell of the match itself; it's handed to SplashHit but
        // isn't hit here.
        for (var i = 1; i < hit.Count; i++)
        {
            hit[i].IsNeedMatchCheck = false;
            score += hit[i].Hit(isByMatch: true, isShowEffect: isShowEffect);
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
        var busy = GM.Boards.Where(b => !b.IsStable)
            .Select(b => $"{b.PT} {b.State} {b.UnstableCount} {b.PND?.ClassName} {b.PD?.ClassName}");
        Debugger.Assert(false, $"MatchPump.Next() waitTime is Over 5 seconds {string.Join("; ", busy)}");
    }

    public override void ResetPump() => (waitTime, isLogTriggered) = (0, false);
}

/// <summary>Rolls up every scroll that was struck, by one cell.</summary>
public sealed class MagicScrollPump(GameManager gm) : GamePump(gm)
{
    public override PUMP_STATE State => PUMP_STATE.MAGICSCROLL;

    public override GamePump Next()
    {
        if (GM.isOperateMagicScroll)
        {
            // Several struck cells can lead to the same end, hence Distinct. ToList finishes the
            // search before Destroy begins to change the panels.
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
