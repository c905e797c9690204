/*
 * Serves the calls of the boat race, from joining it to confirming its prize. A handler takes the
 * account from the session, loads that player's `Racer`, lets `Regatta` work out the standing for
 * the current moment, and answers with it. A race goes through `Register`, repeated `Submit`,
 * `Prize` or `Unclaimed` once it's over, and then `Confirm`; until that last step it stays the
 * player's race and `Register` starts no other. Only `Register`, `Submit` and `Confirm` write to
 * the store, since the opponents' scores are computed from the clock.
 */
using System.Globalization;
using Glintmoor.Services.Accounts;
using Glintmoor.Services.People;
using Glintmoor.Services.Teams.Book;

namespace Glintmoor.Services.Rankings;

/// <summary>Timed races in small groups: the boat race. Each player meets four of the invented players, in one race after another.</summary>
public sealed class RankingService : IService
{
    const string Home = "/keldor", Rows = "rankings";

    // The prizes by place, in the order in which the game shows them.
    static readonly Dictionary<string, Dictionary<string, int>> prizes = new()
    {
        ["1"] = new() { ["coin"] = 60, ["rainbow"] = 1, ["ready_rainbow_timer"] = 15 },
        ["2"] = new() { ["coin"] = 40, ["ready_bombbreaker"] = 2 },
        ["3"] = new() { ["coin"] = 30, ["ready_linebreaker"] = 2 },
    };

    readonly Store store;
    readonly AccountService accounts;
    readonly Rivals rivals;
    readonly Func<DateTimeOffset> now;
    readonly Regatta regatta;
    readonly Draw draw;

    /// <summary>
    /// `score` is the player's total in the race, not a gain, so a report that arrives twice counts
    /// once.
    /// </summary>
    sealed record Asked(string? deviceId, string? rankingId, string? tier, string? name, int score);

    public RankingService(Store store, AccountService accounts, Rivals rivals, Func<DateTimeOffset> now)
    {
        this.store = store;
        this.accounts = accounts;
        this.rivals = rivals;
        this.now = now;
        regatta = new(rivals);
        draw = new(rivals);
        // Racers are stored under their account, so the same key removes the race data along with
        // the account.
        accounts.Deleted += account => All.Delete(account);
    }

    /// <summary>Finds the team of a player or rival, or null.</summary>
    public Func<string, TeamSign?> TeamOf { get; set; } = static _ => null;

    Engine.Table<Racer> All => store.All<Racer>("racers");

    public IEnumerable<(string, Answer)> Paths =>
    [
        // The session tells who the player is. Which of their devices it is doesn't matter.
        (Home + "/UpdateDeviceId", call => Asker(call) is not null ? Result.Success : null),
        (Home + "/GetRankings", call => new { result = "success", reason = "", rankings = Documents(Find(Asker(call))?.Race) }),
        (Home + "/GetRankingDocuments", Known), (Home + "/Register", Register), (Home + "/GetMyGroup", Group), (Home + "/Submit", Submit),
        (Home + "/ReceiveReward", Prize), (Home + "/GetReward", Unclaimed), (Home + "/Confirm", Confirm),
    ];

    string Asker(Call call) => accounts.Asker(call);

    /// <summary>
    /// Null for a player who has never registered. The present race is picked anew on each load, so
    /// handlers that only read needn't upsert the racer.
    /// </summary>
    Racer? Find(string account)
    {
        var racer = All.FindById(account);
        if (racer != null) racer.Race = Rounds.Present(racer.Race, racer.Waiting, now());
        return racer;
    }

    // The races as the game reads them. An unconfirmed one comes first, even after its season, and with its own end.
    IEnumerable<object> Documents(Race? race)
    {
        var current = Season.At(now());
        // An open race of an earlier season gives two documents, its own and the current season's.
        // One begun on a Thursday runs until the next Thursday, six days into the following
        // season. An open race of the current season gives only its own, and without an open race
        // only the current season is listed.
        if (race is { IsConfirmed: false }) yield return Document(new Season(race.Season), current, Regatta.LastEnd(race));
        if (race is not { IsConfirmed: false } || race.Season != current.Number) yield return Document(current, current, current.End);
    }

