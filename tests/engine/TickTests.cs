/*
 * Pins down what happens within a tick and in which order: component calls, routines, tweens,
 * awaited flows and work posted from another thread. A test makes its own World, acts inside
 * `world.Run`, where `World.Current` is that world, and moves time on by calling `Tick`. Probe and
 * Steps write what happens into a list handed to them, and the tests compare that list with the
 * expected order. The expected numbers rest on 60 ticks a second, so half a second is 30 ticks.
 */
namespace Glintmoor.Engine.Tests;

public class TickTests
{
    sealed class Probe(List<string> lines, string name) : Component
    {
        public Action? Updating;
        protected override void OnWake() => lines.Add($"{name} wakes");
        protected override void OnEnable() => lines.Add($"{name} on");
        protected override void OnStart() => lines.Add($"{name} starts");
        protected override void OnUpdate() { lines.Add($"{name} updates"); Updating?.Invoke(); Updating = null; }
        protected override void OnLateUpdate() => lines.Add($"{name} late");
        protected override void OnDisable() => lines.Add($"{name} off");
        protected override void OnDestroy() => lines.Add($"{name} ends");
    }

    /// <summary>
    /// Writes one line before each of `count` yields and one after the last. With a null wait, two
    /// steps begun at tick 50 write at 50 and 51 and are done at 52. An iterator runs nothing until
    /// it is first advanced, so the first line also tells when the routine really began.
    /// </summary>
    static IEnumerator<object?> Steps(List<string> lines, string name, int count, object? wait = null)
    {
        for (var i = 0; i < count; i++)
        {
            lines.Add($"{name}{i} @{World.Current.Clock.Ticks}");
            yield return wait;
        }
        lines.Add($"{name} done @{World.Current.Clock.Ticks}");
    }

    [Fact]
    public void A_tick_keeps_its_order()
    {
        using var world = new World();
        var lines = new List<string>();
        world.Run(() =>
        {
            var obj = new SceneObject().With(new Probe(lines, "A"));
            world.Add(obj);
            world.Tick();
            lines.Clear();
            obj.StartRoutine(Steps(lines, "r", 2));
            TweenVerbs.Later(1 / 60.0, () => lines.Add("tween"));
            Flow.Run(async () => { await Wait.Tick(); lines.Add("await"); });
            // The thread has ended before the tick begins, so its line is surely queued by then;
            // it comes out ahead of the updates.
            var other = new Thread(() => world.Post(() => lines.Add("queue")));
            other.Start();
            other.Join();
            lines.Clear();
            world.Tick();
        });
        Assert.Equal(["queue", "A updates", "await", "tween", "r1 @2", "A late"], lines);
    }

    [Fact]
    public void Children_wake_before_their_parent_and_a_sleeper_is_not_enabled()
    {
        using var world = new World();
        var lines = new List<string>();
        world.Run(() =>
        {
            var child = new SceneObject { Name = "child" }.With(new Probe(lines, "child"));
            var parent = new SceneObject { Active = false, Children = [child] }.With(new Probe(lines, "parent"));
            world.Add(parent);
            // Adding an inactive parent wakes nobody, not even its active child.
            Assert.Empty(lines);
            parent.Active = true;
            parent.Active = false;
            parent.Active = true;
            SceneObject.DestroyNow(parent);
            Assert.False(child.Exists());
        });
        // Waking, enabling and ending go from child to parent, disabling from parent to child. The
        // second activation enables again but doesn't wake again. No line says `starts`, as no
        // tick runs here.
        string[] life =
        [
            "child wakes", "child on", "parent wakes", "parent on", "parent off", "child off",
            "child on", "parent on", "parent off", "child off", "child ends", "parent ends",
        ];
        Assert.Equal(life, lines);
    }

    [Fact]
    public void Routines_wait_for_ticks_shared_waits_and_each_other()
    {
        using var world = new World();
        var lines = new List<string>();
        IEnumerator<object?> Outer()
        {
            yield return Steps(lines, "inner", 2);
            lines.Add($"outer @{World.Current.Clock.Ticks}");
        }
        // What it waits for after its object's end never begins.
        IEnumerator<object?> Last(SceneObject obj)
        {
            SceneObject.DestroyNow(obj);
            yield return Steps(lines, "orphan", 9);
        }
        world.Run(() =>
        {
            var obj = new SceneObject();
            world.Add(obj);
            // One wait object serves both routines, yet each counts from its own yield: 0 + 30 and
            // 10 + 30.
            var half = WaitFor.Seconds(.5);
            obj.StartRoutine(Steps(lines, "a", 1, half));
            world.Tick(10);
            obj.StartRoutine(Steps(lines, "b", 1, half));
            world.Tick(40);
            Assert.Equal(["a0 @0", "b0 @10", "a done @30", "b done @40"], lines);
            lines.Clear();
            // The outer routine goes on in the very tick in which the inner one is done, 52, not
            // in the one after.
            obj.StartRoutine(Outer());
            world.Tick(3);
            Assert.Equal(["inner0 @50", "inner1 @51", "inner done @52", "outer @52"], lines);
            lines.Clear();
            obj.StartRoutine(Steps(lines, "c", 9));
            // Deactivating the object ends its routine for good, and activating it again doesn't
            // bring it back. `c0`, written at the start, stays the only line.
            obj.Active = false;
            obj.Active = true;
            world.Tick(2);
            Assert.Single(lines);
            lines.Clear();
            obj.StartRoutine(Last(obj));
            world.Tick(2);
            Assert.Empty(lines);
        });
    }

