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

    static byte[] State(int level) => PreferenceFile.Write(new() { ["level"] = level, ["text"] = new string('x', 400) });
}
