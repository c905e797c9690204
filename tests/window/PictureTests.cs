/*
 * Draws a small scene of coloured squares through a `Studio` and compares single pixels of the
 * photograph with the expected colours. `Square` and `At` share one layout, a row every 150 units,
 * so a change to one has to be made in the other too. A second scene is drawn straight to the back
 * buffer, to see whether uploads between frames disturb it.
 */
using Glintmoor.Engine;
using Glintmoor.Engine.Art;
using Glintmoor.Engine.Ui;

namespace Glintmoor.Window.Tests;

/// <summary>Draws without a screen, and checks the pixels that would arrive there.</summary>
public class PictureTests
{
    /// <summary>
    /// Its left pixel is opaque and its right one transparent. Stretched over 100 units, it splits
    /// a square at the middle: as a cutout it keeps the left half, and with `Inverse` the right
    /// one.
    /// </summary>
    static readonly Sprite left =
        new() { Name = "left half", Size = new(100, 100), Bitmap = new Bitmap(2, 1, [255, 255, 255, 255, 0, 0, 0, 0]) };

    [Fact]
    public void Masks_clips_grey_and_light_reach_the_screen()
    {
        using var world = new World();
        Bitmap? picture = null;
        List<int> reds = [];
        world.Run(() => world.Add(new Canvas
        {
            Children =
            [
                Square(0, "#ff0000"),
                Square(1, "#ff0000", grey: true),
                Square(2, "#00ff00", cutout: new Cutout { Box = new(-50, -50, 100, 100), Shape = left }),
                Square(3, "#00ff00", cutout: new Cutout { Box = new(-50, -50, 100, 100), Shape = left, Inverse = true }),
                Square(4, "#0000ff", cutout: new Cutout { Box = new(-50, -50, 50, 100) }),
                Square(5, "#ff0000"),
                Square(5, "#00ff00", additive: true),
            ],
        }));
        // All windows of a process live on one thread.
        Studio.Run(studio =>
        {
            picture = studio.Photograph(world);
            reds = RedsWhilePagesCome(studio);
        });

        Assert.Equal((255, 0, 0), At(picture!, 0, 0));
        var grey = At(picture!, 1, 0);
        Assert.True(grey.R == grey.G && grey.G == grey.B && grey.R is > 40 and < 160);
        // The samples 40 units to either side lie within the square, whose edge is at 50, and well
        // away from the middle, where the halves of the mask meet.
        Assert.Equal((0, 255, 0), At(picture!, 2, -40));
        Assert.NotEqual((0, 255, 0), At(picture!, 2, 40));
        Assert.NotEqual((0, 255, 0), At(picture!, 3, -40));
        Assert.Equal((0, 255, 0), At(picture!, 3, 40));
        Assert.Equal((0, 0, 255), At(picture!, 4, -40));
        Assert.NotEqual((0, 0, 255), At(picture!, 4, 40));
        // Both squares lie in row 5, so the green one adds to the red below it. Drawn without
        // `additive`, it would cover the red and give (0, 255, 0).
        Assert.Equal((255, 255, 0), At(picture!, 5, 0));
        Assert.Equal([255, 255, 255], reds);
    }

    // When a window gets another size, its art is made anew, and pages are
    // uploaded between two frames. Returns the strongest red of each frame.
    static List<int> RedsWhilePagesCome(Studio studio)
    {
        using var world = new World();
        world.Run(() => world.Add(new Canvas { Children = [Square(0, "#ff0000")] }));
        using var gpu = new Gpu(studio.GraphicsDevice);
        // The list is built once and drawn three times, so only the uploads differ between the
        // frames.
        var (frame, art, fit) = (new DrawList(), new ArtStore(1) { AtOnce = true }, new StageFit(320, 240));
        using (world.Enter()) frame.Build(world, art, fit.Scale);
        List<int> reds = [];
        for (var time = 0; time < 3; time++)
        {
            studio.GraphicsDevice.Clear(Microsoft.Xna.Framework.Color.Black);
            gpu.Draw(frame, fit, toScreen: true);
            var pixels = new byte[fit.Width * fit.Height * 4];
            studio.GraphicsDevice.GetBackBufferData(pixels);
            reds.Add(pixels.Where(static (_, i) => i % 4 == 0).Max());
            // Uploading after the pixels are read lets the second and third frame show what an
            // upload does to the drawing after it.
            gpu.Upload(new PagePacker(64, 64).Add(32, 32, new byte[32 * 32 * 4]).Page);
        }
        return reds;
    }

    static Plane Square(int row, Color color, bool grey = false, bool additive = false, Cutout? cutout = null) => new()
    {
        Width = 100, Height = 100, Position = new(0, 400 - row * 150), Tint = color, Cutout = cutout,
        Material = grey || additive ? new Material { Grey = grey ? 1 : 0, Additive = additive } : null,
    };

    static (int R, int G, int B) At(Bitmap picture, int row, int across)
    {
        // Positions count upwards from the stage's middle, pixel lines downwards from the top,
        // with the middle at (320, 568). Row 2 has y = 400 - 300 = 100, so its line is 568 - 100 =
        // 468.
        var at = ((568 - 400 + row * 150) * picture.Width + 320 + across) * 4;
        return (picture.Pixels[at], picture.Pixels[at + 1], picture.Pixels[at + 2]);
    }
}
