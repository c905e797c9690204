using Glintmoor.Engine;
using Glintmoor.Engine.Ui;

namespace Glintmoor.Game.Frame;

/// A part of a page or popup that fades while another popup stands in front: the player's coins, or what stands below that popup,
/// would lie upon it.
public sealed class StepsAside : Component
{
    protected override void OnEnable()
    {
        PopupEvent.OnWillEnter += Look;
        PopupEvent.OnDidLeave += Look;
        Look();
    }

    protected override void OnDisable()
    {
        PopupEvent.OnWillEnter -= Look;
        PopupEvent.OnDidLeave -= Look;
    }

    void Look() => ((Element)Object).FadeTo(PopupManager.CurrentPopup == Object.GetInParents<IPopupHandler>() ? 1 : 0, .15);
}
