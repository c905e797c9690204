/*
 * Exercises tools and controls of several kinds, from seeded random numbers and outlines to sound,
 * toasts, buttons, pages and translated texts. Apart from the test of directions, each test works
 * inside a world of its own through world.Run. Fades and other animations get only the ticks that
 * a test gives them, so checks stand on both sides of the moment when an effect ends. Gestures are
 * played by reporting pointer events to Input.Current and ticking, and Startup.Prepare comes first
 * where a toast is shown or a page is dragged.
 */
using Glintmoor.Engine;
using Glintmoor.Engine.Ui;
using Glintmoor.Game.Attic;
using Glintmoor.Game.Shell;

namespace Glintmoor.Game.Tests.Toolkit;

public class ToolTests
{
    [Fact]
    public void A_seed_gives_the_same_numbers_for_ever()
    {
        using var world = new World();
        world.Run(() =>
        {
            VoskTool.Seed = 0;
            // Each step multiplies the seed by 214013, adds 2531011 and takes the number from the
            // upper bits. Seed 0 gives 2531011, and divided by 65536 that is 38; seed 1 gives
            // 2745024 and so 41. Anything that relies on a stored seed changes if this sequence
            // does.
            Assert.Equal([38, 7719, 21238, 2437], Enumerable.Range(0, 4).Select(_ => VoskTool.Rand(0, 32768)));
            VoskTool.Seed = 1;
            Assert.Equal([41, 18467, 6334], Enumerable.Range(0, 3).Select(_ => VoskTool.Rand(0, 32768)));
            var seed = VoskTool.Seed;
            // With a single possible result no step is used up, so the numbers that follow stay
            // the same.
            Assert.Equal(5, VoskTool.Rand(5, 5));
            Assert.Equal(seed, VoskTool.Seed);
            var seen = new List<int>();
            // Both ends count, which makes five numbers. True from the callback asks for the next
            // one and false stops; sorting the five shows that none came twice.
            VoskTool.ExecuteForEachRandomIndex(0, 4, i => { seen.Add(i); return seen.Count < 5; });
            Assert.Equal([0, 1, 2, 3, 4], seen.Order());
        });
    }

    [Fact]
    public void Blocks_are_outlined_with_their_holes()
    {
        using var world = new World();
        world.Run(() =>
        {
            // An outline ends on the point it began with, so there is one point more than there
            // are edges: 5 for a single block, 9 for eight edges.
            Assert.Equal(
                [new(-1, -1), new(0, -1), new(0, 0), new(-1, 0), new(-1, -1)],
                VoskTool.CreateEdgePointsForLabel(new byte[,] { { 1 } }, 1)!);
            // Eight blocks around an empty middle have an outer and an inner outline.
            Point[] ring = [new(0, 0), new(1, 0), new(2, 0), new(0, 1), new(2, 1), new(0, 2), new(1, 2), new(2, 2)];
            Assert.Equal(2, Outlines(ring).Count);
            // Without the last two blocks the middle is open to the outside, and both outlines
            // become one.
            Assert.Single(Outlines(ring[..^2]));
            Assert.Equal(2, Outlines([new(0, 0), new(2, 0)]).Count);
            // Two blocks that touch only at a corner share one outline of eight edges.
            foreach (var grid in (byte[][,])[new byte[,] { { 1, 0 }, { 0, 1 } }, new byte[,] { { 0, 1 }, { 1, 0 } }])
                Assert.Equal(9, VoskTool.CreateEdgePointsForLabel(grid, 1)!.Count);
            var corners = Outlines([new(0, 0)])[0].Vertices;
            // The line of .1 is centred on the edge of the block, so it sticks out .05 on either
            // side of a width of 1.
            Assert.Equal(1.1f, corners.Max(v => v.X) - corners.Min(v => v.X), .01f);
        });

        static List<LineMesh> Outlines(Point[] blocks) =>
            VoskTool.CreateBoundMeshFromBlocks(blocks, 1, 1, .07f, .1f, 3, LineOffset.Centered, LineOffset.Centered);
    }

    /// <summary>
    /// A greater y lies north and a greater x lies west, so (2, 1) is SW of (1, 2). Any slant is a
    /// diagonal, however uneven: 5 across and 9 up is still NE. Only the four straight neighbours
    /// are adjacent, which leaves out diagonals and the point itself.
    /// </summary>
    [Theory]
    [InlineData(3, 3, 3, 4, Point.CardinalDirection.N, true)]
    [InlineData(5, 0, 0, 9, Point.CardinalDirection.NE, false)]
    [InlineData(0, 1, 1, 1, Point.CardinalDirection.W, true)]
    [InlineData(1, 2, 2, 1, Point.CardinalDirection.SW, false)]
    [InlineData(4, 4, 4, 4, Point.CardinalDirection.None, false)]
    public void A_point_lies_in_one_of_eight_directions(int x, int y, int otherX, int otherY, Point.CardinalDirection way, bool isBeside)
    {
        Point point = new(x, y), other = new(otherX, otherY);
        Assert.Equal((way, isBeside), (point.DirectionTo(other), point.Adjacent(other)));
    }

