/*
 * Builds the start position from a level's flat arrays, and keeps the portal pairs and goal
 * markers that go with it. `SetupBoard` sets each cell's panel before its piece, then links
 * portals and marks goal cells, and at last recolours jewels so that nothing matches by itself and
 * the player has a move. `fixedDict` carries the limits for that last step: a cell missing from it
 * is free, false keeps the kind of piece, and true keeps the colour as well.
 */
using Glintmoor.Engine;
using Glintmoor.Game.Boards.Elements;
using Glintmoor.Game.Data;

namespace Glintmoor.Game.Boards.Engine;

/// <summary>Fills the board with a level's panels and pieces.</summary>
public sealed partial class GameManager
{
    /// <summary>
    /// Maps each exit to its entry. An exit without an entry is left out.
    /// </summary>
    readonly Dictionary<Board, Board> portalDict = [];
    readonly List<SceneObject> triangles = [];

    void SetupBoard(Level.GameData level)
    {
        var outline = new List<Point>();
        // Cells whose kind of piece is given by the level. True means that the colour is, too, so it mustn't change either.
        var fixedDict = new Dictionary<Board, bool>();
        // Drawn once, so that all pieces with colour code 7 share a colour.
        var setupColor = colorIndices[VoskTool.Rand(0, colorIndices.Count)];
        foreach (var cell in boards) cell.ResetBoard();
        for (var i = 0; i < boards.Length; i++)
        {
            // The level's arrays begin with the top row, but y counts from the bottom: 0 is cell
            // (0, 8), and 49 is (4, 3).
            var cell = this[i % 9, 8 - i / 9]!;
            SetupCell(level, i, cell, setupColor, fixedDict);
            // The frame surrounds all cells with a floor.
            if (cell.PND is { hasDefaultPanel: true }) outline.Add(cell.PT);
        }
        UpdatePortals();
        Bound?.SetBlockPositions(outline);
        // Runs for every level, or the markers of the last one would stay.
        ClearTreasureGoal();
        if (level.isCollectSinkerGame) UpdateTreasureGoal();
        EliminateStartMatch(fixedDict);
        GiveFirstMove(fixedDict);
    }

    void SetupCell(Level.GameData level, int i, Board cell, int setupColor, Dictionary<Board, bool> fixedDict)
    {
        var (pd, pnd, code) = (PieceTypes[level.pieces![i]], PanelTypes[level.panels![i]], level.colors![i]);
        cell.OriginalColor = code;
        var bagColor = GetRandomColorIndex(-1);
        cell.ResetConveyor(level.conveyorInfos![i]);
        // Taken as it is, while strengths lose 1: `ShadedCount` adds 1 per cell, so -1 counts as
        // no layer.
        cell.ShadedDurability = level.backlayers![i];
        if (level.portalTypes?[i] > 0 && level.portalIndices?[i] > 0)
            cell.SetupPortal((PORTAL_TYPE)level.portalTypes[i], level.portalIndices[i]);
        SetupPanel(level, i, cell, pnd, code);
        // Asks the panel that was just set, so `SetupPanel` has to come first.
        if (!cell.Panel.IsFillable()) return;
        if (level.startPieces?[i] == false)
        {
            cell.IsNeedDropCheck = true;
            return;
        }
        // Code 3 gives colour 2, and 0 or less gives the random one.
        var color = code switch { <= 0 => bagColor, 7 => setupColor, _ => code - 1 };
        if (pd is NormalPiece)
        {
            cell.ResetPiece(Normal, color);
            if (code >= 1) fixedDict[cell] = true;
            return;
        }
        cell.ResetPiece(pd, pd.isMatchable ? color : 0);
        if (pd is TimeBombPiece) cell.Piece!.FallBackTime = TimeOf(level, i);
        // A matchable special piece with code 0 gets false, so `ReplaceMatch` may change its
        // colour but keeps its kind.
        fixedDict[cell] = code >= 1 || !pd.isMatchable;
    }

    static int TimeOf(Level.GameData level, int i) => level.fallBackTime?[i] is > 0 and var own ? own : level.defaultFallBackTime;

    void SetupPanel(Level.GameData level, int i, Board cell, PanelDefinition pnd, int code)
    {
        var info = pnd.ConvertToPanelInfo(level.panelInfos![i]);
        var color = code - 1;
        var durability = level.strengths![i] - 1;
        // Code 0 would leave -1, so a panel that needs a colour draws one.
        if (pnd.hasColor && code == 0) color = colorIndices[VoskTool.Rand(0, colorIndices.Count)];
        if (pnd is WaitingPanel or MagicScrollPanel) durability = 0;
        if (pnd is MagicScrollPanel) info = level.magicScrollInfos?[i] ?? "";
        cell.ResetPanel(pnd, durability, info, color);
    }

