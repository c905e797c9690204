/*
 * Holds one static catalogue of piece and panel kinds and derives the lookups, the help's list and
 * the tables of game definitions from it. Static initialisers run from top to bottom: shared
 * novelties first, then the lists of kinds, then the joined `Panels`, the dictionaries by id and
 * `Novelties`, so each member must stay below what it reads. `Piece` and `Panel` turn an id from a
 * level into its kind, and `At` builds on them to tell what a cell introduces. `MakePieces` and
 * `MakePanels` run each kind's `Make`, hand the kind to the result with `Take`, and store it at
 * its id in an array without gaps.
 */
using Glintmoor.Engine;
using Glintmoor.Game.Boards.Engine;
using Glintmoor.Game.Data;
using static Glintmoor.Game.Boards.Elements.BoardEffects;
using static Glintmoor.Game.Boards.Elements.BoardViews;
using static Glintmoor.Game.Boards.Elements.Can;

namespace Glintmoor.Game.Boards.Elements;

/// <summary>
/// All kinds of pieces and panels, in the order of the level editor's palette. Whatever must know them reads them here: rules, views, the
/// levels' texts and their checks, random levels, the palette and the help.
/// </summary>
public static class Kinds
{
    /// <summary>
    /// These stand on their own because several kinds share them: four kinds of ice, two funnels
    /// and the four quarters of a tap. `Novelties` removes the repeats with `Distinct`, so the help
    /// has one entry for each. They must be declared above the lists, because static fields are set
    /// in the order of the text and a kind built earlier would store null as its `New`.
    /// </summary>
    static readonly Novelty
        Ice = new("ice", 381, "ice01", "A frozen jewel falls and matches like the others. That breaks its ice."),
        Funnels = new("funnels", 481, "creator", "New things come out of here."),
        Taps = new("taps", 241, "magicstone", "After eight matches beside it this stone bursts over the whole board.");

    // ---- What is neither a piece nor a panel ----

    static readonly Novelty
        Stones = new("stones", 6, "tile02", "Stones lie under the jewels. Each match on top takes a layer."),
        Portals = new("portals", 16, "portal-in", "What falls into a portal comes out of its twin."),
        Plates = new("plates", 51, "turnplate", "Four jewels on a plate turn with each move."),
        Belts = new("belts", 81, "belt-straight", "Belts carry their jewels on with each move.");

    // ---- Pieces ----

    const Can special = Fall | Match | Break | BeMade | Can.Burst;

