/*
 * Chooses and makes moves for the automatic player. SolverIdle goes over the 81 cells, asks the
 * GameManager for each piece's possible targets, values every pair and drags the best. A pair's
 * value comes from the line that the piece would complete and from the cells around that line,
 * weighted by SolverPreferences and the level's goals. GetSwapValue fills the shared line list,
 * which ValueOfLine and ValueAround then read, so these two have no meaning without it. The
 * GameManager part holds the current solver and counts its retries.
 */
using Glintmoor.Engine;
using Glintmoor.Game.Boards.Elements;

namespace Glintmoor.Game.Boards.Engine;

/// <summary>What the automatic player values, in points.</summary>
public sealed record SolverPreferences
{
    public int CombinationScore { get; init; } = 1000;
    /// <summary>
    /// Paid for each cell of a line of four or more, so a line of five brings 500 by default.
    /// </summary>
    public int SpecialMatchScore { get; init; } = 100;
    public int HasSpecialBlockScore { get; init; } = 100;
    /// <summary>
    /// Points per jewel still needed, not a factor on the other scores.
    /// </summary>
    public int MissionColorMultiplier { get; init; } = 3;
    public int AroundBlockerPieceScore { get; init; } = 100;
    public int HasStoneLayerScore { get; init; } = 100;
    public int AroundMagicBookScore { get; init; } = 100;
    public int HasCageScore { get; init; } = 100;
    public int AroundSmokeScore { get; init; } = 100;
    public int AroundColorBookScore { get; init; } = 100;
    public int TreasureOnTopScore { get; init; } = 100;
    public int HasButterFlyScore { get; init; } = 100;
    public int AroundMagicScroll { get; init; } = 100;
    public int AroundMagicScrollNotObjective { get; init; } = 10;
    public int AroundCurtainScore { get; init; } = 100;
    public int AroundBookshelfScore { get; init; } = 100;
    public int AroundGemCushionScore { get; init; } = 100;
    public int AroundTapScore { get; init; } = 30;
    public int AroundTreeScore { get; init; } = 30;
    public int AroundLampScore { get; init; } = 20;
    public int HasTimeBombScore { get; init; } = 300;
    public int HasPotionScore { get; init; } = 100;
    public int KeyFurtherUpScore { get; init; } = 100;

    /// <summary>For a match that makes a special jewel, in levels with metal or helms as a goal: only special jewels break these.</summary>
    public int NeededSpecialScore { get; init; } = 200;
}

/// <summary>A possible move and what it's worth.</summary>
public readonly record struct SwapInfo(Board From, Board To, long SwapValue)
{
    public override string ToString() => $"(From: {From}, To: {To}, swap: {SwapValue})";
}

/// <summary>The automatic player.</summary>
public abstract class Solver(GameManager gm)
{
    public enum STATE { IDLE, SEARCH }

    protected GameManager GM { get; } = gm;
    public abstract STATE State { get; }

    /// <summary>The target of every move since the last reset.</summary>
    public List<(int x, int y)> moveCoordinates { get; } = [];

    /// <summary>Makes a move; false when there is none.</summary>
    public abstract bool Solve();

    public virtual void ResetSolver() => moveCoordinates.Clear();
}

/// <summary>Takes the move with the highest value.</summary>
public sealed class SolverIdle(GameManager gm) : Solver(gm)
{
    /// <summary>
    /// Buffers that each search reuses. FindBest owns candidates while it loops, and GetSwapValue
    /// empties line on each call.
    /// </summary>
    readonly List<Board> candidates = new(4), line = new(16);

    public SolverPreferences preferences { get; set; } = World.Current.Get<Settings>().Preferences;
    public override STATE State => STATE.IDLE;

    public override bool Solve()
    {
        // Only a board without candidates gives null; a best move worth 0 is still made.
        if (FindBest() is not { } move) return false;
        GM.DragFromHere(move.From.PT, move.To.PT);
        moveCoordinates.Add((move.To.X, move.To.Y));
        return true;
    }

    /// <summary>
    /// Values each pair without making a move, so it can also serve to look up the best one.
    /// </summary>
    public SwapInfo? FindBest()
    {
        SwapInfo? best = null;
        for (var i = 0; i < 81; i++)
        {
            var from = GM[i];
            if (!from.IsFilled || !from.IsSwitchable()) continue;
            candidates.Clear();
            GM.AddCandidatesOfMatch(from, candidates);
            foreach (var to in candidates)
            {
                var value = GetSwapValue(from, to);
                // Only a higher value replaces the best, so among equals the first one found
                // stays. The null test lets the first pair in even at 0.
                if (best == null || value > best.Value.SwapValue) best = new SwapInfo(from, to, value);
            }
        }
        return best;
    }

    sealed class Settings
    {
        /// <summary>
        /// A missing text is read as an empty object, which leaves the defaults of
        /// SolverPreferences in force. Values in the text replace just the ones they name.
        /// </summary>
        public readonly SolverPreferences Preferences = Json.Read<SolverPreferences>(Resources.Text("SolverPreferences") ?? "{}") ?? new();
    }

