using System.Collections.Concurrent;
using Glintmoor.Engine;
using Glintmoor.Game.Boards;
using Glintmoor.Game.Boards.Elements;
using Glintmoor.Game.Boards.Engine;
using Glintmoor.Game.Data;
using Glintmoor.Game.Session.Play;

namespace Glintmoor.Levels;

/// <summary>How one game went that was played on until it was won, or beyond hope.</summary>
public sealed record PlayedGame
{
    /// <summary>The moves it took; 0 if it was never won.</summary>
    public int Needed { get; init; }

    /// <summary>The part of each goal that was open after so many moves, from 0 to 1.</summary>
    public required List<float[]> Open { get; init; }

    /// <summary>The cells on which something stood that was still asked for after so many moves, a bit for each.</summary>
    public required List<UInt128> Places { get; init; }

    /// <summary>Before each move, how many of the possible swaps would have brought something that was still asked for.</summary>
    public required List<int> Useful { get; init; }

    /// <summary>Whether a time bomb ended the game.</summary>
    public bool HasExploded { get; init; }
    public int Score { get; init; }

    /// <summary>After how many moves the first tap, case, lamp or mould went off, by kind.</summary>
    public required Dictionary<string, int> Awake { get; init; }

    /// <summary>When each move began, in ticks.</summary>
    public required List<int> Begun { get; init; }

    /// <summary>After how many moves the jewels had to be shuffled, each time.</summary>
    public required List<int> Shuffles { get; init; }
    public string Trouble { get; init; } = "";
}

/// <summary>Many games of one level. Those that are lost go on with more moves, so one series tells how often any number of moves would do.</summary>
public sealed class Series(string[] goals, int[] targets, PlayedGame[] games)
{
    /// <summary>The most moves of a game. A player who hasn't won by then never will.</summary>
    public const int Patience = 60;

    // Up to `few` useful things on a board are hardly any, up to `lastThings` open ones are
    // the last, and an end drags after `drag` moves without a useful swap.
    const int few = 2, lastThings = 3, drag = 3;

    const int ticksASecond = 60, longestGame = ticksASecond * 60 * 20;

    /// <summary>
    /// Plays a level many times. Each game only depends on the level and its seed. Without
    /// `withBonus` the scores are lower than those that players see.
    /// </summary>
    public static Series Play(
        Level.GameData level, int plays, int firstSeed = 1, bool withBonus = false,
        int cores = -1, int patience = Patience, bool isNewcomer = false)
    {
        var (board, games) = (DataBuilder.Encode(level), new PlayedGame[plays]);
        List<LevelGoal> goals = [];
        Parallel.For(0, plays, new ParallelOptions { MaxDegreeOfParallelism = cores }, i =>
        {
            var table = Table.Take();
            games[i] = table.Play(board, firstSeed + i, withBonus, patience, isNewcomer, out goals);
            table.GiveBack();
        });
        return new([.. goals.Select(g => g.Word)], [.. goals.Select(g => g.Target)], games);
    }

    // A world with a board, where one game follows the other.
    sealed class Table
    {
        static readonly ConcurrentBag<Table> free = [];

        readonly World world = new();
        readonly GameManager manager;
        readonly Solver eyes;
        bool over, won;
        int points;
        string trouble = "";

        Table()
        {
            using var inside = world.Enter();
            manager = BoardScene.Make();
            eyes = manager.solver;
            Log.Written += line => trouble = trouble.Length == 0 && line.Kind >= LogKind.Error ? $"{line.Text} {line.Stack}" : trouble;
            GorvRelay.OnGameOver += (isWin, _, score) => (over, won, points) = (true, isWin, score);
        }

        public static Table Take() => free.TryTake(out var table) ? table : new();
        public void GiveBack() => free.Add(this);

        // How many taps, cases, lamps and moulds are on the board, by kind. Each is gone once it has gone off.
        Dictionary<string, int> Sleepers() =>
            manager.Boards.Select(static b => Sleeper(b.PND)).OfType<string>().CountBy(static kind => kind).ToDictionary();

