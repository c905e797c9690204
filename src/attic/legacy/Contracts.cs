namespace Glintmoor.Game.Attic.Legacy;

/// A full screen. Its scene object has a camera called "cam" and a cover against touches called "curtain".
public interface IGameScene : IHandlerBase
{
    void OnEnterScene(object? param);
    void OnLeaveScene();
}

public interface IPopupWnd : IHandlerBase
{
    void OnEnterPopup(object? param);
    void OnLeavePopup();
}

/// A part of the user interface that stays above all scenes.
public interface IUIOverlay : IHandlerBase
{
    void OnEnterUIOveray(object? param);
    void OnLeaveUIOveray();
}

/// Shows and hides a popup with a motion of its own.
public interface IAnimationHandler
{
    IEnumerator<object?> CoShowAnimation();
    IEnumerator<object?> CoHideAnimation();
}

/// Shows advertisements between two screens. There are none while `Scene.Interstitials` is null.
public interface IInterstitials
{
    /// True for players who have paid: they see no advertisements.
    bool IsRich { get; }
    bool IsPossibleToShowInterstitial(string zone, bool isEnter);
    void ShowInterstitial(string zone, bool isEnter, Action closed);
}