    // `season` is that of the race. Whether the player may join a race now is up to the present one.
    object Document(Season season, Season current, DateTimeOffset end) => new
    {
        rankingId = season.Ranking,
        seasonNumber = season.Number,
        rankingType = "race",
        rewardInfo = prizes,
        groupSizeInfo = new Dictionary<string, int> { ["1"] = Race.Opponents + 1 },
        tierClassificationInfo = Array.Empty<int>(),
        startTime = Text(season.Start),
        endTime = Text(end),
        lastTimeToJoin = Text(current.LastJoin),
        lastTimeToCreateTable = Text(current.LastJoin),
        metaData = new { goal = Race.Goal },
        isAlive = now() < end,
        isJoinable = now() < current.LastJoin,
    };

    /// <summary>
    /// The `Z` is a literal, so the time must be turned into UTC first. A `DateTime` such as
    /// `race.Begun` is converted implicitly on the way in, and would count as local time if its
    /// kind weren't UTC.
    /// </summary>
    static string Text(DateTimeOffset time) => time.UtcDateTime.ToString("yyyy-MM-dd'T'HH:mm:ss.fff'Z'", CultureInfo.InvariantCulture);

    // ---- How a race stands ----

    // The boats, the leader first: the game takes their order for the rank.
    Dictionary<string, object> Board(string account, Race race, Standing standing)
    {
        // The rank rests on the order of adding, which a `Dictionary` keeps in practice only while
        // nothing is removed from it.
        var rows = new Dictionary<string, object>();
        foreach (var boat in standing.Boats)
        {
            var id = boat.Rival ?? account;
            // Rival ids are derived from the seed of `Rivals`, so stored races find their
            // opponents only as long as that seed stays the same.
            var name = boat.Rival == null ? race.Name : rivals.Find(id)!.Name;
            var team = TeamOf(id);
            var about = new Dictionary<string, object> { ["laneNumber"] = boat.Lane };
            if (team != null)
                about["teamInfo"] = new { teamId = team.Id, teamName = team.Name, metaData = new { badgeIndex = team.Badge } };
            // The name loses its own bars, so the first bar in the key ends it. The id keeps boats
            // with equal names apart.
            rows[$"{name.Replace('|', ' ')}|{id}"] = new { userId = id, score = boat.Score, metaData = about };
        }
        return rows;
    }

    object Describe(string account, Race race, Standing standing) => new
    {
        _id = race.Id,
        rankingId = new Season(race.Season).Ranking,
        seasonNumber = race.Season,
        groupSize = Race.Opponents + 1,
        leaderboard = Board(account, race, standing),
        tier = 1,
        rewardInfo = prizes,
        createdAt = Text(race.Begun),
        updatedAt = Text(race.Scored),
        isOver = standing.IsOver,
        remainingTime = Left(race, standing),
    };

    /// <summary>
    /// Counts down to the limit of a week, even if the third arrival ends the race sooner. Two days
    /// after the start it gives 432000 seconds, and it can drop from there to 0 at once.
    /// </summary>
    int Left(Race race, Standing standing) => standing.IsOver ? 0 : (int)(Regatta.LastEnd(race) - now()).TotalSeconds;

    // `rows` is the name of the board in the answer: the game expects another one for each call.
    object Answer(string rows, string account, Race race, string result = "success")
    {
        // Board, group and `isOver` share one standing, so that they can't contradict each other
        // if the race ends during the call.
        var standing = regatta.Look(race, now());
        return new Dictionary<string, object>
        {
            ["result"] = result, ["reason"] = "", [rows] = Board(account, race, standing), ["group"] = Describe(account, race, standing),
            ["remainingTime"] = Left(race, standing), ["isOver"] = standing.IsOver,
        };
    }

    object Known(Call call)
    {
        var account = Asker(call);
        if (Find(account) is not { } racer) return Result.Failure("user not found");
        // A confirmed race counts as none: the answer is then a success with empty lists, while a
        // player without a stored racer gets a failure.
        var race = racer.Race is { IsConfirmed: false } open ? open : null;
        return new
        {
            result = "success", reason = "", rankings = race == null ? [] : Documents(race).Take(1),
            groups = race == null ? [] : new[] { Describe(account, race, regatta.Look(race, now())) }, serverTime = Text(now()),
        };
    }

    // ---- Racing ----

    (Racer Racer, Asked Asked) Read(Call call)
    {
        var account = Asker(call);
        var asked = call.Read<Asked>();
        if (string.IsNullOrEmpty(asked.deviceId) || string.IsNullOrEmpty(asked.rankingId)) throw new Refusal("invalid input");
        // The new racer exists only in memory. `Register` stores it once a race has begun; the
        // other callers turn it down because it has no race.
        return (Find(account) ?? new Racer { Id = account }, asked);
    }

