namespace Glintmoor.Engine;

/// <summary>Replaces the running scene with another. A scene is a template; objects that are marked with `Survives` stay.</summary>
public static class Scenes
{
    /// <summary>Builds the scene in the next tick. It replaces the old one as soon as `AllowsActivation` is true.</summary>
    public static SceneLoad Load(string name)
    {
        var load = new SceneLoad(name);
        Flow.Run(load.Run);
        return load;
    }
}

public sealed class SceneLoad(string name)
{
    /// <summary>The progress of a scene that is built, but hasn't replaced the old one yet.</summary>
    public const float Held = .9f;

    readonly TaskCompletionSource<SceneObject?> done = new();

    /// <summary>While it's false, the new scene waits and the old one goes on.</summary>
    public bool AllowsActivation { get; set; } = true;
    public float Progress { get; private set; }
    public bool IsDone => done.Task.IsCompleted;

    /// <summary>The new scene, or nothing when there is no such template: then the old one stays.</summary>
    public Task<SceneObject?> Done => done.Task;

    internal async Task Run()
    {
        try
        {
            await Wait.Tick();
            if (Templates.Make(name) is not { } scene)
            {
                done.TrySetResult(null);
                return;
            }
            Progress = Held;
            await Wait.Until(() => AllowsActivation);
            // At the beginning of a tick: the new scene starts within it, and no picture is drawn without one.
            await Task.Yield();
            var root = World.Current.Root;
            foreach (var old in root.Children.Where(c => !c.Survives).ToArray()) SceneObject.DestroyNow(old);
            root.Add(scene);
            Progress = 1;
            done.TrySetResult(scene);
        }
        finally { done.TrySetCanceled(); }
    }
}
