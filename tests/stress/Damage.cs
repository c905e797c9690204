/*
 * Plays one save in a real game, and then writes pairs of it, as preferences.json and
 * preferences.json.last, with one or both damaged. PreferenceFile loads each pair, and the result
 * is compared with the progress read from the whole save. Now and then Start also opens a complete
 * game on the damaged folder, and once more on a save without a checksum. The workers share the
 * whole save and must never change it, so the methods that damage it work on copies.
 */
using System.Collections.Concurrent;
using System.Text;
using System.Text.RegularExpressions;
using Glintmoor.Engine;
using Glintmoor.Game.Data;
using Glintmoor.Game.Monetization;
using Glintmoor.Game.Navigation;
using Glintmoor.Whole;

namespace Glintmoor.Stress;

/// <summary>
/// Damages a played save in every way. As long as one of its two files is whole nothing may be missing, and wrong values may never be
/// accepted. For every hundredth save the whole game starts, also from one of an older version, which has no checksum.
/// </summary>
public static class Damage
{
    const int StartEvery = 100;
    static readonly TimeSpan longestStart = TimeSpan.FromSeconds(60);

    public static Outcome Run(int count)
    {
        var problems = new ConcurrentBag<string>();
        // Holds for the whole process, so the complaints of the many damaged starts don't flood
        // the console.
        Console.SetError(TextWriter.Null);
        var (whole, keys) = MakeSave();
        var (lost, starts, expected) = (0, 0, Of(whole, keys));
        Parallel.For(0, count, new ParallelOptions { MaxDegreeOfParallelism = Environment.ProcessorCount / 2 }, number =>
        {
            // Seeded by the number, so the same number chooses the same kind of damage again.
            var random = new Random(number);
            var folder = Directory.CreateTempSubdirectory("glintmoor-damage").FullName;
            var file = Path.Combine(folder, "preferences.json");
            // One pair in four has both files damaged. Of the others, half have the first file
            // hurt and half the .last one.
            var isBoth = random.Next(4) == 0;
            var isFirst = isBoth || random.Next(2) == 0;
            Put(file, isFirst ? Hurt(whole, random) : whole);
            Put(file + ".last", isBoth || !isFirst ? Hurt(whole, random) : whole);
            var saved = new PreferenceFile(file);
            var found = saved.Load();
            // `is var` always matches and only names the value. With one whole file left, the
            // progress must be exactly the expected one.
            if (!isBoth && Progress.Of(found.GetValueOrDefault, keys) is var progress && progress != expected)
                problems.Add($"damage {number}: {progress.Text}");
            if (saved.Lost != null) Interlocked.Increment(ref lost);
            // If Lost names a file that was put aside, it must exist. If it's null although one
            // file was whole, something must have been loaded.
            if (saved.Lost is { } aside ? !File.Exists(aside) : !isBoth && found.Count == 0)
                problems.Add($"damage {number}: the old save isn't kept");
            if (number % StartEvery == 0)
            {
                Interlocked.Increment(ref starts);
                if (Start(folder) is { } problem) problems.Add($"damage {number}: {problem}");
                // Clears away what the first start left, so that the second one can't fall back on
                // a file with a checksum.
                foreach (var left in Directory.GetFiles(folder, "preferences.json*")) File.Delete(left);
                Put(file, HurtContent(whole, random));
                if (Start(folder) is { } other) problems.Add($"damage {number}, no checksum: {other}");
            }
            Directory.Delete(folder, true);
        });
        // Every chosen number starts the game twice: 1000 saves choose 10 numbers, which makes 20
        // starts.
        return new(
            $"{count} damaged saves, {lost} of them, damaged twice, not fully read, {2 * starts} whole starts, {problems.Count} problems",
            [.. problems]);
    }

    /// <summary>
    /// Null leaves the file missing, while an empty array writes an empty file; these are two
    /// different kinds of damage.
    /// </summary>
    static void Put(string file, byte[]? bytes)
    {
        if (bytes != null) File.WriteAllBytes(file, bytes);
    }

    /// <summary>
    /// Reads through PreferenceFile as the damaged saves do, so both sides of the comparison take
    /// the same way.
    /// </summary>
    static Progress Of(byte[] save, string[] keys)
    {
        var folder = Directory.CreateTempSubdirectory("glintmoor-damage").FullName;
        File.WriteAllBytes(Path.Combine(folder, "preferences.json"), save);
        var saved = new PreferenceFile(Path.Combine(folder, "preferences.json")).Load();
        Directory.Delete(folder, true);
        return Progress.Of(saved.GetValueOrDefault, keys);
    }

