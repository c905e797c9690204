using Glintmoor.Engine;

namespace Glintmoor.Game.Monetization;

/// <summary>
/// A prize that the player claims from a service. As the answer can get lost, the claim is saved before the service is asked.
/// If the service agrees, <see cref="Grant"/> gives the prize. Without an answer, the service's next state decides: a prize that it has
/// handed out is granted now; for one that it still offers the claim is forgotten, and the player can claim it again.
/// </summary>
/// <param name="Id">unique for all time, so that no prize is granted twice</param>
public sealed record ServiceClaim(string Id, Dictionary<string, int> Prize)
{
    /// <summary>The service's name for the prize, if it isn't `Id`.</summary>
    public string Place { get; init; } = "";

    static string KeyOf(string kind) => "ServiceClaim_" + kind;
    static string LastKeyOf(string kind) => "ServiceClaimed_" + kind;

    /// <summary>The claim of a kind whose answer isn't known yet, or null. There's only one of each kind at a time.</summary>
    public static ServiceClaim? Open(string kind) => PrefsUtil.GetObject<ServiceClaim>(KeyOf(kind));

    /// <summary>
    /// Saves a claim before the service is asked. Returns false if the player has the prize already, while another claim is open, and if
    /// nothing can be saved now: then the prize has to stay with the service. The same claim may be noted again.
    /// </summary>
    public static bool Note(string kind, ServiceClaim claim)
    {
        if (Open(kind) is { } other && other.Id != claim.Id || Preferences.GetString(LastKeyOf(kind)) == claim.Id) return false;
        PrefsUtil.SetObject(KeyOf(kind), claim);
        Preferences.Flush();
        if (Preferences.CanSave) return true;
        Preferences.DeleteKey(KeyOf(kind));
        return false;
    }

    public static void Forget(string kind)
    {
        Preferences.DeleteKey(KeyOf(kind));
        Preferences.Flush();
    }

    /// <summary>Grants the prize and deletes the claim in one write. A second call finds no claim and returns false.</summary>
    public static bool Grant(string kind, string where)
    {
        if (Open(kind) is not { } claim) return false;
        Trade.Give([.. claim.Prize.Select(static p => new Amount(p.Key, p.Value))], where, with: () =>
        {
            Preferences.DeleteKey(KeyOf(kind));
            Preferences.SetString(LastKeyOf(kind), claim.Id);
        });
        return true;
    }
}
