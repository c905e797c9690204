/*
 * Builds the board's visual effects from pictures and particles and registers a factory for each
 * under a name. Register only stores the factories; sprites and objects are made when a template
 * is asked for. Small builders such as Burst, Puff, Flash and Ring supply the parts, and larger
 * ones such as Line or WideLines lay them out on a timeline. Animated effects carry an Animator
 * whose "play" state calls a function that first puts its pictures back to their starting values
 * and then returns the tween, so one object can be played repeatedly. Times in these timelines are
 * seconds from the start of the play.
 */
using System.Numerics;
using Glintmoor.Engine;
using Glintmoor.Game.Toolkit;

namespace Glintmoor.Game.Boards.Elements;

/// The templates of the board's effects. Lengths are world units; one cell is 1.22.
static class BoardEffects
{
    /// <summary>
    /// 24 units are about 19.7 cells, so a beam centred on a cell reaches almost ten cells to
    /// either side.
    /// </summary>
    const float cell = 1.22f, rowLength = 24;

    static Sprite?[] Sprites(params string[] names) => [.. names.Select(SpriteCacheHelper.Get)];

    static SceneObject Effect(params SceneObject[] inside) => new SceneObject { Children = inside }.With(new DefaultEffect());

    /// Splinters that fly apart and fall.
    static Particles Burst(int count, float speed, float size, params string[] sprites) => new(new ParticleStyle
    {
        Sprites = Sprites(sprites), Count = count, Speed = (speed * .4f, speed), Size = (size * .6f, size), Gravity = 9, Drag = .12f, Life = (.35f, .6f), EndSize = .5f,
    });

    /// <summary>
    /// Unlike Burst it has no gravity and its pieces grow instead of shrinking. The slowest piece
    /// has .3 of the given speed: a speed of 3 means .9 to 3. Null stands for white, because a
    /// default argument must be a compile-time constant.
    /// </summary>
    static Particles Puff(int count, float speed, float size, string sprite, Color? tint = null) => new(new ParticleStyle
    {
        Sprites = Sprites(sprite), Count = count, Speed = (speed * .3f, speed), Size = (size * .6f, size), Drag = .1f, Life = (.35f, .7f), EndSize = 1.5f, FadesFrom = .2f, Tint = tint ?? Color.White, Spin = (-60, 60),
    });

    /// A picture that appears, grows and fades.
    static (Picture, Func<Tween>) Flash(string sprite, float from, float to, double seconds, float turn = 0)
    {
        // Transparent until the returned function runs. The caller has to put the picture into its
        // object and call the function when the flash should begin, as that call shows the picture
        // at once.
        var picture = new Picture(sprite) { Size = new(cell), Opacity = 0 };
        return (picture, () =>
        {
            picture.Scale = new(from);
            picture.Opacity = 1;
            picture.Rotation = 0;
            // The fade starts at .45 of the time and takes the remaining .55, so both end
            // together: with .4 seconds it runs from .18 to .4.
            var motion = TweenVerbs.Sequence(picture).Append(picture.ScaleTo(to, seconds).SetEase(Ease.OutQuart)).Insert(seconds * .45, picture.FadeTo(0, seconds * .55).SetEase(Ease.InQuad));
            // Inserted at 0, the turn runs beside the growth; appended, it would only begin after
            // the flash had faded.
            if (turn != 0) motion.Insert(0, picture.RotateTo(turn, seconds));
            return motion;
        });
    }

    static SceneObject Animated((Picture Picture, Func<Tween> Play) flash, params SceneObject[] more) =>
        Effect([flash.Picture, .. more]).With(new Animator().State("play", flash.Play));

    /// The light tone of a jewel.
    static Color Light(string letter) => letter switch { "r" => "#ff9a86", "y" => "#ffe552", "g" => "#8bea48", "b" => "#5bd6ff", "p" => "#e088ff", _ => "#ffb347" };

