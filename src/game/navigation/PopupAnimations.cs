using System.Numerics;
using Glintmoor.Engine;
using Glintmoor.Engine.Ui;

namespace Glintmoor.Game.Navigation;

/// The dusk behind popups. It stays down from one popup to the next, and lifts when none follows.
public static class Curtain
{
    const double Lifts = .18;
    const float Usual = .66f;

    static State state => World.Current.Get<State>();

    /// Goes on from the darkness that's there already, and tells how dark it was.
    internal static float Lower(Element? curtain, float alpha, double seconds)
    {
        if (curtain == null) return 0;
        curtain.Tint = Shade.Night;
        var before = curtain.Opacity = After(Below);
        Fade(curtain, alpha, seconds);
        return before;
    }

    internal static void Fade(Element? curtain, float alpha, double seconds) => curtain?.FadeTo(alpha, seconds).SetEase(Ease.Linear);

    /// Falls slowly before a popup that comes after so many seconds.
    public static void Announce(double seconds, float alpha = .5f)
    {
        if (PopupManager.CurrentPopup != null) return;
        var dusk = Dusk(Take());
        TweenVerbs.Sequence(dusk)
            .Append(dusk.FadeTo(alpha, seconds).SetEase(Ease.InOutSine))
            .AppendInterval(.2)
            .Append(dusk.FadeTo(0, Lifts))
            .OnComplete(() => dusk.Active = false);
    }

    /// The popup goes; whoever comes in this tick takes the darkness over, and so does a popup that comes back: only a whole page has none.
    internal static void Leave(Element? curtain)
    {
        if (curtain == null) return;
        if (PopupManager.CurrentPopup is BasePopupHandler { Face: not null } back)
        {
            if (back.Get<ScaleAnimation>() is not { _curtain: { } other } motion || other.Opacity >= curtain.Opacity) return;
            other.Opacity = curtain.Opacity;
            Fade(other, motion._inCurtainAlpha, Lifts);
            return;
        }
        Lift(curtain.Opacity);
    }

    /// What was so dark gets light, before the popup in front as well.
    internal static void Lift(float darkness)
    {
        var dusk = Dusk(darkness);
        dusk.FadeTo(0, Lifts).SetEase(Ease.Linear).OnComplete(() => dusk.Active = false);
    }

    static Canvas Dusk(float opacity)
    {
        if (state.Dusk.OrNone() is not { } dusk)
            World.Current.Add(state.Dusk = dusk = new Canvas
            {
                Layer = SortingLayer.Popup,
                Name = "Dusk",
                Children = [new Shade { TakesTouch = false }],
            });
        // Behind whatever popup comes, and before the page that stays.
        dusk.Order = (PopupManager.CurrentPopup as BasePopupHandler)?.Canvas?.Order + BasePopupHandler.OrdersPerPopup - 1
            ?? BasePopupHandler.BaseSortingOrder;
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

    /// What is left of the dusk, and another darkness that ends now, are one for whoever comes next: as dark as both together.
    internal static float After(float other) => 1 - (1 - Take()) * (1 - other);

    /// How dark it is behind the popup in front.
    internal static float Now => (PopupManager.CurrentPopup as BasePopupHandler)?.Get<ScaleAnimation>()?._curtain?.Opacity ?? 0;

    /// How dark it was behind the popup that the latest one covers.
    internal static float Below => PopupManager.GetOpenedPopups is [.., BasePopupHandler { Face: not null } covered, _]
        ? covered.Get<ScaleAnimation>()?._curtain?.Opacity ?? Usual
        : 0;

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
/// In the dusk it's solid from the start: where another page has just been, it would flicker.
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

    /// For a page that fills the window, and never shows its edges.
    public static ScaleAnimation OfPage(SceneObject page) => new()
    {
        _root = page,
        _inStartScale = new(1.08f),
        _inEaseType = Ease.OutCubic,
        _inDuration = .2f,
        _outEndScale = new(1.04f),
    };

    /// 1 for a popup behind which another page waits: what lies below isn't seen again.
    public float _outCurtainAlpha { get; set; }

    public async Task AnimationIn()
    {
        var darkness = Curtain.Lower(_curtain, _inCurtainAlpha, _inCurtainDuration);
        if (_inFadeRoot && darkness == 0)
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
