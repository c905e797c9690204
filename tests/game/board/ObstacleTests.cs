/*
 * Checks how panels, caged jewels, stones and lamps react to matches and direct hits. The match
 * tests share one layout: the last text row is y 0, so dragging the purple jewel from (2, 1) to
 * (2, 0) completes (0, 0) to (2, 0), and whatever stands at (3, 0) is its neighbour. Each test
 * builds a level with Calm and Put, starts a game and lets it settle before it acts. Cells are
 * read only after Clear or Settle, once the consequences have run.
 */
using Glintmoor.Game.Boards.Elements;

namespace Glintmoor.Game.Tests.Boards;

/// <summary>What a match beside an obstacle does to it, and what a direct hit does.</summary>
public class ObstacleTests
{
    const char purple = 'p';

    /// <summary>Name, piece, its colour, panel, its layers; then the cell after a purple match beside it, and after a direct hit.</summary>
    public static TheoryData<string, int, char, int, int, string, string> Kinds => new()
    {
        { "books", 0, '.', 6, 2, "SnowPanel 0", "SnowPanel 0" },
        { "last book", 0, '.', 6, 1, "BasicPanel", "BasicPanel" },
        { "smoke", 0, '.', 7, 1, "BasicPanel", "BasicPanel" },
        { "curtain", 0, '.', 66, 3, "SpiderWebPanel 1", "SpiderWebPanel 1" },
        { "metal", 0, '.', 68, 1, "MetalBrickPanel 0", "BasicPanel" },
        { "purple book", 0, purple, 26, 1, "BasicPanel", "BasicPanel" },
        { "red book", 0, 'r', 26, 1, "ColorIcingPanel 0", "BasicPanel" },
        { "chain", 0, 'r', 8, 1, "LockedPanel 0 NormalPiece r", "BasicPanel NormalPiece r" },
        { "cage", 0, 'r', 9, 2, "CagePanel 1 NormalPiece r", "CagePanel 0 NormalPiece r" },
        { "compass", 26, '.', 0, 1, "BasicPanel", "BasicPanel" },
        { "covered compass", 27, '.', 0, 1, "BasicPanel JollyfishPiece", "BasicPanel JollyfishPiece" },
        { "smoke pot", 28, '.', 0, 1, "SnowmanPanel 0", "SnowmanPanel 0" },
        { "crystal", 29, '.', 0, 1, "BasicPanel NormalPiece p", "BasicPanel SugarCookiePiece" },
        { "helm", 37, '.', 0, 1, "BasicPanel HelmPiece", "BasicPanel" },
        { "key", 8, '.', 0, 1, "BasicPanel IcePopPiece", "BasicPanel IcePopPiece" },
        { "thin ice", 41, 'r', 0, 1, "BasicPanel IceBrickPiece r", "BasicPanel NormalPiece r" },
        { "thick ice", 42, 'r', 0, 1, "BasicPanel IceBrick2Piece r", "BasicPanel IceBrickPiece r" },
        { "line in ice", 43, 'r', 0, 1, "BasicPanel IceBrickHorizontalPiece r", "BasicPanel HorizontalPiece r" },
    };

    [Theory]
    [MemberData(nameof(Kinds))]
    public void An_obstacle_takes_the_hits_that_reach_it(
        string kind, int piece, char color, int panel, int layers, string afterMatch, string afterHit)
    {
        // One level serves both games, so the match and the hit start from the same layout. Layers
        // count from one but Durability from zero: books with 2 layers start at 1 and read
        // "SnowPanel 0" after one hit, while the last book starts at 0 and becomes a BasicPanel.
        var level = TestGame.Calm("..p......", "pp.......").Put(3, 0, piece, color, panel, layers);
        using (var game = TestGame.Start(level))
        {
            game.Settle();
            game.Drag((2, 1), (2, 0));
            game.Clear();
            // The kind stands on both sides only so that a failure names its row of the table.
            Assert.Equal((kind, afterMatch), (kind, Describe(game)));
        }
        using (var game = TestGame.Start(level))
        {
            game.Settle();
            // The hit goes to the cell itself, without a match. That is what separates metal and
            // the helm, which ignore a neighbouring match, from books and smoke, which yield to
            // both.
            game.Run(() => game[3, 0].Hit());
            game.Clear();
            Assert.Equal((kind, afterHit), (kind, Describe(game)));
        }
    }

