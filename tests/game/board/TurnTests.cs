/*
 * Plays turns on boards written as rows of letters, and checks the jewels, moves, score and pump
 * state that result. A test starts a TestGame from a level, lets it settle, acts by a drag or
 * inside Run, and settles again before it looks at the final board, because a swap needs ticks to
 * play out. Rows are written from the top while cells count from the bottom, so row 8 of the text
 * is y = 0.
 */
using Glintmoor.Game.Attic;
using Glintmoor.Game.Boards.Elements;
using Glintmoor.Game.Boards.Engine;
using Glintmoor.Levels;

namespace Glintmoor.Game.Tests.Boards;

public class TurnTests
{
    // A board without any match.
    static readonly string[] quiet =
    [
        "rygbrygbr", "gbrygbryg", "rygbrygbr", "gbrygbryg", "rygbrygbr", "gbrygbryg", "rygbrygbr", "gbrygbryg", "rygbrygbr",
    ];

    static string[] With(params (int Row, string Text)[] changes)
    {
        // The copy keeps the shared rows unchanged for the other tests.
        var rows = quiet.ToArray();
        foreach (var (row, text) in changes) rows[row] = text;
        return rows;
    }

    [Fact]
    public void A_swap_that_leads_nowhere_goes_back_and_costs_no_move()
    {
        using var game = TestGame.Start(TestGame.Level(quiet));
        game.Settle();
        var before = game.Picture();
        // This turns the bottom row from "ryg..." into "yrg...", which puts no three alike in a
        // line.
        game.Drag((0, 0), (1, 0));
        game.Settle();
        Assert.Equal(before, game.Picture());
        Assert.Equal(30, game.GM.RemainMoves);
    }

    [Fact]
    public void Three_in_a_line_go_and_the_board_fills_up_again()
    {
        using var game = TestGame.Start(TestGame.Level(With((7, "rrygbryby"), (8, "ygrbrygbr"))));
        game.Settle();
        // The r at x = 2 goes up into "rry" and makes it "rrr". Score and count are checked as
        // lower bounds, since jewels that fall in may match again.
        game.Drag((2, 0), (2, 1));
        game.Settle();
        Assert.Equal(29, game.GM.RemainMoves);
        Assert.True(game.GM.Score >= 30);
        Assert.True(game.GM.JewelMatchCounts[0] >= 3);
        Assert.DoesNotContain(game.GM.Boards, b => !b.IsFilled);
    }

    /// <summary>Boards of all kinds, with and without their effects, sounds and bounces.</summary>
    [Fact]
    public void The_same_seed_gives_the_same_game_whether_anybody_watches_or_not()
    {
        var boards = new RandomLevels(21);
        for (var i = 0; i < 12; i++)
        {
            var level = boards.Next();
            string Play(bool isWatched)
            {
                // The flags are set before the game is reset and started, so they hold from the
                // first tick.
                using var game = TestGame.Start(
                    level,
                    21,
                    gm => (gm.isSolverMode, gm.SolverPlaysBonus, gm.World.IsWatched) = (true, true, isWatched));
                game.Settle(60_000);
                return $"{string.Join('\n', game.Picture())} {game.GM.Score} {string.Join(' ', game.GM.solver.moveCoordinates)}";
            }
            Assert.Equal(Play(true), Play(false));
        }
    }

    [Fact]
    public void A_snapshot_stays_as_the_game_goes_on()
    {
        using var game = TestGame.Start(TestGame.Calm().Put(2, 7, 14, 'r'));
        game.Settle();
        game.Run(() =>
        {
            game.GM[2, 7]!.Piece!.FallBackTime = 6;
            var before = new GameStateInfo(game.GM);
            game.GM[2, 7]!.RemovePiece();
            game.GM.JewelMatchCounts[1] = 5;
            Assert.Equal((6, 0), (before[2, 7].FallBackTime, before.JewelMatchCounts[1]));
            Assert.IsType<TimeBombPiece>(before[2, 7].PD);
            // A new snapshot shows that the piece is really gone, so the old one didn't just read
            // the live board.
            Assert.Null(new GameStateInfo(game.GM)[2, 7].PD);
        });
    }

    /// <summary>Eight cells and a bag of sixteen: dealt in order, the same two boards would come again and again.</summary>
    [Theory]
    [InlineData(1), InlineData(2), InlineData(3), InlineData(4), InlineData(5), InlineData(6)]
    public void A_shuffle_finds_a_move_on_the_smallest_board(ulong seed)
    {
        // Each of the four colours lies here twice and a match takes three, so no swap can help
        // and the game has to shuffle.
        var level = TestGame.Level(
            "#########", "#########", "#########", "#########", "#########", "#########", "#########", "##rygb###", "##gbry###");
        level.normalProbability = [4, 4, 4, 4, 0, 0];
        using var game = TestGame.Start(level, seed);
        game.Settle();
        Assert.True(game.GM.useSolverShuffleCount > 0);
        Assert.Equal(GORV_GAMESTATE.PLAY, game.GM.State);
        Assert.True(game.GM.IsSuggestablePieces());
    }

    /// <summary>A hammer's gap is filled half a second later, unless two specials have met in the meantime.</summary>
    [Fact]
    public void A_gap_waits_for_the_specials_that_meet()
    {
        using var game = TestGame.Start(TestGame.Calm().Put(4, 4, 1, 'p').Put(5, 4, 3, 'o'));
        game.Settle();
        game.Run(() => game.GM.reserveDrop = true);
        // The drag comes at .31 seconds, before the gap would be filled. By .71 the half second is
        // over, so a pump that still waits is held up by the two specials.
        game.Wait(.31);
        game.Drag((4, 4), (5, 4));
        game.Wait(.4);
        Assert.Equal(PUMP_STATE.WAIT, game.GM.Pump.State);
        game.Settle();
        Assert.DoesNotContain(game.GM.Boards, b => !b.IsFilled);
    }
}
