using Glintmoor.Engine;

namespace Glintmoor.Game.Teams.Service.Screens;

/// <summary>Opens and closes the teams' popups. Each call waits until no other popup is opening or closing.</summary>
public static class PopupUtility
{
    sealed class State
    {
        public int lockCount;
        public double LastAllClosedTime;
    }

    static State state => World.Current.Get<State>();
    static bool IsChanging => PopupManager.IsChanging || state.lockCount > 0;
    static bool IsAllPopupClosed => PopupManager.CurrentPopup == null && !IsChanging;

    public static Task WaitStable() => Wait.Until(static () => !IsChanging);
    public static bool IsAllPopupClosedWithin(double sec) => IsAllPopupClosed && World.Current.Clock.Time - state.LastAllClosedTime > sec;

    public static void Show(string popupName, Action<object?>? closeCallback = null) => Show(popupName, null, closeCallback);
    public static void Show(string popupName, object? param, Action<object?>? closeCallback = null) =>
        Tell(() => ShowAsync(popupName, param), closeCallback);

    /// <summary>Opens a popup after those that are open now.</summary>
    public static void Queue(string popupName, object? param, Action<object?>? closeCallback = null) =>
        Tell(() => PopupHelper.QueueAsync(popupName, param), closeCallback);

    // Calls `closeCallback` when the popup closes, even if the screen that has opened it is gone.
    static void Tell(Func<Task<object?>> ask, Action<object?>? closeCallback) => Flow.Run(async () =>
    {
        var result = await ask();
        closeCallback?.Invoke(result);
    });

    /// <summary>Opens a popup. Returns what it was closed with, or null if there's no such popup.</summary>
    public static async Task<object?> ShowAsync(string popupName, object? param = null)
    {
        await WaitStable();
        return await PopupManager.ShowAsync(popupName, param);
    }

    /// <summary>Closes the popup in front.</summary>
    public static void Close(object? param = null) => Flow.Run(async () =>
    {
        await PopupManager.Settled();
        if (PopupManager.CurrentPopup is { } top) await Close(top.GetName(), param);
    });

    internal static async Task Close(string popupName, object? param)
    {
        var own = state;
        own.lockCount++;
        try
        {
            await PopupManager.Settled();
            PopupManager.CloseByName(popupName, param, true);
            await PopupManager.Settled();
            if (PopupManager.CurrentPopup == null) own.LastAllClosedTime = World.Current.Clock.Time;
        }
        finally { own.lockCount--; }
    }

    public static void CloseAll(object? param = null) => Flow.Run(async () =>
    {
        await PopupManager.Settled();
        PopupManager.CloseAllImmediate(param, true);
        state.LastAllClosedTime = World.Current.Clock.Time;
    });
}
