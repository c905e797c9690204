using Glintmoor.Engine;
using Glintmoor.Game.Analytics;
using Glintmoor.Game.Data;

namespace Glintmoor.Game.Events.Daily.Notices;

/// <summary>Does something when the player gets a certain item.</summary>
public abstract class ControlCenterMessageHandler
{
    public abstract IReadOnlyList<string> IDs { get; }
    public virtual void HandleControlCenterMessage(string id, int count) { }
}

/// <summary>Some items aren't for the player to keep: they tell the game to do something.</summary>
public sealed class ControlCenterResponder : Singleton<ControlCenterResponder>
{
    readonly Dictionary<string, ControlCenterMessageHandler> messageHandlers = [];

    public bool IsInitialized { get; private set; }

    public static event Action<string, int> OnHandledPushItem
    {
        add => World.Current.Get<Listeners>().Handled += value;
        remove => World.Current.Get<Listeners>().Handled -= value;
    }

    public async Task InitAsync()
    {
        if (IsInitialized) return;
        foreach (var handler in new ControlCenterMessageHandler[] { new LevelControlMessageHandler() })
            foreach (var id in handler.IDs) messageHandlers.TryAdd(id, handler);
        Wallet.itemChangedCallback += OnChangedItem;
        await Wait.Until(static () => FirebaseInitializer.FinishedCheckFirebase);
        IsInitialized = true;
        // Handle the items that came before this was ready.
        foreach (var id in messageHandlers.Keys)
            if (Wallet.GetItemCount(id) is > 0 and var count) await OnHandleMessageAsync(id, count);
    }

    void OnChangedItem(InventoryItem item, int count)
    {
        if (count > 0 && messageHandlers.ContainsKey(item.id) && IsInitialized) Flow.Run(() => OnHandleMessageAsync(item.id, count));
    }

    /// <summary>Calls the item's handler and takes the item from the wallet, in one write.</summary>
    public async Task OnHandleMessageAsync(string id, int count)
    {
        if (!messageHandlers.TryGetValue(id, out var handler)) return;
        await Wait.Until(() => IsInitialized);
        _ = Preferences.Together(() =>
        {
            handler.HandleControlCenterMessage(id, count);
            Trade.Settle([(id, count)]);
        });
        World.Current.Get<Listeners>().Handled?.Invoke(id, count);
    }

    /// <summary>Handles a notice as if its item had come into the wallet.</summary>
    public void OnMessageArrived(ControlCenter.Msg message)
    {
        if (Grant.ReadAmount(message.amount) is { } amount) Flow.Run(() => OnHandleMessageAsync(message.item ?? "", amount));
    }

    sealed class Listeners { public Action<string, int>? Handled; }
}

/// <summary>Brings players who have lost their progress back to a level.</summary>
public sealed class LevelControlMessageHandler : ControlCenterMessageHandler
{
    public override IReadOnlyList<string> IDs => ["levelcontrol"];

    public override void HandleControlCenterMessage(string id, int levelNumber)
    {
        if (Root.Data is not { } root) return;
        var level = Math.Clamp(levelNumber, 0, root.TotalLevelCount);
        DataManager.FixMissingClearedLevels(level);
        root.gameData.record.RecentPlayedLevel = level;
        root.gameData.SaveContext();
    }
}
