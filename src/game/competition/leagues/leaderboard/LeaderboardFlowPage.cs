/*
 * Shows the leaderboards in a lobby tab and keeps them up to date. The page makes a
 * `LeaderboardRoot` when the tab first appears, refreshes it on entering and abandons its board on
 * leaving. The root remembers the chosen group and subgroup, and button clicks, changes to the
 * player's data and retries all end in `Refresh`, which has the `LeaderboardHandler` redraw that
 * choice. The handler reports its state back through `OnChangeLeaderboardState`, which switches
 * the spinner and the notice and sets the time of the next retry.
 */
using System.Numerics;
using Glintmoor.Engine;
using Glintmoor.Engine.Ui;
using Glintmoor.Game.Account;
using Glintmoor.Game.Analytics;
using Glintmoor.Game.Competition.Leagues.Leaderboard.Talmor;
using Glintmoor.Game.Teams.Service;
using Glintmoor.Game.Teams.Service.Screens;
using HoverBubble = Glintmoor.Game.Competition.Leagues.Leaderboard.Talmor.HoverBubble;

namespace Glintmoor.Game.Competition.Leagues.Leaderboard;

/// <summary>The lobby's tab with the leaderboards. Its content is only made when it first comes into sight.</summary>
public sealed class LeaderboardFlowPage : Component, ICoreFlowPage
{
    LeaderboardRoot? root;

    public CoreFlowPageType PageType => CoreFlowPageType.Leaderboard;

    public static Element Make() => new Element { Name = "RanksPage" }.With(new LeaderboardFlowPage());

    public void Init(CoreFlowPages coreFlowPages) { }

    public void OnAppear()
    {
        // `OnEnter` comes through here as well, so a second call must keep the existing content.
        if (root != null) return;
        root = new LeaderboardRoot();
        // The tree has to be made before `Init` and `Refresh`: `Tree` sets `list`, which
        // `ChangeLeaderboard` moves.
        Object.Add(root.Tree());
        root.Init();
    }

    public void OnEnter()
    {
        OnAppear();
        ConnectionStepLogHelper.SendEnterLeaderboard();
        // Hands over the running upload as `news` without awaiting it here, so entering the tab
        // doesn't wait for the service.
        root!.Refresh(LeaderboardDataHelper.UploadPlayerData());
    }

    /// <summary>
    /// The page can be left before its content was made, and then there is nothing to abandon.
    /// </summary>
    public void OnExit() => root?.Abandon();
}

/// <summary>The tab's content: buttons to choose a board, the board itself, and a notice without a connection.</summary>
public sealed class LeaderboardRoot : Component, ILeaderboardGroupButtonListener, ILeaderboardItemClickListener, ILeaderboardStateListener
{
    /// <summary>
    /// In seconds, counted on the clock's real time.
    /// </summary>
    const double RetryTime = 4;
    const float ListTop = 234, FriendsTop = 154;

    readonly LeaderboardGroupButtonHandler groupBtnHandler = new(SupportGroupTypes);
    readonly HoverBubble showTeamBubble = new();
    readonly LeaderboardHandler leaderboard;
    readonly Image loading = new Image("spinner") { Y = -60, Width = 84, Height = 84, TakesTouch = false, Active = false }
        .With(new ShineRotate { zSpeed = -300 });
    readonly Element disconnected = TeamTab.Notice("There's no connection", "The ranks open as soon as it's back.", GlintMood.Worried);
    readonly Engine.Ui.Plane edge = new() { Left = 21, Right = 21, Top = ListTop - 4, Height = 3, Tint = "#eac894", TakesTouch = false };
    Element list = null!;
    Group currentGroup = Group.Players;
    SubGroup currentSubGroup = SubGroup.Local;
    (string Name, string Team, int Badge) player;
    /// <summary>
    /// The real time from which `OnUpdate` may try again. It only matters while the board is
    /// disconnected.
    /// </summary>
    double nextTry;

    public LeaderboardRoot()
    {
        leaderboard = new(this);
        disconnected.Active = false;
        showTeamBubble.OnClickBubble = OnClickShowTeamBubble;
    }

    /// <summary>Friends are found among players who have signed in, which only developers can do, with "--sign-in".</summary>
    public static Group[] SupportGroupTypes =>
        LaunchArguments.Has("sign-in") ? [Group.Players, Group.Team, Group.Friends] : [Group.Players, Group.Team];

    public Element Tree()
    {
        list = leaderboard.Tree();
        (list.Top, list.Bottom) = (ListTop, 24);
        return new Element
        {
            Left = 4, Top = 92, Width = 632, Height = 924,
            Children =
            [
                new Image("page-panel") { Left = -4, Right = -4, Top = -4, Bottom = -10 },
                list,
                edge,
                loading,
                disconnected,
                groupBtnHandler.Tree(),
                showTeamBubble.Tree(),
            ],
        }.With(this);
    }

