using Glintmoor.Engine.Ui;

namespace Glintmoor.Game.Frame;

/// <summary>The moor behind a level. The moon is a picture of its own, since very wide windows also show the moor mirrored on both sides.</summary>
public sealed class EveningMoor : Image
{
    public EveningMoor() : base("bg-play")
    {
        TakesTouch = false;
        Add(new Image("moon") { Position = new(690, 318), TakesTouch = false });
    }
}
