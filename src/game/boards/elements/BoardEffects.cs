/*
 * Builds the board's effects from flashes, rings, beams and particles, and makes them available as
 * templates by name. `Register` pairs each name with a function that builds the effect, and a
 * colour's letter reaches it by capture. Within an effect, the parts keep time only through their
 * numbers: each has its own delay and curves, and a shared `charge` ties a build-up to its burst.
 * `Effect` adds a `DefaultEffect`, `Player` a `ParticlePlayer`, and a hammer gets a `HammerEffect`
 * with an animator.
 */
using Glintmoor.Engine;
using Glintmoor.Game.Boards.Engine;

namespace Glintmoor.Game.Boards.Elements;

/// <summary>The templates of the board's effects. Lengths are world units.</summary>
static partial class BoardEffects
{
    /// <summary>
    /// Sizes given in cells are multiplied by this; `Burst` and `Puff` take world units as they
    /// are.
    /// </summary>
    const float cell = GameManager.Size;

    static Sprite?[] Sprites(params string[] names) => [.. names.Select(SpriteCacheHelper.Get)];

    public static SceneObject Effect(params SceneObject[] inside) => new SceneObject { Children = inside }.With(new DefaultEffect());

    /// <summary>Splinters that fly apart and fall.</summary>
    public static Particles Burst(int count, float speed, float size, params string[] sprites) => new(new ParticleStyle
    {
        Sprites = Sprites(sprites),
        Count = count, Life = (.35f, .6f),
        Speed = (speed * .4f, speed), Gravity = 9, Drag = .12f,
        Size = (size * .6f, size), EndSize = .5f,
    });

    /// <summary>Clouds that shrink away.</summary>
    public static Particles Puff(int count, float speed, float size, string sprite, Color? tint = null) => new(new ParticleStyle
    {
        Sprites = Sprites(sprite),
        Count = count, Life = (.3f, .6f),
        Speed = (speed * .3f, speed), Drag = .1f, Spin = (-60, 60),
        Size = (size * .7f, size * 1.2f), EndSize = 0, FadesFrom = 1, Tint = tint ?? Color.White,
    });

    // The jewel lights up, swells and is gone, and its splinters come out from under it. One that becomes part of a special only glows.
    static SceneObject Crash(string letter)
    {
        // `To` extends the curve it's called on, so each flash needs a curve of its own. It peaks
        // after .07 s and is gone after .17 s.
        static Curve Swell() => Curve.From(1).To(1.17f, .07f).To(0, .1f, Ease.InQuad);
        // The splinters come first, to lie under the jewel. The second flash adds the same sprite
        // as light and goes from .1 to .8 during the swelling. The ring stays outside "Piece", so
        // it doesn't depend on the jewel and its splinters.
        var jewel = new SceneObject
        {
            Name = "Piece",
            Children =
            [
                Burst(8, 7, .52f, $"shard_{letter}", $"shard02_{letter}", $"shard03_{letter}"),
                new Flash($"block_{letter}") { Size = cell, Growth = Swell() },
                new Flash($"block_{letter}") { Size = cell, Growth = Swell(), Material = shining, Fade = Curve.From(.1f).To(.8f, .07f) },
            ],
        };
        return Effect(Wave(Light(letter), .5f, .74f, .14f, .36f), jewel);
    }

    static SceneObject Birth(string letter) =>
        Effect(Star(3.4f, .3f), Glow(3.4f, .35f, Light(letter)), Wave(Light(letter), .5f, 1.3f, .3f, .7f));

    /// <summary>
    /// At .05 s per cell, the beam's steady run over nine cells takes .45 s, long after the glow
    /// and the star have gone.
    /// </summary>
    static SceneObject Line(string letter) =>
        Effect(Line(Light(letter), 1.3f, .05f), Burst(8, 6, .5f, $"shard_{letter}"), Glow(2.6f, .2f, Light(letter)), Star(2.2f, .2f));

