/*
 * Checks computed shapes and moving components by building small scenes and reading back their
 * vertices, positions and sizes. Each test goes through Run, which makes a world, runs the test
 * inside it and disposes it. Where something takes time, the test moves it on with world.Tick, so
 * the number of ticks decides what has happened by the time an assertion runs. Components that
 * compute on request are driven by calls such as Commit, ApplyForce or Fit instead.
 */
using Glintmoor.Game.Attic;
using System.Numerics;
using Glintmoor.Engine;
using Glintmoor.Engine.Ui;

namespace Glintmoor.Game.Tests.Toolkit;

/// <summary>Shapes that are computed, and components that follow the mouse or the size of the screen.</summary>
public class ShapeTests
{
    /// <summary>
    /// The arguments follow a first entry, `Glintmoor`, so `--developer` comes second. Each call
    /// has a world of its own, disposed even when an assertion throws, which lets one test call Run
    /// twice to compare two sets of arguments.
    /// </summary>
    static void Run(Action<World> test, params string[] arguments)
    {
        using var world = new World(new WorldOptions { Arguments = ["Glintmoor", .. arguments] });
        world.Run(() => test(world));
    }

    /// <summary>
    /// The range starts out as 0 to 10: 5 shows half of the 100 units, while 20 and -3 are held to
    /// its ends.
    /// </summary>
    [Theory]
    [InlineData(5, 50), InlineData(20, 100), InlineData(-3, 0)]
    public void A_picture_shows_as_much_as_its_value(float value, float width) => Run(world =>
    {
        var picture = new MeshFilter { Mesh = Mesh.Quad(new(0, 0, 100, 40)) };
        var progress = new SpriteProgress { value = value };
        world.Add(picture.With(progress));
        // The texture is cut at the same share as the shape, 50 units and .5 for a value of 5, so
        // the picture is cropped and not squeezed.
        Assert.Equal((width, width / 100), (picture.Mesh!.Bounds.Width, picture.Mesh.Texture![3].X));
        (progress.min, progress.value) = (10, 0);
        // The lower end now equals the upper end of 10, a range without length. No share can be
        // worked out from it, so the picture has to keep the width it had.
        progress.Commit();
        Assert.Equal(width, picture.Mesh.Bounds.Width);
    });

    [Fact]
    public void Borders_keep_their_size_while_the_middle_grows() => Run(static world =>
    {
        var picture = new MeshFilter { Mesh = Mesh.Quad(new(0, 0, 100, 100)), Scale = new(2, 1) };
        var expand = new SpriteExpand { uvRate = new(.25f, .25f, .5f, .5f) };
        world.Add(picture.With(expand));
        // Commit runs after each round, so the second round proves that a picture already expanded
        // isn't expanded once more.
        for (var again = 0; again < 2; again++, expand.Commit())
        {
            // Vertices 5 and 10 are the inner corners of a grid of four by four vertices, counted
            // row by row. The picture is drawn at double width, so a border of 5 in the mesh
            // appears 10 wide, as thick as the border of 10 in height.
            Assert.Equal((5, 95, 10, 90), (
                Round(picture.Mesh!.Vertices[5].X),
                Round(picture.Mesh.Vertices[10].X),
                Round(picture.Mesh.Vertices[5].Y),
                Round(picture.Mesh.Vertices[10].Y)));
            Assert.Equal((30, 70), (Round(picture.Mesh.Texture![5].X * 100), Round(picture.Mesh.Texture[10].X * 100)));
        }
        static int Round(float number) => (int)MathF.Round(number);
    });

    [Fact]
    public void What_flies_along_a_path_can_take_the_straight_line_turn_and_rest_at_the_end() => Run(static world =>
    {
        SceneObject star = new(), goal = new() { Position = new(100, 100) };
        var path = new TrackerHandler
        {
            trackerName = "coinbank", createObject = () => star,
            objCount = 1, isRotate = true, scaleRatio = 0, rightRatio = 0,
        };
        world.Add(goal.With(path));
        var flight = path.StartTracking(default, goal);
        world.Tick(45);
        // With both ratios at 0 the star keeps its scale of 1 and stays on the diagonal to (100,
        // 100), where X equals Y. Its turn of -45 degrees follows that heading.
        Assert.Equal((1, -45, 0), (star.Scale.X, MathF.Round(star.Rotation), MathF.Round(star.WorldPosition.X - star.WorldPosition.Y)));
        world.Tick(20);
        // After 65 ticks the star has arrived but the flight still counts as under way; after 75
        // it is over. Whoever waits for the flight therefore sees the star rest at the goal first.
        Assert.Equal((goal.WorldPosition, false), (star.WorldPosition, flight.IsCompleted));
        world.Tick(10);
        Assert.True(flight.IsCompleted);
    });

