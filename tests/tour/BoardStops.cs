/*
 * Puts a board with a plain level straight into the world, without lobby or pages, and photographs
 * one move on it.
 */
using Glintmoor.Engine.Ui;
using Glintmoor.Game.Boards;
using Glintmoor.Game.Boards.Engine;
using Glintmoor.Game.Data;

namespace Glintmoor.Tour;

static class BoardStops
{
    [Stop("board", 20)]
    static void Board(Visitor visitor)
    {
        visitor.Run(() =>
        {
            visitor.World.Add(new Canvas { Order = -100, Children = [new EveningMoor()] });
            var board = BoardScene.Make();
            board.Reset(new Level(BoardText.Plain()));
            board.StartGame();
        });
        visitor.Wait(2);
        visitor.Photograph();

        // The hinted move: four blue jewels in the left column.
        visitor.Drag(new(116, 580), new(48, 580));
        // Taken right after the drag; the picture .3 seconds later shows a further stage of the
        // same move.
        visitor.Photograph("match");
        visitor.Wait(.3);
        visitor.Photograph("fall");
    }
}
