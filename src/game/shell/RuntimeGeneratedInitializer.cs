using Glintmoor.Engine;
using Glintmoor.Game.Platform;

namespace Glintmoor.Game.Shell;

/// Who is made and told what at each moment of a start. The order counts.
static class RuntimeGeneratedInitializer
{
    public static void Register()
    {
        var phases = Phases.Current;
        phases.Add(Phase.SubsystemRegistration, static () => Debugger.DebuggerInitializer = new DebuggerInitializer());
        phases.Add(Phase.BeforeSceneLoad,
            StandardSimpleJsonSerializer.Initialize,
            PublisherTransfer.Init,
            ApplicationEventHelper.Initialize,
            static () => Module.AddModuleContext(new PlatformContext()));
        phases.Add(Phase.AfterSceneLoad, Watchdog.Start);
    }
}
