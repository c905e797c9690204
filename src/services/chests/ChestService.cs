/*
 * Keeps one chest per team and week, which is begun when it is first asked for and not by a timer.
 * Requests from members pass through `Read`, which checks the session, the event and the team,
 * finds or begins the chest and has `filling` bring it up to the present; only then do the
 * handlers look at its opened boxes or places. State lies in two tables: a chest holds its helpers
 * with their trophies and what they took, and a giver lists the chests a player has helped with.
 * Goals and level of a new chest follow from how the team's last one went.
 */
using System.Globalization;
using Glintmoor.Services.Accounts;
using Glintmoor.Services.People;
using Glintmoor.Services.Teams.Book;

namespace Glintmoor.Services.Chests;

/// <summary>The team chest: all that its members win fills it, and each who has helped may open its boxes.</summary>
public sealed class ChestService : IService
{
    const string Home = "/vantlechest/events", NoEvent = "event not found", NoTeam = "event team not found";
    const string NoReward = "invalid input: reward";
    const int MostAtOnce = 1000;

    // Trophies a day: assumed of a player about whom nothing is known, and more than anybody can win.
    const double Unknown = 5, Fastest = 250;

    readonly Store store;
    readonly AccountService accounts;
    readonly Rivals rivals;
    readonly TeamBook book;
    readonly Func<DateTimeOffset> now;
    readonly Filling filling;

    sealed record Asked(string? eventId, string? teamId, int point, string? reward, string? ranking);

    public ChestService(Store store, AccountService accounts, Rivals rivals, TeamBook book, Func<DateTimeOffset> now)
    {
        this.store = store;
        this.accounts = accounts;
        this.rivals = rivals;
        this.book = book;
        this.now = now;
        filling = new(rivals);
        // Only the player's own list goes. The chests keep their helper entry, so a team's total
        // doesn't sink when an account is deleted.
        accounts.Deleted += account => Givers.Delete(account);
        book.Left += OnLeft;
    }

    /// <summary>Called before each answer: lets invented players join and leave teams up to now.</summary>
    public Action Advance { get; set; } = static () => { };

    /// <summary>
    /// A chest's key is made of week and team, so a team can't have two in one week. A giver's key
    /// is the account.
    /// </summary>
    Engine.Table<TeamChest> Chests => store.All<TeamChest>("chests");
    Engine.Table<Giver> Givers => store.All<Giver>("givers");
    TeamChest? Find(string id) => Chests.FindById(id);
    long Now => Filling.Ms(now());

    /// <summary>
    /// `completeEvent` changes nothing: it only checks the session, since `Asker` throws if the key
    /// is bad.
    /// </summary>
    public IEnumerable<(string, Answer)> Paths =>
    [
        (Home + "/getOngoing", Ongoing),
        (Home + "/member/clickBadge", Look),
        (Home + "/member/updatePoint", Give),
        (Home + "/member/getReward", TakeBox),
        (Home + "/member/getContributionReward", TakePrize),
        (Home + "/member/completeEvent", call => accounts.Asker(call) is not null ? Result.Success : null),
    ];

    // ---- Which chest it is ----

    // Tells which chest the game shows: this week's, or an ended one from which the player can still take something.
    object Ongoing(Call call)
    {
        var asker = accounts.Asker(call);
        Advance();
        // An ended chest goes before the present one, so the game returns to this week's only when
        // nothing is left to take.
        var week = Waiting(asker) ?? Week.At(now());
        return new
        {
            result = "success",
            reason = "",
            unrewarded = Array.Empty<object>(),
            events = new
            {
                chest = new
                {
                    _id = week.Id,
                    type = "chest",
                    startTime = Text(week.Start),
                    endTime = Text(week.End),
                    lastJoinTime = Text(week.End),
                    isAlive = now() < week.End,
                    updatedAt = Text(week.Start),
                    createdAt = Text(week.Start),
                    downgradeTier = 1,
                },
            },
        };
    }

    /// <summary>
    /// Finds the oldest ended chest of the player's present team that still holds something for
    /// them. Chests of teams they have left are passed over, as `Read` would refuse them anyway.
    /// </summary>
    Week? Waiting(string asker)
    {
        if (book.Find(book.TeamOf(asker)) is not { } team || Givers.FindById(asker) is not { } giver) return null;
        var current = Week.At(now()).Number;
        var ended = giver.Chests.Select(Find).OfType<TeamChest>().Where(c => c.Team == team.Id && c.Week < current);
        foreach (var chest in ended.OrderBy(static c => c.Week))
        {
            // Must come before `Opened` and `IsFull` are read, since boxes may have been reached
            // since the chest was last stored.
            filling.Look(chest, Now);
            if (chest.Find(asker) is not { Trophies: > 0 } own) continue;
            // Comparing counts is enough because `TakeBox` adds only opened boxes, and each only
            // once: with two opened and one taken, one is left.
            var hasBox = CanOpen(giver, chest) && own.Taken.Count < chest.Opened.Count;
            if (hasBox || !own.IsRewarded && Prize(chest, team, asker) != null) return new(chest.Week);
        }
        return null;
    }

