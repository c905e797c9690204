using System.Globalization;
using Glintmoor.Engine;
using Glintmoor.Engine.Ui;

namespace Glintmoor.Game.Platform;

/// <summary>Shows developers a line over the game while its time runs faster or slower than usual, with the build's revision.</summary>
public sealed partial class PlatformContext : IImmediateGuiListener
{
    const int InFront = 30000;
    Label? menu;

    public static bool hidePlatformContextMenu { get => state.IsMenuHidden; set => state.IsMenuHidden = value; }

    void ShowToDevelopers()
    {
        if (Profile.IsEnableCheat) ApplicationEventHelper.AddGuiListener(this);
        else ApplicationEventHelper.RemoveGuiListener(this);
    }

    public void OnImmediateGui() => DrawGUI();

    public void DrawGUI()
    {
        var scale = World.Current.Clock.Scale;
        var isShown = scale != 1 && !hidePlatformContextMenu;
        if (isShown && !menu.Exists())
        {
            menu = new Label("", TextStyle.Label.At(22)) { Name = "PlatformContextMenu", Top = 6 };
            World.Current.Add(new Canvas { Layer = SortingLayer.Popup, Order = InFront, Survives = true, Children = [menu] });
        }
        if (!menu.Exists()) return;
        menu.IsShown = isShown;
        if (isShown) menu.Text = string.Create(CultureInfo.InvariantCulture, $"{Revisions}Time x{scale:0.0}");
    }

    string Revisions => revision.Length + sharedRevision.Length > 0 ? $"r{revision}/{sharedRevision}  " : "";
}
