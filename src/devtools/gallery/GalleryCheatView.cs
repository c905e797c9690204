/*
 * Lays out a tab with a button for each of Theatre.RoomNames, and opens the gallery in the room
 * whose button is clicked.
 */
using Glintmoor.Engine;
using Glintmoor.Engine.Ui;

namespace Glintmoor.Game.Devtools.Gallery;

/// <summary>The developers' pad's tab with a button for each room of the gallery.</summary>
public sealed class GalleryCheatView : Component
{
    [Template(nameof(GalleryCheatView))]
    static SceneObject Layout() => new Element
    {
        Children =
        [
            new Column
            {
                Top = 12, Spacing = 18,
                Children =
                [
                    new Glint(130),
                    new Label("Everything that the toolkit can do, at work. The game waits meanwhile.", TextStyle.Heading.At(24))
                    {
                        Width = 560, Wraps = true,
                    },
                    new Grid { Columns = 2, Cell = new(290, 84), Spacing = 14, Children = [.. Theatre.RoomNames.Select(Door)] },
                ],
            },
        ],
    }.With(new GalleryCheatView(), new Recycler());

    /// <summary>
    /// The room's name is both label and key, and IconOf throws for a name that Theatre doesn't
    /// know. If the gallery is open already, Theatre.Open goes to the room; otherwise it refuses
    /// while something moves in the game.
    /// </summary>
    static Button Door(string room) => new(room, ButtonStyle.Secondary, Theatre.IconOf(room))
    {
        Name = "Gallery" + room, TextSize = 28,
        Clicked = () =>
        {
            Shortcut.StepAside();
            Theatre.Open(room);
        },
    };
}
