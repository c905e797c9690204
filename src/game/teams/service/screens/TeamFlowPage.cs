using Glintmoor.Engine;
using Glintmoor.Engine.Ui;
using Glintmoor.Game.Analytics;

namespace Glintmoor.Game.Teams.Service.Screens;

/// The lobby's tab for the player's team.
public sealed class TeamFlowPage : Component, ICoreFlowPage
{
    readonly TeamTab teamTab = new();
    VantleCustom? vantleCustom;
    CoreFlowPages? tabs;

    static TeamDBController teams => TeamDBController.Instance;
    static bool Leads => teams.Me?.Rank >= MemberRank.CoLeader;

    /// Somebody waits for an answer that only a leader can give.
    public bool WantsAttention => Leads && teams.Chats.Exists(static c => c.Type == ChatType.JoinRequest);

    public CoreFlowPageType PageType => CoreFlowPageType.Team;

    public static Element Make()
    {
        var page = new TeamFlowPage();
        return page.teamTab.Tree().With(page);
    }

    public void Init(CoreFlowPages coreFlowPages)
    {
        // The lobby says it at each visit.
        if (tabs == null)
        {
            TeamDBController.OnMyDataValueChanged.AddListener(Listen);
            TeamDBController.OnMyChatValueChanged.AddListener(ShowNotice);
        }
        tabs = coreFlowPages;
        teamTab.Init(vantleCustom = new VantleCustom { Level = VantleCustom.ClearedLevels });
    }

    protected override void OnDestroy()
    {
        TeamDBController.OnMyDataValueChanged.RemoveListener(Listen);
        TeamDBController.OnMyChatValueChanged.RemoveListener(ShowNotice);
    }

    /// Who leads a closed team hears of those who knock, also before he has opened this page.
    void Listen(User user, Team team)
    {
        if (Leads && team.IsClosed) _ = teams.ManuallyConnectSocketAsync();
        tabs!.ShowNotices();
    }

    void ShowNotice(List<ChatMessage> chats) => tabs!.ShowNotices();

    public void OnEnter()
    {
        ConnectionStepLogHelper.SendEnterTeam();
        _ = teams.ManuallyConnectSocketAsync();
        UpdateScore(VantleCustom.ClearedLevels, -1);
        teamTab.Refresh();
        teamTab.Arrive();
    }

    public void OnExit() => _ = teams.ManuallyDisconnectSocketAsync();
    public void UpdateScore(int level, int crown) => teamTab.UpdateScore(level, crown);
}
