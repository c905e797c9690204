using Glintmoor.Engine;

namespace Glintmoor.Game.Platform.Backend;

/// <summary>Holds the settings of one service in the current environment. Without any, the next access looks for them again.</summary>
sealed class ConfigHolder<T> where T : class
{
    T? record;

    public ConfigHolder() => ConfigManager.OnChangeTargetEnvironment += e => record = ConfigManager.GetConfig<T>(e, Key);

    public static string Key { get; } = typeof(T).Name.Replace("Config", "").ToLowerInvariant();
    public static T? Record
    {
        get
        {
            var own = World.Current.Get<ConfigHolder<T>>();
            return own.record ??= ConfigManager.GetConfig<T>(Key);
        }
    }
}

/// <summary>Settings of the service for accounts and signing in.</summary>
public sealed class TorvaneConfig
{
    public string? loginUrl, socialUrl;
    public int timeOutSec = 15;

    public static TorvaneConfig? Config => ConfigHolder<TorvaneConfig>.Record;
    public static string? LoginUrl => Config?.loginUrl;
    public static string? SocialUrl => Config?.socialUrl;
    public static int TimeOutSec => Config?.timeOutSec ?? 15;
}

/// <summary>Settings of the service for the saved game of each account.</summary>
public sealed class FennickConfig
{
    public string? url;
    public int timeOutSec = 15;
    public bool useAnonymousSync;

    public static FennickConfig? Config => ConfigHolder<FennickConfig>.Record;
    public static string? Url => Config?.url;
    public static int TimeOutSec => Config?.timeOutSec ?? 15;
    public static bool UseAnonymousSync => Config?.useAnonymousSync ?? false;
}

/// <summary>Settings of the service for gifts to an account.</summary>
public sealed class BrindelConfig
{
    public string? url;
    public int timeOutSec = 15;

    public static BrindelConfig? Config => ConfigHolder<BrindelConfig>.Record;
    public static string? Url => Config?.url;
    public static int TimeOutSec => Config?.timeOutSec ?? 15;
}

/// <summary>Settings of the service for the boards of players and teams.</summary>
public sealed class TalmorConfig
{
    public string? url;
    public int timeOutSec = 15;

    public static TalmorConfig? Config => ConfigHolder<TalmorConfig>.Record;
    public static string? Url => Config?.url;
    public static int TimeOutSec => Config?.timeOutSec ?? 15;
}

/// <summary>Settings of the service for teams and their chat.</summary>
public sealed class VantleConfig
{
    public string? vantleUrl, chatUrl;
    public int timeOutSec = 3;

    public static VantleConfig? Config => ConfigHolder<VantleConfig>.Record;
    public static string? VantleUrl => Config?.vantleUrl;
    public static string? ChatUrl => Config?.chatUrl;
    public static int TimeOutSecond => Config?.timeOutSec ?? 3;
}

/// <summary>Settings of the service for the chests that teams fill.</summary>
public sealed class VantleChestConfig
{
    public string? url;

    public static VantleChestConfig? Config => ConfigHolder<VantleChestConfig>.Record;
    public static string? Url => Config?.url;
}

/// <summary>Settings of the service for timed races in small groups.</summary>
public sealed class KeldorConfig
{
    public string? url;
    public int timeOutSec = 15;
    public bool usePreInit;

    public static KeldorConfig? Config => ConfigHolder<KeldorConfig>.Record;
    public static string? Url => Config?.url;
    public static int TimeOutSec => Config?.timeOutSec ?? 15;
    public static bool UsePreInit => Config?.usePreInit ?? false;
}

/// <summary>Settings of the service that keeps numbers and texts by name, for each account.</summary>
public sealed class VuzoduRUConfig
{
    public string? url;
    public int timeOutSec = 15;

    public static VuzoduRUConfig? Config => ConfigHolder<VuzoduRUConfig>.Record;
    public static string? Url => Config?.url;
    public static int TimeOutSec => Config?.timeOutSec ?? 15;
}
