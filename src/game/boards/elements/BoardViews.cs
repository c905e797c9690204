using System.Numerics;
using Glintmoor.Engine;
using Glintmoor.Engine.Ui;
using Glintmoor.Game.Boards.Engine;

namespace Glintmoor.Game.Boards.Elements;

/// The templates of everything that stands on a board. One cell is 68 stage units of art.
public static class BoardViews
{
    const float unit = Picture.UnitsPerPixel, cell = 68 * unit;

    public static string[] Letters { get; } = ["r", "y", "g", "b", "p", "o"];

    /// A place in a picture of so many units, counted from its upper left corner, in the view's own units.
    static Vector2 At(float x, float y, float of = 128, float size = cell) => new Vector2(x / of - .5f, .5f - y / of) * size;

    static Picture Part(string sprite, float size, Vector2 place = default, string name = "") =>
        new(sprite) { Size = new(size), Position = place, Name = name };

    // ---- Pieces ----

    static T Touchable<T>(T view, Component behaviour) where T : SceneObject => view.With(behaviour, new PieceTracker(), new Collider());

    static Func<SceneObject> Piece(string sprite, Func<Component>? behaviour = null) =>
        () => Touchable(new Picture(sprite), behaviour?.Invoke() ?? new Block());

    static SceneObject Frozen(string sprite, string ice) =>
        Touchable(new Picture(sprite) { Size = new(58 * unit), Children = [Part(ice, cell)] }, new Block()).With(new FitSize(new(cell)));

    static SceneObject Bomb(string letter)
    {
        var plate = letter switch { "p" => At(60, 80), "o" => At(60, 79), _ => At(60, 73) };
        var time = new Label("9", TextStyle.Heading.At(24)) { Name = "Time", Width = 34, Height = 30, Position = plate, Scale = new(unit) };
        var warning = Part("timebomb-warning", 82 * unit, name: "WariningCircle");
        warning.Z = .5f;
        // Chains leave it readable.
        time.Z = -3;
        warning.Active = false;
        return Touchable(new Picture($"timebomb_{letter}") { Children = [warning, time] }, new TimeBomb());
    }

    static SceneObject Butterfly(string letter)
    {
        var wings = new[] { 1, -1 }.Select(side => new Picture($"butterfly-wing_{letter}") { Scale = new(side, 1), Z = .01f }).ToArray();
        Tween Flap(double seconds, float closed) => TweenVerbs.Value(() => wings[0].Scale.X, w =>
        {
            wings[0].Scale = new(w, 1);
            wings[1].Scale = new(-w, 1);
        }, closed, seconds, wings[0]).From(1).SetEase(Ease.InOutSine).SetLoops(-1, LoopKind.BackAndForth);
        var animator = new Animator { Default = "idle" }.State("idle", () => Flap(.9, .8f)).State("fly", () => Flap(.12, .5f));
        return Touchable(new Picture($"butterfly_{letter}") { Children = wings }, new Penguin()).With(animator);
    }

    static void RegisterPieces()
    {
        foreach (var letter in Letters)
        {
            foreach (var kind in new[] { "block", "lineh", "linev", "bomb", "x" })
                Templates.Register($"{kind}_{letter}", Piece($"{kind}_{letter}"));
            Templates.Register($"potion_{letter}", Piece($"potion_{letter}", () => new Mystery()));
            Templates.Register($"timebomb_{letter}", () => Bomb(letter));
            Templates.Register($"butterfly_{letter}", () => Butterfly(letter));
            Templates.Register($"IceBrick_{letter}", () => Frozen($"block_{letter}", "ice01"));
            Templates.Register($"IceBrick2_{letter}", () => Frozen($"block_{letter}", "ice02"));
            Templates.Register($"IceBrickHorizontal_{letter}", () => Frozen($"lineh_{letter}", "ice01"));
            Templates.Register($"IceBrickVertical_{letter}", () => Frozen($"linev_{letter}", "ice01"));
        }
        foreach (var name in new[] { "rainbow-orb", "rainbow-bomb", "rainbow-x" }) Templates.Register(name, Piece(name));
        foreach (var (name, letter) in new[] { "Red", "Yellow", "Green", "Blue", "Purple", "Orange" }.Zip(Letters))
            Templates.Register("Quartz" + name, Piece($"quartz_{letter}"));
        Templates.Register("IcePop", Piece("sinker_key", () => new IcePop()));
        Templates.Register("Helm", Piece("helm", () => new Helm()));
        Templates.Register("BLOCKER_MOVABLE_BLOCKER_PIECE", Piece("compass01", () => new Jollyfish()));
        Templates.Register("CoveredCompass", Piece("compass02", () => new Jollyfish()));
        Templates.Register("BLOCKER_INCREASER_HOLDER", Piece("magicpot"));
        Templates.Register("BLOCKER_CHANGER_TO_NORMALBLOCK", Piece("crystal"));
        Templates.Register("DummyPiece", () => new Picture("block_r").With(new Recycler()));
        Templates.Register("Charge", Charge.Make);
        Templates.Register("Whirl", static () => new SceneObject().With(new Whirl()));
        Templates.Register("Pull", static () => new SceneObject().With(new Pull()));
        Templates.Register("GainedMissionItem", () => new Picture("block_r").With(new Recycler()));
    }

    // ---- Panels ----

    static T Surface<T>(T view, Component behaviour) where T : SceneObject =>
        view.With(behaviour, new PanelTracker(), new Collider { Depth = 10 });

