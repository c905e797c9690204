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

/// Stands above scenes, whichever is shown.
public interface IUIOverlay : IHandlerBase
{
    void OnEnterUIOveray(object? param);
    void OnLeaveUIOveray();
}

/// A popup's own way to come and go.
public interface IAnimationHandler
{
    IEnumerator<object?> CoShowAnimation();
    IEnumerator<object?> CoHideAnimation();
}

/// Advertisements between two screens. Without anybody who answers there are none.
public interface IInterstitials
{
    /// Whoever has paid sees none.
    bool IsRich { get; }
    bool IsPossibleToShowInterstitial(string zone, bool isEnter);
    void ShowInterstitial(string zone, bool isEnter, Action closed);
}
