namespace Glintmoor.Tour;

/// <summary>The two screens on which players spend their time: a quick look whether all is well.</summary>
static class QuickStops
{
    [Stop("play", 31)]
    static void Play(Visitor visitor)
    {
        Robot.InLevel(visitor).Move(1);
        visitor.Photograph();
    }

    [Stop("lobby", 31)]
    static void Lobby(Visitor visitor)
    {
        visitor.InLobby(5);
        visitor.Rest();
        visitor.Photograph();
    }
}
