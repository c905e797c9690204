using System.Globalization;
using Glintmoor.Engine;

namespace Glintmoor.Game.Platform;

/// <summary>The player's `UserLv`: a number whose bits are switches. The maker's service sets them.</summary>
public static partial class Profile
{
    public const int DEFAULT_USER_LV = 0x400;
    public const int SUPERUSER = 1 << 30, LOG_LOCAL = 1 << 29, LOG_REMOTE = 1 << 28, ENABLE_CHEAT = 1 << 27, AD_TEST = 1 << 26,
        ECHO_INPUT = 1 << 23, BIG_MOUTH = 1 << 22, IAP_WHALE = 1 << 14, AD_FREQ = 0xF00;
    const int AdFrequencyShift = 8;

    /// <summary>Values of the bits in AD_FREQ for a frequency of a quarter, a half, one, two and three.</summary>
    public const int F_QUARTER = 1, F_HALF = 2, F_ONE = 4, F_TWO = 8, F_THREE = 12;

    public delegate void OnCompleteSetUserLvEvent();

    public static event OnCompleteSetUserLvEvent OnCompleteSetUserLv
    {
        add => state.UserLvSet += value;
        remove => state.UserLvSet -= value;
    }

    public static int UserLv => state.UserLv;
    public static bool IsSuperUser => Has(SUPERUSER);
    public static bool IsLogLocal => Has(LOG_LOCAL);
    public static bool IsLogRemote => Has(LOG_REMOTE);

    /// <summary>Always true if the game was started with --developer or --gallery, whatever a service sends.</summary>
    public static bool IsEnableCheat => state.IsDeveloper || Has(ENABLE_CHEAT);

    public static bool IsAdTest => Has(AD_TEST);
    public static bool IsEchoInput => Has(ECHO_INPUT);
    public static bool IsBigMouth => Has(BIG_MOUTH);
    public static bool IsIapWhale => Has(IAP_WHALE);
    public static float AdFrequency => GetFloat4Bit((UserLv & AD_FREQ) >> AdFrequencyShift);

    static bool Has(int bit) => (UserLv & bit) != 0;
    public static float GetFloat4Bit(int iv) => iv * .25f;

    public static void SetUserLv(int lv)
    {
        if (lv < 1)
        {
            Debugger.Error($"Profile.SetUserLv out of range set to default : {lv}");
            lv = DEFAULT_USER_LV;
        }
        state.UserLv = lv;
        Preferences.SetInt("Profile.userLv", lv);
        Debugger.EnableLocalLog = IsLogLocal;
        Debugger.Info($"Profile.SetUserLv: {lv}  {Summary}");
        state.UserLvSet?.Invoke();
    }

    public static string Summary =>
        string.Create(CultureInfo.InvariantCulture,
            $"SU({IsSuperUser}) LL({IsLogLocal}) LR({IsLogRemote}) EC({IsEnableCheat}) "
            + $"AT({IsAdTest}) EI({IsEchoInput}) IW({IsIapWhale}) FQ({AdFrequency})");
}
