/*
 * Hands Templates named functions that build the board's scene objects: a picture, its child
 * pictures and the components that give them behaviour. Register goes through the kinds listed in
 * Kinds, then the views without a kind, then the effects. A kind can bring its own builder, which
 * takes the sprite's name as the public builders here do; without one, Piece or Surface makes a
 * plain view. Touchable and Surface add the components that pieces and panels share. Children are
 * laid out by places in their parent's picture, which At converts, and a smaller Z lies nearer to
 * the viewer.
 */
using System.Numerics;
using Glintmoor.Engine;
using Glintmoor.Engine.Ui;
using Glintmoor.Game.Boards.Engine;

namespace Glintmoor.Game.Boards.Elements;

/// <summary>The templates of everything that stands on a board. Pictures are drawn for cells of 68 stage units.</summary>
public static class BoardViews
{
    /// <summary>
    /// Sizes below are stage units times `unit`, or shares of `cell`, so that they all follow
    /// UnitsPerPixel.
    /// </summary>
    const float unit = Picture.UnitsPerPixel, cell = 68 * unit;

    /// <summary>
    /// The index is a color index in the order of COLOR_TYPE, so 3 gives "b" as it gives BLUE
    /// there. Fragments.SetSprite relies on that order to name its comet.
    /// </summary>
    public static string[] Letters { get; } = ["r", "y", "g", "b", "p", "o"];

    // Converts a place in a picture that is `of` units wide and high, counted from its upper left corner, to the view's own units.
    static Vector2 At(float x, float y, float of = 128, float size = cell) => new Vector2(x / of - .5f, .5f - y / of) * size;

    /// <summary>
    /// The size counts for both width and height. The place is an offset from the parent's centre,
    /// which is also the default.
    /// </summary>
    static Picture Part(string sprite, float size, Vector2 place = default, string name = "") =>
        new(sprite) { Size = new(size), Position = place, Name = name };

    // ---- Pieces ----

    static T Touchable<T>(T view, Component behaviour) where T : SceneObject => view.With(behaviour, new PieceTracker(), new Collider());

    // The ordinary piece: its picture, under a cover if it has one.
    static SceneObject Piece(string sprite, string? cover) => cover == null
        ? Counted<Block>(sprite)
        : Touchable(new Picture(sprite) { Size = new(58 * unit), Children = [Part(cover, cell)] }, new Block()).With(new FitSize(new(cell)));

    public static SceneObject Counted<T>(string sprite) where T : Block, new() => Touchable(new Picture(sprite), new T());

    public static SceneObject Bomb(string sprite)
    {
        // The sprite's last letter tells the color, and the plate for the number sits a little
        // differently in some pictures. For "r", At(60, 73) gives about 2.1 units left of and 4.8
        // units below the centre. An empty name would throw here.
        var plate = sprite[^1] switch { 'p' => At(60, 80), 'o' => At(60, 79), _ => At(60, 73) };
        var time = new Label("9", TextStyle.Heading.At(24)) { Name = "Time", Width = 34, Height = 30, Position = plate, Scale = new(unit) };
        var warning = Part("timebomb-warning", 82 * unit, name: "WariningCircle");
        // Behind the bomb's own picture, so that only what reaches beyond it shows.
        warning.Z = .5f;
        // In front of chains, so that the number stays readable.
        time.Z = -3;
        warning.Active = false;
        return Touchable(new Picture(sprite) { Children = [warning, time] }, new TimeBomb());
    }

    public static SceneObject Butterfly(string sprite)
    {
        // The second wing is the first one mirrored by a negative width. ToArray matters: the
        // tween must move the same pictures that become the children, while a lazy query would
        // make new ones each time it's read.
        var wings = new[] { 1, -1 }.Select(side => new Picture($"butterfly-wing_{sprite[^1]}") { Scale = new(side, 1), Z = .01f }).ToArray();
        // One tween moves both wings. It reads and writes the first wing's width and gives the
        // second the negated value, so they stay mirrored. It swings between 1 and `closed`
        // without end.
        Tween Flap(double seconds, float closed) => TweenVerbs.Value(() => wings[0].Scale.X, w =>
        {
            wings[0].Scale = new(w, 1);
            wings[1].Scale = new(-w, 1);
        }, closed, seconds, wings[0]).From(1).SetEase(Ease.InOutSine).SetLoops(-1, LoopKind.BackAndForth);
        // Both states use the same movement: idle closes the wings to .8 in .9 seconds, while fly
        // closes them to .5 in .12.
        var animator = new Animator { Default = "idle" }.State("idle", () => Flap(.9, .8f)).State("fly", () => Flap(.12, .5f));
        return Touchable(new Picture(sprite) { Children = wings }, new Penguin()).With(animator);
    }

