using System.Numerics;
using Glintmoor.Engine;
using Glintmoor.Game.Boards.Elements;
using Glintmoor.Game.Data;

namespace Glintmoor.Game.Boards.Engine;

/// <summary>Finds moves, shows one to a player who waits, and shuffles the board when there is none.</summary>
public sealed partial class GameManager
{
    const int mostDeals = 1000;

    // The kinds whose matches are hinted, the best first.
    static readonly int[] hintOrder = [PieceIds.Rainbow, PieceIds.Bomb, PieceIds.Column, PieceIds.Row, PieceIds.Jewel];

    static readonly (GORV_DIRECTION Way, GORV_DIRECTION Back)[] sides =
    [
        (GORV_DIRECTION.UP, GORV_DIRECTION.DOWN), (GORV_DIRECTION.DOWN, GORV_DIRECTION.UP),
        (GORV_DIRECTION.LEFT, GORV_DIRECTION.RIGHT), (GORV_DIRECTION.RIGHT, GORV_DIRECTION.LEFT),
    ];

    static readonly (GORV_DIRECTION Way, GORV_DIRECTION Back)[] bestSwapOrder = [sides[1], sides[0], sides[3], sides[2]];

    List<GamePiece>? suggestedPieces;
    SceneObject? suggestedSpecialPiece;
    (Board First, Board Second) suggestedPair;
    int movesAtDeal = -1;

    /// <summary>The neighbours with which the cell can be swapped or merged to make something happen.</summary>
    public void AddCandidatesOfMatch(Board bd, List<Board> into)
    {
        if (bd.IsMatchable)
        {
            if (!bd.IsSwitchable()) return;
            foreach (var (way, back) in sides)
                if (IsMatchableBoardByColor(bd[way], bd.ColorIndex, back)) into.Add(bd[way]!);
            if (into.Count > 0) return;
        }
        if (!bd.IsFilled) return;
        foreach (var (way, _) in sides)
            if (IsCombinable(bd, bd[way])) into.Add(bd[way]!);
    }

    public bool IsSuggestablePieces()
    {
        foreach (var cell in boards)
        {
            if (!cell.IsFilled || !cell.IsSwitchable()) continue;
            var matchable = cell.IsMatchable;
            foreach (var (way, back) in sides)
                if (matchable && IsMatchableBoardByColor(cell[way], cell.ColorIndex, back) || IsCombinable(cell, cell[way])) return true;
        }
        return false;
    }

    // The largest lines that a swap of the cell with one neighbour would build.
    (List<Board> Row, List<Board> Col) GetCandidatesOfMatch2(Board bd)
    {
        (List<Board> Row, List<Board> Col) best = (none, none);
        if (!bd.IsFilled || !bd.IsSwitchable()) return best;
        foreach (var (way, back) in bestSwapOrder)
        {
            if (bd[way] is not { IsFilled: true } near || !near.IsSwitchable()) continue;
            var row = GetRowMatchableBoards(near, bd.ColorIndex, back);
            var col = GetColMatchableBoards(near, bd.ColorIndex, back);
            if (row.Count + col.Count > best.Row.Count + best.Col.Count) best = (row, col);
        }
        return best;
    }

    /// <summary>The cells of the best move: those of the line that it completes and the one to move, or two pieces to merge. Empty without a move.</summary>
    public List<Board> GetBigSuggestablePieces()
    {
        var swaps = boards.Where(b => b.IsMatchable)
            .Select(b => (Cell: b, Lines: GetCandidatesOfMatch2(b)))
            .Where(s => s.Lines.Row.Count + s.Lines.Col.Count > 0)
            .ToList();
        foreach (var kind in hintOrder)
            foreach (var (cell, lines) in swaps)
                if (PieceTypes[kind].GetMatchedBoards(lines.Row, lines.Col) is { Count: > 0 } taken) return [.. taken, cell];
        foreach (var cell in boards)
            foreach (var (way, _) in sides)
                if (IsCombinable(cell, cell[way])) return [cell, cell[way]!];
        return [];
    }

    /// <summary>Lets the pieces of a possible move pulse. Returns false if there's no move.</summary>
    public bool SuggestPiece()
    {
        var pieces = GetBigSuggestablePieces().Select(b => b.Piece).OfType<GamePiece>().ToList();
        if (pieces.Count == 0) return false;
        if (suggestedPieces?.Count == pieces.Count && pieces.All(suggestedPieces.Contains)) return true;
        StopSuggestPiece();
        suggestedPieces = pieces;
        if (isSolverMode) return true;
        foreach (var piece in pieces)
        {
            piece.RestoreSize();
            piece.GO?.ScaleTo(piece.GO.Scale * 1.2f, .7).SetEase(Ease.InOutSine).SetLoops(-1, LoopKind.BackAndForth);
        }
        return true;
    }

