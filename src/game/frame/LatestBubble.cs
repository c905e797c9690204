using Glintmoor.Engine;

namespace Glintmoor.Game.Frame;

/// Of all bubbles that explain something for a moment only the latest stands: two would cover each other.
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
