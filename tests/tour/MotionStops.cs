/*
 * Plays chosen scenes on a board and films them: matches, popups, a win with its bonus, a loss, a
 * chest and boosters. Where play alone would take long to reach a scene, the stop sets pieces,
 * counts, moves or coins directly through GM and Wallet, and then lets the robot or visitor act.
 * Films start right after the action that sets off the motion, so a pause put between the two
 * would lose its beginning.
 */
using Glintmoor.Engine;
using Glintmoor.Game.Boards.Elements;
using Glintmoor.Game.Boards.Engine;
using Glintmoor.Game.Data;
using Glintmoor.Game.Monetization.Rewards;
using Glintmoor.Game.Session.Play;

namespace Glintmoor.Tour;

/// <summary>Films of motions, step by step, and what players can do in later levels.</summary>
static class MotionStops
{
    /// <summary>
    /// A property and not a field, so each use asks GorvUtils again and no manager is carried over
    /// from one stop to the next.
    /// </summary>
    static GameManager GM => GorvUtils.GM;

    [Stop("motion", 32)]
    static void Motion(Visitor visitor)
    {
        var robot = Robot.InLevel(visitor);
        visitor.Wait(1);
        robot.Swipe(new(4, 5), new(4, 6), 0);
        visitor.Film("match", 16);
        robot.WaitForBoard();
        visitor.Run(static () =>
        {
            // Puts two special pieces side by side, so that the swipe below can join them without
            // earning them in play. Both squares must hold a piece already, since ResetPiece is
            // called on what is there.
            GM[3, 4]!.ResetPiece(GM.GetPieceType<SpecialFive>(), 0);
            GM[4, 4]!.ResetPiece(GM.GetPieceType<BombPiece>(), 0);
        });
        robot.Swipe(new(3, 4), new(4, 4), 0);
        visitor.Film("praise", 64);
    }

    // Popups open, cover one another, follow one another and close.
    [Stop("popups", 32)]
    static void Popups(Visitor visitor)
    {
        Robot.InLevel(visitor);
        visitor.Wait(1);
        // The order counts: Quit can be pressed only once Pause has opened its popup, and Close
        // needs one to close.
        foreach (var (button, name) in new[] { ("Pause", "open"), ("Quit", "cover"), ("Close", "close") })
        {
            visitor.Press(button, 0);
            // One picture for every two ticks, so 16 pictures span 32 ticks.
            visitor.Film(name, 16, 2.0 / Clock.TicksPerSecond);
            visitor.Wait(.5);
        }
    }

    // Any level at play: "./tour out --only level --level=40".
    [Stop("level", 40)]
    static void Level(Visitor visitor)
    {
        var robot = Robot.InLevel(visitor);
        visitor.Photograph("start");
        for (var i = 0; i < 6; i++) robot.Move(.45);
        visitor.Photograph("play");
    }

    // The last goal is met with moves to spare.
    [Stop("win", 37)]
    static void Win(Visitor visitor)
    {
        var robot = new Robot(visitor);
        // The stop starts the game itself, so that the film can begin as soon as PlayPage comes,
        // before the board is ready.
        visitor.StartGame();
        visitor.UntilAt("PlayPage");
        visitor.Film("start", 16, .1);
        robot.WaitForBoard();
        visitor.Wait(1);
        visitor.Press("Skip");
        visitor.Run(static () =>
        {
            // Leaves two pieces to collect for each color with a goal: a goal of 20 sets the count
            // to 18. For a color without one, 0 - 2 would be negative, so Max holds the count at
            // 0.
            for (var color = 0; color < 6; color++) GM.JewelMatchCounts[color] = Math.Max(0, GM.Definition.numToGet![color] - 2);
            GM.OnPlayerMove();
        });
        // How many moves the win takes depends on what falls, so the robot plays until the state
        // changes. The inner wait accepts that change too, because the player's turn may not come
        // again after the winning move.
        while (visitor.Run(static () => GM.State == GORV_GAMESTATE.PLAY))
        {
            robot.Move(.1);
            visitor.WaitFor(static () => Robot.IsMyTurn || GM.State != GORV_GAMESTATE.PLAY);
        }
        visitor.WaitFor(static () => GM.State == GORV_GAMESTATE.BONUS);
        visitor.Film("ribbon", 48);
        visitor.Film("bonus", 16, .1);
        visitor.WaitFor(static () => PopupManager.CurrentPopup?.GetName() == "ClearPopup", 60);
        visitor.Film("result", 80);
        visitor.Press("Next", 0);
        visitor.Film("next", 16, 2.0 / Clock.TicksPerSecond);
    }

