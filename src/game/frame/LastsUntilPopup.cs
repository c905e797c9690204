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

    /// It may go by itself while it fades, and comes back whole.
    protected override void OnDisable()
    {
        PopupEvent.OnWillEnter -= Go;
        Tweens.Current.KillTarget(Object);
        Object.Opacity = 1;
    }

    void Go()
    {
        PopupEvent.OnWillEnter -= Go;
        Flow.Run(this, async () =>
        {
            var own = since;
            bool IsHere() => own == since && IsActiveAndEnabled;
            await Wait.Seconds(own + Reads - World.Clock.Time);
            if (!IsHere()) return;
            Tweens.Current.KillTarget(Object);
            await Object.FadeTo(0, .15);
            if (IsHere()) SceneObject.Destroy(Object);
        });
    }
}
