/*
 * Tests that preferences survive restarts, damaged files, interrupted writes, a disk that refuses
 * and use from several threads. Some tests go through `Preferences` inside a world, others use
 * `PreferenceFile` directly on the same path. The newest state lies in the main file and again in
 * the one ending in `.last`, while `.next` is where a new file gets written. The tests damage or
 * block these files by name, so they depend on those names.
 */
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
        // Nothing in here calls `Flush`, so the values must be on disk once the world is disposed.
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
            Assert.Equal(
                (-7, .1f, "Žluťoučký\n\"kůň\""),
                (Preferences.GetInt("int"), Preferences.GetFloat("float"), Preferences.GetString("text")));
            Assert.False(Preferences.HasKey("gone"));
            // The key holds a number, so asking for it as text gives the fallback.
            Assert.Equal("other", Preferences.GetString("int", "other"));
        });
    }

    /// <summary>
    /// If one of the two files is damaged, in whatever way, nothing is lost.
    /// If both are, the game still starts, and the old state is kept aside.
    /// </summary>
    [Fact]
    public void Damage_is_noticed_and_kept_aside()
    {
        var store = new PreferenceFile(file);
        store.Save(State(1));
        store.Save(State(2));
        var good = File.ReadAllBytes(file);
        var random = new Random(5);
        // Some of this damage is still valid JSON: "{}" and "null" are, and a flipped bit may just
        // turn an x of the text into a y. Parsing alone therefore can't notice it all. The fixed
        // seed repeats the same damage in each run.
        Func<byte[]>[] damages =
        [
            () => [], () => "{}"u8.ToArray(), () => "null"u8.ToArray(), () => new byte[good.Length], () => good[..random.Next(good.Length)],
            .. Enumerable.Repeat(() =>
            {
                var bytes = good.ToArray();
                bytes[random.Next(bytes.Length)] ^= (byte)(1 << random.Next(8));
                return bytes;
            }, 300),
        ];
        foreach (var damage in damages)
        {
            var bytes = damage();
            File.WriteAllBytes(file, bytes);
            // Only the main file is damaged, so the newest state has to come from the second one.
            Assert.Equal(2, new PreferenceFile(file).Load()["level"]);
            Assert.Equal(bytes, File.ReadAllBytes(Assert.Single(Directory.GetFiles(folder, "*.unreadable-*"))));
            // The next round expects exactly one file set aside, so this one has to go.
            foreach (var aside in Directory.GetFiles(folder, "*.unreadable-*")) File.Delete(aside);
        }
        // What can be read of two damaged files is still there at the next start, even if nothing was saved in between.
        // At the first two starts the disk has no room: a folder stands where the new file has to be written.
        foreach (var damaged in new[] { file, file + ".last" }) File.WriteAllBytes(damaged, [.. good, (byte)'\n']);
        var full = Directory.CreateDirectory(file + ".next");
        for (var start = 0; start < 4; start++)
        {
            if (start == 2) full.Delete();
            // The added newline leaves the state readable. Level 2 must therefore load at starts 0
            // and 1, when writing fails, and at 2 and 3, when the folder is out of the way.
            Assert.Equal(2, new PreferenceFile(file).Load()["level"]);
        }
        // Now neither file holds a state, so loading gives an empty one and `Lost` leads to what
        // the main file contained.
        File.WriteAllText(file, "{}");
        File.WriteAllText(file + ".last", "");
        var lost = new PreferenceFile(file);
        Assert.Empty(lost.Load());
        Assert.Equal("{}", File.ReadAllText(lost.Lost!));
    }

    /// <summary>Whatever part of a write has happened when the machine dies, an old or the new state loads.</summary>
    [Fact]
    public void A_write_that_ends_anywhere_leaves_a_whole_state()
    {
        var store = new PreferenceFile(file);
        store.Save(State(2));
        var now = File.ReadAllBytes(file);
        for (var cut = 0; cut < 200; cut++)
        {
            // Brings both files back to state 1, and has to cope with the torn file that the
            // previous turn left.
            store.Save(State(1));
            // The part grows from nothing to 199/200 of the file and is never whole. Even turns
            // tear the `.next` file, so the old level 1 must load; odd turns have the new main
            // file in place and tear the second, so level 2 must.
            var part = now[..(cut * now.Length / 200)];
            if (cut % 2 == 0) File.WriteAllBytes(file + ".next", part);
            else
            {
                File.WriteAllBytes(file, now);
                File.WriteAllBytes(file + ".last", part);
            }
            Assert.Equal(1 + cut % 2, new PreferenceFile(file).Load()["level"]);
        }
    }

    [Fact]
    public void Older_files_load_and_what_newer_versions_add_stays()
    {
        // "wide" exceeds the largest int, 2147483647, so `GetInt` gives the fallback 9, but the
        // number itself must survive the next save, as must the section "long".
        File.WriteAllText(file, """{"int":{"a":1,"wide":5000000000},"float":{},"text":{"b":"x"},"long":{"c":7},"revision":3}""");
        using (var world = Start())
            world.Run(() =>
            {
                Assert.Equal((1, "x", 9), (Preferences.GetInt("a"), Preferences.GetString("b"), Preferences.GetInt("wide", 9)));
                Preferences.SetInt("a", 2);
            });
        var text = File.ReadAllText(file);
        Assert.Contains("\"a\":2", text);
        Assert.Contains("\"wide\":5000000000", text);
        Assert.Contains("\"long\":{\"c\":7}", text);
    }

    [Fact]
    public void Whoever_reads_a_file_meanwhile_is_not_in_the_way()
    {
        var (store, second) = (new PreferenceFile(file), file + ".last");
        store.Save(State(1));
        // The reader doesn't share deletion, so on Windows the file can't be deleted or replaced
        // while it's open. `Save` still has to store state 2 outside the main file, which is
        // deleted next.
        using (new FileStream(second, FileMode.Open, FileAccess.Read, FileShare.ReadWrite)) store.Save(State(2));
        File.Delete(file);
        Assert.Equal(2, new PreferenceFile(file).Load()["level"]);
    }

    [Fact]
    public void A_disk_that_refuses_is_noticed_and_tried_again()
    {
        using var world = Start();
        world.Run(() =>
        {
            Directory.CreateDirectory(file + ".next");
            Preferences.Together(() => Preferences.SetInt("level", 3));
            Assert.False(Preferences.CanSave);
            Directory.Delete(file + ".next");
            // The value isn't set again: it has to be kept from the failed write, so that a flush
            // alone brings it to disk.
            Preferences.Flush();
            Assert.True(Preferences.CanSave);
            Assert.Equal(3, new PreferenceFile(file).Load()["level"]);
        });
    }

    [Fact]
    public void A_folder_holds_one_game()
    {
        using (var first = new PlayerFolder(folder))
        using (var second = new PlayerFolder(folder)) Assert.Equal((false, true), (first.IsTaken, second.IsTaken));
        // Once both are disposed the folder is free again.
        using var next = new PlayerFolder(folder);
        Assert.False(next.IsTaken);
    }

    /// <summary>Whatever moment a copy of the folder is taken at, it holds the payment and what was paid for, or neither.</summary>
    [Fact]
    public void What_belongs_together_reaches_the_disk_together()
    {
        using var world = new World(new WorldOptions { DataFolder = folder, Time = new MachineTime() });
        var (late, taken) = (0, 0);
        using var done = new CancellationTokenSource();
        var (others, copies) = (Task.CompletedTask, new List<(int, int, int)>());
        world.Run(() =>
        {
            // `late` is copied into the preferences only when a save collects its values, so it
            // shows whether that happened in the middle of a step.
            Preferences.Collecting += () => Preferences.SetInt("late", late);
            Preferences.Together(() => { }).Wait();
            others = Task.Run(() =>
            {
                for (var i = 0; !done.IsCancellationRequested; i++)
                {
                    Preferences.SetInt("other", i);
                    // This flush may come while the other thread is inside a step, and must not
                    // write "paid" without "gained".
                    Preferences.Flush();
                    var state = new PreferenceFile(file).Load();
                    copies.Add((Read("paid"), Read("gained"), Read("late")));
                    // The list belongs to this thread until it has ended; the loop below reads
                    // only this count.
                    Volatile.Write(ref taken, copies.Count);
                    // A missing key counts as 0, so a copy from before the first payment is (0, 0,
                    // 0) and passes as "neither".
                    int Read(string key) => state.GetValueOrDefault(key) is int n ? n : 0;
                }
            });
            // Runs at least 100 steps and goes on until 50 copies exist. Before the cancellation
            // the other task can only end by failing; the loop then stops, and `others.Wait()`
            // throws its exception.
            for (var i = 1; (i <= 100 || Volatile.Read(ref taken) < 50) && !others.IsCompleted; i++)
            {
                var written = Preferences.Together(() =>
                {
                    Preferences.SetInt("paid", i);
                    // A flush inside the step must not split it either, and the nested `Together`
                    // below has to join the outer step.
                    Preferences.Flush();
                    Thread.Yield();
                    Preferences.Together(() => Preferences.SetInt("gained", i));
                    // Set last, so a save that collects before the step has ended would hold an
                    // older "late" than "paid".
                    late = i;
                });
                // Only every tenth step waits for its write, so the others may begin while an
                // earlier one is still under way.
                if (i % 10 != 0) continue;
                written.Wait();
                Assert.Equal(i, new PreferenceFile(file).Load()["late"]);
            }
        });
        done.Cancel();
        others.Wait();
        Assert.All(copies, c => Assert.Equal((c.Item1, c.Item1), (c.Item2, c.Item3)));
    }

    /// <summary>
    /// The long text gives damage and cuts many places to fall on besides the level.
    /// </summary>
    static Dictionary<string, object> State(int level) => new() { ["level"] = level, ["text"] = new string('x', 400) };
}
