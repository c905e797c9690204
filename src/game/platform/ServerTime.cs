using Glintmoor.Engine;

namespace Glintmoor.Game.Platform;

public enum ServerTimeState { Invalid, Valid, Receiving, Updating }

/// <summary>The time from a trusted source, which the player can't change with the device's clock.</summary>
public sealed class ServerTime : Singleton<ServerTime>
{
    const byte Tries = 5;
    const float TryInterval = 1, ReachableInterval = 300;
    const int Retries = 3;

    public delegate void ServerTimeChanged(ServerTimeState state);

    /// <summary>Seconds by which the device's clock and `Clock.RealTime` may drift apart before the time is asked for again.</summary>
    public const double MaxDrift = 10;

    readonly Clock clock = World.Current.Clock;
    double clockAhead;
    DateTime serverDate;
    double realtimeSinceStartupSecWhenServerTimeFetched;
    ServerTimeState state;
    BaseTimeGetter? timeGetter;
    int prevCheckerKey = -1;

    public ServerTime()
    {
        serverDate = clock.Now.UtcDateTime - clock.Jump;
        IsCheater = Profile.IsEnableCheat;
        realtimeSinceStartupSecWhenServerTimeFetched = clock.RealTime;
        SwitchToPellorin();
        Flow.Run(NoticeSleep);
    }

    double ClockAhead => (clock.Now - clock.Jump - DateTimeOffset.UnixEpoch).TotalSeconds - clock.RealTime;

    // Asks for the time again after the computer has slept: `Clock.RealTime`, by which the trusted time goes on, stands still meanwhile.
    async Task NoticeSleep()
    {
        while (true)
        {
            clockAhead = ClockAhead;
            await Wait.Until(() => Math.Abs(ClockAhead - clockAhead) > MaxDrift);
            RunGetServerTime(0);
        }
    }

    /// <summary>Raised whenever `State` is set, even to the same value.</summary>
    public static event ServerTimeChanged onServerTimeStateChangedHandler
    {
        add => World.Current.Get<Listeners>().Changed += value;
        remove => World.Current.Get<Listeners>().Changed -= value;
    }

    public ServerTimeState State
    {
        get => state;
        set
        {
            state = value;
            World.Current.Get<Listeners>().Changed?.Invoke(value);
        }
    }

    /// <summary>Seconds by which a developer has moved the time, as the services say.</summary>
    public double JumpSec { get; set; }

    /// <summary>Whether the player is a developer, who may move the time.</summary>
    public bool IsCheater
    {
        get;
        set
        {
            field = value;
            ClientTime.MoveClock(value);
        }
    }
    public bool IsValidServerTime => State is ServerTimeState.Valid or ServerTimeState.Updating;

    public DateTime GetServerTime(bool withoutJump = false)
    {
        var elapsed = clock.RealTime - realtimeSinceStartupSecWhenServerTimeFetched;
        if (IsCheater && IsValidServerTime && !withoutJump) elapsed += JumpSec;
        return serverDate.AddSeconds(elapsed) + (withoutJump ? default : clock.Jump);
    }

    public bool TryGetServerTime(out DateTime time)
    {
        time = GetServerTime();
        return IsValidServerTime;
    }

    public DateTime GetClientTime() => ClientTime.GetClientTime(false);

    // ---- Sources ----

    public void SwitchToPellorin()
    {
        if (PellorinTimeGetter.Url is { } url) SwitchTo(new PellorinTimeGetter(url), headUrl: url);
        else SwitchTo(null);
    }

    public void SwitchToGoogle()
    {
        if (ServiceSettings.Get("ntp_host") is { } host) SwitchTo(new GoogleNTPTimeGetter(host));
        else SwitchTo(null);
    }

    public void SwitchToCustomAPI(string url) => SwitchTo(new CustomTimeGetter(url));

