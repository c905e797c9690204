using System.Collections.Concurrent;
using Glintmoor.Engine;

namespace Glintmoor.Game.Toolkit;

/// <summary>One shared wait per duration, so that waiting allocates nothing.</summary>
public static class WaitCache
{
    static readonly ConcurrentDictionary<float, WaitFor> timeInterval = new();

    public static WaitFor WaitForSeconds(float seconds) => timeInterval.GetOrAdd(seconds, static s => WaitFor.Seconds(s));
}
