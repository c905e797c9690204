/*
 * Draws the pieces from which the lobby's plate and the pass's track are built: medal, bar, gift
 * cells, rows and the chain. A row passes its Redraw on to its medal and its two gift cells, and
 * the animations go on from what the last Redraw has set, so Redraw has to come first. The popup
 * hands in the step and ticket that it currently draws, which can lag behind PremiumPassManager,
 * whereas clicks and the melting of a lock ask the manager itself. Rows and the chain come from a
 * pool and go back to it, so leftover tweens must be stopped before they show something else.
 */
using System.Numerics;
using Glintmoor.Engine;
using Glintmoor.Engine.Ui;

namespace Glintmoor.Game.Events.Season;

/// <summary>The number of a step; it shines once the step is reached.</summary>
public sealed class StepMedal : Element
{
    /// <summary>
    /// Lies over the unlit picture, so fading this one image is enough to switch the medal.
    /// </summary>
    readonly Image on = new("pass-step-on") { Stretch = true, TakesTouch = false };
    readonly Label number;

    public StepMedal(float size)
    {
        (Width, Height) = (size, size);
        Add(new Image("pass-step-off") { Stretch = true, TakesTouch = false });
        Add(on);
        Add(number = new Label("", TextStyle.Number.At(size * .4f)) { Y = size * .02f });
    }

    public string Text { set => number.Text = value; }

    /// <summary>
    /// With 0 seconds the change is immediate. A running fade is killed first, or it would go on
    /// and overwrite the new state.
    /// </summary>
    public void Light(bool isOn, double seconds = 0)
    {
        Tweens.Current.KillTarget(on);
        if (seconds > 0) on.FadeTo(isOn ? 1 : 0, seconds);
        else on.Opacity = isOn ? 1 : 0;
    }
}

/// <summary>A bar with the stars that the running step has and needs, and a medal with the step's number.</summary>
public sealed class PremiumPassProgressView : Element
{
    /// <summary>
    /// The time in which GainWithAnimation adds its stars, however many there are. The star popup
    /// waits just as long before it closes.
    /// </summary>
    public const double WholeGain = .35;
    readonly ProgressBar progressFill;
    readonly Label progressText;
    /// <summary>
    /// The place that the texts show. AnimateMax and GainWithAnimation continue from it, so Redraw
    /// must have set it before.
    /// </summary>
    ProgressData shown;

    static PremiumPassManager pass => PremiumPassManager.Instance;

    /// <summary>Only contains the bar and its star. The owner must add `Medal` itself, wherever it belongs.</summary>
    public PremiumPassProgressView(bool isSmall, float medal)
    {
        var star = isSmall ? 46 : 62;
        progressFill = isSmall ? new("gauge-track", "gauge-fill") { Left = 0, Right = 0 } : new() { Left = 0, Right = 0 };
        Height = progressFill.Height;
        Add(progressFill);
        Add(progressText = new Label("", TextStyle.Label.At(isSmall ? 20 : 26)));
        Add(Star = new Image("star-on") { Left = -star * .62f, Width = star, Height = star, TakesTouch = false });
        Medal = new StepMedal(medal);
        // Lit once and for good: this medal names the running step and, unlike those on the track,
        // has no unlit state.
        Medal.Light(true);
    }

    /// <summary>Stars land here.</summary>
    public Image Star { get; }
    /// <summary>
    /// Not a child of this view. Until the owner adds it to its own tree, it gets its number but
    /// isn't seen.
    /// </summary>
    public StepMedal Medal { get; }

    public void Redraw(ProgressData place)
    {
        Tweens.Current.KillTarget(progressFill);
        // The cast avoids integer division: 3 of 12 stars give .25 instead of 0. The requirement
        // has to be above 0.
        progressFill.Value = place.progress / (float)place.requirement;
        Show(place);
    }

