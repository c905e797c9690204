namespace Glintmoor.Engine;

/// <summary>Renders what one camera sees into a bitmap. `Develop` takes the width and height in pixels; it's null where the world isn't drawn.</summary>
public sealed class Darkroom
{
    public static Darkroom Current => World.Current.Get<Darkroom>();

    public Func<Camera, int, int, Bitmap>? Develop { get; set; }
}
