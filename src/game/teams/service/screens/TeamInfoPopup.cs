/*
 * Shows a team that was loaded beforehand, and lets the player join, leave or edit it or manage
 * its members. `OpenPopup` loads the team, `Enter` takes it from the parameter, and `UpdatePopup`
 * then derives the buttons, texts and list from `teamInfo` and the player's data. Actions end by
 * closing the popup with a `JOIN_TYPE` or by refreshing. A click on a `TeamMemberListItem` goes up
 * to the popup, which opens the leader's menu, and the menu's buttons share `Ask`.
 */
using System.Numerics;
using Glintmoor.Engine;
using Glintmoor.Engine.Ui;

namespace Glintmoor.Game.Teams.Service.Screens;

/// <summary>
/// Implemented by an ancestor of the member rows, since a row looks for it up its chain of parents.
/// </summary>
public interface ITeamMemberClickListener
{
    void OnClickTeamMember(TeamMember member, Vector2 clickPos);
}

/// <summary>One team with its members, and what the player can do there.</summary>
public sealed class TeamInfoPopup : BasePopupHandler, ITeamMemberClickListener
{
    /// <summary>
    /// The answer with which the popup closes after an action: `JOIN` for joined, `PENDING` for a
    /// request that awaits a decision, `NONE` for having left.
    /// </summary>
    public enum JOIN_TYPE { NONE, PENDING, JOIN }

    /// <summary>
    /// `zone` says where the popup was opened from, and is passed on to `JoinTeamAsync`.
    /// </summary>
    public new sealed record Param(Team teamInfo, string zone);

    /// <summary>
    /// `Words` is the extra distance by which the member list and its heading move down when there
    /// is a description.
    /// </summary>
    const float Wide = 576, High = 960, Words = 78;

    readonly PooledList<TeamMemberListItem> tableView;
    readonly Button joinBtn = new("Join") { Bottom = 26, Width = 300, Height = 92, TextSize = 40, Name = "Join" };
    readonly Button leaveButton = new("Leave", ButtonStyle.Danger) { Width = 200, Height = 78, TextSize = 31, Name = "Leave" };
    readonly Button editBtn = new("Edit", ButtonStyle.Secondary, "icon-edit") { Width = 200, Height = 78, TextSize = 31, Name = "Edit" };
    readonly Row doorNote = new()
    {
        Bottom = 122, Height = 34, Spacing = 8,
        Children =
        [
            new Image("icon-lock") { Width = 28, Height = 28, TakesTouch = false },
            new Label("You ask, and the leader decides", TextStyle.Body.At(21)),
        ],
    };
    readonly Engine.Ui.Plane edge = new() { Left = 14, Right = 14, Height = 3, Tint = "#eac894", TakesTouch = false };
    readonly Row memberBtnGroup;
    readonly Row leastLevel = new() { Spacing = 6 };
    readonly Label membersTitle = new("Members", TextStyle.Heading.At(22)) { Left = 38, Height = 30, Align = Align.Start };
    readonly Label teamIdText = new("", TextStyle.Body.At(20));

    // Copies the team's id, by which friends can find the player's team.
    readonly Button teamIdBtn;
    /// <summary>
    /// Null until `Tree` has run. The button that uses it is made earlier, in the constructor, but
    /// its lambda reads the field only at the click.
    /// </summary>
    TeamInfoHolder teamInfoHolder = null!;
    HoverBubble leaderMenu = null!;
    /// <summary>
    /// `teamId` stays empty until `Enter`, and `Follow` relies on that to ignore events that arrive
    /// before there is a team.
    /// </summary>
    string teamId = "", whereOpen = "";
    Team teamInfo = new();
    /// <summary>
    /// In display order. Rows look up their member here by index, so the list must be replaced
    /// before `tableView` is shown again.
    /// </summary>
    List<TeamMember> members = [];

    static TeamDBController teams => TeamDBController.Instance;
    protected override MasterOverlay.OverlayMode? TopBar => MasterOverlay.OverlayMode.Hide;

