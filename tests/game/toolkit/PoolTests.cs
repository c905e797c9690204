using Glintmoor.Engine;
using Glintmoor.Engine.Ui;
using Glintmoor.Game.Toolkit;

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
            Assert.Equal(2, Pool.GetPreparedItemCount("COIN"));
            var first = Pool.GetItem("Coin")!;
            Assert.True(Pool.IsOccupied(first) && first.IsActive);
            Pool.Abandon(first);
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
    public void A_returned_copy_outlives_the_screen_that_it_lay_on()
    {
        using var world = new World();
        world.Run(() =>
        {
            Templates.Register("Icon", () => new Element().With(new Recycler()));
            var screen = new Canvas();
            world.Add(screen);
            var icons = (Pool.GetItem("Icon", screen), Pool.GetItem("Icon", screen));
            Pool.Abandon(icons.Item1!);
            Pool.AbandonImmediate(icons.Item2!);
            world.Tick(2);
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
            Round();
            Round();
            var before = GC.GetAllocatedBytesForCurrentThread();
            Round();
            Assert.InRange(GC.GetAllocatedBytesForCurrentThread() - before, 0, 1000);
        });
    }
}
