using System.Numerics;
using Glintmoor.Engine;
using Glintmoor.Game.Toolkit;

namespace Glintmoor.Game.Boards.Elements;

/// The templates of the board's effects. Lengths are world units; one cell is 1.22.
static class BoardEffects
{
    const float cell = 1.22f, rowLength = 24;

    static Sprite?[] Sprites(params string[] names) => [.. names.Select(SpriteCacheHelper.Get)];

    static SceneObject Effect(params SceneObject[] inside) => new SceneObject { Children = inside }.With(new DefaultEffect());

    /// Splinters that fly apart and fall.
    static Particles Burst(int count, float speed, float size, params string[] sprites) => new(new ParticleStyle
    {
        Sprites = Sprites(sprites), Count = count, Speed = (speed * .4f, speed), Size = (size * .6f, size), Gravity = 9, Drag = .12f, Life = (.35f, .6f), EndSize = .5f,
    });

    static Particles Puff(int count, float speed, float size, string sprite, Color? tint = null) => new(new ParticleStyle
    {
        Sprites = Sprites(sprite), Count = count, Speed = (speed * .3f, speed), Size = (size * .6f, size), Drag = .1f, Life = (.35f, .7f), EndSize = 1.5f, FadesFrom = .2f, Tint = tint ?? Color.White, Spin = (-60, 60),
    });

    /// A picture that appears, grows and fades.
    static (Picture, Func<Tween>) Flash(string sprite, float from, float to, double seconds, float turn = 0)
    {
        var picture = new Picture(sprite) { Size = new(cell), Opacity = 0 };
        return (picture, () =>
        {
            picture.Scale = new(from);
            picture.Opacity = 1;
            picture.Rotation = 0;
            var motion = TweenVerbs.Sequence(picture).Append(picture.ScaleTo(to, seconds).SetEase(Ease.OutQuart)).Insert(seconds * .45, picture.FadeTo(0, seconds * .55).SetEase(Ease.InQuad));
            if (turn != 0) motion.Insert(0, picture.RotateTo(turn, seconds));
            return motion;
        });
    }

    static SceneObject Animated((Picture Picture, Func<Tween> Play) flash, params SceneObject[] more) =>
        Effect([flash.Picture, .. more]).With(new Animator().State("play", flash.Play));

    /// The jewel itself swells and is gone, among its splinters.
    static SceneObject Crash(string letter)
    {
        var jewel = new Picture($"block_{letter}") { Name = "Piece", Size = new(cell) };
        Tween Pop()
        {
            jewel.Scale = Vector2.One;
            jewel.Opacity = 1;
            return jewel.ScaleTo(0, .22).SetEase(Ease.InBack, 2.4f);
        }
        return Effect(jewel, Burst(7, 6, .42f, $"shard_{letter}", $"shard02_{letter}", $"shard03_{letter}")).With(new Animator().State("play", Pop));
    }

    /// A beam along the whole row, thin at first, wide for a moment, then gone.
    static SceneObject Line(string letter, float width)
    {
        var beam = new Picture($"beam_{letter}") { Size = new(rowLength, cell * width), Opacity = 0 };
        Tween Shine()
        {
            beam.Opacity = 1;
            beam.Scale = new(.05f, .3f);
            return TweenVerbs.Sequence(beam).Append(beam.ScaleTo(new Vector2(1, 1), .16).SetEase(Ease.OutQuad)).AppendInterval(.08).Append(beam.ScaleTo(new Vector2(1, .05f), .2).SetEase(Ease.InQuad)).Join(beam.FadeTo(0, .2));
        }
        return Effect(beam, Burst(6, 5, .4f, $"shard_{letter}")).With(new Animator().State("play", Shine));
    }

    static SceneObject Ray()
    {
        var ray = new Picture("rainbow-ray") { Name = "Ray", Pivot = new(0, .5f), Size = new(1, .5f) };
        Tween Shoot()
        {
            ray.Opacity = 1;
            ray.Scale = new(0, 1);
            return TweenVerbs.Sequence(ray).Append(ray.ScaleTo(new Vector2(1, 1), .18)).AppendInterval(.25).Append(ray.FadeTo(0, .2));
        }
        return Effect(ray).With(new Animator().State("play", Shoot));
    }

    static SceneObject Player(params SceneObject[] inside) => new SceneObject { Children = inside }.With(new ParticlePlayer());

