/*
 * Lets the developer pick a room from a popup, and goes there once the popup hands back its
 * choice. Open shows it with a callback, a door passes its room to Close, and Scene.ClosePopup
 * takes that as the result for the callback, which calls Theatre.Go. The shade, the close button
 * and the back key pass null instead.
 */
using Glintmoor.Engine;
using Glintmoor.Engine.Ui;
using Glintmoor.Game.Attic.Legacy;

namespace Glintmoor.Game.Devtools.Gallery;

/// <summary>A popup with a button for each room of the gallery.</summary>
public sealed class Programme : Component, IPopupWnd
{
    public new const string Name = "Programme";

    internal static SceneObject Make()
    {
        var doors = new Grid { Top = 80, Columns = 2, Cell = new(220, 84), Spacing = 14 };
        // Without a scene graph the grid stays empty. The names must be rooms that Theatre knows,
        // or IconOf throws.
        foreach (var room in SceneGraph.Get?.uScenes.SelectMany(static s => s.scenes) ?? [])
            doors.Add(new Button(room, ButtonStyle.Secondary, Theatre.IconOf(room))
            {
                Name = "To" + room,
                TextSize = 28,
                Clicked = () => Close(room),
            });
        var page = new PopupPanel(520, 500) { Children =
        [
            new Ribbon("Programme") { Top = -46 },
            new CloseButton { Top = -26, Right = -26, Name = "CloseProgramme", Clicked = static () => Close(null) },
            doors,
        ] };
        return Member.Make(Name, 1, new Programme(), new Shade { Opacity = .66f, Clicked = static () => Close(null) }, page)
            .With(
                new PopupAnimation
                {
                    Target = page,
                    ShowDirection = DIRECTION.UP,
                    CloseDirection = DIRECTION.DOWN,
                    CloseEase = Ease.InBack,
                },
                new ChainPopBuilder { delaySecOnStart = .1f, popIntervalSec = .06f });
    }

    public static void Open()
    {
        // A null result becomes "", which is no room, so Theatre.Go leaves everything as it is. Go
        // also does nothing while a popup is open or closing, so the choice takes effect only if
        // the callback comes after that.
        if (Theatre.IsFree) Scene.ShowPopup(Name, null, static room => Theatre.Go(room as string ?? ""));
    }

    static void Close(string? room) => Scene.ClosePopup(Name, room);

    public void DoDataExchange() { }
    public void OnEnterPopup(object? param) { }
    public void OnLeavePopup() { }
    public void OnEscape() => Close(null);
}
