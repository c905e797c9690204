/*
 * Runs the mechanisms that act between matches, as a chain of pumps: jam jars, cookie cutters and
 * then, only after a player's move, time bombs, smoke, colour changers, switches, rising penguins
 * and the spawning of new ones. Next returns the following pump, or the pump itself while it has
 * to wait. Pumps that animate count their running animations and keep a flag for having acted, so
 * that they start once, wait for the count to reach zero and then pass on. ResetPump must run
 * before play, since it collects the jars, cutters and switches from the board.
 */
using System.Numerics;
using Glintmoor.Engine;
using Glintmoor.Game.Boards.Elements;

namespace Glintmoor.Game.Boards.Engine;

/// <summary>Jewel cases take a piece of their colour from above; a full one bursts.</summary>
public sealed class JamJarPump(GameManager gm) : GamePump(gm)
{
    /// <summary>
    /// Jars that can still take pieces. Explode removes a full one, so it can't burst twice.
    /// </summary>
    readonly List<Board> jamjars = [];
    /// <summary>
    /// True from the start of a burst until its callback; Next stays on this pump for that time, so
    /// jars burst one after another.
    /// </summary>
    bool exploded;

    public override PUMP_STATE State => PUMP_STATE.JAMJAR;

    static JamJar? ViewOf(Board cell) => cell.Panel.GO?.Get<JamJar>();

    public override GamePump Next()
    {
        if (exploded || Explode()) return this;
        if (jamjars.Count == 0) return GM.cookieCutterPump;
        var took = false;
        foreach (var jar in jamjars)
        {
            // A jar takes only a resting normal piece that its panel lets go. Others are left for
            // a later call.
            if (jar.Top is not { PD: NormalPiece, IsStable: true } top || !top.Panel.IsDestroyablePiece()) continue;
            if (top.Piece!.GO == null || top.ColorIndex != jar.Panel.ColorIndex || ViewOf(jar) is not { } view) continue;
            // Counted down at once, while the picture changes only after the flight. A jar that
            // goes from 1 to 0 here is found by Explode on the next visit.
            view.Durability--;
            Move(jar, top, view);
            took = true;
        }
        // A taken piece leaves a gap, so dropping comes before the cookie cutters.
        return took ? GM.dropPump : GM.cookieCutterPump;
    }

    bool Explode()
    {
        // A jar without a view doesn't fit the pattern and is passed over.
        if (jamjars.Find(j => ViewOf(j) is { Durability: <= 0 }) is not { } full) return false;
        exploded = true;
        jamjars.Remove(full);
        // The panel is destroyed and turned into a basic one only in the callback, after the
        // burst. Until then the cell keeps its jar.
        GM.GetPanelType<JamJarPanel>().DestroyPanel(full.Panel, () =>
        {
            exploded = false;
            full.Panel.Durability = -1;
            full.Panel.Destroy(true, -1);
            full.Panel.ConvertBasicPanel();
        });
        return true;
    }

    void Move(Board jar, Board top, JamJar view)
    {
        const double time = .3;
        var piece = top.Piece!.GO!;
        piece.Z = -3;
        piece.MoveWorldTo(jar.Position, time);
        piece.ScaleTo(.01f, time);
        // The hit is delayed by the length of the flight, so that the piece reaches the jar first.
        // The drop check waits for the hit to complete.
        top.Hit(delay: (float)time, onComplete: () =>
        {
            top.IsNeedDropCheck = true;
            view.SetSprite();
        });
    }

    public override void ResetPump()
    {
        exploded = false;
        jamjars.Clear();
        jamjars.AddRange(GM.GetBoards<JamJarPanel>());
    }
}

/// <summary>Moulds turn a piece of their colour above them into a line piece. After a player's move, the mechanisms that follow each move come next.</summary>
public sealed class CookieCutterPump(GameManager gm) : GamePump(gm)
{
    /// <summary>
    /// Cutters that haven't been used since the last reset; each works once.
    /// </summary>
    readonly List<Board> cookieCutters = [];

    public override PUMP_STATE State => PUMP_STATE.COOKIECUTTER;

