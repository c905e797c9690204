using Glintmoor.Game.Boards.Elements;
using Glintmoor.Game.Boards.Engine;
using Glintmoor.Game.Data;

namespace Glintmoor.Levels;

/// <summary>Finds what makes a board unplayable, whether a designer or a tool has made it.</summary>
public static class LevelChecks
{
    const int Cells = 81, GoalSlots = 4;

    public static IEnumerable<LevelProblem> Find(Level.GameData level)
    {
        var broken = Sizes(level).ToList();
        return broken.Count > 0 ? broken : [
            .. Numbers(level),
            .. KindsOn(level),
            .. Wholes(level),
            .. Portals(level),
            .. Belts(level),
            .. Switches(level),
            .. DryCells(level),
            .. Goals(level),
        ];
    }

    public static bool HasFloor(Level.GameData level, int cell) => Kinds.Panel(level.panels![cell]) is { HoldsPiece: true };

    static bool IsPassed(Level.GameData level, int cell) => Kinds.Panel(level.panels![cell]) is { IsPassed: true };

    static IEnumerable<LevelProblem> Sizes(Level.GameData level)
    {
        foreach (var (name, length) in new (string, int?)[]
        {
            ("panels", level.panels?.Length ?? 0),
            ("panels", level.strengths?.Length ?? 0), ("stones", level.backlayers?.Length ?? 0), ("pieces", level.pieces?.Length ?? 0),
            ("pieces", level.colors?.Length ?? 0), ("panels", level.panelInfos?.Length ?? 0), ("belts", level.conveyorInfos?.Length ?? 0),
            ("pieces", level.startPieces?.Length), ("pieces", level.fallBackTime?.Length),
            ("portals", level.portalTypes?.Length), ("portals", level.portalIndices?.Length), ("scrolls", level.magicScrollInfos?.Length),
        })
            if (length is not null and not Cells) yield return new($"The {name} have {length} cells, not {Cells}.", name);
    }

    static IEnumerable<LevelProblem> Numbers(Level.GameData level)
    {
        if (level.allowedMoves < 1) yield return new("The level has no moves.", "moves");
        if (level.scoreToReach is not [> 0 and var one, var two, var three] || one >= two || two >= three)
            yield return new("A level has three scores for its stars, each above the last.", "stars");
        if (level.normalProbability is { } weights && AreTooAlike(weights))
            yield return new("Too few colours, or too much of one: the board would hardly come to rest.", "colors");
        if (level.panels!.Contains(PanelIds.MixedFunnel) && IsRestless(level.specificBlockGenerate ?? []))
            yield return new(
                "At least half of what a 'mix' funnel makes has to be jewels ('mix . 3 key 1'), else the board may never come to rest.",
                "mix");
        if (!Enumerable.Range(0, 9).Any(x => IsFed(level, x))) yield return new("No column lets new jewels in.", "columns");
        foreach (var (header, brings) in new[]
        {
            ("spawn bombs", level.moveBombEnable),
            ("mix", level.specificBlockGenerate?.Where(static (kind, i) => i % 2 == 0 && kind == PieceIds.TimeBomb).Any() == true),
            ("tree", level.blockSpreaderGeneratePiece == PieceIds.TimeBomb),
        })
            if (brings && level.defaultFallBackTime < 1)
                yield return new($"Time bombs from '{header}' need their moves: a header 'fuse'.", header);
    }

    // With three even colours a move can set off a minute of cascades. What counts is how often two neighbours are alike.
    static bool AreTooAlike(int[] weights) => weights.Sum(w => (double)w * w) >= .3 * Math.Pow(weights.Sum(), 2);

    // Whether less than half of what a 'mix' funnel makes are jewels. Keys that fall straight into
    // their goal, or lines that set each other off, would follow each other without end.
    static bool IsRestless(int[] pairs)
    {
        var (jewels, all) = (0, 0);
        for (var i = 0; i + 1 < pairs.Length; i += 2)
        {
            all += pairs[i + 1];
            if (pairs[i] == PieceIds.Jewel) jewels += pairs[i + 1];
        }
        return jewels * 2 < all;
    }

    // Whether new jewels fall into a column. Its highest cell that is no hole takes them, if it's floor.
    static bool IsFed(Level.GameData level, int column) =>
        level.defaultSpawnColumn?.Contains(column) != false
        && Enumerable.Range(0, 9)
            .Select(row => row * 9 + column)
            .SkipWhile(i => level.panels![i] == PanelIds.Hole)
            .Take(1)
            .Any(i => HasFloor(level, i));

