using System.Numerics;
using Glintmoor.Engine;
using Glintmoor.Engine.Ui;
using Glintmoor.Game.Competition.Races.Boat;
using Glintmoor.Game.Data;
using Glintmoor.Game.Events;
using Glintmoor.Game.Events.Daily;

namespace Glintmoor.Game.Teams.Events.Chest;

/// <summary>The team chest's badge at the lobby's edge. Trophies that the player has won for the team hop into it.</summary>
public sealed class VantleChestBanner() : BadgeHandler("img_trophy_1", "Team chest")
{
    const float Speed = 1.5f;
    static readonly (double At, Vector2 Scale, double Seconds)[] hops =
    [
        (0, new(1.1f), .2),
        (.2, new(.9f), .1),
        (.3, new(1.05f), .1),
        (.4, new(1), .1),
        (.7, new(1.2f, .8f), .1),
        (.8, new(.8f, 1.2f), .1),
        (.9, new(1), .2),
    ];

    const string SeenEndKey = "VantleChestEndSeen";
    readonly Label gainCountText = new("", TextStyle.Number.At(38)) { Left = 62, Height = 60 };
    readonly Element gain = new() { Width = 130, Height = 64, Active = false };
    bool isFlying;

    static VantleChestManager manager => VantleChestManager.Instance;
    static Vantle.TeamDBController teams => Vantle.TeamDBController.Instance;

    /// <summary>The last chest whose end the player has seen, kept after a restart, too. Prizes that are left in it are still announced.</summary>
    internal static string SeenEnd
    {
        get => DataManager.Config.Get(SeenEndKey, "");
        set => DataManager.Config.Set(SeenEndKey, value);
    }

    /// <summary>Whether there's a chest to show, here and in the events tab.</summary>
    internal static bool IsThere => VantleChestManager.IsUnlockedLevel && teams.IsOpen && teams.Initialized && manager.State.HasData;

    protected override void OnWake()
    {
        gain.Add(new Image("tab-rank") { Left = 0, Width = 64, Height = 64, TakesTouch = false });
        gain.Add(gainCountText);
        Object.Add(gain);
    }

    public override void UpdateActivation()
    {
        // A chest that's over disappears once the player has taken all their prizes.
        IsShown = IsThere && (!manager.IsOver || manager.HasReward);
        var isEnded = IsThere && manager is { IsOver: true, IsKnown: true } && VantleChestManager.GetMyTrophyCount(manager.Progress) > 0;
        if (isEnded && (manager.HasReward || SeenEnd != manager.Ending))
            Endings.Tell(manager.Ending, ShowEnd);
        if (!Object.Active) return;
        var trophy = !teams.HasTeam ? 1 : manager.IsKnown ? manager.Progress.Tier : 0;
        if (trophy > 0) Show(SpriteCacheHelper.Get($"img_trophy_{trophy}"), "Team chest");
        if (manager.IsOver) Info = "Finished";
        else CountDown(static () => manager.Left);
        Notify();
    }

    // Marks the badge if a prize waits, but not before new trophies have reached it.
    void Notify() => Notice = manager.HasReward && !isFlying && manager.VantleChestPoint <= 0 ? "" : null;

    /// <summary>Lets new trophies fly to the badge, as soon as no popup covers the lobby.</summary>
    protected override void OnUpdate()
    {
        if (isFlying || manager.VantleChestPoint <= 0 || !LobbyRest.IsIdle) return;
        Flow.Run(this, () => GainWithAnimation(manager.VantleChestPoint));
    }

    public async Task GainWithAnimation(int howMany)
    {
        manager.VantleChestPoint = 0;
        if (howMany < 1) return;
        isFlying = true;
        gainCountText.Text = $"x{howMany}";
        (gain.Active, gain.Scale, gain.Position) = (true, default, new(-120, 0));
        var motion = TweenVerbs.Sequence(gain);
        foreach (var (at, scale, seconds) in hops)
        {
            var ease = at == 0 ? Ease.OutQuad : Ease.Linear;
            _ = motion.Insert(at / Speed, gain.ScaleTo(scale, seconds / Speed).SetEase(ease));
        }
        await motion.Insert(.8 / Speed, gain.JumpTo(default, 100, 1, .5 / Speed));
        VoskSoundHelper.Play("vantleChest_sfx_reward_chest_get_item");
        (gain.Active, isFlying) = (false, false);
        Notify();
        CoinDisplayer.ScaleUpDown(Picture, [.15f, .1f, .08f, .08f], [1.2f, .9f, 1.05f, 1]);
    }

    // Opens a chest that's over, unless the player opens it first. It's loaded once more before, as the team may have won trophies
    // until the last moment.
    static async Task ShowEnd()
    {
        var (ending, loading) = (manager.Ending, manager.RefreshAsync());
        static bool HasGoneOn() => !LevelPage.IsCurrent || PopupHelper.IsPopupOpen(nameof(VantleChestPopup));
        await Wait.Until(() => HasGoneOn() || loading.IsCompleted && LobbyRest.IsIdle);
        if (!HasGoneOn() && manager.IsOver && manager.Ending == ending) await VantleChestPopup.Ask();
    }

    protected override void OnClickBadge() => Flow.Run(OpenAsync);

    /// <summary>Opens the chest or, for players without a team, the invitation to find one. The lobby then won't announce this chest any more.</summary>
    internal static async Task OpenAsync()
    {
        VantleChestTutorialPopup.VantleChestPopupSeasonId = manager.State.EventId ?? "";
        if (teams.HasTeam) await VantleChestPopup.Ask();
        else if (await VantleChestTutorialPopup.Ask()) LevelPage.coreFlowPage?.OnMoveToSceneByIndex(CoreFlowPageType.Team);
    }
}

/// <summary>Shows the trophy that belongs to a chest's level.</summary>
public sealed class VantleChestHolder : Component
{
    public Image? rankImage { get; init; }
    public Image? trophyImage { get; init; }

    public void Redraw(int chestLevel, bool isBigIcon)
    {
        if (chestLevel < 1) return;
        var sprite = SpriteCacheHelper.Get($"img_trophy_{(isBigIcon ? "big_" : "")}{chestLevel}");
        if (rankImage != null) rankImage.Sprite = sprite;
        if (trophyImage != null) trophyImage.Sprite = sprite;
    }
}

/// <summary>Counts down to a chest's end as the races do.</summary>
public sealed class VantleChestTimer : KeldorRaceTimer;

/// <summary>The team chest in the events tab.</summary>
public sealed class TeamTrophyBanner() : EventBanner(
    new("Team Chest", "Win trophies, fill it together", "img_trophy_big_4", VantleChestManager.unlockLevel) { Card = "bg_banner_red" })
{
    static VantleChestManager manager => VantleChestManager.Instance;

    public override bool CheckActivation() => VantleChestBanner.IsThere;
    protected override bool UpdateNotify => manager.HasReward;
    protected override Func<TimeSpan>? Left => manager.IsOver ? null : static () => manager.Left;
    protected override string AdditionalInfo => "Finished";
    protected override void OnTap() => Flow.Run(VantleChestBanner.OpenAsync);
}
