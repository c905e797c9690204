/*
 * Lets a test wait for an asynchronous flow that needs the world's ticks to go on, giving up after
 * ten seconds of real time.
 */
using Glintmoor.Engine;

namespace Glintmoor.Game.Tests.Data;

static class Flows
{
    /// <summary>Ticks the world until the flow has ended.</summary>
    public static T Finish<T>(this World world, Task<T> flow)
    {
        var end = DateTime.UtcNow.AddSeconds(10);
        while (!flow.IsCompleted && DateTime.UtcNow < end)
        {
            world.Tick();
            Thread.Sleep(1);
        }
        Assert.True(flow.IsCompleted, "The flow never ended.");
        // Rethrows the flow's own exception, not wrapped in an AggregateException.
        return flow.GetAwaiter().GetResult();
    }
}
