/*
 * Builds a popup with a title, a body and a foot, and fills it anew each time it's shown. Show
 * wraps the texts in a Text record and hands it to Scene.ShowPopup, and OnEnterPopup copies it
 * into the labels. Theatre calls Make once for the plain leaflet and once for each of the Acts, so
 * several live side by side under different names.
 */
using Glintmoor.Engine;
using Glintmoor.Engine.Ui;
using Glintmoor.Game.Attic.Legacy;

namespace Glintmoor.Game.Devtools.Gallery;

/// <summary>A popup that tells what an exhibit is for, and which types it shows. Its parts come in one after the other.</summary>
public sealed class Leaflet : Component, IPopupWnd
{
    public new const string Name = "Leaflet";

    /// <summary>Names of three more leaflets, which show how popups wait for one another.</summary>
    public static IReadOnlyList<string> Acts { get; } = ["First act", "Second act", "Third act"];

    public sealed record Text(string Title, string Body, string Foot);

    readonly Ribbon title = new("") { Top = -46 };
    readonly Label body = new("", TextStyle.Body.At(24)) { Top = 86, Width = 400, Wraps = true };
    readonly Label foot = new("", TextStyle.Heading.At(20)) { Width = 380, Height = 90, Wraps = true };
    /// <summary>
    /// The name under which this leaflet was made. OnEscape needs it, since `Name` would close the
    /// plain leaflet even when one of the Acts is shown.
    /// </summary>
    string own = "";

    internal static SceneObject Make(string name)
    {
        var leaflet = new Leaflet { own = name };
        var names = new Card("inset") { Bottom = 128, Width = 420, Height = 110, Children = [leaflet.foot] };
        var close =
            new Button("Close") { Bottom = 26, Width = 220, Height = 84, Name = "CloseLeaflet", Clicked = () => Scene.ClosePopup(name) };
        var page = new PopupPanel(500, 470) { Children = [leaflet.title, leaflet.body, names, close] };
        // The page starts 40 units off, the names follow after .08 seconds and the button after
        // .14. Each view has to be added to its element below and also be in the responder's list.
        UIView[] views = [new() { from = new(0, 40) }, new() { delay = .08f }, new() { delay = .14f }];
        page.Add(views[0]);
        names.Add(views[1]);
        close.Add(views[2]);
        return Member.Make(name, 1, leaflet, new Shade { Opacity = .66f, Clicked = () => Scene.ClosePopup(name) }, page)
            .With(new ViewPopupResponder { views = views });
    }

    public static void Show(Exhibit exhibit) => Show(new Text(exhibit.Title, exhibit.Use, string.Join(" · ", exhibit.Names)));

    public static void Show(Text text)
    {
        // While a room changes or another popup is open, the call does nothing and isn't kept for
        // later.
        if (Theatre.IsFree) Scene.ShowPopup(Name, text);
    }

    public void DoDataExchange() { }

    public void OnEnterPopup(object? param)
    {
        // With any other parameter the labels keep what they held before, which is empty text at
        // first.
        if (param is Text text) (title.Text, body.Text, foot.Text) = (text.Title, text.Body, text.Foot);
    }

    public void OnLeavePopup() { }
    public void OnEscape() => Scene.ClosePopup(own);
}
