/*
 * Tests how level boards are encoded, decoded, read from text and kept in memory. The format tests
 * use DataBuilder alone, both in a round trip over the fields of GameData and against bytes
 * written by hand. The others go through Level and its loader inside a World, with text files in a
 * temporary folder, the shipped levels or the nested Broken loader, which never finds a board.
 */
using System.Reflection;
using Glintmoor.Engine;
using Glintmoor.Game.Data;

namespace Glintmoor.Game.Tests.Data;

public class LevelFileTests
{
    /// <summary>
    /// The number -1 takes ten bytes in this format, as a negative number is widened to 64 bits and
    /// each byte carries seven of them.
    /// </summary>
    static readonly byte[] negativeOne = [0xff, 0xff, 0xff, 0xff, 0xff, 0xff, 0xff, 0xff, 0xff, 0x01];

    [Fact]
    public void A_board_comes_back_with_every_field()
    {
        var board = new Level.GameData();
        var fields = typeof(Level.GameData).GetFields(BindingFlags.Public | BindingFlags.Instance);
        // A field added to GameData fails here first, which makes whoever adds it look at the
        // format and at Sample.
        Assert.Equal(106, fields.Length);
        for (var i = 0; i < fields.Length; i++) fields[i].SetValue(board, Sample(fields[i].FieldType, i + 1));
        var back = DataBuilder.Decode<Level.GameData>(DataBuilder.Encode(board));
        // Compared as JSON, so that arrays and their objects are matched by content.
        foreach (var field in fields) Assert.Equal(Json.Write(field.GetValue(board)), Json.Write(field.GetValue(back)));
    }

    static object Sample(Type type, int i)
    {
        // The samples differ from what an unset field holds and mostly vary with i, so a field
        // that is lost or swapped with another shows up.
        if (type == typeof(int)) return -i;
        if (type == typeof(bool)) return true;
        // Halves are exact in binary, so the value can be compared without a tolerance.
        if (type == typeof(float)) return i / 2f;
        if (type == typeof(string)) return $"text {i}";
        if (type == typeof(int[])) return new[] { 0, i, -1 };
        if (type == typeof(bool[])) return new[] { false, true };
        if (type == typeof(string[])) return new[] { "", $"{i}" };
        // Taken for whatever type is left. A field of a new type would make SetValue throw until
        // it gets a line of its own above.
        return new[] { new ImpressionInfo { enable = true, minCount = 0, maxCount = i } };
    }

    /// <summary>Bytes as other programs write them, with their meaning.</summary>
    [Fact]
    public void The_format_is_that_of_the_level_files()
    {
        byte[] bytes = [
            0x10, 7, 0x10, 8,                       // panels, one by one
            0x48, 5,                                // an unknown field
            0x12, 2, 9, 10,                         // panels again, packed
            0x20, .. negativeOne,                   // backlayers
            0xe5, 0x08, 0, 0, 0, 0x3f,              // givenTime
            0xfa, 0x05, 2, 0x08, 1,                 // a spawn rule that leaves out its counts
        ];
        // Panels given singly and packed must join into one list in the order read, and the
        // unknown field must be skipped without disturbing what follows it.
        var board = DataBuilder.Decode<Level.GameData>(bytes);
        Assert.Equal([7, 8, 9, 10], board.panels!);
        Assert.Equal([-1], board.backlayers!);
        Assert.Equal(.5f, board.givenTime);
        // Counts that are left out are read as 1, not 0. A count of 0 must therefore be written
        // out, which the round trip above tries with its minCount of 0.
        Assert.Equal((true, 1, 1), (board.blockerInfos![0].enable, board.blockerInfos[0].minCount, board.blockerInfos[0].maxCount));
        var written = DataBuilder.Encode(new Level.GameData { panels = [7, 0], backlayers = [-1], givenTime = .5f });
        // Lists are written one value at a time, with zeros kept, and fields that were not set
        // leave no bytes.
        Assert.Equal([0x10, 7, 0x10, 0, 0x20, .. negativeOne, 0xe5, 0x08, 0, 0, 0, 0x3f], written);
    }

