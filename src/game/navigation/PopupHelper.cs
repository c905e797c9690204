using Glintmoor.Engine;

namespace Glintmoor.Game.Navigation;

/// Whether a popup is open.
public static class PopupHelper
{
    public static bool IsPopupOpen() => PopupManager.CurrentPopup != null;

    /// Waits for its turn. Whoever holds the game for a popup always hears back: with nothing when it couldn't be shown.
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
