/*
 * Runs the team chest's popup: it loads the progress, draws it and lets the player claim prizes.
 * Enter draws what the manager already knows and then asks the service through
 * UpdateVantleChestProgress, which draws again or shows the failure. RefreshUIs passes the
 * progress on to the boxes, to Fill for the animated gauges and to ShowMembers for the list.
 * Closing takes a detour while a prize for the player's place is waiting: it's shown first, then
 * claimed, and only then does the popup close.
 */
using Glintmoor.Engine;
using Glintmoor.Engine.Ui;
using Glintmoor.Game.Competition.Races.Boat;
using Glintmoor.Game.Events.Daily;

namespace Glintmoor.Game.Teams.Events.Chest;

/// <summary>The team chest: how full its three boxes are, what each member has brought, and the player's own prizes.</summary>
public sealed partial class VantleChestPopup : Popup<VantleChestPopup>
{
    const int Boxes = 3;
    /// <summary>
    /// All in seconds: the wait before a spinner may appear, the filling of the gauges, and the
    /// pause after a prize has flown to the counter.
    /// </summary>
    const double Moment = .3, Fills = .9, Counts = .5;
    /// <summary>
    /// A single record is kept, so another chest or team replaces it.
    /// </summary>
    const string SeenKey = "VantleChest_Seen";

    // How many trophies a chest had when the player last looked.
    sealed record Seen(string Chest, int Points);

    List<TeamChestMember> members = [];
    /// <summary>
    /// Index of the first member without trophies, and so the cell of the dividing line; -1 if
    /// there's no such member.
    /// </summary>
    int divideLineIdx = -1;
    /// <summary>
    /// True while the service is being asked. A further call then returns at once and isn't made up
    /// for later.
    /// </summary>
    bool isLoading;

    static VantleChestManager manager => VantleChestManager.Instance;

    protected override MasterOverlay.OverlayMode? TopBar => MasterOverlay.OverlayMode.Hide;
    protected override string EnterSound => "vantleChest_popup";

    protected override void Enter()
    {
        privateReward.Active = false;
        // What's known already is shown at once.
        if (manager.IsKnown) RefreshUIs(manager.Progress);
        else ShowLoading();
        Flow.Run(this, UpdateVantleChestProgress);
    }

    public override void OnDidLeave()
    {
        base.OnDidLeave();
        // The rows come from a shared pool, so the table mustn't keep them once the popup has
        // gone.
        tableView.ClearAllCells();
    }

    // ---- Loading ----

    // Called when the chest's time runs out while the popup is open.
    void Reload() => Flow.Run(this, UpdateVantleChestProgress);

    /// <summary>
    /// Clears the texts and hides the rest. RefreshUIs undoes this, partly through Fill, which
    /// decides on the flag.
    /// </summary>
    void ShowLoading()
    {
        messageText.Text = chestLevelText.Text = teamNameLabel.Text = trophyCount.Text = "";
        Element[] parts = [listRoot, publicRewardCurtain, loadFailUI, finishFlag, boxesRoot, badgeImage, trophyImage, headPlate];
        foreach (var part in parts) part.Active = false;
    }

    void ShowTime()
    {
        timer.Active = manager.State.HasData;
        timer.SetFinishTime(manager.State.ChestEndTime.ToDateTime());
    }

    async Task UpdateVantleChestProgress()
    {
        if (isLoading) return;
        isLoading = true;
        ShowTime();
        var loading = manager.RefreshAsync();
        // Most answers come so soon that the spinner would only flash.
        if (!loading.IsCompleted) await Task.WhenAny(loading, Wait.RealSeconds(Moment));
        // If an earlier chest is on show, it stays and no spinner covers it.
        waiting.Active = !loading.IsCompleted && !boxesRoot.Active;
        var isKnown = await Wait.For(loading);
        (waiting.Active, isLoading) = (false, false);
        // The answer may have brought another chest with another end, so the timer is set again.
        ShowTime();
        // If the service fails but the progress held still fits the chest and team, neither branch
        // runs and the old picture stays.
        if (isKnown && manager.IsKnown) RefreshUIs(manager.Progress);
        else if (!manager.IsKnown)
        {
            ShowLoading();
            loadFailUI.Active = true;
        }
    }

    // ---- How it stands ----

