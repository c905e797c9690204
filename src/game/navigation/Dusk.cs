using Glintmoor.Engine;
using Glintmoor.Engine.Ui;

namespace Glintmoor.Game.Navigation;

/// The dusk behind popups, one for them all. It lies right behind the one in front, as dark as that one wants it,
/// so it stays down from one popup to the next, and lifts after the last.
public static class Dusk
{
    const double Lifts = .18;

    static State state => World.Current.Get<State>();

    static Canvas canvas
    {
        get
        {
            if (state.Canvas.OrNone() is not { } dusk)
                World.Current.Add(state.Canvas = dusk = new Canvas
                {
                    Layer = SortingLayer.Popup, Order = BasePopupHandler.BaseSortingOrder, Opacity = 0, Name = "Dusk",
                    Children = [new Shade { TakesTouch = false }],
                });
            return dusk;
        }
    }

    internal static bool IsThere => canvas.Opacity > 0;

    /// Before a popup that is a whole page it stays where it is: there's nothing to darken behind that one.
    internal static void Fall(float darkness, double seconds, Ease ease = Ease.Linear)
    {
        if (PopupManager.CurrentPopup is BasePopupHandler { Face: not null, Canvas: { } popup }) canvas.Order = popup.Order - 1;
        Tweens.Current.KillTarget(canvas);
        canvas.FadeTo(darkness, seconds).SetEase(ease);
    }

    /// A popup has gone: it gets as dark as the one in front now wants it, or light.
    internal static void Follow(double seconds = Lifts, Ease ease = Ease.Linear) =>
        Fall(PopupManager.CurrentPopup is BasePopupHandler { Face: not null } popup ? popup.Darkness : 0, seconds, ease);

    /// At least so dark at first: a page comes out of it, or something else that was dark has gone.
    internal static void LiftFrom(float darkness, double seconds = Lifts)
    {
        canvas.Opacity = Math.Max(canvas.Opacity, darkness);
        Follow(seconds, Ease.OutQuad);
    }

    /// Falls slowly before a popup that comes after so many seconds.
    public static void Announce(double seconds)
    {
        if (PopupManager.CurrentPopup != null) return;
        Fall(.5f, seconds, Ease.InOutSine);
        canvas.FadeTo(0, Lifts).SetDelay(seconds + .2);
    }

    sealed class State { public Canvas? Canvas; }
}
