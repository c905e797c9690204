/*
 * Turns the limits below into complaints, one text for each breach, and yields nothing for a level
 * that passes. Read and ReadEpisode work on the texts alone and compare levels through `road`,
 * which maps level numbers to entries. Judge takes the figures of a Series that has already been
 * played, while FindBrief plays its own short games. All four are iterators, so files are read and
 * games run only while a caller enumerates the result.
 */
using Glintmoor.Game.Boards.Elements;
using System.Collections.Concurrent;

namespace Glintmoor.Levels;

/// <summary>What the levels of a theme must pass before players see them.</summary>
public sealed class Review
{
    const int longestAbsence = 60, showings = 8;
    /// <summary>
    /// `Memory` counts the level itself, so a level is compared with at most 99 before it.
    /// </summary>
    public const int Memory = 100, Episode = 20;
    /// <summary>
    /// These are shares from 0 to 1, but `mostShuffles` is an average count for each game.
    /// `decoration` is the share of losses below which a goal counts as deciding nothing.
    /// </summary>
    const double alike = .8, mostShuffles = .05, mostHopeless = .05, leastClose = .4, leastOfObstacles = .5, decoration = 1 / 12d;

    // Limits for a level's pace. Beyond them it felt like work to new players.
    const double mostStill = .5, longestStill = 4, mostLeftovers = 4, mostAsleep = .5, longestWait = 5;

    // Limits for moves with hardly anything useful on the board, for ends that drag, for
    // moves without a useful swap, and for losses that hang on a single cell.
    const double mostFew = 2, mostDrags = .2, mostStuck = .37, mostOnOneCell = .5;

    // A goal has to take more moves than this.
    const int leastOfGoal = 3;

    /// <summary>A level, with what is needed to compare it with others.</summary>
    public sealed class Entry(LevelText text)
    {
        public LevelText Text => text;
        /// <summary>
        /// Face and Kinds are worked out once from the board, so a board that changes later needs a
        /// new Entry.
        /// </summary>
        public LevelFace Face { get; } = new(text.Board);
        public IReadOnlySet<string> Kinds { get; } = LevelKinds.In(text.Board);
    }

    readonly ConcurrentDictionary<int, Entry> road = new();

    public Review(IReadOnlyList<LevelText> levels)
    {
        // If two texts have the same number, the later one replaces the earlier.
        foreach (var text in levels) road[text.Number] = new(text);
    }

    public Entry? this[int number]
    {
        // A number without a level gives null.
        get => road.GetValueOrDefault(number);
        set => road[number] = value!;
    }

    // ---- What can be read ----

    /// <summary>Finds faults that show without playing, as if the level already had the place that `wish` is for.</summary>
    public IEnumerable<string> Read(Wish wish, Entry level)
    {
        var (text, number) = (level.Text, wish.Number);
        foreach (var kind in LevelKinds.All.Where(k => wish.IsOnRoad && k.From > number && level.Kinds.Contains(k.Name)))
            yield return $"{kind.Name} are new in level {kind.From}";
        // Stones may stand beside the one permitted kind. Of several other kinds, just the first
        // is named.
        if (wish.Only is { } only && level.Kinds.FirstOrDefault(k => k != only && k != "stones") is { } other)
            yield return $"{other} have no place among {only}";
        if (text.Board.isSuperHardLevel != wish.IsSuperHard || text.Board.isHardLevel != wish.IsHard)
            yield return wish.IsSuperHard ? "it has to be superhard" : wish.IsHard ? "it has to be hard" : "it can't be hard";
        if ((number >= Wish.FirstTreated || !wish.IsOnRoad) && (text.Name.Length == 0 || text.Idea.Length == 0))
            yield return "its first two lines are its name and its idea";
        // Without a match FirstOrDefault gives an empty pair with key 0, which `> 0` rejects.
        if (text.Name.Length > 0 && road.FirstOrDefault(r => r.Key != number && r.Value.Text.Name == text.Name).Key is > 0 and var namesake)
            yield return $"level {namesake} has its name";
        // `&&` binds tighter than `||`, so a free wish escapes the lower limit but not the upper
        // one.
        if (text.Board.allowedMoves < wish.FewestMoves && !wish.IsFree || text.Board.allowedMoves > wish.MostMoves)
            yield return $"{text.Board.allowedMoves} moves aren't {wish.FewestMoves} to {wish.MostMoves}";
        if (!wish.IsFree && text.Goals.FirstOrDefault() == "jewels") yield return "an obstacle has to give the first goal";
        if (wish.IsFirst || wish.IsOnRoad && number <= 20) yield break;
        // Level 150 is compared with 51 to 149, and level 5 with 1 to 4. The clamp keeps the count
        // at 0 or more for numbers below 1, where Range would otherwise throw.
        foreach (var before in Enumerable.Range(Math.Max(1, number - Memory + 1), Math.Clamp(number, 1, Memory) - 1))
        {
            if (!road.TryGetValue(before, out var earlier)) continue;
            if (level.Face.HasOutlineOf(earlier.Face)) yield return $"it has the outline of level {before}";
            else if (level.Face.Likeness(earlier.Face) > alike) yield return $"it looks like level {before}";
        }
    }