    /// <summary>
    /// Changes only the texts and `shown`; the bar's fill is left to the caller, so that it can run
    /// there by an animation.
    /// </summary>
    void Show(ProgressData place)
    {
        shown = place;
        // A locked pass shows "0/0", a running step for example "3/12", and a place behind the
        // last step "Completed!".
        progressText.Text = pass.IsLocked() ? "0/0"
            : place.step < pass.GetStepCount() ? $"{place.progress}/{place.requirement}"
            : "Completed!";
        // Steps count from 0 and players from 1, so step 4 reads "5". The cap keeps a finished
        // track of 30 steps at "30" instead of "31".
        Medal.Text = pass.IsLocked() ? "1" : Math.Min(place.step + 1, pass.GetStepCount()).ToString();
    }

    /// <summary>
    /// Fills the bar for the step that is shown. The text jumps to the full count at once, while
    /// only the bar takes the time.
    /// </summary>
    public async Task AnimateMax(double duration)
    {
        Show(shown with { progress = shown.requirement });
        await progressFill.FillTo(1, duration).SetEase(Ease.Linear);
    }

    public async Task AnimateCurrent(ProgressData place, double duration)
    {
        // Empties the bar, then writes the final count over the 0, so the bar always fills from
        // the left to `place`, even if the step hasn't changed.
        Redraw(place with { progress = 0 });
        Show(place);
        await progressFill.FillTo(place.progress / (float)place.requirement, duration).SetEase(Ease.OutQuad);
    }

    /// <summary>Adds the new stars one by one to those that the bar shows.</summary>
    public async Task GainWithAnimation(int amount)
    {
        // Stops at the end of the track, where no further step could take the remaining stars.
        for (var i = 0; i < amount && shown.step < pass.GetStepCount(); i++)
        {
            Show(shown with { progress = shown.progress + 1 });
            // The stars share WholeGain, so one star takes .35 s and seven take .05 s each.
            await progressFill.FillTo(shown.progress / (float)shown.requirement, WholeGain / amount).SetEase(Ease.Linear);
            // Only a full step goes on to the lines below, which start the next one at 0. With 11
            // of 12 shown and 3 new stars, the bar reaches 12, moves on, and ends at 2.
            if (shown.progress < shown.requirement) continue;
            _ = Medal.PunchScale(new(.25f), .35, 4, .5f);
            Redraw(new(shown.step + 1, 0, pass.GetRequirement(shown.step + 1)));
        }
        // Ends on the pass's own numbers, whatever the steps above have added up to.
        Redraw(pass.GetCurrentData());
    }
}

/// <summary>One gift with its count, or with its minutes if it's unlimited for a time.</summary>
public sealed class PremiumPassRewardItemView : Element
{
    readonly Image rewardImage = new() { Stretch = true, KeepsAspect = true, TakesTouch = false };
    readonly Image infinite = new("reward_timer") { Stretch = true, KeepsAspect = true, TakesTouch = false };
    readonly Image sizeUp = new("icon-arrow-up") { TakesTouch = false };
    readonly Label countText;

    /// <param name="overhang">how far the count stands out to the right</param>
    public PremiumPassRewardItemView(float size = 94, float overhang = 8)
    {
        (Width, Height) = (size, size);
        sizeUp.Width = size * .42f;
        sizeUp.Height = size * .42f;
        sizeUp.Right = -size * .04f;
        sizeUp.Top = -size * .04f;
        foreach (var part in new Element[] { rewardImage, infinite, sizeUp }) Add(part);
        // The text grows with the picture but never falls below 20: a size of 84 gives about 23.5,
        // while sizes under about 71 stay at 20.
        Add(countText = new Label("", TextStyle.Number.At(MathF.Max(20, size * .28f)))
        {
            Right = -overhang, Bottom = -7, Width = size, Height = size * .36f, Align = Align.End,
        });
    }

    /// <summary>
    /// Set this before Redraw, which leaves room below the picture only if the count is visible.
    /// </summary>
    public bool ShowsCount { set => countText.Active = value; }
    /// <summary>
    /// Kept from the last Redraw, because Animate has to tell the coin display what is flying.
    /// </summary>
    public string rewardName { get; private set; } = "";

    public static string DrawSprite(string id, int count) => Goods.Of(id).PictureOf(count);

