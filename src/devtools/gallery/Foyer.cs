/*
 * Builds the frame that stays over the rooms, and keeps its texts in step with the room shown.
 * Make lays it out at depth .5, above the rooms and below the popups. Theatre sends DoDataExchange
 * when a scene has been entered, and that fills the sign, the next button and the line below it.
 * The buttons only call Theatre, Programme or Leaflet, which ignore a click while a room or popup
 * comes or goes.
 */
using Glintmoor.Engine;
using Glintmoor.Engine.Ui;
using Glintmoor.Game.Attic.Legacy;

namespace Glintmoor.Game.Devtools.Gallery;

/// <summary>The frame around every room: its name above, and the buttons that lead to other rooms below.</summary>
public sealed class Foyer : Component, IUIOverlay
{
    public new const string Name = "Foyer";

    readonly Ribbon sign = new("") { Top = 2, Width = 360 };
    readonly Button next = new("Next") { Name = "Next", Width = 250, Height = 84, Clicked = static () => Theatre.GoOn(1) };
    readonly Label way = new("", TextStyle.Label.At(17)) { Bottom = 8 };

    internal static SceneObject Make()
    {
        var foyer = new Foyer();
        return Member.Make(Name, .5f, foyer,
            Beyond("#4d0a3c", above: true), Beyond("#1d1145", above: false),
            new Image("theatre-valance") { Top = 0, TakesTouch = false },
            new Image("theatre-apron") { Bottom = 0, TakesTouch = false },
            foyer.sign,
            new IconButton("icon-exit", 72) { Top = 16, Left = 14, Name = "Leave", Clicked = Theatre.Leave },
            new IconButton("icon-info", 72) { Top = 16, Right = 14, Name = "Info", Clicked = Explain },
            new Row
            {
                Bottom = 28, Spacing = 18,
                Children =
                [
                    new IconButton("icon-back", 76) { Name = "Back", Clicked = Theatre.GoBack },
                    foyer.next,
                    new IconButton("icon-map", 76) { Name = "Programme", Clicked = Programme.Open },
                ],
            },
            foyer.way);
    }

    // A plane that fills what a window higher than the stage shows above or below it.
    static Plane Beyond(Color color, bool above)
    {
        const float height = 1000;
        var house = new Plane { Width = Screen.Widest, Height = height, Tint = color, TakesTouch = false };
        // A negative offset of the full height puts the plane just outside the stage, touching its
        // edge.
        if (above) house.Top = -height;
        else house.Bottom = -height;
        return house;
    }

    static void Explain() => Leaflet.Show(new Leaflet.Text(
        "The gallery",
        "Everything here moves by itself and answers the mouse. The title of a card tells its names in code.",
        "Each change of room is another one"));

    public void OnEnterUIOveray(object? param) { }
    public void OnLeaveUIOveray() { }

    public void DoDataExchange()
    {
        var room = Scene.CurrentScene()?.Name ?? "";
        sign.Text = room;
        // After the last room, index 7 of 8, comes index 0 again. A name that isn't found gives
        // -1, so the first room is offered.
        next.Text = Theatre.RoomNames[(Theatre.RoomNames.ToList().IndexOf(room) + 1) % Theatre.RoomNames.Count];
        // This only reads whose turn it is. The turn moves on in Theatre.Pass, when a change of
        // room begins.
        way.Text = $"Through {Theatre.NextWay}";
    }
}
