/*
 * Puts together random level data until `LevelChecks.Find` has nothing to object to. `Next` starts
 * from a blank level and lets one step after another fill the shared field `level`; their order
 * matters, as panels need to know the holes, pieces the panels, and goals the whole board. The
 * steps may produce nonsense, since a level that fails the checks is thrown away and drawn anew.
 * All choices come from `chance`, so one more or one less draw anywhere changes the boards that
 * follow for the same seed.
 */
using Glintmoor.Engine;
using Glintmoor.Game.Boards.Elements;
using Glintmoor.Game.Data;

namespace Glintmoor.Levels;

/// <summary>Random boards to test the rules with: any mixture of kinds that `LevelChecks` allows.</summary>
public sealed class RandomLevels(ulong seed)
{
    const float Share = .2f;
    // Panels of a single cell that belong to no group.
    static readonly PanelKind[] plainPanels =
    [
        .. Kinds.Panels
            .Where(static k => k is { Code: not null, Quarters: null, Id: not (PanelIds.Floor or PanelIds.Hole or PanelIds.Wall or PanelIds.Switch) })
            .OrderBy(static k => k.Id),
    ];
    /// <summary>
    /// Sorted, like the other lists of kinds, so that the draws for a seed don't depend on the
    /// order in which `Kinds` lists them.
    /// </summary>
    static readonly int[] largePanels = [.. Kinds.Panels.Where(static k => k.Quarters != null).Select(static k => k.Id).Order()];
    static readonly int[] pieceKinds =
        [.. Kinds.Pieces.Where(static k => k is { Code: not null, Id: not PieceIds.Jewel }).Select(static k => k.Id).Order()];

    // The kinds of pieces that a goal can ask for, by their index in the level data.
    static readonly int[] collected = [.. LevelHeaders.Blockers.Index().Where(static b => b.Item.Length > 0).Select(static b => b.Index)];

    readonly RandomSource chance = new(seed);
    /// <summary>
    /// Null until `Next` is called. Cells are numbered by rows of nine: cell 12 is row 1, column 3.
    /// </summary>
    Level.GameData level = null!;

    public Level.GameData Next()
    {
        // There is no limit to the attempts; each starts from a blank level, so nothing of a
        // rejected one remains.
        while (true)
        {
            level = LevelText.Blank();
            Rules();
            Floor();
            Panels();
            Pieces();
            Spawning();
            Goals();
            if (!LevelChecks.Find(level).Any()) return level;
        }
    }

    bool Sometimes(float share = Share) => chance.Value < share;
    /// <summary>
    /// Gives at least one cell and may name the same one twice, so `most` is an upper limit.
    /// `Range` leaves out its upper end, hence the + 1.
    /// </summary>
    int[] Some(int most) => [.. Enumerable.Range(0, chance.Range(1, most + 1)).Select(_ => chance.Range(0, 81))];
    /// <summary>
    /// Until `Portals` has run, `portalTypes` may be null; the comparison is then false and the
    /// cell counts as free.
    /// </summary>
    bool IsFree(int cell) => level.panels![cell] == PanelIds.Floor && level.conveyorInfos![cell].Length == 0 && !(level.portalTypes?[cell] > 0);

    void Rules()
    {
        level.allowedMoves = chance.Range(5, 30);
        level.scoreToReach = [1000, 10000, 30000];
        // Each of the six entries has a chance of one in four to be 0.
        level.normalProbability = [.. Enumerable.Range(0, 6).Select(_ => Sometimes(.75f) ? chance.Range(1, 40) : 0)];
        level.defaultFallBackTime = chance.Range(3, 20);
        // A flat list of pairs, a kind followed by its number, beginning with the pair for 0: [0,
        // 25, kind, 3].
        level.specificBlockGenerate =
        [
            0,
            chance.Range(10, 40),
            .. pieceKinds.Where(_ => Sometimes()).SelectMany(kind => new[] { kind, chance.Range(0, 10) }),
        ];
        level.randomchangerConvertProbability = [.. Enumerable.Range(0, MysteryHelper.OutTypeCount).Select(_ => chance.Range(0, 10))];
        (level.blockSpreaderGeneratePiece, level.blockSpreaderGenerateColor) = (chance.Range(0, 6), chance.Range(0, 7));
        if (Sometimes()) level.defaultSpawnColumn = [.. Enumerable.Range(0, 9).Where(_ => Sometimes(.7f))];
    }