    public TeamInfoPopup()
    {
        // Made in the constructor because the row callback uses the instance's `members`, which a
        // field initializer can't do. The callback reads the field anew for each row and so sees a
        // replaced list.
        tableView = new("Vantle_TeamMemberListItem", new(560, TeamMemberListItem.Height), (row, i) => row.SetData(i, members[i]))
        {
            Left = 30, Right = 30, spacing = new(0, 5), Name = "Members",
        };
        memberBtnGroup = new Row { Bottom = 32, Height = 78, Spacing = 18, Children = [leaveButton, editBtn] };
        teamIdBtn = new Button(new Row { Height = 30, Spacing = 8, Children = [new Label("Team ID", TextStyle.Body.At(18)), teamIdText] })
        {
            Right = 38, Width = 220, Height = 36, Name = "TeamId",
            Clicked = () => teamInfoHolder.OnClickUID(),
        };
        joinBtn.Clicked = () => Flow.Run(OnClickJoin);
        leaveButton.Clicked = () => Flow.Run(OnClickLeave);
        editBtn.Clicked = () => Flow.Run(OnClickEdit);
    }

    /// <summary>Loads the team and then opens the popup. `onClose` gets what it was closed with.</summary>
    public static void OpenPopup(string teamId, string whereOpen, Action<object?>? onClose = null) => Flow.Run(async () =>
    {
        // The popup opens only once the team is there, so `Enter` can rely on a complete
        // parameter.
        var (error, team) = await Loading.While(() => teams.GetTeamInfoAsync(teamId, false));
        if (error != DBErrorCode.None)
        {
            // The error's own name is shown only with cheats enabled, and not for
            // `TransactionFail`. Other players get the general message. `onClose` isn't called on
            // this path.
            MessageBoxAnim.Show(Profile.IsEnableCheat && error != DBErrorCode.TransactionFail ? error.ToString() : MessageBoxAnim.Unstable);
            return;
        }
        var result = await PopupUtility.ShowAsync(nameof(TeamInfoPopup), new Param(team, whereOpen));
        onClose?.Invoke(result);
    });

    public override SceneObject Tree()
    {
        var badge = new Image { Left = 34, Top = 62, Width = 128, Height = 128, TakesTouch = false };
        // Tags are switched off in the labels for texts that players write, such as team names,
        // descriptions and member names, so that these aren't read as markup.
        var name = new Label("", TextStyle.Heading.At(34))
        {
            Left = 180, Right = 34, Top = 60, Height = 46, Align = Align.Start, ReadsTags = false,
        };
        var description = new Label("", TextStyle.Body.At(20) with { Leading = 1.15f })
        {
            Left = 34, Right = 34, Top = 200, Height = 72, Wraps = true, ReadsTags = false,
        };
        Label count = Fact(), score = Fact(), level = Fact(), type = Fact();
        var tree = Page(Wide, High, new Ribbon("Team"), true, badge, name,
            new Row
            {
                Left = 178, Top = 108, Height = 36, Spacing = 6,
                Children = [MyTeamUI.Icon("icon-users"), count, new Element { Width = 16 }, MyTeamUI.Icon("icon-map"), score],
            },
            new Row
            {
                Left = 180, Top = 150, Height = 32, Spacing = 6,
                Children = [type, leastLevel.Holding(new Label("· required level", TextStyle.Body.At(20)), level)],
            },
            description, membersTitle, teamIdBtn, tableView, edge, doorNote, joinBtn, memberBtnGroup);
        // `infoButton` is left out, as it would open this same popup.
        teamInfoHolder = new TeamInfoHolder
        {
            badgeImage = badge,
            teamNameText = name,
            descriptionText = description,
            memberCountText = count,
            teamScoreText = score,
            reqLevelText = level,
            teamTypeText = type,
            teamIdText = teamIdText,
        };
        // The menu has its own canvas in the popup layer, so it is added to the finished tree and
        // not placed among the page's children.
        leaderMenu = Menu(out var menu);
        tree.Add(menu);
        return tree.With(teamInfoHolder);
    }

    static Label Fact() => new("", TextStyle.Heading.At(21));

