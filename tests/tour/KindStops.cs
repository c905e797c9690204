/*
 * Draws boards from level texts written out here, so that each kind can be seen without playing to
 * it. `Kinds` reads two texts and shows them one after the other in the same scene; the second is
 * filled up with the pieces that it doesn't name. `Pass` starts a game on a third text and films
 * jewels on their way through it. Each text is the common head followed by maps of 9 rows with 9
 * cells, where the same place in each map means the same cell.
 */
using Glintmoor.Engine;
using Glintmoor.Engine.Ui;
using Glintmoor.Game.Boards;
using Glintmoor.Game.Boards.Engine;
using Glintmoor.Game.Data;
using Glintmoor.Levels;
using KindTable = Glintmoor.Game.Boards.Elements.Kinds;

namespace Glintmoor.Tour;

/// <summary>Every kind that a level can hold, in each state that it starts with.</summary>
static class KindStops
{
    /// <summary>
    /// Ends with a line break, because the first map's name follows directly and needs a line of
    /// its own.
    /// </summary>
    const string Head = "moves 20\ncolors r y g b p o\ngoal jewels r99\nstars 1 2 3\n";

    /// <summary>
    /// Larger things fill several cells with the same word: `tap` and `tree` take two by two. A
    /// cell can't be moved without its neighbours.
    /// </summary>
    const string Panels = Head + """
        panels
        ch1 ch2 ch3 cg1 cg2 cg3 tile tile .
        bk1 bk2 bk3 bk4 bk5 sm1 sm2 sm3 lamp1
        mt1 mt2 mt3 cu1 cu2 cu3 lamp2 gem cbr
        tap tap tree tree shelf shelf cby cbg cbb
        tap tap tree tree shelf shelf cbp cbo casep
        caser casey caseg caseb caseo mouldr mouldy mouldg mouldb
        mouldp mouldo - - - - - - -
        in mix in in in in in in in
        sw1 sw1 sw2 sw2 sw3 sw3 sw4 sw4 .
        mix . 3 key 1
        """;

    /// <summary>
    /// The pieces keep to the upper five rows, and stones, belts and portals to the lower four, so
    /// nothing covers anything else. The dots that remain are where `AddOthers` finds its room.
    /// </summary>
    const string Pieces = Head + """
        panels
        . . . . . . . . .
        . . . . . . . . .
        . . . . . . . . .
        . . . . . . . . .
        . . . . . . . . .
        . . . . . . . . .
        . . . . . . . . .
        . . . . . . . . .
        . . . . . . . . .
        pieces
        hr hy hg hb hp ho * key cmp
        vr vy vg vb vp vo cmp2 pot cry
        bombr bomby bombg bombb bombp bombo helm flyr flyb
        xr xy xg xb xp xo flyy flaskr flaskg
        timer9 timey5 timeg3 icer iceg ice2b ice2p icehr icevg
        . . . . . . . . .
        . . . . . . . . .
        . . . . . . . . .
        . . . . . . . . .
        stones
        . . . . . . . . .
        . . . . . . . . .
        . . . . . . . . .
        . . . . . . . . .
        . . . . . . . . .
        1 1 2 2 3 3 . . .
        . . . . . . . . .
        . . . . . . . . .
        . . . . . . . . .
        belts
        . . . . . . . . .
        . . . . . . . . .
        . . . . . . . . .
        . . . . . . . . .
        . . . . . . . . .
        . . . . . . . @ @
        > > > v . . . @ @
        ^ . . v . % % . .
        ^ < < < . % % . .
        portals
        . . . . . . . . .
        . . . . . . . . .
        . . . . . . . . .
        . . . . . . . . .
        . . . . . . . . .
        . . . . . . . . .
        . . . . i1 . . . .
        . . . . o1 . . . .
        . . . . . . . . .
        """;