    [Fact]
    public void Music_gives_way_to_other_music_and_volumes_reach_what_plays()
    {
        using var world = new World();
        world.Run(() =>
        {
            var names = SoundClip.AllNames.Take(3).ToArray();
            // Looks the player up at each call, and throws if the clip has none, so a clip must
            // have been started before it's asked for.
            SoundPlayer Player(int clip) => VoskSound.Instance.Find(names[clip])!.First!;
            VoskSoundHelper.PlayBGM(names[0], useFade: false);
            VoskSoundHelper.Play(names[1], .5f, loop: true);
            (VoskSoundHelper.VolumeBGM, VoskSoundHelper.VolumeSFX) = (.6f, .2f);
            // The second clip was started at .5 and now plays at .2: a new volume replaces the one
            // given at the start.
            Assert.Equal((.6f, .2f), (Player(0).Volume, Player(1).Volume));
            VoskSoundHelper.PlayBGM(names[2]);
            // Halfway through fading out, .6 has come down to .3, and the new music waits until
            // the old is gone.
            world.Tick(15);
            Assert.Equal(.3f, Player(0).Volume, .02f);
            Assert.False(VoskSoundHelper.IsPlaying(names[2]));
            // After 85 ticks in all, the old music has ended and the new one has reached the full
            // volume.
            world.Tick(70);
            Assert.Equal((false, true, .6f), (Player(0).IsPlaying, Player(2).IsPlaying, Player(2).Volume));
            VoskSoundHelper.StopAll();
            Assert.False(Player(1).IsPlaying || Player(2).IsPlaying);
        });
    }

    [Fact]
    public void A_toast_drops_others_until_it_is_gone_even_when_it_is_swept_away()
    {
        using var world = new World();
        world.Run(() =>
        {
            Startup.Prepare();
            MessageBoxAnim.Show("First", 500);
            // Comes while the first toast is up, so it's dropped and not kept for later.
            MessageBoxAnim.Show("Second", 500);
            var toast = Assert.Single(Pool.GetUsingItems<MessageBoxAnim>()).Require<MessageBoxAnim>();
            Assert.Equal("First", toast.messageText.Text);
            Assert.True(toast.scaleRoot.Size.X > toast.messageText.Size.X + 40, "The plate is as wide as its text.");
            world.Tick(60);
            Assert.True(MessageBoxAnim.isMessaging);
            world.Tick(120);
            Assert.False(MessageBoxAnim.isMessaging);
            MessageBoxAnim.Show("Third", 500);
            // The toast is destroyed before its animation can end. If isMessaging stayed true
            // after that, no later toast would ever be shown.
            SceneObject.DestroyNow(Assert.Single(Pool.GetUsingItems<MessageBoxAnim>()));
            world.Tick(2);
            Assert.False(MessageBoxAnim.isMessaging);
        });
    }

    [Fact]
    public void A_button_shows_its_state_in_all_its_parts()
    {
        using var world = new World();
        world.Run(() =>
        {
            // Read only for what the reading itself does; the value is dropped.
            _ = Pointer.Current;
            ColorBlock colors = new() { normal = "#111111", highlighted = "#222222", pressed = "#333333", selected = "#444444" };
            ButtonGraphics first = new("First") { X = -150, colors = colors }, second = new("Second") { X = 150, colors = colors };
            world.Add(new Canvas { Children = [first, second] });
            world.Tick();
            // Each row goes on from the state the last one left, so the order matters. The first
            // button stays selected while the second is pointed at and pressed, and loses that
            // only when the second is released.
            foreach (var (kind, button, one, other) in new[]
            {
                (InputKind.PointerMove, first, "#222222", "#111111"), (InputKind.PointerDown, first, "#333333", "#111111"),
                (InputKind.PointerUp, first, "#444444", "#111111"), (InputKind.PointerMove, second, "#444444", "#222222"),
                (InputKind.PointerDown, second, "#444444", "#333333"), (InputKind.PointerUp, second, "#111111", "#444444"),
            })
            {
                Input.Current.Report(new(kind, button.Bounds.Center, 1));
                // Gives the colours time to blend into the new state.
                world.Tick(20);
                // The wanted colours are greys, so comparing red covers the other channels too.
                foreach (var (shown, wanted) in new[] { (first, one), (second, other) })
                    Assert.All(shown.GetAllInChildren<Visual>().Skip(1), part => Assert.Equal(((Color)wanted).R, part.Tint.R, .001f));
            }
        });
    }