    // ---- Panels ----

    static T Surface<T>(T view, Component behaviour) where T : SceneObject =>
        view.With(behaviour, new PanelTracker(), new Collider { Depth = 10 });

    /// <summary>
    /// Passes a plain picture and a new T to the private overload, which adds the tracker and the
    /// collider.
    /// </summary>
    public static SceneObject Surface<T>(string sprite) where T : Panel, new() => Surface(new Picture(sprite), new T());

    public static SceneObject Funnel(string sprite) =>
        Surface(new Picture(sprite) { Children = [new Picture("creator-handle") { Name = "Handle" }] }, new Creator());

    public static SceneObject SwitchFunnel(string sprite) =>
        Surface(new Picture(sprite) { Children = [new Picture(sprite + "-cup") { Z = -4 }] }, new Panel());

    /// <summary>
    /// The jewels sit in a triangle, one above and two below. At(64, 40) is in the middle, 12.75
    /// units above the centre.
    /// </summary>
    public static SceneObject JewelCase(string sprite) => Surface(new Picture(sprite)
    {
        Children = [.. new[] { At(64, 40), At(38, 82), At(90, 82) }.Select(place => Part($"{sprite}01", 23 * unit, place))],
    }, new JamJar());

    public static SceneObject Lantern(string sprite)
    {
        var lamp = new Picture(sprite);
        Tween? Light()
        {
            lamp.Sprite = SpriteCacheHelper.Get("lamp-on");
            // The lamp may still be changing its size from the last hit.
            GorvUtils.autoScale(lamp, 1);
            // The punch is 15% of the current scale, so the size has to be settled first, or a
            // second hit would build on a half-finished punch. An inactive lamp only changes its
            // picture and plays no tween.
            return lamp.IsActive ? lamp.PunchScale(lamp.Scale * .15f, .3, 8) : null;
        }
        return Surface(lamp, new Panel()).With(new Animator()
            .State("off", () => { lamp.Sprite = SpriteCacheHelper.Get("lamp-off"); return null; })
            .State("on", Light));
    }

    // Objects over four cells: their picture hangs on the lower left one.
    static SceneObject Large(Component behaviour, string sprite, params SceneObject[] inside) => Surface(new SceneObject
    {
        Children = [new Picture(sprite) { Name = "Large", Size = new(2.02f * cell), Position = new(cell * .51f), Children = inside }],
    }, behaviour).With(new FitSize(new(cell)));

    public static SceneObject StoneTap(string sprite)
    {
        // Must equal the size that Large gives its picture, or the stones would drift off their
        // sockets.
        const float size = 2.02f * cell;
        var stones = Enumerable.Range(0, 8).Select(i =>
        {
            // Eight stones at steps of 45 degrees, clockwise from the top, since y grows downwards
            // in picture places: stone 0 is at (128, 33), stone 2 at (221, 126).
            var (sin, cos) = MathF.SinCos(i * MathF.PI / 4);
            return Part("magicstone-unlit", 25 * unit, At(128 + 93 * sin, 126 - 93 * cos, 256, size));
        });
        return Large(new BurstCakePlate(), sprite, new SceneObject { Name = "Stones", Children = [.. stones] });
    }

    /// <summary>
    /// Large shifts its picture by .51 cells to the right and up. Being 2.02 cells wide, it reaches
    /// from -.5 to 1.52 cells, so its lower left edges meet those of the cell it hangs on.
    /// </summary>
    public static SceneObject Bookshelf(string sprite) => Large(new ArmedView(), sprite);

