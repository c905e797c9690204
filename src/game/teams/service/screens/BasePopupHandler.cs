using Glintmoor.Engine;
using Glintmoor.Engine.Ui;

namespace Glintmoor.Game.Teams.Service.Screens;

/// <summary>A popup of the teams. It opens above the game's other popups, with its own sounds.</summary>
public abstract class BasePopupHandler : GamePopup
{
    public new const int BaseSortingOrder = 0;

    /// <summary>Cancelled when the popup closes.</summary>
    protected CancellationTokenSource? PopupCts { get; private set; }
    protected override string EnterSound => "vantle_popup";
    protected virtual string ClickSound => "vantle_button_click";

    /// <summary>The template of the dark background, which catches clicks beside the popup.</summary>
    protected virtual string Blocker => UIBlocker.Usual;
    public override bool UseBlocker => true;
    public override bool HandleClickOutside => false;
    public override float Darkness => .7f;

    /// <summary>The argument with which the popup was opened.</summary>
    protected object? Param { get; private set; }

    protected override SceneObject Over(Element root)
    {
        root.Name = "Root";
        foreach (var button in root.GetAllInChildren<Button>(inactiveToo: true)) button.Sound = ClickSound;
        return new Canvas { Layer = SortingLayer.Popup, Children = [root] }.With(this, new CustomScaleAnimation { _root = root });
    }

    public override void OnWillEnter(object? param)
    {
        Param = param;
        PopupCts = new();
        base.OnWillEnter(param);
        if (Canvas is not { } canvas) return;
        if (AutoSetSortingOrder) canvas.Order = PopupManager.GetPopupStackCount() * OrdersPerPopup + BaseSortingOrder;
        if (UseBlocker) UIBlocker.Setup(Object.Id, OnClickOutside, canvas.Layer, canvas.Order - 1, Blocker, dark: 0);
        Dusk.Fall(Darkness, .2);
    }

    public override void OnWillLeave() => PopupCts?.Cancel();

    public override void OnDidLeave()
    {
        base.OnDidLeave();
        VoskSoundHelper.Play(EnterSound);
        if (UseBlocker) UIBlocker.Hide(Object.Id);
    }

    protected virtual void OnClickOutside()
    {
        if (HandleClickOutside) HandleEscapeKey();
    }

    public virtual void HandleEscapeKey() => base.OnEscape();

    public override void OnEscape() => HandleEscapeKey();
    public override void OnClickClose() => PopupUtility.Close();
    public void OnClickCloseReturnBool(bool b) => PopupUtility.Close(b);
}

/// <summary>Lets a popup swell a little when it opens. When it closes, it disappears at once.</summary>
public sealed class CustomScaleAnimation : Component, IPopupAnimation
{
    static readonly (float Scale, double Seconds)[] steps = [(1.015f, .16), (.995f, .08), (1, .06)];
    public required SceneObject _root { get; init; }

    public async Task AnimationIn()
    {
        _root.UniformScale = 1;
        foreach (var (scale, seconds) in steps) await _root.ScaleTo(scale, seconds).SetEase(Ease.OutSine);
    }

    public Task AnimationOut() => Task.CompletedTask;
}
