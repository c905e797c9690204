using Glintmoor.Engine;

namespace Glintmoor.Game.Navigation;

/// <summary>Shows and closes the scene's overlays by their names.</summary>
public static class OverlayManager
{
    static Dictionary<string, OverlayHandler> overlays => World.Current.Get<State>().Overlays;

    public static void Add(string name, OverlayHandler overlay) => overlays.Add(name, overlay);
    public static void Remove(string name) => overlays.Remove(name);

    public static void Show(string name, object? param = null)
    {
        var overlay = overlays[name];
        if (overlay.Object.Active) return;
        overlay.Object.Active = true;
        overlay.OnWillEnter(param);
        overlay.OnDidEnter(param);
    }

    public static void Close(string name)
    {
        var overlay = overlays[name];
        if (!overlay.Object.Active) return;
        overlay.OnWillLeave();
        overlay.OnDidLeave();
        overlay.Object.Active = false;
    }

    public static bool IsActive(string name) => overlays[name].Object.Active;

    sealed class State { public readonly Dictionary<string, OverlayHandler> Overlays = []; }
}
