using Glintmoor.Engine;
using Glintmoor.Engine.Ui;

namespace Glintmoor.Game.Lobby;

/// A wide plate above the way into the next level. While it's there, the place's name isn't.
public abstract class LevelPlate : Component
{
    internal const float Width = 416, Height = 90;

    public abstract Element Tree();

    /// Asks its feature anew, and tells whether there's anything to show.
    public abstract bool Redraw();
}