    static IEnumerable<LevelProblem> KindsOn(Level.GameData level)
    {
        for (var i = 0; i < Cells; i++)
        {
            if (Kinds.Panel(level.panels![i]) == null)
                yield return new($"There is no panel {level.panels[i]}.", "panels", i);
            if (Kinds.Piece(level.pieces![i]) == null)
                yield return new($"There is no piece {level.pieces[i]}.", "pieces", i);
            if (level.colors![i] > 0 && level.panels[i] is (PanelIds.Hole or PanelIds.Wall))
                yield return new("A jewel stands where there is no cell.", "pieces", i);
            else if (level.pieces[i] != PieceIds.Jewel && !HasFloor(level, i)) yield return new("A piece stands where none can.", "pieces", i);
            if (level.backlayers![i] > 2) yield return new("Stones have one to three layers.", "stones", i);
            if (level.backlayers[i] >= 0 && level.panels[i] is PanelIds.Hole or PanelIds.Wall)
                yield return new("A stone lies where there is no cell.", "stones", i);
            if (Kinds.Piece(level.pieces[i]) is { CountsDown: true } && (level.fallBackTime?[i] ?? 0) + level.defaultFallBackTime < 1)
                yield return new("A time bomb needs its moves: 'time9', or a header 'fuse'.", "pieces", i);
        }
        for (var i = 0; i + 1 < level.sinkerGoal?.Length; i += 2)
            if (!HasFloor(level, (8 - level.sinkerGoal[i + 1]) * 9 + level.sinkerGoal[i]))
                yield return new("Keys can't reach this cell.", "marks", (8 - level.sinkerGoal[i + 1]) * 9 + level.sinkerGoal[i]);
        // Butterflies come only to plain floor, also to what becomes plain floor once it's cleared.
        for (var i = 0; i + 1 < level.climberSpawn?.Length; i += 2)
            if ((8 - level.climberSpawn[i + 1]) * 9 + level.climberSpawn[i] is var cell
                && Kinds.Panel(level.panels![cell]) is { IsLasting: true } or { Id: PanelIds.ColorTile or PanelIds.Switch })
                yield return new("No butterfly can come from this cell.", "marks", cell);
    }

    static IEnumerable<LevelProblem> Wholes(Level.GameData level)
    {
        for (var i = 0; i < Cells; i++)
        {
            var whole = Kinds.Panels.FirstOrDefault(k => k.Quarters?.Contains(level.panels![i]) == true);
            if (whole is not { Quarters: { } quarters }) continue;
            // The quarters of a tap are panels of different kinds. Other large objects say in `panelInfos` which quarter a cell is.
            var isNumbered = quarters[0] != quarters[1];
            int PartAt(int cell) => isNumbered ? quarters.IndexOf(level.panels![cell]) : PartOf(level.panelInfos![cell]);
            var root = i - PartAt(i) % 2 + PartAt(i) / 2 * 9;
            int[] parts = root % 9 < 8 && root is >= 9 and < Cells ? [root, root + 1, root - 9, root - 8] : [];
            if (parts.Length == 0 || !parts.Index().All(p => level.panels![p.Item] == quarters[p.Index] && PartAt(p.Item) == p.Index))
                yield return new("Something of two by two cells isn't whole here.", "panels", i);
        }
    }

    static int PartOf(string info) => info.FirstOrDefault(c => c is >= '0' and <= '3') is var digit and not '\0' ? digit - '0' : 0;

    static bool IsWayInto(Level.GameData level, int from, int to) =>
        level.portalTypes![from] == 1 && level.portalIndices![from] == level.portalIndices[to];

    static IEnumerable<LevelProblem> Portals(Level.GameData level)
    {
        if (level.portalTypes is not { } types || level.portalIndices is not { } pairs) yield break;
        for (var i = 0; i < Cells; i++)
        {
            if (types[i] == 0) continue;
            if (Enumerable.Range(0, Cells).Count(j => types[j] == 3 - types[i] && pairs[j] == pairs[i]) != 1)
                yield return new($"Portal {pairs[i]} needs one way in and one way out.", "portals", i);
            if (!HasFloor(level, i)) yield return new("A portal stands where no piece can.", "portals", i);
            // Pieces fall through some panels. What counts is the next cell below that stops them, however far it is.
            if (types[i] != 1) continue;
            var next = Below(i).SkipWhile(c => IsPassed(level, c)).FirstOrDefault(-1);
            if (next >= 0 && level.panels![next] != PanelIds.Wall && types[next] != 2)
                yield return new(
                    "The cell below a portal's way in would take the jewel as well: put a wall there, or a way out.",
                    "portals", i);
        }
    }

