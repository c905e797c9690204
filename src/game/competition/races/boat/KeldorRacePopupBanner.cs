/*
 * Shows one of three views in the banner, depending on the state of the race. Enabling it
 * subscribes to the helper's event and then requests the data; each load that is reported there
 * runs through SetData, which picks the invitation, the boats or the chest. A click on the
 * invitation joins and loads the race anew, so the change of view comes back by the same event.
 * The views are made once and switched on and off, so that at most one is visible, together with
 * the background. The last two classes lay out the boats around a goal line that moves with the
 * arrivals.
 */
using System.Numerics;
using Glintmoor.Engine;
using Glintmoor.Engine.Ui;
using Glintmoor.Game.Competition.Races.Ranking;

namespace Glintmoor.Game.Competition.Races.Boat;

/// <summary>The race's banner below the popup that starts a level. It invites the player, shows the boats, or offers the chest.</summary>
public sealed class KeldorRacePopupBanner : Component
{
    const float Below = 205;
    const double Rises = .3;
    const string StartDescription = "Join the Race!", FinishDescription = "You Finished {0}!";

    readonly KeldorRacePopupBannerInfo start = new("boat-1", "Join"), finish = new("icon_rank1_box_close", "Open");
    readonly KeldorRacePopupBannerProgress progress = new();
    readonly Element background = new() { Stretch = true };

    internal const float Width = 600, Height = 150;

    /// <summary>Makes the banner, with a strip of the lake as its background.</summary>
    public static Element Make()
    {
        var banner = new KeldorRacePopupBanner();
        banner.background.Add(new Card("bg_banner_blue") { Stretch = true });
        banner.background.Add(RaceLake.Glimmer(14, new(Width - 170, Height - 50), (24, 64), .28f));
        return new Element
        {
            Width = Width, Height = Height, UniformScale = .95f, Name = "RaceBanner",
            Children = [banner.background, banner.start, banner.finish, banner.progress],
        }.With(banner);
    }

    protected override void OnEnable()
    {
        HideAll();
        // The resting place has to be read before the banner is moved below it. It's set again
        // when the move is killed, or else disabling the banner halfway would make the next
        // OnEnable take a wrong place as home.
        var home = Object.Position;
        Object.Position = home - new Vector2(0, Below);
        _ = Object.MoveTo(home, Rises).SetEase(Ease.Linear).OnKill(() => Object.Position = home);
        // Subscribes before loading, because the data arrives through this event and not through
        // the result of the call below.
        KeldorRaceHelper.OnKeldorRaceDataCalled += SetData;
        Flow.Run(this, static () => KeldorRaceHelper.GetKeldorRaceDataAsync(false));
    }

    protected override void OnDisable()
    {
        // Ends a slide that is still running, which also puts the banner back at its home through
        // OnKill.
        Tweens.Current.KillTarget(Object);
        KeldorRaceHelper.OnKeldorRaceDataCalled -= SetData;
    }

    public void HideAll() => background.Active = start.Active = progress.Active = finish.Active = false;

    void Show(Element view)
    {
        HideAll();
        background.Active = view.Active = true;
    }

    public void SetData(KeldorRaceData data)
    {
        // A finished race without a prize falls through to the default and hides the banner, as
        // does a player who hasn't joined while no ranking is known. With a ranking that isn't
        // joinable, the present view stays as it is.
        switch (data.State)
        {
            case LeaderBoardState.Finished when data.HasReward: ShowFinish(data); break;
            case LeaderBoardState.Progressing: ShowProgress(data.LeaderboardData!); break;
            case LeaderBoardState.NotJoined when data.RankingDocument is { isJoinable: true }: ShowStart(); break;
            case LeaderBoardState.NotJoined when data.RankingDocument != null: break;
            default: HideAll(); break;
        }
    }

    public void ShowStart()
    {
        start.SetText(StartDescription);
        start.SetButtonAction(OnClickStart);
        Show(start);
    }

    public void ShowProgress(LeaderboardData board)
    {
        progress.SetData(board);
        Show(progress);
    }

    public void ShowFinish(KeldorRaceData data)
    {
        // Without a row of the player's own there is no rank to name, so the view isn't changed.
        if (data.Mine is not { } mine) return;
        finish.SetText(string.Format(FinishDescription, KeldorRaceDataHelper.RankToString(mine.Rank)));
        // The rank picks the chest's picture: rank 2 shows icon_rank2_box_close.
        finish.SetPicture($"icon_rank{mine.Rank}_box_close");
        // The action keeps this very data, so a click claims the prize that the banner is showing.
        finish.SetButtonAction(() => OnClickClaimReward(data));
        Show(finish);
    }

