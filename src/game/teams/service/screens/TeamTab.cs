/*
 * Runs the team page, which shows one of four views: locked, no connection, the ways to a team, or
 * the player's own team. Tree builds them all hidden and must run before Init, which sets up the
 * team data and calls Show for the first time. From then on, data and connection events as well as
 * OnUpdate lead back to Show, which compares the Wanted view with the present one and switches if
 * they differ. Without a team, OnClickTab moves between the join, search and create tabs.
 * VantleLockedUI and MyTeamUI fill the locked view and the head of the team view.
 */
using Glintmoor.Engine;
using Glintmoor.Engine.Ui;
using Glintmoor.Game.Account;

namespace Glintmoor.Game.Teams.Service.Screens;

/// <summary>The page of teams. It's locked for beginners, shows a notice without a connection, and else the ways to a team or the player's own.</summary>
public sealed class TeamTab : Component, ITeamTopNodeListener
{
    public enum TabIndex { Join, Search, Create }

    /// <summary>
    /// None is the state before the first Show. Wanted doesn't return it, so that first call is
    /// sure to switch a view on.
    /// </summary>
    enum View { None, Locked, NoConnection, Solo, Group }

    const float Foot = 20, Inner = 22;

    readonly TeamTopNodeHandler topNodeHandler = new();
    readonly TeamListUI joinUI = new();
    readonly TeamSearchUI searchUI = new();
    readonly TeamCreateUI createUI = new();
    readonly MyTeamUI myTeamUI = new();
    readonly TeamChatUI chatUI = new();
    readonly Label description = new("", TextStyle.BodyOnDark.At(22)) { Left = 170, Top = 88, Height = 30, Align = Align.Start };
    readonly Label heading = new("Teams", TextStyle.Title.At(44)) { Left = 168, Height = 54, Align = Align.Start };
    Element lockUI = null!, noConnection = null!, soloGO = null!, groupGO = null!, title = null!;
    View view;
    /// <summary>
    /// Team id from the last data change, empty before the first one and compared in
    /// ClosePopupsOfLostTeam.
    /// </summary>
    string shownTeamId = "";

    static TeamDBController teams => TeamDBController.Instance;
    /// <summary>
    /// Starts as Join, the enum's zero value, and is kept while other views are shown, so the
    /// player returns to the same tab.
    /// </summary>
    public TabIndex CurrentTabIndex { get; private set; }

    /// <summary>
    /// Create is the default case, so a new tab needs its own arm here or it would show the create
    /// page.
    /// </summary>
    TeamUIBase ViewOf(TabIndex tab) => tab switch { TabIndex.Join => joinUI, TabIndex.Search => searchUI, _ => createUI };

    public Element Tree()
    {
        title = new Element
        {
            Stretch = true,
            Children =
            [
                new Image("tab-team") { Left = 44, Top = 26, Width = 104, Height = 104, TakesTouch = false },
                heading, description,
            ],
        };
        lockUI = new VantleLockedUI().Tree();
        noConnection = Notice("There's no connection", "Teams open as soon as it's back.", GlintMood.Worried);
        soloGO = new Element { Left = Inner, Right = Inner, Top = 160, Bottom = Foot, Name = "Solo" };
        var top = topNodeHandler.Tree();
        top.Top = 0;
        soloGO.Add(new Plane { Left = -4, Right = -4, Top = 61, Height = 5, Tint = "#241457", TakesTouch = false });
        soloGO.Add(top);
        // Builds the tabs once and puts them on top of each other, with only the current one
        // active. They start at 76, below the dividing line, which ends at 61 + 5 = 66.
        foreach (var tab in Enum.GetValues<TabIndex>())
        {
            var tree = ViewOf(tab).Tree();
            (tree.Left, tree.Right, tree.Top, tree.Bottom, tree.Active) = (0, 0, 76, 0, tab == CurrentTabIndex);
            soloGO.Add(tree);
        }
        groupGO = new Element { Stretch = true, Name = "Group", Children = [myTeamUI.Tree(), chatUI.Tree()] };
        // Nothing is visible until Show has chosen a view, which matches the starting value None.
        foreach (var part in new[] { lockUI, noConnection, soloGO, groupGO }) part.Active = false;
        return new Element
        {
            Name = "TeamPage",
            Children =
            [
                new Element
                {
                    Left = 4, Top = 92, Width = 632, Height = 924,
                    Children =
                    [
                        new Image("page-panel") { Left = -4, Right = -4, Top = -4, Bottom = -10 },
                        title, lockUI, noConnection, soloGO, groupGO,
                    ],
                }.With(this),
            ],
        };
    }

    /// <summary>A notice for an empty page: Glint, a heading and a text.</summary>
    internal static Element Notice(string heading, string text, GlintMood mood) => new()
    {
        Left = 40, Right = 40, Top = 160, Bottom = 30,
        Children =
        [
            new Glint(200) { Y = 90, Mood = mood },
            new Label(heading, TextStyle.Heading.At(32)) { Y = -72, Width = 480 },
            new Label(text, TextStyle.Body.At(24)) { Y = -126, Width = 460, Wraps = true },
        ],
    };

