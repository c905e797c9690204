/*
 * Builds the editor's brushes, one LEItem each, sorted into the four tabs that `Leaves` names.
 * Make draws most of them from the `Kinds` tables: the two Of methods look at a kind's traits and
 * hand it to the builder that fits, such as Colored, Layered or Large. Brushes for things that are
 * no kind, such as jewels, portals and belts, are written out by hand. Apart from the fixed names
 * no state is kept, so each call of Make gives new items.
 */
using Glintmoor.Engine;
using Glintmoor.Game.Boards.Elements;
using Glintmoor.Game.Data;
using static Glintmoor.Game.Devtools.Editor.LEItem;

namespace Glintmoor.Game.Devtools.Editor;

/// <summary>Brushes for everything that a level's text can say of a cell, on four tabs.</summary>
static class Palette
{
    /// <summary>
    /// The order has to match the four arrays that Make returns, since tabs and brushes are only
    /// tied by their index.
    /// </summary>
    public static readonly (string Icon, string Title)[] Leaves =
    [
        ("block_g", "Jewels"),
        ("sinker_key", "Finds"),
        ("magicbook03", "Obstacles"),
        ("turnplate", "Floor"),
    ];

    // Endings of the sprites' names, by `COLOR`: random, the six colours, and the one that all "shared" cells of a level have.
    static readonly string[] colors = ["-any", .. BoardViews.Letters.Select(static l => $"_{l}"), "-one"];

    /// <summary>
    /// The pictures come in the order of `colors`, so the number of a `COLOR` is also the index of
    /// its picture.
    /// </summary>
    static LEImage[] Each(string sprite) => [.. colors.Select(c => new LEImage(sprite + c))];
    static LEImage[] Of(params string[] sprites) => [.. sprites.Select(static s => new LEImage(s))];
    /// <summary>
    /// The second argument is a length and not an end: Count(1, 3) gives 1, 2, 3.
    /// </summary>
    static int[] Count(int from, int count) => [.. Enumerable.Range(from, count)];

    // A quarter of a picture that lies over two by two cells.
    static LEImage Quarter(string sprite, int right, int up) => new(sprite, part: new Box(right / 2f, up / 2f, .5f, .5f));

    // ---- Kinds ----

    static LEItem Of(PieceKind kind)
    {
        // A piece counts as coloured only if it has a colour and also a name for its coloured
        // pictures. Otherwise it gets a plain brush, whose icon is the first picture unless the
        // kind names a `Brush`.
        if (kind is not { HasColor: true, InColors: { } name })
            return new() { Title = kind.Title, index = kind.Id, icon = new(kind.Brush ?? kind.Pictures[0]) };
        var item = Colored(kind, Each(kind.Brush ?? name));
        if (kind.Cover != null) item.subImages = Of(kind.Cover);
        if (kind.CountsDown) item.passParameter = 9;
        return item;
    }

    static LEItem Of(PanelKind kind)
    {
        // The first match wins, so the order matters: a kind with `Quarters` becomes a large brush
        // even if its `Most` is above 1, and a coloured one gets colours to choose from instead of
        // layers.
        var item = kind switch
        {
            { Id: PanelIds.Scroll } => Scroll(kind),
            { Quarters: not null } => Large(kind),
            { InColors: { } name } => Colored(kind, Each(name)),
            { Most: > 1 } => Layered(kind),
            _ => new() { Title = kind.Title, index = kind.Id, icon = new(kind.Brush ?? kind.Pictures[0]) },
        };
        // Set here for all cases, because the builders leave the type open. Scroll has chosen its
        // location already and keeps it; the others get front or back from the kind.
        item.type = TYPE.PANEL;
        if (item.location == LOCATION.NONE) item.location = kind.IsInFront ? LOCATION.FRONT : LOCATION.BACK;
        return item;
    }

    /// <summary>
    /// Starts with the random colour, whose picture is the first. The buttons' numbers are indexes
    /// into the pictures: with eight pictures they run from 0 to 7.
    /// </summary>
    static LEItem Colored(Kind kind, LEImage[] pictures) => new()
    {
        Title = kind.Title,
        index = kind.Id,
        color = COLOR.RANDOM,
        icon = pictures[0].Copy(),
        variantImages = pictures,
        Event_btn_type = BTN_TYPE.POINTER_ON_COLOR,
        Event_btn_index = Count(0, pictures.Length),
    };

