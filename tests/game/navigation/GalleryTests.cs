using Glintmoor.Engine;
using Glintmoor.Game.Devtools.Gallery;
using Glintmoor.Game.Navigation.Legacy;
using Glintmoor.Game.Shell;

namespace Glintmoor.Game.Tests.Navigation;

public class GalleryTests
{
    /// Every object of the world, and every tween.
    static (int, int) Count(World world) => (world.Root.GetAllInChildren<SceneObject>(inactiveToo: true).Count, Tweens.Current.Count);

    [Fact]
    public void Fifty_visits_leave_nothing_behind()
    {
        using var world = new World(new WorldOptions { Arguments = ["Glintmoor", "--developer"] });
        world.Run(() =>
        {
            Log.Written += static line => Assert.True(line.Kind < LogKind.Error, line.Text);
            Startup.Prepare();
            var game = new SceneObject { Name = "Play" };
            world.Add(game);
            var heard = 0;
            GameSceneEvent.OnWillEnter += () => heard++;
            (int, int) first = default;
            for (var visit = 0; visit < 50; visit++)
            {
                Theatre.Open();
                world.Tick(180);
                Assert.True(!game.Active && Scene.CurrentScene() != null);
                Theatre.Go(Theatre.RoomNames[visit % Theatre.RoomNames.Count]);
                world.Tick(150);
                Theatre.Leave();
                world.Tick(200);
                Assert.True(game is { Active: true, Survives: false });
                if (visit == 7) first = Count(world);
            }
            Assert.Equal(first, Count(world));
            Assert.Equal(0, heard);
        });
    }
}
