using Glintmoor.Engine;
using Glintmoor.Engine.Ui;

namespace Glintmoor.Game.Lobby;

/// <summary>A line at the foot of the lobby that invites the player to something. Only the first banner that can be shown is visible.</summary>
public abstract class BottomBanner : Component
{
    internal const float Height = 66;

    public virtual bool CanShowBanner() => true;
    public abstract Element Tree();

    protected static Button Plate(string icon, string text, string name, Action clicked, out Image picture) => new(new Element
    {
        Stretch = true,
        Children =
        [
            new Image("name-plate") { Stretch = true, TakesTouch = false },
            (picture = new Image(icon) { Left = 14, Width = 48, Height = 48, KeepsAspect = true, TakesTouch = false }),
            new Label(text, TextStyle.Label.At(22).In("#ffeec0")) { Left = 72, Right = 20, Align = Align.Start },
        ],
    }) { Stretch = true, Name = name, Clicked = clicked };
}