    void Floor()
    {
        // Holes are mirrored from left to right: cell 12 in column 3 also takes cell 14 in column
        // 5, and column 4 mirrors onto itself. Hole or wall is drawn for each side separately, so
        // the two may differ.
        foreach (var hole in Sometimes(.5f) ? Some(12) : [])
            foreach (var cell in new[] { hole, hole / 9 * 9 + 8 - hole % 9 }) level.panels![cell] = Sometimes(.8f) ? PanelIds.Hole : PanelIds.Wall;
        if (Sometimes(.5f))
            foreach (var cell in Some(40))
                if (level.panels![cell] == PanelIds.Floor) level.backlayers![cell] = chance.Range(0, 3);
    }

    void Panels()
    {
        // What needs several connected cells comes first, while there's still room; the single
        // panels then take what is left.
        foreach (var kind in largePanels)
            if (Sometimes()) PutSquare(kind);
        if (Sometimes()) Mechanisms(plate: true);
        if (Sometimes()) Mechanisms(plate: false);
        if (Sometimes()) Portals();
        if (Sometimes()) Scrolls();
        foreach (var kind in plainPanels)
            if (Sometimes())
                foreach (var cell in Some(6))
                    if (IsFree(cell))
                    {
                        // From here on the cell is no longer free, so a cell that `Some` names
                        // twice keeps its first values.
                        level.panels![cell] = kind.Id;
                        level.strengths![cell] = chance.Range(1, kind.Most + 1);
                        level.colors![cell] = kind.HasColor ? chance.Range(0, 7) : 0;
                    }
        if (!Sometimes()) return;
        foreach (var cell in Some(12))
            if (IsFree(cell)) (level.panels![cell], level.strengths![cell]) = (PanelIds.Switch, chance.Range(1, 3));
        // Called once all switches are placed, as it works on the whole level.
        LevelShapes.NumberSwitches(level);
    }

    void PutSquare(int kind)
    {
        for (var tries = 0; tries < 20; tries++)
        {
            // The root is the lower left cell of two by two, so row 0 and column 8 are left out: 9
            // covers 9, 10, 0 and 1, and the last possible root, 79, covers 79, 80, 70 and 71.
            // After twenty misses the square is simply left out.
            var root = chance.Range(1, 9) * 9 + chance.Range(0, 8);
            if (new[] { root, root + 1, root - 9, root - 8 }.Any(c => !IsFree(c))) continue;
            LevelShapes.PutSquare(level, root, kind);
            return;
        }
    }

    void Mechanisms(bool plate)
    {
        if (plate)
        {
            // Unlike a square, a plate gets a single try.
            var root = chance.Range(1, 9) * 9 + chance.Range(0, 8);
            if (new[] { root, root + 1, root - 9, root - 8 }.All(IsFree)) LevelShapes.PutPlate(level, root, Sometimes(.5f));
            return;
        }
        var codes = Enumerable.Repeat(".", 81).ToArray();
        var (row, first) = (chance.Range(0, 9), chance.Range(0, 6));
        // A belt has at least two cells: `first` is at most 5, and `last` lies between `first` + 1
        // and 8.
        var last = chance.Range(first + 1, 9);
        for (var x = first; x <= last; x++)
        {
            // One occupied cell gives up the whole belt. Nothing has to be undone, as the level
            // isn't touched before `LayBelts`.
            if (!IsFree(row * 9 + x)) return;
            codes[row * 9 + x] = ">";
        }
        LevelShapes.LayBelts(level, codes);
    }

    void Portals()
    {
        var free = Enumerable.Range(0, 81).Where(IsFree).ToList();
        (level.portalTypes, level.portalIndices) = (new int[81], new int[81]);
        // The limit is drawn again for each pair: the first always gets its turn, the second in
        // two of three cases, and a third only if 3 is drawn after that. Both ends of a pair share
        // its number and differ in type, 1 or 2.
        for (var pair = 1; pair <= chance.Range(1, 4) && free.Count > 1; pair++)
            for (var type = 1; type <= 2; type++)
            {
                var cell = chance.Pick(free);
                free.Remove(cell);
                (level.portalTypes[cell], level.portalIndices[cell]) = (type, pair);
                // The cell below a portal of type 1 becomes a wall if it's still free: 49 for cell
                // 40. Taking it from `free` keeps later portals off the wall, and cells from 72 on
                // have no row below.
                if (type == 1 && cell < 72 && free.Remove(cell + 9)) level.panels![cell + 9] = PanelIds.Wall;
            }
    }

    void Scrolls()
    {
        var (column, first) = (chance.Range(0, 9), chance.Range(0, 8));
        var codes = Enumerable.Repeat(".", 81).ToArray();
        // The end is drawn again at each row, which makes long scrolls rarer than short ones. The
        // first occupied cell ends the scroll but keeps the part above it.
        for (var row = first; row <= chance.Range(first, 9) && IsFree(row * 9 + column); row++) codes[row * 9 + column] = "v";
        LevelShapes.UnrollScrolls(level, codes);
    }

