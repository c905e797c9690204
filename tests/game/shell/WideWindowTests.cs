/*
 * Checks that screens hold up in a window much wider than the stage. One test draws each canvas
 * template at 32 to 9 and passes the draw list to Ends, which rebuilds shapes from triangles and
 * uses Follow to join neighbours before judging where they stop. The other lays a page over a
 * plane and probes a grid of points for clicks that reach the plane.
 */
using System.Numerics;
using Glintmoor.Engine;
using Glintmoor.Engine.Art;
using Glintmoor.Engine.Ui;
using Glintmoor.Game.Devtools;
using Glintmoor.Game.Shell;
using Plane = Glintmoor.Engine.Ui.Plane;

namespace Glintmoor.Game.Tests.Shell;

public class WideWindowTests
{
    /// <summary>
    /// Centred on the stage, so it reaches left of 0 and right of Camera.Stage.X. A stage 900 high
    /// would give a window 3200 wide.
    /// </summary>
    static readonly Box window = Box.Around(Camera.Stage / 2, new(Camera.Stage.Y * 32 / 9, Camera.Stage.Y));

    // Finds wide shapes that end before the window does. They are parts of a background, a bar or a shade, which must fill the window, if
    // need be with several shapes. Light rays don't count, as they are as high as wide, and fade out.
    static IEnumerable<string> Ends(DrawList list)
    {
        HashSet<Box> boxes = [];
        foreach (var call in list.Calls)
            for (var i = call.FirstIndex; call.Mask == null && i < call.FirstIndex + call.IndexCount; i += 3)
            {
                Vector2 Corner(int at) => list.VertexArray[list.IndexArray[i + at]].Position;
                var (a, b, c) = (Corner(0), Corner(1), Corner(2));
                var box = Box.Between(Vector2.Min(a, Vector2.Min(b, c)), Vector2.Max(a, Vector2.Max(b, c)));
                // Both triangles of an upright rectangle have the same bounds, so the set keeps
                // one box for them. Clipping comes first, so that only the visible part is
                // measured.
                if (box.Touches(window)) boxes.Add(box.Intersect(window).Intersect(call.Clip ?? window));
            }
        // Neighbours must share bottom and top within 1 unit to continue a box. An end is reported
        // only if it lies between the stage's edge and the window's edge; one within the stage is
        // let pass.
        return
            from box in boxes
            where box.Width > 2 * Camera.Stage.X && box.Width > 1.5f * box.Height
            let beside = boxes.Where(o => Math.Abs(o.Y - box.Y) < 1 && Math.Abs(o.Top - box.Top) < 1).ToArray()
            let left = Follow(box.X, at => beside.Where(o => Math.Abs(o.Right - at) < 1).Min(static o => (float?)o.X))
            let right = Follow(box.Right, at => beside.Where(o => Math.Abs(o.X - at) < 1).Max(static o => (float?)o.Right))
            where left > window.X && left < 0 || right < window.Right && right > Camera.Stage.X
            select $"from {left} to {right}, {box.Height} high";
    }

    /// <summary>
    /// Moves an end along touching shapes until none carries it more than 1 further. With boxes
    /// from 0 to 100 and 100 to 250, a right end of 100 moves to 250; there next finds nothing,
    /// gives null, and 250 is returned.
    /// </summary>
    static float Follow(float end, Func<float, float?> next)
    {
        while (next(end) is { } further && Math.Abs(further - end) > 1) end = further;
        return end;
    }

    [Fact]
    public void Every_screen_fills_a_window_of_32_to_9()
    {
        using var world = new World();
        world.Run(static () => Startup.Prepare(with: Toolbox.Bring));
        var (list, art, wrong) = (new DrawList(), new ArtStore(.05f), new List<string>());
        foreach (var name in world.Run(static () => Templates.Names.ToArray()))
        {
            var made = world.Run(() => Templates.Make(name))!;
            if (made is not Canvas) continue;
            world.Run(() =>
            {
                Screen.Current.Size = window.Size;
                world.Add(made);
                list.Build(world, art, 1);
                // Gathers the faults of all screens before asserting, so that one failure names
                // each of them.
                wrong.AddRange(Ends(list).Select(end => $"{name} {end}"));
                made.Destroy();
            });
            world.Tick();
        }
        Assert.Empty(wrong);
    }

    /// <summary>These pages hide the lobby, whose buttons are still there behind them.</summary>
    [Theory]
    [InlineData("PremiumPassProgressPopup")]
    [InlineData("VantleChestPopup")]
    [InlineData("KeldorRaceProgressPopup")]
    public void No_click_falls_through_a_page(string name)
    {
        using var world = new World();
        world.Run(() =>
        {
            Startup.Prepare();
            var lobby = new Plane { Width = Screen.Widest, Height = Camera.Stage.Y };
            world.Add(new Canvas { Children = [lobby] });
            world.Add(Templates.Make(name)!);
            // Probes x from -680 to 1295, thus also left of the stage. A hit on anything but the
            // lobby passes, as does no hit.
            for (var x = -680; x < 1320; x += 25)
                for (var y = 5; y < Camera.Stage.Y; y += 10) Assert.NotSame(lobby, Pointer.Current.HitTest(new(x, y)));
        });
    }
}
