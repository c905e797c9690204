/*
 * Tells the player about the team chest when they enter the lobby. Step hands over to
 * ShowVantleChestPopup, which checks that a chest is running, hasn't been announced yet and may
 * interrupt the player now. A player with a team then gets VantleChestPopup; one without gets the
 * invitation built here, whose answer decides whether the flow stops at the team tab. The id of
 * the announced chest is kept in the configuration. A second popup explains the rules.
 */
using Glintmoor.Engine;
using Glintmoor.Engine.Ui;
using Glintmoor.Game.Data;
using Glintmoor.Game.Events.Daily;

namespace Glintmoor.Game.Teams.Events.Chest;

/// <summary>Invites a player without a team. The answer is whether they want to find one.</summary>
public sealed class VantleChestTutorialPopup : Popup<VantleChestTutorialPopup, bool>
{
    const string EnterPopupSeasonKey = "VantleChestPopupSeasonKey";

    // Seconds that the lobby's greetings wait for the service.
    const double Patience = 2;

    readonly Button joinBtn = new("Find a team") { Bottom = 32, Width = 340, Height = 104, TextSize = 42, Name = "FindTeam" };

    static VantleChestManager manager => VantleChestManager.Instance;
    static Vantle.TeamDBController teams => Vantle.TeamDBController.Instance;

    protected override MasterOverlay.OverlayMode? TopBar => MasterOverlay.OverlayMode.Hide;

    /// <summary>The last chest that the lobby has announced.</summary>
    public static string VantleChestPopupSeasonId
    {
        get => DataManager.Config.Get(EnterPopupSeasonKey, "");
        set => DataManager.Config.Set(EnterPopupSeasonKey, value);
    }

    public override SceneObject Tree()
    {
        joinBtn.Clicked = () => Answer(true);
        return Page(510, 680, new Ribbon("Team Chest"), true,
            new PageRays(top: -90),
            new Image("img_chest_green_close") { Left = 34, Top = 190, Width = 146, Height = 146, TakesTouch = false },
            new Image("img_chest_blue_close") { Right = 34, Top = 190, Width = 146, Height = 146, TakesTouch = false },
            new Image("img_trophy_big_4") { Top = 52, Width = 214, Height = 214, TakesTouch = false },
            new Image("img_chest_pink_open") { Top = 206, Width = 182, Height = 182, TakesTouch = false },
            new Label("Friends fill it faster!\nJoin a team, win trophies,\nand open three boxes together.", TextStyle.Heading.At(26))
            {
                Top = 404, Width = 460, Height = 110,
            },
            joinBtn);
    }

    /// <summary>
    /// Closing counts as a "no", so the awaiting flow gets an answer and goes on.
    /// </summary>
    public override void OnClickClose() => Answer(false);

    /// <summary>Each new chest is announced once.</summary>
    public sealed class Step : IPopupFlow
    {
        public Task<FlowResult> OnLevelPageEnter() => ShowVantleChestPopup();
    }

    static async Task<FlowResult> ShowVantleChestPopup()
    {
        if (!VantleChestManager.IsUnlockedLevel || !teams.IsOpen || string.IsNullOrWhiteSpace(Account.TorvaneHelper.SessionKey))
            return FlowResult.WorkNothing;
        // This is asked again after the wait, because the manager and the team data may have
        // changed by then.
        static bool IsRunning() => teams.IsKnown && manager.State.HasData && !manager.IsOver;
        // Waits for whichever ends first. If the two seconds run out, Look isn't cancelled and may
        // still refresh the state for a later visit.
        if (!IsRunning()) await Task.WhenAny(Look(), Wait.Seconds(Patience));
        if (!IsRunning() || manager.State.EventId == VantleChestPopupSeasonId) return FlowResult.WorkNothing;
        // The order matters: Take is reached only when the lobby is idle, so a busy lobby doesn't
        // use up the greeting.
        if (!LobbyRest.IsIdle || !DailyGreeting.Take()) return FlowResult.WorkNothing;
        // Stored before the popup opens, so the chest counts as announced whatever the player
        // answers. IsRunning has made sure that the id isn't blank.
        VantleChestPopupSeasonId = manager.State.EventId!;
        if (teams.HasTeam) await VantleChestPopup.Ask();
        else if (await Ask())
        {
            // The player may have left the level page while the popup was open; then there's no
            // tab to switch, but the flow still stops.
            if (LevelPage.IsCurrent) LevelPage.coreFlowPage?.OnClickTab(CoreFlowPageType.Team);
            return FlowResult.StopFlow;
        }
        return FlowResult.GoToNext;

        static async Task Look()
        {
            // Whether the player has a team must be known first, since IsRunning needs it too. The
            // refresh is left out when the state already shows a running chest.
            await Wait.Until(static () => teams.IsKnown);
            if (!manager.State.HasData || manager.IsOver) await manager.RefreshAsync();
        }
    }
}

/// <summary>How the chest works.</summary>
public sealed class VantleChestInfoPopup() : PictureRulesPopup<VantleChestInfoPopup>("How it works",
    (Picture("tab-rank"), "Each win brings a trophy, hard levels two or three."),
    (Picture("tab-team"), "All that your team wins fills the chest."),
    (Picture("img_chest_pink_open"), "Whoever has helped may open the boxes."),
    (Picture("rank1_medal"), "Whoever helps most wins more when it's full."));
