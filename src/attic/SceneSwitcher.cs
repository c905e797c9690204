using Glintmoor.Engine;

namespace Glintmoor.Game.Attic;

/// <summary>Told how far a change of scene has come.</summary>
public interface IChangeScene
{
    void OnChangeSceneUpdate(float progress);
    void OnChangeSceneComplete();
}

/// <summary>Loads another scene behind the present one, and then replaces it. That takes two seconds at least, so that a curtain can fall.</summary>
public static class SceneSwitcher
{
    const float Speed = .5f;

    public static async Task Change(string sceneName, IChangeScene changeScene)
    {
        var before = World.Current.Root.Children.LastOrDefault(static c => !c.Survives)?.Name;
        Debugger.LogVerbose("CurrentScene: " + before);
        var load = Scenes.Load(sceneName);
        load.AllowsActivation = false;
        for (var timer = 0f; !load.IsDone;)
        {
            await Wait.Tick();
            timer += 1f / Clock.TicksPerSecond;
            var part = Math.Clamp(timer * Speed, 0, 1);
            if (load.Progress >= SceneLoad.Held)
            {
                changeScene.OnChangeSceneUpdate(part);
                if (part == 1) load.AllowsActivation = true;
            }
            else
            {
                var reached = load.Progress * part;
                changeScene.OnChangeSceneUpdate(reached);
                if (reached >= load.Progress) timer = 0;
            }
        }
        Debugger.LogVerbose("CleanUp: " + before);
        await Wait.Tick();
        changeScene.OnChangeSceneComplete();
    }
}