    public override GamePump Next()
    {
        // Runs backwards because RemoveAt shifts the later entries, which have been visited by
        // then.
        for (var i = cookieCutters.Count - 1; i >= 0; i--)
        {
            var cutter = cookieCutters[i];
            if (cutter.Top is not { PD: NormalPiece, IsStable: true } top) continue;
            if (top.Piece!.GO == null || top.ColorIndex != cutter.Panel.ColorIndex) continue;
            cookieCutters.RemoveAt(i);
            top.Hit();
            // Raised before Destroy and lowered in its callback, so the cell counts as unstable
            // for just as long as the panel takes to go.
            cutter.UnstableCount++;
            cutter.Panel.Destroy(true, cutter.Panel.ColorIndex, _ => cutter.UnstableCount--);
        }
        // The chain can come through here several times after one move. Clearing playMoved lets
        // the mechanisms below run only on the first of these; the other passes go on to the end
        // phase.
        if (!GM.playMoved) return GetNextPhaseOfEnd();
        GM.playMoved = false;
        return GM.timebombPump;
    }

    public override void ResetPump()
    {
        cookieCutters.Clear();
        cookieCutters.AddRange(GM.GetBoards<CookieCutterPanel>());
    }
}

/// <summary>
/// Stores the result of the time bomb check in ExplodedBomb and passes on at once, without waiting
/// for the board. Each run overwrites the earlier result.
/// </summary>
public sealed class TimebombPump(GameManager gm) : GamePump(gm)
{
    public override PUMP_STATE State => PUMP_STATE.TIMEBOMB;

    public override GamePump Next()
    {
        GM.ExplodedBomb = GM.DidGameOverByTimeBomb();
        return GM.snowmanPump;
    }
}

/// <summary>Smoke spreads by one cell after a move that didn't touch any.</summary>
public sealed class SnowmanPump(GameManager gm) : GamePump(gm)
{
    public override PUMP_STATE State => PUMP_STATE.SNOWMAN;

    public override GamePump Next()
    {
        // A match that isn't finished may still destroy smoke, or the piece whose place the smoke would take.
        if (!GM.IsAllBoardStable) return this;
        // Smoke spreads only if none was created and none destroyed. ResetPump sets the created
        // flag, so the first run after a reset just clears it and the second is the earliest that
        // can spread.
        if (SnowmanPanel.IsCreatedThisTurn || SnowmanPanel.DestroyedCount > 0) SnowmanPanel.IsCreatedThisTurn = false;
        else Spread();
        SnowmanPanel.ResetDestroyedCount();
        return GM.colorChangerPump;
    }

    void Spread()
    {
        // A cell beside two smokes is listed once, with the durability of the first one found.
        // Each cell therefore has one entry in the draw, however many smokes it touches.
        var candidates = new List<(Board Cell, int Durability)>();
        foreach (var smoke in GM.GetBoards<SnowmanPanel>())
            foreach (var near in new[] { smoke.Top, smoke.Bottom, smoke.Left, smoke.Right })
                if (near is { PND: BasicPanel, PD: NormalPiece } && !candidates.Exists(c => c.Cell == near))
                    candidates.Add((near, smoke.Panel.Durability));
        // Leaves before the draw, which needs at least one candidate.
        if (candidates.Count == 0) return;
        var (cell, durability) = candidates[VoskTool.Rand(0, candidates.Count)];
        cell.CreateSnowMan(durability);
    }

    public override void ResetPump()
    {
        SnowmanPanel.ResetDestroyedCount();
        SnowmanPanel.IsCreatedThisTurn = true;
    }
}

/// <summary>Colour tiles give their pieces a new colour.</summary>
public sealed class ColorChangerPump(GameManager gm) : GamePump(gm)
{
    public override PUMP_STATE State => PUMP_STATE.COLORCHANGER;

    public override GamePump Next()
    {
        if (!GM.IsAllBoardStable) return this;
        foreach (var cell in GM.GetBoards<ColorChangerPanel>())
        {
            if (!cell.IsFilled) continue;
            cell.State = Board.STATE.SWAP;
            // A piece that can't be matched keeps its colour; it still goes through
            // ChangeColorPiece.
            cell.ChangeColorPiece(cell.PD!, cell.PD!.isMatchable ? GM.GetRandomColorIndex(-1) : cell.ColorIndex);
            // The new colour may complete a line, so the cell is put up for the next match pass.
            cell.IsNeedMatchCheck = true;
        }
        return GM.switchPump;
    }
}

/// <summary>Switches of one group pass their pieces on to each other.</summary>
public sealed class SwitchPump(GameManager gm) : GamePump(gm)
{
    /// <summary>
    /// One list per group index, ordered by the index within the group. That order decides who
    /// passes a piece to whom.
    /// </summary>
    readonly List<List<Board>> switchGroups = [];
    int moveCount;
    bool moved;

    public override PUMP_STATE State => PUMP_STATE.SWITCH;

