using Glintmoor.Engine;
using Glintmoor.Game.Boards;
using Glintmoor.Game.Boards.Engine;
using Glintmoor.Game.Data;
using Glintmoor.Levels;

namespace Glintmoor.Game.Tests.Boards;

public class BorrowedTests
{
    /// <summary>A pooled object that isn't given back makes the game slower with every level.</summary>
    [Fact]
    public void Boards_give_back_what_they_borrow()
    {
        using var world = new World();
        world.Run(() =>
        {
            var recorder = new PoolSimpleRecorder();
            PoolManager.Instance.SubjectManager.SubscribeSubjects(recorder);
            var levels = LevelLibrary.Read(Assets.Folder("levels")).Themes[0].Levels.Where(static (_, i) => i % 40 == 20).ToArray();
            var board = BoardScene.Make();
            Dictionary<string, int> Round()
            {
                foreach (var level in levels) Play(world, board, level.Board);
                // Each round ends with the same board, so that the counts can be compared.
                board.Reset(new Level(TestGame.Calm()));
                world.Tick(240);
                return recorder.recordsDictionary.ToDictionary(static r => r.Key, static r => r.Value.Count);
            }
            var (first, second) = (Round(), Round());
            Assert.True(first.Count > 10);
            // One jewel for each cell: a level that is left in the middle of a move gives back all of its own.
            Assert.Equal(81, second.Where(static r => r.Key.StartsWith("block_", StringComparison.Ordinal)).Sum(static r => r.Value));
            var grown = second.Where(r => r.Value > first.GetValueOrDefault(r.Key));
            Assert.Equal("", string.Join(", ", grown.Select(r => $"{r.Key}: {first.GetValueOrDefault(r.Key)}, then {r.Value}")));
        });
    }

    static void Play(World world, GameManager board, Level.GameData level)
    {
        VoskTool.Seed = 5;
        board.Reset(new Level(level));
        board.StartGame();
        for (var (tick, moves) = (0, 0); tick < 1500 && moves < 8; tick++)
        {
            world.Tick();
            if (board is not { State: GORV_GAMESTATE.PLAY, IsStable: true, IsFinishDropAndMatch: true }
                    || ((SolverIdle)board.solver).FindBest() is not { } best)
                continue;
            board.Swipe(best.From.PT, best.To.PT);
            moves++;
        }
    }
}
