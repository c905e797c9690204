using Glintmoor.Services.Accounts;
using Glintmoor.Services.Boards;
using Glintmoor.Services.Chests;
using Glintmoor.Services.Exchange;
using Glintmoor.Services.Gifts;
using Glintmoor.Services.Leagues;
using Glintmoor.Services.Notices;
using Glintmoor.Services.People;
using Glintmoor.Services.Rankings;
using Glintmoor.Services.Realtime;
using Glintmoor.Services.Saves;
using Glintmoor.Services.Sheets;
using Glintmoor.Services.SignIn;
using Glintmoor.Services.Teams;
using Glintmoor.Services.Teams.Book;
using Glintmoor.Services.Teams.Chat;
using Glintmoor.Services.Tier;
using Glintmoor.Services.Values;

namespace Glintmoor.Services;

public sealed class ServicesOptions
{
    /// <summary>The player's folder. The services keep their data in folders within it, or only in memory if it's null.</summary>
    public string? Folder { get; init; }

    /// <summary>The game's clock, so that the game and its services agree on the time.</summary>
    public Func<DateTimeOffset> Now { get; init; } = static () => DateTimeOffset.UtcNow;

    public ulong Seed { get; init; } = 1;

    /// <summary>How many levels the game has; invented players get no further. Null: as many as when it was built.</summary>
    public int? Levels { get; init; }

    /// <summary>
    /// Key of the enciphered services, 16 letters. The environment variable
    /// GLINTMOOR_PAYLOAD_KEY overrides it; without either, a new one is made.
    /// </summary>
    public string? Key { get; init; }

    /// <summary>Like `Key`, for the notices, which have a key of their own. GLINTMOOR_CONTROL_MESSAGES_KEY overrides it.</summary>
    public string? NoticeKey { get; init; }

    /// <summary>The player's tier, as the game is told: "VIP", "ROOKIE", "NEWBIE" or "NON_PU". Null: the game decides by itself.</summary>
    public string? Tier { get; init; }

    /// <summary>Called, on any thread, when the services' data was damaged and they begin anew with an empty file.</summary>
    public Action? Lost { get; init; }

    /// <summary>Makes the handler for requests to other hosts. Null: they can't be reached.</summary>
    public Func<HttpMessageHandler>? Beyond { get; init; }
}

/// <summary>The services behind the game, on the player's own machine. Nothing of them exists before the first call.</summary>
public sealed class GlintmoorServices : IDisposable
{
    /// <summary>No real server has this address: requests to it are answered by <see cref="Net"/>.</summary>
    public const string Address = "https://" + Host;

    const string Host = "services.glintmoor.example", Url = "services_url";
    readonly ServicesOptions options;
    readonly string key, noticeKey;
    readonly Lock gate = new();
    House? opened;

    public GlintmoorServices(ServicesOptions? options = null)
    {
        this.options = options ??= new ServicesOptions();
        key = KeyOf("GLINTMOOR_PAYLOAD_KEY", options.Key);
        noticeKey = KeyOf("GLINTMOOR_CONTROL_MESSAGES_KEY", options.NoticeKey);
        Net = new Door(Host, Answer, Faults, options.Beyond);
    }

    static string KeyOf(string variable, string? given) =>
        System.Environment.GetEnvironmentVariable(variable) is { Length: > 0 } set ? set : given ?? Cipher.NewKey();

    // Sets the services up at the first call. If that fails, as on a full disk, the next call tries again.
    House house
    {
        get
        {
            lock (gate) return opened ??= Make();
        }
    }

    House Make()
    {
        var store = new Store(options.Folder) { Lost = options.Lost };
        try { return new House(store, options, key, noticeKey); }
        catch
        {
            store.Dispose();
            throw;
        }
    }

    /// <summary>Answers requests to the services. A world gets it as `WorldOptions.Net`.</summary>
    public HttpMessageHandler Net { get; }

    /// <summary>Makes the next answers fail.</summary>
    public Faults Faults { get; } = new();

    /// <summary>The address and the keys with which a world reaches the services. It gets them as `WorldOptions.Services`.</summary>
    public IReadOnlyDictionary<string, string> Settings =>
        new Dictionary<string, string> { [Url] = Address, ["payload_key"] = key, ["control_messages_key"] = noticeKey };