    public void Redraw(CustomReward reward)
    {
        // Null for a plain gift. A box gets its chest's small picture and no count, as it holds
        // several things with counts of their own.
        var box = reward as CustomCompositeReward;
        rewardName = reward.id;
        var picture = box != null ? $"img_{box.Chest}_small"
            : reward.sizeUp ? "icon_coinbank_full"
            : DrawSprite(reward.id, reward.count);
        rewardImage.Sprite = SpriteCacheHelper.Get(picture);
        (infinite.Active, sizeUp.Active) = (RewardData.Item.IsTimed(reward.id, reward.count), reward.sizeUp);
        // Leaves room for the minutes below the stopwatch.
        foreach (var part in new[] { rewardImage, infinite })
            (part.Top, part.Bottom) = infinite.Active && countText.Active ? (-Height * .05f, Height * .13f) : (0, 0);
        countText.Text = box == null ? RewardData.Item.NumberOf(reward.id, reward.count) : "";
    }

    /// <summary>Draws the gift faintly once it's taken.</summary>
    public bool IsTaken { set => rewardImage.Opacity = infinite.Opacity = sizeUp.Opacity = countText.Opacity = value ? .35f : 1; }

    /// <summary>Lets the gift fly to the player's things. Ends when it has arrived.</summary>
    public Task Animate() =>
        MasterOverlay.Coin is { } coins ? coins.GainAnimationUiAsync(WorldPosition, rewardName, null) : Task.CompletedTask;
}

/// <summary>A step's gift on one of the two tracks: locked, ready to claim, or received.</summary>
public sealed class PremiumPassRewardView : Element, IPointerClick
{
    const string NeedsStars = "Collect more stars to unlock this stage and get this reward!";
    const string NeedsTicket = "Activate the Glint Ticket to get this reward!";
    /// <summary>
    /// How far right of the middle the lock, the tick and the button sit. They share one place, and
    /// Redraw chooses which of them is visible.
    /// </summary>
    const float State = 58;
    readonly bool isPremium;
    readonly Image unlockedBackground;
    readonly PremiumPassRewardItemView itemView = new(84) { Left = 24, Top = 11 };
    readonly Image locked = new() { X = State, Y = 4, Width = 62, Height = 62, TakesTouch = false };
    readonly Image received = new("icon-check") { X = State, Y = 4, Width = 62, Height = 62, TakesTouch = false };
    readonly Button claim = new("Claim") { X = State, Y = 4, Width = 118, Height = 58, TextSize = 25 };
    /// <summary>
    /// This and `isReached` are what the last Redraw was given; clicks and AnimateUnlock judge by
    /// them.
    /// </summary>
    CustomReward? reward;
    bool isReached;

    static PremiumPassManager pass => PremiumPassManager.Instance;

    public PremiumPassRewardView(bool isPremium)
    {
        this.isPremium = isPremium;
        (Width, Height, TakesTouch) = (252, 116, true);
        var sprite = isPremium ? "pass-cell-premium" : "pass-cell-free";
        Add(new Image(sprite + "-off") { Stretch = true, TakesTouch = false });
        Add(unlockedBackground = new Image(sprite) { Stretch = true, TakesTouch = false });
        foreach (var part in new Element[] { itemView, locked, received, claim }) Add(part);
    }

    /// <summary>
    /// Null while gifts may not be claimed, which hides the button. Set it before Redraw, since the
    /// button's visibility is decided there.
    /// </summary>
    public Action<int, bool>? OnClaim { get; set; }

