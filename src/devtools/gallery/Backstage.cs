using Glintmoor.Engine;

namespace Glintmoor.Game.Devtools.Gallery;

/// <summary>Puts the game to sleep while the gallery is open, and wakes it as it was.</summary>
public sealed class Backstage : Component
{
    public const string Template = "Backstage";

    static State state => World.Current.Get<State>();
    public static bool IsEmpty => state.Sleeping.Count == 0;

    /// <summary>Switches off all objects of the game's scene and its popups, and keeps them while the scene changes.</summary>
    public static void Rest()
    {
        foreach (var obj in World.Current.Root.Children.Where(static c => c.Active && (!c.Survives || c.Name == "Popup Parent")).ToArray())
        {
            state.Sleeping.Add((obj, obj.Survives));
            obj.Sleep();
            obj.Survives = true;
        }
    }

    // An empty scene. Loading it wakes the game.
    [Template(Template)]
    static SceneObject Layout() => new SceneObject().With(new Backstage());

    protected override void OnWake()
    {
        foreach (var (obj, survives) in state.Sleeping.Where(static s => s.Object.Exists()))
        {
            obj.Survives = survives;
            obj.Rouse();
        }
        state.Sleeping.Clear();
        Object.Destroy();
    }

    sealed class State { public readonly List<(SceneObject Object, bool Survives)> Sleeping = []; }
}
