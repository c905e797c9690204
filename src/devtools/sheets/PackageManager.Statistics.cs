/*
 * Exports the levels of the first theme as one table, with a heading row and then one row per
 * level. The export loads the catalogue, makes sure that the sheet exists, lets RowOf turn each
 * board into texts, and sends everything in a single request at the end. RowOf takes the size from
 * SizeOf, the goals from GoalsOf and the counts from `blocks`. Headings and cells are matched by
 * position only, so `columns`, `blocks` and RowOf must keep the same order.
 */
using System.Globalization;
using Glintmoor.Engine;
using Glintmoor.Game.Boards.Elements;
using Glintmoor.Game.Boards.Engine;
using Glintmoor.Game.Data;

namespace Glintmoor.Game.Devtools.Sheets;

/// <summary>A table of all levels: what they ask for, and how many of each thing lie on their boards.</summary>
public sealed partial class PackageManager
{
    public const string SpreadSheetID = "levels", SheetName = "default";
    /// <summary>
    /// Sets both the number of heading pairs and the number of pairs that RowOf fills, which keeps
    /// the columns after them in line.
    /// </summary>
    const int Goals = 4;

    /// <summary>
    /// Ten fixed headings and four pairs for goals, 18 in all; the names in `blocks` follow. A
    /// heading added here needs a cell at the same place in RowOf.
    /// </summary>
    static readonly string[] columns =
    [
        "Level", "Author", "Hard", "Star1", "Star2", "Star3", "Move", "Color", "Board_Width", "Board_Height",
        .. Enumerable.Range(1, Goals).SelectMany(static i => new[] { $"Mission{i}_name", $"Mission{i}_Count" }),
    ];

    // The table's columns for things on the board, and how these are counted.
    static readonly (string Name, Func<Level.GameData, int> Count)[] blocks =
    [
        ("NORMAL_PIECE", static _ => 0),
        ("LINE_PIECE", Pieces(1, 2)),
        ("BOMB_PIECE", Pieces(3)),
        ("RAINBOW_PIECE", Pieces(4)),
        ("CROSS_PIECE", Pieces(5)),
        ("NORMAL_SHADE", static b => b.backlayers?.Sum(static layer => layer is >= 0 and <= 2 ? layer + 1 : 0) ?? 0),
        ("FIXED_BLOCKER_PIECE", Panels(6)),
        ("MOVABLE_BLOCKER_PIECE", Pieces(26)),
        ("ENTRANCE_PORTAL", static b => b.portalTypes?.Count(static p => p == 1) ?? 0),
        ("ROLL_UP_PIECE", Panels(65)),
        ("MOVABLE_BLOCKER_PIECE2", Pieces(27)),
        ("TREASURE_PIECE", Pieces(8, 9, 10, 11, 12, 13)),
        ("CLOCKWISE_CONVEYOR", Belts(ConveyorControl.IMAGE_TYPE.PLATE_CLOCKWISE)),
        ("COUNTER_CLOCKWISE_CONVEYOR", Belts(ConveyorControl.IMAGE_TYPE.PLATE_COUNTERCLOCKWISE)),
        ("FIXED_CHANGEABLE_LOCK", Panels(9)),
        ("NORMAL_CONVEYOR", Belts(ConveyorControl.IMAGE_TYPE.DEFAULT)),
        ("PASS_THROUGH_BLOCKER_PIECE", Panels(66)),
        ("CLIMBER_PIECE", Pieces(19)),
        ("FIXED_COLOR_BLOCKER_PIECE", Panels(26)),
        ("CHANGE_COLOR_PANEL", Panels(27)),
        ("MYSTERY_PIECE", Pieces(20)),
        ("TIME_BOMB_PIECE", Pieces(14)),
        ("EAT_COLOR_PIECE", Panels(55)),
        ("HIT_ALL_PIECE", Panels(22)),
        ("GROW_PIECE", Panels(7)),
        ("PERMANENT_BLOCKER_PIECE", Panels(33)),
        ("TURN_ON_PIECE", Panels(67)),
        ("FIXED_SPECIAL_BLOCKER_PIECE", Panels(68)),
        ("MOVABLE_MATCH_LOCK", static b => b.IceBrickCount),
        ("MAKE_GROW_PIECE", Pieces(28)),
        ("SWITCH_PANEL", Panels(31)),
        ("ABSORB_PIECE", Pieces(29)),
        ("FILL_COLOR_PIECE", Panels(35)),
        ("PERMANENT_PIECE_SPREADER", Panels(30)),
        ("MOVABLE_SPECIAL_BLOCKER_PIECE", Pieces(37)),
        ("MAGIC_GEM_CUSHION", Panels(34)),
    ];

