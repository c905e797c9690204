namespace Glintmoor.Services.Accounts;

/// <summary>An account for each installation, its sessions, and the social identities that lead to it.</summary>
public sealed class AccountService(Store store, Keys keys) : IService
{
    const string Home = "/torvane", PasswordOf = "password", SessionOf = "session";

    sealed record Named(string? userId, string? password);
    sealed record Social(string? socialType, string? socialId, string? previousId);

    sealed class Link
    {
        public string Id { get; set; } = "";
        public string Account { get; set; } = "";
    }

    // The id of a deleted account.
    sealed class Ended
    {
        public string Id { get; set; } = "";
    }

    Engine.Table<Link> Links => store.All<Link>("links");
    Engine.Table<Ended> Gone => store.All<Ended>("ended");

    /// <summary>Raised when an account is deleted, so that each service deletes what it keeps for it.</summary>
    public event Action<string>? Deleted;

    public IEnumerable<(string, Answer)> Paths =>
    [
        (Home + "/CreateId", _ => Create()), (Home + "/Login", Login), (Home + "/DeleteId", Delete),
        (Home + "/GetSocialId", Find), (Home + "/LinkSocialId", Connect), (Home + "/UnlinkSocialId", Disconnect),
    ];

    /// <summary>Accounts that a social identity leads to.</summary>
    public IEnumerable<string> SignedIn => Links.FindAll().Select(static l => l.Account).Distinct();

    /// <summary>Returns the account whose session key came with the call. Ids in the request's body prove nothing.</summary>
    public string Asker(Call call)
    {
        var key = call.Headers.GetValueOrDefault("apiKey") ?? "";
        var dot = key.IndexOf('.');
        if (dot <= 0 || !keys.Fits(SessionOf, key[..dot], key[(dot + 1)..])) throw new Refusal(Refusal.BadKey);
        // A game that still plays on a deleted account is told so at its next login.
        if (Gone.FindById(key[..dot]) != null) throw new Refusal("The account is deleted");
        return key[..dot];
    }

    string Session(string account) => $"{account}.{keys.For(SessionOf, account)}";

    object Create()
    {
        var account = Guid.NewGuid().ToString("N");
        return new
        {
            result = "success",
            reason = "",
            userId = account,
            password = keys.For(PasswordOf, account),
            session = Session(account),
        };
    }

    // An account whose state was lost works again, empty: its password is computed, not stored.
    object Login(Call call)
    {
        var (account, password) = call.Read<Named>();
        if (string.IsNullOrEmpty(account) || !keys.Fits(PasswordOf, account, password)) return Result.Failure("Wrong user id or password");
        if (Gone.FindById(account) != null) return new Result("deleted", "The account is deleted");
        return new { result = "success", reason = "", session = Session(account) };
    }

    object Delete(Call call)
    {
        var account = Asker(call);
        Links.DeleteMany(l => l.Account == account);
        Deleted?.Invoke(account);
        Gone.Upsert(new Ended { Id = account });
        return Result.Success;
    }

    // ---- Social identities ----

    static string IdOf(Social social) => string.IsNullOrEmpty(social.socialType) || string.IsNullOrEmpty(social.socialId)
        ? throw new Refusal(Refusal.BadInput) : $"{social.socialType} {social.socialId}";

    object Find(Call call)
    {
        Asker(call);
        if (Links.FindById(IdOf(call.Read<Social>())) is not { } link)
            return new Result("not found", "The identity is linked to no account");
        return new { result = "success", reason = "", userId = link.Account, password = keys.For(PasswordOf, link.Account) };
    }

    // A linked identity only moves to this account if the request names its present account in `previousId`.
    object Connect(Call call)
    {
        var account = Asker(call);
        var social = call.Read<Social>();
        var id = IdOf(social);
        if (Links.FindById(id) is { } link && link.Account != account && link.Account != social.previousId)
            return Result.Failure("The identity is linked to another account");
        Links.Upsert(new Link { Id = id, Account = account });
        return Result.Success;
    }

    object Disconnect(Call call)
    {
        var account = Asker(call);
        var id = IdOf(call.Read<Social>());
        if (Links.FindById(id)?.Account != account) return Result.Failure("The identity isn't linked to this account");
        Links.Delete(id);
        return Result.Success;
    }
}
