using Glintmoor.Game.Data;

namespace Glintmoor.Game.Teams.Service.Screens;

/// What teams are in this game.
public sealed class VantleCustom : Vantle
{
    public const int UnlockLevel = 23, TeamCreatePrice = 50;

    public static int ClearedLevels => Root.Data?.TotalClearedLevelCount ?? 0;

    public override bool IsOpen => ClearedLevels >= UnlockLevel;
    public override bool EnableHeartSystem => false;

    public override bool BeforeCreateMyTeam(out string failMessage)
    {
        var isRich = Wallet.GetItemCount(Goods.Coin) >= TeamCreatePrice;
        failMessage = isRich ? "" : "Your coins are low!\nYou need more coins to create a team!";
        return isRich;
    }

    /// Whoever has spent his coins before the news of his team came pays what he has left.
    public override void AfterCreateMyTeam(Team team) =>
        Trade.Make("team", pay: (Goods.Coin, Math.Min(TeamCreatePrice, Wallet.GetItemCount(Goods.Coin))));
}
