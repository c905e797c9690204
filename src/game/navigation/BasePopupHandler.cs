using Glintmoor.Engine;
using Glintmoor.Engine.Ui;

namespace Glintmoor.Game.Navigation;

/// <summary>The base of the game's popups. Later ones are drawn in front. The curtain, the back key and the close button close them.</summary>
public abstract class BasePopupHandler : PopupHandler
{
    public const int BaseSortingOrder = -5000, OrdersPerPopup = 1000;

    Canvas? canvas;

    public Canvas? Canvas => canvas ??= Object as Canvas ?? Object.GetInChildren<Canvas>(inactiveToo: true);

    /// <summary>The part that is hidden while another popup is in front. Null for a popup that fills the window: it stays visible.</summary>
    public Visual? Face => Object.Find("Root") as Visual;

    /// <summary>Added to the drawing order of each popup that opens.</summary>
    public static int AdditionalSortingOrder
    {
        get => World.Current.Get<Sorting>().Additional;
        set => World.Current.Get<Sorting>().Additional = value;
    }
    sealed class Sorting { public int Additional; }

    protected virtual bool AutoSetSortingOrder => true;

    /// <summary>What the opener gets when the popup is closed by the curtain or the back key. `GamePopup` doesn't use it.</summary>
    protected virtual object? DefaultCloseParam => null;
    public virtual bool HandleClickOutside => true;
    public virtual bool UseBlocker => false;

    /// <summary>How dark it gets behind the popup, from 0 to 1.</summary>
    public virtual float Darkness => .66f;

    /// <summary>`Darkness` for popups that show a prize without a page under it: text behind them must not be readable.</summary>
    protected const float NearlyNight = .93f;

    public override void OnWillEnter(object? param)
    {
        base.OnWillEnter(param);
        if (Canvas == null || !AutoSetSortingOrder) return;
        // The count isn't enough: once a lower popup has closed, it would give the order of one that is still open.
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

    /// <summary>The tree of an ordinary popup: a curtain that can be clicked, and the content that pops in above it.</summary>
    protected virtual SceneObject Over(Element root)
    {
        root.Name = "Root";
        var curtain = new Shade { Tint = Color.Clear, Clicked = OnClickCurtain };
        return new Canvas { Layer = SortingLayer.Popup, Children = [curtain, root] }
            .With(this, new ScaleAnimation { _curtain = curtain, _root = root, _inCurtainAlpha = Darkness });
    }
}