    [Fact]
    public void No_damage_to_a_path_keeps_the_game_from_going_on() => Run(static _ =>
    {
        var file = Resources.Bytes("ObjectTracker/TrackerBinary/coinbank")!;
        // Small values name other types of members.
        for (var i = 0; i < file.Length; i++)
            foreach (var value in (byte[])[(byte)~file[i], 8, file[i]])
            {
                // The last of the three values is the byte that stood there, so only one byte is
                // wrong at a time and the data is whole again before the next one is touched.
                file[i] = value;
                // Any answer will do here, null included: the test fails only if Read throws.
                TrackerInfo.Read("coinbank", file);
            }
        Assert.NotNull(TrackerInfo.Read("coinbank", file));
        // Nine bytes short, the data ends too early, and Read has to answer null instead of a path
        // with a piece missing.
        Assert.Null(TrackerInfo.Read("coinbank", file[..^9]));
    });

    [Fact]
    public void Discs_and_rings_close() => Run(static world =>
    {
        MeshFilter disc = new(), ring = new();
        disc.Add(new PlaneRoundSpotObject { divideCount = 4 });
        ring.Add(new PlaneRoundSpotObject { divideCount = 3, innerRadius = .5f });
        world.Add(disc);
        world.Add(ring);
        world.Tick();
        // Vertices 0 to 3 lie on the rim and 4 is the centre. The last triangle goes back to
        // vertex 0, which closes the disc.
        Assert.Equal([4, 0, 1, 4, 1, 2, 4, 2, 3, 4, 3, 0], disc.Mesh!.Triangles);
        // Three parts need three pairs of vertices, and two triangles each: 3 × 2 × 3 = 18
        // indices. Sharing the first pair at the end keeps the count at 6 and not 8.
        Assert.Equal((6, 18), (ring.Mesh!.Vertices.Length, ring.Mesh.Triangles.Length));
        // The last part joins the pair 4 and 5 to the pair 0 and 1; without that the ring would
        // stay open.
        Assert.Equal([4, 5, 1, 4, 1, 0], ring.Mesh.Triangles[^6..]);
    });

    [Fact]
    public void Copies_are_used_again() => Run(static _ =>
    {
        var told = new List<(int, int)>();
        var recycler = new ObjectRecycler(static () => new SceneObject(), 3);
        // Listening begins after the constructor, so the first report is that of the first object
        // taken, (2, 3).
        recycler.onObjectRecyclerChanged += (free, all) => told.Add((free, all));
        // Reading nextFree takes an object, so each read counts. The first three reads use up the
        // stock and the fourth has to make one more, which raises the total from 3 to 4.
        var taken = Enumerable.Range(0, 4).Select(_ => recycler.nextFree).ToArray();
        recycler.freeObject(taken[1]);
        Assert.Same(taken[1], recycler.nextFree);
        Assert.Equal([(2, 3), (1, 3), (0, 3), (0, 4), (1, 4), (0, 4)], told);
    });

    [Fact]
    public void Signs_are_drawn_from_spot_to_spot() => Run(static world =>
    {
        var (drawn, held) = (0, 0);
        world.Add(new SceneObject().With(new InputManager(), new InputPatternManager()));
        InputPatternManager.RegisterPattern("159", () => drawn++);
        InputManager.onMousePress += _ => held++;
        world.Tick();
        // These three places are the spots 1, 5 and 9 of the registered pattern.
        Draw(new(107, 190), new(320, 568), new(533, 946));
        Draw(new(10, 10), new(107, 190), new(320, 568), new(533, 946));      // begins beside the spots
        Draw(new(107, 190), new(320, 568), new(533, 946), new(630, 1130));      // ends beside them
        // Only the first way is a sign: a place beside the spots at either end spoils the other
        // two. The press is reported once for each tick with the pointer down, one per place, and
        // not in the tick after it is lifted.
        Assert.Equal((1, 3 + 4 + 4), (drawn, held));

        void Draw(params Vector2[] way)
        {
            Input.Current.Report(new InputEvent(InputKind.PointerDown, way[0], 1));
            foreach (var place in way)
            {
                Input.Current.Report(new InputEvent(InputKind.PointerMove, place));
                // Each place gets a tick of its own, so that the managers see the pointer there
                // before it moves on.
                world.Tick();
            }
            Input.Current.Report(new InputEvent(InputKind.PointerUp, way[^1], 1));
            world.Tick();
        }
    });

