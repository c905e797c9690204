/*
 * Answers the game's requests to list, found, change and read teams, and to join, leave, accept,
 * refuse and rank members. Path wraps each handler: it finds the asker, advances the company, runs
 * the handler and puts bad input into that path's own words. A handler's checks run in order, and
 * the first that fails gives the reason sent back. Changed records are handed to the book to be
 * kept, while joins, refusals and departures go through Members, which updates the team's and the
 * player's side together. The deletion of an account arrives as an event, not through a path.
 */
using Glintmoor.Services.Accounts;
using Glintmoor.Services.People;
using Glintmoor.Services.Teams.Book;
using Glintmoor.Services.Teams.Chat;

namespace Glintmoor.Services.Teams;

/// <summary>Teams and their members. The game knows each failure by its exact words, which differ from path to path.</summary>
public sealed class TeamService : IService
{
    const string Home = "/vantle", NoInput = "invalid input", NotAllowed = "not authorized";
    /// <summary>
    /// Longest counts the teams in one list, the other two the characters of a trimmed text. Longer
    /// text is refused, not cut.
    /// </summary>
    const int Longest = 100, LongestName = 60, LongestDescription = 400;

    readonly AccountService accounts;
    readonly TeamBook book;
    readonly Members members;
    readonly Rooms rooms;
    readonly Company company;

    sealed record Wanted(string? country, string? search);
    /// <summary>
    /// Known takes score1 as the player's level and score2 as their crown, here and in the records
    /// below.
    /// </summary>
    sealed record Founding(
        string? userName, string? country, string? name, string? description, string? type,
        int requiredLevel, int score1, int score2, Dictionary<string, string>? metaData);
    sealed record Change(string? teamId, string? description, string? type, int requiredLevel, Dictionary<string, string>? metaData);
    sealed record Joining(string? teamId, string? name, int score1, int score2);
    /// <summary>
    /// Shared by the paths that change scores, ranks and data, remove members or refuse requests.
    /// Each reads just the fields it needs, so the others may be null or zero.
    /// </summary>
    sealed record Member(
        string? targetUserId, string? teamId, string? userName, int score1, int score2,
        string? rank, string? deleteType, Dictionary<string, string>? metaData);

    public TeamService(AccountService accounts, TeamBook book, Members members, Rooms rooms, Company company)
    {
        this.accounts = accounts;
        this.book = book;
        this.members = members;
        this.rooms = rooms;
        this.company = company;
        // Ties the clean-up to the account itself: without it, a deleted account would keep its
        // place and its open requests in teams.
        accounts.Deleted += Forget;
    }

    public IEnumerable<(string, Answer)> Paths =>
    [
        Path("/teams/list", "Invalid input", List),
        Path("/teams/create", "Invalid input", Create),
        Path("/teams/update", NoInput, Update),
        Path("/teams/read", "Invalid input", Read),
        Path("/teams/members/create", NoInput, Join),
        Path("/teams/members/updateScore", NoInput, Score),
        Path("/teams/members/updateRank", NoInput, Promote),
        Path("/teams/members/updateMetaData", NoInput, Describe),
        Path("/teams/members/delete", NoInput, Remove),
        Path("/teams/members/read", NoInput, ReadOwn),
        Path("/teams/members/refuseJoin", NoInput, Refuse),
    ];

    (string, Answer) Path(string path, string badInput, Func<string, Call, object> answer) => (Home + path, call =>
    {
        // Stands outside the try, so a refusal raised while finding the asker is not put into this
        // path's words. Refusals with other messages pass through too.
        var asker = accounts.Asker(call);
        company.Advance();
        try { return answer(asker, call); }
        catch (Refusal refusal) when (refusal.Message == Refusal.BadInput) { return Result.Failure(badInput); }
    });

    /// <summary>
    /// Measures after trimming and returns null for a missing, too short or too long text, so
    /// callers can add "?? throw BadInput". With shortest 3, " ab " has two letters left and gives
    /// null.
    /// </summary>
    static string? Trimmed(string? text, int longest, int shortest = 0) =>
        text?.Trim() is { } trimmed && trimmed.Length >= shortest && trimmed.Length <= longest ? trimmed : null;
    static Refusal BadInput => new(Refusal.BadInput);
    /// <summary>
    /// Milliseconds of UTC in a fixed form that no server culture can change: 0 becomes
    /// 1970-01-01T00:00:00.000Z.
    /// </summary>
    static string Date(long at) => DateTimeOffset.FromUnixTimeMilliseconds(at)
        .ToString("yyyy-MM-dd'T'HH:mm:ss.fff'Z'", System.Globalization.CultureInfo.InvariantCulture);

