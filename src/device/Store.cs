using Glintmoor.Engine;

namespace Glintmoor.Device;

/// Something on sale. The price is written as the store shows it to this player.
public sealed record StoreProduct(string Id, string Price, decimal Amount, string Currency = "USD", bool Lasts = false);

public sealed record StorePurchase(string ProductId, string TransactionId);

/// The store of the platform. What was bought is delivered again at each start until the game has confirmed it.
public interface IStore
{
    /// Everything that the store sells, once it's open.
    IReadOnlyList<StoreProduct> Products { get; }

    event Action<StorePurchase> Delivered;

    /// The product, and the name of the reason.
    event Action<string, string> Failed;

    /// Nothing, or the name of the reason why it stays closed. What still waits for its confirmation is delivered.
    Task<string?> Open(IReadOnlyList<StoreProduct> products);

    /// The title is what the buyer has read on what he pressed.
    void Buy(string productId, string title);
    void Confirm(string transactionId);

    /// Delivers once more what lasts.
    Task<bool> Restore();
}

/// A store in which nothing is charged. It asks in front of everything, and keeps its own book beside the preferences.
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

    /// What the book doesn't hold was never bought.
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
