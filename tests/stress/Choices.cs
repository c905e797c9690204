/*
 * Makes one account in a home folder, then lets parallel workers each copy that folder, start a
 * game process on the copy and kill it a random moment after it prints "chosen". Progress reads
 * what the kill left on the disk and compares it with what MakeAccount returned. The workers only
 * read the home folder, so it must stay until the loop is over.
 */
using System.Collections.Concurrent;
using System.Diagnostics;
using Glintmoor.Engine;
using Glintmoor.Game.Account;
using Glintmoor.Game.Data;
using Glintmoor.Game.Monetization;
using Glintmoor.Whole;

namespace Glintmoor.Stress;

/// <summary>
/// Kills real games while the save of the player's account replaces the new beginning
/// that the player has made meanwhile. Afterwards one of the two must be there, complete.
/// </summary>
public static class Choices
{
    static readonly TimeSpan longestStart = TimeSpan.FromSeconds(120);

    public static Outcome Run(int count, int atOnce)
    {
        var problems = new ConcurrentBag<string>();
        var home = Directory.CreateTempSubdirectory("glintmoor-choices").FullName;
        var (keys, known) = MakeAccount(home);
        var taken = 0;
        Parallel.For(0, count, new ParallelOptions { MaxDegreeOfParallelism = atOnce }, number =>
        {
            var folder = Directory.CreateTempSubdirectory("glintmoor-choice").FullName;
            Copy(home, folder);
            if (!Kill(folder, number)) problems.Add($"choice {number}: nobody asks");
            var found = Progress.On(folder, keys);
            // A new beginning is told by what it lacks: no levels, and no trace of the 1234 coins
            // from MakeAccount. Whatever lies between that and the full text is a mixture.
            if (found.Text == known.Text) Interlocked.Increment(ref taken);
            else if (found.Levels.Length > 0 || found.Text.Contains("1234"))
                problems.Add($"choice {number}: a part of something: {found.Text}");
            Directory.Delete(folder, true);
        });
        Directory.Delete(home, true);
        return new($"{count} kills, after {taken} of them the account's save was there, {problems.Count} problems", [.. problems]);
    }

    // Makes an account with thirty levels, and deletes the save on the disk.
    static (string[] LevelKeys, Progress Known) MakeAccount(string folder)
    {
        using var game = new WholeGame { Folder = folder, IsOnline = true, HasServicesAtHome = true, Time = new MachineTime() }.Open();
        game.Until(static () => FennickHelper.IsSyncInitialized);
        var keys = Progress.LevelKeys;
        DataManager.FixMissingClearedLevels(30);
        // Adds just what is missing to 1234, provided that the player begins with WholeGame.Coins.
        // Run searches for this number.
        Wallet.Gain("coin", 1234 - WholeGame.Coins);
        game.Tick(30);
        Preferences.Together(static () => { }).Wait();
        var known = Progress.Now(keys);
        // Meanwhile the save reaches the account.
        for (var i = 0; i < 60; i++)
        {
            game.Tick();
            Thread.Sleep(5);
        }
        game.Close();
        // Deleted only after Close, while the rest of the folder stays for the copies. The pattern
        // also takes names with an ending, such as preferences.json.last.
        foreach (var file in Directory.GetFiles(folder, "preferences.json*")) File.Delete(file);
        return (keys, known);
    }

    internal static void Copy(string from, string to)
    {
        // Folders come first, as File.Copy doesn't make them. The cut path keeps its separator:
        // /a/x/y copied from /a to /b becomes /b/x/y, so `from` may not end with one.
        foreach (var folder in Directory.GetDirectories(from, "*", SearchOption.AllDirectories))
            Directory.CreateDirectory(to + folder[from.Length..]);
        foreach (var file in Directory.GetFiles(from, "*", SearchOption.AllDirectories)) File.Copy(file, to + file[from.Length..]);
    }

    static bool Kill(string folder, int number)
    {
        using var chosen = new ManualResetEventSlim();
        var start = new ProcessStartInfo("dotnet", [typeof(Choices).Assembly.Location, "choose", folder]) { RedirectStandardOutput = true };
        using var game = Process.Start(start)!;
        game.OutputDataReceived += (_, line) => { if (line.Data?.StartsWith("chosen") == true) chosen.Set(); };
        game.BeginOutputReadLine();
        var isAsked = chosen.Wait(longestStart);
        // Seeded by the number, so each choice has its own fixed delay of 0 to 79 milliseconds.
        Thread.Sleep(new Random(number).Next(80));
        game.Kill();
        // The process must be gone before Run reads and deletes its folder.
        game.WaitForExit();
        return isAsked;
    }
}
