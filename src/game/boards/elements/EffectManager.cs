/*
 * Shows the board's short-lived effects and returns them to the pool. Most methods of
 * EffectManager go through Show, which takes a template by name, places it, starts its parts and
 * schedules its return. DefaultEffect plays the parts and cuts beams to the board's cells. The
 * other components serve effects that are taken from the pool by their own type and driven by a
 * method of theirs. Pooled objects keep what their last use left behind, so settings that change
 * must be set again each time. In a world that isn't watched, Show does nothing and returns null.
 */
using System.Numerics;
using Glintmoor.Engine;
using Glintmoor.Game.Boards.Engine;

namespace Glintmoor.Game.Boards.Elements;

/// <summary>
/// Scales the bomb effect and its shake: .5 for SMALL, 1 for NORMAL, 1.6 for BIG.
/// </summary>
public enum LINE_EFFECT_TYPE { NORMAL, BIG, SMALL }

/// <summary>
/// Only GLOW hides the child named "Piece" in CrashNormalBlock.
/// </summary>
public enum BLOCK_EFFECT_TYPE { PIECE, GLOW, PIECE_N_GLOW }

/// <summary>
/// The order and the names both matter. The position is the color index, and the name in lower case
/// becomes part of the template names, such as "Crash_red".
/// </summary>
public enum COLOR_TYPE { RED, YELLOW, GREEN, BLUE, PURPLE, ORANGE }

/// <summary>Shows the board's effects: each is taken from the pool by name and goes back after its time.</summary>
public static class EffectManager
{
    /// <summary>How long a rainbow's ray takes to its jewel.</summary>
    public const float RaySeconds = .13f;
    public const float CometSeconds = .17f;
    /// <summary>
    /// In front of particles at -20 and behind the hammer at -60.
    /// </summary>
    const float depth = -50;

    /// <summary>
    /// Static fields are set from top to bottom, so this one must stay above the lists made from
    /// it, and `lines` above `lineBombs`, which holds names such as "Line_red3x3".
    /// </summary>
    static readonly string[] colors = [.. Enum.GetNames<COLOR_TYPE>().Select(n => n.ToLowerInvariant())];
    static readonly string[] crashes = [.. colors.Select(c => $"Crash_{c}")];
    static readonly string[] births = [.. colors.Select(c => $"Birth_{c}")];
    static readonly string[] lines = [.. colors.Select(c => $"Line_{c}")];
    static readonly string[] blows = [.. colors.Select(c => $"Blow_{c}")];
    static readonly string[] lineBombs = [.. lines.Select(l => l + "3x3")];
    static readonly string[] cracks = ["Crash_cracker_0", "Crash_cracker_1", "Crash_cracker_2"];

    /// <summary>
    /// An index out of range takes the nearest color instead of throwing: -1 gives red, 9 gives
    /// orange.
    /// </summary>
    static string Of(string[] names, int colorIndex) => names[Math.Clamp(colorIndex, 0, 5)];

    static SceneObject? Show(string name, Vector2 position, double seconds, float rotation = 0, float scale = 1, float length = 1)
    {
        // Null also comes back if the pool has nothing to give, so callers that go on with the
        // effect check for it.
        if (!World.Current.IsWatched || Pool.GetItem(name, GorvUtils.GM.Object) is not { } effect) return null;
        effect.WorldPosition = position;
        effect.Z = depth;
        effect.Rotation = rotation;
        // `length` stretches the effect along its own x axis only, while `scale` counts for both.
        effect.Scale = new(scale * length, scale);
        // Comes after the placing, since DefaultEffect measures its beams from their position,
        // turn and scale.
        effect.Get<DefaultEffect>()?.ShowEffect();
        TweenVerbs.Later(seconds, () => Pool.Abandon(effect), effect);
        return effect;
    }

    public static void ShowEffect(Vector2 position, string name, float seconds) => Show(name, position, seconds);

    /// <summary>Shows particles, which return to the pool by themselves.</summary>
    public static void Sparkle(Vector2 position, string name = "StarDust")
    {
        if (World.Current.IsWatched) Pool.GetItem<ParticlePlayer>(name, GorvUtils.GM.Object)?.Play(position);
    }