    static LEItem Layered(PanelKind kind)
    {
        // The buttons count layers from 1, while the pictures count from 0: a `Most` of 3 gives
        // the buttons 1, 2, 3 beside the picture indexes 0, 1, 2.
        var item = new LEItem
        {
            Title = kind.Title,
            index = kind.Id,
            strength = STRENGTH.s1,
            icon = new(kind.Pictures[0]),
            variantImages = Of(kind.Pictures),
            Event_btn_type = BTN_TYPE.POINTER_ON_STRENGTH,
            Event_btn_index = Count(1, kind.Most),
        };
        // A switch keeps the numbers from 1 to `Most`, but its buttons choose a group instead of a
        // strength, beginning with group 1.
        if (kind.Id != PanelIds.Switch) return item;
        (item.Event_btn_type, item.switchPanelGroupIndex) = (BTN_TYPE.POINTER_SWITCH_GROUP, 1);
        // One cup for each picture in the same order, so an index fits both arrays.
        item.subImages = Of([.. kind.Pictures.Select(static p => $"{p}-cup")]);
        return item;
    }

    // A brush for a panel that covers four cells. Its pictures have the order in which the kind counts its parts:
    // counterclockwise from the upper right for a tap, row by row from the lower left for the others.
    static LEItem Large(PanelKind kind)
    {
        // All quarters are cut from this one picture. Quarter(sprite, 1, 0), for instance, takes
        // the box that starts at .5, 0 and is .5 wide and high, the lower right.
        var sprite = kind.Pictures[0];
        return new()
        {
            Title = kind.Title,
            index = kind.Id,
            strength = STRENGTH.s1,
            icon = new(sprite),
            variantImages = kind.Id == PanelIds.Tap
                ? [Quarter(sprite, 1, 1), Quarter(sprite, 0, 1), Quarter(sprite, 0, 0), Quarter(sprite, 1, 0)]
                : [Quarter(sprite, 0, 0), Quarter(sprite, 1, 0), Quarter(sprite, 0, 1), Quarter(sprite, 1, 1)],
        };
    }

    /// <summary>
    /// The variants run downwards, so index 0 is the picture that ends in 03 and index 2 the one
    /// that ends in 01.
    /// </summary>
    static LEItem Scroll(PanelKind kind) => new()
    {
        Title = kind.Title,
        index = kind.Id,
        location = LOCATION.FRONT,
        icon = new("magicscroll_m"),
        variantImages = Of("magicscroll03", "magicscroll02", "magicscroll01"),
    };

    // ---- What is no kind ----

    static LEItem Jewel(string title, COLOR color) =>
        new() { Title = title, color = color, icon = new("block" + colors[(int)color]), variantImages = Each("block") };

    /// <summary>
    /// The four quarters are one picture, turned in steps of 90 degrees. `turn` shifts where they
    /// start: 1 gives -90, 0, 90, 180, and 2 gives -180, -90, 0, 90.
    /// </summary>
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

    /// <summary>
    /// The first variant has no number and the rest do: portal-in, then portal-in02 up to
    /// portal-in06.
    /// </summary>
    static LEItem Portal(string title, PORTAL way, string sprite) => new()
    {
        Title = title,
        type = TYPE.PORTAL,
        portal = way,
        icon = new(sprite),
        variantImages = Of([.. Enumerable.Range(1, 6).Select(n => n == 1 ? sprite : $"{sprite}0{n}")]),
    };

    /// <summary>
    /// Marks share one type, so `index` alone tells them apart and has to differ between them.
    /// </summary>
    static LEItem Mark(string title, int index, string sprite) =>
        new() { Title = title, type = TYPE.ETC, index = index, icon = new(sprite) };

    public static LEItem[][] Make()
    {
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
        // Splits the pieces by whether they can be made: those that can join the jewels, the rest
        // fill the second tab. The plain jewel is left out, as it gets one brush per colour below.
        // A key without pieces yields an empty sequence, so neither tab needs a check.
        var pieces = Kinds.Pieces.Where(static k => k is { Code: not null, Id: not PieceIds.Jewel }).ToLookup(static k => k.Can.HasFlag(Can.BeMade), Of);
        // The last tab takes these by position: three, then the stones, then the fourth, then the
        // rest. At least four floors with a code are needed, or the slicing throws, and a kind put
        // among the first four shifts the others.
        LEItem[] floors = [.. Kinds.Floors.Where(static k => k.Code != null).Select(Of)];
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
                .. pieces[true],
                new() { Title = "Empty", index = -1, icon = new("cell-vacant") },
            ],
            [.. pieces[false]],
            [.. Kinds.Obstacles.Where(static k => k.Title.Length > 0).Select(Of)],
            [
                .. floors[..3],
                stones,
                floors[3],
                Mark("Keys go here", 0, "sinker-goal"),
                Mark("Butterflies come", 1, "climber-spawn"),
                belt,
                Plate("Plate, right", LECell.ClockwiseItem, "Panel_Plate_Clockwise(Spinner)", 1),
                Plate("Plate, left", LECell.CounterclockwiseItem, "Panel_Plate_Counterclockwise(Spinner)", 2),
                Portal("Way in", PORTAL.IN, "portal-in"),
                Portal("Way out", PORTAL.OUT, "portal-out"),
                .. floors[4..],
            ],
        ];
    }
}
