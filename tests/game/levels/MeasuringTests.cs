/*
 * Tests the automatic player and the tools that judge and make levels with its help. A text goes
 * through Read to Series.Play, which plays its board 24 times, and the result is asked for wins or
 * stars or, by way of Faults and Review.Judge, for complaints in words. Measuring.Check,
 * Measuring.Fit and TryOut.Show run inside a World on temporary files, because they are given a
 * path and not a text. The last tests turn to drafts: the recipes, the Maker, the goals that a
 * Draft counts for itself, and the signature that tells whether a text is untouched.
 */
using Glintmoor.Engine;
using Glintmoor.Engine.Ui;
using Glintmoor.Levels;
using Glintmoor.Levels.Making;

namespace Glintmoor.Game.Tests.Levels;

public class MeasuringTests
{
    const string Head = "# A Name\n# An idea.\nmoves 12\nstars 100 200 300\ncolors r y g b p\n";
    /// <summary>
    /// Fifteen stones in the middle of an open board. The tests of pace below use this as the level
    /// without complaints and hold the bad ones against it.
    /// </summary>
    const string Stones = "goal stones\nstones\n. . . . . . . . .\n. . . . . . . . .\n. . 1 1 1 1 1 . .\n. . 1 1 1 1 1 . .\n"
        + ". . 1 1 1 1 1 . .\n. . . . . . . . .\n. . . . . . . . .\n. . . . . . . . .\n. . . . . . . . .";

    static LevelText Read(string file, string text)
    {
        var level = LevelText.Read(file, text.Split('\n'));
        Assert.Empty(level.Errors);
        return level;
    }

    /// <summary>The automatic player goes on after a loss, so one series tells how often the level is won with any number of moves.</summary>
    [Fact]
    public void A_lost_game_goes_on_as_if_it_had_had_more_moves()
    {
        var board = Read("a.txt", Head + Stones).Board;
        var brief = Series.Play(board, 24, cores: 3);
        // The second series differs in its moves and cores only. Equal wins for each number of
        // moves show that play goes on unchanged after a loss, and that the number of cores
        // doesn't alter the games.
        board.allowedMoves = 40;
        var patient = Series.Play(board, 24, cores: 1);
        // If nearly all games were won or lost within 12 moves, the comparison below would tell
        // little.
        Assert.InRange(brief.WinsWith(12), .05, .95);
        for (var moves = 1; moves <= Series.Patience; moves++) Assert.Equal(patient.WinsWith(moves), brief.WinsWith(moves));
        // Stones are the only goal, so all the lost games are put down to this one entry.
        Assert.Equal(1, brief.LostBy(12).Single().Share);
    }

    [Fact]
    public void New_stars_owe_nothing_to_the_old_ones()
    {
        int[]? Measure(string old) => Series.Play(Read("a.txt", Head.Replace("100 200 300", old) + Stones).Board, 24, withBonus: true)
            .StarsFor(Series.Patience, (.7, .3));
        var stars = Measure("100 200 300");
        // Two nulls would be equal as well, so the comparison below counts only once stars were
        // found.
        Assert.NotNull(stars);
        Assert.Equal(stars, Measure("60000 70000 80000"));
    }

    [Fact]
    public void A_level_that_cant_be_read_or_breaks_a_rule_passes_no_check()
    {
        using var world = new World();
        var file = Path.GetTempFileName();
        File.WriteAllText(file, "moves x");
        foreach (var (level, problem) in new[] { ("9999", "There is no level '9999'."), (file, "'x' is no number.") })
            Assert.EndsWith(problem, Assert.Throws<LevelException>(() => world.Run(() => Measuring.Check(new([level])))).Message);
        File.WriteAllText(file, Head + Stones);
        // A level that can be read but breaks a rule doesn't throw as the two above do: Check
        // returns 1 for it.
        Assert.Equal(1, world.Run(() => Measuring.Check(new([file]))));
        File.Delete(file);
    }

    [Fact]
    public void What_a_designer_has_written_stays_if_nothing_better_comes_in_its_place()
    {
        using var world = new World();
        var file = Path.GetTempFileName();
        string[] Rows(string top) => [top, .. Enumerable.Repeat("- - - - - - - - -", 8)];
        // Three cells in the top row are left and the rest are holes, so a swap merely puts the
        // same three jewels in another order. Fit finds nothing better, and must return 1 and
        // leave the file alone.
        string[] hopeless = [.. Head.TrimEnd().Split('\n'), "goal stones", "panels", .. Rows(". . . - - - - - -"), "stones", .. Rows("1 . . - - - - - -")];
        File.WriteAllLines(file, hopeless);
        Assert.Equal(1, world.Run(() => Measuring.Fit(new Arguments([file, "--plays", "20"], "--plays"))));
        Assert.Equal(hopeless, File.ReadAllLines(file));

        // While a draft was made, somebody has changed the text.
        Assert.False(LevelWriter.Replace(file, hopeless[..^1], ["a draft"]));
        Assert.Equal(hopeless, File.ReadAllLines(file));
        // Replace writes only if the file still holds the lines handed over as the old ones. One
        // row less, as above, is enough to make it return false and write nothing.
        Assert.True(LevelWriter.Replace(file, hopeless, ["a draft"]));
        Assert.Equal(["a draft"], File.ReadAllLines(file));
        File.Delete(file);
    }

