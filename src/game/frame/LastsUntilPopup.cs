using Glintmoor.Engine;

namespace Glintmoor.Game.Frame;

/// <summary>Removes a toast when a popup opens, since it would cover the popup. It stays for at least a second, to be read.</summary>
public sealed class LastsUntilPopup : Component
{
    const double Reads = 1;
    double since;

    protected override void OnEnable()
    {
        since = World.Clock.Time;
        PopupEvent.OnWillEnter += Go;
    }

    /// <summary>The toast may return to its pool while it fades, and must be opaque when it's used again.</summary>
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
