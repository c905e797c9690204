/*
 * Shows the season pass's smaller popups: the news of a season, the rules, the ticket offers, two
 * celebrations and the gifts left from earlier seasons. Tree builds a popup's elements, and Enter
 * fills them from PremiumPassManager or from Question, the value that the popup was asked with.
 * The ticket offers answer true only after their own purchase succeeds. The unlock and reward
 * popups ignore OnClickClose and answer when their animation ends. Where coins fly, the coin
 * display holds their sum back first and is updated after the wait for the flight.
 */
using System.Numerics;
using Glintmoor.Engine;
using Glintmoor.Engine.Ui;
using Glintmoor.Game.Monetization.Store;

namespace Glintmoor.Game.Events.Season;

/// <summary>Announces a new season. `Question` is the pass's plate in the lobby, at which an arrow then points, or null.</summary>
public sealed class PremiumPassStartPopup : Popup<PremiumPassStartPopup, PremiumPassStatus?, bool>
{
    readonly UINumberImage numberImage = new() { Top = 214, Height = 96 };

    public override SceneObject Tree()
    {
        numberImage.Style = TextStyle.Praise.At(92);
        return Page(480, 540, new Ribbon("New season!"), true,
            new PageRays(top: -50),
            new Image("ticket-free") { Left = 62, Top = 56, Width = 180, Height = 180, TakesTouch = false },
            new Glint(170) { Right = 64, Top = 58, Mood = GlintMood.Happy },
            numberImage,
            new Label("Your stars open gifts.\nHow far will you get?", TextStyle.Heading.At(24)) { Top = 318, Width = 420, Height = 70 },
            new Button("Let's go!") { Bottom = 34, Width = 290, Height = 100, Name = "Begin", Clicked = OnClickClose });
    }

    protected override void Enter()
    {
        numberImage.Display(PremiumPassManager.CurrentSeason);
        // Without a plate in the lobby there's nothing to point at, and the popup works as usual.
        Question?.PointAt(true);
    }

    public override void OnWillLeave()
    {
        base.OnWillLeave();
        // The plate belongs to the lobby and not to this popup, so the arrow has to be switched
        // off here or it would stay on.
        Question?.PointAt(false);
    }
}

/// <summary>How the pass works, in three lines.</summary>
public sealed class PremiumPassInfoPopup() : RulesPopup<PremiumPassInfoPopup>("Glint Pass",
    ("star-on", "Collect stars", "Each new star takes you further along the path."),
    ("img_BrownChest_small", "Open gifts", "Every step has one for you. Take it whenever you like."),
    ("ticket-premium", "Glint Ticket", "A second, larger gift at each step, and one at the very end."));

/// <summary>Sells the season's ticket. Answers true if the player has bought it; the purchase is saved by then.</summary>
public abstract class TicketPopup<TSelf>(string more) : Popup<TSelf, bool> where TSelf : TicketPopup<TSelf>
{
    /// <summary>
    /// The price in Enter, the purchase and the pass's own progress popup use this one ID, so the
    /// price shown is that of the item sold.
    /// </summary>
    public const string ShopID = "magicticketvol2";
    const string Place = "SEASON_PREMIUMPASS";

    readonly Button buy = new("", ButtonStyle.Gold) { Bottom = 34, Width = 310, Height = 100, Name = "BuyPass" };
    readonly RemoveAdsSign removeAdsSign = new() { Right = 24, Bottom = 38 };

    /// <summary>
    /// Makes one row of the offer. Its height of 58 counts in the popup's height, which Tree works
    /// out by hand.
    /// </summary>
    static Element Line(string picture, string text) => new Row
    {
        Width = 400, Height = 58, Spacing = 14, Justify = Align.Start,
        Children =
        [
            new Image(picture) { Width = 58, Height = 58, KeepsAspect = true, TakesTouch = false },
            new Label(text, TextStyle.Label.At(23)),
        ],
    };

