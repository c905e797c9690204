using Glintmoor.Engine;

namespace Glintmoor.Game.Devtools.Gallery;

/// Where the game waits while the gallery is open: as it was left, but asleep.
public sealed class Backstage : Component
{
    public const string Template = "Backstage";

    static State state => World.Current.Get<State>();
    public static bool IsEmpty => state.Sleeping.Count == 0;

    /// Everything that would go with its scene, and the popups above it.
    public static void Rest()
    {
        foreach (var obj in World.Current.Root.Children.Where(static c => c.Active && (!c.Survives || c.Name == "Popup Parent")).ToArray())
        {
            state.Sleeping.Add((obj, obj.Survives));
            (obj.Active, obj.Survives) = (false, true);
        }
    }

    /// A scene that only wakes the one before.
    [Template(Template)]
    static SceneObject Layout() => new SceneObject().With(new Backstage());

    protected override void OnWake()
    {
        foreach (var (obj, survives) in state.Sleeping)
            if (obj.Exists()) (obj.Survives, obj.Active) = (survives, true);
        state.Sleeping.Clear();
        Object.Destroy();
    }

    sealed class State { public readonly List<(SceneObject Object, bool Survives)> Sleeping = []; }
}
