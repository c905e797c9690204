/*
 * Replays on the board what the player has earned and laid since the last look, and lets them lay
 * more. `shown` is the progress on screen, while `content` holds the real one, which may be ahead.
 * `CatchUp` closes that gap step by step, and `Remember` saves each step as seen. A click goes to
 * `content.CompletePiece`, whose event comes back through `Redraw` to `CatchUp`, the same path
 * that `Begin` takes when the page opens. `End` runs beside it and closes the page once the event
 * is over.
 */
using Glintmoor.Engine;
using Glintmoor.Engine.Ui;

namespace Glintmoor.Game.Events.Season.Jigsaw;

/// <summary>The board of the running event. It opens as the player last saw it, then shows what has happened since.</summary>
public sealed class JigsawContentEventPopup : Popup<JigsawContentEventPopup, Data, bool>
{
    const double BarFills = 1, Counts = .5, ChestShakes = .55;
    const float FirstChest = 121, ChestGap = 199;

    readonly Ribbon title = new("") { Top = 4 };
    readonly IconButton help = new("icon-help") { Left = 8, Top = 10, Name = "HowToPlay" };
    readonly Image background = new() { X = 0 }, currencyIcon = new() { Width = 40, Height = 40, KeepsAspect = true, TakesTouch = false };
    readonly Label currencyText = new("", TextStyle.Number.At(30));
    readonly Element boardRoot = new() { Left = 25, Top = 146, Width = JigsawBoard.Width, Height = 727 };
    /// <summary>
    /// 95 is half a chest's width, so `FirstChest` is the middle of the first one. The left edges
    /// are 26, 225 and 424, and the last chest ends at 614, again 26 from the edge of the 640 wide
    /// page.
    /// </summary>
    readonly ChestView[] chests = [.. new[] { "SkyChest", "VioletChest", "GoldChest" }
        .Select(static (c, i) => new ChestView(c) { Left = FirstChest + i * ChestGap - 95, Bottom = 30 })];
    readonly Label praise = new("Beautiful!", TextStyle.Praise.At(80)) { Y = 300, Width = 620, Opacity = 0 };
    readonly Particles shards = new(Sparkle.Burst with { Count = 44, Life = (.8f, 1.7f), Angle = (20, 160) });
    JigsawBoard? board;
    /// <summary>
    /// Progress as the board shows it. After `Enter` it changes only through `Remember`, which
    /// saves it too.
    /// </summary>
    SeenProgress shown = new(0, 0, 0);
    /// <summary>
    /// The number in the label at this moment. It moves with each step of a running count, while
    /// `shown.Currency` changes only when a step is done.
    /// </summary>
    int counted;
    bool isLeaving;

    static JigsawContentManager content => JigsawContentManager.Instance;
    static NewSeasonEventManager manager => NewSeasonEventManager.Instance;

    protected override MasterOverlay.OverlayMode? TopBar => MasterOverlay.OverlayMode.Hide;

    public override SceneObject Tree()
    {
        help.Clicked = static () => Flow.Run(JigsawContentInfoPopup.Ask);
        var page = new Element
        {
            Name = "Puzzle", Width = 640, Height = 1136,
            Children =
            [
                background,
                new Shade { Opacity = .25f, TakesTouch = false },
                new Image("name-plate") { Top = 85, Width = 152, Height = 46, TakesTouch = false },
                new Row { Top = 85, Width = 152, Height = 46, Spacing = 10, Children = [currencyIcon, currencyText] },
                new Image("hud-plate") { Left = 14, Right = 14, Bottom = 10, Height = 230, TakesTouch = false },
                .. chests,
                boardRoot, title.With(new StepsAside()), help.With(new StepsAside()),
                new CloseButton { Right = 8, Top = 10, Name = "Close", Clicked = OnClickClose }.With(new StepsAside()),
                shards, praise,
            ],
        };
        return new Canvas { Layer = SortingLayer.Popup, Children = [page] }.With(this, ScaleAnimation.OfPage(page));
    }

    protected override void Enter()
    {
        title.Text = manager.SeasonEventName + " Puzzle";
        (background.Sprite, currencyIcon.Sprite) = (manager.Theme.Get(Defines.BACKGROUND), manager.Theme.Get(Defines.ICON));
        // A save of another machine may be behind what was seen on this one.
        var seen = content.Seen;
        // Chests are limited by the reduced number of pieces as well, or a chest could look open
        // before its pieces are laid.
        var pieces = Math.Min(seen.Pieces, content.CompleteCount);
        isLeaving = false;
        shown = seen with { Pieces = pieces, Chests = Math.Min(seen.Chests, Data.ChestsAt(pieces)) };
        board = JigsawContentManager.GetResource(boardRoot);
        // The list is in the order of laying, so its first `shown.Pieces` entries are the ones
        // already seen.
        board?.Init(content.FinishedJigsawIndexList.Take(shown.Pieces), OnClickPiece);
        if (IsWhole) board?.Finish(0);
        title.Sprite = IsWhole ? "ribbon-clear" : "popup-ribbon";
        praise.Opacity = 0;
        ShowCurrency(shown.Currency);
        RedrawChest();
        content.OnCompletePieceEvent += Redraw;
        Flow.Run(this, Begin);
        Flow.Run(this, End);
    }

