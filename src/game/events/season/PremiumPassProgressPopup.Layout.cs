/*
 * Builds the pass's progress popup and redraws the parts that depend on the ticket and the running
 * step. The constructor makes the ticket's two faces and the scrolling track, where RowTop sets
 * the heights for the last gift and the track's end; Tree then places these on the page with the
 * fixed parts. RedrawTicket switches the faces by pass.IsPremium and calls RedrawLast, which also
 * looks at drawnStep, the step that the path has been drawn to. ShowNextGift fits the bar to the
 * running step, and Gleam animates the ticket on its own clock.
 */
using System.Numerics;
using Glintmoor.Engine;
using Glintmoor.Engine.Ui;
using Glintmoor.Game.Monetization.Store;

namespace Glintmoor.Game.Events.Season;

/// <summary>The popup's layout: a lit path of steps that ends at a chain before the next one.</summary>
partial class PremiumPassProgressPopup
{
    // Above the first step there's room for the chain that bars it.
    const float First = 32, Edge = 6, ListTop = 394, LastHeight = 306;

    readonly Ribbon seasonText = new("") { Top = 4 };
    readonly Countdown endTimer = new(TextStyle.Label.At(22)) { HasSeconds = true };
    readonly Image ticket = new("ticket-premium") { Left = 8, Top = 92, Width = 196, Height = 196, TakesTouch = false };
    readonly Image gleam = new("stardust") { Width = 54, Height = 54, TakesTouch = false, Opacity = 0 };
    /// <summary>
    /// Two faces of the same plate, for a player without and with the ticket. RedrawTicket keeps
    /// just one of them active.
    /// </summary>
    readonly Element forSale, owned;
    readonly Button buy = new("", ButtonStyle.Gold) { Right = 28, Top = 28, Width = 176, Height = 90, TextSize = 36, Name = "BuyTicket" };
    readonly PremiumPassProgressView progressView = new(false, 92) { Left = 112, Top = 297, Width = 400 };
    readonly Element nextGift;
    readonly PremiumPassRewardItemView nextGiftView = new(56) { ShowsCount = false };
    readonly ScrollView scroll;
    /// <summary>
    /// The steps and the locks have separate parents so that the last gift can stand between them
    /// in the track's order of children.
    /// </summary>
    readonly Element stepParent = new() { Stretch = true }, lockParent = new() { Stretch = true };
    readonly Element starBullet = new()
    {
        Active = false,
        Children =
        [
            new Image("pass-trail") { Y = -62, TakesTouch = false },
            new Image("star-on") { Width = 66, Height = 66, TakesTouch = false },
        ],
    };
    /// <summary>
    /// A short flash: it grows for .1 seconds and shrinks for .25.
    /// </summary>
    readonly Flash hit = new("dust") { Tint = "#ffe9b0", Size = 300, Growth = Curve.From(.3f).To(1, .1f).To(0, .25f, Ease.InQuad) };
    /// <summary>
    /// A long glow: it grows for .3 seconds, holds for 1.5 and shrinks for .3, so 2.1 in all.
    /// </summary>
    readonly Flash light =
        new("dust") { Tint = "#ffd65c", Size = 420, Fade = .7f, Growth = Curve.From(.2f).To(1, .3f).To(1, 1.5f).To(0, .3f) };
    readonly Image lastChest = new("img_StarChest_small") { Left = 26, Width = 216, Height = 216, TakesTouch = false };
    /// <summary>
    /// The button, the description and the check mark share the lower right of the last gift's
    /// card. RedrawLast decides which of them shows.
    /// </summary>
    readonly Button lastRewardClaimBtn = new("Claim") { Right = 44, Bottom = 30, Width = 276, Height = 92, Name = "ClaimLast" };
    readonly Label lastRewardDescription =
        new("", TextStyle.Label.At(22)) { Right = 30, Bottom = 40, Width = 310, Height = 64, Wraps = true };
    readonly Image lastRewardComplete = new("icon-check") { Right = 142, Bottom = 30, Width = 84, Height = 84, TakesTouch = false };
    readonly IconButton info = new("icon-info")
    {
        Left = 8, Top = 10, Name = "Info", Clicked = static () => Flow.Run(PremiumPassInfoPopup.Ask),
    };
    /// <summary>
    /// Null until Tree has run, so nothing may use it before then.
    /// </summary>
    Element page = null!;

    /// <summary>
    /// Gives the top of a step's row, counted from 0: step 0 starts at 32, below the room for the
    /// chain. With the number of steps as its argument it gives the end of the last row, where the
    /// last gift follows.
    /// </summary>
    static float RowTop(int step) => First + step * PremiumPassStepView.Height;

