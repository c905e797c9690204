using Glintmoor.Engine;
using Glintmoor.Engine.Ui;
using Glintmoor.Game.Boards;
using Glintmoor.Game.Data;
using Glintmoor.Levels;

namespace Glintmoor.Tour;

/// All boards side by side, ten in a row: a designer sees there which levels look alike.
static class LevelSheet
{
    const int Across = 10, Width = 200, Height = Width * 1136 / 640, Tall = 220, Top = 55;

    [Stop("levels", OnDemand = true)]
    static void Levels(Visitor visitor)
    {
        var levels = visitor.World.Run(() => LevelLibrary.Read(Assets.Folder("levels")).Themes.SelectMany(t => t.Levels).ToArray());
        var sheet = new Sheet(Width, Tall, levels.Length, Across);
        var (board, number) = visitor.World.Run(() =>
        {
            var label = new Label("", TextStyle.Heading.At(44)) { Y = 346 };
            visitor.World.Add(new Canvas { Order = 5, Children = [label] });
            return (BoardScene.Make(), label);
        });
        for (var i = 0; i < levels.Length; i++)
        {
            visitor.World.Run(() =>
            {
                number.Text = $"{i + 1}";
                board.Reset(new Level(levels[i].Board, i + 1));
                board.StartGame();
            });
            visitor.Wait(1);
            sheet.Add(visitor.Look(Width, Height), Top);
        }
        visitor.Save(sheet.Picture);
    }
}