    /// A ring of light that widens and fades.
    static (Picture, Func<Tween>) Ring(Color tint, float from, float to, double seconds)
    {
        // Works like Flash: hidden at first, and shown by the returned function at the moment it's
        // called, not when its tween gets its turn.
        var ring = new Picture("fx-ring") { Size = new(cell), Tint = tint, Opacity = 0 };
        return (ring, () =>
        {
            (ring.Scale, ring.Opacity) = (new(from), .7f);
            // Join starts the fade together with the growth, so the ring is gone just as it
            // reaches its full width.
            return TweenVerbs.Sequence(ring).Append(ring.ScaleTo(to, seconds).SetEase(Ease.OutQuad)).Join(ring.FadeTo(0, seconds).SetEase(Ease.InQuad));
        });
    }

    /// The same around a single jewel; many of them cost nothing.
    static Particles Halo(Color tint) => new(new ParticleStyle
    {
        Sprites = Sprites("fx-ring"), Count = 1, Speed = (0, 0), Size = (cell, cell), EndSize = 1.6f, Life = (.22f, .22f), FadesFrom = 0, Spin = (0, 0), Tint = tint with { A = .7f },
    });

    /// The jewel itself swells and is gone, and its splinters come out from under it.
    static SceneObject Crash(string letter)
    {
        var jewel = new Picture($"block_{letter}") { Name = "Piece", Size = new(cell) };
        Tween Pop()
        {
            // An earlier play has left the scale at 0, so without this the jewel would stay
            // invisible the next time.
            jewel.Scale = Vector2.One;
            jewel.Opacity = 1;
            // An in-back ease first runs a little the wrong way. From 1 to 0 that means the scale
            // rises above 1 before it drops, which is the swelling.
            return jewel.ScaleTo(0, .22).SetEase(Ease.InBack, 2.4f);
        }
        return Effect(Halo(Light(letter)), Burst(8, 7, .52f, $"shard_{letter}", $"shard02_{letter}", $"shard03_{letter}"), jewel).With(new Animator().State("play", Pop));
    }

    /// A beam by its length, so that its ends keep their shape.
    static Tween Extend(Picture beam, float from, float to, double seconds)
    {
        // Getter and setter share this variable, so the tween starts at the given length whatever
        // size the beam has now. Only the width is set; the height is read from the beam each time
        // and stays.
        var length = from;
        return TweenVerbs.Value(() => length, now => beam.Size = new(length = now, beam.Size.Y), to, seconds, beam);
    }

    /// Two sparks run outwards, as fast as the jewels burst, and draw a beam behind them.
    static SceneObject Line(string letter)
    {
        // The sparks cover 12 units in .48 seconds, which is 25 units a second or about .049
        // seconds per cell. Changing either this time or rowLength puts them out of step with the
        // bursting jewels.
        const double start = .05, run = .48;
        var beam = new Picture($"beam_{letter}") { Size = new(cell, cell * 1.5f) };
        Picture[] sparks = [.. Enumerable.Range(0, 2).Select(_ => new Picture("fx-spark") { Size = new(cell * 1.25f), Tint = Light(letter) with { A = .95f }, Z = -1 })];
        Tween Shine()
        {
            (beam.Opacity, beam.Scale, beam.Size) = (1, new(1, .4f), new(cell, beam.Size.Y));
            // The beam opens to its full height in .1 seconds while it lengthens from .05 to .53.
            // Its fade starts at .314 and takes .216, so it ends at .53 too, together with the
            // run.
            var motion = TweenVerbs.Sequence(beam).Append(beam.ScaleTo(Vector2.One, .1))
                .Insert(start, Extend(beam, cell, rowLength, run).SetEase(Ease.Linear))
                .Insert(start + run * .55, beam.FadeTo(0, run * .45));
            for (var i = 0; i < sparks.Length; i++)
            {
                // Back to the middle, since the last play left the spark at the end of the row.
                sparks[i].Position = default;
                // Index 0 goes to -12 and index 1 to 12. The linear ease matches that of the beam,
                // whose ends reach the same points at the same moment.
                motion.Insert(start, sparks[i].MoveTo(new((i - .5f) * rowLength, 0), run).SetEase(Ease.Linear));
            }
            return motion;
        }
        return Effect([beam, Burst(8, 6, .5f, $"shard_{letter}"), .. sparks]).With(new Animator().State("play", Shine));
    }

