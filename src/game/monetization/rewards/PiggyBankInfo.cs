using System.Globalization;
using Glintmoor.Engine;
using Glintmoor.Game.Data;

namespace Glintmoor.Game.Monetization.Rewards;

/// Coins that wins put aside. Whoever buys the bank gets them all.
public static class PiggyBankInfo
{
    public const string ShopID = "coinbank", PiggyBankSumCoinKey = "PiggyBank_SumCoin";
    const string PIGGYBANK_GETCOIN_PREFIX = "PiggyBank_GetCoin_", SizeKey = PIGGYBANK_GETCOIN_PREFIX + "_SIZEUP";
    const string GradeKey = "PiggyBank_Grade", DateKey = "PiggyBank_Date", OpenedKey = "PiggyBank_Clear_11";
    const string BuyCountKey = "PiggyBank_BuyCount";
    const int FirstLevel = 11;

    public static int GetMinCoin => 200;
    /// A bank that gets smaller again keeps what is in it.
    public static int GetMaxCoin => Math.Max(IsPiggySizeUp ? 500 : 400, GetSumCoin);
    public static bool IsPiggySizeUp => Preferences.GetInt(SizeKey) == 1;
    public static void SetIsPiggySizeUp(int value) => Preferences.SetInt(SizeKey, value);

    /// Two copies: the larger one counts.
    public static int GetSumCoin => Math.Max(Preferences.GetInt(PiggyBankSumCoinKey), DataManager.Config.Get(PiggyBankSumCoinKey, 0));
    public static bool IsFull => GetSumCoin >= GetMaxCoin;

    /// 0 can't be bought, 2 is full.
    public static int Grade => GradeOf(GetSumCoin);
    public static int GradeOf(int coins) => coins >= GetMaxCoin ? 2 : coins >= GetMinCoin ? 1 : 0;

    static void SetSum(int coins)
    {
        Preferences.SetInt(PiggyBankSumCoinKey, coins);
        DataManager.Config.Set(PiggyBankSumCoinKey, coins);
    }

    // ---- Paying in ----

    public static int CalcPiggyEarnCoin(int grade, int remainMoves) => grade switch { 1 => 10, 2 => 20, _ => 30 } + remainMoves / 2;

    /// From the twelfth level on; in the ordinary game only for its first win, also if that was before there was a bank.
    public static bool CanShowPiggyBank(GameMode mode, Level level) =>
        mode != GameMode.Challenge
            && level.Index >= FirstLevel
            && (mode != GameMode.Default || !level.record.Cleared && Preferences.GetInt(PIGGYBANK_GETCOIN_PREFIX + level.GlobalIndex) == 0);

    /// Belongs to the win's own write. Answers what was there before.
    public static int AddCoinToPiggyBank(GameMode mode, Level level, int coins)
    {
        var before = GetSumCoin;
        if (mode == GameMode.Default) Preferences.SetInt(PIGGYBANK_GETCOIN_PREFIX + level.GlobalIndex, 1);
        SetSum(Math.Clamp(before + coins, 0, GetMaxCoin));
        return before;
    }

    // ---- Buying ----

    public static ShopItem.Package[] Contents() => [new() { itemId = Goods.Coin, count = GetSumCoin }];

    /// Gifts fill it to the brim, or take everything out.
    public static void Fill() => SetSum(GetMaxCoin);
    public static void Clear() => SetSum(0);

    public static void Empty()
    {
        Clear();
        Preferences.SetInt(BuyCountKey, Preferences.GetInt(BuyCountKey) + 1);
    }

    // ---- When it comes by itself ----

    public static bool IsClearPiggyBank()
    {
        if (DataManager.PlayedMaxLevel < FirstLevel || Preferences.GetInt(OpenedKey) == 1) return false;
        Preferences.SetInt(OpenedKey, 1);
        return true;
    }

    /// Once a day when it can be bought, and once more when it's full.
    public static bool CheckPiggyBankPopup()
    {
        var today = Midnight.Today.ToString("yyyy-MM-dd", CultureInfo.InvariantCulture);
        if (Preferences.GetString(DateKey) != today)
        {
            Preferences.SetString(DateKey, today);
            Preferences.SetInt(GradeKey, 0);
        }
        if (Grade <= Preferences.GetInt(GradeKey)) return false;
        Preferences.SetInt(GradeKey, Grade);
        return true;
    }
}
