using Glintmoor.Engine;

namespace Glintmoor.Game.Frame;

/// Goes as soon as it's read and a popup comes: it would lie over what the player is asked next.
public sealed class LastsUntilPopup : Component
{
    const double Reads = 1;
    double since;

    protected override void OnEnable()
    {
        since = World.Clock.Time;
        PopupEvent.OnWillEnter += Go;
    }

    protected override void OnDisable() => PopupEvent.OnWillEnter -= Go;

    void Go() => Flow.Run(this, async () =>
    {
        var own = since;
        await Wait.Seconds(own + Reads - World.Clock.Time);
        // Meanwhile it may have gone by itself, and come back with other words.
        if (own != since || !IsActiveAndEnabled) return;
        Tweens.Current.KillTarget(Object);
        await Object.FadeTo(0, .15);
        SceneObject.Destroy(Object);
    });
}