    /// <summary>
    /// Returns a counter for cells of one or more kinds: Pieces(1, 2) on a board with 1, 2, 2, 5
    /// gives 3. A board without the list counts as 0.
    /// </summary>
    static Func<Level.GameData, int> Pieces(params int[] kinds) => board => board.pieces?.Count(kinds.Contains) ?? 0;
    static Func<Level.GameData, int> Panels(int kind) => board => board.panels?.Count(p => p == kind) ?? 0;
    /// <summary>
    /// Cells without a belt have an empty text and are passed over before the conversion.
    /// </summary>
    static Func<Level.GameData, int> Belts(ConveyorControl.IMAGE_TYPE look) => board =>
        board.conveyorInfos?.Count(text => !string.IsNullOrEmpty(text) && ConveyorControl.ConvertToPanelInfo(text).ImageType == look) ?? 0;

    /// <summary>
    /// Starts the export and returns at once; whoever needs to know when it is done awaits the
    /// method below.
    /// </summary>
    public void ExportLevelsToSpreadSheet() => Flow.Run(AsyncExportLevelsToSpreadSheet);

    public static async Task AsyncExportLevelsToSpreadSheet()
    {
        var theme = LoadDataRoot()?.themes.FirstOrDefault() ?? throw new InvalidOperationException("There is no catalogue of levels.");
        var sheets = new GoogleSheetManager(SpreadSheetID);
        // One row for the headings and one for each entry in the theme, even an empty one. As
        // empty entries are skipped below, the rows left over are the last ones; their nulls empty
        // old cells in the sheet.
        var table = new string?[theme.levels.Length + 1, columns.Length + blocks.Length];
        if (!await sheets.HasSheet(SheetName)) await sheets.CreateSheet(SheetName);
        Write(0, [.. columns, .. blocks.Select(static b => b.Name)]);
        var number = 0;
        foreach (var level in theme.levels.Where(static l => l != null))
        {
            // Initialize gets the number counted from 0, while the table and the messages count
            // from 1.
            level.Initialize(number, theme);
            var board = level.GetGameData() ?? throw new InvalidOperationException($"Level {number + 1} has no board.");
            // Arguments are evaluated from left to right, so RowOf already sees the raised number:
            // the first level is written to row 1 as level 1.
            Write(++number, RowOf(number, board));
        }
        Log.Info($"Sending Levels To Google Drive, Length is {table.GetLength(0)}");
        await sheets.SetRange(SheetName, 1, 1, table);

        void Write(int row, string?[] cells)
        {
            for (var i = 0; i < cells.Length; i++) table[row, i] = cells[i];
        }
    }

    static string Text(int number) => number.ToString(CultureInfo.InvariantCulture);

    /// <summary>
    /// The board must have three scores and its panels; both are read without a null check. Missing
    /// goals become pairs of null, so a level with two goals still takes eight goal cells. A block
    /// count of 0 is written as an empty text, which keeps the table readable.
    /// </summary>
    internal static string?[] RowOf(int number, Level.GameData board)
    {
        var (stars, (width, height)) = (board.scoreToReach!, SizeOf(board.panels!));
        var goals = GoalsOf(board).ToArray();
        // Further goals are dropped from the row, because the next columns belong to the blocks.
        if (goals.Length > Goals) Log.Warning($"Level {number} has {goals.Length} goals; the table holds the first {Goals}.");
        return
        [
            Text(number),
            board.author,
            board.isHardLevel ? "true" : "false",
            Text(stars[0]),
            Text(stars[1]),
            Text(stars[2]),
            Text(board.allowedMoves),
            Text(board.normalProbability?.Count(static p => p != 0) ?? 0),
            Text(width),
            Text(height),
            .. Enumerable.Range(0, Goals)
                .SelectMany(i => i < goals.Length ? new string?[] { goals[i].Name, Text(goals[i].Count) } : [null, null]),
            .. blocks.Select(b => b.Count(board) is > 0 and var count ? Text(count) : ""),
        ];
    }