    /// <summary>
    /// The order matters beyond the palette: `For` returns the first kind with a goal, so `Compass`
    /// has to stay before `CoveredCompass`, which counts for the same one. Ids are independent of
    /// the order but must be unique, or building the dictionary throws. The `Make` functions only
    /// run in `MakePieces`, so reading this list creates no definitions. A kind with a null code,
    /// such as `RainbowBomb`, can't be placed by a name in a level's text.
    /// </summary>
    public static IReadOnlyList<PieceKind> Pieces { get; } =
    [
        new(PieceIds.Jewel, "", "Jewel", static () => new NormalPiece(), special | BeShuffled | GiveWay)
        {
            // Setting `InColors` also fills `Pictures`, with one name for each letter in
            // `BoardViews.Letters`: "block" and the letter r give "block_r". Don't set `Pictures`
            // after it in the same initialiser, because initialisers run in order and the later
            // value would replace these names. It makes `HasColor` true as well.
            InColors = "block", Score = 60,
        },
        new(PieceIds.Row, "h", "Row", static () => new HorizontalPiece(), special) { InColors = "lineh", Made = 300, Score = 300 },
        new(PieceIds.Column, "v", "Column", static () => new VerticalPiece(), special) { InColors = "linev", Made = 300, Score = 300 },
        new(PieceIds.Bomb, "bomb", "Burst", static () => new BombPiece(), special) { InColors = "bomb", Made = 400, Score = 400 },
        new(PieceIds.Cross, "x", "Cross", static () => new XPiece(), special | GiveWay) { InColors = "x", Made = 500, Score = 500 },
        new(PieceIds.Rainbow, "*", "Rainbow", static () => new SpecialFive(), Fall | Break | BeMade)
        {
            Pictures = ["rainbow-orb"], Made = 500, Score = 500,
        },
        new(PieceIds.RainbowBomb, null, "", static () => new RainbowBombPiece(), Fall | Break | GiveWay)
        {
            Pictures = ["rainbow-bomb"], Score = 200,
        },
        new(PieceIds.RainbowCross, null, "", static () => new RainbowXPiece(), Fall | Break | GiveWay)
        {
            Pictures = ["rainbow-x"], Score = 200,
        },
        new(PieceIds.Key, "key", "Key", static () => new IcePopPiece(), Fall | GiveWay)
        {
            Pictures = ["sinker_key"], View = Counted<IcePop>, Score = 1000,
            New = new("keys", 41, "sinker_key", "Keys have to fall to the bright floor."),
        },
        new(PieceIds.Compass, "cmp", "Compass", static () => new JollyfishPiece(), Fall | Break | BreakBeside)
        {
            Pictures = ["compass01"], View = Counted<Jollyfish>, Score = 300, Goal = BLOCKER_TYPE.MOVABLE_BLOCKER_PIECE,
            New = new("compasses", 13, "compass01", "Compasses are collected by a match beside them."),
        },
        new(PieceIds.CoveredCompass, "cmp2", "Covered", static () => new Jollyfish2Piece(), Fall | Break | BreakBeside)
        {
            Pictures = ["compass02"], View = Counted<Jollyfish>, Score = 200, Goal = BLOCKER_TYPE.MOVABLE_BLOCKER_PIECE,
            New = new("covered compasses", 31, "compass02", "A covered compass takes two matches."),
        },
        new(PieceIds.Helm, "helm", "Helm", static () => new HelmPiece(), Fall | Break | GiveWay)
        {
            Pictures = ["helm"], View = Counted<Helm>, Score = 500, Goal = BLOCKER_TYPE.HELM,
            New = new("helms", 401, "helm", "Only special jewels take a helm."),
        },
        new(PieceIds.Pot, "pot", "Pot", static () => new ChocolateCaramelPiece(), Fall | Break | BreakBeside)
        {
            Pictures = ["magicpot"], Score = 300, Goal = BLOCKER_TYPE.INCREASER_HOLDER,
            Effect = ("Crash_increaserHolder", static () => Effect(Puff(10, 3, .9f, "smoke-puff"))),
            New = new("pots", 421, "magicpot", "A match beside a pot breaks it, and leaves smoke behind."),
        },
        new(PieceIds.Crystal, "cry", "Crystal", static () => new SugarCookiePiece(), Fall | BreakOnlyBeside | FeedCascades)
        {
            Pictures = ["crystal"], Score = 200, Goal = BLOCKER_TYPE.CHANGER_TO_NORMALBLOCK, GoalPicture = "Quartz",
            New = new("crystals", 501, "crystal", "A crystal becomes a jewel of the color that's matched beside it."),
        },
        new(PieceIds.Butterfly, "fly", "Butterfly", static () => new PenguinPiece(), Fall | Match | Break)
        {
            InColors = "butterfly", View = Butterfly, Score = 300, Brush = "butterfly-whole",
            New = new("butterflies", 121, "butterfly_b", "Butterflies match like jewels, and rise with each move."),
        },
        new(PieceIds.Potion, "flask", "Potion", static () => new MysteryPiece(), Fall | Match | Break | GiveWay)
        {
            InColors = "potion", View = Counted<Mystery>, Score = 200,
            Effect = ("MagicPotionCrash", static () => Effect(Burst(6, 5, .4f, "shard-glass"), Puff(8, 2.5f, .5f, "air-bubble"))),
            New = new("potions", 181, "potion_p", "Match a potion, and something comes out of it."),
        },
        new(PieceIds.TimeBomb, "time", "Time bomb", static () => new TimeBombPiece(), Fall | Match | Break | GiveWay)
        {
            InColors = "timebomb", View = Bomb, Score = 300, CountsDown = true,
            New = new("time bombs", 201, "timebomb_r", "Match a time bomb before its number is down to 0."),
        },
        new(PieceIds.Ice, "ice", "Ice", static () => new IceBrickPiece(), Fall | Match | Break | GiveWay)
        {
            InColors = "block", Cover = "ice01", Score = 200, New = Ice,
            Effect = ("CrashIceEffect", static () => Effect(Burst(9, 6, .45f, "shard-ice"), Puff(3, 1.5f, .6f, "dust", "#d8f4ff"))),
        },
        new(PieceIds.ThickIce, "ice2", "Thick ice", static () => new IceBrick2Piece(), Fall | Match | Break | GiveWay)
        {
            InColors = "block", Cover = "ice02", Score = 200, New = Ice,
        },
        new(PieceIds.IcedRow, "iceh", "Iced row", static () => new IceBrickHorizontalPiece(), Fall | Match | Break | GiveWay)
        {
            InColors = "lineh", Cover = "ice01", Score = 200, New = Ice,
        },
        new(PieceIds.IcedColumn, "icev", "Iced column", static () => new IceBrickVerticalPiece(), Fall | Match | Break | GiveWay)
        {
            InColors = "linev", Cover = "ice01", Score = 200, New = Ice,
        },
    ];

