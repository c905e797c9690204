namespace Glintmoor.Game.Monetization;

/// <summary>Something that players own, and how many of it.</summary>
public sealed class InventoryItem
{
    const int Infinite = int.MaxValue;

    public string id = "", name = "";
    public int count;

    /// <summary>Coins and boosters, as opposed to purchases that are made once.</summary>
    public bool consumable;
    public bool hidden = true;

    /// <summary>What one of it is worth, for the statistics.</summary>
    public float unitPrice;

    public InventoryItem() { }

    public InventoryItem(string id, HarrowbyInstance catalogue)
    {
        this.id = id;
        hidden = false;
        if (catalogue.GetInventoryItemByID(id) is not { } definition)
        {
            Debugger.Assert(false, $"Inventory Item Not Found : {id}");
            return;
        }
        name = definition.name;
        consumable = definition.consumable;
        hidden = definition.hidden;
        unitPrice = definition.unitPrice;
        count = definition.count < 0 ? Infinite : definition.count;
    }

    public bool IsInfinite => IsUnlimited(count);
    public static bool IsUnlimited(int count) => count is Infinite or < 0;

    internal float RoundedPrice => MathF.Round(unitPrice * 10000, MidpointRounding.ToEven) / 10000;

    internal void Add(int more)
    {
        if (IsInfinite) return;
        // Only an unlimited grant makes an item unlimited.
        count = IsUnlimited(more) ? Infinite : (int)Math.Min((long)count + more, Infinite - 1);
    }

    internal void Take(int fewer)
    {
        if (!IsInfinite) count = Math.Max(count - fewer, 0);
    }
}
