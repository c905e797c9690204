using Glintmoor.Engine;

namespace Glintmoor.Game.Navigation;

/// <summary>A page, such as the lobby or a level. It fills the window, and only one page is shown at a time.</summary>
public abstract class PageHandler : Component, IPageHandler, IHandler, IEscapeListener
{
    public void Show() => Object.Active = true;
    public void Hide() => Object.Active = false;
    public string GetName() => Name;

    public virtual void OnWillEnter(object? param) { }
    public virtual void OnDidEnter(object? param) { }
    public virtual void OnWillLeave() { }
    public virtual void OnDidLeave() { }
    public virtual void OnEscape() { }
}