    // ---- What would go off by itself ----

    // Gives the free jewels new colours until the player has a move, so that no level begins with a shuffle.
    void GiveFirstMove(Dictionary<Board, bool> fixedDict)
    {
        const int most = 20;
        for (var deal = 0; deal < most && !IsSuggestablePieces(); deal++)
        {
            foreach (var cell in boards)
                if (cell.PD is NormalPiece && !fixedDict.ContainsKey(cell)) cell.ResetPiece(Normal, GetRandomColorIndex(-1));
            // The new colours may form lines, which must go before the next look for a move.
            EliminateStartMatch(fixedDict);
        }
    }

    void EliminateStartMatch(Dictionary<Board, bool> fixedDict)
    {
        // Each pass changes one cell at most and then starts over, as the new colour may complete
        // a line with cells already checked.
        for (var tries = 0; tries < 10_000; tries++)
            if (!FindMatchAndReplace(fixedDict)) return;
        Log.Error("Failed to eliminate pre-start match.");
    }

    bool FindMatchAndReplace(Dictionary<Board, bool> fixedDict)
    {
        foreach (var cell in boards)
            if (ReplaceMatch(cell, fixedDict)) return true;
        return false;
    }

    bool ReplaceMatch(Board bd, Dictionary<Board, bool> fixedDict)
    {
        if (!bd.IsMatchable || fixedDict.TryGetValue(bd, out var isFixed) && isFixed) return false;
        var color = bd.ColorIndex;
        if (!CanBeMatched(bd, color, GORV_DIRECTION.NONE) && !IsAwaited(bd)) return false;
        var next = GetRandomColorIndex(color);
        // Nothing would change, and returning true would only bring the search back to this cell.
        if (next == color) return false;
        if (!fixedDict.ContainsKey(bd))
        {
            bd.ResetPiece(Normal, next);
            return true;
        }
        var kind = bd.PD!;
        bd.ResetPiece(kind, next);
        // Reverses the index used in `SetupBoard`: cell (4, 3) gives 5 * 9 + 4 = 49.
        if (kind is TimeBombPiece) bd.Piece!.FallBackTime = TimeOf(Definition, (8 - bd.Y) * 9 + bd.X);
        return true;
    }

    // Whether a case or mould right below would take the jewel before the player's first move.
    static bool IsAwaited(Board bd) =>
        bd.PD is NormalPiece && bd.Bottom is { PND: WaitingPanel } below && below.Panel.ColorIndex == bd.ColorIndex;

    // ---- Portals and goal cells ----

    void UpdatePortals()
    {
        portalDict.Clear();
        foreach (var exit in boards)
        {
            if (exit.PortalType != PORTAL_TYPE.OUT) continue;
            var entry = Array.Find(boards, b => b.PortalType == PORTAL_TYPE.IN && b.PortalIndex == exit.PortalIndex);
            if (entry != null) portalDict[exit] = entry;
        }
    }

    public Board? GetPortalOfTheOtherSide(Board bd)
    {
        // The key is the exit, so an entry has to be searched for among the values.
        if (portalDict.TryGetValue(bd, out var entry)) return entry;
        foreach (var (exit, from) in portalDict)
            if (from == bd) return exit;
        return null;
    }

    void UpdateTreasureGoal()
    {
        foreach (var cell in GoalCells())
        {
            var marker = Pool.GetItem("Triangle", Object);
            if (marker == null) continue;
            marker.Position = cell.LocalPosition - new System.Numerics.Vector2(0, Size / 2);
            marker.Z = -10;
            triangles.Add(marker);
        }
    }

    void ClearTreasureGoal()
    {
        foreach (var marker in triangles) Pool.AbandonImmediate(marker);
        triangles.Clear();
    }

    /// <summary>Whether keys leave the board at this cell.</summary>
    public bool IsWayOut(Point place) => GoalCells().Any(cell => cell.PT == place);

    IEnumerable<Board> GoalCells()
    {
        // Holds pairs of x and y: [0, 0, 4, 0] gives (0, 0) and (4, 0). An unpaired last number is
        // ignored, and places outside the grid are skipped.
        var goal = Definition.sinkerGoal ?? [];
        for (var i = 0; i + 1 < goal.Length; i += 2)
            if (this[goal[i], goal[i + 1]] is { } cell) yield return cell;
    }
}