    /// <summary>What holds for the twenty levels of an episode together.</summary>
    public IEnumerable<string> ReadEpisode(int first)
    {
        // A number that isn't on the road counts as a level without the kind.
        bool Has(int number, Novelty kind) => road.TryGetValue(number, out var level) && level.Kinds.Contains(kind.Name);
        if (first < Wish.FirstTreated) yield break;
        if (LevelKinds.NewIn(first) is { } newest)
        {
            var shown = Enumerable.Range(first, Episode).Count(n => Has(n, newest));
            if (shown < showings) yield return $"{newest.Name} are in {shown} levels, not {showings}";
        }
        // The span ends with this episode and reaches back 40 levels before it: for `first` = 101
        // it is 61 to 120.
        var lately = Enumerable.Range(first + Episode - longestAbsence, longestAbsence);
        foreach (var kind in LevelKinds.All.Where(k => k.From < first))
            if (!lately.Any(n => Has(n, kind))) yield return $"{kind.Name} didn't come for {longestAbsence} levels";
    }

    // ---- What only games tell ----

    public static IEnumerable<string> Judge(Wish wish, Series series, int moves)
    {
        if (series.Trouble.Length > 0) yield return series.Trouble;
        // A dead start is a game whose jewels were shuffled before its first move.
        if (series.DeadStarts > 0) yield return "it starts without a possible move";
        // This share doesn't depend on `moves`: it counts games that weren't won even with the
        // extra moves, leaving out those that a bomb ended.
        if (series.Hopeless > mostHopeless) yield return $"{series.Hopeless:P0} can't be won";
        if (series.Shuffles(moves) is var shuffles && shuffles > mostShuffles) yield return $"{shuffles:F2} shuffles a game";
        if (wish.HasPace || !wish.IsOnRoad)
        {
            // `few` is the average number of such moves in a game, not a share of them.
            if (series.Few(moves) is var few && few > mostFew)
                yield return $"{few:F2} moves begin with hardly anything on the board of what's needed";
            if (series.Stuck(moves) is var stuck && stuck > mostStuck) yield return $"{stuck:P0} of the moves find no useful swap";
        }
        if (wish.IsBrisk && series.Drags(moves) is var drags && drags > mostDrags) yield return $"the end drags in {drags:P0} of the games";
        var (still, row, leftovers) = series.Pace(moves);
        if (wish.IsOnRoad && wish.IsBrisk && row > longestStill) yield return $"the counters stand still for {row:F1} moves";
        if (wish.HasPace)
        {
            if (still > mostStill) yield return $"no counter moves after {still:P0} of the moves";
            if (leftovers > mostLeftovers) yield return $"{leftovers:F1} moves go to the last one or two things";
            if (series.Wait(moves) is var wait && wait > longestWait) yield return $"players wait {wait:F1} seconds for their next move";
            foreach (var (kind, share) in series.Asleep(moves))
                if (share > mostAsleep) yield return $"{kind} sleep through {share:P0} of the games";
        }
        // What follows looks at lost games, and a free wish isn't held to that.
        if (wish.IsFree) yield break;
        // A loss with several cells left splits its weight among them. If 6 of 10 losses leave
        // just this cell, its share is .6 and is reported; if each of the 6 leaves two cells, it
        // gets .3 from them.
        if (series.Last(moves) is var last && last.Share > mostOnOneCell)
            yield return $"{last.Share:P0} of the losses hang on row {last.Row}, column {last.Column}";
        if (series.Close(moves) < leastClose) yield return $"only {series.Close(moves):P0} of the losses are close";
        var lost = series.LostBy(moves);
        // Counts losses in which no other goal was as far from done as the furthest one. A tie
        // between jewels and an obstacle therefore goes to the obstacle.
        if (series.LostByJewels(moves) is var jewels && jewels > 1 - leastOfObstacles)
            yield return $"jewels decide {jewels:P0} of the losses";
        // With 48 losses, a goal that decides 3 has .0625 and is reported, while 5 give .104 and
        // pass. Tied goals each count, so the shares can add up to more than 1.
        foreach (var (goal, share) in lost)
            if (!goal.StartsWith("jewels") && share < decoration) yield return $"{goal} decide {share:P0}";
        // It's enough if one of the jewel goals reaches the limit. Any comes first because Max
        // throws on an empty sequence.
        if (lost.Any(g => g.Goal.StartsWith("jewels")) && lost.Where(g => g.Goal.StartsWith("jewels")).Max(g => g.Share) < decoration)
            yield return "jewels decide nothing";
    }

    /// <summary>Finds goals that a player who only plays for them reaches in `leastOfGoal` moves.</summary>
    public static IEnumerable<string> FindBrief(LevelText level, int plays, int seed)
    {
        // With a single goal there is nothing to take away, so the level isn't tried.
        if (!level.Wish.HasPace || level.Goals.Distinct().Count() < 2) yield break;
        var text = File.ReadAllLines(level.File);
        foreach (var goal in level.Goals.Distinct().Where(g => g != "jewels"))
        {
            // Matches lines whose first word is `goal` and whose second names another goal. The
            // rest of the text stays, so the board is the same.
            bool IsOther(string line) =>
                line.Split((char[]?)null, StringSplitOptions.RemoveEmptyEntries) is ["goal", var other, ..] && other != goal;
            var alone = LevelText.Read(level.File, [.. text.Where(line => !IsOther(line))]).Board;
            alone.allowedMoves = leastOfGoal;
            // Patience equals the allowed moves, so lost games get no extra ones. Of 100 plays, 51
            // wins are reported and 50 aren't.
            if (Series.Play(alone, plays, seed, patience: leastOfGoal).WinsWith(leastOfGoal) > .5)
                yield return $"{goal} are over after {leastOfGoal} moves";
        }
    }
}