    // ---- Panels ----

    /// <summary>What stands in the way, or waits for something.</summary>
    public static IReadOnlyList<PanelKind> Obstacles { get; } =
    [
        new(PanelIds.Books, "bk", "Books", static () => new SnowPanel())
        {
            // The number of pictures is also the number of layers. Five names make `Most` 5 and
            // `HasNumber` true, so a number may follow "bk" in a level's text; a sixth picture
            // would raise `Most` to 6. The first name belongs to the last layer, so a new top
            // layer goes at the end. Kinds with `InColors` are different: their pictures are
            // colours, and `Most` stays 1.
            Pictures = ["magicbook01", "magicbook02", "magicbook03", "magicbook04", "magicbook05"], Score = 150,
            New = new("books", 361, "magicbook03", "Each match beside a pile of books takes one."),
        },
        new(PanelIds.ColorBook, "cb", "Colour book", static () => new ColorIcingPanel())
        {
            InColors = "book", Score = 200,
            New = new("coloured books", 141, "book_r", "A colored book opens to a match of its color beside it."),
        },
        new(PanelIds.Smoke, "sm", "Smoke", static () => new SnowmanPanel())
        {
            Pictures = ["growthSmoke", "growthSmoke02", "growthSmoke03"], Score = 200,
            Effect = ("GrowthSmokeCrashEffect", static () => Effect(Puff(9, 3, .9f, "smoke-puff"))),
            New = new("smoke", 261, "growthSmoke", "Match beside the smoke, or it spreads."),
        },
        new(PanelIds.Chain, "ch", "Chain", static () => new LockedPanel())
        {
            Pictures = ["chain01", "chain02", "chain03"], IsInFront = true, Score = 150, HoldsPiece = true,
            New = new("chains", 321, "chain01", "A match frees a chained jewel. The next one takes it."),
        },
        new(PanelIds.Cage, "cg", "Cage", static () => new CagePanel())
        {
            Pictures = ["cage", "cage02", "cage03"], IsInFront = true, IsAround = true, Score = 200, HoldsPiece = true,
            New = new("cages", 61, "cage", "A caged jewel stays where it is. Match it, and the cage breaks."),
        },
        new(PanelIds.Curtain, "cu", "Curtain", static () => new SpiderWebPanel())
        {
            Pictures = ["curtain01", "curtain02", "curtain03"], Score = 150, IsPassed = true,
            Effect = ("CurtainBlockEffect", static () => Effect(Burst(8, 4, .5f, "shard-curtain"))),
            New = new("curtains", 101, "curtain01", "Jewels fall through curtains. A match beside one takes it down."),
        },
        new(PanelIds.Metal, "mt", "Metal", static () => new MetalBrickPanel())
        {
            Pictures = ["metalbrick", "metalbrick02", "metalbrick03"], Score = 200,
            New = new("metal", 341, "metalbrick", "Only special jewels break metal."),
        },
        new(PanelIds.Lamp, "lamp", "Lamp", static () => new LampPanel())
        {
            Pictures = ["lamp-off", "lamp-on"], View = Lantern, Effect = ("BrokenLampEffect", BrokenLamp),
            New = new("lamps", 301, "lamp-off", "A match beside a lamp lights it. Once all are lit, they go."),
        },
        new(PanelIds.Gems, "gem", "Gems", static () => new MagicGemCushionPanel())
        {
            Pictures = ["magicgem-cushion"], View = Surface<ArmedView>, Score = 150, IsLasting = true,
            New = new("gems", 441, "magicgem-cushion", "Match beside a cushion for a diamond. It gives one with each move."),
        },
        new(PanelIds.Tap, "tap", "Tap", static () => new BurstCakePanelA())
        {
            Pictures = ["magicstone"], View = StoneTap, Quarters = [PanelIds.Tap, 23, 24, 25], Score = 500, New = Taps,
        },
        new(23, null, "", static () => new BurstCakePanelB()) { Pictures = ["magicstone"], View = StoneTap, New = Taps },
        new(24, null, "", static () => new BurstCakePanelC()) { Pictures = ["magicstone"], View = StoneTap, New = Taps },
        new(25, null, "", static () => new BurstCakePanelD()) { Pictures = ["magicstone"], View = StoneTap, New = Taps },
        new(PanelIds.Shelf, "shelf", "Bookshelf", static () => new PancakeFountainPlatePanel())
        {
            Pictures = ["bookshelf"], View = Bookshelf, Quarters = [PanelIds.Shelf, PanelIds.Shelf, PanelIds.Shelf, PanelIds.Shelf], IsLasting = true,
            Score = 150, Effect = ("BookShelfDustEffect", static () => Effect(Puff(7, 2, .9f, "dust", "#fff0d0"))),
            New = new("shelves", 281, "bookshelf", "A bookshelf gives a book for each match beside it."),
        },
        new(PanelIds.Tree, "tree", "Tree", static () => new LavaCakePlatePanel())
        {
            Pictures = ["candytree"], View = FruitTree, Quarters = [PanelIds.Tree, PanelIds.Tree, PanelIds.Tree, PanelIds.Tree], IsLasting = true,
            Score = 100, Effect = ("CandyTreeEffect", static () => Effect(Burst(10, 5, .5f, "leaf"))),
            New = new("trees", 701, "candytree", "After four matches beside it a tree throws special jewels."),
        },
        new(PanelIds.Case, "case", "Case", static () => new JamJarPanel())
        {
            InColors = "jewelcase", View = JewelCase, IsLasting = true,
            Effect = ("JewelCaseEffect", static () => Effect(Burst(5, 3, .35f, "stardust"))),
            New = new(
                "cases", 601, "jewelcase_b", "Three jewels of its color from above fill a case. Then all others of that color are gone."),
        },
        new(PanelIds.Mould, "mould", "Mould", static () => new CookieCutterPanel())
        {
            InColors = "mould", IsLasting = true,
            New = new("moulds", 221, "mould_g", "The first jewel of its color above a mold becomes a special one."),
        },
        new(PanelIds.Scroll, null, "Scroll", static () => new MagicScrollPanel())
        {
            Pictures = ["magicscroll02"], View = Surface<MagicScroll>, IsPassed = true,
            New = new("scrolls", 21, "magicscroll_m", "A scroll rolls up a little with each match beside it."),
        },
    ];

