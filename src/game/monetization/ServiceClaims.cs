using Glintmoor.Engine;

namespace Glintmoor.Game.Monetization;

/// A prize that a service is about to hand out. Its answer can get lost, so the prize is written down before the service is asked.
/// On a yes, <see cref="Grant"/> gives it; without an answer it's the service's next state that tells: what is given there, is granted now,
/// what still waits there is forgotten here, and can be claimed again.
public sealed record ServiceClaim(string Id, Dictionary<string, int> Prize)
{
    static string KeyOf(string kind) => "ServiceClaim_" + kind;

    /// What was asked for, and nobody knows yet whether it was given. One of each kind at a time.
    public static ServiceClaim? Open(string kind) => PrefsUtil.GetObject<ServiceClaim>(KeyOf(kind));

    public static void Note(string kind, ServiceClaim claim)
    {
        PrefsUtil.SetObject(KeyOf(kind), claim);
        Preferences.Flush();
    }

    public static void Forget(string kind)
    {
        Preferences.DeleteKey(KeyOf(kind));
        Preferences.Flush();
    }

    /// Gives it and crosses it out, in one write. Once: a second call finds nothing.
    public static bool Grant(string kind, string where)
    {
        if (Open(kind) is not { } claim) return false;
        Trade.Give([.. claim.Prize.Select(static p => new Amount(p.Key, p.Value))], where, with: () => Preferences.DeleteKey(KeyOf(kind)));
        return true;
    }
}
