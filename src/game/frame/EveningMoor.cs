using Glintmoor.Engine.Ui;

namespace Glintmoor.Game.Frame;

/// The moor behind a level. Its moon isn't painted on it: very wide windows show the moor's mirror image, too.
public sealed class EveningMoor : Image
{
    public EveningMoor() : base("bg-play")
    {
        TakesTouch = false;
        Add(new Image("moon") { Position = new(690, 318), TakesTouch = false });
    }
}
