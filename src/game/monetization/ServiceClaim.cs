using Glintmoor.Engine;

namespace Glintmoor.Game.Monetization;

/// A prize that a service is about to hand out. Its answer can get lost, so the prize is written down before the service is asked.
/// On a yes, <see cref="Grant"/> gives it; without an answer it's the service's next state that tells: what is given there, is granted now,
/// what still waits there is forgotten here, and can be claimed again.
/// <param name="Id">names what is claimed, and nothing else ever: it's granted once</param>
public sealed record ServiceClaim(string Id, Dictionary<string, int> Prize)
{
    /// By which name the service knows it, if that's another one.
    public string Place { get; init; } = "";

    static string KeyOf(string kind) => "ServiceClaim_" + kind;
    static string LastKeyOf(string kind) => "ServiceClaimed_" + kind;

    /// What was asked for, and nobody knows yet whether it was given. One of each kind at a time.
    public static ServiceClaim? Open(string kind) => PrefsUtil.GetObject<ServiceClaim>(KeyOf(kind));

    /// False for what the player has already, while another claim is open, and while the disk keeps nothing:
    /// then the prize had better stay with its service. The same one may be noted anew.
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

    /// Gives it and crosses it out, in one write. Once: a second call finds nothing.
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