    static bool IsIn(Race? race, string? ranking) => race != null && new Season(race.Season).Ranking == ranking;

    object Register(Call call)
    {
        var (racer, asked) = Read(call);
        // Also holds for a race that is over but not confirmed. Drawing a new one would replace
        // it, and its prize with it.
        if (racer.Race is { IsConfirmed: false } race) return Answer("rankingGroup", racer.Id, race, "In a group");
        var season = Season.At(now());
        if (asked.rankingId != season.Ranking) return Result.Failure("No Ranking Available");
        // Joining closes two hours before the season ends, on Friday at 10:00 UTC. A race begun
        // just before that still has its full week.
        if (now() >= season.LastJoin) return Result.Failure("Cannot register to this ranking");
        // `Begin` does more than return a race: it settles the luck of the previous one, counts
        // `Races` up and sets `racer.Race`. Call it once for each new race, and upsert afterwards
        // to keep all that.
        race = draw.Begin(racer, Shown(asked.name), now());
        All.Upsert(racer);
        return Answer("rankingGroup", racer.Id, race);
    }

    static string Shown(string? name) => name is { Length: > 0 } ? name[..Math.Min(name.Length, 30)] : "?";

    object Group(Call call)
    {
        var (racer, asked) = Read(call);
        return racer.Race is { IsConfirmed: false } race && IsIn(race, asked.rankingId)
            ? Answer("ranking", racer.Id, race)
            : Result.Failure("group not found");
    }

    object Submit(Call call)
    {
        var (racer, asked) = Read(call);
        if (racer.Race is not { IsConfirmed: false } race || !IsIn(race, asked.rankingId)) return Result.Failure("group not found");
        // `regatta.Score` caps the total at the goal and ignores one that is lower or comes after
        // the end. The difference is thus what really counted: with 13 stored and 18 reported, the
        // score becomes 15 and `Habits` notes 2.
        var before = race.Score;
        regatta.Score(race, asked.score, now());
        racer.Habits.Note(race.Score - before, now());
        // The name is taken over even if the score was ignored.
        race.Name = Shown(asked.name);
        All.Upsert(racer);
        return Answer(Rows, racer.Id, race);
    }

    // ---- Prizes ----

    // Tells what the player has won. The game may ask again until it calls `Confirm`.
    object Prize(Call call)
    {
        var (racer, asked) = Read(call);
        if (racer.Race is not { } race || !IsIn(race, asked.rankingId)) return Result.Failure("ranking not found");
        if (race.IsConfirmed) return Result.Failure("rewards have been claimed by the user");
        // After the end `Look` stays at the final moment, so asking later gives the same place and
        // prize.
        var standing = regatta.Look(race, now());
        if (!standing.IsOver) return Result.Failure("Ranking is still ongoing");
        // `HasPrize` implies a place from 1 to 3, for which `prizes` has a key.
        return standing.HasPrize
            ? new { result = "success", reason = "", reward = prizes[$"{standing.Place}"] }
            : new Result("success", "not ranked");
    }

    /// <summary>
    /// Needs no ranking id from the game, but returns the one that `Prize` and `Confirm` ask for. A
    /// race still under way reads as "not ranked", since `HasPrize` requires its end.
    /// </summary>
    object Unclaimed(Call call)
    {
        var race = Find(Asker(call))?.Race;
        var standing = race is { IsConfirmed: false } ? regatta.Look(race, now()) : null;
        return standing is { HasPrize: true }
            ? new
            {
                result = "success",
                reason = "",
                reward = prizes[$"{standing.Place}"],
                rankingIds = new[] { new Season(race!.Season).Ranking },
            }
            : new Result("success", "not ranked");
    }

    object Confirm(Call call)
    {
        var (racer, asked) = Read(call);
        // A race without a prize must be confirmed too, or `Register` would keep returning it. One
        // under way is refused, as confirming it would free the player to start another.
        if (racer.Race is not { IsConfirmed: false } race || !IsIn(race, asked.rankingId) || !regatta.Look(race, now()).IsOver)
            return Result.Failure("nothing to confirm");
        race.IsConfirmed = true;
        All.Upsert(racer);
        return Result.Success;
    }
}
