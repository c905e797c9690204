/*
 * Shows the season pass as a plate in the lobby and brings newly won stars into it. The plate
 * draws the place that belongs to `Seen`, while the pass already counts the `Unseen` stars too.
 * CheckPremiumPassPopup runs the star popup, whose first landing star calls
 * AddProgressWithAnimation; that clears `Unseen` and lets the bar catch up. If a new season can
 * open instead, the same method opens it and shows the track. The popup flow enters through Step,
 * a click or an ended season through Greet. Static code finds the plate through Known, which
 * OnWake fills.
 */
using System.Numerics;
using Glintmoor.Engine;
using Glintmoor.Engine.Ui;

namespace Glintmoor.Game.Events.Season;

/// <summary>The pass in the lobby: its ticket, the stars of the running step, and how many gifts wait. New stars fly here.</summary>
public sealed class PremiumPassStatus : LevelPlate
{
    readonly Image buttonImage = new() { Stretch = true, TakesTouch = false };
    readonly Image ticketImage = new() { Left = -24, Width = 118, Height = 118, TakesTouch = false };
    readonly Label statusText = new("Collect Stars!", TextStyle.Label.At(23)) { Left = 96, Right = 92, Top = 10, Height = 30 };
    readonly Label lockedText = new("", TextStyle.Label.At(24)) { Left = 84, Right = 16, Top = 20, Height = 40 };
    readonly PremiumPassProgressView progressView = new(true, 74) { Left = 130, Bottom = 20, Width = 188 };
    readonly NoticeDot newRewardNoti = new() { Right = -14, Top = -2, Active = false };
    readonly Image arrow = new("icon-arrow-down") { Top = -70, Width = 64, Height = 64, TakesTouch = false, Active = false };
    readonly Element openParent = new() { Stretch = true };
    Element root = null!;
    /// <summary>
    /// The whole second in which OnUpdate last did its check.
    /// </summary>
    long last;
    /// <summary>
    /// True while Greet's flow runs, so that a second one can't start beside it.
    /// </summary>
    bool isBusy;

    static PremiumPassManager pass => PremiumPassManager.Instance;

    public override Element Tree()
    {
        (progressView.Medal.Right, progressView.Medal.Top) = (14, 4);
        // The view doesn't contain its medal, so it is added here. As a child of `openParent` it
        // disappears with the bar while the pass is locked.
        foreach (var part in new Element[] { statusText, progressView, progressView.Medal }) openParent.Add(part);
        var face = new Element { Stretch = true, Children = [buttonImage, openParent, lockedText, ticketImage] };
        return root = new Element
        {
            Stretch = true, Name = "Pass",
            Children = [new Button(face) { Stretch = true, Name = "PassStatus", Clicked = OnClickStatus }, newRewardNoti, arrow],
        }.With(this);
    }

    protected override void OnWake() => World.Get<Known>().Status = this;

    protected override void OnEnable()
    {
        // Refresh is a named method so that OnDisable can remove the very handler that was added
        // here.
        pass.onBuyPremium += Refresh;
        PremiumPassManager.onRewardNotify += OnNotify;
    }

    protected override void OnDisable()
    {
        pass.onBuyPremium -= Refresh;
        PremiumPassManager.onRewardNotify -= OnNotify;
    }

    void Refresh() => Redraw();

    /// <summary>
    /// Ignores the flag and counts again, because gifts behind unseen stars must stay out of the
    /// dot.
    /// </summary>
    void OnNotify(bool any) => ShowNotice();

    void ShowNotice()
    {
        var gifts = pass.WaitingWith(Seen);
        newRewardNoti.Active = gifts > 0 && !pass.IsLocked();
        newRewardNoti.Text = gifts.ToString();
    }

    // The stars that the player has seen arrive. The plate leaves out the others and their gifts until they fly.
    static int Seen => pass.TotalProgress - pass.Unseen;