    [Fact]
    public void Screens_give_way_to_notches_only_for_developers()
    {
        Run(static world => Assert.Equal(0, Move(world)));
        Run(static world => Assert.Equal(-30, Move(world)), "--developer");

        static float Move(World world)
        {
            var title = new Element { Width = 10, Height = 10 };
            world.Add(new Canvas { Children = [title.With(new SimpleSafeArea { sensitivity = .5f })] });
            var before = title.Y;
            SimpleSafeArea.SizeDifferenceUp = 60;
            // Setting the same height again must not move the title again: 60 times the
            // sensitivity of .5 is 30, and a second move would make it 60.
            SimpleSafeArea.SizeDifferenceUp = 60;
            return title.Y - before;
        }
    }

    /// <summary>
    /// The four numbers are the changes of the bottom and top edges, first for a notch of 60, then
    /// for a bar of 30. Size spreads the change over both ends, 30 and 30 for the notch. Offset
    /// moves one edge by the whole height: the far one when expanding, the near one when shrinking.
    /// </summary>
    [Theory]
    [InlineData(SimpleSafeArea.Type.Expand, SimpleSafeArea.TargetValue.Size, -30, 30, -15, 15)]
    [InlineData(SimpleSafeArea.Type.Expand, SimpleSafeArea.TargetValue.Offset, -60, 0, 0, 30)]
    [InlineData(SimpleSafeArea.Type.Shrink, SimpleSafeArea.TargetValue.Offset, 0, -60, 30, 0)]
    public void Elements_grow_or_shrink_by_the_height_of_a_notch_or_a_bar(
        SimpleSafeArea.Type type, SimpleSafeArea.TargetValue value, float notchBottom, float notchTop, float barBottom, float barTop) =>
        Run(world =>
        {
            (SimpleSafeArea.SizeDifferenceUp, SimpleSafeArea.SizeDifferenceDown) = (60, 30);
            // A fixed height, a stretched element and one anchored to both corners have to give
            // the same edges, however their size comes about.
            foreach (var area in (Element[])[new() { Height = 200 }, new() { Stretch = true }, new() { Anchors = (default, Vector2.One) }])
                foreach (var (side, edges) in new[]
                {
                    (SimpleSafeArea.Pivot.UpNotch, (notchBottom, notchTop)), (SimpleSafeArea.Pivot.DownNotch, (barBottom, barTop)),
                })
                {
                    world.Add(new Canvas { Children = [area] });
                    // Measured afresh for each side, because the same element goes through both.
                    var before = area.Bounds;
                    var safe = new SimpleSafeArea { move = side, type = type, targetValue = value };
                    area.Add(safe);
                    safe.ApplyForce();
                    Assert.Equal(edges, (area.Bounds.Y - before.Y, area.Bounds.Top - before.Top));
                    safe.Remove();
                }
        }, "--developer");

    [Fact]
    public void Cameras_see_as_much_from_side_to_side_on_every_screen() => Run(static world =>
    {
        var (camera, fitter) = (new Camera(), new CameraSizeFitter());
        world.Add(camera.With(fitter));
        Assert.Equal(10, camera.HalfHeight, 3);
        fitter.Fit(new(1080, 2400));
        // To keep the width in view, the height grows with the shape of the screen. 2400 / 1080 is
        // 2.222 against 1136 / 640, or 1.775, and 10 × 2.222 / 1.775 gives 12.52.
        Assert.Equal(12.52f, camera.HalfHeight, 2);
        Assert.Equal(-1, Display.VoskTool.ConvertPixelToMillimeter(null, 3));
    });

    [Fact]
    public void Half_of_a_change_of_pages_covers_the_stage() => Run(static world =>
    {
        foreach (PageTransition way in new PageTransition[] { new FadeTransition(1), new SpotlightTransition(1) })
        {
            var closing = way.Close();
            // Closing is half of a transition of one second, 30 ticks: still running after 29,
            // done after 31.
            world.Tick(29);
            Assert.False(closing.IsCompleted);
            world.Tick(2);
            Assert.True(closing.IsCompleted);
            way.End();
        }
        world.Tick();
        // End has to take away what covered the stage, by the next tick at the latest.
        Assert.DoesNotContain(world.Root.Children, static c => c.Name.Contains("Transition"));
    });
}
