using Glintmoor.Engine;
using Glintmoor.Game.Data;
using Google.FlatBuffers;

namespace Glintmoor.Game.Monetization;

public enum USER_TIER { NON_PU, NEWBIE, ROOKIE, VIP }

public enum NONPU_TIER { GOLD, SILVER, BRONZE, IRON }

/// <summary>Tells which offers a player gets: by what they have bought or, if that's nothing yet, by what they spent and earned in their first days.</summary>
public sealed class UserTierInfo : Singleton<UserTierInfo>
{
    const int TargetDays = 7, TargetScore = 5;
    const float TimeOut = 3;

    // The tier that the service has named since the game's start, or an empty text.
    string userTier = "";

    // Each sum's key, the values from which on it scores 4, 3, 2 and 1, and its line in the developers' report.
    static readonly (string Key, float[] Thresholds, string Report)[] sums =
    [
        ("Accumulated3DayAmountKey", [5, 3, 2, 1], "CoinUseValue : {0} (${1:0.##})"),
        ("Accumulated3DayCountKey", [4, 3, 2, 1], "CoinUseCount : {0} ({1})"),
        ("Accumulated3DayRewardEarnKey", [4, 3, 2, 1], "ADEarnValue : {0} (${1:0.##})"),
        ("Accumulated3DayRewardEarnCountKey", [9, 4, 2, 1], "ADEarnCount : {0} ({1})"),
    ];

    static int CalcNonPUScore((string Key, float[] Thresholds, string Report) sum) =>
        sum.Thresholds.Count(t => Preferences.GetFloat(sum.Key) >= t);
    public int GetNonPUScore() => sums.Sum(CalcNonPUScore);
    public string ScoresText => string.Join('/', sums.Select(CalcNonPUScore));
    public string Report
    {
        get
        {
            var tier = DataManager.IsRich ? GetUserTier().ToString() : GetNonPUUserTier().ToString();
            var lines = sums.Select(static s => string.Format(s.Report, CalcNonPUScore(s), Preferences.GetFloat(s.Key)));
            return $"{tier}\n{string.Join('\n', lines)}";
        }
    }
    public NONPU_TIER GetNonPUUserTier() => GetNonPUScore() switch
    {
        > 12 => NONPU_TIER.GOLD,
        >= 9 => NONPU_TIER.SILVER,
        >= 5 => NONPU_TIER.BRONZE,
        _ => NONPU_TIER.IRON,
    };
    public bool IsNonPUTargetUser() =>
        !DataManager.IsRich && HarrowbyLogHelper.GetInstalledTimeSpan() <= TargetDays && GetNonPUScore() >= TargetScore;

    public USER_TIER GetUserTier() => userTier switch
    {
        "VIP" => USER_TIER.VIP,
        "ROOKIE" => USER_TIER.ROOKIE,
        "NEWBIE" => USER_TIER.NEWBIE,
        _ => string.IsNullOrWhiteSpace(userTier) && DataManager.IsRich ? USER_TIER.NEWBIE : USER_TIER.NON_PU,
    };

    // ---- The service, which knows more ----

    /// <summary>Without an answer, or with one that can't be read, everything stays as it was.</summary>
    public async Task RequestUserTier(string apiUrl, string idfv, string rootRefPath)
    {
        var (error, reply) = await WebRequestHelper.Post(
            $"{apiUrl}/getUserTier", Crypto.EncryptWithAES(Ask(idfv, rootRefPath)), TimeOut, null);
        if (!string.IsNullOrWhiteSpace(error.text) || string.IsNullOrWhiteSpace(reply)) return;
        try { userTier = ReadTier(Convert.FromBase64String(Crypto.DecryptWithAES(reply))) ?? ""; }
        catch (Exception e) { Debugger.Error($"The player's tier can't be read: {e.Message}"); }
    }

    static byte[] Ask(string idfv, string rootRefPath)
    {
        var builder = new FlatBufferBuilder(64);
        var (path, id) = (builder.CreateString(rootRefPath), builder.CreateString(idfv));
        builder.StartTable(2);
        builder.AddOffset(1, id.Value, 0);
        builder.AddOffset(0, path.Value, 0);
        builder.Finish(builder.EndTable());
        return builder.SizedByteArray();
    }

    static string? ReadTier(byte[] reply)
    {
        const int firstField = 4;
        var buffer = new ByteBuffer(reply);
        var table = new Table(buffer.GetInt(0), buffer);
        return table.__offset(firstField) is > 0 and var at ? table.__string(table.bb_pos + at) : null;
    }
}