    [Fact]
    public void A_level_is_tried_again_once_its_text_is_mended()
    {
        using var world = new World();
        var file = Path.GetTempFileName();
        File.WriteAllText(file, "moves x");
        world.Run(() => TryOut.Show(file));
        File.WriteAllText(file, Head + Stones);
        // Show isn't called again, so the new text must be noticed during these ticks. The label
        // shows the first line of the text without its '#'.
        world.Tick(150);
        Assert.Contains(world.Root.GetAllInChildren<Label>(), static l => l.Text == "A Name");
        File.Delete(file);
    }

    [Fact]
    public void Nobody_wins_more_games_than_there_are()
    {
        using var world = new World();
        var file = Path.GetTempFileName();
        File.WriteAllText(file, Head + Stones);
        // The text can be read, so it must be the 200 that makes Fit throw.
        Assert.Throws<LevelException>(() => world.Run(() => Measuring.Fit(new Arguments([file, "--wins", "200"], "--wins"))));
        File.Delete(file);
    }

    /// <summary>A run would skip what it can't read: "145-l47" would be all levels from 145 on.</summary>
    [Theory, InlineData("145-l47"), InlineData("145--147"), InlineData("1-3 30"), InlineData("1,x")]
    public void A_list_with_a_slip_is_refused(string list) => Assert.Throws<LevelException>(() => Arguments.Levels(list));

    /// <summary>
    /// Plays the level, judges it by the wish for this number in grassland and keeps the complaints
    /// that contain the words in about. Head is put in front, so text has to start with the goal.
    /// </summary>
    static string[] Faults(string text, string about, int number = 131) =>
        [.. Review.Judge(Wish.Of("grassland", number), Series.Play(Read("a.txt", Head + text).Board, 24), 20).Where(f => f.Contains(about))];

    // A goal of stones that lie only in the top and the bottom row.
    static string StonesAt(string top, string bottom) =>
        "goal stones\nstones\n" + top + string.Concat(Enumerable.Repeat("\n. . . . . . . . .", 7)) + "\n" + bottom;

    [Fact]
    public void The_pace_tells_work_from_play()
    {
        Assert.Empty(Faults(Stones, "counter"));
        Assert.Equal(2, Faults(StonesAt("3 . . . . . . . 3", "3 . . . . . . . 3"), "counter").Length);
    }

    [Theory]
    [InlineData("drags", ". . . . . . . . .")]
    [InlineData("stand still", "3 . . . . . . . 3")]
    public void Only_the_first_twenty_levels_may_take_their_time(string fault, string top)
    {
        var stones = StonesAt(top, "3 . . . . . . . .");
        // The stones are the same in both lines: 20 is the last number that is let off, and 21 the
        // first that isn't.
        Assert.Empty(Faults(stones, fault, 20));
        Assert.Single(Faults(stones, fault, 21));
    }

    [Fact]
    public void Who_waits_or_hunts_a_single_cell_is_noticed()
    {
        foreach (var fault in new[] { "hang on", "drags", "hardly anything" }) Assert.Empty(Faults(Stones, fault));
        Assert.Single(Faults(StonesAt(". . . . . . . . .", "3 . . . . . . . ."), "drags"));
        Assert.EndsWith("hang on row 9, column 1", Assert.Single(Faults(StonesAt(". . . . . . . . .", "3 . . . . . . . ."), "hang on")));
        Assert.Single(Faults("goal compasses 4\nspawn compasses every 6 most 1", "hardly anything"));
    }

    /// <summary>Cushions never run out, so only their number and place matter.</summary>
    [Theory]
    [InlineData(". . . . . . . . .", ". . . . gem . . . .", true)]
    [InlineData(". . gem . . . gem . .", ". . . . . . . . .", false)]
    public void Who_finds_no_useful_swap_is_noticed(string middle, string edge, bool isStuck)
    {
        // The first case has one gem, in row 9, and is stuck. The second has two gems in each of
        // the rows 3, 5 and 7, six in all, and isn't, though the goal is 12 both times.
        var rows = string.Join('\n', Enumerable.Range(1, 9).Select(row => row is 3 or 5 or 7 ? middle : row == 9 ? edge : ". . . . . . . . ."));
        Assert.Equal(isStuck ? 1 : 0, Faults("goal gems 12\npanels\n" + rows, "no useful swap").Length);
    }