    public override SceneObject Tree()
    {
        buy.Clicked = () => Flow.Run(OnClickPurchase);
        var rays = new Image("fx-rays") { Top = -170, Width = 640, Height = 640, Opacity = .2f, TakesTouch = false }
            .With(new ShineRotate { zSpeed = -10 });
        var lines = new Column
        {
            Top = 268, Spacing = 8,
            Children =
            [
                Line("img_BlackChest_small", "A second gift at each step"),
                Line("img_StarChest_small", "The last gift after step 30"),
                Line("icon_coinbank_full", "A larger coin bank"),
            ],
        };
        // The additional row is 58 high and the column's spacing is 8, which is why the popup
        // grows by 66, from 620 to 686. Change these numbers together.
        if (more.Length > 0) lines.Add(Line("icon-plus", more));
        return Over(new Element
        {
            Width = 520,
            Height = 620 + (more.Length > 0 ? 66 : 0),
            TakesTouch = true,
            Children =
            [
                new Card("bg_starterbundle") { Stretch = true, TakesTouch = false },
                new Clip { Left = 12, Right = 12, Top = 12, Bottom = 16, Children = [rays] },
                new Image("ticket-premium") { Top = 26, Width = 250, Height = 250, TakesTouch = false }
                    .With(new TweenAnim { tweenType = TweenAnim.TweenType.Scale, targetValue = new(1.04f), duration = 1, isLoop = false }),
                lines, buy, removeAdsSign,
                new Ribbon("Glint Ticket") { Top = -58 },
                new CloseButton { Top = -34, Right = -26, Name = "Close", Clicked = OnClickClose },
            ],
        });
    }

    protected override void Enter()
    {
        // The button is made without a text, so its label gets the price here.
        InAppPurchaseEx.UpdateItemServerPrice(HarrowbyInstance.Instance?.GetShopItemByID(ShopID), buy.GetInChildren<Label>());
        removeAdsSign.SetUI(true);
    }

    /// <summary>
    /// Runs the purchase inside Once. The popup answers only on success; otherwise it stays open
    /// and the player can try again or close it.
    /// </summary>
    Task OnClickPurchase() => Once(async () =>
    {
        // A purchase that doesn't go through ends here, before the curtain is changed, so a later
        // close keeps its usual look.
        if (!await InAppPurchaseEx.PurchaseAsync(ShopID, Place)) return;
        // The dark screen that celebrates the ticket follows at once.
        if (Object.Get<ScaleAnimation>() is { } animation) animation._outCurtainAlpha = NearlyNight;
        Answer(true);
    });

    public override void OnClickClose()
    {
        // A click is ignored while the popup is busy, so it can't answer false in the middle of
        // that work.
        if (!IsBusy) Answer(false);
    }

    /// <summary>Closes the popup if the player has bought the ticket elsewhere, for example in the shop in front of it.</summary>
    protected override void OnUpdate()
    {
        // This goes through OnClickClose, so the answer is false although the player now has the
        // ticket: true stands for a purchase made here. IsInFront delays the closing until nothing
        // covers the popup.
        if (PremiumPassManager.Instance.IsPremium && IsInFront) OnClickClose();
    }
}

public sealed class PremiumPassPurchasePopup() : TicketPopup<PremiumPassPurchasePopup>("");

/// <summary>Offers the ticket to a player who is out of moves.</summary>
public sealed class PremiumPassPurchaseWith5MovePopup() : TicketPopup<PremiumPassPurchaseWith5MovePopup>("7 more moves, right now");

/// <summary>Celebrates new steps, or the second track that the ticket opens. `Parameter.ticket` is the picture that the ticket flies from.</summary>
public sealed class PremiumPassUnlockPopup : Popup<PremiumPassUnlockPopup, PremiumPassUnlockPopup.Parameter, bool>
{
    /// <summary>
    /// Chooses the animation in Enter: STAGE shows a gift and the step reached, MAGIC_TICKET the
    /// flying ticket.
    /// </summary>
    public enum UnlockType { STAGE, MAGIC_TICKET }
    /// <summary>
    /// Only the ticket's animation reads `ticket`. It may be null, or gone by the time the flight
    /// starts; the ticket then begins in the middle at full size.
    /// </summary>
    public sealed record Parameter(UnlockType unlockType, Element? ticket);

