using Glintmoor.Engine;

namespace Glintmoor.Game.Events.Daily;

/// Tells when the player rests in the lobby: no popup is open, and they've pressed nothing for a moment.
/// Notices and gifts from outside wait for that, so they never cover a level or the shop.
public static class LobbyRest
{
    const double Silence = 1.2;

    public static bool IsIdle => LevelPage.IsCurrent && LevelPage.coreFlowPage is not { IsHome: false }
        && !PopupManager.IsChanging && PopupManager.CurrentPopup == null
        && !ScreenMultiLock.IsLock && !Input.Current.IsTyping && !Input.Current.IsPointerDown && !NativeInterface.IsAsking;

    public static async Task Come()
    {
        var clock = World.Current.Clock;
        for (var since = clock.RealTime; ; await Wait.Tick())
            if (!IsIdle) since = clock.RealTime;
            else if (clock.RealTime - since >= Silence) return;
    }

    /// Shows items flying from the middle of the screen to the coin display. The player owns them already.
    public static void Fly(IEnumerable<Amount> things)
    {
        // Items that only trigger something, such as "levelcontrol", have no picture.
        var all = things.Where(static t => Goods.Find(t.Id) != null).ToArray();
        if (MasterOverlay.Coin is not { } bar || all.Length == 0) return;
        bar.HoldBack((int)Math.Min(int.MaxValue, all.Where(static t => t.Id == Goods.Coin).Sum(static t => (long)t.Count)));
        bar.GainAnimationUi(Camera.Stage / 2, all.Select(static t => t.Id));
    }
}