    public static void CrashNormalBlock(Vector2 position, int colorIndex, BLOCK_EFFECT_TYPE type)
    {
        // Set either way, because a reused effect may still have its piece hidden from a GLOW.
        if (Show(Of(crashes, colorIndex), position, .8) is { } effect && effect.Find("Piece") is { } piece)
            piece.Active = type != BLOCK_EFFECT_TYPE.GLOW;
    }

    /// <summary>Shows light behind a new special piece.</summary>
    public static void ShowBirth(Vector2 position, int colorIndex)
    {
        // Replaces the depth that Show has just set, which would put the light in front of
        // everything on the board.
        if (Show(Of(births, colorIndex), position, .5) is { } light) light.Z = -.45f;
    }

    public static void CrushIncreaserHolder(Vector2 position) => Show("Crash_increaserHolder", position, .6);
    /// <summary>
    /// A durability of -1 or less takes the first crack, 0 the second, 1 or more the third.
    /// </summary>
    public static void CrashCracker(Vector2 position, int durability) => Show(cracks[Math.Clamp(durability + 1, 0, 2)], position, .8);
    public static void ShowHorizontalLineEffect(Vector2 position, int colorIndex, bool isBig) =>
        Show(Of(lines, colorIndex), position, .6, 0, isBig ? 2 : 1);
    public static void ShowVerticalLineEffect(Vector2 position, int colorIndex, bool isBig) =>
        Show(Of(lines, colorIndex), position, .6, 90, isBig ? 2 : 1);

    /// <summary>Shows beams over a row and a column whose pieces burst all at once.</summary>
    public static void ShowCrossBlow(Vector2 position, int colorIndex) => Show(Of(blows, colorIndex), position, .6);

    /// <summary>
    /// Each diagonal is a line effect turned by 45 degrees. 1.41 is about the root of two, the
    /// ratio of a diagonal step to a straight one.
    /// </summary>
    public static void ShowXLineEffect(Vector2 position, int colorIndex, bool isSmall)
    {
        // A diagonal's cells lie further apart than a row's but burst in the same time, so the beam is longer.
        foreach (var turn in new[] { 45, -45 }) Show(Of(lines, colorIndex), position, .6, turn, length: 1.41f);
    }

    public static void ShowCrossXLineEffect(Vector2 position, int colorIndex)
    {
        ShowHorizontalLineEffect(position, colorIndex, false);
        ShowVerticalLineEffect(position, colorIndex, false);
        ShowXLineEffect(position, colorIndex, false);
    }

    public static void ShowBombEffect(Vector2 position, LINE_EFFECT_TYPE type)
    {
        var size = type switch { LINE_EFFECT_TYPE.SMALL => .5f, LINE_EFFECT_TYPE.BIG => 1.6f, _ => 1 };
        Show("Crash_bomb", position, .8, 0, size);
        Shake(.1f * size);
    }

    public static void ShowLineBombEffect(Vector2 position, int colorIndex)
    {
        Show(Of(lineBombs, colorIndex), position, 1.2);
        // The notes lead up to the blast, which BombPiece starts after the same half second.
        Rise(.5, 6);
    }

    public static void ShowRainbowBombEffect(Vector2 position) => ShowBombEffect(position, LINE_EFFECT_TYPE.SMALL);
    public static void ShowRainbowXEffect(Vector2 position) => Show("XBreakerEffect", position, .7);
    public static void ShowRainbowEffect(Vector2 position, int colorIndex) => Show("RainbowEffect", position, .7);
    public static void ShowColorChangeEffect(Vector2 position) => Show("ColorChangerEffect", position, .6);
    public static void ShowMagicbookEffect(Vector2 position) => Show("MagicBookCrash", position, .9);
    public static void ShowMagicPotionEffect(Vector2 position) => Show("MagicPotionCrash", position, .8);
    public static SceneObject? ShowItemChooseEffect(Vector2 position) => Show("ItemChooseEffect", position, 1);
    public static void ShowMagicStoneGetEffect(Vector2 position) => Show("MagicStoneGetEffect", position, .7);

    public static void ShowRainbowTwoEffect(Vector2 position, bool isColumn)
    {
        Show("RainbowTwoEffect", position, 2.5, isColumn ? 90 : 0);
        // The pull, the notes and the bomb's sound share one second, so change them together.
        Pull.Show(GorvUtils.GM.Boards, position, 1);
        Rise(1, 11);
        TweenVerbs.Later(1, static () => VoskSoundHelper.Play("bomb"), GorvUtils.GM);
    }

