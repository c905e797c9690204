using Glintmoor.Engine;
using Glintmoor.Game.Teams.Service.Screens;

namespace Glintmoor.Game.Teams.Events.Chest;

/// <summary>Like the teams' popups, but with the chest's own sounds and a darker background. <see cref="PopupUtility"/> opens and closes it.</summary>
public abstract class BasePopupHandler : Service.Screens.BasePopupHandler
{
    const string Own = "vantleChest_UIBlocker";

    protected override string EnterSound => "vantleChest_popup";
    protected override string ClickSound => "button_click";
    protected override string Blocker => Own;
    public override float Darkness => .8f;

    [Template(Own)]
    static SceneObject Layout() => UIBlocker.Layout();
}

/// <summary>Short messages about the team chest.</summary>
public static class MessageBoxAnim
{
    const string Toast = "vantleChest_MessageBoxAnim";

    public static void Show(string message, int durationMilliseconds, float y, bool daily) =>
        Service.Screens.MessageBoxAnim.Show(message, durationMilliseconds, y, daily, Toast);

    [Template(Toast)]
    static SceneObject Layout() => Service.Screens.MessageBoxAnim.Layout();
}
