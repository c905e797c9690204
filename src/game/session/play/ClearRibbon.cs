/*
 * Builds and plays the effect that's shown when a level is won. `Layout` makes the tree of
 * elements as a template, `OnWake` collects the playable parts in it, and `ShowClearRibbon` sets
 * the start values, runs one timed sequence and hands the object back to the pool. Since a pooled
 * object can be shown again, each show has to begin by setting what the last one left changed.
 */
using System.Numerics;
using Glintmoor.Engine;
using Glintmoor.Engine.Ui;

namespace Glintmoor.Game.Session.Play;

/// <summary>
/// The moment in which a level is won: the dusk falls, light breaks out
/// behind a band, its letters jump in one after the other, and so does Glint.
/// </summary>
public sealed class ClearRibbon : Recycler
{
    /// <summary>
    /// In seconds from the start: the band begins to close at 1.85, and the object goes back to the
    /// pool at 2.3. The last fade, the dusk's, ends at 2.15, so a longer one needs a later
    /// `Seconds`.
    /// </summary>
    const float Seconds = 2.3f, Leaves = 1.85f;

    static readonly string[] confetti = ["shard_r", "shard_y", "shard_g", "shard_b", "shard_p", "shard_o", "stardust"];

    readonly Shade dusk = new() { TakesTouch = false };
    readonly Image rays = new("fx-rays") { Width = 1500, Height = 1500, Tint = "#ffd28a", TakesTouch = false };
    readonly Glint glint = new(190) { Mood = GlintMood.Happy, Position = new(0, 150) };
    readonly DancingWord word = new("Level clear!", TextStyle.Praise.At(84)) { Y = 4 };
    readonly Element band;
    List<Playable> sparks = [];

    [Template("ClearRibbonEffect")]
    static SceneObject Layout() => new ClearRibbon().Tree();

    ClearRibbon()
    {
        band = new Element
        {
            Width = 640, Height = 186,
            Children =
            [
                new Image("ribbon-goal-side") { Left = -Screen.Beside, Width = Screen.Beside + 4, Height = 186, TakesTouch = false },
                new Image("ribbon-goal-side") { Right = -Screen.Beside, Width = Screen.Beside + 4, Height = 186, TakesTouch = false },
                new Image("ribbon-goal") { TakesTouch = false },
            ],
        };
    }

    SceneObject Tree()
    {
        // `side` is -1 or 1. The angles mirror each other about 90 degrees: 35 to 75 on one side
        // becomes 105 to 145 on the other.
        Particles Fountain(int side) => new(new ParticleStyle
        {
            Sprites = [.. confetti.Select(Sprites.Find)],
            Count = 34, Duration = .35f, Life = (1.1f, 1.9f),
            Speed = (500, 1500), Angle = side < 0 ? (35, 75) : (105, 145), Gravity = 1100, Drag = .3f,
            Size = (18, 36), EndSize = .8f, FadesFrom = .85f,
        }) { Position = new(side * 330, -110) };
        Ring Wave(string tint, float after) => new()
        {
            After = after, Tint = tint, Heat = .1f,
            Radius = Curve.From(60).To(720, .6f),
            Width = Curve.From(150).To(0, .6f, Ease.InSine),
        };
        // Later children are drawn over earlier ones, so Glint comes up from behind the band, and
        // the word stays in front of it.
        return new Element
        {
            Children = [dusk, rays, Wave("#ffc23a", 0), Wave("#ff8fc0", .14f), glint, band, Fountain(-1), Fountain(1), word],
        }.With(this);
    }

    protected override void OnWake() => sparks = Object.GetAllInChildren<Playable>();

    public void ShowClearRibbon()
    {
        VoskSoundHelper.Play("bonus_time");
        word.Play(Leaves + .1f);
        foreach (var spark in sparks) spark.Play();
        (dusk.Opacity, band.Scale) = (0, new(1, .02f));
        (rays.Opacity, rays.Scale, rays.Rotation) = (.6f, new(.1f), 0);
        (glint.Scale, glint.Position) = (default, new(0, 20));
        // `Join` runs beside the first step, and `Insert` counts from the start. Glint arrives at
        // .45 + .22 = .67, just before the jump at .72. On leaving, its fall and its shrinking
        // both end at 1.89.
        TweenVerbs.Sequence(Object)
            .Append(dusk.FadeTo(.5f, .15))
            .Join(rays.ScaleTo(1, .45).SetEase(Ease.OutBack))
            .Join(rays.RotateBy(60, Seconds).SetEase(Ease.Linear))
            .Join(band.ScaleTo(1, .22).SetEase(Ease.OutBack, 2.5f))
            .Insert(.45, glint.ScaleTo(1, .12))
            .Insert(.45, glint.MoveTo(new(0, 186), .22).SetEase(Ease.OutBack))
            .InsertCallback(.72, () => glint.Jump(2))
            .Insert(Leaves - .1, glint.MoveTo(new(0, 20), .14).SetEase(Ease.InQuad))
            .Insert(Leaves - .02, glint.ScaleTo(0, .06))
            .Insert(Leaves, band.ScaleTo(new Vector2(1, 0), .2).SetEase(Ease.InBack))
            .Insert(Leaves, rays.ScaleTo(0, .25).SetEase(Ease.InQuad))
            .Insert(Leaves, dusk.FadeTo(0, .3));
        TweenVerbs.Later(Seconds, () => Pool.AbandonImmediate(Object), this);
    }

    public override void Reset()
    {
        base.Reset();
        Object.Position = default;
    }

    /// <summary>
    /// Ends a sequence that's still running, so that it doesn't go on changing an object that has
    /// been put away.
    /// </summary>
    protected override void OnDisable() => Tweens.Current.KillTarget(Object);
}