    /// <param name="isOpen">whether the track is drawn as open, which comes a moment after the ticket was bought</param>
    public void Redraw(int step, CustomReward reward, bool isReached, bool isOpen, double seconds)
    {
        (this.reward, this.isReached) = (reward, isReached);
        itemView.Redraw(reward);
        var isReceived = isPremium
            ? !PremiumPassManager.CanReceivePremiumStepReward(step)
            : !PremiumPassManager.CanReceiveFreeStepReward(step);
        // The free track is drawn with `isOpen` true, so only stars can lock it. The premium track
        // needs both the step and the ticket.
        var isLocked = !isReached || !isOpen;
        // The tick needs the step to be reached as well, because the check above alone doesn't
        // look at the step that is drawn.
        itemView.IsTaken = received.Active = isReached && isReceived;
        // Melting, popping or stamping may still be running here, and would go on changing the
        // values set below.
        foreach (var part in new SceneObject[] { unlockedBackground, locked, received, claim }) Tweens.Current.KillTarget(part);
        (locked.Active, locked.Opacity, locked.Scale) = (isLocked, 1, Vector2.One);
        // A reached step is locked only for want of the ticket, and its lock looks different from
        // that of a step that still needs stars.
        locked.Sprite = Sprites.Find(isReached ? "pass-lock" : "pass-lock-off");
        (claim.Active, claim.Scale) = (!isLocked && !isReceived && OnClaim != null, Vector2.One);
        claim.Name = $"Claim{(isPremium ? "Premium" : "Free")}{step + 1}";
        // Reads OnClaim at the time of the click, so a handler that has been replaced since isn't
        // called.
        claim.Clicked = () => OnClaim?.Invoke(step, isPremium);
        // The background follows the stars alone: a reached premium cell lights up even while the
        // ticket is missing.
        if (seconds > 0) unlockedBackground.FadeTo(isReached ? 1 : 0, seconds);
        else unlockedBackground.Opacity = isReached ? 1 : 0;
        if (seconds > 0 && claim.Active)
        {
            // Starts at size 0 and pops up after 40% of the fade: with .5 seconds that is .2 s.
            claim.Scale = default;
            claim.ScaleTo(1, .25).SetEase(Ease.OutBack).SetDelay(seconds * .4);
        }
    }

    /// <summary>Lets the tick drop onto a gift that was just taken.</summary>
    public void Stamp()
    {
        // Changes only the size. Redraw must have made the tick visible already, as it does right
        // after a claim.
        received.Scale = new(2);
        received.ScaleTo(1, .3).SetEase(Ease.OutBack);
    }

    /// <summary>Melts the lock after the ticket was bought. Returns false if there's no lock to melt.</summary>
    public bool AnimateUnlock(double seconds)
    {
        // The pass must have the ticket while the cell is still drawn with its lock, so this has
        // to run before the row is redrawn as open. The popup stops melting at the first row that
        // returns false.
        if (!locked.Active || !isReached || !pass.IsPremium) return false;
        locked.FadeTo(0, seconds);
        // The lock is flattened and faded but stays active. The Redraw that follows in the popup
        // removes it and settles the button's state.
        locked.ScaleTo(new Vector2(1.25f, .3f), seconds).SetEase(Ease.InQuad);
        (claim.Active, claim.Scale) = (true, default);
        claim.ScaleTo(1, .25).SetEase(Ease.OutBack).SetDelay(seconds * .8);
        return true;
    }

    /// <summary>A click on a box's picture shows its contents. Any other click takes the gift, or tells why it's locked.</summary>
    public void OnPointerClick(PointerEvent e)
    {
        if (!AnswersTouch) return;
        // X is 0 in the middle of the cell. The picture covers about -102 to -18, so the left half
        // asks for the contents and the right half belongs to the lock or button.
        if (reward is CustomCompositeReward box && ToLocal(e.Position).X < 0) ShowBubble(box, itemView, isPremium);
        else if (claim.Active) claim.Click();
        else if (!isReached) MessageBoxAnim.Show(NeedsStars, 1500, 0);
        else if (isPremium && !pass.IsPremium) MessageBoxAnim.Show(NeedsTicket, 1500, 0);
    }

    public static void ShowBubble(CustomCompositeReward box, Element at, bool isRight)
    {
        // Climbs to the topmost element, so that the bubble is placed in its coordinates and
        // doesn't belong to a single row.
        var layer = at;
        while (layer.Parent is Element up) layer = up;
        RewardBubble.Show(box.Items, layer.ToLocal(at.WorldPosition) + new Vector2(0, 112), layer, isRight, 1);
    }

    /// <summary>
    /// Without the ticket that is the reason given, however many stars there are; with it, only
    /// stars can be missing.
    /// </summary>
    public static void TellWhyLastIsLocked() => MessageBoxAnim.Show(pass.IsPremium ? NeedsStars : NeedsTicket, 1500, 0);
}