    public void StopSuggestPiece()
    {
        if (suggestedPieces == null) return;
        foreach (var piece in suggestedPieces)
        {
            if (piece.GO is not { } view) continue;
            Tweens.Current.KillTarget(view);
            piece.RestoreSize();
        }
        suggestedPieces = null;
    }

    /// <summary>Marks two neighbouring specials that could be merged.</summary>
    public void SuggestSpecialToSpecialPiece()
    {
        if (isSolverMode) return;
        var pair = (from cell in boards
                    where IsSpecial(cell)
                    from near in new[] { cell.Right, cell.Top }.OfType<Board>()
                    where IsSpecial(near)
                    select (First: cell, Second: near)).FirstOrDefault();
        if (pair.First == null || suggestedSpecialPiece != null && suggestedPair == pair) return;
        StopSuggestSpecialToSpecialPiece();
        suggestedPair = pair;
        suggestedSpecialPiece = Pool.GetItem("SpecialMatchNoticeEffect", Object);
        suggestedSpecialPiece?.Get<SpecialMatchNoticeEffect>()?.Apply(pair.First.LocalPosition, pair.Second == pair.First.Right);
    }

    static bool IsSpecial(Board cell) => cell.PD is SpecialPiece && cell.IsStable && cell.IsSwitchable();

    // Removes the mark once one of the two specials is gone, which boosters, belts and shuffles can cause as well as moves.
    void WatchSuggestedPair()
    {
        if (suggestedSpecialPiece != null && !(IsSpecial(suggestedPair.First) && IsSpecial(suggestedPair.Second)))
            StopSuggestSpecialToSpecialPiece();
    }

    public void StopSuggestSpecialToSpecialPiece()
    {
        if (suggestedSpecialPiece == null) return;
        Pool.Abandon(suggestedSpecialPiece);
        suggestedSpecialPiece = null;
    }

    // ---- Shuffle ----

    public void Shuffle() => StartRoutine(CoShuffle());

    IEnumerator<object?> CoShuffle()
    {
        State = GORV_GAMESTATE.SHUFFLE;
        useSolverShuffleCount++;
        Display?.PlayShuffleText();
        yield return WaitCache.WaitForSeconds(.2f);
        VoskSoundHelper.Play("shuffle");
        GorvRelay.FireOnShuffle();
        var cells = IsSuggestablePieces() ? none : [.. boards.Where(b => b.PD is { isMatchable: true, ignoreShuffle: false })];
        var hasMove = cells == none || Deal(cells);
        var dealt = cells.ConvertAll(static b => b.ColorIndex);
        Whirl.Show(cells, .5f);
        for (var frame = 0; frame < 10; frame++)
        {
            foreach (var cell in cells) cell.ResetPiece(Normal, GetRandomColorIndex(-1));
            yield return WaitCache.WaitForSeconds(.05f);
        }
        if (!hasMove)
        {
            EndGame(GAMEOVER_REASON.NO_MORE_TO_MATCH, false, 0);
            yield break;
        }
        for (var i = 0; i < cells.Count; i++) cells[i].ResetPiece(Normal, dealt[i]);
        State = GORV_GAMESTATE.PLAY;
    }

    // Gives the cells new colours that leave the player a move. Returns false if it finds none.
    bool Deal(List<Board> cells)
    {
        // A line in the new colours matches at once, and may destroy the only move. So the second shuffle in a row allows no lines.
        var mustStandStill = movesAtDeal == Moves;
        movesAtDeal = Moves;
        for (var deal = 0; cells.Count > 0 && deal < mostDeals; deal++)
        {
            // The bag's colours repeat in the same order, so it's shuffled again. Otherwise the same few boards would come again and again.
            if (deal > 0 || mustStandStill) GetColorIndices();
            foreach (var cell in cells) cell.Piece!.ColorIndex = GetRandomColorIndex(-1);
            if (!IsSuggestablePieces()) continue;
            if (!mustStandStill || !cells.Exists(b => b.IsMatchable && CanBeMatched(b, b.ColorIndex, GORV_DIRECTION.NONE))) return true;
        }
        return false;
    }

    /// <summary>Pushes the pieces around a place outwards and lets them fall back.</summary>
    public void ShootShockWave(Point pt, float radius, float force, double duration)
    {
        var center = this[pt]!;
        var (rise, back) = (duration * .2, duration * .8);
        foreach (var cell in center.GetBoardsFromRadius(radius))
        {
            if (cell.Piece is not { IsStable: true, GO: { } view } || Tweens.Current.IsRunning(view.Id + 1)) continue;
            var near = (radius - Vector2.Distance(cell.Position, center.Position)) / radius;
            near *= near;
            var push = (cell.Position - center.Position) * force * near;
            TweenVerbs.Sequence(view).AppendInterval(rise * (1 - near))
                .Append(view.MoveWorldTo(cell.Position + push, rise).SetEase(Ease.OutCubic))
                .Append(view.MoveWorldTo(cell.Position, back).SetEase(Ease.InCubic)).SetId(view.Id + 1);
        }
    }
}
