using System.Numerics;
using Glintmoor.Engine;

namespace Glintmoor.Game.Frame;

/// <summary>One move, turn or change of size after a delay, once or for ever.</summary>
public sealed class TweenAnim : Component
{
    public enum TweenType { Position, Rotation, Scale }

    public float delay { get; init; } = .5f;
    public float duration { get; init; } = 1;
    public TweenType tweenType { get; init; }
    public Ease ease { get; init; } = Ease.Linear;
    /// <summary>For a rotation, `X` is the angle in degrees.</summary>
    public Vector2 targetValue { get; init; }
    public bool isLoop { get; init; }

    protected override void OnStart()
    {
        Tween tween = tweenType switch
        {
            TweenType.Position => Object.MoveTo(targetValue, duration),
            TweenType.Rotation => Object.RotateTo(targetValue.X, duration),
            _ => Object.ScaleTo(targetValue, duration),
        };
        var sequence = TweenVerbs.Sequence(Object).Insert(delay, tween.SetEase(ease));
        if (isLoop) sequence.SetLoops(-1);
    }
}
