/*
 * Starts common tweens on an object and returns them, so that the caller can configure them
 * further. Fades switch the object on when the tween starts, and a fade-out puts it away at the
 * end. Slides and turns first complete what already runs on the object, so they set out from the
 * end of the earlier motion and not from somewhere on its way.
 */
using System.Numerics;
using Glintmoor.Engine;

namespace Glintmoor.Game.Attic;

/// <summary>Fades, slides or turns an object in one call. Most of these methods first complete the motions that already run on it.</summary>
public static class SceneObjectExt2
{
    public static Tween FadeIn(this SceneObject obj, float duration, float targetAlpha = 1, Action? onComplete = null)
    {
        // The opacity drops at once, while `Show` waits for the tween to start, so the object
        // doesn't flash up at its old opacity.
        obj.Opacity = 0;
        return obj.FadeTo(targetAlpha, duration).OnStart(() => Show(obj)).OnComplete(() => onComplete?.Invoke());
    }

    public static Tween FadeOut(this SceneObject obj, float duration, bool deActivate = true, Action? onComplete = null)
    {
        Tweens.Current.CompleteTarget(obj);
        return obj.FadeTo(0, duration).OnStart(() => Show(obj)).OnComplete(() =>
        {
            // Comes before the callback, which therefore finds the object put away and may show it
            // again.
            PutAway(obj, deActivate);
            onComplete?.Invoke();
        });
    }

    /// <summary>Like `FadeIn`, as an object's opacity also counts for everything below it.</summary>
    public static Tween FadeInRecursively(this SceneObject obj, float duration, float targetAlpha = 1, Action? onComplete = null)
    {
        // The name serves as the tween's id, so objects with the same name share it: fading one in
        // this way also completes such a fade of the other.
        Tweens.Current.Complete(obj.Name);
        return FadeIn(obj, duration, targetAlpha, onComplete).SetId(obj.Name);
    }

    public static Tween FadeOutRecursively(this SceneObject obj, float duration, bool deActivate = true, Action? onComplete = null)
    {
        Tweens.Current.Complete(obj.Name);
        return FadeOut(obj, duration, deActivate, onComplete).SetId(obj.Name);
    }

    static void Show(SceneObject obj)
    {
        if (obj is Visual visual) visual.IsShown = true;
        obj.Active = true;
    }

    static void PutAway(SceneObject obj, bool deActivate)
    {
        // A `Visual` can be hidden while it stays active. Any other object has no such switch, so
        // it stays active with opacity 0 and only a warning is logged.
        if (deActivate) obj.Active = false;
        else if (obj is Visual visual) visual.IsShown = false;
        else Log.Warning("Deactivate On Empty gameObejct");
    }

    /// <summary>
    /// The offset adds to the place where the completed motion ended: two quick slides by 10 end 20
    /// away from the start.
    /// </summary>
    public static Tween SlideLocal(
        this SceneObject obj, Vector2 offset, float duration, Ease ease = Ease.OutQuad, float easeParam = Eases.DefaultOvershoot)
    {
        Tweens.Current.CompleteTarget(obj);
        return obj.MoveBy(offset, duration).SetEase(ease, easeParam);
    }

    /// <summary>
    /// `position` is the goal itself, so earlier slides don't change where this one ends.
    /// </summary>
    public static Tween SlideLocalAbs(
        this SceneObject obj, Vector2 position, float duration, Ease ease = Ease.OutQuad, float easeParam = Eases.DefaultOvershoot)
    {
        Tweens.Current.CompleteTarget(obj);
        return obj.MoveTo(position, duration).SetEase(ease, easeParam);
    }

    public static Tween SlideX(
        this SceneObject obj, float x, float duration, Ease ease = Ease.OutQuad, float easeParam = Eases.DefaultOvershoot) =>
            SlideLocal(obj, new(x, 0), duration, ease, easeParam);

    public static Tween SlideY(
        this SceneObject obj, float y, float duration, Ease ease = Ease.OutQuad, float easeParam = Eases.DefaultOvershoot) =>
            SlideLocal(obj, new(0, y), duration, ease, easeParam);

    /// <summary>Turns an object `count` times. A negative duration repeats that without end.</summary>
    public static Tween Round(this SceneObject obj, int count, float duration, bool clockwise = true)
    {
        Tweens.Current.CompleteTarget(obj);
        // All turns together take the absolute duration: 2 clockwise turns go to -720 degrees. The
        // linear ease keeps the speed even, so repeats join without a jerk.
        var turn = obj.RotateTo(count * (clockwise ? -360 : 360), Math.Abs(duration)).SetEase(Ease.Linear);
        return duration < 0 ? turn.SetLoops((int)duration) : turn;
    }
}