    /// <summary>Where pieces lie, where they come from, and where they can't be.</summary>
    public static IReadOnlyList<PanelKind> Floors { get; } =
    [
        new(PanelIds.Floor, ".", "Floor", static () => new BasicPanel()) { HoldsPiece = true, Brush = "board-cell" },
        new(PanelIds.Hole, "-", "Hole", static () => new EmptyPanel()) { IsPassed = true, IsLasting = true, Brush = "cell-hole", HasFloor = false },
        new(PanelIds.Wall, "wall", "Wall", static () => new InvisibleObstructionPanel()) { IsLasting = true, Brush = "cell-wall", HasFloor = false },
        new(PanelIds.ColorTile, "tile", "Colour tile", static () => new ColorChangerPanel())
        {
            Pictures = ["colorchanger"], IsAround = true, HoldsPiece = true,
            New = new("colour tiles", 161, "colorchanger", "This tile changes the color of its jewel with each move."),
        },
        new(PanelIds.Funnel, "in", "Funnel", static () => new CreatorPanel())
        {
            Pictures = ["creator"], View = Funnel, IsInFront = true, HasFloor = false, New = Funnels, IsLasting = true,
        },
        new(PanelIds.MixedFunnel, "mix", "Mixed funnel", static () => new CreatorPiecePanel())
        {
            Pictures = ["creator-piece"], View = Funnel, IsInFront = true, HasFloor = false, New = Funnels, IsLasting = true,
        },
        new(PanelIds.Switch, "sw", "Switch", static () => new SwitchPanel())
        {
            Pictures = ["switch01", "switch02", "switch03", "switch04"], View = SwitchFunnel, IsAround = true, HoldsPiece = true,
            New = new("switches", 461, "switch01", "Jewels jump from one of these to the next."),
        },
        new(PanelIds.PortalIn, null, "", static () => new PortalA()) { HoldsPiece = true },
        new(PanelIds.PortalOut, null, "", static () => new PortalB()) { HoldsPiece = true },
    ];

