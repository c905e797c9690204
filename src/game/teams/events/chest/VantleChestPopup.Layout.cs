/*
 * Builds what the team chest's popup shows, together with the class behind each of its three
 * boxes. The constructor makes the elements that need callbacks or other elements, and Tree then
 * places them on a page of 640 by 1136, so a box's bubble can only be shown after Tree has run.
 * RefreshUIs fills these elements, and ShowMembers sets `members` and `divideLineIdx`, which the
 * table's callbacks read. A ChestBox first gets its state through SetData and then learns through
 * Reach how much of it to show.
 */
using Glintmoor.Engine;
using Glintmoor.Engine.Ui;
using Glintmoor.Game.Teams.Service.Screens;

namespace Glintmoor.Game.Teams.Events.Chest;

/// <summary>The popup's elements: the trophy, the three boxes with their gauges, and the list of members.</summary>
partial class VantleChestPopup
{
    /// <summary>
    /// Each gauge is `Stage` long, with a gap of 4 to the next. Starting at `PathLeft` they run
    /// from 36 to 210, 214 to 388 and 392 to 566, and each box stands at the right end of its
    /// gauge.
    /// </summary>
    const float BarTop = 406, PathLeft = 36, Stage = 174;

    readonly VantleChestTimer timer = new() { Top = 90 };
    readonly Label chestLevelText =
        new("", TextStyle.Title.At(34)) { Left = 176, Top = 152, Width = 260, Height = 44, Align = Align.Start };
    readonly Image badgeImage = new() { Left = 176, Top = 200, Width = 42, Height = 42, KeepsAspect = true, TakesTouch = false };
    /// <summary>
    /// The team's name is shown as it's written: tags in it aren't read, and a long one is cut with
    /// an ellipsis.
    /// </summary>
    readonly Label teamNameLabel = new("", TextStyle.Label.At(23))
    {
        Left = 226, Top = 203, Width = 384, Height = 36,
        Align = Align.Start, ReadsTags = false, Ellipsis = true,
    };
    /// <summary>
    /// Shared: `chestHolder` redraws it for the tier, while the TrophyLevel button in Tree carries
    /// it and takes the touches.
    /// </summary>
    readonly Image trophyImage = new() { Width = 150, Height = 150, TakesTouch = false };
    readonly Image headPlate = new("hud-plate") { Left = 10, Right = 10, Top = 140, Height = 118, TakesTouch = false };
    readonly VantleChestHolder chestHolder;
    /// <summary>
    /// Fill also uses this label as the target of its tween, to find and stop the one before.
    /// </summary>
    readonly Label trophyCount = new("", TextStyle.Number.At(27)) { Right = 60, Top = 152, Width = 150, Height = 44, Align = Align.End };
    readonly Image finishFlag = new("icon-flag") { Right = 26, Top = 158, Width = 32, Height = 32, TakesTouch = false };
    readonly Label messageText = new("", TextStyle.Label.At(22)) { Top = 514, Width = 612, Height = 32 };
    /// <summary>
    /// Its Active also tells UpdateVantleChestProgress whether a chest is on show already; the
    /// spinner only appears while this is off.
    /// </summary>
    readonly Element boxesRoot = new() { Stretch = true };
    readonly ChestBox[] boxes;
    /// <summary>
    /// These are made in the constructor, since they hold other fields, and a field initializer
    /// can't refer to those.
    /// </summary>
    readonly Element publicRewardCurtain, loadFailUI, listRoot, privateReward;
    readonly TableView tableView;
    /// <summary>
    /// There's just one of these, so it doesn't come from the pool: CellOf puts it into the table
    /// and Release only switches it off.
    /// </summary>
    readonly Element divideLine = new Row
    {
        Width = VantleChestUserListItem.Width, Height = 44, Spacing = 10,
        Children = [Dash(), new Label("No trophies yet", TextStyle.Body.At(20)), Dash()],
    };
    readonly Image waiting = new Image("spinner") { Top = 330, Width = 84, Height = 84, TakesTouch = false, Active = false }
        .With(new ShineRotate { zSpeed = -300 });
    readonly Image privateRewardIcon = new() { Position = new(0, 30), Width = 150, Height = 150, KeepsAspect = true, TakesTouch = false };
    readonly Label privateRewardItemCount = new("", TextStyle.Number.At(44)) { Position = new(0, -76) };
    readonly Label placeText = new("", TextStyle.Title.At(34)) { Position = new(0, 210), Width = 600 };
    readonly Button privateRewardClaimButton = new("Claim") { Position = new(0, -190), Width = 290, Height = 104, Name = "ClaimPlace" };
    readonly Element privateRewardRoot = new() { Width = 640, Height = 700 };
    readonly Particles sparks = new(Sparkle.Burst);