    // A bomb swells and trembles, then sends beams over three rows and three columns.
    static SceneObject WideLines(string letter)
    {
        const float charge = .5f;
        // Growth takes .08 + .42 s, so the peak of 1.9 falls on the end of `charge`. The trembling
        // fits 11 swings of .045 s into the same time.
        var bomb = new Flash($"bomb_{letter}")
        {
            Size = cell,
            Growth = Curve.From(1).To(1.35f, .08f).To(1.9f, charge - .08f, Ease.InQuad).To(0, .07f),
            Turn = Trembling(charge, 9),
        };
        // Turn 0 gives the three rows and 90 the three columns. The middle beam starts at .45 s,
        // just before the bomb peaks, and its neighbours at .49 s. It comes last of its three, to
        // lie over them.
        Beam[] beams =
        [
            .. from turn in new[] { 0, 90 }
               from beside in new[] { -1, 1, 0 }
               let after = charge - .05f + Math.Abs(beside) * .04f
               select Line(Light(letter), beside == 0 ? 1.5f : 1.1f, .022f, after, turn, beside),
        ];
        // The last glow and the wave wait for the burst. `Gathering` yields three rings here,
        // starting at 0, .175 and .315 s; the last is done at .475 s, before the burst.
        return Effect([
            Glow(2.2f, .22f, Light(letter)),
            .. Gathering(charge, Light(letter), 2),
            .. beams,
            bomb,
            Glow(6, .25f, "#ffd9a0", charge),
            Wave("#ffd27a", .6f, 3.4f, .35f, 1, charge),
        ]);
    }

    static SceneObject Explosion() => Effect(
        Puff(9, 6, 1.5f, "smoke-puff", "#ffc9a0"),
        new Flash("bomb-flash")
        {
            Size = 4.6f * cell,
            Growth = Curve.From(.35f).To(1, .12f, Ease.OutQuart).Hold(.04f).To(0, .1f, Ease.InQuad),
            Turn = Curve.From(-12).To(10, .26f),
        },
        Wave("#ffb347", .8f, 3.3f, .36f, 1.1f), Glow(6, .18f, "#ffd9a0"), Burst(16, 13, .6f, "fx-spark"));

    // ---- Rainbows ----

    // Two rainbows grow into one that draws light in, then its ring sweeps the board, as fast as the jewels burst.
    static SceneObject RainbowSweep()
    {
        const float charge = 1, perRing = .05f;
        // Reaches 2.7 after .12 + .88 s, just when `charge` ends and the sweep starts.
        var orb = new Flash("rainbow-orb")
        {
            Size = cell,
            Growth = Curve.From(1).To(1.4f, .12f, Ease.OutBack).To(2.7f, charge - .12f, Ease.InQuad).To(0, .1f),
            Turn = Trembling(charge, 12),
        };
        var radius = Curve.From(0);
        // The time is that of one step, so the steps get slower: ring 1 is reached after .05 s,
        // ring 2 after .15 and ring 3 after .3.
        for (var ring = 1; ring <= 8; ring++) radius.To((ring + .3f) * 1.08f * cell, ring * perRing, Ease.Linear);
        var sweep = new Ring
        {
            After = charge, Colors = rainbow, Radius = radius, Heat = .15f,
            Width = Curve.From(.6f * cell).To(1.8f * cell, .2f).To(1.1f * cell, .4f).To(0, .5f, Ease.InQuad),
        };
        return Effect([.. Gathering(charge, Color.White, 3.6f, rainbow), sweep, orb, Glow(7, .25f, "#c8a0ff", charge)]);
    }

    // A ray that runs to a jewel and lights it up. `ShowRainbowBeamEffect` sets its length.
    static SceneObject Ray()
    {
        // The width stays thin for .1 s, swells for .08 and is gone at .4 s. Its numbers are world
        // units, not cells.
        var ray = new Beam
        {
            Above = "#ff8a4a", Below = "#4ab8ff",
            Width = Curve.From(.12f).To(.16f, .1f).To(.55f, .08f).To(0, .22f, Ease.InQuad),
            Heat = Curve.From(.8f).Hold(.1f).To(.2f, .1f),
        };
        // Held back by `RaySeconds`, so that the ring opens when the ray arrives.
        var spot = Wave(Color.White, .3f, .85f, .22f, .5f, EffectManager.RaySeconds, rainbow);
        spot.Name = "Spot";
        return Effect(ray, spot);
    }