    /// A bomb swells and trembles, then sends wide beams over three rows and three columns.
    static SceneObject WideLines(string letter)
    {
        // The beams appear at .5, hold until .72 and are gone at .92.
        const double charge = .5, shine = .22;
        var bomb = new Picture($"bomb_{letter}") { Size = new(cell) };
        // One beam lies along the row and one, turned by 90 degrees, along the column. A height of
        // 4.2 cells is more than the three rows, which leaves room for the picture's soft or empty
        // border.
        Picture[] beams = [.. new[] { 0, 90 }.Select(turn => new Picture($"beam_{letter}") { Size = new(cell, cell * 4.2f), Rotation = turn })];
        // The function is kept for later: it makes the flash visible as soon as it's called, so it
        // may only run once the bomb has charged.
        var (flash, burst) = Flash("bomb-flash", 1, 4.6f, .4);
        Tween Run()
        {
            (bomb.Opacity, bomb.Scale, bomb.Rotation, flash.Opacity) = (1, Vector2.One, -7, 0);
            // The trembling is ten legs of .05 seconds between -7 and 7 degrees, which fill the
            // charge of .5 exactly. Shake and flash are callbacks because they must happen at the
            // end of the charge, not while the sequence is being put together.
            var motion = TweenVerbs.Sequence(bomb)
                .Append(bomb.ScaleTo(1.9f, charge).SetEase(Ease.OutQuad))
                .Join(bomb.RotateTo(7, charge / 10).SetEase(Ease.InOutSine).SetLoops(10, LoopKind.BackAndForth))
                .Insert(charge, bomb.FadeTo(0, .08))
                .InsertCallback(charge, static () => EffectManager.Shake(.16f))
                .InsertCallback(charge, () => burst());
            foreach (var beam in beams)
            {
                (beam.Opacity, beam.Scale) = (0, new(1, .2f));
                // Each beam starts 6.1 units long and needs .2 seconds to reach 24. Its thickness
                // goes from .2 to 1 in .12 seconds, and after the shine back to .3 while it fades.
                motion.Insert(charge, beam.FadeTo(1, .03)).Insert(charge, Extend(beam, cell * 5, rowLength, .2)).Insert(charge, beam.ScaleTo(Vector2.One, .12))
                    .Insert(charge + shine, beam.FadeTo(0, .2)).Insert(charge + shine, beam.ScaleTo(new Vector2(1, .3f), .2).SetEase(Ease.InQuad));
            }
            return motion;
        }
        return Effect([.. beams, flash, bomb]).With(new Animator().State("play", Run));
    }

    /// What flew up lies behind the flash until that fades.
    static SceneObject Explosion()
    {
        var (flash, burst) = Flash("bomb-flash", .6f, 4.2f, .42);
        var (ring, widen) = Ring("#ffe9a8", 1, 6.5f, .38);
        // Here both functions may be called while the sequence is built, since flash and ring
        // begin at 0. The ring is done at .38, shortly before the flash at .42.
        return Effect(Puff(7, 4, 1.3f, "smoke-puff"), ring, flash, Burst(16, 12, .6f, "fx-spark")).With(new Animator().State("play", () => TweenVerbs.Sequence(flash).Append(burst()).Insert(0, widen())));
    }

