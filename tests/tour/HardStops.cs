/*
 * Follows one level from the lobby to its clear screen, with a picture at each place where its
 * difficulty could show. Both stops share `Visit` and differ only in how many levels the lobby
 * starts with as cleared.
 */
using Glintmoor.Game.Boards.Engine;

namespace Glintmoor.Tour;

/// <summary>A level that is hard, and one that is very hard.</summary>
static class HardStops
{
    [Stop("hard", 43)]
    static void Hard(Visitor visitor) => Visit(visitor, 17);

    [Stop("superhard", 43)]
    static void SuperHard(Visitor visitor) => Visit(visitor, 49);

    static void Visit(Visitor visitor, int cleared)
    {
        visitor.InLobby(cleared);
        // Popups that open with the lobby would cover the picture and the button.
        visitor.Run(static () => PopupManager.CloseAllImmediate());
        visitor.Wait(.5);
        visitor.Photograph("lobby");
        visitor.Press("PlayLevel");
        new Robot(visitor).Reach("ReadyPopup");
        visitor.Photograph("ready");
        visitor.Press("Play");
        visitor.UntilAt("PlayPage");
        visitor.Wait(.5);
        visitor.Photograph("ribbon");
        new Robot(visitor).WaitForBoard();
        visitor.Wait(1);
        visitor.Photograph("play");
        visitor.Win(2);
        visitor.WaitFor(() => visitor.Find("Next") != null, 30);
        visitor.Wait(.5);
        visitor.Photograph("clear");
    }
}
