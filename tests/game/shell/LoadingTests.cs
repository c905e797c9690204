/*
 * Runs a loading step that fails twice, presses "Try again" on the alert after each failure, and
 * expects the loading to complete on the third attempt.
 */
using Glintmoor.Engine;
using Glintmoor.Engine.Ui;
using Glintmoor.Game.Shell;
using Glintmoor.Game.Shell.Loading;

namespace Glintmoor.Game.Tests.Shell;

public class LoadingTests
{
    [Fact]
    public void A_step_that_fails_or_is_cancelled_asks_the_player()
    {
        using var world = new World();
        world.Run(() =>
        {
            Startup.Prepare();
            // Each attempt takes the next outcome: a throw before there is a task, a cancelled
            // task, then success. A fourth attempt would throw, as the queue is empty.
            var tries = new Queue<Func<Task>>([
                () => throw new IOException("no disk"),
                () => Task.FromCanceled(new(true)),
                () => Task.CompletedTask,
            ]);
            var loading = Templates.Make("LoadingScene", null)!.Require<LoadingScene>().Load([new("Trying", () => tries.Dequeue()())]);
            for (var again = 0; again < 2; again++)
            {
                world.Tick(2);
                world.Root.Find("Alert")!.GetAllInChildren<Button>().Single(static b => b.Text == "Try again").Click();
            }
            world.Tick(600);
            Assert.True(loading.IsCompletedSuccessfully);
        });
    }
}
