namespace Glintmoor.Engine;

/// Makes a picture of what one camera sees, so many pixels wide and high. Set by whoever draws this world; none where nobody does.
public sealed class Darkroom
{
    public static Darkroom Current => World.Current.Get<Darkroom>();

    public Func<Camera, int, int, Bitmap>? Develop { get; set; }
}