    // Makes a save with thirty levels cleared.
    static (byte[] Save, string[] LevelKeys) MakeSave()
    {
        var folder = Directory.CreateTempSubdirectory("glintmoor-damage").FullName;
        string[] keys = [];
        using (var game = Begin(folder))
        {
            keys = Progress.LevelKeys;
            foreach (var level in DataManager.BaseTheme.levels.Take(30))
            {
                level.record.Cleared = true;
                // Grades run from 1 to 3 and scores follow the index, so values that end up at the
                // wrong level show: index 5 gets grade 3 and score 5000.
                level.record.Grade = 1 + level.Index % 3;
                level.record.Score = 1000 * level.Index;
                level.SaveContext();
            }
            Wallet.Gain("coin", 1234);
            Wallet.Gain("hammer", 5);
            game.Close();
        }
        // Read only after the game is closed and disposed, when the save is on the disk.
        var save = File.ReadAllBytes(Path.Combine(folder, "preferences.json"));
        Directory.Delete(folder, true);
        return (save, keys);
    }

    static WholeGame Begin(string folder)
    {
        var game = new WholeGame { Folder = folder }.Open();
        game.Until(static () => PageManager.CurrentPage != null && !PageManager.IsChanging);
        return game;
    }

    // Starts the game. Returns null if its first page comes and the player can go on, else the problem.
    static string? Start(string folder)
    {
        string? problem = "no first page";
        // Runs on a thread of its own so that Join can give up on a hang. As a background thread,
        // one that hangs doesn't keep the process alive.
        var start = new Thread(() =>
        {
            try
            {
                using var game = Begin(folder);
                game.Tick(600);
                // If a save was put aside, the game must show an alert. Otherwise the first logged
                // exception is the problem, and null means that all went well.
                problem = Preferences.Lost == null || game.World.Root.Find("Alert") != null
                    ? game.Errors.FirstOrDefault(static e => e.StartsWith("Exception"))
                    : "nobody told the player";
                game.Close();
            }
            catch (Exception e) { problem = e.ToString(); }
        }) { IsBackground = true };
        start.Start();
        return start.Join(longestStart) ? problem : "the game hangs at its start";
    }

    // Returns a damaged copy of the file, or null if it's to be missing.
    static byte[]? Hurt(byte[] whole, Random random)
    {
        var bytes = whole.ToArray();
        var (from, length) = (random.Next(bytes.Length), random.Next(1, 5000));
        // Cut off at the end of the file: in 8000 bytes, a block of 4000 from 7000 has only 1000.
        var block = bytes.AsSpan(from, Math.Min(length, bytes.Length - from));
        switch (random.Next(12))
        {
            case 0: return null;
            case 1: return [];
            case 2: return "{}"u8.ToArray();
            case 3: return new byte[bytes.Length];
            case 4: return bytes[..from];
            case 5: block.Clear(); break;
            case 6: random.NextBytes(block); break;
            // Writes the block twice in a row, so everything behind it moves.
            case 7: return [.. bytes[..from], .. block, .. bytes[from..]];
            default:
                // Four of the twelve numbers lead here, so a third of the damage is just one to
                // three flipped bits, the kind that is hardest to notice.
                for (var bits = random.Next(1, 4); bits > 0; bits--) bytes[random.Next(bytes.Length)] ^= (byte)(1 << random.Next(8));
                break;
        }
        // Two changed bits can undo each other, and cleared bytes may have been zeros before: then the file is empty instead.
        return bytes.AsSpan().SequenceEqual(whole) ? [] : bytes;
    }

    // A save of an older version, without a checksum, in which digits or letters are changed, or numbers are extreme.
    static byte[] HurtContent(byte[] whole, Random random)
    {
        // Takes out the leading check entry only, so {"check":"x","a":1} becomes {"a":1}.
        var text = Regex.Replace(Encoding.UTF8.GetString(whole), "^{\"check\":\"[^\"]*\",", "{");
        if (random.Next(2) == 0)
        {
            string[] numbers = ["-2147483648", "2147483647", "0", "-1"];
            string Hurt(Match number) => random.Next(8) == 0 ? numbers[random.Next(numbers.Length)] : number.Value;
            // Matches whole numbers that directly follow a colon: in {"a":12,"b":"12"} only the
            // first can change, and about one in eight does.
            return Encoding.UTF8.GetBytes(Regex.Replace(text, @"(?<=:)-?\d+(?=[,}])", Hurt));
        }
        var bytes = Encoding.UTF8.GetBytes(text);
        for (var letters = random.Next(1, 30); letters > 0; letters--)
        {
            // A reference into the array, so the assignment below changes the save itself.
            ref var letter = ref bytes[random.Next(7, bytes.Length)];
            // Digits stay digits and letters become small letters, while quotes, commas and braces
            // are left alone. The damage therefore mostly hits names and values instead of the
            // structure.
            if (char.IsLetterOrDigit((char)letter))
                letter = (byte)(char.IsDigit((char)letter) ? '0' + random.Next(10) : 'a' + random.Next(26));
        }
        return bytes;
    }
}
