using System.Globalization;
using Glintmoor.Engine;
using Glintmoor.Game.Data;

namespace Glintmoor.Game.Monetization.Rewards;

/// <summary>The coin bank. Wins put coins into it, and a player who buys it gets them all.</summary>
public static class PiggyBankInfo
{
    public const string ShopID = "coinbank", PiggyBankSumCoinKey = "PiggyBank_SumCoin";
    const string PIGGYBANK_GETCOIN_PREFIX = "PiggyBank_GetCoin_", SizeKey = PIGGYBANK_GETCOIN_PREFIX + "_SIZEUP";
    const string GradeKey = "PiggyBank_Grade", DateKey = "PiggyBank_Date", OpenedKey = "PiggyBank_Clear_11";
    const string BuyCountKey = "PiggyBank_BuyCount";
    const int FirstLevel = 11;

    public static int GetMinCoin => 200;
    /// <summary>A bank that gets smaller again keeps what is in it.</summary>
    public static int GetMaxCoin => Math.Max(IsPiggySizeUp ? 500 : 400, GetSumCoin);
    public static bool IsPiggySizeUp => Preferences.GetInt(SizeKey) == 1;
    public static void SetIsPiggySizeUp(int value) => Preferences.SetInt(SizeKey, value);

    /// <summary>Two copies: the larger one counts.</summary>
    public static int GetSumCoin => Math.Max(Preferences.GetInt(PiggyBankSumCoinKey), DataManager.Config.Get(PiggyBankSumCoinKey, 0));
    public static bool IsFull => GetSumCoin >= GetMaxCoin;

    /// <summary>How full the bank is: 0 has too few coins to be sold, 1 can be bought, 2 is full.</summary>
    public static int Grade => GradeOf(GetSumCoin);
    public static int GradeOf(int coins) => coins >= GetMaxCoin ? 2 : coins >= GetMinCoin ? 1 : 0;

    static void SetSum(int coins)
    {
        Preferences.SetInt(PiggyBankSumCoinKey, coins);
        DataManager.Config.Set(PiggyBankSumCoinKey, coins);
    }

    // ---- Paying in ----

    public static int CalcPiggyEarnCoin(int grade, int remainMoves) => grade switch { 1 => 10, 2 => 20, _ => 30 } + remainMoves / 2;

    /// <summary>
    /// Whether a win pays coins into the bank: from the twelfth level on, and never in challenges. An ordinary level only pays
    /// for its first win, even if that was before the player had the bank.
    /// </summary>
    public static bool CanShowPiggyBank(GameMode mode, Level level) =>
        mode != GameMode.Challenge
            && level.Index >= FirstLevel
            && (mode != GameMode.Default || !level.record.Cleared && Preferences.GetInt(PIGGYBANK_GETCOIN_PREFIX + level.GlobalIndex) == 0);

    /// <summary>Pays coins in, and returns how many there were before. Has to be called while the win is being saved.</summary>
    public static int AddCoinToPiggyBank(GameMode mode, Level level, int coins)
    {
        var before = GetSumCoin;
        if (mode == GameMode.Default) Preferences.SetInt(PIGGYBANK_GETCOIN_PREFIX + level.GlobalIndex, 1);
        SetSum(Math.Clamp(before + coins, 0, GetMaxCoin));
        return before;
    }

    // ---- Buying ----

    public static ShopItem.Package[] Contents() => [new() { itemId = Goods.Coin, count = GetSumCoin }];

    /// <summary>Some gifts fill the bank. Others empty it, with `Clear`.</summary>
    public static void Fill() => SetSum(GetMaxCoin);
    public static void Clear() => SetSum(0);

    public static void Empty()
    {
        Clear();
        Preferences.SetInt(BuyCountKey, Preferences.GetInt(BuyCountKey) + 1);
    }

    // ---- When it comes by itself ----

    /// <summary>True once: on the first call after the player has reached the level that unlocks the bank.</summary>
    public static bool IsClearPiggyBank()
    {
        if (DataManager.PlayedMaxLevel < FirstLevel || Preferences.GetInt(OpenedKey) == 1) return false;
        Preferences.SetInt(OpenedKey, 1);
        return true;
    }

    /// <summary>Whether the bank's popup is due: once a day when the bank can be bought, and once more when it's full.</summary>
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
