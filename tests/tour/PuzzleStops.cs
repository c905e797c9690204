using Glintmoor.Engine;
using Glintmoor.Game.Boards.Engine;
using Glintmoor.Game.Events.Season.Puzzle;
using Glintmoor.Game.Monetization.Rewards;
using Glintmoor.Game.Session.Popups;
using Glintmoor.Tour.Puzzle;

namespace Glintmoor.Tour;

/// <summary>The older puzzle, with an event that only the tour and the tests have.</summary>
static class PuzzleStops
{
    [Stop("album", 52)]
    static void Album(Visitor visitor)
    {
        visitor.InLobby(12);
        visitor.Rest();
        visitor.Run(static () => { Flow.Run(static () => MoorAlbum.Begin("2100-01-01")); });
        visitor.Wait(.5);
        Open(visitor);
        visitor.Photograph("empty");
        visitor.Press("HowToPlay");
        visitor.Wait(.4);
        visitor.Photograph("rules");
        visitor.Press("GotIt");
        visitor.Wait(.4);
        visitor.Press("PlayAlbum");
        visitor.Wait(.6);
        visitor.Photograph("ready");
        Win(visitor);
        Open(visitor);
        visitor.Film("laid", 24, .1);
        for (var piece = 2; piece <= 9; piece++)
        {
            WaitUntilLaid(visitor);
            if (piece is 6) visitor.Photograph("half");
            Refill(visitor);
            visitor.Press("PlayAlbum");
            Win(visitor);
            Open(visitor);
        }
        visitor.Film("last", 16, .15);
        visitor.UntilAt(nameof(RewardGetExPopup));
        visitor.Wait(1.5);
        visitor.Photograph("hidden");
        visitor.Press("Claim");
        visitor.WaitFor(() => visitor.Find("PlayAlbum") != null && Robot.IsOpen(nameof(MoorAlbumPopup)));
        visitor.Film("whole", 16, .15);
        visitor.UntilAt(nameof(RewardGetExPopup));
        visitor.Wait(1.5);
        visitor.Photograph("prize");
        visitor.Press("Claim");
        visitor.Wait(3.5);
        visitor.Photograph("next-page");
        visitor.Press("PageBefore");
        visitor.Wait(.4);
        visitor.Photograph("finished");
        visitor.Press("PlayAlbum");
        visitor.Wait(.4);
    }

    // The player has no tries left. New ones come by the hour, for coins at a rising price, or for a video.
    [Stop("album-tries", 53)]
    static void Tries(Visitor visitor)
    {
        visitor.InLobby(12);
        visitor.Rest();
        visitor.Run(static () =>
        {
            Flow.Run(static () => MoorAlbum.Begin("2100-01-01"));
            Wallet.Gain(Goods.Coin, 100, "tour");
        });
        visitor.Wait(.5);
        Open(visitor);
        Spend(visitor, 2);
        visitor.Press("PlayAlbum");
        visitor.Wait(.6);
        visitor.Photograph("recovering");
        Spend(visitor, 3);
        visitor.Press("Close");
        visitor.Wait(.6);
        visitor.Press("PlayAlbum");
        visitor.Wait(.6);
        visitor.Photograph("none");
        visitor.Press("TryForVideo");
        visitor.Wait(12);
        visitor.Photograph("video");
        Spend(visitor, 1);
        visitor.Press("Close");
        visitor.Wait(.6);
        visitor.Press("PlayAlbum");
        visitor.Wait(.6);
        visitor.Press("TriesForCoins");
        visitor.Wait(.6);
        visitor.Photograph("coins");
        Spend(visitor, 5);
        visitor.Press("Close");
        visitor.Wait(.6);
        visitor.Press("PlayAlbum");
        visitor.Wait(.6);
        visitor.Photograph("dearer");
        visitor.Later(TimeSpan.FromMinutes(61));
        visitor.Wait(2);
        visitor.Photograph("hour");
    }

    static void Open(Visitor visitor)
    {
        visitor.Run(static () => { _ = MoorAlbumPopup.Ask(); });
        visitor.UntilAt(nameof(MoorAlbumPopup));
        visitor.Wait(.4);
    }

    static void Spend(Visitor visitor, int tries)
    {
        for (var i = 0; i < tries; i++) visitor.Run(static () => MoorAlbum.Current.DecreaseTryCount());
    }

    static void Refill(Visitor visitor) => visitor.Run(static () => MoorAlbum.Current.AddTryCount());

    static void WaitUntilLaid(Visitor visitor)
    {
        visitor.WaitFor(static () => JigsawPuzzleEventHandler.EventState == JigsawPuzzleEventHandler.PuzzleState.None);
        visitor.Wait(.5);
    }

    // Plays and wins the level of the open `ReadyPopup`, and goes back to the lobby.
    static void Win(Visitor visitor)
    {
        visitor.Wait(1.2);
        var robot = new Robot(visitor);
        robot.Reach(nameof(ReadyPopup));
        visitor.Press("Play");
        visitor.UntilAt("PlayPage");
        robot.WaitForBoard();
        robot.Move();
        robot.WaitForBoard();
        visitor.Win();
        visitor.UntilAt("ClearPopup");
        // An episode's chest may open before.
        visitor.WaitFor(() => visitor.Find("Claim") != null || visitor.Find("Close") != null);
        if (visitor.Find("Claim") != null) visitor.Press("Claim");
        visitor.WaitFor(() => visitor.Find("Close") != null);
        visitor.Wait(.4);
        visitor.Press("Close");
        robot.Arrive();
    }
}
