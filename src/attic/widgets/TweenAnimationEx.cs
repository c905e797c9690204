using System.Numerics;
using Glintmoor.Engine;

namespace Glintmoor.Game.Attic;

public static class TweenAnimationEx
{
    /// <summary>Scales an object to `startScale` in half of `duration`. Then moves it to `dest` in the world while it takes its last size.</summary>
    public static async Task MoveToDestWhileHalfScalingTimeAsync(
        this SceneObject transform, Vector2 dest, float duration, float startScale, float endScale, Ease ease)
    {
        transform.Position = default;
        await TweenVerbs.Sequence(transform)
            .Append(transform.ScaleTo(startScale, duration / 2).SetEase(ease))
            .Append(transform.MoveWorldTo(dest, duration).SetEase(ease))
            .Join(transform.ScaleTo(endScale, duration).SetEase(ease));
    }
}