    static string Describe(TestGame game)
    {
        var cell = game[3, 0];
        // A BasicPanel is written without its durability, so the table needs no number for a bare
        // cell.
        var panel = cell.PND is BasicPanel ? "BasicPanel" : $"{cell.PND!.ClassName} {cell.Panel.Durability}";
        // An empty cell gives the panel alone. The colour letter is looked up by ColorIndex and
        // added only for matchable pieces: index 0 gives "NormalPiece r", index 4 gives
        // "NormalPiece p".
        return cell.PD == null ? panel : $"{panel} {cell.PD.ClassName}{(cell.PD.isMatchable ? $" {"rygbpo"[cell.ColorIndex]}" : "")}";
    }

    /// <summary>A match opens the cage and leaves its jewel; the next one takes it.</summary>
    [Theory]
    [InlineData(8), InlineData(9)]
    public void A_match_frees_the_jewel_behind_bars(int panel)
    {
        using var game = TestGame.Start(TestGame.Calm("..p......", "pp.......").Put(1, 0, 0, purple, panel));
        game.Settle();
        game.Drag((2, 1), (2, 0));
        game.Clear();
        // The barred jewel at (1, 0) takes part in the match yet stays, while (0, 0), matched
        // without bars, is emptied.
        Assert.Equal((true, true, false), (game[1, 0].PND is BasicPanel, game[1, 0].IsFilled, game[0, 0].IsFilled));
    }

    [Fact]
    public void A_match_breaks_the_stone_beneath_it_and_no_other()
    {
        using var game = TestGame.Start(
            TestGame.Calm("..p......", "pp.......").Put(1, 0, 0, purple, stones: 3).Put(3, 0, 0, 'r', stones: 3));
        game.Settle();
        game.Drag((2, 1), (2, 0));
        game.Clear();
        // Three stones start at a durability of 2. The matched cell drops to 1, and the red
        // neighbour keeps its 2 because stones ignore a match beside them.
        Assert.Equal((1, 2), (game[1, 0].ShadedDurability, game[3, 0].ShadedDurability));
    }

    [Fact]
    public void A_jewel_is_smaller_for_as_long_as_something_lies_around_it()
    {
        using var game = TestGame.Start(TestGame.Calm().Put(3, 0, stones: 1).Put(5, 0, panel: 9));
        game.Settle();
        // Cell 4 has neither stone nor cage and shows the full size between the two reduced ones.
        Assert.Equal(("0.85", "1.00", "0.85"), (Size(3), Size(4), Size(5)));
        game.Run(() =>
        {
            // Zero would still be one stone, so -1 is the value that clears the cell.
            game[3, 0].ShadedDurability = -1;
            game[5, 0].Panel.ConvertBasicPanel();
        });
        game.Settle();
        Assert.Equal(("1.00", "1.00"), (Size(3), Size(5)));

        // Dividing by the jewel at (0, 0) cancels the scale they share. The invariant culture
        // keeps the decimal point, which the expected texts need on any machine.
        string Size(int x) => (game[x, 0].Piece!.GO!.Scale.X / game[0, 0].Piece!.GO!.Scale.X)
            .ToString("0.00", System.Globalization.CultureInfo.InvariantCulture);
    }

    [Fact]
    public void Lamps_break_when_the_last_one_is_lit()
    {
        // The two-layered lamp at (8, 4) is never hit here, and it must not keep the others from
        // breaking.
        using var game = TestGame.Start(TestGame.Calm().Put(3, 0, panel: 67).Put(7, 0, panel: 67).Put(8, 4, panel: 67, layers: 2));
        game.Settle();
        game.Run(() => game[3, 0].Hit());
        game.Settle();
        // One hit lights a lamp but leaves it on the board while another is still dark.
        Assert.True(game[3, 0].Panel.lampOn);
        Assert.False(game[7, 0].Panel.lampOn);
        game.Run(() => game[7, 0].Hit());
        game.Settle();
        Assert.DoesNotContain(game.GM.Boards, b => b.PND is LampPanel);
    }
}
