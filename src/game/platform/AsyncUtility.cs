using System.Diagnostics;
using Glintmoor.Engine;

namespace Glintmoor.Game.Platform;

public static class AsyncUtility
{
    /// <summary>
    /// Runs numbered steps one after another. If they take longer than `longTaskTime`
    /// seconds in one frame, the next step waits for the next frame.
    /// </summary>
    public static async Task RunActions(string logName, int count, Func<int, Task> callback, float longTaskTime)
    {
        Stopwatch total = Stopwatch.StartNew(), frame = Stopwatch.StartNew(), step = new();
        for (var i = 0; i < count; i++)
        {
            if (frame.Elapsed.TotalSeconds > longTaskTime)
            {
                Debugger.Verbose($"RunActions: {logName}: {i}: overtime: {frame.Elapsed}");
                total.Stop();
                await Wait.Tick();
                total.Start();
                frame.Restart();
            }
            Debugger.Verbose($"RunActions: {logName}: START {i}");
            step.Restart();
            await callback(i);
            Debugger.Verbose($"RunActions: {logName}: END {i}: Elapsed: {step.Elapsed}, Total: {total.Elapsed}");
        }
        Debugger.Verbose($"RunActions: {logName}: END ALL : {total.Elapsed}");
    }

    /// <summary>The progress of one of `count` equal steps, which is reported to `whole` as its share.</summary>
    public static IProgress<float> Part(IProgress<float>? whole, int index, int count) => new Share(whole, index, count);

    sealed class Share(IProgress<float>? whole, int index, int count) : IProgress<float>
    {
        public void Report(float value) => whole?.Report((index + value) / count);
    }
}
