/*
 * Six exhibits about presses, order and places on the screen, each building its elements in
 * `Tree`. The first four leave the work to components attached to the pressable elements and hand
 * those same elements to a `ShowingHand`. `PinOnTheWorld` is driven by updates through its nested
 * component, and `InFrontAndBehind` by a repeated call from `Begin` as well as by presses.
 * Elements that are needed after `Tree` has run are kept in fields.
 */
using System.Numerics;
using Glintmoor.Engine;
using Glintmoor.Engine.Ui;
using Glintmoor.Game.Attic;
using Glintmoor.Game.Attic.Utility;

namespace Glintmoor.Game.Devtools.Gallery.Rooms;

sealed class TintedButtons()
    : Exhibit("Tinted buttons", "Plate, icon and text change colour together.", nameof(ButtonGraphics), nameof(ColorBlock))
{
    protected override Element Tree()
    {
        ButtonGraphics Make(string text, ButtonStyle style, string icon) => new(text, style, icon)
        {
            Width = 190, Height = 62, Clicked = () => Say($"{text} stays marked"),
            colors = new() { pressed = "#d4c6ff", highlighted = "#fff3c4", selected = "#c9ffd0" },
        };
        ButtonGraphics star = Make("Star", ButtonStyle.Primary, "icon-star"), gift = Make("Gift", ButtonStyle.Secondary, "icon-gift");
        return new Element
        {
            Stretch = true,
            Children = [new Column { Spacing = 8, Children = [star, gift] }, new ShowingHand(star, gift)],
        };
    }
}

sealed class SinkingCards()
    : Exhibit("Sinking cards", "Shadows slip under what is pressed.", nameof(SelectableEffectShadow), nameof(DropShadow))
{
    protected override Element Tree()
    {
        // The plate and the icon refuse touches, so a press reaches the outer element, which
        // carries the shadow effect. The shadow comes first among the children and so lies behind
        // them.
        static Element Card(string icon, float x) => new Element
        {
            Width = 96, Height = 96, X = x, TakesTouch = true,
            Children =
            [
                new DropShadow("card", new(9, -10)) { Width = 96, Height = 96 },
                new Image("card") { Stretch = true, TakesTouch = false },
                new Image(icon) { Width = 58, Height = 58, TakesTouch = false },
            ],
        }.With(new SelectableEffectShadow { fadeDuration = .14f });
        Element left = Card("hammer", -62), right = Card("coin01", 62);
        return new Element { Stretch = true, Children = [left, right, new ShowingHand(left, right)] };
    }
}

sealed class ShortPress() : Exhibit("Short press", "Anything gets a little smaller under the finger.", nameof(ButtonScaleTransition))
{
    protected override Element Tree()
    {
        // X becomes -84, 0 and 84. `ToArray` is needed: a lazy sequence would make new images at
        // each pass, and the transitions below would go to jewels that aren't on the stage.
        var jewels = "rgb".Select(static (color, i) => new Image($"block_{color}") { Width = 72, Height = 72, X = (i - 1) * 84 }).ToArray();
        foreach (var jewel in jewels) jewel.With(new ButtonScaleTransition { onDownScale = new(.8f) });
        return new Element { Stretch = true, Children = [.. jewels, new ShowingHand(jewels)] };
    }
}

sealed class JellyPress() : Exhibit("Jelly press", "Swings for a second, for what should feel alive.", nameof(PmbxButtonTween))
{
    protected override Element Tree()
    {
        var glint = new Image("glint") { Width = 120, Height = 120, KeepsAspect = true }.With(new PmbxButtonTween
        {
            onDownScale = new(.76f),
            UseOnReleaseInsteadOfOnUp = true,
        });
        return new Element { Stretch = true, Children = [glint, new ShowingHand(glint)] };
    }
}

sealed class PinOnTheWorld : Exhibit
{
    readonly Image pin = new("icon-flag") { Width = 44, Height = 44, TakesTouch = false };
    readonly Image field = new("inset")
    {
        Width = 236, Height = 122, Y = 12, TakesTouch = false,
        Children =
        [
            new Image("standing-stone") { X = -70, Y = 12, Width = 44, Height = 60, KeepsAspect = true, TakesTouch = false },
            new Image("heather-clump") { X = 64, Y = -22, Width = 74, Height = 50, KeepsAspect = true, TakesTouch = false },
            new Image("standing-stone") { X = 30, Y = 22, Width = 32, Height = 44, KeepsAspect = true, TakesTouch = false },
            new Image("heather-clump") { X = -24, Y = -30, Width = 50, Height = 34, KeepsAspect = true, TakesTouch = false },
        ],
    };
    /// <summary>
    /// The pressed point in world coordinates, or null while the pin circles. `Step` converts it to
    /// the canvas again at each update.
    /// </summary>
    Vector2? chosen;