    public void Init() => groupBtnHandler.Init(currentGroup, currentSubGroup);
    public void Refresh(Task? news = null, bool stays = false) => leaderboard.Redraw(currentGroup, currentSubGroup, news, stays);

    /// <summary>
    /// Drops the board on show and hides the team bubble, which would otherwise stay without the
    /// line that it belongs to.
    /// </summary>
    public void Abandon()
    {
        leaderboard.Abandon();
        showTeamBubble.Hide();
    }

    public void ChangeLeaderboard(Group groupType, SubGroup subGroupType)
    {
        // Only a different choice abandons the board. A click on the button of the current one
        // just refreshes it.
        if (groupType != currentGroup || subGroupType != currentSubGroup) leaderboard.Abandon();
        (currentGroup, currentSubGroup) = (groupType, subGroupType);
        // The friends' board has no edge line, and its list starts 80 higher, at 154 instead of
        // 234.
        edge.Active = groupType != Group.Friends;
        list.Top = edge.Active ? ListTop : FriendsTop;
        Refresh();
    }

    public void OnClickGroupButton(GroupButton btn) => ChangeLeaderboard(btn.groupType, btn.defaultSubGroupType);
    public void OnClickSubGroupButton(SubGroupButton btn) => ChangeLeaderboard(currentGroup, btn.subGroupType);

    public void OnClickLeaderboardItem(TalmorItemData data, Vector2 pos)
    {
        // A player's line carries the team's name apart from their own, while in a team's line
        // `Name` is the team itself.
        var (name, badge) = data switch
        {
            TalmorPlayerItemData player => (player.TeamName, player.TeamBadgeIndex),
            TalmorTeamItemData team => (team.Name, team.TeamBadgeIndex),
            _ => (null, 0),
        };
        // A line without a team, such as a player who has joined none, opens no bubble.
        if (!string.IsNullOrWhiteSpace(data.TeamId))
            showTeamBubble.ShowWithData(pos, data.TeamId, name ?? "", ExternalFunctionsDelegate.GetTeamBadgeSprite(badge));
    }

    static void OnClickShowTeamBubble(object? data) => ExternalFunctionsDelegate.ShowTeamInfoPopup(data as string ?? "");

    /// <summary>
    /// Listens only while enabled. `OnDisable` has to remove the same method, or a disabled tab
    /// would go on uploading and refreshing.
    /// </summary>
    protected override void OnEnable() => TeamDBController.OnMyDataValueChanged.AddListener(Follow);
    protected override void OnDisable() => TeamDBController.OnMyDataValueChanged.RemoveListener(Follow);

    // Called when the player's data changes. A new name, team or badge shows on the open board at once.
    void Follow(User user, Team team)
    {
        var now = (user.Name, team.UId, team.BadgeIndex);
        // The event also comes for changes that the boards don't show. Without this check each of
        // them would cause an upload and a redraw.
        if (now == player) return;
        player = now;
        // With no board open the change is only remembered. `OnEnter` uploads the player's data
        // anyway when the tab is opened next.
        if (leaderboard.State != LeaderboardState.None) Refresh(LeaderboardDataHelper.UploadPlayerData(), stays: true);
    }

    public void OnChangeLeaderboardState(LeaderboardState state)
    {
        (loading.Active, disconnected.Active) = (state == LeaderboardState.Loading, state == LeaderboardState.Disconnected);
        // Counts from the latest change of state, so the first retry comes 4 seconds after the
        // connection was found missing, not at once.
        nextTry = World.Clock.RealTime + RetryTime;
        if (state != LeaderboardState.Loading) return;
        // Most boards arrive so soon that the spinner would only flash.
        loading.Opacity = 0;
        // Stays invisible for .15 seconds and then fades in over .2, so it is fully visible after
        // .35 seconds.
        loading.FadeTo(1, .2).SetDelay(.15);
    }

    /// <summary>Tries again while there's no connection, as no event tells when it's back.</summary>
    protected override void OnUpdate()
    {
        if (leaderboard.State != LeaderboardState.Disconnected || World.Clock.RealTime < nextTry) return;
        // Moved on before the attempt, as `OnUpdate` runs again and again and would otherwise
        // start another attempt on its next run if the state is still `Disconnected`.
        nextTry = World.Clock.RealTime + RetryTime;
        TorvaneHelper.LogInAgain();
        Refresh(LeaderboardDataHelper.UploadPlayerData());
    }
}
