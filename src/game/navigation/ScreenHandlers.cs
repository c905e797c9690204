namespace Glintmoor.Game.Navigation;

/// What every screen element is told as it comes and goes. The parameter is passed through unchanged.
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