    static IEnumerable<LevelProblem> Belts(Level.GameData level)
    {
        var belts = level.conveyorInfos!.Select(text => text.Length == 0 ? null : ConveyorControl.ConvertToPanelInfo(text)).ToArray();
        for (var i = 0; i < Cells; i++)
        {
            if (belts[i] is not { } belt) continue;
            if (level.panels![i] is PanelIds.Hole or PanelIds.Wall) yield return new("A belt needs floor.", "belts", i);
            if (belt.Type != ConveyorControl.TYPE.END && (LevelShapes.Beside(i, belt.Out) is var next && next < 0 || belts[next] == null))
                yield return new("The belt leads nowhere.", "belts", i);
            var partner = belt.Type == ConveyorControl.TYPE.BEGIN ? ConveyorControl.TYPE.END : ConveyorControl.TYPE.BEGIN;
            if (belt.PortalIndex != 0 && belts.Count(b => b?.Type == partner && b.PortalIndex == belt.PortalIndex) != 1)
                yield return new($"Belt {belt.PortalIndex} needs one beginning and one end.", "belts", i);
        }
    }

    static IEnumerable<int> Below(int cell)
    {
        for (var i = cell + 9; i < Cells; i += 9) yield return i;
    }

    static IEnumerable<LevelProblem> Switches(Level.GameData level) =>
        Enumerable.Range(0, Cells)
            .Where(i => level.panels![i] == PanelIds.Switch)
            .GroupBy(i => level.strengths![i])
            .Where(g => g.Count() == 1)
            .Select(g => new LevelProblem($"Switch funnel {g.Key} is alone: jewels go round a group.", "panels", g.First()));

    // Floor to which nothing ever falls, even when all that can be cleared is gone.
    static IEnumerable<LevelProblem> DryCells(Level.GameData level)
    {
        var wet = new bool[Cells];
        bool IsOpen(int i) => Kinds.Panel(level.panels![i]) is { IsLasting: false };
        bool IsWet(int i)
        {
            // Portals that feed each other in a ring bring nothing new.
            if (level.portalTypes?[i] == 2) return Enumerable.Range(0, Cells).Any(j => wet[j] && IsWayInto(level, j, i));
            if (level.conveyorInfos![i].Length > 0 || level.panels![i] == PanelIds.Switch) return true;
            var above = i - 9;
            while (above >= 0 && IsPassed(level, above)) above -= 9;
            var isFedFromAbove = above < 0
                ? level.defaultSpawnColumn?.Contains(i % 9) != false
                : level.panels![above] is PanelIds.Funnel or PanelIds.MixedFunnel || IsOpen(above) && wet[above];
            // Jewels slide in from the sides only if the cell above lets none through.
            if (isFedFromAbove || i < 9 || above >= 0 && IsOpen(above)) return isFedFromAbove;
            return i % 9 > 0 && IsOpen(i - 10) && wet[i - 10] || i % 9 < 8 && IsOpen(i - 8) && wet[i - 8];
        }
        for (var grows = true; grows;)
        {
            grows = false;
            for (var i = 0; i < Cells; i++)
                if (!wet[i] && IsOpen(i) && IsWet(i)) wet[i] = grows = true;
        }
        if (!Enumerable.Range(0, 9).Any(x => IsFed(level, x))) return [];
        return Enumerable.Range(0, Cells)
            .Where(i => HasFloor(level, i) && !wet[i])
            .Take(1)
            .Select(i => new LevelProblem($"No jewel ever falls to this cell in column {i % 9 + 1}.", "panels", i));
    }

    // ---- Goals ----

    static IEnumerable<LevelProblem> Goals(Level.GameData level)
    {
        var goals = GoalList(level).ToList();
        if (goals.Count == 0) yield return new("Without a goal the level is won before the first move.", "goal");
        if (goals.Count > GoalSlots) yield return new($"The goals need {goals.Count} places; there are {GoalSlots}.", "goal");
        foreach (var (name, why) in goals)
            if (why.Length > 0) yield return new($"The goal '{name}' can't be reached: {why}.", $"goal {name.Split(' ')[0]}");
    }

    // A level can't ask for more jewels of a colour for each of its moves: no cascade brings more.
    const int mostJewels = 12;

