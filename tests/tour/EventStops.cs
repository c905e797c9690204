/*
 * Opens the events tab from the lobby and then the daily gift from its banner, with a picture at
 * each of the three steps.
 */
namespace Glintmoor.Tour;

/// <summary>The lobby's tab with the events that run.</summary>
static class EventStops
{
    [Stop("events", 45)]
    static void Events(Visitor visitor)
    {
        visitor.InLobby(4);
        visitor.Photograph("lobby");
        visitor.Press("Events");
        visitor.Wait(.6);
        visitor.Photograph();
        visitor.Press("DailyGiftBanner");
        visitor.Wait(.4);
        visitor.Photograph("gift");
    }
}
