using Glintmoor.Game.Data;

namespace Glintmoor.Game.Teams.Service.Screens;

/// <summary>This game's rules for its teams.</summary>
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

    /// <summary>The player pays for the new team. If they have spent coins meanwhile, they pay what they have left.</summary>
    public override void AfterCreateMyTeam(Team team) =>
        Trade.Make("team", pay: (Goods.Coin, Math.Min(TeamCreatePrice, Wallet.GetItemCount(Goods.Coin))));
}