    /// Two rainbows grow into one that trembles, then its ring sweeps the board, as fast as the jewels burst.
    static SceneObject RainbowSweep()
    {
        // The whole play takes 1.9 seconds; the other times are derived from these two, apart from
        // the orb's last .12.
        const double charge = 1, sweep = .9;
        var orb = new Picture("rainbow-orb") { Size = new(cell) };
        var ring = new Picture("rainbow-ring") { Size = new(cell) };
        Tween Run()
        {
            (orb.Scale, orb.Rotation, ring.Scale, ring.Opacity) = (Vector2.One, -8, new(2.6f), 0);
            // Sixteen legs of 1/16 second fill the charge. Meanwhile the ring closes in from 2.6
            // to 1.6, then widens to 15, about 18.3 units, and fades in the second half of the
            // sweep, from 1.45 to 1.9. RotateBy adds to the present angle, so the ring's rotation
            // needs no reset.
            return TweenVerbs.Sequence(orb)
                .Append(orb.ScaleTo(2.6f, charge).SetEase(Ease.InOutQuad))
                .Join(orb.RotateTo(8, charge / 16).SetEase(Ease.InOutSine).SetLoops(16, LoopKind.BackAndForth))
                .Append(orb.ScaleTo(0, .12).SetEase(Ease.InQuad))
                .Insert(0, ring.FadeTo(.8f, charge)).Insert(0, ring.ScaleTo(1.6f, charge).SetEase(Ease.InQuad)).Insert(0, ring.RotateBy(540, charge + sweep))
                .Insert(charge, ring.ScaleTo(15, sweep).SetEase(Ease.OutQuad)).Insert(charge + sweep / 2, ring.FadeTo(0, sweep / 2));
        }
        return Effect(ring, orb).With(new Animator().State("play", Run));
    }

    /// A ray runs to a jewel and lights it up.
    static SceneObject Ray()
    {
        const double run = .14;
        // With the pivot on the left edge, scaling the width from 0 to 1 lets the ray run out from
        // its starting point; a centred pivot would let it grow both ways.
        var ray = new Picture("rainbow-ray") { Name = "Ray", Pivot = new(0, .5f), Size = new(1, .5f) };
        var (spot, widen) = Ring("#fff0b0", .6f, 1.7f, .3);
        spot.Name = "Spot";
        Tween Shoot()
        {
            (ray.Opacity, ray.Scale, spot.Opacity) = (1, new(0, 1), 0);
            // The ray arrives at .14, and only then does the callback light the spot, since widen
            // shows the ring as soon as it's called. The ray waits until .34 and is gone at .54,
            // after the spot's ring has ended at .44.
            return TweenVerbs.Sequence(ray).Append(ray.ScaleTo(new Vector2(1, 1), run)).AppendCallback(() => widen()).AppendInterval(.2).Append(ray.FadeTo(0, .2)).Join(ray.ScaleTo(new Vector2(1, .2f), .2));
        }
        return Effect(ray, spot).With(new Animator().State("play", Shoot));
    }

    /// <summary>
    /// For effects of particles alone: it has a ParticlePlayer instead of the DefaultEffect that
    /// Effect adds, and no "play" state.
    /// </summary>
    static SceneObject Player(params SceneObject[] inside) => new SceneObject { Children = inside }.With(new ParticlePlayer());

    /// A hammer that swings from the right down on the cell, and what it strikes off.
    static SceneObject Hammer(string sprite, params SceneObject[] blow)
    {
        // The pivot lies near a corner of the picture, so the hammer swings around that point
        // instead of spinning about its middle.
        var hammer = new Picture(sprite) { Size = new(1.7f), Pivot = new(.2f, .1f), Position = new(1.05f, -.65f) };
        Tween Swing()
        {
            (hammer.Opacity, hammer.Rotation, hammer.Scale) = (0, 20, new(.6f));
            // The first group lasts as long as its longest part, .3 seconds. The strike gets what
            // is left until HammerEffect.Landing, so it ends exactly then; Landing therefore has
            // to be greater than .3. The rebound and the fade add .27 seconds.
            return TweenVerbs.Sequence(hammer).Append(hammer.FadeTo(1, .1)).Join(hammer.ScaleTo(1, .2).SetEase(Ease.OutBack)).Join(hammer.RotateTo(-15, .3).SetEase(Ease.OutQuad))
                .Append(hammer.RotateTo(95, HammerEffect.Landing - .3).SetEase(Ease.InCubic)).Append(hammer.RotateTo(80, .12).SetEase(Ease.OutQuad)).Append(hammer.FadeTo(0, .15));
        }
        return new SceneObject { Children = [hammer, .. blow] }.With(new HammerEffect(), new Animator().State("play", Swing));
    }