/// <summary>One step of the track.</summary>
public sealed class PremiumPassStepView : Recycler, ITemplate
{
    /// <summary>
    /// Also the distance between rows: the popup uses it to work out which rows are in sight and
    /// how far the ticket's light runs.
    /// </summary>
    public const float Height = 128;
    readonly Image line = new("pass-line-on") { Width = 24, Bottom = -2, TakesTouch = false };
    readonly Image unlit = new("pass-line") { Width = 24, Bottom = -2, TakesTouch = false };
    readonly StepMedal stepText = new(78);
    readonly PremiumPassRewardView freeReward = new(false) { Left = 16 }, premiumReward = new(true) { Right = 16 };
    readonly Ring shine = new() { Tint = "#ffc23a", Radius = Curve.From(20).To(74, .35f), Width = Curve.From(44).To(0, .35f, Ease.InSine) };

    public SceneObject Tree() => new Element
    {
        Width = 640, Height = Height,
        Children =
        [
            unlit,
            line,
            freeReward,
            premiumReward,
            shine,
            stepText,
        ],
    }.With(this);

    public void Redraw(int stepOrder, CustomStepInfo info, int currentStep, bool isPremium, double seconds, Action<int, bool>? claimed)
    {
        // `currentStep` counts the reached steps, so 3 lights the rows 0, 1 and 2, and row 3 is
        // the one being filled.
        var isReached = stepOrder < currentStep;
        stepText.Text = (stepOrder + 1).ToString();
        stepText.Light(isReached, seconds);
        // The path comes from behind the page's head, and ends at the last gift.
        line.Top = unlit.Top = stepOrder == 0 ? -Height : -2;
        line.Bottom = unlit.Bottom = stepOrder == CustomPremiumPass.Instance.CustomSteps.Length - 1 ? -16 : -2;
        // A row may be redrawn in the middle of a fade, which would otherwise go on towards the
        // old state.
        Tweens.Current.KillTarget(line);
        if (seconds > 0) line.FadeTo(isReached ? 1 : 0, seconds);
        else line.Opacity = isReached ? 1 : 0;
        // Comes before the two Redraw calls, which decide by the handler whether to offer the
        // button.
        freeReward.OnClaim = premiumReward.OnClaim = claimed;
        // Only the first gift of each list is drawn.
        freeReward.Redraw(stepOrder, info.freeRewards[0], isReached, true, seconds);
        premiumReward.Redraw(stepOrder, info.premiumRewards[0], isReached, isPremium, seconds);
    }

    public void AnimateShine()
    {
        shine.Play();
        // Brings a medal that is still popping to its end first, so the new pop starts from the
        // normal size.
        Tweens.Current.CompleteTarget(stepText);
        _ = TweenVerbs.Sequence(stepText)
            .Append(stepText.ScaleTo(1.2f, .12).SetEase(Ease.OutQuad))
            .Append(stepText.ScaleTo(1, .25).SetEase(Ease.OutBack));
    }

    public bool AnimatePremiumUnlock(double seconds) => premiumReward.AnimateUnlock(seconds);
    public void Stamp(bool isPremium) => (isPremium ? premiumReward : freeReward).Stamp();
}

/// <summary>The chain before the first step that isn't reached.</summary>
public sealed class PremiumPassLockView : Recycler, ITemplate
{
    public const double Opens = .6, Closes = .6;
    /// <summary>
    /// The distance between the middles of two neighbouring links.
    /// </summary>
    const float Link = 64;

    // Enough links for the widest window. The number is even, as the padlock hangs between two links.
    const int Links = 2 * ((int)(Screen.Widest / Link / 2) + 1);
    /// <summary>
    /// Made once and kept with the view, so unlocking must be undone by LockIdle before the chain
    /// is shown again.
    /// </summary>
    readonly Image[] links = [.. Enumerable.Range(0, Links).Select(static _ => new Image("pass-chain") { TakesTouch = false })];
    readonly Image padlock = new("lock") { Width = 68, Height = 68, TakesTouch = false };
    /// <summary>
    /// Holds links and padlock, so a new chain can drop as a whole while the unlocking moves each
    /// part by itself.
    /// </summary>
    readonly Element swing = new();

