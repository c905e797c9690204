using Glintmoor.Engine;
using Glintmoor.Game.Boards.Elements;
using static Glintmoor.Game.Devtools.Editor.LEItem;

namespace Glintmoor.Game.Devtools.Editor;

/// Everything that a level's text can say of a cell, as brushes on four leaves.
static class Palette
{
    public static readonly (string Icon, string Title)[] Leaves =
    [
        ("block_g", "Jewels"),
        ("sinker_key", "Finds"),
        ("magicbook03", "Obstacles"),
        ("turnplate", "Floor"),
    ];

    /// From chance over the six colours to the one that the whole level shares.
    static readonly string[] colors = ["-any", .. BoardViews.Letters.Select(static l => $"_{l}"), "-one"];

    static LEImage[] Each(string sprite) => [.. colors.Select(c => new LEImage(sprite + c))];
    static LEImage[] Of(params string[] sprites) => [.. sprites.Select(static s => new LEImage(s))];
    static int[] Count(int from, int count) => [.. Enumerable.Range(from, count)];

    /// A quarter of a picture that lies over two by two cells.
    static LEImage Quarter(string sprite, int right, int up) => new(sprite, part: new Box(right / 2f, up / 2f, .5f, .5f));

    static LEItem Piece(string title, int kind, string sprite) => new() { Title = title, index = kind, icon = new(sprite) };

    static LEItem Colored(string title, int kind, LEImage[] pictures) => new()
    {
        Title = title,
        index = kind,
        color = COLOR.RANDOM,
        icon = pictures[0].Copy(),
        variantImages = pictures,
        Event_btn_type = BTN_TYPE.POINTER_ON_COLOR,
        Event_btn_index = Count(0, pictures.Length),
    };

    static LEItem Jewel(string title, COLOR color) =>
        new() { Title = title, color = color, icon = new("block" + colors[(int)color]), variantImages = Each("block") };

    /// Frozen jewels are drawn small, below their ice.
    static LEItem Frozen(string title, int kind, string jewel, string ice)
    {
        var item = Colored(title, kind, Each(jewel));
        item.subImages = Of(ice);
        return item;
    }

    static LEItem Panel(string title, int kind, string sprite, LOCATION location = LOCATION.BACK) =>
        new() { Title = title, type = TYPE.PANEL, index = kind, location = location, icon = new(sprite) };

    static LEItem Layered(string title, int kind, LOCATION location, params string[] sprites) => new()
    {
        Title = title,
        type = TYPE.PANEL,
        index = kind,
        location = location,
        strength = STRENGTH.s1,
        icon = new(sprites[0]),
        variantImages = Of(sprites),
        Event_btn_type = BTN_TYPE.POINTER_ON_STRENGTH,
        Event_btn_index = Count(1, sprites.Length),
    };

    static LEItem ColoredPanel(string title, int kind, string sprite)
    {
        var item = Colored(title, kind, Each(sprite));
        (item.type, item.location) = (TYPE.PANEL, LOCATION.BACK);
        return item;
    }

    /// Parts as each kind counts them: a tap against the clock from the upper right, the others row by row from the lower left.
    static LEItem Large(string title, int kind, string sprite) => new()
    {
        Title = title,
        type = TYPE.PANEL,
        index = kind,
        location = LOCATION.BACK,
        strength = STRENGTH.s1,
        icon = new(sprite),
        variantImages = kind == LECell.Burst
            ? [Quarter(sprite, 1, 1), Quarter(sprite, 0, 1), Quarter(sprite, 0, 0), Quarter(sprite, 1, 0)]
            : [Quarter(sprite, 0, 0), Quarter(sprite, 1, 0), Quarter(sprite, 0, 1), Quarter(sprite, 1, 1)],
    };

    static LEItem Plate(string title, int kind, string name, int turn) => new()
    {
        Title = title,
        type = TYPE.CONVEYOR,
        index = kind,
        icon = new("turnplate", flip: kind == LECell.CounterclockwiseItem),
        variantImages = [.. Enumerable.Range(0, 4)
            .Select(q => new LEImage("turnplate-quarter", (q - turn) * 90, flip: kind == LECell.CounterclockwiseItem))],
        ObjectName = name,
    };

    static LEItem Portal(string title, PORTAL way, string sprite) => new()
    {
        Title = title,
        type = TYPE.PORTAL,
        portal = way,
        icon = new(sprite),
        variantImages = Of([.. Enumerable.Range(1, 6).Select(n => n == 1 ? sprite : $"{sprite}0{n}")]),
    };

    static LEItem Mark(string title, int index, string sprite) =>
        new() { Title = title, type = TYPE.ETC, index = index, icon = new(sprite) };