    public void SwitchToFirebaseAPI(string databaseUrl, string? testDBName)
    {
        if (ServiceSettings.Get("cloud_functions_host") is not { } host)
        {
            SwitchTo(null);
            return;
        }
        Debugger.Assert(!string.IsNullOrWhiteSpace(databaseUrl), "ServerTime:: use firebaseAPI must need database url!!");
        var url = $"https://{host}:443/getTime?dbUrl={databaseUrl}&bundleId={GetBundleId()}";
        SwitchTo(new CustomTimeGetter(testDBName == null ? url : $"{url}&dbName={testDBName}"));
    }

    public static string GetBundleId() => NativeInterface.GetBundleIdentifier().Split('.')[^1];

    // Changes the source of the time. Null stands for the device's own service, which answers at once, with or without a network.
    void SwitchTo(BaseTimeGetter? next, string? headUrl = null)
    {
        if (prevCheckerKey != -1) NetworkChecker.RemoveChecker(prevCheckerKey);
        prevCheckerKey = -1;
        timeGetter?.Dispose();
        timeGetter = next ?? new DeviceTimeGetter();
        if (next == null)
        {
            RunGetServerTime(0);
            return;
        }
        prevCheckerKey = headUrl == null
            ? NetworkChecker.AddCheckerWithEngineDefault(Tries, TryInterval, ReachableInterval, NetworkStateChanged)
            : NetworkChecker.AddCheckerWithHttpHead(headUrl, Tries, TryInterval, ReachableInterval, NetworkStateChanged);
    }

    public void NetworkStateChanged(bool reachable)
    {
        if (reachable) RunGetServerTime(0);
        else State = ServerTimeState.Invalid;
    }

    public void RunGetServerTime(int retryCount) => Flow.Run(() => Fetch(retryCount));

    async Task Fetch(int retryCount)
    {
        State = IsValidServerTime ? ServerTimeState.Updating : ServerTimeState.Receiving;
        Debugger.Verbose("Get ServerTime!");
        var source = timeGetter!;
        var (ok, time, jump) = await source.GetTime();
        if (source.IsDisposed) return;
        Debugger.Verbose($"Received ServerTime >> {time}");
        if (ok)
        {
            Debugger.Verbose($"Success! >> {retryCount}");
            realtimeSinceStartupSecWhenServerTimeFetched = clock.RealTime;
            serverDate = DateTime.SpecifyKind(time, DateTimeKind.Utc);
            State = ServerTimeState.Valid;
            JumpSec = jump;
            return;
        }
        Debugger.Verbose($"Fail! >> {retryCount}");
        if (retryCount >= Retries)
        {
            State = ServerTimeState.Invalid;
            return;
        }
        await Wait.Seconds(1);
        RunGetServerTime(retryCount + 1);
    }

    sealed class Listeners { public ServerTimeChanged? Changed; }
}

/// <summary>Lets a developer move the time on this device: its clock, the trusted time and the services all move by the same number of seconds.</summary>
public static class ClientTime
{
    public const string JumpSecKey = "ClientTime_JumpSec";
    static State state => World.Current.Get<State>();

    public static int JumpSec
    {
        get => state.JumpSec;
        set
        {
            state.JumpSec = value;
            if (IsLasting) Preferences.SetInt(JumpSecKey, value);
            MoveClock(ServerTime.Instance.IsCheater);
        }
    }

    internal static void MoveClock(bool isCheater) => World.Current.Clock.Jump = isCheater ? TimeSpan.FromSeconds(JumpSec) : default;

    public static DateTime GetClientTime(bool ignoreServerJumpSec)
    {
        var time = ServerTime.Instance.GetServerTime(ignoreServerJumpSec);
        return ignoreServerJumpSec ? time + World.Current.Clock.Jump : time;
    }

    // The day that "--date" names isn't moved by jumps of earlier runs, nor do jumps from there move later runs.
    static bool IsLasting => LaunchArguments.Value("date") == null;

    sealed class State { public int JumpSec = IsLasting ? Preferences.GetInt(JumpSecKey) : 0; }
}
