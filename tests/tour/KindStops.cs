using Glintmoor.Engine.Ui;
using Glintmoor.Game.Boards;
using Glintmoor.Game.Data;
using Glintmoor.Levels;

namespace Glintmoor.Tour;

/// Every kind that a level can hold, in each state that it starts with.
static class KindStops
{
    const string Head = "moves 20\ncolors r y g b p o\ngoal jewels r99\nstars 1 2 3\n";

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
        var board = visitor.World.Run(() =>
        {
            visitor.World.Add(new Canvas { Order = -100, Children = [new Image("bg-play") { TakesTouch = false }] });
            return BoardScene.Make();
        });
        foreach (var (name, text) in new[] { ("panels", Panels), ("pieces", Pieces) })
        {
            visitor.World.Run(() =>
            {
                var level = LevelText.Read(name, text.Split('\n'));
                if (level.Errors.Count > 0) throw new InvalidOperationException(string.Join('\n', level.Errors));
                board.Reset(new Level(level.Board));
            });
            visitor.Wait(1);
            visitor.Photograph(name);
        }
    }
}
