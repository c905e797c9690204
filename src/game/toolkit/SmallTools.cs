using System.Reflection;
using Glintmoor.Device;
using Glintmoor.Engine;
using Glintmoor.Game.Toolkit.Utility;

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

    /// The first component of that kind on each object below.
    public static T[]? GetComponentsInChildren<T>(this SceneObject obj) where T : class =>
        obj.GetChildren()?.Select(static child => child.Get<T>()).OfType<T>().ToArray() is { Length: > 0 } found ? found : null;

    public static void RemoveComponents<T>(this SceneObject obj) where T : Component
    {
        foreach (var component in obj.Components.OfType<T>().ToArray()) component.Remove();
    }

    /// What an object and all below it cover in the world; what is switched off
    /// doesn't count. With keepCenter the box is mirrored at the object's place.
    public static Box GetBoundsRecursive(this SceneObject obj, bool keepCenter = false)
    {
        if (!obj.Active)
        {
            Log.Error($"Bounds can't be calculated from the deactivated object {obj}.");
            return default;
        }
        var box = default(Box);
        var open = new Stack<SceneObject>([obj]);
        while (open.TryPop(out var at))
        {
            if (!at.Active) continue;
            if (at is Visual { Bounds: { Width: > 0, Height: > 0 } own })
                box = box == default ? own : box.Union(own);
            foreach (var child in at.Children) open.Push(child);
        }
        return keepCenter ? Box.Around(2 * obj.WorldPosition - box.Center, box.Size) : box;
    }
}

public static class DelayedActiveEx
{
    /// Switches an object on or off after seconds of game time.
    public static async Task DelayedActiveAsync(this SceneObject obj, float delay, bool value)
    {
        await Wait.Seconds(delay);
        obj.Active = value;
    }
}

/// Brings the pictures of a series together by its name.
public static class SpriteAtlasLoader
{
    public static void OnAtlasRequested(string tag, Action<SpriteAtlas>? callback)
    {
        Log.Info("arg1: " + tag);
        var atlas = new SpriteAtlas(tag);
        if (!ArtIndex.Shared.Entries.Any(e => e.Atlas == tag))
        {
            Log.Error("Cannot Resource: " + tag);
            return;
        }
        Log.Info($"Atlas Loaded: {tag}, {atlas}");
        callback?.Invoke(atlas);
    }

    public static void OnAtlasRegistered(SpriteAtlas atlas) => Log.Info($"<color=cyan>OnAtlasRegistered: {atlas}</color>");
}

public static class PmbxTool
{
    /// Reads a public field, or else a public property, of exactly that name and type.
    public static bool GetMemberValue<T>(object target, string propName, out T? val)
    {
        var value = Field<T>(target, propName) is { } field ? field.GetValue(target)
            : Property<T>(target, propName) is { CanRead: true } property ? property.GetValue(target)
            : null;
        val = value is T found ? found : default;
        return Field<T>(target, propName) != null || Property<T>(target, propName) != null;
    }

    public static bool SetMemberValue<T>(object target, string propName, T val)
    {
        if (Field<T>(target, propName) is { } field) field.SetValue(target, val);
        else if (Property<T>(target, propName) is { } property) property.SetValue(target, val);
        else return false;
        return true;
    }

    static FieldInfo? Field<T>(object target, string name) =>
        target.GetType().GetField(name) is { } field && field.FieldType == typeof(T) ? field : null;
    static PropertyInfo? Property<T>(object target, string name) =>
        target.GetType().GetProperty(name) is { } property && property.PropertyType == typeof(T) ? property : null;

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

    /// Through one motion after another, until none plays or the same one plays again.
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

public static class ApplicationQuitHelper
{
    /// As if the player had closed the window: pause, quit, and everything is saved.
    public static void QuitApplication() => Phone.Current.Leave();
}

/// Keeps its object only where developers may see it.
public sealed class ActiveWhen : Component
{
    public bool activeWhenCheat { get; init; }
    public bool activeWhenDevelop { get; init; }
    public bool IsActive() => activeWhenCheat && Profile.IsEnableCheat || activeWhenDevelop && Define.IS_DEVELOP;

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
