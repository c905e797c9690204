/*
 * Checks where elements stand and how containers follow their content. Stage supplies a world and
 * a screen of 640 by 1136, as the expected boxes show, with Y counted upwards from the bottom.
 * Tests show a tree of elements, change something and read the result at once, without a tick, so
 * sizes and places must be up to date whenever they are read. Only the test of tweens lets time
 * pass.
 */
using System.Numerics;
using Glintmoor.Engine.Ui;

namespace Glintmoor.Engine.Tests.Ui;

public class LayoutTests
{
    static Element Sized(float width, float height) => new() { Width = width, Height = height };

    /// <summary>
    /// The boxes follow from the screen's size. Without a description an element is centred: (640 -
    /// 100) / 2 = 270 and (1136 - 50) / 2 = 543. With 10 and 30 kept free at the sides, 600 of the
    /// width remain, and a top of 20 puts the lower edge at 1136 - 20 - 40 = 1076. Anchors from .5
    /// to 1 give the upper half.
    /// </summary>
    public static TheoryData<Element, Box> Places => new()
    {
        { Sized(100, 50), new(270, 543, 100, 50) },
        { new Element { Left = 10, Right = 30, Top = 20, Height = 40 }, new(10, 1076, 600, 40) },
        { new Element { Right = 8, Bottom = 16, Width = 50, Height = 60 }, new(582, 16, 50, 60) },
        { new Element { Anchors = (new(0, .5f), new(1, 1)), Pivot = new(0, 1) }, new(0, 568, 640, 568) },
        {
            new Element { Width = 10, Height = 10, Anchor = new(1, 0), Pivot = default, AnchoredPosition = new(-10, 5) },
            new(630, 5, 10, 10)
        },
    };

    [Theory, MemberData(nameof(Places))]
    public void A_rectangle_stands_where_its_description_says(Element element, Box expected) => Stage.Run(stage =>
    {
        stage.Show(element);
        Assert.Equal(expected, element.Bounds);
    });

    /// <summary>A button's face is moved like this while it's pressed.</summary>
    [Fact]
    public void What_fills_its_parent_goes_on_filling_it_when_somebody_moves_it() => Stage.Run(stage =>
    {
        var inner = new Element { Stretch = true };
        var outer = stage.Show(new Element { Left = 0, Bottom = 0, Width = 100, Height = 50, Children = [inner] });
        // Moving keeps the stretching: the shift of -4 stays when the parent gets wider, and the
        // width follows from 100 to 200.
        inner.Y -= 4;
        outer.Width = 200;
        Assert.Equal(new Box(0, -4, 200, 50), inner.Bounds);
        inner.Position = default;
        Assert.Equal(outer.Bounds, inner.Bounds);
    });

    /// <summary>
    /// Remembers the size it sees at the moment of waking, since a later look couldn't tell whether
    /// it was right by then.
    /// </summary>
    sealed class Reader : Component
    {
        public Vector2 Seen;
        protected override void OnWake() => Seen = ((Element)Object).Size;
    }

    [Fact]
    public void A_rectangle_read_while_waking_has_its_final_size() => Stage.Run(stage =>
    {
        var reader = new Reader();
        var inner = new Element { Stretch = true };
        inner.Add<Component>(reader);
        // Children wake before their parents, so the inner element has to know its size before the
        // elements around it have woken.
        stage.Show(new Column { Padding = new(10), Children = [new Element { Width = 200, Height = 80, Children = [inner] }] });
        Assert.Equal(new Vector2(200, 80), reader.Seen);
    });

