using System.Numerics;
using Glintmoor.Engine.Ui;

namespace Glintmoor.Engine.Tests.Ui;

public class ScrollTests
{
    static readonly Vector2 middle = new(320, 568);

    static ScrollView List(params Element[] rows) => new(new Column { Children = rows }) { Width = 300, Height = 400 };
    static Element Row(float height = 1000) => new() { Width = 300, Height = height };

    [Fact]
    public void A_flicked_list_glides_tells_each_move_and_comes_to_rest_inside() => Stage.Run(stage =>
    {
        var list = stage.Show(List(Row()));
        var moves = 0;
        list.Scrolled = () => moves++;
        stage.Drag(middle, middle + new Vector2(0, 30), middle + new Vector2(0, 90), middle + new Vector2(0, 160));
        var released = list.Offset.Y;
        Assert.InRange(released, 100, 160);
        stage.World.Tick(10);
        Assert.True(list.Offset.Y > released && moves > 10);
        list.Offset = new(0, 900);
        stage.World.Tick(300);
        Assert.Equal(600, list.Offset.Y);
        moves = 0;
        stage.World.Tick(10);
        Assert.Equal(0, moves);
    });

    [Fact]
    public void A_press_on_a_row_stops_the_glide_and_only_the_next_one_clicks() => Stage.Run(stage =>
    {
        var clicks = 0;
        var list = stage.Show(List(new Button(Row()) { Width = 300, Height = 4000, Clicked = () => clicks++ }));
        stage.Drag(middle, middle + new Vector2(0, 30), middle + new Vector2(0, 90), middle + new Vector2(0, 160));
        Assert.Equal(0, clicks);
        stage.World.Tick(2);
        stage.Tell(InputKind.PointerDown, middle.X, middle.Y);
        stage.World.Tick();
        var stopped = list.Offset;
        stage.World.Tick(5);
        Assert.Equal(stopped, list.Offset);
        stage.Tell(InputKind.PointerUp, middle.X, middle.Y);
        stage.World.Tick();
        Assert.Equal(0, clicks);
        stage.Click(middle);
        Assert.Equal(1, clicks);
    });

    [Fact]
    public void Turns_of_the_wheel_add_up_and_end_at_the_edge() => Stage.Run(stage =>
    {
        var list = stage.Show(List(Row(700)));
        stage.Tell(InputKind.PointerMove, middle.X, middle.Y);
        stage.Tell(InputKind.Wheel, 0, -1);
        stage.Tell(InputKind.Wheel, 0, -1);
        stage.World.Tick(30);
        Assert.Equal(180, list.Offset.Y, .01f);
        for (var i = 0; i < 5; i++) stage.Tell(InputKind.Wheel, 0, -1);
        stage.World.Tick(30);
        Assert.Equal(300, list.Offset.Y, .01f);
    });

    [Fact]
    public void The_wheel_leaves_a_list_in_the_hand_that_holds_it() => Stage.Run(stage =>
    {
        var list = stage.Show(List(Row()));
        stage.Tell(InputKind.PointerDown, middle.X, middle.Y);
        stage.Tell(InputKind.PointerMove, middle.X, middle.Y + 20);
        stage.Tell(InputKind.PointerMove, middle.X, middle.Y + 60);
        stage.Tell(InputKind.Wheel, 0, -1);
        stage.World.Tick();
        var held = list.Offset;
        stage.World.Tick(30);
        Assert.Equal(held, list.Offset);
    });

    /// <summary>Otherwise the raised button would be another than the one that a click presses.</summary>
    [Fact]
    public void The_wheel_brings_another_button_under_the_mouse() => Stage.Run(stage =>
    {
        Element[] faces = [.. Enumerable.Range(0, 9).Select(static _ => new Element { Stretch = true })];
        stage.Show(List(new Column { Children = [.. faces.Select(static f => new Button(f) { Width = 300, Height = 90 })] }));
        int Raised() => Array.FindIndex(faces, static f => f.Scale.X > 1);
        stage.Tell(InputKind.PointerMove, middle.X, middle.Y);
        stage.World.Tick(60);
        var before = Raised();
        stage.Tell(InputKind.Wheel, 0, -1);
        stage.World.Tick(60);
        Assert.Equal((before + 1, 1), (Raised(), faces.Count(static f => f.Scale.X > 1)));
    });

    sealed class Pager(List<string> heard) : Component, IBeginDrag, IDrag, IEndDrag
    {
        public void OnBeginDrag(PointerEvent e) => heard.Add("begin");
        public void OnDrag(PointerEvent e) => heard.Add("step");
        public void OnEndDrag(PointerEvent e) => heard.Add("end");
    }

    [Fact]
    public void A_sideways_drag_in_a_list_turns_the_page_around_it() => Stage.Run(stage =>
    {
        var list = List(Row());
        var page = new Element { Stretch = true, Children = [list] };
        page.Add<Component>(new Pager(stage.Heard));
        stage.Show(page);
        stage.Drag(middle, middle + new Vector2(40, 3), middle + new Vector2(80, 3));
        Assert.Equal(["begin", "step", "step", "end"], stage.Heard);
        Assert.Equal(default, list.Offset);
        stage.Heard.Clear();
        stage.Drag(middle, middle + new Vector2(3, 40));
        Assert.Empty(stage.Heard);
    });

    [Fact]
    public void Values_tell_of_changes_by_code_but_never_twice() => Stage.Run(stage =>
    {
        var heard = stage.Heard;
        var slider = new Slider { Min = 1, Max = 5, IsWhole = true, Width = 200, Changed = v => heard.Add($"{v}") };
        Assert.Equal((1, 5), (slider.Value, new Slider { Value = 5, Max = 10 }.Value));
        slider.Value = 3.2f;
        slider.Value = 3;
        var group = new ToggleGroup();
        Toggle Member(string name) => new() { Group = group, Changed = on => heard.Add($"{name} {on}") };
        var (a, b) = (Member("a"), Member("b"));
        (a.IsOn, b.IsOn, b.IsOn) = (true, true, false);
        Assert.Equal(["3", "a True", "a False", "b True"], heard);
    });

    [Fact]
    public void The_gallery_at_rest_allocates_no_byte() => Stage.Run(stage =>
    {
        Templates.Register(typeof(Element).Assembly);
        stage.World.Add(Templates.Make("WidgetGallery")!);
        stage.World.Tick(200);
        var before = GC.GetAllocatedBytesForCurrentThread();
        stage.World.Tick(600);
        Assert.Equal(before, GC.GetAllocatedBytesForCurrentThread());
    });
}
