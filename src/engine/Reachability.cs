using System.Net.NetworkInformation;

namespace Glintmoor.Engine;

public enum NetworkKind { None, Mobile, Local }

/// <summary>Whether there is a network at all. Cheap enough to be read each tick.</summary>
public sealed class Reachability
{
    const double LookEverySeconds = 1;
    readonly Clock clock = World.Current.Clock;
    readonly bool hasMachine = World.Current.HasMachine;
    double nextLook;
    int looking;
    volatile bool isThere = true;

    public static Reachability Current => World.Current.Get<Reachability>();

    /// <summary>Replaces the machine's answer: in tests, and in games whose services all run on this machine.</summary>
    public NetworkKind? Override { get; set; }

    public NetworkKind Kind
    {
        get
        {
            if (Override is { } chosen) return chosen;
            if (!hasMachine) return NetworkKind.Local;
            if (clock.RealTime >= nextLook && Interlocked.Exchange(ref looking, 1) == 0)
            {
                nextLook = clock.RealTime + LookEverySeconds;
                ThreadPool.UnsafeQueueUserWorkItem(static self => self.Look(), this, false);
            }
            return isThere ? NetworkKind.Local : NetworkKind.None;
        }
    }

    public bool IsReachable => Kind != NetworkKind.None;

    void Look()
    {
        try { isThere = NetworkInterface.GetIsNetworkAvailable(); }
        catch (NetworkInformationException) { isThere = true; }
        finally { Volatile.Write(ref looking, 0); }
    }
}
