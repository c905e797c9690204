using System.Collections.Concurrent;
using System.Diagnostics;

namespace Glintmoor.Tour;

/// <summary>Shares a long tour among several processes. Each takes the next stop when it's free.</summary>
static class Crew
{
    /// <summary>Tells a process that the names of its stops come by its input, one at a time.</summary>
    public const string Call = "--as-told";
    const char Done = '\u0004';

    public static int Size => Math.Clamp(System.Environment.ProcessorCount / 2, 1, 4);


    static Process Start(string[] args)
    {
        var call = new ProcessStartInfo(System.Environment.ProcessPath!, [typeof(Crew).Assembly.Location, .. args, Call]);
        (call.RedirectStandardInput, call.RedirectStandardOutput) = (true, true);
        return Process.Start(call)!;
    }

    public static int Walk(IEnumerable<string> stops, string[] args)
    {
        var left = new ConcurrentQueue<string>(stops);
        var failed = 0;
        Parallel.For(0, Size, new ParallelOptions { MaxDegreeOfParallelism = Size }, _ =>
        {
            Process? visitor = null;
            while (left.TryDequeue(out var stop))
            {
                visitor ??= Start(args);
                List<string> told = [];
                var end = Ask(visitor, stop, told);
                if (end != $"{Done}") Interlocked.Increment(ref failed);
                if (end == null)
                {
                    told.Add($"{stop} FAILED\n    The game broke off.");
                    visitor.Dispose();
                    visitor = null;
                }
                lock (left) Console.WriteLine(string.Join('\n', told));
            }
            if (visitor == null) return;
            visitor.StandardInput.Close();
            visitor.WaitForExit();
            // A process still writes its last pictures while it ends.
            if (visitor.ExitCode != 0)
            {
                Interlocked.Increment(ref failed);
                lock (left) Console.WriteLine("FAILED\n    Some pictures couldn't be written.");
            }
            visitor.Dispose();
        });
        return failed;
    }

    // Sends a stop to a process, and adds what it prints to `told`. Returns
    // the line that ended the report, or null if the process broke off.
    static string? Ask(Process visitor, string stop, List<string> told)
    {
        visitor.StandardInput.WriteLine(stop);
        while (visitor.StandardOutput.ReadLine() is { } line)
        {
            if (line.StartsWith(Done)) return line;
            told.Add(line);
        }
        return null;
    }

    /// <summary>In one of the processes: the stops as `Walk` sends them.</summary>
    public static IEnumerable<string> Told()
    {
        while (Console.ReadLine() is { } stop) yield return stop;
    }

    public static void Answer(bool isWell) => Console.WriteLine(isWell ? $"{Done}" : $"{Done}failed");
}