        UInt128 PlacesOf(LevelGoal[] goals)
        {
            UInt128 places = 0;
            foreach (var cell in manager.Boards)
                if (goals.Any(g => g.IsOn(cell))) places |= UInt128.One << (8 - cell.Y) * 9 + cell.X;
            return places;
        }

        public PlayedGame Play(byte[] board, int seed, bool withBonus, int patience, bool isNewcomer, out List<LevelGoal> goals)
        {
            using var inside = world.Enter();
            // A win scores at least what its first star asks for. Without stars it scores what it earned.
            var level = new Level(DataBuilder.Decode<Level.GameData>(board)) { scoreToReach = null };
            (over, won, trouble) = (false, false, "");
            world.Rules.Seed((ulong)seed);
            VoskTool.UseSeed = false;
            (manager.isSolverMode, manager.SolverPlaysBonus, world.IsWatched) = (true, withBonus, false);
            manager.solver = isNewcomer ? new Newcomer(manager, seed) : eyes;
            manager.Reset(level);
            manager.StartGame();
            var all = LevelGoals.Of(level);
            var open = new List<float[]>();
            var places = new List<UInt128>();
            var begun = new List<int>();
            var shuffles = new List<int>();
            var moves = 0;
            goals = all;
            var onlooker = new Onlooker(manager, manager.solver, all);
            manager.solver = onlooker;
            var (asleep, awake) = (Sleepers(), Sleepers().ToDictionary(static s => s.Key, static _ => int.MaxValue));
            void Look()
            {
                open.Add([.. all.Select(g => Math.Clamp(g.Remain() / (float)Math.Max(1, g.Target), 0, 1))]);
                places.Add(PlacesOf([.. all.Where(static g => !g.IsMet)]));
                if (asleep.Count == 0) return;
                var now = Sleepers();
                foreach (var (kind, count) in asleep)
                    if (now.GetValueOrDefault(kind) < count) awake[kind] = Math.Min(awake[kind], moves);
            }
            for (var tick = 0; tick < longestGame; tick++)
            {
                world.Tick();
                // Looks at the board whenever a new move has begun: what's open then is what the moves before have left.
                if (manager.State == GORV_GAMESTATE.PLAY)
                    for (; moves < manager.Moves; moves++, begun.Add(tick)) Look();
                while (shuffles.Count < manager.useSolverShuffleCount) shuffles.Add(moves);
                if (moves == 0 && shuffles.Count == 0 && manager.Score > 0 && trouble.Length == 0)
                    trouble = "It moves before the player does.";
                if (!over) continue;
                if (won || manager.GameoverReason != GAMEOVER_REASON.MOVE || manager.Moves >= patience) break;
                over = manager.SolverPlaysBonus = false;
                manager.AddExtraMoves(patience - manager.Moves);
                manager.ContinueGame();
            }
            if (!over) trouble = $"The game never ends: {manager.Pump.State}";
            Look();
            return new()
            {
                Needed = won ? Math.Max(1, moves) : 0,
                HasExploded = manager.GameoverReason == GAMEOVER_REASON.TIMEBOMB,
                Score = points,
                Trouble = trouble,
                Open = open, Places = places, Useful = onlooker.Useful,
                Begun = begun, Shuffles = shuffles, Awake = awake,
            };
        }
    }

    static string? Sleeper(PanelDefinition? panel) =>
        panel is BurstCakePanel or WaitingPanel or LampPanel ? panel.Kind.New!.Name : null;

    // ---- What it tells ----

    public string Trouble => games.FirstOrDefault(g => g.Trouble.Length > 0)?.Trouble ?? "";
    public double Shuffles(int moves) => games.Average(g => g.Shuffles.Count(s => s < moves));
    public int DeadStarts => games.Count(g => g.Shuffles.Contains(0));
    public double MovesLeft(int moves) => Won(moves).Select(g => moves - g.Needed).DefaultIfEmpty().Average();
    public double WinsWith(int moves) => (double)Won(moves).Length / games.Length;