    void OnClickStart() => Flow.Run(this, async () =>
    {
        // Replaces the button by the spinner, so that a second click can't send another join while
        // this one runs.
        start.ShowConnecting(true);
        var joined = await Wait.For(KeldorRaceHelper.JoinAsync());
        if (joined is not (JoinResultType.Success or JoinResultType.AlreadyJoined))
            KeldorRaceToastMessageAnimPopup.Show("Can not join the race. Please try again later.");
        // Loading the race anew updates this banner, and also the lobby behind it.
        else await Wait.For(KeldorRaceHelper.GetKeldorRaceDataAsync(true));
        // Runs after a failure as well as after a success, since the same view and button are used
        // for the next invitation.
        start.ShowConnecting(false);
    });

    void OnClickClaimReward(KeldorRaceData data) => Flow.Run(this, async () =>
    {
        // If the popup returns false, the chest stays and can be clicked again.
        if (await KeldorRaceRewardPopup.Ask(data)) HideAll();
    });
}

/// <summary>The banner's content with a button: an invitation, or a chest to open.</summary>
public sealed class KeldorRacePopupBannerInfo : Element
{
    readonly Image picture = new() { Left = 26, Width = 104, Height = 104, KeepsAspect = true, TakesTouch = false };
    /// <summary>
    /// The text fits between its neighbours: the picture ends at 26 + 104 = 130 from the left, and
    /// the button begins 28 + 180 = 208 from the right.
    /// </summary>
    readonly Label text = new("", TextStyle.Title.At(32)) { Left = 142, Right = 222, Height = 84, Align = Align.Start };
    readonly Button button;
    readonly Image buffering =
        new Image("spinner") { Right = 92, Width = 60, Height = 60, TakesTouch = false }.With(new KeldorRaceRotate { zSpeed = -300 });

    public KeldorRacePopupBannerInfo(string sprite, string label)
    {
        Stretch = true;
        button = new Button(label, ButtonStyle.Gold) { Right = 28, Width = 180, Height = 76, TextSize = 34, Name = label + "Race" };
        foreach (var part in new Element[] { picture, text, button, buffering }) Add(part);
        SetPicture(sprite);
        ShowConnecting(false);
    }

    public void SetPicture(string sprite) => picture.Sprite = SpriteCacheHelper.Get(sprite);
    public void SetText(string value) => text.Text = value;
    public void SetButtonAction(Action action) => button.Clicked = action;
    public void ShowConnecting(bool show) => (button.Active, buffering.Active) = (!show, show);
}

/// <summary>The banner's content during a race: all boats by their place, before the goal line or past it.</summary>
public sealed class KeldorRacePopupBannerProgress : Element
{
    const int Users = 5;
    const float First = 150, Gap = 97, Line = 206;

    /// <summary>
    /// The places run from right to left, the leader first: 150, 53, -44, -141 and -238.
    /// </summary>
    readonly KeldorRacePopupBannerUser[] users =
        [.. Enumerable.Range(0, Users).Select(static i => new KeldorRacePopupBannerUser { Position = new(First - Gap * i, 0) })];
    readonly Image goalLine = new("race-goal") { Position = new(Line, 0), Height = 132, TakesTouch = false };
    readonly Image chest = new("icon_rank1_box_close") { Position = new(252, -2), Width = 74, Height = 74, TakesTouch = false };
    float rank1UserPosX, rank2UserPosX, goalLinePosX;
    bool updated;

    public KeldorRacePopupBannerProgress()
    {
        Stretch = true;
        Add(goalLine);
        Add(chest);
        foreach (var user in users) Add(user);
    }

    public float GoalLine => goalLine.Position.X;
    public IEnumerable<float> Markers => users.Where(static u => u.Active).Select(static u => u.Position.X);

