using Glintmoor.Game.Boards.Elements;
using Glintmoor.Game.Boards.Engine;
using Glintmoor.Game.Data;
using Outcome = Glintmoor.Game.Boards.Elements.MysteryHelper.OutTypeName;

namespace Glintmoor.Levels;

/// What levels are about, and the level in which players meet each kind first.
public sealed record LevelKind(string Name, int From)
{
    public static IReadOnlyList<LevelKind> All { get; } =
    [
        new("stones", 6),
        new("compasses", 13),
        new("portals", 16),
        new("scrolls", 21),
        new("covered compasses", 31),
        new("keys", 41),
        new("plates", 51),
        new("cages", 61),
        new("belts", 81),
        new("curtains", 101),
        new("butterflies", 121),
        new("coloured books", 141),
        new("colour tiles", 161),
        new("potions", 181),
        new("time bombs", 201),
        new("moulds", 221),
        new("taps", 241),
        new("smoke", 261),
        new("shelves", 281),
        new("lamps", 301),
        new("chains", 321),
        new("metal", 341),
        new("books", 361),
        new("ice", 381),
        new("helms", 401),
        new("pots", 421),
        new("gems", 441),
        new("switches", 461),
        new("funnels", 481),
        new("crystals", 501),
        new("cases", 601),
        new("trees", 701),
    ];

    static readonly Dictionary<int, string> panels = new()
    {
        [3] = "funnels", [4] = "funnels", [6] = "books", [7] = "smoke", [8] = "chains", [9] = "cages",
        [22] = "taps", [23] = "taps", [24] = "taps", [25] = "taps", [26] = "coloured books",
        [27] = "colour tiles", [30] = "trees", [31] = "switches", [33] = "shelves", [34] = "gems",
        [35] = "cases", [55] = "moulds", [65] = "scrolls", [66] = "curtains", [67] = "lamps", [68] = "metal",
    };

    static readonly Dictionary<int, string> pieces = new()
    {
        [8] = "keys", [14] = "time bombs", [19] = "butterflies", [20] = "potions", [26] = "compasses",
        [27] = "covered compasses", [28] = "pots", [29] = "crystals", [37] = "helms", [41] = "ice",
        [42] = "ice", [43] = "ice", [44] = "ice",
    };

    /// The kind that is new in a level's episode; none where nothing is.
    public static LevelKind? NewIn(int number) =>
        All.FirstOrDefault(k => (k.From - 1) / 20 == (number - 1) / 20 && (number > 100 || k.From <= number));

    /// What lies on a cell at the start.
    public static IEnumerable<string> At(Level.GameData level, int cell)
    {
        if (panels.TryGetValue(level.panels![cell], out var panel)) yield return panel;
        if (pieces.TryGetValue(level.pieces![cell], out var piece)) yield return piece;
        if (level.backlayers![cell] >= 0) yield return "stones";
        if (level.portalTypes?[cell] > 0) yield return "portals";
        if (level.conveyorInfos![cell] is { Length: > 0 } belt)
            yield return ConveyorControl.ConvertToPanelInfo(belt).ImageType == ConveyorControl.IMAGE_TYPE.DEFAULT ? "belts" : "plates";
        if (level.sinkerGoal?.Chunk(2).Any(place => place[0] == cell % 9 && place[1] == 8 - cell / 9) == true) yield return "keys";
    }

    /// All that a level holds at its start or can bring during play.
    public static IReadOnlySet<string> In(Level.GameData level)
    {
        var found = Enumerable.Range(0, 81).SelectMany(cell => At(level, cell)).ToHashSet();
        if (level.sinkerEnable) found.Add("keys");
        if (level.moveBombEnable) found.Add("time bombs");
        if (level.randomchangerEnable) found.Add("potions");
        if (level.climberSpawn is { Length: > 0 }) found.Add("butterflies");
        foreach (var info in level.blockerInfos!)
            if (info.enable) Add(pieces, info.spawnType);
        if (level.panels!.Contains(4))
            for (var i = 0; i + 1 < level.specificBlockGenerate?.Length; i += 2) Add(pieces, level.specificBlockGenerate[i]);
        if (found.Contains("trees")) Add(pieces, level.blockSpreaderGeneratePiece);
        if (found.Contains("potions"))
            for (var i = 0; i < MysteryHelper.OutTypeCount; i++)
                if ((level.randomchangerConvertProbability?[i] ?? 1) > 0 && OutOfPotion((Outcome)i) is { } kind) found.Add(kind);
        return found;

        void Add(Dictionary<int, string> names, int id)
        {
            if (names.TryGetValue(id, out var name)) found.Add(name);
        }
    }

    static string? OutOfPotion(Outcome outcome) => outcome switch
    {
        Outcome.Compass1 => "compasses",
        Outcome.Compass2 => "covered compasses",
        Outcome.Cage => "cages",
        >= Outcome.Book1 and <= Outcome.Book5 => "books",
        Outcome.ColorIcing => "coloured books",
        Outcome.Butterfly => "butterflies",
        >= Outcome.Web1 and <= Outcome.Web3 => "curtains",
        _ => null,
    };
}