    static Image Dash() => new("dash") { Width = 150, Height = 6, Tint = "#c99a66", TakesTouch = false };

    public VantleChestPopup()
    {
        timer.OnTimerFinished += Reload;
        chestHolder = new VantleChestHolder { trophyImage = trophyImage };
        // Each box keeps its own `i`, counted from zero. The click handlers use it as an index
        // into both the progress's rewards and `boxes`.
        boxes = [.. Enumerable.Range(0, Boxes).Select(i => new ChestBox(() => OnClickChestOpen(i), () => OnClickChestRewardInfo(i)))];
        // The callbacks read `members` and `divideLineIdx` when they're called, so both must be up
        // to date before the table is refreshed. The dividing line takes a cell of its own: four
        // members, two of them without trophies, make five cells. At -1 there's no line, and there
        // are as many cells as members.
        tableView = new TableView
        {
            Left = 20, Right = 20, Top = 21, Bottom = 24, spacing = new(0, 6), contentBottomPadding = 14,
            Name = "Members",
            OnGetTotalCellItemCount = () => members.Count + (divideLineIdx >= 0 ? 1 : 0),
            OnGetCellItemSize = i => i == divideLineIdx
                ? divideLine.Size
                : new(VantleChestUserListItem.Width, VantleChestUserListItem.Height),
            OnGetCellItem = CellOf,
            OnReleaseCellItem = Release,
        };
        listRoot = new Element
        {
            Left = 16, Right = 16, Top = 562, Bottom = 28,
            Children =
            [
                new Image("popup-panel") { Left = -10, Right = -10, Top = -6, Bottom = -10 },
                tableView,
                new Image("popup-frame") { Left = -10, Right = -10, Top = -6, Bottom = -10, TakesTouch = false },
            ],
        };
        // Covers the boxes from 286 down to 508 and takes the touches there, for a player who may
        // not open this team's chest. RefreshUIs switches it by CanAccessPublicReward.
        publicRewardCurtain = new Element
        {
            Left = 10, Right = 10, Top = 286, Height = 222, TakesTouch = true,
            Children =
            [
                new Card("hud-well") { Stretch = true, Opacity = .86f },
                new Image("lock") { Width = 92, Height = 92, TakesTouch = false },
            ],
        };
        loadFailUI = new Column
        {
            Top = 450, Spacing = 18,
            Children =
            [
                new Glint(150) { Mood = GlintMood.Worried },
                new Label("The chest can't be reached.\nPlease try again later.", TextStyle.Label.At(26)),
            ],
        };
        privateRewardClaimButton.Clicked = OnClickClaimPrivateReward;
        var rays = new Image("fx-rays")
        {
            Position = new(0, 30), Width = 1200, Height = 1200,
            Opacity = .25f, Tint = "#ffd28a", TakesTouch = false,
        }.With(new ShineRotate { zSpeed = -12 });
        // The shade and the rays stay outside this root, so ClaimPrivateReward's growing moves
        // only the prize, its texts and the button, while its fade on `privateReward` takes in
        // everything.
        privateRewardRoot.Holding(sparks, placeText, privateRewardIcon, privateRewardItemCount, privateRewardClaimButton);
        privateReward = new Element { Width = 640, Height = 1136, Children = [new Shade { Opacity = NearlyNight }, rays, privateRewardRoot] };
    }