    // Plays rising notes, faster and faster, until something bursts after `seconds`.
    static void Rise(double seconds, int notes)
    {
        if (!World.Current.IsWatched) return;
        for (var i = 0; i < notes; i++)
        {
            var pitch = Notes.Rising(i, notes);
            // The exponent below 1 makes the gaps shrink. With 6 notes in .5 seconds they start at
            // 0, .14, .23 and so on, the last at .44, shortly before the burst.
            TweenVerbs.Later(seconds * MathF.Pow(i / (float)notes, .7f), () => VoskSoundHelper.Play("charge", pitch: pitch), GorvUtils.GM);
        }
    }

    public static void ShowRainbowBeamEffect(Vector2 from, Vector2 to)
    {
        // The effect is turned so that its own x axis points at the target. Distances along the
        // ray are then plain x values, and the spot at the far end needs only the length.
        var way = to - from;
        if (Show("RainbowBeamEffect", from, .6, MathF.Atan2(way.Y, way.X) * 180 / MathF.PI) is not { } effect) return;
        var length = way.Length();
        if (effect.GetInChildren<Beam>() is { } ray)
        {
            // The front reaches the target after RaySeconds; only then does the back start to
            // follow, for .27 seconds. That makes .4 of the effect's .6 seconds.
            ray.Front = Curve.From(0).To(length, RaySeconds, Ease.Linear);
            ray.Back = Curve.From(0).Hold(RaySeconds).To(length, .27f, Ease.InQuad);
        }
        if (effect.Find("Spot") is { } spot) spot.Position = new(length, 0);
    }

    /// <summary>Shows the rainbow for some seconds, after the rules have removed its piece.</summary>
    public static void ShowRainbowSource(Vector2 position, float seconds)
    {
        // The orb swells for .12 seconds, holds until `seconds` is over and shrinks while it
        // leaves. For 1 second that's .12 + .88 + .15, just the effect's time. The lower limit
        // keeps the hold from getting negative.
        const float leaves = .15f;
        if (Show("RainbowSource", position, seconds + leaves)?.GetInChildren<Flash>() is { } orb)
            orb.Growth = Curve.From(1).To(1.35f, .12f, Ease.OutBack).Hold(Math.Max(.01f, seconds - .12f)).To(0, leaves, Ease.InBack);
    }

    /// <summary>Shows a comet that flies from one place to another, above everything else.</summary>
    public static void ShowComet(Vector2 from, Vector2 to)
    {
        const double seconds = CometSeconds;
        var way = to - from;
        // The comet's picture points up, hence the 90 degrees less. The extra .1 seconds let the
        // flight end before the comet goes back to the pool.
        if (Show("Comet", from, seconds + .1, MathF.Atan2(way.Y, way.X) * 180 / MathF.PI - 90) is not Visual comet) return;
        comet.Order = 500;
        // The last flight of a reused comet left it at 0.
        comet.Opacity = 1;
        comet.MoveWorldTo(to, seconds).SetEase(Ease.InQuad).OnComplete(() => comet.Opacity = 0);
    }

    /// <summary>The whole board jolts for a moment.</summary>
    public static void Shake(float strength)
    {
        const int swings = 5;
        if (!World.Current.IsWatched) return;
        var camera = Cameras.Main;
        var (sin, cos) = MathF.SinCos(World.Current.Effects.Range(0, MathF.Tau));
        var way = new Vector2(cos, sin) * strength;
        var left = 1f;
        // A shake still running would write the same Shift and fight with the new one.
        Tweens.Current.KillTarget(camera);
        // `part` falls from 1 to 0, and the sine is 0 at both ends, so the camera starts and ends
        // at rest. In between it makes five half swings that fade with the square of `part`: the
        // first peak, at .9, reaches .81 of the strength.
        TweenVerbs.Value(() => left, part =>
        {
            left = part;
            camera.Shift = way * (part * part * MathF.Sin(part * swings * MathF.PI));
        }, 0, .35, camera).SetEase(Ease.Linear);
    }
}

/// <summary>An effect that plays all its parts when it's shown.</summary>
public class DefaultEffect : Recycler
{
    List<Playable> parts = [];

    /// <summary>
    /// Collected once, inactive parts included, so a part added later wouldn't be played.
    /// </summary>
    protected override void OnWake() => parts = Object.GetAllInChildren<Playable>(inactiveToo: true);

