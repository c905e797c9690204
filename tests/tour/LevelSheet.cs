using Glintmoor.Engine;
using Glintmoor.Engine.Art;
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
        var rows = (levels.Length + Across - 1) / Across;
        var sheet = new Bitmap(Across * Width, rows * Tall, new byte[Across * Width * rows * Tall * 4]);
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
            Put(visitor.Look(Width, Height), sheet, i % Across * Width, i / Across * Tall);
        }
        visitor.Save(sheet);
    }

    static void Put(Bitmap picture, Bitmap sheet, int x, int y)
    {
        for (var row = 0; row < Tall; row++)
            picture.Pixels.AsSpan((Top + row) * Width * 4, Width * 4).CopyTo(sheet.Pixels.AsSpan(((y + row) * sheet.Width + x) * 4));
    }
}