    /// <summary>
    /// Builds what needs other members. LastReward reads the table and the number of step views, so
    /// both must be set before the constructor's body runs.
    /// </summary>
    public PremiumPassProgressPopup()
    {
        Element Sample(string sprite) => new Image(sprite) { Width = 50, Height = 50, KeepsAspect = true, TakesTouch = false };
        var samples = new Row
        {
            Left = 196, Bottom = 26, Height = 52, Spacing = 14,
            Children = [Sample("img_GreenChest_small"), Sample("hammer"), Sample("rainbow")],
        };
        forSale = new Element { Stretch = true, Children = [samples, buy] };
        owned = new Element
        {
            Stretch = true,
            Children =
            [
                new Label("Every gift is yours!", TextStyle.Label.At(23)) { Left = 196, Bottom = 38, Height = 34, Align = Align.Start },
                new Glint(134) { Right = 14, Top = -6, Mood = GlintMood.Happy },
                new Image("icon-check") { Right = 8, Bottom = 16, Width = 46, Height = 46, TakesTouch = false },
            ],
        };
        nextGift = new Element
        {
            Right = 28, Top = 279, Width = 78, Height = 78,
            Children = [new Image("pass-step-off") { Stretch = true, TakesTouch = false }, nextGiftView],
        };
        scroll = new ScrollView(new Element { Children = [stepParent, LastReward(), lockParent] })
        {
            // The track reaches past the page on both sides, so it also fills screens wider than
            // the page.
            Left = -Screen.Beside, Right = -Screen.Beside, Top = ListTop, Bottom = 0, Name = "Track",
        };
        scroll.Scrolled = ShowRows;
        // The last gift starts 8 below the rows, so of the 48 added here 40 remain as a margin
        // under it. A change to the card's height has to go through LastHeight, which is used in
        // both places.
        scroll.Content.Size = new(Screen.Widest, RowTop(stepViews.Length) + LastHeight + 48);
    }

    /// <summary>
    /// Builds the card at the end of the track once, with one small card for each box in the table.
    /// What changes later is left to RedrawLast.
    /// </summary>
    Element LastReward()
    {
        var rays = new Image("fx-rays") { Left = -170, Width = 620, Height = 620, Opacity = .25f, Tint = "#ffd28a", TakesTouch = false }
            .With(new ShineRotate { zSpeed = -10 });
        var gifts = new Row { Right = 30, Top = 74, Height = 98, Spacing = 12 };
        foreach (var (id, count) in table.LastReward.boxIds)
        {
            var view = new PremiumPassRewardItemView(70, overhang: 1);
            // The table's pairs hold the ID first, but the reward takes the count first.
            view.Redraw(new(count, id));
            gifts.Add(new Card("bg_bundle_item") { Width = 96, Height = 96, TakesTouch = false, Children = [view] });
        }
        // The last gift has no row of its own, so LastRewardStep stands in for the step in the
        // claim.
        lastRewardClaimBtn.Clicked = () => OnClaim(PremiumPassManager.LastRewardStep, true);
        var face = new Element
        {
            Stretch = true,
            Children =
            [
                new Card("bg_starterbundle") { Stretch = true, TakesTouch = false },
                new Clip { Left = 12, Right = 12, Top = 12, Bottom = 16, Children = [rays] },
                lastChest.With(new Breathing { Seen = lastChest }),
                new Label("The last gift", TextStyle.Title.At(36)) { Right = 30, Top = 22, Width = 312, Height = 46 },
                gifts, lastRewardDescription, lastRewardComplete,
            ],
        };
        // The whole card is a button, and the claim button is its neighbour, not its child. The
        // card has no sound of its own, as a press is often passed on to the claim button.
        return new Element
        {
            Width = 608, Height = LastHeight, Top = RowTop(stepViews.Length) + 8,
            Children = [new Button(face) { Stretch = true, Sound = null, Name = "LastGift", Clicked = OnClickLast }, lastRewardClaimBtn],
        };
    }

    /// <summary>
    /// A press anywhere on the card acts as the visible part suggests: it claims the gift, or
    /// explains why it's locked. Once the gift is taken neither is active, and the press does
    /// nothing.
    /// </summary>
    void OnClickLast()
    {
        if (lastRewardClaimBtn.Active) lastRewardClaimBtn.Click();
        else if (lastRewardDescription.Active) PremiumPassRewardView.TellWhyLastIsLocked();
    }

