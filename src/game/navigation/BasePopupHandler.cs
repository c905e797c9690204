using Glintmoor.Engine;
using Glintmoor.Engine.Ui;

namespace Glintmoor.Game.Navigation;

/// The base of the game's popups: drawn by its depth on the stack, closed by the curtain, the back key and its close button.
public abstract class BasePopupHandler : PopupHandler
{
    public const int BaseSortingOrder = -5000, OrdersPerPopup = 1000;

    Canvas? canvas;

    public Canvas? Canvas => canvas ??= Object as Canvas ?? Object.GetInChildren<Canvas>(inactiveToo: true);

    /// What goes out of sight while another popup stands before it. A popup that is a whole page has none, and stays.
    public Visual? Face => Object.Find("Root") as Visual;

    /// Lifts (or lowers) every popup of this world.
    public static int AdditionalSortingOrder
    {
        get => World.Current.Get<Sorting>().Additional;
        set => World.Current.Get<Sorting>().Additional = value;
    }
    sealed class Sorting { public int Additional; }

    protected virtual bool AutoSetSortingOrder => true;

    /// What the opener gets when the popup is closed by the curtain or the back key.
    protected virtual object? DefaultCloseParam => null;
    public virtual bool HandleClickOutside => true;
    public virtual bool UseBlocker => false;

    /// How dark it gets behind the popup.
    public virtual float Darkness => .66f;

    /// For what is celebrated without a page of its own: whatever is written behind it must not be read together with it.
    protected const float NearlyNight = .93f;

    public override void OnWillEnter(object? param)
    {
        base.OnWillEnter(param);
        if (Canvas == null || !AutoSetSortingOrder) return;
        // Whatever it was opened over lies below it.
        var below = PopupManager.GetOpenedPopups.OfType<BasePopupHandler>().Where(p => p != this).Select(static p => p.Canvas?.Order).Max();
        Canvas.Order = Math.Max(
            PopupManager.GetPopupStackCount() * OrdersPerPopup + BaseSortingOrder + AdditionalSortingOrder,
            below + OrdersPerPopup ?? int.MinValue);
    }

    protected virtual bool CanEscape() => !ScreenLock.IsLock && !ScreenMultiLock.IsLock && PopupManager.CurrentPopup == this;

    public override void OnEscape()
    {
        if (CanEscape()) PopupManager.Close(DefaultCloseParam, true);
    }

    public virtual void OnClickCurtain() => OnEscape();

    public virtual void OnClickClose() => PopupManager.CloseByName(GetType().Name, null, true);

    /// The tree of an ordinary popup: a curtain that can be clicked, and the content that pops in above it.
    protected virtual SceneObject Over(Element root)
    {
        root.Name = "Root";
        var curtain = new Shade { Tint = Color.Clear, Clicked = OnClickCurtain };
        return new Canvas { Layer = SortingLayer.Popup, Children = [curtain, root] }
            .With(this, new ScaleAnimation { _curtain = curtain, _root = root, _inCurtainAlpha = Darkness });
    }
}