    HoverBubble Menu(out SceneObject tree)
    {
        // The action is run through `Flow.Run` at the click, and it finds its member in
        // `leaderMenu.Data`, so the buttons needn't be made anew for each member.
        Button Do(string text, ButtonStyle style, string name, Func<Task> action) => new(text, style)
        {
            Width = 230, Height = 62, TextSize = 23, Name = name, Sound = "vantle_button_click",
            Clicked = () => Flow.Run(action),
        };
        var kick = Do("Kick", ButtonStyle.Danger, "Kick", OnClickKick);
        var promote = Do("Make co-leader", ButtonStyle.Secondary, "MakeCoLeader", OnClickMakeCoLeader);
        var demote = Do("Demote", ButtonStyle.Secondary, "Demote", OnClickDemoteCoLeader);
        var name = new Label("", TextStyle.Heading.At(24)) { Width = 230, Height = 34, ReadsTags = false };
        var root = new Column
        {
            Spacing = 8, Padding = new(22, 20, 22, 26), TakesTouch = true, Name = "MemberMenu",
            Children = [new Image("bubble") { Stretch = true, IgnoresLayout = true, TakesTouch = false }, name, promote, demote, kick],
        };
        // Starts inactive and appears only when `OnClickTeamMember` shows the bubble.
        var canvas = new Canvas { Layer = SortingLayer.Popup, Active = false, Children = [root] };
        var bubble = new HoverBubble
        {
            scaleRoot = root,
            memberName = name,
            kick = kick,
            makeCoLeader = promote,
            demoteCoLeader = demote,
            canvas = canvas,
        };
        tree = canvas.With(bubble);
        return bubble;
    }

    protected override void Enter()
    {
        var asked = (Param)base.Param!;
        (teamInfo, teamId, whereOpen) = (asked.teamInfo, asked.teamInfo.UId, asked.zone);
        // A newly opened team starts at the top of the list. Later refreshes leave out `fromTop`,
        // so the player isn't thrown back while scrolling.
        UpdatePopup(fromTop: true);
    }

    public override void OnWillLeave()
    {
        base.OnWillLeave();
        // The menu is on a canvas of its own, so it is hidden explicitly when the popup leaves.
        leaderMenu.Hide();
        tableView.ClearAllCells();
    }

    protected override void OnEnable()
    {
        base.OnEnable();
        // Paired with the removal in `OnDisable`. Without that, the event would keep a disabled
        // popup alive and go on calling it.
        TeamDBController.OnMyDataValueChanged.AddListener(Follow);
    }

    protected override void OnDisable()
    {
        base.OnDisable();
        TeamDBController.OnMyDataValueChanged.RemoveListener(Follow);
    }

    // Called when the player's data or team changes while the popup is open. It isn't updated if the player has just left this team.
    void Follow(User user, Team team)
    {
        var isMine = team.UId == teamId;
        // An active `memberBtnGroup` means that the popup last showed this team as the player's
        // own. If the event now names another team, the player has left, and the popup keeps its
        // state.
        if (teamId.Length == 0 || !isMine && memberBtnGroup.Active) return;
        // For someone else's team `teamInfo` stays, but the refresh below is still needed, because
        // the join button depends on the player's own data.
        if (isMine) teamInfo = team;
        UpdatePopup();
    }

    void UpdatePopup(bool fromTop = false)
    {
        var isMine = teamId == teams.MyData.TeamId;
        // Leaving, editing and copying the id make sense only for the player's own team, and
        // `OnClickUID` copies that team's id whatever is shown.
        memberBtnGroup.Active = teamIdBtn.Active = isMine;
        joinBtn.Active = !isMine && teams.IsOpen;
        var isPending = teams.IsPendingTeamId(teamId);
        // The button stays visible but disabled while a request is pending or if the player is on
        // the team's blacklist. A player without an id is looked up as an empty string.
        joinBtn.Enabled = !isPending && !teamInfo.BlackList.Contains(teams.MyData.UId ?? "");
        joinBtn.Text = isPending ? "Pending" : "Join";
        // Comes last, because the layout in `UpdateTeamInfo` depends on which buttons were made
        // active above.
        UpdateTeamInfo(fromTop);
    }

    void UpdateTeamInfo(bool fromTop = false)
    {
        teamInfoHolder.Setup(teamInfo);
        // A required level of 0 keeps nobody out, so the line is hidden.
        leastLevel.Active = teamInfo.MinLevel > 0;
        // In a closed team the leader decides who may join.
        doorNote.Active = joinBtn.Active && teamInfo.IsClosed;
        // The list ends where it cuts off a row, which shows that it goes on.
        var end = doorNote.Active ? 164 : joinBtn.Active || memberBtnGroup.Active ? 152 : 56;
        (tableView.Bottom, edge.Bottom) = (end, end - 3);
        // Without a description the lower part moves up into its place: the list starts at 242,
        // and with one at 320. A description of only spaces counts as none.
        var words = string.IsNullOrWhiteSpace(teamInfo.Description) ? 0 : Words;
        (membersTitle.Top, teamIdBtn.Top, tableView.Top) = (206 + words, 203 + words, 242 + words);
        // A stable order, so that equal members don't change places.
        members = teamInfo.Members?.Values.Order(Comparer<TeamMember>.Create(TeamMemberExtension.Compare)).ToList() ?? [];
        // The rank is read from the shown members, so the button appears only if the player is in
        // this team's list as co-leader or higher.
        editBtn.Active = members.Exists(static m => m.UserId == teams.MyData.UId && m.Rank >= MemberRank.CoLeader);
        // Must follow the assignment of `members`, as the rows fetch their data from it by index.
        tableView.Show(members.Count, fromTop);
        // The menu's buttons were for the member's old rank.
        if (leaderMenu.Data is { } led && !members.Exists(m => m.UserId == led.UserId && m.Rank == led.Rank && Leads(m))) leaderMenu.Hide();
    }