    // The rainbow itself, which turns while its rays leave it. `ShowRainbowSource` sets how long.
    static SceneObject Source() =>
        Effect(new Flash("rainbow-orb") { Name = "Orb", Size = cell, Turn = Curve.From(0).To(900, 2, Ease.InQuad) });

    // A cross of four short arms.
    static SceneObject Cross()
    {
        // A beam runs to both sides, so two of them, at 45 and -45 degrees, make the four arms of
        // a diagonal cross.
        static Beam Arms(int turn) => new()
        {
            Tint = "#ffb0f0", Rotation = turn,
            Back = Curve.From(0).To(-3.4f * cell, .15f),
            Front = Curve.From(0).To(3.4f * cell, .15f),
            Width = Curve.From(.2f).To(1.1f * cell, .12f).To(0, .2f, Ease.InQuad),
            Heat = Curve.From(.8f).To(.2f, .12f),
        };
        return Effect(Arms(45), Arms(-45), Wave(Color.White, .3f, 1.1f, .3f, .5f, colors: rainbow), Burst(8, 8, .4f, "stardust"));
    }

    static SceneObject Comet() => new Picture("comet_y") { Size = new(.7f, 1.4f), Pivot = new(.5f, .75f) }.With(new DefaultEffect());

    static SceneObject Rainbow() => Effect(Wave(Color.White, .3f, .85f, .2f, .5f, colors: rainbow), Burst(6, 5, .4f, "stardust"));

    static SceneObject Swirl() => Effect(new Flash("swirl")
    {
        Size = cell,
        Growth = Curve.From(.4f).To(1.4f, .2f, Ease.OutBack).To(0, .25f, Ease.InQuad),
        Turn = Curve.From(0).To(270, .45f),
    });

    /// <summary>A lamp that bursts and sets the glint inside free.</summary>
    public static SceneObject BrokenLamp() => Effect(Burst(6, 5, .4f, "stardust"), new Flash("lamp-breaking")
    {
        Size = cell,
        Growth = Curve.From(1).To(1.3f, .12f, Ease.OutBack).Hold(.1f).To(0, .25f, Ease.InQuad),
    });

    static SceneObject Chosen() => Effect(new Flash("select")
    {
        Size = cell,
        Growth = Curve.From(1.05f).To(1.5f, .3f),
        Fade = Curve.From(1).To(0, .3f),
    });

    static SceneObject Player(params SceneObject[] inside) => new SceneObject { Children = inside }.With(new ParticlePlayer());

    // A hammer that swings down on the cell from the right. `blow` is played when it lands.
    static SceneObject Hammer(string sprite, params SceneObject[] blow)
    {
        // The pivot lies near a corner of the picture, so turning swings the head in an arc
        // instead of spinning it in place.
        var hammer = new Picture(sprite) { Size = new(2.1f), Pivot = new(.2f, .1f), Position = new(1.05f, -.65f) };
        // Handed to the animator as a function, so that a play can build its own sequence. The
        // reset comes first, because a finished run leaves the hammer invisible at 80 degrees.
        Tween Swing()
        {
            (hammer.Opacity, hammer.Rotation, hammer.Scale) = (0, 20, new(.6f));
            // `Join` runs beside the step before it, so raising the hammer takes .3 s, the longest
            // of the three. The blow gets the rest up to `HammerEffect.Landing`, which therefore
            // has to be over .3.
            return TweenVerbs.Sequence(hammer)
                .Append(hammer.FadeTo(1, .1))
                .Join(hammer.ScaleTo(1, .2).SetEase(Ease.OutBack))
                .Join(hammer.RotateTo(-35, .3).SetEase(Ease.OutQuad))
                .Append(hammer.RotateTo(95, HammerEffect.Landing - .3).SetEase(Ease.InCubic))
                .Append(hammer.RotateTo(80, .12).SetEase(Ease.OutQuad))
                .Append(hammer.FadeTo(0, .15));
        }
        return new SceneObject { Children = [hammer, .. blow] }.With(new HammerEffect(), new Animator().State("play", Swing));
    }