    static Func<SceneObject> Flat(string sprite, Func<Component>? behaviour = null) =>
        () => Surface(new Picture(sprite), behaviour?.Invoke() ?? new Panel());

    static void RegisterLayers(string name, params string[] sprites)
    {
        for (var i = 0; i < sprites.Length; i++) Templates.Register($"{name}{i + 1}", Flat(sprites[i]));
    }

    static SceneObject Funnel(string sprite) =>
        Surface(new Picture(sprite) { Children = [new Picture("creator-handle") { Name = "Handle" }] }, new Creator());

    static SceneObject JewelCase() => Surface(new Picture("jewelcase_r")
    {
        Children = [.. new[] { At(64, 40), At(38, 82), At(90, 82) }.Select(place => Part("jewelcase_r01", 23 * unit, place))],
    }, new JamJar());

    static SceneObject Lantern()
    {
        var lamp = new Picture("lamp-off");
        Tween? Show(string sprite)
        {
            lamp.Sprite = SpriteCacheHelper.Get(sprite);
            return lamp.IsActive ? lamp.PunchScale(lamp.Scale * .15f, .3, 8) : null;
        }
        return Surface(lamp, new Panel()).With(new Animator()
            .State("off", () => { lamp.Sprite = SpriteCacheHelper.Get("lamp-off"); return null; })
            .State("on", () => Show("lamp-on"))
            .State("break", () => Show("lamp-breaking")));
    }

    /// Objects over four cells: their picture hangs on the lower left one.
    static SceneObject Large(Component behaviour, string sprite, params SceneObject[] inside) => Surface(new SceneObject
    {
        Children = [new Picture(sprite) { Name = "Large", Size = new(2.02f * cell), Position = new(cell * .51f), Children = inside }],
    }, behaviour).With(new FitSize(new(cell)));

    static SceneObject StoneTap()
    {
        const float size = 2.02f * cell;
        var stones = Enumerable.Range(0, 8).Select(i =>
        {
            var (sin, cos) = MathF.SinCos(i * MathF.PI / 4);
            return Part("magicstone-unlit", 25 * unit, At(128 + 93 * sin, 126 - 93 * cos, 256, size));
        });
        return Large(new BurstCakePlate(), "magicstone", new SceneObject { Name = "Stones", Children = [.. stones] });
    }

    static SceneObject FruitTree()
    {
        const float size = 2 * cell;
        var fruits = new[] { (84, 78), (168, 70), (66, 128), (184, 126) }
            .Select(f => Part("candytree-fruit", 30 * unit, At(f.Item1, f.Item2, 256, size)));
        var tree = new Picture("candytree") { Size = new(size), Children = [.. fruits] };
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

    static void RegisterPanels()
    {
        Templates.Register("DefaultPanel", Flat("board-cell"));
        for (var layer = 1; layer <= 3; layer++)
        {
            var sprite = $"tile0{layer}";
            Templates.Register($"Shaded{layer}", () => new Picture(sprite).With(new Recycler()));
            Templates.Register($"ShadedCorners{layer}", () => new Picture(sprite + "-corners").With(new Recycler()));
        }
        RegisterLayers("Books", "magicbook01", "magicbook02", "magicbook03", "magicbook04", "magicbook05");
        RegisterLayers("Smoke", "growthSmoke", "growthSmoke02", "growthSmoke03");
        RegisterLayers("Chain", "chain01", "chain02", "chain03");
        RegisterLayers("Cage", "cage", "cage02", "cage03");
        RegisterLayers("Curtain", "curtain01", "curtain02", "curtain03");
        RegisterLayers("Metal", "metalbrick", "metalbrick02", "metalbrick03");
        for (var group = 1; group <= 4; group++)
        {
            var sprite = $"switch0{group}";
            Templates.Register($"Switch{group}",
                () => Surface(new Picture(sprite) { Children = [new Picture(sprite + "-cup") { Z = -4 }] }, new Panel()));
        }
        foreach (var letter in Letters) Templates.Register($"ColorBook_{letter}", Flat($"book_{letter}"));
        Templates.Register("Creator", () => Funnel("creator"));
        Templates.Register("CreatorPiece", () => Funnel("creator-piece"));
        Templates.Register("ColorTile", Flat("colorchanger"));
        Templates.Register("JewelCase", JewelCase);
        Templates.Register("Mould", Flat("mould_r", () => new CookieCutter()));
        Templates.Register("Scroll", Flat("magicscroll02", () => new MagicScroll()));
        Templates.Register("Lamp", Lantern);
        Templates.Register("GemCushion", Flat("magicgem-cushion", () => new ArmedView()));
        Templates.Register("StoneTap", StoneTap);
        Templates.Register("Bookshelf", () => Large(new ArmedView(), "bookshelf"));
        Templates.Register("BlockSpreader", FruitTree);
        Templates.Register("Conveyor", BeltCell);
        Templates.Register("PortalA", () => Mouth("portal-in"));
        Templates.Register("PortalB", () => Mouth("portal-out"));
        Templates.Register("Triangle", () => OnCell("sinker-goal").With(new Recycler()));
        Templates.Register("SpecialMatchNoticeEffect", () => OnCell("hint-pair").With(new SpecialMatchNoticeEffect()));
        Templates.Register("Fragments", () => new Picture("comet_r") { Size = new(.9f) }.With(new Fragments()));
    }

    static Picture OnCell(string sprite) => new(sprite) { Scale = new(GameManager.Size / cell) };

    /// Makes all of them known to this world.
    public static void Register()
    {
        RegisterPieces();
        RegisterPanels();
        BoardEffects.Register();
    }
}
