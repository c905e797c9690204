/*
 * Checks how stored wins are delivered in parts. Four more wins join one left in the preferences
 * while the service is closed, then Deliver sends everything through the Season callback, which
 * notes each part.
 */
using Glintmoor.Engine;
using Glintmoor.Game.Monetization;

namespace Glintmoor.Game.Tests.Monetization;

public sealed class OutboxTests
{
    /// <summary>Wins wait after a long time without a connection, and one was on its way when an older version was closed.</summary>
    [Fact]
    public void All_that_waits_arrives_though_the_service_takes_it_in_parts()
    {
        using var world = new World();
        List<int> taken = [];
        var isOpen = false;
        world.Run(() =>
        {
            const string way = """{"Chest":"race","Count":1,"Trophies":4,"Before":0}""";
            Preferences.SetString("wins", $$"""{"Wins":[{"At":1,"Trophies":4}],"Way":{{way}}}""");
            Outbox.Season Find() => new("race", isOpen, 0, taken.Sum(), points =>
            {
                taken.Add(points);
                return Task.FromResult<bool?>(true);
            });
            var outbox = new Outbox("wins", 10, Find, () => Task.FromResult(isOpen));
            foreach (var points in new[] { 5, 3, 12, 1 }) outbox.Add(points);
            isOpen = true;
            return outbox.Deliver();
        });
        world.Tick(60);
        // With a limit of 10, 4 + 5 makes 9. Adding 3 would make 12, so 3 starts a new part. 12
        // exceeds the limit alone and goes undivided.
        Assert.Equal([9, 3, 12, 1], taken);
    }
}
