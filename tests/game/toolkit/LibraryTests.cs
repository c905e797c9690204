using System.Text;
using Glintmoor.Engine;
using Glintmoor.Engine.Ui;
using Glintmoor.Game.Platform;
using Glintmoor.Game.Shell;
using Glintmoor.Game.Toolkit;
using Glintmoor.Game.Toolkit.Utility;

namespace Glintmoor.Game.Tests.Toolkit;

public class LibraryTests
{
    [Fact]
    public void Versions_are_compared_by_what_both_of_them_have()
    {
        QarnVersion Of(string? name, int? code) => new(name, code);
        Assert.True(new SemanticVersion("1.10.0") > new SemanticVersion("version 1.9.9-beta"));
        Assert.Equal(new SemanticVersion("2.0.0").GetHashCode(), new SemanticVersion("release 2.0.0").GetHashCode());
        Assert.True(Of("1.0.0", 7) > Of("2.0.0", 5) && Of("1.0.1", 5) > Of("1.0.0", 5) && Of("1.0.1", 5) > Of(null, 4));
        Assert.Throws<InvalidOperationException>(() => Of("1.0.0", null) > new QarnVersion(5));
        Assert.False(Of("1.0.0", null).Equals(new QarnVersion(5)));
        Assert.Throws<InvalidCastException>(() => new SemanticVersion("1.2"));
    }

    [Fact]
    public void A_message_reaches_all_who_listen_with_its_signature()
    {
        using var world = new World();
        world.Run(() =>
        {
            var heard = new List<string>();
            Callback<int> first = n => heard.Add($"a{n}"), second = n => heard.Add($"b{n}");
            Messenger<int>.AddListener("score", first);
            Messenger<int>.AddListener("score", second);
            Messenger<int>.Broadcast("score", 5);
            Assert.Throws<MessengerInternal.ListenerException>(() => Messenger<string>.AddListener("score", static _ => { }));
            Assert.Throws<MessengerInternal.BroadcastException>(() => Messenger<int, int>.Broadcast("score", 1, 2));
            Messenger<int>.RemoveListener("score", first);
            Messenger<int>.Broadcast("score", 6);
            Assert.Equal(["a5", "b5", "b6"], heard);
            Messenger<int>.RemoveListener("score", second);
            Assert.Throws<MessengerInternal.ListenerException>(() => Messenger<int>.RemoveListener("score", second));
            Assert.Throws<MessengerInternal.BroadcastException>(() => Messenger.Broadcast("score"));
            Messenger.Broadcast("score", MessengerMode.DONT_REQUIRE_LISTENER);
        });
    }

    [Fact]
    public void Members_are_found_by_exact_name_and_type()
    {
        var (sample, watchers) = (new Sample(), new Subject<string> { "a", "b", "a" });
        Assert.True(PmbxTool.SetMemberValue(sample, "Count", 4) && PmbxTool.GetMemberValue<int>(sample, "Count", out var count) && count == 4);
        Assert.True(PmbxTool.SetMemberValue<string?>(sample, "Name", "x") && sample.Name == "x");
        Assert.False(PmbxTool.GetMemberValue<long>(sample, "Count", out _) || PmbxTool.SetMemberValue(sample, "hidden", 1));
        sample.SetFieldValue("hidden", 3);
        Assert.Equal((3, true), (sample.Hidden, sample.HasProperty("Name")));
        watchers.Remove("a");
        Assert.Equal("ba", string.Concat(watchers));
        var all = new StringBuilder();
        AotSafe.ForEach<string>(watchers, w => all.Append(w));
        Assert.Equal("ba", all.ToString());
    }

    sealed class Sample
    {
        public int Count;
        public string? Name { get; set; }
        int hidden = 1;
        public int Hidden => hidden;
        public Action? Told;
    }

    [Fact]
    public void A_copied_source_of_chance_goes_on_with_the_same_numbers()
    {
        using var world = new World();
        world.Run(() =>
        {
            foreach (var source in (Random[])[new Random(7), new Random()])
            {
                source.Next();
                var copy = source.DeepClone();
                Assert.Equal(Enumerable.Range(0, 5).Select(_ => source.Next()).ToArray(), Enumerable.Range(0, 5).Select(_ => copy.Next()));
            }
            var shuffled = Enumerable.Range(0, 50).Shuffle(null);
            Assert.NotEqual(shuffled.ToArray(), shuffled.ToArray());
            Assert.Equal(Enumerable.Range(0, 50), shuffled.Order());
        });
    }

    [Fact]
    public void An_object_is_kept_whole_without_what_has_no_stored_form()
    {
        using var world = new World();
        world.Run(() =>
        {
            PrefsSerializer.handleNonSerializable = true;
            PrefsSerializer.Save("sample", new Sample { Count = 3, Name = "Ž", Told = static () => { } });
            var read = PrefsSerializer.Load<Sample>("sample")!;
            Assert.Equal((3, "Ž", null), (read.Count, read.Name, read.Told));
            Assert.Null(PrefsSerializer.Load<Sample>("other"));
        });
    }

    [Fact]
    public void Routines_run_one_after_another_in_turns_or_held_together()
    {
        using var world = new World();
        world.Run(() =>
        {
            Startup.Prepare();
            var steps = new StringBuilder();
            IEnumerator<object?> Count(char name)
            {
                for (var i = 0; i < 2; i++)
                {
                    steps.Append(name);
                    yield return null;
                }
            }
            string After(Tasks tasks)
            {
                steps.Clear();
                tasks.Add(Count('a'));
                tasks.Add(Count('b'));
                tasks.Add(new FuncTask(() => steps.Append('!')));
                tasks.onComplete += () => steps.Append('.');
                TaskRunner.Instance.Run(tasks);
                world.Tick(20);
                return steps.ToString();
            }
            Assert.Equal("aabb!.", After(new SerialTasks()));
            Assert.Equal("ab!ab.", After(new ParallelTasks()));

            steps.Clear();
            TaskRunner.Instance.RunManaged(Count('m'));
            TaskRunner.Instance.PauseManaged();
            world.Tick(5);
            Assert.Equal("", steps.ToString());
            TaskRunner.Instance.ResumeManaged();
            world.Tick(5);
            Assert.Equal("mm", steps.ToString());
        });
    }
}