    void RefreshUIs(VantleChestProgress progress)
    {
        var rewards = progress.PublicRewards ?? [];
        Debugger.Assert(rewards.Count == Boxes, $"{nameof(VantleChestPopup)} :: {nameof(RefreshUIs)} :: {rewards.Count} boxes");
        foreach (var part in new Element[] { listRoot, boxesRoot, badgeImage, trophyImage, headPlate }) part.Active = true;
        loadFailUI.Active = false;
        teamNameLabel.Text = progress.TeamName ?? "";
        badgeImage.Sprite = SpriteCacheHelper.Get(Vantle.TeamDBController.Instance.GetTeamBadgeSpriteKey(progress.BadgeIndex));
        publicRewardCurtain.Active = !progress.CanAccessPublicReward;
        chestLevelText.Text = $"Trophy Lv.{progress.Tier}";
        chestHolder.Redraw(progress.Tier, true);
        var top = progress.LargestGoalCount();
        var mine = VantleChestManager.GetMyTrophyCount(progress);
        // SetData must come before Fill, whose calls to Reach use what it stores. A player counts
        // as a helper with at least one trophy in this chest.
        for (var i = 0; i < Math.Min(Boxes, rewards.Count); i++)
            boxes[i].SetData(i, rewards[i], mine > 0 && progress.CanAccessPublicReward);
        Fill(progress, rewards, top);
        messageText.Text = MessageOf(progress, manager.IsOver);
        // The ending is marked as seen in two places at once: for the banner and in `Endings`.
        if (manager.IsOver) Endings.Seen(VantleChestBanner.SeenEnd = manager.Ending);
        // The next chest appears in this popup once the old one's last box is open, so the lobby needn't announce it.
        else VantleChestTutorialPopup.VantleChestPopupSeasonId = manager.State.EventId ?? "";
        ShowMembers(progress);
    }

    /// <summary>What the popup tells the player. A full chest stays closed for a player who hasn't helped to fill it.</summary>
    public static string MessageOf(VantleChestProgress progress, bool isOver)
    {
        var isFull = progress.DidAchieveAllTheGoals();
        // The order matters: this case comes before all others, even for a full chest. Next come
        // helpers of a full chest, so the line after them is left with a full chest the player
        // didn't help with, or one whose time is over.
        if (!progress.CanAccessPublicReward) return "You already opened the chest on a different team!";
        if (isFull && VantleChestManager.GetMyTrophyCount(progress) > 0)
            return progress.HasClaimablePublicReward() ? "Your team has filled the chest. Open it!" : "Congratulations! You opened the chest!";
        if (isFull || isOver) return "Cheer up! You can do better next time!";
        var missing = progress.LargestGoalCount() - progress.TotalPoints;
        return $"Collect {missing} {(missing == 1 ? "trophy" : "trophies")} as a team to open the chest!";
    }

    // Fills the gauges, starting with what the player saw last. Each gauge begins at the goal of the box before.
    void Fill(VantleChestProgress progress, IReadOnlyList<PublicReward> rewards, int top)
    {
        // The team is part of the key, so after a change of team the gauges fill from zero.
        var chest = $"{progress.EventId}|{progress.TeamId}";
        // The smaller number is taken, so if 50 were seen and the total is now 40, it starts at 40
        // and nothing runs backwards.
        var from = PrefsUtil.GetObject<Seen>(SeenKey) is { } seen && seen.Chest == chest ? Math.Min(seen.Points, progress.TotalPoints) : 0;
        Tweens.Current.KillTarget(trophyCount);
        // Draws the start at once, since the tween only begins after its delay.
        Show(from);
        if (from == progress.TotalPoints) return;
        // Saved before the animation ends. If RefreshUIs runs again meanwhile with the same total,
        // `from` equals it, so the tween is stopped and the final state shown.
        PrefsUtil.SetObject(SeenKey, new Seen(chest, progress.TotalPoints));
        var points = (float)from;
        _ = TweenVerbs.Value(() => points, now => Show(points = now), (float)progress.TotalPoints, Fills, trophyCount)
            .SetEase(Ease.InOutCubic)
            .SetDelay(.35);

        void Show(float total)
        {
            // `total` is the running number, not always whole. The flag waits for the last goal,
            // and the message for the end of the count.
            trophyCount.Text = $"{MathF.Round(total)} / {top}";
            (finishFlag.Active, messageText.Active) = (total >= top, total >= progress.TotalPoints);
            for (var i = 0; i < rewards.Count && i < Boxes; i++)
            {
                // With goals of 20, 50 and 100 and a total of 35, the gauges show 20 of 20, 15 of
                // 30 and 0 of 50. The cast rounds down, so a gauge isn't full before its goal is
                // reached.
                var before = i == 0 ? 0 : rewards[i - 1].GoalCount;
                var room = rewards[i].GoalCount - before;
                boxes[i].Reach(total >= rewards[i].GoalCount);
                boxes[i].Gauge.UpdateGauge((int)Math.Clamp(total - before, 0, room), room, true, 0);
            }
        }
    }