    public static void Register()
    {
        Templates.Register("ItemHammerOneEffect", () => Hammer("hammer", Burst(8, 6, .4f, "stardust")));
        Templates.Register("ItemHammerCrossEffect", () => Hammer("cross_hammer", Burst(14, 9, .45f, "stardust")));
        var names = new[] { "red", "yellow", "green", "blue", "purple", "orange" };
        // Zip pairs by position and stops at the shorter side, so the names must stand in the
        // order of BoardViews.Letters. A missing letter would leave a colour without templates and
        // raise no error.
        foreach (var (name, letter) in names.Zip(BoardViews.Letters))
        {
            Templates.Register($"Crash_{name}", () => Crash(letter));
            Templates.Register($"Line_{name}", () => Line(letter));
            Templates.Register($"Line_{name}3x3", () => WideLines(letter));
        }
        Templates.Register("Comet", () => new Picture("comet_y") { Size = new(.7f, 1.4f), Pivot = new(.5f, .75f) }.With(new DefaultEffect()));
        Templates.Register("Crash_increaserHolder", () => Effect(Puff(10, 3, .9f, "smoke-puff")));
        for (var i = 0; i < 3; i++)
        {
            // Gives 8, 6 and 4 splinters. It's worked out here because the lambda runs later and
            // the loop has one shared i, which by then is 3 and would give 2 for all of them.
            var count = 8 - i * 2;
            Templates.Register($"Crash_cracker_{i}", () => Effect(Burst(count, 4, .4f, "shard-stone"), Puff(4, 1.5f, .7f, "dust", "#b9b4e0")));
        }
        Templates.Register("Crash_bomb", Explosion);
        Templates.Register("XBreakerEffect", () => Animated(Flash("rainbow-ring", .4f, 2.6f, .45, 90), Burst(8, 8, .4f, "stardust")));
        Templates.Register("RainbowEffect", () => Animated(Flash("rainbow-ring", .5f, 1.5f, .45, 120), Burst(6, 5, .4f, "stardust")));
        Templates.Register("RainbowBeamEffect", Ray);
        Templates.Register("RainbowTwoEffect", RainbowSweep);
        Templates.Register("ColorChangerEffect", () => Animated(Flash("swirl", .4f, 1.4f, .45, 270)));
        Templates.Register("MagicBookCrash", () => Effect(Burst(8, 5, .5f, "page"), Puff(3, 1.2f, .7f, "dust", "#fff0d0")));
        Templates.Register("MagicPotionCrash", () => Effect(Burst(6, 5, .4f, "shard-glass"), Puff(8, 2.5f, .5f, "air-bubble")));
        // Starts at 1.05 of a cell, just outside the cell's edge, and grows outwards from there.
        Templates.Register("ItemChooseEffect", () => Animated(Flash("select", 1.05f, 1.6f, .6)));
        Templates.Register("MagicStoneGetEffect", () => Animated(Flash("fx-ring", .3f, 1.2f, .4), Burst(6, 4, .35f, "stardust")));
        Templates.Register("CrashMetalEffect", () => Effect(Burst(9, 6, .45f, "shard-metal")));
        Templates.Register("CrashIceEffect", () => Effect(Burst(9, 6, .45f, "shard-ice"), Puff(3, 1.5f, .6f, "dust", "#d8f4ff")));
        Templates.Register("GrowthSmokeCrashEffect", () => Effect(Puff(9, 3, .9f, "smoke-puff")));
        Templates.Register("JewelCaseEffect", () => Effect(Burst(5, 3, .35f, "stardust")));
        Templates.Register("CandyTreeEffect", () => Effect(Burst(10, 5, .5f, "leaf")));
        Templates.Register("BookShelfDustEffect", () => Effect(Puff(7, 2, .9f, "dust", "#fff0d0")));
        Templates.Register("CurtainBlockEffect", () => Effect(Burst(8, 4, .5f, "shard-curtain")));
        Templates.Register("StarDust", () => Player(Burst(5, 3.5f, .55f, "stardust")));
        Templates.Register("ConvertToSpecial_02", () => Player(Burst(10, 6, .7f, "stardust")));
        Templates.Register("BombExplosion_S", () => Player(Puff(8, 4, 1.2f, "smoke-puff")));
        Templates.Register("BombExplosion_L", () => Player(Puff(16, 8, 2, "smoke-puff"), Burst(16, 12, .7f, "fx-spark")));
    }
}