    public void ShowEffect()
    {
        foreach (var part in parts)
        {
            // Only beams with this name are cut; the others keep the reach they have.
            if (part is Beam { Name: BoardEffects.AlongCells } beam) Confine(beam);
            part.Play();
        }
    }

    // Cuts the beam off behind the last cells in its way.
    static void Confine(Beam beam)
    {
        const float pitch = GameManager.Size * (1 + GameManager.BOARD_PADDING);
        var m = beam.Matrix;
        // The matrix gives the beam's origin and its x axis in the world, whose length is the
        // beam's scale and mustn't be 0. Dividing by the larger component turns a diagonal into
        // (1, 1) times the pitch, so each step lands on a cell's centre.
        Vector2 from = new(m.M31, m.M32), way = new(m.M11, m.M12);
        // The way from one cell to the next, also along a diagonal.
        var step = way / Math.Max(MathF.Abs(way.X), MathF.Abs(way.Y)) * pitch;
        float Last(int side)
        {
            var last = 0;
            // Doesn't stop at a gap: the beam crosses empty panels and ends at the furthest cell
            // that has something.
            for (var i = 1; i < GameManager.WIDTH; i++)
                if (GorvUtils.GM.CellAt(from + step * (i * side)) is { PND: not EmptyPanel }) last = i;
            // .55 steps reach just beyond the edge of the last cell; with none found, that's the
            // beam's own cell. Dividing by the length of `way` gives the beam's own units, so a
            // beam of double scale still ends at the same cell.
            return side * (last + .55f) * step.Length() / way.Length();
        }
        beam.Reach = (Last(-1), Last(1));
    }
}

/// <summary>The blow of a booster: the sparks fly when the hammer lands.</summary>
public sealed class HammerEffect : Recycler
{
    public const float Landing = .48f;
    const float Seconds = 1.2f;

    public void PlayHammer(Vector2 position)
    {
        Object.WorldPosition = position;
        Object.Z = -60;
        Object.Get<Animator>()!.Play("play");
        // Landing has to match the moment in the "play" animation when the hammer hits, as nothing
        // else links the two.
        TweenVerbs.Later(Landing, () =>
        {
            Object.GetAllInChildren<Playable>().ForEach(static p => p.Play());
            EffectManager.Shake(.08f);
        }, this);
        TweenVerbs.Later(Seconds, () => Pool.Abandon(Object), this);
    }
}

/// <summary>Shows particles, which return to the pool by themselves.</summary>
public sealed class ParticlePlayer : DefaultEffect
{
    public float Play(Vector2 position)
    {
        Object.WorldPosition = position;
        Object.Z = -20;
        Object.Scale = Vector2.One;
        ShowEffect();
        // The longest part decides when the object goes back. The template needs at least one
        // part, since Max throws on an empty list.
        var length = Object.GetAllInChildren<Playable>().Max(static p => p.Length);
        TweenVerbs.Later(length, () => Pool.Abandon(Object), this);
        return length;
    }
}

/// <summary>A comet that flies out of a full jewel case.</summary>
public sealed class Fragments : Recycler
{
    /// <summary>
    /// Works only on an object that is a Picture, as the "Fragments" template makes it. The index
    /// is limited to the six letters.
    /// </summary>
    public void SetSprite(int colorIndex) =>
        ((Picture)Object).Sprite = SpriteCacheHelper.Get($"comet_{BoardViews.Letters[Math.Clamp(colorIndex, 0, 5)]}");
}

/// <summary>Marks two specials that could be merged.</summary>
public sealed class SpecialMatchNoticeEffect : Recycler
{
    public void Apply(Vector2 position, bool isHorizontal)
    {
        // Half a cell to the right or up puts the mark between the piece's cell and its neighbour.
        Object.Position = position + (isHorizontal ? new Vector2(.5f, 0) : new Vector2(0, .5f)) * GameManager.Size;
        Object.Z = 1;
        Object.Rotation = isHorizontal ? 0 : 90;
        Object.Opacity = .35f;
        Object.FadeTo(1, .7).SetLoops(-1, LoopKind.BackAndForth);
    }

    public override void Release()
    {
        // The fade loops without end, so it must stop here, or it would go on changing the opacity
        // of an object in the pool.
        Tweens.Current.KillTarget(Object);
        base.Release();
    }
}