    // What was in a chest flies to where it's counted.
    [Stop("chest", 38)]
    static void Chest(Visitor visitor)
    {
        Robot.InLevel(visitor);
        visitor.Run(static () =>
        {
            var gift = new RewardData.Item(50, "hammer");
            // The gift is booked before the popup asks. Flow.Run only starts the popup's task,
            // whose answer has to come from the Claim below, so waiting for it here would get
            // stuck.
            gift.DoTransaction();
            Flow.Run(() => ItemAcquisitionPopup.Ask(new([gift], "Daily Gift", "StarChest")));
        });
        visitor.Film("open", 32);
        visitor.Press("Claim", 0);
        visitor.Film("claim", 48);
    }

    // The moves run out.
    [Stop("loss", 38)]
    static void Loss(Visitor visitor)
    {
        var robot = Robot.InLevel(visitor);
        // Brings the moves to two whatever the level gives: with 25 left it adds 2 - 25 = -23. The
        // first move then leaves one for the warning, and the second leaves none.
        visitor.Run(static () => GM.AddExtraMoves(2 - GM.RemainMoves));
        robot.Move(0);
        visitor.Film("warning", 10, .1);
        robot.Move(0);
        visitor.Film("end", 40, .1);
    }

    // A player who has come some way, with coins to spend.
    [Stop("later", 33)]
    static void Later(Visitor visitor)
    {
        var robot = Robot.InLevel(visitor);
        // With fourteen levels cleared, level 15 is the next to play, and its button is pressed
        // below.
        visitor.Clear(14);
        visitor.Run(static () => Wallet.Gain("coin", 900, "tour"));
        visitor.Press("Pause");
        visitor.Wait(.4);
        visitor.Press("Quit");
        visitor.Wait(.4);
        visitor.Press("Exit", 0);
        visitor.Film("quit", 24);
        robot.Arrive();
        visitor.Photograph("lobby");
        visitor.Press("Package");
        visitor.Wait(1);
        visitor.Photograph("levels");
        visitor.Press("Level_15");
        robot.Reach("ReadyPopup");
        visitor.Photograph("ready");
        visitor.Press("ready_linebreaker");
        visitor.UntilAt("BoosterBuyPopup");
        visitor.Photograph("buy");
        visitor.Press("Buy", 0);
        visitor.Film("bought", 16);
        // The same button led to the purchase before, when the player had no booster. Now that one
        // is bought, the press picks it.
        visitor.Press("ready_linebreaker");
        visitor.Photograph("picked");
        visitor.Press("Play", 0);
        visitor.Film("go", 16, .1);
        visitor.UntilAt("PlayPage");
        robot.WaitForBoard();
        visitor.Wait(1);
        visitor.Photograph("start");
        visitor.Press("item_hammer/Button");
        // First the game offers the player a hammer for a video.
        visitor.Press("NoThanks");
        visitor.Wait(.6);
        visitor.Press("item_hammer/Button");
        visitor.Wait(.6);
        visitor.Photograph("store");
        visitor.Press("Buy2", 0);
        visitor.Film("stocked", 16);
        visitor.Press("item_hammer/Button", 0);
        visitor.Film("arm", 8);
        visitor.Photograph("armed");
        robot.Tap(new(4, 4), 0);
        visitor.Film("hammer", 16);
        robot.WaitForBoard();
        visitor.Run(static () =>
        {
            // Gives one of each booster, so that the loop below can use them without a stop at the
            // store.
            foreach (var booster in Booster.All) Wallet.Gain(booster.Id, 1, "tour");
        });
        foreach (var (booster, pictures) in new[] { ("cross_hammer", 24), ("rainbow", 40) })
        {
            visitor.Wait(1);
            visitor.Press($"item_{booster}/Button");
            robot.Tap(new(4, 4), 0);
            visitor.Film(booster, pictures, boardOnly: true);
            robot.WaitForBoard();
        }
    }
}