    readonly Image rays = new("fx-rays") { Width = 1300, Height = 1300, Tint = "#ffd28a", TakesTouch = false };
    readonly Image ticket = new("ticket-premium") { Width = 300, Height = 300, TakesTouch = false };
    readonly Image gift = new("img_GoldChest_small") { Y = 20, Width = 220, Height = 220, TakesTouch = false };
    readonly Label words = new("", TextStyle.Praise.At(60)) { Y = 200, Width = 620 };
    readonly Label more = new("", TextStyle.Label.At(27)) { Y = -148, Width = 600 };
    /// <summary>
    /// In half a second the ring's radius grows from 60 to 440 while its width shrinks from 150 to
    /// nothing.
    /// </summary>
    readonly Ring burst =
        new() { Tint = "#ffc23a", Radius = Curve.From(60).To(440, .5f), Width = Curve.From(150).To(0, .5f, Ease.InSine), Heat = .12f };
    readonly Particles sparks = new(Sparkle.Burst);

    protected override MasterOverlay.OverlayMode? TopBar => MasterOverlay.OverlayMode.Hide;
    /// <summary>
    /// TicketPopup gives its closing curtain the same value after a purchase, so the darkness
    /// carries over from one popup to the next.
    /// </summary>
    public override float Darkness => NearlyNight;

    public override SceneObject Tree() => Over(new Element
    {
        Width = 640, Height = 1136,
        Children = [rays.With(new ShineRotate { zSpeed = -14 }), burst, gift, ticket, sparks, words, more],
    });

    protected override void Enter()
    {
        (ticket.Active, gift.Active, words.Opacity, more.Opacity, rays.Opacity) = (false, false, 0, 0, 0);
        // Enter can't wait for the animation, so it runs as a flow. What the animation reveals has
        // been hidden just before.
        Flow.Run(this, async () =>
        {
            // The finally block answers even if the animation throws. As OnClickClose is empty,
            // the player would otherwise be left with a popup that can't be closed.
            try { await (Question.unlockType == UnlockType.STAGE ? CoAnimateStateUnlock() : CoAnimateTicketUnlock()); }
            finally { Answer(true); }
        });
    }

    /// <summary>Does nothing, as the popup closes by itself.</summary>
    public override void OnClickClose() { }

    /// <summary>
    /// Starts the light and the words together and returns at once; the callers do the waiting. The
    /// last tween to end is that of the smaller text, after .2 + .3 = .5 seconds.
    /// </summary>
    void Burst(string title, string text)
    {
        burst.Play();
        sparks.Play();
        (words.Text, more.Text, words.Scale) = (title, text, new(.3f));
        _ = rays.FadeTo(.3f, .2);
        _ = words.FadeTo(1, .1);
        _ = words.ScaleTo(1, .3).SetEase(Ease.OutBack);
        _ = more.FadeTo(1, .3).SetDelay(.2);
    }

    /// <summary>
    /// Takes .5 + 1.7 = 2.2 seconds. The first wait lets the words from Burst appear in full before
    /// the gift shakes.
    /// </summary>
    async Task CoAnimateStateUnlock()
    {
        gift.Active = true;
        gift.Scale = new(.4f);
        _ = gift.ScaleTo(1, .35).SetEase(Ease.OutBack);
        Burst("New gifts!", $"You've reached step {PremiumPassManager.Instance.CurrentStep}");
        await Wait.Seconds(.5);
        _ = gift.PunchRotation(8, .8, 10, .8f);
        await Wait.Seconds(1.7);
    }