    /// <summary>
    /// Returns false, and leaves the hidden parts as they were, when the pass is neither ready nor
    /// open.
    /// </summary>
    public override bool Redraw()
    {
        root.Active = pass.IsReadyOrOpen();
        if (!root.Active) return false;
        var isLocked = pass.IsLocked();
        (openParent.Active, lockedText.Active) = (!isLocked, isLocked);
        lockedText.Text = $"Unlock at level {PremiumPassManager.UnlockLevel + 1}";
        ShowNotice();
        // With a TotalProgress of 25 and 4 unseen stars, the bar shows the place of star 21 until
        // the others have flown.
        progressView.Redraw(pass.PlaceOf(Seen));
        var kind = pass.IsPremium ? "premium" : "free";
        (buttonImage.Sprite, ticketImage.Sprite) = (Sprites.Find("pass-plate-" + kind), Sprites.Find("ticket-" + kind));
        return true;
    }

    void OnClickStatus()
    {
        // Reuses the text that Redraw has written, so the message and the plate name the same
        // level.
        if (pass.IsLocked()) MessageBoxAnim.Show(lockedText.Text, 1500, 0);
        else if (pass.IsOpen()) Flow.Run(Open);
        // If a save has just come from the account, its season may not be open yet, and the lobby's popups are over. Open it now.
        else Greet();
    }

    public static async Task Open()
    {
        // The lobby's main tab first tells that the old season has ended and a new one has begun.
        if (pass.IsOver || pass.CanOpenPremiumPass()) LevelPage.coreFlowPage?.OnClickTab(CoreFlowPageType.Main);
        else await PremiumPassProgressPopup.Ask(false);
        // This method is static and so reaches the plate through Known. Gifts may have been
        // claimed or the ticket bought meanwhile, so the plate is drawn again.
        World.Current.Get<Known>().Status.OrNone()?.Redraw();
    }

    /// <summary>Lifts the plate in front of a popup, with an arrow above it, or puts it back.</summary>
    public void PointAt(bool isOn)
    {
        (root.Layer, root.Order) = isOn ? (SortingLayer.Popup, 50) : (SortingLayer.Default, -10000);
        arrow.Active = isOn;
        // The bounce loops without end (-1), so it has to be killed both before another one starts
        // and when the arrow goes away.
        Tweens.Current.KillTarget(arrow);
        if (isOn) arrow.MoveBy(new Vector2(0, -10), .5).SetEase(Ease.InOutSine).SetLoops(-1, LoopKind.BackAndForth);
    }

    // ---- In the lobby ----

    async Task<FlowResult> CheckPremiumPassPopup()
    {
        pass.Init();
        Redraw();
        if (pass.IsOpen())
        {
            if (pass.Unseen == 0) return FlowResult.WorkNothing;
            // The popup has three stars at most, but the callback counts all that are unseen: with
            // 7 unseen, 3 fly and the bar gains 7.
            await PremiumPassGainStarPopup.Ask(new(Math.Min(pass.Unseen, 3), progressView.Star, AddProgressWithAnimation));
            return FlowResult.GoToNext;
        }
        if (!pass.CanOpenPremiumPass()) return FlowResult.WorkNothing;
        // Read before pass.Open(), so that the answer describes the player as they were before
        // this season opened.
        var isFirst = PremiumPassManager.IsFirstUser;
        pass.Open();
        Redraw();
        await PremiumPassProgressPopup.Ask(isFirst);
        Redraw();
        return FlowResult.GoToNext;
    }

    // Lets the bar show the new stars, which count already.
    void AddProgressWithAnimation()
    {
        // Both are read before `Unseen` becomes 0, since `Seen` depends on it. Afterwards the old
        // gift count could no longer be worked out.
        var (stars, gifts) = (pass.Unseen, pass.WaitingWith(Seen));
        pass.Unseen = 0;
        Flow.Run(this, async () =>
        {
            await progressView.GainWithAnimation(stars);
            // Comes after the bar, so the dot doesn't announce a gift before its step has visibly
            // filled.
            ShowNotice();
            // A new gift is why "Next" has led to the lobby, so the dot jumps.
            if (pass.Waiting > gifts) await newRewardNoti.PunchScale(new(.7f), .5, 4, .5f);
        });
    }

    // ---- For developers ----