    // ---- As the game reads them ----

    object Shown(Team team, string? asked = "") => new
    {
        _id = team.Id,
        name = team.Name,
        country = team.Country.Length > 0 ? team.Country : asked,
        score = book.ScoreOf(team),
        requiredLevel = team.RequiredLevel,
        type = team.IsClosed ? "Private" : "Open",
        members = team.Members.Select(static m => m.Id),
        blacklist = team.Barred,
        createdAt = Date(team.Created),
        updatedAt = Date(team.Changed),
        metaData = team.Data,
        memberCount = team.Members.Count,
        description = team.Description,
    };

    /// <summary>
    /// Shows a member or someone who only waits. Without a team there is no place, so the rank
    /// falls through to "Awaiting" and the team id is empty. Members without a player record take
    /// their dates from their place, and their data is just the count of lives given.
    /// </summary>
    object Shown(string id, Team? team)
    {
        var (player, place) = (book.Player(id), team?.Find(id));
        return new
        {
            _id = "p" + id,
            teamId = team?.Id ?? "",
            userID = id,
            name = book.NameOf(id),
            rank = place?.Rank switch { Rank.Leader => "Leader", Rank.CoLeader => "Co-Leader", Rank.Member => "Member", _ => "Awaiting" },
            score1 = book.LevelOf(id, book.Now),
            score2 = player?.Crown ?? 0,
            metaData = player?.Data ?? new() { ["helpCount"] = $"{place?.Helps ?? 0}" },
            commonInt = new Dictionary<string, int>(),
            commonFloat = new Dictionary<string, float>(),
            commonString = new Dictionary<string, string>(),
            createdAt = Date(player?.Created ?? place?.Since ?? 0),
            updatedAt = Date(player?.Changed ?? place?.Since ?? 0),
            waitingTeams = player?.Waiting ?? [],
        };
    }

    // ---- Teams ----

    // Lists teams: first those that the player can join today, among them those
    // of the player's country, and larger ones before small ones.
    object List(string asker, Call call)
    {
        var (country, search) = call.Read<Wanted>();
        var wanted = search?.Trim() ?? "";
        // A player the book doesn't know counts as level 0, so teams that require more sort behind
        // the ones open to them.
        var level = book.Player(asker)?.Level ?? 0;
        // Whole days of UTC since 1970. It goes into the last tie-break, so equal teams get a new
        // draw when the day changes, not at each request.
        var day = (int)(book.Now / 86_400_000);
        var teams = book.All().Where(t => !t.Barred.Contains(asker));
        // False sorts before true, so each negated test puts its matches first. A search lists
        // names that begin with the words before names that merely contain them, and ignores
        // whether a team is full or asks for a higher level.
        teams = wanted.Length > 0
            ? teams.Where(IsMeant)
                .OrderBy(t => !t.Name.StartsWith(wanted, StringComparison.OrdinalIgnoreCase))
                .ThenBy(static t => t.Name, StringComparer.OrdinalIgnoreCase)
            : teams.OrderBy(t => t.IsFull ? 3 : t.RequiredLevel > level ? 2 : TeamBook.IsFamily(t) ? 1 : 0)
                .ThenBy(t => !Countries.IsSame(country, t.Country))
                .ThenBy(static t => t.Members.Count < 5)
                .ThenBy(t => book.Dice.Bits(t.Number, day));
        // Part of a name is enough, but an id must match as a whole. Neither minds capitals.
        bool IsMeant(Team t) =>
            t.Name.Contains(wanted, StringComparison.OrdinalIgnoreCase) || t.Id.Equals(wanted, StringComparison.OrdinalIgnoreCase);
        return new
        {
            result = "success",
            reason = "",
            capacity = Team.Capacity,
            teams = teams.Take(Longest).Select(t => Shown(t, country)),
        };
    }

    object Create(string asker, Call call)
    {
        var wanted = call.Read<Founding>();
        // TeamOf gives an empty text for a player without a team. A player can be in one team at a
        // time, so founding needs that to be empty.
        if (book.TeamOf(asker).Length > 0) return Result.Failure("Error Some teams have already joined");
        var name = Trimmed(wanted.name, LongestName, shortest: 3) ?? throw BadInput;
        var founder = Known(asker, wanted.userName, wanted.score1, wanted.score2);
        founder.Country = wanted.country ?? "";
        book.Keep(founder);
        var team = book.Found(team =>
        {
            (team.Name, team.Country) = (name, founder.Country);
            // Runs while the book founds the team, so bad input thrown here leaves through Found
            // and reaches Path.
            Fill(team, wanted.description, wanted.type, wanted.requiredLevel, wanted.metaData);
        });
        // Goes through Members rather than the book alone, since founding a team must also
        // withdraw the founder's requests to other teams.
        members.Enter(team, asker, Rank.Leader);
        company.Founded(team);
        return new { result = "success", reason = "", teamId = team.Id };
    }