    // The ticket starts where the player pressed it, flies to the middle, turns once, and bursts into light.
    async Task CoAnimateTicketUnlock()
    {
        // While the popup still opens, it's scaled, and positions in it aren't right yet.
        await PopupManager.Settled();
        VoskSoundHelper.Play("Christmas_buyMagicTicket");
        ticket.Active = true;
        // The turn below ends at -360. If the popup is shown again, the ticket has to start from 0
        // or it wouldn't turn.
        ticket.Rotation = 0;
        (ticket.Position, ticket.Scale) = (default, Vector2.One);
        // The element was passed in before this popup opened and may have been removed since, so
        // null isn't the only case to check.
        if (Question.ticket is { } from && from.Exists())
        {
            ticket.WorldPosition = from.WorldPosition;
            // Makes the ticket as wide as its source. A source 150 wide gives 150 / 300, a scale
            // of .5.
            ticket.Scale = new(from.Bounds.Width / ticket.Size.X);
        }
        // The punch is a share of the present scale, so a small ticket doesn't jump too far: .06
        // at a scale of .5. It lasts .6 seconds and is over before the next scale tween starts at
        // .75.
        _ = ticket.PunchScale(ticket.Scale * .12f, .6, 5, .6f);
        await Wait.Seconds(.75);
        // Turn, growth and flight last .6 seconds each and run together, so waiting for the move
        // alone is enough.
        _ = ticket.RotateTo(-360, .6).SetEase(Ease.InOutSine);
        _ = ticket.ScaleTo(1, .6).SetEase(Ease.OutQuad);
        await ticket.MoveTo(default, .6).SetEase(Ease.InOutSine);
        Burst("Glint Ticket!", "A second gift waits at each step");
        await ticket.ScaleTo(1.5f, .1);
        await ticket.ScaleTo(1, .1).SetEase(Ease.OutQuad);
        await Wait.Seconds(1.6);
        await ticket.ScaleTo(0, .2).SetEase(Ease.InBack);
    }
}

/// <summary>Shows one gift flying to the player's things. The player owns it already.</summary>
public sealed class PremiumPassRewardPopup : Popup<PremiumPassRewardPopup, CustomReward, bool>
{
    readonly PremiumPassRewardItemView rewardView = new(190);
    readonly Image rays = new("fx-rays") { Width = 760, Height = 760, Opacity = .3f, Tint = "#ffd28a", TakesTouch = false };

    protected override MasterOverlay.OverlayMode? TopBar => MasterOverlay.OverlayMode.VisibleCoinWithoutPlus;

    public override SceneObject Tree() =>
        Over(new Element { Width = 640, Height = 1136, Children = [rays.With(new ShineRotate { zSpeed = -14 }), rewardView] });

    protected override void Enter()
    {
        rewardView.Redraw(Question);
        rewardView.Active = true;
        // The player owns the coins already, so the display would show them before they land.
        // UpdateCoin brings it up to date after the flight.
        MasterOverlay.Coin?.HoldBack(Question.Items.Sum(static i => i.coinCount));
        Flow.Run(this, CoAnimateReward);
    }

    /// <summary>
    /// Does nothing, as CoAnimateReward answers by itself.
    /// </summary>
    public override void OnClickClose() { }

    async Task CoAnimateReward()
    {
        // The lock is released when the method ends, which is after the finally block has
        // answered.
        using var held = new ScreenMultiLock();
        try
        {
            rewardView.Scale = new(.3f);
            await rewardView.ScaleTo(1, .3).SetEase(Ease.OutBack);
            await Wait.Seconds(.25);
            // The flight starts while the view is still visible, and the view is hidden right
            // after. Waiting for the flight first would leave the gift standing in the middle
            // meanwhile.
            var flight = rewardView.Animate();
            rewardView.Active = false;
            await flight;
            MasterOverlay.Coin?.UpdateCoin();
        }
        finally { Answer(true); }
    }
}

