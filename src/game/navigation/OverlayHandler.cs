using Glintmoor.Engine;

namespace Glintmoor.Game.Navigation;

/// <summary>A layer that stays above the pages: the top bar, the display in a level, the tutorial.</summary>
public abstract class OverlayHandler : Component, IHandler
{
    public virtual void OnWillEnter(object? param) { }
    public virtual void OnDidEnter(object? param) { }
    public virtual void OnWillLeave() { }
    public virtual void OnDidLeave() { }
}
