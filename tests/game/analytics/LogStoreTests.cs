/*
 * Checks that LogStore goes on taking events after its file was damaged, and that it holds no more
 * than LogStore.Most of them. Each test closes one store before the next opens the same file, so
 * what the next one finds comes from the disk.
 */
using Glintmoor.Game.Analytics;

namespace Glintmoor.Game.Tests.Analytics;

public class LogStoreTests
{
    /// <summary>The damage may lie anywhere in the file, and be found at any time.</summary>
    [Fact]
    public void A_damaged_queue_takes_events_again()
    {
        var folder = Directory.CreateTempSubdirectory("glintmoor-events").FullName;
        var file = Path.Combine(folder, "events.db");
        using (var store = new LogStore(file))
            for (var i = 0; i < 300; i++) store.Insert(New());
        var good = File.ReadAllBytes(file);
        for (var round = 0; round < 60; round++)
        {
            var random = new Random(round);
            var bytes = good.ToArray();
            // Overwrites up to 8191 bytes from a start more than 8192 before the end. The slice so
            // stays inside the file, which has to be at least 8192 bytes long.
            random.NextBytes(bytes.AsSpan(random.Next(bytes.Length - 8192), random.Next(1, 8192)));
            File.WriteAllBytes(file, bytes);
            using var store = new LogStore(file);
            // This event may be lost when the damage is found. Only the next one has to be there.
            store.Insert(New());
            var record = New();
            store.Insert(record);
            var found = store.Do(logs => logs.FindById(record.LogSchemaId) != null);
            Assert.True(found.Wait(10000) && found.Result, $"round {round}");
        }
        Directory.Delete(folder, true);
    }

    [Fact]
    public void Old_events_make_room_however_short_each_run_is()
    {
        var folder = Directory.CreateTempSubdirectory("glintmoor-events").FullName;
        var file = Path.Combine(folder, "events.db");
        using (var store = new LogStore(file))
        {
            // Fills the queue to its limit in one go, so that the reopened store has to drop an
            // event for the new one.
            store.Do(static logs => { for (var i = 0; i < LogStore.Most; i++) logs.Insert(New()); }).Wait();
        }
        using (var store = new LogStore(file))
        {
            store.Insert(New());
            Assert.Equal(LogStore.Most, store.Do(static logs => logs.Count).Result);
        }
        Directory.Delete(folder, true);
    }

    static LogSchema New() =>
        new() { LogSchemaId = Guid.NewGuid(), TimeStamp = DateTime.UtcNow, EventName = "played", Log = { ["level"] = "7" } };
}
