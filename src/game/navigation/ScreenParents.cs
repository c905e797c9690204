using Glintmoor.Engine;

namespace Glintmoor.Game.Navigation;

/// <summary>Registers the pages below it under their objects' names.</summary>
public sealed class PageParent : Component
{
    List<PageHandler> pages = [];

    protected override void OnWake()
    {
        pages = Object.GetAllInChildren<PageHandler>(inactiveToo: true);
        foreach (var page in pages)
        {
            page.Hide();
            PageManager.Add(page.Name, page);
        }
        PageManager.Maker = Make;
    }

    // Makes a page from its template when it's first shown. Pages that few players need aren't part of the scene before.
    IPageHandler? Make(string name)
    {
        if (!Templates.Has(name) || Templates.Make(name) is not { } made) return null;
        made.Active = false;
        Object.Add(made);
        if (made.Get<PageHandler>() is not { } page) return null;
        pages.Add(page);
        PageManager.Add(name, page);
        return page;
    }

    protected override void OnDestroy()
    {
        foreach (var page in pages) PageManager.Remove(page.Name);
        PageManager.Maker = null;
    }
}

public sealed class PopupParent : Component
{
    List<PopupHandler> popups = [];

    protected override void OnWake()
    {
        popups = Object.GetAllInChildren<PopupHandler>(inactiveToo: true);
        foreach (var popup in popups)
        {
            popup.Hide();
            PopupManager.Add(popup.Name, popup);
        }
    }

    protected override void OnDestroy()
    {
        foreach (var popup in popups) PopupManager.Remove(popup.Name);
    }
}

/// <summary>Registers the overlays below it. It wakes with a new scene, so it also closes popups that the old scene has left open.</summary>
public sealed class OverlayParent : Component
{
    List<OverlayHandler> overlays = [];

    protected override void OnWake()
    {
        PopupManager.Clear();
        overlays = Object.GetAllInChildren<OverlayHandler>(inactiveToo: true);
        foreach (var overlay in overlays)
        {
            overlay.Object.Active = false;
            OverlayManager.Add(overlay.Name, overlay);
        }
    }

    protected override void OnDestroy()
    {
        foreach (var overlay in overlays) OverlayManager.Remove(overlay.Name);
    }
}
