using Glintmoor.Engine;

namespace Glintmoor.Game.Frame;

/// <summary>The sparks that fly when the player has won something.</summary>
public static class Sparkle
{
    public static ParticleStyle Burst => new()
    {
        Sprites = [Sprites.Find("stardust"), Sprites.Find("fx-spark")],
        Count = 36, Life = (.6f, 1.3f),
        Speed = (250, 900), Gravity = 700, Drag = .3f,
        Size = (16, 42),
    };
}