    [Stop("kinds", 21)]
    static void Kinds(Visitor visitor)
    {
        var board = visitor.Run(() =>
        {
            // The low order puts the background behind the board.
            visitor.World.Add(new Canvas { Order = -100, Children = [new EveningMoor()] });
            return BoardScene.Make();
        });
        foreach (var (name, text) in new[] { ("panels", Panels), ("pieces", Pieces) })
        {
            visitor.Run(() =>
            {
                var level = LevelText.Read(name, text.Split('\n'));
                // A word that can't be read stops the tour with all errors at once, instead of
                // giving a picture of a wrong board.
                if (level.Errors.Count > 0) throw new InvalidOperationException(string.Join('\n', level.Errors));
                // Has to happen before the level is made from this data.
                if (text == Pieces) AddOthers(level.Board);
                board.Reset(new Level(level.Board));
            });
            visitor.Wait(1);
            visitor.Photograph(name);
        }
    }

    // Puts the pieces that the board doesn't name into free cells.
    static void AddOthers(Level.GameData board)
    {
        var others = KindTable.Pieces.Where(kind => kind.Code != null && !board.pieces!.Contains(kind.Id));
        // Goes through the 81 cells of the 9 by 9 board. One is free if it holds a plain jewel and
        // has no back layer, portal or belt.
        var free = Enumerable.Range(0, 81).Where(cell =>
            board.pieces![cell] == PieceIds.Jewel && board.backlayers![cell] < 0 && board.portalTypes![cell] == 0
                && string.IsNullOrEmpty(board.conveyorInfos![cell]));
        // Both lists are fixed as arrays before the first write, since the queries read the same
        // `pieces` that the loop changes. `Zip` ends with the shorter list.
        foreach (var (kind, cell) in others.ToArray().Zip(free.ToArray())) board.pieces![cell] = kind.Id;
    }

    /// <summary>
    /// A wall across the sixth row parts the board, and the portals lead past it: `i1` and `i2` in
    /// the row above have their ends `o1` and `o2` in the row below. The numbers on the belts join
    /// the end of one to the start of the other in the same way.
    /// </summary>
    const string Passages = Head + """
        panels
        . . . . . . . . .
        . sw1 . . tile . . sw1 .
        . . . . tile . . . .
        . sw2 . . tile . . sw2 .
        . . . . . . . . .
        wall wall wall wall wall wall wall wall wall
        . . . . . . . . .
        . . . . . . . . .
        . . . . . . . . .
        pieces
        r y g b p o r y g
        b p o r y g b p o
        r y g b p o r y g
        b p o r y g b p o
        r r g r p o r y g
        . . . . . . . . .
        r y g b p o r y g
        b p o r y g b p o
        r y g b p o r y g
        portals
        . . . . . . . . .
        . . . . . . . . .
        . . . . . . . . .
        . . . . . . . . .
        . . i1 i2 . . . . .
        . . . . . . . . .
        . . . . . o1 o2 . .
        . . . . . . . . .
        . . . . . . . . .
        belts
        . . . . . . . . .
        . . . . . . . . .
        . . . . . . . . .
        . . . . . . . . .
        . . . . . . . . .
        . . . . . . . . .
        >1 > >2 . . . . . .
        . . . . . . . . ^1
        . . . . . . . . ^2
        """;

    // Jewels fall through portals, jump from funnel to funnel, ride from belt to belt, and change their colour.
    [Stop("passages", 39)]
    static void Pass(Visitor visitor)
    {
        visitor.Run(static () =>
        {
            World.Current.Add(new Canvas { Order = -100, Children = [new EveningMoor()] });
            BoardScene.Make().Reset(new Level(LevelText.Read("passages", Passages.Split('\n')).Board));
            // Needed here but not in `Kinds`, where the board only has to be seen.
            GorvUtils.GM.StartGame();
        });
        var robot = new Robot(visitor);
        robot.WaitForBoard();
        // The row reads r r g r p, so swapping its third and fourth cells gives r r r g p, a match
        // of three.
        robot.Swipe(new(2, 4), new(3, 4), .2);
        visitor.Film("turn", 40, boardOnly: true);
        robot.WaitForBoard();
        visitor.Run(static () =>
        {
            // These hits belong to no move, so the falling is set off by hand right after them.
            foreach (var x in new[] { 5, 6 }) GorvUtils.GM[x, 1]!.Hit();
            GorvUtils.GM.ActiveDropPump();
        });
        visitor.Film("portals", 15, boardOnly: true);
    }
}
