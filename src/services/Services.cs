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
    /// The player's folder; what the services keep lies in folders of their own within. None: it lives in memory.
    public string? Folder { get; init; }

    /// The clock of whoever uses them, so that both agree on the time.
    public Func<DateTimeOffset> Now { get; init; } = static () => DateTimeOffset.UtcNow;

    public ulong Seed { get; init; } = 1;

    /// How many levels the game has: nobody gets beyond them. None: as many as it was built with.
    public int? Levels { get; init; }

    /// Sixteen letters for the enciphered services, if the machine's variable names none. None: they're made for this run.
    public string? Key { get; init; }

    /// The same for the notices, which have a key of their own.
    public string? NoticeKey { get; init; }

    /// What the game hears of its player's tier: "VIP", "ROOKIE", "NEWBIE" or "NON_PU".
    public string? Tier { get; init; }

    /// Told, on any thread, when what they kept was damaged and begins anew.
    public Action? Lost { get; init; }

    /// Takes what goes to other hosts. None: they can't be reached.
    public Func<HttpMessageHandler>? Beyond { get; init; }
}

/// The services behind the game, on the player's own machine. Nothing of them exists before the first call.
public sealed class GlintmoorServices : IDisposable
{
    /// A host that exists nowhere: what goes there ends in <see cref="Net"/>.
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

    /// A disk that has no room at the first call may have some at the next.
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

    /// The way in: the door of a world that talks to them.
    public HttpMessageHandler Net { get; }

    /// Makes the next answers fail.
    public Faults Faults { get; } = new();

    /// What a world has to know of them.
    public IReadOnlyDictionary<string, string> Settings =>
        new Dictionary<string, string> { [Url] = Address, ["payload_key"] = key, ["control_messages_key"] = noticeKey };

    /// The same of services elsewhere, whose key stands among the machine's variables.
    public static IReadOnlyDictionary<string, string> SettingsAt(string address) =>
        new Dictionary<string, string> { [Url] = address.TrimEnd('/') };

    /// For whoever wants to know at once whether they can work here.
    public void Open() => _ = house;

    /// Sets a reward aside for a player, under the id by which others know him.
    public void Reward(string user, string title, string reason, params (string Item, int Count)[] things) =>
        house.Exchange.Put(user, title, reason, things);

    object? Answer(Call call) => house.Answer(call);

    /// An invented member of each player's team writes this, at once.
    public void Say(string text) => house.Do(company => company.Prompt(text));

    /// Whoever was to come next to a team that a player has founded comes at once, or asks if it's closed.
    public void Knock() => house.Do(static company => company.Hurry());

    public void Dispose()
    {
        Net.Dispose();
        lock (gate) opened?.Dispose();
    }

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

        /// Written while the store is held: much of an answer is only read then.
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
