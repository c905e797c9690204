using Glintmoor.Engine;

namespace Glintmoor.Game.Boards.Elements;

/// Which kind stands at which id of the level files, and what it can do. A wrong flag breaks the game:
/// F falls, M matches by colour, K is kept by a shuffle, D can be destroyed, S is hit by matches beside it, C makes matches.
public static class Kinds
{
    public const int LastPiece = 46, LastPanel = 68;

    static readonly string[] letters = BoardViews.Letters;
    static string[] Colored(string prefix) => [.. letters.Select(l => $"{prefix}_{l}")];

    sealed record PieceKind(
        int Id, Func<PieceDefinition> Make, string Flags, string[] Sprites,
        string[]? Skin = null, int Create = 0, int Destroy = 100);

    static readonly PieceKind[] pieces =
    [
        new(0, () => new NormalPiece(), "FMDC", Colored("block"), Destroy: 60),
        new(1, () => new HorizontalPiece(), "FMKDC", Colored("lineh"), Create: 300, Destroy: 300),
        new(2, () => new VerticalPiece(), "FMKDC", Colored("linev"), Create: 300, Destroy: 300),
        new(3, () => new BombPiece(), "FMKDC", Colored("bomb"), Create: 400, Destroy: 400),
        new(4, () => new SpecialFive(), "FKDC", ["rainbow-orb"], Create: 500, Destroy: 500),
        new(5, () => new XPiece(), "FMKDC", Colored("x"), Create: 500, Destroy: 500),
        new(6, () => new RainbowBombPiece(), "FKD", ["rainbow-bomb"], Destroy: 200),
        new(7, () => new RainbowXPiece(), "FKD", ["rainbow-x"], Destroy: 200),
        new(8, () => new IcePopPiece(), "F", ["sinker_key"], ["IcePop"], Destroy: 1000),
        new(14, () => new TimeBombPiece(), "FMKD", Colored("timebomb"), Destroy: 300),
        new(19, () => new PenguinPiece(), "FMKD", Colored("butterfly"), Destroy: 300),
        new(20, () => new MysteryPiece(), "FMKD", Colored("potion"), Destroy: 200),
        new(26, () => new JollyfishPiece(), "FDS", ["compass01"], ["BLOCKER_MOVABLE_BLOCKER_PIECE"], Destroy: 300),
        new(27, () => new Jollyfish2Piece(), "FDS", ["compass02"], ["CoveredCompass"], Destroy: 200),
        new(28, () => new ChocolateCaramelPiece(), "FDS", ["magicpot"], ["BLOCKER_INCREASER_HOLDER"], Destroy: 300),
        new(29, () => new SugarCookiePiece(), "FDS", ["crystal"], ["BLOCKER_CHANGER_TO_NORMALBLOCK"], Destroy: 200),
        new(37, () => new HelmPiece(), "FD", ["helm"], ["Helm"], Destroy: 500),
        new(41, () => new IceBrickPiece(), "FMKD", Colored("block"), Colored("IceBrick"), Destroy: 200),
        new(42, () => new IceBrick2Piece(), "FMKD", Colored("block"), Colored("IceBrick2"), Destroy: 200),
        new(43, () => new IceBrickHorizontalPiece(), "FMKD", Colored("lineh"), Colored("IceBrickHorizontal"), Destroy: 200),
        new(44, () => new IceBrickVerticalPiece(), "FMKD", Colored("linev"), Colored("IceBrickVertical"), Destroy: 200),
    ];

    /// The number of skins caps a panel's layers. f: in front of the piece, a: around it, b: plain floor behind, n: no view of its own.
    sealed record PanelKind(int Id, Func<PanelDefinition> Make, string Flags, string[] Skin, int Destroy = 0);

    static string[] Layers(string name, int count) => [.. Enumerable.Range(1, count).Select(i => $"{name}{i}")];

