namespace Glintmoor.Engine.Tests;

public sealed class PreferencesTests : IDisposable
{
    readonly string folder = Directory.CreateTempSubdirectory("glintmoor-preferences").FullName;
    string file => Path.Combine(folder, "preferences.json");

    public void Dispose() => Directory.Delete(folder, true);

    World Start() => new(new WorldOptions { DataFolder = folder });

    [Fact]
    public void Values_outlive_the_world_that_wrote_them_from_any_thread()
    {
        using (var world = Start())
            world.Run(() =>
            {
                Preferences.SetFloat("float", .1f);
                Preferences.SetString("text", "Žluťoučký\n\"kůň\"");
                Task.Run(() => Preferences.SetInt("int", -7)).Wait();
                Assert.Equal(-7, Preferences.GetInt("int"));
                Preferences.SetInt("gone", 1);
                Preferences.DeleteKey("gone");
            });
        using var next = Start();
        next.Run(() =>
        {
            Assert.Equal((-7, .1f, "Žluťoučký\n\"kůň\""), (Preferences.GetInt("int"), Preferences.GetFloat("float"), Preferences.GetString("text")));
            Assert.False(Preferences.HasKey("gone"));
            Assert.Equal("other", Preferences.GetString("int", "other"));
        });
    }

    [Fact]
    public void A_damaged_file_is_kept_aside_and_the_state_before_loads()
    {
        using (var world = Start())
            world.Run(() =>
            {
                Preferences.SetInt("level", 1);
                Preferences.Flush();
                Preferences.SetInt("level", 2);
                Preferences.Flush();
            });
        File.WriteAllText(file, File.ReadAllText(file)[..20]);
        using var next = Start();
        next.Run(() =>
        {
            var lines = new List<LogLine>();
            Log.Written += lines.Add;
            Assert.Equal(1, Preferences.GetInt("level"));
            Assert.Single(lines, l => l.Kind == LogKind.Error);
            Assert.Single(Directory.GetFiles(folder, "*.unreadable-*"));
        });
    }

    /// A write is a copy and two renames. Whatever part of it has happened when the machine dies, an old or the new state loads.
    [Fact]
    public void A_write_that_ends_anywhere_leaves_a_whole_state()
    {
        var (old, now) = (State(1), State(2));
        for (var cut = 0; cut < 200; cut++)
        {
            foreach (var left in Directory.GetFiles(folder)) File.Delete(left);
            var store = new PreferenceFile(file);
            store.Save(old);
            switch (cut % 4)
            {
                case 0: break;
                case 1: File.WriteAllBytes(file + ".next", now[..(cut * now.Length / 200)]); break;
                case 2:
                    File.WriteAllBytes(file + ".next", now);
                    File.Move(file, file + ".last", true);
                    break;
                case 3: store.Save(now); break;
            }
            var level = new PreferenceFile(file).Load()["level"];
            Assert.Equal(cut % 4 == 3 ? 2 : 1, level);
        }
    }

    /// Whatever moment a copy of the folder is taken at, it holds the payment and what was paid for, or neither.
    [Fact]
    public void What_belongs_together_reaches_the_disk_together()
    {
        using var world = new World(new WorldOptions { DataFolder = folder, Time = new MachineTime() });
        var late = 0;
        using var done = new CancellationTokenSource();
        var (others, copies) = (Task.CompletedTask, new List<(int, int, int)>());
        world.Run(() =>
        {
            Preferences.Collecting += () => Preferences.SetInt("late", late);
            Preferences.Together(() => { }).Wait();
            others = Task.Run(() =>
            {
                for (var i = 0; !done.IsCancellationRequested; i++)
                {
                    Preferences.SetInt("other", i);
                    Preferences.Flush();
                    var state = new PreferenceFile(file).Load();
                    copies.Add((Read("paid"), Read("gained"), Read("late")));
                    int Read(string key) => state.GetValueOrDefault(key) is int n ? n : 0;
                }
            });
            for (var i = 1; i <= 200; i++)
            {
                var written = Preferences.Together(() =>
                {
                    Preferences.SetInt("paid", i);
                    Preferences.Flush();
                    Thread.Yield();
                    Preferences.Together(() => Preferences.SetInt("gained", i));
                    late = i;
                });
                if (i % 10 != 0) continue;
                written.Wait();
                Assert.Equal(i, new PreferenceFile(file).Load()["late"]);
            }
        });
        done.Cancel();
        others.Wait();
        Assert.True(copies.Distinct().Count() > 10);
        Assert.All(copies, c => Assert.Equal((c.Item1, c.Item1), (c.Item2, c.Item3)));
    }

    static byte[] State(int level) => PreferenceFile.Write(new Dictionary<string, object> { ["level"] = level, ["text"] = new string('x', 400) });
}
