namespace Glintmoor.Engine;

/// <summary>The moments of a start, in their order.</summary>
public enum Phase { SubsystemRegistration, AfterAssembliesLoaded, BeforeSplashScreen, BeforeSceneLoad, AfterSceneLoad, AfterFirstPage }

/// <summary>What has to be done at each moment of a start, in the order of its registration. A failing entry is logged; the others go on.</summary>
public sealed class Phases
{
    readonly List<Action>[] entries = [[], [], [], [], [], []];

    public static Phases Current => World.Current.Get<Phases>();

    public void Add(Phase phase, params ReadOnlySpan<Action> actions) => entries[(int)phase].AddRange(actions);

    public void Run(Phase phase)
    {
        foreach (var entry in entries[(int)phase].ToArray()) World.Guard(entry);
    }
}
