/*
 * Plays random boards in search of states in which a board never comes to rest or rests wrongly.
 * Two tests run short trials and expect an empty list of troubles. The third runs twelve batches
 * in parallel, each in a world of its own, where PlayWildly takes ten boards one after the other,
 * ticks the world and meddles at random until a board ends or shows trouble. Troubles from all
 * batches meet in one queue, which must be empty at the end.
 */
using System.Collections.Concurrent;
using Glintmoor.Engine;
using Glintmoor.Game.Boards;
using Glintmoor.Game.Boards.Engine;
using Glintmoor.Game.Data;
using Glintmoor.Levels;

namespace Glintmoor.Game.Tests.Levels;

/// <summary>Takes all cores, so nothing that watches a clock may run beside it.</summary>
[CollectionDefinition("All cores", DisableParallelization = true)]
public class AllCores;

[Collection("All cores")]
public class SoakTests
{
    /// <summary>A short run of "./levels soak", which plays ten thousand boards.</summary>
    [Fact]
    public void Random_boards_are_played_to_their_end() => Assert.Empty(Trial.Soak(120));

    /// <summary>A short run of "./levels hurry": the whole game with a player who never waits.</summary>
    [Fact]
    public void An_impatient_player_finds_no_fault() => Assert.Empty(ImpatientPlayer.Play(40));

    /// <summary>The player swipes anywhere at any time, strikes jewels with a hammer, pauses, gives up, and goes on after a loss.</summary>
    [Fact]
    public void Boards_come_to_rest_whatever_the_player_does()
    {
        // Batches on several threads add to this queue, so it has to be a concurrent one.
        var troubles = new ConcurrentQueue<string>();
        Parallel.For(0, 12, batch =>
        {
            // World, levels and hand all take their seeds from the batch number, so a batch draws
            // the same random numbers in each run.
            using var world = new World(new WorldOptions { Seed = (ulong)batch + 1 });
            using var inside = world.Enter();
            var board = BoardScene.Make();
            var levels = new RandomLevels((ulong)batch + 1);
            var hand = new Random(batch);
            // An error that is merely logged counts as trouble too, even if PlayWildly returns an
            // empty string.
            Log.Written += line =>
            {
                if (line.Kind >= LogKind.Error) troubles.Enqueue($"{line.Text} {line.Stack}");
            };
            // The board, the levels and the hand go on from play to play. To see board 7 of a
            // batch again, play boards 0 to 6 first.
            for (var play = 0; play < 10; play++)
                if (PlayWildly(world, board, new Level(levels.Next()), hand) is { Length: > 0 } trouble)
                    troubles.Enqueue($"Batch {batch}, board {play}: {trouble}");
        });
        Assert.Empty(troubles);
    }

    static string PlayWildly(World world, GameManager board, Level level, Random hand)
    {
        // These are 36,000 ticks in a row without rest.
        const int longest = 60 * 60 * 10;
        // One play in four is given up after at most 2,999 ticks. The others have no such limit
        // and end with the game or with trouble.
        var (givesUp, pause, busy) = (hand.Next(4) == 0 ? hand.Next(3000) : int.MaxValue, 0, 0);
        board.Reset(level);
        board.StartGame();
        // Two continues are allowed: goesOn falls from 2 to 1 to 0, and the third loss finds 0 and
        // ends the play.
        for (var (ticks, goesOn) = (0, 2); ticks < givesUp; ticks++)
        {
            world.Tick();
            if (board.State == GORV_GAMESTATE.OVER)
            {
                if (goesOn-- == 0 || board.GameoverReason is not (GAMEOVER_REASON.MOVE or GAMEOVER_REASON.TIMEBOMB)) return "";
                board.AddExtraMoves(5);
                board.ContinueGame();
            }
            if (pause > 0 && --pause == 0) board.Resume();
            if (board.State == GORV_GAMESTATE.PLAY && hand.Next(500) == 0)
            {
                board.Pause();
                pause = hand.Next(1, 90);
            }
            if (board.State == GORV_GAMESTATE.BONUS && hand.Next(500) == 0) board.StopBonusTime();
            var (x, y) = (hand.Next(9), hand.Next(9));
            // A swipe starts at 0 to 8 and goes one step up in x or y, so it can also lead to 9,
            // beyond any start.
            if (hand.Next(6) == 0) board.DragFromHere(new(x, y), hand.Next(2) == 0 ? new(x + 1, y) : new(x, y + 1));
            if (board.CanMove && board.IsStable && hand.Next(40) == 0) board.solver.Solve();
            if (board.CanMove && board.IsStable && hand.Next(2000) == 0)
            {
                board[x, y]!.Hit();
                board.reserveDrop = true;
            }
            var rests = board is { State: GORV_GAMESTATE.PLAY, IsStable: true, IsFinishDropAndMatch: true };
            if (rests && RestingBoard.Find(board) is { Length: > 0 } trouble) return trouble;
            // Rest sets the count back, and so does any state but PLAY. A pause or the bonus time
            // therefore never adds up to a board that seems stuck.
            busy = rests || board.State != GORV_GAMESTATE.PLAY ? 0 : busy + 1;
            if (busy > longest) return $"It never comes to rest: {board.Pump.State}";
        }
        return "";
    }
}