    public static LEItem[][] Make()
    {
        var bomb = Colored("Time bomb", 14, Each("timebomb"));
        bomb.passParameter = 9;
        var switches = Layered("Switch", LECell.Switch, LOCATION.BACK, "switch01", "switch02", "switch03", "switch04");
        switches.Event_btn_type = BTN_TYPE.POINTER_SWITCH_GROUP;
        switches.switchPanelGroupIndex = 1;
        switches.subImages = Of("switch01-cup", "switch02-cup", "switch03-cup", "switch04-cup");
        var lamp = Layered("Lamp", LECell.Lamp, LOCATION.BACK, "lamp-off", "lamp-on");
        var stones = new LEItem
        {
            Title = "Stones",
            type = TYPE.SHADE,
            backlayers = SHADED.ONE,
            icon = new("tile01"),
            variantImages = Of("tile01", "tile02", "tile03"),
            Event_btn_type = BTN_TYPE.POINTER_ON_SHADE,
            Event_btn_index = Count(0, 3),
        };
        var belt = new LEItem
        {
            Title = "Belt",
            type = TYPE.CONVEYOR,
            index = LECell.BeltItem,
            icon = new("belt-straight"),
            variantImages = Of("belt-straight", "belt-corner"),
        };
        var scroll = new LEItem
        {
            Title = "Scroll",
            type = TYPE.PANEL,
            index = LECell.Scroll,
            location = LOCATION.FRONT,
            icon = new("magicscroll_m"),
            variantImages = Of("magicscroll03", "magicscroll02", "magicscroll01"),
        };
        return
        [
            [
                Jewel("Any", COLOR.RANDOM),
                Jewel("Red", COLOR.RED),
                Jewel("Yellow", COLOR.YELLOW),
                Jewel("Green", COLOR.GREEN),
                Jewel("Blue", COLOR.BLUE),
                Jewel("Purple", COLOR.PURPLE),
                Jewel("Orange", COLOR.ORANGE),
                Jewel("Shared", COLOR.SHARED),
                Colored("Row", 1, Each("lineh")),
                Colored("Column", 2, Each("linev")),
                Colored("Burst", 3, Each("bomb")),
                Colored("Cross", 5, Each("x")),
                Piece("Rainbow", 4, "rainbow-orb"),
                Piece("Empty", -1, "cell-vacant"),
            ],
            [
                Piece("Key", 8, "sinker_key"),
                Piece("Compass", 26, "compass01"),
                Piece("Covered", 27, "compass02"),
                Piece("Helm", 37, "helm"),
                Piece("Pot", 28, "magicpot"),
                Piece("Crystal", 29, "crystal"),
                Colored("Butterfly", 19, Each("butterfly-whole")),
                Colored("Potion", 20, Each("potion")),
                bomb,
                Frozen("Ice", 41, "block", "ice01"),
                Frozen("Thick ice", 42, "block", "ice02"),
                Frozen("Iced row", 43, "lineh", "ice01"),
                Frozen("Iced column", 44, "linev", "ice01"),
            ],
            [
                Layered("Books", 6, LOCATION.BACK, "magicbook01", "magicbook02", "magicbook03", "magicbook04", "magicbook05"),
                ColoredPanel("Colour book", 26, "book"),
                Layered("Smoke", 7, LOCATION.BACK, "growthSmoke", "growthSmoke02", "growthSmoke03"),
                Layered("Chain", 8, LOCATION.FRONT, "chain01", "chain02", "chain03"),
                Layered("Cage", 9, LOCATION.FRONT, "cage", "cage02", "cage03"),
                Layered("Curtain", 66, LOCATION.BACK, "curtain01", "curtain02", "curtain03"),
                Layered("Metal", 68, LOCATION.BACK, "metalbrick", "metalbrick02", "metalbrick03"),
                lamp,
                Panel("Gems", 34, "magicgem-cushion"),
                Large("Tap", LECell.Burst, "magicstone"),
                Large("Bookshelf", LECell.Shelf, "bookshelf"),
                Large("Tree", LECell.Tree, "candytree"),
                ColoredPanel("Case", 35, "jewelcase"),
                ColoredPanel("Mould", 55, "mould"),
                scroll,
            ],
            [
                Panel("Floor", 0, "board-cell"),
                Panel("Hole", 1, "cell-hole"),
                Panel("Wall", 2, "cell-wall"),
                stones,
                Panel("Colour tile", 27, "colorchanger"),
                Mark("Keys go here", 0, "sinker-goal"),
                Mark("Butterflies come", 1, "climber-spawn"),
                belt,
                Plate("Plate, right", LECell.ClockwiseItem, "Panel_Plate_Clockwise(Spinner)", 1),
                Plate("Plate, left", LECell.CounterclockwiseItem, "Panel_Plate_Counterclockwise(Spinner)", 2),
                Portal("Way in", PORTAL.IN, "portal-in"),
                Portal("Way out", PORTAL.OUT, "portal-out"),
                Panel("Funnel", 3, "creator"),
                Panel("Mixed funnel", 4, "creator-piece"),
                switches,
            ],
        ];
    }
}