    /// <summary>Like `Settings`, for services at another address. Their keys come from the environment variables.</summary>
    public static IReadOnlyDictionary<string, string> SettingsAt(string address) =>
        new Dictionary<string, string> { [Url] = address.TrimEnd('/') };

    /// <summary>Sets the services up now. Throws if they can't work here, as when others already use the folder.</summary>
    public void Open() => _ = house;

    /// <summary>Sets a reward aside for a player. `user` is the id by which other players know them, not their account.</summary>
    public void Reward(string user, string title, string reason, params (string Item, int Count)[] things) =>
        house.Exchange.Put(user, title, reason, things);

    object? Answer(Call call) => house.Answer(call);

    /// <summary>Lets an invented member of each player's team write `text` in the chat, at once.</summary>
    public void Say(string text) => house.Do(company => company.Prompt(text));

    /// <summary>Brings the next invented player to each team that a player has founded: they join it, or ask to if it's closed.</summary>
    public void Knock() => house.Do(static company => company.Hurry());

    public void Dispose()
    {
        Net.Dispose();
        lock (gate) opened?.Dispose();
    }

    // The services once they are set up.
    sealed class House : IDisposable
    {
        readonly Store store;
        readonly Dictionary<string, Answer> paths;
        readonly Company company;

        public ExchangeService Exchange { get; }

        public House(Store store, ServicesOptions options, string key, string noticeKey)
        {
            this.store = store;
            var keys = new Keys(options.Folder);
            var accounts = new AccountService(store, keys);
            var cipher = new Cipher(key);
            var tree = new TreeService(store, options.Now);
            var rivals = new Rivals(options.Seed, options.Levels);
            var book = new TeamBook(store, rivals, options.Now, options.Seed);
            var lines = new Lines(store, options.Now);
            var rooms = new Rooms(store, book, lines);
            var members = new Members(book, rooms);
            company = new Company(store, book, rivals, rooms, members, options.Now);
            (lines.IsDue, lines.Advance) = (() => company.IsDue, company.Advance);
            TeamSign? TeamOf(string id) => book.Find(book.TeamOf(id)) is { } team ? new(team.Id, team.Name, TeamSign.BadgeOf(team)) : null;
            Exchange = new ExchangeService(store, cipher);
            var sheets = new SheetFolder(options.Folder);
            IService[] services =
            [
                accounts,
                new ValueService(store, accounts),
                new SaveService(store, accounts, options.Now),
                new SignInService(store, keys),
                new TierService(cipher, options.Tier),
                tree,
                new EntryService(cipher, store, tree, rivals, options.Now) { TeamOf = TeamOf, Opponents = book.All },
                new TeamService(accounts, book, members, rooms, company),
                new ChatService(store, book, rooms, lines, company),
                new RankingService(store, accounts, rivals, options.Now) { TeamOf = TeamOf },
                new BoardService(store, accounts, rivals, book, options.Now),
                new GiftService(store, accounts, new Letterbox(store, options.Folder, "gifts")),
                new NoticeService(store, new Cipher(noticeKey), new Letterbox(store, options.Folder, "notices")),
                Exchange,
                new LeagueService(store, cipher, rivals, Exchange, options.Now),
                new ChestService(store, accounts, rivals, book, options.Now) { Advance = company.Advance },
                new SheetService(sheets),
                new RunLog(sheets),
            ];
            paths = services.SelectMany(static s => s.Paths).ToDictionary(static p => p.Path, static p => p.Answer);
        }

        /// <summary>Turns an answer into JSON within the store's step, since much of it is only read from the store while it's written.</summary>
        public object? Answer(Call call) => paths.TryGetValue(call.Path, out var answer)
            ? store.Do<object?>(() => answer(call) switch { Task later => later, var made => Reply.Of(made) })
            : Reply.NotFound;

        public void Do(Action<Company> step) => store.Do(() =>
        {
            company.Advance();
            step(company);
            return true;
        });

        public void Dispose() => store.Dispose();
    }
}