    public override SceneObject Tree()
    {
        for (var i = 0; i < Boxes; i++) boxes[i].Put(boxesRoot, PathLeft + i * (Stage + 4), Stage, BarTop, i == Boxes - 1);
        boxesRoot.Add(new Image("tab-rank") { Left = PathLeft - 22, Top = BarTop - 12, Width = 62, Height = 62, TakesTouch = false });
        const string rules = "Fill all three boxes, and your\ntrophy rises: better prizes!\nAn unfilled chest lowers it.";
        // Make gives two things: the element, which is placed on the page below, and the bubble,
        // which the TrophyLevel button shows.
        var levelInfo = HoverBubble.Make(new Label(rules, TextStyle.Heading.At(21)), out var chestLevelInfoBubble, 110, isBelow: true);
        var page = new Element
        {
            Name = "Chest", Width = 640, Height = 1136, TakesTouch = true,
            Children =
            [
                .. NightField.Make(),
                new Ribbon("Team Chest") { Top = 4 }, timer,
                new IconButton("icon-info") { Left = 8, Top = 10, Name = "Info", Clicked = static () => _ = VantleChestInfoPopup.Ask() },
                new CloseButton { Right = 8, Top = 10, Name = "Close", Clicked = OnClickClose },
                headPlate,
                new Button(trophyImage)
                {
                    Left = 14, Top = 109, Width = 150, Height = 150, Name = "TrophyLevel",
                    Clicked = () => chestLevelInfoBubble.Show(),
                },
                chestLevelText, badgeImage, teamNameLabel, trophyCount, finishFlag,
                boxesRoot, publicRewardCurtain, messageText, listRoot, waiting, loadFailUI,
                new Element { Left = 14, Top = 322, Width = 150, Height = 10, Children = [levelInfo] },
                privateReward,
            ],
        };
        page.Add<Component>(chestHolder);
        page.Add<Component>(new NightField.Tall());
        return new Canvas { Layer = SortingLayer.Popup, Children = [page] }.With(this, ScaleAnimation.OfPage(page));
    }

    // ---- The list ----

    Element CellOf(int p)
    {
        if (p == divideLineIdx)
        {
            tableView.Content.Add(divideLine);
            divideLine.Active = true;
            return divideLine;
        }
        var row = Pool.GetItem<VantleChestUserListItem>(nameof(VantleChestUserListItem), tableView.Content)!;
        // Cells after the dividing line are one ahead of the members. With the line at 2, cell 1
        // is member 1 and cell 3 is member 2; with the line at 0, cell 1 is member 0. The clamp
        // needs at least one member, which holds because an empty list has neither members nor a
        // line to ask a cell for.
        var index = Math.Clamp(divideLineIdx >= 0 && divideLineIdx < p ? p - 1 : p, 0, members.Count - 1);
        // Rows are reused, so a scale left from earlier use must not stay.
        row.Object.UniformScale = 1;
        row.SetData(index, members[index]);
        return (Element)row.Object;
    }

    void Release(Element cell)
    {
        if (cell == divideLine) divideLine.Active = false;
        else Pool.AbandonImmediate(cell);
    }
}

/// <summary>One of the three boxes, and the gauge that leads to it.</summary>
sealed class ChestBox
{
    const float Size = 118;

    readonly Image chest = new() { Stretch = true, TakesTouch = false };
    readonly Image rays = new Image("fx-rays") { Width = 210, Height = 210, Opacity = .55f, Tint = "#ffe08a", TakesTouch = false }
        .With(new ShineRotate { zSpeed = -14 });
    readonly Button chestsRewardButton;
    readonly Image chestsRewardComplete = new("icon-check") { Width = 46, Height = 46, TakesTouch = false };
    readonly Element chestsTrophyTarget;
    readonly Label chestsTrophyTargetCount = new("", TextStyle.Number.At(23));
    readonly ProgressBar bar = new() { Height = 36 };
    readonly VantleChestRewardItemInfo prizes = new();
    readonly Action info;
    /// <summary>
    /// Set by SetData and read by Reach: `opens` means that the goal is achieved and the player
    /// helped, `isOpen` that the prize has been claimed.
    /// </summary>
    bool opens, isOpen;

