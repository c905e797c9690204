using Glintmoor.Engine;

namespace Glintmoor.Game.Navigation;

/// Hears which pages and popups are in use. Where nobody listens, nothing is looked up.
public interface IScreenListener
{
    /// Right after the screen has heard that it will enter.
    void OnScreenEnter(object screen);

    /// Right before the screen hears that it will leave; for a popup whose page goes away, afterwards.
    void OnScreenLeave(object screen);
}

public static class ScreenListeners
{
    static State state => World.Current.Get<State>();

    /// The screens that are already there are told at once.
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
