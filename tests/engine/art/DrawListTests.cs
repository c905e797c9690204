/*
 * Checks in which order a DrawList draws a world, how it joins things into calls and what a frame
 * costs. For the order, Sign visuals write their text into the shared list `drawn` when they are
 * painted, and Draw returns these texts as one line. The other tests read vertices, calls or
 * allocated bytes from the list itself. The world is entered by hand here, and `inside` is
 * disposed before the world because it is declared after it.
 */
using Glintmoor.Engine.Art;
using Glintmoor.Engine.Ui;

namespace Glintmoor.Engine.Tests.Art;

public class DrawListTests
{
    /// <summary>
    /// Static so that the nested Sign can reach it. xunit runs the tests of one class one after
    /// another, so no two tests write to it at the same time.
    /// </summary>
    static readonly List<string> drawn = [];

    sealed class Sign(string text) : Visual
    {
        protected override void Draw(Painter painter) => drawn.Add(text);
    }

    /// <summary>
    /// Makes a new list and a new store for each call, so nothing these two remember carries over
    /// to the next call.
    /// </summary>
    static string Draw(World world)
    {
        drawn.Clear();
        new DrawList().Build(world, new ArtStore(1), 1);
        return string.Join(' ', drawn);
    }

    [Fact]
    public void Camera_layer_order_depth_and_place_decide_in_this_order()
    {
        using var world = new World();
        using var inside = world.Enter();
        world.Add(new Sign("camera") { Camera = new Camera { Depth = 1 } });
        world.Add(new Sign("layer") { Layer = SortingLayer.Particle, Order = -5 });
        world.Add(new Sign("order") { Order = 1, Z = 9 });
        world.Add(new Sign("near") { Z = -1 });
        world.Add(new Sign("first"));
        world.Add(new Sign("second"));
        world.Add(new Sign("under") { Order = -1 });
        // Each sign wins or loses by one rule. `camera` comes last by the depth of its camera, and
        // `layer` follows `order` in spite of its order of -5. `order` follows `near` although its
        // Z of 9 puts it further away. A smaller Z is drawn later, and `first` and `second` are
        // equal in everything but the place where they were added.
        Assert.Equal("under first second near order layer camera", Draw(world));
    }

    [Fact]
    public void A_group_is_sorted_as_one_and_hidden_or_inactive_things_are_left_out()
    {
        using var world = new World();
        using var inside = world.Enter();
        // The orders 9 and -9 count only within the group. Sorted one by one, `bottom` would come
        // before `group` and `top` after `after`.
        world.Add(new Sign("group") { SortsAsOne = true, Children = [new Sign("top") { Order = 9 }, new Sign("bottom") { Order = -9 }] });
        world.Add(new Sign("after"));
        // Hiding covers the children as well, so `below` is missing too.
        world.Add(new Sign("hidden") { IsShown = false, Children = [new Sign("below")] });
        world.Add(new Sign("off") { Active = false });
        Assert.Equal("group bottom top after", Draw(world));
    }

    [Fact]
    public void A_nested_canvas_keeps_its_place_unless_it_has_an_order_of_its_own()
    {
        using var world = new World();
        using var inside = world.Enter();
        world.Add(new Canvas
        {
            Order = 1000,
            Children =
            [
                new Canvas { Children = [new Sign("inner")] },
                new Sign("page"),
                new Canvas { Order = 1100, Children = [new Sign("bubble")] },
            ],
        });
        world.Add(new Canvas { Order = 1099, Children = [new Sign("dimmer")] });
        // The canvas without an order is drawn where it stands, before `page`. The one with 1100
        // leaves its parent of 1000 and passes the dimmer at 1099.
        Assert.Equal("inner page dimmer bubble", Draw(world));
    }

    [Fact]
    public void Fast_displays_see_things_between_two_ticks()
    {
        using var world = new World();
        using var inside = world.Enter();
        var square = new Plane { Width = 10, Height = 10 };
        world.Add(new Canvas { Children = [square] });
        var (list, art) = (new DrawList(), new ArtStore(1));
        float Left(float between)
        {
            // `between` says how far the display is from the last tick (0) to the present state
            // (1). A move of 8 is seen as 2 at .25 and as 6 at .75.
            list.Build(world, art, 1, between);
            return list.Vertices[0].Position.X;
        }
        var start = Left(1);
        world.Tick();
        square.X += 8;
        Assert.Equal(start + 2, Left(.25f));
        Assert.Equal(start + 6, Left(.75f));
        world.Tick();
        // Nothing has moved since the last tick, so the whole 8 is seen at any value in between.
        Assert.Equal(start + 8, Left(.5f));
    }

    [Fact]
    public void What_fails_to_draw_is_reported_once_and_the_rest_is_seen()
    {
        using var world = new World();
        using var inside = world.Enter();
        var lines = 0;
        Log.Written += _ => lines++;
        world.Add(new Broken());
        world.Add(new Sign("sound"));
        Assert.Equal("sound", Draw(world));
        // Drawn again with a new list and store, the broken visual still isn't reported a second
        // time.
        Assert.Equal("sound", Draw(world));
        Assert.Equal(1, lines);
    }

    sealed class Broken : Visual
    {
        protected override void Draw(Painter painter) => throw new InvalidOperationException("torn");
    }

    [Fact]
    public void Rows_are_drawn_together_and_what_lies_on_something_stays_on_it()
    {
        using var world = new World();
        using var inside = world.Enter();
        var canvas = new Canvas();
        // Nine rows, from -320 to 320 in steps of 80.
        for (var y = -320; y <= 320; y += 80)
            canvas.Add(new Element { Y = y, Children = [new Image("block_r") { Width = 60, Height = 60 }, new Label("Robin")] });
        // Lies on the label of the middle row, at Y 0, so it mustn't be drawn together with the
        // block images beneath that label.
        canvas.Add(new Image("block_g") { Width = 30, Height = 30 });
        world.Add(canvas);
        var (list, art) = (new DrawList(), new ArtStore(1) { AtOnce = true });
        list.Build(world, art, 1);
        var calls = list.Calls.ToArray();
        // Nineteen visuals need three calls: the images of all rows, then their labels, then the
        // small image. The last call goes back to the page of the first.
        Assert.Equal(3, calls.Length);
        Assert.Equal((true, false), (calls[0].Page == calls[2].Page, calls[0].Page == calls[1].Page));
        // The calls together cover each index once, so joining has neither lost nor repeated any.
        Assert.Equal(list.IndexCount, calls.Sum(static c => c.IndexCount));
    }

    [Fact]
    public void A_resting_picture_allocates_nothing()
    {
        using var world = new World();
        using var inside = world.Enter();
        for (var i = 0; i < 50; i++) world.Add(new Picture("block_r") { X = i * .1f });
        world.Add(new Canvas { Children = [new Label("Level 12", TextStyle.Title), new Button("Play")] });
        var (list, art) = (new DrawList(), new ArtStore(1) { AtOnce = true });
        // The first frames make the pictures and let buffers grow; only the frames after them are
        // measured, ticks included.
        for (var i = 0; i < 100; i++) Frame();
        var before = GC.GetAllocatedBytesForCurrentThread();
        for (var i = 0; i < 600; i++) Frame();
        Assert.Equal(0, GC.GetAllocatedBytesForCurrentThread() - before);

        void Frame()
        {
            world.Tick();
            list.Build(world, art, 1);
        }
    }
}