    public ChestBox(Action open, Action info)
    {
        this.info = info;
        chestsRewardButton = new Button("Open") { Width = 128, Height = 60, TextSize = 28, Name = "OpenBox", Clicked = open };
        chestsTrophyTarget = new Row
        {
            Spacing = 4, Padding = new(10, 3, 16, 5),
            Children =
            [
                new Image("name-plate") { Stretch = true, IgnoresLayout = true, TakesTouch = false },
                new Image("tab-rank") { Width = 28, Height = 28, TakesTouch = false },
                chestsTrophyTargetCount,
            ],
        };
        Gauge = new GaugeWithText { fillImage = bar };
    }

    public GaugeWithText Gauge { get; }
    /// <summary>
    /// Null until Put has run.
    /// </summary>
    public HoverBubble Bubble { get; private set; } = null!;

    /// <summary>
    /// Lays the gauge from `left` over `length`, and stacks the box's other elements around its
    /// right end. The first box has its middle at 36 + 174 = 210, so its square begins at 210 - 59
    /// = 151.
    /// </summary>
    public void Put(Element root, float left, float length, float top, bool isLast)
    {
        (bar.Left, bar.Top, bar.Width) = (left, top, length);
        root.Add(bar.With(Gauge));
        var middle = left + length;
        void Place(Element part, float y) =>
            root.Add(new Element { Left = middle - Size / 2, Top = y, Width = Size, Height = Size, Children = [part] });
        // The last box has its middle at 566 on a page 640 wide, so its bubble gets an offset of
        // -64 to keep away from the edge.
        var shown = HoverBubble.Make(prizes.Tree(), out var bubble, isLast ? -64 : 0);
        Bubble = bubble;
        Place(rays, top - 118);
        root.Add(new Button(chest)
        {
            Left = middle - Size / 2, Top = top - 122, Width = Size, Height = Size, Name = "Box",
            Clicked = info,
        });
        // The button, the check mark and the goal share one spot below the box. Reach shows just
        // one of them at a time.
        Place(chestsRewardButton, top + 10);
        Place(chestsRewardComplete, top + 4);
        Place(chestsTrophyTarget, top);
        Place(shown, top - 238);
    }

    /// <summary>
    /// Stores the state without switching the button, check mark or goal, so Reach has to follow,
    /// as it does in Fill.
    /// </summary>
    public void SetData(int number, PublicReward reward, bool isHelper)
    {
        // `number` counts from zero here, so box 0 gets the pink picture, 1 the green and 2 the
        // blue.
        chest.Sprite = SpriteCacheHelper.Get(VantleChestManager.GetChestSpriteName(number, reward.DidClaim));
        // The goal is counted from the chest's beginning, not from the box before; Fill works out
        // the difference for the gauge.
        chestsTrophyTargetCount.Text = $"{reward.GoalCount}";
        prizes.SetData([reward]);
        (opens, isOpen) = (reward.DidAchieve && isHelper, reward.DidClaim);
    }

    /// <summary>Tells the box whether the player has seen its gauge full. Only then it shows that it can be opened.</summary>
    public void Reach(bool isReached)
    {
        // Three outcomes: a full gauge with an unclaimed prize shows rays and button, a full one
        // with a claimed prize shows the check mark, and everything else keeps the goal. A player
        // who hasn't helped therefore still sees the goal on a full gauge.
        var isFull = isReached && opens;
        rays.Active = chestsRewardButton.Active = isFull && !isOpen;
        chestsRewardComplete.Active = isFull && isOpen;
        chestsTrophyTarget.Active = !isFull;
    }
}
