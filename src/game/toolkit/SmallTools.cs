using Glintmoor.Device;
using Glintmoor.Engine;
using Glintmoor.Game.Platform;

namespace Glintmoor.Game.Toolkit;

public static class PembrelExtention
{
    /// Everything below an object, without the object itself.
    public static SceneObject[]? GetChildren(this SceneObject transform)
    {
        var found = new List<SceneObject>();
        var open = new Stack<SceneObject>([transform]);
        while (open.TryPop(out var at))
            foreach (var child in at.Children)
            {
                found.Add(child);
                open.Push(child);
            }
        return found.Count > 0 ? [.. found] : null;
    }
}

public static class PmbxTool
{
    /// The next time that the device's clock shows this.
    public static DateTime GetNextTime(int hour, int min, int sec)
    {
        var now = World.Current.Clock.Now.DateTime;
        var today = now.Date + new TimeSpan(hour, min, sec);
        return today > now ? today : today.AddDays(1);
    }
}

public static class AnimatorExtension
{
    /// One length of the motion that plays in the next frame.
    public static async Task WaitForCurrentClip(this Animator animator, int layerIndex = 0)
    {
        await Wait.Tick();
        if (animator.Length > 0) await Wait.Seconds(animator.Length);
    }

    public static int ToMilliseconds(this float seconds) => (int)(seconds * 1000);
}

public static class ApplicationQuitHelper
{
    /// As if the player had closed the window: pause, quit, and everything is saved.
    public static void QuitApplication() => Phone.Current.Leave();
}

/// Keeps its object only where developers may see it.
public sealed class ActiveWhen : Component
{
    public bool activeWhenCheat { get; init; }
    public bool IsActive() => activeWhenCheat && Profile.IsEnableCheat;

    protected override void OnWake()
    {
        if (!IsActive()) Object.Active = false;
    }
}

/// A sound that a motion plays; it ends with the object's appearance.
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
