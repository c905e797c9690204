using Glintmoor.Engine;

namespace Glintmoor.Game.Attic;

public static class DelayedActiveEx
{
    /// <summary>Switches an object on or off after seconds of game time.</summary>
    public static async Task DelayedActiveAsync(this SceneObject obj, float delay, bool value)
    {
        await Wait.Seconds(delay);
        obj.Active = value;
    }
}

public static class AnimatorExtension
{
    /// <summary>Waits as long as the motion lasts that plays in the next frame.</summary>
    public static async Task WaitForCurrentClip(this Animator animator, int layerIndex = 0)
    {
        await Wait.Tick();
        if (animator.Length > 0) await Wait.Seconds(animator.Length);
    }

    /// <summary>Waits for one motion after another, until none plays or the same one begins again.</summary>
    public static async Task WaitUntilIdleClip(this Animator animator, int layerIndex = 0)
    {
        for (var previous = ""; animator.Length > 0 && animator.Current is { } current && current != previous; previous = current)
        {
            await Wait.Seconds(animator.Length);
            // The next motion begins at the end of this tick.
            await Wait.Tick();
        }
    }

    public static int ToMilliseconds(this float seconds) => (int)(seconds * 1000);
}

/// <summary>Plays a sound for a motion, and stops it when the object is switched off.</summary>
public sealed class AnimationSound : Component
{
    string clipName = "";

    public void Play(string name)
    {
        VoskSoundHelper.Play(name);
        clipName = name;
    }

    protected override void OnDisable()
    {
        if (!string.IsNullOrWhiteSpace(clipName)) VoskSoundHelper.Stop(clipName);
    }
}
