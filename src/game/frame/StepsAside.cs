using Glintmoor.Engine;
using Glintmoor.Engine.Ui;

namespace Glintmoor.Game.Frame;

/// <summary>
/// Fades out an element of a page or popup while another popup is in front. Otherwise the top bar's coins, or what that popup
/// shows below its page, would lie over the element.
/// </summary>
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
