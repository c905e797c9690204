/*
 * Fills a grid with newly made exhibits when its scene is entered, and destroys them when it's
 * left, so that nothing of them carries over to the next visit.
 */
using Glintmoor.Engine;
using Glintmoor.Engine.Ui;
using Glintmoor.Game.Attic.Legacy;

namespace Glintmoor.Game.Devtools.Gallery;

/// <summary>A room of the gallery. Its exhibits exist only while the room is shown.</summary>
public sealed class Room(Func<Exhibit[]> exhibits) : Component, IGameScene
{
    /// <summary>
    /// Above the wall's camera at -20 and below the foyer's at .5.
    /// </summary>
    const float Depth = -10;

    readonly Grid wall = new() { Top = 118, Columns = 2, Cell = Exhibit.Card, Spacing = 8 };

    internal static SceneObject Make(string name, Func<Exhibit[]> exhibits)
    {
        var room = new Room(exhibits);
        return Member.Make(name, Depth, room, room.wall);
    }

    public void DoDataExchange() { }

    public void OnEnterScene(object? param)
    {
        foreach (var exhibit in exhibits())
        {
            // The exhibit has to be in the tree before Open, which uses its World.
            wall.Add(exhibit);
            exhibit.Open();
        }
    }

    public void OnLeaveScene()
    {
        // Works on a copy, because destroying an exhibit changes the list of children.
        foreach (var exhibit in wall.Children.ToArray()) SceneObject.DestroyNow(exhibit);
    }

    public void OnEscape() => Theatre.GoBack();
}
