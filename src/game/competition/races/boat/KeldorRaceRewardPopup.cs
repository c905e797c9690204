/*
 * Shows the chest a player has earned in a race and hands out its contents on a click. Enter
 * checks that there is a prize, fills in the place and the items, and starts AnimateChestOn, which
 * drops the closed chest and then lets it be clicked. The first click runs AnimateChestOpen, a
 * later one goes to Claim, and Give sends the claim to the service. closedChest.Active is the
 * state they share: it tells the click handler and the wobble loop whether the chest is still
 * shut.
 */
using System.Numerics;
using Glintmoor.Engine;
using Glintmoor.Engine.Ui;
using Glintmoor.Game.Monetization.Rewards;

namespace Glintmoor.Game.Competition.Races.Boat;

/// <summary>The chest for the player's place. It falls in, and waits for a click.</summary>
public sealed class KeldorRaceRewardPopup : PrizeChest<KeldorRaceRewardPopup, KeldorRaceData>
{
    readonly Label description = new("", TextStyle.Label.At(32)) { Top = 302, Width = 600, Height = 44 };
    readonly Label hint = new("Click to open!", TextStyle.Label.At(28)) { Y = -290 };
    readonly Image closedChest = Part(), openChest = Part();
    /// <summary>
    /// Larger than the 250-unit pictures, which take no touch themselves, so a click just beside
    /// the chest counts too.
    /// </summary>
    readonly Button clickableCurtain =
        new(new Element { Width = 400, Height = 400 }) { Position = Place, Width = 400, Height = 400, Name = "Chest", Sound = null };

    static Image Part() => new() { Position = Place, Width = 250, Height = 250, TakesTouch = false };

    public override SceneObject Tree()
    {
        (title.Text, clickableCurtain.Clicked) = ("Congratulations!", OnClickChestCurtain);
        return Stage(openChest, closedChest, description, hint, clickableCurtain);
    }

    protected override void Enter()
    {
        // The `!` on the reward further down rests on this check. Without a prize the popup
        // answers false before anything is animated.
        if (Question.Mine is not { } mine || !KeldorRaceDataHelper.HasReward(Question.ReceiveRewardResult?.rewardInfo))
        {
            Debugger.Error("KeldorRaceRewardPopup :: SetData : rewardInfo is empty");
            Answer(false);
            return;
        }
        description.Text = $"You finished {KeldorRaceDataHelper.RankToString(mine.Rank)} in the race!";
        closedChest.Sprite = SpriteCacheHelper.Get($"icon_rank{mine.Rank}_box_close");
        openChest.Sprite = SpriteCacheHelper.Get($"icon_rank{mine.Rank}_box_open");
        Fill([.. Question.ReceiveRewardResult!.rewardInfo!.Select(static r => KeldorRaceRewardPopupItemDrawer.DrawReward(r.Key, r.Value))]);
        Flow.Run(this, AnimateChestOn);
    }

    async Task AnimateChestOn()
    {
        // The curtain stays off during the fall, or a click could open the chest in mid-air.
        clickableCurtain.Enabled = openChest.Active = hint.Active = false;
        closedChest.Active = true;
        // The chest falls in and lands heavily.
        (closedChest.Position, closedChest.Scale) = (Place + new Vector2(0, 620), new(.9f, 1.1f));
        _ = TweenVerbs.Sequence(closedChest)
            .Append(closedChest.MoveTo(Place, .34).SetEase(Ease.InQuad))
            .Append(closedChest.ScaleTo(new Vector2(1.16f, .82f), .07))
            .Append(closedChest.ScaleTo(new Vector2(.95f, 1.07f), .09))
            .Append(closedChest.ScaleTo(1, .1));
        // Matches the sequence above, which isn't awaited: .34 + .07 + .09 + .1 = .6 seconds.
        await Wait.Seconds(.6);
        (clickableCurtain.Enabled, hint.Active) = (true, true);
        _ = hint.PunchScale(new(.2f), .3, 3);
        // Ends once AnimateChestOpen has hidden the closed chest.
        while (closedChest.Active)
        {
            await closedChest.PunchRotation(7, .5, 14);
            await Wait.Seconds(1.1);
        }
    }

    void OnClickChestCurtain()
    {
        clickableCurtain.Enabled = false;
        if (closedChest.Active) Flow.Run(this, AnimateChestOpen);
        else Claim();
    }

    async Task AnimateChestOpen()
    {
        hint.Active = false;
        // The wobble may be stopped halfway, so the rotation has to be put back by hand.
        Tweens.Current.KillTarget(closedChest);
        closedChest.Rotation = 0;
        VoskSoundHelper.Play("key_drop");
        // Not awaited, so that the squeeze (.4) runs along with the shaking (.42) before the
        // pictures are swapped.
        _ = closedChest.ScaleTo(new Vector2(1.14f, .84f), .4).SetEase(Ease.InQuad);
        await closedChest.PunchRotation(8, .42, 16);
        (closedChest.Active, openChest.Active, openChest.Scale) = (false, true, new(.9f, 1.14f));
        _ = openChest.ScaleTo(1, .35).SetEase(Ease.OutBack);
        await LetOut(apart: .14);
        // The closed chest is hidden by now, so the next click claims.
        clickableCurtain.Enabled = true;
    }

    protected override async Task<bool> Give()
    {
        // Without coins in the prize this passes 0.
        MasterOverlay.Coin?.Expect(Question.ReceiveRewardResult!.rewardInfo!.GetValueOrDefault(Goods.Coin));
        if (await Wait.For(KeldorRaceHelper.ClaimAsync(Question))) return true;
        KeldorRaceToastMessageAnimPopup.Show("You need an Internet\n connection to claim reward");
        return false;
    }
}

/// <summary>Describes an item of the prize for the chest.</summary>
static class KeldorRaceRewardPopupItemDrawer
{
    public static ChestPrize DrawReward(string rewardId, int count)
    {
        // The count of a timed item is in minutes: 30 becomes "30min", while 3 of another item
        // become "x3".
        var isTimed = rewardId.Contains("_timer");
        return new(rewardId, KeldorRaceHelper.GetRewardSprite(rewardId), isTimed ? $"{count}min" : $"x{count}", isTimed);
    }
}
