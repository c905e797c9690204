using System.Globalization;
using Glintmoor.Services.Accounts;

namespace Glintmoor.Services.Gifts;

/// <summary>
/// Gifts that wait until the player's game has received them. A file in the folder
/// "gifts" names the account, or else the first one that asks gets them.
/// </summary>
public sealed class GiftService : IService
{
    const string Home = "/brindel";
    readonly Store store;
    readonly AccountService accounts;
    readonly Letterbox letters;

    sealed record One(string? itemId);
    sealed record Several(string[]? itemIds);

    public sealed class Gift
    {
        public string Id { get; set; } = "";
        public string Account { get; set; } = "";
        public string Type { get; set; } = "";
        public string Item { get; set; } = "";
        public string Name { get; set; } = "";
        public int Count { get; set; }
    }

    public GiftService(Store store, AccountService accounts, Letterbox letters)
    {
        (this.store, this.accounts, this.letters) = (store, accounts, letters);
        accounts.Deleted += account => All.DeleteMany(g => g.Account == account);
    }

    Engine.Table<Gift> All => store.All<Gift>("gifts");

    public IEnumerable<(string, Answer)> Paths =>
    [
        (Home + "/LoadItems", call => Load(call)),
        (Home + "/ReceiveItems", call => Receive(call, [call.Read<One>().itemId ?? ""])),
        (Home + "/ReceiveMultipleItems", call => Receive(call, call.Read<Several>().itemIds ?? [])),
    ];

    // Leaves the store's step before it reads new files, as a file may only be moved once its gifts are on the disk.
    async Task<object?> Load(Call call)
    {
        await Task.Yield();
        var account = store.Do(() => accounts.Asker(call));
        letters.TakeIn((id, letter) => All.Upsert(new Gift
        {
            Id = id,
            Account = Letterbox.Text(letter, "userId") is { Length: > 0 } named ? named : account,
            Type = Letterbox.Text(letter, "type") is { Length: > 0 } type ? type : "inventory",
            Item = Letterbox.Text(letter, "itemId"),
            Name = Letterbox.Text(letter, "itemName") is { Length: > 0 } name ? name : Letterbox.Text(letter, "itemId"),
            Count = int.TryParse(Letterbox.Text(letter, "itemCount"), CultureInfo.InvariantCulture, out var count) ? count : 1,
        }));
        return store.Do(() => new
        {
            result = "success",
            reason = "",
            items = All.Find(g => g.Account == account)
                .OrderBy(static g => g.Id, StringComparer.Ordinal)
                .Select(static g => new { _id = g.Id, type = g.Type, itemId = g.Item, itemName = g.Name, itemCount = g.Count })
                .ToArray(),
        });
    }

    // Deletes the gifts that the game has received: all of them, or none if one is unknown.
    Result Receive(Call call, string[] ids)
    {
        var account = accounts.Asker(call);
        if (ids.Length == 0 || ids.Any(id => All.FindById(id)?.Account != account)) return Result.Failure("Unknown item");
        foreach (var id in ids) All.Delete(id);
        return Result.Success;
    }
}