    static void Fill(Team team, string? description, string? type, int requiredLevel, Dictionary<string, string>? data)
    {
        // Type, level and description are all checked before the first assignment, so bad input
        // leaves the team as it was. Data is merged: keys that weren't sent keep their values.
        if (type is not ("Open" or "Private") || requiredLevel < 0) throw BadInput;
        team.Description = Trimmed(description ?? "", LongestDescription) ?? throw BadInput;
        team.IsClosed = type == "Private";
        team.RequiredLevel = requiredLevel;
        foreach (var (key, value) in data ?? []) team.Data[key] = value;
    }

    object Update(string asker, Call call)
    {
        var wanted = call.Read<Change>();
        // Starts from the asker's own team, not from the id they sent. The id must then match, so
        // nobody can change a team they aren't in.
        if (book.Find(book.TeamOf(asker)) is not { } team) return Result.Failure("user not found");
        if (team.Id != wanted.teamId) return Result.Failure("team id not matched");
        // Ranks compare by their order in the enum, so this lets co-leaders and the leader through
        // and stops members.
        if (team.RankOf(asker) < Rank.CoLeader) return Result.Failure(NotAllowed);
        Fill(team, wanted.description, wanted.type, wanted.requiredLevel, wanted.metaData);
        book.Keep(team);
        return Result.Success;
    }

    object Read(string asker, Call call)
    {
        // Only the id of the sent record is used. No membership is needed, as players look at
        // teams before they join.
        if (book.Find(call.Read<Change>().teamId) is not { } team) return Result.Failure("Team Not Found");
        return new
        {
            result = "success",
            reason = "",
            capacity = Team.Capacity,
            team = Shown(team),
            members = team.Members.Select(m => Shown(m.Id, team)),
        };
    }

    // ---- Members ----

    Player Known(string id, string? name, int level, int crown)
    {
        // Finds the player or makes a new record, but doesn't keep it: callers must pass the
        // result to book.Keep. The name is checked before level and crown are set, and a level
        // below 0 becomes 0.
        var player = book.Player(id) ?? new Player { Id = id, Created = book.Now };
        player.Name = Trimmed(name, LongestName, shortest: 1) ?? throw BadInput;
        (player.Level, player.Crown) = (Math.Max(0, level), crown);
        return player;
    }

    object Join(string asker, Call call)
    {
        var (id, name, level, crown) = call.Read<Joining>();
        if (book.TeamOf(asker).Length > 0) return Result.Failure("already a registered member.");
        if (book.Find(id) is not { } team) return Result.Failure("team not found");
        if (team.Barred.Contains(asker)) return Result.Failure("user is included in the blacklist.");
        if (team.IsFull) return Result.Failure("There is a limit on the number of team members.");
        if (level < team.RequiredLevel) return Result.Failure("user level smaller than the required level");
        // Must come before Ask, which looks the player up to note the request on their side too.
        // For a player not yet in the book, only the team would know of it.
        book.Keep(Known(asker, name, level, crown));
        if (team.IsClosed)
        {
            members.Ask(team, asker);
            company.Knocked(team, asker);
            return Result.Success;
        }
        company.Open(team);
        members.Enter(team, asker);
        company.Joined(team, asker);
        return Result.Success;
    }

    object Score(string asker, Call call)
    {
        var wanted = call.Read<Member>();
        // Players report only their own score. Those who merely wait for the team have no place in
        // it and get "team not found" below.
        if (wanted.targetUserId != asker || book.Player(asker) is not { } player) return Result.Failure("user not found");
        if (book.Find(wanted.teamId) is not { } team || team.Find(asker) == null) return Result.Failure("team not found");
        // Read before Known writes the new level into the same record, or the rise from, say, 41
        // to 42 would be lost.
        var before = player.Level;
        // An empty or missing name keeps the known one, where Known alone would refuse it.
        book.Keep(Known(asker, wanted.userName is { Length: > 0 } name ? name : player.Name, wanted.score1, wanted.score2));
        company.Rose(team, asker, before, wanted.score1);
        return Result.Success;
    }