    /// <summary>The fewest moves that come about as close as any to a share of wins.</summary>
    public int MovesFor(double wins)
    {
        const double about = .015;
        double Off(int moves) => Math.Abs(WinsWith(moves) - wins);
        var least = Enumerable.Range(1, Patience).Min(Off);
        return Enumerable.Range(1, Patience).First(moves => Off(moves) <= least + about);
    }

    /// <summary>The part of the games that more moves wouldn't have won either.</summary>
    public double Hopeless => (double)games.Count(g => g.Needed == 0 && !g.HasExploded) / games.Length;
    public double Exploded(int moves) => (double)games.Count(g => HasExploded(g, moves)) / games.Length;

    PlayedGame[] Won(int moves) => [.. games.Where(g => g.Needed > 0 && g.Needed <= moves)];
    PlayedGame[] Lost(int moves) => [.. games.Where(g => g.Needed == 0 || g.Needed > moves)];
    static bool HasExploded(PlayedGame game, int moves) => game.HasExploded && game.Open.Count <= moves + 1;
    static float[] OpenAfter(PlayedGame game, int moves) => game.Open[Math.Min(moves, game.Open.Count - 1)];

    /// <summary>How many of the lost games missed no goal by more than a fifth, or by a single thing: those make players try again.</summary>
    public double Close(int moves) => Lost(moves) is { Length: > 0 } lost
        ? (double)lost.Count(g => OpenAfter(g, moves).Index().All(o => o.Item <= Math.Max(.2f, 1.01f / targets[o.Index]))) / lost.Length
        : 1;

    /// <summary>Which goal was furthest from done, as shares of the lost games.</summary>
    public (string Goal, double Share)[] LostBy(int moves)
    {
        var lost = Lost(moves);
        return [.. goals.Select((goal, i) => (goal, lost.Length == 0 ? 0 : (double)lost.Count(g => Decides(g, moves, i)) / lost.Length))];
    }

    /// <summary>The part of the lost games that nothing but jewels decided.</summary>
    public double LostByJewels(int moves)
    {
        var lost = Lost(moves);
        if (lost.Length == 0) return 0;
        bool HangsOnMore(PlayedGame game) =>
            goals.Index().Any(goal => !goal.Item.StartsWith("jewels") && Decides(game, moves, goal.Index));
        return (double)lost.Count(g => !HasExploded(g, moves) && !HangsOnMore(g)) / lost.Length;
    }

    bool Decides(PlayedGame game, int moves, int goal)
    {
        if (HasExploded(game, moves)) return goals[goal] == "bombs";
        var open = OpenAfter(game, moves);
        return open[goal] > 0 && open[goal] >= open.Max();
    }

    // ---- Its pace ----

    /// <summary>
    /// How long players see nothing of what they do, in an average game: the part of the moves after which no goal's counter has moved,
    /// the longest row of such moves, and the moves that go to the last one or two things.
    /// </summary>
    public (double Still, double Row, double Leftovers) Pace(int moves)
    {
        var paces = games.Where(g => g.Open.Count > 1).Select(g => PaceOf(g, moves)).DefaultIfEmpty().ToArray();
        return (paces.Average(p => p.Still), paces.Average(p => p.Row), paces.Average(p => p.Leftovers));
    }

    (double Still, int Row, int Leftovers) PaceOf(PlayedGame game, int moves)
    {
        var (last, still, row, longest, leftovers) = (Math.Min(moves, game.Open.Count - 1), 0, 0, 0, 0);
        for (var move = 1; move <= last; move++)
        {
            var (before, after) = (game.Open[move - 1], game.Open[move]);
            row = before.SequenceEqual(after) ? row + 1 : 0;
            still += row > 0 ? 1 : 0;
            longest = Math.Max(longest, row);
            if (IsLeftover(before)) leftovers++;
        }
        return ((double)still / last, longest, leftovers);
    }

    // Whether only the last one or two things are open. Never true if the level asks for a handful in all.
    bool IsLeftover(float[] open) => Things(open) < Math.Min(2, targets.Sum() / 5) + .5;

    /// <summary>Moves that began with hardly anything on the board of what was asked for, though more of it was still to come.</summary>
    public double Few(int moves) => games.Average(g => Enumerable.Range(0, Played(g, moves)).Count(move => HasFew(g, move)));

