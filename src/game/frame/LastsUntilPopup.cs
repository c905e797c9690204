using Glintmoor.Engine;

namespace Glintmoor.Game.Frame;

/// Goes as soon as a popup comes: it would lie over what the player is asked next.
public sealed class LastsUntilPopup : Component
{
    protected override void OnEnable() => PopupEvent.OnWillEnter += Go;
    protected override void OnDisable() => PopupEvent.OnWillEnter -= Go;

    void Go()
    {
        Tweens.Current.KillTarget(Object);
        Object.FadeTo(0, .15).OnComplete(() => SceneObject.Destroy(Object));
    }
}