    void Pieces()
    {
        // Kinds may meet on a cell, where the later one replaces the earlier.
        foreach (var kind in pieceKinds)
            if (Sometimes())
                foreach (var cell in Some(5))
                    if (LevelChecks.HasFloor(level, cell)) level.pieces![cell] = kind;
        if (!Sometimes()) return;
        // Only cells whose color is still 0 get one, so the colors that `Panels` gave to its
        // panels stay.
        foreach (var cell in Some(10))
            if (level.colors![cell] == 0 && level.panels![cell] is not (PanelIds.Hole or PanelIds.Wall)) level.colors[cell] = chance.Range(1, 8);
        level.startPieces = [.. Enumerable.Range(0, 81).Select(_ => !Sometimes(.1f))];
    }

    void Spawning()
    {
        // One entry for each blocker type, at the index of its number. The helm always brings its
        // own piece; the others draw from the ids between compass and covered compass, both
        // included.
        level.blockerInfos = [.. Enumerable.Range(0, (int)BLOCKER_TYPE.MAX_COUNT).Select(type => new ImpressionInfo
        {
            enable = Sometimes(),
            interval = chance.Range(0, 4),
            minCount = chance.Range(0, 3),
            maxCount = chance.Range(0, 5),
            spawnCount = chance.Range(0, 3),
            spawnType = type == (int)BLOCKER_TYPE.HELM ? PieceIds.Helm : chance.Range(PieceIds.Compass, PieceIds.CoveredCompass + 1),
        })];
        level.moveBombEnable = Sometimes();
        level.moveBombGenerateInterval = chance.Range(1, 4);
        level.moveBombMaxNumber = chance.Range(0, 3);
        level.randomchangerEnable = Sometimes();
        level.randomchangerGenerateInterval = chance.Range(1, 4);
        level.randomchangerMaxNumber = chance.Range(0, 3);
        level.sinkerEnable = Sometimes(.5f);
        level.sinkerGenerateInterval = chance.Range(1, 4);
        level.sinkerMaxOnScreen = chance.Range(1, 3);
        (level.climberGenerateInterval, level.climberMaxOnScreen) = (chance.Range(0, 4), chance.Range(0, 4));
        // Turns cells into pairs of column and row, with rows counted from the bottom: cell 12
        // becomes 3, 7. `Distinct` has to come before the split, as afterwards equal numbers are
        // no longer equal places.
        int[] Places() => [.. Some(5).Where(c => LevelChecks.HasFloor(level, c)).Distinct().SelectMany(c => new[] { c % 9, 8 - c / 9 })];
        (level.sinkerGoal, level.climberSpawn) = (Places(), Places());
    }

    // Up to four goals, each kept only when it can be reached.
    void Goals()
    {
        // The actions look up the field `level` when they run, so they also work on the copy that
        // is decoded after a rejected goal.
        Action[] all =
        [
            () => (level.isClearNormalBlockGame, level.numToGet![chance.Range(0, 6)]) = (true, chance.Range(5, 60)),
            () => level.isClearUnderLayerGame = true,
            () => level.isClearIncreaserGame = true,
            () => level.isClearCageGame = true,
            () => level.isClearIceBrickGame = true,
            () => level.isClearMetalBrickGame = true,
            () => level.isClearColorMatchBlocker = true,
            () => level.isClearMoveBombGame = true,
            () => level.isClearRandomChangerGame = true,
            () => level.isClearSpiderWebGame = true,
            () => level.isClearMagicScrollGame = true,
            () => (level.isClearFixedMultiBlocker, level.fixedMultiBlockerTargetCount) = (true, chance.Range(1, 10)),
            () => (level.isClearClimberGame, level.climberTargetCount) = (true, chance.Range(1, 6)),
            () => (level.isCollectSinkerGame, level.sinkers![chance.Range(0, 2)]) = (true, chance.Range(1, 4)),
            () => (level.isClearBlockerGame, level.blockers![chance.Pick(collected)]) = (true, chance.Range(1, 6)),
        ];
        var wanted = chance.Range(1, 5);
        // A goal drawn twice counts twice, so a level can end up with fewer goals than wanted. The
        // limit of 25 ends the search on boards where few goals are possible.
        for (var tries = 0; tries < 25 && wanted > 0; tries++)
        {
            // An action changes the level in place, so a copy is encoded first to return to. Only
            // problems about goals undo it; others are left for the check in `Next`.
            var before = DataBuilder.Encode(level);
            chance.Pick(all)();
            if (LevelChecks.Find(level).Any(p => p.About.StartsWith("goal"))) level = DataBuilder.Decode<Level.GameData>(before);
            else wanted--;
        }
    }
}
