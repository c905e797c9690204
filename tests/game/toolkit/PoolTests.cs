/*
 * Checks how the pool makes copies of a registered template, hands them out and takes them back. A
 * test registers the template by name first, since the pool is asked for copies by that name.
 * Abandon frees a copy only after a tick, AbandonImmediate at once, and much of what is tested
 * follows from this difference. The last test also records the use of the pool in a file and turns
 * it into the numbers to prepare next time.
 */
using Glintmoor.Engine;
using Glintmoor.Engine.Ui;

namespace Glintmoor.Game.Tests.Toolkit;

public class PoolTests
{
    [Fact]
    public void A_returned_copy_is_free_in_the_next_tick_and_not_before()
    {
        using var world = new World();
        world.Run(() =>
        {
            Templates.Register("Coin", () => new SceneObject().With(new Recycler()));
            Pool.WarmUpItem("Coin", 2);
            // The names are compared without regard to case: "Coin", "COIN" and "coin" mean the
            // same pool.
            Assert.Equal(2, Pool.GetPreparedItemCount("COIN"));
            var first = Pool.GetItem("Coin")!;
            Assert.True(Pool.IsOccupied(first) && first.IsActive);
            Pool.Abandon(first);
            // Until the tick the copy still counts as in use, so the next request gets the other
            // one of the two prepared.
            Assert.Contains(first, Pool.GetUsingItems("coin"));
            Assert.NotSame(first, Pool.GetItem("coin"));
            world.Tick(2);
            Assert.DoesNotContain(first, Pool.GetUsingItems("coin"));
            Assert.Same(first, Pool.GetItem("coin"));
            Pool.AbandonImmediate(first);
            Assert.Same(first, Pool.GetItem("coin"));
            SceneObject.DestroyNow(first);
            Assert.NotSame(first, Pool.GetItem("coin"));
        });
    }

    [Fact]
    public void A_cleared_pool_hands_out_new_copies_at_once()
    {
        using var world = new World();
        world.Run(() =>
        {
            Templates.Register("Coin", static () => new SceneObject().With(new Recycler()));
            // One copy lies free and one still waits for its tick when the pool is cleared, and
            // both must go. The copy taken right after that has to outlive the same tick.
            SceneObject free = Pool.GetItem("Coin")!, returned = Pool.GetItem("Coin")!;
            Pool.AbandonImmediate(free);
            Pool.Abandon(returned);
            Pool.ClearPool();
            var next = Pool.GetItem("Coin");
            world.Tick();
            Assert.Equal((false, false, true), (free.Exists(), returned.Exists(), next.Exists()));
        });
    }

    /// <summary>
    /// Can refuse to be reused, as a component does that still has work to finish after its object
    /// was returned.
    /// </summary>
    sealed class Busy : Recycler
    {
        public bool IsBusy;
        public override bool IsRecyclable => !IsBusy && base.IsRecyclable;
    }

    [Fact]
    public void What_is_handed_out_is_the_pools_own_and_ready_and_in_sight()
    {
        using var world = new World();
        world.Run(() =>
        {
            Templates.Register("Coin", static () => new SceneObject().With(new Busy()));
            // The stranger has the right name and a Recycler but wasn't made by the pool, so
            // handing it in must not add it to the free copies.
            SceneObject screen = new(), stranger = new SceneObject { Name = "Coin" }.With(new Recycler());
            world.Add(screen);
            world.Add(stranger);
            var coin = Pool.GetItem("Coin", screen)!;
            Pool.AbandonImmediate(coin);
            Pool.AbandonImmediate(stranger);
            (screen.Active, coin.Get<Busy>()!.IsBusy) = (false, true);
            // The returned coin is busy, so the pool passes over it and makes another. As soon as
            // it's free it's taken again, and it's active although the screen it lay on is hidden.
            var other = Pool.GetItem("Coin");
            Assert.True(other != coin && other != stranger);
            coin.Get<Busy>()!.IsBusy = false;
            Assert.Same(coin, Pool.GetItem("Coin"));
            Assert.True(coin.IsActive);
        });
    }