    static readonly PanelKind[] panels =
    [
        new(0, () => new BasicPanel(), "bn", []),
        new(1, () => new EmptyPanel(), "n", []),
        new(2, () => new InvisibleObstructionPanel(), "n", []),
        new(3, () => new CreatorPanel(), "f", ["Creator"]),
        new(4, () => new CreatorPiecePanel(), "f", ["CreatorPiece"]),
        new(6, () => new SnowPanel(), "b", Layers("Books", 5), 150),
        new(7, () => new SnowmanPanel(), "b", Layers("Smoke", 3), 200),
        new(8, () => new LockedPanel(), "bf", Layers("Chain", 3), 150),
        new(9, () => new CagePanel(), "bfa", Layers("Cage", 3), 200),
        new(22, () => new BurstCakePanelA(), "b", ["StoneTap"], 500),
        new(23, () => new BurstCakePanelB(), "b", ["StoneTap"], 0),
        new(24, () => new BurstCakePanelC(), "b", ["StoneTap"], 0),
        new(25, () => new BurstCakePanelD(), "b", ["StoneTap"], 0),
        new(26, () => new ColorIcingPanel(), "b", Colored("ColorBook"), 200),
        new(27, () => new ColorChangerPanel(), "ba", ["ColorTile"]),
        new(30, () => new LavaCakePlatePanel(), "b", ["BlockSpreader"], 100),
        new(31, () => new SwitchPanel(), "ba", Layers("Switch", 4)),
        new(33, () => new PancakeFountainPlatePanel(), "b", ["Bookshelf"], 150),
        new(34, () => new MagicGemCushionPanel(), "b", ["GemCushion"], 150),
        new(35, () => new JamJarPanel(), "b", ["JewelCase"]),
        new(55, () => new CookieCutterPanel(), "b", ["Mould"]),
        new(56, () => new PortalA(), "bn", []),
        new(57, () => new PortalB(), "bn", []),
        new(65, () => new MagicScrollPanel(), "b", ["Scroll"]),
        new(66, () => new SpiderWebPanel(), "b", Layers("Curtain", 3), 150),
        new(67, () => new LampPanel(), "b", ["Lamp"]),
        new(68, () => new MetalBrickPanel(), "b", Layers("Metal", 3), 200),
    ];

    /// The ids that levels may use; at all others stand fillers.
    public static IReadOnlySet<int> KnownPieces { get; } = pieces.Select(k => k.Id).ToHashSet();
    public static IReadOnlySet<int> KnownPanels { get; } = panels.Select(k => k.Id).ToHashSet();

    public static int SkinCount(int panel) => panels.First(k => k.Id == panel).Skin.Length;

    /// What making one and destroying one is worth.
    public static (int Create, int Destroy) ScoresOf(int id, bool isPanel) =>
        isPanel ? (0, panels.First(k => k.Id == id).Destroy)
            : pieces.First(k => k.Id == id) is var kind ? (kind.Create, kind.Destroy)
            : default;

    public static PieceDefinition[] Pieces(SceneObject owner)
    {
        var table = new PieceDefinition[LastPiece + 1];
        foreach (var kind in pieces)
        {
            var made = kind.Make();
            bool Has(char flag) => kind.Flags.Contains(flag);
            (made.isFallable, made.isMatchable, made.ignoreShuffle) = (Has('F'), Has('M'), Has('K'));
            (made.isDestroyable, made.isSplashHitable, made.hasMatchCondition) = (Has('D'), Has('S'), Has('C'));
            (made.createScore, made.destroyScore, made.sprites, made.skin) =
                (kind.Create, kind.Destroy, kind.Sprites, kind.Skin ?? kind.Sprites);
            table[kind.Id] = owner.Add(made);
        }
        var filler = owner.Add(new DummyPiece { skin = table[0].skin, sprites = table[0].sprites });
        for (var id = 0; id < table.Length; id++) table[id] ??= filler;
        return table;
    }

    public static PanelDefinition[] Panels(SceneObject owner)
    {
        var table = new PanelDefinition[LastPanel + 1];
        foreach (var kind in panels)
        {
            var made = kind.Make();
            bool Has(char flag) => kind.Flags.Contains(flag);
            (made.isFront, made.isAround, made.hasDefaultPanel, made.hasNoSkin) = (Has('f'), Has('a'), Has('b'), Has('n'));
            (made.skin, made.destroyScore) = (kind.Skin, kind.Destroy);
            table[kind.Id] = owner.Add(made);
        }
        var filler = owner.Add(new DummyPanel { hasDefaultPanel = true, hasNoSkin = true });
        for (var id = 0; id < table.Length; id++) table[id] ??= filler;
        return table;
    }
}
