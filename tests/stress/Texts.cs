/*
 * Run starts this program again with "write", waits for its first line, kills it after a short
 * random time and compares the whole file with both possible texts. Write is the child's side and
 * swaps the two texts through LevelWriter.Put until it's killed.
 */
using System.Diagnostics;
using Glintmoor.Levels;

namespace Glintmoor.Stress;

/// <summary>Kills the program while it writes a level's text, again and again. The old text must be there, or the new one.</summary>
public static class Texts
{
    static string[] Lines(char letter) => [.. Enumerable.Repeat(new string(letter, 400), 200)];

    public static int Write(string file)
    {
        Console.WriteLine("writing");
        // Begins with "b" because Run has filled the file with "a", so the first write already
        // changes it.
        for (var i = 0; ; i++) LevelWriter.Put(file, Lines(i % 2 == 0 ? 'b' : 'a'));
    }

    public static Outcome Run(int count)
    {
        var (folder, problems) = (Directory.CreateTempSubdirectory(), new List<string>());
        var file = Path.Combine(folder.FullName, "001.txt");
        File.WriteAllLines(file, Lines('a'));
        for (var i = 0; i < count; i++)
        {
            var start = new ProcessStartInfo("dotnet", [typeof(Texts).Assembly.Location, "write", file]) { RedirectStandardOutput = true };
            using var writer = Process.Start(start)!;
            // Waits for "writing", so that the sleep of 0 to 59 milliseconds doesn't include the
            // start of the process.
            writer.StandardOutput.ReadLine();
            Thread.Sleep(new Random(i).Next(60));
            writer.Kill();
            writer.WaitForExit();
            var text = File.ReadAllLines(file);
            if (!text.SequenceEqual(Lines('a')) && !text.SequenceEqual(Lines('b')))
                problems.Add($"After kill {i} the text has {text.Length} lines.");
        }
        folder.Delete(true);
        return new($"{count} kills while a level was written, {problems.Count} problems", problems);
    }
}