    // ---- Joining and leaving ----

    async Task OnClickJoin()
    {
        // A player without a user must enter a name first, and a blank answer cancels the join.
        if (!teams.IsMyUserExist && string.IsNullOrWhiteSpace(await InputNamePopup.Ask())) return;
        // Checked on the client before any request, so a player who is in a team gets the hint at
        // once.
        if (teams.MyData.TeamId.Length > 0) MessageBoxAnim.Show("You must leave your team\nbefore joining a new one!", 1500);
        else await JoinTeam();
    }

    // Joins the team. If that fails, the popup shows the team's latest members and required level, which may be the reason.
    async Task JoinTeam()
    {
        // The cases that return are finished. Those that break showed a reason which may come from
        // outdated data, such as a full team, and go on to the reload below the switch.
        switch ((await Loading.While(() => teams.JoinTeamAsync(teamId, whereOpen))).error)
        {
            case DBErrorCode.None: PopupUtility.Close(JOIN_TYPE.JOIN); return;
            case DBErrorCode.PendingJoinRequest: PopupUtility.Close(JOIN_TYPE.PENDING); return;
            // Reloading a team that doesn't exist would bring nothing, so this case returns.
            case DBErrorCode.NotExistTeamID: MessageBoxAnim.Show(MessageBoxAnim.Unstable); return;
            case DBErrorCode.TeamIsFull: MessageBoxAnim.Show("This team is full"); break;
            case DBErrorCode.LevelIsNotEnough: MessageBoxAnim.Show("Your level is not enough for this team!"); break;
            case var error: MessageBoxAnim.Tell(error); break;
        }
        await UpdateTeamDataAndUpdateUI();
    }

    async Task OnClickLeave()
    {
        // True stands for the last button, here "Leave". Any other answer keeps the player in the
        // team.
        if (await CommonTwoButtonPopup.Ask(new("Are you sure?", "Do you want to\nleave your team?", "Cancel", "Leave")) != true) return;
        var error = (await Loading.While(teams.LeaveTeamAsync)).error;
        // `TeamTab` may have closed this popup already, when it noticed that the team is gone.
        if (error == DBErrorCode.None && PopupHelper.IsPopupOpen(Name)) await PopupUtility.Close(Name, JOIN_TYPE.NONE);
        else MessageBoxAnim.Tell(error);
    }

    async Task OnClickEdit()
    {
        // The edit popup answers true only after a successful save, so cancelling or saving
        // without changes leaves this popup as it is.
        if (await PopupUtility.ShowAsync(nameof(TeamEditPopup), teamInfo) is not true) return;
        // Takes the team from the controller instead of requesting it again.
        teamInfo = teams.TeamData;
        UpdateTeamInfo();
    }

    // ---- Members ----

    public void OnClickTeamMember(TeamMember member, Vector2 pos)
    {
        // A click on a member whom the player can't manage does nothing, not even a sound.
        if (!Leads(member)) return;
        VoskSoundHelper.Play("vantle_button_click");
        leaderMenu.Show(pos, member);
    }

    // Whether the player ranks above the member in their own team, and so can at least kick them.
    bool Leads(TeamMember member) => teamId == teams.MyData.TeamId
        && member.UserId != teams.MyData.UId
        && teams.Me?.Rank is >= MemberRank.CoLeader and var me
        && me > member.Rank;

