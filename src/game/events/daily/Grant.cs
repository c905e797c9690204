using System.Globalization;
using Glintmoor.Engine;

namespace Glintmoor.Game.Events.Daily;

/// What somebody outside the game gives: an item of the wallet, or all that an item of the shop holds.
public static class Grant
{
    const string PackageSuffix = "_pkg";

    /// An unlimited grant would have the largest number.
    const int Most = int.MaxValue - 1;

    static HarrowbyInstance? catalogue => HarrowbyInstance.Instance;
    static int Times(int count, int times) => (int)Math.Min((long)count * times, Most);

    /// From 1 on; as much as there's room for.
    public static int? ReadAmount(string? text) =>
        decimal.TryParse(text, NumberStyles.AllowLeadingSign, CultureInfo.InvariantCulture, out var amount) && amount >= 1
            ? (int)Math.Min(amount, Most)
            : null;

    /// Nothing for what the catalogue doesn't know.
    public static Amount[]? OfInventory(string id, int count) =>
        string.IsNullOrEmpty(id) || count < 1 || catalogue?.GetInventoryItemByID(id) == null ? null
        : id.EndsWith(PackageSuffix, StringComparison.Ordinal) && OfShop(id[..^PackageSuffix.Length], count) is { } package ? package
        : [(id, Math.Min(count, Most))];

    public static Amount[]? OfShop(string id, int count) =>
        string.IsNullOrEmpty(id) || count < 1 || catalogue?.GetShopItemByID(id) is not { } item
            ? null
            : [.. item.rewards.Select(r => new Amount(r.itemId, Times(r.count, count)))];

    /// All of it is one write with what belongs to it.
    public static Task Give(IEnumerable<Amount> things, string where, Action with) => Preferences.Together(() =>
    {
        foreach (var thing in things) Trade.Make(where, get: thing);
        with();
    });
}
