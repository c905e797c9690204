/*
 * Visits the developer's gallery, which Theatre opens over the running game, and checks that the
 * game comes back as it was. Two tests run in a bare World and gather logged errors in a list that
 * must be empty at the end. The third plays a real level through WholeGame. A visit goes from Open
 * through Go, which changes the room, to Leave, and each step needs ticks to finish before the
 * next.
 */
using Glintmoor.Engine;
using Glintmoor.Engine.Ui;
using Glintmoor.Game.Attic.Legacy;
using Glintmoor.Game.Boards.Engine;
using Glintmoor.Game.Devtools;
using Glintmoor.Game.Devtools.Gallery;
using Glintmoor.Game.Shell;
using Glintmoor.Whole;

namespace Glintmoor.Game.Tests.Navigation;

public class GalleryTests
{
    // Counts every object of the world, and every tween.
    static (int, int) Count(World world) => (world.Root.GetAllInChildren<SceneObject>(inactiveToo: true).Count, Tweens.Current.Count);

    [Fact]
    public void Fifty_visits_leave_nothing_behind()
    {
        using var world = new World(new WorldOptions { Arguments = ["Glintmoor", "--developer"] });
        world.Run(() =>
        {
            var errors = new List<string>();
            Log.Written += line => { if (line.Kind >= LogKind.Error) errors.Add(line.Text); };
            Startup.Prepare(with: Toolbox.Bring);
            // The gallery has no texts in this language.
            LocalizationHelper.ChangeLanguage(DeviceLanguage.Russian);
            var game = new SceneObject { Name = "Play" };
            world.Add(game);
            var heard = 0;
            // The gallery has scenes of its own, and entering them must not raise the game's
            // event. The count therefore stays 0 through all visits.
            GameSceneEvent.OnWillEnter += () => heard++;
            (int, int) first = default;
            for (var visit = 0; visit < 50; visit++)
            {
                Theatre.Open();
                world.Tick(180);
                Assert.True(!game.Active && Scene.CurrentScene() != null);
                // The remainder leads through the rooms in turn and begins again after the last
                // one.
                Theatre.Go(Theatre.RoomNames[visit % Theatre.RoomNames.Count]);
                world.Tick(150);
                Theatre.Leave();
                world.Tick(200);
                Assert.True(game is { Active: true, Survives: false });
                // The measure is taken after the eighth visit, when things that are made once and
                // then kept may already exist. The 42 visits after it must add neither an object
                // nor a tween.
                if (visit == 7) first = Count(world);
            }
            Assert.Equal(first, Count(world));
            Assert.Equal(0, heard);
            Assert.Empty(errors);
        });
    }

    [Fact]
    public void A_level_goes_on_after_a_visit()
    {
        using var game = new WholeGame { Cleared = 20, Arguments = "--developer" };
        game.Open().Rest();
        game.Enter(21);
        Theatre.Open();
        game.Tick(115);
        game.Press(Key.Escape);
        // The gallery must still be open after Escape, and free again, before Leave is called.
        game.Until(static () => Theatre.IsOpen && Theatre.IsFree);
        Theatre.Leave();
        game.Until(static () => !Theatre.IsOpen && !GreatCurtain.IsMoving);
        // A real move is needed here, so the solver is asked for one. The value is taken without a
        // check, so a board without moves would fail the test at this line.
        var best = ((SolverIdle)GorvUtils.GM.solver).FindBest()!.Value;
        GorvUtils.GM.Swipe(best.From.PT, best.To.PT);
        game.Tick(10);
        Theatre.Open();
        // Ten ticks after the swipe the board is still busy, so Open must not set the curtain
        // moving. The move then runs to its end, is counted as 1, and the turn goes back to the
        // player.
        Assert.False(GreatCurtain.IsMoving);
        game.Until(static () => GorvUtils.GM is { Moves: 1, IsPlayersTurn: true });
    }

    [Fact]
    public void A_question_goes_with_its_room()
    {
        using var world = new World(new WorldOptions { Arguments = ["Glintmoor", "--developer"] });
        world.Run(() =>
        {
            var errors = new List<string>();
            Log.Written += line => { if (line.Kind >= LogKind.Error) errors.Add(line.Text); };
            Startup.Prepare(with: Toolbox.Bring);
            Theatre.Open("Device");
            world.Tick(180);
            // Both rounds leave the room with a question open. The first has pressed the same
            // exhibit again before that, the second has used a button of another exhibit.
            for (var visit = 0; visit < 2; visit++)
            {
                Press(world, "May I?");
                Assert.NotNull(world.Root.Find("Alert"));
                // The key refuses the question, and doesn't leave the gallery as well.
                Input.Current.Report(new InputEvent(InputKind.KeyDown, Key: Key.Escape));
                Input.Current.Report(new InputEvent(InputKind.KeyUp, Key: Key.Escape));
                world.Tick(60);
                Assert.Equal(("Device", null), (Scene.CurrentScene()?.Name, world.Root.Find("Alert")));
                Press(world, "May I?");
                if (visit == 0) Press(world, "May I?");
                else
                {
                    var memory = world.Root.GetAllInChildren<Exhibit>().Single(static e => e.Title == "Memory and window");
                    // Click is called on the button itself, so no pointer event has to get past
                    // the open question.
                    memory.GetAllInChildren<IconButton>()[0].Click();
                }
                Theatre.Go("Lists");
                world.Tick(150);
                // The question must have gone with the room, or it would lie over the next one.
                Assert.Null(world.Root.Find("Alert"));
                Theatre.Go("Device");
                world.Tick(150);
            }
            Assert.Empty(errors);
        });
    }

    /// <summary>
    /// Reports a real click at the middle of the exhibit, so an open question in front can catch
    /// it. Single throws if no exhibit or more than one has the title.
    /// </summary>
    static void Press(World world, string exhibit)
    {
        var place = world.Root.GetAllInChildren<Exhibit>().Single(e => e.Title == exhibit).Bounds.Center;
        Input.Current.Report(new InputEvent(InputKind.PointerDown, place, Button: 1));
        Input.Current.Report(new InputEvent(InputKind.PointerUp, place, Button: 1));
        world.Tick(30);
    }
}