    [Fact]
    public void A_row_fits_its_content_and_follows_every_change() => Stage.Run(stage =>
    {
        var (a, b) = (Sized(50, 20), Sized(30, 40));
        var row = new Row { Spacing = 10, Padding = new(5, 1, 5, 1), Children = [a, b] };
        var outer = stage.Show(new Column { Children = [row] });
        // 5 + 50 + 10 + 30 + 5 across, and the taller child with 1 above and below it: 40 + 2.
        Assert.Equal(new Vector2(100, 42), outer.Size);
        Assert.Equal(60, b.Bounds.X - a.Bounds.X);

        b.Width = 130;
        Assert.Equal(200, outer.Size.X);
        a.Active = false;
        // An inactive child takes its spacing along: 5 + 130 + 5, and `b` moves up to the padding.
        Assert.Equal((140, 5), (outer.Size.X, b.Bounds.X - row.Bounds.X));
        a.Active = true;
        row.Add(Sized(40, 10));
        // With `a` back the row is 200 wide, and the new child adds 40 and a spacing of 10.
        Assert.Equal(250, outer.Size.X);
        SceneObject.DestroyNow(a);
        // Destroying a child frees its 50 and one spacing, just as deactivating does.
        Assert.Equal(190, outer.Size.X);
    });

    [Fact]
    public void A_row_that_was_only_measured_hears_of_changes_too() => Stage.Run(stage =>
    {
        var child = Sized(50, 20);
        var row = stage.Show(new Row { Children = [child] });
        // Reading the size is what measures the row. The changes below must invalidate that result
        // although nothing has been drawn or ticked since.
        Assert.Equal(50, row.Size.X);
        child.Width = 90;
        Assert.Equal(90, row.Size.X);
        row.Padding = new(5);
        Assert.Equal(100, row.Size.X);

        var outer = stage.Show(new Column { Children =
        [
            new Row { Children = [new Column { Children = [new Label("a").Into(out var label)] }] },
            new Button("a").Into(out var button),
        ] });
        var (width, place) = (outer.Size.X, button.Position);
        label.Text = "a much, much longer text than before";
        // The label is now the widest thing, and its change has had to pass through a column and a
        // row to reach the outer column.
        Assert.Equal(label.Size.X, outer.Size.X);
        label.Text = "a";
        // Shrinking has to work as well: a container that only ever grew would keep the long
        // text's width.
        Assert.Equal((width, place), (outer.Size.X, button.Position));
        button.Text = "a much longer text than before";
        Assert.True(outer.Size.X > width);
    });

    [Fact]
    public void A_circle_starts_at_its_angle() => Stage.Run(stage =>
    {
        var (a, b) = (Sized(10, 10), Sized(10, 10));
        var circle = stage.Show(new Circle { Radius = 100, Children = [a, b] });
        Assert.Equal(new Vector2(0, 100), a.Position);
        circle.StartAngle = 90;
        // Angles run clockwise from the top, so 90 puts the first child on the right, and two
        // children stand half a circle apart. Rounding takes away the small error of sine and
        // cosine.
        Assert.Equal((100, -100), (MathF.Round(a.Position.X), MathF.Round(b.Position.X)));
    });

    [Fact]
    public void Widgets_grow_move_colour_and_fill_over_time() => Stage.Run(stage =>
    {
        var image =
            stage.Show(new Image { Right = 20, Top = 20, Width = 100, Height = 40, FillFrom = FillDirection.LeftToRight, Fill = 0 });
        var start = image.AnchoredPosition;
        image.MoveAnchoredTo(start + new Vector2(0, -100), .5);
        image.SizeTo(new(200, 80), .5);
        image.TintTo("#ff000080", .5);
        image.FillTo(1, .5);
        stage.World.Tick(15);
        // Halfway through the 30 ticks; the wide range leaves room for an ease that isn't linear.
        Assert.InRange(image.Fill, .4f, .95f);
        stage.World.Tick(20);
        // After 35 ticks all four tweens have ended exactly on their targets, and none has
        // disturbed another although they ran on the same image.
        Assert.Equal(
            (start.Y - 100, new Vector2(200, 80), (Color)"#ff000080", 1),
            (image.AnchoredPosition.Y, image.Size, image.Tint, image.Fill));
    });
}