    /// <summary>
    /// Returns points that are only good for comparing moves. A combination gets its flat score and
    /// nothing for its surroundings; a piece that can't be matched gets 0.
    /// </summary>
    public long GetSwapValue(Board from, Board to)
    {
        if (GM.IsCombinable(from, to)) return preferences.CombinationScore;
        if (!from.IsMatchable) return 0;
        line.Clear();
        // Collects the line at the target in the moving piece's colour, as if it had already
        // arrived. The direction tells AddLines on which side of the target the piece now stands.
        GM.AddLines(to, from.ColorIndex, to.GetNeighborDirection(from), line);
        return ValueOfLine(from.ColorIndex) + ValueAround(from.ColorIndex);
    }

    long ValueOfLine(int color)
    {
        var (level, p) = (GM.Definition, preferences);
        // Lines of three get nothing here, while four cells give 400 by default.
        long value = line.Count >= 4 ? line.Count * p.SpecialMatchScore : 0;
        // The && binds first: metal is enough by itself, while helms count only in a blocker level
        // that has some. The index relies on blockers having the full length that
        // LevelRules.Prepare gives it.
        if (line.Count >= 3 && (level.isClearMetalBrickGame || level.isClearBlockerGame && level.blockers![(int)BLOCKER_TYPE.HELM] > 0))
            value += p.NeededSpecialScore;
        // Jewels beyond the goal are worth nothing. If 2 are still needed, a line of 4 adds 3 * 2
        // = 6 by default, and a colour that's complete adds none.
        if (level.isClearNormalBlockGame && level.numToGet![color] - GM.JewelMatchCounts[color] is >= 1 and var need)
            value += p.MissionColorMultiplier * Math.Min(line.Count, need);
        foreach (var cell in line)
        {
            if (PieceDefinition.IsSpecialPiece(cell)) value += p.HasSpecialBlockScore;
            if (level.isClearUnderLayerGame && cell.ShadedDurability >= 0) value += p.HasStoneLayerScore;
            if (level.isClearCageGame && cell.PND is CagePanel) value += p.HasCageScore;
            if (level.isCollectSinkerGame && cell.Top?.PD is TreasurePiece) value += p.TreasureOnTopScore;
            // Starts two cells up, as the cell directly above has been valued just before. Each
            // treasure higher in the column adds its own points.
            for (var above = level.isCollectSinkerGame ? cell.Top?.Top : null; above != null; above = above.Top)
                if (above.PD is TreasurePiece) value += p.KeyFurtherUpScore;
            if (level.isClearClimberGame && cell.PD is PenguinPiece) value += p.HasButterFlyScore;
            if (cell.PD is TimeBombPiece) value += p.HasTimeBombScore;
            if (level.isClearRandomChangerGame && cell.PD is MysteryPiece) value += p.HasPotionScore;
        }
        return value;
    }

    /// <summary>
    /// Goes through the neighbours of the line and keeps two results: value adds up cell by cell,
    /// while large keeps only the highest score. Two tap cells and a lamp give 30 + 20 = 50 by
    /// default, not 80.
    /// </summary>
    long ValueAround(int color)
    {
        var (level, p) = (GM.Definition, preferences);
        var (value, large) = (0L, 0);
        foreach (var cell in GM.GetAroundBoards(line))
        {
            // A large object touches the line with several of its cells but takes only one hit, so it counts once.
            large = Math.Max(large, cell.PND switch
            {
                PancakeFountainPlatePanel when level.isClearFixedMultiBlocker => p.AroundBookshelfScore,
                BurstCakePanel => p.AroundTapScore,
                LavaCakePlatePanel => p.AroundTreeScore,
                _ => 0,
            });
            // A panel whose level condition fails falls through to the last case, which looks at
            // the piece on the cell instead. Lamps and scrolls score in every level, though
            // scrolls score less when they aren't the goal.
            value += cell.PND switch
            {
                MagicScrollPanel => level.isClearMagicScrollGame ? p.AroundMagicScroll : p.AroundMagicScrollNotObjective,
                SnowmanPanel when level.isClearIncreaserGame => p.AroundSmokeScore,
                SnowPanel when level.isClearFixedMultiBlocker => p.AroundMagicBookScore,
                MagicGemCushionPanel when level.isCollectSinkerGame => p.AroundGemCushionScore,
                SpiderWebPanel when level.isClearSpiderWebGame => p.AroundCurtainScore,
                LampPanel => p.AroundLampScore,
                ColorIcingPanel when level.isClearColorMatchBlocker && cell.Panel.ColorIndex == color => p.AroundColorBookScore,
                _ => (level.isClearBlockerGame || level.isClearIceBrickGame) && cell.PD is BlockerPiece ? p.AroundBlockerPieceScore : 0,
            };
        }
        return value + large;
    }
}

public sealed partial class GameManager
{
    public Solver solver { get; set; } = null!;

    /// <summary>How often the automatic player may try a level, and how often it has tried again.</summary>
    public int solverRetryCount, solverPlayCount;

    /// <summary>Returns whether the automatic player may try the level again, and counts that.</summary>
    public bool CanRetryInSolverMode()
    {
        // Counts the first try as well. With solverRetryCount = 3 the calls return true, true and
        // false, which makes three tries; with 0 or 1 the first call returns false.
        var mayRetry = solverPlayCount < solverRetryCount - 1;
        // Goes back to zero on refusal, so the next series starts afresh.
        solverPlayCount = mayRetry ? solverPlayCount + 1 : 0;
        Debugger.LogVerbose($"Solver :: Fail Check {solverPlayCount}/{solverRetryCount}");
        return mayRetry;
    }

    internal bool Solve() => solver.Solve();
}
