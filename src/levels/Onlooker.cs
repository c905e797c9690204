using Glintmoor.Game.Boards.Elements;
using Glintmoor.Game.Boards.Engine;
using Glintmoor.Game.Session.Play;

namespace Glintmoor.Levels;

/// <summary>Plays as `player` does, and counts before each move how many of the possible swaps would bring something that's still asked for.</summary>
sealed class Onlooker(GameManager gm, Solver player, List<LevelGoal> goals) : Solver(gm)
{
    // For the swap that is being examined: `line` are the jewels that match with the moved one, `struck` the
    // cells that special jewels among them reach, and `beside` the cells around the match.
    readonly List<Board> line = new(16), struck = new(81);
    List<Board> beside = [];

    /// <summary>How many swaps were useful before each move so far.</summary>
    public List<int> Useful { get; } = [];
    public override STATE State => player.State;

    public override bool Solve()
    {
        LevelGoal[] open = [.. goals.Where(static g => !g.IsMet)];
        var useful = GM.Boards.Sum(cell => (IsUseful(cell, cell.Top, open) ? 1 : 0) + (IsUseful(cell, cell.Right, open) ? 1 : 0));
        if (!player.Solve()) return false;
        Useful.Add(useful);
        return true;
    }

    // Swapping two special jewels is always useful, as they reach so far.
    bool IsUseful(Board one, Board? other, LevelGoal[] open) =>
        other != null && one.IsSwitchable() && other.IsSwitchable()
        && (GM.IsCombinable(one, other) || Brings(one, other, open) || Brings(other, one, open));

    bool Brings(Board from, Board to, LevelGoal[] open)
    {
        if (!from.IsMatchable || !to.IsFilled) return false;
        line.Clear();
        GM.AddLines(to, from.ColorIndex, to.GetNeighborDirection(from), line);
        if (line.Count == 0) return false;
        struck.Clear();
        foreach (var cell in line) Strike(cell, cell);
        Strike(from, to);
        beside = GM.GetAroundBoards([.. line, to]);
        // Matches beside taps and trees are always useful.
        return beside.Exists(static c => c.PND is BurstCakePanel or LavaCakePlatePanel) || Array.Exists(open, goal => Takes(goal, from, to));
    }

    bool Takes(LevelGoal goal, Board from, Board to) =>
        goal.Piece?.Can.HasFlag(Can.BreakOnlyBeside) != true && struck.Exists(c => IsOn(c, goal)) || goal.Key switch
        {
            // These goals need a special jewel, which four in a line make.
            "METALBRICK" => line.Count >= 3,
            _ when goal.Piece is { } piece => piece.Can.HasFlag(Can.BreakBeside) ? beside.Exists(c => IsOn(c, goal)) : line.Count >= 3,
            "ICING" => beside.Exists(c => IsOn(c, goal) && c.Panel.ColorIndex == from.ColorIndex),
            "SPIDER_WEB" or "MAGIC_SCROLL" or "BUBBLE" or "SNOW" or "INGREDIENT_MAGIC_GEM" => beside.Exists(c => IsOn(c, goal)),
            "ICE" or "INGREDIENT_ICE_POP" => IsOn(to, goal) || line.Exists(c => IsOn(c, goal)),
            _ => IsOn(from, goal) || line.Exists(c => IsOn(c, goal)),
        };

    // Adds to `struck` what a special jewel clears from the cell `at`.
    void Strike(Board special, Board at)
    {
        GORV_DIRECTION[] ways = special.PD switch
        {
            HorizontalPiece => [GORV_DIRECTION.LEFT, GORV_DIRECTION.RIGHT],
            VerticalPiece => [GORV_DIRECTION.UP, GORV_DIRECTION.DOWN],
            XPiece => [GORV_DIRECTION.UPLEFT, GORV_DIRECTION.UPRIGHT, GORV_DIRECTION.DOWNLEFT, GORV_DIRECTION.DOWNRIGHT],
            _ => [],
        };
        foreach (var way in ways) struck.AddRange(at.GetBoardsInDirection(way));
        if (special.PD is BombPiece) struck.AddRange(at.GetRhombusBoardsFromDistance(2));
    }

    static bool IsOn(Board cell, LevelGoal goal) => goal.Key switch
    {
        "SNOW" => cell.PND is SnowPanel or PancakeFountainPlatePanel,
        "INGREDIENT_MAGIC_GEM" => cell.PND is MagicGemCushionPanel,
        "INGREDIENT_ICE_POP" => HasKeyAbove(cell),
        _ when goal.Key.StartsWith("JEWEL_") => cell.IsMatchable && goal.Key[^1] - '0' == cell.ColorIndex,
        _ => goal.IsOn(cell),
    };

    static bool HasKeyAbove(Board cell)
    {
        for (var above = cell.Top; above != null; above = above.Top)
            if (above.PD is TreasurePiece) return true;
        return false;
    }
}