    /// <summary>
    /// The invariant culture keeps the calendar and separators the same on machines with other
    /// regional settings.
    /// </summary>
    static string Text(DateTimeOffset time) => time.UtcDateTime.ToString("yyyy-MM-dd'T'HH:mm:ss.fff'Z'", CultureInfo.InvariantCulture);
    static string Text(long time) => Text(DateTimeOffset.FromUnixTimeMilliseconds(time));

    // False if the player has opened a box of another team's chest in the same week.
    bool CanOpen(Giver giver, TeamChest chest) => !Elsewhere(giver, chest).Any(c => c.Find(giver.Id) is { Taken.Count: > 0 });

    /// <summary>
    /// Ids whose chest is no longer stored are dropped by `OfType`, and a player without a giver
    /// entry yields nothing.
    /// </summary>
    IEnumerable<TeamChest> Elsewhere(Giver? giver, TeamChest chest) =>
        (giver?.Chests ?? []).Select(Find).OfType<TeamChest>().Where(c => c.Week == chest.Week && c.Team != chest.Team);

    // ---- The team's chest ----

    sealed record Question(string Asker, Asked Asked, Team Team, TeamChest Chest);

    /// <summary>
    /// Common start of the member requests. It throws a `Refusal` rather than returning a failure,
    /// so the handlers can rely on a valid team and an up-to-date chest.
    /// </summary>
    Question Read(Call call)
    {
        var (asker, asked) = (accounts.Asker(call), call.Read<Asked>());
        if (string.IsNullOrWhiteSpace(asked.eventId)) throw new Refusal("invalid input: eventId");
        if (string.IsNullOrWhiteSpace(asked.teamId)) throw new Refusal("invalid input: teamId");
        // Has to precede the look at the team, whose members may change by it.
        Advance();
        if (Week.Find(asked.eventId) is not { } week || week.Start > now()) throw new Refusal(NoEvent);
        if (book.TeamOf(asker) != asked.teamId || book.Find(asked.teamId) is not { } team) throw new Refusal(NoTeam);
        // Only the present week's chest is begun on demand. For an earlier week without a stored
        // chest the event counts as not found.
        var chest = Find(TeamChest.IdOf(week, team.Id)) ?? (week == Week.At(now()) ? Begin(week, team) : throw new Refusal(NoEvent));
        filling.Look(chest, Now);
        return new(asker, asked, team, chest);
    }

    // Begins a team's chest with its present members. Invented players who join later only help with the next one.
    TeamChest Begin(Week week, Team team)
    {
        var last = Chests.Find(c => c.Team == team.Id).MaxBy(static c => c.Week);
        // The last chest may not have been looked at since its week ended, and both its debt and
        // its level below depend on whether it was filled.
        if (last != null) filling.Look(last, Now);
        // A running balance of chests the team should have filled, kept within -2 and 2. From a
        // balance of 0, an unfilled chest leaves `Goals.FullOfAll`, and a full one leaves that
        // less 1.
        var owed = last == null ? 0 : Math.Clamp(last.Owed + Goals.FullOfAll - (last.IsFull ? 1 : 0), -2, 2);
        // `Seen` starts at the beginning of the week even if the chest is first asked for days
        // later. A full chest of level 3 is followed by level 4, an unfilled one by level 2;
        // without a last chest, founded teams start at 1 and others between 1 and 4.
        var chest = new TeamChest
        {
            Id = TeamChest.IdOf(week, team.Id),
            Week = week.Number,
            Team = team.Id,
            Seen = Filling.Ms(week.Start),
            Owed = owed,
            Level = last == null
                ? TeamBook.IsFounded(team) ? 1 : 1 + (int)(book.Dice.Bits(team.Number, 40) % 4)
                : Math.Clamp(last.Level + (last.IsFull ? 1 : -1), 1, TeamChest.Levels),
            Helpers = [.. team.Members.Select(m => Joined(m, week))],
        };
        // Counts real members only; what the invented ones bring comes from `filling.Total` below.
        var pace = team.Members.Where(m => !book.IsInvented(m.Id)).Sum(m => Pace(m.Id));
        // The chest of the week in which the team was founded doesn't count as failed, since that week wasn't whole.
        var failed = last is { IsFull: false } && team.Members.Exists(m => m.Since <= Filling.Ms(new Week(last.Week).Start))
            ? last.Goals[^1]
            : int.MaxValue;
        // The goals come after the chest is made because the function passed here needs it with
        // its helpers. The dice are seeded by the chest's id, so the same chest gives the same
        // seed.
        chest.Goals = Goals.For(week, now(), at => filling.Total(chest, Filling.Ms(at)), pace, owed, Dice.Mix(Dice.Hash(chest.Id)), failed);
        // A chest that was first asked for after its end isn't stored, so it never counts against the team.
        if (now() < week.End) Chests.Upsert(chest);
        return chest;
    }