    [Fact]
    public void A_returned_copy_outlives_the_screen_that_it_lay_on()
    {
        using var world = new World();
        world.Run(() =>
        {
            Templates.Register("Icon", () => new Element().With(new Recycler()));
            var screen = new Canvas();
            world.Add(screen);
            var (first, second) = (Pool.GetItem("Icon", screen), Pool.GetItem("Icon", screen));
            Pool.Abandon(first!);
            Pool.AbandonImmediate(second!);
            world.Tick(2);
            // Destroying the screen would take its children along. Both copies are still counted
            // afterwards, so they had left it, whichever way they were returned.
            screen.Destroy();
            world.Tick(2);
            Assert.Equal(2, Pool.GetPreparedItemCount("Icon"));
        });
    }

    [Fact]
    public void Handing_out_and_taking_back_makes_no_new_objects()
    {
        using var world = new World();
        world.Run(() =>
        {
            Templates.Register("Coin", () => new SceneObject().With(new Recycler()));
            void Round()
            {
                for (var i = 0; i < 20; i++) Pool.AbandonImmediate(Pool.GetItem("Coin")!);
            }
            // Two rounds go first, so that one-time costs such as compiling and growing lists
            // aren't measured.
            Round();
            Round();
            var before = GC.GetAllocatedBytesForCurrentThread();
            Round();
            // Up to 1000 bytes for 20 turns leaves less than 51 bytes a turn, which allows for
            // small extras but not for a new object each time.
            Assert.InRange(GC.GetAllocatedBytesForCurrentThread() - before, 0, 1000);
        });
    }

    /// <summary>
    /// Notes each report at once on the caller's thread. Progress&lt;T&gt; would post them, and
    /// they could arrive late.
    /// </summary>
    sealed class Heard(List<(int, int)> steps) : IProgress<(int, int)>
    {
        public void Report((int, int) value) => steps.Add(value);
    }

    /// <summary>
    /// The detailed profile has a row for each change: two copies made, one taken, one returned.
    /// The simple one keeps the lowest and highest total, and its highest is 1 although two copies
    /// were made. So the next time two copies are prepared in the first case and one in the second.
    /// </summary>
    [Theory]
    [InlineData(false, "date,itemName,activeCount,inactiveCount|09:00:00,Coin,0,1|09:00:00,Coin,0,2|09:00:00,Coin,1,1|09:00:00,Coin,0,2")]
    [InlineData(true, "itemName,minTotal,maxTotal|Coin,0,1")]
    public void What_was_recorded_is_made_ahead_the_next_time(bool isSimple, string profile)
    {
        var folder = Directory.CreateTempSubdirectory("glintmoor-pool").FullName;
        using (var world = new World(new WorldOptions { DataFolder = folder }))
            world.Run(() =>
            {
                // Recording is switched on before the first copy is made, as the detailed profile
                // starts with that copy.
                Configuration.Set("VoskPoolRecordModeToDevice", true);
                Configuration.Set("VoskPoolRecordSimpleMode", isSimple);
                Templates.Register("Coin", static () => new SceneObject().With(new Recycler()));
                var steps = new List<(int, int)>();
                var making = Pool.WarmUpByRecordAsync([new("Coin", 2)], new Heard(steps));
                // A busy machine needs more than one frame to make the copies.
                while (!making.IsCompleted) world.Tick();
                Assert.Equal([(0, 2), (1, 2), (2, 2)], steps);
                Pool.Abandon(Pool.GetItem("Coin")!);
                // The copy has no `PoolManager` component, so it goes back to the pool by itself.
                if (isSimple) Assert.Null(Pool.GetItem<PoolManager>("Coin"));
                Pool.GetRecorder()!.WriteProfile();
                var file = PoolRecordManager.GetPath(isSimple ? "pool_simple_profile" : "pool_deep_profile", 0);
                Assert.Equal(profile, File.ReadAllText(file).Trim().Replace('\n', '|'));
                PoolRecordManager.ApplyLatestWarmUpInfo();
                Assert.Equal([new PoolSetting.WarmUpInfo("Coin", isSimple ? 1 : 2)], Pool.GetWarmUpInfosFromSetting());

                // With this flag a plain Clear leaves the pool alone, and only force empties it.
                Pool.clearFlag = Pool.ClearFlag.DontClear;
                Pool.Clear();
                Assert.True(VoskPool.Contains("coin"));
                Pool.Clear(force: true);
                Assert.False(VoskPool.Contains("coin"));
            });
        // The world uses the folder for its data, so it's deleted only after the world is
        // disposed.
        Directory.Delete(folder, true);
    }
}
