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
        // Meanwhile it may go by itself, and come back with other words.
        bool IsHere() => own == since && IsActiveAndEnabled;
        await Wait.Seconds(own + Reads - World.Clock.Time);
        if (!IsHere()) return;
        Tweens.Current.KillTarget(Object);
        await Object.FadeTo(0, .15);
        if (IsHere()) SceneObject.Destroy(Object);
    });
}
