using Glintmoor.Engine;
using Glintmoor.Game.Teams.Service.Screens;

namespace Glintmoor.Game.Teams.Events.Chest;

/// A popup of the teams' kind with the chest's own sounds, in a deeper dusk. <see cref="PopupUtility"/> opens and closes it.
public abstract class BasePopupHandler : Service.Screens.BasePopupHandler
{
    const string Dusk = "vantleChest_UIBlocker";

    protected override string EnterSound => "vantleChest_popup";
    protected override string ClickSound => "button_click";
    protected override string Blocker => Dusk;

    [Template(Dusk)]
    static SceneObject Layout() => UIBlocker.Make(.8f);
}

/// What the chest has to say in a few words.
public static class MessageBoxAnim
{
    const string Toast = "vantleChest_MessageBoxAnim";

    public static void Show(string message, int durationMilliseconds, float y, bool daily) =>
        Service.Screens.MessageBoxAnim.Show(message, durationMilliseconds, y, daily, Toast);

    [Template(Toast)]
    static SceneObject Layout() => Service.Screens.MessageBoxAnim.Layout();
}
