using Glintmoor.Engine;
using Glintmoor.Engine.Ui;
using Glintmoor.Game.Monetization.Store;

namespace Glintmoor.Game.Events.Season;

/// <summary>The season's ticket in the store.</summary>
public sealed class StoreTicketItem : StoreCard
{
    readonly Image ticket = new("ticket-premium") { Left = -4, Width = 176, Height = 176, TakesTouch = false };
    readonly Label seasonText = new("", TextStyle.Label.At(24)) { Left = 184, Bottom = 26, Width = 200, Height = 34, Align = Align.Start };

    int season;
    bool isBuying;

    static PremiumPassManager pass => PremiumPassManager.Instance;

    protected override SceneObject Picture => ticket;

    protected override Element Face()
    {
        (Buy.Right, Buy.Width, Buy.Height) = (14, 192, 66);
        return new Element
        {
            Width = 608, Height = 132,
            Children =
            [
                new Image("pass-ticket") { Stretch = true },
                ticket,
                new Label("Glint Ticket", TextStyle.Title.At(33)) { Left = 184, Top = 20, Width = 220, Height = 44, Align = Align.Start },
                seasonText,
                Buy,
            ],
        };
    }

    /// <summary>While the shop is open, the season may change, and the ticket be bought on the pass's own page.</summary>
    protected override void OnUpdate()
    {
        if (season != pass.TicketSeason) seasonText.Text = $"Season {season = pass.TicketSeason}";
        if (pass.IsPremium && !isBuying) OnOutdated?.Invoke();
    }

    /// <summary>Buys the ticket, and then lets it fly.</summary>
    protected override async Task OnClickBuy()
    {
        isBuying = true;
        try
        {
            if (!await InAppPurchaseEx.PurchaseAsync(Item.id, "shop")) return;
            var bought = OnCompleteBuy;
            await PremiumPassUnlockPopup.Ask(new(PremiumPassUnlockPopup.UnlockType.MAGIC_TICKET, ticket));
            bought?.Invoke();
        }
        finally { isBuying = false; }
    }
}

/// <summary>Offers the ticket to a player who is out of moves.</summary>
public static class PremiumPassContinueBanner
{
    /// <summary>Returns true if the player has bought the ticket, once its animation is over.</summary>
    public static async Task<bool> Activate(Element ticket)
    {
        if (!await PremiumPassPurchaseWith5MovePopup.Ask()) return false;
        await PremiumPassUnlockPopup.Ask(new(PremiumPassUnlockPopup.UnlockType.MAGIC_TICKET, ticket));
        return true;
    }
}
