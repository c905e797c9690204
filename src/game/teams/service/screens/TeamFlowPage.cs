using Glintmoor.Engine;
using Glintmoor.Engine.Ui;
using Glintmoor.Game.Analytics;

namespace Glintmoor.Game.Teams.Service.Screens;

/// The lobby's tab for the player's team.
public sealed class TeamFlowPage : Component, ICoreFlowPage
{
    /// The lobby rests by then.
    const double BuildsAfter = 1;
    TeamTab? built;

    public CoreFlowPageType PageType => CoreFlowPageType.Team;

    public static Element Make() => new Element { Name = "Teams" }.With(new TeamFlowPage());

    /// The largest tab of the lobby keeps nobody waiting: it's made when it's looked at, or a moment later.
    TeamTab teamTab
    {
        get
        {
            if (built != null) return built;
            built = new TeamTab();
            var tree = built.Tree();
            tree.Stretch = true;
            Object.Add(tree);
            built.Init(new VantleCustom { Level = VantleCustom.ClearedLevels });
            return built;
        }
    }

    public void Init(CoreFlowPages coreFlowPages) => Flow.Run(this, async () =>
    {
        await Wait.Seconds(BuildsAfter);
        _ = teamTab;
    });

    public void OnEnter()
    {
        ConnectionStepLogHelper.SendEnterTeam();
        _ = TeamDBController.Instance.ManuallyConnectSocketAsync();
        UpdateScore(VantleCustom.ClearedLevels, -1);
        teamTab.Refresh();
        teamTab.Arrive();
    }

    public void OnExit() => _ = TeamDBController.Instance.ManuallyDisconnectSocketAsync();
    public void UpdateScore(int level, int crown) => teamTab.UpdateScore(level, crown);
}