    // The board's width and height, from the first cell that isn't a hole to the last.
    static (int Width, int Height) SizeOf(int[] panels)
    {
        // The board is stored row by row with 9 cells each, so `panels` needs at least 81 entries.
        const int hole = 1, side = 9;
        int[] there = [.. Enumerable.Range(0, side * side).Where(i => panels[i] != hole)];
        // Cells in columns 2 to 7 give 7 - 2 + 1 = 6; holes between them don't make it smaller. A
        // board of holes only gives 0, since Max and Min would throw on an empty list.
        int Extent(Func<int, int> place) => there.Length == 0 ? 0 : there.Max(place) - there.Min(place) + 1;
        // Index 23 is column 23 % 9 = 5 in row 23 / 9 = 2.
        return (Extent(static i => i % side), Extent(static i => i / side));
    }

    /// <summary>
    /// The order of these checks decides which goals get into the table when there are more than it
    /// holds. One flag can give several goals, as blockers and normal pieces have one for each
    /// count above 0.
    /// </summary>
    static IEnumerable<(string Name, int Count)> GoalsOf(Level.GameData board)
    {
        if (board.isClearUnderLayerGame) yield return ("NORMAL_SHADE", board.backlayersCount);
        // The place in the list is the blocker's type, so Index comes before the filter;
        // afterwards the numbers would have shifted.
        if (board.isClearBlockerGame)
            foreach (var (kind, count) in (board.blockers ?? []).Index().Where(static b => b.Item > 0))
                yield return (((BLOCKER_TYPE)kind).ToString(), count);
        if (board.isClearCageGame) yield return ("FIXED_CHANGEABLE_LOCK", board.CageCount);
        if (board.isClearIceBrickGame) yield return ("MOVABLE_MATCH_LOCK", board.IceBrickCount);
        if (board.isClearMetalBrickGame) yield return ("FIXED_SPECIAL_BLOCKER_PIECE", board.MetalBrickCount);
        if (board.isClearFixedMultiBlocker) yield return ("FIXED_BLOCKER_PIECE", board.fixedMultiBlockerTargetCount);
        if (board.isClearColorMatchBlocker) yield return ("FIXED_COLOR_BLOCKER_PIECE", board.ColorMatchblockerCount);
        if (board.isClearMoveBombGame) yield return ("TIME_BOMB_PIECE", board.MoveBombCount);
        if (board.isClearRandomChangerGame) yield return ("MYSTERY_PIECE", board.RandomChangerCount);
        // The place in the list isn't passed on here: counts of 10, 0 and 5 give two goals with
        // the same name, 10 and 5.
        if (board.isClearNormalBlockGame)
            foreach (var count in (board.numToGet ?? []).Where(static n => n > 0)) yield return ("NORMAL_PIECE", count);
        // All kinds are added up to a single goal: 2, 0 and 3 give 5.
        if (board.isCollectSinkerGame) yield return ("TREASURE_PIECE", (board.sinkers ?? []).Where(static n => n > 0).Sum());
        if (board.isClearClimberGame) yield return ("CLIMBER_PIECE", board.climberTargetCount);
        if (board.isClearSpiderWebGame) yield return ("PASS_THROUGH_BLOCKER_PIECE", board.SpiderWebCount);
        if (board.isClearMagicScrollGame) yield return ("ROLL_UP_PIECE", MagicScrollPanel.CountIn(board.magicScrollInfos));
        if (board.isClearIncreaserGame) yield return ("GROW_PIECE", board.IncreaserCount);
    }
}
