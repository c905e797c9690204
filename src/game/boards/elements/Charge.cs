using System.Numerics;
using Glintmoor.Engine;
using Glintmoor.Game.Boards.Engine;

namespace Glintmoor.Game.Boards.Elements;

/// <summary>
/// The glow of a piece that a rainbow's ray has reached, which trembles, swells and brightens until it bursts. It's a second picture on top
/// of the piece. Until the ray arrives, that shows how the piece looked before it was changed.
/// </summary>
public sealed class Charge : Recycler
{
    const float Depth = -.4f, Swelling = .24f, Kick = .3f, KickSeconds = .22f;

    static readonly Material shining = new() { Additive = true };

    GamePiece piece = null!;
    Picture? view;
    Sprite? before;
    long reached, burst, ends;
    float note, phase;
    bool isLit;

    Picture Gleam => (Picture)Object;
    Picture Halo => (Picture)Object.Children[0];

    internal static SceneObject Make() =>
        new Picture { Children = [new Picture("dust") { Tint = "#ffc27a", Material = shining }] }.With(new Charge());

    /// <summary>
    /// Sends rays from a place to the pieces, one after the other and clockwise. All arrive before the pieces burst, `seconds` from now.
    /// Pieces that the rules have changed already show their old look, `Before`, until their ray arrives.
    /// </summary>
    public static void All(Vector2 from, IEnumerable<(GamePiece Piece, Sprite? Before)> pieces, float seconds)
    {
        if (!World.Current.IsWatched) return;
        var sorted = pieces.OrderBy(p => Angle(p.Piece.Position - from)).ToArray();
        var each = Math.Clamp((seconds * .65f - EffectManager.RaySeconds) / Math.Max(1, sorted.Length - 1), 0, .14f);
        var charged = each * sorted.Length + EffectManager.RaySeconds;
        EffectManager.ShowRainbowSource(from, charged);
        for (var i = 0; i < sorted.Length; i++)
        {
            var (piece, before) = sorted[i];
            var after = i * each;
            TweenVerbs.Later(after, () => EffectManager.ShowRainbowBeamEffect(from, piece.Position), GorvUtils.GM);
            var end = before == null ? seconds : float.MaxValue;
            Pool.GetItem<Charge>("Charge", GorvUtils.GM.Object)
                ?.Begin(piece, before, after + EffectManager.RaySeconds, seconds, end, Notes.Rising(i, sorted.Length));
        }
        Throb(charged, seconds);
    }

    /// <summary>Shows the change of a piece late: it keeps its old look, `before`, for some seconds, then lights up for a moment.</summary>
    public static void Turn(GamePiece piece, Sprite? before, float after, float pitch)
    {
        if (World.Current.IsWatched)
            Pool.GetItem<Charge>("Charge", GorvUtils.GM.Object)?.Begin(piece, before, after, after + 1, after + KickSeconds, pitch);
    }

    /// <summary>How a piece looks now.</summary>
    public static Sprite? LookOf(GamePiece piece) => (piece.GO as Picture)?.Sprite;

    // Plays a beat until the pieces burst, ever faster and louder.
    static void Throb(float since, float until)
    {
        var gap = .19f;
        for (var at = since + gap; at < until; at += gap, gap = Math.Max(.07f, gap * .85f))
        {
            var volume = .3f + .5f * (at - since) / (until - since);
            TweenVerbs.Later(at, () => VoskSoundHelper.Play("charge", volume, pitch: Notes.Up(3)), GorvUtils.GM);
        }
    }

    // The angle from the top, clockwise. A piece right at the rays' origin gets -1 and comes first.
    static float Angle(Vector2 way) => way.LengthSquared() < .1f ? -1 : (MathF.Atan2(way.X, way.Y) + MathF.Tau) % MathF.Tau;

    void Begin(GamePiece charged, Sprite? look, float reachedAfter, float burstAfter, float endsAfter, float pitch)
    {
        (piece, view, before, note, isLit) = (charged, charged.GO as Picture, look, pitch, false);
        var now = World.Clock.Ticks;
        (reached, burst) = (now + (long)Clock.TicksOf(reachedAfter), now + (long)Clock.TicksOf(burstAfter));
        // The glow ends with the hit, which a piece in a cage survives. Changed
        // pieces glow until they burst, once the board has come to rest.
        ends = endsAfter < float.MaxValue ? now + (long)Clock.TicksOf(endsAfter) : long.MaxValue;
        phase = World.Effects.Range(0, MathF.Tau);
        Gleam.Sprite = look;
        Gleam.Material = null;
        Gleam.Opacity = 1;
        Gleam.Z = Depth;
        Halo.Active = false;
        if (view != null) view.IsShown = look == null;
        Follow();
    }

    protected override void OnLateUpdate()
    {
        var now = World.Clock.Ticks;
        if (view == null || piece.GO != view || now > ends)
        {
            Pool.Abandon(Object);
            return;
        }
        if (now >= reached)
        {
            var strength = (now - reached) / (float)Math.Max(1, burst - reached);
            Shine((now - reached) / (float)Clock.TicksPerSecond, Math.Clamp(strength, 0, 1));
        }
        Follow();
    }

    void Shine(float age, float strength)
    {
        if (!isLit)
        {
            isLit = view!.IsShown = true;
            Gleam.Sprite = view.Sprite;
            Gleam.Material = shining;
            Halo.Active = true;
            Halo.Size = view.Size * 2;
            VoskSoundHelper.Play("charge", pitch: note);
        }
        var kick = Math.Max(0, 1 - age / KickSeconds);
        // Pulses ever faster.
        var beat = strength * MathF.Pow(MathF.Sin(phase + age * (6 + 7 * strength)), 2);
        piece.Swell = 1 + Swelling * (strength + beat) / 2 + Kick * kick * kick;
        view!.Rotation = (2 + 7 * strength) * MathF.Sin(phase + age * 55);
        Gleam.Opacity = Math.Clamp(kick + .3f * strength + .6f * beat, 0, 1);
    }

    void Follow()
    {
        if (view == null) return;
        Gleam.WorldPosition = view.WorldPosition;
        Gleam.Scale = view.Scale;
        Gleam.Rotation = view.Rotation;
        if (!isLit && before != null) GorvUtils.autoScale(Gleam, piece.Owner.Room);
    }

    public override void Release()
    {
        if (view != null)
        {
            piece.Swell = 1;
            view.IsShown = true;
            if (piece.GO == view) view.Rotation = 0;
        }
        view = null;
        base.Release();
    }
}