    [Fact]
    public void A_flick_turns_one_page_and_a_slow_drag_settles_on_the_nearest()
    {
        using var world = new World();
        world.Run(() =>
        {
            Startup.Prepare();
            var pager = new ScrollPage { Width = 640, Height = 1136, Pages = [new(), new(), new()] };
            world.Add(new Canvas { Children = [pager] });
            var moves = new List<int>();
            pager.onMoveTo = moves.Add;
            world.Tick();
            // 120 units are less than a fifth of the width, but at 30 a tick this is a flick and
            // turns the page.
            Drag(400, 280, 4);
            Assert.Equal([1], moves);
            world.Tick(120);
            Assert.Equal(1, pager.CurrentIndex);
            // 200 units at 5 a tick are slow and less than half a page, so the pager settles back
            // on page 1. It reports that too, which is the second 1 in the moves.
            Drag(400, 200, 40);
            world.Tick(120);
            Assert.Equal((1, 0f), (pager.CurrentIndex, MathF.Round(pager.Pages[1].WorldPosition.X - 320)));
            // 480 units are more than half a page, so page 2 is now the nearest.
            Drag(600, 120, 40);
            world.Tick(120);
            Assert.Equal([1, 1, 2], moves);
            Assert.True(pager.Pages[2].IsShown && !pager.Pages[0].IsShown);

            void Drag(float from, float to, int ticks)
            {
                // Moves in even steps with a tick after each, so the number of ticks sets the
                // speed that the pager sees.
                var input = Input.Current;
                input.Report(new(InputKind.PointerMove, new(from, 500)));
                input.Report(new(InputKind.PointerDown, new(from, 500), 1));
                for (var i = 1; i <= ticks; i++)
                {
                    input.Report(new(InputKind.PointerMove, new(from + (to - from) * i / ticks, 500)));
                    world.Tick();
                }
                input.Report(new(InputKind.PointerUp, new(to, 500), 1));
                world.Tick();
            }
        });
    }

    [Fact]
    public void Pages_that_are_taken_out_can_be_shown_again()
    {
        using var world = new World();
        world.Run(() =>
        {
            var seen = "";
            var pager = new ScrollPage(useIndicator: true)
            {
                Width = 640, Height = 1136, onAppearPage = (_, page) => seen += page.Name,
                Pages = [new() { Name = "a" }, new() { Name = "b" }, new() { Name = "c" }],
            };
            world.Add(new Canvas { Children = [pager] });
            // Three steps with only two pages ahead: the third changes nothing and reports no
            // page, hence "abcb" after the step back.
            for (var i = 0; i < 3; i++) pager.MoveNext();
            pager.MovePrev();
            Assert.Equal((1, "abcb"), (pager.CurrentIndex, seen));
            var first = pager.RemovePage(0)!;
            // Page "a" was out of sight when it was removed. It has to come back shown, or its
            // next owner would get an invisible page.
            Assert.True(first.IsShown);
            pager.RemovePage(1);
            pager.RemovePage(0);
            Assert.Null(pager.RemovePage(0));
            seen = "";
            // The first page added to an empty pager becomes the current one and is reported as
            // appearing.
            pager.AddPage(first);
            Assert.Equal((0, "a"), (pager.CurrentIndex, seen));
        });
    }

    [Fact]
    public void Texts_follow_the_language_and_fall_back_to_English()
    {
        using var world = new World();
        world.Run(() =>
        {
            // Has to come before Initialize, which reads the table. The `\\n` is a backslash and
            // an n once the JSON is read, so the line break in the label is made by the
            // localization.
            Resources.Replace("Localization/test", """
                [{ "key": "Language", "values": ["English", "Korean"] },
                 { "key": "play", "values": ["Play\\nnow", "플레이"] }]
                """);
            LocalizationHelper.Initialize();
            LocalizationHelper.ChangeLanguage(DeviceLanguage.English);
            // No key is given, so the name of the label serves as one.
            var label = new Label { Name = "play" }.With(new LocalizationText());
            world.Add(new Canvas { Children = [label] });
            Assert.Equal("Play\nnow", label.Text);
            LocalizationHelper.ChangeLanguage(DeviceLanguage.Korean);
            Assert.Equal("플레이", label.Text);
            // The table has no column for Japanese, so the first language has to step in.
            LocalizationHelper.ChangeLanguage(DeviceLanguage.Japanese);
            Assert.Equal("Play\nnow", label.Text);
        });
    }
}