    /// A hammer that swings down on the cell, and what it strikes off.
    static SceneObject Hammer(string sprite, params SceneObject[] blow)
    {
        var hammer = new Picture(sprite) { Size = new(1.7f), Pivot = new(.2f, .1f), Position = new(.35f, -.2f) };
        Tween Swing()
        {
            (hammer.Opacity, hammer.Rotation, hammer.Scale) = (0, -50, new(.6f));
            return TweenVerbs.Sequence(hammer).Append(hammer.FadeTo(1, .1)).Join(hammer.ScaleTo(1, .2).SetEase(Ease.OutBack)).Join(hammer.RotateTo(-65, .25).SetEase(Ease.OutQuad))
                .Append(hammer.RotateTo(35, .18).SetEase(Ease.InQuart)).AppendInterval(.12).Append(hammer.FadeTo(0, .2));
        }
        return new SceneObject { Children = [hammer, .. blow] }.With(new HammerEffect(), new Animator().State("play", Swing));
    }

    public static void Register()
    {
        Templates.Register("ItemHammerOneEffect", () => Hammer("hammer", Burst(8, 6, .4f, "stardust")));
        Templates.Register("ItemHammerCrossEffect", () => Hammer("cross_hammer", Burst(14, 9, .45f, "stardust")));
        var names = new[] { "red", "yellow", "green", "blue", "purple", "orange" };
        foreach (var (name, letter) in names.Zip(BoardViews.Letters))
        {
            Templates.Register($"Crash_{name}", () => Crash(letter));
            Templates.Register($"Line_{name}", () => Line(letter, .95f));
            Templates.Register($"Line_{name}3x3", () => Animated(Flash("bomb-flash", .5f, 3, .6)));
        }
        Templates.Register("Crash_increaserHolder", () => Effect(Puff(10, 3, .9f, "smoke-puff")));
        for (var i = 0; i < 3; i++)
        {
            var count = 8 - i * 2;
            Templates.Register($"Crash_cracker_{i}", () => Effect(Burst(count, 4, .4f, "shard-stone"), Puff(4, 1.5f, .7f, "dust", "#b9b4e0")));
        }
        Templates.Register("Crash_bomb", () => Animated(Flash("bomb-flash", .6f, 4.2f, .45), Burst(14, 11, .5f, "fx-spark"), Puff(6, 4, 1.2f, "smoke-puff")));
        Templates.Register("XBreakerEffect", () => Animated(Flash("rainbow-ring", .4f, 2.6f, .45, 90), Burst(8, 8, .4f, "stardust")));
        Templates.Register("RainbowEffect", () => Animated(Flash("rainbow-ring", .5f, 1.5f, .45, 120), Burst(6, 5, .4f, "stardust")));
        Templates.Register("RainbowBeamEffect", Ray);
        Templates.Register("RainbowTwoEffect", () => Animated(Flash("rainbow-ring", .3f, 7, 1.3, 360), Burst(30, 14, .6f, "stardust", "fx-spark")));
        Templates.Register("ColorChangerEffect", () => Animated(Flash("swirl", .4f, 1.4f, .45, 270)));
        Templates.Register("MagicBookCrash", () => Effect(Burst(8, 5, .5f, "page"), Puff(3, 1.2f, .7f, "dust", "#fff0d0")));
        Templates.Register("MagicPotionCrash", () => Effect(Burst(6, 5, .4f, "shard-glass"), Puff(8, 2.5f, .5f, "air-bubble")));
        Templates.Register("ItemChooseEffect", () => Animated(Flash("select", .8f, 1.3f, .8)));
        Templates.Register("MagicStoneGetEffect", () => Animated(Flash("fx-ring", .3f, 1.2f, .4), Burst(6, 4, .35f, "stardust")));
        Templates.Register("CrashMetalEffect", () => Effect(Burst(9, 6, .45f, "shard-metal")));
        Templates.Register("CrashIceEffect", () => Effect(Burst(9, 6, .45f, "shard-ice"), Puff(3, 1.5f, .6f, "dust", "#d8f4ff")));
        Templates.Register("GrowthSmokeCrashEffect", () => Effect(Puff(9, 3, .9f, "smoke-puff")));
        Templates.Register("JewelCaseEffect", () => Effect(Burst(5, 3, .35f, "stardust")));
        Templates.Register("CandyTreeEffect", () => Effect(Burst(10, 5, .5f, "leaf")));
        Templates.Register("BookShelfDustEffect", () => Effect(Puff(7, 2, .9f, "dust", "#fff0d0")));
        Templates.Register("CurtainBlockEffect", () => Effect(Burst(8, 4, .5f, "shard-curtain")));
        Templates.Register("StarDust", () => Player(Burst(6, 3.5f, .35f, "stardust")));
        Templates.Register("ConvertToSpecial_02", () => Player(Burst(10, 6, .45f, "stardust")));
        Templates.Register("BombExplosion_S", () => Player(Puff(8, 4, 1.2f, "smoke-puff")));
        Templates.Register("BombExplosion_L", () => Player(Puff(16, 8, 2, "smoke-puff"), Burst(16, 12, .7f, "fx-spark")));
    }
}