    [Fact]
    public void A_flow_resumes_inside_the_completing_call_and_ends_with_its_owner()
    {
        using var world = new World();
        var lines = new List<string>();
        world.Run(() =>
        {
            var answer = new TaskCompletionSource<int>();
            Flow.Run(async () => lines.Add($"answer {await answer.Task}"));
            // The flow has run up to the open task and goes on inside SetResult, so its line is
            // there without a tick.
            answer.SetResult(4);
            Assert.Equal(["answer 4"], lines);

            var owner = new SceneObject();
            world.Add(owner);
            Flow.Run(owner, async () =>
            {
                try { await Wait.Seconds(100); lines.Add("never"); }
                finally { lines.Add("finally"); }
            });
            // Ends the wait of 100 seconds early: the finally block has run when DestroyNow
            // returns, while the line after the wait is skipped.
            SceneObject.DestroyNow(owner);
            Assert.Equal("finally", lines[^1]);

            // A task that several flows await doesn't end with the owner of the first one.
            owner = new SceneObject();
            world.Add(owner);
            Task<int>? shared = null;
            async Task<int> Count() { await Wait.Tick(); await Wait.Tick(); return 3; }
            // Apart detaches the counting from `owner`, whose flow is the first to await it. Count
            // needs two ticks, and reading Result before it is done would block the thread that
            // has to tick.
            Flow.Run(owner, async () => { await (shared = Flow.Apart(Count)); });
            SceneObject.DestroyNow(owner);
            world.Tick(2);
            Assert.Equal(3, shared!.Result);

            Flow.Run(async () => { var thread = await Wait.Worker(() => 1); lines.Add(world.IsMainThread ? "main" : "other"); });
            // A worker needs real time, so the loop sleeps between ticks, for at most 500 rounds.
            // It stops when the flow has written its line, as `finally` is the last one until
            // then.
            for (var i = 0; i < 500 && lines[^1] == "finally"; i++) { Thread.Sleep(2); world.Tick(); }
            Assert.Equal("main", lines[^1]);
            // A flow that ended with its owner isn't counted as a failure.
            Assert.Equal(0, Flow.Failures);
        });
    }

    /// <summary>
    /// Pauses double from 5 seconds up to a limit of 60: 5, 10, 20, 40, 60, 60, which puts the
    /// seventh question, the first to get a yes, at 195. The third one throws, which counts as a no
    /// and leaves the rhythm as it is. The second round begins at 200 with short pauses again and
    /// gets its yes at the fourteenth question.
    /// </summary>
    [Fact]
    public void A_question_is_repeated_until_the_answer_is_yes_by_one_flow_at_a_time()
    {
        using var world = new World();
        List<double> asked = [];
        Task<bool> Ask()
        {
            asked.Add(Math.Round(world.Clock.Time));
            return asked.Count == 3 ? throw new InvalidDataException("meant") : Task.FromResult(asked.Count % 7 == 0);
        }
        for (var round = 0; round < 2; round++)
        {
            // The second call joins the flow that is already running and gets its task, so nothing
            // is asked twice.
            world.Run(() => Assert.Same(Flow.Until(Ask), Flow.Until(Ask, isLater: true)));
            world.Tick(200 * Clock.TicksPerSecond);
        }
        Assert.Equal([0, 5, 15, 35, 75, 135, 195, 200, 205, 215, 235, 275, 335, 395], asked);
    }

    [Fact]
    public void Worlds_in_one_process_do_not_touch_each_other()
    {
        var sums = new int[8];
        Parallel.For(0, 8, i =>
        {
            using var world = new World(new WorldOptions { Seed = 7 });
            world.Run(() =>
            {
                var obj = new SceneObject();
                world.Add(obj);
                obj.MoveTo(new(100, 0), 5);
                // Each world adds only to its own slot, so the parallel loop needs no lock. The
                // slide lasts 300 of the 600 ticks, so the sum covers moving and resting.
                for (var t = 0; t < 600; t++) { world.Tick(); sums[i] += world.Rules.Range(0, 100) + (int)obj.X; }
                Assert.Same(world, World.Current);
            });
        });
        // Equal seeds must give equal sums; a random generator or clock shared between worlds
        // would most likely make them differ.
        Assert.Single(sums.Distinct());
    }
}
