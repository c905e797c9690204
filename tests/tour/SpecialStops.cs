using Glintmoor.Engine;
using Glintmoor.Engine.Ui;
using Glintmoor.Game.Boards;
using Glintmoor.Game.Boards.Elements;
using Glintmoor.Game.Boards.Engine;
using Glintmoor.Game.Data;

namespace Glintmoor.Tour;

/// <summary>What each special jewel and each pair of them does, step by step.</summary>
static class SpecialStops
{
    static GameManager GM => GorvUtils.GM;
    static readonly Point middle = new(4, 4), next = new(5, 4);

    [Stop("swaps", 34)]
    static void Swaps(Visitor visitor)
    {
        Open(visitor);
        Act(visitor, "wrong", 10, static () => { });
        Act(visitor, "three", 16, static () => Jewels((5, 5), (5, 6)));
        Act(visitor, "four", 16, static () => Jewels((5, 5), (5, 6), (5, 3)));
        Act(visitor, "five", 18, static () => Jewels((5, 5), (5, 6), (5, 3), (5, 2)));
        Act(visitor, "corner", 16, static () => Jewels((5, 5), (5, 6), (6, 4), (7, 4)));
    }

    [Stop("specials", 35)]
    static void Specials(Visitor visitor)
    {
        Open(visitor);
        Strike<HorizontalPiece>(visitor, "row");
        Strike<VerticalPiece>(visitor, "column");
        Strike<BombPiece>(visitor, "bomb");
        Strike<XPiece>(visitor, "cross");
    }

    // Three columns of jewels fall, filmed every second tick.
    [Stop("fall", 35)]
    static void Fall(Visitor visitor)
    {
        Open(visitor);
        Lay(visitor, static () => { });
        visitor.Run(static () =>
        {
            for (var x = 3; x < 6; x++)
                for (var y = 0; y < x; y++) GM[x, y]!.Hit();
            GM.ActiveDropPump();
        });
        visitor.Wait(.15);
        visitor.Film("down", 30, 2.0 / Clock.TicksPerSecond, boardOnly: true);
    }

    [Stop("shuffle", 35)]
    static void Shuffle(Visitor visitor)
    {
        Open(visitor);
        visitor.Run(() =>
        {
            GM.Reset(new Level(BoardText.Plain()));
            Pattern();
            GM.StartGame();
        });
        visitor.WaitFor(static () => GM.State == GORV_GAMESTATE.SHUFFLE);
        visitor.Film("whirl", 20, boardOnly: true);
    }

    [Stop("pairs", 36)]
    static void Pairs(Visitor visitor)
    {
        Open(visitor);
        Merge<HorizontalPiece, VerticalPiece>(visitor, "lines");
        Merge<BombPiece, HorizontalPiece>(visitor, "bomb-line");
        Merge<BombPiece, BombPiece>(visitor, "bombs");
        Merge<XPiece, HorizontalPiece>(visitor, "cross-line");
        Merge<SpecialFive, NormalPiece>(visitor, "rainbow", 24);
        Merge<SpecialFive, HorizontalPiece>(visitor, "rainbow-line", 60);
        Merge<SpecialFive, BombPiece>(visitor, "rainbow-bomb", 60);
        Merge<SpecialFive, SpecialFive>(visitor, "rainbows", 36);
    }

    // Every kind of obstacle is hit at once.
    [Stop("obstacles", 39)]
    static void Obstacles(Visitor visitor)
    {
        PanelDefinition[] panels = [];
        Open(visitor);
        Lay(visitor, () =>
        {
            panels =
            [
                GM.GetPanelType<SnowPanel>(), GM.GetPanelType<SnowmanPanel>(), GM.GetPanelType<LockedPanel>(),
                GM.GetPanelType<CagePanel>(), GM.GetPanelType<MetalBrickPanel>(), GM.GetPanelType<SpiderWebPanel>(),
                GM.GetPanelType<LampPanel>(), GM.GetPanelType<ColorIcingPanel>(),
            ];
            PieceDefinition[] pieces =
            [
                GM.GetPieceType<JollyfishPiece>(), GM.GetPieceType<Jollyfish2Piece>(), GM.GetPieceType<IceBrickPiece>(),
                GM.GetPieceType<IceBrick2Piece>(), GM.GetPieceType<TimeBombPiece>(), GM.GetPieceType<MysteryPiece>(),
                GM.GetPieceType<PenguinPiece>(), GM.GetPieceType<SugarCookiePiece>(), GM.GetPieceType<ChocolateCaramelPiece>(),
            ];
            for (var x = 0; x < panels.Length; x++)
                foreach (var (y, layers) in new[] { (8, 1), (6, 0) })
                {
                    GM[x, y]!.ResetPanel(panels[x], panels[x] is LampPanel ? 0 : layers, null, 2);
                    if (!GM[x, y]!.Panel.IsFillable()) GM[x, y]!.RemovePiece();
                }
            for (var x = 0; x < pieces.Length; x++) GM[x, 4]!.ResetPiece(pieces[x], 3);
            for (var x = 0; x < 9; x++) GM[x, 2]!.ShadedDurability = x % 3;
        });
        visitor.Run(() =>
        {
            foreach (var y in new[] { 8, 6, 4, 2 })
                for (var x = 0; x < 9; x++) GM[x, y]!.Hit(matchColor: 2);
        });
        visitor.Film("hit", 14, boardOnly: true);
    }

    static void Open(Visitor visitor) => visitor.Run(() =>
    {
        visitor.World.Add(new Canvas { Order = -100, Children = [new EveningMoor()] });
        BoardScene.Make();
    });

    // Sets up a board without a line on it, except for what `add` puts there.
    static void Lay(Visitor visitor, Action add)
    {
        visitor.Run(() =>
        {
            GM.Reset(new Level(BoardText.Plain()));
            Pattern();
            // One move is left for the player, so that the board isn't shuffled.
            GM[1, 1]!.ResetPiece(GM.Normal, 2);
            add();
            GM.StartGame();
        });
        new Robot(visitor).WaitForBoard();
    }

    // Fills the board so that there is no line on it, and no move makes one.
    static void Pattern()
    {
        foreach (var cell in GM.Boards) cell.ResetPiece(GM.Normal, (cell.X + 2 * cell.Y) % 5);
    }

    static void Jewels(params (int X, int Y)[] places)
    {
        foreach (var (x, y) in places) GM[x, y]!.ResetPiece(GM.Normal, GM[middle]!.ColorIndex);
    }

    static void Act(Visitor visitor, string name, int pictures, Action add)
    {
        Lay(visitor, add);
        new Robot(visitor).Swipe(middle, next, 0);
        visitor.Film(name, pictures, boardOnly: true);
    }

    static void Strike<T>(Visitor visitor, string name) where T : PieceDefinition
    {
        Lay(visitor, static () => GM[middle]!.ResetPiece(GM.GetPieceType<T>(), 0));
        visitor.Run(static () => GM[middle]!.Hit());
        visitor.Film(name, 16, boardOnly: true);
    }

    static void Merge<TFirst, TSecond>(Visitor visitor, string name, int pictures = 20)
        where TFirst : PieceDefinition
        where TSecond : PieceDefinition =>
        Act(visitor, name, pictures, static () =>
        {
            GM[middle]!.ResetPiece(GM.GetPieceType<TFirst>(), 0);
            GM[next]!.ResetPiece(GM.GetPieceType<TSecond>(), 3);
        });
}
