using Glintmoor.Engine;

namespace Glintmoor.Game.Lobby;

/// <summary>
/// Tells when a popup may greet the player in the lobby. Greetings, notices and gifts ask here before they open, and once more if they
/// had to wait for a service.
/// </summary>
public static class LobbyRest
{
    const double Silence = 1.2;

    /// <summary>True on the lobby's home tab while nothing else is going on.</summary>
    public static bool IsIdle => LevelPage.IsCurrent && LevelPage.coreFlowPage is not { IsHome: false } && PageManager.IsIdle;

    /// <summary>Waits until `IsIdle` is true. Returns false if the player leaves the lobby before.</summary>
    public static async Task<bool> Turn()
    {
        await Wait.Until(static () => IsIdle || !LevelPage.IsCurrent);
        return LevelPage.IsCurrent;
    }

    /// <summary>Completes once `IsIdle` has been true for `Silence` seconds. That leaves the first turn to the lobby's own greetings.</summary>
    public static async Task Come()
    {
        var clock = World.Current.Clock;
        for (var since = clock.RealTime; ; await Wait.Tick())
            if (!IsIdle) since = clock.RealTime;
            else if (clock.RealTime - since >= Silence) return;
    }

    /// <summary>Shows items flying from the middle of the screen to the coin display. The player owns them already.</summary>
    public static void Fly(IEnumerable<Amount> things)
    {
        // Items that only trigger something, such as "levelcontrol", have no picture.
        var all = things.Where(static t => Goods.Find(t.Id) != null).ToArray();
        if (MasterOverlay.Coin is not { } bar || all.Length == 0) return;
        bar.HoldBack((int)Math.Min(int.MaxValue, all.Where(static t => t.Id == Goods.Coin).Sum(static t => (long)t.Count)));
        bar.GainAnimationUi(Camera.Stage / 2, all.Select(static t => t.Id));
    }
}
