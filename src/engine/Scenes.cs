namespace Glintmoor.Engine;

/// Replaces the running scene with another. A scene is a template; objects that are marked with `Survives` stay.
public static class Scenes
{
    /// Builds the scene in the next tick. It replaces the old one as soon as `AllowsActivation` is true.
    public static SceneLoad Load(string name)
    {
        var load = new SceneLoad(name);
        Flow.Run(load.Run);
        return load;
    }
}

public sealed class SceneLoad(string name)
{
    /// The progress of a scene that is built, but hasn't replaced the old one yet.
    public const float Held = .9f;

    readonly TaskCompletionSource<SceneObject?> done = new();

    /// Off, the new scene waits while the old one goes on.
    public bool AllowsActivation { get; set; } = true;
    public float Progress { get; private set; }
    public bool IsDone => done.Task.IsCompleted;

    /// The new scene, or nothing when there is no such template: then the old one stays.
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