    /// <summary>If the last piece has earned a chest, the popup only closes after the chest was opened.</summary>
    public override void OnClickClose()
    {
        if (isLeaving) return;
        // Waits only if a chest is earned but not yet noted as shown. Otherwise the page closes
        // even in mid-animation; a piece that wasn't remembered yet is laid again at the next
        // opening.
        isLeaving = IsBusy && Data.ChestsAt(content.CompleteCount) > shown.Chests;
        if (isLeaving) Flow.Run(this, async () =>
        {
            await Wait.Until(() => !IsBusy);
            base.OnClickClose();
        });
        else base.OnClickClose();
    }

    public override void OnWillLeave()
    {
        // Pairs with the subscription in `Enter`. Left in place, it would call a closed page, and
        // reopening would add a second call.
        content.OnCompletePieceEvent -= Redraw;
        base.OnWillLeave();
    }

    public override void OnDidLeave()
    {
        board?.Release();
        board = null;
    }

    /// <summary>
    /// Goes by what is shown, so it turns true when the last piece has landed on screen, not when
    /// it's bought.
    /// </summary>
    bool IsWhole => shown.Pieces >= Question.tasks.Length;

    /// <summary>
    /// Keeps `counted` equal to the label, so the next count starts from the number that the player
    /// sees.
    /// </summary>
    void ShowCurrency(int amount) => currencyText.Text = (counted = amount).ToString();

    void RedrawChest()
    {
        for (var i = 0; i < chests.Length; i++)
        {
            // Each bar takes its own share of the pieces. With five pieces per chest, 7 laid ones
            // give 5, 2 and 0.
            var pieces = Math.Clamp(shown.Pieces - i * Data.PiecesPerChest, 0, Data.PiecesPerChest);
            chests[i].Redraw(pieces, isOpen: i < shown.Chests, isRunning: i == shown.Chests);
        }
    }

    void OnClickPiece(int index)
    {
        if (IsBusy || ScreenLock.IsLock || PopupManager.IsChanging) return;
        // Buys and saves the piece at once. The animation follows from the event that
        // `CompletePiece` raises.
        if (content.CanOpenPuzzle) content.CompletePiece(index);
        else if (!manager.IsOver) content.LackCurrency();
    }

    // ---- What has happened since the last look ----

    async Task Begin()
    {
        await PopupManager.Settled();
        await CatchUp();
        if (!IsWhole || !manager.Store.IsSerialOnSale) return;
        await Wait.Seconds(.5);
        await PopupManager.Settled();
        // Another popup may have come up during the waits, and the offer must not open over it.
        if (PopupManager.CurrentPopup == this) manager.OpenSerialBundlePopup(false);
    }

    // Closes the popup when the event is over, but not before the player has laid the pieces they can pay for.
    async Task End()
    {
        await Wait.Until(() => manager.IsOver && !content.CanOpenPuzzle && !IsBusy && IsInFront);
        MessageBoxAnim.Show("The event is over!", 1500);
        OnClickClose();
    }

    void Redraw()
    {
        // Nothing is lost if this is skipped during a catch-up, as its loop reads `CompleteCount`
        // anew in each round.
        if (!IsBusy) Flow.Run(this, async () =>
        {
            await CatchUp();
            if (IsWhole && manager.Store.IsSerialOnSale) manager.OpenSerialBundlePopup(true);
        });
    }

    // New currency first, then piece after piece, each with the chest that it opens.
    Task CatchUp() => Once(async () =>
    {
        board?.HideTask();
        // The price of pieces that are paid for but not yet shown. Added to the real balance, it
        // gives the balance before they were bought, and `LayNext` takes it off again. With 2 left
        // after an unseen piece for 5, the label counts to 7 and then drops to 2.
        int Unseen() => content.FinishedJigsawIndexList.Skip(shown.Pieces).Sum(i => Question.tasks[i].amount);
        await CountTo(content.Currency + Unseen());
        while (shown.Pieces < content.CompleteCount || shown.Chests < Data.ChestsAt(shown.Pieces))
        {
            // A chest that is due comes before the next piece. Each round adds one chest or one
            // piece to `shown`, so the loop ends.
            if (shown.Chests < Data.ChestsAt(shown.Pieces)) await OpenChest();
            else await LayNext();
        }
        // The index is -1 when the picture is whole, and then there is no price to look up.
        board?.RedrawTask(content.CurrentTaskIndex, content.CurrentTaskIndex < 0 ? 0 : Question.tasks[content.CurrentTaskIndex].amount);
    });

    /// <summary>
    /// Sets the saved and the shown progress together, so that they can't drift apart.
    /// </summary>
    void Remember(SeenProgress seen) => content.Seen = shown = seen;

    async Task CountTo(int amount)
    {
        if (amount != counted)
        {
            if (amount > counted) _ = currencyIcon.PunchScale(new(.3f), Counts, 5, .5f);
            await TweenVerbs.Count(counted, amount, ShowCurrency, Counts, currencyText).SetEase(Ease.OutQuad);
        }
        if (amount != shown.Currency) Remember(shown with { Currency = amount });
    }

