/*
 * Plays a popup's opening and closing as one sequence each, in which the tweens of the curtain and
 * the root start at their own times and may overlap. Either object may be missing, and its part is
 * then skipped. Both methods finish only after the whole sequence, and leave the root at full
 * size.
 */
using Glintmoor.Engine;
using Glintmoor.Engine.Ui;

namespace Glintmoor.Game.Attic;

/// <summary>Lets a popup wobble in while a curtain darkens the screen behind it, and shrink when it's closed.</summary>
public sealed class PopupCustomScaleAnimation : Component, IPopupAnimation
{
    const float Tiny = .001f;

    public Plane? _curtain { get; init; }
    public SceneObject? _root { get; init; }
    public float inNewCurtainAlpha { get; init; } = .9f;
    public float inCurtainDuration { get; init; }
    public float inAfterCurtainDelay { get; init; }
    public float outCurtainDuration { get; init; }
    public float outBeforeCurtainDelay { get; init; }
    public float outDuration { get; init; }
    public Ease outEaseType { get; init; } = Ease.InBack;
    public float outAmplitude { get; init; } = 1;

    public async Task AnimationIn()
    {
        // This happens before the first wait, so the popup isn't seen at full size during that
        // tick.
        if (_root != null) _root.UniformScale = Tiny;
        Darken(0);
        await Wait.Tick();
        var motion = TweenVerbs.Sequence(this);
        if (_curtain != null) _ = motion.Insert(0, CurtainTo(inNewCurtainAlpha, inCurtainDuration));
        if (_root != null)
        {
            // The root jumps to nearly full size and holds it through the delay. Each later start
            // is the sum of the lengths before it: .04 + .12 = .16, so the wobble ends .2 after
            // the delay.
            _root.UniformScale = 1.01f;
            _ = motion.Insert(inAfterCurtainDelay, _root.ScaleTo(1.02f, .04).SetEase(Ease.Linear))
                .Insert(inAfterCurtainDelay + .04, _root.ScaleTo(.99f, .12).SetEase(Ease.OutSine))
                .Insert(inAfterCurtainDelay + .16, _root.ScaleTo(1, .04).SetEase(Ease.Linear));
        }
        await motion;
        if (_root != null) _root.UniformScale = 1;
    }

    public async Task AnimationOut()
    {
        var motion = TweenVerbs.Sequence(this);
        // The delay counts from the start of the shrinking, not from its end.
        if (_curtain != null) _ = motion.Insert(outBeforeCurtainDelay, CurtainTo(0, outCurtainDuration));
        if (_root != null) _ = motion.Insert(0, _root.ScaleTo(.01f, outDuration).SetEase(outEaseType, outAmplitude));
        await motion;
        // The popup is hidden now, and must have its full size when it's shown again.
        if (_root != null) _root.UniformScale = 1;
    }

    void Darken(float alpha)
    {
        if (_curtain != null) _curtain.Tint = Color.Black.WithAlpha(alpha);
    }

    /// <summary>
    /// Starts from the alpha that the curtain has now. Callers must check `_curtain` for null
    /// first.
    /// </summary>
    Tween CurtainTo(float alpha, float duration) =>
        TweenVerbs.Value(() => _curtain!.Tint.A, Darken, alpha, duration, _curtain).SetEase(Ease.Linear);
}