    // One entry for each place of the goal display. `Why` says why the goal can't be reached, and is empty if it can.
    static IEnumerable<(string Name, string Why)> GoalList(Level.GameData level)
    {
        int Panels(int kind) => level.panels!.Count(p => p == kind);
        int Pieces(params int[] kinds) => level.pieces!.Count(kinds.Contains);
        static string Unless(bool reachable, string why) => reachable ? "" : why;
        bool IsMixed(params int[] kinds) =>
            Panels(PanelIds.MixedFunnel) > 0 && level.specificBlockGenerate?.Where((kind, i) => i % 2 == 0 && kinds.Contains(kind)).Any() == true;
        string Collected(string name, BLOCKER_TYPE type)
        {
            int[] kinds = [.. Kinds.Pieces.Where(k => k.Goal == type).Select(static k => k.Id)];
            var (there, wanted) = (Pieces(kinds), level.blockers![(int)type]);
            var comeLater = IsMixed(kinds) || level.blockerInfos?.ElementAtOrDefault((int)type) is { enable: true, maxCount: > 0 };
            return Unless(there >= wanted || comeLater, $"the board has {there} of {wanted}, and no 'spawn {name}' brings more");
        }
        string Jewels(int color, int count) => level.normalProbability is { } weights && weights[color] == 0
            ? "the header 'colors' leaves this colour out"
            : Unless(count <= level.allowedMoves * mostJewels, "that's more than so many moves bring");
        if (level.isClearNormalBlockGame)
            for (var color = 0; color < 6; color++)
                if (level.numToGet![color] is > 0 and var count) yield return ($"jewels {Legend.Colors[color]}", Jewels(color, count));
        if (level.isClearUnderLayerGame) yield return ("stones", Unless(level.backlayersCount > 0, "there are none"));
        if (level.isClearIncreaserGame) yield return ("smoke", Unless(level.SnowmanCount + Pieces(PieceIds.Pot) > 0, "there is none"));
        if (level.isClearCageGame) yield return ("cages", Unless(level.CageCount > 0, "there are none"));
        if (level.isClearIceBrickGame) yield return ("ice", Unless(level.IceBrickCount > 0, "there is none"));
        if (level.isClearMetalBrickGame) yield return ("metal", Unless(level.MetalBrickCount > 0, "there is none"));
        if (level.isClearColorMatchBlocker)
        {
            var why = level.ColorMatchblockerCount == 0
                ? "there are none"
                : Unless(CanOpenBooks(level), "one has a colour that the header 'colors' leaves out");
            yield return ("coloredbooks", why);
        }
        if (level.isClearMoveBombGame) yield return ("bombs", Unless(level.MoveBombCount > 0, "there are none"));
        if (level.isClearRandomChangerGame) yield return ("flasks", Unless(level.RandomChangerCount > 0, "there are none"));
        if (level.isClearSpiderWebGame) yield return ("curtains", Unless(level.SpiderWebCount > 0, "there are none"));
        if (level.isClearMagicScrollGame) yield return ("scrolls", Unless(Panels(PanelIds.Scroll) > 0, "there are none"));
        if (level.isClearFixedMultiBlocker)
        {
            var (there, wanted) = (Layers(level, PanelIds.Books), level.fixedMultiBlockerTargetCount);
            yield return ("books", Unless(Panels(PanelIds.Shelf) > 0 || there >= wanted, $"the board has {there} of {wanted}, and no shelf"));
        }
        if (level.isClearClimberGame)
        {
            const string why = "more have to come, which takes a header 'spawn butterflies' and 'fly' among the marks";
            var comeLater = level.climberMaxOnScreen > 0 && level.climberSpawn is { Length: > 0 };
            yield return ("butterflies", Unless(Pieces(PieceIds.Butterfly) >= level.climberTargetCount || comeLater, why));
        }
        if (level.isCollectSinkerGame && level.sinkers![0] > 0)
        {
            var (there, wanted) = (Pieces(PieceIds.Key), level.sinkers[0]);
            var comeLater = level.sinkerEnable || IsMixed(PieceIds.Key);
            var why = level.sinkerGoal is not { Length: > 0 }
                ? "nothing collects them; put 'key' among the marks"
                : Unless(there >= wanted || comeLater, $"the board has {there} of {wanted}, and no 'spawn keys' brings more");
            yield return ("keys", why);
        }
        if (level.isCollectSinkerGame && level.sinkers![1] > 0) yield return ("gems", Unless(Panels(PanelIds.Gems) > 0, "there is no cushion"));
        if (!level.isClearBlockerGame) yield break;
        foreach (var (type, name) in LevelHeaders.Blockers.Index())
            if (name.Length > 0 && level.blockers![type] > 0) yield return (name, Collected(name, (BLOCKER_TYPE)type));
    }

    static int Layers(Level.GameData level, int panel) => level.panels!.Select((p, i) => p == panel ? level.strengths![i] : 0).Sum();

    // A coloured book opens to its own colour only.
    static bool CanOpenBooks(Level.GameData level) =>
        level.normalProbability is not { } weights
            || !level.panels!.Where((p, i) => p == PanelIds.ColorBook && level.colors![i] is > 0 and < 7 and var color && weights[color - 1] == 0).Any();
}
