using System.Reflection;
using Glintmoor.Services.People;

namespace Glintmoor.Services.Teams.Book;

/// <summary>All teams and their members. An invented team is computed from its number, and only stored once a player has to do with it.</summary>
public sealed class TeamBook
{
    // Numbers from here on belong to players' teams.
    const int FirstFounded = 1000;

    // How many members invented teams have at first. The row repeats after twenty teams.
    static readonly int[] sizes = [30, 25, 20, 15, 12, 11, 9, 8, 7, 6, 5, 5, 4, 3, 3, 2, 2, 2, 2, 2];

    readonly Store store;
    readonly Rivals rivals;
    readonly Func<DateTimeOffset> now;
    readonly Dice dice;
    readonly Lazy<Invented> beginning;

    // The invented teams as they were at first, and each invented player's first team.
    sealed record Invented(Team[] Teams, Dictionary<string, Team> ById, Dictionary<string, string> Homes);

    // The present team of an invented player who isn't in their first one any more.
    sealed class Move
    {
        public string Id { get; set; } = "";
        public string Team { get; set; } = "";
    }

    public TeamBook(Store store, Rivals rivals, Func<DateTimeOffset> now, ulong seed)
    {
        (this.store, this.rivals, this.now) = (store, rivals, now);
        dice = new Dice(seed + 77);
        beginning = new(Invent);
    }

    Engine.Table<Team> Kept => store.All<Team>("teams");
    Engine.Table<Player> Players => store.All<Player>("players");
    Engine.Table<Move> Moves => store.All<Move>("moves");

    public Dice Dice => dice;

    /// <summary>While `Company` carries out a plan, the time of the plan, in milliseconds. `Now` then gives it instead of the present.</summary>
    public long? Moment { get; set; }
    public long Now => Moment ?? now().ToUnixTimeMilliseconds();

    // ---- Invented teams ----

    public static string Text(string name)
    {
        using var reader = new StreamReader(Assembly.GetExecutingAssembly().GetManifestResourceStream(name)!);
        return reader.ReadToEnd();
    }

    Invented Invent()
    {
        var lines = Text("teams.txt")
            .Split('\n')
            .Where(static l => l.Contains('|'))
            .Select(static l => l.Split('|', StringSplitOptions.TrimEntries))
            .ToArray();
        // Most players are in a team with others from their country, but not all.
        var people = rivals.All
            .OrderBy(r => dice.Chance(r.Number, 1) < .75 ? Dice.Hash(r.Country) : dice.Bits(r.Number, 2))
            .ThenBy(r => dice.Bits(r.Number, 3))
            .ToArray();
        var groups = Enumerable.Range(0, lines.Length).OrderBy(n => dice.Bits(n, 4)).ToArray();
        var teams = new Team[lines.Length];
        var next = 0;
        foreach (var number in groups)
        {
            var members = people[next..(next += sizes[number % sizes.Length])];
            teams[number] = Make(number, lines[number], members);
        }
        var places = teams.SelectMany(static t => t.Members, static (team, member) => (member.Id, Team: team.Id));
        return new(teams, teams.ToDictionary(static t => t.Id), places.ToDictionary(static p => p.Id, static p => p.Team));
    }

    // The member who reaches new levels fastest leads. Large teams have co-leaders, too.
    Team Make(int number, string[] line, Rival[] members)
    {
        var begun = Rivals.Beginning.AddDays(1 + 60 * dice.Chance(number, 5)).ToUnixTimeMilliseconds();
        return new Team
        {
            Id = IdOf(number),
            Number = number,
            Name = line[0],
            IsClosed = line[1] != "open",
            RequiredLevel = int.Parse(line[2]),
            Description = line[3],
            Country = members.GroupBy(static m => m.Country).MaxBy(static g => g.Count())!.Key,
            Data = new() { ["badgeIndex"] = (dice.Bits(number, 6) % 95).ToString() },
            Created = begun,
            Changed = begun,
            Members = [.. members.OrderByDescending(static m => m.WinsPerDay * m.Progress).Select((m, place) => new Place
            {
                Id = m.Id,
                Since = begun,
                Rank = place == 0 ? Rank.Leader : place <= members.Length / 10 ? Rank.CoLeader : Rank.Member,
            })],
        };
    }

    // Ids are short enough to tell a friend.
    string IdOf(int number)
    {
        const string letters = "ABCDEFGHJKLMNPQRSTUVWXYZ23456789";
        var bits = dice.Bits(number, 7);
        return "T" + string.Concat(Enumerable.Range(0, 8).Select(i => letters[(int)(bits >> 5 * i & 31)]));
    }

    /// <summary>Whether the team refuses all strangers: it's closed, and its description says "family".</summary>
    public static bool IsFamily(Team team) => team.IsClosed && team.Description.Contains("family", StringComparison.OrdinalIgnoreCase);

    // ---- Looking up ----