    public void SetData(LeaderboardData? board)
    {
        if (board == null)
        {
            Debugger.Warning("KeldorRacePopupBannerProgress :: SetData : groupDataArray is not valid");
            return;
        }
        // Keeps the places of the first layout. The loop below moves the boats and the goal line,
        // so a later call that measured them again would start from shifted values.
        if (!updated)
            (rank1UserPosX, rank2UserPosX, goalLinePosX, updated) = (users[0].Position.X, users[1].Position.X, goalLine.Position.X, true);
        var (gap, line) = (rank1UserPosX - rank2UserPosX, goalLinePosX);
        // Expects the rows in the order of their places, with the arrived boats first. The row's
        // index gives the place and the medal. Rows beyond the fifth aren't shown, and boats
        // without a row are hidden.
        for (var i = 0; i < users.Length; i++)
        {
            var user = users[i];
            user.Active = i < board.itemDatas.Count;
            if (!user.Active) continue;
            var row = board.itemDatas[i];
            user.SetName(row.Name);
            user.SetScore(row.Score, KeldorRaceHelper.MaxScore);
            user.SetTheme(KeldorRaceDataHelper.IsMyItemData(row));
            user.SetSail((row as KeldorRaceItemData)?.LaneNumber ?? 0);
            user.SetRank(i + 1);
            var hasArrived = row.Score >= KeldorRaceHelper.MaxScore;
            // Each arrived boat pushes the line one gap to the left, so the last of them decides
            // where it ends. With one arrival the line is at 206 - 97 = 109 and the boat at 109 +
            // 56 = 165, past the line, while the second boat waits at 53. With two, the line is at
            // 12 and the second boat at 68.
            if (hasArrived) line = goalLinePosX - gap * (i + 1);
            user.Position = new(hasArrived ? line + (goalLinePosX - rank1UserPosX) : rank1UserPosX - gap * i, 0);
        }
        // Without an arrival, line is still the very value of goalLinePosX, so the exact
        // comparison below holds.
        goalLine.Position = new(line, 0);
        // Boats that have arrived stand where the chest was.
        chest.Active = line == goalLinePosX;
    }
}

/// <summary>A boat in the banner, with its place, name and points.</summary>
public sealed class KeldorRacePopupBannerUser : Element
{
    const string ScoreFormat = "{0}/{1}";

    readonly Image rankImage = new() { Position = new(-28, 34), TakesTouch = false };
    readonly Element me, other;
    readonly Image sail;
    /// <summary>
    /// Both sides hold the same name and score. SetTheme then merely chooses which side is visible.
    /// </summary>
    readonly Label[] names, scores;

    public KeldorRacePopupBannerUser()
    {
        (Width, Height) = (92, 120);
        (me, _, var ownName, var ownScore) = Side("#fff0b0", 74);
        (other, sail, var name, var score) = Side("#ffffff", 62);
        (names, scores) = ([ownName, name], [ownScore, score]);
        foreach (var part in new Element[] { me, other, rankImage }) Add(part);
    }

    static (Element, Image, Label, Label) Side(Color colour, float size)
    {
        var side = new Element
        {
            Stretch = true,
            Children =
            [
                new Image("boat-1") { Position = new(4, 18), Width = size, Height = size, TakesTouch = false }.Into(out var boat),
                new Label("", TextStyle.Label.At(16).In(colour))
                {
                    Bottom = 20, Width = 90, Height = 22, Ellipsis = true, ReadsTags = false,
                }.Into(out var name),
                new Label("", TextStyle.Label.At(17).In(colour)) { Bottom = 0, Height = 22 }.Into(out var score),
            ],
        };
        return (side, boat, name, score);
    }

    public void SetName(string value)
    {
        foreach (var name in names) name.Text = value;
    }

    public void SetScore(int value, int maxScore)
    {
        // Points beyond the goal are cut off: 12 of 10 is shown as 10/10.
        foreach (var score in scores) score.Text = string.Format(ScoreFormat, Math.Min(value, maxScore), maxScore);
    }

    public void SetTheme(bool isMyData) => (me.Active, other.Active) = (isMyData, !isMyData);

    /// <summary>
    /// Changes the sail on the side for other players; the player's own side keeps boat-1. A lane
    /// outside 1 to 5, such as the 0 of a row without lane data, gives boat-2.
    /// </summary>
    public void SetSail(int lane) => sail.Sprite = SpriteCacheHelper.Get($"boat-{(lane is >= 1 and <= 5 ? lane : 2)}");

    public void SetRank(int rank)
    {
        rankImage.Sprite = SpriteCacheHelper.Get($"icon_medal_{rank}_s");
        rankImage.Scale = new(.62f);
    }
}
