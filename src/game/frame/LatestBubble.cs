using Glintmoor.Engine;

namespace Glintmoor.Game.Frame;

/// <summary>Shows a bubble that explains something, and hides the one shown before: two would cover each other.</summary>
public static class LatestBubble
{
    public static void Show(SceneObject bubble)
    {
        var shown = World.Current.Get<Shown>();
        if (shown.Bubble is { } other && other != bubble && other.Exists()) other.Active = false;
        shown.Bubble = bubble;
        bubble.Active = true;
    }

    sealed class Shown { public SceneObject? Bubble; }
}