    // ---- What is shown ----

    /// <summary>Called at each visit to the lobby. Only the first `vantle` of a run is used.</summary>
    public void Init(Vantle vantle)
    {
        // Comes first, since Show reads the team data to choose the view.
        teams.Initialize(vantle);
        topNodeHandler.Init();
        Describe();
        Show();
    }

    public void Refresh() => _ = teams.UpdateMyInfoAsync();
    public void UpdateScore(int level, int crown) => _ = teams.UpdateMyScoreAsync(level, crown);

    /// <summary>Called when the player opens the page. Scrolls the chat to its newest message.</summary>
    public void Arrive()
    {
        // The other views have no chat on display, so there's nothing to scroll.
        if (view == View.Group) chatUI.ShowNews();
    }

    protected override void OnEnable()
    {
        // These events are static and outlive the page. Each listener added here needs its
        // counterpart in OnDisable, or a disabled page would go on reacting.
        TeamDBController.OnConnectionChanged.AddListener(OnChangeDBConnection);
        TeamDBController.OnMyDataValueChanged.AddListener(OnChangeMyData);
        QarnChatServerConnector.KickedRequested += TellKicked;
    }

    protected override void OnDisable()
    {
        TeamDBController.OnConnectionChanged.RemoveListener(OnChangeDBConnection);
        TeamDBController.OnMyDataValueChanged.RemoveListener(OnChangeMyData);
        QarnChatServerConnector.KickedRequested -= TellKicked;
    }

    // Tells the player that they were kicked. Teammates read it in the chat.
    static void TellKicked(string userId) =>
        MessageBoxAnim.Show(teams.GetVantle().GetMemberKickedOutSystemMessage(teams.MyData.Name, teams.TeamData.Name));

    void OnChangeDBConnection(bool connected) => Show();

    void OnChangeMyData(User user, Team team)
    {
        // Popups are dealt with first, then the view, and the tab last, since the check for Solo
        // needs the view that Show has just set. An open tab is redrawn even when the view stays
        // the same, because the data behind it has changed.
        ClosePopupsOfLostTeam(team.UId);
        Show();
        if (view == View.Solo) ViewOf(CurrentTabIndex).Redraw();
    }

    /// <summary>
    /// The first matching case wins, so the order matters. A locked player sees the lock even when
    /// offline, and HasTeam is asked only once the data is valid and known.
    /// </summary>
    View Wanted => !teams.IsOpen ? View.Locked
        : !teams.IsTeamDBValid || !teams.IsKnown ? View.NoConnection
        : teams.HasTeam ? View.Group
        : View.Solo;

    void Show()
    {
        var next = Wanted;
        // Makes repeated calls cheap and harmless to the display: without it, each event would
        // activate the tab again and restart the notice's fade.
        if (next == view) return;
        view = next;
        lockUI.Active = next == View.Locked;
        noConnection.Active = next == View.NoConnection;
        soloGO.Active = next == View.Solo;
        groupGO.Active = next == View.Group;
        title.Active = next != View.Group;
        // Most answers come so soon that the notice would only flash.
        noConnection.Opacity = 0;
        // Fully visible after .7 + .3 = 1. If the data arrives earlier, the next Show hides the
        // notice before it's noticed.
        if (next == View.NoConnection) noConnection.FadeTo(1, .3).SetDelay(.7);
        if (next != View.Solo) return;
        // Needed even if the tab hasn't changed, because its page has to start up again when the
        // view returns to Solo. The tab row is then set to match.
        ViewOf(CurrentTabIndex).Activate();
        topNodeHandler.SetCurrentTab(CurrentTabIndex);
    }

    /// <summary>Shows the right view when account or network come back, since no event tells it.</summary>
    protected override void OnUpdate()
    {
        // The lock isn't watched here; Init and the events call Show, which lifts it.
        if (view == View.Locked) return;
        // True when display and data disagree: the account is known but the notice still shows, or
        // it's unknown and another view shows. If both agree, nothing happens.
        if (teams.IsTeamDBValid && teams.IsKnown == (view == View.NoConnection)) Show();
        else if (!teams.IsTeamDBValid && view != View.NoConnection) Show();
        // The network is back but the notice remains, so the login is what's missing. It's renewed
        // only while the player is on the team page.
        if (view == View.NoConnection && teams.IsConnected && LevelPage.coreFlowPage?.Current == CoreFlowPageType.Team)
            TorvaneHelper.LogInAgain();
    }