/// <summary>Gives the player the gifts that they didn't take in earlier seasons.</summary>
public sealed class PremiumPassSeasonIsOverPopup : Popup<PremiumPassSeasonIsOverPopup>
{
    /// <summary>
    /// The field has two rows of this many views, so it shows up to ten gifts.
    /// </summary>
    const int PerRow = 5;
    readonly PremiumPassRewardItemView[] rewardItemViews =
        [.. Enumerable.Range(0, 2 * PerRow).Select(static _ => new PremiumPassRewardItemView(74))];
    readonly Label words = new("", TextStyle.Heading.At(24)) { Top = 208, Width = 440, Height = 70, Wraps = true };
    readonly Row[] rows = [new() { Spacing = 14 }, new() { Spacing = 14 }];
    readonly Card field = new("well") { Top = 292, Width = 470, Height = 112 };
    readonly Button collect = new("Collect") { Bottom = 34, Width = 280, Height = 100, Name = "Collect" };

    protected override MasterOverlay.OverlayMode? TopBar => MasterOverlay.OverlayMode.VisibleCoinWithoutPlus;

    public override SceneObject Tree()
    {
        // The whole-number division puts views 0 to 4 in the first row and 5 to 9 in the second.
        for (var i = 0; i < rewardItemViews.Length; i++) rows[i / PerRow].Add(rewardItemViews[i]);
        field.Add(new Column { Spacing = 18, Children = rows });
        collect.Clicked = OnClickClose;
        return Page(510, 640, new Ribbon("Season's end"), true, new Glint(150) { Top = 54, Mood = GlintMood.Happy }, words, field, collect);
    }

    protected override void Enter()
    {
        (collect.Active, field.Opacity) = (true, 1);
        var rewards = PremiumPassManager.Instance.LeftRewards;
        // The order matters: a player whose pass is still locked gets the first text, even if
        // IsFirstUser is true as well. The level is shown one higher than the constant, so an
        // UnlockLevel of 20 reads as level 21.
        words.Text =
            PremiumPassManager.Instance.IsLocked()
                ? $"The Glint Pass opens at level {PremiumPassManager.UnlockLevel + 1}.\nHere's a first gift for you!"
            : PremiumPassManager.IsFirstUser ? "You missed a season of the Glint Pass.\nIts first gift is yours all the same!"
            : "You left some gifts behind.\nI've kept them for you!";
        for (var i = 0; i < rewardItemViews.Length; i++)
        {
            // Views without a gift are switched off, and OnClickClose relies on that to choose
            // which ones fly.
            rewardItemViews[i].Active = i < rewards.Count;
            if (i < rewards.Count) rewardItemViews[i].Redraw(rewards[i]);
        }
        rows[1].Active = rewards.Count > PerRow;
        // A second row adds a view of 74 and the spacing of 18: 112 + 74 + 18 = 204. Five gifts
        // still fit the low field, six need the high one.
        field.Height = rewards.Count > PerRow ? 204 : 112;
    }

    /// <summary>Closing is the same as "Collect". A second click does nothing.</summary>
    public override void OnClickClose() => Flow.Run(this, () => Once(async () =>
    {
        collect.Active = false;
        // The gifts are taken only now, not when the popup opens, and the list returned is the one
        // whose coins are held back.
        var rewards = PremiumPassManager.Instance.TakePreviousRewards();
        MasterOverlay.Coin?.HoldBack(rewards.SelectMany(static r => r.Items).Sum(static i => i.coinCount));
        // The flights aren't awaited one by one; the fixed wait of 1.2 seconds below gives them
        // their time before the coins are updated.
        foreach (var view in rewardItemViews.Where(static v => v.Active)) _ = view.Animate();
        _ = field.FadeTo(0, .2);
        await Wait.Seconds(1.2);
        MasterOverlay.Coin?.UpdateCoin();
        Close(null);
    }));

    /// <summary>
    /// Shows the popup on entering the level page, if gifts are left, and lets the flow go on once
    /// it has closed.
    /// </summary>
    public sealed class Step : IPopupFlow
    {
        public async Task<FlowResult> OnLevelPageEnter()
        {
            // Init has to come before PreviousRewards is read, as the check decides whether the
            // popup appears at all.
            PremiumPassManager.Instance.Init();
            if (PremiumPassManager.Instance.PreviousRewards.Count == 0) return FlowResult.WorkNothing;
            await Ask();
            return FlowResult.GoToNext;
        }
    }
}
