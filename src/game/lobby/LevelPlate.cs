using Glintmoor.Engine;
using Glintmoor.Engine.Ui;

namespace Glintmoor.Game.Lobby;

/// <summary>A wide plate above the level button. While it's shown, the name of the level's episode isn't.</summary>
public abstract class LevelPlate : Component
{
    internal const float Width = 416, Height = 90;

    public abstract Element Tree();

    /// <summary>Updates the plate, and returns whether it has anything to show.</summary>
    public abstract bool Redraw();
}
