/*
 * Shows the boards of the level library one after another on a single scene and copies each into a
 * sheet. The scene and its label are made once and reused, so a level must be reset, given time to
 * settle and only then copied.
 */
using Glintmoor.Engine;
using Glintmoor.Engine.Ui;
using Glintmoor.Game.Boards;
using Glintmoor.Game.Data;
using Glintmoor.Levels;

namespace Glintmoor.Tour;

/// <summary>All boards side by side, a picture for each hundred, ten in a row: a designer sees there which levels look alike.</summary>
static class LevelSheet
{
    /// <summary>
    /// Height multiplies before it divides: 200 * 1136 / 640 is 355, while 1136 / 640 alone would
    /// be cut to 1.
    /// </summary>
    const int Across = 10, Page = 100, Width = 200, Height = Width * 1136 / 640, Tall = 220, Top = 55;

    [Stop("levels", OnDemand = true)]
    static void Levels(Visitor visitor)
    {
        var themes = visitor.Run(() => LevelLibrary.Read(Assets.Folder("levels")).Themes);
        var (board, number) = visitor.Run(() =>
        {
            var label = new Label("", TextStyle.Number.At(40)) { Y = 346 };
            visitor.World.Add(new Canvas { Order = 5, Children = [label] });
            return (BoardScene.Make(), label);
        });
        foreach (var (theme, levels) in themes)
            foreach (var page in levels.DistinctBy(l => l.File).Chunk(Page))
            {
                // Sized by the page itself, as the last one may be short: 250 files give 100, 100
                // and 50.
                var sheet = new Sheet(Width, Tall, page.Length, Across);
                foreach (var level in page)
                {
                    visitor.Run(() =>
                    {
                        number.Text = Path.GetFileNameWithoutExtension(level.File);
                        board.Reset(new Level(level.Board));
                        board.StartGame();
                    });
                    visitor.Wait(1);
                    sheet.Add(visitor.Look(Width, Height), Top);
                }
                // Themes after the first put their id in front, so equal file names don't collide.
                visitor.Save(
                    sheet.Picture,
                    $"{(theme == themes[0].Theme ? "" : $"{theme.id}-")}{Path.GetFileNameWithoutExtension(page[0].File)}");
            }
    }
}