    // Closes the popups of a team that the player has lost, for example when they were kicked while editing it.
    void ClosePopupsOfLostTeam(string teamId)
    {
        // The old id is kept aside before the new one is stored. From "" to "A" nothing closes, as
        // no team was lost; "A" to "A" is a plain update; "A" to "B" or to "" closes the popups.
        var lost = shownTeamId;
        shownTeamId = teamId;
        if (lost.Length == 0 || lost == teamId) return;
        Flow.Run(static async () =>
        {
            // Closed one after another, each checked just before its turn, as closing takes time
            // and the player may have closed the next one already.
            string[] popups = [nameof(CommonTwoButtonPopup), nameof(SelectBadgePopup), nameof(TeamEditPopup), nameof(TeamInfoPopup)];
            foreach (var name in popups)
                if (PopupHelper.IsPopupOpen(name)) await PopupUtility.Close(name, null);
        });
    }

    // ---- Three ways to a team ----

    public void OnClickTab(TabIndex tabIndex)
    {
        // A click on the current tab refreshes its page instead of switching.
        if (tabIndex == CurrentTabIndex)
        {
            ViewOf(tabIndex).Redraw();
            return;
        }
        // Must happen before CurrentTabIndex changes, since that index is what finds the page to
        // leave.
        ViewOf(CurrentTabIndex).Deactivate();
        CurrentTabIndex = tabIndex;
        Describe();
        ViewOf(tabIndex).Activate();
    }

    void Describe()
    {
        description.Text = CurrentTabIndex switch
        {
            TabIndex.Create => "Create and lead your own team!",
            TabIndex.Search => "",
            _ => "Join a team and enjoy Glintmoor!",
        };
        // With a description the heading ends at 34 + 54 = 88, right where the description starts.
        // Without one, as in Search, it moves down to 52, and its middle at 79 is about level with
        // that of the badge, 26 + 52 = 78.
        heading.Top = description.Text.Length > 0 ? 34 : 52;
    }
}

/// <summary>What the page shows to players who haven't come far enough.</summary>
public sealed class VantleLockedUI : Component
{
    /// <summary>
    /// Caught by Into in Tree, so Tree must run before the component is enabled.
    /// </summary>
    Label unLockText = null!;

    public Element Tree()
    {
        // The text of the notice stays empty, because the plate with the lock takes its place.
        var tree = TeamTab.Notice("Together it's more fun", "", GlintMood.Happy);
        tree.Add(new Row
        {
            Y = -140, Height = 64, Spacing = 10, Padding = new(24, 0, 28, 4),
            Children =
            [
                new Image("name-plate") { Stretch = true, IgnoresLayout = true, TakesTouch = false },
                new Image("lock") { Width = 40, Height = 40, TakesTouch = false },
                new Label("", TextStyle.Label.At(25)).Into(out unLockText),
            ],
        });
        return tree.With(this);
    }

    /// <summary>
    /// Read each time the view appears, so the text follows the player's present state.
    /// </summary>
    protected override void OnEnable() => unLockText.Text = TeamDBController.Instance.GetUnlockText();
}

/// <summary>The upper part of the page for the player's own team: badge, name and numbers.</summary>
public sealed class MyTeamUI : TeamUIBase
{
    /// <summary>
    /// Created in Tree along with the labels it fills; OnEnable relies on it.
    /// </summary>
    TeamInfoHolder teamInfoHolder = null!;

    public override Element Tree()
    {
        var badge = new Image { Left = 29, Top = 20, Width = 118, Height = 118, TakesTouch = false };
        var name = new Label("", TextStyle.Title.At(36))
        {
            Left = 161, Width = 370, Top = 36, Height = 48, Align = Align.Start, ReadsTags = false,
        };
        var (members, score) = (new Label("", TextStyle.Number.At(22)), new Label("", TextStyle.Number.At(22)));
        var info = new IconButton("icon-info", 64) { Right = 28, Top = 54, Name = "TeamInfo", Sound = "vantle_button_click" };
        return new Element
        {
            Left = 0, Right = 0, Top = 0, Height = 160,
            Children =
            [
                badge, name, info,
                new Row
                {
                    Left = 161, Top = 92, Height = 36, Spacing = 6,
                    Children = [Icon("icon-users"), members, new Element { Width = 14 }, Icon("icon-map"), score],
                },
            ],
        }.With(this, teamInfoHolder = new TeamInfoHolder
        {
            badgeImage = badge,
            teamNameText = name,
            memberCountText = members,
            teamScoreText = score,
            infoButton = info,
        });
    }

    internal static Image Icon(string name) => new(name) { Width = 34, Height = 34, TakesTouch = false };

    protected override void OnEnable()
    {
        // Changes made while the view was off weren't heard, so the present team is also written
        // at once.
        TeamDBController.OnMyDataValueChanged.AddListener(Follow);
        teamInfoHolder.Setup(teams.TeamData);
    }

    protected override void OnDisable() => TeamDBController.OnMyDataValueChanged.RemoveListener(Follow);

    void Follow(User user, Team team) => teamInfoHolder.Setup(team);
    /// <summary>
    /// This view loads nothing and has no list, so there's nothing to stop or clear.
    /// </summary>
    public override void Abandon() { }
}
