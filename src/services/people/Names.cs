/*
 * Draws names from a seeded `Random` until enough different ones are found: about a quarter are
 * nicknames, the others are put together from syllables. The result depends on the seed, the word
 * lists and the order of the draws. Adding a syllable or moving a call to `random` therefore gives
 * the invented players other names.
 */
namespace Glintmoor.Services.People;

/// <summary>Makes the names of invented players: from the syllables of invented languages, or nicknames like "mossfox".</summary>
static class Names
{
    const int Shortest = 3, Longest = 15;

    // Beginnings, middles and ends of names, for each invented language.
    static readonly (string[] First, string[] Middle, string[] Last)[] tongues =
    [
        (
            ["Mar", "Tal", "Bren", "Os", "Wil", "Eld", "Hal", "Ros", "Fen", "Lor"],
            ["a", "e", "i", "o"],
            ["wen", "rick", "low", "den", "mere", "lin", "ton", "gar"]),
        (
            ["Ta", "Mi", "Yo", "Ha", "Ri", "Sa", "Ne", "Hi"],
            ["ri", "mo", "na", "ru", "sa", "yo"],
            ["ko", "ra", "mi", "to", "no", "ne"]),
        (
            ["Vel", "Cal", "Lu", "Se", "Be", "Flo", "Gi", "Va"],
            ["ra", "li", "ven", "ri", "no"],
            ["na", "lo", "ria", "tto", "lia", "ra", "mo"]),
        (
            ["Jor", "Lin", "Sve", "Ei", "Ol", "Tor", "Fre", "Sig"],
            ["ri", "da", "ne", "va"],
            ["ja", "lund", "sen", "mar", "ka", "vik"]),
        (
            ["Za", "Ami", "Ni", "Sha", "Ra", "Lei", "Ya", "Ja"],
            ["di", "ri", "mi", "la", "sa"],
            ["ra", "ya", "na", "lin", "din", "ren"]),
        (
            ["Phi", "Mo", "Lio", "Tha", "Ka", "Ive", "Dori", "Eri"],
            ["mi", "le", "ra", "lo", "ve"],
            ["thea", "dor", "lis", "mon", "rian", "nel", "vin"]),
        (
            ["Bri", "Ru", "Nor", "Hu", "Wen", "Gal", "Ter", "Os"],
            ["be", "wi", "ri", "la"],
            ["ckley", "by", "bert", "ley", "wyn", "mund", "field"]),
    ];

    static readonly string[] places =
    [
        "moor", "fern", "moss", "brook", "lark", "thorn", "ember", "willow", "pebble", "harbor", "cloud", "maple", "honey",
        "lantern", "clover", "acorn",
    ];
    static readonly string[] beings = ["fox", "owl", "wren", "hare", "otter", "finch", "badger", "moth", "robin", "toad", "heron", "newt"];

    // Words that the syllables also make, but that nobody would choose as a name.
    static readonly string[] others = ["Mine", "Sane", "Beria"];

    public static string[] Make(int count, ulong seed)
    {
        // Folds the upper half of the seed into the lower one, so that both count: 0x500000003
        // becomes 3 ^ 5 = 6.
        var random = new Random((int)(seed ^ seed >> 32));
        // Ignores case, so "mossfox" and "Mossfox" can't both appear; the one drawn first stays.
        var names = new HashSet<string>(StringComparer.OrdinalIgnoreCase);
        // Duplicates and refused names just cost another draw, so `count` has to stay well below
        // the number of possible names.
        while (names.Count < count)
        {
            var name = random.Next(4) == 0 ? Nickname(random) : Name(random);
            // Digits are cut off for the comparison, so "Mine42" is refused like "Mine".
            if (name.Length is >= Shortest and <= Longest && !others.Contains(name.TrimEnd([.. "0123456789"]))) names.Add(name);
        }
        return [.. names];
    }

    static string Name(Random random)
    {
        // All parts come from one language, so that they sound alike. A third of the names have no
        // middle, and one in nine ends in a number from 2 to 98, since the upper bound is
        // exclusive.
        var (first, middle, last) = tongues[random.Next(tongues.Length)];
        return One(first)
            + (random.Next(3) == 0 ? "" : One(middle))
            + One(last)
            + (random.Next(9) == 0 ? random.Next(2, 99).ToString() : "");
        string One(string[] parts) => parts[random.Next(parts.Length)];
    }

    static string Nickname(Random random)
    {
        var name = places[random.Next(places.Length)] + beings[random.Next(beings.Length)];
        // One in three stays in lower case, the others become like "Mossfox".
        return random.Next(3) == 0 ? name : char.ToUpperInvariant(name[0]) + name[1..];
    }
}
