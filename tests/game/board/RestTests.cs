/*
 * Checks timing and appearance on boards in motion: whether input is accepted early, whether
 * pieces come to rest properly, and whether effects start and stop when they should. The tests
 * drive the game clock themselves, with Tick inside Run for single steps, or with Wait and Settle
 * for longer stretches. Where any move will do, they ask the solver for its best one and play it.
 */
using System.Numerics;
using Glintmoor.Game.Boards.Elements;
using Glintmoor.Game.Boards.Engine;

namespace Glintmoor.Game.Tests.Boards;

public class RestTests
{
    [Fact]
    public void A_swipe_right_after_the_last_landing_is_not_lost()
    {
        using var game = TestGame.Start(BoardText.Plain(), 3);
        game.Settle();
        game.Run(() =>
        {
            void Swipe()
            {
                // Value throws if the solver finds no move, so a board without one fails the test
                // here.
                var best = ((SolverIdle)game.GM.solver).FindBest()!.Value;
                game.GM.Swipe(best.From.PT, best.To.PT);
            }
            // The second swipe follows as soon as the pump reports TIMEBOMB, with no Settle
            // between, because settling would hide a swipe that comes too early.
            Swipe();
            while (game.GM.Pump.State != PUMP_STATE.TIMEBOMB) game.World.Tick();
            Assert.Equal(29, game.GM.RemainMoves);
            Swipe();
        });
        game.Settle();
        // Each accepted swipe costs one move, so a lost second swipe would leave 29.
        Assert.Equal(28, game.GM.RemainMoves);
    }

    /// <summary>Pieces fall, bounce and tremble in every turn, often at the same time. None may stay displaced, turned or scaled.</summary>
    [Fact]
    public void After_any_turn_every_piece_rests_upright_and_full_size_on_its_cell()
    {
        using var game = TestGame.Start(BoardText.Plain(), 7);
        // The test above has 29 moves left after one swipe on a plain board, so 28 turns fit into
        // a game.
        for (var turn = 0; turn < 28; turn++)
        {
            game.Settle();
            game.Run(() =>
            {
                game.World.Tick(30);
                // Has to precede the measuring, so that no running suggestion affects the poses
                // read below.
                game.GM.StopSuggestPiece();
                foreach (var cell in game.GM.Boards)
                {
                    var view = cell.Piece!.GO!;
                    // The distance is rounded to three decimals, which forgives float noise. Scale
                    // and rotation must match exactly.
                    Assert.Equal(0, Vector2.Distance(cell.Position, view.WorldPosition), 3);
                    Assert.Equal(new Vector2(GorvUtils.GetScaleRatio(view, 1)), view.Scale);
                    Assert.Equal(0, view.Rotation);
                }
                var best = ((SolverIdle)game.GM.solver).FindBest()!.Value;
                game.GM.AnswerTouch(best.From.PT);
                game.GM.DragFromHere(best.From.PT, best.To.PT);
                // The player touches the jewels as soon as they have landed.
                while (game.GM.State == GORV_GAMESTATE.PLAY && !game.GM.IsPlayersTurn) game.World.Tick();
                // These touches disturb pieces that have only just landed. The next round settles
                // the board and checks that nothing stuck.
                foreach (var cell in game.GM.Boards) game.GM.AnswerTouch(cell.PT);
            });
        }
    }

    /// <summary>A hammer, a belt or a shuffle can remove one of the two specials without a move.</summary>
    [Fact]
    public void The_frame_around_two_specials_goes_with_them()
    {
        const int bomb = 3;
        using var game = TestGame.Start(TestGame.Calm().Put(3, 4, bomb, 'p').Put(4, 4, bomb, 'o'));
        int Frames() => game.GM.Object.GetAllInChildren<SpecialMatchNoticeEffect>().Count;
        game.Settle();
        // The frame appears only once the suggestion time has passed, hence the extra tenth.
        game.Wait(game.GM.suggestionTimer + .1);
        Assert.Equal(1, Frames());
        game.Hit(3, 4);
        game.Wait(.1);
        Assert.Equal(0, Frames());
    }

    [Fact]
    public void What_a_rainbow_has_changed_stirs_until_it_bursts()
    {
        const int bomb = 3, rainbow = 4;
        using var game = TestGame.Start(TestGame.Calm().Put(3, 4, rainbow).Put(4, 4, bomb, 'p'));
        game.Settle();
        game.Drag((3, 4), (4, 4));
        game.Wait(.6);
        game.Run(() =>
        {
            (float, Vector2)[] Look() => [.. game.GM.GetPieces<RainbowBombPiece>().Select(static p => (p.GO!.Rotation, p.GO.Scale))];
            // Without this, a rainbow that changed nothing would skip the loop and pass.
            Assert.NotEmpty(Look());
            for (var ticks = 0; Look().Length > 0; ticks += 3)
            {
                Assert.True(ticks < 300, "They never burst.");
                var before = Look();
                game.World.Tick(3);
                // The arrays are compared by content, so a changed rotation, a changed scale or a
                // burst piece counts as movement. When the last ones burst, the empty array
                // differs too and the loop ends.
                Assert.NotEqual(before, Look());
            }
        });
        game.Settle();
    }
}