    /// <summary>
    /// "Kick!" is on the second button, whose answer is true, so `meant` is true and the dangerous
    /// choice isn't on the first button.
    /// </summary>
    Task OnClickKick() => Ask(
        "Kick Member?", "Do you want to kick\n<color=#DA329E>{0}</color> out of your\nteam?", "Cancel", "Kick!", true,
        static m => teams.KickMemberAsync(m.UserId, m.UserName));
    /// <summary>
    /// Here "Yes" is on the first button, so the answer that confirms is false. Swapping the texts
    /// without changing `meant` would turn "No" into a promotion.
    /// </summary>
    Task OnClickMakeCoLeader() => Ask(
        "Make Co-leader", "Make\n<color=#65207C>{0}</color> to\nCo-Leader?", "Yes", "No", false,
        static m => teams.PromoteMemberAsync(m.UserId));
    /// <summary>
    /// Has the same button order as the promotion, so false confirms here too.
    /// </summary>
    Task OnClickDemoteCoLeader() => Ask(
        "Demote Co-leader", "Demote \n<color=#65207C>{0}</color> from\nCo-Leader?", "Yes", "No", false,
        static m => teams.DemoteMemberAsync(m.UserId));

    /// <summary>
    /// Runs the steps that the three member actions share: take the member from the menu, ask, act,
    /// report and reload. `green` and `red` are the texts of the first and second button, `meant`
    /// is the answer that confirms, and `act` is called only after it.
    /// </summary>
    async Task Ask(string title, string message, string green, string red, bool meant, Func<TeamMember, Task<DBResult>> act)
    {
        // Kept in a local before the menu is hidden, so that the question and the action concern
        // the same member whatever happens to the menu during the awaits.
        var member = leaderMenu.Data;
        leaderMenu.Hide();
        if (string.IsNullOrWhiteSpace(member?.UserId)) return;
        // The message holds colour tags of its own, so the member's name is quoted before it is
        // put in place of `{0}`.
        var question = string.Format(message, Label.Quote(member.UserName));
        if (await CommonTwoButtonPopup.Ask(new(title, question, green, red)) != meant) return;
        var error = (await Loading.While(() => act(member))).error;
        MessageBoxAnim.Tell(error);
        // Reloads after failures too, since the list may have been outdated. Without a connection
        // the reload couldn't succeed either, and would only report a second error.
        if (error != DBErrorCode.NoInternetConnection) await UpdateTeamDataAndUpdateUI();
    }

    async Task UpdateTeamDataAndUpdateUI()
    {
        var (error, team) = await Loading.While(() => teams.GetTeamInfoAsync(teamId, true));
        if (error == DBErrorCode.None)
        {
            // Set before `UpdatePopup`, which builds everything from this field. After an error
            // the old team stays on the screen.
            teamInfo = team;
            UpdatePopup();
        }
        else if (error != DBErrorCode.NotExistTeamID) MessageBoxAnim.Tell(error);
    }
}

/// <summary>
/// A negative result puts `me` first: levels 300 and 250 give -50. With equal levels and 4 against
/// 9 helps the result is 5, so the member with 9 comes first. Subtracting is enough as long as the
/// values aren't negative, because the difference then can't overflow.
/// </summary>
public static class TeamMemberExtension
{
    /// <summary>Orders members by level, the highest first, then by how often they have helped.</summary>
    public static int Compare(TeamMember me, TeamMember other) =>
        me.Level != other.Level ? other.Level - me.Level : other.HelpCount - me.HelpCount;
}

/// <summary>A member's line: place, name, rank and level.</summary>
public sealed class TeamMemberListItem : Recycler, IPressable
{
    /// <summary>
    /// Used both for the list's cell size in `TeamInfoPopup` and for the row's own layout, so the
    /// two always agree.
    /// </summary>
    public const float Height = 84;

    public required Image bg { get; init; }
    public required Label rank { get; init; }
    public required Label memberName { get; init; }
    public required Label helpCount { get; init; }
    public required Label level { get; init; }
    public required JobPositionTag jobPositionTag { get; init; }
    public required PlayerSign sign { get; init; }
    /// <summary>
    /// The member shown at present, kept so that a click can report it. `SetData` replaces it
    /// whenever the row is reused.
    /// </summary>
    TeamMember memberData = new();

