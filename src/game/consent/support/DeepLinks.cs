using System.Web;
using Glintmoor.Device;

namespace Glintmoor.Game.Consent.Support;

/// <summary>Each of the maker's games has a scheme of its own: the last word of its package, and a common ending.</summary>
public static class DeepLinkConstant
{
    const string Ending = "-voskedu";

    public static string GetAppUrl(string appname) => appname + Ending + "://";
    public static string CurrentAppUrl => Phone.Current.PackageId.Split('.')[^1] is { Length: > 0 } own ? GetAppUrl(own) : "";
}

public static class DeepLinkCaller
{
    /// <summary>Opens another game. Only letters and digits are allowed in `appname`, as others could turn it into any address.</summary>
    public static void OpenApp(string appname, IReadOnlyDictionary<string, string> args)
    {
        if (appname.Length == 0 || !appname.All(char.IsAsciiLetterOrDigit))
        {
            Debugger.Warning("DeepLinkCaller.OpenApp: that isn't an app's name");
            return;
        }
        var query = string.Join('&', args.Select(static a => $"{Uri.EscapeDataString(a.Key)}={Uri.EscapeDataString(a.Value)}"));
        var url = DeepLinkConstant.GetAppUrl(appname) + (query.Length > 0 ? "?" + query : "");
        Debugger.Verbose("DeepLinkCaller.OpenApp " + url);
        Phone.Current.OpenApp(url);
    }
}

public static class DeepLinkReceiver
{
    public delegate void OnDeepLink(string host, IReadOnlyDictionary<string, string> parameters);

    /// <summary>Calls `onDeepLink` and returns true if one of this game's links has started it. Any other link is ignored.</summary>
    public static bool CallIfActivated(OnDeepLink? onDeepLink)
    {
        var link = Phone.Current.LaunchLink;
        if (DeepLinkConstant.CurrentAppUrl is not { Length: > 0 } own || !link.StartsWith(own, StringComparison.OrdinalIgnoreCase))
            return false;
        if (!Uri.TryCreate(link, UriKind.Absolute, out var url)) return false;
        var query = HttpUtility.ParseQueryString(url.Query);
        var parameters = query.AllKeys.OfType<string>().ToDictionary(static k => k, k => query[k] ?? "");
        Debugger.Verbose("DeepLinkReceiver.OnDeepLinkActivated passed " + link);
        onDeepLink?.Invoke(url.Host, parameters);
        return true;
    }
}
