using Glintmoor.Engine;
using Glintmoor.Engine.Ui;

namespace Glintmoor.Game.Devtools.Gallery;

/// A room of the gallery: what hangs in it is there only while somebody looks.
public sealed class Room(string name, Func<Exhibit[]> exhibits) : Element
{
    readonly Grid wall = new() { Top = 128, Columns = 2, Cell = Exhibit.Card, Spacing = 8 };

    public string Title => name;

    public void Open()
    {
        if (wall.Parent == null) Add(wall);
        foreach (var exhibit in exhibits())
        {
            wall.Add(exhibit);
            exhibit.Open();
        }
    }

    public void Close()
    {
        foreach (var exhibit in wall.Children.ToArray()) DestroyNow(exhibit);
    }
}