    [Fact]
    public void Ice_and_stones_count_by_their_layers()
    {
        // For backlayers the expected 4 is the sum of one more than each value: 0 for -1, 1 for 0
        // and 3 for 2.
        var board = new Level.GameData { pieces = [41, 42, 43, 44, 0], backlayers = [-1, 0, 2] };
        Assert.Equal((5, 4, 0), (board.IceBrickCount, board.backlayersCount, board.CageCount));
    }

    [Fact]
    public void The_tools_read_a_board_from_its_text()
    {
        var folder = Directory.CreateTempSubdirectory("glintmoor-text").FullName;
        using (var world = new World(new WorldOptions { DataFolder = folder }))
            world.Run(() =>
            {
                // One theme's name is the end of the other's, so a folder looked up by its ending
                // alone could be the wrong one. The different moves, 4 and 5, tell which file was
                // read.
                foreach (var (place, moves) in new[] { ("004_oldsummerchallenge", 4), ("005_summerchallenge", 5) })
                {
                    var texts = Directory.CreateDirectory(Path.Combine(folder, "Data", "text", place, "000_NORMAL")).FullName;
                    File.WriteAllText(Path.Combine(texts, "3.txt"), $$"""{"allowedMoves":{{moves}},"panels":[1,0]}""");
                }
                var (level, old) = (new Level(), new Level());
                level.InitializeInEditorMode(3, "summerchallenge");
                old.InitializeInEditorMode(3, "oldsummerchallenge");
                Assert.Equal((3, 5, 4), (level.GlobalIndex, level.allowedMoves, old.allowedMoves));
                Assert.Equal([1, 0], level.panels!);
                // There is no 4.txt, and a missing text gives null instead of an exception.
                Assert.Null(Level.Loader.LoadFromText("summerchallenge", 4));
            });
        Directory.Delete(folder, true);
    }

    [Fact]
    public void The_shipped_levels_load_and_the_last_ten_stay()
    {
        using var world = new World();
        using var inside = world.Enter();
        GameAssetManager.InitializeOffline();
        world.Finish(DataSetHandler.Instance.ApplyDataSet());
        var levels = DataManager.BaseTheme.levels;
        Root.Data!.Initialize();
        // Loads the boards in order, so that afterwards the last ten of them are the ones kept.
        Assert.All(levels, level => Assert.Equal(81, level.GetGameData()?.panels?.Length));
        var last = levels[^1].GetGameData();
        Assert.Same(last, levels[^1].GetGameData());
        // Still kept, but the oldest of the ten, and reading it doesn't renew its place. Loading
        // level 0 therefore pushes out this board and not the last one, and the next read of it
        // builds a new object.
        var tenth = levels[^10].GetGameData();
        _ = levels[0].GetGameData();
        Assert.Same(last, levels[^1].GetGameData());
        Assert.NotSame(tenth, levels[^10].GetGameData());
    }

    [Fact]
    public void A_damaged_or_missing_board_is_no_board()
    {
        using var world = new World();
        using var inside = world.Enter();
        Level.SetGameDataLoader(new Broken());
        var level = new Level { key = "broken", theme = new Theme { id = "t" } };
        Assert.Null(level.GetGameData());
        // Asking for a property of a level without a board must give a plain answer and not throw.
        Assert.False(level.isHardLevel);
        // The type of the exception is left open; what counts is that IsDamage recognizes it.
        Assert.True(DataBuilder.IsDamage(Assert.ThrowsAny<Exception>(() => DataBuilder.Decode<Level.GameData>([0x12, 200, 1]))));
    }

    sealed class Broken : Level.IGameDataLoader
    {
        public Level.GameData? LoadFromBinary(string themeId, int index) => null;
        public Level.GameData? LoadFromText(string themeId, int index) => null;
    }
}
