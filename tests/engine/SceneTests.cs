/*
 * Tests how a loaded scene replaces the current one, and what stays when there is no template of
 * the requested name.
 */
namespace Glintmoor.Engine.Tests;

public class SceneTests
{
    [Fact]
    public void A_scene_takes_over_when_it_may_and_leaves_what_survives()
    {
        using var world = new World();
        world.Run(() =>
        {
            Templates.Register("Next", () => new SceneObject());
            var (old, kept) = (new SceneObject(), new SceneObject { Survives = true });
            world.Add(old);
            world.Add(kept);
            var load = Scenes.Load("Next");
            load.AllowsActivation = false;
            world.Tick(5);
            // While activation is withheld, loading stops at `Held` and the old scene stays
            // active, however many ticks pass.
            Assert.Equal((SceneLoad.Held, true), (load.Progress, old.IsActive));
            load.AllowsActivation = true;
            world.Tick(2);
            Assert.True(load.IsDone);
            Assert.Equal([kept, load.Done.Result!], world.Root.Children);
            Assert.True(old.IsDestroyed);

            var missing = Scenes.Load("Nowhere");
            world.Tick(2);
            Assert.Null(missing.Done.Result);
            // The failed load gives null and must leave the surviving object and the current scene
            // in place.
            Assert.Equal(2, world.Root.Children.Count);
        });
    }
}