    Helper Joined(Place member, Week week)
    {
        // For an invented player, wins are counted from the later of joining and the start of the
        // week, so `From` is their count at that moment. Real players have 0, as their trophies
        // are reported through `Give`.
        var since = Math.Max(member.Since, Filling.Ms(week.Start));
        return new Helper
        {
            Id = member.Id,
            Updated = since,
            From = rivals.Find(member.Id) is { } rival ? rivals.NewWins(rival, DateTimeOffset.FromUnixTimeMilliseconds(since)) : 0,
        };
    }

    // A player's trophies a day in their last chests, up to the moment at which each was full.
    double Pace(string player)
    {
        // For example, 90 trophies in 3 days and 60 in 7 make 150 / 10 = 15 a day.
        var (trophies, days) = (0, 0.0);
        foreach (var chest in (Givers.FindById(player)?.Chests ?? []).Select(Find).OfType<TeamChest>().TakeLast(4))
        {
            trophies += chest.Find(player)?.Trophies ?? 0;
            // At least one day, so that a chest filled within hours neither inflates the pace nor
            // divides by zero.
            days += Math.Max(1, (Filling.End(chest) - Filling.Ms(new Week(chest.Week).Start)) / 86_400_000.0);
        }
        return days > 0 ? Math.Clamp(trophies / days, 1, Fastest) : Unknown;
    }

    /// <summary>
    /// Concerns invented players only: their wins go on after they leave, so `Until` records the
    /// count at which they stop helping. The chest is brought up to the same moment first.
    /// </summary>
    void OnLeft(Team team, string id)
    {
        if (Chests.FindById(TeamChest.IdOf(Week.At(now()), team.Id)) is not { } chest) return;
        if (chest.Find(id) is not { } helper || rivals.Find(id) is not { } rival) return;
        filling.Look(chest, book.Now);
        helper.Until = rivals.NewWins(rival, DateTimeOffset.FromUnixTimeMilliseconds(book.Now));
        Chests.Upsert(chest);
    }

    // ---- How it stands ----

    // The boxes from first to last: the game takes their order for that of the goals.
    Dictionary<string, object> BoxesOf(TeamChest chest, Helper? own) =>
        Enumerable.Range(0, TeamChest.Boxes).ToDictionary(static i => $"box{i + 1}", i => (object)new
        {
            // `Opened` holds a time for each opened box in order, so with two entries `box1` and
            // `box2` are open and `box3` isn't. Without `own`, no box shows as taken.
            item = ChestPrizes.Box(i, chest.Level),
            goal = chest.Goals[i],
            opened = i < chest.Opened.Count,
            openedTime = i < chest.Opened.Count ? Text(chest.Opened[i]) : null,
            rewarded = own?.Taken.Contains(i) == true,
        });

    // False if the chest wasn't filled in time. Then there are no prizes for places.
    bool CanBeFull(TeamChest chest) => chest.IsFull || now() < new Week(chest.Week).End;

    // The player's place if it brings a prize, else null. Places are only settled once the chest is full.
    int? Prize(TeamChest chest, Team team, string asker)
    {
        if (!chest.IsFull) return null;
        // The index counts from 0 and the place from 1: index 9 is place 10, the last with a
        // prize. A player who isn't found, or has no trophies, gets null.
        var shares = filling.Shares(chest, team, Now);
        return Array.FindIndex(shares, s => s.Id == asker && s.Trophies > 0) is var place and >= 0 && place < ChestPrizes.Places
            ? place + 1
            : null;
    }