    public override GamePump Next()
    {
        if (moveCount > 0) return this;
        // Reached with moveCount at zero, so a set flag means that the exchange has ended.
        // Clearing it makes the pump ready for the next move.
        if (moved || switchGroups.Count == 0)
        {
            moved = false;
            return GM.penguinJumpPump;
        }
        if (!GM.IsAllBoardStable) return this;
        foreach (var group in switchGroups)
        {
            // Smoke or a book may have taken a switch's place.
            group.RemoveAll(static b => b.PND is not SwitchPanel);
            // The pieces are noted before any cell changes, so that each switch passes on the
            // piece it had at the start.
            var pieces = group.Select(b => b.Piece).ToArray();
            // Each switch takes the piece of the one before it, and the first takes the last
            // one's. With three switches, 0 gets the piece of 2, 1 that of 0, and 2 that of 1. A
            // group that has become empty skips the loop, so there's no division by zero.
            for (var i = 0; i < group.Count; i++) MovePieceToBoardCenter(group[i], pieces[(i + group.Count - 1) % group.Count]);
        }
        moved = true;
        return this;
    }

    /// <summary>
    /// Takes two steps of .3 seconds: the old piece shrinks into the cup below the centre, then the
    /// new one grows out of it. The cell's piece is replaced between the two. fromPiece may be
    /// null, which leaves the cell empty.
    /// </summary>
    void MovePieceToBoardCenter(Board bd, GamePiece? fromPiece)
    {
        const double time = .3;
        var cup = bd.Position - new Vector2(0, .2f * GameManager.Size);
        moveCount++;
        bd.State = Board.STATE.SWAP;
        if (bd.Piece?.GO is { } leaving)
        {
            leaving.MoveWorldTo(cup, time);
            leaving.RotateBy(360, time);
            leaving.ScaleTo(.01f, time).SetEase(Ease.Linear);
        }
        GM.Later(time, () =>
        {
            bd.Piece = fromPiece;
            if (fromPiece?.GO is { } coming)
            {
                // The same object has just been shrinking at the switch it came from. Tweens left
                // over from that would pull against the new ones.
                Tweens.Current.KillTarget(coming);
                coming.WorldPosition = cup;
                coming.Rotation = 0;
                coming.Scale = new Vector2(.01f);
                coming.MoveWorldTo(bd.Position, time);
                coming.RotateBy(360, time).OnComplete(() => coming.Rotation = 0);
                coming.ScaleTo(GorvUtils.GetScaleRatio(coming, bd.Room), time).SetEase(Ease.Linear);
            }
            GM.Later(time, () =>
            {
                // An empty cell may need a piece to drop in and a filled one may now match, so
                // both checks are asked for.
                bd.IsNeedDropCheck = bd.IsNeedMatchCheck = true;
                bd.State = Board.STATE.STABLE;
                moveCount--;
            });
        });
    }

    public override void ResetPump()
    {
        (moveCount, moved) = (0, false);
        switchGroups.Clear();
        var groups = GM.GetBoards<SwitchPanel>().GroupBy(b => SwitchPanel.GetGroupIndex(b.Panel));
        switchGroups.AddRange(groups.Select(g => g.OrderBy(b => SwitchPanel.GetIndex(b.Panel)).ToList()));
    }
}

/// <summary>Butterflies rise. One that leaves the board at the top comes back later, in its colour.</summary>
public sealed class PenguinJumpPump(GameManager gm) : GamePump(gm)
{
    int jumpCount;
    bool jumped;

    public override PUMP_STATE State => PUMP_STATE.PENGUIN_JUMP;

    public override GamePump Next()
    {
        if (jumpCount > 0) return this;
        // Comes after the wait for running jumps. Without any penguin the pump passes on without
        // waiting for the board.
        if (jumped || Penguin.TotalCount == 0)
        {
            jumped = false;
            return GM.climberSpawnPump;
        }
        if (!GM.IsAllBoardStable) return this;
        // A jump sets both its cells to SWAP at once, so the stability tests here and in Rise keep
        // them out of a second jump in the same pass.
        for (var y = 8; y >= 0; y--)
            for (var x = 0; x < 9; x++)
                if (GM[x, y] is { PD: PenguinPiece, IsStable: true } cell && cell.Panel.IsStealable()) Rise(cell);
        // Every penguin was blocked or left the board, so there's no animation to wait for.
        if (jumpCount == 0) return GM.climberSpawnPump;
        jumped = true;
        return this;
    }