    [Cheat("Add PM Progress 3")]
    public void AddProgress3() => AddProgress(3, true);

    [Cheat("Add PM Progress 10")]
    public void AddProgress10() => AddProgress(10, true);

    [Cheat("Add PM Progress 100")]
    public void AddProgress100() => AddProgress(100, false);

    void AddProgress(int stars, bool isAnimated)
    {
        if (!pass.CanAddProgress())
        {
            Shortcut.Say(pass.IsFull ? "The pass is full." : "The pass isn't open.");
            return;
        }
        pass.AddProgress(stars);
        // Either way `Unseen` ends at 0, so these stars don't fly again at the next popup check.
        if (isAnimated) AddProgressWithAnimation();
        else pass.Unseen = 0;
        Redraw();
        Shortcut.Say($"Step {pass.CurrentStep} of {pass.GetStepCount()}");
    }

    [Cheat("Reset Premium")]
    public void ResetPremiumCheat()
    {
        pass.Reset();
        Redraw();
        Shortcut.Say("The pass begins anew, without its ticket.");
    }

    /// <summary>Once a second: if the season has ended while the player rests in the lobby, shows the next one.</summary>
    protected override void OnUpdate()
    {
        // The cast drops the fraction, so the check below runs in one frame of each second and not
        // in all of them.
        var now = (long)World.Clock.RealTime;
        if (now == last) return;
        last = now;
        if (pass.IsOver && LobbyRest.IsIdle) Greet();
    }

    /// <summary>
    /// Shows the end of the old season first and then whatever the pass has to show now. OnUpdate
    /// may call this again every second while the season is over, hence the guard; `finally` lifts
    /// it even if a popup fails.
    /// </summary>
    void Greet()
    {
        if (isBusy) return;
        isBusy = true;
        Flow.Run(this, async () =>
        {
            try
            {
                await new PremiumPassSeasonIsOverPopup.Step().OnLevelPageEnter();
                await CheckPremiumPassPopup();
                LevelPage.coreFlowPage?.Refresh();
            }
            finally { isBusy = false; }
        });
    }

    public sealed class Step : IPopupFlow
    {
        /// <summary>
        /// Without a plate the `?.` chain yields a null task, which can't be awaited, so a finished
        /// one with WorkNothing takes its place.
        /// </summary>
        public Task<FlowResult> OnLevelPageEnter() =>
            World.Current.Get<Known>().Status.OrNone()?.CheckPremiumPassPopup() ?? Task.FromResult(FlowResult.WorkNothing);

        /// <summary>
        /// Depends only on whether the pass holds the player back; the won level plays no part.
        /// </summary>
        public bool ComesBeforeNext(LevelPage.Parameter won) => !PremiumPassManager.CanMoveNextLevel();
    }

    /// <summary>
    /// Kept by the World, so that Step and the static Open can reach the plate without a reference
    /// to it.
    /// </summary>
    sealed class Known { public PremiumPassStatus? Status; }
}

/// <summary>The stars of a won level fly into the pass.</summary>
public sealed class PremiumPassGainStarPopup : Popup<PremiumPassGainStarPopup, PremiumPassGainStarPopup.Parameter, bool>
{
    /// <summary>
    /// `gainGrade` may not exceed the three trails, or the slice in CoAnimateGainStar throws.
    /// `gainAction` runs once, when the first star lands, and has to count all stars.
    /// </summary>
    public sealed record Parameter(int gainGrade, Element endTransform, Action gainAction);

    const double STAR_MOVE_DURATION = .5, Gap = .1, Appears = .18;
    readonly StarTrail[] starTrails = [.. Enumerable.Range(0, 3).Select(static _ => new StarTrail())];

    protected override string EnterSound => "";

    public override SceneObject Tree()
    {
        var root = new Element { Width = 640, Height = 1136, Children = starTrails };
        return new Canvas { Layer = SortingLayer.Popup, Children = [root] }.With(this);
    }