    public override SceneObject Tree()
    {
        buy.Clicked = OnClickPurchase;
        page = new Element
        {
            Name = "Pass", Width = 640, Height = 1136,
            Children =
            [
                .. NightField.Make(),
                scroll,
                new Image("pass-head-free") { Left = 56, Top = 349, Width = 172, Height = 38, TakesTouch = false },
                new Label("Free", TextStyle.Label.At(23)) { Left = 56, Top = 352, Width = 172, Height = 34 },
                new Image("pass-head-premium") { Right = 42, Top = 349, Width = 200, Height = 38, TakesTouch = false },
                new Label("Glint Ticket", TextStyle.Label.At(23)) { Right = 42, Top = 352, Width = 200, Height = 34 },
                new Element
                {
                    Left = 14, Top = 128, Width = 612, Height = 146,
                    Children =
                    [
                        new Image("pass-ticket") { Stretch = true, TakesTouch = false },
                        new Label("Glint Ticket", TextStyle.Title.At(33))
                        {
                            Left = 192, Top = 18, Width = 220, Height = 44, Align = Align.Start,
                        },
                        forSale,
                        owned,
                    ],
                },
                ticket, gleam,
                progressView, At(progressView.Medal, 6, 272), nextGift,
                seasonText,
                new Row
                {
                    Top = 87, Width = 210, Height = 42, Spacing = 8,
                    Children =
                    [
                        new Image("name-plate") { Stretch = true, IgnoresLayout = true, TakesTouch = false },
                        new Image("icon-clock") { Width = 26, Height = 26, TakesTouch = false },
                        endTimer,
                    ],
                },
                info,
                new CloseButton { Right = 8, Top = 10, Name = "Close", Clicked = OnClickClose },
                light, starBullet, hit,
            ],
        };
        page.Add<Component>(new NightField.Tall());
        // The popup itself is a component of the canvas, next to the gleam and the animation of
        // the page. A press anywhere calls Hurry.
        return new Canvas { Layer = SortingLayer.Popup, Children = [page] }
            .With(this, new Gleam(this), new AnyPress { Pressed = Hurry }, ScaleAnimation.OfPage(page));
    }

    /// <summary>
    /// Sets a part's place and returns the part, so that the medal, which progressView has made,
    /// can be placed within the list of children.
    /// </summary>
    static Element At(Element part, float left, float top)
    {
        (part.Left, part.Top) = (left, top);
        return part;
    }

    /// <summary>
    /// Has to run whenever pass.IsPremium changes, as the plate, the price and the last gift's text
    /// depend on it.
    /// </summary>
    void RedrawTicket()
    {
        (forSale.Active, owned.Active) = (!pass.IsPremium, pass.IsPremium);
        InAppPurchaseEx.UpdateItemServerPrice(
            HarrowbyInstance.Instance?.GetShopItemByID(PremiumPassPurchasePopup.ShopID), buy.GetInChildren<Label>());
        RedrawLast();
    }

    void RedrawLast()
    {
        // The gift counts as taken when the manager no longer lets it be received.
        var isTaken = !PremiumPassManager.CanReceivePremiumStepReward(PremiumPassManager.LastRewardStep);
        // Both conditions are needed: the pass may already allow the gift while the path is still
        // drawn to an earlier step, and the button then waits until the drawing has reached the
        // end.
        lastRewardClaimBtn.Active = drawnStep >= stepViews.Length && pass.CanReceiveLastReward;
        lastRewardComplete.Active = isTaken;
        // The description fills the remaining case, when the gift is neither taken nor ready.
        lastRewardDescription.Active = !isTaken && !lastRewardClaimBtn.Active;
        lastRewardDescription.Text = pass.IsPremium ? "Waits after the last step" : "For those with the Glint Ticket";
    }

    // Shows the free gift of the running step at the end of its bar.
    void ShowNextGift(int step)
    {
        // Steps count from 0, so with 30 steps the last one with a gift here is 29. At 30 the gift
        // disappears.
        nextGift.Active = step < stepViews.Length;
        // Without the gift the bar takes over its room: it starts at 112 and ends at 608 instead
        // of 512, close to the gift's right edge at 612.
        progressView.Width = nextGift.Active ? 400 : 496;
        // The check also guards the index, which would be past the end after the last step. A step
        // needs at least one free reward.
        if (nextGift.Active) nextGiftView.Redraw(table.CustomSteps[step].freeRewards[0]);
    }

    // Lets a gleam run over the ticket every four seconds.
    sealed class Gleam(PremiumPassProgressPopup popup) : Component
    {
        const int Every = 4 * Clock.TicksPerSecond;

        protected override void OnUpdate()
        {
            // The world's clock sets the beat, not the popup's opening, so the first gleam may
            // come at any time within the first four seconds.
            if (World.Clock.Ticks % Every != 0) return;
            var (ticket, gleam) = (popup.ticket, popup.gleam);
            // The start is taken from the ticket's present position, so the gleam follows if the
            // layout moves it.
            gleam.Position = ticket.Position + new Vector2(-72, 14);
            gleam.Opacity = 0;
            // Moving, turning and fading in start together, and fading out follows the .7 seconds
            // of the move. The whole takes .95 seconds and is over long before the next gleam.
            TweenVerbs.Sequence(gleam)
                .Append(gleam.MoveBy(new Vector2(140, 32), .7).SetEase(Ease.InOutSine))
                .Join(gleam.RotateBy(160, .7))
                .Join(gleam.FadeTo(1, .25))
                .Append(gleam.FadeTo(0, .25));
            _ = ticket.PunchRotation(3, .6, 4, .6f);
        }
    }
}
