namespace Glintmoor.Game.Attic.Legacy;

/// <summary>A full screen. Its scene object has a camera called "cam" and a cover against touches called "curtain".</summary>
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

/// <summary>A part of the user interface that stays above all scenes.</summary>
public interface IUIOverlay : IHandlerBase
{
    void OnEnterUIOveray(object? param);
    void OnLeaveUIOveray();
}

/// <summary>Shows and hides a popup with a motion of its own.</summary>
public interface IAnimationHandler
{
    IEnumerator<object?> CoShowAnimation();
    IEnumerator<object?> CoHideAnimation();
}

/// <summary>Shows advertisements between two screens. There are none while `Scene.Interstitials` is null.</summary>
public interface IInterstitials
{
    /// <summary>True for players who have paid: they see no advertisements.</summary>
    bool IsRich { get; }
    bool IsPossibleToShowInterstitial(string zone, bool isEnter);
    void ShowInterstitial(string zone, bool isEnter, Action closed);
}
