/*
 * Asks PopupManager afresh on each call; a given name must equal that of an open popup exactly,
 * case included.
 */
using Glintmoor.Game.Navigation;

namespace Glintmoor.Game.Toolkit;

/// Whether a popup is open.
public static class PopupHelper
{
    public static bool IsPopupOpen() => PopupManager.CurrentPopup != null;

    public static bool IsPopupOpen(string popupName)
    {
        foreach (var popup in PopupManager.GetOpenedPopups)
            if (popup.GetName() == popupName) return true;
        return false;
    }
}
