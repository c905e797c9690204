using Glintmoor.Engine;

namespace Glintmoor.Game.Navigation;

/// <summary>One request to show a popup, with those that wait behind it.</summary>
sealed class PopupItem(IPopupHandler popup, object? param, Action<object?>? closeCallback)
{
    public readonly IPopupHandler Popup = popup;
    public readonly object? Param = param;
    public PopupItem? NextPopupItem;

    /// <summary>Called instead of the close callback if the request is dropped and its popup never shown.</summary>
    public Action? Dropped;

    public void QueuePopup(PopupItem item)
    {
        var last = this;
        while (last.NextPopupItem is { } next) last = next;
        last.NextPopupItem = item;
    }

    /// <summary>Whether the popup belongs to this request, or to one that waits behind it.</summary>
    public bool Leads(IPopupHandler popup) => Popup == popup || NextPopupItem?.Leads(popup) == true;

    public void Close(object? value)
    {
        if (closeCallback == null) return;
        try { closeCallback(value); }
        catch (Exception e) { Log.Exception(e); }
    }

    public void CallCloseCallback(object? value)
    {
        for (var item = this; item != null; item = item.NextPopupItem) item.Close(value);
    }

    /// <summary>Drops the requests that wait behind this one. Code that awaits their popups gets null.</summary>
    public void DropChain()
    {
        for (var item = NextPopupItem; item != null; item = item.NextPopupItem) item.Dropped?.Invoke();
        NextPopupItem = null;
    }
}
