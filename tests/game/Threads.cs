using System.Runtime.CompilerServices;

namespace Glintmoor.Game.Tests;

static class Threads
{
    /// Many worlds run side by side here; a call that waits for its answer must not wait for a free thread as well.
    [ModuleInitializer]
    internal static void BeGenerous() => ThreadPool.SetMinThreads(64, 64);
}