    /// <summary>
    /// Rows are pooled, so each value that can differ between members is set on every call, even to
    /// the ordinary look. Otherwise a reused row would keep the previous member's background or
    /// name position.
    /// </summary>
    public void SetData(int index, TeamMember member)
    {
        memberData = member;
        jobPositionTag.Initialize(member.Rank);
        (rank.Text, memberName.Text, level.Text, helpCount.Text) =
            ($"{index + 1}", member.UserName, $"{member.Level}", $"{member.HelpCount}");
        // The parent is the `Row` that also holds the heart icon, so the icon disappears together
        // with the number.
        helpCount.Parent!.Active = TeamDBController.Instance.GetVantle().EnableHeartSystem;
        // The rank tag sits at 45. A name 34 high that starts at 11 ends exactly there, while a
        // member without a tag has the name level with the place number at 23.
        memberName.Top = member.Rank >= MemberRank.CoLeader ? 11 : 23;
        var isMe = member.UserId == TeamDBController.Instance.MyData.UId;
        bg.Sprite = SpriteCacheHelper.Get(isMe ? "team_member_list_bg_me" : "team_member_list_bg");
        sign.Show(member.UserId, member.Rank == MemberRank.Leader);
    }

    /// <summary>
    /// Looks up through the parents, so the row needn't know the popup. Without a listener the
    /// click has no effect. The background's position tells the listener where to open its menu.
    /// </summary>
    public void OnPointerClick(PointerEvent e) =>
        Object.GetComponentInParentRecursive<ITeamMemberClickListener>()?.OnClickTeamMember(memberData, bg.WorldPosition);

    [Template("Vantle_TeamMemberListItem")]
    static SceneObject Layout()
    {
        // Made ahead of the tree because it is needed twice: its `Tree` becomes a child, and the
        // component itself goes into `jobPositionTag`.
        var tag = new JobPositionTag();
        return new Element
        {
            Width = 560, Height = Height,
            Children =
            [
                new Element
                {
                    Stretch = true, TakesTouch = true,
                    Children =
                    [
                        new Image("team_member_list_bg") { Stretch = true, TakesTouch = false }.Into(out var bg),
                        new Label("", TextStyle.Heading.At(25)) { Left = 8, Width = 48, Top = 23, Height = 34 }.Into(out var rank),
                        new PlayerSign(50) { Left = 58, Top = 16 }.Into(out var sign),
                        new Label("", TextStyle.Heading.At(25))
                        {
                            Left = 122, Width = 250, Height = 34, Align = Align.Start, ReadsTags = false,
                        }.Into(out var name),
                        tag.Tree(),
                        new Row
                        {
                            Right = 134, Top = 20, Height = 40, Spacing = 4,
                            Children =
                            [
                                new Image("icon-heart") { Width = 26, Height = 26, TakesTouch = false },
                                new Label("", TextStyle.Heading.At(22)).Into(out var help),
                            ],
                        },
                        new Row
                        {
                            Right = 18, Top = 20, Height = 40, Spacing = 6,
                            Children =
                            [
                                new Label("Level", TextStyle.Body.At(18)),
                                new Label("", TextStyle.Heading.At(24)).Into(out var level),
                            ],
                        },
                    ],
                }.With(new ButtonTweener { tweenDuration = .5f }),
            ],
        }.With(new TeamMemberListItem
        {
            bg = bg,
            rank = rank,
            memberName = name,
            helpCount = help,
            level = level,
            jobPositionTag = tag,
            sign = sign,
        });
    }
}

/// <summary>A tag that marks a team's leader and co-leaders.</summary>
public sealed class JobPositionTag : Component
{
    readonly Label label = new("", TextStyle.Label.At(16));
    readonly Image leaderBadge = new("icon-crown") { Width = 20, Height = 20, TakesTouch = false };

    /// <summary>
    /// The background ignores the row's layout and stretches behind the crown and the text, so the
    /// tag's width follows its content.
    /// </summary>
    public Element Tree() => new Row
    {
        Left = 120, Top = 45, Height = 27, Spacing = 4, Padding = new(12, 0, 12, 2),
        Children = [new Image("ribbon-tag") { Stretch = true, IgnoresLayout = true, TakesTouch = false }, leaderBadge, label],
    }.With(this);

    public void Initialize(MemberRank rank)
    {
        // Relies on `MemberRank` being ordered with the leader at or above `CoLeader`. Ordinary
        // members have the whole tag hidden, so the text set below isn't seen for them.
        Object.Active = rank >= MemberRank.CoLeader;
        label.Text = QarnTeamDataConverter.ConvertMemberRankToRankString(rank);
        // Only the leader gets the crown. Co-leaders have the tag with just the text.
        leaderBadge.Active = rank == MemberRank.Leader;
    }
}
