using System.Numerics;
using Glintmoor.Engine;
using Glintmoor.Engine.Ui;

namespace Glintmoor.Game.Navigation;

/// <summary>The popup grows in with a slight swing, and closes without animation.</summary>
public sealed class DefaultAnimation : Component, IPopupAnimation
{
    /// <summary>The element that catches clicks beside the popup. If it's null, the screen behind the popup isn't darkened, either.</summary>
    public Element? _curtain { get; init; }
    required public SceneObject _root { get; init; }
    public float _inCurtainAlpha { get; init; } = .75f;
    public float _inCurtainDuration { get; init; } = .12f;
    public float _inDuration { get; init; } = .25f;

    public async Task AnimationIn()
    {
        if (_curtain != null) Dusk.Fall(_inCurtainAlpha, _inCurtainDuration);
        _root.Scale = default;
        await TweenVerbs.Sequence(_root)
            .Append(_root.ScaleTo(1.02f, _inDuration * .48))
            .Append(_root.ScaleTo(.995f, _inDuration * .32))
            .Append(_root.ScaleTo(1, _inDuration * .2)).SetId("PopupOpen");
    }

    public Task AnimationOut() => Task.CompletedTask;
}

/// <summary>
/// The popup grows in and shrinks out. It fades only for a few ticks, since a half transparent page looks like a ghost.
/// Where the screen is already dark, it doesn't fade in at all: right after another popup that would flicker.
/// </summary>
public sealed class ScaleAnimation : Component, IPopupAnimation
{
    const double FadeIn = 2.0 / Clock.TicksPerSecond, FadeOut = 3.0 / Clock.TicksPerSecond;

    public Element? _curtain { get; init; }
    required public SceneObject _root { get; init; }
    public float _inCurtainAlpha { get; init; } = .66f;
    public float _inCurtainDuration { get; init; } = .15f;
    public Vector2 _inStartScale { get; init; } = new(.8f);
    public float _inDuration { get; init; } = .25f;
    public Ease _inEaseType { get; init; } = Ease.OutBack;
    public bool _inFadeRoot { get; init; } = true;
    public Vector2 _outEndScale { get; init; } = new(.6f);
    public float _outDuration { get; init; } = .15f;
    public Ease _outEaseType { get; init; } = Ease.InQuad;
    public bool _outFadeRoot { get; init; } = true;

    /// <summary>For a popup that fills the window: the scale never falls below 1, so its edges aren't seen.</summary>
    public static ScaleAnimation OfPage(SceneObject page) => new()
    {
        _root = page,
        _inStartScale = new(1.08f),
        _inEaseType = Ease.OutCubic,
        _inDuration = .2f,
        _outEndScale = new(1.04f),
    };

    /// <summary>How dark the screen gets while the popup closes. 1 hides the old page if another one follows; 0 changes nothing.</summary>
    public float _outCurtainAlpha { get; set; }

    public async Task AnimationIn()
    {
        if (_inFadeRoot && !Dusk.IsThere)
        {
            _root.Opacity = .4f;
            _ = _root.FadeTo(1, FadeIn).SetEase(Ease.Linear);
        }
        if (_curtain != null) Dusk.Fall(_inCurtainAlpha, _inCurtainDuration);
        _root.Scale = _inStartScale;
        await _root.ScaleTo(1, _inDuration).SetEase(_inEaseType);
    }

    public async Task AnimationOut()
    {
        if (_outCurtainAlpha > 0) Dusk.Fall(_outCurtainAlpha, _outDuration);
        if (_outFadeRoot) _ = _root.FadeTo(0, FadeOut).SetEase(Ease.Linear).SetDelay(Math.Max(0, _outDuration - FadeOut));
        await _root.ScaleTo(_outEndScale, _outDuration).SetEase(_outEaseType);
        _root.Opacity = 1;
    }
}

/// <summary>The popup slides in from one side, and out to the same or another one.</summary>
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