    async Task LayNext()
    {
        var index = content.FinishedJigsawIndexList[shown.Pieces];
        _ = TweenVerbs.Count(counted, counted - Question.tasks[index].amount, ShowCurrency, .3, currencyText);
        // The board is null if none could be made or the page has left. The progress is still
        // noted then.
        if (board != null) await board.HandleEvent(index);
        Remember(shown with { Currency = shown.Currency - Question.tasks[index].amount, Pieces = shown.Pieces + 1 });
        // `shown.Pieces` includes the new piece already, hence the -1. With five per chest, piece
        // 5 is part 5 of chest 0 and piece 6 is part 1 of chest 1.
        var (chest, part) = ((shown.Pieces - 1) / Data.PiecesPerChest, (shown.Pieces - 1) % Data.PiecesPerChest + 1);
        // Runs beside the filling bar, but both are awaited, so the last chest can't open during
        // the praise.
        var joy = IsWhole ? Celebrate() : Task.CompletedTask;
        await chests[chest].Fill(part, BarFills);
        await joy;
    }

    async Task OpenChest()
    {
        var chest = shown.Chests;
        // The player may be reading the rules.
        await Wait.Until(() => IsInFront);
        await chests[chest].Shake(ChestShakes);
        // The chest opens even if this page is just closing, so it's noted first. It must open only once.
        Remember(shown with { Chests = chest + 1 });
        await content.ShowReward(chest);
        // Only now does the chest look open and the next one become the running one.
        RedrawChest();
    }

    // Celebrates the whole picture. The last chest opens afterwards.
    async Task Celebrate()
    {
        board?.Finish(.6);
        title.Sprite = "ribbon-clear";
        shards.Position = new(0, 60);
        shards.Play();
        (praise.Scale, praise.Opacity) = (new(.4f), 1);
        // Takes .3 + 1.1 + .25 = 1.65 seconds, longer than the bar needs to fill.
        await TweenVerbs.Sequence(praise)
            .Append(praise.ScaleTo(1, .3).SetEase(Ease.OutBack))
            .AppendInterval(1.1)
            .Append(praise.ScaleTo(0, .25).SetEase(Ease.InBack));
    }

    // One of the three chests, with the bar that leads to it.
    sealed class ChestView : Element
    {
        readonly string chest;
        readonly Image rays = new("fx-rays") { Top = -36, Width = 190, Height = 190, Opacity = .35f, Tint = "#ffd28a", TakesTouch = false };
        readonly Image closed = new() { TakesTouch = false };
        readonly Image lid = new() { Width = 104, Height = 104, Y = 38, TakesTouch = false };
        readonly Image body = new() { Width = 104, Height = 104, Y = 38, TakesTouch = false };
        readonly ProgressBar bar = new("name-plate", "bar-fill") { Bottom = 4, Left = 6, Right = 6, Height = 40 };
        readonly Label progressText = new("", TextStyle.Label.At(22)) { Bottom = 10, Height = 28 };
        readonly Image check = new("icon-check") { Bottom = 2, Width = 44, Height = 44, TakesTouch = false };

        public ChestView(string chest)
        {
            (this.chest, Width, Height) = (chest, 190, 190);
            closed.Sprite = Sprites.Find($"img_{chest}_small");
            lid.Sprite = Sprites.Find($"img_{chest}_top_open");
            body.Sprite = Sprites.Find($"img_{chest}_bottom");
            rays.Add(new ShineRotate { zSpeed = -12 });
            foreach (var part in new Element[] { rays, lid, body, closed, bar, progressText, check }) Add(part);
        }

        /// <summary>
        /// Sets the final look without animation. An open chest shows lid, body and check mark in
        /// place of the closed picture and the count.
        /// </summary>
        public void Redraw(int pieces, bool isOpen, bool isRunning)
        {
            lid.Active = isOpen;
            body.Active = isOpen;
            check.Active = isOpen;
            closed.Active = !isOpen;
            rays.Active = isRunning;
            var size = isRunning ? 124 : 104;
            (closed.Width, closed.Height, closed.Y) = (size, size, 38);
            // A fill still running would overwrite the value set next.
            Tweens.Current.KillTarget(bar);
            bar.Value = pieces / (float)Data.PiecesPerChest;
            progressText.Text = isOpen ? "" : Text(pieces);
        }

        static string Text(int pieces) => $"{pieces} / {Data.PiecesPerChest}";

        public async Task Fill(int pieces, double seconds)
        {
            // The text jumps to the new count at once, and the bar follows.
            progressText.Text = Text(pieces);
            await bar.FillTo(pieces / (float)Data.PiecesPerChest, seconds).SetEase(Ease.OutCubic);
        }

        public async Task Shake(double seconds)
        {
            _ = closed.PunchScale(new(.16f), seconds, 4, .6f);
            // Both punches start together and last equally long, so waiting for this one covers
            // the other.
            await closed.PunchRotation(10, seconds, 12);
        }
    }
}