    /// <summary>
    /// Floors come first, which sets the order for whoever walks through the whole list. The spread
    /// copies both lists once, while the class is initialised, so this property has to stay below
    /// `Obstacles` and `Floors`; above them it would meet null and the class couldn't be
    /// initialised.
    /// </summary>
    public static IReadOnlyList<PanelKind> Panels { get; } = [.. Floors, .. Obstacles];

    // ---- By number; none at ids that no kind has ----

    static readonly Dictionary<int, PieceKind> pieces = Pieces.ToDictionary(static k => k.Id);
    /// <summary>
    /// Floors and obstacles share one range of ids, so an id used in either list is taken for both.
    /// `ToDictionary` throws on a duplicate, and since this runs in the static initialiser, one
    /// repeated id makes the whole class unusable. Pieces have a dictionary of their own, so a
    /// piece and a panel may have the same number.
    /// </summary>
    static readonly Dictionary<int, PanelKind> panels = Panels.ToDictionary(static k => k.Id);

    /// <summary>
    /// Gives null for an id without a kind instead of throwing, so callers need a null check, as
    /// `At` does with `?.`. This differs from the table of `MakePieces`, where a filler takes the
    /// place of a missing kind.
    /// </summary>
    public static PieceKind? Piece(int id) => pieces.GetValueOrDefault(id);
    /// <summary>
    /// Quarters of a tap have kinds of their own, so 23 gives the lower right one, though it has no
    /// code and no title. Trees and bookshelves use the same id in all four cells, and each cell
    /// leads to the same kind. Unknown ids give null.
    /// </summary>
    public static PanelKind? Panel(int id) => panels.GetValueOrDefault(id);

    /// <summary>The first kind of piece that counts for the goal, or null.</summary>
    public static PieceKind? For(BLOCKER_TYPE goal) => Pieces.FirstOrDefault(k => k.Goal == goal);

    // ---- What players get to know ----

    /// <summary>Everything new that players meet, in the order of the levels.</summary>
    public static IReadOnlyList<Novelty> Novelties { get; } =
    [
        .. Pieces.Concat<Kind>(Panels).Select(static k => k.New).OfType<Novelty>()
            .Concat([Stones, Portals, Plates, Belts]).Distinct().OrderBy(static n => n.From),
    ];

    /// <summary>The novelties in a cell when the level begins.</summary>
    public static IEnumerable<Novelty> At(Level.GameData level, int cell)
    {
        // As an iterator, this method reads nothing until its result is enumerated, so a missing
        // array or a cell out of range only throws then. `panels`, `pieces`, `backlayers` and
        // `conveyorInfos` must be present; the `!` only quiets the compiler. The panel comes
        // before the piece, so a caged key gives "cages" and then "keys".
        if (Panel(level.panels![cell])?.New is { } panel) yield return panel;
        // Kinds without a `New`, such as the plain jewel, add nothing here. Cells aren't compared
        // with each other, so a caller that walks over a board gets the same novelty once for each
        // cell that has it and must drop the repeats itself.
        if (Piece(level.pieces![cell])?.New is { } piece) yield return piece;
        // Zero already counts as stones here; only a negative value means that the cell has none.
        if (level.backlayers![cell] >= 0) yield return Stones;
        // `portalTypes` may be null: the comparison is then false and the cell has no portal. This
        // array alone announces portals, because the kinds `PortalIn` and `PortalOut` have no
        // `New`.
        if (level.portalTypes?[cell] > 0) yield return Portals;
        // A null or empty entry means that nothing moves this cell. Otherwise the entry is
        // converted, and its image type decides: `DEFAULT` gives belts, and any other type gives
        // plates.
        if (level.conveyorInfos![cell] is { Length: > 0 } belt)
            yield return ConveyorControl.ConvertToPanelInfo(belt).ImageType == ConveyorControl.IMAGE_TYPE.DEFAULT ? Belts : Plates;
        // `sinkerGoal` is a flat list of pairs, column and then row, so its length must be even.
        // Cells count nine to a row, while the goal's rows run the other way: cell 75 is column 75
        // % 9 = 3 and row 8 - 75 / 9 = 0, so the pair 3, 0 matches it. Null means no such goals. A
        // key that begins on a goal cell gives "keys" twice, once as a piece and once here.
        if (level.sinkerGoal?.Chunk(2).Any(place => place[0] == cell % 9 && place[1] == 8 - cell / 9) == true)
            yield return pieces[PieceIds.Key].New!;
    }

