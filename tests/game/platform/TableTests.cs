/*
 * Checks that SorvikManager finds a table by its record type alone and hands out the same object
 * on a second request, all inside one world.
 */
using Glintmoor.Engine;
using Glintmoor.Game.Data;

namespace Glintmoor.Game.Tests.Platform;

public class TableTests
{
    [Fact]
    public void Tables_are_found_by_their_record_and_read_once()
    {
        using var world = new World();
        world.Run(() =>
        {
            var tables = SorvikManager.Instance;
            Assert.Contains(tables.GetData<Blacklist>(), b => b.key == "admin");
            Assert.Contains(tables.GetData<WhiteList>(), w => w.key == "sussex");
            Assert.Equal(4, tables.GetData<FirebaseLogData>().Select(l => l.LogType).Distinct().Count());
            Assert.Same(tables.GetData<SeasonEvent>(), tables.GetData<SeasonEvent>());
            // TableTests is a type without a table, so the lookup fails with an exception instead
            // of giving an empty list.
            Assert.Throws<FileNotFoundException>(() => tables.GetData<TableTests>());
        });
    }
}
