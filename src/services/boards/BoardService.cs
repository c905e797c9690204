using Glintmoor.Services.Accounts;
using Glintmoor.Services.People;
using Glintmoor.Services.Teams.Book;

namespace Glintmoor.Services.Boards;

/// <summary>The boards of players, by their stars, and of teams, by the levels of their members. Each for a country and for the world.</summary>
public sealed class BoardService : IService
{
    const string Home = "/talmor";
    const int Longest = 1200, LongestName = 30, InventedFriends = 14;

    readonly Store store;
    readonly AccountService accounts;
    readonly Rivals rivals;
    readonly TeamBook book;
    readonly Func<DateTimeOffset> now;

    // A real player, with what their game has reported last.
    sealed class Entry
    {
        public string Id { get; set; } = "";
        public string Name { get; set; } = "";
        public string Country { get; set; } = "";
        public int Stars { get; set; }
        public int Levels { get; set; }
    }

    sealed record Wanted(string? country);
    sealed record Told(string? userId, string? name, int score1, int score2, string? country);
    sealed record Row(string userId, string name, int score1, int score2, string country, object? metaData);
    sealed record TeamRow(string teamId, string name, int score, int memberCount, string country, object metaData);

    public BoardService(Store store, AccountService accounts, Rivals rivals, TeamBook book, Func<DateTimeOffset> now)
    {
        (this.store, this.accounts, this.rivals, this.book, this.now) = (store, accounts, rivals, book, now);
        accounts.Deleted += account => Entries.Delete(account);
    }

    Engine.Table<Entry> Entries => store.All<Entry>("boards");

    public IEnumerable<(string, Answer)> Paths =>
    [
        (Home + "/players/list", Players),
        (Home + "/players/update", Tell),
        (Home + "/players/friends", Friends),
        (Home + "/teams/list", Teams),
    ];

    // Stores what a game reports. No player can have more levels and stars than there are.
    object Tell(Call call)
    {
        var account = accounts.Asker(call);
        var told = call.Read<Told>();
        if (told.userId != account) return Result.Failure("user id not matched");
        var name = told.name?.Trim() ?? "";
        if (name.Length == 0) return Result.Failure(Refusal.BadInput);
        var levels = Math.Clamp(told.score2, 0, rivals.Levels);
        Entries.Upsert(new Entry
        {
            Id = account,
            Name = name[..Math.Min(name.Length, LongestName)],
            Country = told.country ?? "",
            Levels = levels,
            Stars = Math.Clamp(told.score1, 0, 3 * levels),
        });
        return Result.Success;
    }

    // ---- Players ----

    object Players(Call call)
    {
        var account = accounts.Asker(call);
        var country = call.Read<Wanted>().country ?? "";
        var (sign, isNear) = (Signs(), rivals.LivingIn(country));
        // Plain lists, as the player waits for the first board, and queries would take longer to get started.
        List<Row> global = [], local = [];
        foreach (var progress in rivals.Board(now()))
        {
            var row = Shown(progress, sign);
            global.Add(row);
            if (isNear(progress.Rival)) local.Add(row);
        }
        Cut(global);
        Cut(local);
        foreach (var entry in Entries.FindAll())
        {
            var row = Shown(entry, sign);
            global.Add(row);
            if (entry.Id == account || Countries.IsSame(country, entry.Country)) local.Add(row);
        }
        return new { result = "success", reason = "", global, local };
    }

    // Drops the invented players with the fewest stars. Real players are added later, so they always stay.
    static void Cut(List<Row> rows)
    {
        rows.Sort(static (a, b) => b.score1.CompareTo(a.score1));
        if (rows.Count > Longest) rows.RemoveRange(Longest, rows.Count - Longest);
    }

    Row Shown(Entry entry, Func<string, object?> sign) =>
        new(entry.Id, entry.Name, entry.Stars, entry.Levels, entry.Country, sign(entry.Id));
    static Row Shown(Progress progress, Func<string, object?> sign) =>
        new(progress.Rival.Id, progress.Rival.Name, progress.Stars, progress.Level, progress.Rival.Country, sign(progress.Rival.Id));

    // Looks up every member's team once. The returned function gives a player's team as the game reads it, or null.
    Func<string, object?> Signs()
    {
        var signs = new Dictionary<string, object>();
        foreach (var team in book.All())
        {
            var sign = new
            {
                teamInfo = new { teamId = team.Id, teamName = team.Name, metaData = new { badgeIndex = TeamSign.BadgeOf(team) } },
            };
            foreach (var member in team.Members) signs[member.Id] = sign;
        }
        return id => signs.GetValueOrDefault(id);
    }

    // The player, all others who have signed in with these services, and some invented players, who stay the same.
    object Friends(Call call)
    {
        var account = accounts.Asker(call);
        var (sign, turn) = (Signs(), Dice.Hash(account));
        var known = accounts.SignedIn.Append(account).ToHashSet();
        var invented = rivals.All.Where(static r => !r.IsVeteran)
            .OrderBy(r => Dice.Mix(turn ^ (ulong)r.Number))
            .Take(InventedFriends)
            .Select(r => new Progress(r, rivals.Level(r, now()), rivals.StarCount(r, now())));
        var met = Entries.FindAll().Where(e => known.Contains(e.Id));
        return new
        {
            result = "success",
            reason = "",
            friends = met.Select(e => Shown(e, sign)).Concat(invented.Select(p => Shown(p, sign))),
        };
    }

    // ---- Teams ----

    object Teams(Call call)
    {
        accounts.Asker(call);
        var country = call.Read<Wanted>().country ?? "";
        var rows = book.All().Select(RowOf).ToArray();
        return new
        {
            result = "success",
            reason = "",
            capacity = Team.Capacity,
            global = rows.Select(static r => r.Row),
            local = rows.Where(static r => r.IsNear).Select(static r => r.Row),
        };

        (TeamRow Row, bool IsNear) RowOf(Team t)
        {
            var sign = new { badgeIndex = TeamSign.BadgeOf(t) };
            var row = new TeamRow(t.Id, t.Name, book.ScoreOf(t), t.Members.Count, t.Country, sign);
            return (row, Countries.IsSame(country, t.Country));
        }
    }
}
