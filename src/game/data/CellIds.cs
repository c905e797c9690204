namespace Glintmoor.Game.Data;

/// <summary>Ids of pieces in the level files, for code that needs a certain one. `Kinds` describes all of them.</summary>
public static class PieceIds
{
    public const int Jewel = 0, Row = 1, Column = 2, Bomb = 3, Rainbow = 4, Cross = 5, RainbowBomb = 6, RainbowCross = 7, Key = 8;
    public const int TimeBomb = 14, Butterfly = 19, Potion = 20, Compass = 26, CoveredCompass = 27, Pot = 28, Crystal = 29, Helm = 37;
    public const int Ice = 41, ThickIce = 42, IcedRow = 43, IcedColumn = 44;
}

/// <summary>Ids of panels in the level files.</summary>
public static class PanelIds
{
    public const int Floor = 0, Hole = 1, Wall = 2, Funnel = 3, MixedFunnel = 4, Books = 6, Smoke = 7, Chain = 8, Cage = 9;

    /// <summary>The lower left cell of a tap. The ids of its other three cells follow.</summary>
    public const int Tap = 22;
    public const int ColorBook = 26, ColorTile = 27, Tree = 30, Switch = 31, Shelf = 33, Gems = 34, Case = 35, Mould = 55;
    public const int PortalIn = 56, PortalOut = 57, Scroll = 65, Curtain = 66, Lamp = 67, Metal = 68;
}
