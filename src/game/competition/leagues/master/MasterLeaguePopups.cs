using Glintmoor.Engine;
using Glintmoor.Engine.Ui;
using Glintmoor.Game.Consent.Popups;
using Glintmoor.Game.Data;
using Glintmoor.Game.Session.Popups;

namespace Glintmoor.Game.Competition.Leagues.Master;

/// <summary>Welcomes a player who has cleared the last level.</summary>
public sealed class MasterLeagueNotiPopup : Popup<MasterLeagueNotiPopup>
{
    readonly FirstPrizes prizes = new() { Top = 452 };
    readonly Countdown timer = new(TextStyle.Number.At(25));

    protected override MasterOverlay.OverlayMode? TopBar => MasterOverlay.OverlayMode.VisibleInformationOnly;

    public override SceneObject Tree() => Page(520, 740, new Ribbon("Master League"), false,
        new PageRays(top: -110),
        new Image("league-garland") { Top = 40, Width = 542, Height = 177, TakesTouch = false },
        new Image("tab-rank") { Top = 116, Width = 180, Height = 180, TakesTouch = false },
        new Label(
            "You've cleared every level!\nNow old ones come back in a new order,\nand each win is a trophy.",
            TextStyle.Heading.At(25))
        {
            Top = 312, Width = 470, Height = 108,
        },
        prizes,
        timer.OnPlate(top: 562, width: 250),
        new Button("Continue") { Bottom = 30, Width = 310, Height = 104, TextSize = 46, Name = "Continue", Clicked = OnClickContinue },
        new Button("", ButtonStyle.Secondary, "icon-help")
        {
            Right = 30, Bottom = 42, Width = 78, Height = 78, Name = "Tutorial",
            Clicked = OnClickTutorial,
        });

    protected override void Enter()
    {
        timer.Show(static () => MasterLeague.LeagueLeft);
        prizes.Show(static place => MasterLeague.GetRewardInfo(place - 1), ("img_GoldChest_small", "Boosters"));
    }

    // The first time, the tutorial follows.
    void OnClickContinue() => Flow.Run(static async () =>
    {
        var isNew = !MasterLeague.HasVisitedTutorial;
        await PopupManager.Settled();
        PopupManager.CloseByName(nameof(MasterLeagueNotiPopup), null, true);
        if (isNew) await MasterLeagueTutorialPopup.Ask();
    });

    public override void OnClickClose() => OnClickContinue();
    static void OnClickTutorial() => _ = MasterLeagueTutorialPopup.Ask();

    // ---- Joining ----

    /// <summary>
    /// Joins the new season. New players see the notice, the tutorial and the question for a name first. Others join at once, and
    /// are asked for a name later: a level that they win before joining counts in no season.
    /// </summary>
    public static async Task ProcessMasterLeagueJoinFlowAsync()
    {
        var joining = World.Current.Get<Joining>();
        if (joining.IsRunning) return;
        joining.IsRunning = true;
        var isNew = !MasterLeague.HasVisitedTutorial;
        try
        {
            if (MasterLeague.DisjoinIfAnyUnsolvedLevelRemains()) return;
            await Settled(isNew);
            if (!LevelPage.IsCurrent || !MasterLeague.NeedJoin) return;
            if (isNew)
            {
                await Ask();
                // The notice leads to the tutorial by itself.
                await Wait.Until(static () => MasterLeague.HasVisitedTutorial || !LevelPage.IsCurrent);
                await Settled(isNew);
                await ChangeNamePopup.AskNameless();
                await Settled(isNew);
            }
            // A level that was begun meanwhile belongs to the old order.
            if (!LevelPage.IsCurrent || PageManager.IsChanging) return;
            MasterLeague.Join();
        }
        finally { joining.IsRunning = false; }
        if (isNew) return;
        await LobbyRest.Come();
        await ChangeNamePopup.AskNameless();
    }

    // Waits until no popup is open. For players who know the league only two popups matter, so that their next level already counts.
    static Task Settled(bool isNew) => Wait.Until(() => isNew
        ? LobbyRest.IsIdle || !LevelPage.IsCurrent
        : !PopupHelper.IsPopupOpen(nameof(ReadyPopup)) && !PopupHelper.IsPopupOpen(nameof(MasterLeagueBoardPopup)));

    sealed class Joining { public bool IsRunning; }

    public sealed class Step : IPopupFlow
    {
        /// <summary>The lobby doesn't wait for the league, which shows its popups when it's ready.</summary>
        public Task<FlowResult> OnLevelPageEnter()
        {
            if (!MasterLeague.IsInitialized)
            {
                if (DataManager.PlayedMaxLevel >= DataManager.PlayableMaxLevel - 1) _ = MasterLeague.InitAsync();
                return Task.FromResult(FlowResult.WorkNothing);
            }
            if (MasterLeague.NeedJoin)
            {
                Flow.Run(ProcessMasterLeagueJoinFlowAsync);
                return Task.FromResult(FlowResult.StopFlow);
            }
            MasterLeague.CheckLeagueInfo();
            return Task.FromResult(FlowResult.WorkNothing);
        }

        public bool ComesBeforeNext(LevelPage.Parameter won) => MasterLeague.NeedJoin;
    }
}

/// <summary>How the league works.</summary>
public sealed class MasterLeagueTutorialPopup() : RulesPopup<MasterLeagueTutorialPopup>("How to play",
    ("icon-league", "New order", "Old levels come back, in a new order each season."),
    ("tab-rank", "Win trophies", "Each win brings one. You have two weeks to beat 29 others."),
    ("img_GoldChest_small", "Be among the first ten", "The first three win coins, the next seven boosters."))
{
    protected override void Enter() => MasterLeague.HasVisitedTutorial = true;
}

/// <summary>Shown to players who have cleared every level, if they can't reach the league.</summary>
public sealed class MasterLeagueCheckNetworkPopup : Popup<MasterLeagueCheckNetworkPopup>
{
    public override SceneObject Tree() => Page(500, 440, new Ribbon("Master League"), true,
        new Image("icon-globe") { Top = 66, Width = 104, Height = 104, TakesTouch = false },
        new Label(
            "You've cleared every level!\nPlease check your network:\nthe Master League waits for you there.",
            TextStyle.Heading.At(25))
        {
            Top = 186, Width = 460, Height = 110,
        },
        new Button("OK") { Bottom = 32, Width = 240, Height = 96, Name = "OK", Clicked = OnClickClose });

    public sealed class Step : IPopupFlow
    {
        public Task<FlowResult> OnLevelPageEnter() => Task.FromResult(FlowResult.WorkNothing);

        /// <summary>Shown after a level, as long as the player hasn't won any in the league.</summary>
        public async Task<FlowResult> OnLevelPageContinue(LevelPage.Parameter parameter)
        {
            if (!MasterData.IsMaster || MasterLeague.IsJoined || Reachability.Current.IsReachable || MasterData.LevelIndex > 0)
                return FlowResult.WorkNothing;
            await Ask();
            return FlowResult.GoToNext;
        }
    }
}
