using Glintmoor.Engine;

namespace Glintmoor.Game.Attic.Older;

/// <summary>Takes pictures of what its camera sees. The camera itself shows nothing on the stage.</summary>
public sealed class RenderTextureCamera : Component
{
    public bool useFullScreen { get; init; }
    public int width { get; set; } = 256;
    public int height { get; set; } = 256;

    protected override void OnWake()
    {
        if (useFullScreen) (width, height) = ((int)VoskTool.GetScreenPixelSize().X, (int)VoskTool.GetScreenPixelSize().Y);
    }

    /// <summary>What the camera sees now. The picture stays empty in a game that isn't drawn.</summary>
    public Bitmap BuildTexture2D() =>
        Darkroom.Current.Develop?.Invoke((Camera)Object, width, height) ?? new Bitmap(width, height, new byte[width * height * 4]);

    public void BuildTexture2D(Bitmap texture) => VoskTool.MergeTexture2D(texture, [BuildTexture2D()], 1, 1);

    public static void Clear(Bitmap texture) => Array.Clear(texture.Pixels);
}
