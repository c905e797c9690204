namespace Glintmoor.Game.Navigation;

/// <summary>Opens popups once no other one is opening or closing, and tells which are open.</summary>
public static class PopupHelper
{
    public static bool IsPopupOpen() => PopupManager.CurrentPopup != null;

    /// <summary>Always completes: with the value that the popup was closed with, or with null if it couldn't be shown.</summary>
    public static async Task<object?> ShowAsync(string popupName, object? param = null)
    {
        await PopupManager.Settled();
        return await PopupManager.ShowAsync(popupName, param);
    }

    public static async Task<object?> QueueAsync(string popupName, object? param = null)
    {
        await PopupManager.Settled();
        return await PopupManager.QueueAsync(popupName, param);
    }

    public static bool IsPopupOpen(string popupName)
    {
        foreach (var popup in PopupManager.GetOpenedPopups)
            if (popup.GetName() == popupName) return true;
        return false;
    }
}
