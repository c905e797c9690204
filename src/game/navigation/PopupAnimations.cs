using System.Numerics;
using Glintmoor.Engine;
using Glintmoor.Engine.Ui;

namespace Glintmoor.Game.Navigation;

static class Curtain
{
    static readonly Color night = "#150b38";

    /// Darkens what lies behind a popup.
    public static void Fade(Element? curtain, float alpha, double seconds) => Own(curtain)?.FadeTo(alpha, seconds).SetEase(Ease.Linear);

    static Element? Own(Element? curtain)
    {
        if (curtain != null) curtain.Tint = night;
        return curtain;
    }
}

/// Pops in with a slight swing; leaves at once.
public sealed class DefaultAnimation : Component, IPopupAnimation
{
    public Element? _curtain { get; init; }
    required public SceneObject _root { get; init; }
    public float _inCurtainAlpha { get; init; } = .75f;
    public float _inCurtainDuration { get; init; } = .12f;
    public float _inDuration { get; init; } = .25f;

    public async Task AnimationIn()
    {
        if (_curtain != null) _curtain.Opacity = 0;
        Curtain.Fade(_curtain, _inCurtainAlpha, _inCurtainDuration);
        _root.Scale = default;
        await TweenVerbs.Sequence(_root)
            .Append(_root.ScaleTo(1.02f, _inDuration * .48))
            .Append(_root.ScaleTo(.995f, _inDuration * .32))
            .Append(_root.ScaleTo(1, _inDuration * .2)).SetId("PopupOpen");
    }

    public Task AnimationOut() => Task.CompletedTask;
}

/// Grows in and shrinks out, as its template says.
public sealed class ScaleAnimation : Component, IPopupAnimation
{
    public Element? _curtain { get; init; }
    required public SceneObject _root { get; init; }
    public float _inCurtainAlpha { get; init; } = .66f;
    public float _inCurtainDuration { get; init; } = .15f;
    public Vector2 _inStartScale { get; init; } = new(.8f);
    public float _inDuration { get; init; } = .25f;
    public Ease _inEaseType { get; init; } = Ease.OutBack;
    public bool _inFadeRoot { get; init; } = true;
    public Vector2 _outEndScale { get; init; } = new(.9f);
    public float _outDuration { get; init; } = .15f;
    public Ease _outEaseType { get; init; } = Ease.InQuad;
    public bool _outFadeRoot { get; init; } = true;

    /// 1 for a popup behind which another page waits: what lies below isn't seen again.
    public float _outCurtainAlpha { get; set; }

    public async Task AnimationIn()
    {
        if (_curtain != null) _curtain.Opacity = 0;
        Curtain.Fade(_curtain, _inCurtainAlpha, _inCurtainDuration);
        if (_inFadeRoot)
        {
            _root.Opacity = 0;
            _ = _root.FadeTo(1, _inDuration * .6);
        }
        _root.Scale = _inStartScale;
        await _root.ScaleTo(1, _inDuration).SetEase(_inEaseType);
    }

    public async Task AnimationOut()
    {
        Curtain.Fade(_curtain, _outCurtainAlpha, _outDuration);
        if (_outFadeRoot) _ = _root.FadeTo(0, _outDuration);
        await _root.ScaleTo(_outEndScale, _outDuration).SetEase(_outEaseType);
        _root.Opacity = 1;
    }
}

/// Slides in from one side and out to one.
public sealed class SlideAnimation : Component, IPopupAnimation
{
    public enum DIRECTION { RANDOM, LEFT, RIGHT, UP, DOWN }

    required public Element _root { get; init; }
    public DIRECTION _inDirection { get; init; }
    public DIRECTION _outDirection { get; init; }
    public float _inDuration { get; init; } = .5f;
    public Ease _inEaseType { get; init; } = Ease.OutBack;
    public float _outDuration { get; init; } = .5f;
    public Ease _outEaseType { get; init; } = Ease.InBack;

    Vector2 Outside(DIRECTION direction)
    {
        if (direction == DIRECTION.RANDOM) direction = (DIRECTION)World.Effects.Range(1, 5);
        var size = Camera.Stage;
        return direction switch
        {
            DIRECTION.LEFT => new(-size.X, 0), DIRECTION.RIGHT => new(size.X, 0), DIRECTION.UP => new(0, size.Y), _ => new(0, -size.Y),
        };
    }

    public async Task AnimationIn()
    {
        var home = _root.Position;
        _root.Position = home + Outside(_inDirection);
        await _root.MoveTo(home, _inDuration).SetEase(_inEaseType);
    }

    public async Task AnimationOut()
    {
        var home = _root.Position;
        await _root.MoveTo(home + Outside(_outDirection), _outDuration).SetEase(_outEaseType);
        _root.Position = home;
    }
}
