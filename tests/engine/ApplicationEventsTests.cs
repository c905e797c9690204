/*
 * Checks the order in which quitting raises its events, and that a listener that throws keeps
 * neither the later listeners nor the later steps from running.
 */
namespace Glintmoor.Engine.Tests;

public class ApplicationEventsTests
{
    [Fact]
    public void Closing_asks_pauses_ends_and_flushes_once_whoever_fails()
    {
        using var world = new World();
        using var inside = world.Enter();
        var steps = new List<string>();
        var events = ApplicationEvents.Current;
        events.QuitRequested += () => steps.Add("request");
        events.Paused += _ => throw new InvalidOperationException("a listener fails");
        events.Paused += paused => steps.Add($"pause {paused}");
        events.Quitting += () => steps.Add("quit");
        events.Flushing += () => steps.Add("flush");
        events.Quit();
        // The second call must add nothing to the list.
        events.Quit();
        Assert.Equal(["request", "pause True", "quit", "flush"], steps);
    }
}
