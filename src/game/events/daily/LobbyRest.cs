using Glintmoor.Engine;

namespace Glintmoor.Game.Events.Daily;

/// What comes from elsewhere waits until the player rests in the lobby: never over a level or the shop, nor among its greetings.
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

    /// Things that are the player's already fly to his others, out of the middle of the screen.
    public static void Fly(IEnumerable<Amount> things)
    {
        // What does something, and isn't kept, has no picture.
        var all = things.Where(static t => Goods.Find(t.Id) != null).ToArray();
        if (MasterOverlay.Coin is not { } bar || all.Length == 0) return;
        bar.HoldBack((int)Math.Min(int.MaxValue, all.Where(static t => t.Id == Goods.Coin).Sum(static t => (long)t.Count)));
        bar.GainAnimationUi(Camera.Stage / 2, all.Select(static t => t.Id));
    }
}