    void ShowMembers(VantleChestProgress progress)
    {
        // Among equal counts, the member whose latest trophy is older comes first.
        members = [.. (progress.Members ?? [])
            .OrderByDescending(static m => m.ContributedPointCount)
            .ThenBy(static m => m.LatestContributedDateTime)];
        // This relies on the sorting: counts of 9, 4, 0 and 0 give 2, and everyone from there on
        // has none.
        divideLineIdx = members.FindIndex(static m => m.ContributedPointCount == 0);
        tableView.RefreshAll();
    }

    // ---- Buttons ----

    void OnClickChestOpen(int chestNumber)
    {
        if (PopupManager.IsChanging) return;
        // A box that's missing from the progress, or has no prizes, does nothing.
        if (manager.Progress.PublicRewards?.ElementAtOrDefault(chestNumber) is not { Prizes.Count: > 0 } reward) return;
        Flow.Run(this, async () =>
        {
            await VantleChestRewardPopup.Ask(new(chestNumber, GetRewardInfoFromChestProgress([reward])));
            // The manager may hold something else once the reward popup is done, so it's checked
            // and drawn before the service is asked again.
            if (manager.IsKnown) RefreshUIs(manager.Progress);
            await UpdateVantleChestProgress();
        });
    }

    /// <summary>
    /// Makes one entry per prize: a box with two kinds of prizes gives two. Prizes must not be
    /// null.
    /// </summary>
    public static List<VantleChestRewardInfo> GetRewardInfoFromChestProgress(IEnumerable<VantleChestReward> rewards) =>
        [.. rewards.SelectMany(static r => r.Prizes).Select(static p => new VantleChestRewardInfo(RewardType.COUNT, p.Key, p.Value))];

    void OnClickChestRewardInfo(int chestNumber) => boxes[chestNumber].Bubble.Show();

    /// <summary>Before the popup closes, the player gets the prize for their place. They needn't wait for the service's answer.</summary>
    public override void OnClickClose()
    {
        // The first press only shows the prize, and the second claims it just as the button does.
        if (manager.IsPlaceRewardable && !privateReward.Active) ClaimPrivateReward();
        else if (manager.IsPlaceRewardable && !IsBusy) OnClickClaimPrivateReward();
        else if (!PopupManager.IsChanging) base.OnClickClose();
    }

    void ClaimPrivateReward()
    {
        // OnClickClose has checked IsPlaceRewardable before, so a reward is expected here. Only
        // its first prize is shown, and nothing is claimed yet.
        var reward = manager.Progress.MyPrivateReward!;
        var (id, count) = reward.Prizes.First();
        MasterOverlay.SetMode(MasterOverlay.OverlayMode.VisibleCoinWithoutPlus);
        (privateReward.Active, privateRewardClaimButton.Active, privateReward.Opacity) = (true, true, 0);
        placeText.Text = $"You're number {reward.Ranking} in your team!";
        if (VantleChestUserListItem.GetSpriteName(id) is { } name) privateRewardIcon.Sprite = SpriteCacheHelper.Get(name);
        privateRewardItemCount.Text = $"x{count}";
        // A successful claim hides these two, so they're switched on again.
        privateRewardIcon.Active = privateRewardItemCount.Active = true;
        privateReward.FadeTo(1, .2);
        privateRewardRoot.Scale = new(.7f);
        _ = privateRewardRoot.ScaleTo(1, .3).SetEase(Ease.OutBack);
        VoskSoundHelper.Play("giftbox_reward");
        sparks.Play();
    }

    // Claims the prize, once each time it's shown. It only flies to the counter if the service has given it.
    void OnClickClaimPrivateReward() => Flow.Run(this, () => Once(async () =>
    {
        if (manager.Progress.MyPrivateReward is not { } reward) return;
        privateRewardClaimButton.Active = false;
        var (id, count) = reward.Prizes.First();
        // This comes before the claim, with 0 for anything but coins. On failure, Land follows in
        // place of the flight.
        MasterOverlay.Coin?.Expect(id == Goods.Coin ? count : 0);
        if (await Wait.For(manager.ClaimPlaceAsync()))
        {
            privateRewardIcon.Active = privateRewardItemCount.Active = false;
            await MasterOverlay.Coin!.GainAnimationUiAsync(privateRewardIcon.WorldPosition, id, null);
            await Wait.Seconds(Counts);
        }
        else
        {
            MasterOverlay.Coin?.Land();
            KeldorRaceToastMessageAnimPopup.Show("That didn't work. Try again:\nyour prize waits for you.");
        }
        await PopupManager.Settled();
        // The base is called directly: after a failed claim the prize is still waiting, and this
        // class's own OnClickClose would turn to it again instead of closing.
        base.OnClickClose();
    }));
}
