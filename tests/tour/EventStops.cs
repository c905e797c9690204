namespace Glintmoor.Tour;

/// What's on in the moor.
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