    bool HasFew(PlayedGame game, int move) =>
        UInt128.PopCount(game.Places[move]) is var here && here <= few && (double)here + .5 < Things(game.Open[move]);

    /// <summary>The part of the games whose end drags: for `drag` moves in a row no swap brings one of the last things.</summary>
    public double Drags(int moves) => (double)games.Count(g => LongestDrag(g, Played(g, moves)) >= drag) / games.Length;

    int LongestDrag(PlayedGame game, int moves)
    {
        var (row, longest) = (0, 0);
        for (var move = 0; move < moves; move++)
        {
            row = game.Useful[move] == 0 && Things(game.Open[move]) < lastThings + .5 ? row + 1 : 0;
            longest = Math.Max(longest, row);
        }
        return longest;
    }

    static int Played(PlayedGame game, int moves) => Math.Min(moves, game.Open.Count - 1);

    // How many things are still asked for.
    double Things(float[] open) => open.Index().Sum(o => o.Item * targets[o.Index]);

    /// <summary>
    /// The part of the moves before which a player who overlooks every other swap finds none that brings anything. The
    /// last one or two things are always hard to reach, so the moves that go to them don't count.
    /// </summary>
    public double Stuck(int moves) => games
        .SelectMany(g => g.Useful.Take(moves).Where((_, move) => !IsLeftover(g.Open[move])))
        .Select(static useful => Math.Pow(.5, useful))
        .DefaultIfEmpty()
        .Average();

    /// <summary>The cell that was left in most of the lost games, and their part. If several cells were left in a game, each counts in part.</summary>
    public (int Row, int Column, double Share) Last(int moves)
    {
        var (shares, lost) = (new double[81], Lost(moves));
        foreach (var places in lost.Select(g => g.Places[Math.Min(moves, g.Places.Count - 1)]))
            for (var cell = 0; cell < shares.Length; cell++)
                if ((places >> cell & 1) == 1) shares[cell] += 1d / (int)UInt128.PopCount(places) / lost.Length;
        var last = shares.IndexOf(shares.Max());
        return (last / 9 + 1, last % 9 + 1, shares[last]);
    }

    /// <summary>How many seconds the board takes after a move before the next is possible.</summary>
    public double Wait(int moves) => games.SelectMany(g => Waits(g, moves)).DefaultIfEmpty().Average();

    static IEnumerable<double> Waits(PlayedGame game, int moves)
    {
        var begun = game.Begun.Take(moves);
        return begun.Zip(begun.Skip(1), static (one, next) => (double)(next - one) / ticksASecond);
    }

    /// <summary>For taps, cases, lamps and moulds: the part of the games in which none of that kind went off.</summary>
    public IEnumerable<(string Kind, double Share)> Asleep(int moves) =>
        games[0].Awake.Keys.Select(kind => (kind, (double)games.Count(g => g.Awake[kind] > moves) / games.Length));

    // ---- Stars ----

    int[] Scores(int moves) => [.. Won(moves).Select(g => g.Score).Order()];

    /// <summary>Of the wins, how many have two stars, and how many three.</summary>
    public (double Two, double Three) Stars(int moves, int[] needed)
    {
        var scores = Scores(moves);
        double With(int score) => scores.Length == 0 ? 0 : (double)scores.Count(s => s >= score) / scores.Length;
        return (With(needed[1]), With(needed[2]));
    }

    /// <summary>The scores that give the wished parts of all wins two and three stars. Every win has one. Null if the wins are too few or too alike.</summary>
    public int[]? StarsFor(int moves, (double Two, double Three) parts)
    {
        const int step = 100;
        var scores = Scores(moves);
        if (scores.Length < 10) return null;
        int At(double part) => scores[(int)((scores.Length - 1) * (1 - part))] / step * step;
        int[] stars = [Math.Max(step, At(1) / 2 / step * step), At(parts.Two), At(parts.Three)];
        return stars[0] < stars[1] && stars[1] < stars[2] ? stars : null;
    }
}
