using System.Globalization;
using Glintmoor.Engine;

namespace Glintmoor.Game.Events.Daily;

/// <summary>Gives the player what a service has sent: an item of the wallet, or everything that an item of the shop contains.</summary>
public static class Grant
{
    const string PackageSuffix = "_pkg";

    // The largest count that can be given. `int.MaxValue` itself stands for an unlimited item.
    const int Most = int.MaxValue - 1;

    static HarrowbyInstance? catalogue => HarrowbyInstance.Instance;
    static int Times(int count, int times) => (int)Math.Min((long)count * times, Most);

    /// <summary>Reads a whole number from 1 to `Most`; larger ones give `Most`. Returns null for any other text.</summary>
    public static int? ReadAmount(string? text) =>
        decimal.TryParse(text, NumberStyles.AllowLeadingSign, CultureInfo.InvariantCulture, out var amount) && amount >= 1
            ? (int)Math.Min(amount, Most)
            : null;

    /// <summary>The items that an id stands for: one of the wallet, or all of a package. Returns null if the catalogue doesn't know the id.</summary>
    public static Amount[]? OfInventory(string id, int count) =>
        string.IsNullOrEmpty(id) || count < 1 || catalogue?.GetInventoryItemByID(id) == null ? null
        : id.EndsWith(PackageSuffix, StringComparison.Ordinal) && OfShop(id[..^PackageSuffix.Length], count) is { } package ? package
        : [(id, Math.Min(count, Most))];

    public static Amount[]? OfShop(string id, int count) =>
        string.IsNullOrEmpty(id) || count < 1 || catalogue?.GetShopItemByID(id) is not { } item
            ? null
            : [.. item.rewards.Select(r => new Amount(r.itemId, Times(r.count, count)))];

    /// <summary>Gives the items and runs `with` in one write, so that both are saved or neither.</summary>
    public static Task Give(IEnumerable<Amount> things, string where, Action with) => Preferences.Together(() =>
    {
        foreach (var thing in things) Trade.Make(where, get: thing);
        with();
    });
}