    public Team? Find(string? id) => string.IsNullOrEmpty(id) ? null
        : Kept.FindById(id) is { } kept ? kept.Members.Count > 0 ? kept : null
        : beginning.Value.ById.GetValueOrDefault(id)?.Copy();

    public List<Team> All()
    {
        var kept = Kept.FindAll().ToDictionary(static t => t.Id);
        return [.. beginning.Value.Teams.Where(t => !kept.ContainsKey(t.Id)), .. kept.Values.Where(static t => t.Members.Count > 0)];
    }

    public void Keep(Team team)
    {
        team.Changed = Now;
        Kept.Upsert(team);
    }

    public Player? Player(string id) => IsInvented(id) ? null : Players.FindById(id);

    public void Keep(Player player)
    {
        player.Changed = Now;
        Players.Upsert(player);
    }

    public void Forget(string player) => Players.Delete(player);

    public Rival? Rival(string id) => rivals.Find(id);
    public bool IsInvented(string id) => rivals.Find(id) != null;
    public static bool IsFounded(Team team) => team.Number >= FirstFounded;
    public bool HasPlayers(Team team) => team.Members.Exists(m => !IsInvented(m.Id));

    /// <summary>The id of a player's team, invented or not; empty without one.</summary>
    public string TeamOf(string id) =>
        !IsInvented(id) ? Player(id)?.Team ?? "" : Moves.FindById(id)?.Team ?? beginning.Value.Homes.GetValueOrDefault(id, "");

    public string NameOf(string id) => rivals.Find(id)?.Name ?? Player(id)?.Name ?? "";
    public int LevelOf(string id, long at) =>
        rivals.Find(id) is { } rival ? rivals.Level(rival, DateTimeOffset.FromUnixTimeMilliseconds(at)) : Player(id)?.Level ?? 0;

    /// <summary>The sum of all members' levels.</summary>
    public int ScoreOf(Team team) => team.Members.Sum(m => LevelOf(m.Id, Now));

    /// <summary>
    /// Invented players who can join a team: first those without one, from this country
    /// before others, last those in founded teams that all players have left.
    /// </summary>
    public IEnumerable<Rival> Free(string country, int turn)
    {
        var moved = Moves.FindAll().ToDictionary(static m => m.Id, static m => m.Team);
        var left = Kept.Find(static t => t.Number >= FirstFounded).Where(t => !HasPlayers(t)).Select(static t => t.Id).ToHashSet();
        return rivals.All
            .Select(r => (Rival: r, Team: moved.GetValueOrDefault(r.Id, beginning.Value.Homes.GetValueOrDefault(r.Id, ""))))
            .Where(r => r.Team.Length == 0 || left.Contains(r.Team))
            .OrderBy(static r => r.Team.Length > 0)
            .ThenBy(r => !Countries.IsSame(country, r.Rival.Country) || dice.Chance(r.Rival.Number, 8) > .6)
            .ThenBy(r => dice.Bits(r.Rival.Number, 1000 + turn))
            .Select(static r => r.Rival);
    }

    // ---- Coming and going ----

    /// <summary>Raised when a member has left the team. Gives the member's id.</summary>
    public event Action<Team, string>? Left;

    /// <summary>Makes a new team. It's only stored when its first member enters.</summary>
    public Team Found(Action<Team> fill)
    {
        var number = FirstFounded + Kept.Count;
        while (Kept.FindById(IdOf(number)) != null || beginning.Value.ById.ContainsKey(IdOf(number))) number++;
        var team = new Team { Id = IdOf(number), Number = number, Created = Now };
        fill(team);
        return team;
    }

    /// <summary>Adds a member. An invented player leaves their old team first.</summary>
    public void Enter(Team team, string id, Rank rank = Rank.Member)
    {
        if (IsInvented(id) && Find(TeamOf(id)) is { } old && old.Find(id) != null) Leave(old, id);
        team.Waiting.Remove(id);
        team.Leaving.Remove(id);
        team.Members.Add(new Place { Id = id, Rank = rank, Since = Now });
        Keep(team);
        Settle(id, team.Id);
    }

    /// <summary>Removes a member. If the leader goes, the next in rank leads, and their id is returned. A team without members is gone.</summary>
    public string? Leave(Team team, string id, bool isKicked = false)
    {
        var place = team.Find(id)!;
        team.Members.Remove(place);
        if (isKicked) team.Barred.Add(id);
        if (!IsInvented(id)) team.Leaving.Add(id);
        Place? next = null;
        if (place.Rank == Rank.Leader && team.Members.Count > 0)
        {
            next = team.Members.OrderByDescending(static m => m.Rank).ThenBy(static m => m.Since).First();
            next.Rank = Rank.Leader;
        }
        Keep(team);
        Settle(id, "");
        Left?.Invoke(team, id);
        return next?.Id;
    }

    void Settle(string id, string team)
    {
        if (IsInvented(id)) Moves.Upsert(new Move { Id = id, Team = team });
        else if (Player(id) is { } player)
        {
            player.Team = team;
            Keep(player);
        }
    }
}
