using Glintmoor.Engine;
using Glintmoor.Engine.Ui;

namespace Glintmoor.Game.Navigation;

/// <summary>
/// The dark shade behind popups. All share one, right behind the foremost popup and as dark as that one wants it.
/// So the screen stays dark from one popup to the next, and gets light after the last.
/// </summary>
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

    /// <summary>
    /// Moves the shade right behind the foremost popup and fades it to `darkness`.
    /// A popup that fills the window needs none behind it: then the shade keeps its place.
    /// </summary>
    internal static void Fall(float darkness, double seconds, Ease ease = Ease.Linear)
    {
        if (PopupManager.CurrentPopup is BasePopupHandler { Face: not null, Canvas: { } popup }) canvas.Order = popup.Order - 1;
        Tweens.Current.KillTarget(canvas);
        canvas.FadeTo(darkness, seconds).SetEase(ease);
    }

    /// <summary>Fades the shade to the `Darkness` of the foremost popup, or away if there's none or it fills the window.</summary>
    internal static void Follow(double seconds = Lifts, Ease ease = Ease.Linear) =>
        Fall(PopupManager.CurrentPopup is BasePopupHandler { Face: not null } popup ? popup.Darkness : 0, seconds, ease);

    /// <summary>Like `Follow`, but begins at least as dark as `darkness`: for a page that appears out of the dark, or after another shade.</summary>
    internal static void LiftFrom(float darkness, double seconds = Lifts)
    {
        canvas.Opacity = Math.Max(canvas.Opacity, darkness);
        Follow(seconds, Ease.OutQuad);
    }

    /// <summary>Darkens the screen slowly, as a popup will open in `seconds`. If none does, it gets light again.</summary>
    public static void Announce(double seconds)
    {
        if (PopupManager.CurrentPopup != null) return;
        Fall(.5f, seconds, Ease.InOutSine);
        canvas.FadeTo(0, Lifts).SetDelay(seconds + .2);
    }

    sealed class State { public Canvas? Canvas; }
}
