/*
 * Checks which element or collider gets a touch, when a press counts as a click and how long a key
 * counts as released. Stage turns calls such as Click, Drag, Tell and Press into input for its
 * world. Buttons count their clicks in a local variable, and Ear components write what they hear
 * into a shared list. Several tests tick 60 times between two steps so that animations have ended
 * and a new click isn't taken for part of a quick row.
 */
using System.Numerics;
using Glintmoor.Engine.Ui;
using Plane = Glintmoor.Engine.Ui.Plane;

namespace Glintmoor.Engine.Tests.Ui;

public class PointerTests
{
    /// <summary>
    /// The centre of the stage's screen of 640 by 1136, where an element without a place of its own
    /// stands.
    /// </summary>
    static readonly Vector2 middle = new(320, 568);

    sealed class Ear(string name, List<string> heard) : Component, IPointerDown, IPointerEnter, IPointerUp
    {
        public void OnPointerDown(PointerEvent e) => heard.Add($"{name} down");
        public void OnPointerEnter(PointerEvent e) => heard.Add($"{name} in");
        public void OnPointerUp(PointerEvent e) => heard.Add($"{name} up");
    }

    [Fact]
    public void Press_and_release_within_one_tick_click_and_a_disabled_button_keeps_the_touch() => Stage.Run(stage =>
    {
        var clicks = "";
        var under = new Button("Under") { Width = 200, Height = 80, Clicked = () => clicks += "u" };
        var above = new Button("Above") { Width = 200, Height = 80, Clicked = () => clicks += "a" };
        stage.Show(new Element { Stretch = true, Children = [under, above] });
        stage.Click(middle);
        // The disabled button still lies on top and swallows the touch, so neither button is
        // clicked.
        above.Enabled = false;
        stage.Click(middle);
        // A scale of zero leaves nothing of the button to hit, which uncovers the one beneath.
        above.Scale = default;
        // Further clicks of a quick row aren't meant for the button that has appeared under the mouse.
        for (var i = 0; i < 9; i++, stage.World.Tick(10)) stage.Click(middle);
        Assert.Equal("a", clicks);
        // Together with the 10 ticks at the end of the loop this makes a pause of 40, long enough
        // to end the quick row; gaps of 10 aren't.
        stage.World.Tick(30);
        stage.Click(middle);
        Assert.Equal("au", clicks);
    });

    [Fact]
    public void A_swipe_over_a_button_is_no_click() => Stage.Run(stage =>
    {
        var clicks = 0;
        stage.Show(new Button("60") { Width = 300, Height = 100, Clicked = () => clicks++ });
        // The pointer is still over the button, which reaches 150 to each side, so it is the 64 of
        // movement that prevents the click. The second drag, about 14 long, passes as an unsteady
        // finger.
        stage.Drag(middle, middle + new Vector2(64, 0));
        Assert.Equal(0, clicks);
        stage.Drag(middle, middle + new Vector2(12, 8));
        Assert.Equal(1, clicks);
    });

    [Fact]
    public void A_button_stands_as_before_after_the_quickest_tap_and_when_the_mouse_has_gone() => Stage.Run(stage =>
    {
        var face = new Element { Stretch = true };
        stage.Show(new Button(face) { Width = 200, Height = 80 });
        stage.Click(middle);
        stage.World.Tick(60);
        // The tap is over within the tick, yet the animation of the press must not leave the face
        // at another scale.
        Assert.Equal(Vector2.One, face.Scale);
        stage.Tell(InputKind.PointerMove, middle.X + 4, middle.Y);
        stage.World.Tick(60);
        // The mouse now rests on the button, which enlarges its face; moving to the corner has to
        // undo that.
        Assert.True(face.Scale.X > 1);
        stage.Tell(InputKind.PointerMove, 4, 4);
        stage.World.Tick(60);
        Assert.Equal(Vector2.One, face.Scale);
        // The mouse crosses the button and leaves the window within one tick.
        stage.Tell(InputKind.PointerMove, middle.X, middle.Y);
        stage.Tell(InputKind.PointerLeave);
        stage.World.Tick(60);
        Assert.Equal(Vector2.One, face.Scale);
    });

    [Fact]
    public void A_button_that_was_pressed_still_fills_its_place_when_it_narrows() => Stage.Run(stage =>
    {
        var button = stage.Show(new Button("Go on") { Width = 300, Height = 80 });
        // Pressed in the middle and let go in the corner, so the face has been moved by the press
        // and put back.
        stage.Drag(middle, middle, new(4, 4));
        stage.World.Tick(60);
        (button.X, button.Width) = (40, 200);
        // The face has to follow the new place and width, which fails if putting it back has fixed
        // its former position or size.
        Assert.Equal(button.WorldCorners, button.GetInChildren<Image>()!.WorldCorners);
    });