    object Look(Call call)
    {
        var (asker, _, team, chest) = Read(call);
        var (own, giver, level) = (chest.Find(asker), Givers.FindById(asker), $"{chest.Level}");
        var mine = new Dictionary<string, object> { [team.Id] = new Dictionary<string, object> { [level] = BoxesOf(chest, own) } };
        // Chests of other teams in the same week are shown too, as a box taken there bars the
        // player from this one.
        foreach (var other in Elsewhere(giver, chest))
            mine[other.Team] = new Dictionary<string, object> { [$"{other.Level}"] = BoxesOf(other, other.Find(asker)) };
        var prizes = new Dictionary<string, object>();
        if (Prize(chest, team, asker) is { } place)
            prizes[$"{place}"] = new { item = ChestPrizes.Place(place), goal = 0, opened = true, rewarded = own!.IsRewarded };
        // The points stop at the chest's end, however late the question comes. The team's own
        // `rewardInfo` carries no player's takings; those are in `myrewardInfo`.
        return new
        {
            result = "success",
            reason = "",
            myrewardInfo = mine,
            myContributionRewardInfo = prizes,
            team = new
            {
                teamId = team.Id,
                name = team.Name,
                point = filling.Total(chest, Math.Min(Now, Filling.End(chest))),
                rewardInfo = new Dictionary<string, object> { [level] = BoxesOf(chest, null) },
                contributionRewardInfo = Enumerable.Range(1, CanBeFull(chest) ? ChestPrizes.Places : 0)
                    .ToDictionary(static p => $"{p}", static p => new { item = ChestPrizes.Place(p) }),
                metaData = new { badgeIndex = team.Data.GetValueOrDefault("badgeIndex", "0") },
                createdAt = Text(new Week(chest.Week).Start),
                updatedAt = Text(chest.Seen),
            },
            members = filling.Shares(chest, team, Now).Select(s => new
            {
                userId = s.Id,
                name = book.NameOf(s.Id) is { Length: > 0 } name ? name : "?",
                point = s.Trophies,
                pointUpdatedAt = Text(s.Since),
                metaData = new { },
            }),
        };
    }

    // ---- What players do ----

    object Give(Call call)
    {
        var (asker, asked, _, chest) = Read(call);
        if (asked.point is < 0 or > MostAtOnce) return Result.Failure("invalid input: point");
        // Trophies that come too late are accepted but not counted, so the game sees no error.
        if (chest.IsFull || now() >= new Week(chest.Week).End) return Result.Success;
        // A real player who joined after the chest was begun gets their entry here, with their
        // first report.
        if (chest.Find(asker) is not { } own) chest.Helpers.Add(own = new Helper { Id = asker });
        (own.Trophies, own.Updated) = (own.Trophies + asked.point, Now);
        // `Read` looked before these trophies were added. Without a second look, a goal they reach
        // would go unnoticed until the next request.
        filling.Look(chest, Now);
        Chests.Upsert(chest);
        var giver = Givers.FindById(asker) ?? new Giver { Id = asker };
        if (giver.Chests.Contains(chest.Id)) return Result.Success;
        giver.Chests.Add(chest.Id);
        // Drops the oldest chest, after which `Waiting`, `Elsewhere` and `Pace` no longer see it
        // for this player.
        if (giver.Chests.Count > Giver.Remembered) giver.Chests.RemoveAt(0);
        Givers.Upsert(giver);
        return Result.Success;
    }

    object TakeBox(Call call)
    {
        var (asker, asked, _, chest) = Read(call);
        // An unknown or missing name gives -1. `box2` gives 1, which needs at least two opened
        // boxes.
        var box = Array.IndexOf(["box1", "box2", "box3"], asked.reward);
        if (box < 0 || box >= chest.Opened.Count) return Result.Failure(NoReward);
        if (chest.Find(asker) is not { Trophies: > 0 } own || own.Taken.Contains(box)) return Result.Failure(NoReward);
        if (Givers.FindById(asker) is not { } giver || !CanOpen(giver, chest)) return Result.Failure(NoReward);
        own.Taken.Add(box);
        Chests.Upsert(chest);
        return Result.Success;
    }

    object TakePrize(Call call)
    {
        var (asker, asked, team, chest) = Read(call);
        // The game must name the very place computed here, so a claim for another place fails, as
        // does a second claim for the same chest.
        if (Prize(chest, team, asker) is not { } place || asked.ranking != $"{place}" || chest.Find(asker) is not { IsRewarded: false } own)
            return Result.Failure("invalid input: ranking");
        own.IsRewarded = true;
        Chests.Upsert(chest);
        return Result.Success;
    }
}