    public SceneObject Tree()
    {
        foreach (var link in links) swing.Add(link);
        swing.Add(padlock);
        return new Element { Children = [swing] }.With(this);
    }

    /// <summary>
    /// Spreads the links evenly around 0. With ten links, the first is at -288, the middle two at
    /// -32 and 32, and the last at 288.
    /// </summary>
    static float PlaceOf(int link) => (link - (Links - 1) / 2f) * Link;

    /// <summary>
    /// Puts the chain together again after AnimateStepUnlock has scattered and faded its parts.
    /// Tweens are stopped first, or late links would drift off again.
    /// </summary>
    public void LockIdle()
    {
        Still();
        for (var i = 0; i < Links; i++) (links[i].Position, links[i].Rotation, links[i].Opacity) = (new(PlaceOf(i), 0), 0, 1);
        padlock.Position = new(0, -4);
        padlock.Rotation = 0;
        padlock.Opacity = 1;
        padlock.Scale = Vector2.One;
        swing.Position = default;
    }

    void Still()
    {
        foreach (var part in links.Append<SceneObject>(padlock).Append(swing)) Tweens.Current.KillTarget(part);
    }

    /// <summary>The lock hops and falls, and the links scatter to both sides.</summary>
    public async Task AnimateStepUnlock()
    {
        // The hop takes .12 s; the fall, turn and fade then run together for .3 s, so the padlock
        // is gone before the method returns.
        _ = TweenVerbs.Sequence(padlock)
            .Append(padlock.MoveTo(new Vector2(0, 44), .12).SetEase(Ease.OutQuad))
            .Append(padlock.MoveTo(new Vector2(14, -190), .3).SetEase(Ease.InQuad))
            .Join(padlock.RotateTo(-70, .3))
            .Join(padlock.FadeTo(0, .3).SetEase(Ease.InCubic));
        for (var i = 0; i < Links; i++)
        {
            var (place, side) = (PlaceOf(i), PlaceOf(i) < 0 ? -1 : 1);
            // The break runs outwards from the middle: a link 260 away waits .1 + .1 = .2 s. The
            // cap keeps links at the far ends from waiting longer than .51 s.
            var after = .1 + Math.Min(Math.Abs(place) / 2600, .41);
            var chance = World.Effects;
            var end = new Vector2(place + side * chance.Range(60f, 190f), -chance.Range(80f, 220f));
            _ = links[i].JumpTo(end, chance.Range(30f, 80f), 1, .5).SetDelay(after);
            _ = links[i].RotateTo(side * -chance.Range(60f, 260f), .5).SetDelay(after);
            _ = links[i].FadeTo(0, .5).SetEase(Ease.InQuad).SetDelay(after);
        }
        // Returns while links are still fading, as even one 32 from the middle ends at about .61
        // s. LockIdle or Release stops whatever is left.
        await Wait.Seconds(Opens);
    }

    /// <summary>A new chain drops in from above and swings once.</summary>
    public async Task AnimateStepLock()
    {
        LockIdle();
        // Has to follow LockIdle, which sets the position back to 0.
        swing.Position = new(0, 260);
        swing.Opacity = 0;
        _ = swing.FadeTo(1, .1);
        // Falls 14 too far in .22 s and springs back in .3 s, so the chain hangs still shortly
        // before Closes is over.
        _ = TweenVerbs.Sequence(swing)
            .Append(swing.MoveTo(new Vector2(0, -14), .22).SetEase(Ease.InQuad))
            .Append(swing.MoveTo(default, .3).SetEase(Ease.OutBack, 3));
        _ = padlock.PunchRotation(16, Closes, 4, .7f).SetDelay(.2);
        await Wait.Seconds(Closes);
    }

    /// <summary>
    /// LockIdle doesn't touch the opacity of `swing`, so a chain given back during its fade-in
    /// would return from the pool half transparent without this reset.
    /// </summary>
    public override void Release()
    {
        Still();
        swing.Opacity = 1;
        base.Release();
    }
}
