using System.Numerics;
using Glintmoor.Engine;
using Glintmoor.Engine.Ui;

namespace Glintmoor.Game.Navigation;

/// The dusk behind popups. It stays down from one popup to the next, and lifts when none follows.
public static class Curtain
{
    const double Lifts = .18;

    static State state => World.Current.Get<State>();

    /// Goes on from the darkness that's there already.
    internal static void Lower(Element? curtain, float alpha, double seconds)
    {
        if (curtain == null) return;
        curtain.Tint = Shade.Night;
        curtain.Opacity = Math.Max(Take(), Below(curtain));
        Fade(curtain, alpha, seconds);
    }

    internal static void Fade(Element? curtain, float alpha, double seconds) => curtain?.FadeTo(alpha, seconds).SetEase(Ease.Linear);

    /// Falls slowly before a popup that comes after so many seconds.
    public static void Announce(double seconds, float alpha = .5f)
    {
        if (PopupManager.CurrentPopup != null) return;
        var dusk = Dusk(0);
        TweenVerbs.Sequence(dusk)
            .Append(dusk.FadeTo(alpha, seconds).SetEase(Ease.InOutSine))
            .AppendInterval(.2)
            .Append(dusk.FadeTo(0, Lifts))
            .OnComplete(() => dusk.Active = false);
    }

    /// The popup goes; whoever comes in this tick takes the darkness over.
    internal static void Leave(Element? curtain)
    {
        if (curtain == null || PopupManager.CurrentPopup != null) return;
        var dusk = Dusk(curtain.Opacity);
        dusk.FadeTo(0, Lifts).SetEase(Ease.Linear).OnComplete(() => dusk.Active = false);
    }

    static Canvas Dusk(float opacity)
    {
        if (state.Dusk.OrNone() is not { } dusk)
            World.Current.Add(state.Dusk = dusk = new Canvas
            {
                Layer = SortingLayer.Popup,
                Order = BasePopupHandler.BaseSortingOrder,
                Name = "Dusk",
                Children = [new Shade { TakesTouch = false }],
            });
        Tweens.Current.KillTarget(dusk);
        (dusk.Active, dusk.Opacity) = (true, opacity);
        return dusk;
    }

    /// How dark it still is; whoever asks goes on from there.
    internal static float Take()
    {
        if (state.Dusk.OrNone() is not { Active: true } dusk) return 0;
        dusk.Active = false;
        return dusk.Opacity;
    }

    /// Of the popup that this one covers.
    static float Below(Element own)
    {
        var open = PopupManager.GetOpenedPopups;
        return open.Count > 1 && (open[^2] as Component)?.Get<ScaleAnimation>()?._curtain is { } other && other != own ? other.Opacity : 0;
    }

    sealed class State { public Canvas? Dusk; }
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
        Curtain.Lower(_curtain, _inCurtainAlpha, _inCurtainDuration);
        _root.Scale = default;
        await TweenVerbs.Sequence(_root)
            .Append(_root.ScaleTo(1.02f, _inDuration * .48))
            .Append(_root.ScaleTo(.995f, _inDuration * .32))
            .Append(_root.ScaleTo(1, _inDuration * .2)).SetId("PopupOpen");
    }

    public Task AnimationOut() => Task.CompletedTask;
}

/// Grows in and shrinks out, as its template says. It's solid almost at once: a half transparent page looks like a ghost.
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

    /// 1 for a popup behind which another page waits: what lies below isn't seen again.
    public float _outCurtainAlpha { get; set; }

    public async Task AnimationIn()
    {
        Curtain.Lower(_curtain, _inCurtainAlpha, _inCurtainDuration);
        if (_inFadeRoot)
        {
            _root.Opacity = .4f;
            _ = _root.FadeTo(1, FadeIn).SetEase(Ease.Linear);
        }
        _root.Scale = _inStartScale;
        await _root.ScaleTo(1, _inDuration).SetEase(_inEaseType);
    }

    public async Task AnimationOut()
    {
        if (_outCurtainAlpha > 0) Curtain.Fade(_curtain, _outCurtainAlpha, _outDuration);
        if (_outFadeRoot) _ = _root.FadeTo(0, FadeOut).SetEase(Ease.Linear).SetDelay(Math.Max(0, _outDuration - FadeOut));
        await _root.ScaleTo(_outEndScale, _outDuration).SetEase(_outEaseType);
        Curtain.Leave(_curtain);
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
