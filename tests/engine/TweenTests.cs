/*
 * Checks how tweens and sequences move an object over ticks, when they end and whom they tell.
 * InWorld gives a test a fresh world with one object at the origin and runs it inside that world.
 * The tests then tick by hand and compare positions and callback order with numbers that follow
 * from 60 ticks a second.
 */
using System.Numerics;

namespace Glintmoor.Engine.Tests;

public class TweenTests
{
    static void InWorld(Action<World, SceneObject> test)
    {
        using var world = new World();
        world.Run(() =>
        {
            var obj = new SceneObject();
            world.Add(obj);
            test(world, obj);
        });
    }

    [Fact]
    public void A_duration_ends_at_its_tick() => InWorld((world, obj) =>
    {
        // A tenth of a second is 6 ticks, so a linear slide to 6 stands at 3 after 3 ticks. The 10
        // further ticks would show an end that comes late.
        var end = 0L;
        obj.MoveTo(new(6, 0), .1).SetEase(Ease.Linear).OnComplete(() => end = world.Clock.Ticks);
        world.Tick(3);
        Assert.Equal(3, obj.X, 3);
        world.Tick(10);
        Assert.Equal(6, end);
    });

    [Fact]
    public void Kill_stays_complete_jumps_and_both_resume_their_waiter() => InWorld((world, obj) =>
    {
        var lines = new List<string>();
        async Task Watch(Tween t, string name) => lines.Add($"{name} {await t}");
        Tween Slide(string name) =>
            obj.MoveTo(new(10, 0), 1).SetEase(Ease.Linear).OnComplete(() => lines.Add("end")).OnKill(() => lines.Add("kill"));

        var first = Slide("a");
        // The watcher must be waiting before the tween is killed. Awaiting gives false after Kill
        // and true after Complete, and its line comes after those of the callbacks.
        _ = Watch(first, "a");
        world.Tick(30);
        first.Kill();
        Assert.Equal(5, obj.X, 3);
        Assert.Equal(["kill", "a False"], lines);

        lines.Clear();
        var second = Slide("b");
        _ = Watch(second, "b");
        second.Complete();
        Assert.Equal(10, obj.X);
        // OnKill is called at a regular end too, after OnComplete.
        Assert.Equal(["end", "kill", "b True"], lines);
    });

    [Fact]
    public void A_slide_that_completes_the_one_before_ends_further_on() => InWorld((world, obj) =>
    {
        obj.MoveBy(new(2, 0), 1).SetId("slide");
        world.Tick(5);
        // Completing jumps to 2, so the next slide starts there and ends at 4. Started from where
        // the first one stood after 5 ticks, it would end short of that.
        Tweens.Current.Complete("slide");
        obj.MoveBy(new(2, 0), 1).SetId("slide");
        world.Tick(61);
        Assert.Equal(4, obj.X, 3);
    });

    [Fact]
    public void A_sequence_plays_its_steps_loops_and_can_be_completed_silently() => InWorld((world, obj) =>
    {
        var lines = new List<string>();
        // Takes 90 ticks: 30 out, with the scaling joined to their first 15, then 30 of rest and
        // 30 back. At tick 75 the way back is half done, so X is 5; a step takes its start value
        // when its turn comes.
        Sequence Make() => TweenVerbs.Sequence(obj)
            .Append(obj.MoveTo(new(10, 0), .5).SetEase(Ease.Linear))
            .Join(obj.ScaleTo(2, .25).SetEase(Ease.Linear))
            .AppendCallback(() => lines.Add($"call {obj.X:0}"))
            .AppendInterval(.5)
            .Append(obj.MoveTo(new(0, 0), .5).SetEase(Ease.Linear));
        Make();
        world.Tick(15);
        Assert.Equal((5f, 2f), (obj.X, obj.Scale.X));
        world.Tick(60);
        Assert.Equal(["call 10"], lines);
        Assert.Equal(5, obj.X, 3);
        world.Tick(15);
        Assert.Equal(0, obj.X, 3);
        Assert.False(Tweens.Current.IsRunningOn(obj));

        Make().Complete(callbacks: false);
        Assert.Single(lines);
        Assert.Equal(0, obj.X, 3);

        // The sequences above have left the scale at 2, from where the swing would have no way to
        // go.
        obj.Scale = Vector2.One;
        var swing = TweenVerbs.Sequence(obj).Append(obj.ScaleTo(2, .5).SetEase(Ease.Linear)).SetLoops(-1, LoopKind.BackAndForth);
        // One way takes 30 ticks. Tick 45 is halfway back and tick 75 halfway out again, so both
        // show 1.5.
        world.Tick(45);
        Assert.Equal(1.5f, obj.Scale.X, 2);
        world.Tick(30);
        Assert.Equal(1.5f, obj.Scale.X, 2);
        swing.Kill();
    });

    [Fact]
    public void Twenty_tweens_over_many_resting_objects_cost_little() => InWorld((world, _) =>
    {
        for (var i = 0; i < 300; i++) world.Add(new SceneObject());
        for (var i = 0; i < 20; i++) world.Root.Children[i].MoveTo(new(9, 9), .5).SetLoops(-1, LoopKind.BackAndForth);
        // Lets whatever is allocated only once happen before the measuring; after that, 600 ticks
        // may not allocate a single byte on this thread.
        world.Tick(2000);
        var before = GC.GetAllocatedBytesForCurrentThread();
        world.Tick(600);
        Assert.Equal(0, GC.GetAllocatedBytesForCurrentThread() - before);
    });
}
