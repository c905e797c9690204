/*
 * Plays through the offers that surround a lost level and a hard one, and photographs each popup
 * on the way. `Rescue` loses the same level three times: it goes on after the first two losses and
 * gives up after the third. `HardLevel` opens the popup before a hard level, closes it, then does
 * the same for another level and plays on from there. `Lose` and `Choose` get to these places by
 * setting the game's state directly. The presses depend on their order, as each one needs the
 * popup that the step before has opened.
 */
using Glintmoor.Engine;
using Glintmoor.Game.Boards.Engine;
using Glintmoor.Game.Data;
using Glintmoor.Game.Session.Play;
using Glintmoor.Game.Session.Popups;

namespace Glintmoor.Tour;

/// <summary>A level that's nearly lost, and everything that helps.</summary>
static class ContinueStops
{
    [Stop("rescue", 44)]
    static void Rescue(Visitor visitor)
    {
        visitor.InLobby(25);
        visitor.Rest();
        visitor.Enter(26);
        // Must come before the first loss, because the steps below look for `Watch` in the popup
        // that follows it.
        visitor.Run(static () => DataManager.Config.Set("OneTimeFreeContinue", false));
        Lose(visitor);
        visitor.Wait(1);
        visitor.Photograph("video");
        visitor.Press("Watch");
        visitor.Wait(11);
        visitor.UntilAt("ContinueRewardPopup");
        visitor.Wait(1);
        visitor.Photograph("moves");
        visitor.Press("Play");
        Lose(visitor);
        visitor.Wait(1);
        visitor.Photograph("coins");
        visitor.Press("Continue");
        visitor.Wait(1);
        visitor.Photograph("shop");
        visitor.Press("Close");
        visitor.Wait(1);
        visitor.Press("BuyBanner");
        visitor.WaitFor(() => visitor.Find("BuyPass") != null);
        visitor.Wait(.6);
        visitor.Photograph("ticket");
        visitor.Press("BuyPass");
        visitor.Photograph("dialog");
        visitor.Press("Buy", .1);
        visitor.Film("bundle", 16, .15);
        // Between two popups there may be no current one for a moment, so the queue counts as
        // empty only when nothing is changing either.
        visitor.WaitFor(static () => PopupManager.CurrentPopup == null && !PopupManager.IsChanging);
        Lose(visitor);
        visitor.Wait(1);
        visitor.Press("Close");
        visitor.Wait(.7);
        visitor.Photograph("sure");
        visitor.Press("Close");
        visitor.UntilAt("DontGiveUpPopup");
        visitor.Wait(1);
        visitor.Photograph("giveup");
        visitor.Press("Close");
        visitor.UntilAt("FailPopup");
        visitor.Wait(1);
        visitor.Photograph("lost");
    }

    [Stop("hard-level", 45)]
    static void HardLevel(Visitor visitor)
    {
        visitor.InLobby(40);
        visitor.Rest();
        // `First` throws if the theme has no such level, which ends the stop here.
        var hard = visitor.Run(static () => DataManager.BaseTheme.levels.First(static l => l.isHardLevel && l.Index > 10).Index);
        Choose(visitor, hard);
        visitor.UntilAt("HardLevelBundlePopup");
        visitor.Wait(1);
        visitor.Photograph("offer");
        visitor.Press("Close");
        visitor.Wait(1);
        visitor.Photograph("ready");
        visitor.Press("Close");
        visitor.Wait(1);
        Choose(visitor, 14);
        visitor.UntilAt("FreeBoosterPopup");
        visitor.Wait(1);
        visitor.Photograph("free");
        visitor.Press("Watch");
        visitor.Wait(11.5);
        visitor.Photograph("taken");
        visitor.Press("Play");
        visitor.UntilAt("PlayPage");
        new Robot(visitor).WaitForBoard();
        visitor.Run(static () =>
        {
            // Pays out exactly what the wallet holds, 3 of 3 for instance, so the hammer is
            // pressed with none left.
            foreach (var booster in Booster.All) Trade.Make("tour", pay: (booster.Id, Wallet.GetItemCount(booster.Id)));
        });
        visitor.Press("item_hammer/Button");
        visitor.Wait(1);
        visitor.Photograph("in-level");
    }

    // Uses up the last move, which loses the level.
    static void Lose(Visitor visitor)
    {
        var robot = new Robot(visitor);
        robot.WaitForBoard();
        // Adds the difference to one: with 20 moves left, 1 - 20 = -19 leaves a single move for
        // the robot to use.
        visitor.Run(static () => GorvUtils.GM.AddExtraMoves(1 - GorvUtils.GM.RemainMoves));
        robot.Move();
        visitor.UntilAt("ContinuePopup");
    }

    static void Choose(Visitor visitor, int index) => visitor.Run(() =>
    {
        // The index is a position in `levels`, so a value taken from a level's `Index` fits only
        // while the two agree.
        var theme = DataManager.BaseTheme;
        Flow.Run(() => ReadyPopup.Ask(new(theme, theme.levels[index], GameMode.Default)));
    });
}
