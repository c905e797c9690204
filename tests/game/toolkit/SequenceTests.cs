/*
 * Pins down small helpers on strings and sequences: reading a query of numbers and ranges, finding
 * neighbours in a list, repeating a sequence and hashing a text. The query test runs inside an
 * entered world and counts the error lines logged meanwhile; the others work on plain arrays.
 */
using System.Globalization;
using Glintmoor.Engine;
using Glintmoor.Game.Attic.Utility;
using Glintmoor.Game.Toolkit.Utility;

namespace Glintmoor.Game.Tests.Toolkit;

public class SequenceTests
{
    /// <summary>
    /// With bounds 1 and 9, `8-` runs on to the upper bound and gives 8 and 9, while `-5` is a
    /// negative number that isn't held to the bounds. An empty part is skipped in silence; the four
    /// unreadable parts of the last row log eight errors between them.
    /// </summary>
    [Theory]
    [InlineData("1,4-6,,-5", "1 4 5 6 -5", 0)]
    [InlineData("8-,-2", "8 9 -2", 0)]
    [InlineData("x,3-1,2-y,1-2-3,7", "7", 8)]
    public void A_query_names_numbers_and_skips_what_it_cannot_read(string query, string numbers, int complaints)
    {
        using var world = new World();
        using var inside = world.Enter();
        // Numbers are read in the player's language, and not every one writes a plain minus.
        var culture = CultureInfo.CurrentCulture;
        CultureInfo.CurrentCulture = CultureInfo.InvariantCulture;
        var errors = 0;
        Log.Written += line => errors += line.Kind == LogKind.Error ? 1 : 0;
        try { Assert.Equal(numbers, string.Join(' ', query.QueryToIndices(1, 9))); }
        finally { CultureInfo.CurrentCulture = culture; }
        Assert.Equal(complaints, errors);
    }

    /// <summary>
    /// "a" stands at 0 and 2, and only place 0 counts: nothing comes before it, so the ring goes
    /// round to "c".
    /// </summary>
    [Theory]
    [InlineData("a", "b", null, "b", "c")]
    [InlineData("b", "a", "a", "a", "a")]
    [InlineData("c", null, "a", "a", "a")]
    public void A_list_knows_the_neighbours_of_an_items_first_place(
        string item, string? next, string? before, string nextInRing, string beforeInRing)
    {
        string[] list = ["a", "b", "a", "c"];
        Assert.Equal((next, before), (list.NextOrDefault(item), list.PrevOrDefault(item)));
        Assert.Equal((nextInRing, beforeInRing), (list.NextOrFirst(item), list.PrevOrLast(item)));
    }

    [Fact]
    public void Sequences_repeat_until_told_otherwise()
    {
        var left = 5;
        // The condition is asked before each item, not before each pass, so five yeses end the
        // third pass halfway.
        Assert.Equal([1, 2, 1, 2, 1], new[] { 1, 2 }.RepeatWhile(() => left-- > 0));
        Assert.Equal([1, 2, 1], new[] { 1, 2 }.RepeatInfinitely().Take(3));
        // Starting from 5381, each character is added to 33 times the sum so far: 177670, 5863208,
        // 193485963.
        Assert.Equal(193485963UL, "abc".Hash());
    }
}