    public PinOnTheWorld()
        : base("Pin on the world", "The pin keeps its place in the world.", nameof(UiConvertUtils), nameof(UiRectExtension)) =>
        Hint = "Press the field";

    /// <summary>
    /// The position that `Touch` hands over counts from the stage's middle, so it's ignored here:
    /// `Choose` reads the pointer itself.
    /// </summary>
    protected override Element Tree() => new Touch { Pressed = _ => Choose(), Children = [field, pin] }.With(new Follows(this));

    void Choose()
    {
        var at = Input.Current.Pointer;
        // A press beside the field changes nothing, and a place chosen before stays.
        if (!field.GetBounds().Contains(at)) return;
        chosen = canvas.Camera!.ToWorldPoint(at);
        Say($"{at.X:0}, {at.Y:0}");
    }

    // Moves the pin around the field, or keeps it for a while where the developer has pressed.
    void Step(double time)
    {
        // Once `IsLed` is false the choice is dropped. The pin then jumps to where the clock has
        // the circle by now, as the angle comes from the time alone.
        if (!IsLed) chosen = null;
        // One lap takes 2π / 1.4, about 4.5 seconds. The path is an ellipse, 84 to each side and
        // 36 up and down.
        var (sin, cos) = Math.SinCos(time * 1.4);
        var place = chosen ?? canvas.Camera!.ToWorldPoint(field.GetBounds().Center + new Vector2((float)cos * 84, (float)sin * 36));
        pin.WorldPosition = canvas.ToWorld(UiConvertUtils.ConvertToUiPosition(place, canvas)) + new Vector2(12, 18);
    }

    /// <summary>
    /// Looked up at each use. The pin must already hang below a canvas, so don't call this while
    /// the tree is being built.
    /// </summary>
    Canvas canvas => pin.GetInParents<Canvas>()!;

    sealed class Follows(PinOnTheWorld exhibit) : Component
    {
        protected override void OnUpdate() => exhibit.Step(World.Clock.Time);
    }
}

sealed class InFrontAndBehind() : Exhibit("In front and behind", "Two cards change their order; press one.", nameof(MeshTextExtension))
{
    /// <summary>
    /// Index 0 and 1 stand for the same card here, in `Plate` and in `Bring`. The labels are
    /// siblings of the buttons, not their children, so their order has to be set separately.
    /// </summary>
    readonly Label[] names =
    [
        new("One", TextStyle.Number.At(30)) { X = -34, Y = 10 },
        new("Two", TextStyle.Number.At(30)) { X = 34, Y = -10 },
    ];

    protected override Element Tree() => new Element { Stretch = true, Children = [Plate(0), Plate(1), .. names] };

    Button Plate(int i) => new(new Image(i == 0 ? "button-primary" : "button-gold") { Width = 150, Height = 84, TakesTouch = false })
    {
        Width = 150, Height = 84, X = names[i].X, Y = names[i].Y,
        Clicked = () => Bring(i),
    };

    /// <summary>
    /// Asks for the present order instead of counting turns, so the change goes on correctly after
    /// a press. With equal orders card 0 comes to the front.
    /// </summary>
    protected override void Begin() => Every(1.4, () => Bring(names[0].GetSortingOrder() > names[1].GetSortingOrder() ? 1 : 0));

    void Bring(int front)
    {
        var parent = names[0].Parent!;
        for (var i = 0; i < names.Length; i++)
        {
            names[i].SetSortingOrder(i == front ? 2 : 1);
            // Finds the plate by its rank among the parent's buttons, so `Tree` must list
            // `Plate(0)` before `Plate(1)`. `Bring(1)` gives card 0 the order 1 and card 1 the
            // order 2, label and plate alike.
            parent.Children.OfType<Button>().ElementAt(i).Order = i == front ? 2 : 1;
        }
    }
}
