/*
 * Connects the lobby's page events to a `TeamTab`, which does the actual display. `Make` attaches
 * the page to the tab's tree, and `Init` hands over the level data. The team socket is connected
 * in `OnEnter` and disconnected in `OnExit`.
 */
using Glintmoor.Engine;
using Glintmoor.Engine.Ui;
using Glintmoor.Game.Analytics;

namespace Glintmoor.Game.Teams.Service.Screens;

/// <summary>The lobby's tab for the player's team.</summary>
public sealed class TeamFlowPage : Component, ICoreFlowPage
{
    readonly TeamTab teamTab = new();
    VantleCustom? vantleCustom;

    public CoreFlowPageType PageType => CoreFlowPageType.Team;

    public static Element Make()
    {
        var page = new TeamFlowPage();
        return page.teamTab.Tree().With(page);
    }

    public void Init(CoreFlowPages coreFlowPages) => teamTab.Init(vantleCustom = new VantleCustom { Level = VantleCustom.ClearedLevels });

    public void OnEnter()
    {
        ConnectionStepLogHelper.SendEnterTeam();
        // Not awaited, so the tab appears without waiting for the connection, and a failure in the
        // task isn't observed here.
        _ = TeamDBController.Instance.ManuallyConnectSocketAsync();
        UpdateScore(VantleCustom.ClearedLevels, -1);
        teamTab.Refresh();
        teamTab.Arrive();
    }

    public void OnExit() => _ = TeamDBController.Instance.ManuallyDisconnectSocketAsync();
    public void UpdateScore(int level, int crown) => teamTab.UpdateScore(level, crown);
}