    [Fact]
    public void A_transparent_image_keeps_the_touch_from_the_button_beneath() => Stage.Run(stage =>
    {
        var clicks = 0;
        // Even an alpha of zero takes the touch: TakesTouch decides, not what can be seen.
        var cover = new Plane { Stretch = true, Tint = "#00000000" };
        stage.Show(new Element { Stretch = true, Children = [new Button("Under") { Clicked = () => clicks++ }, cover] });
        stage.Click(middle);
        Assert.Equal(0, clicks);
        cover.TakesTouch = false;
        stage.Click(middle);
        Assert.Equal(1, clicks);
    });

    [Fact]
    public void A_bubble_rises_above_the_dimmer_that_covers_its_popup() => Stage.Run(stage =>
    {
        var touched = "";
        Button Whole(string name) => new(new Plane { Stretch = true }) { Stretch = true, Clicked = () => touched += name };
        // The bubble names no layer of its own, yet it is touched before the dimmer in the popup
        // layer, by 1100 against 1099.
        var bubble = new Canvas { Order = 1100, Children = [Whole("bubble ")] };
        stage.World.Add(new Canvas { Order = 1099, Layer = SortingLayer.Popup, Children = [Whole("dimmer ")] });
        stage.World.Add(new Canvas { Order = 1000, Layer = SortingLayer.Popup, Children = [Whole("popup "), bubble] });
        stage.Click(middle);
        bubble.Enabled = false;
        // Without this pause the second click would follow quickly on the first and might not be
        // meant for the dimmer that is now on top.
        stage.World.Tick(60);
        stage.Click(middle);
        // The popup, at 1000, is never touched as the dimmer covers it entirely.
        Assert.Equal("bubble dimmer ", touched);
    });

    [Fact]
    public void A_mouse_that_jumps_over_cells_enters_the_neighbour_first_and_the_nearest_wins() => Stage.Run(stage =>
    {
        for (var i = 0; i < 4; i++)
        {
            // The boxes are 1 wide and 1 apart, so the cells touch and a straight way from 0 to 3
            // crosses each of them.
            var cell = new SceneObject { Position = new(i, 0) }.With(new Collider { Box = new(-.5f, -.5f, 1, 1) });
            cell.Add<Component>(new Ear($"{i}", stage.Heard));
            stage.World.Add(cell);
        }
        // Covers all cells but lies further away with its Z of 5. It has no Ear, so if it won,
        // lines would be missing.
        stage.World.Add(new SceneObject { Z = 5 }.With(new Collider { Box = new(-9, -9, 18, 18) }));
        stage.World.Tick();
        var (from, to) = (Cameras.Main.ToScreen(default), Cameras.Main.ToScreen(new(3, 0)));
        // All three events arrive before one tick. The move is a single jump, yet the cells
        // between are entered in order, and the release goes to the cell that was pressed, not to
        // the one under the mouse.
        stage.Tell(InputKind.PointerDown, from.X, from.Y);
        stage.Tell(InputKind.PointerMove, to.X, to.Y);
        stage.Tell(InputKind.PointerUp, to.X, to.Y);
        stage.World.Tick();
        Assert.Equal(["0 in", "0 down", "1 in", "2 in", "3 in", "0 up"], stage.Heard);
    });

    [Fact]
    public void A_press_that_ended_elsewhere_is_no_click() => Stage.Run(stage =>
    {
        var clicks = 0;
        stage.Show(new Button("Here") { Width = 200, Height = 80, Clicked = () => clicks++ });
        stage.Drag(middle, middle + new Vector2(0, 300));
        // Goes just as far away but comes back before the release. The place of the release
        // decides, not the way there, so this drag gives the one click.
        stage.Drag(middle, middle + new Vector2(0, 300), middle);
        Assert.Equal(1, clicks);
    });

    [Fact]
    public void Escape_acts_once_per_release_and_not_behind_a_field() => Stage.Run(stage =>
    {
        var acted = 0;
        void Count() { if (!Input.Current.IsTyping && Input.Current.IsKeyUp(Key.Escape)) acted++; }
        for (var i = 0; i < 3; i++)
        {
            // Without a release, as a held key repeats, nothing may act.
            stage.Press(Key.Escape, false);
            Count();
        }
        Assert.Equal(0, acted);
        stage.Press(Key.Escape);
        Count();
        // The release counts for a single tick, so asking again after the next one adds nothing.
        stage.World.Tick();
        Count();
        Assert.Equal(1, acted);

        var field = stage.Show(new TextField { Width = 200 });
        field.Focus();
        stage.Press(Key.Escape, false);
        stage.Press(Key.Escape, false);
        stage.Press(Key.Escape);
        Count();
        // The Escape that takes the focus from the field isn't counted, though the field has
        // already lost it when Count asks. Only the next press gets through.
        Assert.Equal((false, 1), (field.HasFocus, acted));
        stage.Press(Key.Escape);
        Count();
        Assert.Equal(2, acted);
    });
}