    // ---- The rules ----

    // Highest ids that level files may contain. Where no kind has an id, `DummyPiece` or `DummyPanel` stands in.
    const int lastPiece = 46, lastPanel = 68;

    /// <summary>
    /// Returns new definitions on each call, added to `owner`, in an array whose index is the
    /// piece's id. No slot is left null, so a caller may look up any id within its length without a
    /// check. The kinds themselves are shared by all calls.
    /// </summary>
    public static PieceDefinition[] MakePieces(SceneObject owner)
    {
        // Ids serve as indexes from 0, hence the + 1: the table has at least 47 slots, for ids 0
        // to 46. A kind with a higher id makes it longer by itself; an id of 50 would give 51
        // slots.
        var table = new PieceDefinition[Math.Max(lastPiece, pieces.Keys.Max()) + 1];
        foreach (var kind in Pieces.OrderBy(static k => k.Id))
        {
            // The definition takes its kind's data before `owner` adds it, so whatever the adding
            // sets off finds that data in place. Keep the two steps in this order. The loop goes
            // by id and not by the palette's order, so moving an entry in `Pieces` doesn't change
            // the order in which definitions are added.
            var made = kind.Make();
            made.Take(kind);
            table[kind.Id] = owner.Add(made);
        }
        // This must follow the loop, because it borrows the skin and sprites of the definition at
        // 0; some kind of piece must therefore have the id 0. One filler serves all empty slots,
        // so a change to it shows at each id without a kind. `??=` leaves the slots that the loop
        // has filled as they are.
        var filler = owner.Add(new DummyPiece { skin = table[0].skin, sprites = table[0].sprites });
        for (var id = 0; id < table.Length; id++) table[id] ??= filler;
        return table;
    }

    /// <summary>
    /// Does for panels what `MakePieces` does for pieces, with a table that has no null slots. A
    /// tap needs four definitions, because `BurstCakePanel` finds its lower left cell from the
    /// `Type` of its class. A tree or bookshelf needs only one, as it reads the quarter from the
    /// `Index` in the cell's own info.
    /// </summary>
    public static PanelDefinition[] MakePanels(SceneObject owner)
    {
        // At least 69 slots, for ids 0 to 68, and more if a kind has a higher id. The highest id
        // is taken from floors and obstacles together.
        var table = new PanelDefinition[Math.Max(lastPanel, panels.Keys.Max()) + 1];
        foreach (var kind in Panels.OrderBy(static k => k.Id))
        {
            // `Make` must return a new object each time, as the definition is filled from its kind
            // and then belongs to this `owner`; a shared one would end up in the tables of several
            // owners.
            var made = kind.Make();
            made.Take(kind);
            table[kind.Id] = owner.Add(made);
        }
        // This filler never gets a kind through `Take`, so its two flags are set by hand. Unlike
        // the filler for pieces it borrows nothing from slot 0, so no panel needs that id. All ids
        // without a kind share this one object.
        var filler = owner.Add(new DummyPanel { hasDefaultPanel = true, hasNoSkin = true });
        for (var id = 0; id < table.Length; id++) table[id] ??= filler;
        return table;
    }
}
