/*
 * Shows one box of the team chest, lets the player open it and claims what is in it. Enter draws
 * the closed box, fills in the prizes and keeps shaking the box while the open button is active. A
 * click hides that button, plays the opening in RewardHolderHandler and then lets the prizes out.
 * Give makes the claim through VantleChestManager and reports whether it worked.
 */
using System.Numerics;
using Glintmoor.Engine;
using Glintmoor.Engine.Ui;
using Glintmoor.Game.Competition.Races.Boat;
using Glintmoor.Game.Monetization.Rewards;

namespace Glintmoor.Game.Teams.Events.Chest;

/// <summary>Opens one of the team chest's boxes.</summary>
public sealed class VantleChestRewardPopup : PrizeChest<VantleChestRewardPopup, VantleChestRewardPopup.Box>
{
    /// <param name="Number">from 0 to 2</param>
    public sealed record Box(int Number, IReadOnlyList<VantleChestRewardInfo> Rewards);

    readonly RewardHolderHandler rewardHolderHandler = new() { Position = Place };
    readonly Button openButton = new("Open") { Bottom = 180, Width = 300, Height = 108, Name = "OpenChest" };

    protected override string EnterSound => "vantleChest_popup";

    public override SceneObject Tree()
    {
        (title.Text, openButton.Clicked) = ("Well done, team!", OnClickOpen);
        return Stage(rewardHolderHandler, openButton);
    }

    protected override void Enter()
    {
        rewardHolderHandler.Redraw(Question.Number);
        Fill([.. Question.Rewards.Select(Prize)]);
        // Must come before the loop below, which checks this flag first and would otherwise end
        // without a single shake.
        openButton.Active = true;
        Flow.Run(this, async () =>
        {
            // The flag is read after each shake and its pause of 1.1 seconds, so no new shake
            // starts after the click, though the loop itself may end a little later.
            for (; openButton.Active; await Wait.Seconds(1.1)) await rewardHolderHandler.PunchRotation(6, .5, 14);
        });
    }

    static ChestPrize Prize(VantleChestRewardInfo info)
    {
        var isTimer = info.itemId.Contains("timer");
        // An item without a sprite name is passed on with a null picture and keeps its text.
        var picture = VantleChestManager.GetSpriteName(info) is { } name ? SpriteCacheHelper.Get(name) : null;
        return new(info.itemId, picture, isTimer ? $"{info.count}m" : $"x{info.count}", isTimer);
    }

    void OnClickOpen()
    {
        // Hidden before anything is awaited, so that a second click can't start the opening again.
        // This also ends the loop in Enter.
        openButton.Active = false;
        Flow.Run(this, async () =>
        {
            await rewardHolderHandler.OpenRewards();
            await LetOut(apart: .14, glides: true);
        });
    }

    protected override async Task<bool> Give()
    {
        // Counts coins alone: 200 coins and 3 of another item give 200. Without a coin counter the
        // whole call is skipped.
        MasterOverlay.Coin?.Expect(Question.Rewards.Where(static r => r.itemId == Goods.Coin).Sum(static r => r.count));
        if (await Wait.For(VantleChestManager.Instance.ClaimBoxAsync(Question.Number))) return true;
        KeldorRaceToastMessageAnimPopup.Show("That didn't work. Try again:\nyour prize waits for you.");
        return false;
    }
}

/// <summary>The box with its lid.</summary>
sealed class RewardHolderHandler : Element
{
    readonly Image chestHeadClosed = Part(), chestHeadOpened = Part(), chestBody = Part();

    public RewardHolderHandler()
    {
        // A click on the box isn't one beside the popup, which would close it.
        (Width, Height, TakesTouch) = (290, 290, true);
        Children = [chestHeadOpened, chestBody, chestHeadClosed];
    }

    static Image Part() => new() { Stretch = true, TakesTouch = false };

    /// <summary>Shows a closed box, from 0 to 2.</summary>
    public void Redraw(int number)
    {
        // The number must pick all three sprites together: box 1 takes chest_body_1,
        // chest_head_close_1 and chest_head_open_1.
        chestBody.Sprite = SpriteCacheHelper.Get($"chest_body_{number}");
        chestHeadClosed.Sprite = SpriteCacheHelper.Get($"chest_head_close_{number}");
        chestHeadOpened.Sprite = SpriteCacheHelper.Get($"chest_head_open_{number}");
        (chestHeadClosed.Active, chestHeadOpened.Active) = (true, false);
    }

    /// <summary>The box jumps twice, and the second time its lid flies open.</summary>
    public async Task OpenRewards()
    {
        // Cancels the box's running tweens before the jumps, and the next line takes away any tilt
        // at which a shake was cut off.
        Tweens.Current.KillTarget(this);
        Rotation = 0;
        VoskSoundHelper.Play("vantleChest_sfx_reward_chest_jump");
        await TweenVerbs.Sequence(this)
            .Append(this.ScaleTo(new Vector2(1.12f, .86f), .1))
            .Append(this.ScaleTo(new Vector2(.92f, 1.1f), .1))
            .Join(this.JumpTo(Position, 60, 1, .3))
            .Append(this.ScaleTo(new Vector2(1.16f, .8f), .12))
            .Append(this.ScaleTo(new Vector2(.9f, 1.14f), .1))
            .Join(this.JumpTo(Position, 110, 1, .36));
        (chestHeadClosed.Active, chestHeadOpened.Active) = (false, true);
        // Not awaited, so the caller can let the prizes out while the box settles back to its
        // normal size.
        _ = TweenVerbs.Sequence(this)
            .Append(this.ScaleTo(new Vector2(1.12f, .88f), .08))
            .Append(this.ScaleTo(1, .3).SetEase(Ease.OutBack));
    }
}