    [Fact]
    public void The_review_finds_what_comes_too_early_or_again()
    {
        var before = Read("grassland/130.txt", Head + Stones);
        string Faults(int number, string text) =>
            string.Join("; ", new Review([before]).Read(Wish.Of("grassland", number), new(Read($"grassland/{number}.txt", text))));
        Assert.Equal("level 130 has its name; 12 moves aren't 16 to 25; it has the outline of level 130", Faults(132, Head + Stones));
        // A hundred levels later the same name is still noticed but the same outline no longer is;
        // two levels later, as above, both are.
        Assert.Equal("level 130 has its name; 12 moves aren't 16 to 25", Faults(230, Head + Stones));
        var ice = string.Join('\n', Enumerable.Repeat("ice . . . . . . . .", 9));
        // The cut at 11 takes off 'goal stones', which already stands further up, since a second
        // line of that goal is an error and Read would fail. The line break that remains ends the
        // last row of ice.
        var early = $"{Head}goal stones\nflask Cage 1\npieces\n{ice}{Stones[11..]}";
        Assert.Contains("ice are new in level 381; it has to be hard", Faults(238, early));
        Assert.Contains("books are new in level 361", Faults(190, Head + "spawn flasks every 2 most 1\n" + Stones));
    }

    [Fact]
    public void A_draft_isnt_measured_as_the_level_with_its_number() => Assert.Equal(.55, Wish.Of("drafts", 1).Wins);

    /// <summary>
    /// The first text has an empty line where the idea belongs, right under the names. In the
    /// second, the letter a has nothing behind it, unlike 'a 4-16 2'.
    /// </summary>
    [Theory]
    [InlineData("Mossy, Old\n\nThe moss grows.\na 4-16 2\ngoal stones", "'Mossy, Old' needs an idea")]
    [InlineData("Mossy, Old\nThe moss grows.\na\ngoal stones", "'a' in the recipe 'Mossy'")]
    public void A_slip_in_a_recipe_is_named(string text, string problem)
    {
        var file = Path.GetTempFileName();
        File.WriteAllText(file, text);
        Assert.Contains(problem, Assert.Throws<LevelException>(() => Recipe.Read(file)).Message);
        File.Delete(file);
    }

    /// <summary>Fails after a change of outlines, scenes or recipes if one of the recipes gives no level.</summary>
    [Fact]
    public void Every_recipe_finds_its_place()
    {
        using var world = new World();
        using var inside = world.Enter();
        // The constructor alone is tested, so the Maker is thrown away: an exception from it fails
        // the test.
        _ = new Maker(Path.Combine(AppContext.BaseDirectory, "drawings"), LevelLibrary.Road, 2, 1);
    }

    /// <summary>Any other new level would stop the next build.</summary>
    [Fact]
    public void A_draft_comes_right_after_the_last_level_at_the_latest()
    {
        using var world = new World();
        using var inside = world.Enter();
        var maker = new Maker(Path.Combine(AppContext.BaseDirectory, "drawings"), LevelLibrary.Road, 2, 1);
        // 999 would still fit a name of three digits, but it doesn't follow the last level and is
        // refused like the others.
        foreach (var number in new[] { 0, 999, 1000, 100_000 })
            Assert.Throws<LevelException>(() => maker.Make([number], false));
        Assert.Throws<LevelException>(() => maker.Refill([999]));
    }

    [Fact]
    public void A_draft_asks_for_all_books_also_when_their_piles_grow()
    {
        string[] Rows(string row) => [.. Enumerable.Repeat(row, 9)];
        // The star is replaced by the number of books on the board. One 'a' in each of nine rows
        // gives 9 piles of 'bk1', so 9; Thicken(1) makes each pile one higher, so 9 * 2 = 18.
        var recipe = new Recipe { Words = ["Old"], Idea = "Read.", Letters = { ['a'] = (1, 81, ["bk1"]) }, Headers = { "goal books *" } };
        var draft = new Draft(new(1), new("Square", Rows("#########")), new("Line", Rows("....a....")), recipe);
        Assert.True(draft.Fill());
        Assert.Contains("goal       books 9", draft.Text(new(0, 0)));
        Assert.True(draft.Thicken(1));
        Assert.Contains("goal       books 18", draft.Text(new(0, 0)));
    }

    [Fact]
    public void Only_a_change_of_measured_numbers_leaves_a_draft_to_the_machine()
    {
        var text = Signature.Sign((Head + Stones).Split('\n'));
        string[] Changed(string from, string to) => [.. text.Select(line => line.Replace(from, to))];
        // The number of moves may change, and the spaces before it too. Another idea or a missing
        // last line is enough to make the text count as touched.
        Assert.True(Signature.IsUntouched(Changed("moves 12", "moves      20")));
        Assert.False(Signature.IsUntouched(Changed("An idea", "My idea")));
        Assert.False(Signature.IsUntouched(text[..^1]));
    }
}