    public static SceneObject FruitTree(string sprite)
    {
        // Here the picture is the view itself and not a child as in Large, so it's centred on the
        // view's position.
        const float size = 2 * cell;
        var fruits = new[] { (84, 78), (168, 70), (66, 128), (184, 126) }
            .Select(f => Part("candytree-fruit", 30 * unit, At(f.Item1, f.Item2, 256, size)));
        // The query is read just once, here. Reading it again would make other fruits, which is
        // why the loop below hides those in tree.Children.
        var tree = new Picture(sprite) { Size = new(size), Children = [.. fruits] };
        foreach (var fruit in tree.Children) fruit.Active = false;
        return tree.With(new LavaCake(), new PanelTracker(), new Collider { Depth = 10 });
    }

    static SceneObject BeltCell() => new Belt
    {
        Sprite = SpriteCacheHelper.Get("belt-straight"),
        Size = new(cell),
        Children =
        [
            new Picture("belt-gate") { Name = "Gate", Size = new(cell), Z = -.2f },
            new Picture("belt-light") { Name = "Light", Size = new(cell), Z = -.1f, Active = false },
        ],
    }.With(new Conveyor());

    static SceneObject Mouth(string sprite) => new Picture
    {
        Sprite = SpriteCacheHelper.Get(sprite), Size = new(cell),
        Children = [new Picture("portal-swirl") { Name = "Swirl", Size = new(cell), Z = 2.5f }],
    }.With(new PortalAnimation());

    // ---- All of them ----

    static void RegisterKinds()
    {
        // Zip pairs names and pictures by position and stops at the shorter list, so a name
        // without a picture isn't registered. A builder that returns null also leads to the plain
        // piece.
        foreach (var kind in Kinds.Pieces)
            foreach (var (name, sprite) in kind.Views.Zip(kind.Pictures))
                Templates.Register(name, () => kind.View?.Invoke(sprite) ?? Piece(sprite, kind.Cover));
        foreach (var kind in Kinds.Panels)
            foreach (var (name, sprite) in kind.Views.Zip(kind.Pictures))
                Templates.Register(name, () => kind.View?.Invoke(sprite) ?? Surface<Panel>(sprite));
    }

    // Registers the views that belong to no kind, such as stones, belts, portals and icons that fly to the goals.
    static void RegisterOthers()
    {
        Templates.Register("DefaultPanel", static () => Surface<Panel>("board-cell"));
        for (var layer = 1; layer <= 3; layer++)
        {
            // Declared inside the loop, so that each function keeps its own name. The loop
            // variable is shared and would be 4 by the time a function runs later.
            var sprite = $"tile0{layer}";
            Templates.Register($"Shaded{layer}", () => new Picture(sprite).With(new Recycler()));
            Templates.Register($"ShadedCorners{layer}", () => new Picture(sprite + "-corners").With(new Recycler()));
        }
        foreach (var letter in Letters) Templates.Register($"quartz_{letter}", () => Piece($"quartz_{letter}", null));
        Templates.Register("DummyPiece", static () => new Picture("block_r").With(new Recycler()));
        Templates.Register("GainedMissionItem", static () => new Picture("block_r").With(new Recycler()));
        Templates.Register("Charge", Charge.Make);
        Templates.Register("Whirl", static () => new SceneObject().With(new Whirl()));
        Templates.Register("Pull", static () => new SceneObject().With(new Pull()));
        Templates.Register("Conveyor", BeltCell);
        Templates.Register("PortalA", static () => Mouth("portal-in"));
        Templates.Register("PortalB", static () => Mouth("portal-out"));
        Templates.Register("Triangle", static () => OnCell("sinker-goal").With(new Recycler()));
        Templates.Register("SpecialMatchNoticeEffect", static () => OnCell("hint-pair").With(new SpecialMatchNoticeEffect()));
        Templates.Register("Fragments", static () => new Picture("comet_r") { Size = new(.9f) }.With(new Fragments()));
    }

    /// <summary>
    /// Scales a picture drawn for `cell` to the board's actual cell size; if both are equal, the
    /// scale is 1.
    /// </summary>
    static Picture OnCell(string sprite) => new(sprite) { Scale = new(GameManager.Size / cell) };

    /// <summary>Registers the templates of all views and effects in the current world.</summary>
    public static void Register()
    {
        RegisterKinds();
        RegisterOthers();
        BoardEffects.Register();
    }
}
