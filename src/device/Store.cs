using Glintmoor.Engine;

namespace Glintmoor.Device;

/// <summary>Something on sale. `Price` is written as the store shows it to this player. If it `Lasts`, it's bought only once.</summary>
public sealed record StoreProduct(string Id, string Price, decimal Amount, string Currency = "USD", bool Lasts = false);

public sealed record StorePurchase(string ProductId, string TransactionId);

/// <summary>The store of the platform. What was bought is delivered again at each start until the game has confirmed it.</summary>
public interface IStore
{
    /// <summary>Everything that the store sells, once it's open.</summary>
    IReadOnlyList<StoreProduct> Products { get; }

    event Action<StorePurchase> Delivered;

    /// <summary>Raised when a purchase has failed. Passes the product's id and the name of the reason.</summary>
    event Action<string, string> Failed;

    /// <summary>Returns null, or the name of the reason why the store stays closed. Delivers all purchases that aren't confirmed yet.</summary>
    Task<string?> Open(IReadOnlyList<StoreProduct> products);

    /// <summary>`title` is what the player has read on the button.</summary>
    void Buy(string productId, string title);
    void Confirm(string transactionId);

    /// <summary>Delivers all lasting purchases again.</summary>
    Task<bool> Restore();
}

/// <summary>A store that charges nothing. It asks the player in front of everything, and keeps its own list of purchases beside the preferences.</summary>
sealed class DesktopStore : IStore
{
    const string Lasting = "lasting ";
    readonly PreferenceFile? file = World.Current.Options.DataFolder is { } folder ? new(Path.Combine(folder, "purchases.json")) : null;
    readonly Dictionary<string, object> book;

    public DesktopStore() => book = file?.Load() ?? [];

    public IReadOnlyList<StoreProduct> Products { get; private set; } = [];
    public event Action<StorePurchase>? Delivered;
    public event Action<string, string>? Failed;

    public Task<string?> Open(IReadOnlyList<StoreProduct> products)
    {
        Products = products;
        Deliver(static key => !key.StartsWith(Lasting, StringComparison.Ordinal));
        return Task.FromResult<string?>(null);
    }

    public void Buy(string productId, string title)
    {
        if (Products.FirstOrDefault(p => p.Id == productId) is not { } product)
        {
            Failed?.Invoke(productId, "ProductUnavailable");
            return;
        }
        World.Current.Get<Alerts>().Ask(new Alert("Purchase", "Nothing is charged: this shop takes no money.", "Buy", "Cancel", isBought =>
        {
            if (!isBought)
            {
                Failed?.Invoke(productId, "UserCancelled");
                return;
            }
            var purchase = new StorePurchase(productId, Guid.NewGuid().ToString("N"));
            book[purchase.TransactionId] = productId;
            if (Save())
            {
                Delivered?.Invoke(purchase);
                return;
            }
            book.Remove(purchase.TransactionId);
            Failed?.Invoke(productId, "PurchasingUnavailable");
        }) { Subject = title, Price = product.Price });
    }

    public void Confirm(string transactionId)
    {
        if (!book.Remove(transactionId, out var product)) return;
        if (Products.Any(p => p.Lasts && p.Id == (string)product)) book[Lasting + product] = transactionId;
        Save();
    }

    public Task<bool> Restore()
    {
        Deliver(static key => key.StartsWith(Lasting, StringComparison.Ordinal));
        return Task.FromResult(true);
    }

    void Deliver(Func<string, bool> which)
    {
        foreach (var (key, value) in book.Where(e => which(e.Key)).ToArray())
        {
            var isLasting = key.StartsWith(Lasting, StringComparison.Ordinal);
            Delivered?.Invoke(isLasting ? new(key[Lasting.Length..], (string)value) : new((string)value, key));
        }
    }

    // Returns false if the disk refuses. Then the purchase fails, as the next start wouldn't know of it.
    bool Save()
    {
        try
        {
            file?.Save(book);
            return true;
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            Log.Error($"The purchases can't be saved: {e.Message}");
            return false;
        }
    }
}
