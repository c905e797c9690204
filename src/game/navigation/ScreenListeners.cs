using Glintmoor.Engine;

namespace Glintmoor.Game.Navigation;

/// <summary>Follows which pages and popups are in use. The developers' tools find the shortcuts of these screens with it.</summary>
public interface IScreenListener
{
    /// <summary>Called after the screen's `OnWillEnter`.</summary>
    void OnScreenEnter(object screen);

    /// <summary>Called before the screen's `OnWillLeave`. If popups close because their scene goes away, the top one gets it twice.</summary>
    void OnScreenLeave(object screen);
}

public static class ScreenListeners
{
    static State state => World.Current.Get<State>();

    /// <summary>Adds a listener, and calls it at once for the current page and each open popup.</summary>
    public static void Add(IScreenListener listener)
    {
        if (state.All.Contains(listener)) return;
        state.All = [.. state.All, listener];
        if (PageManager.CurrentPage is { } page) listener.OnScreenEnter(page);
        foreach (var popup in PopupManager.GetOpenedPopups) listener.OnScreenEnter(popup);
    }

    public static void Remove(IScreenListener listener) => state.All = [.. state.All.Where(l => l != listener)];

    internal static void Enter(object screen)
    {
        foreach (var listener in state.All) World.Guard(() => listener.OnScreenEnter(screen));
    }

    internal static void Leave(object screen)
    {
        foreach (var listener in state.All) World.Guard(() => listener.OnScreenLeave(screen));
    }

    sealed class State { public IScreenListener[] All = []; }
}
