using System.Numerics;

namespace Glintmoor.Engine;

/// <summary>What tweens can do to objects.</summary>
public static class TweenVerbs
{
    static readonly ValueGetter getPosition = static o => new(((SceneObject)o).Position, 0, 0);
    static readonly ValueSetter setPosition = static (o, v) => ((SceneObject)o).Position = new(v.X, v.Y);
    static readonly ValueGetter getWorld = static o => new(((SceneObject)o).WorldPosition, 0, 0);
    static readonly ValueSetter setWorld = static (o, v) => ((SceneObject)o).WorldPosition = new(v.X, v.Y);
    static readonly ValueGetter getScale = static o => new(((SceneObject)o).Scale, 0, 0);
    static readonly ValueSetter setScale = static (o, v) => ((SceneObject)o).Scale = new(v.X, v.Y);
    static readonly ValueGetter getRotation = static o => new(((SceneObject)o).Rotation, 0, 0, 0);
    static readonly ValueSetter setRotation = static (o, v) => ((SceneObject)o).Rotation = v.X;
    static readonly ValueGetter getOpacity = static o => new(((SceneObject)o).Opacity, 0, 0, 0);
    static readonly ValueSetter setOpacity = static (o, v) => ((SceneObject)o).Opacity = v.X;

    public static ValueTween MoveTo(this SceneObject o, Vector2 to, double seconds) =>
        Run(o, getPosition, setPosition, new(to, 0, 0), seconds);
    public static ValueTween MoveBy(this SceneObject o, Vector2 by, double seconds) => MoveTo(o, by, seconds).Relative();
    public static ValueTween MoveWorldTo(this SceneObject o, Vector2 to, double seconds) =>
        Run(o, getWorld, setWorld, new(to, 0, 0), seconds);

    /// <summary>Moves with a speed in units a second.</summary>
    public static ValueTween MoveAtSpeed(this SceneObject o, Vector2 to, float speed) =>
        Start(new ValueTween(o, getPosition, setPosition, new(to, 0, 0), 0, speed), o);

    public static ValueTween ScaleTo(this SceneObject o, Vector2 to, double seconds) => Run(o, getScale, setScale, new(to, 0, 0), seconds);
    public static ValueTween ScaleTo(this SceneObject o, float to, double seconds) => ScaleTo(o, new Vector2(to), seconds);
    public static ValueTween RotateTo(this SceneObject o, float to, double seconds) =>
        Run(o, getRotation, setRotation, new(to, 0, 0, 0), seconds);
    public static ValueTween RotateBy(this SceneObject o, float by, double seconds) => RotateTo(o, by, seconds).Relative();
    public static ValueTween FadeTo(this SceneObject o, float to, double seconds) =>
        Run(o, getOpacity, setOpacity, new(to, 0, 0, 0), seconds);

    /// <summary>Changes any number, which `get` reads and `set` writes.</summary>
    public static ValueTween Value(Func<float> get, Action<float> set, float to, double seconds, object? target = null) =>
        Start(new ValueTween(get, _ => new(get(), 0, 0, 0), (_, v) => set(v.X), new(to, 0, 0, 0), seconds), target);

    /// <summary>A whole number that counts up or down.</summary>
    public static ValueTween Count(int from, int to, Action<int> set, double seconds, object? target = null) =>
        Start(new ValueTween(set, _ => new(from, 0, 0, 0), (_, v) => set((int)MathF.Round(v.X)), new(to, 0, 0, 0), seconds), target);

    /// <summary>A value read and written by cached delegates, so that nothing is allocated but the tween.</summary>
    public static ValueTween Run(object o, ValueGetter get, ValueSetter set, Vector4 to, double seconds) =>
        Start(new ValueTween(o, get, set, to, seconds), o);

    /// <summary>Hops to a place in arcs.</summary>
    public static Tween JumpTo(this SceneObject o, Vector2 to, float height, int jumps, double seconds) =>
        Start(new CurveTween(o, getPosition, setPosition, (from, t) =>
        {
            var hop = t * jumps % 1;
            if (t >= 1) hop = 0;
            var flat = Vector4.Lerp(from, new(to, 0, 0), t);
            return flat + new Vector4(0, height * 4 * hop * (1 - hop), 0, 0);
        }, seconds), o).SetEase(Ease.Linear);

    /// <summary>Moves along a smooth curve through `points`, which are local positions if `world` is false.</summary>
    public static Tween FollowPath(this SceneObject o, IReadOnlyList<Vector2> points, double seconds, bool world = true) =>
        Start(new CurveTween(o, world ? getWorld : getPosition, world ? setWorld : setPosition,
            (from, t) => new(Along(new(from.X, from.Y), points, t), 0, 0), seconds), o);

    static Vector2 Along(Vector2 from, IReadOnlyList<Vector2> points, float t)
    {
        Vector2 At(int i) => i <= 0 ? from : points[Math.Min(i, points.Count) - 1];
        var place = Math.Clamp(t, 0, 1) * points.Count;
        var i = Math.Min((int)place, points.Count - 1);
        var s = place - i;
        Vector2 a = At(i - 1), b = At(i), c = At(i + 1), d = At(i + 2);
        return .5f * (2 * b + (c - a) * s + (2 * a - 5 * b + 4 * c - d) * (s * s) + (3 * b - a - 3 * c + d) * (s * s * s));
    }

    /// <summary>Swings out and back, `vibrato` times a second. `elasticity` tells how far it swings to the other side, from 0 to 1.</summary>
    public static Tween PunchScale(this SceneObject o, Vector2 by, double seconds, int vibrato = 10, float elasticity = 1) =>
        Punch(o, getScale, setScale, new(by, 0, 0), seconds, vibrato, elasticity);
    public static Tween PunchPosition(this SceneObject o, Vector2 by, double seconds, int vibrato = 10, float elasticity = 1) =>
        Punch(o, getPosition, setPosition, new(by, 0, 0), seconds, vibrato, elasticity);
    public static Tween PunchRotation(this SceneObject o, float by, double seconds, int vibrato = 10, float elasticity = 1) =>
        Punch(o, getRotation, setRotation, new(by, 0, 0, 0), seconds, vibrato, elasticity);

    static Tween Punch(SceneObject o, ValueGetter get, ValueSetter set, Vector4 by, double seconds, int vibrato, float elasticity)
    {
        var swings = Math.Max(2, (int)(vibrato * seconds));
        return Start(new CurveTween(o, get, set, (from, t) =>
        {
            var swing = MathF.Sin(t * swings * MathF.PI) * (1 - t);
            return from + by * (swing < 0 ? swing * elasticity : swing);
        }, seconds), o).SetEase(Ease.OutQuad);
    }

    /// <summary>Calls an action after seconds of game time.</summary>
    public static Tween Later(double seconds, Action call, object? target = null) =>
        Start(new DelayTween(seconds), target).OnComplete(call);

    public static Sequence Sequence(object? target = null) => Start(new Sequence(), target);

    static T Start<T>(T tween, object? target) where T : Tween => Tweens.Current.Start(tween, target);
}
