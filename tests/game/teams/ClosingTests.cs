using Glintmoor.Engine;
using Glintmoor.Game.Tests.Events.Daily;
using Glintmoor.Services;

namespace Glintmoor.Game.Tests.Teams;

public sealed class ClosingTests : DailyGame
{
    /// Whoever still waits for an answer is let go, and that's no fault of his.
    [Fact]
    public void A_game_that_closes_while_services_are_asked_logs_no_error()
    {
        using var services = new GlintmoorServices();
        using (var world = Open()) world.Run(static () => Clear(60));
        foreach (var ticks in new[] { 0, 20, 60, 300, 900 })
        {
            services.Faults.Next(Fault.Late, times: 1000);
            using (var world = Open(isWhole: true, net: services.Net, services: services.Settings)) world.Tick(ticks);
            services.Faults.Clear();
            using (var world = Open(isWhole: true, net: services.Net, services: services.Settings)) world.Tick(ticks);
        }
        Assert.Empty(Errors);
    }
}
