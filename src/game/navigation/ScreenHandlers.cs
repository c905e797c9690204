namespace Glintmoor.Game.Navigation;

/// <summary>Called on pages, popups and overlays as they come and go. `param` is what the opener has passed.</summary>
public interface IHandler
{
    void OnWillEnter(object? param);
    void OnDidEnter(object? param);
    void OnWillLeave();
    void OnDidLeave();
}

public interface IPageHandler
{
    void Show();
    void Hide();
    string GetName();
}

public interface IPopupHandler
{
    void Show();
    void Hide();
    string GetName();
    bool IsActivePopup();
    int GetSortingOrder();
    void AddSortingOrder(int order);
    void ResetSortingOrder();
    IPopupAnimation? GetAnimation();
}

public interface IPopupAnimation
{
    Task AnimationIn();
    Task AnimationOut();
}