    protected override void Enter()
    {
        for (var i = 0; i < starTrails.Length; i++)
        {
            // Centres the row for any number of stars: three give -1, 0 and 1, so x is -126, 0 and
            // 126 with the outer ones 14 lower; two give -.5 and .5, so x is -63 and 63.
            var fromMiddle = i - (Question.gainGrade - 1) / 2f;
            starTrails[i].Active = i < Question.gainGrade;
            starTrails[i].Appear(new(fromMiddle * 126, 40 - 14 * Math.Abs(fromMiddle)), Appears);
        }
        Flow.Run(this, CoAnimateGainStar);
    }

    /// <summary>
    /// Does nothing, so the player can't close the popup early. It answers by itself once the
    /// flight is over.
    /// </summary>
    public override void OnClickClose() { }

    async Task CoAnimateGainStar()
    {
        using var held = new ScreenMultiLock();
        try
        {
            await Wait.Seconds(Appears + .06);
            List<Task> flights = [];
            foreach (var star in starTrails[..Question.gainGrade])
            {
                // Not awaited here, so the stars overlap: they start .1 s apart and each flies for
                // .5 s.
                flights.Add(Land(star, flights.Count == 0));
                await Wait.Seconds(Gap);
            }
            // Wait until all stars have landed and the bar has counted them, before another popup covers it.
            foreach (var flight in flights) await flight;
            // The bar starts when the first star lands and needs WholeGain in all, so this wait
            // after the last landing surely covers it.
            await Wait.Seconds(PremiumPassProgressView.WholeGain);
        }
        finally { Answer(true); }
    }

    async Task Land(StarTrail star, bool isFirst)
    {
        VoskSoundHelper.Play("Christmas_getstar1");
        await star.MoveStar(Question.endTransform, STAR_MOVE_DURATION);
        VoskSoundHelper.Play("Christmas_getstar2");
        // Stars land .1 s apart but a punch lasts .3 s. Completing the running one brings the goal
        // back to its resting size; just killing it would leave the next punch to start from a
        // wrong scale.
        Tweens.Current.CompleteTarget(Question.endTransform);
        _ = Question.endTransform.PunchScale(new(.35f), .3, 5, .5f);
        // The action counts everything at once. A second call would find no unseen stars and cut
        // the bar's animation short with the final state.
        if (isFirst) Question.gainAction();
    }
}

/// <summary>A star with a trail of light.</summary>
public sealed class StarTrail : Element
{
    readonly Image trail = new("pass-trail") { Y = -96, Width = 92, Height = 230, TakesTouch = false, Opacity = 0 };

    public StarTrail()
    {
        Add(trail);
        Add(new Image("star-on") { Width = 124, Height = 124, TakesTouch = false });
    }

    public void Appear(Vector2 place, double seconds)
    {
        // Stops what is left of an earlier flight, then resets all that MoveStar changes, as the
        // same trails serve each time the popup enters.
        Tweens.Current.KillTarget(this);
        (Position, Rotation, Opacity, Scale, trail.Opacity) = (place, 0, 1, new(.2f), 0);
        this.ScaleTo(1, seconds).SetEase(Ease.OutBack);
    }

    /// <summary>Flies to where `goal` is now, with the trail behind the star.</summary>
    public async Task MoveStar(Element goal, double seconds)
    {
        var from = WorldPosition;
        var way = goal.WorldPosition - from;
        // Atan2 measures from the x axis, while the star points up at rotation 0 with its trail
        // below, hence the -90: a goal straight above gives 90 - 90 = 0, one to the right gives
        // -90.
        _ = this.RotateTo(MathF.Atan2(way.Y, way.X) * 180 / MathF.PI - 90, .12);
        _ = trail.FadeTo(1, .15);
        // Shrinks the star, which is 124 wide, to the goal's width: a goal 46 wide gives a scale
        // of about .37.
        _ = this.ScaleTo(goal.Bounds.Width / 124, seconds).SetEase(Ease.InQuad);
        await this.MoveWorldTo(goal.WorldPosition, seconds).SetEase(Ease.InQuad);
        // Hides the star on arrival, where the goal's own picture takes over. Appear makes it
        // visible again.
        Opacity = 0;
    }
}