    // "Member" accepts a player who has asked to join, or takes a co-leader's rank away.
    object Promote(string asker, Call call)
    {
        var asked = call.Read<Member>();
        var (id, rank) = (asked.targetUserId, asked.rank);
        if (rank is not ("Member" or "Co-Leader"))
            return Result.Failure("invalid input : Only Member or Co-Leader can be entered in the rank field");
        if (book.Find(asked.teamId) is not { } team) return Result.Failure("team not found");
        // Someone outside the team has Rank.None, the lowest, so this one comparison stops
        // strangers as well as plain members.
        var own = team.RankOf(asker);
        if (own < Rank.CoLeader) return Result.Failure(NotAllowed);
        if (string.IsNullOrEmpty(id) || book.NameOf(id).Length == 0) return Result.Failure("user not found");
        if (team.Find(id) is { } place)
        {
            var wanted = rank == "Member" ? Rank.Member : Rank.CoLeader;
            // Asking for the rank that a member already has succeeds without a change or a note in
            // the chat, even for a co-leader, who may not change ranks.
            if (place.Rank == wanted) return Result.Success;
            // Only the leader changes ranks, and not their own, so the team can't lose its leader
            // this way.
            if (own != Rank.Leader || id == asker) return Result.Failure(NotAllowed);
            place.Rank = wanted;
            book.Keep(team);
            if (wanted == Rank.Member) rooms.Note(team, "demote", id, $"{book.NameOf(id)} is a member again.");
            else rooms.Note(team, "promote", id, $"{book.NameOf(id)} is co-leader now!");
            company.Promoted(team, id, wanted);
            return Result.Success;
        }
        // From here on the player isn't in this team. They may have joined another since they
        // asked, and "Co-Leader" can't be given to someone who is still waiting.
        if (book.TeamOf(id).Length > 0) return Result.Failure("already a registered member.");
        if (!team.Waiting.Contains(id) || rank != "Member") return Result.Failure("not a member of the team.");
        if (team.IsFull) return Result.Failure("There is a limit on the number of team members.");
        members.Enter(team, id);
        company.Joined(team, id);
        return Result.Success;
    }

    object Describe(string asker, Call call)
    {
        var wanted = call.Read<Member>();
        if (wanted.targetUserId != asker || book.Player(asker) is not { } player) return Result.Failure("user not found");
        // Merges key by key: sent keys replace old values, others stay. Missing data is bad input,
        // but an empty set succeeds.
        foreach (var (key, value) in wanted.metaData ?? throw BadInput) player.Data[key] = value;
        book.Keep(player);
        return Result.Success;
    }

    object Remove(string asker, Call call)
    {
        var wanted = call.Read<Member>();
        if (wanted.deleteType is not ("Kick" or "Leave")) throw BadInput;
        if (book.Find(wanted.teamId) is not { } team || team.Find(wanted.targetUserId ?? "") is not { } place)
            return Result.Failure("user not found.");
        var isKick = wanted.deleteType == "Kick";
        var own = team.RankOf(asker);
        // A kick needs at least a co-leader and a rank above the target's: a co-leader can kick a
        // member, but not another co-leader, the leader or themselves. Leaving works only for
        // oneself.
        if (isKick ? own < Rank.CoLeader || own <= place.Rank : place.Id != asker) return Result.Failure(NotAllowed);
        Leave(team, place.Id, isKick);
        return Result.Success;
    }

    void Leave(Team team, string id, bool isKicked)
    {
        // Members returns an id only when the lead passes to someone else, so the company hears of
        // new leaders, not of each departure.
        if (members.Leave(team, id, isKicked) != null) company.Led(team);
    }

    // Fails if the player neither has a team nor waits for one. Otherwise the game would keep showing the old team.
    object ReadOwn(string asker, Call call)
    {
        var team = book.Find(book.TeamOf(asker));
        return team == null && book.Player(asker) is not { Waiting.Count: > 0 }
            ? Result.Failure("user not found.")
            : new { result = "success", reason = "", member = Shown(asker, team) };
    }

    object Refuse(string asker, Call call)
    {
        var wanted = call.Read<Member>();
        // An unknown team and too low a rank get the same answer.
        if (book.Find(wanted.teamId) is not { } team || team.RankOf(asker) < Rank.CoLeader) return Result.Failure(NotAllowed);
        if (wanted.targetUserId is not { } id || !team.Waiting.Contains(id)) return Result.Failure("not awaiting user");
        members.Refuse(team, id);
        return Result.Success;
    }

    void Forget(string account)
    {
        if (book.Player(account) is not { } player) return;
        // The copy is needed because Refuse removes each team from player.Waiting, and a list
        // can't change while it is being looped over.
        foreach (var team in player.Waiting.ToArray().Select(book.Find).OfType<Team>()) members.Refuse(team, account);
        if (book.Find(player.Team) is { } own) Leave(own, account, isKicked: false);
        // Comes last, since withdrawing the requests and leaving the team still look the player up
        // in the book.
        book.Forget(account);
    }
}
