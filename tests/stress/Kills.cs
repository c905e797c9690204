/*
 * Starts the program again as a child process with "play", reads the states that Victim prints,
 * kills it, and holds the folder on the disk against that list. Run spreads the kills over
 * parallel players, each with a folder of their own. Kill does one start and one kill, and hands
 * the progress it found to the same player's next kill through `before`. When the numbers run out,
 * Compare opens the game once more in this process and holds the save against the account. The
 * problems of all threads gather in one bag.
 */
using System.Collections.Concurrent;
using System.Diagnostics;
using Glintmoor.Game.Account;
using Glintmoor.Game.Account.Fennick;
using Glintmoor.Game.Data;
using Glintmoor.Whole;

namespace Glintmoor.Stress;

/// <summary>
/// Kills real games, most of them while something is saved. The disk must then hold a complete state that the game had, none older than the
/// last save for which it has waited, and the next game must start from it.
/// </summary>
public static class Kills
{
    const int KillsPerLife = 40;
    static readonly TimeSpan longestStart = TimeSpan.FromSeconds(120);

    public static Outcome Run(int count, int atOnce)
    {
        var problems = new ConcurrentBag<string>();
        var (left, states, middle) = (count, 0, 0);
        Parallel.For(0, Math.Min(count, atOnce), new ParallelOptions { MaxDegreeOfParallelism = atOnce }, player =>
        {
            var folder = Directory.CreateTempSubdirectory("glintmoor-kills").FullName;
            Progress? before = null;
            // The players share one counter, so each number is used once: a count of 100 gives 99
            // down to 0. The number seeds both the child and Kill's own choices.
            for (var kills = 0; Interlocked.Decrement(ref left) is >= 0 and var number; kills++)
            {
                if (kills % KillsPerLife == 0)
                {
                    // The services must forget the player as well. Otherwise they would ask about the save that was lost here.
                    Directory.Delete(folder, true);
                    Directory.CreateDirectory(folder);
                    before = null;
                }
                var (known, isLate) = Kill(folder, ref before, number, problems);
                Interlocked.Add(ref states, known);
                if (isLate) Interlocked.Increment(ref middle);
                if (number > 0 && number % 100 == 0) Console.WriteLine($"{number} to go, {problems.Count} problems");
            }
            // `before` is null if no save has landed since the folder was last emptied. Then
            // there's no known save to compare.
            if (before != null && Compare(folder) is { } difference) problems.Add($"player {player}: {difference}");
            Directory.Delete(folder, true);
        });
        return new(
            $"{count} kills, {middle} of them while something wasn't on the disk yet, {states} states, {problems.Count} problems",
            [.. problems]);
    }

    // After all kills the player's account must hold the same as the game, as soon as one more level is won. Returns the differences.
    static string? Compare(string folder)
    {
        using var game = new WholeGame { Folder = folder, IsOnline = true, HasServicesAtHome = true }.Open();
        try { game.Until(static () => FennickHelper.IsSyncInitialized); }
        catch (TimeoutException e) { return $"his save is never compared: {e.Message}"; }
        DataManager.FixMissingClearedLevels(DataManager.PlayedMaxLevel + 1);
        game.Tick(60);
        var kept = game.Await(static () =>
            Backend.LoadDataIfNotEqual(TorvaneHelper.SessionKey, new(FennickHelper.DeviceId, FennickHelper.LastUpdatedAt, 3)));
        if (kept is not { isEqual: true, serverData: { } there })
            return $"his account doesn't know his save: {kept?.result} {kept?.reason}";
        var different = FennickHelper.GetAllClientDataObjects().Where(r => there.GetValueOrDefault(r.Key) != r.Value.ToJsonStr());
        return string.Join(", ", different.Select(static r => $"'{r.Key}' differs")) is { Length: > 0 } text ? text : null;
    }

    static (int States, bool IsLate) Kill(string folder, ref Progress? before, int number, ConcurrentBag<string> problems)
    {
        var random = new Random(number);
        var (states, landed, keys) = (new List<string>(), 0, Array.Empty<string>());
        // With -1 the kill doesn't wait for states, otherwise for 1 to 8 of them. The delay is 0
        // in over half of the cases and at most 11 milliseconds.
        var (savesToWait, delay) = (random.Next(8) == 0 ? -1 : random.Next(1, 9), random.Next(2) * random.Next(12));
        using var due = new ManualResetEventSlim();
        using var game = new Process
        {
            StartInfo = new ProcessStartInfo("dotnet", [typeof(Kills).Assembly.Location, "play", folder, number.ToString()])
            {
                RedirectStandardOutput = true,
                RedirectStandardError = true,
            },
        };
        game.OutputDataReceived += (_, line) =>
        {
            // Data is null at the end of the stream, and a line without the end sign was cut by
            // the kill. A cut state would otherwise join the list as one that the game never had.
            if (line.Data?.EndsWith(Victim.End) != true) return;
            switch (line.Data[..^1].Split(' ', 2))
            {
                case ["levels", var all]: keys = all.Split(' '); break;
                // The game prints these from continuations, which may come out of order, so a
                // smaller number must not lower the bound.
                case ["landed", var until]: landed = Math.Max(landed, int.Parse(until)); break;
                case ["error", var text]: problems.Add($"kill {number}: {text}"); break;
                case ["disk", var found] when !states.Contains(found):
                    problems.Add($"kill {number}: a part of something reached the disk: {found}\n  last known: {states[^1]}");
                    break;
                case ["state", var state]:
                    states.Add(state);
                    if (states.Count >= savesToWait) due.Set();
                    break;
            }
        };
        game.ErrorDataReceived += (_, line) => { if (line.Data is { Length: > 0 } text) problems.Add($"kill {number}: {text}"); };
        game.Start();
        game.BeginOutputReadLine();
        game.BeginErrorReadLine();
        // One game in eight is killed while it starts.
        if (savesToWait < 0) Thread.Sleep(random.Next(1500));
        else if (!due.Wait(longestStart))
            problems.Add($"kill {number}: the game doesn't start, or stands still after {states.Count} states");
        Thread.Sleep(delay);
        if (game.HasExited) problems.Add($"kill {number}: the game ended by itself, {game.ExitCode}");
        game.Kill();
        // Without a timeout this also waits for the output handlers to finish, so `states`,
        // `landed` and `keys` no longer change below.
        game.WaitForExit();
        // Until the first save of this start is on the disk, it holds what the last start has left.
        if (landed == 0) return (0, false);
        // Only the levels are compared, since the game may add coins before it tells its first
        // state. A kill without a landing leaves `before` alone, so the next start is still held
        // to it.
        if (before is { } kept && kept.Levels != new Progress(states[0]).Levels)
            problems.Add($"kill {number}: the next start doesn't know {kept.Levels}\n  but {states[0]}");

        var left = before = Progress.On(folder, keys);
        // Counts from 1, and 0 means that no told state matches. The last match is taken because a
        // state can come back: with A, B, A told and 2 landed, A gives 3 and passes, while the
        // first match would give 1 and look lost.
        var found = states.LastIndexOf(left.Text) + 1;
        if (found == 0) problems.Add($"kill {number}: the disk holds a part of something: {left.Text}\n  last known: {states[^1]}");
        else if (found < landed) problems.Add($"kill {number}: lost, {found} of {landed}: {left.Text}");
        if (left.Fault is { } fault) problems.Add($"kill {number}: a chest without its win, or a win without its chest: {fault}");
        if (Directory.GetFiles(folder, "*.unreadable-*") is { Length: > 0 }) problems.Add($"kill {number}: a save couldn't be read");
        return (states.Count, landed < states.Count);
    }
}