    void Rise(Board cell)
    {
        // Cells whose panel is marked isPassed are skipped, so one rise can cross several of them.
        var target = cell.Top;
        while (target is { PND.isPassed: true }) target = target.Top;
        // No cell is left above. The colour is kept for the next spawn, and a normal piece of the
        // same colour takes the penguin's place.
        if (target == null)
        {
            GM.EscapedPenguinColor = cell.ColorIndex;
            cell.ResetPiece(GM.Normal, cell.ColorIndex);
        }
        else if (target.IsFilled && target.IsStable && target.PD is not PenguinPiece && target.Panel.IsStealable())
            JumpPenguin(cell, target);
    }

    void JumpPenguin(Board bd, Board top)
    {
        jumpCount++;
        bd.State = top.State = Board.STATE.SWAP;
        (bd.Piece, top.Piece) = (top.Piece, bd.Piece);
        // Read after the exchange: the penguin now belongs to the upper cell and the piece it
        // displaces to the lower one. Both views still have to travel there.
        var (flying, sinking) = (top.Piece!.GO!, bd.Piece!.GO!);
        flying.Z = -3;
        flying.Get<Animator>()?.Play("fly");
        TweenVerbs.Sequence(GM)
            .Insert(.25, sinking.MoveWorldTo(bd.Position, .4).SetEase(Ease.OutQuart))
            .Insert(.25, flying.MoveWorldTo(top.Position, .4).SetEase(Ease.InOutBack))
            .OnComplete(() =>
            {
                flying.Z = 0;
                flying.Get<Animator>()?.Play("idle");
                bd.IsNeedMatchCheck = top.IsNeedMatchCheck = true;
                bd.State = top.State = Board.STATE.STABLE;
                jumpCount--;
            });
    }

    public override void ResetPump() => (jumpCount, jumped) = (0, false);
}

/// <summary>Lets a new butterfly appear after a move, on one of the cells that the level names for that.</summary>
public sealed class PenguinSpawnPump(GameManager gm) : GamePump(gm)
{
    int spawnCount;
    bool spawned;

    public override PUMP_STATE State => PUMP_STATE.PENGUIN_SPAWN;

    public override GamePump Next()
    {
        if (spawnCount > 0) return this;
        if (spawned || GM.Definition.climberSpawn is not { Length: > 1 } places)
        {
            spawned = false;
            return GM.conveyorPump;
        }
        if (!GM.IsAllBoardStable) return this;
        // The cell is looked for only when a spawn is due. If no place is free, the turn passes
        // without one.
        if (!GM.GetPieceType<PenguinPiece>().IsTimeToSpawn() || FindCell(places) is not { } cell) return GM.conveyorPump;
        Spawn(cell);
        spawned = true;
        return this;
    }

    /// <summary>
    /// Draws places at random without putting them back, so each is tested at most once and the
    /// loop ends.
    /// </summary>
    Board? FindCell(int[] places)
    {
        // The numbers are pairs of x and y: [4, 0, 5, 0] names the cells (4, 0) and (5, 0). An odd
        // number at the end is ignored.
        var left = Enumerable.Range(0, places.Length / 2).Select(i => GM[places[2 * i], places[2 * i + 1]]).ToList();
        while (left.Count > 0)
        {
            var at = VoskTool.Rand(0, left.Count);
            var cell = left[at];
            left.RemoveAt(at);
            if (cell is { PND: BasicPanel, PD.givesWay: true, IsStable: true }) return cell;
        }
        return null;
    }

    void Spawn(Board cell)
    {
        // A colour of -1 means that no penguin is waiting to return; the cell's own piece then
        // supplies one. This must be read before ResetPiece replaces that piece.
        var color = GM.EscapedPenguinColor >= 0 ? GM.EscapedPenguinColor : cell.PD!.GetColorIndex();
        // Cleared so that one escape colours only one new penguin.
        GM.EscapedPenguinColor = -1;
        cell.ResetPiece(GM.GetPieceType<PenguinPiece>(), color);
        cell.State = Board.STATE.SWAP;
        spawnCount++;
        var view = cell.Piece!.GO!;
        // The full size is noted before the view shrinks to nothing, as the tween has to grow back
        // to it.
        var scale = view.Scale;
        view.Scale = default;
        GM.Own(view.ScaleTo(scale, .5)).SetEase(Ease.OutBack).OnComplete(() =>
        {
            spawnCount--;
            cell.State = Board.STATE.STABLE;
            cell.IsNeedMatchCheck = true;
        });
    }

    public override void ResetPump() => (spawnCount, spawned) = (0, false);
}