    static SceneObject Blow(float size) => new SceneObject
    {
        Children =
        [
            new Flash("hit")
            {
                Size = size * cell,
                Growth = Curve.From(.5f).To(1, .06f).To(0, .12f, Ease.InQuad),
                Turn = Curve.From(-10).To(15, .18f),
            },
            Wave("#ffe9a8", .5f, size * .8f, .25f),
        ],
    };

    public static void Register()
    {
        foreach (var kind in Kinds.Pieces.Concat<Kind>(Kinds.Panels))
            if (kind.Effect is var (own, make)) Templates.Register(own, make);
        Templates.Register("ItemHammerOneEffect", () => Hammer("hammer", Blow(1.5f), Burst(8, 6, .4f, "stardust")));
        Templates.Register("ItemHammerCrossEffect", () => Hammer("cross_hammer", Blow(2.1f), Burst(14, 9, .45f, "stardust")));
        // Must follow the order of `BoardViews.Letters`: `Zip` pairs by position and stops at the
        // shorter of the two.
        var names = new[] { "red", "yellow", "green", "blue", "purple", "orange" };
        foreach (var (name, letter) in names.Zip(BoardViews.Letters))
        {
            Templates.Register($"Crash_{name}", () => Crash(letter));
            Templates.Register($"Birth_{name}", () => Birth(letter));
            Templates.Register($"Line_{name}", () => Line(letter));
            // At .008 s per cell these beams run nine cells in .072 s, against .45 s for `Line_`.
            Templates.Register($"Blow_{name}", () => Effect(Line(Light(letter), 1.3f, .008f), Line(Light(letter), 1.3f, .008f, turn: 90)));
            Templates.Register($"Line_{name}3x3", () => WideLines(letter));
        }
        Templates.Register("Comet", Comet);
        for (var i = 0; i < 3; i++)
        {
            // Worked out here, because a `for` loop shares one `i` among its rounds: read inside
            // the function after the loop, it would be 3 and give 2 splinters each time, instead
            // of 8, 6 and 4.
            var count = 8 - i * 2;
            Templates.Register($"Crash_cracker_{i}",
                () => Effect(Burst(count, 4, .4f, "shard-stone"), Puff(4, 1.5f, .7f, "dust", "#b9b4e0")));
        }
        Templates.Register("Crash_bomb", Explosion);
        Templates.Register("XBreakerEffect", Cross);
        Templates.Register("RainbowEffect", Rainbow);
        Templates.Register("RainbowBeamEffect", Ray);
        Templates.Register("RainbowSource", Source);
        Templates.Register("RainbowTwoEffect", RainbowSweep);
        Templates.Register("ColorChangerEffect", Swirl);
        Templates.Register("MagicBookCrash", () => Effect(Burst(8, 5, .5f, "page"), Puff(3, 1.2f, .7f, "dust", "#fff0d0")));
        Templates.Register("ItemChooseEffect", Chosen);
        Templates.Register("MagicStoneGetEffect", () => Effect(Wave("#fff0b0", .2f, .7f, .3f), Burst(6, 4, .35f, "stardust")));
        Templates.Register("CrashMetalEffect", () => Effect(Burst(9, 6, .45f, "shard-metal")));
        // From here on the effects are particles alone, without delays or curves, and go through
        // `Player`.
        Templates.Register("StarDust", () => Player(Burst(5, 3.5f, .55f, "stardust")));
        Templates.Register("ConvertToSpecial_02", () => Player(Burst(10, 6, .7f, "stardust")));
        Templates.Register("BombExplosion_S", () => Player(Puff(8, 4, 1.2f, "smoke-puff")));
        Templates.Register("BombExplosion_L", () => Player(Puff(16, 8, 2, "smoke-puff"), Burst(16, 12, .7f, "fx-spark")));
    }
}
