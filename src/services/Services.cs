using Glintmoor.Engine;
using Glintmoor.Services.Accounts;

namespace Glintmoor.Services;

public sealed class ServicesOptions
{
    /// The player's folder; what the services keep lies in folders of their own within. None: it lives in memory.
    public string? Folder { get; init; }

    /// The clock of whoever uses them, so that both agree on the time.
    public Func<DateTimeOffset> Now { get; init; } = static () => DateTimeOffset.UtcNow;

    public ulong Seed { get; init; } = 1;

    /// Takes what goes to other hosts. None: they can't be reached.
    public HttpMessageHandler? Beyond { get; init; }
}

/// The services behind the game, on the player's own machine. Nothing of them exists before the first call.
public sealed class GlintmoorServices : IDisposable
{
    /// A host that exists nowhere: what goes there ends in <see cref="Net"/>.
    public const string Address = "https://services.glintmoor.example";

    readonly ServicesOptions options;
    readonly Lazy<House> house;

    public GlintmoorServices(ServicesOptions? options = null)
    {
        this.options = options ?? new ServicesOptions();
        house = new Lazy<House>(() => new House(this.options));
        Net = new Door(new Uri(Address).Host, Answer, Faults, this.options.Beyond);
    }

    /// The way in: the door of a world that talks to them.
    public HttpMessageHandler Net { get; }

    /// Makes the next answers fail.
    public Faults Faults { get; } = new();

    /// What a world has to know of them.
    public IReadOnlyDictionary<string, string> Settings => SettingsAt(Address);
    public IReadOnlyDictionary<string, string> SettingsAt(string address) => new Dictionary<string, string> { ["services_url"] = address.TrimEnd('/') };

    object? Answer(Call call) => house.Value.Answer(call);

    public void Dispose()
    {
        Net.Dispose();
        if (house.IsValueCreated) house.Value.Dispose();
    }

    sealed class House : IDisposable
    {
        readonly Store store;
        readonly Dictionary<string, Answer> paths;

        public House(ServicesOptions options)
        {
            store = new Store(options.Folder);
            var accounts = new AccountService(store, new Keys(options.Folder));
            IService[] services = [accounts];
            paths = services.SelectMany(static s => s.Paths).ToDictionary(static p => p.Path, static p => p.Answer);
        }

        public object? Answer(Call call) => paths.TryGetValue(call.Path, out var answer) ? store.Do(() => answer(call)) : Reply.NotFound;

        public void Dispose() => store.Dispose();
    }
}
